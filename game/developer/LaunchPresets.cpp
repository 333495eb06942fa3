/*
 * Starts games from configs and changes them once they run. Launch chooses one way into the game
 * cycle; for a preset it begins a new game, waits until that has started and then applies the
 * preset's actions in turn. The actions work directly on the controllers for cities, battles,
 * cards, tutorials and time. RegisterDeveloper makes them known as types, so that content can list
 * them by class.
 */
#include "game/developer/LaunchPresets.h"

#include "engine/system/Device.h"
#include "framework/entities/EntityBuilder.h"
#include "framework/scenarios/Scenarios.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/session/IGameCycle.h"
#include "framework/time/ServerTimeController.h"
#include "framework/time/TimeInterval.h"
#include "game/account/GameInstanceController.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/modes/BattlerMode.h"
#include "game/modes/VirodaMode.h"

namespace dawn {

void PresetConfig::Apply() const {
    // In the order of the list, so an action works on what the ones before it have left.
    for (const auto& action : actions) action->Apply();
}
void PresetConfig::Describe(Fields& fields) { FIELDS(actions); }

// Begins a new game, and applies the preset to it. The message comes for a game that failed to start, too.
void LoadPreset(const PresetConfig& preset) {
    auto* cycle = ServicesRegistry::Get<IGameCycle>();
    // Subscribed before NewGame is called, so the start is caught even if it is announced during
    // that call. The preset is held by reference and must live until then.
    cycle->OnNewGameStarted().First().Subscribe(Lifetime::Forever(), [&preset, cycle] {
        if (cycle->GameCycleState() == GameCycleState::SessionActive) preset.Apply();
    });
    cycle->NewGame(true);
}

void LaunchConfig::Launch() const {
    auto* cycle = ServicesRegistry::Get<IGameCycle>();
    switch (launchContext) {
        case AppLaunchContext::Default: return cycle->Continue();
        case AppLaunchContext::NewGame: return cycle->NewGame(true);
        case AppLaunchContext::NewGameNoTutorial: return cycle->NewGame(false);
        case AppLaunchContext::SelectedSave: return cycle->HotLoadGame(savePath);
        case AppLaunchContext::Preset:
            // Without a preset nothing is launched at all.
            if (preset) LoadPreset(*preset);
            return;
    }
}
void LaunchConfig::Describe(Fields& fields) { FIELDS(launchContext, savePath, preset); }

TimeSpan CalculateTimeShift(DateTime now, int targetDay, TimeSpan targetTime) {
    // Adding 7 keeps the remainder from being negative: from Wednesday (3) to Monday (1) it is (1
    // - 3 + 7) % 7 = 5 days.
    int days = (targetDay - static_cast<int>(now.DayOfWeek()) + 7) % 7;
    // Today, but the hour has passed: wait a week. On Wednesday at 10:00, Wednesday 09:00 is 6
    // days and 23 hours away. If the time is exactly now, the shift is zero.
    if (days == 0 && now.TimeOfDay() > targetTime) days = 7;
    return now.Date() + TimeSpan::FromDays(days) + targetTime - now;
}

void SkipGameTime(TimeSpan shift) {
    auto& time = *ServicesRegistry::Get<ServerTimeController>();
    // Read before the skip, because this earlier time is what PretendItIs needs below.
    const DateTime before = time.ApproximateServerTime();
    GameInstanceController::Get()->SkipTime(shift);
    // Saved as it was, so that what comes back with the loading is what an absence brings.
    time.PretendItIs(before, [] { ServicesRegistry::Get<IGameCycle>()->Continue(); });
}

namespace {

void Complete(const std::vector<AuxiliaryTutorialType>& tutorials) {
    Tutorial::MarkOneShotTutorialAsCompleted(DimensionsUtility::GetDimension(DimensionName::General), tutorials);
}

struct LoadCenter : PresetActionConfig {
    int number = 1;
    // All that was to be learnt before counts as learnt.
    void Apply() const override {
        VirodaMode& cities = *VirodaMode::Get();
        // Content counts cities from 1 and the controller from 0, so number 3 loads index 2, and
        // the loop below goes through cities 0 and 1.
        cities.CheatLoadCenter(number - 1);
        std::vector<AuxiliaryTutorialType> before;
        for (int i = 0; i < number - 1; ++i) {
            const auto* city = cities.GetCenter(i);
            // A city that is not found counts as one without scenarios.
            for (AssetId id : city ? ScenariosOf(city->GetEntity()) : std::vector<AssetId>()) {
                const EntityBuilder* blueprint = EntityBuilder::Find(id);
                const auto* steps = blueprint ? blueprint->GetComponent<ScenarioStepsComponent>() : nullptr;
                // Only a scenario with a steps component has a tutorial type to mark; the others
                // are passed over.
                if (steps) before.push_back(steps->info.type);
            }
        }
        // For number 1 the loop never runs, and there is nothing to mark.
        if (!before.empty()) Complete(before);
    }
    void Describe(Fields& fields) override { FIELD(number, AtLeast(1)); }
};

struct MarkTutorialsAsCompleted : PresetActionConfig {
    std::vector<AuxiliaryTutorialType> completedTutorials;
    void Apply() const override { Complete(completedTutorials); }
    void Describe(Fields& fields) override { FIELDS(completedTutorials); }
};

struct SetBattlerStage : PresetActionConfig {
    int stage = 1;
    // Stages count from 1 in content and from 0 here: stage 12 is index 11.
    void Apply() const override { BattlerMode::Get()->SetCurrentBattleIndex(stage - 1); }
    void Describe(Fields& fields) override { FIELD(stage, AtLeast(1)); }
};

struct SetCharacters : PresetActionConfig {
    OrderedMap<CardID, int> characters;  // their levels
    void Apply() const override {
        auto* cards = ServicesRegistry::Get<CharacterCardCollectionController>();
        for (const auto& card : cards->All()) {
            const int* level = characters.Find(card->ID());
            // A card that the preset does not name, or names with level 0, is left as it is.
            if (!level || *level == 0) continue;
            card->UnlockAndSetLevel(*level);
            cards->SetAsAvailable(card->ID());
        }
    }
    void Describe(Fields& fields) override { FIELDS(characters); }
};

struct SetCustomTime : PresetActionConfig {
    int targetDay = 0;
    TimeInterval targetTime;
    void Apply() const override {
        // The weekday and hour are those of the device's local clock. Unlike SkipGameTime, this
        // skips within the running game and does not load it again.
        GameInstanceController::Get()->SkipTime(
            CalculateTimeShift(Device::Get().LocalTime(), targetDay, targetTime.ToTimeSpan()));
    }
    void Describe(Fields& fields) override {
        // The same numbering as in CalculateTimeShift, with Sunday as 0.
        FIELD(targetDay, Between(0, 6));
        FIELDS(targetTime);
    }
};

}  // namespace

void RegisterDeveloper(Types& types) {
    types.Add<PresetConfig>();
    types.Add<LaunchConfig>();
    types.Add<LoadCenter>();
    types.Add<MarkTutorialsAsCompleted>();
    types.Add<SetBattlerStage>();
    types.Add<SetCharacters>();
    types.Add<SetCustomTime>();
}

}  // namespace dawn
