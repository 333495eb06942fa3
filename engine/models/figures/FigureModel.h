#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/models/figures/FigureLook.h"
#include "engine/motion/SkeletalAnimation.h"

namespace dawn {

class Animator;
class Types;

// Somebody who stands and walks about. He looks where his object does, and walks or runs as fast as that moves. Beyond
// that he shows what an Animator beside him does, or what he is told:
//
//     figure.Play("Cheer");          once, then he goes on as before
//     figure.Play("Sleeping", true); until something else plays
class FigureModel : public Renderer, public ILateUpdated {
public:
    Handle<Sprite> picture;                 // his FigureLook; for any other picture, somebody
    float height = 1;                       // times that of his figure
    FigureTool carries = FigureTool::None;  // in place of what his figure holds
    bool isArmed = true;                    // if not, he has left behind what he holds

    const FigureLook& Look() const;
    // Gives the animation, whose events tell when a blow falls.
    SkeletalAnimation& Play(const std::string& clip, bool loop = false);
    Moment Now() const;

    Bounds WorldBounds() const override;
    void LateUpdate() override;
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;

private:
    Vector3 last;
    float speed = 0, step = 0, rest = 0;
    Handle<Animator> animator;
    Handle<SkeletalAnimation> played;
};

void RegisterFigures(Types& types);

}  // namespace dawn
