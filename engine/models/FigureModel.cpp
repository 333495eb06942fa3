/*
 * Turns the movement of its object into the speed and step phase of a walking figure. LateUpdate
 * compares the position with the one remembered from the frame before, while the states of an
 * Animator choose the pose that decides what happens when it stands still.
 */
#include "engine/models/FigureModel.h"

#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"
#include "engine/motion/Animator.h"
#include "engine/system/Hash.h"

namespace dawn {

Bounds FigureModel::WorldBounds() const {
    return {Owner().Position() + Vector3{0, height / 2, 0}, {height / 4, height / 2, height / 4}};
}

void FigureModel::OnEnable() {
    Renderer::OnEnable();
    // Without this, the first frame after enabling would measure a walk from a stale position.
    last = Owner().Position();
    auto* animator = Owner().Get<Animator>();
    if (!animator) return;
    animator->Entered().Subscribe(WhileEnabled(), [this](const Animator::Notice& notice) {
        // A state whose name is no pose falls back to Upright.
        pose = FigurePose::Upright;
        for (FigurePose each : ValuesOf<FigurePose>()) {
            if (NameHash(NameOf(each)) == notice.state) pose = each;
        }
    });
}

void FigureModel::LateUpdate() {
    constexpr float Stride = 1.1f, LongestWalk = 3;  // in metres; further at once is no walk
    const Vector3 now = Owner().Position();
    const float way = Distance(now, last), time = Frame::Get().Step();
    last = now;
    // A jump of 3 metres or more, or a zero time step, gives speed 0.
    speed = time > 0 && way < LongestWalk ? way / time : 0;
    if (speed > 0.05f) step = std::fmod(step + way / Stride, 1.0f);
    else if (pose == FigurePose::Working || pose == FigurePose::Cheering) step = std::fmod(step + time * 1.4f, 1.0f);
    else step = 0;
}

void FigureModel::Describe(Fields& fields) {
    Renderer::Describe(fields);
    fields.Add("picture", picture);
    fields.Add("hasLegs", hasLegs);
    fields.Add("height", height);
    fields.Add("trousers", trousers);
    fields.Add("carried", carried);
    fields.Add("mood", mood);
    fields.Add("pose", pose);
}

}  // namespace dawn
