#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/TypedText.h"
#include "engine/input/Handlers.h"
#include "engine/reactive/Property.h"

namespace dawn {

#define CONTROL_STATES(X) X(Normal, 0) X(Highlighted, 1) X(Pressed, 2) X(Selected, 3) X(Disabled, 4)
NAMED_ENUM(ControlState, int32_t, CONTROL_STATES)

// What a player can tap or change. The state drives transitions and skins.
class Control : public Behaviour,
                public IPointerDownHandler,
                public IPointerUpHandler,
                public IPointerEnterHandler,
                public IPointerExitHandler {
public:
    // Grows dark while it is disabled and gives way while it is pressed.
    bool showsState = true;

    bool IsInteractable() const;  // itself, and every CanvasGroup above it
    void SetInteractable(bool value);
    const Property<ControlState>& State() const { return state; }

    // By these two a control shows its state: a colour over all of it, and how far it gives way.
    Color Tint() const;
    float Pressed() const;  // 0..1

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override { UpdateState(); }
    void OnDisable() override;
    virtual void UpdateState();

    Property<ControlState> state{ControlState::Normal};
    bool interactable = true, isSelected = false;

private:
    bool isPressed = false, isUnderPointer = false;
    double pressedAt = -1, releasedAt = -1;
};

// Tells of every use of a button or toggle just before it acts, for whoever makes it heard.
Stream<Handle<Control>> ControlUses();

class Button : public Control, public IPointerClickHandler, public ISubmitHandler {
public:
    // Its text and its picture, found below it; none where it lacks one.
    Handle<Label> label;
    Handle<Image> icon;

    Stream<Unit> Clicks() const { return clicks.Stream(); }
    // Does what a tap of the player does: nothing while it is not interactable.
    void Click();
    // Does nothing without a label.
    void SetText(const std::string& text);

    void OnPointerClick(PointerEvent&) override { Click(); }
    void OnSubmit() override { Click(); }
    void Describe(Fields& fields) override;

private:
    Subject<Unit> clicks;
};

class Toggle : public Control, public IPointerClickHandler {
public:
    // These are shown only while it is on, or off.
    Handle<SceneObject> on, off;

    bool IsOn() const { return isOn; }
    void Set(bool value);  // reports like a tap
    void SetSilently(bool value);
    Stream<bool> Changes() const { return changes.Stream(); }

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override { Show(); }

private:
    void Show();
    bool isOn = false;
    Subject<bool> changes;
};

class Slider : public Control, public IDragHandler {
public:
    float low = 0, high = 1;
    bool isWhole = false;
    // They are moved by their anchors: the part that is filled, and the knob at its end.
    Handle<SceneObject> filled, knob;

    float Value() const { return value; }
    void Set(float value);
    void SetSilently(float value);
    Stream<float> Changes() const { return changes.Stream(); }

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override { SetSilently(value); }

private:
    void Follow(const PointerEvent& event);
    float value = 0;
    Subject<float> changes;
};

class Dropdown : public Control, public IPointerClickHandler {
public:
    std::vector<std::string> options;
    Handle<Label> label;  // says what is chosen

    int Chosen() const { return chosen; }
    void Set(int index);
    void SetSilently(int index);
    Stream<int> Changes() const { return changes.Stream(); }

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override { SetSilently(chosen); }
    void OnDisable() override;

private:
    void Open();
    int chosen = 0;
    Handle<SceneObject> list;  // while it is open
    Subject<int> changes;
};

class InputField : public Control,
                   public IPointerClickHandler,
                   public IDragHandler,
                   public ISelectHandler,
                   public IDeselectHandler,
                   public ITypingHandler,
                   public ISubmitHandler {
public:
    int limit = 0;                 // in characters; 0 for none
    bool countsEmojiOnce = false;  // an emoji is one character, and not the two that it is for other limits
    std::string allowed;           // a pattern that each new character must match; empty for any
    Handle<Label> label, hint;     // the hint shows while nothing is written

    const std::string& Text() const { return typed.text; }
    void SetText(std::string text);
    void SetSilently(std::string text);
    void Focus();
    void EndEdit();
    Stream<std::string> Changes() const { return changes.Stream(); }
    Stream<std::string> Ended() const { return ended.Stream(); }
    // Tells that the player ended with Enter, as somebody does who means what he wrote.
    Stream<Unit> Confirmed() const { return confirmed.Stream(); }
    Stream<bool> FocusChanges() const { return focusChanges.Stream(); }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnText(std::string_view typed) override;
    bool OnKey(Key key) override;
    void OnSubmit() override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    class Marks;
    void Show();
    void Tell(const std::string& before);
    size_t LengthOf(std::string_view text) const;
    // Gives as much of a text as the limit allows beside `others` characters.
    std::string Fitting(std::string_view text, size_t others) const;
    size_t PlaceAt(Vector2 pixel) const;

    TypedText typed;
    double movedAt = 0;  // when the cursor moved: from then on it blinks
    Subject<std::string> changes, ended;
    Subject<Unit> confirmed;
    Subject<bool> focusChanges;
};

}  // namespace dawn
