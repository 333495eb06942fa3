#pragma once

#include <vector>

#include "engine/content/AssetReference.h"
#include "framework/entities/Component.h"
#include "framework/scenarios/ScenarioStep.h"

// What is known of a scenario: its id, when it may run, how far it is. See Scenario.h for how it runs.
namespace dawn {

// The whole game asks about scenarios by these ids, and saves hold the numbers.
#define AUXILIARY_TUTORIAL_TYPES(X)                                                                                    \
    X(None, 0)                                                                                                         \
    /* the first city */                                                                                               \
    X(C1_Main, 1) X(C1_StartSandstorm, 2) X(C1_SecondTruckUpgrade, 3) X(C1_StopSandstorm, 4) X(C1_Dorm, 5)             \
    X(C1_Food_Collected, 6) X(C1_Parts_Built, 7) X(C1_End, 8) X(C1_21_30, 9) X(C1_ArcheologistDrifter, 10)             \
    X(C1_Hero, 11) X(C1_SkipConstruction, 12) X(C1_MainUpgraded, 13) X(C1_FirstTruckUpgrade, 14)                       \
    X(C1_WallDefence, 15) X(C1_NewAgents, 16) X(C1_MergeTwo, 17)                                                       \
    /* the second */                                                                                                   \
    X(C2_Start, 50) X(C2_ResourceTooltips, 51) X(C2_StaffInfo, 52) X(C2_MainUpgraded, 53) X(C2_R2_Upgraded, 54)        \
    X(C2_Inventory, 55) X(C2_NewHero, 56) X(C2_AfterFirstBattle, 57) X(C2_ArcheologistDrifter, 58)                     \
    X(C2_Heatstroke, 59) X(C2_Hospital, 60) X(C2_AutoDrink, 61) X(C2_ArenaTicket, 62) X(C2_AfterArena, 63)             \
    X(C2_WaterSupplies, 64) X(C2_OilHero, 65) X(C2_Hero_M5, 66) X(C2_BeforeFirstBattle, 67)                            \
    X(C2_PirateChickDrifter, 68) X(C2_SheikhDrifter, 69) X(C2_SpeedyDrifter, 70) X(C2_RustyDrifter, 71)                \
    X(C2_DowserTwinDrifter, 72) X(C2_VirodaSkillUsed, 73) X(C2_ConstructionTicket, 74) X(C2_FtueEvent, 75)             \
    X(C2_MiniInventory, 76) X(C2_MergeTwo_Storage, 77) X(C2_DailyQuests, 78) X(C2_ShardsHero, 79)                      \
    X(C2_ChestKey, 80) X(C2_AfterStart, 81)                                                                            \
    /* battles, the arena, clans */                                                                                    \
    X(B1_Intro, 100) X(B2_TimeScale, 101) X(B5_AutoSkills, 102) X(B_Sinergy, 103) X(Arena_Intro, 110)                  \
    X(Clans_Intro, 120)                                                                                                \
    /* the cities after that */                                                                                        \
    X(C3_Start, 150) X(C3_EventCliked, 151) X(C3_FoundryBuilt, 152) X(C3_WatchTowerHero, 153)                          \
    X(C3_RaidWelcome, 154) X(C3_RaidTroops, 155) X(C3_RaidClaim, 156) X(C3_RacingEvent, 157)                           \
    X(C3_EndlessWallDefence, 158) X(C3_Totem, 159) X(C3_TotemEvolve, 160) X(C3_MainUpgraded, 161)                      \
    X(C3_AfterScrapyard, 162)                                                                                          \
    X(C4_Start, 200) X(C4_FoodUpgraded, 201) X(C4_FoundryBuilt, 202) X(C4_Start_Bunker, 203) X(C4_Opossum_End, 204)    \
    X(C5_Prophet, 210)                                                                                                 \
    /* timed events */                                                                                                 \
    X(Roguelite_Main, 230) X(Roguelite_Skills, 231) X(Roguelite_From_Other_City, 232)                                  \
    X(Roguelite_After_First_Completion, 233)                                                                           \
    X(Bullet_Main, 240) X(Bullet_Skills, 241) X(Bullet_From_Other_City, 242) X(Bullet_Intro, 243)                      \
    X(Ranch_Main, 250) X(Ranch_Skills, 251) X(Ranch_From_Other_City, 252) X(Ranch_First_Scheduled, 253)                \
    X(Ranch_First_ReadyToStart, 254) X(Ranch_E1_Main, 255)
NAMED_ENUM(AuxiliaryTutorialType, uint8_t, AUXILIARY_TUTORIAL_TYPES)

// Single bits, so that several can be asked for at once.
enum class ScenarioStatus : int32_t {
    None = 0,
    WaitForTrigger = 1,
    Triggered = 2,  // waits for those that restrict it
    InProgress = 4,
    Finished = 8,
    Canceled = 16,
    Destroyed = 32,
    CompletedSomehow = Finished | Destroyed,
};

struct ScenarioInfo {
    AuxiliaryTutorialType type = AuxiliaryTutorialType::None;
    // While it runs, only those start that ignore restrictions.
    bool restrictOtherScenarios = true;
    bool ignoreRestriction = false;
    // Once completed, it never comes again.
    bool oneShot = false;

    static ScenarioInfo OneShot(AuxiliaryTutorialType type) { return {.type = type, .oneShot = true}; }
    void Describe(Fields& fields);
};

// Published for every scenario that came to its end.
struct ScenarioCompletedMessage {
    ScenarioInfo info;
    int blueprint = 0;  // 0 if it was only marked as seen
};

// The blueprint of a scenario. Its triggers and steps are copied for each run.
struct ScenarioStepsComponent : SettingsComponent {
    void Describe(Fields& fields) override;
    int priority = 0;  // the highest starts first
    ScenarioInfo info;
    std::vector<std::shared_ptr<ScenarioTrigger>> triggers;  // one after the other
    std::vector<std::shared_ptr<ScenarioStep>> steps;
};

struct ScenarioStatusComponent : Component {
    void Save(SaveStream& s) override { s(status); }
    ScenarioStatus status = ScenarioStatus::None;
};

// The scenarios that come with a city, a battle or whatever else carries this.
struct ScenariosComponent : SettingsComponent {
    void Describe(Fields& fields) override { FIELDS(scenarios); }
    std::vector<AssetId> scenarios;
};

// What the player has been through.
struct TutorialStatusComponent : Component {
    void Save(SaveStream& s) override { s(completed); }
    bool IsCompleted(AuxiliaryTutorialType type) const;
    void OnCompleted(const ScenarioInfo& info);
    std::vector<AuxiliaryTutorialType> completed;
};

struct VirodaTutorialStatus : Component {
    void Save(SaveStream& s) override { s(everLoaded); }
    bool everLoaded = false;
};

}  // namespace dawn
