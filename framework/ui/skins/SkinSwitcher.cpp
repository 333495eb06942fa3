#include "framework/ui/skins/SkinSwitcher.h"

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "framework/core/SceneExtensions.h"
#include "framework/ui/skins/CircleGraphic.h"
#include "framework/ui/skins/ControlSkins.h"

namespace dawn {

void SkinSwitcher::ActivateSkin(int index) {
    current = index;
    for (const Handle<SkinReactor>& reactor : GetComponentsInHierarchyBelow<SkinReactor, SkinSwitcher>(Owner())) {
        if (reactor) reactor->ActivateSkin(index);
    }
}

void SkinReactor::ActivateSkin(int index) {
    if (index >= 0 && static_cast<size_t>(index) < skins.size()) skins[static_cast<size_t>(index)].Apply(Owner());
}

void SkinReactor::Describe(Fields& fields) { FIELDS(skins); }

void RegisterSkins(Types& types) {
    types.Add<CircleGraphic>();
    types.Add<ControlSkins>();
    types.Add<SkinReactor>();
    types.Add<SkinSwitcher>();
}

}  // namespace dawn
