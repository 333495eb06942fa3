#pragma once

#include "engine/camera/Camera.h"

namespace dawn {

// On a camera below its rig: shows what the rig stands at in the middle of what windows leave free, not of the screen.
// It moves aside while a window comes in, so whoever sends the rig somewhere needs to know nothing of windows.
class BesideWindows : public Behaviour, public ILateUpdated {
public:
    bool isAbove = false;  // also above windows at the bottom of a phone; if not, whoever sends the rig sees to that

    void Describe(Fields& fields) override;
    void LateUpdate() override;

protected:
    void OnEnable() override { LateUpdate(); }
};

// On a camera's rig: a wide window sees the same place from nearer and lower, so that it is filled from side to side.
class WideView : public Behaviour {
public:
    Vector3 rotation, eye;  // of the rig, and where the camera is below it
    float fieldOfView = 0;  // with perspective, if it isn't 0

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    void Look(Camera& camera, bool isWide);

    // How the camera looks in a high window.
    Quaternion usualRotation;
    Vector3 usualEye;
    bool isUsuallyOrthographic = true;
    float usualFieldOfView = 0;
};

// What a phone shows above a sheet, a wide window shows beside it: as large, and so half as much from top to bottom.
float ZoomBesideSheet(float onPhone);
// How much of the width that a camera shows is free.
float FreeShareOfWidth();

}  // namespace dawn
