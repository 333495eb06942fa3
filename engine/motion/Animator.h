#pragma once

#include <cstdint>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/motion/Skeleton.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

// What a figure can do, and what leads from one thing to the next:
//
//     AnimatorController: { Fighter: {
//         states: [{ name: "Idle", loop: true },
//                  { name: "Hit", seconds: 0.5, events: [[0.2, "Strike"]], next: "Idle" }],
//         transitions: [{ to: "Hit", parameter: "attack" }] } }
//
// If there is a skeleton, each of its clips is a state, too. A state that names one takes its length, its events and
// its looks:
//
//     Archer: { like: "Fighter", states: [{ name: "Attack", shows: "Shoot", next: "Idle" }] }
class AnimatorController : public Asset {
public:
    struct State {
        Clip clip;
        std::string next;   // follows at the end of a clip that does not loop
        std::string shows;  // a clip of the skeleton; without it, the one that is called like the state
        const Motion* motion = nullptr;

        void Describe(Fields& fields);
    };
    // Is taken as soon as a parameter lies between two values; true is 1, and so is a trigger that was set.
    struct Transition {
        std::string from, to;  // without `from`: out of any state
        std::string parameter;
        float atLeast = 1, atMost = 1e9f;
        float fade = 0.2f;

        void Describe(Fields& fields);
    };

    Handle<AnimatorController> like;  // has all that this one doesn't say
    Handle<Skeleton> skeleton;
    std::vector<State> states;  // the first one is where it begins
    std::vector<Transition> transitions;

    void Describe(Fields& fields) override;

    // These find a state by the hash of its name; none where there is no such state.
    const State* Find(int32_t state) const;
    int32_t FirstState() const;
    // The transition that leads on, given the present values.
    const Transition* FindTransition(int32_t from, const Callback<float(int32_t)>& valueOf) const;

protected:
    void OnLoaded() override;

private:
    struct Names {
        std::vector<int32_t> states;
        struct Transition {
            int32_t from, to, parameter;
        };
        std::vector<Transition> transitions;
    };
    const Names& Hashes() const;
    mutable Names names;  // made at the first use
};

// Gets the events of the clips that an Animator on the same object plays.
struct IAnimationEvents {
    virtual ~IAnimationEvents() = default;
    virtual void OnAnimationEvent(const ClipEvent& event) = 0;
};

// Plays the states of a controller. States and parameters go by the hashes of their names (NameHash). What is asked for
// happens in the frame's Animation step; the last wish counts.
//
// The game goes on when an animation is over, whether there is anything to see or not: a state that the controller
// lacks takes a second, and whoever waits for a state's exit hears of it at the end of its clip at the latest.
class Animator : public Behaviour {
public:
    // A state and the seconds it takes at the present speed.
    struct Notice {
        int32_t state;
        float seconds;
    };

    void Describe(Fields& fields) override;

    // Goes on in the present state where the new controller has it.
    void SetController(const Handle<AnimatorController>& value);
    const Handle<AnimatorController>& Controller() const { return controller; }

    void Play(int32_t state, float normalizedTime = 0);
    // The new state is current from the beginning of the fade.
    void CrossFade(int32_t state, float seconds, float offsetSeconds = 0);

    void SetFloat(int32_t parameter, float value);
    void SetInteger(int32_t parameter, int value) { SetFloat(parameter, static_cast<float>(value)); }
    void SetBool(int32_t parameter, bool value) { SetFloat(parameter, value ? 1.0f : 0.0f); }
    // The parameter stays true until it has led to another state.
    void SetTrigger(int32_t parameter);
    float GetFloat(int32_t parameter) const;

    // At 0 it stands still.
    float Speed() const { return speed; }
    void SetSpeed(float value) { speed = value; }

    int32_t CurrentState() const { return current; }
    float CurrentLength() const { return playhead.Playing().seconds; }
    float NormalizedTime() const { return playhead.Share(); }
    // What there is to see of the animation now.
    Moment Now() const;
    // How much of the current state shows, while the one before it fades.
    float FadedIn() const;

    Stream<Notice> Entered() const { return entered.Stream(); }
    Stream<Notice> Exited() const { return exited.Stream(); }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Wish {
        int32_t state = 0;
        float fade = 0, offset = 0;
        bool normalized = false;
    };
    struct Parameter {
        int32_t name;
        float value;
        bool isTrigger;
    };
    void Advance(double seconds);
    void FollowTransition();
    void Enter(const Wish& wish);
    void TellExit();
    Notice Current() const;
    void Tell(const ClipEvent& event);
    Parameter& Find(int32_t parameter);

    Handle<AnimatorController> controller;
    std::vector<Parameter> parameters;
    Wish wish;
    Playhead playhead;
    int32_t current = 0;
    float speed = 1, fade = 0;
    double sinceEntered = 0;
    bool hasToldExit = true;
    Subject<Notice> entered, exited;
};

}  // namespace dawn
