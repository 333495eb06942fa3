#pragma once

#include "game/resources/ResourceSkin.h"

namespace dawn {

// Chips look as the event has them in which the player is, or which he looks at.
class EventChipsSkin : public ResourceSkin {
public:
    SpriteSource Icon() const override;
    std::string Name() const override;
    std::string Description(const TokenList& tokens = {}) const override;
};

}  // namespace dawn
