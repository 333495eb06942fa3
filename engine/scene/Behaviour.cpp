/*
 * Drives a behaviour through waking, running and ending. Changes of the enabled flag and the
 * ending both go through UpdateRunning, which compares the wanted state with the current one and
 * calls back on a difference.
 */
#include "engine/scene/Behaviour.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"

namespace dawn {

void Behaviour::SetEnabled(bool value) {
    if (enabled == value) return;
    enabled = value;
    if (owner) UpdateRunning();
}

void Behaviour::WakeNow() {
    if (woken) return;
    // Set before the callback, so that an OnWake which changes the enabled flag does not wake it
    // again.
    woken = true;
    Guarded("OnWake", [this] { OnWake(); });
}

void Behaviour::UpdateRunning() {
    if (owner->active) WakeNow();
    // Worked out after waking, because OnWake may have changed these flags.
    bool now = owner->active && enabled && !dying && !IsDestroyed();
    if (running == now) return;
    running = now;
    if (now) {
        owner->GetWorld().Include(*this);
        Guarded("OnEnable", [this] { OnEnable(); });
    } else {
        owner->GetWorld().Exclude(*this);
        whileEnabled.Renew();
        Guarded("OnDisable", [this] { OnDisable(); });
    }
}

void Behaviour::End() {
    if (dying) return;
    // Makes UpdateRunning switch it off, so OnDisable precedes OnDestroy.
    dying = true;
    UpdateRunning();
    if (woken) Guarded("OnDestroy", [this] { OnDestroy(); });
    untilDestroyed.End();
}

void Destroy(Behaviour* behaviour) {
    if (!behaviour || behaviour->IsDestroyed() || behaviour->dying) return;
    SceneObject& owner = behaviour->Owner();
    behaviour->End();
    auto place = std::find_if(owner.behaviours.begin(), owner.behaviours.end(),
                              [behaviour](auto& b) { return b.get() == behaviour; });
    owner.GetWorld().Bury(std::move(*place));
    owner.behaviours.erase(place);
    if (owner.rect) owner.rect->parts = nullptr;
    behaviour->EndLife();
}

}  // namespace dawn
