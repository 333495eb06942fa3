#include "game/screens/store/StoreScreen.h"

#include "engine/base/Fields.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/ui/UiManager.h"
#include "game/screens/store/ChestDropRateScreen.h"
#include "game/screens/store/ChestOpenScreen.h"
#include "game/ui/Pointer.h"

namespace dawn {

void StoreScreen::OnShow() {
    ServicesRegistry::Register<IQuestHelper>(showing, *this);
    dropRateButton->Clicks().Subscribe(showing, [] {
        UiManager::Get().ShowUiElement(UiElementType::ChestDropRateScreen, {}, {.force = true});
    });
}

void StoreScreen::ShowHelper(QuestContext context) {
    if (context != QuestContext::StoreChest) return;
    const FreeChestPanel& free = *chests->freeChestPanel;
    PointAtControl(free.claimButton->Owner().IsActive() ? free.claimButton.Get() : free.adsButton->button.Get());
}

void StoreScreen::Describe(Fields& fields) {
    fields.Add("chests", chests);
    fields.Add("dropRateButton", dropRateButton);
}

void FreeChestAvailableIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    const auto& chests = *ServicesRegistry::Get<ChestMechanicController>();
    chests.ChestTimer(ChestType::Common).Subscribe(showing, [tell](const auto& timer) { tell(!timer); });
}

void RegisterStoreScreens(Types& types) {
    types.Add<FreeChestAvailableIndicator>();
    AddScreen<StoreScreen>(types, UiElementType::Store);
    AddScreen<ChestOpenScreen>(types, UiElementType::ChestOpenScreen);
    AddScreen<ChestDropRateScreen>(types, UiElementType::ChestDropRateScreen);
}

}  // namespace dawn
