/*
 * Looks up how a quest is pictured and described by the UiEntry of its info, and steps down to
 * something plainer when a part is missing. Without a config or an entry it works with an empty
 * Entry; from there an empty description gives way to the quest's name, and an empty locked text
 * to the description.
 */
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
    // Static, like the one in Get, because the caller receives a reference to it.
    static const Entry none;
    const Entry* entry = entries.Find(quest.Info().UiEntry());
    return entry ? *entry : none;
}

// A quest's own icon goes before that of its entry.
SpriteSource QuestsUiConfig::GetNormalIcon(const Quest& quest) const {
    const SpriteSource own = quest.Info().Icon();
    return own.IsEmpty() ? GetEntry(quest).normalIcon : own;
}

std::string QuestsUiConfig::GetDescription(const Quest& quest) const {
    const LocalizableText& description = GetEntry(quest).description;
    return description.IsEmpty() ? quest.Info().Name() : description.Localize(quest.DescriptionTokens());
}

std::string QuestsUiConfig::GetLockedDescription(const Quest& quest) const {
    const LocalizableText& locked = GetEntry(quest).lockedDescription;
    return locked.IsEmpty() ? GetDescription(quest) : locked.Localize(quest.DescriptionTokens());
}

}  // namespace dawn
