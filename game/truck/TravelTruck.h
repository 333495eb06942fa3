#pragma once

#include "framework/entities/EntityController.h"
#include "game/modules/Center.h"
#include "game/rewards/RewardInfo.h"

namespace dawn {

class Types;

struct CenterTravelTruckSettings : SettingsComponent {
    int startingVisualLevel = 1;             // how it looks before its first level in this city
    std::vector<RewardInfo> upgradeRewards;  // for each level; the last one holds for all after it
    void Describe(Fields& fields) override;
};

struct CenterTravelTruckStatus : Component {
    Property<int> level{0};
    int owedRewards = 0;
    void Save(SaveStream& s) override;
};

// The truck in which the player will leave for the next city, once it has all its levels. They cost Gears, and each
// main quest of the city brings one: all quests together pay for all levels.
class CenterTravelTruckController : public EntityController, public ICenterPart {
public:
    static constexpr int GEARS_FOR_UPGRADE = 10;

    // Gives none in cities that nobody leaves by truck.
    static CenterTravelTruckController* Current() { return ServicesRegistry::Get<CenterTravelTruckController>(); }
    // How the truck looks in which the player travels, wherever he is.
    static int LookAtHome();

    const Property<int>& Level() const { return status->level; }
    int MaxLevel() const { return maxLevel; }
    bool IsFinalLevel() const { return Level() >= MaxLevel(); }
    // The truck is never ready in a city that the player only visits.
    bool IsReadyToLeave() const;
    // The truck's look goes on from city to city.
    int VisualLevel() const { return Level() + settings->startingVisualLevel; }

    // The price of the level after `index`, in a city with so many quests. All levels cost as much as the quests bring.
    static int UpgradeCost(int index, int quests);
    int GetUpgradeCost(int index) const { return UpgradeCost(index, QuestsTotal()); }
    int NextUpgradeCost() const { return GetUpgradeCost(Level()); }
    bool CanUpgrade() const;
    // Whether the Gears would do for all levels up to that one.
    bool CanUpgradeToLevel(int level) const;
    const RewardInfo& GetRewardEntry(int index) const;
    std::shared_ptr<IRewardInfo> NextReward() const { return GetRewardEntry(Level()).AsRewardInfo(); }
    bool HasOpossum() const;

    // Pays for the next level. Its reward is owed from then on: it comes with OnAfterUpgrade, or else when the city is
    // left or opened the next time.
    bool TryUpgrade();
    void OnAfterUpgrade();

    void SetEntity(Entity& e) override;
    void Activate() override;
    void Deactivate() override;

private:
    static int QuestsTotal();
    void CorrectGears();
    void OnQuestClaimed();

    const CenterTravelTruckSettings* settings = nullptr;
    CenterTravelTruckStatus* status = nullptr;
    int maxLevel = 0, claimedQuests = 0;
    Lifetime active;
};

void RegisterTruck(Types& types);

}  // namespace dawn
