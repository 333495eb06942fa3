#pragma once

#include "framework/time/TimeSystem.h"
#include "game/city/CenterController.h"
#include "game/events/EventScreenArgs.h"
#include "game/events/EventScreenIds.h"
#include "game/events/EventSettings.h"

namespace dawn {

class BaseEventController;
class EventSkillController;
class EventStoreController;
class LeaderboardController;

// One of the event's goals.
class MilestoneController : public Object {
public:
    MilestoneController(int eventIndex, int index, const ObjectiveInfo& info, Property<bool>& claimed,
                        const Property<BigNumber>& collected);

    const int eventIndex, index;
    const ObjectiveInfo& info;

    const Property<bool>& IsCompleted() const { return isCompleted; }
    const Property<bool>& IsClaimed() const { return claimed; }
    bool HasReward() const { return isCompleted && !claimed; }
    // Some rewards are of use only in the event's city.
    bool CanClaim() const;
    // Grants its reward, once.
    void Claim();

private:
    Property<bool>& claimed;
    Property<bool> isCompleted;
    Lifetime life;
};

// What the clock on an event's button shows. Whoever shows it keeps it.
class IEventCycle {
public:
    virtual ~IEventCycle() = default;
    virtual bool IsActive() const = 0;
    virtual TimeSpan TimeLeft() const = 0;
    virtual std::shared_ptr<SimpleTimer> ProgressTimer() const = 0;  // may be none
};

// A timed event. It comes back on fixed days, which every device counts for itself:
//
//     Scheduled -> ReadyToStart -> Active, once the player enters -> WaitingForComplete -> Finished -> Scheduled
//
// The player enters a city of the event's own, which is made when he first comes and is gone with the event. What he
// earned there waits for him however long he stays away. Features such as a store or a table of rivals are parts of the
// event (PartsOfEvents in the .cpp), which its blueprint decides on. An event that is different derives from this
// class.
class BaseEventController : public IEventController, public ICurrencyIncomeSubProvider {
public:
    BaseEventController();
    ~BaseEventController() override;

    static std::vector<BaseEventController*> All();
    // Gives none for an event that the game doesn't have.
    static Found<BaseEventController> Find(EventID id);
    static Found<BaseEventController> At(int index) { return Find(static_cast<EventID>(index)); }
    // The event whose city is loaded.
    static Found<BaseEventController> Current();

    // ---- what it is ----

    virtual EventID ID() const = 0;
    // Where the player reads about it, enters it and takes his rewards. It is shown with EventInfoScreenArgs.
    virtual UiElementType EventScreen() const { return Screens::EventInfo; }
    void SetIndex(int newIndex) override { index = newIndex; }
    int Index() const override { return index; }
    DimensionName EventDimension() const { return dawn::EventDimension(index); }
    const EventSettingsComponent& Settings() const { return *settings; }
    const CenterCommonSettings& CenterSettings() const;
    std::string Name() const { return CenterSettings().name.Localize(); }
    std::string SceneName() const override { return settings->sceneName; }
    const ResourceSkin* ChipsResource() const {
        return settings->chipsResource ? settings->chipsResource.Get() : Skin(Currency::EventChipResource);
    }

    // ---- when it is ----

    const Property<EventStatus>& Status() const override { return instance->eventStatus; }
    // Whether the event is ready to start or active.
    const Property<bool>& IsActive() const { return isActive; }
    // Whether its button has a dot.
    virtual const Property<bool>& HasAlertIndicator() const { return isActive; }
    virtual DateTime LastEventFinishDate() const;
    virtual DateTime ActiveEventStartDate() const { return instance->startTime; }
    virtual DateTime ActiveEventFinishDate() const { return instance->finishTime; }
    // The time until the next status; zero while no timer runs.
    TimeSpan TimeLeft() const override { return timer ? timer->TimeLeft() : TimeSpan(); }
    const std::shared_ptr<SimpleTimer>& Timer() const { return timer; }
    virtual std::unique_ptr<IEventCycle> GetEventCycle();
    int EventsCompleted() const { return statistics->eventsCompleted; }
    // Whether the player can get there, and half of the event's days or more lie within that time.
    bool IsOpenWithin(TimeSpan time) const;

    // The only way in which the status changes.
    void ApplyStatus(EventStatus status) override;
    void OnStatusApplied() override;
    // Ends the event at once, whatever its status, and looks for the next one.
    void InterruptEvent(bool skipActiveEvent) { ApplyFinishStatus(skipActiveEvent); }

    // ---- who sees it, from the city where the player is ----

    virtual bool IsVisible() const;
    virtual bool IsLocked() const;
    // The building of the loaded city that the way there waits for.
    std::string LockedBy() const;
    virtual bool IsVisibleForWidget() const;
    // Tells the status, and again when a lock may have opened.
    Stream<EventStatus> UpdateStatusObservable() const;
    // False where a scenario has to lead the player there first; it may start that scenario.
    bool ShouldOpenEventScreen();
    // Lets chips look as they do in this event, as long as its screen is open.
    void LookAt(Lifetime& showing);
    const ResourceSkin* ShownChips() const override;
    // Whether its city has earned all that it could while nobody was there.
    bool ShouldOpenAfterWelcomeBackScreen() const;

    // ---- how far the player is ----

    const Property<BigNumber>& EventProgress() const { return instance->resourceCollected; }
    virtual const std::vector<ObjectiveInfo>& EventMilestones() const { return objectives->milestones; }
    // The milestone to reach next; none when all are reached.
    virtual const ObjectiveInfo* CurrentObjective() const;
    const ObjectiveInfo& LastObjective() const { return EventMilestones().back(); }
    const std::vector<std::shared_ptr<MilestoneController>>& MilestoneControllers() const { return milestones; }
    int MilestonesAmount() const { return static_cast<int>(EventMilestones().size()); }
    const Property<int>& MilestonesCompleted() const { return milestonesCompleted; }
    bool IsAnyMilestoneReached() const { return milestonesCompleted > 0; }

    // ---- what he gets at the end ----

    // Opens the event's screen, when rewards wait.
    void OnUserReadyToClaimRewards();
    // Grants everything and ends the event, in one step: there is no moment at which it could be had twice. Gives what
    // was granted, to be shown. Nothing unless rewards wait.
    Rewards ClaimAndComplete();
    // His place among his rivals; 0 where there are none.
    int PlayerPlace() const;
    std::vector<RewardInfo> RewardsOfPlace(int place) const;

    // ---- its city ----

    CenterController* Center() const { return center.Get(); }  // none until the player first comes
    EventSkillController* SkillController() const;
    EventStoreController* StoreController() const;
    LeaderboardController* Leaderboard() const;
    Task<> Load() override;
    void Unload() override;
    StackState SwitchTo() override { return center->SwitchTo(); }
    void OnRelocated() override;
    // What the city earns of the event's money and stars.
    bool Get(Currency id, CurrencyIncomeInfo& value) override;
    // By the skill that brings luck: whether a game of chance gives something twice.
    bool TryToDoubleProc() const;

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel = {}) override;
    void Disable() override;

protected:
    void PrimeInitialization() override;

    // Finds the next time at which it is on, which may be now. One that is on now can be left out.
    virtual void CalculateNextEventInterval(bool skipActiveEvent);
    // Comes when its time is up; the status is still the old one.
    virtual void OnEventWaitingToComplete() {}
    // Makes the rewards of the milestones, but does not grant them.
    virtual Rewards ClaimRewards();
    // Comes when the player has his rewards. Only then the event counts as completed.
    virtual void OnUserCompletedEvent();
    virtual void SendFinishAnalytics();
    // Deletes all that is left of the event and of its city.
    virtual void PurgeEntireEvent();
    // Counts what is earned in the city, as long as it is loaded.
    virtual Subscription GetMilestoneReachedSubscription(Lifetime& counting);
    // How the city's prices and times differ from those in the tables.
    virtual std::unique_ptr<IBalanceModifierService> CreateBalanceModifier() const;

    // Whether the event was planned while the clock was far ahead, and would not come for long.
    bool IsPlannedTooLate() const;
    void CreateMilestoneControllers();
    void CountEarned(BigNumber amount);
    // Raises the number of reached milestones, and tells.
    void SetMilestonesCompleted(int reached);
    void ApplyFinishStatus(bool skipActiveEvent);
    void StartStatusTimer(DateTime start, DateTime finish, EventStatus next);
    void PurgeTimer();
    void SetStatus(EventStatus status);
    // Sends the last report, and tells a player who is there that the event is over.
    void OnWindowClosed();
    void StartSendReports();
    void StopSendReports() { reporting.Renew(); }
    void SendProgressToReport(bool finish);
    static void PlayScenario(AssetId scenario, AuxiliaryTutorialType id);

    EventInstanceComponent* instance = nullptr;
    EventStatisticsComponent* statistics = nullptr;
    const EventTimeSettings* timeSettings = nullptr;

private:
    // Invites to one event at a time, when the player comes back to an ordinary city.
    void InviteAfterLongAbsence();
    std::vector<IEventPart*> Parts() const;
    void TakeCenter(Entity& city);

    int index = 0;
    bool isLookedAt = false;
    const EventSettingsComponent* settings = nullptr;
    const EventObjectivesSettings* objectives = nullptr;
    Property<bool> isActive;
    std::shared_ptr<SimpleTimer> timer;
    Handle<CenterController> center;
    std::vector<std::shared_ptr<MilestoneController>> milestones;
    Property<int> milestonesCompleted;
    std::unique_ptr<IBalanceModifierService> balanceModifier;
    int previousSecondsSinceStart = -1;
    Lifetime whileLoaded, counting, statusTime, reporting, offering;
};

}  // namespace dawn
