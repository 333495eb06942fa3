/*
 * Lets a scenario wait until the player has used a certain object on the screen. An object's
 * `State` sets `onEnd` and calls `OnEnter`, which listens for taps within `waiting`; `End` stops
 * the listening and tells the state how it went. `InteractWith` wraps this in steps that shut out
 * other input. Scenario steps find their object by tag in the registry, or as the UI element that
 * the scenario's entity refers to.
 */
#include "framework/scenarios/InputObjects.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/canvas/Controls.h"
#include "engine/frame/Frame.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityReferences.h"
#include "framework/input/InputController.h"
#include "framework/scenarios/ScenarioTags.h"
#include "framework/scenarios/Scenarios.h"
#include "framework/time/WaitStates.h"
#include "framework/ui/Highlight.h"

namespace dawn {

// ---- objects ----

class InputObject::State : public InterruptibleState {
public:
    explicit State(InputObject& object) : object(&object) {}

private:
    void PerformState(IStackStateMachine& machine) override {
        // The object may have been destroyed or switched off since the state was made.
        if (!object || !object->IsActiveAndEnabled()) return machine.StateFailed(*this);
        // Binds the object to the state: when `running` ends, the object's interaction is ended as
        // well.
        running.Add(Subscription([object = object] {
            if (object) object->Fail();
        }));
        // Looks again at the end of each frame, since an object that is hidden or destroyed
        // meanwhile would get no more taps and the state would wait for ever.
        Frame::Get().On(FrameStep::End).Subscribe(running, [this, &machine] {
            if (!object || !object->IsActiveAndEnabled()) machine.StateFailed(*this);
        });
        if (object->placeOnTop) PlaceOnTop(object->Owner(), OnTopSortingOrder);
        // Has to be set before `OnEnter`, which can fail at once, as in `ClickInputObject` without
        // an `IClickable`. `End` would find no callback then, and the state would not hear of it.
        object->onEnd = [this, &machine](bool successfully) {
            if (successfully) machine.StateCompleted(*this);
            else machine.StateFailed(*this);
        };
        object->OnEnter();
    }

    const Handle<InputObject> object;
};

StackState InputObject::Interaction() { return std::make_shared<State>(*this); }

void InputObject::End(bool successfully) {
    // Taking the callback out first makes the end happen once: a second call finds nothing and
    // returns.
    const auto ended = std::exchange(onEnd, nullptr);
    if (!ended) return;
    // Drops the subscriptions of this interaction and releases its pointer, so the object is ready
    // for the next one.
    waiting.Renew();
    if (placeOnTop) CancelPlaceOnTop(Owner());
    // Comes last, because the state machine may go on from here and start the same object anew.
    ended(successfully);
}

void InputObject::OnStart() { InputObjectsRegistry::Get().AddInputObject(*this); }

void InputObject::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(inputObjectTag, placeOnTop, usePointer, pointerRoot);
}

void ShowPointer(Lifetime& waiting, const GameObjectSource& pointer, SceneObject& root) {
    SceneObject* shown = pointer.GetGameObjectSync(&root);
    if (!shown) return;
    shown->SetActive(true);
    // The pointer is given back when `waiting` ends, however the interaction went.
    waiting.Add(Subscription([pointer, shown = Handle(shown)] { pointer.Release(shown.Get()); }));
}

void ButtonInputObject::OnEnter() {
    // The same object can be used repeatedly, and taps of an earlier interaction must not count.
    interactionsMade = 0;
    if (usePointer) dawn::ShowPointer(waiting, pointerPrefab, PointerRoot());
    // A control may close its screen at once, and the click would come too late for whoever listens behind it.
    ControlUses().Subscribe(waiting, [this](const Handle<Control>& control) {
        // Uses of other controls are reported here too, so only the one on this object counts.
        if (control && &control->Owner() == &Owner()) Count();
    });
    auto* input = ServicesRegistry::Get<InputController>();
    if (input && backButtonCounts) input->OnBackButton().Subscribe(waiting, [this] { Count(); });
}

void ButtonInputObject::OnPointerClick(PointerEvent&) {
    // With a `Control` on the object the tap is already counted through `ControlUses`, and would
    // count twice here.
    if (!Owner().Get<Control>()) Count();
}

// What the tap itself does comes first.
void ButtonInputObject::Count() {
    // Compared for equality, so that completion is posted once. With a count of 2 the first tap
    // goes by, the second posts, and a third in the same frame makes 3 and does nothing.
    if (++interactionsMade != interactionsCount) return;
    Frame::Get().Post([this, wanted = CancellationToken(waiting)] {
        if (!wanted.IsCancelled()) Complete();
    });
}

void ButtonInputObject::Describe(Fields& fields) {
    InputObject::Describe(fields);
    // `Count` adds one before it compares, so a count of 0 would not be met by the first tap or a
    // later one.
    FIELD(interactionsCount, AtLeast(1));
    FIELDS(backButtonCounts, pointerPrefab);
}

void ClickInputObject::OnEnter() {
    auto* clickable = Owner().Get<IClickable>();
    if (!clickable) {
        LogError(inputObjectTag + ", " + Owner().Name() + " – нет компонента IClickable");
        return Fail();
    }
    if (usePointer) ShowPointer();
    // `left` belongs to the subscription, so each interaction starts again from `clickCount`.
    clickable->OnClick().Subscribe(waiting, [this, left = clickCount]() mutable {
        if (--left <= 0) Complete();
    });
}

void ClickInputObject::ShowPointer() { dawn::ShowPointer(waiting, pointerPrefab, PointerRoot()); }

void ClickInputObject::Describe(Fields& fields) {
    InputObject::Describe(fields);
    FIELD(clickCount, AtLeast(1));
    FIELDS(pointerPrefab);
}

InputObjectsRegistry& InputObjectsRegistry::Get() { return Frame::Get().Own<InputObjectsRegistry>(); }

InputObject* InputObjectsRegistry::GetInputObject(std::string_view tag) {
    // Handles of destroyed objects must go first, as the search dereferences each one. Of several
    // objects with the same tag, the one added first is found.
    std::erase(objects, nullptr);
    const auto found = std::ranges::find_if(objects, [&](const auto& object) { return object->inputObjectTag == tag; });
    return found == objects.end() ? nullptr : found->Get();
}

// ---- states ----

StackState InteractWith(InputObject& object, bool restrictOtherInteractions) {
    if (!restrictOtherInteractions) return object.Interaction();
    const auto allow = [allowed = Handle(&object.Owner())](bool isAllowed) {
        // The controller is looked up when the step runs, not when the sequence is built, and a
        // game without one skips it.
        return [allowed, isAllowed] {
            auto* input = ServicesRegistry::Get<InputController>();
            if (!input) return;
            if (isAllowed) input->AddAllowed(allowed.Get());
            else input->RemoveAllowed(allowed.Get());
        };
    };
    // Input is shut off before the one object is let through, and the object loses its permission
    // one frame after the interaction. This sequence does not enable input again; that is left to
    // a later step such as `EnableInput`.
    return StackStates{DisableInput(), allow(true), object.Interaction(), std::make_shared<WaitForFramesState>(1),
                       allow(false)};
}

StackState GuidedTap::On(SceneObject& control) const {
    // A component that is already there is used again and its settings are overwritten; those not
    // named below keep their values.
    auto& object = control.GetOrAdd<ButtonInputObject>();
    object.interactionsCount = 1;
    object.usePointer = true;
    object.placeOnTop = placeOnTop;
    object.pointerPrefab = pointer;
    object.pointerRoot = &control;
    return InteractWith(object);
}

void GuidedTap::Describe(Fields& fields) { FIELDS(placeOnTop, pointer); }

Behaviour* ContextUiElement(IStackStateMachine& machine) {
    Entity* scenario = machine.GetContext<Entity>();
    // Without a scenario, or if the reference is no `Behaviour`, the result is null.
    const Value element = scenario ? GetObjectRef(*scenario, RefContext::UiElement) : Value();
    return element.Is<Behaviour>() ? element.Get<Behaviour>() : nullptr;
}

void SetContextUiElement(IStackStateMachine& machine, Behaviour* element) {
    Entity* scenario = machine.GetContext<Entity>();
    if (!scenario) return;
    if (element) ReplaceObjectRef(*scenario, element, RefContext::UiElement);
    else RemoveObjectRef(*scenario, RefContext::UiElement);
}

// ---- steps ----

// Here the functions of the same names are meant by `dawn::`.
struct DisableInput : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override { machine.ReplaceState(dawn::DisableInput()); }
};
struct EnableInput : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override { machine.ReplaceState(dawn::EnableInput()); }
};

namespace {

struct InteractWithObject : ScenarioStep {
    void Describe(Fields& fields) override {
        FIELD(inputObjectTag, Required());
        FIELDS(restrictOtherInteractions);
    }
    void PerformState(IStackStateMachine& machine) override {
        // The two frames give objects that appear together with this step time to enter the
        // registry in `OnStart`. The tag is copied into the lambda, since it runs after the step
        // has been replaced.
        machine.ReplaceStates(
            {std::make_shared<WaitForFramesState>(2), [tag = inputObjectTag, restrict = restrictOtherInteractions] {
                 InputObject* object = InputObjectsRegistry::Get().GetInputObject(tag);
                 // An unknown tag raises an error instead of leaving the scenario waiting.
                 if (!object) throw InvalidOperation(tag + " – нет такого объекта для взаимодействия");
                 return InteractWith(*object, restrict);
             }});
    }
    InputObjectTag inputObjectTag;
    bool restrictOtherInteractions = true;
};

struct ClickOnContextObject : ScenarioStep {
    // The fields of `tap` are described as if they were the step's own, without a level between.
    void Describe(Fields& fields) override { tap.Describe(fields); }
    void PerformState(IStackStateMachine& machine) override {
        // With no element in the context there is nothing to tap, and the scenario goes on.
        if (Behaviour* element = ContextUiElement(machine)) machine.ReplaceState(tap.On(element->Owner()));
        else machine.StateCompleted(*this);
    }
    GuidedTap tap;
};

}  // namespace

void RegisterInputSteps(Types& types) {
    types.Add<ButtonInputObject>();
    types.Add<ClickInputObject>();
    // The word `struct` is needed, since the plain name means the function.
    types.Add<struct DisableInput>();
    types.Add<struct EnableInput>();
    types.Add<InteractWithObject>();
    types.Add<ClickOnContextObject>();
}

}  // namespace dawn
