/*
 * Keeps the player's clan in step with the server and carries out what he does about clans. Most
 * of it is coroutines: a request goes out, and what comes back is written to the saved ClanStatus
 * or to plain properties that screens can watch. Sync is the main path: AskStatus, then
 * UpdateMyClanInfo, then UpdateClanEvents, which also sends the points that wait in Reports. After
 * a wait the world may have changed, so the code looks again at `life`, the clan id or the role
 * before it writes. SetEntity has to run first, since it sets `settings`, `status` and `events`.
 */
#include "game/clans/ClanController.h"

#include <algorithm>

#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "framework/entities/EntityRx.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/session/IGameCycle.h"
#include "framework/time/SavedMoments.h"
#include "framework/ui/UiManager.h"
#include "game/city/AbsenceNews.h"
#include "game/clans/ClanRaid.h"
#include "game/clans/ClanScreenIds.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Center.h"
#include "game/quests/StoryTutorials.h"
#include "game/server/ServerLimits.h"

namespace dawn {

// Bounds the saved list both when a notice is added and when a save is loaded.
constexpr size_t MostNotices = 5;

// The order of the fields is the save format, for reading as well as writing. A list that came
// later is read behind its own Since, because an older save has no bytes for it and all that
// follows would be read from the wrong place.
void ClanStatus::Save(SaveStream& s) {
    s(Role, Id, Name, Description, RecruireLevel, LastClanUpdate, LastJoinOrCreateClan);
    // A banner without an icon is stored as the flag alone. On loading, both locals are
    // overwritten by what is read, and a false flag gives an empty ClanBanner without any parsing.
    std::string banner = Banner->icon.empty() ? "" : Banner->ToString();
    bool hasBanner = !banner.empty();
    s(hasBanner);
    if (hasBanner) s(banner);
    if (s.IsLoading()) Banner = hasBanner ? ClanBanner::Parse(banner) : ClanBanner();
    s(ClanLeaderId);
    if (s.Since(3300)) s.List(Reports, [&](SyncPointData& report) { s(report.Points, report.Source, report.Id); });
    if (s.Since(3700)) s.List(Notices, [&](UntoldNotice& one) { s(one.Name, one.Banner, one.IsBad); });
    // Saving ends here. The rest puts limits on what was just read, so that the other methods work
    // with limited texts and a short list.
    if (!s.IsLoading()) return;
    for (Property<std::string>* text : {&Id, &ClanLeaderId, &Name, &Description}) *text = LimitedText(*text);
    KeepLast(Notices, MostNotices);
    for (UntoldNotice& one : Notices) one = {LimitedText(one.Name), LimitedText(one.Banner), one.IsBad};
}

void ClanController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = &e.Settings<ClanSettings>();
    for (const std::string& problem : settings->Validate()) Assets::Get().Report("ClanSettings: " + problem);
    status = &e.GetOrAddComponent<ClanStatus>();
    // Both waits are counted from these saved moments, so one that lay ahead of the clock would
    // make the player wait longer than the settings say.
    LimitPast(status->LastClanUpdate);
    LimitPast(status->LastJoinOrCreateClan);
    Lifetime& untilDisabled = UntilDisabled(e);
    ServicesRegistry::Register(untilDisabled, *this);
    ServicesRegistry::Register<IClanBannerProvider>(untilDisabled, *this);
    // Ending `life` stops the subscriptions below. It is also what the coroutines ask after a
    // wait, before they touch the status again.
    untilDisabled.Add(Subscription([this] { life.End(); }));
    events = &e.GetOrCreateController<ClanEventsController>();
    events->OnForceUpdate().Subscribe(life, [this] { StartSync(); });
    // The server hears of an army at once: its player may leave the game, and come back after the raid.
    e.GetOrCreateController<ClanRaidController>().OnSendToRaid().Subscribe(life, [this] { StartSync(); });
    Message::Receive<CenterOpenedMessage>().Subscribe(life, [this] { IntroduceClans(); });
    Message::Receive<ClanExpelledActionData>().Subscribe(
        life, [this](const ClanExpelledActionData& from) { OnExpelled(from); });
    Message::Receive<ClanLeaderActionData>().Subscribe(life, [this](const ClanLeaderActionData& of) {
        AddNotice({of.name, of.icon});
        TellNotices();
    });
    // Notices that were saved unread in an earlier session are told from here; no new message has
    // to arrive for that.
    TellNotices();
}

bool ClanController::AreClansOpen() {
    constexpr AuxiliaryTutorialType event = Tutorials::C2_FtueEvent;
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    const ICenter* city = ICenter::Current();
    if (!city || (tutorial && tutorial->IsCompleted(event))) return true;
    // In an event's city the index of the city is not asked; the number of the last unlocked one
    // decides.
    if (city->EventId()) return VirodaMode::Get()->LastUnlockedCenterNumber() > 2;
    city = &city->Farthest();
    // Counted from 0: with the farthest city at index 0 clans are closed, and from index 2 on they
    // are open. At index 1 they are open unless that city has the event's scenario, which by now
    // is known to be uncompleted.
    return city->Index() >= 2 || (city->Index() == 1 && !(tutorial && HasScenario(city->CenterEntity(), event)));
}

// ---- what is known ----

int ClanController::GetEventLocalPoints() const {
    const GenericClanEvent* clash = events->TryGetClanClashEvent();
    return clash ? clash->LocalValueAfterLastSync().Get() : 0;
}

LeaderboardClanData ClanController::GetClanAsData() const {
    return {.clanId = Id(), .name = Name(), .icon = Banner()->ToString(), .value = Points(), .pos = Raiting()};
}

// The end of the wait minus now. With a setting of 24 hours and a change 20 hours ago this gives 4
// hours; after 30 hours it gives minus 6, and the player is free to change the clan.
TimeSpan ClanController::CanUpdateClanIn() const {
    return status->LastClanUpdate + TimeSpan::FromHours(settings->clanChangeAvailableAfterHours) -
           TimeSystem::Get().DateTimeNow();
}
TimeSpan ClanController::CanCreateOrJoinClanIn() const {
    return status->LastJoinOrCreateClan + TimeSpan::FromHours(settings->clanCreateOrJoinAvailableAfterHours) -
           TimeSystem::Get().DateTimeNow();
}

// Writes the clan and the role together, the role being worked out from the leader's id.
// ClanLeaderId is left as it is, so a caller that learns of a new leader has to set it itself.
void ClanController::SetClanInfo(const ClanSummary& clan, EClanStatus clanStatus, int recruitmentLevel) {
    status->Id = clan.clanId;
    status->Name = clan.name;
    status->Role = clanStatus == EClanStatus::NotInClan ? EClanRole::None
                   : IsMe(clan.leaderId)                ? EClanRole::Leader
                                                        : EClanRole::Member;
    status->Banner = ClanBanner::Parse(clan.icon);
    status->Description = clan.description;
    status->RecruireLevel = recruitmentLevel;
}

void ClanController::SetDefaultClan() {
    SetClanInfo({}, EClanStatus::NotInClan, 0);
    // The points were earned for the clan that is being forgotten, and must not be reported for
    // the next one.
    status->Reports.clear();
}

void ClanController::LoseClan(bool isSelfLeave, bool isClosed) {
    // Taken before SetDefaultClan, which wipes the name and the banner that the message has to
    // carry.
    const ClanLeaveMessage left{Name(), Banner()->ToString(), isSelfLeave, isClosed};
    const bool hadOne = !Id()->empty();
    SetDefaultClan();
    // Sync comes here whenever the server knows of no clan, so without this test a player who has
    // none would be told again and again that he lost one. The message goes out after the reset,
    // so receivers already find him without a clan.
    if (hadOne) Message::Publish(left);
    events->ResetEvents();
}

// On another server the player is in another clan, or in none. What he did for one counts for no other.
void ClanController::LeaveOther(const std::string& clanId) {
    if (!Id()->empty() && Id().Get() != clanId) LoseClan();
}

// Whoever runs a server may send any number.
void ClanController::AddNotice(const UntoldNotice& one) {
    // An equal notice is taken out first: a repeated one moves to the end and takes up one place.
    std::erase(status->Notices, one);
    status->Notices.push_back(one);
    KeepLast(status->Notices, MostNotices);
}

// The server says it once, so it is kept before anything else is asked. He may have come back since.
void ClanController::OnExpelled(const ClanExpelledActionData& from) {
    const UntoldNotice sentAway{from.name, from.icon, true};
    AddNotice(sentAway);
    // The message is copied into the coroutine, because the work goes on after the handler has
    // returned.
    Start(life, [this, from, sentAway](CancellationToken) -> Task<> {
        const ResponseData<ClanStatusResponse> now = co_await Sync();
        // The notice is dropped if the server says that he is in that same clan again. When Sync
        // fails nothing is known, so the notice stays and is told.
        if (now.isValid && now.data.clanId == from.clanId) std::erase(status->Notices, sentAway);
        TellNotices();
    });
}

// Whatever the player does at that moment, he reads it as soon as he is free. Who quits before that reads it the next
// time.
void ClanController::TellNotices() {
    // The flag is set only when there is something to tell, because the second test is skipped for
    // an empty list. While it is set, further calls return at once, and the callback below goes on
    // with what has been added.
    if (status->Notices.empty() || std::exchange(isTelling, true)) return;
    const UntoldNotice next = status->Notices.front();
    const char* text = next.IsBad ? "{clans.youWereSentAway}" : "{clans.youLead}";
    ShowWhenFree(life, "ClanNotificationPopup", ClanNotice{{text}, next.Name, next.Banner, next.IsBad},
                 {.callback = [this, next](UIElementBase*) {
                     // Erased by value and not as the first one: while the popup waited, AddNotice
                     // may have moved or dropped it. Until this moment it stays in the status, and
                     // so in the save.
                     std::erase(status->Notices, next);
                     isTelling = false;
                     TellNotices();
                 }});
}

// The player is not in that clan any more.
template <class T>
bool ClanController::HandleServerError(const ResponseData<T>& response) {
    // True tells the caller that the clan was lost, so that he can start a Sync. Other errors
    // change nothing here.
    if (response.errorCode != static_cast<int32_t>(ServerError::NotInThatClan)) return false;
    if (InClan()) LoseClan();
    return true;
}

// ---- where the player is ----

// Answers may come out of order, and one that was asked for before the player joined or left is out of date.
Task<ResponseData<ClanStatusResponse>> ClanController::AskStatus() {
    while (CanAsk()) {
        const int asked = ++lastAsked;
        const ResponseData<ClanStatusResponse> response = co_await user->ClanStatus();
        if (life.HasEnded()) break;
        // OnMembershipChanged takes a number of its own and makes it the newest. If question 4 is
        // under way when the player joins, both counters become 5; answer 4 is then older than 5,
        // is thrown away, and the loop asks again as number 6.
        if (asked < newestKnown) continue;
        newestKnown = asked;
        co_return response;
    }
    co_return ResponseData<ClanStatusResponse>::Error(life.HasEnded() ? 0 : ERROR_CODE_NOT_REGISTERED);
}

// Sets the id but not the role; that is done by CheckStatus, inside UpdateMyClanInfo. The caller
// gets the first answer, even if one of the later requests fails.
Task<ResponseData<ClanStatusResponse>> ClanController::Sync() {
    const ResponseData<ClanStatusResponse> response = co_await AskStatus();
    if (!response.isValid) co_return response;
    if (response.data.status != EClanStatus::NotInClan) {
        LeaveOther(response.data.clanId);
        status->Id = response.data.clanId;
        // UpdateClanEvents sends this id along, so it has to be known before that call.
        clanUserId = response.data.clanUserId;
        co_await UpdateMyClanInfo();
        co_await UpdateClanEvents();
    } else {
        LoseClan();
    }
    co_return response;
}

Task<bool> ClanController::CheckStatus() {
    const ResponseData<ClanStatusResponse> response = co_await AskStatus();
    if (!response.isValid) co_return false;
    const ClanStatusResponse& now = response.data;
    const bool isInClan = now.status != EClanStatus::NotInClan;
    // Goes before the comparison of leaders. If the clan is another one, LoseClan sets the role to
    // None, and the different leader of the new clan is not announced as a change.
    LeaveOther(now.clanId);
    // InClan() still goes by the role from before this answer. A player who has just joined has
    // none yet, so the leader's id left over from an earlier clan causes no message. The new id is
    // stored further down, or there would be nothing to compare.
    if (InClan() && isInClan && !ClanLeaderId()->empty() && ClanLeaderId().Get() != now.leaderId)
        Message::Publish(ClanLeaderChangedMessage{Name(), Banner()->ToString(), now.leaderId});
    status->Id = now.clanId;
    status->Role = !isInClan ? EClanRole::None : IsMe(now.leaderId) ? EClanRole::Leader : EClanRole::Member;
    clanUserId = now.clanUserId;
    if (isInClan) status->ClanLeaderId = now.leaderId;
    co_return now.status == EClanStatus::InClan;
}

Task<ResponseData<ClanInfoResponse>> ClanController::UpdateMyClanInfo() {
    using Response = ResponseData<ClanInfoResponse>;
    co_await CheckStatus();
    if (!CanAsk()) co_return Response::Error(ERROR_CODE_NOT_REGISTERED);
    // A copy, because the id in the status can change while the answer is awaited. The checks
    // below compare against it.
    const std::string asked = Id();
    Response response = co_await user->ClanInfo(asked);
    if (life.HasEnded()) co_return Response{};
    // An error about the clan that was asked for says nothing of another one that the player has
    // joined meanwhile.
    if (Id().Get() == asked) HandleServerError(response);
    if (!response.isValid) co_return response;
    // The player has left meanwhile, or it is not his clan that was told of.
    if (!InClan() || Id().Get() != asked || response.data.clanId != asked) co_return Response{};
    const ClanInfoResponse& clan = response.data;
    SetClanInfo(clan, EClanStatus::InClan, clan.recruitment_level);
    points = std::max(clan.points, 0);
    const auto me = std::ranges::find_if(clan.users, [this](const auto& member) { return IsMe(member.uid); });
    // If the player is not in the list of members, the last known value stays.
    if (me != clan.users.end()) allPoints = std::max(me->allClanPoints, 0);
    raiting = LimitedPlace(clan.rating);
    news = clan.news;
    membersCount = static_cast<int>(clan.users.size());
    // Each of these two asks for the clan again through ClanInfo, which calls CheckStatus but not
    // this method, so the calls don't go round in a circle.
    co_await UpdateClanMemberLeaderboard(ClanEventType::ClashEvent);
    co_await UpdateClanMemberLeaderboard(ClanEventType::RaidEvent);
    co_return response;
}

// ---- the player's own clan ----

Task<ResponseData<ClanCreateResponse>> ClanController::CreateClan(std::string name, std::string icon,
                                                                  std::string description, int recruitmentLevel) {
    if (!CanAsk()) co_return ResponseData<ClanCreateResponse>::Error(ERROR_CODE_NOT_REGISTERED);
    const auto response = co_await user->ClanCreate(name, icon, description, recruitmentLevel);
    if (life.HasEnded()) co_return response;
    if (response.isValid) {
        // Goes before the status is written: an answer to an earlier question may still say that
        // he is in no clan, and would undo the new one.
        OnMembershipChanged();
        SetClanInfo(response.data, EClanStatus::InClan, response.data.recruitment_level);
        status->ClanLeaderId = response.data.leaderId;
        status->LastJoinOrCreateClan = TimeSystem::Get().DateTimeNow();
    }
    co_await UpdateClanEvents();
    co_return response;
}

Task<ResponseData<ClanUpdateResponse>> ClanController::UpdateClan(std::string name, std::string icon,
                                                                  std::string description, int recruitmentLevel) {
    if (!CanAsk()) co_return ResponseData<ClanUpdateResponse>::Error(ERROR_CODE_NOT_REGISTERED);
    // One request carries the clan's data and its news together, so the present news is sent back
    // unchanged. UpdateNews does the reverse.
    const auto response = co_await user->ClanUpdateInfo(Id(), name, icon, description, recruitmentLevel, News());
    if (life.HasEnded()) co_return response;
    if (HandleServerError(response)) StartSync();  // puts right what is known of the clan
    if (!response.isValid) co_return response;
    SetClanInfo(response.data, EClanStatus::InClan, response.data.recruitment_level);
    // Starts the wait that CanUpdateClanIn counts. UpdateNews leaves this moment alone, so new
    // news don't make the player wait.
    status->LastClanUpdate = TimeSystem::Get().DateTimeNow();
    co_return response;
}

Task<ResponseData<ClanUpdateResponse>> ClanController::UpdateNews(std::string updatingNews) {
    if (!CanAsk()) co_return ResponseData<ClanUpdateResponse>::Error(ERROR_CODE_NOT_REGISTERED);
    const auto response =
        co_await user->ClanUpdateInfo(Id(), Name(), Banner()->ToString(), Description(), RecruireLevel(), updatingNews);
    if (life.HasEnded()) co_return response;
    if (HandleServerError(response)) StartSync();
    if (response.isValid) news = updatingNews;
    co_return response;
}

// ---- others ----

Task<ResponseData<std::vector<ClanSearchResponse>>> ClanController::SearchClans(std::string query,
                                                                                EClanSearchOption option,
                                                                                EClanSearchSort sort) {
    // The result is not needed here; the call refreshes what is known of the player's own clan
    // before others are searched.
    co_await CheckStatus();
    if (!CanAsk()) co_return ResponseData<std::vector<ClanSearchResponse>>::Error(ERROR_CODE_NOT_REGISTERED);
    co_return co_await user->SearchClans(query, option, sort);
}

// Works for any clan: the answer goes to the caller and is not written to the status. The
// CheckStatus before it can still change the player's own clan.
Task<ResponseData<ClanInfoResponse>> ClanController::ClanInfo(std::string clanId) {
    co_await CheckStatus();
    if (!CanAsk()) co_return ResponseData<ClanInfoResponse>::Error(ERROR_CODE_NOT_REGISTERED);
    co_return co_await user->ClanInfo(clanId);
}

Task<ResponseData<EmptyResponse>> ClanController::JoinClan(std::string clanId) {
    if (!CanAsk()) co_return ResponseData<EmptyResponse>::Error(ERROR_CODE_NOT_REGISTERED);
    const auto response = co_await user->ClanJoinRequest(clanId);
    if (!response.isValid || life.HasEnded()) co_return response;
    // Answers to questions from before the joining are out of date from here on. Without this the
    // Sync below could be overtaken by one that still says "no clan".
    OnMembershipChanged();
    // Joining brings no data of the clan, so just the id is set, and Sync fetches the role, the
    // name and the rest. The caller gets the answer to the joining, however Sync ends.
    status->Id = clanId;
    status->LastJoinOrCreateClan = TimeSystem::Get().DateTimeNow();
    co_await Sync();
    co_return response;
}

Task<ResponseData<ClanUserDeleteResponse>> ClanController::ClanUserDelete(std::string uid) {
    co_await CheckStatus();
    if (!CanAsk()) co_return ResponseData<ClanUserDeleteResponse>::Error(ERROR_CODE_NOT_REGISTERED);
    // CheckStatus has just run, so the role is as fresh as the server's last answer. A player whom
    // the server can't be asked for gets the error code above, not this exception.
    if (!IsLeader()) throw ArgumentError("uid", "Только лидер клана может удалять участников");
    co_return co_await user->ClanUserDelete(Id(), uid);
}

Task<ResponseData<EmptyResponse>> ClanController::MakeNewClanLeader(std::string uid) {
    if (!CanAsk()) co_return ResponseData<EmptyResponse>::Error(ERROR_CODE_NOT_REGISTERED);
    if (!IsLeader()) throw ArgumentError("uid", "Только лидер клана может передать лидерство");
    const auto response = co_await user->ClanMakeNewLeader(Id(), uid);
    // Brings the new role: CheckStatus inside it sees another leader than the stored one and
    // publishes ClanLeaderChangedMessage.
    if (response.isValid && !life.HasEnded()) co_await UpdateMyClanInfo();
    co_return response;
}

Task<ResponseData<EmptyResponse>> ClanController::InviteAgain(std::string uid) {
    if (!CanAsk()) co_return ResponseData<EmptyResponse>::Error(ERROR_CODE_NOT_REGISTERED);
    co_return co_await user->ClanInvite(Id(), uid);
}

Task<ResponseData<ClanUserDeleteResponse>> ClanController::LeaveClan() {
    if (!CanAsk()) co_return ResponseData<ClanUserDeleteResponse>::Error(ERROR_CODE_NOT_REGISTERED);
    // Leaving is the same request as sending a member away, with the player's own id.
    const auto response = co_await user->ClanUserDelete(Id(), ServerUserController::Get()->Me());
    if (life.HasEnded()) co_return response;
    HandleServerError(response);  // he has left before, and the answer was lost
    if (!response.isValid) co_return response;
    // Before LoseClan, so that an answer still under way can't bring the clan back.
    OnMembershipChanged();
    LoseClan(true, response.data.clanRemoved == EClanRemoved::Removed);
    co_return response;
}

Task<ResponseData<std::vector<LeaderboardClanData>>> ClanController::GetClanPointsLeaderboard(
    int fromPlace, int amount, CancellationToken cancel) {
    if (!CanAsk()) return Task<ResponseData<std::vector<LeaderboardClanData>>>::From();
    return user->LeaderboardClans("clanpoints", fromPlace, amount, cancel);
}

// ---- events ----

// One after the other. The server counts each once, so that one whose answer was lost can be sent again.
Task<> ClanController::ReportPoints() {
    // Sync can run several times at once. A second call leaves the work to the first, whose loop
    // also finds reports that were added meanwhile.
    if (std::exchange(isReporting, true)) co_return;
    while (CanAsk() && !status->Reports.empty()) {
        // A copy, since the list can be changed or cleared by LoseClan during the request.
        const SyncPointData report = status->Reports.front();
        const auto response = co_await user->ClanPointsAdd(report);
        // A positive code means that the server has decided against the report, and sending it
        // again would not help, so it is removed like a confirmed one. Any other failure ends the
        // loop and leaves the report for the next call.
        const bool isRefused = response.errorCode > 0;
        if (life.HasEnded() || (!response.isValid && !isRefused)) break;
        // Found by its id, because the first place may hold another report by now, or none.
        std::erase_if(status->Reports, [&](const SyncPointData& each) { return each.Id == report.Id; });
    }
    isReporting = false;
}

Task<bool> ClanController::UpdateClanEvents() {
    if (!CanAsk()) co_return false;
    co_await NextFrame();
    // Asked again, since a frame has passed in which `life` may have ended.
    if (!CanAsk()) co_return false;
    const auto response = co_await user->ClanEvents(Id(), clanUserId, events->GetCurrentEventsForServer());
    if (!response.isValid || life.HasEnded() || !InClan()) co_return false;
    SyncPointData done = events->ApplyServerResponse(response.data.events);
    // The id is made once and saved with the report. Sending it again after a lost answer uses the
    // same id, by which the server can tell that it has counted it.
    done.Id = NewGuid();
    if (done.Points > 0) status->Reports.push_back(std::move(done));
    // Called even when nothing was added, so that reports left from an earlier failure are sent
    // too.
    co_await ReportPoints();
    co_await UpdateClanMemberLeaderboard(ClanEventType::ClashEvent);
    co_await UpdateClanMemberLeaderboard(ClanEventType::RaidEvent);
    co_return true;
}

Task<ResponseData<ClanInfoResponse>> ClanController::UpdateClanMemberLeaderboard(ClanEventType type) {
    if (!CanAsk()) co_return ResponseData<ClanInfoResponse>::Error(ERROR_CODE_NOT_REGISTERED);
    std::vector<UserProgressData> progress;
    if (const GenericClanEvent* event = events->TryGetClanEventForType(type)) {
        progress = (co_await user->ClanEventInfo(event->EventId)).data.userProgress;
    }
    const auto clan = co_await ClanInfo(Id());
    if (!clan.isValid || life.HasEnded()) co_return clan;
    // Looked up anew: the events may have been reset or replaced during the two requests, so the
    // pointer from above must not be kept.
    GenericClanEvent* event = events->TryGetClanEventForType(type);
    if (!event) co_return clan;
    std::vector<LeaderboardUserData> members;
    for (const ClanInfoUserData& member : clan.data.users) {
        // The members come from the clan and the values from the event. With members A and B and
        // progress of 40 for A alone, the table gets A with 40 and B with 0.
        const auto done = std::ranges::find(progress, member.uid, &UserProgressData::id);
        members.push_back({.uid = member.uid,
                           .companyName = member.companyName,
                           .level = 1,
                           .avatarId = member.avatarId,
                           .value = done == progress.end() ? 0 : done->val});
    }
    event->UpdateUsersProgress(std::move(members));
    co_return clan;
}

// ---- by itself ----

// When the player comes to where clans are, he is told of them, once.
void ClanController::IntroduceClans() {
    auto* tutorial = ServicesRegistry::Get<Tutorial>();
    // Clans can be open in an event's city too, but the introduction is not started there.
    if (!tutorial || !AreClansOpen() || !settings->introduction || ICenter::Current()->EventId()) return;
    if (ServicesRegistry::Get<IGameCycle>()->SkipScenarios()) return;
    Entity* scenario = tutorial->CreateScenarioEntity(DimensionsUtility::GetDimension(DimensionName::GameTemp),
                                                      settings->introduction->Id());
    if (scenario)
        Start(life, [controller = scenario->MainController()](CancellationToken cancel) -> Task<> {
            co_await controller->Initialize(cancel);
        });
}

// Nobody waits for the result. Several may run side by side; the numbers in AskStatus sort out
// which answer counts.
void ClanController::StartSync() {
    Start(life, [this](CancellationToken) -> Task<> { co_await Sync(); });
}

StackState ClanController::SyncState() {
    return []() -> Task<> {
        ClanController* clan = Get();
        if (!clan) co_return;
        const double interval = clan->settings->syncIntervalInSeconds;
        // Set up before the first Sync is awaited, so the repetition doesn't depend on how that
        // one ends. With an interval of 60 and a delay of 10 the timer first fires after 70
        // seconds, then every 60. It is tied to `life`, like the pointer it uses.
        Frame::Get().AfterAndEvery(clan->life, interval + clan->settings->delayFirstSync, interval,
                                   [clan] { clan->StartSync(); });
        co_await ServerUserController::Get()->WaitAtStart(clan->Sync());
    };
}

}  // namespace dawn
