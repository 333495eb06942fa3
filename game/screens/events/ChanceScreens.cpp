/*
 * Runs what the chance games have in common: the choice between two bets, the chips panel, the
 * price button and the course of one roll. A bet button writes the game's Modified flag, and the
 * change comes back through subscriptions that restyle both buttons and rebuild the price. Paying
 * that price calls Roll, which locks the controls and plays the sequence that the derived screen
 * returns from Play. The roll ends in Finish, reached either by the last callback of the sequence
 * or by closing the screen, and isPlaying lets only the first of them act.
 */
#include "game/screens/events/ChanceScreens.h"

#include "engine/canvas/Layout.h"
#include "engine/scene/RectTransform.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/effects/RewardFlight.h"
#include "game/modules/Places.h"
#include "game/quests/QuestsController.h"
#include "game/screens/modules/FocusOnModule.h"

namespace dawn {

// ---- the bet ----

void ChipMechanicModifierButton::OnShow() {
    auto* game = ServicesRegistry::Get<IChipMechanic>();
    if (!game) return;
    button->SetText(UIHelper::FormatMultiplierFloat(modified ? game->ModifierCost() : 1, "0"));
    game->Modified().Subscribe(showing, [this](bool isRaised) { UpdateState(isRaised); });
    button->Clicks().Subscribe(showing, [this, game] { game->Modified() = modified; });
}

void ChipMechanicModifierButton::UpdateState(bool isRaised) {
    constexpr float Depth = 7, Seconds = 0.1f;
    // With the flag lowered, the button whose modified is false is chosen and sinks to 7, while
    // its twin goes to 0. Once the flag is raised they swap.
    const bool isChosen = isRaised == modified;
    skin->ActivateSkin(isChosen ? 1 : 0);
    // The old tween has to go first, or two of them would write the same depth. The new one starts
    // from the current value of sunk, so quick changes don't make the button jump.
    tween.Kill();
    tween = To([this] { return sunk; }, [this](float now) { Sink(now); }, isChosen ? Depth : 0, Seconds);
    tween.SetEase(Ease::OutBounce).SetTime(TimeKind::Unscaled).Play(showing);
}

void ChipMechanicModifierButton::Sink(float depth) {
    sunk = depth;
    RectTransform& rect = button->Owner().MakeRect();
    // The layout has to leave this rect alone, as the offsets are set by hand from here on.
    button->Owner().GetOrAdd<LayoutElement>().ignored = true;
    rect.Stretch();
    // Both offsets get the same shift, so the button moves down without changing its height.
    rect.SetOffsetMin({0, -depth});
    rect.SetOffsetMax({0, -depth});
}

void ChipMechanicModifierButton::Describe(Fields& fields) { FIELDS(modified, button, skin); }

// ---- chips ----

void ChipMechanicQuestsButton::OnShow() {
    QuestsButton::OnShow();
    FlyRewardsTo(showing, Currency::EventChipResource, Owner());
}

void ChipMechanicQuestsButton::OnTap() {
    const auto quests = QuestsController::Current();
    const auto ready = quests ? quests->Quests().GetQuest([](const Quest& quest) {
        return quest.State() == QuestState::AwaitingForClaim &&
               quest.Info().reward.HasCurrency(Currency::EventChipResource);
    })
                              : nullptr;
    // Over the window of the game, which lets nothing else open.
    if (!ready) return UiManager::Get().ShowUiElement(screen, {}, {.mode = mode, .force = true});
    // One tap claims one quest, and the next tap searches again.
    ready->Claim();
    rewardSound.Play();
}

void ChipMechanicQuestsButton::Describe(Fields& fields) {
    QuestsButton::Describe(fields);
    FIELDS(rewardSound);
}

void ChipsPanel::OnShow() {
    const ICurrencyData* chips = Data(Currency::EventChipResource);
    if (!chips) return;
    costIcon.LoadImmediate(Icon(Currency::EventChipResource));
    chips->Amount().Subscribe(showing, [this] { Refresh(); });
    questsButton->Show();
    if (const ModuleController* house = ICenter::Current()->FindModule(Places::Module_Other_1))
        FocusOnModule(showing, *house);
}

void ChipsPanel::Refresh() {
    cost->SetText(Format("{0}/{1}", Data(Currency::EventChipResource)->DisplayedValue(),
                         ServicesRegistry::Get<IChipMechanic>()->ChipCost()));
}

void ChipsPanel::OnHide() {
    questsButton->Hide();
    if (ICenter::Current()) LeaveModule(ICenter::Current()->FindModule(Places::Module_Other_1));
}

void ChipsPanel::Describe(Fields& fields) { FIELDS(costIcon, cost, questsButton); }

// ---- any of them ----

void ChanceScreen::OnShow() {
    auto* game = ServicesRegistry::Get<ChipGameController>();
    if (!game) return Hide();
    chipsPanel->Show();
    x1ModifierButton->Show();
    x2ModifierButton->Show();
    Block(false);
    // The skip button goes away after one tap. Block(true) brings it back for the next roll.
    skipButton->Clicks().Subscribe(showing, [this] {
        accelerator.OnClick();
        skipButton->Owner().SetActive(false);
    });
    accelerator.OnShow(*this);
    game->Modified().Subscribe(showing, [this] { UpdateCost(); });
    resultText->SetText("");
}

void ChanceScreen::OnHide() {
    accelerator.OnHide();
    // Comes before the bet is reset below, so a roll that is cut short is still paid out under the
    // bet it was made with.
    Finish();
    chipsPanel->Hide();
    x1ModifierButton->Hide();
    x2ModifierButton->Hide();
    priceButton->Hide();
    if (auto* game = ServicesRegistry::Get<ChipGameController>()) game->Modified() = false;
}

void ChanceScreen::UpdateCost() {
    chipsPanel->Refresh();
    const auto* game = ServicesRegistry::Get<ChipGameController>();
    priceButton->Show(PriceInfo(SingleCurrencyInstance(game->Currency(), game->ChipCost()), [this] { Roll(); })
                          .WithSpendContext(EventGambling(Event()))
                          .WithHelp());
}

void ChanceScreen::Block(bool isBlocked) {
    priceButton->SetBlocked(isBlocked);
    x1ModifierButton->button->SetInteractable(!isBlocked);
    x2ModifierButton->button->SetInteractable(!isBlocked);
    // Skipping makes sense only during a roll, so this button is on exactly when the others are
    // off.
    skipButton->Owner().SetActive(isBlocked);
}

void ChanceScreen::Roll() {
    resultText->SetText("");
    isPlaying = true;
    Block(true);
    Sequence game = Play();
    // Goes behind everything the derived screen has put into its sequence, so the controls stay
    // locked until the last move is shown.
    game.AppendCallback([this] { Finish(); });
    accelerator.Setup(game).SetTime(TimeKind::Unscaled).Play(showing);
}

// Whoever closes the screen has what he has won.
void ChanceScreen::Finish() {
    // A roll that has ended by itself has already cleared the flag, so closing the screen
    // afterwards pays nothing again.
    if (!std::exchange(isPlaying, false)) return;
    if (auto* game = ServicesRegistry::Get<ChipGameController>()) game->PayAll();
    Block(false);
    OnFinished();
}

// Has to be called once for each prize and in the order of the prizes, as PayNext isn't told which
// reward is on show. Null means nothing was won, and then no prize is released.
void ChanceScreen::ShowResult(const SingleCurrencyInstance* reward) {
    if (!reward) return resultText->SetText(LocalizableText{"{event.nothing}"}.Localize());
    ServicesRegistry::Get<ChipGameController>()->PayNext();
    const ResourceSkin* skin = Skin(reward->type);
    resultText->SetText((skin ? skin->Name() + ": " : "") + UIHelper::FormatNumberDelta(reward->amount));
    Message::Publish(RewardsClaimedMessage(&resultText->Owner(), {ClaimedSkinOf(*reward)}));
}

void ChanceScreen::Describe(Fields& fields) {
    FIELDS(resultText, chipsPanel, x1ModifierButton, x2ModifierButton, priceButton, skipButton);
}

}  // namespace dawn
