#pragma once

#include "engine/scene/Behaviour.h"

namespace dawn {

// On what lies over the game, such as its display, hints and dialogues: it keeps to what windows beside the game leave.
class InFreeArea : public Behaviour, public ILateUpdated {
public:
    // Fills the whole screen instead: for what surrounds the game, on something that keeps to it.
    bool isAround = false;

    void Describe(Fields& fields) override;
    void LateUpdate() override;

protected:
    void OnEnable() override { LateUpdate(); }

private:
    bool wasEverWide = false;
};

}  // namespace dawn
