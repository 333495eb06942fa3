/*
 * Plays the clips of a skeleton in turn and passes on their events. Play starts one at once, Queue
 * lets one wait, and Advance, run at the animation step while this is enabled, hands over from one
 * to the next. Clips are copied when they are asked for, while Now looks up the motion by name
 * each time.
 */
#include "engine/motion/SkeletalAnimation.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/frame/Frame.h"
#include "engine/motion/Animator.h"

namespace dawn {

void SkeletalAnimation::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(skeleton, skin, begins);
}

Clip SkeletalAnimation::Find(const std::string& name, bool loop) const {
    Clip clip{.name = name};
    // Copies just the Clip part of the motion; its poses stay in the skeleton.
    if (const Motion* known = skeleton ? skeleton->Find(name) : nullptr) clip = *known;
    clip.loop = loop;
    return clip;
}

void SkeletalAnimation::Play(const std::string& clip, bool loop) {
    waiting.clear();
    playhead.Start(Find(clip, loop));
}

void SkeletalAnimation::Queue(const std::string& clip, bool loop) { waiting.push_back(Find(clip, loop)); }

void SkeletalAnimation::Clear() {
    waiting.clear();
    playhead.Stop();
}

void SkeletalAnimation::JumpToEnd() { playhead.JumpToEnd(); }

Moment SkeletalAnimation::Now() const {
    const float share = playhead.Share();
    // After two rounds and a quarter, 2.25 gives 0.25. At the end the same sum would turn 1 into 0
    // and show the start again.
    return {skeleton ? skeleton->Find(playhead.Playing().name) : nullptr,
            playhead.IsAtEnd() ? 1 : share - std::floor(share)};
}

bool SkeletalAnimation::SetSkin(const std::string& name) {
    // Without a skeleton there is nothing to check against, so any name is taken.
    const bool isKnown = !skeleton || std::count(skeleton->skins.begin(), skeleton->skins.end(), name) > 0;
    if (isKnown) skin = name;
    return isKnown;
}

void SkeletalAnimation::OnEnable() {
    if (!begins.empty()) Play(begins, true);
    Frame& frame = Frame::Get();
    frame.On(FrameStep::Animation).Subscribe(WhileEnabled(), [this, &frame] {
        Advance(static_cast<double>(frame.Step()));
    });
}

void SkeletalAnimation::Advance(double seconds) {
    // A loop gives way at the end of its round.
    if (!waiting.empty()) playhead.EndLoop();
    const double left = playhead.Advance(seconds, [this](const ClipEvent& event) { events.Emit(event); });
    // Looks at the list again, since a callback may have called Play, Queue or Clear.
    if (waiting.empty() || !playhead.IsAtEnd()) return;
    playhead.Start(std::move(waiting.front()), 0);
    // Goes before the callbacks below can change the list. The time left carries over, so no gap
    // opens between clips.
    waiting.pop_front();
    playhead.Advance(left, [this](const ClipEvent& event) { events.Emit(event); });
}

void RegisterMotion(Types& types) {
    types.Add<AnimatorController>();
    types.Add<Animator>();
    types.Add<Skeleton>();
    types.Add<SkeletalAnimation>();
}

}  // namespace dawn
