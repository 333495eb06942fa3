#pragma once

#include "engine/content/Asset.h"
#include "game/events/EventSkills.h"

namespace dawn {

// A reward of some minutes of all that an event's city makes of a tier. Each such reward is an asset:
//
//     ResourceTierInfo: { HalfAnHourOfMetal: { sprite: "⚙️", tier: "T2", minutes: 30, minAbsoluteAmount: 50 } }
class ResourceTierInfo : public Asset, public IRewardItem {
public:
    SpriteSource sprite;
    LocalizableText name;
    ResourceTier tier = ResourceTier::T1;
    int minutes = 0;
    int minAbsoluteAmount = 0;  // of each resource

    // Gives nothing outside an event's city.
    CurrencyInstance GetValues() const;
    std::string DisplayedValue() const;

    dawn::RewardType RewardType() const override { return dawn::RewardType::Production; }
    std::shared_ptr<IReward> CreateReward(int amount, bool silent) const override;
    std::shared_ptr<IRewardInfo> AsRewardInfo(int amount) const override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn
