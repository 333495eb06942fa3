#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/motions/Curtain.h"
#include "framework/ui/values/ProgressBar.h"

namespace dawn {

// What players see of the LoadingScreen: it covers everything but what opens while the game loads.
class LoadingCover : public Behaviour {
public:
    static void Create();

    Handle<ProgressBar> loadingBar;
    Handle<Label> downloadText, tipText;

    void Describe(Fields& fields) override;

private:
    void Follow();
    Curtain curtain;
    bool wasMoving = false;
};

}  // namespace dawn
