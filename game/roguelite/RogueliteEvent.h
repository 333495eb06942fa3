#pragma once

#include "game/events/BaseEventController.h"
#include "game/roguelite/FinalReward.h"
#include "game/roguelite/Mutators.h"
#include "game/roguelite/RogueliteCards.h"
#include "game/roguelite/RogueliteGambling.h"
#include "game/roguelite/RogueliteScreenIds.h"
#include "game/roguelite/RogueliteStores.h"
#include "game/roguelite/Technologies.h"

// The run: a city that is built from nothing within hours, again and again, each time a little further.
//
// The player chooses a difficulty, and his time begins when he comes. Milestones are reached by what the city earns in
// a minute. Enough of them complete the difficulty, and open the next one. When his time is up the city is gone; what
// it was worth comes hours later, and until then there is no other run.
namespace dawn {

#define ROGUELITE_EVENT_TUTORIALS(X) X(Roguelite_After_First_Completion, 233)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, ROGUELITE_EVENT_TUTORIALS)

struct DifficultyInfo {
    struct FinalRewards {
        int minMilestoneIndex = 0;  // how many milestones have to be exceeded for these
        FinalRewardType rewardType = FinalRewardType::Bronze;
        std::vector<RewardInfo> rewards;
        void Describe(Fields& fields);
    };
    LocalizableText name;
    SpriteSource icon;
    int milestonesCountForCompletion = 16;
    float resourceCostMultiplier = 1;  // for heroes, modules and their equipment
    Handle<const MutatorSetConfig> mutatorsConfig;
    Handle<const RogueliteCardSetConfig> cardsConfig;
    std::vector<ObjectiveInfo> milestones;
    std::vector<FinalRewards> finalRewards;  // from the worst to the best

    FinalRewardType GetRewardForMilestone(int currentMilestone) const;
    // Gives none for a type that this difficulty doesn't have.
    const FinalRewards* GetFinalRewards(FinalRewardType type) const;
    void Describe(Fields& fields);
};

struct RogueliteEventSettings : SettingsComponent {
    int durationInMinutes = 30;
    int durationWaitFinalRewardInHour = 10;
    AssetId afterFirstCompletionTutorial;
    AuxiliaryTutorialType afterFirstCompletionTutorialId = Tutorials::Roguelite_After_First_Completion;
    void Describe(Fields& fields) override;
};
struct RogueliteDifficultySettings : SettingsComponent {
    std::vector<DifficultyInfo> options;
    void Describe(Fields& fields) override { FIELD(options, AtLeast(1)); }
};

struct RogueliteDifficultyStatus : Component {
    int latestCompletedDifficulty = -1, selectedDifficulty = 0, lastPlayedDifficulty = -1,
        lastPlayedDifficultyMilestoneProgress = 0;
    void Reset() { *this = {}; }
    void Save(SaveStream& s) override;
};

// What was found in a run and belongs to the account.
struct RogueliteReward {
    enum class Type : int32_t { Wheels, RareCards, EpicCards };
    Type type{};
    BigNumber amount;

    RewardInfo AsRewardInfo() const;
    void Save(SaveStream& s) { s(type, amount); }
};

struct RogueliteEventStatus : Component {
    DateTime lastFinishedTime;
    int runDurationInMinutes = 0;
    bool runStarted = false;
    BigNumber resourceCollected;  // all of RogueliteBuildingResource that ever came
    std::vector<RogueliteReward> rewards;
    BigNumber eventCashCollected;
    // Older saves ask for these two by what they lack.
    bool needMigrateTime = false, needTryResetActiveState = false;

    void Save(SaveStream& s) override;
};

struct CycleTimeInfo {
    DateTime Start, Finish;
    bool Active = false;
};

class RogueliteEventController : public BaseEventController {
public:
    // Gives none where the game has no such event.
    static Found<RogueliteEventController> Get();

    EventID ID() const override { return EventID::Roguelite; }
    UiElementType EventScreen() const override { return Screens::RogueliteMapScreen; }

    // ---- difficulties, by their number from 0 ----

    const std::vector<DifficultyInfo>& Difficulties() const { return difficultySettings->options; }
    // Finds the difficulty with that number, or the nearest there is.
    const DifficultyInfo& Difficulty(int number) const;
    const DifficultyInfo& CurrentDifficulty() const { return Difficulty(CurrentDifficultyIndex()); }
    int CurrentDifficultyIndex() const {
        return std::clamp(difficultyStatus->selectedDifficulty, 0, static_cast<int>(Difficulties().size()) - 1);
    }
    int LatestCompletedDifficultyIndex() const { return difficultyStatus->latestCompletedDifficulty; }
    // This is still known when the run's city has gone.
    int MilestonesOfLastRun() const { return difficultyStatus->lastPlayedDifficultyMilestoneProgress; }
    bool IsAvailable(int difficulty) const;
    // Chooses the difficulty of the next run.
    void SetDifficulty(int difficulty);
    int ApproximateInstanceDurationInMinutes(const DifficultyInfo& difficulty) const;
    void CheatUnlockDifficulties() {
        difficultyStatus->latestCompletedDifficulty = static_cast<int>(Difficulties().size()) - 1;
    }
    void CheatUnlockNextDifficulty() {
        difficultyStatus->latestCompletedDifficulty =
            std::min(LatestCompletedDifficultyIndex() + 1, static_cast<int>(Difficulties().size()) - 1);
    }

    // ---- the present run ----

    const std::vector<ObjectiveInfo>& EventMilestones() const override { return CurrentDifficulty().milestones; }
    const ObjectiveInfo* CurrentObjective() const override;
    int CompletedMilestonesCount() const;
    bool HasMilestonesRewards() const;
    void ChangeEventTime(int minutes) { status->runDurationInMinutes += minutes; }
    // What the run's mutators do. They do nothing while its city is not loaded.
    const MutatorEffects& Effects() const { return effects; }
    const RogueliteCardsStatus& Cards() const { return *cardsStatus; }
    CardID GetModuleManager(RefContext module) const { return cardsStatus->Get(module); }
    // Finds the skin also while the run's city is not there.
    const ResourceSkin* SkinOf(Currency resource) const;

    // ---- what the player gets ----

    // Keeps wheels and cards until the player claims them. False for all else.
    bool AddExtraReward(const IReward& reward);
    std::vector<RewardInfo> GetExtraRewards() const;
    // Grants all that the player has reached so far. The run goes on.
    Rewards ClaimReached();
    // What a run is worth that ended now: what its city would make until the final reward is there.
    BigNumber PotentialResourceReward() const;
    int WaitFinalRewardTimeInMinutes() const { return settings->durationWaitFinalRewardInHour * 60; }
    std::vector<RewardInfo> GetFinalRewards(int difficulty) const;
    // Takes the final reward away, and makes what is in it.
    Rewards ClaimFinalRewards(int difficulty);

    // ---- its parts ----

    RogueliteTechnologyController& TechnologyController() const { return *technologies; }
    RogueliteStoreEquipmentController& StoreEquipmentController() const { return *equipment; }
    RogueliteSkillStore& SkillStore() const { return *skillStore; }
    RogueliteGamblingController& GamblingController() const { return *gambling; }
    RogueliteFinalRewardController& FinalReward() const { return *finalReward; }

    // ---- when it is ----

    const Property<bool>& HasAlertIndicator() const override { return hasAlert; }
    DateTime LastEventFinishDate() const override;
    DateTime ActiveEventStartDate() const override { return instance->activatedTime; }
    DateTime ActiveEventFinishDate() const override {
        return instance->activatedTime + TimeSpan::FromMinutes(status->runDurationInMinutes);
    }
    // The button comes and goes with the days of runs. What waits after them is found on the events' list.
    bool IsVisibleForWidget() const override { return IsVisible() && !IsLocked() && GetCycleTime().Active; }
    // Tells when there are runs, and when they pause.
    CycleTimeInfo GetCycleTime() const;
    std::unique_ptr<IEventCycle> GetEventCycle() override;

    void SetEntity(Entity& e) override;
    Task<> Load() override;
    void Unload() override;
    bool Get(Currency id, CurrencyIncomeInfo& value) override;

protected:
    void PrimeInitialization() override;
    void CalculateNextEventInterval(bool skipActiveEvent) override;
    void OnEventWaitingToComplete() override;
    Rewards ClaimRewards() override;
    void OnUserCompletedEvent() override;
    void SendFinishAnalytics() override;
    void PurgeEntireEvent() override;
    Subscription GetMilestoneReachedSubscription(Lifetime& counting) override;
    std::unique_ptr<IBalanceModifierService> CreateBalanceModifier() const override;

private:
    std::vector<const RogueliteMutatorConfig*> ActiveMutators(const DifficultyInfo& difficulty) const;
    bool IsRaftHome() const { return finalReward->FinalRewardStatus() == FinalRewardControllerStatus::NeedClaim; }
    void CacheCards();
    void StartRun();
    void OnMilestoneReached(int milestones);
    void TellWhatFollows() const;

    const RogueliteEventSettings* settings = nullptr;
    const RogueliteDifficultySettings* difficultySettings = nullptr;
    RogueliteEventStatus* status = nullptr;
    RogueliteDifficultyStatus* difficultyStatus = nullptr;
    RogueliteCardsStatus* cardsStatus = nullptr;
    RogueliteTechnologyController* technologies = nullptr;
    RogueliteStoreEquipmentController* equipment = nullptr;
    RogueliteSkillStore* skillStore = nullptr;
    RogueliteGamblingController* gambling = nullptr;
    RogueliteFinalRewardController* finalReward = nullptr;
    MutatorEffects effects;
    Property<bool> hasAlert;
    Lifetime inCity;
};

// Changes the city's prices and times as difficulty and mutators say.
class RogueliteBalanceModifierService : public EventSkillsBalanceModifierService {
public:
    explicit RogueliteBalanceModifierService(const RogueliteEventController& run) : run(run) {}

    using IBalanceModifierService::ModifyModuleCost;
    SingleCurrencyInstance ModifyHeroUpgradeCost(SingleCurrencyInstance cost) const override;
    SingleCurrencyInstance ModifyModuleCost(SingleCurrencyInstance cost) const override;
    SingleCurrencyInstance ModifyPropertyCost(SingleCurrencyInstance cost) const override;
    float GetConstructionTime(float time) const override { return run.Effects().instantConstruction ? 1 : time; }
    int GetSkillCost(SkillType type, int cost) const override {
        return cost + run.Effects().skillCostModifiers.Get(type);
    }
    int GetHeroLevelForSlot(int requiredLevel) const override {
        return run.Effects().allWorkSlotsAvailable ? 1 : requiredLevel;
    }
    float GetProductionTime(float baseValue, Currency currency, RefContext module) const override;
    BigNumber GetProductionAmount(BigNumber baseValue, Currency currency, RefContext module) const override;

private:
    const RogueliteEventController& run;
};

}  // namespace dawn
