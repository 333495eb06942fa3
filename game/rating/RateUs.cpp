/*
 * Decides when to show the rating screen and what follows from the answer. On creation the
 * controller counts a day of play, then listens for a claimed quest and for truck travel; both,
 * like a request held back earlier, pass through one check of the saved status. The screen answers
 * through OnRateResolved: a good rating goes on to the store's review flow, a poor one to the
 * feedback screen, which answers through OnFeedbackResolved.
 */
#include "game/rating/RateUs.h"

#include "engine/services/Outside.h"
#include "engine/services/StoreServices.h"
#include "engine/system/Device.h"
#include "framework/core/ConfigAssets.h"
#include "framework/core/MessageService.h"
#include "framework/scenarios/Unasked.h"
#include "framework/session/GameStatusBuilder.h"
#include "framework/time/ServerTimeController.h"
#include "game/modes/VirodaMode.h"
#include "game/rating/RatingScreenIds.h"

namespace dawn {

void InAppReviewSettings::Describe(Fields& fields) {
    FIELDS(startDate, goodRating, cooldown, targetQuest, discordURL, email);
}

namespace {

bool IsFirstCity() {
    return Game::IsIn<VirodaMode>() && VirodaMode::Get()->CurrentCenter() &&
           VirodaMode::Get()->CurrentCenter()->Index() == 0;
}

}  // namespace

void InAppReviewController::OnCreate() {
    static const InAppReviewSettings asTheyCome{};
    const auto* own = GetEntity().GetBlueprintComponent<InAppReviewSettings>();
    // The fallback is static because settings keeps pointing to it after this call.
    settings = own ? own : &asTheyCome;
    status = &GetEntity().GetOrAddComponent<InAppReviewStatus>();
    shown = &GetEntity().GetOrAddComponent<ReviewShownStatus>();
    // Must come before the asking below, since AskIf reads the cooldown that this may lower.
    CountDay();
    Message::Receive<QuestClaimedMessage>().Subscribe(life, [this](const QuestClaimedMessage& claimed) {
        AskIf(!shown->alreadyShown && IsFirstCity() && &claimed.quest->Info() == settings->targetQuest.Get());
    });
    // Once alreadyShown is set, travel asks wherever the player is; until then only outside the
    // first city, where the quest claim asks instead.
    Message::Receive<CenterTravelTruckMessage>().Subscribe(life,
                                                           [this] { AskIf(shown->alreadyShown || !IsFirstCity()); });
    AskIf(WasHeldBack(Screens::Rate));
}

// However long the player was away, coming back counts as one day.
void InAppReviewController::CountDay() {
    const DateTime start = settings->startDate.ToDateTime(), now = ServerTimeController::Now();
    // Keeps the first difference below from being negative. Days are numbered from start: last
    // seen on day 2 and back on day 9, a cooldown of 5 drops to 4; another start on day 9 leaves
    // it at 4.
    status->lastSeen = std::max(status->lastSeen, start);
    if (status->cooldown <= 0) return;
    if ((status->lastSeen - start).Days() < (now - start).Days()) --status->cooldown;
    status->lastSeen = now;
}

void InAppReviewController::AskIf(bool isTheMoment) {
    if (isTheMoment && !status->alreadyRated && status->cooldown <= 0) ShowRateScreen();
}

void InAppReviewController::ShowRateScreen() {
    // A trigger can fire again while a request is pending; the flag turns it away until the
    // callback clears it.
    if (std::exchange(isShowing, true)) return;
    const CancellationToken alive(life);
    const auto shown = [this, alive](UIElementBase*) {
        // OnDestroy ends life, and after that the callback must not touch this object.
        if (!alive.IsCancelled()) isShowing = false;
    };
    ShowUnasked(Screens::Rate, static_cast<IRateAppController*>(this),
                {.priority = UiPriorities::Rate, .callback = shown, .cancel = alive});
}

void InAppReviewController::CheatShowRateScreen() {
    UiManager::Get().ShowUiElement(Screens::Rate, static_cast<IRateAppController*>(this), {.force = true});
}

Task<bool> RequestReviewFlow() {
    using Ask = std::optional<Task<ReviewError>> (IStoreReview::*)();
    for (const auto& [flow, ask] : {std::pair<const char*, Ask>{"request_flow", &IStoreReview::RequestFlow},
                                    {"review_flow", &IStoreReview::LaunchFlow}}) {
        const auto asking = (Outside::Get().review.*ask)();
        const std::optional<ReviewError> error = asking ? std::optional(co_await *asking) : std::nullopt;
        Message::Publish(InAppReviewMessage(flow, error ? NameOf(*error) : "is_null"));
        // An empty error, left when there was no task to await, also differs from NoError and ends
        // the flow. LaunchFlow is therefore tried only after RequestFlow succeeded.
        if (error != ReviewError::NoError) co_return false;
    }
    co_return true;
}

void InAppReviewController::OnRateResolved(int rating) {
    // Set for a skip too, which leaves alreadyRated false, so the question can return after the
    // cooldown. With a goodRating of 4, a 3 leads to the feedback screen and a 4 to the store.
    status->cooldown = settings->cooldown;
    if (rating < 1) return Resolve(ReviewResolveType::Skipped, rating);
    status->alreadyRated = true;
    if (rating < settings->goodRating) {
        // Nothing is published yet; OnFeedbackResolved reports this number with the result.
        cachedRating = rating;
        return UiManager::Get().ShowUiElement(Screens::RateFeedback, static_cast<IRateAppController*>(this),
                                              {
                                                  .persistent = true,
                                                  .priority = UiPriorities::Rate,
                                                  .condition = [] { return GameStatusBuilder().BuildAsResult(); },
                                              });
    }
    Resolve(ReviewResolveType::GoodRating, rating);
    Start(life, [](CancellationToken) -> Task<> {
        if (!co_await RequestReviewFlow()) Device::Get().openLink(CredentialsConfig::StoreURL());
    });
}

void InAppReviewController::OnFeedbackResolved(bool gaveFeedback) {
    Resolve(gaveFeedback ? ReviewResolveType::BadRatingWithFeedback : ReviewResolveType::BadRating, cachedRating);
}

void InAppReviewController::Resolve(ReviewResolveType type, int rating) {
    shown->alreadyShown = true;
    Message::Publish(AppReviewEvent(type, rating));
}

void RegisterRating(Types& types) {
    types.Add<InAppReviewSettings>();
    utilities::AddClass<InAppReviewController>(types, utilities::ClassID::InAppReviewController);
    utilities::AddClass<InAppReviewStatus>(types, utilities::ClassID::InAppReviewStatus);
    utilities::AddClass<ReviewShownStatus>(types, utilities::ClassID::QuillonInAppReviewStatus);
}

}  // namespace dawn
