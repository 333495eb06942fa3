/*
 * Adds the types that events are built from to the registry the caller hands in: settings,
 * statuses, controllers, assets and scene behaviours. Some go in with a number and some without,
 * and no number occurs twice here. Quests and offers add their own types through two functions
 * called at the end, on the same registry. The function keeps nothing itself, so all it achieves
 * is in that registry.
 */
#include "framework/core/TypeAlias.h"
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
    types.Add<EventTimeSettings>(21077);
    types.Add<EventSettingsComponent>(21075);
    types.Add<EventObjectivesSettings>(21088);
    types.Add<EventInstanceComponent>(21074);
    types.Add<EventStatisticsComponent>(21076);
    types.Add<EventCurrencyStatus>(21083);
    types.Add<EventSkillConfig>();
    // Settings, status and controller of one feature are three separate types, each with its own
    // number. Take a number that is not in this list yet when adding another.
    types.Add<EventSkillSettings>(21085);
    types.Add<EventSkillStatus>(21086);
    types.Add<EventSkillController>(21084);
    types.Add<EventStoreSettings>(21090);
    types.Add<EventStoreStatus>(21091);
    types.Add<EventStoreController>(21089);
    types.Add<EventBlackjackSettings>(25017);
    types.Add<EventBlackjackStatus>(25018);
    types.Add<EventBlackjackController>(25016);
    types.Add<EventRouletteSettings>(21094);
    types.Add<EventRouletteStatus>(21095);
    types.Add<EventRouletteController>(21093);
    types.Add<TableFunctionConfig>();
    // Both kinds of asset for rivals go in without a number, unlike the three leaderboard
    // components after them.
    types.Add<LeaderboardBotArchetype>();
    types.Add<LeaderboardBotsConfig>();
    types.Add<LeaderboardSettings>(25020);
    types.Add<LeaderboardStatus>(25021);
    types.Add<LeaderboardController>(25019);
    types.Add<BadassProgressiveValueAsset>();
    types.Add<EventCostInfo>();
    types.Add<StorehouseSettings>(21081);
    types.Add<StorehouseStatus>(21082);
    types.Add<StorehouseModuleController>(21080);
    types.Add<StorehouseTrucksBehaviour>();
    types.Add<GamblingModuleInfoEffectHandler>();
    types.Add<GamblingModuleController>(21121);
    types.Add<EventTriggerSettings>(40010);
    types.Add<EventScenariosSettings>(40011);
    types.Add<FirstEventController>(40009);
    types.Add<RanchEventController>(21078);
    types.Add<BulletEventController>(21092);
    types.Add<CenterFtueEventSettings>(21131);
    types.Add<CenterFtueEventStatus>(21132);
    types.Add<CenterFtueEventController>(21130);
    types.Add<VisitEvents>();
    RegisterEventQuests(types);
    RegisterEventOffers(types);
}

}  // namespace dawn
