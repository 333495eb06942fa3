#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/graphics/Sprite.h"

namespace dawn {

#define FIGURE_POSES(X) X(Upright, 0) X(Sitting, 1) X(Lying, 2) X(Working, 3) X(Cheering, 4)
NAMED_ENUM(FigurePose, int32_t, FIGURE_POSES)

// Somebody who walks about: the bust of an emoji on two legs, or a whole one, such as a dog or a truck, without. It looks
// where its object does and walks as fast as that moves.
class FigureModel : public Renderer, public ILateUpdated {
public:
    Handle<Sprite> picture;
    bool hasLegs = true;
    float height = 2.1f;                  // in metres
    Color trousers = Color::Hex(0x4A5568);
    Handle<Sprite> carried;               // in its hands
    Handle<Sprite> mood;                  // above its head
    // An Animator beside it changes that with its states: those that are called like a pose, such as "Lying".
    FigurePose pose = FigurePose::Upright;

    // How it moves at present: metres a second, and how far through a step of both legs it is, 0 to 1.
    float Speed() const { return speed; }
    float Step() const { return step; }

    Bounds WorldBounds() const override;
    void LateUpdate() override;
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;

private:
    Vector3 last;
    float speed = 0, step = 0;
};

}  // namespace dawn
