#pragma once

#include "framework/localization/LocalizableText.h"
#include "game/raids/Troops.h"

namespace dawn {

class CharacterCard;

#define RAID_SKILL_TYPES(X) X(Strengthen, 1) /* the player's troops */ X(Weaken, 2) /* those of the enemy */
NAMED_ENUM(RaidSkillType, int32_t, RAID_SKILL_TYPES)

// What a hero does for raids that he takes part in. It grows with his level, in steps.
class RaidSkillInfo : public Asset {
public:
    static constexpr const char* BUBBLE_STAT_COLOR = "#8BD65C";

    struct RaidSkillLevel {
        int level = 1;     // the level of the hero from which this counts
        float factor = 1;  // what the power of those troops is multiplied by
        void Describe(Fields& fields);
    };
    SpriteSource icon;
    LocalizableText title, description;  // with the [amount] that the skill changes
    RaidSkillType skillType = RaidSkillType::Strengthen;
    TroopsType affectedTroops = TroopsType::Moto;
    std::vector<RaidSkillLevel> levels;  // ascending

    // Gives none for heroes who have no such skill.
    static const RaidSkillInfo* Of(const CharacterCard& card);

    // By how much the troops get weaker: below 0 for those that it strengthens, 0 for a hero who is below all levels.
    float GetFactor(int heroLevel) const;
    // Whether the hero has the skill's highest level. Its level that he has goes into `skillLevel`.
    bool IsMaxLevel(int heroLevel, int& skillLevel) const;
    int RequiredHeroLevel(int skillLevel) const { return LevelAt(skillLevel).level; }
    std::string EffectDescription(int skillLevel) const;
    std::string Title() const { return title.Localize(); }
    std::string Description(int heroLevel, const std::string& hex) const;

    void Describe(Fields& fields) override;

private:
    const RaidSkillLevel& LevelAt(int skillLevel) const;
};

}  // namespace dawn
