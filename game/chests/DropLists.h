#pragma once

#include "framework/entities/EntityController.h"
#include "game/rewards/RewardInfo.h"

// Rewards that are drawn by weight, under rules of their own.
namespace dawn {

struct WeightReward {
    RewardInfo reward;
    int weight = 1;
    void Describe(Fields& fields);
};

#define ROLL_MODIFY_TYPES(X)                                                                        \
    X(OneForCount, 0)                /* draws only every `oneForCount` times that the tag is met */ \
    X(ReducingWeightHeroesByCity, 1) /* heroes of cities far ahead are rare */                      \
    X(ExcludeNotOpenCards, 2)        /* none of `heroes` who is still locked */
NAMED_ENUM(RollModifyType, int32_t, ROLL_MODIFY_TYPES)

struct RollModifier {
    RollModifyType modifier = RollModifyType::OneForCount;
    int oneForCount = 1;
    std::string oneForCountTag;  // shared by all lists that name it
    int offset = 4;              // heroes of a city so many ahead, or more, are never drawn
    int defaultCity = 2;         // counts for heroes whom no city has
    std::vector<CardID> heroes;
    void Describe(Fields& fields);
};

class DropListConfig : public Asset {
public:
    std::vector<RollModifier> modifiers;  // one after the other
    // With a tag, nothing is drawn again until everything was drawn once.
    std::string exclusionPoolTag;
    std::vector<WeightReward> rewards;
    // A list is rare when nothing comes out of it most times.
    bool IsRare() const;
    void Describe(Fields& fields) override;
};

struct RepeatedDropList {
    Handle<DropListConfig> dropList;
    int repeatCount = 1;
    void Describe(Fields& fields);
};
using DropsCollection = std::vector<RepeatedDropList>;

struct RollsStatus : Component {
    OrderedMap<std::string, uint16_t> openCount;
    OrderedMap<std::string, std::vector<uint16_t>> exclusionPool;  // by tag, the indices of what was drawn
    void Save(SaveStream& s) override;
};

// How often something is drawn from a list at each roll of its collection, and by which weights.
struct DropChance {
    const DropListConfig* list;
    float counter;
    std::vector<int> weights;
};

// Rolls drop lists and remembers what their rules count. A service of the account.
class RollsMechanicController : public EntityController {
public:
    void SetEntity(Entity& e) override;

    std::vector<RewardInfo> Roll(const DropsCollection& drops);

    std::vector<DropChance> CalculateDropChance(const DropsCollection& drops) const;
    // Rolls of the collection until the rule of that tag lets something through; none when no rule has it, or when not
    // every roll gets as far as that rule.
    std::optional<int> CalculateElapsedCount(const DropsCollection& drops, std::string_view oneForCountTag) const;

private:
    void RollOnce(const DropListConfig& list, std::vector<RewardInfo>& drawn);
    bool CountReaches(const RollModifier& rule);
    int DrawOnce(const DropListConfig& list, std::vector<int> weights);

    RollsStatus* status = nullptr;
};

}  // namespace dawn
