#pragma once

#include "engine/input/Input.h"
#include "engine/reactive/Property.h"
#include "framework/core/SequenceSSM.h"

namespace dawn {

class Types;

// A screen or popup that closes, or does something else, on the back button: Escape on a desktop.
struct IBackButtonHandler {
    virtual ~IBackButtonHandler() = default;
    virtual void OnBackButton() = 0;
};

// A control that wants to know when a tutorial lets the player use it.
struct IRestricted {
    virtual ~IRestricted() = default;
    virtual void OnAllowed() = 0;
    virtual void OnRestricted() = 0;
};

// Who gets the player's input: the whole game, or, while it is restricted, only the objects that are allowed and all
// below them. Start-up registers it as a service.
class InputController : public Behaviour {
public:
    // These are enabled only while input is not restricted.
    std::vector<Handle<Behaviour>> regularBehaviours;

    void Initialize();

    // Tells of every press of the back button, in either mode.
    Stream<Unit> OnBackButton() const { return onBackButton.Stream(); }
    // A press takes the handler that was added last off the stack and calls it; to stay, it adds itself again. One that
    // is on the stack already keeps its place. Nobody is called while input is restricted.
    void AddBackButtonHandler(IBackButtonHandler& handler);
    void RemoveBackButtonHandler(IBackButtonHandler& handler);

    const Property<bool>& RestrictedMode() const { return restrictedMode; }
    void SwitchToRestricted();
    // Forgets what was allowed.
    void SwitchToRegular();

    void AddAllowed(SceneObject* object);
    void RemoveAllowed(SceneObject* object);
    bool IsAllowed(const SceneObject* object) const;

    void Describe(Fields& fields) override;

private:
    void PressBackButton();
    void SetRestricted(bool restricted);

    Subject<Unit> onBackButton;
    Property<bool> restrictedMode;
    std::vector<Handle<IBackButtonHandler>> backButtonHandlers;  // the last one is on top
    std::vector<Handle<SceneObject>> allowed;
};

// Steps of a sequence.
StackState DisableInput();
StackState EnableInput();

void RegisterInput(Types& types);

}  // namespace dawn
