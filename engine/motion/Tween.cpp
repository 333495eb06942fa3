#include "engine/motion/Tween.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/motion/Curve.h"
#include "engine/motion/TweenState.h"

namespace dawn {

using namespace detail;

// ---- how it runs ----

Tween& Tween::SetEase(Ease ease, float overshoot) {
    if (state) state->ease = [=](float time) { return Eased(ease, time, overshoot); };
    return *this;
}
Tween& Tween::SetEase(const Curve& curve) {
    if (state) state->ease = [curve](float time) { return curve.At(time); };
    return *this;
}
Tween& Tween::SetDelay(float seconds) {
    if (state) state->delay = ToTime(seconds);
    return *this;
}
Tween& Tween::SetLoops(int count, LoopMode mode) {
    if (!state) return *this;
    state->loops = count < 0 ? Endless : std::max(count, 1);
    state->loopMode = mode;
    return *this;
}
Tween& Tween::SetSpeed(float unitsPerSecond) {
    if (state) state->speed = unitsPerSecond;
    return *this;
}
Tween& Tween::SetTime(TimeKind kind) {
    if (state) state->kind = kind;
    return *this;
}
Tween& Tween::SetManual() {
    if (state) state->manual = true;
    return *this;
}
Tween& Tween::Keep() {
    if (state) state->kept = true;
    return *this;
}
Tween& Tween::SetTarget(const Handle<Mortal>& target) {
    if (!state) return *this;
    state->target = target;
    state->hasTarget = true;
    return *this;
}

// ---- callbacks ----

Tween& Tween::OnStep(Callback<void()> callback) {
    if (state) state->onStep = std::move(callback);
    return *this;
}
Tween& Tween::OnComplete(Callback<void()> callback) {
    if (state) state->onComplete = std::move(callback);
    return *this;
}
Tween& Tween::OnRewind(Callback<void()> callback) {
    if (state) state->onRewind = std::move(callback);
    return *this;
}
Tween& Tween::OnEnded(Callback<void()> callback) {
    if (state) state->onEnded = std::move(callback);
    return *this;
}

// ---- playing: the state may be let go of by what it calls ----

void Tween::Play(Lifetime& life) const {
    if (auto tween = state) tween->Start(life, false);
}
void Tween::PlayBackward(Lifetime& life) const {
    if (auto tween = state) tween->Start(life, true);
}
void Tween::Restart(Lifetime& life) const {
    if (auto tween = state) {
        tween->Rewind();
        tween->Start(life, false);
    }
}
void Tween::Pause() const {
    if (state) state->Stop();
}
void Tween::Rewind() const {
    if (auto tween = state) tween->Rewind();
}
void Tween::Kill() const {
    if (auto tween = state) tween->End();
}
void Tween::Complete(bool withCallbacks) const {
    if (auto tween = state) tween->Complete(withCallbacks);
}
void Tween::SetTimeScale(float scale) const {
    if (!state) return;
    TweenState& whole = state->Root();
    whole.timeScale = scale;
    if (scale == 0) whole.interrupted = true;
}

bool Tween::IsActive() const { return state && !state->over; }
bool Tween::IsPlaying() const { return state && state->Root().playing; }
bool Tween::IsComplete() const { return state && state->arrived; }

float Tween::Duration() const {
    if (!state) return 0;
    if (state->loops == Endless) return std::numeric_limits<float>::infinity();
    return static_cast<float>(static_cast<double>(state->cycle * state->loops) / 1e6);
}

void Tween::WhenOver(Callback<void(bool)> callback) const {
    if (IsActive() && !IsComplete()) state->waiting.push_back(std::move(callback));
    else callback(IsComplete());
}

// ---- sequences ----

Sequence::Sequence() : Tween(std::make_shared<SequenceState>()) {}

SequenceState& Sequence::Steps() const { return static_cast<SequenceState&>(*state); }

void Sequence::Append(const Tween& tween) { Steps().Add(state->cycle, tween.state); }
void Sequence::Join(const Tween& tween) { Steps().Add(Steps().lastStart, tween.state); }
void Sequence::Insert(float seconds, const Tween& tween) { Steps().Add(ToTime(seconds), tween.state); }
void Sequence::AppendInterval(float seconds) {
    Steps().lastStart = state->cycle;
    state->cycle += ToTime(seconds);
}
void Sequence::AppendCallback(Callback<void()> callback) { Steps().Add(state->cycle, std::move(callback)); }
void Sequence::PrependCallback(Callback<void()> callback) { Steps().AddFirst(std::move(callback)); }

// ---- all that play ----

void KillTweensOf(const Mortal& target) { Frame::Get().Own<Tweens>().KillOf(target); }

void AdvanceManualTweens(float step, float unscaledStep) {
    Frame::Get().Own<Tweens>().Advance(
        true, [=](const TweenState& tween) { return tween.kind == TimeKind::Game ? step : unscaledStep; });
}

// ---- making tweens ----

Numbers::operator int() const {
    return static_cast<int>(std::nearbyint(std::clamp(at[0], -2147483648.0, 2147483647.0)));
}

Tween TweenMaker::To(GetNumbers get, SetNumbers set, Numbers end, float seconds) {
    auto state = std::make_shared<ValueState>();
    state->get = std::move(get);
    state->set = std::move(set);
    state->end = end;
    state->cycle = ToTime(seconds);
    return Tween(std::move(state));
}

namespace {

Numbers Scaled(const Numbers& numbers, double by) {
    Numbers scaled;
    for (size_t i = 0; i < 4; ++i) scaled.at[i] = numbers.at[i] * by;
    return scaled;
}

// Swings that grow longer and, where asked for, weaker; the last one ends in the middle.
template <class OffsetOf>
Tween Swinging(GetNumbers get, SetNumbers set, float seconds, int vibrato, bool fadeOut, OffsetOf offsetOf) {
    const int count = std::max(2, static_cast<int>(static_cast<float>(vibrato) * seconds));
    std::vector<ValueState::Swing> swings{{0, {}}};
    for (int i = 1; i <= count; ++i) {
        const float time = static_cast<float>(i * (i + 1)) / static_cast<float>(count * (count + 1));
        const double strength = fadeOut ? 1 - static_cast<double>(i - 1) / count : 1;
        swings.push_back({time, i < count ? Scaled(offsetOf(i), strength) : Numbers()});
    }
    auto state = std::make_shared<ValueState>();
    state->get = std::move(get);
    state->set = std::move(set);
    state->cycle = ToTime(seconds);
    state->swings = std::move(swings);
    return Tween(std::move(state));
}

}  // namespace

Tween TweenMaker::Punch(GetNumbers get, SetNumbers set, Numbers by, float seconds, int vibrato, float elasticity) {
    return Swinging(std::move(get), std::move(set), seconds, vibrato, true,
                    [=](int swing) { return Scaled(by, swing % 2 != 0 ? 1 : -elasticity); });
}

Tween TweenMaker::Shake(GetNumbers get, SetNumbers set, Numbers by, float seconds, int vibrato, float randomness,
                        bool fadeOut) {
    // Chance of its own: a picture must not use up the game's draws.
    uint32_t seed = 1;
    float angle = 0;
    return Swinging(std::move(get), std::move(set), seconds, vibrato, fadeOut, [=](int) mutable {
        seed = seed * 1664525u + 1013904223u;
        angle += 180 + randomness * (static_cast<float>(seed >> 8) / 8388608.0f - 1);
        Numbers offset;
        for (size_t i = 0; i < 4; ++i) {
            offset.at[i] =
                by.at[i] * static_cast<double>(Cos((angle + 120 * static_cast<float>(i)) * DegreesToRadians));
        }
        return offset;
    });
}

}  // namespace dawn
