#pragma once

#include "game/quests/Quest.h"

namespace dawn {

// Says how each kind of quest looks and what it says.
class QuestsUiConfig : public Asset {
public:
    struct Entry {
        Handle<Sprite> categoryIcon;
        SpriteSource normalIcon;  // for quests without one of their own
        LocalizableText description, lockedDescription;
        void Describe(Fields& fields);
    };
    OrderedMap<std::string, Entry> entries;  // by QuestInfo::UiEntry

    static const QuestsUiConfig& Get();
    // A kind without an entry has no pictures, and its quests are called by their names in content.
    const Entry& GetEntry(const Quest& quest) const;
    Sprite* GetCategoryIcon(const Quest& quest) const { return GetEntry(quest).categoryIcon.Get(); }
    SpriteSource GetNormalIcon(const Quest& quest) const;
    std::string GetDescription(const Quest& quest) const;
    std::string GetLockedDescription(const Quest& quest) const;

    void Describe(Fields& fields) override { FIELDS(entries); }
};

}  // namespace dawn
