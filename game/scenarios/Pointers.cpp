/*
 * Draws the eye to what the player should touch, and lets a scenario wait for his tap. The moving
 * hands work out a path when their effect is played, and one shared loop runs it until release.
 * The input objects show their own pointer when waiting begins and tie its hiding to the lifetime
 * `waiting`, so that both end together. A scenario step puts such an object on a building found
 * earlier, fills it in and then hands the state machine over to it. The small behaviours at the
 * end serve prefabs: a skin, animator flags and a tween that restarts.
 */
#include "engine/canvas/Canvas.h"
#include "engine/frame/Frame.h"
#include "engine/motion/Animator.h"
#include "engine/motion/SceneTweens.h"
#include "engine/system/Hash.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/core/MessageRouting.h"
#include "framework/presentation/Effects.h"
#include "framework/presentation/TweenConstructor.h"
#include "framework/scenarios/InputObjects.h"
#include "framework/ui/motions/Motions.h"
#include "game/modes/EventsMode.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/scenarios/GameScenarios.h"

// Hands that show the player what to do, and buildings that wait for his tap.
namespace dawn {

namespace {

// Appears, moves as it should, and goes, again and again.
class MovingPointer : public VisualEffectHandler {
protected:
    // `moveDelay` is no pause: it is the length of the fade at either end. `moveTime` is spent on
    // each way. With the defaults, one way makes a round of 0.5 + 0.5 + 0.5 = 1.5 seconds, and
    // three ways one of 2.5.
    float moveDelay = 0.5f, moveTime = 0.5f;

    // `ways` are the places that it goes to, one after the other.
    void Go(const std::vector<Vector3>& ways, Ease ease) {
        // An effect may be played again while its last loop still runs; two loops would pull at
        // the same position.
        OnRelease();
        const Vector3 home = Owner().Position();
        auto& group = Owner().GetOrAdd<CanvasGroup>();
        Sequence sequence;
        // Each round starts with this, so the hand jumps back home while it can't be seen.
        sequence.AppendCallback([this, home, &group] {
            Owner().SetPosition(home);
            group.alpha = 0;
        });
        sequence.Append(FadeTo(&group, 1, moveDelay));
        for (const Vector3& way : ways) sequence.Append(MoveTo(&Owner(), way, moveTime).SetEase(ease));
        sequence.Append(FadeTo(&group, 0, moveDelay));
        sequence.SetLoops(Endless);
        sequence.Play(UntilDestroyed());
        // Kept so that OnRelease can stop a loop that has no end of its own.
        tween = sequence;
    }
    void OnRelease() override { tween.Kill(); }
    void Describe(Fields& fields) override {
        Behaviour::Describe(fields);
        FIELDS(moveDelay, moveTime);
    }

private:
    Tween tween;
};

// Shows how something is dragged to the context's destination.
class MergeTwoPointerEffectHandler : public MovingPointer {
    void OnPlay(const IContext& context) override {
        SceneObject* to = context.Get<SceneObject>(ContextProperty::Destination);
        if (!to) return;
        // The middle of the rectangle, not its position, which depends on the pivot. Depth still
        // comes from the target itself.
        const Vector2 middle = to->MakeRect().WorldRect().Center();
        Go({{middle.x, middle.y, to->Position().z}}, Ease::OutQuad);
    }
};

// Strokes the screen from side to side.
class MiniGameControlAreaPointerEffectHandler : public MovingPointer {
    float offset = 15;

    void OnPlay(const IContext&) override {
        const Vector3 home = Owner().Position(), way{offset, 0, 0};
        // From x = 100 with an offset of 15 it goes to 85, 115 and 100. The last way ends at home,
        // so the hand fades out where it will appear next.
        Go({home - way, home + way, home}, Ease::InOutQuad);
    }
    void Describe(Fields& fields) override {
        MovingPointer::Describe(fields);
        FIELDS(offset);
    }
};

// ---- in the city ----

CanvasEffectInstance ShowAt(SceneObject& root, const CanvasEffectInfo& info) {
    // The caller has to keep what is returned, for it is the handle by which the effect is hidden
    // again.
    CanvasEffectInstance effect(info, &root);
    effect.Show();
    return effect;
}

// Waits for a tap on something, with an effect that points at it.
class ClickableClickInputObject : public ClickInputObject {
    CanvasEffectInfo pointerInfo;

    void ShowPointer() override {
        // ShowAt runs right here, while the capture is made; the body runs when `waiting` ends.
        // The lambda owns the effect until then, and is mutable because Hide changes it.
        waiting.Add(Subscription([effect = ShowAt(PointerRoot(), pointerInfo)]() mutable { effect.Hide(); }));
    }
    void Describe(Fields& fields) override {
        ClickInputObject::Describe(fields);
        FIELDS(pointerInfo);
    }
};

// Waits for a tap on a module, wherever its building is hit.
class ModuleClickInputObject : public InputObject, public IChildClickHandler<IClickDispatcher> {
public:
    int clickCount = 1;
    CanvasEffectInfo pointerInfo;

    // Hits on child colliders arrive here, those on the object itself through the subscription in
    // OnEnter. Both go to the same count.
    void OnChildClick(IClickDispatcher&) override { Count(); }

    void Describe(Fields& fields) override {
        InputObject::Describe(fields);
        FIELDS(clickCount, pointerInfo);
    }

private:
    void OnEnter() override {
        isWaiting = true;
        clicksLeft = clickCount;
        // Child clicks are routed here whether or not anybody waits, and `waiting` can't
        // unsubscribe them. This flag shuts them out instead.
        waiting.Add(Subscription([this] { isWaiting = false; }));
        OnClickWithinThresholdAsObservable(&Owner(), 0.02f).Subscribe(waiting, [this] { Count(); });
        if (usePointer)
            waiting.Add(Subscription([effect = ShowAt(PointerRoot(), pointerInfo)]() mutable { effect.Hide(); }));
    }
    void Count() {
        // With a `clickCount` of 3 the taps leave 2, 1 and 0, and the third completes. A count of
        // 0 or less completes with the first tap.
        if (isWaiting && --clicksLeft <= 0) Complete();
    }
    int clicksLeft = 0;
    bool isWaiting = false;
};

// Waits until the player taps the building that an earlier step or trigger has found.
struct ClickOnContextModule : ScenarioStep {
    bool placeOnTop = false;
    CanvasEffectInfo pointer;

    void Describe(Fields& fields) override { FIELDS(placeOnTop, pointer); }
    void PerformState(IStackStateMachine& machine) override {
        Entity* scenario = machine.GetContext<Entity>();
        const Value building = scenario ? GetObjectRef(*scenario, RefContext::GameObject) : Value();
        // Without a scenario or a building there is nothing to tap, so the step passes on rather
        // than hold the scenario up.
        if (!building.Is<SceneObject>()) return machine.StateCompleted(*this);
        // The building may still carry the object from an earlier step, so each setting is written
        // anew, and before the state is entered, as OnEnter reads them.
        auto& object = building.Get<SceneObject>()->GetOrAdd<ModuleClickInputObject>();
        object.clickCount = 1;
        object.usePointer = true;
        object.placeOnTop = placeOnTop;
        object.pointerInfo = pointer;
        // No StateCompleted here: the wait for the tap takes this step's place.
        machine.ReplaceState(InteractWith(object));
    }
};

// ---- small helpers of templates ----

// Lets a pointer look another way in the cities of events.
class PointerSkinSelector : public Behaviour {
    SpriteLoader picture;
    SpriteSource defaultSkin, ranchSkin;

    // The choice is made each time this is enabled; a change of mode in between isn't noticed.
    void OnEnable() override { picture.LoadImmediate(Game::IsIn<EventsMode>() ? ranchSkin : defaultSkin); }
    void OnDisable() override { picture.Purge(); }
    void Describe(Fields& fields) override {
        Behaviour::Describe(fields);
        picture.Describe(fields);
        FIELDS(defaultSkin, ranchSkin);
    }
};

// Sets a flag of several figures, at once or one after the other.
class TutorialAnimatorHelperBehaviour : public Behaviour {
    std::vector<Handle<Animator>> animators;
    float delay = 0.2f;
    std::string flag;
    Lifetime sequence;

    void SetAll(bool value) const {
        for (const auto& animator : animators) {
            if (animator) animator->SetBool(NameHash(flag), value);
        }
    }
    void SetBoolSequence() {
        // Drops what is left of an earlier run, or its late calls would mix with the new ones.
        sequence.Renew();
        for (size_t i = 0; i < animators.size(); ++i) {
            const auto set = [this, i] {
                if (animators[i]) animators[i]->SetBool(NameHash(flag), true);
            };
            // With a delay of 0.2 the figures follow at 0, 0.2 and 0.4 seconds. Each handle is
            // looked at when its turn comes, as the figure may be gone by then.
            if (i == 0) set();
            else Frame::Get().After(sequence, delay * static_cast<float>(i), set);
        }
    }
    void OnDisable() override { sequence.Renew(); }
    void Describe(Fields& fields) override {
        Behaviour::Describe(fields);
        FIELDS(animators, delay, flag);
        fields.AddAction("SetBool", [this] { SetAll(true); });
        fields.AddAction("ResetBool", [this] { SetAll(false); });
        fields.AddAction("SetBoolSequence", [this] { SetBoolSequence(); });
    }
};

// Begins an animation anew with each message.
class PlayTweenMessageReactor : public MessageReactor {
    Handle<TweenConstructorBehaviour> tween;

    void React(const IContextMessage&) override {
        // Bound to the life of the tween's own behaviour, not of this reactor.
        if (tween) tween->GetTween().Restart(tween->UntilDestroyed());
    }
    void Describe(Fields& fields) override {
        MessageReactor::Describe(fields);
        FIELDS(tween);
    }
};

}  // namespace

void RegisterPointers(Types& types) {
    types.Add<MergeTwoPointerEffectHandler>();
    types.Add<MiniGameControlAreaPointerEffectHandler>();
    types.Add<ClickableClickInputObject>();
    types.Add<ModuleClickInputObject>();
    types.Add<ClickOnContextModule>();
    types.Add<PointerSkinSelector>();
    types.Add<TutorialAnimatorHelperBehaviour>();
    types.Add<PlayTweenMessageReactor>();
}

}  // namespace dawn
