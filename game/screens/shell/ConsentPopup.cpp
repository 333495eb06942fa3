#include "game/screens/shell/ConsentPopup.h"

#include "engine/base/Fields.h"
#include "engine/system/Device.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/time/WaitStates.h"
#include "framework/ui/UiManager.h"
#include "game/account/AccountScreens.h"

namespace dawn {

static InputController& InputNow() { return *ServicesRegistry::Get<InputController>(); }

void ConsentPopup::OnShow() {
    acceptButton->Clicks().First().Subscribe(showing, [this] {
        accepted.Emit();
        Hide();
    });
}
void ConsentPopup::Describe(Fields& fields) { FIELDS(acceptButton); }

StackState ConsentPopupState() {
    static constexpr const char* key = "cnsnt";
    const auto ask = []() -> Task<> {
        InputNow().SwitchToRegular();
        TaskSource<Unit> accepted;
        UiManager::Get().ShowUiElement(Screens::ConsentPopup, {},
                                       {
                                           .force = true,
                                           .persistent = true,
                                           .callback =
                                               [accepted](UIElementBase* popup) {
                                                   auto* shown = dynamic_cast<ConsentPopup*>(popup);
                                                   if (shown)
                                                       shown->OnAccepted().Subscribe(
                                                           shown->UntilDestroyed(),
                                                           [accepted] { accepted.Complete(Unit{}); });
                                               },
                                       });
        (void)co_await accepted.Task();
        Device::Get().settings.Set(key, 1);
        InputNow().SwitchToRestricted();
    };
    return [ask]() -> StackState {
        if (Device::Get().settings.Get(key, -1) == 1) return StackStates{};
        return StackStates{ask, std::make_shared<WaitState>(0.5f)};
    };
}

}  // namespace dawn
