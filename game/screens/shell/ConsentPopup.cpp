#include "game/screens/shell/ConsentPopup.h"

#include "engine/frame/Frame.h"
#include "engine/system/Device.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/time/WaitStates.h"
#include "framework/ui/UiManager.h"

namespace dawn {

void ConsentPopup::OnShow() {
    accept->Clicks().First().Subscribe(showing, [this] {
        onAccepted.Emit();
        Hide();
    });
}

void ConsentPopupState::Enter(IStackStateMachine& machine) {
    stateMachine = &machine;
    consentedAlready = Device::Get().settings.Get(CONSENT_KEY, -1) == 1;
    if (consentedAlready) return machine.StateCompleted(*this);
    ServicesRegistry::Get<InputController>()->SwitchToRegular();
    const CancellationToken wanted(running);
    const auto listen = [this, wanted](UIElementBase* shown) {
        if (wanted.IsCancelled()) return;
        auto* popup = As<ConsentPopup>(shown);
        if (!popup) return stateMachine->StateFailed(*this);
        popup->OnAccepted().First().Subscribe(running, [this] { OnAccepted(); });
    };
    UiManager::Get().ShowUiElement(Screens::ConsentPopup, shared_from_this(),
                                   {.persistent = true, .callback = listen, .cancel = wanted});
}

void ConsentPopupState::OnAccepted() {
    Device::Get().settings.Set(CONSENT_KEY, 1);
    consentedAlready = true;
    ServicesRegistry::Get<InputController>()->SwitchToRestricted();
    stateMachine->ReplaceState(std::make_shared<WaitState>(0.5f));
}

void ConsentPopupState::Retry() {
    if (!stateMachine) return;
    Frame::Get().After(
        running, 1, [this] { stateMachine->ReplaceState(std::make_shared<ConsentPopupState>()); }, TimeKind::Unscaled);
}

}  // namespace dawn
