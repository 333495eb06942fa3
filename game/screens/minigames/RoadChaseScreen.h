#pragma once

#include "game/city/RoadChaseContext.h"
#include "game/screens/minigames/MiniGameScreen.h"

namespace dawn {

class RoadChaseScreen : public MiniGameScreen {
protected:
    void OnShow() override;
    bool CanExitManually() const override { return context.canExitManually; }
    void OnLeft() override;

private:
    Task<> Play(CancellationToken cancel);
    void WaitWhileUnseen();

    RoadChaseScreenContext context;
    bool hasResult = false;  // whoever waits for the chase has been told of its end
};

}  // namespace dawn
