#include "game/screens/city/PremiumAdvPanel.h"

#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/modules/Module.h"
#include "game/purchases/GamePurchases.h"
#include "game/resources/ResourceScreens.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

void PremiumAdvPanel::OnShow() {
    button->SetText(promise.Localize());
    button->Clicks().Subscribe(showing, [] { UiManager::Get().ShowUiElement(Screens::Store, {}, {.force = true}); });
    condition.Follow(showing, [this](bool isStoreOpen) {
        const bool isOffered = isStoreOpen && HasScreen(Screens::Store);
        Message::Receive<AnyInAppPurchaseCompleted>().AsUnit().StartWith({}).Subscribe(
            showing, [this, isOffered] { Owner().SetActive(isOffered && !AgentsController::IsPremium()); });
    });
}

void PremiumAdvPanel::Describe(Fields& fields) { FIELDS(promise, condition, button); }

}  // namespace dawn
