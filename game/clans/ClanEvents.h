#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "framework/time/TimeSystem.h"
#include "game/rewards/RewardContainer.h"
#include "game/server/ServerUser.h"

// What the members of a clan do together for a time: a clash, in which they collect points, and a raid, to which they
// send their armies. The server says which ones run, adds up what all members reported, and ends them.
namespace dawn {

struct AbsenceNews;

#define CLAN_EVENT_KINDS(X) X(ClashEvent, 0) X(RaidEvent, 1)
NAMED_ENUM(ClanEventType, int32_t, CLAN_EVENT_KINDS)

// How a stage of the clan's raid looks.
class RaidStageDescription : public Asset {
public:
    SpriteSource icon, picture;
    LocalizableText text;
    void Describe(Fields& fields) override { FIELDS(icon, picture, text); }
};

struct ClanEventReward {
    int requiredPoints = 0;  // of the whole clan
    Handle<const RewardContainerConfig> reward;
    Handle<const RaidStageDescription> stage;  // in raids
    void Describe(Fields& fields);
};

struct ClanEventSettings : Object {
    ClanEventType clanEventType = ClanEventType::ClashEvent;
    SpriteSource icon, pointsIcon;
    LocalizableText name, description;
    int pointsForOneAction = 1;
    std::vector<ClanEventReward> tableReward;  // by rising points; the last one again and again
    int extraRequiredPointsPerRepeatableReward = 10;

    // The highest reward that so many points reach, -1 for none.
    int RecalculateLastReceivedReward(int points) const;
    int GetRequiredPointsForReward(int index) const;
    const ClanEventReward& GetReward(int index) const;
    // Lists what designers got wrong.
    virtual std::vector<std::string> Validate() const { return {}; }
    void Describe(Fields& fields) override;
};

// The clan's raid: members send armies to it instead of to a camp.
struct RaidClanEventSettings : ClanEventSettings {
    int maxRaidCount = 2;                                             // a day
    int timerCycleHours = 15;                                         // at which the day begins
    LocalizableText notRunEventText, notInClanText, notRaidOpenText;  // why it can't be joined
    void Describe(Fields& fields) override;
};

struct ClanEventsSettings : SettingsComponent {
    // The settings of each event, by the name of what it counts.
    OrderedMap<std::string, std::shared_ptr<ClanEventSettings>> events;
    // The screens that tell of rewards: after an event of each type, and for those who left the clan.
    std::string rewardsClaimedScreen, raidClaimedScreen, simpleRewardsClaimedScreen;

    // Gives none for a counter that this game doesn't have.
    const ClanEventSettings* GetEventSettingsForCounter(const std::string& counter) const;
    const RaidClanEventSettings& RaidSettings() const;
    void Describe(Fields& fields) override;
};

// One running event. A kind is one class that says what counts:
//
//     class GemsClanEvent : public GenericClanEvent {
//         void Count() override { OnSpent(Currency::Gems, PointsPerAction()); }
class GenericClanEvent : public Object, public IBinarySerializable {
public:
    int EventId = 0;
    std::string Counter;

    // What the player did since the event began, and the part of it that the server does not know of.
    const Property<int>& LocalValue() const { return localValue; }
    const Property<int>& LocalValueAfterLastSync() const { return localValueAfterLastSync; }
    // What all members did: what the server knows, and that part of the player's.
    const Property<int>& ClanValue() const { return clanValue; }
    int GetLocalClanValue() const;
    // Tells at once, and whenever one of these values changes.
    Stream<Unit> Progress() const;

    // The highest reward that the clan has reached, -1 for none.
    const Property<int>& LastReceivedRewardIndex() const { return lastReceivedRewardIndex; }
    const Property<int>& LastCollectedRewardIndex() const { return lastCollectedRewardIndex; }
    bool HasRewards() const { return lastReceivedRewardIndex > lastCollectedRewardIndex; }
    const ClanEventReward& GetNextReward() const { return settings->GetReward(lastCollectedRewardIndex + 1); }
    int GetNextPointsTarget() const { return settings->GetRequiredPointsForReward(lastCollectedRewardIndex + 1); }
    // Grants the next reward, which flies from `sender`.
    void ClaimReward(SceneObject* sender = nullptr);
    // Grants all rewards that are due, and gives them to be shown.
    Rewards ClaimRewardOnFinish();
    // Marks the rewards up to that one as paid when the event ran before.
    void SetCollected(int index) { lastCollectedRewardIndex = index; }

    // Runs from the event's start to its end.
    const Property<std::shared_ptr<SimpleTimer>>& LastTime() const { return lastTime; }
    // The members, best first, wherever the player stands now. Empty until the server has told.
    const std::vector<LeaderboardUserData>& Users() const { return users.Get(); }
    Stream<Unit> UsersChanged() const;
    void UpdateUsersProgress(std::vector<LeaderboardUserData> members);

    const ClanEventSettings& Settings() const { return *settings; }
    ClanEventType GetEventType() const { return settings->clanEventType; }
    int PointsPerAction() const { return settings->pointsForOneAction; }
    RunningClanEventData ToServerRequestData() const { return {EventId, Counter, localValue, 0}; }

    // Begins to count. `forceSync` lets the clan ask the server at once.
    void Run(const ClanEventSettings& settings, Callback<void()> forceSync);
    bool IsRunning() const { return isRunning; }
    // Takes over what the server says of the event.
    void Learn(const ClanEventData& data);
    // The same where it answers to what was reported. Gives the points that it has yet to be told.
    virtual int Sync(const ClanEventData& data);
    // Stops counting, and forgets what was done.
    void Purge();

    void Save(SaveStream& s) override;

protected:
    // Subscribes, as long as `running`, to what counts.
    virtual void Count() = 0;
    void AddLocalPoints(int64_t amount);
    void OnSpent(Currency currency, int pointsForOne, Lifetime& life);

    Lifetime running;

private:
    const ClanEventSettings* settings = nullptr;
    Callback<void()> forceSyncAction;
    bool alreadySyncForCurrentReward = false, isRunning = false;
    Property<int> localValue{0}, localValueAfterLastSync{0}, clanValue{0};
    Property<int> lastReceivedRewardIndex{-1}, lastCollectedRewardIndex{-1};
    Property<std::shared_ptr<SimpleTimer>> lastTime;
    Property<std::vector<LeaderboardUserData>> users;
    Lifetime timing;
};

struct ClanEventsStatus : Component {
    std::vector<std::shared_ptr<GenericClanEvent>> clanEvents;
    // The ids of events that are over, with the last reward that was paid. A clock that goes back brings them again.
    OrderedMap<int, int> paidEvents;
    void Save(SaveStream& s) override;
};

// What the player is told when an event is over.
struct ClanEventRewardsClaimedContext {
    std::vector<std::shared_ptr<IReward>> Rewards;
    LeaderboardClanData ClanData;
    DateTime StartDate, FinishDate;
};
// Comes just before the player is told of the rewards.
struct ClanEventCloseMessage {};

class ClanEventsController : public EntityController {
public:
    static Found<ClanEventsController> Get() { return ServicesRegistry::Get<ClanEventsController>(); }

    // Gives none while no clash is on.
    GenericClanEvent* TryGetClanClashEvent() const { return TryGetClanEventForType(ClanEventType::ClashEvent); }
    GenericClanEvent* TryGetClanEventForType(ClanEventType type) const;
    std::vector<RunningClanEventData> GetCurrentEventsForServer() const;

    // Begins, brings up to date and ends events as the server says. Gives what is to be reported, 0 points for nothing.
    SyncPointData ApplyServerResponse(const std::vector<ClanEventData>& events);
    // The player has no clan any more. He gets what he had earned.
    void ResetEvents();
    // For developers: gives all rewards of the event, as after its end.
    void CheatOpenRewardWindowForCurrentEvent(ClanEventType type);

    // An event has brought the clan to its next reward, or is over.
    Stream<Unit> OnForceUpdate() const { return onForceUpdate.Stream(); }
    // The list of events has changed, or what one of them is.
    Stream<Unit> OnEventsChanged() const { return onEventsChanged.Stream(); }
    const ClanEventsSettings& Settings() const { return *settings; }

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel) override;

private:
    std::shared_ptr<GenericClanEvent> Find(int eventId) const;
    std::shared_ptr<GenericClanEvent> TryCreateEvent(const ClanEventData& data) const;
    void TakeResult(const ClanEventData& result);
    bool TryRunEvent(GenericClanEvent& event) const;
    void CloseEvent(const std::shared_ptr<GenericClanEvent>& event);
    void RememberPaid(const GenericClanEvent& event);
    void PayAndPurge(GenericClanEvent& event);
    void TellRewards(const GenericClanEvent& event, Rewards rewards);
    void TellNews(std::vector<AbsenceNews>& news);

    // A result whose screen waits for the player.
    struct UntoldResult {
        bool isRaid = false;
        int place = 0;
        Rewards rewards;
        Lifetime waiting;
    };
    std::vector<std::shared_ptr<UntoldResult>> untold;
    size_t farewells = 0;  // lists of what a clan has paid at the end, which wait as well

    ClanEventsStatus* status = nullptr;
    const ClanEventsSettings* settings = nullptr;
    Subject<Unit> onForceUpdate, onEventsChanged;
};

}  // namespace dawn
