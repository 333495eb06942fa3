#pragma once

#include "engine/base/Fields.h"
#include "engine/canvas/Controls.h"
#include "framework/input/InputController.h"
#include "framework/ui/UIElement.h"

namespace dawn {

#define CONSENT_SCREENS(X) X(ConsentPopup, 10001)
MORE_NAMES(UiElementType, Screens, CONSENT_SCREENS)

#define CONSENT_STATUSES(X) \
    X(None, 0) X(NetworkTimeout, 10) X(ConsentedAlready, 20) X(GrantedOrNotRequired, 30) X(Required, 40)
NAMED_ENUM(ConsentStatus, int32_t, CONSENT_STATUSES)

// Asks the player to accept the terms. Nothing else closes it.
class ConsentPopup : public UIElement<> {
public:
    Handle<Button> accept;

    Stream<Unit> OnAccepted() const { return onAccepted.Stream(); }
    void Describe(Fields& fields) override { FIELDS(accept); }

protected:
    void OnShow() override;

private:
    Subject<Unit> onAccepted;
};

// A step for a start-up that must not go on before the player has accepted the terms, once for good. Ours has none:
// the service for videos asks him what the law wants asked.
class ConsentPopupState : public InstantState {
public:
    static constexpr const char* CONSENT_KEY = "cnsnt";

    void Enter(IStackStateMachine& machine) override;
    ConsentStatus GetConsentStatus() const {
        return consentedAlready ? ConsentStatus::ConsentedAlready : ConsentStatus::Required;
    }
    // Asks again after a second, with a new state in the place of this one.
    void Retry();

private:
    void OnAccepted();

    bool consentedAlready = false;
    IStackStateMachine* stateMachine = nullptr;  // only used while the state runs
};

}  // namespace dawn
