/*
 * Chooses which motion a figure shows and how far along it is. LateUpdate measures how far the
 * owner moved since the last frame and turns that into a speed and two phases, which Now reads.
 * OnEnable sets the starting place, so that the first step is not measured from elsewhere.
 */
#include "engine/models/figures/FigureModel.h"

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/frame/Frame.h"
#include "engine/motion/Animator.h"

namespace dawn {

const FigureLook& FigureModel::Look() const {
    static const Sprite nobody;
    return FigureLook::Of(picture ? *picture : nobody);
}

SkeletalAnimation& FigureModel::Play(const std::string& clip, bool loop) {
    if (!played) played = &Owner().GetOrAdd<SkeletalAnimation>();
    if (!played->skeleton) played->skeleton = const_cast<Skeleton*>(Look().Moves());
    played->Play(clip, loop);
    return *played;
}

Moment FigureModel::Now() const {
    // A clip from Play goes first until its end, then an Animator's motion that is no walk, then
    // walking or running by speed, then the Animator's walk, and Idle last.
    if (played && played->Duration() > 0 && !played->Playing().IsAtEnd()) return played->Now();
    const Moment told = animator ? animator->Now() : Moment();
    if (told.motion && !told.motion->walks) return told;
    const Skeleton* moves = Look().Moves();
    if (speed > 0.05f && moves) return {moves->Find(speed > 3.2f ? "Run" : "Walk"), step};
    if (told.motion) return told;
    return {moves ? moves->Find("Idle") : nullptr, rest};
}

Bounds FigureModel::WorldBounds() const {
    const float tall = Look().Height() * height * Owner().WorldScale().y;
    return {Owner().Position() + Vector3{0, tall / 2, 0}, {tall / 2, tall / 2, tall / 2}};
}

void FigureModel::OnEnable() {
    Renderer::OnEnable();
    last = Owner().Position();
    animator = Owner().Get<Animator>();
    played = Owner().Get<SkeletalAnimation>();
}

void FigureModel::LateUpdate() {
    constexpr float Stride = 1.5f, LongestWalk = 3;  // metres for both legs; further at once is no walk
    const Vector3 now = Owner().Position();
    const float way = Distance(now, last), time = Frame::Get().Step();
    last = now;
    // A step of no time would divide by zero, so it counts as standing.
    speed = time > 0 && way < LongestWalk ? way / time : 0;
    // The phase follows distance, not time, so feet keep to the ground: 0.75 m walked at height 1
    // is half a cycle.
    if (speed > 0.05f) step = std::fmod(step + way / (Stride * height * (speed > 3.2f ? 1.5f : 1)), 1.0f);
    rest = std::fmod(rest + time / 3, 1.0f);
}

void FigureModel::Describe(Fields& fields) {
    Renderer::Describe(fields);
    FIELDS(picture, height, carries, isArmed);
}

void RegisterFigures(Types& types) {
    types.Add<FigureLook>();
    types.Add<FigureModel>();
}

}  // namespace dawn
