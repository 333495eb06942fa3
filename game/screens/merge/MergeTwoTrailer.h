#pragma once

#include "engine/models/SolidModel.h"
#include "framework/presentation/Effects.h"

namespace dawn {

// The trailer in the city. A tap on it opens the merge board. It is shut until the player has been shown the board, and
// then its hatch opens before his eyes.
class MergeTwoTrailerBehaviour : public Behaviour {
public:
    Handle<Sprite> closedSign;
    Handle<SceneObject> hatch;
    Vector3 openAngles;
    float openingTime = 1.2f;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override { info = {}; }

private:
    void SetOpen(bool value);

    std::optional<bool> isOpen;
    CanvasEffectInstance info;  // shown over it while it is open
};

}  // namespace dawn
