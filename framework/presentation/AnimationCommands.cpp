/*
 * Gathers requests to play animation states and carries them out together once a frame, so several
 * requests for one animator in a frame lead to one change. The state functions put such requests
 * into sequences. The components work the other way round: they turn what an animator or its clips
 * report into streams, configured events or random parameter values.
 */
#include "framework/presentation/AnimationCommands.h"

#include <algorithm>
#include <utility>

#include "engine/base/Fields.h"
#include "engine/system/Hash.h"

namespace dawn {

AnimationCommandBuffer::AnimationCommandBuffer() {
    // Requests wait until the next update step; the subscription ends with `life`.
    Frame::Get().On(FrameStep::Update).Subscribe(life, [this] { Apply(); });
}

void AnimationCommandBuffer::PlayState(Animator* animator, int32_t stateHash, bool randomizeAnimationTime,
                                       float fadeTime, bool restartIfAlreadyActive) {
    if (!animator) return;
    // One entry for each animator. A later request in the same frame overwrites the state, so
    // after walk and then idle just idle is played.
    auto info = std::ranges::find(infos, Handle(animator), &AnimInfo::animator);
    if (info == infos.end()) {
        infos.push_back({animator, stateHash, randomizeAnimationTime, fadeTime, restartIfAlreadyActive});
        return;
    }
    info->stateHash = stateHash;
    info->randomizeNormalizedTime = randomizeAnimationTime;
    info->fadeTime = fadeTime;
}

void AnimationCommandBuffer::Apply() {
    // The list is emptied before the loop, so a request made while an animation starts waits for
    // the next round and doesn't disturb this one.
    for (const AnimInfo& info : std::exchange(infos, {})) {
        // The animator may have been destroyed since the request. One that is already in the
        // wanted state goes on undisturbed unless a restart was asked for.
        if (!info.animator || (!info.restart && info.animator->CurrentState() == info.stateHash)) continue;
        const float start = info.randomizeNormalizedTime ? random.Float() : 0;
        // A negative fade time means a hard cut; 0 and above goes through CrossFade.
        if (info.fadeTime < 0) info.animator->Play(info.stateHash, start);
        else info.animator->CrossFade(info.stateHash, info.fadeTime, start);
    }
}

StackState SetAnimationsState(Handle<Animator> animator, int32_t state, bool randomizeTime, float fadeTime) {
    // Everything is copied, since this runs later, when the sequence gets there. If the animator
    // is gone by then, PlayState ignores the request.
    return [=] { AnimationCommandBuffer::Get().PlayState(animator.Get(), state, randomizeTime, fadeTime); };
}

StackState StartSyncedAnimations(Handle<Animator> first, int32_t firstState, bool randomizeFirst,
                                 Handle<Animator> second, int32_t secondState, bool randomizeSecond) {
    // Both requests land in the buffer together and are applied in the same pass, which keeps the
    // two in step.
    return [=] {
        AnimationCommandBuffer::Get().PlayState(first.Get(), firstState, randomizeFirst);
        AnimationCommandBuffer::Get().PlayState(second.Get(), secondState, randomizeSecond);
    };
}

void AnimationsCallbackReceiver::OnAnimationEvent(const ClipEvent& event) {
    // Clip events are told apart by function name; those with another name are ignored.
    if (event.function == "AnimationEvent") strings.Emit(event.text);
    if (event.function == "AnimationAsset") assets.Emit(event.asset);
}

void AnimationsCallbackReceiver::OnDestroy() {
    strings.End();
    assets.End();
}

void AnimationStateEvents::OnEnable() {
    // An animator set in the fields comes first, then the one on the object itself. Without
    // either, nothing is subscribed.
    if (!animator) animator = Owner().Get<Animator>();
    if (!animator) return;
    auto when = [this](const Stream<Animator::Notice>& notices, const EventList& events) {
        // Bound to being enabled, so switching off and on again doesn't invoke the events twice.
        // `events` refers to a field of this component, not to a copy.
        notices.Subscribe(WhileEnabled(), [this, &events](const Animator::Notice& notice) {
            // Names are hashed at each notice, so a changed list counts at once; an empty list
            // matches no state.
            const bool isOneOfThem =
                std::ranges::any_of(states, [&](auto& name) { return NameHash(name) == notice.state; });
            if (isOneOfThem) Invoke(events);
        });
    };
    when(animator->Entered(), onEnter);
    when(animator->Exited(), onExit);
}

namespace {

template <class Draw>
void DrawAtEntering(Behaviour& behaviour, const std::string& state, const std::string& parameter, Draw draw) {
    Animator* animator = behaviour.Owner().Get<Animator>();
    if (!animator) return;
    // No state name gives 0, which below stands for every state, so a new value is drawn at each
    // entering.
    const int32_t wanted = state.empty() ? 0 : NameHash(state), name = NameHash(parameter);
    animator->Entered().Subscribe(behaviour.WhileEnabled(), [=](const Animator::Notice& notice) {
        if (wanted == 0 || notice.state == wanted) animator->SetFloat(name, draw());
    });
}

}  // namespace

void IntRandomizer::OnEnable() {
    // The upper bound is raised by one because the draw leaves it out: for 1 to 3 it asks for 1 to
    // 4 and gets 1, 2 or 3. The result becomes a float because the parameter is set as one.
    DrawAtEntering(*this, state, parameterName,
                   [this] { return static_cast<float>(Random::Engine().Int(minInclusive, maxInclusive + 1)); });
}

void FloatRandomizer::OnEnable() {
    DrawAtEntering(*this, state, parameterName, [this] { return Random::Engine().Float(minInclusive, maxInclusive); });
}

// ---- fields ----

void AnimationStateEvents::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(states, animator, onEnter, onExit);
}
void IntRandomizer::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(state, parameterName, minInclusive, maxInclusive);
}
void FloatRandomizer::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(state, parameterName, minInclusive, maxInclusive);
}

}  // namespace dawn
