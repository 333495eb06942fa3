#pragma once

#include "framework/time/TimeSystem.h"
#include "game/clans/ClanRaid.h"
#include "game/raids/RaidArmy.h"
#include "game/raids/RaidSettings.h"

namespace dawn {

class RaidMechanic;

#define RAID_STATUSES(X)                                                                                \
    X(Available, 0) X(InProgress, 1) X(Victory, 2) X(Defeat, 3) /* those two until the player takes it */ \
    X(Claimed, 4) X(Expired, 5)
NAMED_ENUM(RaidStatus, uint8_t, RAID_STATUSES)

#define LOSSES(X) X(Light, 0) X(Medium, 1) X(Heavy, 2)
NAMED_ENUM(Losses, int32_t, LOSSES)

// What is saved of a raid.
struct RaidInstanceData : Object, IBinarySerializable {
    int tierIndex = 0, templateIndex = 0;
    int mapRaidIndex = -1;  // its place on the map; -1 for none
    RaidView view = RaidView::Random;
    RaidStatus status = RaidStatus::Available;
    DateTime finishTime;  // only in old saves
    std::shared_ptr<SimpleTimer> timer;
    std::shared_ptr<RaidPlayerArmy> playerArmy = std::make_shared<RaidPlayerArmy>();
    std::shared_ptr<RaidEnemyArmy> enemyArmy = std::make_shared<RaidEnemyArmy>();
    void Save(SaveStream& s) override;
};

struct RaidPrediction {
    RaidStatus status = RaidStatus::Defeat;
    Losses losses = Losses::Heavy;
    float playerLoseTroopsPower = 0, enemyLoseTroopsPower = 0;
};

// A camp on the map. The player gathers three heroes and troops, sends them, and comes back when they have: how it ends
// follows from the power of both armies, and only who is lost is up to chance.
//
// Clans take such an army, too. Such a raid is on no map, and meets nobody.
class RaidInstance : public Object, public IClanRaidArmy, public std::enable_shared_from_this<RaidInstance> {
public:
    static constexpr float POWER_RATIO = 1.5f;

    RaidInstance(RaidMechanic& mechanic, std::shared_ptr<RaidInstanceData> data);
    void OnCreated();
    void OnLoaded();

    RaidInstanceData& Data() const { return *data; }
    RaidStatus Status() const { return data->status; }
    Stream<Unit> StatusChanges() const;
    bool IsVictory() const { return isVictory; }  // known from the claim on
    std::string Id() const { return Template().Name(); }
    const RaidTemplate& Template() const { return *raidTemplate; }
    const RaidViewConfig& View() const { return *view; }
    RaidPlayerArmy& PlayerArmy() const { return *data->playerArmy; }
    RaidEnemyArmy& EnemyArmy() const { return *data->enemyArmy; }

    const dawn::RewardInfos& RewardInfos();
    // How much oil the rewards bring, and whether the tank has too little room for it.
    BigNumber OilReward() const { return oil; }
    bool WouldSpillOil() const;
    // The reward that is shown where there is room for only one.
    std::shared_ptr<IRewardInfo> MainReward();

    // ---- heroes ----

    // Gives none for an empty place.
    CharacterCard* GetHero(int index) const;
    bool HasHero(CardID id) const;
    void SetHero(int index, const CharacterCard* card);
    void ResetHeroes();
    bool AreHeroesAssigned() const { return PlayerArmy().AreCardsAssigned(); }
    bool IsTroopsAssigned() const { return PlayerArmy().IsAnyAssigned(); }
    // Each place is for heroes of one faction.
    const FactionConfig& Faction(int index) const;
    // The heroes who may take that place, the best first.
    std::vector<CharacterCard*> SuggestedHeroes(int index, bool includeBusyHeroes) const;
    // How much stronger or weaker this enemy makes the player's troops.
    float GetTroopsModifier(TroopsType type) const;

    // ---- the way it goes ----

    int PlayerPower() const override { return PlayerArmy().RealPower(); }
    // How many troops of each kind are enough for the enemy, or for that power. It prefers what is worth most here.
    // ToIndex tells which number is for which kind.
    std::array<int, 3> RecommendedTroops() const;
    std::array<int, 3> TroopsFor(float power) const;
    void SetTroops(const std::array<int, 3>& amounts);
    // How the raid would end with the powers of this moment. That counts now, on the screen, as well as at its end.
    RaidPrediction GetPrediction() const;
    SingleCurrencyInstance StartPrice() const override;
    bool TryStartRaid();
    TimeSpan Duration() const { return TimeSpan::FromMinutes(Template().durationInMinutes); }
    const std::shared_ptr<SimpleTimer>& FinishTimer() const { return data->timer; }
    SingleCurrencyInstance SpeedUpCost() const;
    bool TrySpeedUp();
    // Takes the seconds off the raid's time, when somebody has helped.
    void FastForwardSeconds(int seconds);
    // Gives what the raid brought, and the troops that are left.
    void Claim();

    // ---- for the mechanic ----

    // True once, for whoever asks first after the raid's end. He tells the player.
    bool IsNewsOfItsEnd();

    void Expire();
    // Stops waiting for anything. The raid goes on in the saved game.
    void Disable() { life.Renew(); }

private:
    void CalculateResults();
    void ApplyModifiers();
    void ApplySkill(CharacterCard& card);
    void FollowHeroes();
    void StopTimer();

    RaidMechanic& mechanic;
    const std::shared_ptr<RaidInstanceData> data;
    const RaidTemplate* raidTemplate;
    const RaidViewConfig* view;
    BigNumber oil;
    std::vector<RewardInfo> rewardInfos;
    dawn::RewardInfos shownRewards;
    bool isVictory = false, isTold = false;
    Lifetime life;
};

// Shares the lost power out among the army's troops by chance, and notes who is lost.
void CalculateLosses(RaidArmy& army, float losePower);

}  // namespace dawn
