/*
 * Turns clicks into calls on UiManager, messages to the screen above or a switched state, with
 * settings taken from the fields that Describe lists. ButtonAction subscribes in OnStart and
 * leaves the reaction to OnClick; HideInvoker shares its Listen helper, while the pointer handlers
 * need no button at all. Subscriptions made here last until the component is destroyed.
 */
#include "framework/ui/buttons/ButtonActions.h"

#include "engine/base/Fields.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/UiManager.h"

namespace dawn {

// Takes the handle by reference, so a button found on the listener's own object is stored in its
// field. With none there either, it logs an error and subscribes nothing.
static void Listen(Behaviour& listener, Handle<Button>& button, Callback<void()> action) {
    if (!button) button = listener.Owner().Get<Button>();
    if (!button) return LogError(listener.Owner().Name() + " is no button, nor does it name one");
    button->Clicks().Subscribe(listener.UntilDestroyed(), std::move(action));
}

void ButtonAction::OnStart() {
    Listen(*this, button, [this] { OnClick(); });
}
void ButtonAction::Describe(Fields& fields) { FIELDS(button); }

// ---- switching ----

void OnOffButton::SetSelected(bool value) {
    selected = value;
    // A state without a look of its own leaves the object as it is. Nothing is emitted here, so
    // setting the state from code stays silent.
    if (const std::optional<Appearance>& skin = selected ? on : off) skin->Apply(Owner());
}

void OnOffButton::OnClick() {
    const bool next = !selected;
    // The state changes before the listeners are told, so one who subscribes at that moment gets
    // the new value.
    SetSelected(next);
    toggles.Emit(next);
}

void OnOffButton::Describe(Fields& fields) {
    ButtonAction::Describe(fields);
    FIELDS(selected, on, off);
}

// ---- opening ----

Value ShowElementsButton::GetContext() const {
    switch (contextMode) {
        case ContextMode::NoContext:
        // Without a mode the number is passed too, so a button with nothing set hands over 0 and
        // not an empty value.
        case ContextMode::Int: return context;
        case ContextMode::Object: return objectContext;
    }
    throw ArgumentOutOfRange("contextMode");
}

void ShowElementsButton::OnClick() {
    if (elementInfo.empty()) UiManager::Get().ShowUiElement(elementType, GetContext(), {.force = force});
    else UiManager::Get().ShowUiElement(UiElementInfo::Named(elementInfo), GetContext(), {.force = force});
}

void ShowElementsButton::Describe(Fields& fields) {
    ButtonAction::Describe(fields);
    FIELDS(elementType, elementInfo, force, contextMode, context, objectContext);
}

void HideAndShowButton::OnClick() {
    UiManager::Get().HideUiElement(hideElement);
    UiManager::Get().ShowUiElement(showElement, context);
}

void HideAndShowButton::Describe(Fields& fields) {
    ButtonAction::Describe(fields);
    FIELDS(hideElement, showElement, context);
}

void GenericInputHandler::OnStart() {
    if (!clickTrigger) clickTrigger = &Owner().GetOrAdd<ObservablePointerClickWithinThresholdTrigger>();
    clickTrigger->OnClick().Subscribe(UntilDestroyed(), [this] { UiManager::Get().ShowUiElement(elementType); });
}
void GenericInputHandler::Describe(Fields& fields) { FIELDS(clickTrigger, elementType); }

// ---- closing ----

void HideInvoker::OnStart() {
    Listen(*this, hideButton, [this] {
        // Looks on its own object, at the time of the click; on a plain button that holds no
        // screen nothing happens.
        if (auto* element = Owner().Get<UIElementBase>()) element->Hide();
    });
}
void HideInvoker::Describe(Fields& fields) { FIELDS(hideButton); }

void HideOnButton::OnClick() { SendHierarchy(*this, HideIntentionMessage{mode}); }
void HideOnButton::Describe(Fields& fields) {
    ButtonAction::Describe(fields);
    FIELDS(mode);
}

void HideOnPointerClick::OnPointerClick(PointerEvent&) { SendHierarchy(*this, HideIntentionMessage{mode}); }
void HideOnPointerClick::Describe(Fields& fields) { FIELDS(mode); }

void HideOnPointerDown::OnPointerDown(PointerEvent&) { SendHierarchy(*this, HideIntentionMessage{mode}); }
void HideOnPointerDown::Describe(Fields& fields) { FIELDS(mode); }

void RegisterButtonActions(Types& types) {
    types.Add<GenericInputHandler>();
    types.Add<HideAndShowButton>();
    types.Add<HideInvoker>();
    types.Add<HideOnButton>();
    types.Add<HideOnPointerClick>();
    types.Add<HideOnPointerDown>();
    types.Add<OnOffButton>();
    types.Add<ShowElementsButton>();
}

}  // namespace dawn
