#pragma once

#include "game/rewards/RewardInfo.h"

namespace dawn {

// Several rewards under one name and picture: a step of a ladder.
class RewardContainerConfig : public Asset {
public:
    LocalizableText name;
    SpriteSource picture;
    std::vector<RewardInfo> rewards;

    void Describe(Fields& fields) override { FIELDS(name, picture, rewards); }
};

}  // namespace dawn
