/*
 * Controls a timed event in which the player builds a temporary city at a chosen difficulty.
 * Designers' settings are read through const pointers, while progress lives in saved components on
 * the event's entity. Load activates the mutators and, for a new run, calls StartRun; from then on
 * production income drives the milestones. Reaching enough of them sets the status to
 * WaitingForComplete, and OnEventWaitingToComplete turns the result into a delayed final reward.
 * PurgeEntireEvent clears the run, and CalculateNextEventInterval fits the next one around that
 * reward. The balance modifier at the end reads difficulty and effects from the controller.
 */
#include "game/roguelite/RogueliteEvent.h"

#include "engine/frame/Frame.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/entities/EntityRx.h"
#include "framework/session/IGameCycle.h"
#include "framework/session/IGameInstance.h"
#include "framework/time/SavedMoments.h"
#include "framework/ui/UiManager.h"
#include "game/events/EventMessages.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/Places.h"
#include "game/roguelite/RogueliteMessages.h"
#include "game/roguelite/RogueliteScreenIds.h"

namespace dawn {

namespace {

DateTime Now() { return TimeSystem::Get().DateTimeNow(); }

// Shows the controller's cycle through the general interface. While runs are paused, GetCycleTime
// gives the pause itself, so TimeLeft then counts down to the next start instead of to an end.
// Both this and IsActive ask the controller anew at each call, but a timer from ProgressTimer
// keeps the start and finish it was made with.
class RogueliteEventCycle : public IEventCycle {
public:
    explicit RogueliteEventCycle(RogueliteEventController& run) : run(&run) {}
    bool IsActive() const override { return run && run->GetCycleTime().Active; }
    TimeSpan TimeLeft() const override {
        return run ? std::max(run->GetCycleTime().Finish - Now(), TimeSpan()) : TimeSpan();
    }
    std::shared_ptr<SimpleTimer> ProgressTimer() const override {
        if (!run) return nullptr;
        const CycleTimeInfo cycle = run->GetCycleTime();
        return std::make_shared<SimpleTimer>(cycle.Start, cycle.Finish);
    }

private:
    Handle<RogueliteEventController> run;
};

}  // namespace

// ---- what designers set ----

void DifficultyInfo::FinalRewards::Describe(Fields& fields) {
    FIELD(minMilestoneIndex, AtLeast(0));
    FIELDS(rewardType, rewards);
}

void DifficultyInfo::Describe(Fields& fields) {
    FIELDS(name, icon);
    FIELD(milestonesCountForCompletion, AtLeast(1));
    FIELDS(resourceCostMultiplier);
    // Both configs are required because ActiveMutators and CacheCards dereference them without a
    // check.
    FIELD(mutatorsConfig, Required());
    FIELD(cardsConfig, Required());
    FIELD(milestones, AtLeast(1));
    FIELD(finalRewards, AtLeast(1));
}

// Walks from the best entry to the worst, so finalRewards has to be sorted by rising
// minMilestoneIndex. The comparison is strict: with minimums 0, 4 and 8, a count of 8 still gives
// the entry of 4, and 9 gives the entry of 8. A count of 0 exceeds none of them and falls through
// to Bronze.
FinalRewardType DifficultyInfo::GetRewardForMilestone(int currentMilestone) const {
    for (auto reward = finalRewards.rbegin(); reward != finalRewards.rend(); ++reward) {
        if (reward->minMilestoneIndex < currentMilestone) return reward->rewardType;
    }
    return FinalRewardType::Bronze;
}

const DifficultyInfo::FinalRewards* DifficultyInfo::GetFinalRewards(FinalRewardType type) const {
    const auto found = std::ranges::find(finalRewards, type, &FinalRewards::rewardType);
    return found == finalRewards.end() ? nullptr : &*found;
}

void RogueliteEventSettings::Describe(Fields& fields) {
    FIELD(durationInMinutes, AtLeast(1));
    FIELD(durationWaitFinalRewardInHour, AtLeast(0));
    FIELDS(afterFirstCompletionTutorial, afterFirstCompletionTutorialId);
}

// ---- what is saved ----

void RogueliteDifficultyStatus::Save(SaveStream& s) {
    s(latestCompletedDifficulty, selectedDifficulty);
    // Saves from before this version leave both fields at their defaults, -1 and 0. New fields
    // need such a check too, as the stream is read in the order in which it was written.
    if (s.Since(1300)) s(lastPlayedDifficulty, lastPlayedDifficultyMilestoneProgress);
}

void RogueliteEventStatus::Save(SaveStream& s) {
    s(lastFinishedTime, runDurationInMinutes, runStarted, resourceCollected, rewards);
    if (s.Since(2200)) s(eventCashCollected);
    else needMigrateTime = runStarted;
}

RewardInfo RogueliteReward::AsRewardInfo() const {
    if (type == Type::Wheels) return RewardInfo::AbsoluteResource(Currency::CardStarLevelResource, amount, false);
    return RewardInfo::Card(type == Type::EpicCards ? CardRarity::Epic : CardRarity::Rare, amount.AsInt(), false);
}

// ---- coming to life ----

Found<RogueliteEventController> RogueliteEventController::Get() {
    return As<RogueliteEventController>(Find(EventID::Roguelite));
}

// Collects settings and saved components first, then lets the base class take the entity, and only
// then asks for the two controllers. hasAlert comes last because its condition reads finalReward
// through IsRaftHome. The technology, equipment and skill store pointers stay null until
// PrimeInitialization.
void RogueliteEventController::SetEntity(Entity& e) {
    settings = &e.Settings<RogueliteEventSettings>();
    difficultySettings = &e.Settings<RogueliteDifficultySettings>();
    status = &e.GetOrAddComponent<RogueliteEventStatus>();
    difficultyStatus = &e.GetOrAddComponent<RogueliteDifficultyStatus>();
    cardsStatus = &e.GetOrAddComponent<RogueliteCardsStatus>();
    BaseEventController::SetEntity(e);
    gambling = &e.GetOrCreateController<RogueliteGamblingController>();
    finalReward = &e.GetOrCreateController<RogueliteFinalRewardController>();
    hasAlert.Follow(
        UntilDisabled(e), [this] { return IsActive() || IsRaftHome(); }, IsActive(), finalReward->FinalRewardStatus());
}

void RogueliteEventController::PrimeInitialization() {
    technologies = &GetEntity().GetOrCreateController<RogueliteTechnologyController>();
    equipment = &GetEntity().GetOrCreateController<RogueliteStoreEquipmentController>();
    skillStore = &GetEntity().GetOrCreateController<RogueliteSkillStore>();
    LimitPast(instance->activatedTime);
    LimitPast(status->lastFinishedTime);
    // The exchange clears the flag, so the conversion happens once. With a duration of 30 minutes,
    // a run activated 10 minutes ago is activated again now and gets its full 30 minutes, while
    // one activated 40 minutes ago keeps its time and is already over.
    if (std::exchange(status->needMigrateTime, false)) {
        if (instance->activatedTime + TimeSpan::FromMinutes(settings->durationInMinutes) > Now())
            instance->activatedTime = Now();
        status->runDurationInMinutes = settings->durationInMinutes;
    }
    if (std::exchange(status->needTryResetActiveState, false) && Status() == EventStatus::Active) InterruptEvent(false);
    // A clock that was ahead has planned the next run too late.
    if (Status() == EventStatus::Scheduled) CalculateNextEventInterval(false);
    BaseEventController::PrimeInitialization();
}

// ---- difficulties ----

const DifficultyInfo& RogueliteEventController::Difficulty(int number) const {
    // Clamping lets callers pass -1, the value for "none yet", and get the first difficulty. It
    // relies on the settings holding at least one option, since an empty list would leave no valid
    // index.
    return Difficulties()[static_cast<size_t>(std::clamp(number, 0, static_cast<int>(Difficulties().size()) - 1))];
}

// If the latest completed number is 2, then 0 to 2 are available and 4 is not. Number 3 is
// available unless 2 was also the last one played and its final reward is still there. With
// nothing completed the latest number is -1, which makes 0 the next one.
bool RogueliteEventController::IsAvailable(int difficulty) const {
    const int completed = LatestCompletedDifficultyIndex();
    if (difficulty != completed + 1) return difficulty <= completed;
    // The next one opens with the reward of the one before.
    return completed != difficultyStatus->lastPlayedDifficulty || !finalReward->GetRewardForDifficulty(completed);
}

void RogueliteEventController::SetDifficulty(int difficulty) {
    if (Status() != EventStatus::ReadyToStart) return;
    difficultyStatus->selectedDifficulty = difficultyStatus->lastPlayedDifficulty = difficulty;
    difficultyStatus->lastPlayedDifficultyMilestoneProgress = 0;
    // The milestones come from CurrentDifficulty, so the controllers are built after
    // selectedDifficulty has changed. The cards follow for the same reason.
    CreateMilestoneControllers();
    CacheCards();
}

// Those who began a run see it through, whoever joins at home meanwhile.
void RogueliteEventController::CacheCards() {
    // An empty set is filled even in the middle of a run, since there is no earlier choice to
    // preserve.
    if (!status->runStarted || cardsStatus->cachedSet.IsEmpty()) cardsStatus->Cache(*CurrentDifficulty().cardsConfig);
}

std::vector<const RogueliteMutatorConfig*> RogueliteEventController::ActiveMutators(
    const DifficultyInfo& difficulty) const {
    return difficulty.mutatorsConfig->All();
}

// Estimates the length for any difficulty without touching the saved run: 30 minutes with mutators
// of +10 and -5 give 35. The length of the actual run is kept in runDurationInMinutes.
int RogueliteEventController::ApproximateInstanceDurationInMinutes(const DifficultyInfo& difficulty) const {
    int minutes = settings->durationInMinutes;
    for (const auto* mutator : ActiveMutators(difficulty)) minutes += mutator->MinutesDelta();
    return minutes;
}

// ---- its city ----

Task<> RogueliteEventController::Load() {
    // Load can happen several times in one run, so the old subscriptions are ended and the effects
    // emptied first; otherwise handlers would fire twice and mutators would add up. Effects and
    // cards are ready before the base class loads the city, which may already ask for them.
    inCity.Renew();
    effects = {};
    for (const auto* mutator : ActiveMutators(CurrentDifficulty())) mutator->Activate(effects);
    CacheCards();
    co_await BaseEventController::Load();
    if (auto* heroes = RogueliteCardCollectionController::Current()) heroes->TakeLevelsOfAccount();
    // Coming back to a run under way skips this, so its duration, skills and starting technologies
    // are not set up again.
    if (!status->runStarted) StartRun();
    technologies->ActivateOpenCenterTechnologies();
    technologies->OnTechnologyUpgraded().Subscribe(inCity, [this] { technologies->ActivateOpenCenterTechnologies(); });
    // Counts gains and ignores spending: changes of +50, -20 and +10 add 60.
    Data(Currency::RogueliteBuildingResource)->OnValueChangedByDelta().Subscribe(inCity, [this](BigNumber delta) {
        if (delta > 0) status->resourceCollected += delta;
    });
    // The message carries an event index, and those meant for another event are ignored here.
    Message::Receive<EventMilestoneReachedMessage>().Subscribe(inCity,
                                                               [this](const EventMilestoneReachedMessage& message) {
                                                                   if (message.index == Index())
                                                                       OnMilestoneReached(message.milestone);
                                                               });
}

void RogueliteEventController::StartRun() {
    technologies->ActivateStartEventTechnologies();
    status->runStarted = true;
    // The duration has to be set before the mutators start, because ChangeEventTime adds to it.
    // With 30 minutes and a change of +10 the run lasts 40; in the other order the 10 would be
    // overwritten.
    status->runDurationInMinutes = settings->durationInMinutes;
    for (const auto* mutator : ActiveMutators(CurrentDifficulty())) mutator->OnEventStarted(*this);
    skillStore->Refresh();
    // A player who has not completed this event before starts without the skills screen. For
    // others it waits until the session is in game, is shown once, and is dropped if the city
    // unloads first.
    if (EventsCompleted() == 0) return;
    ServicesRegistry::Get<IGameInstance>()->OnSessionState(SessionState::InGame, true).First().Subscribe(inCity, [] {
        UiManager::Get().ShowUiElement(Screens::RogueliteEventSkillsScreen, {}, {.persistent = true});
    });
}

// Subscriptions end before the base class takes the city down, so changes during that work are not
// counted as progress. The effects are cleared afterwards and stay in force until the city has
// gone.
void RogueliteEventController::Unload() {
    inCity.Renew();
    BaseEventController::Unload();
    effects = {};
}

std::unique_ptr<IBalanceModifierService> RogueliteEventController::CreateBalanceModifier() const {
    return std::make_unique<RogueliteBalanceModifierService>(*this);
}

// Reads the skins from the builder of the event's own centre, which needs no loaded city. If the
// builder, its skin settings or the entry is missing, the general skin is used.
const ResourceSkin* RogueliteEventController::SkinOf(Currency resource) const {
    const EntityBuilder* city = EntityBuilder::Find(Settings().centerConfig);
    const auto* skins = city ? city->GetComponent<ResourcesSkinSettings>() : nullptr;
    const ResourceSkin* own = skins ? skins->Find(resource) : nullptr;
    return own ? own : Skin(resource);
}

// Adds what the city makes of a currency. The kitchen makes its part by the dinner, two for everybody a day.
bool RogueliteEventController::Get(Currency id, CurrencyIncomeInfo& value) {
    // The result tells whether the base class knew the currency. The kitchen's share is added to
    // value but doesn't change that answer, and without a built kitchen value stays as the base
    // class left it.
    const bool isKnown = BaseEventController::Get(id, value);
    const auto* kitchen =
        id == Currency::EventLevelResource && ICenter::Current()
            ? dynamic_cast<const CanteenModuleController*>(ICenter::Current()->FindModule(Places::Module_Canteen))
            : nullptr;
    const ISurvivors* survivors = kitchen && kitchen->IsBuilt() ? ICenter::Current()->Survivors() : nullptr;
    if (!survivors) return isKnown;
    // A day of the city's clock in real seconds, to spread the meals into income per second. With
    // 1 per meal, 30 survivors and a day of 600 seconds, the kitchen makes 1 * 30 * 2 / 600 = 0.1
    // a second.
    const auto day =
        static_cast<float>(ICenter::Current()->TimeController().ToRealTime(TimeSpan::FromDays(1)).TotalSeconds());
    for (const auto& one : kitchen->ProductionProvider().ProductionResources(1, true)) {
        if (one.type != id) continue;
        const BigNumber made = one.amount * survivors->Count() * 2 / day;
        // Without workers the kitchen makes nothing now, but the two maximums still show what it
        // could make.
        if (kitchen->Workers().Count() > 0) value.income += made;
        value.maxIncome += made;
        value.maxAvailableIncome += made;
    }
    return isKnown;
}

// ---- how far the player is ----

const ObjectiveInfo* RogueliteEventController::CurrentObjective() const {
    // Takes the first milestone in order that is neither completed nor claimed. The result is null
    // once all are reached, so callers have to check it.
    const auto& all = MilestoneControllers();
    const auto next =
        std::ranges::find_if(all, [](const auto& one) { return !one->IsCompleted() && !one->IsClaimed(); });
    return next == all.end() ? nullptr : &(*next)->info;
}

int RogueliteEventController::CompletedMilestonesCount() const {
    return static_cast<int>(std::ranges::count_if(
        MilestoneControllers(), [](const auto& one) { return one->IsCompleted() || one->IsClaimed(); }));
}

bool RogueliteEventController::HasMilestonesRewards() const {
    return std::ranges::any_of(MilestoneControllers(), [](const auto& one) { return one->HasReward(); });
}

// Ties two things to the given lifetime: the saved copy of the cash, and the check of milestones
// whenever production changes. If the city has no production of event cash, the first still works
// and an empty subscription is returned.
Subscription RogueliteEventController::GetMilestoneReachedSubscription(Lifetime& counting) {
    Data(Currency::EventCash)->Amount().Subscribe(counting, [this](BigNumber amount) {
        // This is the present balance, not a sum of gains, so spending lowers it.
        // PotentialResourceReward reads the saved copy.
        status->eventCashCollected = amount;
    });
    const ProductionResource* cash = ProductionController::Current()->TryGetResource(Currency::EventCash);
    if (!cash) return {};
    return cash->OnChanged().Subscribe(counting, [this] {
        if (Status() == EventStatus::WaitingForComplete) return;  // too late
        // Income is per second and milestones ask for it per minute: 2.5 a second becomes 150.
        instance->resourceCollected = Income(Currency::EventCash).income * 60;
        SetMilestonesCompleted(CompletedMilestonesCount());
    });
}

// The progress is stored even if the run doesn't complete the difficulty. The check for
// WaitingForComplete keeps a late message from completing the same run twice.
void RogueliteEventController::OnMilestoneReached(int milestones) {
    difficultyStatus->lastPlayedDifficultyMilestoneProgress = milestones;
    if (milestones < CurrentDifficulty().milestonesCountForCompletion || Status() == EventStatus::WaitingForComplete)
        return;
    // Playing an easier difficulty again must not lock the harder ones: with 3 completed,
    // finishing 1 leaves 3.
    difficultyStatus->latestCompletedDifficulty = std::max(LatestCompletedDifficultyIndex(), CurrentDifficultyIndex());
    ApplyStatus(EventStatus::WaitingForComplete);
    // Difficulties are numbered from 0 inside and from 1 in this message.
    Message::Publish(RogueliteEventCompletedMessage{CurrentDifficultyIndex() + 1});
}

// ---- what he gets ----

bool RogueliteEventController::AddExtraReward(const IReward& reward) {
    using enum RogueliteReward::Type;
    const bool isCard = dynamic_cast<const CardReward*>(&reward);
    if (!isCard &&
        (!dynamic_cast<const ResourceReward*>(&reward) || reward.RewardId() != Currency::CardStarLevelResource))
        return false;
    // Any card other than CardEpic is counted as a rare one. Amounts of the same type are merged,
    // so 3 rare cards and then 2 more become one entry of 5.
    const auto type = !isCard ? Wheels : reward.RewardId() == Currency::CardEpic ? EpicCards : RareCards;
    auto found = std::ranges::find(status->rewards, type, &RogueliteReward::type);
    if (found == status->rewards.end()) found = status->rewards.insert(found, RogueliteReward{type, 0});
    found->amount += reward.RewardAmount();
    return true;
}

std::vector<RewardInfo> RogueliteEventController::GetExtraRewards() const {
    std::vector<RewardInfo> all;
    for (const RogueliteReward& reward : status->rewards) all.push_back(reward.AsRewardInfo());
    return all;
}

// The found rewards are added to the list but remain in the status, where PurgeEntireEvent clears
// them later.
Rewards RogueliteEventController::ClaimRewards() {
    Rewards rewards = BaseEventController::ClaimRewards();
    for (const auto& extra : CreateRewards(GetExtraRewards(), true)) rewards.push_back(extra);
    return rewards;
}

// A run that is waiting to complete is claimed and closed through the base class. Otherwise
// milestones are claimed in place, and the returned list holds just the found extras, not what the
// milestones gave.
Rewards RogueliteEventController::ClaimReached() {
    if (Status() == EventStatus::WaitingForComplete) return ClaimAndComplete();
    for (const auto& milestone : MilestoneControllers()) milestone->Claim();
    // The rewards are made before the saved list is cleared, as they are built from it. Clearing
    // comes before claiming, so anything that a claim adds to the list is kept for the next time.
    Rewards extra = CreateRewards(GetExtraRewards());
    status->rewards.clear();
    for (const auto& reward : extra) {
        reward->Claim();
        reward->OnAfterClaimed();
    }
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    return extra;
}

// Income above the last milestone's requirement doesn't count. With an income of 500 a minute, a
// last requirement of 400, a wait of 10 hours and 1000 cash, the result is 400 * 600 + 1000 =
// 241000.
BigNumber RogueliteEventController::PotentialResourceReward() const {
    return std::min(EventProgress().Get(), LastObjective().requirement.amount) * WaitFinalRewardTimeInMinutes() +
           status->eventCashCollected;
}

// The reward type was fixed when the run ended, but its contents are looked up in the present
// settings. If the difficulty no longer has that type, the list holds at most the skill resource.
std::vector<RewardInfo> RogueliteEventController::GetFinalRewards(int difficulty) const {
    const RogueliteFinalReward* reward = finalReward->GetRewardForDifficulty(difficulty);
    if (!reward) return {};
    const auto* known = Difficulty(difficulty).GetFinalRewards(reward->type);
    std::vector<RewardInfo> all = known ? known->rewards : std::vector<RewardInfo>();
    if (reward->spinnerCount > 0)
        all.push_back(RewardInfo::AbsoluteResource(Currency::RogueliteSkillResource, reward->spinnerCount, true));
    return all;
}

Rewards RogueliteEventController::ClaimFinalRewards(int difficulty) {
    // The contents must be made before ClaimReward, because GetFinalRewards needs the stored
    // reward. If ClaimReward then gives nothing, the list is dropped without being granted.
    const Rewards rewards = CreateRewards(GetFinalRewards(difficulty));
    const auto reward = finalReward->ClaimReward(difficulty);
    if (!reward) return {};
    for (const auto& one : rewards) Guarded("final reward", [&] { one->Claim(); });
    Message::Publish(RogueliteExtractionCollectedMessage(difficulty, reward->type));
    TellWhatFollows();
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    return rewards;
}

// ---- the end ----

void RogueliteEventController::OnEventWaitingToComplete() {
    // A run gets one final reward: nothing happens if it is already waiting or if no run was
    // started.
    if (Status() == EventStatus::WaitingForComplete || !status->runStarted) return;
    gambling->ClearTable();
    const FinalRewardType type = CurrentDifficulty().GetRewardForMilestone(CompletedMilestonesCount());
    const TimeSpan wait = TimeSpan::FromHours(settings->durationWaitFinalRewardInHour);
    // A run completed early ends now, but one whose time ran out while the player was away ends at
    // its planned time. If it ended at 12:00 and he returns at 15:00, a wait of 10 hours is over
    // at 22:00, not at 01:00.
    const DateTime finish = std::min(ActiveEventFinishDate(), Now());
    finalReward->AddReward(CurrentDifficultyIndex(), type, finish, finish + wait, PotentialResourceReward());
    // Compares the end with the moment the unscaled time began to count. If that time is 300
    // seconds, a run that ended more than 5 minutes ago is reported as "offline".
    const bool wasClosed = ActiveEventFinishDate() < Now() - TimeSpan::FromSeconds(Frame::Get().UnscaledTime());
    const char* context = wasClosed ? "offline" : Game::IsIn<EventsMode>() ? "in_event" : "in_game";
    Message::Publish(RogueliteDeploymentEndedMessage(CurrentDifficultyIndex(), context, type));
}

void RogueliteEventController::OnUserCompletedEvent() {
    BaseEventController::OnUserCompletedEvent();
    TellWhatFollows();
}

// Reached both after completing the event and after claiming a final reward. No record of having
// played the scenario is kept here; the id goes to PlayScenario with it.
void RogueliteEventController::TellWhatFollows() const {
    if (settings->afterFirstCompletionTutorial && !ServicesRegistry::Get<IGameCycle>()->SkipScenarios())
        PlayScenario(settings->afterFirstCompletionTutorial, settings->afterFirstCompletionTutorialId);
}

void RogueliteEventController::SendFinishAnalytics() {
    Message::Publish(EventFinishedMessage(EventProgress(), ID(), CurrentDifficultyIndex()));
}

void RogueliteEventController::PurgeEntireEvent() {
    // The finish time moves only if a run had started, so purging an idle event doesn't delay the
    // next one. The difficulty status and the final reward are left alone, as they outlast the
    // city.
    if (std::exchange(status->runStarted, false)) status->lastFinishedTime = Now();
    status->resourceCollected = status->eventCashCollected = 0;
    status->rewards.clear();
    equipment->Purge();
    skillStore->Purge();
    BaseEventController::PurgeEntireEvent();
}

// ---- when it is ----

DateTime RogueliteEventController::LastEventFinishDate() const {
    return std::max(BaseEventController::LastEventFinishDate(), status->lastFinishedTime);
}

// A run follows the other as soon as the reward of the one before is there, as long as its days last.
void RogueliteEventController::CalculateNextEventInterval(bool skipActiveEvent) {
    BaseEventController::CalculateNextEventInterval(skipActiveEvent);
    CacheCards();
    if (Now() <= instance->startTime) return;
    const auto& reward = finalReward->CurrentReward();
    const TimeSpan wait = reward ? TimeSpan::FromHours(settings->durationWaitFinalRewardInHour) : TimeSpan();
    const DateTime next = status->lastFinishedTime + wait;
    if (reward && reward->claimTimer && instance->finishTime > reward->claimTimer->FinishTime()) {
        // The reward's own timer goes before the computed wait, so the next start agrees with the
        // moment the reward is ready.
        instance->startTime = reward->claimTimer->FinishTime();
    } else if (instance->finishTime > next) {
        instance->startTime = std::max(instance->startTime, next);
    } else {
        instance->startTime = instance->startTime + timeSettings->EventInterval();
        instance->finishTime = instance->finishTime + timeSettings->EventInterval();
    }
}

CycleTimeInfo RogueliteEventController::GetCycleTime() const {
    if (Status() == EventStatus::Finished) return {Now(), Now(), false};
    const EventWindow window = timeSettings->NextWindow(Now(), false);
    // The start is worked out from the finish and the window's length, since startTime may have
    // been moved to wait for a reward. In that wait the cycle still counts as active.
    const DateTime start = instance->finishTime - (window.finish - window.start);
    if (start < Now() && Now() < instance->finishTime) return {start, instance->finishTime, true};
    // Outside the window this describes the pause, from the finish of the previous window to the
    // next start.
    return {instance->finishTime - timeSettings->EventInterval(), instance->startTime, false};
}

std::unique_ptr<IEventCycle> RogueliteEventController::GetEventCycle() {
    return std::make_unique<RogueliteEventCycle>(*this);
}

// ---- prices and times ----

SingleCurrencyInstance RogueliteBalanceModifierService::ModifyHeroUpgradeCost(SingleCurrencyInstance cost) const {
    cost.amount *= run.CurrentDifficulty().resourceCostMultiplier;
    return cost;
}

SingleCurrencyInstance RogueliteBalanceModifierService::ModifyModuleCost(SingleCurrencyInstance cost) const {
    cost = EventSkillsBalanceModifierService::ModifyModuleCost(std::move(cost));
    // Prices in the building resource are exempt from the multiplier. With a multiplier of 1.5, a
    // price of 100 in another currency becomes 150.
    if (cost.type != Currency::RogueliteBuildingResource) cost.amount *= run.CurrentDifficulty().resourceCostMultiplier;
    return cost;
}

SingleCurrencyInstance RogueliteBalanceModifierService::ModifyPropertyCost(SingleCurrencyInstance cost) const {
    cost = EventSkillsBalanceModifierService::ModifyPropertyCost(std::move(cost));
    cost.amount *= run.CurrentDifficulty().resourceCostMultiplier;
    return cost;
}

float RogueliteBalanceModifierService::GetProductionTime(float baseValue, Currency currency, RefContext module) const {
    return EventSkillsBalanceModifierService::GetProductionTime(baseValue, currency, module) *
           run.Effects().daytimeProductionDurationModifier.GetModifier();
}

BigNumber RogueliteBalanceModifierService::GetProductionAmount(BigNumber baseValue, Currency currency,
                                                               RefContext module) const {
    const BigNumber amount = EventSkillsBalanceModifierService::GetProductionAmount(baseValue, currency, module);
    // The module's modifier is in percent and becomes a factor, while the night modifier is one
    // already. An amount of 100 with 25 percent and a night factor of 2 gives 100 * 1.25 * 2 =
    // 250.
    const float ofModule = 1 + static_cast<float>(run.Effects().moduleProductionModifiers.Get(module)) / 100;
    return amount * ofModule * run.Effects().nighttimeProductionAmountModifier.GetModifier();
}

}  // namespace dawn
