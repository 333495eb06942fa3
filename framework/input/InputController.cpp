/*
 * Decides where input goes. Escape is led to a stack of handlers and then to a stream, while
 * pointer input is filtered by a list of allowed objects during restricted mode. Both switches
 * meet in SetRestricted, which changes the regular behaviours, the filter and the mode together.
 * The sequence steps at the end reach the controller through the service registry, and Initialize
 * has to be called once before Escape does anything.
 */
#include "framework/input/InputController.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "engine/base/Types.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/input/Clicks.h"

namespace dawn {

void InputController::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(regularBehaviours);
}

void InputController::Initialize() {
    Input::Get().KeyDowns().Subscribe(UntilDestroyed(), [this](Key key) {
        if (key == Key::Escape) PressBackButton();
    });
}

void InputController::PressBackButton() {
    // Handlers that were destroyed without being removed compare equal to null. Without this, the
    // top could be one of them and the press would be lost.
    std::erase(backButtonHandlers, nullptr);
    if (!restrictedMode && !backButtonHandlers.empty()) {
        const Handle<IBackButtonHandler> top = backButtonHandlers.back();
        // Taken off before the call: a handler that adds itself again meanwhile would otherwise
        // count as present, and then be popped.
        backButtonHandlers.pop_back();
        Guarded("back button", [&] { top->OnBackButton(); });
    }
    // Emitted after the handler has run, and also when there was none or input is restricted.
    onBackButton.Emit();
}

void InputController::AddBackButtonHandler(IBackButtonHandler& handler) {
    if (std::ranges::find(backButtonHandlers, Handle(&handler)) != backButtonHandlers.end()) return;
    backButtonHandlers.emplace_back(&handler);
}

void InputController::RemoveBackButtonHandler(IBackButtonHandler& handler) {
    std::erase(backButtonHandlers, Handle(&handler));
}

void InputController::SetRestricted(bool restricted) {
    if (restrictedMode == restricted) return;
    for (const Handle<Behaviour>& behaviour : regularBehaviours) {
        // Leaving restricted mode enables all of them, also one that was disabled before it began.
        if (behaviour) behaviour->SetEnabled(!restricted);
    }
    // The filter asks IsAllowed anew, so later changes to the list need no new filter.
    if (restricted) Input::Get().Restrict([this](const SceneObject& object) { return IsAllowed(&object); });
    else Input::Get().Restrict({});
    restrictedMode = restricted;
}

void InputController::SwitchToRestricted() { SetRestricted(true); }

void InputController::SwitchToRegular() {
    // Only a real switch forgets: what is allowed during regular mode is kept for the next
    // restriction. The controls don't get OnRestricted here.
    if (restrictedMode) allowed.clear();
    SetRestricted(false);
}

void InputController::AddAllowed(SceneObject* object) {
    // An object that is on the list already is not told a second time.
    if (!object || std::ranges::find(allowed, Handle(object)) != allowed.end()) return;
    allowed.emplace_back(object);
    for (IRestricted* control : object->GetAllHereAndBelow<IRestricted>()) control->OnAllowed();
}

void InputController::RemoveAllowed(SceneObject* object) {
    // Nothing erased means that it was not allowed itself, even if something above it is; then
    // nobody is told.
    if (!object || !std::erase(allowed, Handle(object))) return;
    // A finger that is lifted later can't tell it any more.
    if (restrictedMode) Input::Get().LetGo(*object);
    for (IRestricted* control : object->GetAllHereAndBelow<IRestricted>()) control->OnRestricted();
}

bool InputController::IsAllowed(const SceneObject* object) const {
    // Entries whose object is destroyed are skipped. An allowed object counts as below itself.
    return object && std::ranges::any_of(allowed, [object](auto& a) { return a && object->IsBelow(*a); });
}

StackState DisableInput() {
    return [] {
        // Looked up when the step runs, not when the sequence is built; without a controller the
        // step does nothing.
        if (auto* input = ServicesRegistry::Get<InputController>()) input->SwitchToRestricted();
    };
}
StackState EnableInput() {
    return [] {
        if (auto* input = ServicesRegistry::Get<InputController>()) input->SwitchToRegular();
    };
}

void RegisterInput(Types& types) {
    types.Add<InputController>();
    types.Add<ObservablePointerClickWithinThresholdTrigger>();
    types.Add<ClickWithinThresholdDispatcher>();
    types.Add<ObservableStickClickTrigger>();
}

}  // namespace dawn
