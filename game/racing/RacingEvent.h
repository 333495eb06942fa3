#pragma once

#include "framework/entities/EntityController.h"
#include "framework/time/TimeInterval.h"
#include "framework/time/Timers.h"
#include "game/account/Avatars.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/modes/GameMode.h"
#include "game/racing/RacingBots.h"
#include "game/rewards/RewardInfo.h"

// Now and then, the player races four rivals for a while. What he does in his city brings him forward.
namespace dawn {

#define RACE_TYPES(X) X(Quests, 0) X(Heroes, 1) X(Upgrades, 2)
NAMED_ENUM(RaceType, int32_t, RACE_TYPES)
#define RACING_EVENT_STATES(X) X(Active, 0) X(WaitingForFinish, 1) /* the places are fixed */ X(Finished, 2)
NAMED_ENUM(RacingEventState, int32_t, RACING_EVENT_STATES)

// ---- what designers set ----

struct RacingEventRewards {
    std::vector<RewardInfo> rewards;
    void Describe(Fields& fields) { FIELDS(rewards); }
};
class RacingEventConfig : public Asset {
public:
    RaceType type = RaceType::Quests;
    LocalizableText title, description;
    SpriteSource icon;
    int pointsRequired = 100;  // the finish line
    std::vector<std::shared_ptr<IPointsSource>> sources;
    std::vector<RacingEventRewards> places;  // the rewards of the best places, from the first on
    std::vector<RewardInfo> looserRewards;   // for all who are not among these
    const std::vector<RewardInfo>& GetRewards(int placeIndex) const;
    void Describe(Fields& fields) override;
};
// When there may be a race of this kind. Saves know it by its place in the list.
struct RacingEventEntry {
    Date startDate;
    TimeInterval duration, repeatInterval;  // without repeatInterval, there is only one
    Handle<const RacingEventConfig> config;
    std::vector<RacingEventBotTemplate> bots;
    bool IsOpen(DateTime now) const;
    void Describe(Fields& fields);
};
struct RacingEventSettings : SettingsComponent {
    float durationInMinutes = 30, delaySinceStartupInSeconds = 30, cooldownInHours = 10, defaultBotChance = 0.5f;
    std::vector<RacingEventEntry> entries;
    void Describe(Fields& fields) override;
};

// ---- who races ----

class RacingEventUnit : public RankedUnit {
public:
    DateTime finishTime;
    bool HasFinished() const { return finishTime != DateTime(); }
};
class RacingEventPlayer : public RacingEventUnit {
public:
    const IUnitAvatar& Avatar() const override { return avatar; }

private:
    PlayerAvatar avatar;
};
class RacingEventBot : public RacingEventUnit {
public:
    RacingEventBot() = default;
    RacingEventBot(bool isDefault, int curveIndex) : curveIndex(curveIndex), avatar(BotAvatar::Make(isDefault)) {}
    const IUnitAvatar& Avatar() const override { return avatar; }
    void Save(SaveStream& s);

    int curveIndex = 0;  // the index of its template in the race's entry
    Curve pointsCurve;

private:
    BotAvatar avatar;
};

// ---- what is saved ----

struct RacingEventInstanceData : Object, IBinarySerializable {
    int configIndex = 0;
    Property<RacingEventState> state{RacingEventState::Active};
    std::shared_ptr<SimpleTimer> timer;
    std::shared_ptr<RacingEventPlayer> player = std::make_shared<RacingEventPlayer>();
    std::vector<std::shared_ptr<RacingEventBot>> bots;
    void Save(SaveStream& s) override;
};
struct RacingEventStatus : Component {
    struct RaceTypeData {
        RaceType type = RaceType::Quests;
        int instancesFinished = 0;
        void Save(SaveStream& s);
    };
    std::shared_ptr<SimpleTimer> cooldownTimer;
    std::shared_ptr<RacingEventInstanceData> instanceData;
    std::vector<RaceTypeData> raceTypeData;
    RaceTypeData& GetRaceTypeData(RaceType type);
    void Save(SaveStream& s) override;
};

// ---- a race ----

class RacingEventInstance : public Object, public std::enable_shared_from_this<RacingEventInstance> {
public:
    using Unit = std::shared_ptr<RacingEventUnit>;

    RacingEventInstance(const RacingEventEntry& entry, std::shared_ptr<RacingEventInstanceData> data)
        : entry(entry), data(std::move(data)) {}

    const RacingEventConfig& Config() const { return *entry.config; }
    const Property<RacingEventState>& State() const { return data->state; }
    const std::shared_ptr<SimpleTimer>& Timer() const { return data->timer; }
    RacingEventPlayer& Player() const { return *data->player; }
    RacingEventUnit& Leader() const { return *places.front(); }
    // All who race, the player first.
    std::vector<Unit> Units() const;
    Stream<dawn::Unit> OnPlayerPointsUpdated() const { return onPlayerPointsUpdated.Stream(); }
    // How far the player has come, in percent, rounded down to full tens.
    int PlayerMilestone() const;
    int TimeInSeconds() const;

    // ---- for the controller ----

    void OnAfterCreate(float durationInMinutes, float defaultBotChance);
    void OnAfterLoaded();
    void Init();
    void Finish();
    // Stops the race. What is saved of it stays.
    void Dispose();

private:
    void SetPoints(RacingEventUnit& unit, BigNumber amount);
    double SecondsOfBots() const;
    void RecalculateBots();
    void RecalculatePlaces();
    void MarkForFinish() { data->state = RacingEventState::WaitingForFinish; }

    const RacingEventEntry& entry;
    const std::shared_ptr<RacingEventInstanceData> data;
    std::vector<Unit> places;  // the leader first
    bool wasDecided = false;   // the race was decided before the game was closed: nobody arrives any more
    Subject<dawn::Unit> onPlayerPointsUpdated;
    Lifetime running, timing;
};
using RacingEventInstancePtr = std::shared_ptr<RacingEventInstance>;

class RacingEventController : public EntityController, public IModePart {
public:
    static RacingEventController* Current() { return ServicesRegistry::Get<RacingEventController>(); }

    // There is none while no race runs.
    const Property<RacingEventInstancePtr>& Instance() const { return instance; }
    bool IsOnCooldown() const { return status->cooldownTimer != nullptr; }
    // Whether there can be one within that time, some hours from now or later.
    bool IsRaceWithin(TimeSpan time) const;

    // Begins a race if it is time for one. While the automated player plays, only he begins races.
    bool TryStart(bool isAutopilot = false);
    void ForceStart(int eventIndex);
    // Whether the race is over and the player has not been told.
    bool TryFinish() const { return instance.Get() && instance.Get()->State() == RacingEventState::WaitingForFinish; }
    // Pays the player for his place.
    void FinishEvent();

    void SetEntity(Entity& e) override;
    void Load() override;
    void Unload() override;
    void Disable() override { Unload(); }

private:
    void Create(int index);
    void InitInstance(RacingEventInstancePtr race);

    const RacingEventSettings* settings = nullptr;
    RacingEventStatus* status = nullptr;
    Property<RacingEventInstancePtr> instance;
    double startTime = 0;
    int lastMilestoneRegistered = 0;
    Lifetime loaded, racing;
};

// ---- what races tell. The index is the number of races of that kind before this one ----

class RacingEventMessage : public IEverywhereAnalyticsMessage {
public:
    RacingEventMessage(RacingEventInstancePtr instance, int index) : instance(std::move(instance)), index(index) {}
    const RacingEventInstancePtr instance;
    const int index;

protected:
    void AddRace(EventParameters& parameters) const;
    void AddStandings(EventParameters& parameters) const;
};
class RacingEventStartedMessage : public RacingEventMessage {
public:
    using RacingEventMessage::RacingEventMessage;
    std::string Id() const override { return "race_started"; }
    void FillInParameters(EventParameters& parameters) const override;
};
class RacingEventMilestoneMessage : public RacingEventMessage {
public:
    RacingEventMilestoneMessage(RacingEventInstancePtr instance, int index, int milestone)
        : RacingEventMessage(std::move(instance), index), milestone(milestone) {}
    std::string Id() const override { return "race_milestone_reached"; }
    void FillInParameters(EventParameters& parameters) const override;
    const int milestone;
};
class RacingEventFinishedMessage : public RacingEventMessage {
public:
    using RacingEventMessage::RacingEventMessage;
    int PlayerPlace() const { return instance->Player().place; }
    std::string Id() const override { return "race_finished"; }
    void FillInParameters(EventParameters& parameters) const override;
};

void RegisterRacingFeatures(Types& types);

}  // namespace dawn
