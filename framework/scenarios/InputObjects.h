#pragma once

#include "framework/assets/GameObjectSource.h"
#include "framework/input/Clicks.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/ui/UiManager.h"

// Things that a scenario waits for the player to tap, while he may be kept from everything else.
namespace dawn {

// Shows a pointer, which goes when `waiting` ends.
void ShowPointer(Lifetime& waiting, const GameObjectSource& pointer, SceneObject& root);

// Designers put one on a control or a building, and steps find it by its tag. Other kinds say in OnEnter what counts,
// and tie it to `waiting`.
class InputObject : public Behaviour {
public:
    static constexpr int OnTopSortingOrder = 10000;

    std::string inputObjectTag;
    bool placeOnTop = false;  // above everything, a veil for instance
    bool usePointer = false;
    Handle<SceneObject> pointerRoot;  // its own object, unless another is set

    // Waits for the player, as a step of a sequence. It fails when the object vanishes first.
    StackState Interaction();

    void Describe(Fields& fields) override;

protected:
    virtual void OnEnter() = 0;
    // Is called when it was tapped as it should be. Nothing happens unless somebody waits.
    void Complete() { End(true); }
    void Fail() { End(false); }
    SceneObject& PointerRoot() const { return pointerRoot ? *pointerRoot : Owner(); }

    void OnStart() override;

    Lifetime waiting;

private:
    class State;
    void End(bool successfully);

    Callback<void(bool)> onEnd;
};

// A control that the player is to tap.
class ButtonInputObject : public InputObject, public IPointerClickHandler {
public:
    int interactionsCount = 1;
    bool backButtonCounts = false;
    GameObjectSource pointerPrefab;

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnEnter() override;

private:
    void Count();
    int interactionsMade = 0;
};

// Something that tells of its clicks itself.
class ClickInputObject : public InputObject {
public:
    int clickCount = 1;
    GameObjectSource pointerPrefab;

    void Describe(Fields& fields) override;

protected:
    void OnEnter() override;
    // Shows a pointer that goes with the interaction.
    virtual void ShowPointer();
};

// Finds the input objects that are in the scene, or on a screen that was opened.
class InputObjectsRegistry {
public:
    static InputObjectsRegistry& Get();
    void AddInputObject(InputObject& object) { objects.emplace_back(&object); }
    // Where several have that tag, it gives the one that came first.
    InputObject* GetInputObject(std::string_view tag);

private:
    std::vector<Handle<InputObject>> objects;
};

// Unless others are restricted, the player may do something else first. Input stays restricted afterwards.
StackState InteractWith(InputObject& object, bool restrictOtherInteractions = true);

// Makes the player tap a control once, with a pointer at it.
struct GuidedTap {
    bool placeOnTop = false;
    GameObjectSource pointer;

    StackState On(SceneObject& control) const;
    void Describe(Fields& fields);
};

// ---- what earlier steps of a scenario have found for later ones: see RefContext::UiElement ----

Behaviour* ContextUiElement(IStackStateMachine& machine);
void SetContextUiElement(IStackStateMachine& machine, Behaviour* element);

// Finds something on an open screen. Where there is none, what was found before stays.
template <class Screen>
class FindUiElementAndSetAsContext : public InstantStep {
protected:
    virtual Behaviour* GetElement(Screen& screen) const = 0;
    void Do(IStackStateMachine& machine) override {
        auto* screen = UiManager::Get().GetActiveUiElement<Screen>();
        Behaviour* element = screen ? GetElement(*screen) : nullptr;
        if (element) SetContextUiElement(machine, element);
    }
};

// Finds something on an open screen, and makes the player tap it.
template <class Screen>
class InteractWithGenericUiElement : public ScenarioStep {
public:
    void Describe(Fields& fields) override { tap.Describe(fields); }

protected:
    virtual Behaviour* GetElement(Screen& screen) const = 0;
    void PerformState(IStackStateMachine& machine) override {
        auto* screen = UiManager::Get().GetActiveUiElement<Screen>();
        Behaviour* element = screen ? GetElement(*screen) : nullptr;
        if (element) machine.ReplaceState(tap.On(element->Owner()));
        else machine.StateCompleted(*this);
    }
    GuidedTap tap;
};

// Waits until a screen or popup of that class is open.
template <class Screen>
class WaitForGenericUIElementOpenStep : public ScenarioStep {
protected:
    void PerformState(IStackStateMachine& machine) override {
        if (UiManager::Get().IsShowing<Screen>()) return machine.StateCompleted(*this);
        UiManager::Get().OnAfterShow().Subscribe(running, [this, &machine](const Handle<UIElementBase>& element) {
            if (As<Screen>(element.Get())) machine.StateCompleted(*this);
        });
    }
};

}  // namespace dawn
