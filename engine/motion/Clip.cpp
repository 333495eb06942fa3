/*
 * Moves a position through a clip and calls back for the events on the way. Start sorts the events
 * and finds the next one, Advance moves on and wraps loops, and JumpToEnd puts position and index
 * at the end together. The index counts on the order that Start gives the events.
 */
#include "engine/motion/Clip.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"
#include "engine/base/Log.h"

namespace dawn {

void ClipEvent::Describe(Fields& fields) { FIELDS(seconds, function, text, asset); }

void Clip::Describe(Fields& fields) {
    FIELDS(name);
    FIELD(seconds, AtLeast(0));
    FIELDS(loop, events);
}

void Playhead::Start(Clip played, double atSeconds) {
    ++starts;
    rounds = 0;
    clip = std::move(played);
    // A loop of no length would keep Advance wrapping for ever and make fmod divide by zero.
    if (clip.seconds <= 0) clip.loop = false;
    at = clip.loop ? std::fmod(atSeconds, static_cast<double>(clip.seconds)) : atSeconds;
    auto& events = clip.events;
    std::stable_sort(events.begin(), events.end(), [](auto& a, auto& b) { return a.seconds < b.seconds; });
    // An event exactly at the starting time still fires; earlier ones wait for the next round.
    const auto next = std::find_if(events.begin(), events.end(), [&](auto& event) { return event.seconds >= at; });
    nextEvent = static_cast<size_t>(next - events.begin());
}

void Playhead::JumpToEnd() {
    clip.loop = false;
    at = static_cast<double>(clip.seconds);
    nextEvent = clip.events.size();
}

float Playhead::Share() const {
    return clip.seconds > 0 ? static_cast<float>(rounds + at / static_cast<double>(clip.seconds)) : 1;
}

double Playhead::Advance(double seconds, const Callback<void(const ClipEvent&)>& onEvent) {
    const int start = starts;
    const double length = static_cast<double>(clip.seconds);
    at += seconds;
    while (true) {
        while (nextEvent < clip.events.size() && static_cast<double>(clip.events[nextEvent].seconds) <= at) {
            // A copy, since the callback may call Start and so replace the events.
            const ClipEvent event = clip.events[nextEvent++];
            Guarded("animation event", [&] { onEvent(event); });
            if (starts != start) return 0;
        }
        if (!clip.loop || at < length) break;
        at -= length;
        ++rounds;
        nextEvent = 0;
    }
    // In a clip of 2 seconds, a position of 2.5 gives 0.5 and goes back to 2.
    return clip.loop || at <= length ? 0 : std::exchange(at, length) - length;
}

}  // namespace dawn
