/*
 * Puts the look that belongs to a control's state on the object: at once on waking, then through
 * Wear() at each later change. Which look that is comes from For(), and an empty answer leaves the
 * object as it is.
 */
#include "framework/ui/skins/ControlSkins.h"

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "engine/motion/Tween.h"

namespace dawn {

void ControlSkins::OnWake() {
    auto* control = Owner().GetHereOrAbove<Control>();
    if (!control) return LogError(Owner().Name() + " is no control, nor does it lie on one");
    if (const std::optional<Appearance>& skin = For(control->State())) skin->Apply(Owner());
    control->State().Changes().Subscribe(UntilDestroyed(), [this](ControlState state) {
        if (const std::optional<Appearance>& skin = For(state)) Wear(*skin);
    });
}

const std::optional<Appearance>& ControlSkins::For(ControlState state) const {
    switch (state) {
        case ControlState::Pressed: return pressed;
        case ControlState::Disabled: return disabled;
        case ControlState::Selected: return selected ? selected : normal;
        default: return normal;
    }
}

void ControlSkins::Wear(const Appearance& skin) {
    changing.Renew();
    const Appearance before = Appearance::Of(Owner(), skin);
    skin.Apply(Owner());
    if (duration <= 0) return;
    // By now the whole look is on, so what can't be blended has changed already. This sets the
    // blendable part back to share 0, from where the tween takes it to 1.
    skin.After(before, 0).Apply(Owner());
    To([] { return 0.0f; }, [this, before, skin](float share) { skin.After(before, share).Apply(Owner()); }, 1,
       duration)
        .SetEase(ease)
        .SetTime(TimeKind::Unscaled)
        .SetTarget(this)
        .Play(changing);
}

void ControlSkins::Describe(Fields& fields) { FIELDS(normal, pressed, disabled, selected, duration, ease); }

}  // namespace dawn
