/*
 * Keeps the arena's run: the stages come from the settings, while the saved status holds the place
 * among them, the units, the difficulty and what was won. SetEntity() must come first, because it
 * sets the two pointers that most other methods read; FinishInitialization() then starts the timer
 * that begins the run anew. CacheResourceIncome() fills a table in the home city, and
 * CreateStageRewards() and Get() read it later.
 */
#include "game/modes/AdventureMode.h"

#include "engine/random/Picks.h"
#include "framework/core/SavedNumbers.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "game/account/GameInstanceController.h"
#include "game/modes/BattleScreenIds.h"
#include "game/modes/VirodaMode.h"

namespace dawn {

// ---- settings and status ----

void StageInfo::Describe(Fields& fields) {
    FIELDS(type, difficultyLevelOffset, centerResourceReward, rewards, uniqueReward);
}

void AdventureSettings::Describe(Fields& fields) {
    FIELDS(resetModeSettings);
    // One stage at least, because MaxStages() - 1 is the highest index in use: with none it would
    // be -1, and CurrentStage() would throw.
    FIELD(stages, AtLeast(1));
}

constexpr int BeyondAllLevels = 10'000;

void UnitSaveInfo::Save(SaveStream& s) {
    s(id, starLevel, level, health);
    // A unit loaded from an older save keeps the shield and energy it was made with, which are 0.
    if (s.Since(1200)) s(shield);
    if (s.Since(1300)) s(energy);
    if (!s.IsLoading()) return;
    LimitSaved(starLevel, 0, BeyondAllLevels);
    LimitSaved(level, 0, BeyondAllLevels);
}

void AdventureStatus::Save(SaveStream& s) {
    s(resetModeStatus, currentStageIndex, units);
    // Only the lower end can be held here, as the number of stages is in the settings. SetEntity()
    // holds the upper one.
    if (currentStageIndex < 0) currentStageIndex = 0;
    if (!s.Since(800)) return s.Unused<bool>();
    s(state, difficultyLevel);
    if (s.IsLoading()) LimitSaved(difficultyLevel, 0, BeyondAllLevels);
    s.Object(rewardSummary);
    s(selectingReward);
}

// The timer's own status stays as it is, since the timer is what calls for this when a period
// ends.
void AdventureStatus::Reset() {
    currentStageIndex = 0;
    units.clear();
    state = AdventureState::NotStarted;
    difficultyLevel = 1;
    rewardSummary.Clear();
    selectingReward = false;
}

// ---- the mode of its entity ----

AdventureMode::AdventureMode() : BattleMode(TypeNamed("AdventureController"), Screens::AdventureView) {}

void AdventureMode::SetEntity(Entity& e) {
    BattleMode::SetEntity(e);
    settings = &e.Settings<AdventureSettings>();
    status = &e.GetOrAddComponent<AdventureStatus>();
    LimitSaved(status->currentStageIndex, 0, MaxStages() - 1);  // there may have been more of them
    ServicesRegistry::Register(UntilDisabled(e), *this);
}

void AdventureMode::PrimeInitialization() {
    CreateController(TypeNamed("AdventureController"));
    CreateController(TypeNamed("ArenaStoreController"));
}

void AdventureMode::FinishInitialization() {
    resetTimer.emplace(settings->resetModeSettings, status->resetModeStatus,
                       GameInstanceController::Get()->GameStartTime());
    // Subscribed before Load(), so that an end of the period reported while loading is not missed.
    resetTimer->OnTimerFinished().Subscribe(UntilDisabled(GetEntity()), [this] { ResetAdventure(); });
    resetTimer->Load(UntilDisabled(GetEntity()));
}

// ---- the run ----

bool AdventureMode::CompleteStage(bool success) {
    // Of 3 stages, a win in number 2 gives true and changes nothing, as moving on is left to
    // GoToNextStage(). A win in number 3 gives false and Completed, a defeat in any stage false
    // and Died.
    if (success && CurrentStageNumber() < MaxStages()) return true;
    status->state = success ? AdventureState::Completed : AdventureState::Died;
    return false;
}

Rewards AdventureMode::CreateStageRewards() const {
    const StageInfo& stage = CurrentStage();
    Rewards rewards;
    std::vector<Currency> made;
    for (const auto& [currency, income] : centerResourcesIncome) {
        // Only what has an income can be drawn. Before the first CacheResourceIncome() the table
        // is empty, and this reward is left out.
        if (income.maxIncome > 0) made.push_back(currency);
    }
    if (auto* city = As<ICityStores>(&VirodaMode::Get()->Home()); city && !made.empty()) {
        // A copy, because the type is drawn anew at each call and the settings must stay as they
        // are.
        ManagedCurrencyInfo resource = stage.centerResourceReward;
        resource.type = RandomElement(made);
        rewards.push_back(std::make_shared<CenterLocalResourceReward>(*city, resource.GetValue()));
    }
    for (const ManagedCurrencyInfo& reward : stage.rewards) {
        rewards.push_back(std::make_shared<ResourceReward>(reward.GetValue()));
    }
    if (stage.uniqueReward) rewards.push_back(stage.uniqueReward->CreateReward(true));
    return rewards;
}

Rewards AdventureMode::ClaimStageRewards() {
    // Created once and handed back, because a second call could draw another resource than the one
    // claimed.
    Rewards rewards = CreateStageRewards();
    for (const auto& reward : rewards) {
        status->rewardSummary.Add(*reward);
        reward->Claim();
    }
    return rewards;
}

RewardInfos AdventureMode::RewardSummary() const {
    return status->rewardSummary.GetAll(As<ICityStores>(&VirodaMode::Get()->Home()));
}

// ---- incomes ----

void AdventureMode::CacheResourceIncome() {
    const ICenterController* center = VirodaMode::Get()->CurrentCenter();
    // Elsewhere the table from the last visit is kept, so this check must come before Clear().
    if (!center || center != &VirodaMode::Get()->Home()) return;
    centerResourcesIncome.Clear();
    // The bound is written by hand: a currency with a code above 18 is not noted, and Get() finds
    // nothing for it.
    for (int code = 0; code <= 18; ++code) {
        const auto currency = static_cast<Currency>(code);
        centerResourcesIncome.Set(currency, Income(currency));
    }
}

bool AdventureMode::Get(Currency id, CurrencyIncomeInfo& value) {
    const CurrencyIncomeInfo* found = centerResourcesIncome.Find(id);
    if (found) value = *found;
    return found != nullptr;
}

StackState AdventureMode::Load() {
    return StackStates{
        [this] { CurrencyIncomeProvider::Get().Register(whileLoaded, *this); },
        BattleMode::Load(),
    };
}

}  // namespace dawn
