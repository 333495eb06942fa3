/*
 * Lets scenario steps switch prepared scene objects on and off by tag. Each TutorialObject adds
 * itself to the TutorialManager when it wakes, and the enabling and disabling steps reach all
 * objects of a tag through the manager. What switching means is up to the object: a pointer,
 * allowed input, a shifted position, a place on top, another sprite or a toggled component. The
 * two highlight steps work without tags, on the UI element that the state machine holds as its
 * context.
 */
#include "framework/scenarios/TutorialObjects.h"

#include <algorithm>

#include "engine/canvas/Graphic.h"
#include "engine/frame/Frame.h"
#include "engine/motion/SceneTweens.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/input/InputController.h"
#include "framework/scenarios/InputObjects.h"
#include "framework/scenarios/ScenarioTags.h"
#include "framework/scenarios/Scenarios.h"
#include "framework/ui/Highlight.h"

namespace dawn {

void TutorialObject::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELD(tutorialObjectTag, Required());
}

// There is no counterpart that removes it: the manager holds handles and drops the dead ones at
// its next look.
void TutorialObject::OnWake() { TutorialManager::Get().AddTutorialObject(*this); }

TutorialManager& TutorialManager::Get() { return Frame::Get().Own<TutorialManager>(); }

// Clears out dead handles first, since the filter dereferences each one. The result is a copy, so
// callers can go through it while objects are added or destroyed.
std::vector<Handle<TutorialObject>> TutorialManager::GetTutorialObjects(std::string_view tag) {
    std::erase(tutorialObjects, nullptr);
    std::vector<Handle<TutorialObject>> found;
    std::ranges::copy_if(tutorialObjects, std::back_inserter(found),
                         [tag](auto& object) { return object->tutorialObjectTag == tag; });
    return found;
}

// Of several objects with the same tag, the one that was registered first.
TutorialObject* TutorialManager::Find(std::string_view tag) {
    const auto found = GetTutorialObjects(tag);
    return found.empty() ? nullptr : found[0].Get();
}

void TutorialManager::Enable(std::string_view tag, int context) {
    for (const auto& object : GetTutorialObjects(tag)) {
        // Checked again, because enabling an earlier object may have destroyed this one.
        if (object) object->EnableObject(context);
    }
}

void TutorialManager::Disable(std::string_view tag) {
    for (const auto& object : GetTutorialObjects(tag)) {
        if (object) object->DisableObject();
    }
}

// Both the delay and the pointer it leads to are tied to pointing, which is renewed first. Without
// a pointerRoot the pointer goes to the object's own owner. A delay of 0 or less shows it within
// this call, not through a timer.
void PointerTutorialObject::EnableObject(int) {
    pointing.Renew();
    const auto show = [this] { ShowPointer(pointing, pointerPrefab, pointerRoot ? *pointerRoot : Owner()); };
    if (delay <= 0) show();
    else Frame::Get().After(pointing, delay, show);
}

void PointerTutorialObject::Describe(Fields& fields) {
    TutorialObject::Describe(fields);
    FIELDS(pointerRoot);
    FIELD(pointerPrefab, Required());
    FIELDS(delay);
}

namespace {

// Adds its objects to the allowed input and takes the same list out again. Without an
// InputController both do nothing.
class AllowedInputTutorialObject : public TutorialObject {
    std::vector<Handle<SceneObject>> allowed;

    void EnableObject(int) override {
        if (auto* input = ServicesRegistry::Get<InputController>()) {
            for (const auto& object : allowed) input->AddAllowed(object.Get());
        }
    }
    void DisableObject() override {
        if (auto* input = ServicesRegistry::Get<InputController>()) {
            for (const auto& object : allowed) input->RemoveAllowed(object.Get());
        }
    }
    void Describe(Fields& fields) override {
        TutorialObject::Describe(fields);
        FIELDS(allowed);
    }
};

// Moves its object up or down for as long as the scenario wants it so.
class AnchoredPositionTutorialObject : public TutorialObject {
    // With 0 and 120, enabling puts y at 120 at once, and disabling lets it glide back to 0 within
    // transitionTime. These are fixed places: the y from before enabling isn't remembered.
    int yOffsetDefault = 0, yOffsetTutorial = 0;
    float transitionTime = 0.3f;
    Tween back;

    void EnableObject(int) override {
        // A way back that is still under way would otherwise go on pulling the object from its
        // tutorial place.
        back.Kill();
        Owner().MakeRect().anchoredPosition.y = static_cast<float>(yOffsetTutorial);
    }
    void DisableObject() override {
        back.Kill();
        // Keeps the x of this moment, so only the height changes.
        const Vector2 place{Owner().MakeRect().anchoredPosition.x, static_cast<float>(yOffsetDefault)};
        (back = RectTo(&Owner(), &RectTransform::anchoredPosition, place, transitionTime)).Play(UntilDestroyed());
    }
    void Describe(Fields& fields) override {
        TutorialObject::Describe(fields);
        FIELDS(yOffsetDefault, yOffsetTutorial);
        FIELD(transitionTime, AtLeast(0));
    }
};

// Draws its object above everything.
class SeparateCanvasTutorialObject : public TutorialObject {
    void EnableObject(int) override { PlaceOnTop(Owner()); }
    void DisableObject() override { CancelPlaceOnTop(Owner()); }
};

// Disabling shows the standard sprite, whatever the picture had before it was enabled.
class SwapSpritesTutorialObject : public TutorialObject {
    Handle<Image> picture;
    Handle<Sprite> tutorial, standard;

    void Show(const Handle<Sprite>& sprite) const {
        if (picture) picture->sprite = sprite;
    }
    void EnableObject(int) override { Show(tutorial); }
    void DisableObject() override { Show(standard); }
    void Describe(Fields& fields) override {
        TutorialObject::Describe(fields);
        FIELDS(picture, tutorial, standard);
    }
};

class ToggleTutorialObject : public TutorialObject {
    Handle<Behaviour> component;
    // As false, the component is off during the tutorial and on afterwards; as true, the other way
    // round. Disabling sets the opposite and doesn't restore an earlier state.
    bool enabledWhenTutorial = false;

    void Toggle(bool value) const {
        if (component) component->SetEnabled(value);
    }
    void EnableObject(int) override { Toggle(enabledWhenTutorial); }
    void DisableObject() override { Toggle(!enabledWhenTutorial); }
    void Describe(Fields& fields) override {
        TutorialObject::Describe(fields);
        FIELDS(component, enabledWhenTutorial);
    }
};

// ---- steps ----

struct EnableTutorialObjectStep : InstantStep {
    void Describe(Fields& fields) override {
        FIELD(tutorialObjectTag, Required());
        FIELDS(context);
    }
    void Do(IStackStateMachine& machine) override {
        // The way back is registered before anything is enabled. It holds a copy of the tag, so it
        // doesn't depend on this step still existing.
        WhenCutShort(machine, [tag = tutorialObjectTag] { TutorialManager::Get().Disable(tag); });
        TutorialManager::Get().Enable(tutorialObjectTag, context);
    }
    TutorialObjectTag tutorialObjectTag;
    // Handed on to EnableObject, where the objects in this file ignore it.
    int context = -1;
};

struct DisableTutorialObjectStep : InstantStep {
    void Describe(Fields& fields) override { FIELD(tutorialObjectTag, Required()); }
    void Do(IStackStateMachine&) override { TutorialManager::Get().Disable(tutorialObjectTag); }
    TutorialObjectTag tutorialObjectTag;
};

// Lifts what an earlier step found above everything.
struct HighlightContextObject : InstantStep {
    void Do(IStackStateMachine& machine) override {
        Behaviour* element = ContextUiElement(machine);
        // Without an element, or with one that has no rect, there is nothing to lift and nothing
        // to undo.
        if (!element || !element->Owner().Rect()) return;
        // Held as a handle, since the element may be gone by the time the scenario is cut short.
        WhenCutShort(machine, [element = Handle(element)] {
            if (element) CancelPlaceOnTop(element->Owner());
        });
        PlaceOnTop(element->Owner());
    }
};

// Looks the element up anew, so the context must still hold the one that was lifted.
struct UnhighlightContextObject : InstantStep {
    void Do(IStackStateMachine& machine) override {
        Behaviour* element = ContextUiElement(machine);
        if (element && element->Owner().Rect()) CancelPlaceOnTop(element->Owner());
    }
};

}  // namespace

// Apart from PointerTutorialObject these types live in the unnamed namespace, so other files can't
// name them and a new one has to be added here.
void RegisterTutorialObjects(Types& types) {
    types.Add<PointerTutorialObject>();
    types.Add<AllowedInputTutorialObject>();
    types.Add<AnchoredPositionTutorialObject>();
    types.Add<SeparateCanvasTutorialObject>();
    types.Add<SwapSpritesTutorialObject>();
    types.Add<ToggleTutorialObject>();
    types.Add<EnableTutorialObjectStep>();
    types.Add<DisableTutorialObjectStep>();
    types.Add<HighlightContextObject>();
    types.Add<UnhighlightContextObject>();
}

}  // namespace dawn
