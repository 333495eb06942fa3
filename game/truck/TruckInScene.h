#pragma once

#include "engine/camera/Camera.h"
#include "engine/motion/Tween.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/presentation/DecorPreview.h"
#include "game/truck/TravelTruck.h"
#include "game/truck/TruckModel.h"

// The truck as players see it: in the city, and alone in a yard of its own.
namespace dawn {

// In the city's scene. A tap opens its screen, and its sign says whether there is something to do.
class CenterTravelTruckBehaviour : public Behaviour {
public:
    std::vector<Vector2> wayOut;  // places on the ground, by which it leaves the city
    float wayOutTime = 5;
    AudioClipPlayback engineSound;

    void Activate(CenterTravelTruckController& controller);
    // The last that the city sees of it. The camera goes along.
    void Leave();
    void ShowMarker() { SetMarker(true); }
    void HideMarker() { SetMarker(false); }

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    void SetMarker(bool isShown);
    void Refresh();

    Handle<CenterTravelTruckController> truck;
    Handle<TruckModel> model;
    bool hasMarker = true;
    Lifetime following;
};

// Shows a truck from near, turns it as the player swipes, and shows what each new level brings: the camera flies there,
// it appears in a cloud of dust, and the truck shakes. Below it are a TruckModel and a camera, which hangs on a rig.
class CenterTravelTruckPreviewBehaviour : public Behaviour, public IUpdated {
public:
    Handle<PreviewCameraSnapshotBehaviour> startSnapshot,
        defaultSnapshot;  // the camera comes from the one, and stays at the other
    float cameraTransitionTime = 0.5f;
    float newsTime = 1;             // for the player to look at what is new
    float closeness = 0.6f;         // of the camera then: how much of the usual it shows
    Vector2 zoomRange{0.6f, 1.2f};  // of the player's
    float turnSpeed = 300;          // degrees, for a swipe across the whole screen
    float movementInertiaFadeSpeed = 5;

    void Activate(CenterTravelTruckController& controller);
    const Property<bool>& IsAnimationPlaying() const { return isAnimationPlaying; }

    void Update() override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override { tween.Kill(); }

private:
    void ShowUpgrade(int visualLevel);
    Sequence MoveCamera(Vector3 place, float zoom) const;
    Sequence MoveCameraHome() const;
    Tween TurnHome() const;
    void Turn(float degrees);

    Handle<TruckModel> model;
    Handle<Camera> camera;
    Quaternion homeTurn;  // of the truck
    float velocity = 0;
    bool isSwiping = false;
    Property<bool> isAnimationPlaying{false};
    Sequence tween;
};

}  // namespace dawn
