#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/UIElement.h"
#include "game/ui/RateAppController.h"

namespace dawn {

// How many stars does the player give? Closing it tells what he chose last.
class RateScreen : public UIElement<IRateAppController> {
public:
    std::vector<Handle<Button>> stars;  // from one to five

    void Describe(Fields& fields) override;

protected:
    void OnShow(IRateAppController& controller) override;
    void OnHide() override;

private:
    Handle<IRateAppController> asking;
    int rating = 0;
};

// The screen that leads to where players can tell what is wrong.
class RateFeedbackScreen : public UIElement<IRateAppController> {
public:
    Handle<Button> discordButton, mailButton;

    void Describe(Fields& fields) override;

protected:
    void OnShow(IRateAppController& controller) override;
    void OnHide() override;

private:
    Handle<IRateAppController> asking;
    bool gaveFeedback = false;
};

}  // namespace dawn
