#pragma once

#include "engine/frame/Frame.h"
#include "framework/core/SequenceSSM.h"
#include "framework/presentation/Effects.h"

namespace dawn {

class Camera;

// Where effects live, in the world and on the screen. Nothing is shown before it is initialised.
class EffectsManager {
public:
    static EffectsManager& Get() { return Frame::Get().Own<EffectsManager>(); }

    void Initialize();
    // Ends the effects of the game mode.
    void ReleaseEffects();

    // Steps of a sequence: one for start-up, one for leaving a game mode.
    static StackState InitializeState();
    static StackState ReleaseEffectsState();

    bool IsInitialized() const { return static_cast<bool>(world); }
    SceneObject* WorldRoot() const { return world.Get(); }
    SceneObject* ScreenSpaceEffectsRoot() const { return screenSpace.Get(); }
    SceneObject* OverlayEffectsRoot() const { return overlay.Get(); }

    // The camera through which the player sees the world: that of the city, or, while it rests, that of some other
    // place.
    static const Camera* SeenThrough();

    // The master of effects that have no other. It ends with the game mode.
    SceneObject* MasterOfPlace() const { return masterObject.Get(); }
    // Links a new effect to its master. False when that is off.
    static bool SetMasterObject(SceneObject& masterObject, VisualEffect& effect);

private:
    Handle<SceneObject> world, screenSpace, overlay, masterObject;
};

}  // namespace dawn
