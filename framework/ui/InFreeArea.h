#pragma once

#include "engine/scene/Behaviour.h"

namespace dawn {

// On what lies over the game, such as its display, hints and dialogues: it keeps to what windows beside the game leave.
class InFreeArea : public Behaviour, public ILateUpdated {
public:
    void LateUpdate() override;

protected:
    void OnEnable() override { LateUpdate(); }

private:
    bool isBesideWindow = false;
};

}  // namespace dawn
