#pragma once

#include "engine/random/Random.h"
#include "framework/entities/EntityController.h"
#include "game/account/Avatars.h"
#include "game/account/PersonalAccountController.h"
#include "game/events/ValueFunctions.h"
#include "game/modes/EventsMode.h"
#include "game/rewards/RewardInfo.h"

// The table of an event: the player among rivals that the game makes up. A rival is a curve that says what he has
// earned at any moment. All of them follow from one seed, so only that is saved, and nothing is counted while nobody
// looks.
namespace dawn {

class BaseEventController;

// ---- one kind of rival ----

#define INTERVAL_STRATEGIES(X) X(None, 0) X(Random, 1) X(Sequence, 2)
NAMED_ENUM(IntervalStrategy, int32_t, INTERVAL_STRATEGIES)
#define INTERVAL_TYPES(X) X(Boost, 0) X(Afk, 1)
NAMED_ENUM(TypeIntervalModifier, int32_t, INTERVAL_TYPES)
#define CONST_MODIFIERS(X) X(None, 0) X(Pow, 1)
NAMED_ENUM(TypeConstModifier, int32_t, CONST_MODIFIERS)

template <class T>
struct DrawnRange {
    T x{}, y{};
    void Describe(Fields& fields) { FIELDS(x, y); }
};

// A time in which a rival gets ahead, or is away. In seconds; the end of a range is left out.
struct IntervalModifier {
    TypeIntervalModifier type = TypeIntervalModifier::Boost;
    DrawnRange<int> timeStart, duration;
    void Describe(Fields& fields);
};
// The curve is multiplied by slope * time + constant, or that is added to it.
struct FasterModifySettings {
    DrawnRange<float> slopeRange;
    ModifyType modifyType = ModifyType::Multiply;
    TypeConstModifier constModifier = TypeConstModifier::None;  // Pow: 10 to that power
    DrawnRange<float> constRange;
    void Describe(Fields& fields);
};

class LeaderboardBotArchetype : public Asset {
public:
    Handle<TableFunctionConfig> mainFunctionConfig;
    bool isAccelerated = false;
    FasterModifySettings fasterModifySettings;
    IntervalStrategy intervalStrategy = IntervalStrategy::None;
    DrawnRange<int> intervalsCount;                           // for Random, both ends included
    std::vector<IntervalModifier> intervalModifiers;          // for Random, to draw from
    std::vector<IntervalModifier> intervalSequenceModifiers;  // for Sequence, each once
    void Describe(Fields& fields) override;
};

class LeaderboardBotsConfig : public Asset {
public:
    std::vector<Handle<LeaderboardBotArchetype>> bots;
    std::vector<int> weights;  // how often each kind is drawn
    int eventMaxTime = 0;      // seconds

    // The order of the draws is part of what saves rely on: one seed, the same rivals.
    std::vector<FunctionConfig> CreateEvaluateFunctions(int count, Random& random) const;
    FunctionConfig CreateBot(int archetypeIndex, Random& random) const;
    FunctionsProcessor CreateFunctionProcessor() const;
    // For a spreadsheet: what rivals have at each moment of the event, or the power of ten that this is.
    std::string CurvesAsCsv(const std::vector<FunctionConfig>& curves, int secondsBetween, bool areLogarithms) const;
    void Describe(Fields& fields) override;
};

// ---- the table ----

struct LeaderboardReward {
    int min = 1, max = 1;  // places, both included
    std::vector<RewardInfo> rewards;
    void Describe(Fields& fields);
};
struct LeaderboardSettings : SettingsComponent {
    Handle<LeaderboardBotsConfig> botsConfig;
    Handle<LeaderboardBotNameSettings> botNames;
    int defaultBotMin = 30, defaultBotMax = 60;  // so many have never chosen a name; the end is left out
    int botCountMax = 99;
    std::vector<LeaderboardReward> rewards;
    void Describe(Fields& fields) override;
};
struct LeaderboardStatus : Component {
    int lastPlayerPlace = -1;  // from 0, as the player knows it; -1 before that
    int botsGenerateSeed = 0;
    bool isInProgress = false;
    void Save(SaveStream& s) override;
};

class EventRankedUnit : public RankedUnit {
public:
    const IUnitAvatar& Avatar() const override { return *avatar; }
    bool IsPlayer() const { return !evaluation; }

    std::shared_ptr<const IUnitAvatar> avatar;
    FunctionConfig evaluation;
};

class LeaderboardController : public EntityController, public IEventPart {
public:
    void SetEntity(Entity& e) override;

    // Whether there are rivals.
    bool Loaded() const { return !units.empty(); }
    EventRankedUnit& Player() const { return *units.front(); }
    // All in the table, the best first. Ask for a recalculation before.
    std::vector<EventRankedUnit*> SortedUnits() const;
    void RecalculateUnitProgress();
    std::vector<RewardInfo> GetReward(int placeNumber) const;

    int LastPlayerPlace() const { return status->lastPlayerPlace; }
    void SetLastPlayerPlace();

    void BeforeLoad(Lifetime& whileLoaded) override;
    void Load() override;
    void Unload() override;
    void OnEventFinished() override;

private:
    BaseEventController& Event() const;
    void GenerateBots(int seed);

    const LeaderboardSettings* settings = nullptr;
    LeaderboardStatus* status = nullptr;
    FunctionsProcessor processor;
    std::vector<std::unique_ptr<EventRankedUnit>> units;  // the first one is the player
    Lifetime loaded;
};

}  // namespace dawn
