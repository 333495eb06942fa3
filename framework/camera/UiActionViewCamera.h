#pragma once

#include "engine/camera/Camera.h"
#include "engine/motion/Tween.h"

namespace dawn {

// A second camera, which shows a place of the world inside a screen. It keeps its height and direction.
class UiActionViewCamera : public Behaviour {
public:
    // A size of 0 or less leaves it as it is.
    void Activate(Vector3 worldPosition, float orthographicSize);
    void Deactivate();

    void FocusOnWorldPoint(Vector3 worldPoint);
    void FocusOnWorldPointAnimated(Vector3 worldPoint, float duration, Callback<void()> onFinished = {});
    // Then goes along its line of sight until the ground is 50 away. Gives the place where that is.
    Vector3 SetCameraPosition(Vector3 position);

    // Only a sign to others who share this camera: it moves all the same.
    void Lock() { isLocked = true; }
    void Unlock() { isLocked = false; }
    bool IsLocked() const { return isLocked; }

protected:
    void OnStart() override;

private:
    Camera& View() const { return *Owner().Get<Camera>(); }
    Vector3 PositionFor(Vector3 worldPoint) const;

    bool isLocked = false;
};

}  // namespace dawn
