/*
 * Answers questions about a module's settings: its full name, its picture at a level, the hero
 * level for a workstation and the price of the next step. Levels count from 1 while the lists
 * count from 0, so the getters convert and keep to the list's ends.
 */
#include "game/modules/ModuleSettings.h"

#include <algorithm>

#include "framework/entities/Entity.h"

namespace dawn {

std::string ModuleCommonSettings::Name(const ModuleNameSettings* nameSettings) const {
    const std::string text = name.Localize();
    // A module without name settings, or with number 0, shows the plain name.
    return nameSettings && nameSettings->number != 0 ? Format("{0} {1}", text, nameSettings->number) : text;
}
std::string ModuleCommonSettings::Name(const Entity& entity) const {
    return Name(entity.GetStaticComponent<ModuleNameSettings>());
}
std::string ModuleCommonSettings::Name(const EntityBuilder& blueprint) const {
    return Name(blueprint.GetComponent<ModuleNameSettings>());
}

void ModuleCommonSettings::Describe(Fields& fields) {
    FIELDS(name, description, icon, smallIcon, previewIcon, playSoundWhenScreenOpened, moduleSound, moduleType);
}

SpriteSource ModulePreviewIconSettings::Get(int level) const {
    if (icons.empty()) return {};
    // Level 1 takes the first picture; with three pictures, level 5 still takes the third.
    return icons[std::clamp<size_t>(std::max(level, 1) - 1, 0, icons.size() - 1)];
}

int ModuleManagerSettings::GetRequiredLevel(int slotIndex) const {
    // Workstations beyond the list ask nothing of the hero.
    if (slotIndex >= static_cast<int>(slots.size())) return 0;
    return slots[std::max(slotIndex, 0)];
}

void ModuleManagerSettings::Describe(Fields& fields) { FIELDS(managerID, effectIcon, slots); }

const ModuleConstructionSettings::LevelInfo& ModuleConstructionSettings::Info(int currentLevel) const {
    // An empty list must stop here, as the clamp below would get an upper bound of -1.
    if (levels.empty()) throw InvalidOperation("a module without levels was asked for its next one");
    // The current level is the index of the next step: level 2 reads levels[2], which leads to 3.
    return levels[std::clamp(currentLevel, 0, MaxLevel() - 1)];
}

void ModuleConstructionSettings::LevelInfo::Describe(Fields& fields) {
    FIELDS(requirement, level, cost, requiredItem, time, oilRequired);
}

void ModuleConstructionSettings::Describe(Fields& fields) {
    FIELDS(startingVisualLevel);
    FIELD(levels, AtLeast(1));
}

void ModuleProductionSettings::CurrencyInfo::Describe(Fields& fields) { FIELDS(type, multiplier); }

void ModuleProductionSettings::Info::Describe(Fields& fields) {
    FIELDS(time, secondPropertyDefaultValue, input);
    FIELD(output, AtLeast(1));
}

void ModuleProductionSettings::Describe(Fields& fields) { FIELDS(extraWorkModeAvailable, workerName, info); }

}  // namespace dawn
