/*
 * Passes a skin number from a switcher to the reactors below it, each of which applies the look at
 * that place in its own list. SkinTransition feeds a switcher from a control's state, and
 * RegisterSkins() makes the classes known to the type registry.
 */
#include "framework/ui/skins/SkinSwitcher.h"

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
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
    // With two skins, 0 and 1 are applied, while -1 and 7 leave the object alone.
    if (index >= 0 && static_cast<size_t>(index) < skins.size()) skins[static_cast<size_t>(index)].Apply(Owner());
}

void SkinReactor::Describe(Fields& fields) { FIELDS(skins); }

void SkinTransition::OnStart() {
    if (!target) target = Owner().Get<SkinSwitcher>();
    auto* control = Owner().GetHereOrAbove<Control>();
    if (!control || !target) return LogError(Owner().Name() + " needs a control to follow, and a switcher");
    control->State().Subscribe(UntilDestroyed(), [this](ControlState state) {
        // Selected counts as normal here. With pressedSkin left out, a press sends no number, so
        // the switcher keeps the one it had.
        const std::optional<int> skin = state == ControlState::Pressed    ? pressedSkin
                                        : state == ControlState::Disabled ? disabledSkin
                                                                          : normalSkin;
        if (skin && target) target->ActivateSkin(*skin);
    });
}

void SkinTransition::Describe(Fields& fields) { FIELDS(target, normalSkin, pressedSkin, disabledSkin); }

void RegisterSkins(Types& types) {
    types.Add<CircleGraphic>();
    types.Add<ControlSkins>();
    types.Add<SkinReactor>();
    types.Add<SkinSwitcher>();
    types.Add<SkinTransition>();
}

}  // namespace dawn
