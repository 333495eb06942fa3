#pragma once

#include <string>

#include "engine/tasks/Task.h"
#include "framework/legacy/LegacyEntity.h"
#include "framework/time/TimeInterval.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/quests/Quest.h"
#include "game/ui/RateAppController.h"

// Asks players what they think of the game, at a moment when they like it. Whoever does is led to where he can tell
// others; whoever doesn't can say why.
namespace dawn {

struct InAppReviewSettings : utilities::Component {
    Date startDate{.year = 2024};         // days of play are counted from here
    int goodRating = 4;                   // the lowest rating that counts as good
    int cooldown = 5;                     // days of play until the next question
    Handle<const QuestInfo> targetQuest;  // the first question comes when this quest is claimed
    std::string discordURL, email;
    void Describe(Fields& fields) override;
};
struct InAppReviewStatus : utilities::EntityComponent {
    bool alreadyRated = false;
    int cooldown = 0;
    DateTime lastSeen;
    void Save(SaveStream& s) override { s(alreadyRated, cooldown, lastSeen); }
};
struct ReviewShownStatus : utilities::EntityComponent {
    bool alreadyShown = false;
    void Save(SaveStream& s) override { s(alreadyShown); }
};

#define REVIEW_RESOLVE_TYPES(X) X(Skipped, 0) X(GoodRating, 1) X(BadRating, 2) X(BadRatingWithFeedback, 3)
NAMED_ENUM(ReviewResolveType, int32_t, REVIEW_RESOLVE_TYPES)

struct AppReviewEvent : AnalyticsEvent {
    AppReviewEvent(ReviewResolveType type, int rating)
        : AnalyticsEvent("rate_it_event", {{"rating", rating}, {"result", NameOf(type)}}) {}
};

struct InAppReviewMessage : IAnalyticsMessage {
    InAppReviewMessage(std::string flow, std::string status) : flow(std::move(flow)), status(std::move(status)) {}
    const std::string flow, status;
};

// Lets the store ask the player for a review, inside the game. False when it didn't.
Task<bool> RequestReviewFlow();

class InAppReviewController : public utilities::EntityController, public IRateAppController {
public:
    void OnCreate() override;
    void OnDestroy() override { life.End(); }

    void OnRateResolved(int rating) override;
    void OnFeedbackResolved(bool gaveFeedback) override;
    std::string Discord() const override { return settings->discordURL; }
    std::string Email() const override { return settings->email; }
    // For developers: asks at once.
    void CheatShowRateScreen();

private:
    void CountDay();
    void AskIf(bool isTheMoment);
    void ShowRateScreen();
    void Resolve(ReviewResolveType type, int rating);

    const InAppReviewSettings* settings = nullptr;
    InAppReviewStatus* status = nullptr;
    ReviewShownStatus* shown = nullptr;
    bool isShowing = false;
    int cachedRating = 0;  // a poor rating that waits for the feedback
    Lifetime life;
};

void RegisterRating(Types& types);

}  // namespace dawn
