#pragma once

#include "framework/time/RepeatableTimer.h"
#include "game/modes/BattlerMode.h"
#include "game/rewards/RewardSummary.h"

// The arena: a run through its stages, as far as the player's units come. It begins anew with each period.
namespace dawn {

#define ADVENTURE_STATES(X) X(NotStarted, 0) X(InProgress, 1) X(Died, 2) X(Completed, 3)
NAMED_ENUM(AdventureState, int32_t, ADVENTURE_STATES)

#define STAGE_TYPES(X) X(Loot, 0) X(Battle, 1)
NAMED_ENUM(StageType, int32_t, STAGE_TYPES)

struct StageInfo {
    StageType type = StageType::Loot;
    // For each enemy, how far its level is from that of the run.
    std::vector<int> difficultyLevelOffset;
    // An amount of something that the player's last city makes.
    ManagedCurrencyInfo centerResourceReward;
    std::vector<ManagedCurrencyInfo> rewards;
    std::optional<RewardInfo> uniqueReward;

    bool IsBattle() const { return type == StageType::Battle; }
    void Describe(Fields& fields);
};
struct AdventureSettings : SettingsComponent {
    RepeatableTimer::Settings resetModeSettings;
    std::vector<StageInfo> stages;
    void Describe(Fields& fields) override;
};

// A unit as it is saved between two battles.
struct UnitSaveInfo {
    CardID id = CardID::None;
    int starLevel = 1, level = 1;
    float health = 0, shield = 0, energy = 0;
    void Save(SaveStream& s);
};
struct AdventureStatus : Component {
    RepeatableTimer::Status resetModeStatus;
    Property<int> currentStageIndex{0};
    std::vector<UnitSaveInfo> units;
    Property<AdventureState> state{AdventureState::NotStarted};
    int difficultyLevel = 1;
    RewardSummary rewardSummary;
    bool selectingReward = false;

    void Reset();
    void Save(SaveStream& s) override;
};

class AdventureMode : public BattleMode, public ICurrencyIncomeSubProvider {
public:
    AdventureMode();

    static Found<AdventureMode> Get() { return ServicesRegistry::Get<AdventureMode>(); }

    const std::vector<StageInfo>& Stages() const { return settings->stages; }
    int MaxStages() const { return static_cast<int>(Stages().size()); }
    const Property<int>& CurrentStageIndex() const { return status->currentStageIndex; }
    int CurrentStageNumber() const { return CurrentStageIndex() + 1; }
    const StageInfo& CurrentStage() const { return Stages().at(static_cast<size_t>(CurrentStageIndex().Get())); }

    // ---- the run ----

    const Property<AdventureState>& CurrentState() const { return status->state; }
    // Runs until the present period ends.
    std::shared_ptr<SimpleTimer> ResetTimer() const { return resetTimer->Timer(); }
    void ResetAdventure() { status->Reset(); }
    void Start() { status->state = AdventureState::InProgress; }
    // Ends a stage. False when the run is over by that, well or not.
    bool CompleteStage(bool success);
    void GoToNextStage() { status->currentStageIndex = std::min(CurrentStageIndex() + 1, MaxStages() - 1); }

    // The difficulty is fixed when the run starts.
    int DifficultyLevel() const { return status->difficultyLevel; }
    void SetDifficultyLevel(int level) { status->difficultyLevel = level; }
    const std::vector<UnitSaveInfo>& Units() const { return status->units; }
    void SaveUnits(std::vector<UnitSaveInfo> units) { status->units = std::move(units); }
    bool IsSelectingReward() const { return status->selectingReward; }
    void SetSelectingReward(bool active) { status->selectingReward = active; }

    Rewards CreateStageRewards() const;
    // Gives what the stage brings. How that is shown is up to the caller.
    Rewards ClaimStageRewards();
    // All that the run has brought so far.
    RewardInfos RewardSummary() const;

    // Notes what the last city yields: the arena goes by that while the city is away.
    void CacheResourceIncome();
    bool Get(Currency id, CurrencyIncomeInfo& value) override;

    std::string SceneName() const override { return "Adventure"; }
    StackState Load() override;
    void SetEntity(Entity& e) override;

protected:
    void PrimeInitialization() override;
    void FinishInitialization() override;

private:
    const AdventureSettings* settings = nullptr;
    AdventureStatus* status = nullptr;
    std::optional<RepeatableTimer> resetTimer;
    OrderedMap<Currency, CurrencyIncomeInfo> centerResourcesIncome;
};

}  // namespace dawn
