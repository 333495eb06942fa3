/*
 * Turns rewards into totems that the mechanic keeps. A certain reward grants its whole amount at
 * once, while a random one draws from its list for each single totem. The draw happens at Claim or
 * Reveal and not when the reward is made, so the result is unknown until then.
 */
#include "game/totems/TotemRewards.h"

#include "engine/random/Picks.h"
#include "game/totems/TotemsMechanic.h"

namespace dawn {

static void Grant(const TotemConfig& totem, int amount, const CurrencyAddContext& context) {
    TotemsMechanic* mechanic = TotemsMechanic::Get();
    // Raises instead of losing the reward silently when there is no mechanic.
    if (!mechanic) throw InvalidOperation("nobody keeps totems now");
    mechanic->GrantTotem(totem, amount, context);
}
static RewardClaimedSkin SkinOf(const TotemConfig& totem, int amount) {
    return {.targetType = TargetType::Inventory, .sprite = totem.iconSource, .amount = amount};
}

void SpecificTotemReward::Claim(CurrencyAddContext context) { Grant(totem, amount, context); }
RewardClaimedSkins SpecificTotemReward::ClaimedSkin() const { return {SkinOf(totem, amount)}; }

// ---- by chance ----

const TotemConfig& TotemList::GetRandom() const { return *RandomElement(configs); }

std::shared_ptr<IReward> TotemList::CreateReward(int amount, bool) const {
    return std::make_shared<RandomTotemReward>(*this, amount);
}
std::shared_ptr<IRewardInfo> TotemList::AsRewardInfo(int amount) const {
    return std::make_shared<RandomTotemRewardInfo>(*this, std::to_string(amount));
}

void TotemList::Describe(Fields& fields) {
    FIELDS(previewIcon);
    // GetRandom dereferences the drawn element, so the list must not be empty.
    FIELD(configs, FieldRule{.least = 1, .required = true});
    FIELDS(title, description, previewType, previewRarity);
}

void RandomTotemReward::Claim(CurrencyAddContext context) {
    // A second claim would otherwise also show what the first one drew.
    claimed.clear();
    for (int i = 0; i < amount; ++i) {
        claimed.push_back(&totemList.GetRandom());
        // Each draw is granted by itself: an amount of 3 means three calls, and the same kind may
        // come up more than once.
        Grant(*claimed.back(), 1, context);
    }
}

RewardClaimedSkins RandomTotemReward::ClaimedSkin() const {
    RewardClaimedSkins skins;
    for (const TotemConfig* totem : claimed) skins.push_back(SkinOf(*totem, 1));
    return skins;
}

// Draws without granting anything, and leaves `claimed` as it was. To give the player what was
// shown, claim the returned rewards; Claim on this one would draw again.
std::vector<std::pair<std::shared_ptr<IReward>, std::shared_ptr<IRewardInfo>>> RandomTotemReward::Reveal() const {
    std::vector<std::pair<std::shared_ptr<IReward>, std::shared_ptr<IRewardInfo>>> drawn;
    for (int i = 0; i < amount; ++i) {
        const TotemConfig& totem = totemList.GetRandom();
        drawn.emplace_back(std::make_shared<SpecificTotemReward>(totem, 1),
                           std::make_shared<SpecificTotemRewardInfo>(totem, "1"));
    }
    return drawn;
}

}  // namespace dawn
