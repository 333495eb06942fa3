#pragma once

#include "framework/entities/Component.h"

namespace dawn {

// On a scenario: the player has read its last hint, and nothing else is left of it. Whoever quits now need not hear the
// rest once more.
struct HintReadStatus : Component {
    void Save(SaveStream&) override {}
};

}  // namespace dawn
