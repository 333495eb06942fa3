#pragma once

#include "framework/core/SequenceSSM.h"
#include "game/clans/ClanEvents.h"
#include "game/clans/ClanSettings.h"
#include "game/server/ServerUserController.h"

namespace dawn {

#define CLAN_ROLES(X) X(None, 0) X(Member, 1) X(Leader, 2)
NAMED_ENUM(EClanRole, int32_t, CLAN_ROLES)

// The player has lost this clan, or leads it from now on.
struct UntoldNotice {
    std::string Name, Banner;
    bool IsBad = false;
    bool operator==(const UntoldNotice&) const = default;
};
struct ClanStatus : Component {
    Property<EClanRole> Role{EClanRole::None};
    Property<std::string> Id, ClanLeaderId, Name, Description;
    Property<int> RecruireLevel{0};
    DateTime LastClanUpdate, LastJoinOrCreateClan;
    Property<ClanBanner> Banner;
    std::vector<SyncPointData> Reports;  // what the player did for the clan, until the server has confirmed it
    std::vector<UntoldNotice> Notices;   // what he has not read yet
    void Save(SaveStream& s) override;
};

// The player has no clan any more: he left, or somebody sent him away. The message has the clan's name and banner.
struct ClanLeaveMessage {
    std::string Name, Banner;
    bool IsSelfLeave = false, IsClosed = false;  // closed: nobody was left in it
};
struct ClanLeaderChangedMessage {
    std::string Name, Banner;
    std::string NewLeaderId;
};

// The player's clan, as the server knows it, and all that he can do about clans. What asks the server answers with
// ERROR_CODE_NOT_REGISTERED when the server does not know the player.
class ClanController : public EntityController, public IServerPart, public IClanBannerProvider {
public:
    static constexpr int ClanClosedRecruitmentLevel = 1000;
    static Found<ClanController> Get() { return ServicesRegistry::Get<ClanController>(); }

    // Players meet clans in the second city, after the event there, if it has one.
    static bool AreClansOpen();

    // ---- what is known ----

    const Property<EClanRole>& Role() const { return status->Role; }
    bool InClan() const { return status->Role != EClanRole::None; }
    bool IsLeader() const { return status->Role == EClanRole::Leader; }
    bool IsMe(const std::string& uid) const { return ServerUserController::Get()->IsMe(uid); }
    const Property<std::string>& Id() const { return status->Id; }
    const Property<std::string>& ClanLeaderId() const { return status->ClanLeaderId; }
    const Property<std::string>& Name() const { return status->Name; }
    const Property<std::string>& Description() const { return status->Description; }
    const Property<ClanBanner>& Banner() const { return status->Banner; }
    const Property<int>& RecruireLevel() const { return status->RecruireLevel; }
    bool IsClosed() const { return status->RecruireLevel == ClanClosedRecruitmentLevel; }
    const Property<int>& Points() const { return points; }
    const Property<int>& AllPoints() const { return allPoints; }  // the player's own, of all time
    const Property<int>& Raiting() const { return raiting; }      // the clan's place among all
    const Property<int>& MembersCount() const { return membersCount; }
    const Property<std::string>& News() const { return news; }
    // What the player did for the clash and the server does not know of yet.
    int GetEventLocalPoints() const;
    LeaderboardClanData GetClanAsData() const;
    // A table has worked out another place.
    void SetRating(int place) { raiting = place; }

    // Positive while the player has to wait.
    TimeSpan CanUpdateClanIn() const;
    TimeSpan CanCreateOrJoinClanIn() const;
    // For developers: ends both waits.
    void CheatResetLastUpdateClanTime() { status->LastClanUpdate = DateTime(); }
    void CheatResetLastCreateOrJoinClanTime() { status->LastJoinOrCreateClan = DateTime(); }
    const ClanSettings& Settings() const { return *settings; }
    int GetClosedRecruitmentIndex() const { return settings->GetClosedRecruitmentOptions(); }
    const ClanSettings& BannerSettings() const override { return *settings; }

    // ---- what the server is asked ----

    template <class T>
    using Response = Task<ResponseData<T>>;

    Response<ClanStatusResponse> Sync();
    Response<ClanInfoResponse> UpdateMyClanInfo();
    Response<ClanCreateResponse> CreateClan(std::string name, std::string icon, std::string description,
                                            int recruitmentLevel);
    Response<ClanUpdateResponse> UpdateClan(std::string name, std::string icon, std::string description,
                                            int recruitmentLevel);
    Response<ClanUpdateResponse> UpdateNews(std::string updatingNews);
    Response<std::vector<ClanSearchResponse>> SearchClans(std::string query, EClanSearchOption option,
                                                          EClanSearchSort sort = EClanSearchSort::None);
    Response<ClanInfoResponse> ClanInfo(std::string clanId);
    Response<EmptyResponse> JoinClan(std::string clanId);
    // Only the leader can do these two; for others they raise an error.
    Response<ClanUserDeleteResponse> ClanUserDelete(std::string uid);
    Response<EmptyResponse> MakeNewClanLeader(std::string uid);
    // The leader lets somebody in whom he has sent away.
    Response<EmptyResponse> InviteAgain(std::string uid);
    // A leader who is alone closes the clan. One who isn't is refused.
    Response<ClanUserDeleteResponse> LeaveClan();
    Response<std::vector<LeaderboardClanData>> GetClanPointsLeaderboard(int fromPlace, int amount,
                                                                        CancellationToken cancel = {});
    // Who of the clan did how much for the event: its Users().
    Response<ClanInfoResponse> UpdateClanMemberLeaderboard(ClanEventType type);

    // A step of every start: the first Sync, and one a minute from then on.
    static StackState SyncState();

    void SetEntity(Entity& e) override;
    void Setup(const std::shared_ptr<QuillonServerUser>& server) override { user = server; }

private:
    bool CanAsk() const { return user && !life.HasEnded() && ServerUserController::Get()->ShouldTryToSendRequests(); }
    Response<ClanStatusResponse> AskStatus();
    // Whether the player is in a clan. Tells him when that has changed.
    Task<bool> CheckStatus();
    Task<bool> UpdateClanEvents();
    Task<> ReportPoints();
    template <class T>
    bool HandleServerError(const ResponseData<T>& response);
    void SetClanInfo(const ClanSummary& clan, EClanStatus clanStatus, int recruitmentLevel);
    void SetDefaultClan();
    void LoseClan(bool isSelfLeave = false, bool isClosed = false);
    void LeaveOther(const std::string& clanId);
    void OnExpelled(const ClanExpelledActionData& from);
    void AddNotice(const UntoldNotice& one);
    void TellNotices();
    void OnMembershipChanged() { newestKnown = ++lastAsked; }
    void StartSync();
    void IntroduceClans();

    const ClanSettings* settings = nullptr;
    ClanStatus* status = nullptr;
    std::shared_ptr<QuillonServerUser> user;
    ClanEventsController* events = nullptr;
    std::string clanUserId;
    Property<int> points{0}, allPoints{0}, raiting{0}, membersCount{0};
    Property<std::string> news{"News..."};
    int lastAsked = 0, newestKnown = 0;  // answers about the player's clan, in the order of the questions
    bool isReporting = false, isTelling = false;
    Lifetime life;
};

}  // namespace dawn
