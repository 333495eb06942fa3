#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Behaviour.h"

// Doors that open for whoever comes near, and what tells figures that they are outdoors.
namespace dawn {

// Stands open while somebody is in the collider on its object or below it.
class Door : public Behaviour {
public:
    float transitionTime = 0.5f;
    Ease openEase = Ease::OutQuad;

    void Open();
    void Close();

    void Describe(Fields& fields) override;

protected:
    // Adds the movement from closed to open.
    virtual void AddMotion(Sequence& motion) = 0;

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override { openTween.Kill(); }

private:
    Tween& Motion();
    Tween openTween;
    int agentsInDoorway = 0;
};

// Turns about its upright axis.
class HingedDoor : public Door {
public:
    Handle<SceneObject> doorObject;
    float openedAngle = 122;
    void Describe(Fields& fields) override;

protected:
    void AddMotion(Sequence& motion) override;
};

class Gates : public Door {
public:
    Handle<SceneObject> leftDoor, rightDoor;
    float leftOpenedAngle = 122, rightOpenedAngle = 122;
    void Describe(Fields& fields) override;

protected:
    void AddMotion(Sequence& motion) override;
};

// Moves sideways, or upwards.
class SlidingDoor : public Door {
public:
    Handle<SceneObject> doorObject;
    float openedPosition = 0;
    bool yAxis = false;
    void Describe(Fields& fields) override;

protected:
    void AddMotion(Sequence& motion) override;
};

// Stands on a figure whose look depends on whether it is outdoors.
class BaseOutdoorsHandler : public Behaviour {
public:
    virtual bool Outdoors() const = 0;
    virtual void SetOutdoors(bool value) = 0;
};

// Stands beside a collider: whoever enters that is now outdoors, or indoors.
class OutdoorsTrigger : public Behaviour {
public:
    bool outdoors = false;
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
};

}  // namespace dawn
