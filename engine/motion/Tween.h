#pragma once

#include <array>
#include <type_traits>

#include "engine/base/Math.h"
#include "engine/base/Object.h"
#include "engine/frame/Frame.h"
#include "engine/motion/Ease.h"

// Values that move over time.
//
//     Tween spin = To([this] { return speed; }, [this](float now) { speed = now; }, 90, 0.5f);
//     spin.SetEase(Ease::OutBack).OnComplete([this] { ... }).Play(showing);
//
// Nothing moves before Play. A tween is over at its end, unless it is kept: then it can be played again. SceneTweens.h
// has those of scene objects.
namespace dawn {

class Curve;

namespace detail {
class TweenState;
class SequenceState;
}  // namespace detail

#define LOOP_MODES(X)  \
    X(Restart, 0)      \
    X(BackAndForth, 1) \
    X(Incremental, 2) /* each cycle goes on from where the last one ended */
NAMED_ENUM(LoopMode, int32_t, LOOP_MODES)

constexpr int Endless = -1;

// Copies are the same tween. Everything is harmless on a tween that is over and on none at all.
class Tween {
public:
    Tween() = default;
    explicit Tween(std::shared_ptr<detail::TweenState> state) : state(std::move(state)) {}

    // ---- how it runs; said before it is played ----

    Tween& SetEase(Ease ease, float overshoot = DefaultOvershoot);
    Tween& SetEase(const Curve& curve);
    Tween& SetDelay(float seconds);
    Tween& SetLoops(int count, LoopMode mode = LoopMode::Restart);
    // Takes the place of a duration: units a second, over the way that lies ahead when it is played.
    Tween& SetSpeed(float unitsPerSecond);
    Tween& SetTime(TimeKind kind);
    // Moves only in AdvanceManualTweens.
    Tween& SetManual();
    // Stays after its end and can be played again.
    Tween& Keep();
    // Ends when the target is destroyed; in a sequence it is passed over.
    Tween& SetTarget(const Handle<Mortal>& target);

    // ---- callbacks; a new one takes the place of the last ----

    Tween& OnStep(Callback<void()> callback);      // the value was set
    Tween& OnComplete(Callback<void()> callback);  // it arrived
    Tween& OnRewind(Callback<void()> callback);    // it is back at its start
    Tween& OnEnded(Callback<void()> callback);     // it is over, killed or not: exactly once

    // ---- playing ----

    // Goes on from where it stands. When the lifetime ends, it is killed; a kept one only pauses.
    void Play(Lifetime& life) const;
    void PlayBackward(Lifetime& life) const;
    // Plays from the start, with its delay.
    void Restart(Lifetime& life) const;
    void Pause() const;
    // Goes to its start, and pauses there.
    void Rewind() const;
    // Ends it at once and leaves the value where it is.
    void Kill() const;
    // Goes to its end at once, whether it was playing or not. The callbacks on the way there, those of a sequence's
    // steps, are left out unless asked for. An endless one is over where it stands.
    void Complete(bool withCallbacks = false) const;

    // At 0 it stands still. Inside a sequence this is the speed of the whole.
    void SetTimeScale(float scale) const;

    bool IsActive() const;  // not over yet
    bool IsPlaying() const;
    bool IsComplete() const;
    // The time of all cycles, without the delay. It is infinite for endless ones.
    float Duration() const;
    // Calls once, when it arrives (true) or is killed (false); at once when that has happened.
    void WhenOver(Callback<void(bool completed)> callback) const;

    friend bool operator==(const Tween& a, const Tween& b) = default;

protected:
    friend class Sequence;
    friend class WeakTween;
    std::shared_ptr<detail::TweenState> state;
};

// A link that doesn't keep the tween, for callbacks that the tween itself holds.
class WeakTween {
public:
    explicit WeakTween(const Tween& tween) : state(tween.state) {}
    Tween Get() const { return Tween(state.lock()); }

private:
    std::weak_ptr<detail::TweenState> state;
};

// Tweens and callbacks in order of time. Tweens that are put into a sequence play and end with it.
//
//     Sequence show;
//     show.Append(ScaleTo(icon, 1.2f, 0.1f));
//     show.Join(FadeTo(icon, 1, 0.1f));
//     show.AppendCallback([this] { sound.Play(); });
//     show.Play(showing);
class Sequence : public Tween {
public:
    Sequence();

    void Append(const Tween& tween);
    // Starts together with what was appended or inserted last.
    void Join(const Tween& tween);
    void Insert(float seconds, const Tween& tween);
    void AppendInterval(float seconds);
    void AppendCallback(Callback<void()> callback);
    // Calls back before everything else, at the start of each cycle.
    void PrependCallback(Callback<void()> callback);

private:
    detail::SequenceState& Steps() const;
};

// Ends all tweens that play on the target.
void KillTweensOf(const Mortal& target);
// The one way in which manual tweens move.
void AdvanceManualTweens(float step, float unscaledStep);

// ---- making tweens ----

namespace detail {

// All that can be tweened is made of up to four numbers.
struct Numbers {
    std::array<double, 4> at{};

    Numbers() = default;
    Numbers(float v) : at{v} {}
    Numbers(double v) : at{v} {}
    Numbers(int v) : at{static_cast<double>(v)} {}
    Numbers(Vector2 v) : at{v.x, v.y} {}
    Numbers(Vector3 v) : at{v.x, v.y, v.z} {}
    Numbers(Color c) : at{c.r, c.g, c.b, c.a} {}

    explicit operator float() const { return F(0); }
    explicit operator double() const { return at[0]; }
    explicit operator int() const;  // the nearest
    explicit operator Vector2() const { return {F(0), F(1)}; }
    explicit operator Vector3() const { return {F(0), F(1), F(2)}; }
    explicit operator Color() const { return {F(0), F(1), F(2), F(3)}; }

private:
    float F(size_t i) const { return static_cast<float>(at[i]); }
};

using GetNumbers = Callback<Numbers()>;
using SetNumbers = Callback<void(const Numbers&)>;

}  // namespace detail

struct TweenMaker {
    static Tween To(detail::GetNumbers get, detail::SetNumbers set, detail::Numbers end, float seconds);
    static Tween Punch(detail::GetNumbers get, detail::SetNumbers set, detail::Numbers by, float seconds, int vibrato,
                       float elasticity);
    static Tween Shake(detail::GetNumbers get, detail::SetNumbers set, detail::Numbers by, float seconds, int vibrato,
                       float randomness, bool fadeOut);

    template <class Getter>
    using ValueOf = std::remove_cvref_t<std::invoke_result_t<Getter&>>;
    template <class T, class Setter>
    static detail::SetNumbers Set(Setter setter) {
        return [setter = std::move(setter)](const detail::Numbers& now) mutable { setter(static_cast<T>(now)); };
    }
};

// Moves a value (float, int, Vector2, Vector3, Color) from what the getter says when it first moves to `end`.
template <class Getter, class Setter>
Tween To(Getter getter, Setter setter, TweenMaker::ValueOf<Getter> end, float seconds) {
    using T = TweenMaker::ValueOf<Getter>;
    return TweenMaker::To([getter = std::move(getter)]() mutable -> detail::Numbers { return getter(); },
                          TweenMaker::Set<T>(std::move(setter)), end, seconds);
}

// Swings out by that much and back again, `vibrato` times a second; with elasticity also to the other side.
template <class Getter, class Setter>
Tween Punch(Getter getter, Setter setter, TweenMaker::ValueOf<Getter> by, float seconds, int vibrato = 10,
            float elasticity = 1) {
    using T = TweenMaker::ValueOf<Getter>;
    return TweenMaker::Punch([getter = std::move(getter)]() mutable -> detail::Numbers { return getter(); },
                             TweenMaker::Set<T>(std::move(setter)), by, seconds, vibrato, elasticity);
}

// Trembles by up to that much and ends where it began. Randomness is the angle, in degrees, by which each swing may
// miss the opposite direction.
template <class Getter, class Setter>
Tween Shake(Getter getter, Setter setter, TweenMaker::ValueOf<Getter> by, float seconds, int vibrato = 10,
            float randomness = 90, bool fadeOut = true) {
    using T = TweenMaker::ValueOf<Getter>;
    return TweenMaker::Shake([getter = std::move(getter)]() mutable -> detail::Numbers { return getter(); },
                             TweenMaker::Set<T>(std::move(setter)), by, seconds, vibrato, randomness, fadeOut);
}

}  // namespace dawn
