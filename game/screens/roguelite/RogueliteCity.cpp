#include "game/screens/roguelite/RogueliteCity.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/frame/Timing.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/RectTransform.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/effects/RewardFlight.h"
#include "game/modules/ProductionModule.h"
#include "game/roguelite/RogueliteMessages.h"
#include "game/roguelite/RogueliteScreenIds.h"
#include "game/screens/roguelite/RogueliteMap.h"

namespace dawn {

namespace {

std::string PerMinute(BigNumber amount) { return amount.ToString() + UnitWords::Current().perMinute; }

}  // namespace

// ---- chances ----

std::string RarityName(EGamblingRewardRarity rarity) {
    return LocalizableText{"{ebb.rarity." + NameOf(rarity) + "}"}.Localize();
}

std::vector<int> RarityChances(const std::vector<float>& weights) {
    float sum = 0;
    for (float weight : weights) sum += weight;
    std::vector<int> chances;
    for (float weight : weights) chances.push_back(sum > 0 ? RoundToInt(weight / sum * 100) : 0);
    return chances;
}

void CardRarityInfo::OnShow(const RarityChance& chance) {
    nameText->SetText(RarityName(chance.rarity));
    current->SetText(UIHelper::AsIntPercent(chance.percent));
}

void CardRarityInfo::Describe(Fields& fields) { FIELDS(nameText, current); }

static std::vector<RarityChance> ChancesOf(EGamblingRewardGroup group) {
    std::vector<RarityChance> all;
    for (int percent : RarityChances(Run().GamblingController().GetRarityWeights(group))) {
        all.push_back({static_cast<EGamblingRewardRarity>(all.size()), percent});
    }
    return all;
}

static std::string Stars(EGamblingRewardRarity rarity) {
    std::string all;
    for (int i = 0; i <= static_cast<int>(rarity); ++i) all += "⭐";
    return all;
}

void RogueliteGamblingTipPanel::OnShow(const RarityChance& chance) {
    const int levels = static_cast<int>(chance.rarity) + 1;
    stars->SetText(Stars(chance.rarity));
    amountText->SetText(LocalizableText{"{ebb.cardBrings}"}.Localize({Tokens::Amount(levels)}));
    chanceText->SetText(UIHelper::AsIntPercent(chance.percent));
    containerSkins->ActivateSkin(levels - 1);
}

void RogueliteGamblingTipPanel::Describe(Fields& fields) { FIELDS(stars, amountText, chanceText, containerSkins); }

void RogueliteGamblingTipsPopup::OnShow() { layout->ShowAll(ChancesOf(EGamblingRewardGroup::Skills)); }

// ---- one card ----

void RogueliteGamblingCard::OnShow(const RogueliteGamblingCardParam& card) {
    const RewardInfo& info = card.info.reward;
    const auto shown = info.AsRewardInfo();
    picture.LoadImmediate(shown->Icon());
    stars->SetText(Stars(card.info.rarity));
    raritySkins->ActivateSkin(static_cast<int>(card.info.rarity));
    const auto* skill = dynamic_cast<const EventSkillConfig*>(info.item.Get());
    const auto* skills = ServicesRegistry::Get<IEventSkillController>();
    const SkillController* known = skill && skills ? skills->GetSkill(skill->skillType) : nullptr;
    rewardLabel->SetText(shown->Name());
    const int level = known ? known->Level().Get() : 0;
    currentLevelText->SetText(known ? Format("{0} {1} › {2}", UnitWords::Current().levelShort, level,
                                             std::min(level + info.amount, skill->maxLevel))
                                    : shown->Amount());
    descriptionText->SetText(known ? known->DescriptionProgress(info.amount) : shown->Description());
    pickButton->Clicks().Subscribe(
        showing, [this, index = card.index] { SendHierarchy(*this, GamblingCardTapped{index, true}); });
    SetState(state);
}

void RogueliteGamblingCard::OnPointerClick(PointerEvent&) {
    if (IsShowing()) SendHierarchy(*this, GamblingCardTapped{Context().Get<RogueliteGamblingCardParam>().index, false});
}

Tween RogueliteGamblingCard::FlyOutOf(const SceneObject& chest) {
    constexpr float FlightTime = 0.33f, SpawnScale = 0.2f, Appears = 0.25f;
    const RectTransform& rect = Owner().MakeRect();
    const Vector2 home = rect.anchoredPosition,
                  start = home + chest.Rect()->WorldRect().Center() - rect.WorldRect().Center();
    const auto put = [this, home, start](float share) {
        Owner().MakeRect().anchoredPosition = Lerp(start, home, share);
        const float size = Lerp(SpawnScale, 1.0f, share);
        Owner().SetLocalScale({size, size, 1});
        Owner().GetOrAdd<CanvasGroup>().alpha = Clamp01(share / Appears);
    };
    put(0);
    return To([] { return 0.0f; }, put, 1, FlightTime)
        .SetEase(Ease::InOutQuad)
        .SetTarget(Handle<Mortal>(this))
        .OnComplete([this] {
            SetState(State::Unfocused);
            if (auto* sparks = effect->Get<ParticleSystem>()) sparks->Play();
        });
}

void RogueliteGamblingCard::SetState(State newState) {
    state = newState;
    const float size = state == State::Focused ? 1.05f : 1;
    Owner().SetLocalScale({size, size, 1});
    Owner().GetOrAdd<CanvasGroup>().alpha = state == State::Disabled ? 0.6f : 1;
    auto& pick = pickButton->Owner().GetOrAdd<CanvasGroup>();  // it keeps its room
    pick.interactable = pick.blocksTaps = state != State::Disabled;
    pick.alpha = pick.interactable ? 1 : 0;
}

void RogueliteGamblingCard::Describe(Fields& fields) {
    FIELDS(stars, picture, rewardLabel, currentLevelText, descriptionText, pickButton, effect, raritySkins);
}

// ---- the draw ----

void EventGamblingScreen::OnShow() {
    const auto* game = ServicesRegistry::Get<RogueliteGamblingController>();
    if (!game || !ICenter::IsRoguelite()) return Hide();
    const SingleCurrencyInstance price(game->Currency(), game->ChipCost());
    priceButton->Show(
        PriceInfo(price, [this] { Roll(); }).WithSpendContext(EventGambling(EventID::Roguelite)).WithHelp());
    chipsPanel->Show();
    skipButton->Clicks().Subscribe(showing, [this] {
        accelerator.OnClick();
        skipButton->Owner().SetActive(false);
    });
    accelerator.OnShow(*this);
    tipsButton->Clicks().Subscribe(showing, [] {
        UiManager::Get().ShowUiElement(UiElementInfo::Of<RogueliteGamblingTipsPopup>(), {}, {.force = true});
    });
    FlyRewardsTo(showing, TargetType::Skills, skillsTitle->Owner());
    skillRarityInfo->ShowAll(ChancesOf(EGamblingRewardGroup::Skills));
    resourceRarityInfo->ShowAll(ChancesOf(EGamblingRewardGroup::Resources));
    ResetGamble();
    ShowTable();
}

// Shows the cards that he has paid for, and left without taking one.
void EventGamblingScreen::ShowTable() {
    result = Run().GamblingController().OnTable();
    if (result.empty()) return;
    priceButton->SetBlocked(true);
    container->ShowPopupAnimate();
    DealCards();
    OpenContainer();
    for (RogueliteGamblingCard* card : cardLayout->Panels()) card->SetState(RogueliteGamblingCard::State::Unfocused);
    LetChoose();
}

void EventGamblingScreen::OnHide() {
    accelerator.OnHide();
    ResetGamble();
    chipsPanel->Hide();
    priceButton->Hide();
}

void EventGamblingScreen::ResetGamble() {
    drawing.Renew();
    result.clear();
    areCardsThere = false;
    cardLayout->Hide(TransitionMode::Force);
    container->Show(containers.front());
    skipButton->Owner().SetActive(false);
    priceButton->SetBlocked(false);
    hintText->SetText(idleText.Localize());
}

void EventGamblingScreen::Roll() {
    constexpr float ShakingTime = 0.7f, OpeningTime = 0.5f, BetweenCards = 0.1f;
    drawing.Renew();
    result = Run().GamblingController().Play();
    priceButton->SetBlocked(true);
    skipButton->Owner().SetActive(true);
    hintText->SetText(" ");
    tryOpeningSound.Play();
    container->ShowPopupAnimate();
    DealCards();
    Sequence draw;
    draw.AppendInterval(ShakingTime);
    draw.AppendCallback([this] { OpenContainer(); });
    float start = ShakingTime + OpeningTime;
    for (RogueliteGamblingCard* card : cardLayout->Panels()) {
        draw.Insert(start, card->FlyOutOf(container->Owner()));
        start += BetweenCards;
    }
    draw.AppendCallback([this] { LetChoose(); });
    accelerator.Setup(draw).SetTime(TimeKind::Unscaled).Play(drawing);
}

// The cards get their places before they are seen.
void EventGamblingScreen::DealCards() {
    std::vector<RogueliteGamblingCardParam> cards;
    for (const auto& info : result) cards.push_back({info, static_cast<int>(cards.size())});
    cardLayout->ShowAll(cards);
    for (RogueliteGamblingCard* card : cardLayout->Panels()) card->SetState(RogueliteGamblingCard::State::Disabled);
    Screen::Get().UpdateLayout();
}

// Opens the chest in the colours of the best card.
void EventGamblingScreen::OpenContainer() {
    const auto best =
        static_cast<size_t>(std::ranges::max(result, {}, &RogueliteGamblingRewardRarityInfo::rarity).rarity);
    openedSound.Play();
    container->Show(containers[std::min(best, containers.size() - 1)]);
    container->OpenAnimate();
}

void EventGamblingScreen::LetChoose() {
    areCardsThere = true;
    skipButton->Owner().SetActive(false);
    hintText->SetText(pickText.Localize());
}

void EventGamblingScreen::OnMessage(const GamblingCardTapped& message) {
    using enum RogueliteGamblingCard::State;
    const auto cards = cardLayout->Panels();
    const auto index = static_cast<size_t>(message.index);
    if (!areCardsThere || index >= cards.size()) return;  // some are still on their way
    if (message.isTaken) return Take(message.index);
    const bool wasFocused = cards[index]->GetState() == Focused;
    for (size_t i = 0; i < cards.size(); ++i)
        cards[i]->SetState(wasFocused ? Unfocused : i == index ? Focused : Disabled);
}

void EventGamblingScreen::Take(int index) {
    if (Run().GamblingController().OnTable().empty()) return ResetGamble();  // the run has ended meanwhile
    const RogueliteGamblingResult cards = std::exchange(result, {});
    const auto& taken = cards[static_cast<size_t>(index)];
    Run().GamblingController().Grant(taken, &cardLayout->Panels()[static_cast<size_t>(index)]->Owner());
    if (taken.reward.RewardType() == RewardType::EventSkill) claimSkillSound.Play();
    Message::Publish(
        RogueliteGamblingResultAnalyticsMessage(Data(Currency::EventChipResource)->Amount()->AsInt(), cards, taken));
    ResetGamble();
}

RogueliteGamblingCard* EventGamblingScreen::GetTutorialCard() const {
    const auto cards = cardLayout->Panels();
    const auto index = static_cast<size_t>(Run().GamblingController().TutorialCardIndex());
    return areCardsThere && index < cards.size() ? cards[index] : nullptr;
}

void EventGamblingScreen::Describe(Fields& fields) {
    FIELDS(container, hintText, cardLayout, tipsButton, chipsPanel, priceButton, skipButton, skillsTitle,
           skillRarityInfo, resourcesTitle, resourceRarityInfo);
    FIELD(containers, AtLeast(1));
    FIELDS(tryOpeningSound, openedSound, claimSkillSound, idleText, pickText);
}

// ---- milestones ----

void RogueliteMilestonePanel::OnShow(const RogueliteMilestonePanelModel& model) {
    const std::shared_ptr<MilestoneController> milestone = model.milestone;
    const BigNumber own = milestone->info.requirement.amount, income = Run().EventProgress();
    ordinalNumber->SetText(std::to_string(milestone->index + 1));
    progressText->SetText(PerMinute(own));
    progressBar->SetValue(std::clamp(((income - own) / (model.next - own)).AsFloat(), 0.0f, 1.0f));
    currentProgressText->SetText(model.isCurrent ? PerMinute(income) : "");
    typeSkin->ActivateSkin(static_cast<int>(model.type));
    reward->Show(milestone->info.reward.AsRewardInfo());
    claimButton->Clicks().Subscribe(showing, [milestone] { milestone->Claim(); });
    Merge(milestone->IsCompleted().Stream(), milestone->IsClaimed().Stream()).Subscribe(showing, [this, milestone] {
        claimButton->Owner().SetActive(milestone->CanClaim());
        takenState->SetActive(milestone->IsClaimed());
        rewardSkin->ActivateSkin(milestone->IsClaimed() ? 2 : milestone->IsCompleted() ? 1 : 0);
    });
}

void RogueliteMilestonePanel::Describe(Fields& fields) {
    FIELDS(ordinalNumber, progressText, progressBar, currentProgressText, reward, claimButton, typeSkin, rewardSkin,
           takenState);
}

void EventRogueliteMilestonesScreen::OnShow() {
    if (BaseEventController::Current() != RogueliteEventController::Get() || !RogueliteEventController::Get())
        return Hide();
    timeLeft->Follow(showing, [] { return Run().Timer(); });
    Refresh();
    Run().MilestonesCompleted().Changes().Subscribe(showing, [this] { Refresh(); });
}

void EventRogueliteMilestonesScreen::Refresh() {
    const DifficultyInfo& difficulty = Run().CurrentDifficulty();
    const BigNumber income = Run().EventProgress();
    incomeText->SetText(PerMinute(income));
    std::vector<RogueliteMilestonePanelModel> models;
    const auto& all = Run().MilestoneControllers();
    size_t current = 0;
    for (size_t i = 0; i < all.size(); ++i) {
        const BigNumber own = all[i]->info.requirement.amount;
        const BigNumber next = i + 1 < all.size() ? all[i + 1]->info.requirement.amount : own * 2;
        const bool isCurrent = own <= income && (income < next || i + 1 == all.size());
        if (isCurrent) current = i;
        models.push_back({all[i], next, difficulty.GetRewardForMilestone(static_cast<int>(i) + 1), isCurrent});
    }
    milestonesLayout->ShowAll(models);
    if (!models.empty()) {
        const BigNumber first = all[0]->info.requirement.amount, end = models.back().next;
        startProgressBar->SetValue(std::clamp((income / first).AsFloat(), 0.0f, 1.0f));
        // There is no end to it, so it fills ever more slowly.
        const float beyond = income > end ? ((income - end) / (BigNumber::MaxInt - end)).AsFloat() : 0;
        endProgressBar->SetValue(std::sqrt(std::clamp(beyond, 0.0f, 1.0f)));
    }
    std::vector<FinalRewardContext> types;
    for (auto type : {FinalRewardType::Gold, FinalRewardType::Silver, FinalRewardType::Bronze}) {
        types.push_back({Run().CurrentDifficultyIndex(), type,
                         difficulty.GetRewardForMilestone(Run().CompletedMilestonesCount()) == type});
    }
    finalRewards->ShowAll(types);
    // Where he is, and the next one. Last, for what stands above moves the list.
    if (!models.empty()) milestonesLayout->Reveal(std::min(current + 1, models.size() - 1));
}

void EventRogueliteMilestonesScreen::Describe(Fields& fields) {
    FIELDS(timeLeft, incomeText, finalRewards, milestonesLayout, startProgressBar, endProgressBar);
}

// ---- skills ----

void EventRogueliteSkillPanel::OnShow(const RunSkill& skill) {
    icon.LoadImmediate(skill.icon);
    label->SetText(skill.name);
    level->SetText(skill.level);
    description->SetText(skill.description);
    cardSkin->ActivateSkin(skill.look);
    if (skill.skill) upgradeButton->ShowFor(*skill.skill);
    else upgradeButton->Hide(TransitionMode::Force);
}

void EventRogueliteSkillPanel::Describe(Fields& fields) {
    FIELDS(icon, label, level, description, upgradeButton, cardSkin);
}

void RogueliteSkillStorePanel::OnShow(int index) {
    const auto item = Run().SkillStore().All().at(static_cast<size_t>(index));
    const auto info = item->settings.reward.AsRewardInfo();
    reward->Show(info);
    nameText->SetText(info->Name());
    const Gain gain = item->IsAvailable() ? item->Brings() : Gain();
    limitText->SetText(gain.Why().empty() ? LocalizableText{"{event.left}"}.Localize({Tokens::Amount(item->Left())})
                                          : gain.Why());
    buyButton->Show(PriceInfo(
        item->Price(),
        [this, item] {
            if (const auto bought = Run().SkillStore().TryPurchase(item)) bought->OnAfterClaimed(&reward->Owner());
            Show(Context());
        },
        PaidByController));
    buyButton->SetBlocked(!item->IsAvailable() || gain.IsNothing());
}

void RogueliteSkillStorePanel::Describe(Fields& fields) { FIELDS(reward, nameText, limitText, buyButton); }

void EventRogueliteSkillsScreen::OnShow() {
    const auto* skills = ServicesRegistry::Get<IEventSkillController>();
    if (!skills || !ICenter::IsRoguelite()) return Hide();
    std::vector<int> items(Run().SkillStore().All().size());
    for (size_t i = 0; i < items.size(); ++i) items[i] = static_cast<int>(i);
    const auto refresh = [this, skills, items] {
        ShowSkills(*skills);
        store->ShowAll(items);  // it sells levels of them
    };
    refresh();
    storeMoney->Show(Currency::RogueliteSkillResource);
    for (const auto& skill : skills->Skills()) skill->Level().Changes().Subscribe(showing, refresh);
}

void EventRogueliteSkillsScreen::ShowSkills(const IEventSkillController& skills) {
    std::vector<RunSkill> ofPlayer, rules;
    int active = 0;
    for (const auto& skill : skills.Skills()) {
        active += skill->Unlocked();
        ofPlayer.push_back({skill->Icon(), skill->Name(), skill->Unlocked() ? std::to_string(skill->Level()) : "",
                            skill->Description(), skill->Unlocked() ? 1 : 0, skill.get()});
    }
    for (const auto* mutator : Run().CurrentDifficulty().mutatorsConfig->All()) {
        rules.push_back(
            {mutator->icon, mutator->Name(), "", mutator->Description(true), mutator->IsPositive() ? 2 : 3});
    }
    std::ranges::stable_sort(ofPlayer, std::greater(), &RunSkill::look);
    active += static_cast<int>(rules.size());
    skillCount->SetText(Format("{0}/{1}", active, ofPlayer.size() + rules.size()));
    noSkillText->Owner().SetActive(active < 1);
    mutatorLayout->ShowAll(rules);
    skillLayout->ShowAll(ofPlayer);
}

void EventRogueliteSkillsScreen::Describe(Fields& fields) {
    FIELDS(skillCount, noSkillText, mutatorsTitle, mutatorLayout, storeTitle, storeMoney, store, skillLayout);
}

// ---- over the city ----

void RogueliteGameViewProgressPanel::OnShow() {
    EventGameViewProgressPanel::OnShow();
    if (!CanBeShown()) return;
    Run().EventProgress().Subscribe(showing, [this] {
        tierSkinSwitcher->ActivateSkin(
            static_cast<int>(Run().CurrentDifficulty().GetRewardForMilestone(Run().CompletedMilestonesCount())));
    });
}

std::string RogueliteGameViewProgressPanel::GetRequirementTextFormat(BigNumber amount, BigNumber) const {
    return PerMinute(amount);
}
void RogueliteGameViewProgressPanel::OpenProgress() const {
    UiManager::Get().ShowUiElement(Screens::RogueliteMilestonesScreen);
}

void RogueliteGameViewProgressPanel::Describe(Fields& fields) {
    EventGameViewProgressPanel::Describe(fields);
    FIELDS(tierSkinSwitcher);
}

void RogueliteResourceGameViewPanel::OnShow(Currency currency) {
    icon.LoadImmediate(Icon(currency));
    FollowStore(showing, currency, *amount);
    const ProductionResource& resource = *ProductionController::Current()->TryGetResource(currency);
    const auto refresh = [this, &resource] {
        const BigNumber balance = resource.Balance();
        consumptionSkin->ActivateSkin(balance >= 0 ? 1 : 0);
        balanceText->SetText(UIHelper::FormatNumberAbs(balance));
    };
    refresh();
    resource.OnChanged().Subscribe(showing, refresh);
}

void RogueliteResourceGameViewPanel::Describe(Fields& fields) { FIELDS(icon, amount, balanceText, consumptionSkin); }

void RogueliteResourcesPanel::OnShow() {
    Owner().SetActive(ICenter::IsRoguelite());
    if (!ICenter::IsRoguelite()) return;
    const auto refresh = [this] {
        Currency best = Currency::CenterResource1;
        for (const ModuleController* module : ICenter::Current()->Modules()) {
            const auto* hall = dynamic_cast<const ProductionModuleController*>(module);
            if (hall && hall->IsBuilt()) best = std::max(best, hall->ProductionCurrency());
        }
        std::vector made{best, Currency::RogueliteBuildingResource, Currency::EventLevelResource};
        std::erase_if(made,
                      [](Currency currency) { return !ProductionController::Current()->TryGetResource(currency); });
        resources->ShowAll(made);
    };
    refresh();
    for (const ModuleController* module : ICenter::Current()->Modules())
        module->Level().Changes().Subscribe(showing, refresh);
}

void GameViewMutatorSetPanel::OnShow() {
    Owner().SetActive(ICenter::IsRoguelite());
    if (!ICenter::IsRoguelite()) return;
    picture = Run().CurrentDifficulty().mutatorsConfig->icon;
    ScreenButton::OnShow();
}

void GameViewMutatorSetPanel::OnTap() {
    UiManager::Get().ShowUiElement(screen, Run().CurrentDifficultyIndex(), {.mode = mode});
}

void TechnologyButtonIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    NowAndEvery(1).Subscribe(showing, [tell](int) {
        const auto* technologies = ServicesRegistry::Get<RogueliteTechnologyController>();
        tell(technologies && std::ranges::any_of(technologies->Technologies(), [&](const auto& one) {
                 return one->CanUpgrade() && technologies->IsRequirementMet(*one);
             }));
    });
}

void RogueliteFinalRewardIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    const auto* reward = ServicesRegistry::Get<RogueliteFinalRewardController>();
    if (!reward) return tell(false);
    reward->FinalRewardStatus().Subscribe(showing, [tell](FinalRewardControllerStatus status) {
        tell(status == FinalRewardControllerStatus::NeedClaim);
    });
}

}  // namespace dawn
