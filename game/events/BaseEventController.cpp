/*
 * Carries a timed city event through its life: planned, ready to start, active, waiting for the
 * player to take the rewards, and planned anew. ApplyStatus makes each move, and the timers it
 * starts call it again with the next status. Load builds the event's city on the first visit and
 * registers the services that hold while the player is there; Unload takes them down. Event cash
 * gained meanwhile raises the progress that completes milestones. Times and progress lie in an
 * instance component that is purged when the event finishes, while the statistics are kept.
 */
#include "game/events/BaseEventController.h"

#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "engine/random/Random.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/scenarios/Unasked.h"
#include "framework/session/IGameCycle.h"
#include "game/city/CenterOfflineController.h"
#include "game/city/CityScreenIds.h"
#include "game/events/EventMessages.h"
#include "game/events/EventSkills.h"
#include "game/events/EventStore.h"
#include "game/events/Leaderboard.h"
#include "game/events/Storehouse.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleMessages.h"

namespace dawn {

namespace {

// The features of an event, in the order in which they come. Each is there where the game has it and the event's
// blueprint has its settings.
constexpr EntityFeature PartsOfEvents[] = {
    {"EventSkillController"},
    {"EventStoreController", "EventStoreSettings"},
    {"StashVirodaController", "StashVirodaSettings"},
    {"ChainOfOffersController", "ChainOfOffersSettings"},
    {"EventBlackjackController", "EventBlackjackSettings"},
    {"EventRouletteController", "EventRouletteSettings"},
    {"LeaderboardController", "LeaderboardSettings"},
};

// Analytics number the cities of events from here.
constexpr int FirstAnalyticsNumber = 1001;

// Shows an event's cycle to others without owning the event. It holds a handle, so once the event
// is gone it reports inactive, no time left and no timer.
class EventCycle : public IEventCycle {
public:
    explicit EventCycle(BaseEventController& event) : event(&event) {}
    // In the event's own city nothing else counts.
    bool IsActive() const override {
        return event && (event == BaseEventController::Current() || event->IsVisibleForWidget());
    }
    TimeSpan TimeLeft() const override { return event ? event->TimeLeft() : TimeSpan(); }
    std::shared_ptr<SimpleTimer> ProgressTimer() const override { return event ? event->Timer() : nullptr; }

private:
    Handle<BaseEventController> event;
};

DateTime Now() { return TimeSystem::Get().DateTimeNow(); }

}  // namespace

// ---- milestones ----

MilestoneController::MilestoneController(int eventIndex, int index, const ObjectiveInfo& info, Property<bool>& claimed,
                                         const Property<BigNumber>& collected)
    : eventIndex(eventIndex), index(index), info(info), claimed(claimed) {
    // Worked out anew whenever the collected amount changes. Reaching the requirement exactly is
    // enough. The references to info and collected are kept, so both must outlive this controller.
    isCompleted.Follow(life, [&info, &collected] { return info.requirement.amount <= collected.Get(); }, collected);
}

bool MilestoneController::CanClaim() const {
    // Answers two cases at once: without a reward it is false, and with a reward that is no
    // currency it is true wherever the player is.
    if (!HasReward() || !info.reward.IsCurrency()) return HasReward();
    // In the city of another event, the stores are that one's.
    const BaseEventController* here = BaseEventController::Current();
    // Currency types from 70 to 79 belong to events. Such a reward of event 2 can be claimed only
    // in the city of event 2, not in that of event 3 and not outside the events' cities.
    const bool isOfEvents = IsBetween(info.reward.type, 70, 79);
    return Data(info.reward.type) && (!isOfEvents || (here && here->Index() == eventIndex));
}

void MilestoneController::Claim() {
    if (!CanClaim()) return;
    // The flag is a reference to the one in the event's instance, so it is set there, and before
    // the reward is handed out.
    claimed = true;
    const auto reward = info.reward.CreateReward();
    reward->Claim();
    reward->OnAfterClaimed();
}

// ---- all events ----

BaseEventController::BaseEventController() = default;
BaseEventController::~BaseEventController() = default;

// Leaves out events of other classes and those whose handle is empty. Without an events mode the
// list is empty.
std::vector<BaseEventController*> BaseEventController::All() {
    std::vector<BaseEventController*> all;
    const EventsMode* mode = EventsMode::Get();
    for (const auto& event : mode ? mode->Events() : std::vector<Handle<IEventController>>()) {
        if (auto* known = dynamic_cast<BaseEventController*>(event.Get())) all.push_back(known);
    }
    return all;
}

Found<BaseEventController> BaseEventController::Find(EventID id) {
    const EventsMode* mode = EventsMode::Get();
    return mode ? dynamic_cast<BaseEventController*>(mode->GetEvent(static_cast<int>(id))) : nullptr;
}

Found<BaseEventController> BaseEventController::Current() {
    const EventsMode* mode = EventsMode::Get();
    return mode ? dynamic_cast<BaseEventController*>(mode->CurrentEvent()) : nullptr;
}

// ---- coming to life ----

void BaseEventController::SetEntity(Entity& e) {
    IEventController::SetEntity(e);
    settings = &e.Settings<EventSettingsComponent>();
    objectives = &e.Settings<EventObjectivesSettings>();
    timeSettings = &e.Settings<EventTimeSettings>();
    // Checked before any component or feature is added, so a blueprint without a city or scene is
    // refused with nothing of the event set up on the entity.
    const EntityBuilder* city = EntityBuilder::Find(settings->centerConfig);
    if (!city || Assets::Get().IsMissing(settings->sceneName)) {
        const std::string problem = city ? "there is no scene \"" + settings->sceneName + "\"" : "it has no city";
        throw UnusableBlueprint(Assets::Get().ReportAbout(e.Blueprint()->Name(), problem));
    }
    CenterController::Require(*city);
    instance = &e.GetOrAddComponent<EventInstanceComponent>();
    statistics = &e.GetOrAddComponent<EventStatisticsComponent>();
    // Being ready to start counts as active, too. Once the event waits for completion this turns
    // false, although its rewards are still to be taken.
    isActive.Follow(
        UntilDisabled(e), [this] { return Status() == EventStatus::ReadyToStart || Status() == EventStatus::Active; },
        Status());
    e.CreateFeatures(PartsOfEvents);
}

void BaseEventController::PrimeInitialization() {
    IEventController::PrimeInitialization();
    // The city of an event that was on when the game was saved.
    const auto cities =
        DimensionsUtility::GetDimension(EventDimension()).GetEntitiesByType(TypeNamed("CenterController"));
    if (!cities.empty()) TakeCenter(*cities.front());
    CreateMilestoneControllers();
}

Task<bool> BaseEventController::Initialize(CancellationToken cancel) {
    const bool isReady = co_await IEventController::Initialize(cancel);
    // Only a city restored from a save is here already. One that is created later is initialized
    // by Load.
    if (center) {
        co_await center->Initialize(cancel);
        center->ShowWelcomeBack();
    }
    UiManager::Get().OnAfterHide().Subscribe(UntilDisabled(GetEntity()), [this](const Handle<UIElementBase>& hidden) {
        if (hidden && hidden->Type() == Screens::WelcomeBack) InviteAfterLongAbsence();
    });
    co_return isReady;
}

void BaseEventController::Disable() {
    // Reports and the status timer call back into this object, so both stop before the base class
    // is disabled.
    StopSendReports();
    PurgeTimer();
    IEventController::Disable();
}

std::vector<IEventPart*> BaseEventController::Parts() const {
    return GetEntity().GetControllersExceptMain<IEventPart>();
}
EventSkillController* BaseEventController::SkillController() const {
    return GetEntity().GetExistingController<EventSkillController>();
}
EventStoreController* BaseEventController::StoreController() const {
    return GetEntity().GetExistingController<EventStoreController>();
}

// Read from the city's blueprint, so the settings are available even when the city itself has not
// been created.
const CenterCommonSettings& BaseEventController::CenterSettings() const {
    const EntityBuilder* city = EntityBuilder::Find(settings->centerConfig);
    if (!city) throw InvalidOperation(GetEntity().ToString() + " has no city");
    return city->Settings<CenterCommonSettings>();
}

// ---- the status ----

DateTime BaseEventController::LastEventFinishDate() const {
    // Counted back from the planned finish: with a finish on day 10 and an interval of 7 days,
    // this is day 3. The timer of the scheduled status runs from here.
    return instance->finishTime - timeSettings->EventInterval();
}

std::unique_ptr<IEventCycle> BaseEventController::GetEventCycle() { return std::make_unique<EventCycle>(*this); }

void BaseEventController::CalculateNextEventInterval(bool skipActiveEvent) {
    const EventWindow next = timeSettings->NextWindow(Now(), skipActiveEvent);
    // The number goes to the statistics, which outlast the event. The times go to the instance, so
    // they must be written after it has been purged.
    statistics->eventAbsoluteIndex = next.number;
    instance->startTime = next.start;
    instance->finishTime = next.finish;
}

// The event was planned by a clock that was ahead. Whoever has completed one waits for the next, and no longer.
bool BaseEventController::IsPlannedTooLate() const {
    // With weekly windows that finish on days 7 and 14, on day 3 the window after the current one
    // finishes on day 14. A plan up to day 14 is accepted, one up to day 21 is too late.
    return instance->finishTime > timeSettings->NextWindow(Now(), true).finish;
}

void BaseEventController::PurgeTimer() {
    if (timer) timer->Cancel();
    timer = nullptr;
}

// There is one status timer at a time: the old one is cancelled before the new one starts.
void BaseEventController::StartStatusTimer(DateTime start, DateTime finish, EventStatus next) {
    PurgeTimer();
    timer = TimeSystem::Get().AddTimer(statusTime, start, finish, [this, next] { ApplyStatus(next); });
}

void BaseEventController::SetStatus(EventStatus status) {
    // What was earned before the end counts, also when the player takes it later.
    const bool ends = status == EventStatus::WaitingForComplete && Status() != status;
    const auto* offline =
        ends && center ? center->GetEntity().GetExistingController<CenterOfflineController>() : nullptr;
    const BigNumber untaken = offline ? offline->Untaken(Currency::EventCash) : BigNumber();
    // Added while the old status still stands, so milestones reached by this cash are announced
    // before listeners see the event end.
    if (untaken > 0) CountEarned(untaken);
    instance->eventStatus = status;
}

// Every entry drops the running timer first. A status that moves on by time starts its own;
// waiting for completion starts none, as the player decides when that ends.
void BaseEventController::ApplyStatus(EventStatus status) {
    PurgeTimer();
    switch (status) {
        case EventStatus::None:
        case EventStatus::Finished: return ApplyFinishStatus(false);
        case EventStatus::Scheduled:
            // Planning again takes the nearest window, which is not too late by this measure, so
            // the way through the finished status leads back here without going round in circles.
            if (IsPlannedTooLate()) return ApplyFinishStatus(false);
            StartStatusTimer(LastEventFinishDate(), instance->startTime, EventStatus::ReadyToStart);
            return SetStatus(status);
        case EventStatus::ReadyToStart:
            if (IsPlannedTooLate()) return ApplyFinishStatus(false);
            Message::Publish(EventStartTimerMessage{ID()});
            // An event that the player never started goes straight to finished when its window
            // closes, without a stage for claiming.
            StartStatusTimer(instance->startTime, instance->finishTime, EventStatus::Finished);
            return SetStatus(status);
        case EventStatus::Active:
            // An event under way is not thrown away for a wrong plan. It ends at once, and the
            // player can still take what was earned.
            if (IsPlannedTooLate()) return ApplyStatus(EventStatus::WaitingForComplete);
            StartStatusTimer(ActiveEventStartDate(), ActiveEventFinishDate(), EventStatus::WaitingForComplete);
            // Comes after the timer, because the first report is sent immediately and takes the
            // elapsed time from it.
            StartSendReports();
            return SetStatus(status);
        case EventStatus::WaitingForComplete:
            OnEventWaitingToComplete();
            SetStatus(status);
            StopSendReports();
            return OnWindowClosed();
    }
    throw ArgumentOutOfRange("status");
}

void BaseEventController::ApplyFinishStatus(bool skipActiveEvent) {
    // Purging comes first because it wipes the instance, and the new window is then written into
    // it. The finished status is only passed through: scheduled or ready to start follows at once.
    PurgeEntireEvent();
    StopSendReports();
    SetStatus(EventStatus::Finished);
    CalculateNextEventInterval(skipActiveEvent);
    // A window that starts exactly now is ready, not scheduled.
    ApplyStatus(Now() < instance->startTime ? EventStatus::Scheduled : EventStatus::ReadyToStart);
}

void BaseEventController::OnStatusApplied() {
    for (IEventPart* part : Parts()) part->OnStatusApplied();
}

void BaseEventController::OnWindowClosed() {
    SendProgressToReport(true);
    // Only a player who is in this event's city is told that it is over. The subscription waits
    // for the game to be in play and is dropped when the city is unloaded.
    if (Current() != this) return;
    ServicesRegistry::Get<IGameInstance>()
        ->OnSessionState(SessionState::InGame, true)
        .First()
        .Subscribe(whileLoaded, [this] {
            UiManager::Get().ShowUiElement(UiElementInfo::Named(settings->eventOverElement), this,
                                           {.force = true, .persistent = true});
        });
}

void BaseEventController::PurgeEntireEvent() {
    PurgeTimer();
    instance->Purge();
    milestonesCompleted = 0;
    // The parts hear of the end while the city is still there. The city is then disabled and let
    // go before its dimension is purged.
    for (IEventPart* part : Parts()) part->OnEventFinished();
    if (center) center->Disable();
    center = nullptr;
    DimensionsUtility::GetDimension(EventDimension()).Purge();
}

// ---- who sees it ----

bool BaseEventController::IsOpenWithin(TimeSpan time) const {
    if (!IsVisible() || IsLocked()) return false;
    // Asks whether the middle of the window that is open half a window from now, or comes next,
    // lies within the given time. Take windows of 4 days from day 0 and day 7, and a time of 3
    // days. On day 1 the middle is day 2, before day 4: true. On day 3 the first window has too
    // little left, and the middle of the next is day 9, after day 6: false.
    const EventWindow any = timeSettings->NextWindow(Now(), false);
    const TimeSpan half = (any.finish - any.start) / 2;
    return timeSettings->NextWindow(Now() + half, false).start + half <= Now() + time;
}

bool BaseEventController::IsVisible() const {
    const BaseEventController* required =
        settings->needCompleteEvent ? At(settings->requiredCompleteEventIndex) : nullptr;
    if (required && required->Status() != EventStatus::WaitingForComplete &&
        required->Status() != EventStatus::Finished)
        return false;
    // The farthest city counts, not the one the player is in, so visiting an earlier city does not
    // hide the event.
    return ICenter::Current() && ICenter::Current()->Farthest().Index() >= settings->minCenterLevel;
}

// In the city that opens it, it may wait for a module, also while the player is elsewhere.
static const Entity* FindModuleAtHome(RefContext place) {
    return ICenter::Current() ? GetRef(ICenter::Current()->Farthest().CenterEntity(), place) : nullptr;
}

bool BaseEventController::IsLocked() const {
    const Entity* module = FindModuleAtHome(settings->requiredBuiltModule);
    // The module holds the event back only while the farthest city is the one that opens it. A
    // player who is further on finds it unlocked, built or not.
    if (!module || ICenter::Current()->Farthest().Index() != settings->minCenterLevel) return false;
    const auto* built = module->GetInstanceComponent<ModuleStatus>();
    // A module without a status component counts as not built.
    return !built || built->level < 1;
}

std::string BaseEventController::LockedBy() const {
    const Entity* module = FindModuleAtHome(settings->requiredBuiltModule);
    const auto* common = module ? module->GetStaticComponent<ModuleCommonSettings>() : nullptr;
    return common ? common->Name(*module) : "";
}

bool BaseEventController::IsVisibleForWidget() const { return IsVisible() && !IsLocked() && isActive; }

Stream<EventStatus> BaseEventController::UpdateStatusObservable() const {
    // Whether it is locked is looked at once, on the call. If so, the building of any module
    // repeats the present status, so that listeners ask again whether the event is open.
    if (!IsLocked()) return Status().Stream();
    return Merge(Status().Stream(), Message::Receive<ModuleBuiltMessage>().Select(
                                        [this](const ModuleBuiltMessage&) { return Status().Get(); }));
}

void BaseEventController::PlayScenario(AssetId scenario, AuxiliaryTutorialType id) {
    auto* tutorial = ServicesRegistry::Get<Tutorial>();
    if (!tutorial || tutorial->IsScenarioCompletedOrRunning(id)) return;
    Entity* entity = tutorial->CreateScenarioEntity(DimensionsUtility::GetDimension(DimensionName::GameTemp), scenario);
    // Nobody waits for the scenario; it runs on by itself.
    if (entity) (void)entity->MainController()->Initialize();
}

void BaseEventController::LookAt(Lifetime& showing) {
    isLookedAt = true;
    // Runs when the showing ends. It goes through a handle because the event may be gone by then.
    showing.Add(Subscription([event = Handle(this)] {
        if (event) event->isLookedAt = false;
    }));
}

const ResourceSkin* BaseEventController::ShownChips() const {
    // Inside an event's city only that event shows its chips. Elsewhere it is the event whose
    // screen is being looked at.
    const bool isShown = Current() ? Current() == this : isLookedAt;
    return isShown ? settings->chipsResource.Get() : nullptr;
}

// Asking can have an effect: if the welcome from another city is still due, it is started and the
// answer is false. Once it runs or is completed, the answer is true.
bool BaseEventController::ShouldOpenEventScreen() {
    if (!isActive) return false;
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    if (!settings->hasWelcomeFromOtherCity || !tutorial || ServicesRegistry::Get<IGameCycle>()->SkipScenarios())
        return true;
    if (tutorial->IsScenarioCompletedOrRunning(settings->welcomeFromOtherCityId)) return true;
    PlayScenario(settings->welcomeFromOtherCity, settings->welcomeFromOtherCityId);
    return false;
}

bool BaseEventController::ShouldOpenAfterWelcomeBackScreen() const {
    const auto* offline = center ? center->GetEntity().GetExistingController<CenterOfflineController>() : nullptr;
    return Status() == EventStatus::Active && offline && offline->AwayTimeNow() > offline->OfflineLimit();
}

// Every event hears the welcome screen close. Only the first that qualifies goes on, so several
// events do not all open their screens, and inside an event's city none does.
void BaseEventController::InviteAfterLongAbsence() {
    const auto events = All();
    const auto first = std::ranges::find_if(events, &BaseEventController::ShouldOpenAfterWelcomeBackScreen);
    if (Current() || first == events.end() || *first != this) return;
    ShowUnasked(EventScreen(), EventInfoScreenArgs{index, EventInfoScreenAnimation::HighlightButtons},
                {.priority = ReminderPriorities::Event, .cancel = CancellationToken(UntilDisabled(GetEntity()))});
}

// ---- how far the player is ----

void BaseEventController::CreateMilestoneControllers() {
    milestones.clear();
    int reached = 0;
    const std::vector<ObjectiveInfo>& all = EventMilestones();
    for (size_t i = 0; i < all.size(); ++i) {
        milestones.push_back(std::make_shared<MilestoneController>(index, static_cast<int>(i), all[i],
                                                                   instance->MilestoneClaimed(i), EventProgress()));
        // Milestones that were reached before are counted quietly here. Going through
        // SetMilestonesCompleted would announce them again.
        reached += milestones.back()->IsCompleted();
    }
    milestonesCompleted = reached;
}

const ObjectiveInfo* BaseEventController::CurrentObjective() const {
    const auto& all = EventMilestones();
    // The first objective in the list that asks for more than the progress. With 100 and 250 and a
    // progress of 100, it is the one of 250; when all are reached there is none.
    const auto next = std::ranges::find_if(
        all, [this](const ObjectiveInfo& one) { return one.requirement.amount > EventProgress().Get(); });
    return next == all.end() ? nullptr : &*next;
}

Subscription BaseEventController::GetMilestoneReachedSubscription(Lifetime& counting) {
    // Only gains count, so spending never lowers the progress: earning 50 and spending 30 adds 50.
    // After the end, cash no longer counts.
    return Data(Currency::EventCash)->OnValueChangedByDelta().Subscribe(counting, [this](BigNumber delta) {
        if (delta > 0 && Status() != EventStatus::WaitingForComplete) CountEarned(delta);
    });
}

void BaseEventController::CountEarned(BigNumber amount) {
    // The progress is written first, because the milestones follow it and are counted right after.
    instance->resourceCollected = EventProgress().Get() + amount;
    SetMilestonesCompleted(
        static_cast<int>(std::ranges::count_if(milestones, [](const auto& one) { return one->IsCompleted().Get(); })));
}

void BaseEventController::SetMilestonesCompleted(int reached) {
    // The number only rises here. A leap from 1 to 3 sends a single message with 3.
    if (milestonesCompleted >= reached) return;
    milestonesCompleted = reached;
    Message::Publish(EventMilestoneReachedMessage(ID(), index, reached, TimeLeft().Hours()));
}

// ---- the end ----

void BaseEventController::OnUserReadyToClaimRewards() {
    // Withdraws an offer still waiting from an earlier call, so that two do not queue up.
    // Completing the event does the same.
    offering.Renew();
    // A screen that is open already shows the rewards by itself, or those of another event.
    UiManager::Get().ShowUiElement(EventScreen(), EventInfoScreenArgs{index},
                                   {.persistent = true,
                                    .priority = UiPriorities::Highest,
                                    .condition = [this] { return !UiManager::Get().IsShowing(EventScreen()); },
                                    .cancel = CancellationToken(offering)});
}

// Creates the rewards without claiming them; ClaimAndComplete does that once the event has been
// closed.
Rewards BaseEventController::ClaimRewards() {
    Rewards rewards;
    for (const auto& milestone : milestones) {
        if (milestone->CanClaim()) rewards.push_back(milestone->info.reward.CreateReward(true));
    }
    return rewards;
}

LeaderboardController* BaseEventController::Leaderboard() const {
    return GetEntity().GetExistingController<LeaderboardController>();
}

// Zero means no place: there is no leaderboard, or it has not loaded. The standings are brought up
// to date before they are read.
int BaseEventController::PlayerPlace() const {
    LeaderboardController* table = Leaderboard();
    if (!table) return 0;
    table->RecalculateUnitProgress();
    return table->Loaded() ? table->Player().place.Get() : 0;
}

std::vector<RewardInfo> BaseEventController::RewardsOfPlace(int place) const {
    const LeaderboardController* table = Leaderboard();
    return table && place > 0 ? table->GetReward(place) : std::vector<RewardInfo>();
}

Rewards BaseEventController::ClaimAndComplete() {
    // Completing purges the city, so it is refused while the player is in it. A second call finds
    // another status and gives nothing.
    if (Status() != EventStatus::WaitingForComplete || Current() == this) return {};
    // The rewards are gathered before the event is completed, as that wipes the progress and
    // resets the parts they are worked out from.
    Rewards rewards = ClaimRewards();
    const size_t ofMilestones = rewards.size();
    for (const RewardInfo& reward : RewardsOfPlace(PlayerPlace())) rewards.push_back(reward.CreateReward(true));
    OnUserCompletedEvent();
    for (size_t i = 0; i < rewards.size(); ++i) {
        // Each reward is guarded by itself, so one that fails does not cost the player the others.
        // With three from milestones and two from the leaderboard, numbers 0 to 2 take the plain
        // context and 3 and 4 the leaderboard's.
        Guarded("event reward", [&] {
            rewards[i]->Claim(i < ofMilestones ? CurrencyAddContext() : CurrencyAddContext("lte_leaderboard"));
        });
    }
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    return rewards;
}

void BaseEventController::OnUserCompletedEvent() {
    if (Status() != EventStatus::WaitingForComplete) return;
    offering.Renew();
    // Sent before the status changes, while place and progress are still there.
    SendFinishAnalytics();
    ++statistics->eventsCompleted;
    ApplyStatus(EventStatus::Finished);
}

void BaseEventController::SendFinishAnalytics() {
    const int place = PlayerPlace();
    Message::Publish(EventFinishedMessage(place, place > 0 ? EventProgress().Get() : BigNumber(), ID()));
}

void BaseEventController::StartSendReports() {
    StopSendReports();
    SendProgressToReport(false);
    Frame::Get().Every(reporting, settings->secondsBetweenReports, [this] { SendProgressToReport(false); });
}

void BaseEventController::SendProgressToReport(bool finish) {
    if (!settings->enableProgressReport) return;
    // At the end the status timer is already gone, so the whole length of the window is reported
    // instead.
    const TimeSpan elapsed = finish  ? instance->finishTime - instance->startTime
                             : timer ? timer->TimeElapsed()
                                     : TimeSpan();
    const int seconds = ToInt(elapsed.TotalSeconds());
    // A report for the same second as the last one is left out.
    if (std::exchange(previousSecondsSinceStart, seconds) == seconds) return;
    Message::Publish(EventProgressMessage(seconds, EventProgress()));
}

// ---- its city ----

void BaseEventController::TakeCenter(Entity& city) {
    center = city.MainController<CenterController>();
    if (!center) throw InvalidCast(city.ToString() + " is no city");
    // Event 2 gets the analytics number 1003.
    center->SetIndex(index, index + FirstAnalyticsNumber);
}

std::unique_ptr<IBalanceModifierService> BaseEventController::CreateBalanceModifier() const {
    return std::make_unique<EventSkillsBalanceModifierService>();
}

Task<> BaseEventController::Load() {
    whileLoaded.Renew();
    // Runs once for each event. A city that was saved, or was loaded before, keeps its state, and
    // neither its tutorials nor the start of the parts is repeated.
    if (!center) {
        Dimension& dimension = DimensionsUtility::GetDimension(EventDimension());
        Entity* city = dimension.CreateEntity(settings->centerConfig);
        if (!city) throw InvalidOperation(GetEntity().ToString() + " has no city");
        if (auto* tutorial = ServicesRegistry::Get<Tutorial>();
            tutorial && !ServicesRegistry::Get<IGameCycle>()->SkipScenarios()) {
            // The introduction is for a player who has not completed this event yet; the repeated
            // tutorials are for those who have.
            const bool isFirst = EventsCompleted() < 1;
            if (isFirst && settings->welcomeTutorial)
                tutorial->CreateScenariosEntities(dimension, {settings->welcomeTutorial});
            tutorial->CreateScenariosEntities(dimension, settings->oneShotTutorials);
            if (!isFirst) tutorial->CreateScenariosEntities(dimension, settings->repeatedTutorials);
        }
        statistics->everLoaded = true;
        instance->activatedTime = Now();
        TakeCenter(*city);
        co_await center->Initialize();
        for (IEventPart* part : Parts()) part->OnEventStarted();
    }
    // The parts, the balance and the currencies are prepared before the city loads, so that they
    // are in place for it.
    for (IEventPart* part : Parts()) part->BeforeLoad(whileLoaded);
    balanceModifier = CreateBalanceModifier();
    ServicesRegistry::Register<IBalanceModifierService>(whileLoaded, *balanceModifier);
    CurrencyProvider::Get().Register(whileLoaded, center->GetEntity().GetOrAddComponent<EventCurrencyStatus>());
    CurrencyIncomeProvider::Get().Register(whileLoaded, *this);
    co_await center->Load();
    // Subscribed after the city has loaded, so changes of cash during its loading do not count as
    // earned. What the parts change in their own loading does.
    GetMilestoneReachedSubscription(counting);
    for (IEventPart* part : Parts()) part->Load();
}

void BaseEventController::Unload() {
    StopSendReports();
    // Counting stops first, so nothing that happens while the parts and the city unload adds to
    // the progress.
    counting.Renew();
    auto parts = Parts();
    // The parts unload in the opposite order to their loading, and before the city.
    std::ranges::reverse(parts);
    for (IEventPart* part : parts) part->Unload();
    if (center) center->Unload();
    // Ends the registration of the balance modifier, which refers to the object, before that
    // object is destroyed.
    whileLoaded.Renew();
    balanceModifier.reset();
    // From here on no timer moves the status; that takes a new call of ApplyStatus.
    PurgeTimer();
}

void BaseEventController::OnRelocated() { Message::Publish(EventRelocationMessage{ID()}); }

bool BaseEventController::Get(Currency id, CurrencyIncomeInfo& value) {
    // The value is emptied even for a currency that is not the event's, so a caller never sees old
    // numbers.
    value = {};
    if (!center || (id != Currency::EventCash && id != Currency::EventLevelResource)) return false;
    center->Get(id, value);
    const auto* storehouse = id == Currency::EventCash ? StorehouseModuleController::Current() : nullptr;
    if (!storehouse) return true;
    const BigNumber sold = storehouse->Income();
    // What the storehouse sells comes on top of the city's event cash, in all three figures alike.
    for (BigNumber* income : {&value.income, &value.maxIncome, &value.maxAvailableIncome}) *income += sold;
    return true;
}

bool BaseEventController::TryToDoubleProc() const {
    const auto* skills = ServicesRegistry::Get<IEventSkillController>();
    // The chance is in percent: 25 compares the draw with 0.25. Without the skills there is no
    // doubling.
    return skills && Random::Engine().Float() < skills->LuckyChance() / 100;
}

}  // namespace dawn
