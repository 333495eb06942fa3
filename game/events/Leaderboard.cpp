/*
 * Builds a table of simulated rivals around the player, works out their points from the time that
 * has passed, and ranks them. The rivals are not saved: a seed is, and GenerateBots makes the same
 * table from it again as long as settings and the order of random draws stay the same. Load draws
 * the seed for a new event, and RecalculateUnitProgress creates the units when they are missing
 * and gives out points and places. OnEventFinished drops both seed and units, so that the next
 * Load begins anew.
 */
#include "game/events/Leaderboard.h"

#include <algorithm>
#include <numeric>

#include "engine/frame/Timing.h"
#include "framework/scenarios/Unasked.h"
#include "framework/session/IGameInstance.h"
#include "game/city/CenterOfflineController.h"
#include "game/events/BaseEventController.h"
#include "game/events/EventScreenArgs.h"
#include "game/events/EventScreenIds.h"

namespace dawn {

// ---- rivals ----

namespace {

struct Interval {
    int start, finish;
    TypeIntervalModifier type;
};

// The upper ends are excluded. With timeStart 100 to 200 and duration 50 to 60, draws of 150 and
// 55 give the interval 150 to 205. The start is drawn first; swapping the draws would change the
// rivals that a saved seed gives.
Interval Draw(const IntervalModifier& modifier, Random& random) {
    const int start = random.Int(modifier.timeStart.x, modifier.timeStart.y);
    return {start, start + random.Int(modifier.duration.x, modifier.duration.y), modifier.type};
}

// One that begins within another and could not be moved behind it before the event ends is the last.
void MakeNotIntercept(std::vector<Interval>& all, int maxTime) {
    // The loop compares neighbours, so it needs them in order of their start. The stable sort
    // keeps intervals with the same start in the order in which they were drawn.
    std::ranges::stable_sort(all, {}, &Interval::start);
    for (size_t i = 1; i < all.size(); ++i) {
        const Interval &before = all[i - 1], &one = all[i];
        // Nothing is moved here, the list is just cut. Take 100 to 300 followed by 200 to 400:
        // behind the first, the second would end at 300 + 200 = 500. With maxTime 450 all that
        // follows the second is dropped, with 600 the loop goes on.
        if (one.start < before.finish && before.finish + one.finish - one.start > maxTime) return all.resize(i + 1);
    }
}

}  // namespace

FunctionConfig LeaderboardBotsConfig::CreateBot(int archetypeIndex, Random& random) const {
    const LeaderboardBotArchetype& archetype = *bots.at(static_cast<size_t>(archetypeIndex));
    // The index points into the curves of CreateFunctionProcessor, which lists them in the order
    // of `bots`. The two orders have to stay the same.
    FunctionConfig curve = std::make_shared<FunctionByIndexConfig>(archetypeIndex);
    if (archetype.isAccelerated) {
        const FasterModifySettings& faster = archetype.fasterModifySettings;
        const float slope = random.Float(faster.slopeRange.x, faster.slopeRange.y);
        const float drawn = random.Float(faster.constRange.x, faster.constRange.y);
        // With Pow, the drawn number is an exponent: 2 gives a constant of 100, and without Pow it
        // gives 2.
        const BigNumber constant = faster.constModifier == TypeConstModifier::Pow ? Pow(10, drawn) : drawn;
        curve = std::make_shared<ModifyFunctionConfig>(curve, faster.modifyType,
                                                       std::make_shared<LinearFunctionConfig>(slope, constant));
    }

    std::vector<Interval> intervals;
    if (archetype.intervalStrategy == IntervalStrategy::Sequence) {
        for (const auto& modifier : archetype.intervalSequenceModifiers) intervals.push_back(Draw(modifier, random));
    } else if (archetype.intervalStrategy == IntervalStrategy::Random) {
        // The upper end is excluded, hence the + 1: an intervalsCount of 1 to 3 can give three
        // intervals.
        const int count = random.Int(archetype.intervalsCount.x, archetype.intervalsCount.y + 1);
        for (int i = 0; i < count; ++i) {
            // Each draw is from the whole list, so the same modifier may come more than once.
            const int drawn = random.Int(0, static_cast<int>(archetype.intervalModifiers.size()));
            intervals.push_back(Draw(archetype.intervalModifiers.at(static_cast<size_t>(drawn)), random));
        }
    }
    MakeNotIntercept(intervals, eventMaxTime);

    // The chain is built from its end, because each part needs the one that follows it. Two
    // intervals A and B give A, then B, then the plain curve, and A is returned. Without intervals
    // the curve itself is returned.
    FunctionConfig next = curve;
    for (auto one = intervals.rbegin(); one != intervals.rend(); ++one) {
        std::shared_ptr<SequenceFunctionConfig> part;
        if (one->type == TypeIntervalModifier::Boost)
            part = std::make_shared<SequenceFunctionBoostConfig>(curve, one->start, one->finish - one->start);
        else part = std::make_shared<SequenceFunctionFreezeConfig>(curve, one->start, one->finish - one->start);
        part->next = next;
        next = part;
    }
    return next;
}

// Draws an archetype by weight for each rival, then that rival's curve from the same random
// source. A different count of draws for one rival therefore shifts all who come after him.
std::vector<FunctionConfig> LeaderboardBotsConfig::CreateEvaluateFunctions(int count, Random& random) const {
    if (bots.empty() || bots.size() != weights.size())
        throw ArgumentError("weights", "Массивы bots и weights должны иметь одинаковую длину и не быть пустыми.");
    const int total = std::accumulate(weights.begin(), weights.end(), 0);
    std::vector<FunctionConfig> all;
    for (int i = 0; i < count; ++i) {
        // Walks through the weights and takes off each one that is passed. With weights 5, 3 and 2
        // the draw is from 0 to 9; a 6 passes the first, leaves 1, and stops at the second
        // archetype. A weight of 0 is never chosen.
        int drawn = random.Int(0, total), archetype = 0;
        while (drawn >= weights.at(static_cast<size_t>(archetype))) drawn -= weights[static_cast<size_t>(archetype++)];
        all.push_back(CreateBot(archetype, random));
    }
    return all;
}

FunctionsProcessor LeaderboardBotsConfig::CreateFunctionProcessor() const {
    std::vector<const IFunctionConfig*> curves;
    for (const auto& bot : bots) curves.push_back(bot->mainFunctionConfig.Get());
    return FunctionsProcessor(std::move(curves));
}

// Gives a row for each moment and a column for each curve, separated by semicolons. secondsBetween
// has to be above zero for the loop to end. The end itself is left out: 3600 seconds in steps of
// 600 give the rows 0 to 3000.
std::string LeaderboardBotsConfig::CurvesAsCsv(const std::vector<FunctionConfig>& curves, int secondsBetween,
                                               bool areLogarithms) const {
    const FunctionsProcessor processor = CreateFunctionProcessor();
    std::string csv = "Time";
    for (size_t i = 0; i < curves.size(); ++i) csv += Format(";Bot_{0}", i);
    for (int time = 0; time < eventMaxTime; time += secondsBetween) {
        csv += Format("\n{0}", time);
        for (const FunctionConfig& curve : curves) {
            const BigNumber value = areLogarithms ? LogFunctionConfig(curve, 10).Evaluate(processor, time)
                                                  : processor.Evaluate(*curve, time);
            csv += ";\"" + value.ToEFormat() + "\"";
        }
    }
    return csv + "\n";
}

// ---- the table ----

void LeaderboardStatus::Save(SaveStream& s) {
    if (s.Since(1900)) s(lastPlayerPlace);
    if (s.Since(2300)) return s(botsGenerateSeed, isInProgress);
    // The rivals themselves, the player first.
    int32_t rows = 0;
    // Older saves held whole rows. Their numbers are read and thrown away, to leave the stream at
    // the right place: three rows mean two integers for the player, then twice four integers and
    // four doubles. What remains of them is that there were rows, which marks the event as in
    // progress; the seed is left as it was.
    s(rows);
    isInProgress = rows > 0;
    for (int i = 0; i < rows; ++i) {
        const int numbers = i == 0 ? 2 : 4, fractions = i == 0 ? 0 : 4;
        for (int number = 0; number < numbers; ++number) s.Unused<int32_t>();
        for (int fraction = 0; fraction < fractions; ++fraction) s.Unused<double>();
    }
}

BaseEventController& LeaderboardController::Event() const { return *GetEntity().MainController<BaseEventController>(); }

void LeaderboardController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<LeaderboardSettings>();
    status = &e.GetOrAddComponent<LeaderboardStatus>();
    // The processor doesn't depend on the seed, so one serves all tables of this entity.
    if (settings->botsConfig) processor = settings->botsConfig->CreateFunctionProcessor();
}

// Replaces all units. The player's comes first and is there even if the account or the settings
// for rivals are missing; the table then consists of him alone.
void LeaderboardController::GenerateBots(int seed) {
    const auto* account = ServicesRegistry::Get<PersonalAccountController>();
    units.clear();
    units.push_back(std::make_unique<EventRankedUnit>());
    units.front()->avatar = std::make_shared<PlayerAvatar>();
    if (!account || !settings->botsConfig || !settings->botNames) return;

    // Seeds may be negative; the cast wraps them, so that -1 becomes 4294967295, the same each
    // time.
    Random random(static_cast<uint32_t>(seed));
    // How many rivals go by a default name with a number. It is drawn before the curves and names,
    // and moving it would change the table of an event that is under way.
    const int nameless = random.Int(settings->defaultBotMin, settings->defaultBotMax);
    std::vector<FunctionConfig> curves = settings->botsConfig->CreateEvaluateFunctions(settings->botCountMax, random);
    std::vector<bool> isTaken(settings->botNames->names.size());
    for (int i = 0; i < settings->botCountMax; ++i) {
        auto unit = std::make_unique<EventRankedUnit>();
        unit->evaluation = std::move(curves[static_cast<size_t>(i)]);
        if (i < nameless) {
            const int number = account->GenerateDefaultNumber(random);
            unit->avatar =
                std::make_shared<CustomizableAvatar>(account->Settings().defaultBotName + std::to_string(number),
                                                     PersonalAccountController::DefaultAvatarIndex);
        } else {
            const int portrait = account->GetRandomPortraitIndex(random);
            // The search for a free name wraps around: of five names, a taken number 4 leads on to
            // 0. Once all are taken, the drawn name is used again, as the loop would otherwise
            // find no end.
            int name = settings->botNames->GetRandomNameIndex(random);
            // Two of one name can't be told apart: the next free one, as long as there is any.
            if (std::ranges::count(isTaken, false) > 0) {
                while (isTaken[static_cast<size_t>(name)]) name = (name + 1) % static_cast<int>(isTaken.size());
                isTaken[static_cast<size_t>(name)] = true;
            }
            unit->avatar = std::make_shared<CustomizableAvatar>(settings->botNames->GetNameAtIndex(name), portrait);
        }
        units.push_back(std::move(unit));
    }
}

// Does nothing outside a running event, as there is no seed to go by. The units are made here when
// needed, so a load alone doesn't have to create them.
void LeaderboardController::RecalculateUnitProgress() {
    if (!status->isInProgress) return;
    if (!Loaded()) GenerateBots(status->botsGenerateSeed);
    const BaseEventController& event = Event();
    const auto minutes = [](TimeSpan span) { return ToInt(span.TotalMinutes()); };
    // The time passed, in seconds but in whole minutes: of an event of 2880 minutes with 2000
    // left, 880 have passed, which gives 52800. Rivals thus move on once a minute at most. abs
    // keeps the time from being negative if more is left than the event lasts.
    const int time =
        std::abs(minutes(event.ActiveEventFinishDate() - event.ActiveEventStartDate()) - minutes(event.TimeLeft())) *
        60;
    for (const auto& unit : units)
        unit->points = unit->IsPlayer() ? event.EventProgress().Get() : processor.Evaluate(*unit->evaluation, time);

    // Of equals, the one further down the list is the better.
    std::vector<EventRankedUnit*> sorted;
    for (const auto& unit : units) sorted.push_back(unit.get());
    // The sort is ascending and stable, and the last gets place 1. With 50 points for the player
    // and 50 and 80 for two rivals, the places are 3, 2 and 1: the player, being first in the
    // list, comes behind rivals with equal points.
    std::ranges::stable_sort(sorted, [](const auto* a, const auto* b) { return a->points.Get() < b->points.Get(); });
    for (size_t i = 0; i < sorted.size(); ++i) sorted[i]->place = static_cast<int>(sorted.size() - i);
}

// Goes by the places that RecalculateUnitProgress gave last, and doesn't work them out again. The
// pointers belong to `units` and end when it is cleared.
std::vector<EventRankedUnit*> LeaderboardController::SortedUnits() const {
    std::vector<EventRankedUnit*> sorted;
    for (const auto& unit : units) sorted.push_back(unit.get());
    std::ranges::sort(sorted, {}, [](const auto* unit) { return unit->place.Get(); });
    return sorted;
}

std::vector<RewardInfo> LeaderboardController::GetReward(int placeNumber) const {
    // Both ends of a bracket belong to it, and where brackets overlap, the earlier one wins. A
    // place outside all of them gets an empty list.
    for (const LeaderboardReward& bracket : settings->rewards) {
        if (bracket.min <= placeNumber && placeNumber <= bracket.max) return bracket.rewards;
    }
    return {};
}

// Stored counting from zero, so place 1 is kept as 0. Before the first milestone nothing is
// stored.
void LeaderboardController::SetLastPlayerPlace() {
    if (Loaded() && Event().IsAnyMilestoneReached()) status->lastPlayerPlace = Player().place - 1;
}

// ---- coming and going ----

void LeaderboardController::BeforeLoad(Lifetime& whileLoaded) { ServicesRegistry::Register(whileLoaded, *this); }

void LeaderboardController::Load() {
    loaded.Renew();
    // Sets the flag and learns its old value in one step. A seed is drawn for a new event alone;
    // an event in progress keeps its own, or its rivals would change with each load. This has to
    // come before the subscription below, since RecalculateUnitProgress returns at once without
    // the flag.
    if (!std::exchange(status->isInProgress, true)) {
        status->botsGenerateSeed =
            Random::Engine().Int(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
        units.clear();
    }
    const BaseEventController& event = Event();
    event.EventProgress().Subscribe(loaded, [this] { RecalculateUnitProgress(); });
    if (!event.IsAnyMilestoneReached()) {
        // Follows both milestones and place, but SetLastPlayerPlace ignores what comes before the
        // first milestone.
        Merge(event.MilestonesCompleted().Stream(), Player().place.Stream()).Subscribe(loaded, [this] {
            SetLastPlayerPlace();
        });
        return;
    }
    // Waits for the game to be running, once, and shows the popup just to players who were away
    // for too long. The token is bound to `loaded`, so unloading calls it off.
    ServicesRegistry::Get<IGameInstance>()
        ->OnSessionState(SessionState::InGame, true)
        .First()
        .Subscribe(loaded, [this] {
            const auto* offline = Event().Center()->GetEntity().GetExistingController<CenterOfflineController>();
            if (!offline || !offline->IsAwayForTooLong()) return;
            ShowUnasked(Screens::EventProgressPopup, ProgressPopupData{0, ProgressPopupOpenPlace::AfterStartGame},
                        {.cancel = CancellationToken(loaded)});
        });
}

void LeaderboardController::Unload() {
    // The place is noted while the units are still there, for a later load to compare with.
    SetLastPlayerPlace();
    loaded.Renew();
}

// Clearing the flag is what makes the next Load draw a new seed; the units go too, as they belong
// to the old one.
void LeaderboardController::OnEventFinished() {
    status->botsGenerateSeed = 0;
    status->isInProgress = false;
    units.clear();
}

// ---- what designers set ----

void IntervalModifier::Describe(Fields& fields) { FIELDS(type, timeStart, duration); }
void FasterModifySettings::Describe(Fields& fields) { FIELDS(slopeRange, modifyType, constModifier, constRange); }
void LeaderboardBotArchetype::Describe(Fields& fields) {
    FIELD(mainFunctionConfig, Required());
    FIELDS(isAccelerated, fasterModifySettings, intervalStrategy, intervalsCount, intervalModifiers,
           intervalSequenceModifiers);
}
// That both lists have the same length isn't checked here but in CreateEvaluateFunctions, which
// throws if they differ.
void LeaderboardBotsConfig::Describe(Fields& fields) {
    FIELD(bots, AtLeast(1));
    FIELD(weights, AtLeast(1));
    FIELDS(eventMaxTime);
}
void LeaderboardReward::Describe(Fields& fields) { FIELDS(min, max, rewards); }
// botCountMax is the exact number of rivals: 49 make a table of 50 with the player. defaultBotMin
// and defaultBotMax bound how many of them are nameless, the upper one excluded.
void LeaderboardSettings::Describe(Fields& fields) {
    FIELD(botsConfig, Required());
    FIELD(botNames, Required());
    FIELDS(defaultBotMin, defaultBotMax);
    FIELD(botCountMax, AtLeast(1));
    FIELDS(rewards);
}

}  // namespace dawn
