#include "framework/ui/UiManager.h"
#include "game/screens/merge/MergeTwoScreen.h"

namespace dawn {

void RegisterMergeScreens(Types& types) {
    AddScreen<MergeTwoScreen>(types, UiElementType::MergeTwoScreen);
    types.Add<MergeTwoElementInfoPopup>();
    types.Add<MergeTwoStoragePopup>();
    types.Add<MergeTwoStorePopup>();
}

}  // namespace dawn
