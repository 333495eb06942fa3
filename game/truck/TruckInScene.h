#pragma once

#include "engine/camera/Camera.h"
#include "engine/models/ground/GroundMark.h"
#include "engine/motion/Tween.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/presentation/DecorPreview.h"
#include "game/truck/TravelTruck.h"
#include "game/truck/TruckModel.h"

// The truck as players see it: in the city, and alone in a yard of its own.
namespace dawn {

// The truck in the city's scene. A tap opens its screen, and its sign says whether there is something to do.
class CenterTravelTruckBehaviour : public Behaviour {
public:
    std::vector<Vector2> wayOut;  // the places on the ground by which it leaves the city
    float wayOutTime = 5;
    AudioClipPlayback engineSound;

    void Activate(CenterTravelTruckController& controller);
    // Drives out of the city, and the camera goes along.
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

// Shows a truck from near, turns and tilts it as the player swipes, and shows what each new level brings: it gets dark
// but for one light, the camera flies there, the thing appears in a cloud of dust, and the truck shakes. Below it are a
// TruckModel and a camera, which hangs on a rig.
class CenterTravelTruckPreviewBehaviour : public Behaviour, public IUpdated {
public:
    Handle<PreviewCameraSnapshotBehaviour> startSnapshot,
        defaultSnapshot;  // the camera comes from the first, and stays at the second
    float cameraTransitionTime = 0.5f;
    float newsTime = 1;             // so long the player looks at what is new
    float closeness = 0.6f;         // how much of the usual view the camera shows then
    Vector2 zoomRange{0.6f, 1.2f};  // how far the player can zoom
    Vector2 tiltRange{14, 62};      // degrees from which one may look down at it
    Vector2 swipeSpeed{300, 110};   // degrees, for a swipe across the whole screen: around it, and up and down
    float movementInertiaFadeSpeed = 5;
    float lightTransitionDuration = 0.4f;
    Color duskTint = Color::Hex(0x56609A), spotlightTint = Color::Hex(0xFFF3D6);  // around it, and on it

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
    float HomeZoom() const;
    Sequence MoveCamera(Vector3 place, float zoom) const;
    Sequence MoveCameraHome() const;
    Tween TurnTo(Quaternion turn) const;
    void Turn(Vector2 degrees);
    Tween SetLights(float dusk);
    void ShowLights();

    Handle<TruckModel> model;
    Handle<Camera> camera;
    Quaternion homeTurn;  // the turn that the truck has by itself
    Vector2 velocity;
    float dusk = 0;  // how far the spotlight has taken over
    Handle<GroundMark> spotlight;
    bool isSwiping = false;
    Property<bool> isAnimationPlaying{false};
    Sequence tween;
};

}  // namespace dawn
