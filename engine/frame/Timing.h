#pragma once

#include "engine/frame/Frame.h"
#include "engine/reactive/Operator.h"

// Streams that need the frame loop: sources that tick, and operators that wait. All of them call back in the Update
// step. Streams of the frames themselves are in Frame::On.
namespace dawn {

// ---- sources ----

// These give one value, and then they end.
Stream<Unit> After(double seconds, TimeKind kind = TimeKind::Game);
Stream<Unit> AfterFrames(int frames);

// The values count from 0. The first comes after the time given, never inside the subscribing. A period of 0 never goes
// by.
Stream<int> Every(double period, TimeKind kind = TimeKind::Game);
Stream<int> AfterAndEvery(double seconds, double period, TimeKind kind = TimeKind::Game);
// The first value comes inside the subscribing, as texts need it that count down.
Stream<int> NowAndEvery(double period, TimeKind kind = TimeKind::Game);
Stream<int> NowAndEveryFrames(int frames);

// Gives a value in every frame until the time is over.
Stream<Unit> EveryFrameFor(double seconds, TimeKind kind = TimeKind::Game);

namespace detail {
Source Polled(Callback<Kept()> read, bool (*isSame)(const void*, const void*));
Source FirstPer(Source source, double seconds, TimeKind kind);
Source LastAfterQuiet(Source source, double seconds, TimeKind kind, KeepValue keep);
Source AfterTheFirst(Source source, double seconds, TimeKind kind);
Source OncePerFrame(Source source, KeepValue keep);
Source Delayed(Source source, double seconds, TimeKind kind, KeepValue keep);
Source DelayedFrames(Source source, int frames, KeepValue keep);
}  // namespace detail

// Gives what the getter says at present, and then, asking it in every frame, whatever is new.
template <class Getter>
auto Polled(Getter getter) {
    using T = std::remove_cvref_t<std::invoke_result_t<Getter&>>;
    return Stream<T>(detail::Polled(
        [getter = std::move(getter)]() mutable { return detail::Kept(new T(getter())); },
        [](const void* a, const void* b) { return *static_cast<const T*>(a) == *static_cast<const T*>(b); }));
}

// ---- operators ----

// Lets a value pass, and none in the time after it: against taps that come too fast.
template <class T>
Stream<T> FirstPer(double seconds, const Stream<T>& stream, TimeKind kind = TimeKind::Game) {
    return Stream<T>(detail::FirstPer(stream.Untyped(), seconds, kind));
}
// Gives the last value, once no other has come for that time.
template <class T>
Stream<T> LastAfterQuiet(double seconds, const Stream<T>& stream, TimeKind kind = TimeKind::Game) {
    return Stream<T>(detail::LastAfterQuiet(stream.Untyped(), seconds, kind, &detail::Keep<T>));
}
// Leaves out what comes in the first seconds after subscribing.
template <class T>
Stream<T> AfterTheFirst(double seconds, const Stream<T>& stream, TimeKind kind = TimeKind::Game) {
    return Stream<T>(detail::AfterTheFirst(stream.Untyped(), seconds, kind));
}
// Gives the last value of each frame, in the next one.
template <class T>
Stream<T> OncePerFrame(const Stream<T>& stream) {
    return Stream<T>(detail::OncePerFrame(stream.Untyped(), &detail::Keep<T>));
}
// Gives each value that much later.
template <class T>
Stream<T> Delayed(double seconds, const Stream<T>& stream, TimeKind kind = TimeKind::Game) {
    return Stream<T>(detail::Delayed(stream.Untyped(), seconds, kind, &detail::Keep<T>));
}
template <class T>
Stream<T> DelayedFrames(int frames, const Stream<T>& stream) {
    return Stream<T>(detail::DelayedFrames(stream.Untyped(), frames, &detail::Keep<T>));
}

}  // namespace dawn
