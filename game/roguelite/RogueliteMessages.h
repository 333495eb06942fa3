#pragma once

#include "game/analytics/AnalyticsMessages.h"
#include "game/roguelite/FinalReward.h"
#include "game/roguelite/Technologies.h"

// What runs tell.
namespace dawn {

// The player has chosen a difficulty, counted from 1, and goes there.
struct RogueliteEventStartedMessage : AnalyticsEvent {
    explicit RogueliteEventStartedMessage(int difficultyOrdinalNumber)
        : AnalyticsEvent("event_started", {{"diff", difficultyOrdinalNumber}}) {}
};
// The player has got as far as that difficulty goes, which is counted from 1.
struct RogueliteEventCompletedMessage {
    int difficultyNumber;
};
struct RogueliteDeploymentEndedMessage : AnalyticsEvent {
    RogueliteDeploymentEndedMessage(int difficulty, const std::string& playerContext, FinalRewardType reward)
        : AnalyticsEvent(
              "rogue_deployment_ends",
              {{"roguelite_level", difficulty}, {"player_context", playerContext}, {"reward", NameOf(reward)}}),
          RogueliteLevel(difficulty) {}
    const int RogueliteLevel;  // from 0
};
struct RogueliteExtractionCollectedMessage : AnalyticsEvent {
    RogueliteExtractionCollectedMessage(int difficulty, FinalRewardType reward)
        : AnalyticsEvent("rogue_extraction_collected", {{"roguelite_level", difficulty}, {"reward", NameOf(reward)}}) {}
};
struct RogueliteScreenOpenedMessage : AnalyticsEvent {
    RogueliteScreenOpenedMessage() : AnalyticsEvent("roguelite_event_ui") {}
};
struct RogueliteTechnologyUpgradedMessage : AnalyticsEvent {
    RogueliteTechnologyUpgradedMessage(TechnologyType type, int level)
        : AnalyticsEvent("roguelite_tech_upgraded", {{"tech_id", NameOf(type)}, {"tech_lvl", level}}) {}
};

// A draw is over. Tells its cards, and the one that was taken.
struct RogueliteGamblingResultAnalyticsMessage : AnalyticsEvent {
    RogueliteGamblingResultAnalyticsMessage(int bank, const RogueliteGamblingResult& drawn,
                                            const RogueliteGamblingRewardRarityInfo& chosen);
};

}  // namespace dawn
