#pragma once

#include "engine/canvas/Controls.h"
#include "framework/core/SequenceSSM.h"
#include "framework/input/InputController.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// Asks the player to accept the terms. There is no way around it.
class ConsentPopup : public UIElement<> {
public:
    Handle<Button> acceptButton;

    Stream<Unit> OnAccepted() const { return accepted.Stream(); }
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    Subject<Unit> accepted;
};

// For a start-up that needs that: goes on once the player has accepted, now or at an earlier start.
StackState ConsentPopupState();

}  // namespace dawn
