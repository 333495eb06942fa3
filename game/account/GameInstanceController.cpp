/*
 * Keeps the account's play time, session count and session state, and creates the features of its
 * entity. SetEntity finds or adds the two saved components, and the other methods reach them
 * through its pointers, so it has to come first. Play time is the saved total plus the period
 * still running in RealTime; going aside, coming back and saving each close that period and start
 * another.
 */
#include "game/account/GameInstanceController.h"

#include "engine/base/Log.h"
#include "engine/frame/Application.h"
#include "engine/text/Format.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/session/UserIdService.h"
#include "framework/time/ServerTimeController.h"
#include "game/account/PersonalAccountController.h"
#include "game/resources/CurrencyStatuses.h"
#include "game/resources/ResourceSkin.h"

namespace dawn {

// ---- what is saved ----

GameInstanceComponent::GameInstanceComponent() : periodStartTime(RealTime::Now()), lastLoadTime(periodStartTime) {}

TimeSpan GameInstanceComponent::TimePlayed() const {
    if (isAside) return totalTimePlayed;
    // With 600 seconds in the total, a period begun at 1000 and the time now 1090, this gives 690.
    // The lower limit of 0 matters when LeaveOut has moved the start beyond now.
    return totalTimePlayed + TimeSpan::FromSeconds(std::max(0.0, RealTime::Now() - periodStartTime));
}

void GameInstanceComponent::SetAside(bool aside) {
    // Has to come before isAside changes, because TimePlayed reads the old value to decide whether
    // the running period counts. Repeating the same state counts nothing twice.
    totalTimePlayed = TimePlayed();
    periodStartTime = RealTime::Now();
    isAside = aside;
}

void GameInstanceComponent::Save(SaveStream& s) {
    const double now = RealTime::Now();
    if (!s.IsLoading()) {
        // A start more than a millisecond ahead of now is logged, but saving goes on and the
        // period counts as 0.
        if (now < periodStartTime - 0.001) {
            LogError(Format("Time: SessionStateComponent, saveTime: {0}, periodStartTime: {1}", now, periodStartTime));
        }
        totalTimePlayed = TimePlayed();
    }
    s(userId, sessionsCount, sessionState, totalTimePlayed);
    // Needed in both directions: after saving, the period is already in the total and would count
    // twice; after loading, a new one begins.
    periodStartTime = now;
    if (!s.IsLoading()) return;
    // The state is read because it is part of the saved data, but a loaded game begins without
    // one.
    sessionState = SessionState::None;
    lastLoadTime = now;
}

void GameTimeComponent::Save(SaveStream& s) {
    s(shift);
    // The limit is 36,500 days, forwards or backwards.
    if (s.IsLoading() && std::abs(shift.TotalDays()) > 100 * 365)
        throw SerializationError("the game was moved on by more than a lifetime");
}

void GameStartTimeSettings::Describe(Fields& fields) {
    // If the day does not exist in the month, such as day 30 in month 2, all three fields go back
    // together, so no mixture of old and new values remains.
    const GameStartTimeSettings before = *this;
    FIELDS(year, month, timeInterval);
    if (!fields.Expect(timeInterval.IsInMonth(year, month), Date::Expected)) *this = before;
}

// ---- sessions ----

void GameInstanceController::SetSessionState(dawn::SessionState state) {
    // Setting the same state again publishes nothing.
    if (component->sessionState == state) return;
    component->sessionState = state;
    PublishChanged(*component, GetEntity());
}

Stream<Unit> GameInstanceController::OnSessionState(dawn::SessionState state, bool notifyCurrent) const {
    // The state is compared when a change arrives, so another published change of this component
    // passes too while the state matches.
    return OnChanged<GameInstanceComponent>(GetEntity(), notifyCurrent)
        .Where([state](const auto& change) { return change.component->sessionState == state; })
        .AsUnit();
}

TimeSpan GameInstanceController::SessionTimePlayed() const {
    // Unlike TimePlayed, this includes time spent aside, unless LeaveOut has taken it out.
    return TimeSpan::FromSeconds(RealTime::Now() - component->lastLoadTime);
}

DateTime GameInstanceController::GameStartTime() const {
    auto* settings = GetEntity().GetStaticComponent<GameStartTimeSettings>();
    // An entity without these settings uses the defaults of the struct.
    return (settings ? *settings : GameStartTimeSettings()).StartTime();
}

void GameInstanceController::LeaveOut(TimeSpan time) {
    // Moving both starts forward shortens what is counted from them: leaving out 30 seconds of a
    // period of 100 leaves 70.
    component->periodStartTime += time.TotalSeconds();
    component->lastLoadTime += time.TotalSeconds();
}

void GameInstanceController::SkipTime(TimeSpan shift) {
    time->shift += shift;
    // The clock is given the sum, not the step: two skips of an hour set a shift of two hours.
    ServicesRegistry::Get<ServerTimeController>()->SetCheatTimeShift(time->shift);
}

// ---- to life ----

void GameInstanceController::SetEntity(Entity& e) {
    MainController::SetEntity(e);
    component = &e.GetOrAddComponent<GameInstanceComponent>();
    time = &e.GetOrAddComponent<GameTimeComponent>();
    // The game may already be in the background here, so the present state is taken before changes
    // are followed.
    component->SetAside(!Application::Get().IsInFront());
    Application::Get().FocusChanges().Subscribe(UntilDisabled(e),
                                                [this](bool isInFront) { component->SetAside(!isInFront); });
    ServicesRegistry::Register<GameInstanceController>(UntilDisabled(e), *this);
    ServicesRegistry::Register<IGameInstance>(UntilDisabled(e), *this);

    auto* settings = e.GetStaticComponent<GameInstanceSettings>();
    // A status that is already there, for instance from a save, is kept; generating another would
    // lose its progress.
    if (!settings || !settings->inAppReview || e.HasInstanceComponent(TypeAliasOf<GameInstanceStatus>())) return;
    auto status = std::make_shared<GameInstanceStatus>();
    status->inAppReview = settings->inAppReview->Generate();
    e.AddInstanceComponent(status);
}

// The question what the player thinks of the game would go on beside that of the next game.
void GameInstanceController::DisableClearEvents() {
    if (auto* status = GetEntity().GetInstanceComponent<GameInstanceStatus>()) status->inAppReview->Destroy();
}

void GameInstanceController::PrimeInitialization() {
    Entity& account = GetEntity();
    // The saved shift reaches the clock before the features are created, so that they start with
    // the shifted time.
    if (auto* clock = ServicesRegistry::Get<ServerTimeController>()) clock->SetCheatTimeShift(time->shift);
    CurrencyProvider::Get().Register(UntilDisabled(account), account.GetOrAddComponent<GlobalCurrencyStatus>());
    CurrencyProvider::Get().Register(UntilDisabled(account), account.GetOrAddComponent<MoreCurrenciesStatus>());
    ResourceSkinProvider::Get().Register(UntilDisabled(account), account.GetStaticComponent<ResourcesSkinSettings>());

    // Later ones may need those before them.
    static constexpr EntityFeature features[] = {
        {"GlobalInAppController"},
        {"CharacterCardCollectionController"},
        {"AdsController"},
        {"CumulativeAdsController"},
        {"GemsFirstPurchaseController"},
        {"ChestMechanicController"},
        {"LocalNotificationsController"},
        {"TimeSkipController"},
        {"JokerCardController"},
        {"PremiumSubscriptionService"},
        {"OneTimeSubscriptionService"},
        {"TimerUpdatingOffersController"},
        {"PersonalAccountController"},
        {"ServerUserController"},
        {"ModuleSkinService"},
        {"SurveyService"},
        {"DrifterMechanic"},
        {"RaidMechanic"},
        {"InventoryService"},
        {"TotemsMechanic"},
        {"SkinableEventService"},
        {"AlchemyService"},
        {"MergeTwoService"},
        {"WallDefenceService"},
        {"RoadChaseService"},
        {"DailyQuestsService"},
        {"WeeklyQuestsService"},
        {"EventGamblingService"},
        {"BattlePassService"},
        {"MiniInventoryController"},
        {"GemsBonusOfferController"},
        {"RollsMechanicController"},
        {"Event7DService"},
    };
    account.CreateFeatures(features);
}

void GameInstanceController::OnAfterCreated() {
    // A new account takes its ID from the service and is in its first session.
    component->userId = UserIdService::Get().UserId();
    component->sessionsCount = 1;
}

void RegisterAccount(Types& types) {
    types.Add<GameInstanceComponent>(5013);
    types.Add<GameTimeComponent>(21150);
    types.Add<GameStartTimeSettings>(20011);
    types.Add<GameInstanceSettings>(45027);
    types.Add<GameInstanceStatus>(45028);
    types.Add<GameInstanceController>(3003, "GameInstance");
    types.Add<LeaderboardBotNameSettings>();
    types.Add<PersonalAccountSettings>(25023);
    types.Add<PersonalAccountStatus>(25024);
    types.Add<PersonalAccountController>(25022);
}

void GameInstanceController::OnAfterLoaded() {
    ++component->sessionsCount;
    // For a loaded account the saved ID wins and the service is brought into line with it, the
    // reverse of a new account.
    if (component->userId != UserIdService::Get().UserId().Get()) UserIdService::Get().UpdateUserId(component->userId);
}

}  // namespace dawn
