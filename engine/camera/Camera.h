#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/input/Input.h"
#include "engine/physics/Physics.h"

namespace dawn {

// Sees the world from its object, along the object's forward direction. Without a program that draws, it still knows
// what is where on the screen.
//
// Pixels are counted from the lower left corner of its picture: the window, or the target's.
class Camera : public Behaviour {
public:
    bool isOrthographic = true;
    float orthographicSize = 5;         // half the height that it shows
    float fieldOfView = 60;             // from top to bottom, in degrees
    LayerMask cullingMask = AllLayers;  // the layers that it shows
    int order = 0;                      // a higher one draws over the others
    std::string target;                 // the picture it draws into, for widgets to show; none is the window
    Vector2 targetSize{512, 512};
    // What it will see soon, if that is known: it is drawn beforehand.
    struct Next {
        Vector3 way;  // from where it is now
        float orthographicSize;
    };
    std::optional<Next> next;
    bool isOutOfFocus = false;  // the pictures that it takes are blurred, to lie behind something

    Vector2 PictureSize() const;
    float Aspect() const { return PictureSize().x / PictureSize().y; }

    // Half the height that it shows of what lies so far ahead.
    float HalfHeightAt(float ahead) const;
    // In the result, z is how far ahead of the camera the point lies.
    Vector3 WorldToScreen(Vector3 point) const;
    // Gives the place in the picture, from 0 to 1 in each direction.
    Vector3 WorldToViewport(Vector3 point) const;
    Ray ScreenRay(Vector2 pixel) const;
    Ray ViewportRay(Vector2 place) const;
    // Gives the place on the ground under a pixel, or none when that looks into the sky.
    std::optional<Vector3> GroundPoint(Vector2 pixel, float height = 0) const;

    // Draws what it sees now into a picture, once. Nothing happens without a program that draws.
    void TakePicture(const std::string& picture);

    // Gives all cameras that are on, in the order in which they draw.
    static std::vector<Handle<Camera>> All();
    // The program that draws says by this how a picture is taken.
    static void SetPhotographer(std::function<void(Camera& camera, const std::string& picture)> photographer);

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
};

// Gives the place where a ray meets the horizontal plane at that height, or none when it never does.
std::optional<Vector3> MeetPlane(const Ray& ray, float height = 0);

// Lets the pointer reach the colliders that the camera on the same object sees.
class SceneRaycaster : public Behaviour, public IRaycaster {
public:
    LayerMask layers = AllLayers;
    std::vector<std::string> passes;  // names of layers that taps go through

    PointerHit Raycast(Vector2 pixel) override;
    bool IsUI() const override { return false; }
    int Order() const override;

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override { Input::Get().Add(WhileEnabled(), *this); }
};

void RegisterCamera(Types& types);

}  // namespace dawn
