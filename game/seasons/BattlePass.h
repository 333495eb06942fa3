#pragma once

#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "framework/purchases/InAppPurchaseConfig.h"
#include "game/resources/CurrencyProviders.h"
#include "game/rewards/RewardInfo.h"

// The season's pass: points lead from level to level, and each level has a reward for everybody and one for those who
// bought the premium.
namespace dawn {

struct BattlePassLevelConfig {
    int requiredPoints = 0;  // in all, not since the level before
    std::vector<RewardInfo> commonRewards, premiumRewards;
    void Describe(Fields& fields);
};
class BattlePassConfig : public Asset {
public:
    int startPoints = 5;
    std::vector<BattlePassLevelConfig> levels;
    void Describe(Fields& fields) override;

protected:
    void OnLoaded() override;
};

#define REWARD_STATES(X) X(Claimed, 0) X(Unclaimed, 1) /* reached */ X(Locked, 2)
NAMED_ENUM(RewardState, int32_t, REWARD_STATES)

class BattlePassStatus : public Component, public ICurrencySubProvider {
public:
    Property<bool> isPremium{false};
    CurrencyData points, cache;  // the cache has what was left of earlier seasons
    std::vector<uint16_t> claimedCommon, claimedPremium;

    void Reset(int defaultPoints);
    bool Get(Currency id, ICurrencyData*& data) override;
    void Save(SaveStream& s) override;
};

class BattlePassModel;

class BattlePassLevel : public Object, public std::enable_shared_from_this<BattlePassLevel> {
public:
    BattlePassLevel(BattlePassModel& pass, const BattlePassConfig& config, int index);

    const int Index;  // from 0
    const BattlePassLevelConfig& Config() const { return config; }
    int RequiredPoints() const { return config.requiredPoints; }
    int PrevPoints() const { return prevPoints; }
    bool LastLevel() const { return nextPoints < 0; }
    // How near the level is: from -1 to 0 on the way to it, from 0 to 1 on the way to the next one.
    const Property<float>& Progress() const { return progress; }
    const Property<RewardState>& CommonRewardState() const { return commonRewardState; }
    const Property<RewardState>& PremiumRewardState() const { return premiumRewardState; }
    bool CanClaim() const {
        return commonRewardState == RewardState::Unclaimed || premiumRewardState == RewardState::Unclaimed;
    }
    void ClaimCommon(SceneObject* sender = nullptr);
    void ClaimPremium(SceneObject* sender = nullptr);

private:
    friend class BattlePassModel;
    void Update(int points);
    void Claim(std::vector<uint16_t>& claimed, const std::vector<RewardInfo>& rewards, SceneObject* sender);

    BattlePassModel& pass;
    const BattlePassLevelConfig& config;
    const int prevPoints, nextPoints;  // the last level has -1 as nextPoints
    Property<float> progress;
    Property<RewardState> commonRewardState{RewardState::Locked}, premiumRewardState{RewardState::Locked};
};

// The pass of one season. Screens keep it while they show it; once the season is over, nothing more comes of it.
class BattlePassModel : public Object, public std::enable_shared_from_this<BattlePassModel> {
public:
    BattlePassModel(const BattlePassConfig& config, BattlePassStatus& status);
    void Close() { open.End(); }

    const Property<bool>& IsPremium() const { return status.isPremium; }
    void BuyPremium() { status.isPremium = true; }
    const Property<bool>& HasUnclaimed() const { return hasUnclaimed; }
    const std::vector<std::shared_ptr<BattlePassLevel>>& Levels() const { return levels; }
    // The level that the player is working towards, or the last one.
    const Property<std::shared_ptr<BattlePassLevel>>& CurrentLevel() const { return currentLevel; }
    bool IsAtTheTop() const { return levels.back()->Progress() >= 1; }
    // What the premium adds in all, each kind once.
    std::vector<std::pair<std::shared_ptr<IRewardInfo>, BigNumber>> GetSummaryPremiumRewards() const;

private:
    friend class BattlePassLevel;
    void Update();
    void UpdateCurrentLevel(int points);

    BattlePassStatus& status;
    std::vector<std::shared_ptr<BattlePassLevel>> levels;
    Property<std::shared_ptr<BattlePassLevel>> currentLevel;
    Property<bool> hasUnclaimed{false};
    Lifetime open;
};

class BattlePassService : public EntityController {
public:
    static BattlePassService* Get() { return ServicesRegistry::Get<BattlePassService>(); }

    bool IsAvailable() const { return model.Get() != nullptr; }
    // There is none while no season has a battle pass.
    const Property<std::shared_ptr<BattlePassModel>>& Model() const { return model; }
    // Called when a season has begun, goes on, or is over.
    void Activate(bool needReset);
    // What the player has reached on that pass and not taken.
    std::vector<RewardInfo> Untaken(const BattlePassConfig& config) const;

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel = {}) override;
    void Disable() override;

private:
    BattlePassStatus* status = nullptr;
    Property<std::shared_ptr<BattlePassModel>> model;
    Lifetime active;
};

// The current level has changed. This comes once, however many were reached.
struct BattlePassLevelUpMessage {};
struct BattlePassBremiumBoughtMessage {};

class BattlePassPremiumPurchaseConfig : public InAppPurchaseConfig {
public:
    Gain Brings() const override;

protected:
    bool InnerTryApplyPurchase() override;
    void OnAfterPurchased() override;
};

}  // namespace dawn
