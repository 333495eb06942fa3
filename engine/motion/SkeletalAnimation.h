#pragma once

#include <deque>
#include <string>

#include "engine/motion/Skeleton.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

class Types;

// Plays one clip after the other, of a figure in the world or of an image on a screen. One that the skeleton lacks
// takes a second.
class SkeletalAnimation : public Behaviour {
public:
    Handle<Skeleton> skeleton;
    std::string begins;  // the clip that it begins with, over and over

    void Describe(Fields& fields) override;

    // Plays a clip at once, and drops the clips that were waiting.
    void Play(const std::string& clip, bool loop = false);
    // Plays a clip after the present one, or after the present round of one that loops.
    void Queue(const std::string& clip, bool loop = false);
    // Ends all clips: nothing plays.
    void Clear();
    void JumpToEnd();

    // The length of the clip that plays; 0 when none does.
    float Duration() const { return playhead.Playing().seconds; }
    const Playhead& Playing() const { return playhead; }
    // What there is to see of it: the end of a clip stays until the next one.
    Moment Now() const;

    const std::string& Skin() const { return skin; }
    // Gives false, changing nothing, for a skin that the skeleton lacks.
    bool SetSkin(const std::string& name);

    Stream<ClipEvent> Events() const { return events.Stream(); }

protected:
    void OnEnable() override;

private:
    Clip Find(const std::string& clip, bool loop) const;
    void Advance(double seconds);

    Playhead playhead;
    std::deque<Clip> waiting;
    std::string skin;
    Subject<ClipEvent> events;
};

// Animators, skeletons and what plays them.
void RegisterMotion(Types& types);

}  // namespace dawn
