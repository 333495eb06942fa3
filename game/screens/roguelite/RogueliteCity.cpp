/*
 * Fills what the player sees in the city during a roguelite run: the milestones, the skills and
 * their store, the panels over the city and two attention indicators. Nearly all of it reads the
 * state of the run through Run() and subscribes for as long as it is showing, so that a change
 * draws it again. Milestones are measured by the city's income per minute, which EventProgress
 * gives. The screens build small models, one for each panel, and the panels only show these and
 * pass on taps.
 */
#include "game/screens/roguelite/RogueliteCity.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/Timing.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/ProductionModule.h"
#include "game/roguelite/RogueliteScreenIds.h"
#include "game/screens/roguelite/RogueliteMap.h"

namespace dawn {

namespace {

// The unit follows the number directly, so any space between them has to come from the unit word.
std::string PerMinute(BigNumber amount) { return amount.ToString() + UnitWords::Current().perMinute; }

}  // namespace

// ---- milestones ----

void RogueliteMilestonePanel::OnShow(const RogueliteMilestonePanelModel& model) {
    // The callbacks below capture this shared pointer, not the model, so the milestone lives as
    // long as they do.
    const std::shared_ptr<MilestoneController> milestone = model.milestone;
    const BigNumber own = milestone->info.requirement.amount, income = Run().EventProgress();
    ordinalNumber->SetText(std::to_string(milestone->index + 1));
    progressText->SetText(PerMinute(own));
    // The bar shows the way from this milestone to the next: with 100 here, 200 there and an
    // income of 150 it stands at 0.5. The next amount must be greater than this one.
    progressBar->SetValue(std::clamp(((income - own) / (model.next - own)).AsFloat(), 0.0f, 1.0f));
    currentProgressText->SetText(model.isCurrent ? PerMinute(income) : "");
    typeSkin->ActivateSkin(static_cast<int>(model.type));
    reward->Show(milestone->info.reward.AsRewardInfo());
    claimButton->Clicks().Subscribe(showing, [milestone] { milestone->Claim(); });
    Merge(milestone->IsCompleted().Stream(), milestone->IsClaimed().Stream()).Subscribe(showing, [this, milestone] {
        claimButton->Owner().SetActive(milestone->CanClaim());
        takenState->SetActive(milestone->IsClaimed());
        // Claimed is asked first, because a claimed milestone is a completed one as well.
        rewardSkin->ActivateSkin(milestone->IsClaimed() ? 2 : milestone->IsCompleted() ? 1 : 0);
    });
}

void RogueliteMilestonePanel::Describe(Fields& fields) {
    FIELDS(ordinalNumber, progressText, progressBar, currentProgressText, reward, claimButton, typeSkin, rewardSkin,
           takenState);
}

void EventRogueliteMilestonesScreen::OnShow() {
    // The second check is needed when there is no event at all, for then both sides of the
    // comparison are null and equal.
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
        // The last milestone has no successor, so its bar ends at twice its own amount: 300 runs
        // to 600.
        const BigNumber next = i + 1 < all.size() ? all[i + 1]->info.requirement.amount : own * 2;
        // With milestones at 100, 200 and 300, an income of 250 makes the second one current. The
        // last stays current however high the income climbs. Below 100 none is, and `current`
        // keeps its 0.
        const bool isCurrent = own <= income && (income < next || i + 1 == all.size());
        if (isCurrent) current = i;
        // The difficulty is asked by the number of milestones reached, hence the index plus one.
        models.push_back({all[i], next, difficulty.GetRewardForMilestone(static_cast<int>(i) + 1), isCurrent});
    }
    milestonesLayout->ShowAll(models);
    if (!models.empty()) {
        const BigNumber first = all[0]->info.requirement.amount, end = models.back().next;
        // An income of 40 before a first milestone of 100 fills this bar to 0.4.
        startProgressBar->SetValue(std::clamp((income / first).AsFloat(), 0.0f, 1.0f));
        // There is no end to it, so it fills ever more slowly.
        const float beyond = income > end ? ((income - end) / (BigNumber::MaxInt - end)).AsFloat() : 0;
        // The root lifts small shares so that they can be seen: 0.01 of the way fills a tenth of
        // the bar.
        endProgressBar->SetValue(std::sqrt(std::clamp(beyond, 0.0f, 1.0f)));
    }
    std::vector<FinalRewardContext> types;
    for (auto type : {FinalRewardType::Gold, FinalRewardType::Silver, FinalRewardType::Bronze}) {
        // The flag marks the reward that the milestones completed so far would bring.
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
    // A rule has no skill behind it, so there is nothing to upgrade.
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
    // Only an available item is asked what it brings; for others an empty Gain stands in.
    const Gain gain = item->IsAvailable() ? item->Brings() : Gain();
    // If the gain gives a reason, that takes the place of the number left.
    limitText->SetText(gain.Why().empty() ? LocalizableText{"{event.left}"}.Localize({Tokens::Amount(item->Left())})
                                          : gain.Why());
    // The purchase is made in the callback by the skill store itself. It may yield nothing, and
    // then no reward is handed over. The panel is shown again in either case, which updates price,
    // number left and block.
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
    // The screen closes itself outside a run or without a skill controller, before it reads the
    // store of the run.
    if (!skills || !ICenter::IsRoguelite()) return Hide();
    std::vector<int> items(Run().SkillStore().All().size());
    // The store panels take an index into the store's list, not the item.
    for (size_t i = 0; i < items.size(); ++i) items[i] = static_cast<int>(i);
    const auto refresh = [this, skills, items] {
        ShowSkills(*skills);
        store->ShowAll(items);  // it sells levels of them
    };
    refresh();
    storeMoney->Show(Currency::RogueliteSkillResource);
    // A new level of any skill redraws both the skills and the store.
    for (const auto& skill : skills->Skills()) skill->Level().Changes().Subscribe(showing, refresh);
}

void EventRogueliteSkillsScreen::ShowSkills(const IEventSkillController& skills) {
    std::vector<RunSkill> ofPlayer, rules;
    int active = 0;
    for (const auto& skill : skills.Skills()) {
        // A locked skill adds nothing to the count, and it gets an empty level and look 0.
        active += skill->Unlocked();
        ofPlayer.push_back({skill->Icon(), skill->Name(), skill->Unlocked() ? std::to_string(skill->Level()) : "",
                            skill->Description(), skill->Unlocked() ? 1 : 0, skill.get()});
    }
    for (const auto* mutator : Run().CurrentDifficulty().mutatorsConfig->All()) {
        rules.push_back(
            {mutator->icon, mutator->Name(), "", mutator->Description(true), mutator->IsPositive() ? 2 : 3});
    }
    // Unlocked skills have look 1 and so come before locked ones. The sort is stable, so each
    // group keeps the controller's order.
    std::ranges::stable_sort(ofPlayer, std::greater(), &RunSkill::look);
    // Rules count as active from the start: two of five skills unlocked and three rules give
    // "5/8". One rule is thus enough to hide the text about having no skills.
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
    // What follows reads the run, so it must not be reached outside one.
    if (!CanBeShown()) return;
    Run().EventProgress().Subscribe(showing, [this] {
        // The value of the reward type serves as the number of the skin.
        tierSkinSwitcher->ActivateSkin(
            static_cast<int>(Run().CurrentDifficulty().GetRewardForMilestone(Run().CompletedMilestonesCount())));
    });
}

// The requirement is left out; only the amount is shown, as income per minute.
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
    // The currency must have a production resource, for the result is used without a check.
    // RogueliteResourcesPanel leaves out those that have none.
    const ProductionResource& resource = *ProductionController::Current()->TryGetResource(currency);
    const auto refresh = [this, &resource] {
        const BigNumber balance = resource.Balance();
        // A balance of zero counts as growth. The number is shown without its sign, so only the
        // skin tells a loss: -30 reads as 30 with skin 0.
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
        // The best resource is the one with the highest enum value among the halls already built,
        // so the order of Currency matters here. With no hall built it stays at CenterResource1.
        Currency best = Currency::CenterResource1;
        for (const ModuleController* module : ICenter::Current()->Modules()) {
            const auto* hall = dynamic_cast<const ProductionModuleController*>(module);
            if (hall && hall->IsBuilt()) best = std::max(best, hall->ProductionCurrency());
        }
        std::vector made{best, Currency::RogueliteBuildingResource, Currency::EventLevelResource};
        // Currencies without a production resource must go, since the panel for each one
        // dereferences it.
        std::erase_if(made,
                      [](Currency currency) { return !ProductionController::Current()->TryGetResource(currency); });
        resources->ShowAll(made);
    };
    refresh();
    // Building or upgrading a module can bring a better resource, so each level is followed.
    for (const ModuleController* module : ICenter::Current()->Modules())
        module->Level().Changes().Subscribe(showing, refresh);
}

void GameViewMutatorSetPanel::OnShow() {
    Owner().SetActive(ICenter::IsRoguelite());
    if (!ICenter::IsRoguelite()) return;
    // The picture is set before the base class shows the button, so that it is there to be used.
    picture = Run().CurrentDifficulty().mutatorsConfig->icon;
    ScreenButton::OnShow();
}

void GameViewMutatorSetPanel::OnTap() {
    UiManager::Get().ShowUiElement(screen, Run().CurrentDifficultyIndex(), {.mode = mode});
}

void TechnologyButtonIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    // This asks again at intervals and looks the controller up each time, so one that is
    // registered later is noticed too. The same technology must be both upgradable and have its
    // requirement met.
    NowAndEvery(1).Subscribe(showing, [tell](int) {
        const auto* technologies = ServicesRegistry::Get<RogueliteTechnologyController>();
        tell(technologies && std::ranges::any_of(technologies->Technologies(), [&](const auto& one) {
                 return one->CanUpgrade() && technologies->IsRequirementMet(*one);
             }));
    });
}

void RogueliteFinalRewardIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    const auto* reward = ServicesRegistry::Get<RogueliteFinalRewardController>();
    // Without a controller the indicator is told false once and follows nothing.
    if (!reward) return tell(false);
    reward->FinalRewardStatus().Subscribe(showing, [tell](FinalRewardControllerStatus status) {
        tell(status == FinalRewardControllerStatus::NeedClaim);
    });
}

}  // namespace dawn
