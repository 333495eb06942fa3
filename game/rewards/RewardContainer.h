#pragma once

#include "game/rewards/RewardInfo.h"

namespace dawn {

// Several rewards under one name and picture: a step of a ladder.
class RewardContainerConfig : public Asset {
public:
    LocalizableText name;
    SpriteSource picture;
    std::vector<RewardInfo> rewards;

    void Describe(Fields& fields) override {
        fields.Add("name", name);
        fields.Add("picture", picture);
        fields.Add("rewards", rewards);
    }
};

}  // namespace dawn
