#pragma once

#include "game/raids/RaidInstance.h"
#include "game/raids/TroopsProduction.h"

namespace dawn {

class ICenter;
struct MySupportRequest;

// ---- messages ----

// A raid came up, began, was decided or claimed, or nobody began it in time.
struct RaidStatusMessage {
    std::shared_ptr<RaidInstance> raidInstance;
};

struct RaidTierUpgradeMessage : IEverywhereAnalyticsMessage {
    explicit RaidTierUpgradeMessage(int level) : level(level) {}
    std::string Id() const override { return "raid_level_upgrade"; }
    void FillInParameters(EventParameters& parameters) const override { parameters.Add("new_level", level); }
    const int level;  // from 1
};

struct RaidInteractionAnalyticsMessage : IEverywhereAnalyticsMessage {
    std::string raidId;
    RaidStatus status = RaidStatus::InProgress;
    int playerArmy = 0, enemyArmy = 0, duration = 0, casualties = 0, activeRaids = 0, raidLevel = 0;
    std::string Id() const override { return "raid_interaction"; }
    void FillInParameters(EventParameters& parameters) const override;
};

// ---- what is saved ----

struct RaidMechanicStatus : Component {
    int tierIndex = 0, raidsCompletedOnTier = 0;
    DateTime resetTime;
    std::vector<std::shared_ptr<RaidInstanceData>> raids;
    std::vector<bool> templateStatus;  // for each raid of the tier, whether it has come up in this period

    bool AllCompleted() const;
    void Save(SaveStream& s) override;
};

// How far the player is on the present tier.
struct RaidsTierInfo {
    Property<int> currentTierIndex, completed, total;
    bool isFinal = false;

    int CurrentTierNumber() const { return currentTierIndex + 1; }
    float Progress() const { return static_cast<float>(completed) / static_cast<float>(total); }
};

// The player's raids. Some camps are always on the map; others come up when one is done, and all that nobody has
// attacked change every few hours. Victories lead to stronger enemies with better things.
struct AbsenceNews;

class RaidMechanic : public EntityController, public IRaidsForClans {
public:
    static Found<RaidMechanic> Get() { return ServicesRegistry::Get<RaidMechanic>(); }

    // False for players who have not come so far, and while nothing is loaded yet.
    bool IsActive() const override { return isActive; }
    // Opens the raids to the player. Analytics are told the first time.
    void Activate(bool firstTime);
    const RaidMechanicSettings& Settings() const { return *settings; }

    // ---- raids ----

    const std::vector<std::shared_ptr<RaidInstance>>& ActiveRaids() const { return raids; }
    // Runs until the camps change the next time.
    const Property<std::shared_ptr<SimpleTimer>>& RefreshTimer() const { return refreshTimer; }
    bool IsInRaid(const CharacterCard& card) const;
    // Whether a raid is over and waits for the player.
    bool IsAnyRaidFinished() const;
    void TellNews(std::vector<AbsenceNews>& news) const;
    void ForceRefresh() { OnResetTimer(); }

    // ---- tiers ----

    // There is none before raids are active.
    const RaidsTierInfo* TierInfo() const { return tierInfo.get(); }
    bool TryUpgradeTier();
    // While `showing` lasts, the panel shows the player that a tier is done, and then calls PayTiers. Without a panel
    // that comes at once. The player has what the tier brings before the game is saved in any case.
    void ShowTiers(Lifetime& showing, SceneObject& panel);
    void PayTiers();

    // ---- troops ----

    // Gives none where no city trains these troops.
    TroopsProduction* GetProduction(TroopsType type) const;
    int RawPower(TroopsType troopsType, int level, int units) const;
    void AddTroops(TroopsType troopsType, int amount, SceneObject* sender);

    // ---- for raids ----

    void OnRaidStarted(RaidInstance& raid);
    void OnRaidVictoryOrDefeat(RaidInstance& raid);
    void OnRaidClaimed(RaidInstance& raid);

    // ---- for clans ----

    HelpTarget TroopsInProduction(int troops) const override;
    HelpTarget RaidInProgress(int mapRaidIndex) const override;
    bool IsTitle(const std::string& key) const override;
    void GatherArmyForClan() override;
    Stream<TimeSpan> RaidClaimed() const override;
    Stream<Troops> TroopsReceived() const override;

    void SetEntity(Entity& e) override;
    void Disable() override;

private:
    void OnCityLoaded(const ICenter& city);
    void CallHome() const;
    void RollRaids();
    void RollRaid();
    std::shared_ptr<RaidInstanceData> CreateData(int templateIndex);
    void FillEnemyArmy(const RaidTemplate& config, RaidEnemyArmy& army) const;
    void OnResetTimer();
    void PurgeExpiredRaids();
    void Remove(const RaidInstance& raid);
    void UpgradeTier();
    void ClaimTiers();
    RaidInteractionAnalyticsMessage Report(const RaidInstance& raid) const;

    bool isActive = false;
    const RaidMechanicSettings* settings = nullptr;
    RaidMechanicStatus* status = nullptr;
    const RaidTierConfig* tier = nullptr;
    std::unique_ptr<RaidsTierInfo> tierInfo;
    std::vector<std::shared_ptr<RaidInstance>> raids;
    Property<std::shared_ptr<SimpleTimer>> refreshTimer;
    std::vector<int> unpaidTiers;
    Rewards unseenRewards;  // of tiers that are paid, and not shown yet
    std::vector<Handle<SceneObject>> tierPanels;
    Lifetime life;
};

// How many minutes are left on the timer, rounded up.
int MinutesLeft(const std::shared_ptr<SimpleTimer>& timer);

// Makes the request by which the clan speeds up what is under way.
MySupportRequest SupportFor(const TroopsProduction& production);
MySupportRequest SupportFor(const RaidInstance& raid);

void RegisterRaids(Types& types);

}  // namespace dawn
