#pragma once

#include "game/quests/LaterQuest.h"

namespace dawn {

// Stages of the arena that were fought to their end, well or not.
class PlayArenaQuestInfo : public LaterQuestInfo {
public:
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
};

// Exchanges in the arena's store.
class BuyArenaShopQuestInfo : public LaterQuestInfo {
public:
    void Follow(Quest& quest) const override;
    Callback<void()> HelperAction() const override;
};

// Chips that are spent in the arena's store.
class SpendArenaChipsQuestInfo : public BuyArenaShopQuestInfo {
public:
    void Follow(Quest& quest) const override;
};

}  // namespace dawn
