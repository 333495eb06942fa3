/*
 * Runs the chest draw of a roguelite run: a roll asks the run's gambling controller for cards,
 * lays them out, opens the chest and lets the cards fly to their places. The screen keeps its own
 * copy of the drawn cards in result, and areCardsThere bars taps until the cards may be chosen.
 * Cards don't act on a tap themselves: they send GamblingCardTapped up the hierarchy, and the
 * screen then moves the focus or grants the card. A draw still open in the controller is laid out
 * again when the screen is shown. The same rarity weights feed the chance lists on the screen and
 * the tips popup.
 */
#include "game/screens/roguelite/RogueliteDraw.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/RectTransform.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/effects/RewardFlight.h"
#include "game/roguelite/RogueliteMessages.h"
#include "game/screens/roguelite/RogueliteMap.h"

namespace dawn {

// ---- chances ----

std::string RarityName(EGamblingRewardRarity rarity) {
    return LocalizableText{"{ebb.rarity." + NameOf(rarity) + "}"}.Localize();
}

// Gives one entry per weight, in the same order. Each share is rounded by itself, so the sum may
// miss 100: weights 1, 1, 1 give 33, 33, 33. If the weights don't add up to more than 0, each
// chance is 0, which avoids the division.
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

// A weight's position is its rarity: all.size() is read before the entry is added, so the first
// weight gets rarity 0. The controller's weights must therefore stand in the order of the enum.
static std::vector<RarityChance> ChancesOf(EGamblingRewardGroup group) {
    std::vector<RarityChance> all;
    for (int percent : RarityChances(Run().GamblingController().GetRarityWeights(group))) {
        all.push_back({static_cast<EGamblingRewardRarity>(all.size()), percent});
    }
    return all;
}

// The loop includes the rarity's own value, so rarity 0 has one star and rarity 2 has three.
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
    // Stays null when the reward is no skill, when there is no skill controller, or when that
    // controller doesn't give one for this type. The texts below then fall back to the reward's
    // own amount and description.
    const SkillController* known = skill && skills ? skills->GetSkill(skill->skillType) : nullptr;
    rewardLabel->SetText(shown->Name());
    const int level = known ? known->Level().Get() : 0;
    // The level after the pick is capped: level 3 with an amount of 2 and a maxLevel of 4 reads 3
    // › 4.
    currentLevelText->SetText(known ? Format("{0} {1} › {2}", UnitWords::Current().levelShort, level,
                                             std::min(level + info.amount, skill->maxLevel))
                                    : shown->Amount());
    descriptionText->SetText(known ? known->DescriptionProgress(info.amount) : shown->Description());
    pickButton->Clicks().Subscribe(
        showing, [this, index = card.index] { SendHierarchy(*this, GamblingCardTapped{index, true}); });
    // Puts the kept state onto the scale, the alpha and the pick button, which may not match it
    // yet.
    SetState(state);
}

// A tap on the card itself asks for a closer look, while the pick button sends the same message
// with isTaken set. The index is read from the context, hence the check that the card is showing.
void RogueliteGamblingCard::OnPointerClick(PointerEvent&) {
    if (IsShowing()) SendHierarchy(*this, GamblingCardTapped{Context().Get<RogueliteGamblingCardParam>().index, false});
}

// Needs the card's final place, so the layout must be up to date before the call. The gap between
// the two world centres is added to the anchored position to find the start. Size and alpha follow
// the same share: at 0.125 of the way the scale is 0.3 and the alpha 0.5, and from a quarter on
// the card is opaque.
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
    // Applied at once, because the tween starts later in the sequence and the card would otherwise
    // be seen waiting at its place.
    put(0);
    return To([] { return 0.0f; }, put, 1, FlightTime)
        .SetEase(Ease::InOutQuad)
        .SetTarget(Handle<Mortal>(this))
        .OnComplete([this] {
            // Brings back full scale and alpha and makes the pick button usable.
            SetState(State::Unfocused);
            if (auto* sparks = effect->Get<ParticleSystem>()) sparks->Play();
        });
}

// Writes scale and alpha outright, so it would disturb a card in flight; the screen ignores taps
// until the draw is done.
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
    // Must come before ShowTable, since it clears the result and hides the cards that ShowTable
    // puts up.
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
    // Nothing flies in here, so the Disabled state set by DealCards is lifted by hand.
    for (RogueliteGamblingCard* card : cardLayout->Panels()) card->SetState(RogueliteGamblingCard::State::Unfocused);
    LetChoose();
}

void EventGamblingScreen::OnHide() {
    accelerator.OnHide();
    ResetGamble();
    chipsPanel->Hide();
    priceButton->Hide();
}

// Renewing the lifetime comes first, so that a draw still playing doesn't go on with cards that
// are gone. This clears just the screen's copy; the controller's table is left alone, and
// ShowTable can read it again.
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
    // The cards must exist before the sequence is built, as each panel gives its own flight to it.
    DealCards();
    Sequence draw;
    draw.AppendInterval(ShakingTime);
    draw.AppendCallback([this] { OpenContainer(); });
    // Cards set off 0.1 apart, the first at 1.2 seconds. With three cards the last starts at 1.4
    // and lands at about 1.73, and the choice opens after that.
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
    // A panel may still have the state of an earlier draw, so each starts out as Disabled.
    for (RogueliteGamblingCard* card : cardLayout->Panels()) card->SetState(RogueliteGamblingCard::State::Disabled);
    // Done now rather than with the next frame, because FlyOutOf reads the world positions right
    // after this.
    Screen::Get().UpdateLayout();
}

// Opens the chest in the colours of the best card.
void EventGamblingScreen::OpenContainer() {
    const auto best =
        static_cast<size_t>(std::ranges::max(result, {}, &RogueliteGamblingRewardRarityInfo::rarity).rarity);
    openedSound.Play();
    // Rarities beyond the list use the last chest: rarity 4 with three containers gives index 2.
    container->Show(containers[std::min(best, containers.size() - 1)]);
    container->OpenAnimate();
}

void EventGamblingScreen::LetChoose() {
    areCardsThere = true;
    skipButton->Owner().SetActive(false);
    hintText->SetText(pickText.Localize());
}

// A tap on a card focuses it and disables the others; a second tap on it makes them all Unfocused
// again. With card 1 focused, a tap on card 0 moves the focus there directly. A negative index
// turns into a huge one in the cast and fails the range check.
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
    // Moves the cards into a local, so taken stays valid for the grant and the analytics message
    // while the member is already empty.
    const RogueliteGamblingResult cards = std::exchange(result, {});
    const auto& taken = cards[static_cast<size_t>(index)];
    Run().GamblingController().Grant(taken, &cardLayout->Panels()[static_cast<size_t>(index)]->Owner());
    if (taken.reward.RewardType() == RewardType::EventSkill) claimSkillSound.Play();
    Message::Publish(
        RogueliteGamblingResultAnalyticsMessage(Data(Currency::EventChipResource)->Amount()->AsInt(), cards, taken));
    ResetGamble();
}

// Gives null until the cards can be chosen, and also when the tutorial index is out of range,
// negative included.
RogueliteGamblingCard* EventGamblingScreen::GetTutorialCard() const {
    const auto cards = cardLayout->Panels();
    const auto index = static_cast<size_t>(Run().GamblingController().TutorialCardIndex());
    return areCardsThere && index < cards.size() ? cards[index] : nullptr;
}

void EventGamblingScreen::Describe(Fields& fields) {
    FIELDS(container, hintText, cardLayout, tipsButton, chipsPanel, priceButton, skipButton, skillsTitle,
           skillRarityInfo, resourcesTitle, resourceRarityInfo);
    // The screen uses containers.front() and size() - 1 unchecked, so the list must not be empty.
    FIELD(containers, AtLeast(1));
    FIELDS(tryOpeningSound, openedSound, claimSkillSound, idleText, pickText);
}

}  // namespace dawn
