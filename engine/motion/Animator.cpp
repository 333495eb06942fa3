/*
 * Turns wishes, parameters and passing time into the current state of an animation, and reports
 * its beginning, its events and its end. Once loaded, an AnimatorController merges its states with
 * those of the one it is like, or else of its skeleton, and is then searched by name hash. Play
 * and CrossFade only note a wish; in the Animation step Advance enters it, or else follows a
 * transition, and then moves the playhead, going on to the next state where a clip ends. The
 * number 0 stands for no state and no wish.
 */
#include "engine/motion/Animator.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "engine/system/Hash.h"

namespace dawn {

void AnimatorController::State::Describe(Fields& fields) {
    clip.Describe(fields);
    FIELDS(next, shows);
}

void AnimatorController::Transition::Describe(Fields& fields) {
    FIELDS(from, to, parameter, atLeast, atMost);
    FIELD(fade, AtLeast(0));
}

void AnimatorController::Describe(Fields& fields) {
    Asset::Describe(fields);
    FIELDS(like, skeleton, states, transitions);
}

void AnimatorController::OnLoaded() {
    if (like) {
        if (!skeleton) skeleton = like->skeleton;
        // FindTransition takes the first that fits, so the inherited ones go last and this
        // controller's own win.
        transitions.insert(transitions.end(), like->transitions.begin(), like->transitions.end());
    }
    for (State& state : states) {
        state.motion = skeleton ? skeleton->Find(state.shows.empty() ? state.clip.name : state.shows) : nullptr;
        if (!state.motion) continue;
        // The motion's clip overwrites the name as well, but transitions look for the state's own:
        // "Attack" that shows "Shoot" must stay "Attack".
        const std::string name = state.clip.name;
        state.clip = *state.motion;
        state.clip.name = name;
    }
    auto add = [this](State state) {
        const bool isNamed =
            std::ranges::any_of(states, [&](const State& own) { return own.clip.name == state.clip.name; });
        if (!isNamed) states.push_back(std::move(state));
    };
    if (like) std::ranges::for_each(like->states, add);
    else if (skeleton)
        for (const Motion& motion : skeleton->clips) add({.clip = motion, .next = "", .shows = "", .motion = &motion});
    const std::string first = like && !like->states.empty() ? like->states[0].clip.name : "";
    // The inherited beginning stays the beginning: own "Attack" with inherited "Idle" and "Hit"
    // gives Idle, Attack, Hit.
    std::ranges::stable_partition(states, [&](const State& state) { return state.clip.name == first; });
}

const AnimatorController::Names& AnimatorController::Hashes() const {
    // Hashes lie at the same indexes as the states and transitions they belong to, which is how a
    // found hash leads back to its entry.
    if (names.states.size() != states.size() || names.transitions.size() != transitions.size()) {
        names = {};
        for (const State& state : states) names.states.push_back(NameHash(state.clip.name));
        for (const Transition& t : transitions) {
            names.transitions.push_back({t.from.empty() ? 0 : NameHash(t.from), NameHash(t.to), NameHash(t.parameter)});
        }
    }
    return names;
}

const AnimatorController::State* AnimatorController::Find(int32_t state) const {
    const auto& hashes = Hashes().states;
    const auto found = std::find(hashes.begin(), hashes.end(), state);
    return found == hashes.end() ? nullptr : &states[static_cast<size_t>(found - hashes.begin())];
}

int32_t AnimatorController::FirstState() const { return states.empty() ? 0 : Hashes().states[0]; }

const AnimatorController::Transition* AnimatorController::FindTransition(
    int32_t from, const Callback<float(int32_t)>& valueOf) const {
    const auto& hashes = Hashes().transitions;
    for (size_t i = 0; i < hashes.size(); ++i) {
        // A transition into the present state is passed over, or a parameter that stays in range
        // would restart it at each step.
        if (hashes[i].to == from || (hashes[i].from != 0 && hashes[i].from != from)) continue;
        const float value = valueOf(hashes[i].parameter);
        if (value >= transitions[i].atLeast && value <= transitions[i].atMost) return &transitions[i];
    }
    return nullptr;
}

void Animator::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(controller, speed);
}

void Animator::SetController(const Handle<AnimatorController>& value) {
    controller = value;
    // A wish that still waits goes first, and a current state that the new controller has goes on
    // undisturbed.
    if (wish.state == 0 && controller && !controller->Find(current)) Play(controller->FirstState());
}

// The offset is a share of the clip here but seconds in CrossFade; Enter converts it, so 0.25 of a
// 2 second clip starts at 0.5.
void Animator::Play(int32_t state, float normalizedTime) { wish = {state, 0, normalizedTime, true}; }
void Animator::CrossFade(int32_t state, float seconds, float offsetSeconds) {
    wish = {state, seconds, offsetSeconds, false};
}

Animator::Parameter& Animator::Find(int32_t parameter) {
    auto found = std::find_if(parameters.begin(), parameters.end(), [&](auto& p) { return p.name == parameter; });
    // Adding can move the other parameters, so a reference from here holds only until the next
    // unknown name.
    return found == parameters.end() ? parameters.emplace_back(Parameter{parameter, 0, false}) : *found;
}

void Animator::SetFloat(int32_t parameter, float value) { Find(parameter).value = value; }
void Animator::SetTrigger(int32_t parameter) { Find(parameter) = {parameter, 1, true}; }
float Animator::GetFloat(int32_t parameter) const {
    auto found = std::find_if(parameters.begin(), parameters.end(), [&](auto& p) { return p.name == parameter; });
    return found == parameters.end() ? 0 : found->value;
}

float Animator::FadedIn() const { return fade > 0 ? Clamp01(static_cast<float>(sinceEntered) / fade) : 1; }

Moment Animator::Now() const {
    const auto* state = controller ? controller->Find(current) : nullptr;
    const float share = playhead.Share();
    // A share of 2.25 shows 0.25; the end is given as 1, since taking off the whole part would
    // show the beginning again.
    return {state ? state->motion : nullptr, playhead.IsAtEnd() ? 1 : share - std::floor(share)};
}

void Animator::OnEnable() {
    // Setting the same controller again wishes for its first state, as current is 0 before the
    // first step and after OnDisable.
    SetController(controller);
    Frame& frame = Frame::Get();
    frame.On(FrameStep::Animation).Subscribe(WhileEnabled(), [this, &frame] {
        Advance(static_cast<double>(frame.Step()) * static_cast<double>(speed));
    });
}

// Whoever waited for it is gone too.
void Animator::OnDisable() {
    playhead.Stop();
    current = 0;
    hasToldExit = true;
}

void Animator::Advance(double seconds) {
    // The wish is emptied before Enter runs, so that a new one made by a listener is kept for the
    // next step.
    if (wish.state != 0) Enter(std::exchange(wish, {}));
    else FollowTransition();
    sinceEntered += seconds;
    while (current != 0 && wish.state == 0) {
        seconds = playhead.Advance(seconds, [this](const ClipEvent& event) { Tell(event); });
        if (!playhead.IsAtEnd() || wish.state != 0) return;
        const auto* state = controller ? controller->Find(current) : nullptr;
        // The state stays current and later steps come here again; hasToldExit keeps the exit from
        // being told twice.
        if (!state || state->next.empty()) return TellExit();
        Enter({.state = NameHash(state->next)});
        // Without the check of the length, states of no length that name each other would keep
        // this loop running forever.
        if (seconds <= 0 || CurrentLength() <= 0) return;
    }
}

void Animator::FollowTransition() {
    if (!controller) return;
    const auto* transition =
        controller->FindTransition(current, [this](int32_t parameter) { return GetFloat(parameter); });
    if (!transition) return;
    Parameter& parameter = Find(NameHash(transition->parameter));
    // Used up before Enter, so that a listener who sets the trigger again isn't overruled.
    if (parameter.isTrigger) parameter.value = 0;
    Enter({.state = NameHash(transition->to), .fade = transition->fade});
}

void Animator::Enter(const Wish& next) {
    // Comes first, because the notice reads current and the playhead, which must still be those of
    // the old state.
    TellExit();
    const auto* state = controller ? controller->Find(next.state) : nullptr;
    const Clip clip = state ? state->clip : Clip();
    current = next.state;
    fade = next.fade;
    sinceEntered = 0;
    hasToldExit = false;
    playhead.Start(clip, static_cast<double>(next.offset * (next.normalized ? clip.seconds : 1)));
    Guarded("animator", [this] { entered.Emit(Current()); });
}

void Animator::TellExit() {
    if (!std::exchange(hasToldExit, true)) Guarded("animator", [this] { exited.Emit(Current()); });
}

// A clip of 1.5 seconds at speed 2 takes 0.75; at speed 0 the plain length is given instead of
// dividing by it.
Animator::Notice Animator::Current() const { return {current, speed > 0 ? CurrentLength() / speed : CurrentLength()}; }

void Animator::Tell(const ClipEvent& event) {
    for (IAnimationEvents* listener : Owner().GetAll<IAnimationEvents>()) listener->OnAnimationEvent(event);
}

}  // namespace dawn
