/*
 * Fills the bar's screen and its troop panels from RaidMechanic, and keeps them current for as
 * long as they are shown. BarScreen works out from the raids' activity, the tutorial and the
 * current center what is open; it shows each troop panel first and locks it afterwards if troops
 * are still closed. In a panel, isAvailable steers the timer, the main button and the state
 * updates, and SetAvailable switches it. The two indicators turn their own objects on and off as
 * currencies or raids change.
 */
#include "game/screens/raids/BarScreens.h"

#include "framework/core/MessageService.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "framework/ui/values/UIHelper.h"
#include "game/effects/RewardFlight.h"
#include "game/modes/Game.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Center.h"
#include "game/raids/RaidScreenIds.h"
#include "game/raids/RaidTutorials.h"

namespace dawn {

void TroopsUpgradeIndicator::OnShow(TroopsProduction& production) {
    // Each level has its own cost, so a new level drops the currency subscriptions made for the
    // old one. This comes before the check for the highest level; otherwise a late currency change
    // could turn the indicator on again.
    production.Level().Subscribe(showing, [this, &production] {
        currencies.Renew();
        currencies.EndWith(showing);
        if (production.IsMaxLevel()) return Owner().SetActive(false);
        const CurrencyInstance cost = production.UpgradeCost();
        // The cost is captured by value, as the handler outlives this callback.
        cost.CurrencyChangedSub().Subscribe(currencies, [this, cost] { Owner().SetActive(cost.CanSpend()); });
    });
}

void RaidFinishedIndicator::OnShow(bool isWanted) {
    if (!isWanted || !ICenter::Current() || ICenter::Current()->EventId()) return Owner().SetActive(false);
    // StartWith runs the handler once without a message, so a raid that finished before the screen
    // opened shows too.
    Message::Receive<RaidStatusMessage>().AsUnit().StartWith({}).Subscribe(
        showing, [this] { Owner().SetActive(RaidMechanic::Get()->IsAnyRaidFinished()); });
}

// ---- troops ----

void BarTroopsPanel::OnShow() {
    TroopsProduction* production = RaidMechanic::Get()->GetProduction(type);
    icon->Show(TroopsMiniPanelContext::Player(type));
    nameText->SetText(Skin(RaidsExtensions::ToCurrency(type))->Name());
    FlyRewardsTo(showing, RaidsExtensions::ToCurrency(type), icon->Owner());
    // Reads isAvailable at the click, so the same subscription serves the panel before and after
    // it is unlocked.
    button->Clicks().Subscribe(showing, [this] {
        if (!isAvailable) return ShowWarning(lockedNotificationText.Localize());
        UiManager::Get().ShowUiElement(Screens::RaidTroopsScreen, type, {.force = true});
    });
    timer->Follow(showing, [this, production] { return isAvailable ? production->FinishTimer() : nullptr; });
    // Without a production the panel ends up locked, and the claim handler, which dereferences it,
    // is not subscribed.
    if (!production) return SetAvailable(false);
    claimButton->Clicks().Subscribe(showing, [this, production] { (void)production->TryClaim(&icon->Owner()); });
    SetAvailable(true);
}

void BarTroopsPanel::SetAvailable(bool available) {
    TroopsProduction* production = RaidMechanic::Get()->GetProduction(type);
    // A request to unlock has no effect for a type without production: available = true still
    // gives false here, and the locked look follows.
    isAvailable = available && production;
    if (isAvailable) {
        upgradeIndicator->Show(production);
        production->State().Subscribe(showing, [this, production] { OnState(*production); });
        return;
    }
    skinSwitcher->ActivateSkin(3);
    amountText->SetText("");
    claimButton->Owner().SetActive(false);
    supportRequestPanel->Hide(TransitionMode::Inner3);
    upgradeIndicator->Hide(TransitionMode::Inner3);
}

void BarTroopsPanel::OnState(TroopsProduction& production) {
    // The subscription to the state lasts until the panel hides, even if SetAvailable(false) comes
    // in between. Without this check a change of state would draw over the locked look.
    if (!isAvailable) return;
    const TroopsProductionState state = production.State();
    skinSwitcher->ActivateSkin(static_cast<int>(state));
    claimButton->Owner().SetActive(state == TroopsProductionState::TroopsReady);
    // Hidden for every state first; only training, the case left at the end, shows it again.
    supportRequestPanel->Hide(TransitionMode::Inner3);
    if (state == TroopsProductionState::Available) return amountText->SetText(idleText.Localize());
    if (state == TroopsProductionState::TroopsReady)
        return amountText->SetText("×" + UIHelper::FormatNumber(production.TroopsReady()));
    amountText->SetText(trainingText.Localize());
    supportRequestPanel->Show(SupportFor(production));
}

void BarTroopsPanel::Describe(Fields& fields) {
    FIELDS(icon, nameText, amountText, timer, upgradeIndicator, supportRequestPanel, claimButton, button, skinSwitcher,
           lockedNotificationText, idleText, trainingText);
}

// ---- the bar ----

void BarScreen::OnShow() {
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    const auto isMet = [tutorial](AuxiliaryTutorialType scenario) {
        return tutorial && tutorial->IsScenarioCompletedOrRunning(scenario);
    };
    const bool isActive = RaidMechanic::Get()->IsActive();
    const bool hasRaids = isActive || isMet(Tutorials::C3_RaidWelcome);
    // The center is read only while raids are active. At index 3 troops are open whatever the
    // tutorial says; at index 2 they need C3_RaidTroops to be completed, and a scenario that is
    // merely running is not enough.
    const bool hasTroops =
        isActive && (ICenter::Current()->Index() >= 3 || (tutorial && tutorial->IsCompleted(Tutorials::C3_RaidTroops)));
    for (size_t i = 0; i < troopsButtons.size(); ++i) {
        // The type has to be set before Show, because the panel's OnShow looks up its production
        // by it.
        troopsButtons[i]->type = AllTroopsTypes[i];
        troopsButtons[i]->Show();
        if (!hasTroops) troopsButtons[i]->SetAvailable(false);
    }
    if (unlockTroopsChannel) {
        // Unlocks the panels in place when the message comes, without showing the screen again.
        unlockTroopsChannel->OnMessage().Subscribe(showing, [this] {
            for (const auto& troops : troopsButtons) troops->SetAvailable(true);
        });
    }
    raidIndicator->Show(true);
    raidButton->ActivateSkin(hasRaids ? 0 : 1);
    toRaidsButton->Clicks().Subscribe(showing, [this, hasRaids] {
        if (!hasRaids) return ShowWarning(raidsLockedNotificationText.Localize());
        UiManager::Get().ShowUiElement(Screens::RaidsScreen, {}, {.force = true});
    });
}

void BarScreen::Describe(Fields& fields) {
    // OnShow pairs the panels with AllTroopsTypes by index, so their number is fixed.
    FIELD(troopsButtons, Between(3, 3));
    FIELDS(raidIndicator, raidButton, toRaidsButton, raidsLockedNotificationText, unlockTroopsChannel);
}

void RegisterBarScreens(Types& types) { AddScreen<BarScreen>(types, Screens::BarScreen); }

}  // namespace dawn
