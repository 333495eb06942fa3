/*
 * Draws the arena: the stages and health of a run, the choice of a unit to join, the rewards at
 * the end, and the store. AdventureViewScreen follows the state of AdventureMode and from it shows
 * the selection panel, the health bars or the rewards popup. Panels in a list get an index or a
 * small struct, look up what they need in OnShow, and stay subscribed for as long as they are
 * shown. With the autopilot active, the screens of the run press their own buttons after a short
 * delay.
 */
#include "game/screens/battles/ArenaScreens.h"

#include <algorithm>

#include "framework/localization/Tokens.h"
#include "framework/scenarios/Scenario.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Bubble.h"
#include "framework/ui/popups/Notifications.h"
#include "game/battles/arena/AdventureBehaviour.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/modes/BattleScreenIds.h"
#include "game/screens/city/StatusPanels.h"

namespace dawn {

// ---- the run ----

void StageInfoPanel::OnShow(int index) {
    const AdventureMode& mode = *AdventureMode::Get();
    // An index outside the stages throws here, so the caller has to count from this same list.
    const StageInfo& stage = mode.Stages().at(static_cast<size_t>(index));
    number->SetText(ToText(index + 1));
    // With stage 3 current, index 2 gets skin 2, index 3 gets skin 1 and index 4 gets skin 0.
    mode.CurrentStageIndex().Subscribe(showing, [this, index](int current) {
        skin->ActivateSkin(index < current ? 2 : index == current ? 1 : 0);
    });
    // The empty source is loaded on purpose: a panel shown again for another stage would otherwise
    // keep the old icon.
    rewardIcon.LoadImmediate(stage.uniqueReward ? stage.uniqueReward->AsRewardInfo()->Icon() : SpriteSource());
}

void StageInfoPanel::Describe(Fields& fields) { FIELDS(skin, rewardIcon, number); }

void AdventureTimerPanel::OnShow(int seconds) {
    countText->SetText(ToText(seconds));
    // All the steps are scheduled at once. For 3 seconds the label reads 3 now, 2 after one
    // second, 1 after two, and the fight text after three; the panel hides at 3.6. They are bound
    // to showing, so hiding the panel early cancels the rest.
    for (int left = seconds - 1; left >= 0; --left) {
        Frame::Get().After(showing, seconds - left,
                           [this, left] { countText->SetText(left > 0 ? ToText(left) : fight.Localize()); });
    }
    Frame::Get().After(showing, seconds + 0.6, [this] { Hide(); });
}

void AdventureTimerPanel::Describe(Fields& fields) { FIELDS(countText, fight); }

void AdventureViewScreen::OnShow(AdventureController& controller) {
    const AdventureMode& mode = *AdventureMode::Get();
    std::vector<int> all(mode.Stages().size());
    // The panels want indices and not stages, so this fills in 0, 1, 2 and so on.
    std::ranges::generate(all, [n = 0]() mutable { return n++; });
    stages->ShowAll(all);
    mode.CurrentStageIndex().Subscribe(showing, [this, &mode] {
        stageLabel->SetText(
            stage.Localize({Tokens::Level(mode.CurrentStageNumber()), Tokens::Amount(mode.MaxStages())}));
    });
    controller.PlayerHealthPercent().Subscribe(showing, [this](float share) { playerHealth->SetValue(share); });
    controller.EnemyHealthPercent().Subscribe(showing, [this](float share) { enemyHealth->SetValue(share); });
    // The former state is kept inside the callback. The exchange stands first in the condition and
    // so runs at each change; the warning comes only on a step from InProgress to NotStarted, and
    // not when the screen opens before a run.
    mode.CurrentState().Subscribe(
        showing, [this, &controller, before = AdventureState::NotStarted](auto state) mutable {
            // The next period has begun in the middle of his run.
            if (std::exchange(before, state) == AdventureState::InProgress && state == AdventureState::NotStarted)
                ShowWarning(LocalizableText{"{arena.swept}"}.Localize());
            if (state == AdventureState::NotStarted) selectionPanel->Show(&controller);
            else selectionPanel->Hide();
            health->SetActive(state == AdventureState::InProgress);
            const bool isOver = state == AdventureState::Died || state == AdventureState::Completed;
            if (isOver)
                UiManager::Get().ShowUiElement(Screens::AdventureRewardsPopup, {}, {.force = true, .persistent = true});
        });
    Message::Receive<StartBattleTimerMessage>().Subscribe(
        showing, [this](const StartBattleTimerMessage& message) { timerPanel->Show(message.seconds); });
    // The autopilot has something to do here only while a team is still to be chosen; a run
    // already begun goes on without it.
    if (!IAutoPilot::IsActive() || mode.CurrentState() != AdventureState::NotStarted) return;
    selectionPanel->AutoFill();
    Frame::Get().After(showing, 0.5, [this] { selectionPanel->ConfirmSelection(); });
}

// Leaves the arena; the run stays as it is.
void AdventureViewScreen::OnBackButton() { Game::LeaveBattle(); }

// The parts are hidden one by one, which also ends what is bound to their own showing, such as a
// countdown still under way.
void AdventureViewScreen::OnHide() {
    stages->Hide();
    selectionPanel->Hide();
    timerPanel->Hide();
}

void AdventureViewScreen::Describe(Fields& fields) {
    FIELDS(stageLabel, stage, stages, health, playerHealth, enemyHealth, selectionPanel, timerPanel, closeButton);
}

// ---- who joins ----

void UnitRewardPanel::OnShow(const UnitOffer& offer) {
    const BattlerUnitInfo& unit = *offer.unit;
    // The collection may have no card for this unit; the name then stays empty, while the rest
    // comes from the unit itself.
    const auto* card = ServicesRegistry::Get<ICardCollection>()->GetCard(unit.CardConfig.cardID);
    selected->SetActive(false);
    skin->ActivateSkin(static_cast<int>(unit.CardConfig.rarity));
    picture.LoadImmediate(unit.CardConfig.picture);
    power->SetText(BigNumber(unit.Power).ToStatFormat());
    if (auto* bubble = power->Owner().Get<BubbleInvoker>())
        bubble->Show(BubbleData::MessageOnly(bubble->message.Localize()));
    name->SetText(card ? card->Config().name.Localize() : "");
    skill->Owner().SetActive(unit.Skill() != nullptr);
    skill->SetText(DescribeSkill(unit));
}

void UnitRewardPanel::OnPointerClick(PointerEvent&) {
    // The panel doesn't mark itself as selected. It reports its index, and the screen above marks
    // one panel and unmarks the others.
    SendHierarchy(*this, UnitOfferChosen{Context().Get<UnitOffer>().index});
}

void UnitRewardPanel::Describe(Fields& fields) { FIELDS(skin, picture, name, power, skill, selected); }

void UnitRewardSelectorScreen::OnShow(UnitRewardSelector& selector) {
    std::vector<UnitOffer> offers;
    // The size before the push is the unit's place in Options, the number that SelectOption gets
    // in the end.
    for (const auto& unit : selector.Options()) offers.push_back({unit, static_cast<int>(offers.size())});
    options->ShowAll(offers);
    std::vector<BattlerCard> cards;
    for (const auto& unit : selector.Units()) cards.push_back({unit});
    units->ShowAll(cards);
    // Forgets the choice of an earlier showing and locks the confirm button. It comes after
    // ShowAll because it goes through the panels made there.
    Select(-1);
    confirmButton->Clicks().Subscribe(showing, [this, &selector] {
        if (selectedOption >= 0) selector.SelectOption(selectedOption);
    });
    if (!IAutoPilot::IsActive()) return;
    const auto strongest =
        std::ranges::max_element(selector.Options(), {}, [](const auto& unit) { return unit->Power; });
    // Among units of equal power the first one is taken. The choice is made at frame 20 and
    // confirmed at frame 40, so the button is unlocked by the time it is clicked.
    Frame::Get().AfterFrames(
        showing, 20, [this, index = static_cast<int>(strongest - selector.Options().begin())] { Select(index); });
    Frame::Get().AfterFrames(showing, 40, [this] { confirmButton->Click(); });
}

// Relies on the panels standing in the order of the offers. With -1 none of them matches, so all
// are unmarked and the button is locked.
void UnitRewardSelectorScreen::Select(int index) {
    selectedOption = index;
    const auto panels = options->Panels();
    for (int i = 0; i < static_cast<int>(panels.size()); ++i)
        panels[static_cast<size_t>(i)]->selected->SetActive(i == index);
    confirmButton->SetInteractable(index >= 0);
}

// Unlike in AdventureViewScreen, going back has to be confirmed here before the arena is left.
void UnitRewardSelectorScreen::OnBackButton() { exitConfirmation.Show(Game::LeaveBattle); }

void UnitRewardSelectorScreen::Describe(Fields& fields) { FIELDS(units, options, confirmButton, exitConfirmation); }

// ---- the end of it ----

void AdventureRewardsPopup::OnShow() {
    const AdventureMode& mode = *AdventureMode::Get();
    rewards->ShowAll(mode.RewardSummary());
    mode.CurrentState().Subscribe(showing, [this, &mode](AdventureState state) {
        if (state == AdventureState::NotStarted) return;  // the next period has begun, and he reads on
        completedPicture->SetActive(state == AdventureState::Completed);
        finishedLabel->SetText((state == AdventureState::Completed ? completed : died)
                                   .Localize({Tokens::Level(mode.CurrentStageNumber())}));
    });
    homeButton->Clicks().Subscribe(showing, [this] { OnBackButton(); });
    if (IAutoPilot::IsActive()) Frame::Get().AfterFrames(showing, 10, [this] { OnBackButton(); });
}

// While the run is over, this leaves the arena. Once the next period has begun, the state is
// neither Completed nor Died, so only the popup closes and the player stays where he is.
void AdventureRewardsPopup::OnBackButton() {
    const AdventureState state = AdventureMode::Get()->CurrentState();
    if (state == AdventureState::Completed || state == AdventureState::Died) Game::LeaveBattle();
    else Hide();
}

void AdventureRewardsPopup::Describe(Fields& fields) {
    FIELDS(completedPicture, finishedLabel, completed, died, rewards, homeButton);
}

// ---- the store ----

void ExchangePanel::OnShow(int index) {
    ArenaStoreController& store = *ArenaStoreController::Get();
    // As with the stages, an index outside the entries throws.
    const ExchangeEntry& entry = store.ExchangeEntries().at(static_cast<size_t>(index));
    const auto goods = entry.reward.AsRewardInfo();
    reward->Show(goods);
    nameText->SetText(goods->Name());
    skin->ActivateSkin(static_cast<int>(entry.rarity));
    button->Show(PriceInfo(
        SingleCurrencyInstance(entry.currency, entry.amountRequired), [&store, index] { store.TryExchange(index); },
        PaidByController));
    // StartWith gives one event at once, so the limit is written when the panel is shown and not
    // only after the first exchange.
    store.Changes().StartWith({}).Subscribe(showing, [this, &store, index] {
        const int left = store.ExchangesLeft(index);
        limitText->SetText(limit.Localize({Tokens::Amount(left)}));
        // With nothing left only the button goes; the goods and the limit stay to be seen.
        button->Owner().SetActive(left > 0);
    });
}

void ExchangePanel::Describe(Fields& fields) { FIELDS(reward, nameText, limitText, limit, button, skin); }

void ArenaStoreScreen::OnShow() {
    const ArenaStoreController& store = *ArenaStoreController::Get();
    // A function is passed and not a timer, so the text can ask the store again while it is shown.
    timerText->Follow(showing, [&store] { return store.Timer(); });
    tickets->Show(Currency::ArenaTickets);
    std::vector<int> all(store.ExchangeEntries().size());
    std::ranges::generate(all, [n = 0]() mutable { return n++; });
    exchangeLayout->ShowAll(all);
}

void ArenaStoreScreen::Describe(Fields& fields) { FIELDS(timerText, tickets, exchangeLayout); }

}  // namespace dawn
