#include "game/quests/QuestsUiConfig.h"

#include "engine/content/Assets.h"

namespace dawn {

void QuestsUiConfig::Entry::Describe(Fields& fields) {
    FIELDS(categoryIcon, normalIcon, description, lockedDescription);
}

const QuestsUiConfig& QuestsUiConfig::Get() {
    static const QuestsUiConfig none;
    const auto* config = Assets::Get().FindUnique<QuestsUiConfig>();
    return config ? *config : none;
}

const QuestsUiConfig::Entry& QuestsUiConfig::GetEntry(const Quest& quest) const {
    if (const Entry* entry = entries.Find(quest.Info().UiEntry())) return *entry;
    throw ArgumentOutOfRange("quest", "nobody has said how " + quest.Info().UiEntry() + " looks");
}

SpriteSource QuestsUiConfig::GetNormalIcon(const Quest& quest) const {
    const SpriteSource own = quest.Info().Icon();
    return own.IsEmpty() ? GetEntry(quest).normalIcon : own;
}

std::string QuestsUiConfig::GetDescription(const Quest& quest) const {
    return GetEntry(quest).description.Localize(quest.DescriptionTokens());
}

std::string QuestsUiConfig::GetLockedDescription(const Quest& quest) const {
    const LocalizableText& locked = GetEntry(quest).lockedDescription;
    return locked.IsEmpty() ? GetDescription(quest) : locked.Localize(quest.DescriptionTokens());
}

}  // namespace dawn
