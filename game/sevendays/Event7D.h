#pragma once

#include "framework/core/SequenceSSM.h"
#include "game/offers/Packs.h"
#include "game/sevendays/MilestoneRewards.h"
#include "game/sevendays/MultiRewardsQuests.h"

// The first seven days: a list of quests for each, packs to take, and rewards for the likes that quests bring. It comes
// once, when the player knows his way around, and each day opens at midnight by the server's time.
namespace dawn {

class Event7DConfig : public Asset {
public:
    std::vector<Handle<const MultiRewardsQuestList>> questLists;  // one for each day
    int eventDurationInDays = 15;                                 // the last day goes on till then
    Handle<const PeriodicQuestsRewardsConfig> rewardsConfig;
    std::vector<Handle<PackCollection>> packsConfig;  // one for each day, too
    void Describe(Fields& fields) override;
};
struct Event7DSettings : SettingsComponent {
    Handle<const Event7DConfig> config;
    void Describe(Fields& fields) override { FIELD(config, Required()); }
};

class Event7DStatus : public Component {
public:
    enum class TypeStatus : int32_t { None = 0, Running = 1, Finished = 2 };

    QuestsStatus quests;  // those of all days
    MilestoneRewardsStatus milestones;
    PackStatus packs;
    Property<TypeStatus> status{TypeStatus::None};
    // These are days, not moments.
    DateTime startDate, endDate, lastShowDate, lastDayOpenGameDate;

    void Save(SaveStream& s) override;
};

class Event7DService : public EntityController {
public:
    using TypeStatus = Event7DStatus::TypeStatus;
    static Event7DService* Get() { return ServicesRegistry::Get<Event7DService>(); }

    const Property<TypeStatus>& EventStatus() const { return status->status; }
    bool IsEventRunning() const { return EventStatus() == TypeStatus::Running; }
    int GetRewardDaysCount() const { return static_cast<int>(config->questLists.size()); }
    // The first day has index 0. The last one goes on to the end.
    int GetEventDayIndex() const;
    TimeSpan GetTimeLeft() const;
    // Whether the screen opens by itself: it does so once a day.
    bool IsShowToday() const;
    void SetShow();

    const MultiRewardsQuestsAggregator& Quests() const { return *quests; }
    const std::shared_ptr<MilestoneRewardsController>& Milestones() const { return milestones; }
    PackController& Packs() const { return *packs; }
    const std::vector<Handle<PackCollection>>& PacksConfig() const { return config->packsConfig; }
    // Whether quests, packs or milestones of the days up to today have something to take.
    bool HasSomethingToTake() const;
    // Tells when HasSomethingToTake may have changed.
    Stream<Unit> OnSomethingToTakeChanged() const;

    // A step of every load: begins the event, goes on with it, or ends it.
    static StackState UpdateEvent7dState();
    void Run();
    // For developers: resets everything, as if the event had never begun.
    void Reset();

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel = {}) override;
    void Disable() override;

private:
    void Update();
    bool IsEarlyTutorialDone() const;
    bool CheckEndEvent() const;
    void LoadQuests();
    void Stop();
    void TieSoldPacks();
    void GreetOncePerDay();

    const Event7DConfig* config = nullptr;
    Event7DStatus* status = nullptr;
    std::unique_ptr<MultiRewardsQuestsAggregator> quests;
    std::shared_ptr<MilestoneRewardsController> milestones;
    std::unique_ptr<PackController> packs;
    std::vector<std::shared_ptr<ITryBuy>> sales;  // sell the packs that cost money, also for payments that come late
    Lifetime active;
};

}  // namespace dawn
