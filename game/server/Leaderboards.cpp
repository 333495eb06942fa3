/*
 * Keeps weekly tables whose points and places come from a server. The base controller asks for
 * them, adds the points made since the last answer, and claims the rewards for places. The merge
 * controller adds a point for each merge and turns points into an index of rewards; those between
 * the last collected and the last received index are still to be granted. When a week ends,
 * shouldReset holds the new one back until TryReset has paid the old one.
 */
#include "game/server/Leaderboards.h"

#include <algorithm>
#include <ranges>

#include "framework/core/SavedNumbers.h"
#include "framework/entities/EntityRx.h"
#include "framework/localization/Tokens.h"
#include "framework/time/SavedMoments.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/city/AbsenceNews.h"
#include "game/rewards/RewardSummary.h"
#include "gameserver/Community.h"

namespace dawn {

// ---- rows ----

LeaderboardUserData PlayerLeaderboardUnit::AsUserData() const {
    return {.uid = id,
            .companyName = avatar.Name(),
            .avatarId = avatar.PortraitIndex(),
            .value = points->AsInt(),
            .pos = place};
}

ServerLeaderboardUnit::ServerLeaderboardUnit(const LeaderboardUserData& data)
    : id(data.uid), avatar(data.companyName, data.avatarId) {
    points = data.value;
    place = data.pos;
}

// ---- any table ----

void ServerLeaderboardController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    // Ends the timer and the running requests when the entity is disabled.
    UntilDisabled(e).Add(Subscription([this] {
        timing.End();
        life.End();
    }));
    totalPoints.Follow(life, [this] { return player.points.Get() + localPoints; }, player.points, localPoints);
}

void ServerLeaderboardController::Setup(const std::shared_ptr<QuillonServerUser>& server) {
    user = server;
    player.id = ServerUserController::Get()->Me();
}

bool ServerLeaderboardController::ShouldTryToSendRequests() const {
    return user && ServerUserController::Get() && ServerUserController::Get()->ShouldTryToSendRequests();
}

Task<bool> ServerLeaderboardController::Sync() {
    if (!ShouldTryToSendRequests()) co_return false;
    player.id = ServerUserController::Get()->Me();  // each server has its own
    // Answers can overtake each other. If request 5 is answered before request 4, newestKnown is 5
    // and the older answer is dropped when it comes.
    const int asked = ++lastAsked;
    const ResponseData<LeaderboardStatusResponse> response = co_await user->LeaderboardPlace(LeaderboardID());
    if (!response.isValid || life.HasEnded() || asked < newestKnown) co_return false;
    newestKnown = asked;
    // A week may be over before we hear of it; asked at once, the server would say the same.
    constexpr int64_t shortest = 10, week = 7 * 24 * 60 * 60;
    player.place = LimitedPlace(response.data.pos);
    // The timer goes before the points: for merges it notes whether a week is over, and SyncPoints
    // depends on that. A remaining time of 0 becomes 10 seconds.
    SyncResetTimer(TimeSystem::Get().DateTimeNow() +
                   TimeSpan::FromSeconds(std::clamp(response.data.resetTime, shortest, week)));
    SyncPoints(std::max(response.data.value, 0));
    isReady = true;
    co_return true;
}

void ServerLeaderboardController::SyncResetTimer(DateTime finishTime) {
    timing.Renew();
    resetTimer = TimeSystem::Get().AddTimer(timing, finishTime - TimeSpan::FromDays(7), finishTime, [this] {
        // This runs under `life`, as the answer renews `timing` and would end the task that is
        // still at work on it.
        Start(life, [this](CancellationToken) -> Task<> { co_await Sync(); });
    });
}

void ServerLeaderboardController::SyncPoints(int pointsOnServer) {
    // Cleared first, so that the total, which follows both values, doesn't count the same points
    // twice for a moment.
    localPoints = 0;
    player.points = pointsOnServer;
}

Task<ResponseData<std::vector<LeaderboardUserData>>> ServerLeaderboardController::GetUsers(int fromPlace, int amount,
                                                                                           CancellationToken cancel) {
    if (!ShouldTryToSendRequests()) return Task<ResponseData<std::vector<LeaderboardUserData>>>::From();
    return user->LeaderboardUsers(LeaderboardID(), fromPlace, amount, cancel);
}

// Pays only what a better place adds to one that was paid before. If place 3 brings 100 coins and
// 2 chests, and place 8 brought 60 coins and 2 chests, 40 coins are left and the chests drop out.
std::vector<RewardInfo> ServerLeaderboardController::RewardsOf(const LeaderboardRewardActionData& reward) const {
    std::vector<RewardInfo> rewards = GetPlaceRewards(reward.place);
    // Here 0 means that nothing was paid yet. Looked up as a place, it would match the first entry
    // of the merge table.
    if (reward.before == 0) return rewards;
    const std::vector<RewardInfo> had = GetPlaceRewards(reward.before);
    std::vector<RewardInfo> more;
    for (RewardInfo& each : rewards) {
        BigNumber amount = each.GetAmount();
        for (const RewardInfo& other : had) {
            if (each.IsSameTypeAs(other)) amount -= other.GetAmount();
        }
        if (amount <= 0) continue;
        if (each.IsCurrency()) each = RewardInfo::AbsoluteResource(each.type, amount, false);
        else each.amount = amount.AsInt();
        more.push_back(std::move(each));
    }
    return more;
}

bool ServerLeaderboardController::ClaimPlaceRewards(const LeaderboardRewardActionData& reward) {
    const auto& open = ServerUserController::Get()->UnresolvedLeaderboardRewards().Get();
    // Only a reward that is still on the open list is paid, so a second claim of it returns false
    // and grants nothing.
    if (reward.leaderboardId != LeaderboardID() || !std::ranges::count(open, reward)) return false;
    // Worked out first, as `reward` must not be read once it is marked as taken.
    const Rewards due = CreateRewards(RewardsOf(reward));
    ServerUserController::Get()->OnRewardTaken(reward);  // which may be what the caller looks at
    for (const auto& granted : due) {
        granted->Claim();
        granted->OnAfterClaimed();
    }
    return true;
}

// ---- merges ----

constexpr int MostRewardsOfAWeek = 10'000;
static const TimeSpan Slack = TimeSpan::FromHours(1);  // by which two answers may differ about the end of a week

void MergeLeaderboardStatus::Save(SaveStream& s) {
    s(finishTime, lastReceivedRewardIndex, lastCollectedRewardIndex, shouldReset);
    if (s.Since(3300)) s(settledMerges);
    // A toldMerges of -1 marks a save without these counts. SetEntity and Setup look for it and
    // fill in what they can.
    if (s.Since(3400)) s(earlierMerges, toldMerges, olderSaveTime);
    else toldMerges = -1;
    if (!s.IsLoading()) return;
    // A limited value would pay for all of these rewards, so the save is refused.
    if (lastReceivedRewardIndex > MostRewardsOfAWeek) throw SerializationError("no week has so many rewards");
    // The indexes start at 0, so -1 stands for no reward yet.
    LimitSaved(lastReceivedRewardIndex, -1);
    LimitSaved(lastCollectedRewardIndex, -1, MostRewardsOfAWeek);
    LimitSaved(settledMerges, 0);
    LimitSaved(earlierMerges, 0);
}

void MergePointsReward::Describe(Fields& fields) { FIELDS(requiredPoints, reward); }
void LeaderboardPlaceReward::Describe(Fields& fields) { FIELDS(requiredPlace, reward); }
void MergeLeaderboardSettings::Describe(Fields& fields) {
    FIELDS(table, extraRequiredPointsPerRepeatableReward, placesTable);
}

void MergeLeaderboardController::SetEntity(Entity& e) {
    ServerLeaderboardController::SetEntity(e);
    // Stands in for missing settings, so that the other methods find empty tables and need no
    // check for null.
    static const MergeLeaderboardSettings none;
    settings = e.GetStaticComponent<MergeLeaderboardSettings>();
    if (!settings) settings = &none;
    status = &e.GetOrAddComponent<MergeLeaderboardStatus>();
    // An hour before its end is still within the saved week. The check keeps an empty finish time
    // from being taken below the earliest date.
    if (status->toldMerges < 0 && status->finishTime > DateTime() + Slack)
        status->olderSaveTime = status->finishTime - Slack;
    LimitPast(status->olderSaveTime);
    Message::Receive<WelcomeBackMessage>().Subscribe(
        UntilDisabled(e), [this](const WelcomeBackMessage& message) { TellNews(message.news); });
}

void MergeLeaderboardController::Setup(const std::shared_ptr<QuillonServerUser>& server) {
    ServerLeaderboardController::Setup(server);
    // A second Setup would otherwise leave two subscriptions, and each merge would count twice.
    merging.Renew();
    merging.EndWith(UntilDisabled(*entity));
    if (auto* board = ServicesRegistry::Get<IMergeCounter>()) {
        board->Merged().Subscribe(merging, [this] {
            AddLocalPoints(1);
            // The server hears of a new reward at once: the week may be over in a minute.
            const int points = LocalPoints()->AsInt();
            // Only a merge that reaches a new reward asks for a sync. If the first one needs 10
            // points, the step from 9 to 10 does, and that from 10 to 11 doesn't.
            if (ReachedReward(points) == ReachedReward(points - 1)) return;
            Start(merging, [](CancellationToken) -> Task<> { co_await ServerUserController::Get()->Sync(); });
        });
        if (status->toldMerges < 0) GuessEarlierMerges(board->MergesCount());
    }
}

// Guesses the merges before this week, as an older save only knows which reward its week had reached.
void MergeLeaderboardController::GuessEarlierMerges(int merges) {
    status->toldMerges = merges = std::max(merges, 0);
    // There is nothing to guess without a known week, while a reset is due, or if the save has a
    // count of its own.
    if (status->finishTime == DateTime() || status->shouldReset || status->settledMerges > 0) return;
    const auto points = std::views::iota(0, merges);
    // Finds the most merges that fit the reward reached, and counts the rest as earlier. With
    // rewards at 10 and 25 points, the first one received and 100 merges in all, 24 fit and 76 are
    // settled. The search halves the range, so ReachedReward must not fall as points rise.
    const auto tooMany = std::ranges::partition_point(
        points, [this](int each) { return ReachedReward(each + 1) <= status->lastReceivedRewardIndex; });
    status->settledMerges = status->earlierMerges = static_cast<int>(points.end() - tooMany);
    areMergesGuessed = true;
}

int MergeLeaderboardController::MergesOfEarlierWeeks() const {
    // No server has told yet that the week is over, and one that hasn't seen it would count its merges once more.
    const bool isOver = status->finishTime > DateTime() && status->finishTime + Slack < ServerTimeController::Now();
    // toldMerges is the count at the last answer or guess. Merges made since then are left to the
    // new week.
    return isOver ? std::max(status->toldMerges, 0) : status->earlierMerges;
}

bool MergeLeaderboardController::WasPlacedInOlderSave(int week) const {
    return week > 0 && week < gameserver::WeekOf(status->olderSaveTime.UnixSeconds());
}

void MergeLeaderboardController::SyncResetTimer(DateTime finishTime) {
    ServerLeaderboardController::SyncResetTimer(finishTime);
    // A server may go by the clock of the player's device. So a week is over when it has come to its end, and not when
    // the next one seems to be further off; and one that is far too late was told by a clock that was ahead.
    const TimeSpan left = status->finishTime - ServerTimeController::Now();
    // If the saved end was five minutes ago and the new one is a week later, the week is over. If
    // both ends are within the hour, it is the same week. A first answer finds no saved end and
    // also counts as over, but with no reward received it asks for no reset.
    const bool isOver = left <= Slack && finishTime - status->finishTime > Slack;
    // One that has brought nothing needs no end. So it has one end, too, when the clock goes back and forth.
    if (isOver && status->lastReceivedRewardIndex >= 0) status->shouldReset = true;
    // If the counter stood at 120 at the last answer and stands at 130 now, 120 are settled and
    // the new week can count 10.
    if (isOver) status->settledMerges = status->earlierMerges = std::max(status->toldMerges, 0);
    if (isOver || left > TimeSpan::FromDays(7) + Slack) status->finishTime = finishTime;
}

void MergeLeaderboardController::SyncPoints(int pointsOnServer) {
    // Nobody has merged more in a week than since it began, and no merge pays twice.
    const auto* board = ServicesRegistry::Get<IMergeCounter>();
    const bool wereGuessed = std::exchange(areMergesGuessed, false);
    // Must come after SyncResetTimer, which still needs the count of the answer before.
    if (board) status->toldMerges = board->MergesCount();
    // With 130 merges, 100 of them settled, a server that says 50 points is taken at 30.
    if (board) pointsOnServer = std::min(pointsOnServer, std::max(board->MergesCount() - status->settledMerges, 0));
    ServerLeaderboardController::SyncPoints(pointsOnServer);
    if (status->shouldReset) return;  // what the last week earned is still to be granted
    const int reached = ReachedReward(pointsOnServer);
    if (reached < status->lastReceivedRewardIndex) {
        // This one has never heard of the merges that earned them.
        if (board) status->settledMerges = board->MergesCount();
        // What was received stays due: TryReset grants it and then starts again from -1. The
        // received index must therefore stay as it is here.
        status->shouldReset = true;
        return;
    }
    // The server that it was played on knows better, and the others hear it from here.
    if (wereGuessed && board) status->settledMerges = status->earlierMerges = board->MergesCount() - pointsOnServer;
    // Reports each reward passed since the last answer once. From index 0 to 2 these are levels 2
    // and 3.
    for (int index = status->lastReceivedRewardIndex + 1; index <= reached; ++index) {
        Message::Publish(AnalyticsEvent(
            "competition_leaderboard_level",
            {{"leaderboard_ID", LeaderboardID()}, {"level", index + 1}, {"place", Player().place.Get()}}));
    }
    status->lastReceivedRewardIndex = reached;
}

// Gives the index of the last reward that the points pay for, or -1. After the table each further
// step counts as one more: with rewards at 10 and 25 and a step of 20, 70 points reach 1 + 45 / 20
// = 3. The result is capped at the number above which Save refuses to load.
int MergeLeaderboardController::ReachedReward(int points) const {
    const auto& table = settings->table;
    const auto next = std::ranges::find_if(table, [&](const auto& entry) { return entry.requiredPoints > points; });
    const int reached = static_cast<int>(next - table.begin()) - 1;
    const int step = settings->extraRequiredPointsPerRepeatableReward;
    if (table.empty() || next != table.end() || step <= 0) return reached;
    return reached + std::min((points - table.back().requiredPoints) / step, MostRewardsOfAWeek - reached);
}

const RewardContainerConfig* MergeLeaderboardController::RewardAt(int index) const {
    if (settings->table.empty()) return nullptr;
    const int last = static_cast<int>(settings->table.size()) - 1;
    // Beyond the table the last reward repeats.
    return settings->table[std::clamp(index, 0, last)].reward.Get();
}
const RewardContainerConfig* MergeLeaderboardController::GetNextReward() const {
    return RewardAt(status->lastCollectedRewardIndex + 1);
}

// The counterpart of ReachedReward. With rewards at 10 and 25, a step of 20 and index 2 collected,
// the next is 3 and needs 25 + 20 * 2 = 65 points.
int MergeLeaderboardController::GetNextPointsTarget() const {
    if (settings->table.empty()) return 0;
    const int next = std::max(status->lastCollectedRewardIndex + 1, 0),
              last = static_cast<int>(settings->table.size()) - 1;
    return settings->table[std::min(next, last)].requiredPoints +
           settings->extraRequiredPointsPerRepeatableReward * std::max(next - last, 0);
}

Rewards MergeLeaderboardController::GrantRewards(int lastIndex) {
    Rewards granted;
    while (status->lastCollectedRewardIndex < std::min<int>(lastIndex, status->lastReceivedRewardIndex)) {
        const RewardContainerConfig* next = GetNextReward();
        // Moved on before the reward is looked at, so that an entry without one is passed over and
        // the loop still ends. OnAfterClaimed is left to the caller.
        status->lastCollectedRewardIndex = status->lastCollectedRewardIndex + 1;
        if (!next) continue;
        for (auto& reward : CreateRewards(next->rewards)) {
            reward->Claim();
            granted.push_back(std::move(reward));
        }
    }
    return granted;
}

void MergeLeaderboardController::ClaimReward() {
    RewardClaimedSkins skins;
    // Asks for one reward more than was collected. If none is waiting, nothing is granted and no
    // message goes out.
    for (const auto& reward : GrantRewards(status->lastCollectedRewardIndex + 1))
        std::ranges::move(reward->ClaimedSkin(), std::back_inserter(skins));
    if (!skins.empty()) Message::Publish(RewardsClaimedMessage(nullptr, skins));
}

bool MergeLeaderboardController::TryReset(Rewards& rewards) {
    if (!status->shouldReset) return false;
    rewards = GrantRewards(status->lastReceivedRewardIndex);
    status->lastReceivedRewardIndex = -1;
    status->lastCollectedRewardIndex = -1;
    status->shouldReset = false;
    // What the new week has brought so far.
    if (IsReady()) status->lastReceivedRewardIndex = ReachedReward(Player().points->AsInt());
    return true;
}

std::vector<LeaderboardRewardActionData> MergeLeaderboardController::OpenPlaces() const {
    // A copy, as SettleWeek claims while it walks through the list, and each claim changes the
    // original.
    auto open = ServerUserController::Get()->UnresolvedLeaderboardRewards().Get();
    std::erase_if(open, [this](const auto& one) { return one.leaderboardId != LeaderboardID(); });
    return open;
}

// Only lists what is due. Nothing is granted until `take` runs SettleWeek, which goes by what is
// still open at that time.
void MergeLeaderboardController::TellNews(std::vector<AbsenceNews>& news) {
    Rewards rewards;
    const auto add = [&rewards](const std::vector<RewardInfo>& more) {
        std::ranges::copy(CreateRewards(more), std::back_inserter(rewards));
    };
    // Merge rewards are told only when their week is over. Otherwise -1 keeps the loop from
    // running, and the player collects them one by one.
    const int reached = status->shouldReset ? status->lastReceivedRewardIndex.Get() : -1;
    for (int index = status->lastCollectedRewardIndex + 1; index <= reached; ++index) {
        if (const RewardContainerConfig* reward = RewardAt(index)) add(reward->rewards);
    }
    int place = 0;
    for (const LeaderboardRewardActionData& one : OpenPlaces()) {
        add(RewardsOf(one));
        place = one.place;
    }
    RewardInfos brings = ListTogether(rewards);
    if (brings.empty()) return;
    news.push_back({.who = {{{.guid = "🧩"}}},
                    .what = LocalizableText{place > 0 ? "{back.mergePlace}" : "{back.merges}"}.Localize(
                        {Tokens::Amount(std::to_string(place))}),
                    .brings = std::move(brings),
                    .take = [this] { SettleWeek(); }});
}

void MergeLeaderboardController::SettleWeek() {
    if (Rewards earned; TryReset(earned)) {
        for (const auto& reward : earned) reward->OnAfterClaimed();
    }
    for (const LeaderboardRewardActionData& one : OpenPlaces()) ClaimPlaceRewards(one);
}

// Takes the first entry that reaches as far as the place, so entries must go from the best place
// down. With limits 1, 3 and 10, place 2 gets the entry for 3, and place 11 gets nothing.
std::vector<RewardInfo> MergeLeaderboardController::GetPlaceRewards(int place) const {
    for (const LeaderboardPlaceReward& entry : settings->placesTable) {
        if (entry.requiredPlace >= place && entry.reward) return entry.reward->rewards;
    }
    return {};
}

}  // namespace dawn
