/*
 * Works out from a hero's level how far he changes the power of troops in raids, and puts that
 * into words for the screens. The lookups read the same ascending list of steps, some by the
 * hero's level and others by the index of a step, which LevelAt clamps.
 */
#include "game/raids/RaidSkill.h"

#include <algorithm>
#include <cmath>

#include "framework/localization/Tokens.h"
#include "framework/ui/values/UIHelper.h"
#include "game/cards/CharacterCard.h"

namespace dawn {

const RaidSkillInfo* RaidSkillInfo::Of(const CharacterCard& card) {
    return As<const RaidSkillInfo>(card.Config().raidSkill.Get());
}

float RaidSkillInfo::GetFactor(int heroLevel) const {
    // Goes from the highest step down, so the first one reached is the one that counts. A factor
    // of 1.1 gives -0.1, one of 0.8 gives 0.2.
    for (auto level = levels.rbegin(); level != levels.rend(); ++level) {
        if (level->level <= heroLevel) return 1 - level->factor;
    }
    return 0;
}

bool RaidSkillInfo::IsMaxLevel(int heroLevel, int& skillLevel) const {
    skillLevel = static_cast<int>(levels.size()) - 1;
    while (skillLevel > 0 && levels[static_cast<size_t>(skillLevel)].level > heroLevel) --skillLevel;
    skillLevel = std::max(skillLevel, 0);
    return !levels.empty() && heroLevel >= levels.back().level;
}

const RaidSkillInfo::RaidSkillLevel& RaidSkillInfo::LevelAt(int skillLevel) const {
    // An empty list still gives index 0, for which at() throws.
    return levels.at(static_cast<size_t>(std::clamp(skillLevel, 0, std::max(0, static_cast<int>(levels.size()) - 1))));
}

std::string RaidSkillInfo::EffectDescription(int skillLevel) const {
    return UIHelper::AsFloatPercent(std::abs(1 - LevelAt(skillLevel).factor), "F0");
}

std::string RaidSkillInfo::Description(int heroLevel, const std::string& hex) const {
    const std::string amount = UIHelper::AsFloatPercent(std::abs(GetFactor(heroLevel)), "F0");
    return description.Localize({Tokens::Amount(UIHelper::Colorize(amount, hex))});
}

void RaidSkillInfo::RaidSkillLevel::Describe(Fields& fields) { FIELDS(level, factor); }
void RaidSkillInfo::Describe(Fields& fields) {
    FIELDS(icon, title, description, skillType, affectedTroops);
    FIELD(levels, AtLeast(1));
}

}  // namespace dawn
