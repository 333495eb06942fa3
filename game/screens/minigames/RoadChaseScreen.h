#pragma once

#include "framework/ui/ProgressBar.h"
#include "game/city/RoadChaseContext.h"
#include "game/screens/minigames/MiniGameScreen.h"

namespace dawn {

class RoadChaseScreen : public MiniGameScreen {
public:
    Handle<ProgressBar> health;

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;
    bool CanExitManually() const override { return context.canExitManually; }
    void OnLeft() override;

private:
    Task<> Play(CancellationToken cancel);

    RoadChaseScreenContext context;
    bool hasResult = false;  // whoever waits for the chase has heard of its end
};

}  // namespace dawn
