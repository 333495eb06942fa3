/*
 * Keeps the clan events that the server tells of: counts the player's points, takes over the
 * clan's total and pays the rewards it has reached. The controller finds or creates an event by
 * its id and runs it with the settings for its counter; points then gather locally until
 * ApplyServerResponse fetches them through Sync. What is due lies between two indexes, the last
 * collected reward and the last received one. Run has to come before whatever reads an event's
 * settings, since a loaded or new event has none, so the controller goes through TryRunEvent
 * first.
 */
#include "game/clans/ClanEvents.h"

#include <algorithm>
#include <climits>

#include "engine/content/Assets.h"
#include "engine/reactive/Combine.h"
#include "framework/core/SavedNumbers.h"
#include "framework/entities/EntityRx.h"
#include "framework/localization/Tokens.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/UiManager.h"
#include "game/city/AbsenceNews.h"
#include "game/clans/ClanController.h"
#include "game/clans/ClanEventKinds.h"
#include "game/resources/CurrencyProviders.h"
#include "game/rewards/RewardSummary.h"
#include "game/server/ServerLimits.h"

namespace dawn {

// ---- rewards ----

constexpr int MostRepeats = 10'000;  // of the last one

// Adds in 64 bits, then cuts to what an int holds: 2'000'000'000 + 500'000'000 gives
// 2'147'483'647, and a negative sum gives 0.
static int Sum(int64_t a, int64_t b) { return static_cast<int>(std::clamp<int64_t>(a + b, 0, INT_MAX)); }

void ClanEventReward::Describe(Fields& fields) { FIELDS(requiredPoints, reward, stage); }

void ClanEventSettings::Describe(Fields& fields) {
    FIELDS(clanEventType, icon, pointsIcon, name, description, pointsForOneAction);
    FIELD(tableReward, AtLeast(1));
    FIELDS(extraRequiredPointsPerRepeatableReward);
}

// Counts on rows by rising points. With rows at 10, 20 and 50 and a step of 10, 5 points give -1,
// 25 give 1, and 75 give 4: index 2 for the last row and (75 - 50) / 10 = 2 repeats.
int ClanEventSettings::RecalculateLastReceivedReward(int points) const {
    const auto next = std::ranges::find_if(tableReward, [&](const auto& row) { return row.requiredPoints > points; });
    const int reached = static_cast<int>(next - tableReward.begin()) - 1, step = extraRequiredPointsPerRepeatableReward;
    // An empty table has to leave before back() is read below, and a step of 0 before it divides.
    if (tableReward.empty() || next != tableReward.end() || step <= 0) return reached;
    // However much the server says that the clan has done.
    return reached + std::min((points - tableReward.back().requiredPoints) / step, MostRepeats);
}

// The reverse of the reckoning above: with the same rows, index 1 asks for 20 points and index 4
// for 50 + 10 * 2 = 70.
int ClanEventSettings::GetRequiredPointsForReward(int index) const {
    const int last = static_cast<int>(tableReward.size()) - 1;
    return Sum(GetReward(index).requiredPoints,
               int64_t{extraRequiredPointsPerRepeatableReward} * std::max(index - last, 0));
}

const ClanEventReward& ClanEventSettings::GetReward(int index) const {
    // An index past the end gives the last row, which is how it repeats. For an empty table the
    // index becomes 0 and at() throws.
    return tableReward.at(
        static_cast<size_t>(std::clamp(index, 0, std::max(static_cast<int>(tableReward.size()) - 1, 0))));
}

void RaidClanEventSettings::Describe(Fields& fields) {
    ClanEventSettings::Describe(fields);
    FIELDS(maxRaidCount, timerCycleHours, notRunEventText, notInClanText, notRaidOpenText);
}

void ClanEventsSettings::Describe(Fields& fields) {
    FIELDS(events, rewardsClaimedScreen, raidClaimedScreen, simpleRewardsClaimedScreen);
}

const ClanEventSettings* ClanEventsSettings::GetEventSettingsForCounter(const std::string& counter) const {
    const auto* found = events.Find(counter);
    return found ? found->get() : nullptr;
}

const RaidClanEventSettings& ClanEventsSettings::RaidSettings() const {
    static const RaidClanEventSettings none;
    const auto* raid = dynamic_cast<const RaidClanEventSettings*>(GetEventSettingsForCounter(RaidClanEvent::Counts));
    return raid ? *raid : none;
}

// ---- one event ----

int GenericClanEvent::GetLocalClanValue() const { return Sum(clanValue, localValueAfterLastSync); }

Stream<Unit> GenericClanEvent::Progress() const {
    return Merge(clanValue.Changes().AsUnit(), localValueAfterLastSync.Changes().AsUnit(),
                 lastCollectedRewardIndex.Changes().AsUnit(), lastReceivedRewardIndex.Changes().AsUnit())
        .StartWith(Unit{});
}

Stream<Unit> GenericClanEvent::UsersChanged() const { return users.Stream().AsUnit(); }

// `members` comes by value because AddLocalPoints passes the very list that is replaced here. The
// player's own row takes the local value, which may be ahead of the server's.
void GenericClanEvent::UpdateUsersProgress(std::vector<LeaderboardUserData> members) {
    for (LeaderboardUserData& member : members) {
        if (ClanController::Get()->IsMe(member.uid)) member.value = localValue;
    }
    std::ranges::stable_sort(members, std::greater(), &LeaderboardUserData::value);
    for (size_t i = 0; i < members.size(); ++i) members[i].pos = static_cast<int>(i) + 1;
    users.SetAndNotify(std::move(members));
}

void GenericClanEvent::Run(const ClanEventSettings& with, Callback<void()> forceSync) {
    settings = &with;
    forceSyncAction = std::move(forceSync);
    isRunning = true;
    users.SetAndNotify({});
    // A timer that came with a save needs this event's callback for its end, so it is started
    // again.
    if (lastTime.Get() && lastTime.Get()->IsActive()) {
        timing.Renew();
        lastTime.Get()->Restart(timing, [this] { forceSyncAction(); });
    }
    // Earlier subscriptions end first, or Count would add a second set and points would count
    // twice. Count may also read PointsPerAction, so `settings` must be set by now.
    running.Renew();
    Count();
}

void GenericClanEvent::OnSpent(Currency currency, int pointsForOne, Lifetime& life) {
    Data(currency)->OnValueChangedByDelta().Subscribe(life, [this, pointsForOne](BigNumber change) {
        if (change < 0) AddLocalPoints(int64_t{pointsForOne} * (-change).AsInt());
    });
}

void GenericClanEvent::AddLocalPoints(int64_t amount) {
    if (amount <= 0) return;
    amount = std::min<int64_t>(amount, INT_MAX);
    localValue = Sum(localValue, amount);
    localValueAfterLastSync = Sum(localValueAfterLastSync, amount);
    UpdateUsersProgress(Users());
    // The flag is touched only once the target is reached, as || stops before it otherwise. The
    // first points to get there ask for a sync, and later ones don't until ClaimReward clears the
    // flag.
    if (GetLocalClanValue() < GetNextPointsTarget() || std::exchange(alreadySyncForCurrentReward, true)) return;
    forceSyncAction();
}

int GenericClanEvent::Sync(const ClanEventData& data) {
    // Learn still needs the unsynced part to tell how the player's value is made up, so it is
    // cleared only afterwards. The caller gets these points once and has to pass them on.
    Learn(data);
    const int toReport = localValueAfterLastSync;
    localValueAfterLastSync = 0;
    return toReport;
}

// Takes the server's player value only where it is higher. If nothing of the local value was
// reported yet, it is added: 40 from the server and 7 here give 47. If 30 are here and 7 of them
// are unreported, the result is 40.
void GenericClanEvent::Learn(const ClanEventData& data) {
    const int toReport = localValueAfterLastSync, before = clanValue;
    // The server knows of more where the player was without this clan meanwhile. What he did since goes on from there.
    if (data.playerValue > localValue) localValue = Sum(data.playerValue, localValue == toReport ? toReport : 0);
    clanValue = std::max(data.clanValue, 0);
    const int reached = settings->RecalculateLastReceivedReward(clanValue);
    // What the clan has reached stays reached, though the game may ask for more since its last update.
    lastReceivedRewardIndex = clanValue < before ? reached : std::max<int>(reached, lastReceivedRewardIndex);
    // The start is reckoned back from the end: with 600 seconds left of 3600, the timer began 3000
    // seconds ago. Negative times count as 0.
    const DateTime end = TimeSystem::Get().DateTimeNow() + TimeSpan::FromSeconds(std::max(data.timeToEnd, 0));
    timing.Renew();
    lastTime = TimeSystem::Get().AddTimer(timing, end - TimeSpan::FromSeconds(std::max(data.totalTime, 0)), end,
                                          [this] { forceSyncAction(); });
}

// Both indexes, the timer and the settings stay, since RememberPaid and TellRewards read them
// after the purge. With isRunning off, TryRunEvent can start the event again.
void GenericClanEvent::Purge() {
    localValue = 0;
    localValueAfterLastSync = 0;
    clanValue = 0;
    isRunning = false;
    timing.Renew();
    running.Renew();
}

static Rewards Grant(std::vector<RewardInfo> rewards) {
    Rewards granted;
    for (auto& reward : CreateRewards(JoinReward(rewards))) {
        reward->Claim();
        granted.push_back(std::move(reward));
    }
    return granted;
}

void GenericClanEvent::ClaimReward(SceneObject* sender) {
    if (!HasRewards()) return;
    // Has to be read before the index moves on, since GetNextReward looks one past it. The
    // reference stays good, as it points into the settings.
    const auto& next = GetNextReward().reward;
    lastCollectedRewardIndex = lastCollectedRewardIndex + 1;
    alreadySyncForCurrentReward = false;
    if (!next) return;
    for (const auto& reward : Grant(next->rewards)) reward->OnAfterClaimed(sender);
}

Rewards GenericClanEvent::ClaimRewardOnFinish() {
    std::vector<RewardInfo> due;
    // With 3 rows, 1 as the last collected index and 4 as the last received, this takes indexes 2,
    // 3 and 4, and GetReward gives the last row for all three.
    for (; HasRewards(); lastCollectedRewardIndex = lastCollectedRewardIndex + 1) {
        if (const auto& next = GetNextReward().reward)
            due.insert(due.end(), next->rewards.begin(), next->rewards.end());
    }
    return Grant(std::move(due));
}

void GenericClanEvent::Save(SaveStream& s) {
    s(EventId, Counter, localValue, localValueAfterLastSync, clanValue, lastReceivedRewardIndex,
      lastCollectedRewardIndex);
    std::shared_ptr<SimpleTimer> timer = lastTime;
    if (!s.IsLoading() && !timer) timer = std::make_shared<SimpleTimer>();
    s.Object(timer);
    lastTime = std::move(timer);
    if (!s.IsLoading()) return;
    constexpr int mostRewards = MostRepeats + 1000;
    // A limited value would pay for all of these rewards, so the save is refused.
    if (lastReceivedRewardIndex > mostRewards) throw SerializationError("no event of a clan has so many rewards");
    LimitSaved(lastReceivedRewardIndex, -1);
    LimitSaved(lastCollectedRewardIndex, -1, mostRewards);
    for (Property<int>* points : {&localValue, &localValueAfterLastSync, &clanValue}) LimitSaved(*points, 0);
}

// ---- all of them ----

// Whoever runs a server may tell of any number of events, whose results wait for the player.
constexpr size_t MostPaidEvents = 100, MostWindows = 4;

void ClanEventsStatus::Save(SaveStream& s) {
    s.ObjectList(clanEvents);
    // A save from before 3400 holds no such map, and reading one would take the bytes that follow.
    if (s.Since(3400)) s(paidEvents);
    if (!s.IsLoading()) return;
    KeepLast(clanEvents, MostClanEvents);
    KeepLast(paidEvents, MostPaidEvents);
}

void ClanEventsController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<ClanEventsStatus>();
    settings = &e.Settings<ClanEventsSettings>();
    for (const auto& [counter, kind] : settings->events) {
        if (!kind) continue;
        for (const std::string& problem : kind->Validate()) Assets::Get().Report(counter + ": " + problem);
    }
    Lifetime& life = UntilDisabled(e);
    ServicesRegistry::Register(life, *this);
    Message::Receive<ClanEventData>().Subscribe(life, [this](const ClanEventData& result) { TakeResult(result); });
    Message::Receive<WelcomeBackMessage>().Subscribe(
        life, [this](const WelcomeBackMessage& message) { TellNews(message.news); });
    // The events' timers and subscriptions can call into this controller through the callback
    // given to Run, so they have to stop when it is disabled.
    life.Add(Subscription([this] {
        for (const auto& event : status->clanEvents) event->Purge();
    }));
}

Task<bool> ClanEventsController::Initialize(CancellationToken) {
    for (const auto& event : status->clanEvents) TryRunEvent(*event);
    return Task<bool>::From(true);
}

std::shared_ptr<GenericClanEvent> ClanEventsController::Find(int eventId) const {
    const auto found = std::ranges::find(status->clanEvents, eventId, [](const auto& event) { return event->EventId; });
    return found == status->clanEvents.end() ? nullptr : *found;
}

GenericClanEvent* ClanEventsController::TryGetClanEventForType(ClanEventType type) const {
    for (const auto& event : status->clanEvents) {
        // IsRunning has to be asked first: an event that never ran has no settings, and
        // GetEventType reads them.
        if (event->IsRunning() && event->GetEventType() == type) return event.get();
    }
    return nullptr;
}

std::vector<RunningClanEventData> ClanEventsController::GetCurrentEventsForServer() const {
    std::vector<RunningClanEventData> all;
    for (const auto& event : status->clanEvents) all.push_back(event->ToServerRequestData());
    return all;
}

// False for one whose kind has left the game since.
bool ClanEventsController::TryRunEvent(GenericClanEvent& event) const {
    // Running it again would empty its users and renew its subscriptions with each server
    // response.
    if (event.IsRunning()) return true;
    const ClanEventSettings* of = settings->GetEventSettingsForCounter(event.Counter);
    if (of) event.Run(*of, [this] { onForceUpdate.Emit(); });
    return of != nullptr;
}

std::shared_ptr<GenericClanEvent> ClanEventsController::TryCreateEvent(const ClanEventData& data) const {
    if (!settings->GetEventSettingsForCounter(data.counter)) return nullptr;
    std::shared_ptr<GenericClanEvent> event = MakeClanEvent(data.counter);
    if (!event) return nullptr;
    event->EventId = data.eventId;
    event->Counter = data.counter;
    // Set before HasRewards is asked: if index 2 was paid and the clan has reached 4, only 3 and 4
    // are due.
    if (const int* paid = status->paidEvents.Find(data.eventId)) event->SetCollected(std::clamp(*paid, -1, 1'000'000));
    TryRunEvent(*event);
    event->Sync(data);
    return event;
}

// The clan has gone on without the player until the event's end, or until he was sent away. He is paid when the server
// lists the event no more, and if he has been paid by then, he gets the rest. Whoever was sent away is paid at once: he
// may be in another clan by now, for which the event goes on.
void ClanEventsController::TakeResult(const ClanEventData& result) {
    const auto event = Find(result.eventId);
    if (event && result.timeToEnd < 1) {
        // Learn instead of Sync, as this doesn't answer a report: unreported points stay to be
        // reported.
        if (TryRunEvent(*event)) event->Learn(result);
        return;
    }
    auto left = TryCreateEvent(result);
    if (!left) return;
    if (event) left->SetCollected(event->LastCollectedRewardIndex());
    if (!left->HasRewards()) return;
    if (result.timeToEnd < 1) {
        // The event wasn't listed before. It waits here until ApplyServerResponse closes and pays
        // it.
        status->clanEvents.push_back(std::move(left));
        // A full list pays the newcomer at once. The copied pointer is needed because CloseEvent
        // erases the element that it would otherwise refer to.
        if (status->clanEvents.size() > MostClanEvents) CloseEvent(std::shared_ptr(status->clanEvents.back()));
        return;
    }
    PayAndPurge(*left);
    RememberPaid(*left);
    // Keeps the listed event from paying the same rewards when it closes.
    if (event) event->SetCollected(left->LastCollectedRewardIndex());
}

SyncPointData ClanEventsController::ApplyServerResponse(const std::vector<ClanEventData>& events) {
    SyncPointData report;
    for (const ClanEventData& data : events) {
        const auto event = Find(data.eventId);
        if (!event) {
            if (data.timeToEnd < 1) continue;
            if (auto created = TryCreateEvent(data)) status->clanEvents.push_back(std::move(created));
            continue;
        }
        if (!TryRunEvent(*event)) continue;
        if (const int points = event->Sync(data); points > 0) {
            // The space depends on Points, so Source has to grow first: 5 from gem_counter and 7
            // from merger_counter give "gem_counter merger_counter" and 12.
            report.Source += (report.Points > 0 ? " " : "") + event->Counter;
            report.Points = Sum(report.Points, points);
        }
        // Closed after Sync, so that the final clan total decides the rewards.
        if (data.timeToEnd < 1) CloseEvent(event);
    }
    // Goes over a copy, since CloseEvent erases from the list. An empty answer closes all events.
    for (const auto& event : std::vector(status->clanEvents)) {
        if (!std::ranges::count(events, event->EventId, &ClanEventData::eventId)) CloseEvent(event);
    }
    onEventsChanged.Emit();
    return report;
}

void ClanEventsController::RememberPaid(const GenericClanEvent& event) {
    status->paidEvents.Set(event.EventId, event.LastCollectedRewardIndex());
    KeepLast(status->paidEvents, MostPaidEvents);
}

void ClanEventsController::TellRewards(const GenericClanEvent& event, Rewards rewards) {
    // The rewards are granted already, so with four results waiting only the telling is left out.
    if (untold.size() >= MostWindows) return;
    const bool isRaid = event.GetEventType() == ClanEventType::RaidEvent;
    const auto timer = event.LastTime().Get();
    const auto result = std::make_shared<UntoldResult>();
    result->isRaid = isRaid;
    result->place = ClanController::Get()->GetClanAsData().pos;
    result->rewards = rewards;
    untold.push_back(result);
    result->waiting.EndWith(UntilDisabled(*entity));
    ShowWhenFree(result->waiting, isRaid ? settings->raidClaimedScreen : settings->rewardsClaimedScreen,
                 ClanEventRewardsClaimedContext{std::move(rewards), ClanController::Get()->GetClanAsData(),
                                                timer ? timer->StartTime() : DateTime(),
                                                timer ? timer->FinishTime() : DateTime()},
                 {.priority = UiPriorities::ClanEventReward,
                  .callback = [this, result](UIElementBase*) { std::erase(untold, result); }});
}

// Who has been away hears of it together with all else.
void ClanEventsController::TellNews(std::vector<AbsenceNews>& news) {
    for (const auto& result : untold) {
        const char* what = result->isRaid       ? "{back.clanRaid}"
                           : result->place == 1 ? "{back.clanFirst}"
                                                : "{back.clanClash}";
        news.push_back({.who = {{{.guid = "🏆"}}},
                        .what = LocalizableText{what}.Localize({Tokens::Amount(std::to_string(result->place))}),
                        .brings = ListTogether(result->rewards),
                        .take = [this, result] {
                            // Withdraws the waiting screen. The result is then taken out here
                            // instead of in that screen's callback, and the lambda's own pointer
                            // keeps it alive for the loop.
                            result->waiting.Renew();
                            std::erase(untold, result);
                            for (const auto& reward : result->rewards) reward->OnAfterClaimed();
                        }});
    }
}

void ClanEventsController::CloseEvent(const std::shared_ptr<GenericClanEvent>& event) {
    // Taken out first, so whoever hears the message below finds the event gone. `event` must not
    // be a reference into this list.
    std::erase(status->clanEvents, event);
    if (!TryRunEvent(*event)) return;  // its rewards are not known any more
    Rewards rewards = event->ClaimRewardOnFinish();
    if (event->LastCollectedRewardIndex() >= 0) RememberPaid(*event);
    event->Purge();
    if (rewards.empty()) return;
    Message::Publish(ClanEventCloseMessage{});
    TellRewards(*event, std::move(rewards));
}

void ClanEventsController::CheatOpenRewardWindowForCurrentEvent(ClanEventType type) {
    const GenericClanEvent* event = TryGetClanEventForType(type);
    if (!event) return;
    // Takes the rows once each and leaves the indexes alone, so what the clan has earned stays
    // due.
    std::vector<RewardInfo> all;
    for (const ClanEventReward& row : event->Settings().tableReward) {
        if (row.reward) all.insert(all.end(), row.reward->rewards.begin(), row.reward->rewards.end());
    }
    TellRewards(*event, Grant(std::move(all)));
}

void ClanEventsController::PayAndPurge(GenericClanEvent& event) {
    Rewards rewards = event.ClaimRewardOnFinish();
    event.Purge();
    // Only the screen depends on this, as the rewards were claimed above. `farewells` falls again
    // in the screen's callback, so up to four can wait at a time.
    if (rewards.empty() || farewells >= MostWindows) return;
    ++farewells;
    ShowWhenFree(UntilDisabled(*entity), settings->simpleRewardsClaimedScreen, std::move(rewards),
                 {.priority = UiPriorities::Highest, .callback = [this](UIElementBase*) { --farewells; }});
}

void ClanEventsController::ResetEvents() {
    for (const auto& event : status->clanEvents) {
        // The events stay listed with their collected indexes, so a later CloseEvent doesn't pay
        // these rewards again but records them in paidEvents.
        if (TryRunEvent(*event)) PayAndPurge(*event);
    }
    onEventsChanged.Emit();
}

}  // namespace dawn
