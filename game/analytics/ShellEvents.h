#pragma once

#include "engine/base/Enums.h"
#include "framework/core/SequenceSSM.h"
#include "game/analytics/AnalyticsMessages.h"

// Events of cities, battles, offers and the program itself.
namespace dawn {

class TimeSpan;

struct ArenaStageStartedAnalyticsMessage : AnalyticsEvent {
    explicit ArenaStageStartedAnalyticsMessage(int level) : AnalyticsEvent("arena_level_start", {{"level", level}}) {}
};
enum class ArenaStageFinishedContext { Won, Lost, Quit };
struct ArenaStageFinishedAnalyticsMessage : AnalyticsEvent {
    ArenaStageFinishedAnalyticsMessage(int level, ArenaStageFinishedContext result);
    const ArenaStageFinishedContext result;
};

struct BattlerPreparationStartAnalyticsMessage : AnalyticsEvent {
    BattlerPreparationStartAnalyticsMessage() : AnalyticsEvent("battle_prepare_start") {}
};
struct BattlerPreparationEndAnalyticsMessage : AnalyticsEvent {
    BattlerPreparationEndAnalyticsMessage() : AnalyticsEvent("battle_prepare_end") {}
};
struct BattleStartedAnalyticsMessage : AnalyticsEvent {
    BattleStartedAnalyticsMessage(int level, bool heroesChanged)
        : AnalyticsEvent("battle_started", {{"level", level}, {"is_new_build", heroesChanged}}) {}
};

struct CenterCompletedAnalyticsMessage : AnalyticsEvent {
    explicit CenterCompletedAnalyticsMessage(int centerNumber)
        : AnalyticsEvent("location_completed", {{"location", centerNumber}}) {}
};
// The attribution service hears of it too.
struct CenterUnlockedAnalyticsMessage : AnalyticsEvent {
    explicit CenterUnlockedAnalyticsMessage(int centerNumber);
};
struct CenterFirstEnterAnalyticsMessage : AnalyticsEvent {
    explicit CenterFirstEnterAnalyticsMessage(int centerNumber)
        : AnalyticsEvent("location_enter_first_time", {{"location", centerNumber}}) {}
};

struct OfferTriggeredAnalyticsMessage : AnalyticsEvent {
    explicit OfferTriggeredAnalyticsMessage(const std::string& id) : AnalyticsEvent("offer_triggered", {{"id", id}}) {}
};
struct OfferInappedAnalyticsMessage : AnalyticsEvent {
    OfferInappedAnalyticsMessage(const std::string& id, const std::string& source, int timeLeft)
        : AnalyticsEvent("offer_inapped", {{"id", id}, {"source", source}, {"time_left", timeLeft}}) {}
};

// A step of start-up that tells how the last question for the server's time went.
StackState LogTimeFetchToAnalytics();

// Tells once each that the account has played for 20, 40 and 60 minutes. A step of each game's start.
void SendTotalTimePlayed(TimeSpan totalTimePlayed);

}  // namespace dawn
