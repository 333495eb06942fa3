/*
 * Offers the premium subscription with a promise and a button that opens the store at its gems.
 * The store's condition and each completed purchase both lead to Refresh, which decides whether
 * the panel is seen.
 */
#include "game/screens/city/PremiumAdvPanel.h"

#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/modules/Module.h"
#include "game/purchases/GamePurchases.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

void PremiumAdvPanel::OnShow() {
    button->SetText(promise.Localize());
    button->Clicks().Subscribe(showing,
                               [] { UiManager::Get().ShowUiElement(Screens::Store, StoreTab::Gems, {.force = true}); });
    condition.Follow(showing, [this](bool isOpen) {
        isStoreOpen = isOpen;
        Refresh();
    });
    Message::Receive<AnyInAppPurchaseCompleted>().Subscribe(showing, [this] { Refresh(); });
}

void PremiumAdvPanel::Refresh() {
    // All three must hold, so the offer goes once a purchase has made the player premium.
    Owner().SetActive(isStoreOpen && HasScreen(Screens::Store) && !AgentsController::IsPremium());
}

void PremiumAdvPanel::Describe(Fields& fields) { FIELDS(promise, condition, button); }

}  // namespace dawn
