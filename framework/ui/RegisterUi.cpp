#include "engine/base/Types.h"
#include "framework/ui/Companions.h"
#include "framework/ui/ElementTransition.h"
#include "framework/ui/InFreeArea.h"
#include "framework/ui/SafeArea.h"
#include "framework/ui/TakenPlaces.h"

namespace dawn {

void RegisterUi(Types& types) {
    types.Add<AutoHide>();
    types.Add<ElementTransition>();
    types.Add<InFreeArea>();
    types.Add<CoversSigns>();
    types.Add<LinkedScreen>();
    types.Add<OnlyInside>();
    types.Add<PixelLine>();
    types.Add<ReleaseHideHandler>();
    types.Add<SafeAreaExtender>();
    types.Add<SafeAreaFitter>();
}

}  // namespace dawn
