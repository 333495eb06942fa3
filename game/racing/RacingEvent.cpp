/*
 * Runs a race for points between the player and four rivals, from its start through saving and
 * loading to the rewards. The controller creates or restores one instance at a time, whose data
 * lives in the status component and is saved with it. Sources raise the player's points, while the
 * rivals' points are read from their curves once a second; each change sorts the places and may
 * mark the race for finish. FinishEvent then reports it, starts the cooldown and pays. A race must
 * go through OnAfterCreate or OnAfterLoaded before Init, which needs its timer and rivals.
 */
#include "game/racing/RacingEvent.h"

#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "engine/random/Picks.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/time/SavedMoments.h"
#include "framework/time/ServerTimeController.h"
#include "framework/time/TimeSystem.h"
#include "game/modules/Center.h"

namespace dawn {

#define RACING_EVENT_TUTORIALS(X) X(C3_RacingEvent, 157)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, RACING_EVENT_TUTORIALS)

// ---- what designers set ----

const std::vector<RewardInfo>& RacingEventConfig::GetRewards(int placeIndex) const {
    // Place index 0 is the winner, and a negative one is treated the same. A place beyond the list
    // gets looserRewards.
    const auto index = static_cast<size_t>(std::max(placeIndex, 0));
    return index < places.size() ? places[index].rewards : looserRewards;
}
void RacingEventConfig::Describe(Fields& fields) {
    FIELDS(type, title, description, icon);
    FIELD(pointsRequired, AtLeast(1));
    FIELD(sources, AtLeast(1));
    FIELDS(places, looserRewards);
}

// One that repeats is open in each of its periods, also in those before its first date.
bool RacingEventEntry::IsOpen(DateTime now) const {
    const int64_t period = repeatInterval.ToTimeSpan().Ticks();
    // Times are compared by how far they lie into their period. With a daily repeat, a start at
    // 10:00 and a duration of two hours, 11:00 of any day is open, as 10 < 11 < 12. A period of 0
    // means no repeat, and whole dates are compared. The bounds themselves are closed.
    const auto phase = [period](DateTime time) { return period == 0 ? time.Ticks() : time.Ticks() % period; };
    const int64_t start = phase(startDate.ToDateTime()), at = phase(now);
    return start < at && at < start + duration.ToTimeSpan().Ticks();
}
void RacingEventEntry::Describe(Fields& fields) {
    FIELDS(startDate, duration, repeatInterval);
    FIELD(config, Required());
    FIELD(bots, AtLeast(1));
}
void RacingEventSettings::Describe(Fields& fields) {
    FIELDS(durationInMinutes, delaySinceStartupInSeconds, cooldownInHours, defaultBotChance, entries);
}

// ---- what is saved ----

void RacingEventBot::Save(SaveStream& s) {
    s(finishTime);
    avatar.Save(s);
    s(curveIndex);
}

void RacingEventInstanceData::Save(SaveStream& s) {
    s(configIndex, state);
    s.ObjectIfExists(timer);
    // Of the player only the points are saved. His finish time is worked out again in
    // OnAfterLoaded.
    s.Object(player->points);
    s.List(bots, [&s](std::shared_ptr<RacingEventBot>& bot) {
        // When loading, the list holds empty pointers that need an object to read into.
        if (!bot) bot = std::make_shared<RacingEventBot>();
        bot->Save(s);
    });
}

void RacingEventStatus::RaceTypeData::Save(SaveStream& s) { s(type, instancesFinished); }

void RacingEventStatus::Save(SaveStream& s) {
    s.ObjectIfExists(cooldownTimer, instanceData);
    s(raceTypeData);
}

// A type that was never raced gets an entry with a count of 0. Adding one may move the others, so
// don't keep the reference across a call for another type.
RacingEventStatus::RaceTypeData& RacingEventStatus::GetRaceTypeData(RaceType type) {
    const auto found = std::ranges::find(raceTypeData, type, &RaceTypeData::type);
    return found != raceTypeData.end() ? *found : raceTypeData.emplace_back(type, 0);
}

// ---- a race ----

std::vector<RacingEventInstance::Unit> RacingEventInstance::Units() const {
    // The player goes first, and as the sorting is stable, he starts ahead of rivals with equal
    // points.
    std::vector<Unit> units{data->player};
    units.insert(units.end(), data->bots.begin(), data->bots.end());
    return units;
}

// The share of the required points in percent, rounded down to tens: 37 of 50 are 74 percent,
// which gives 70.
int RacingEventInstance::PlayerMilestone() const {
    return static_cast<int>((Player().points.Get() / BigNumber(Config().pointsRequired) * BigNumber(100)).AsFloat()) /
           10 * 10;
}

// Once the timer has stopped this is the full length of the race, so FinishEvent publishes its
// message before it cancels the timer.
int RacingEventInstance::TimeInSeconds() const {
    const SimpleTimer& timer = *data->timer;
    return static_cast<int>(
        (timer.IsActive() ? timer.TimeElapsed() : timer.FinishTime() - timer.StartTime()).TotalSeconds());
}

void RacingEventInstance::OnAfterCreate(float durationInMinutes, float defaultBotChance) {
    data->timer =
        TimeSystem::Get().AddTimer(timing, TimeSpan::FromMinutes(durationInMinutes), [this] { MarkForFinish(); });
    std::vector<int> all;
    for (int i = 0; i < static_cast<int>(entry.bots.size()); ++i) all.push_back(i);
    // There may be fewer than four curves to choose from. Then the last chosen one is repeated:
    // with two, the rivals get the first, the second, the second and the second.
    const std::vector<int> chosen = ChooseRandomElements(all, 4);
    for (size_t i = 0; i < 4; ++i) {
        // Drawn once for each rival and kept over the retries below, so that clashes don't shift
        // the chance.
        const bool isDefault = Random::Engine().Fraction() < defaultBotChance;
        const auto make = [&] {
            return std::make_shared<RacingEventBot>(isDefault, chosen[std::min(i, chosen.size() - 1)]);
        };
        const auto isKnown = [this](const RacingEventBot& bot) {
            return std::ranges::any_of(data->bots, [&](const auto& other) {
                return other->Avatar().Name() == bot.Avatar().Name() ||
                       other->Avatar().Portrait() == bot.Avatar().Portrait();
            });
        };
        auto bot = make();
        // A rival that shares a name or a portrait with an earlier one is drawn again. After 20
        // more tries he is taken as he is, so a small choice of avatars can't hang the start.
        for (int tries = 0; tries < 20 && isKnown(*bot); ++tries) bot = make();  // two alike can't be told apart
        data->bots.push_back(bot);
    }
}

// A loaded race is in one of three states: already decided, still running, or run out while the
// player was away. This must be settled before Init, because SetPoints and SecondsOfBots depend on
// wasDecided and on the finish times.
void RacingEventInstance::OnAfterLoaded() {
    wasDecided = data->state == RacingEventState::WaitingForFinish;
    if (wasDecided) {
        // The player hadn't reached the goal, so there is no finish time to restore.
        if (Player().points.Get() < BigNumber(Config().pointsRequired)) return;
        for (const auto& bot : data->bots) Player().finishTime = std::max(Player().finishTime, bot->finishTime);
        Player().finishTime += TimeSpan(1);  // right behind those who were faster
    } else if (data->timer->IsActive()) {
        for (const auto& bot : data->bots) LimitPast(bot->finishTime);
        // The saved timer has no callback, so it gets one again along with the lifetime of this
        // object.
        data->timer->Restart(timing, [this] { MarkForFinish(); });
    } else {
        MarkForFinish();
    }
}

void RacingEventInstance::Init() {
    places = Units();
    // The length comes from the timer and not from the settings, so a race keeps the length it was
    // started with.
    const auto seconds = static_cast<int>((data->timer->FinishTime() - data->timer->StartTime()).TotalSeconds());
    for (const auto& bot : data->bots) {
        // The saved index may lie beyond a list that has become shorter since, so it is kept
        // within it.
        const int last = static_cast<int>(entry.bots.size()) - 1;
        bot->pointsCurve =
            entry.bots[static_cast<size_t>(std::clamp(bot->curveIndex, 0, last))].CurveFor(seconds, Config().sources);
    }
    // Brings the rivals up to the present before anything is subscribed, so a loaded race doesn't
    // show them at their old points for a second.
    RecalculateBots();
    for (const auto& source : Config().sources) {
        // The source is captured by reference to its element in the config, so that list must stay
        // as it is until running ends.
        source->OnTriggered().Subscribe(running, [this, &source] {
            SetPoints(Player(), Player().points.Get() + BigNumber(source->Amount()));
            RecalculatePlaces();
            onPlayerPointsUpdated.Emit();
        });
    }
    Frame::Get().Every(running, 1, [this] { RecalculateBots(); });
    // A decided race must not change any more: ending running stops both the sources and the tick.
    // This waits on timing instead, which goes on until Dispose.
    data->state.Stream()
        .First([](RacingEventState state) { return state == RacingEventState::WaitingForFinish; })
        .Subscribe(timing, [this] { running.End(); });
}

// All points go through here, and they stop at the goal. With a goal of 50, an amount of 60 gives
// 50 and sets the finish time. A unit that has finished keeps its first finish time.
void RacingEventInstance::SetPoints(RacingEventUnit& unit, BigNumber amount) {
    const BigNumber target(Config().pointsRequired);
    if (amount < target || unit.HasFinished()) {
        unit.points = std::min(amount, target);
    } else if (wasDecided) {
        // Nobody may finish after the decision, so whoever would reach the goal now is held one
        // point below it: 49 of 50.
        unit.points = target - BigNumber(1);
    } else {
        unit.points = target;
        unit.finishTime = ServerTimeController::Now();
    }
}

// How many seconds the rivals have been driving.
double RacingEventInstance::SecondsOfBots() const {
    const SimpleTimer& timer = *data->timer;
    const double total = (timer.FinishTime() - timer.StartTime()).TotalSeconds();
    if (!timer.IsActive()) return total;
    // While the race is open, or when the player himself ended it, the rivals stand where the
    // clock puts them, at most at the end of their curves.
    if (!wasDecided || Player().HasFinished()) return std::min(total, timer.TimeElapsed().TotalSeconds());
    // Otherwise the rivals are put back to the moment of the decision. If the last finish was at
    // second 400 and the player comes back at 550, the curves are read at 400, or those still
    // driving would have gone on without him.
    DateTime last = timer.StartTime();  // the third of them ended it
    for (const auto& bot : data->bots) last = std::max(last, bot->finishTime);
    return (last - timer.StartTime()).TotalSeconds();
}

void RacingEventInstance::RecalculateBots() {
    const double total = (data->timer->FinishTime() - data->timer->StartTime()).TotalSeconds();
    const auto share = static_cast<float>(SecondsOfBots() / total);
    for (const auto& bot : data->bots) SetPoints(*bot, bot->pointsCurve.At(share));
    RecalculatePlaces();
}

void RacingEventInstance::RecalculatePlaces() {
    // Those who have finished come first, the earlier before the later, and then the others by
    // points. Equal ones keep the order they had, so places don't jump about between
    // recalculations.
    std::ranges::stable_sort(places, [](const Unit& a, const Unit& b) {
        if (a->HasFinished() && b->HasFinished()) return a->finishTime < b->finishTime;
        return a->HasFinished() != b->HasFinished() ? a->HasFinished() : a->points.Get() > b->points.Get();
    });
    for (size_t i = 0; i < places.size(); ++i) places[i]->place = static_cast<int>(i) + 1;
    // The player's own finish ends the race at once. Without it, the race ends when three rivals
    // are in, which leaves him fourth or last.
    if (Player().HasFinished() || std::ranges::count_if(places, &RacingEventUnit::HasFinished) >= 3) MarkForFinish();
}

void RacingEventInstance::Finish() {
    // Places count from 1 and rewards from 0.
    for (const RewardInfo& info : Config().GetRewards(Player().place - 1)) {
        Guarded("race", [&info] {
            const auto reward = info.CreateReward();
            reward->Claim(CurrencyAddContext("racing_reward"));
            reward->OnAfterClaimed();
        });
    }
    // The state changes only after the rewards have been claimed.
    data->state = RacingEventState::Finished;
}

// The callbacks of both lifetimes hold a bare pointer to this object, so this has to be called
// before the last owner lets go of it.
void RacingEventInstance::Dispose() {
    running.End();
    timing.End();
}

// ---- the controller ----

void RacingEventController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    // An entity without these settings has no races, and Load then does nothing, not even register
    // the controller.
    settings = e.GetStaticComponent<RacingEventSettings>();
    status = &e.GetOrAddComponent<RacingEventStatus>();
}

void RacingEventController::Load() {
    if (!settings) return;
    startTime = RealTime::Now();
    // The local copy keeps the timer alive if its own callback clears the one in status. The
    // second check comes after Restart on purpose, so a timer that has run out by then is cleared
    // as well.
    if (auto timer = status->cooldownTimer) {
        if (timer->IsActive()) timer->Restart(loaded, [this] { status->cooldownTimer = nullptr; });
        if (!timer->IsActive()) status->cooldownTimer = nullptr;
    }
    const auto& data = status->instanceData;
    // A saved race is taken up only if it has a timer and its entry still exists. Otherwise it
    // stays in status until Create replaces it.
    if (data && data->timer && data->configIndex >= 0 &&
        data->configIndex < static_cast<int>(settings->entries.size())) {
        const auto race =
            std::make_shared<RacingEventInstance>(settings->entries[static_cast<size_t>(data->configIndex)], data);
        race->OnAfterLoaded();
        InitInstance(race);
    }
    // Registered last, so whoever finds the controller sees a restored race already in place.
    ServicesRegistry::Register(loaded, *this);
}

// Takes down what runs but leaves status alone, so the race and the cooldown can be taken up by
// the next Load.
void RacingEventController::Unload() {
    if (instance.Get()) instance.Get()->Dispose();
    racing.Renew();
    instance = nullptr;
    loaded.Renew();
}

bool RacingEventController::IsRaceWithin(TimeSpan time) const {
    const DateTime now = ServerTimeController::Now();
    const TimeSpan step = TimeSpan::FromHours(6);
    // Looks at single moments six hours apart. For a day these are 6, 12 and 18 hours from now;
    // neither the present nor the end of the time is among them.
    for (TimeSpan later = step; later < time; later += step) {
        if (std::ranges::any_of(settings->entries, [at = now + later](const auto& entry) { return entry.IsOpen(at); }))
            return true;
    }
    return false;
}

bool RacingEventController::TryStart(bool isAutopilot) {
    // The caller says on whose behalf he asks, and this must agree with whether the autopilot is
    // active now.
    if (IAutoPilot::IsActive() != isAutopilot || instance.Get()) return false;
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    const auto city = ICenter::Current();
    // Races open with the fourth city, index 3. Before that, the tutorial of the race must have
    // been completed.
    if (!city || (city->Farthest().Index() <= 2 && !(tutorial && tutorial->IsCompleted(Tutorials::C3_RacingEvent))))
        return false;
    if (RealTime::Now() - startTime < settings->delaySinceStartupInSeconds || IsOnCooldown()) return false;
    const DateTime now = ServerTimeController::Now();
    // When several entries are open, the first in the list wins.
    const auto open =
        std::ranges::find_if(settings->entries, [now](const RacingEventEntry& entry) { return entry.IsOpen(now); });
    if (open == settings->entries.end()) return false;
    Create(static_cast<int>(open - settings->entries.begin()));
    return true;
}

// Leaves out the conditions of TryStart on the city, the startup delay, the cooldown and the
// opening times. A running race or an active autopilot still prevents it.
void RacingEventController::ForceStart(int eventIndex) {
    if (IAutoPilot::IsActive() || instance.Get() || eventIndex < 0 ||
        eventIndex >= static_cast<int>(settings->entries.size()))
        return;
    Create(eventIndex);
}

// The data goes into status first, so the race and the save share one object. The start is
// published before InitInstance, so it comes ahead of any milestone; at that moment instance is
// still empty.
void RacingEventController::Create(int index) {
    status->instanceData = std::make_shared<RacingEventInstanceData>();
    status->instanceData->configIndex = index;
    const auto race =
        std::make_shared<RacingEventInstance>(settings->entries[static_cast<size_t>(index)], status->instanceData);
    race->OnAfterCreate(settings->durationInMinutes, settings->defaultBotChance);
    Message::Publish(RacingEventStartedMessage(race, status->GetRaceTypeData(race->Config().type).instancesFinished));
    InitInstance(race);
}

void RacingEventController::InitInstance(RacingEventInstancePtr race) {
    // Starts from where the player already is, so a loaded race at 40 percent next reports 50 and
    // doesn't repeat the earlier ones.
    lastMilestoneRegistered = race->PlayerMilestone();
    const int index = status->GetRaceTypeData(race->Config().type).instancesFinished;
    racing.Renew();
    // The callback is reachable from the race itself, so a shared pointer in it would keep the
    // race alive for good.
    race->OnPlayerPointsUpdated().Subscribe(racing, [this, weak = std::weak_ptr(race), index] {
        const auto race = weak.lock();
        // One gain may cross several steps, and each gets its own message: from 20 to 50 there are
        // three, for 30, 40 and 50.
        while (lastMilestoneRegistered < race->PlayerMilestone()) {
            lastMilestoneRegistered += 10;
            Message::Publish(RacingEventMilestoneMessage(race, index, lastMilestoneRegistered));
        }
    });
    race->Init();
    instance = std::move(race);
}

void RacingEventController::FinishEvent() {
    // This copy keeps the race alive to the end of the method, after instance has been cleared.
    const RacingEventInstancePtr race = instance;
    if (!race) return;
    int& finished = status->GetRaceTypeData(race->Config().type).instancesFinished;
    // Published before the count goes up, so the index is the same as in the start message: 0 for
    // the first race of its type.
    Message::Publish(RacingEventFinishedMessage(race, finished));
    ++finished;
    // The race leaves status before the rewards are paid, so it can't be loaded and paid a second
    // time. The cooldown is in place by then too.
    status->instanceData = nullptr;
    status->cooldownTimer = TimeSystem::Get().AddTimer(loaded, TimeSpan::FromHours(settings->cooldownInHours),
                                                       [this] { status->cooldownTimer = nullptr; });
    race->Finish();
    race->Dispose();
    race->Timer()->Cancel();
    racing.Renew();
    instance = nullptr;
}

// ---- analytics ----

void RacingEventMessage::AddRace(EventParameters& parameters) const {
    // The index tells how many races of this type were finished before this one.
    parameters.Add("type", NameOf(instance->Config().type));
    parameters.Add("index", index);
}
void RacingEventMessage::AddStandings(EventParameters& parameters) const {
    // The standings are read from the live race when the parameters are filled in, so they show
    // the state of that moment.
    parameters.Add("leader_score", static_cast<int>(instance->Leader().points->AsFloat()));
    parameters.Add("player_score", static_cast<int>(instance->Player().points->AsFloat()));
    parameters.Add("player_place", instance->Player().place.Get());
}
void RacingEventStartedMessage::FillInParameters(EventParameters& parameters) const {
    AddRace(parameters);
    parameters.Add("finish_score", instance->Config().pointsRequired);
}
void RacingEventMilestoneMessage::FillInParameters(EventParameters& parameters) const {
    AddRace(parameters);
    parameters.Add("milestone", milestone);
    AddStandings(parameters);
}
void RacingEventFinishedMessage::FillInParameters(EventParameters& parameters) const {
    AddRace(parameters);
    AddStandings(parameters);
    parameters.Add("race_time", instance->TimeInSeconds());
}

void RegisterRacing(Types& types) {
    types.Add<RacingBotCurve>();
    types.Add<RacingEventConfig>();
    types.Add<RacingEventSettings>(21144);
    types.Add<RacingEventStatus>(21145);
    types.Add<RacingEventInstanceData>(21146);
    types.Add<RacingEventController>(21143);
    // The sources are registered along with the rest, because the content of a RacingEventConfig
    // names them.
    RegisterPointsSources(types);
    RegisterRacingFeatures(types);
}

}  // namespace dawn
