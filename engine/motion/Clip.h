#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Object.h"
#include "engine/reactive/Stream.h"

namespace dawn {

// Something to be done at a moment of an animation: a function called by its name, with a text or an asset.
struct ClipEvent {
    float seconds = 0;
    std::string function = "AnimationEvent";
    std::string text;
    Handle<Mortal> asset;

    void Describe(Fields& fields);
};

// What the game knows of an animation: how long it takes, and what happens in it.
struct Clip {
    std::string name;
    float seconds = 1;
    bool loop = false;
    std::vector<ClipEvent> events;

    void Describe(Fields& fields);
};

// A place in a clip that plays. The clip is its own copy, so whoever gave it may vanish.
class Playhead {
public:
    void Start(Clip played, double atSeconds = 0);
    void Stop() { Start({.seconds = 0}); }
    // Goes to the end without the events on the way.
    void JumpToEnd();
    // A looping clip ends with its present round.
    void EndLoop() { clip.loop = false; }

    const Clip& Playing() const { return clip; }
    // 0 at the start, 1 at the end, and on with each further round.
    float Share() const;
    bool IsAtEnd() const { return !clip.loop && at >= static_cast<double>(clip.seconds); }

    // Calls for each event on the way, in order of time. Goes no further when a callback starts another clip. Gives the
    // time that is left after the end of the clip.
    double Advance(double seconds, const Callback<void(const ClipEvent&)>& onEvent);

private:
    Clip clip{.seconds = 0};
    double at = 0;  // in the present round
    int rounds = 0;
    size_t nextEvent = 0;
    int starts = 0;
};

}  // namespace dawn
