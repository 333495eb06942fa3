#pragma once

#include "framework/time/TimeSystem.h"
#include "game/account/Avatars.h"
#include "game/rewards/RewardContainer.h"
#include "game/server/ServerUserController.h"

namespace dawn {

struct AbsenceNews;

// The player in a table of the server.
class PlayerLeaderboardUnit : public RankedUnit {
public:
    std::string id;
    const PlayerAvatar& Avatar() const override { return avatar; }
    LeaderboardUserData AsUserData() const;

private:
    PlayerAvatar avatar;
};

// Anybody but the player in a table of the server.
class ServerLeaderboardUnit : public RankedUnit {
public:
    explicit ServerLeaderboardUnit(const LeaderboardUserData& data);
    const std::string id;
    const CustomizableAvatar& Avatar() const override { return avatar; }

private:
    CustomizableAvatar avatar;
};

// One of the server's weekly tables: the player's place in it, what he did since the server last knew, and the others,
// page by page. Their rows leave the player out.
class ServerLeaderboardController : public EntityController, public IServerPart {
public:
    virtual std::string LeaderboardID() const = 0;
    virtual std::vector<RewardInfo> GetPlaceRewards(int place) const = 0;

    // Whether the server has told the player's place at least once.
    const Property<bool>& IsReady() const { return isReady; }
    // Runs until the week ends. There is none before the server has answered.
    const Property<std::shared_ptr<SimpleTimer>>& ResetTimer() const { return resetTimer; }
    const PlayerLeaderboardUnit& Player() const { return player; }
    // Includes the points that the server does not know of yet.
    const Property<BigNumber>& LocalPoints() const { return totalPoints; }
    void AddLocalPoints(BigNumber amount) { localPoints = localPoints + amount; }

    bool ShouldTryToSendRequests() const;
    // Asks the server anew. True when it answered.
    Task<bool> Sync();
    Task<ResponseData<std::vector<LeaderboardUserData>>> GetUsers(int fromPlace, int amount,
                                                                  CancellationToken cancel = {});
    // What a place of a week that is over brings. Where another server had told of a worse one, that is the difference.
    std::vector<RewardInfo> RewardsOf(const LeaderboardRewardActionData& reward) const;
    // Works once for each place: false for one that was claimed already, or in another table.
    bool ClaimPlaceRewards(const LeaderboardRewardActionData& reward);

    void SetEntity(Entity& e) override;
    void Setup(const std::shared_ptr<QuillonServerUser>& server) override;

protected:
    virtual void SyncResetTimer(DateTime finishTime);
    virtual void SyncPoints(int pointsOnServer);

private:
    std::shared_ptr<QuillonServerUser> user;
    Property<bool> isReady{false};
    Property<std::shared_ptr<SimpleTimer>> resetTimer;
    PlayerLeaderboardUnit player;
    Property<BigNumber> localPoints, totalPoints;
    Lifetime timing, life;
    int lastAsked = 0, newestKnown = 0;  // answers, in the order of the questions
};

struct MergePointsReward {
    int requiredPoints = 0;
    Handle<const RewardContainerConfig> reward;
    void Describe(Fields& fields);
};
struct LeaderboardPlaceReward {
    int requiredPlace = 0;  // the last place that gets it
    Handle<const RewardContainerConfig> reward;
    void Describe(Fields& fields);
};
struct MergeLeaderboardSettings : SettingsComponent {
    std::vector<MergePointsReward> table;  // by rising points
    int extraRequiredPointsPerRepeatableReward = 10;
    std::vector<LeaderboardPlaceReward> placesTable;  // by rising place
    void Describe(Fields& fields) override;
};
struct MergeLeaderboardStatus : Component {
    DateTime finishTime;  // of the week that the server last told of
    Property<int> lastReceivedRewardIndex{-1}, lastCollectedRewardIndex{-1};
    Property<bool> shouldReset{false};
    int settledMerges = 0;   // of all time: they have earned rewards on another server
    int earlierMerges = 0;   // of all time, when the week began: each server knows only what it has seen
    int toldMerges = 0;      // of all time, when a server last told of the week; -1 in an older save
    DateTime olderSaveTime;  // the moment when an older save was played last
    void Save(SaveStream& s) override;
};

// Who merges most in a week. Points earn rewards on the way, the last of them again and again, and places earn some at
// the end. A week that is over stays open until its rewards are settled by TryReset, and so does one that the player
// leaves for that of another server.
class MergeLeaderboardController : public ServerLeaderboardController {
public:
    static constexpr const char* LEADERBOARD_ID = "coll_items";
    static constexpr int LEADERBOARD_USERS = 250;  // how many places the player can look at

    std::string LeaderboardID() const override { return LEADERBOARD_ID; }
    std::vector<RewardInfo> GetPlaceRewards(int place) const override;

    int MergesOfEarlierWeeks() const;
    // Whether the prize of that week has come to an older save, which does not list such weeks: all before its own.
    bool WasPlacedInOlderSave(int week) const;

    // Both are -1 for none. The player may claim while the collected one is below the received one.
    const Property<int>& LastReceivedRewardIndex() const { return status->lastReceivedRewardIndex; }
    const Property<int>& LastCollectedRewardIndex() const { return status->lastCollectedRewardIndex; }
    const Property<bool>& ShouldReset() const { return status->shouldReset; }
    const RewardContainerConfig* GetNextReward() const;
    int GetNextPointsTarget() const;
    // Grants the next one of the rewards that wait.
    void ClaimReward();
    // Grants what was earned in the week that is over, and begins the new one. False when none is over.
    bool TryReset(Rewards& rewards);

    void SetEntity(Entity& e) override;
    void Setup(const std::shared_ptr<QuillonServerUser>& server) override;

protected:
    void SyncResetTimer(DateTime finishTime) override;
    void SyncPoints(int pointsOnServer) override;

private:
    // Who has been away hears how the week ended together with all else.
    void TellNews(std::vector<AbsenceNews>& news);
    void SettleWeek();
    void GuessEarlierMerges(int merges);
    std::vector<LeaderboardRewardActionData> OpenPlaces() const;
    int ReachedReward(int points) const;
    const RewardContainerConfig* RewardAt(int index) const;
    Rewards GrantRewards(int lastIndex);

    const MergeLeaderboardSettings* settings = nullptr;
    MergeLeaderboardStatus* status = nullptr;
    bool areMergesGuessed = false;
    Lifetime merging;
};

}  // namespace dawn
