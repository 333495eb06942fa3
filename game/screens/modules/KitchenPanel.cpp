#include "game/screens/modules/KitchenPanel.h"

#include "framework/ui/UiManager.h"
#include "game/minigames/MiniGameScreenIds.h"
#include "game/minigames/alchemy/Alchemy.h"
#include "game/modules/CanteenModule.h"

namespace dawn {

void KitchenPanel::OnShow(ModuleController& module) {
    const auto* alchemy = AlchemyService::Get();
    const bool isThere = dynamic_cast<CanteenModuleController*>(&module) && alchemy && alchemy->IsOpen() &&
                         !ICenter::Current()->EventId() && HasScreen(Screens::AlchemyScreen);
    Owner().SetActive(isThere);
    if (!isThere) return;
    alchemyButton->Clicks().Subscribe(
        showing, [] { UiManager::Get().ShowUiElement(Screens::AlchemyScreen, {}, {.force = true}); });
    alchemy->AvailableFuel().Subscribe(showing, [this](int fuel) { hasFuelPoint->SetActive(fuel > 0); });
}

void KitchenPanel::Describe(Fields& fields) { FIELDS(alchemyButton, hasFuelPoint); }

}  // namespace dawn
