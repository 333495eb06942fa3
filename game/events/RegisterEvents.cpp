#include "framework/core/TypeAliases.h"
#include "game/events/ChipEvents.h"
#include "game/events/ChipGames.h"
#include "game/events/EventAutopilot.h"
#include "game/events/EventOffers.h"
#include "game/events/EventQuests.h"
#include "game/events/EventSkills.h"
#include "game/events/EventStore.h"
#include "game/events/FirstEvent.h"
#include "game/events/FtueEvent.h"
#include "game/events/Leaderboard.h"
#include "game/events/Storehouse.h"

namespace dawn {

void RegisterEvents(Types& types) {
    types.Add<EventTimeSettings>(TypeAlias::EventTimeSettings);
    types.Add<EventSettingsComponent>(TypeAlias::EventSettingsComponent);
    types.Add<EventObjectivesSettings>(TypeAlias::EventObjectivesSettings);
    types.Add<EventInstanceComponent>(TypeAlias::EventInstanceComponent);
    types.Add<EventStatisticsComponent>(TypeAlias::EventStatisticsComponent);
    types.Add<EventCurrencyStatus>(TypeAlias::EventCurrencyStatus);
    types.Add<EventSkillConfig>();
    types.Add<EventSkillSettings>(TypeAlias::EventSkillSettings);
    types.Add<EventSkillStatus>(TypeAlias::EventSkillStatus);
    types.Add<EventSkillController>(TypeAlias::EventSkillController);
    types.Add<EventStoreSettings>(TypeAlias::EventStoreSettings);
    types.Add<EventStoreStatus>(TypeAlias::EventStoreStatus);
    types.Add<EventStoreController>(TypeAlias::EventStoreController);
    types.Add<EventBlackjackSettings>(TypeAlias::EventBlackjackSettings);
    types.Add<EventBlackjackStatus>(TypeAlias::EventBlackjackStatus);
    types.Add<EventBlackjackController>(TypeAlias::EventBlackjackController);
    types.Add<EventRouletteSettings>(TypeAlias::EventRouletteSettings);
    types.Add<EventRouletteStatus>(TypeAlias::EventRouletteStatus);
    types.Add<EventRouletteController>(TypeAlias::EventRouletteController);
    types.Add<TableFunctionConfig>();
    types.Add<LeaderboardBotArchetype>();
    types.Add<LeaderboardBotsConfig>();
    types.Add<LeaderboardSettings>(TypeAlias::LeaderboardSettings);
    types.Add<LeaderboardStatus>(TypeAlias::LeaderboardStatus);
    types.Add<LeaderboardController>(TypeAlias::LeaderboardController);
    types.Add<BadassProgressiveValueAsset>();
    types.Add<EventCostInfo>();
    types.Add<StorehouseSettings>(TypeAlias::StorehouseSettings);
    types.Add<StorehouseStatus>(TypeAlias::StorehouseStatus);
    types.Add<StorehouseModuleController>(TypeAlias::StorehouseModuleController);
    types.Add<StorehouseTrucksBehaviour>();
    types.Add<GamblingModuleInfoEffectHandler>();
    types.Add<GamblingModuleController>(TypeAlias::GamblingModuleController);
    types.Add<EventTriggerSettings>(TypeAlias::EventTriggerSettings);
    types.Add<EventScenariosSettings>(TypeAlias::EventScenariosSettings);
    types.Add<FirstEventController>(TypeAlias::FirstEventController);
    types.Add<RanchEventController>(TypeAlias::RanchEventController);
    types.Add<BulletEventController>(TypeAlias::BulletEventController);
    types.Add<CenterFtueEventSettings>(TypeAlias::CenterFtueEventSettings);
    types.Add<CenterFtueEventStatus>(TypeAlias::CenterFtueEventStatus);
    types.Add<CenterFtueEventController>(TypeAlias::CenterFtueEventController);
    types.Add<VisitEvents>();
    RegisterEventQuests(types);
    RegisterEventOffers(types);
}

}  // namespace dawn
