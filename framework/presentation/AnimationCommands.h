#pragma once

#include <vector>

#include "engine/content/EventList.h"
#include "engine/frame/Frame.h"
#include "engine/motion/Animator.h"
#include "engine/random/Random.h"
#include "framework/core/SequenceSSM.h"

// Figures' animations, by the hashes of their states' names (NameHash).
namespace dawn {

// Gathers the wishes of a frame. The last one for each animator counts, and one for the state that plays already does
// nothing, unless it is to begin anew.
class AnimationCommandBuffer {
public:
    static AnimationCommandBuffer& Get() { return Frame::Get().Own<AnimationCommandBuffer>(); }
    AnimationCommandBuffer();

    // Fades for that many seconds, or jumps where they are below 0. A random time keeps a crowd from moving alike.
    void PlayState(Animator* animator, int32_t stateHash, bool randomizeAnimationTime = false, float fadeTime = 0.2f,
                   bool restartIfAlreadyActive = false);

private:
    struct AnimInfo {
        Handle<Animator> animator;
        int32_t stateHash;
        bool randomizeNormalizedTime;
        float fadeTime;
        bool restart;
    };
    void Apply();

    std::vector<AnimInfo> infos;
    Random random{11};
    Lifetime life;
};

// Steps that only say what to play.
StackState SetAnimationsState(Handle<Animator> animator, int32_t state, bool randomizeTime = false,
                              float fadeTime = 0.2f);
// Two who do something with each other: both begin in the same frame.
StackState StartSyncedAnimations(Handle<Animator> first, int32_t firstState, bool randomizeFirst,
                                 Handle<Animator> second, int32_t secondState, bool randomizeSecond);

// Tells of the events in an object's clips: "AnimationEvent" with a text, "AnimationAsset" with an asset.
class AnimationsCallbackReceiver : public Behaviour, public IAnimationEvents {
public:
    Stream<std::string> OnCallback() const { return strings.Stream(); }
    Stream<Handle<Mortal>> OnAssetCallback() const { return assets.Stream(); }

    void OnAnimationEvent(const ClipEvent& event) override;

protected:
    void OnDestroy() override;

private:
    Subject<std::string> strings;
    Subject<Handle<Mortal>> assets;
};

// What designers have happen when an animator enters or leaves one of some states.
class AnimationStateEvents : public Behaviour {
public:
    std::vector<std::string> states;
    Handle<Animator> animator;  // on its own object, unless another is set
    EventList onEnter, onExit;

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
};

// Draws a parameter whenever the animator on the same object enters a state, so that a figure varies what it does.
class IntRandomizer : public Behaviour {
public:
    std::string state;  // any, when empty
    std::string parameterName;
    int minInclusive = 0, maxInclusive = 1;

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
};
class FloatRandomizer : public Behaviour {
public:
    std::string state;
    std::string parameterName;
    float minInclusive = 0, maxInclusive = 1;

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
};

}  // namespace dawn
