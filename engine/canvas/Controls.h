#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/reactive/Property.h"

namespace dawn {

enum class ControlState { Normal, Highlighted, Pressed, Selected, Disabled };

// What a player can tap or change. The state drives transitions and skins.
class Control : public Behaviour {
public:
    bool IsInteractable() const;  // itself, and every CanvasGroup above it
    void SetInteractable(bool value);
    const Property<ControlState>& State() const { return state; }

    void Describe(Fields& fields) override;

protected:
    Property<ControlState> state{ControlState::Normal};
    bool interactable = true;
};

class Button : public Control {
public:
    // What it says and shows: found below it, or none.
    Handle<Label> label;
    Handle<Image> icon;

    Stream<Unit> Clicks() const { return clicks.Stream(); }
    // As if the player had tapped it: nothing happens while it is not interactable.
    void Click();

    void Describe(Fields& fields) override;

private:
    Subject<Unit> clicks;
};

class Toggle : public Control {
public:
    bool IsOn() const { return isOn; }
    void Set(bool value) { isOn = value; }  // reports like a tap
    void SetSilently(bool value);
    Stream<bool> Changes() const { return isOn.Changes(); }

private:
    Property<bool> isOn{false};
};

class Slider : public Control {
public:
    float low = 0, high = 1;
    bool isWhole = false;
    float Value() const;
    void Set(float value);
    void SetSilently(float value);
    Stream<float> Changes() const;
};

class Dropdown : public Control {
public:
    std::vector<std::string> options;
    int Chosen() const;
    void Set(int index);
    void SetSilently(int index);
    Stream<int> Changes() const;
};

class InputField : public Control {
public:
    int limit = 0;        // in characters; 0 for none
    std::string allowed;  // a pattern that each new character must match; empty for any

    const std::string& Text() const;
    void SetText(std::string text);
    void SetSilently(std::string text);
    void Focus();
    void EndEdit();
    bool IsFocused() const;
    Stream<std::string> Changes() const;
    Stream<std::string> Ended() const;
};

class ScrollView : public Behaviour {
public:
    enum class Movement { Elastic, Unlimited, Clamped };
    Handle<SceneObject> content;
    bool horizontal = false, vertical = true;
    Movement movement = Movement::Elastic;

    // 0..1 in both directions; 1 is the top.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);
    // The first value comes inside Subscribe.
    Stream<Vector2> Positions() const;
    // Moves the content until that object is in view.
    void Reveal(SceneObject& object);
};

}  // namespace dawn
