#pragma once

#include "framework/entities/EntityController.h"
#include "framework/time/TimeSystem.h"
#include "game/chests/Chests.h"
#include "game/modules/Center.h"

namespace dawn {

// A city may have one: so much time to find a few heroes, then a fight at the wall, and a chest behind it.
struct CenterFtueEventSettings : SettingsComponent {
    int durationInMinutes = 60;
    std::vector<CardID> requiredCards;
    Handle<ChestConfig> rewardConfig, timeoutRewardConfig;  // for who has found all heroes, and for who has not
    int gemsForLockedShard = 10;                            // for shards of heroes that the player has not met
    void Describe(Fields& fields) override;
};
struct CenterFtueEventStatus : Component {
    Property<std::shared_ptr<SimpleTimer>> timer;  // none before it began, and when its time is over
    Property<bool> completed;
    std::vector<CardID> discoveredCards;  // heroes that the player has, and has met in that city
    bool isRewardOwed = false;            // the fight is won, and the player still at the wall
    void Save(SaveStream& s) override;
};
// The player has found all heroes, and wants his fight.
struct CenterFtueEventStartMessage {};

class CenterFtueEventController : public EntityController, public ICenterPart {
public:
    // Gives none in cities without such an event.
    static CenterFtueEventController* Current() { return ServicesRegistry::Get<CenterFtueEventController>(); }

    const Property<std::shared_ptr<SimpleTimer>>& Timer() const { return status->timer; }
    const Property<bool>& IsVisible() const { return isVisible; }
    const Property<bool>& IsAnythingNew() const { return isAnythingNew; }
    const Property<bool>& AllCardsUnlocked() const { return allCardsUnlocked; }
    const Property<bool>& Completed() const { return status->completed; }
    const std::vector<CardID>& RequiredCards() const { return settings->requiredCards; }
    // The chest behind the wall. As long as there is time to find all heroes, it is the one for who does.
    const ChestConfig& Reward() const;
    bool IsNewCard(CardID id) const;
    // Called when the fight is won. The reward comes in any case from now on: with the next start at the latest.
    void OnFightWon();
    void ClaimReward();
    void ToggleVisibility(bool isOn) { isAllowed = isOn; }

    void SetEntity(Entity& e) override;
    void PrepareLoad(Lifetime& whileLoaded) override { ServicesRegistry::Register(whileLoaded, *this); }
    Task<> Load(bool isFirst) override;
    void Activate() override;
    void Deactivate() override;

private:
    void OnTimer();
    void Look();
    void MarkCardsAsDiscovered();

    const CenterFtueEventSettings* settings = nullptr;
    CenterFtueEventStatus* status = nullptr;
    Property<bool> isAllowed{true}, isVisible, isAnythingNew, allCardsUnlocked;
    bool isFirstLoad = false;
    Lifetime active, truckWatch;
};

}  // namespace dawn
