/*
 * Registers the player with the game server, reports his progress at an interval and carries out
 * the actions that come back. SetEntity must run first, as it fetches the settings and status that
 * the rest reads. Init makes the client that Register and Sync talk through, and SyncState starts
 * the timer for CatchUp. An answer goes from Sync through ProcessActions to ProcessAction, which
 * stores prizes in the saved status or publishes clan messages. Loading a game replaces the
 * controller, so Init, Register and Sync compare Get() with this after waiting for the server.
 */
#include "game/server/ServerUserController.h"

#include <algorithm>

#include "engine/content/FieldsJson.h"
#include "engine/frame/Frame.h"
#include "engine/text/Text.h"
#include "framework/core/TypeAlias.h"
#include "framework/core/VersionsController.h"
#include "framework/entities/EntityRx.h"
#include "framework/session/IGameCycle.h"
#include "game/account/GameInstanceController.h"
#include "game/modes/VirodaMode.h"
#include "game/purchases/PurchaseStatistics.h"
#include "game/resources/CurrencyProviders.h"
#include "game/server/Leaderboards.h"
#include "game/server/ServerLimits.h"
#include "gameserver/Community.h"

namespace dawn {

void HelpIdea::Describe(Fields& fields) { FIELDS(type, info); }
void ServerSettingsConfig::Describe(Fields& fields) { FIELDS(path, salt, clashes, neighboursNeed); }

std::string ServerErrorDescriptionSettings::GetErrorDescription(int code, const TokenList& tokens) const {
    const auto found = std::ranges::find(errors, code, &ErrorDescription::errorCode);
    return (found == errors.end() ? defaultErrorDescription : found->description).Localize(tokens);
}

void ServerUserSettings::Describe(Fields& fields) {
    FIELD(serverSettings, Required());
    FIELDS(syncIntervalInSeconds, errorDescriptions);
}

constexpr size_t MostPlaces = 20;  // that wait for the player
constexpr int32_t BestPlace = 1;

// Runs for loading and saving alike, so the order of the fields is the format. A new field needs a
// version check of its own, or older saves would be read out of step.
void ServerUserStatus::Save(SaveStream& s) {
    s(isRegistered, uid);
    if (!s.Since(2700)) return;
    auto rewards = unresolvedLeaderboardRewards.Get();
    s.List(rewards, [&](LeaderboardRewardActionData& reward) {
        s(reward.leaderboardId, reward.place);
        if (s.Since(3800)) s(reward.before);
    });
    if (s.Since(3300)) s(doneActions);
    if (s.Since(3800)) {
        s(placedWeeks);
    } else if (s.Since(3400)) {
        // Saves since 3400 but before 3800 listed the paid weeks without places. Week 120 is put
        // down with place 1 here, which keeps it from being paid again.
        std::vector<int32_t> weeks;  // nobody knows their places any more
        s(weeks);
        for (const int32_t week : weeks) placedWeeks.Set(week, BestPlace);
    }
    if (!s.IsLoading()) return;
    uid = LimitedText(uid);
    // Other tables were kept for good once, whoever told of them.
    std::erase_if(rewards,
                  [](const auto& one) { return one.leaderboardId != MergeLeaderboardController::LEADERBOARD_ID; });
    // The minimum matters: 25 prizes are cut to the first 20, but 3 stay 3, where a plain resize
    // to 20 would add empty ones.
    rewards.resize(std::min(rewards.size(), MostPlaces));
    unresolvedLeaderboardRewards = std::move(rewards);
    // They go along with each sync, which must stay short enough to be heard.
    std::erase_if(doneActions, [](const std::string& id) { return id.size() > LongestActionId; });
    KeepLast(doneActions, MostActions);
}

void ServerUserController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = &e.Settings<ServerUserSettings>();
    status = &e.GetOrAddComponent<ServerUserStatus>();
    Lifetime& life = UntilDisabled(e);
    ServicesRegistry::Register(life, *this);
    ServicesRegistry::Register<IProfileServer>(life, *this);
    if (settings->errorDescriptions) {
        ServicesRegistry::Register<const IErrorDescriptionsProvider>(life, *settings->errorDescriptions);
    }
    mergeLeaderboard = &e.GetOrCreateController<MergeLeaderboardController>();
    for (TypeAlias part :
         {TypeNamed("ClanController"), TypeNamed("ClanChatController"), TypeNamed("ClanSupportController")}) {
        if (TypeOf(part)) e.GetOrCreateController(part);
    }
}

std::shared_ptr<QuillonServerUser> ServerUserController::InitializeServerUser(const std::string& udid) const {
    const IServerSettingsConfig* chosen = ServicesRegistry::Get<IServerSettingsConfig>();
    const IServerSettingsConfig& server = chosen ? *chosen : *settings->serverSettings;
    server.Expect(udid);
    return std::make_shared<QuillonServerUser>(udid, VersionsController::BuildVersion(), server);
}

Task<bool> ServerUserController::Init() {
    // A second call while the first still waits gets the present state at once and does not
    // register him twice.
    if (std::exchange(isStarting, true)) co_return status->isRegistered;
    const std::string udid = GameInstanceController::Get()->UserId();
    user = InitializeServerUser(udid);
    auto& account = *ServicesRegistry::Get<PersonalAccountController>();
    // Names of older games told a part of the device's id, which is for the server alone.
    const bool isTelling =
        !account.CustomPlayerName() && account.PlayerName()->find(udid.substr(0, 5)) != std::string::npos;
    // isNamed lets this hold once per loaded game, so a later try by CatchUp keeps the name that
    // the first one made up.
    const bool isNew = status->uid.empty() && !account.CustomPlayerName() && !std::exchange(isNamed, true);
    if (isTelling || isNew) account.SetName(account.GenerateDefaultName(udid), false);
    if (!status->isRegistered || isTelling) co_await Register();
    if (Get() != this) co_return false;  // another game was loaded meanwhile
    isStarting = false;
    for (IServerPart* part : entity->GetControllersExceptMain<IServerPart>()) part->Setup(user);
    co_return status->isRegistered;
}

// Registers the player as he is called. Where somebody else has the name, he is called much like that.
Task<> ServerUserController::Register() {
    auto& account = *ServicesRegistry::Get<PersonalAccountController>();
    const std::string udid = GameInstanceController::Get()->UserId();
    for (int attempt = 0; attempt < 2; ++attempt) {
        const auto response = co_await user->Register(account.PlayerName(), account.PlayerPortraitIndex());
        if (Get() != this) co_return;
        status->isRegistered = response.isValid;
        if (response.isValid) status->uid = response.data.uid;
        // Just a taken name counts as a refusal. After a lost connection this stays false, and
        // CatchUp tries again.
        isRefused = response.errorCode == static_cast<int32_t>(ServerError::NickInUse);
        if (!isRefused || attempt > 0) co_return;
        const bool isChosen = account.CustomPlayerName();
        // A chosen name keeps its first 15 characters and gets 5 of a new guid, 20 at most, so
        // "Maximilian the Great" becomes "Maximilian the " and five more. A default name is made
        // up afresh.
        account.SetName(isChosen ? Substring(account.PlayerName().Get(), 0, 15) + NewGuid().substr(0, 5)
                                 : account.GenerateDefaultName(udid),
                        isChosen);
    }
}

Task<int> ServerUserController::UpdateProfile(std::string name, int avatarIndex) {
    if (!status->isRegistered) co_return ERROR_CODE_NOT_REGISTERED;
    const ResponseData<RegisterResponse> response = co_await user->Register(name, avatarIndex);
    // A failure without a code is one all the same.
    co_return response.isValid ? 0 : response.errorCode != 0 ? response.errorCode : ERROR_CODE_INVALID_RESPONSE;
}

Task<ResponseData<SyncResponse>> ServerUserController::Sync() {
    using Response = ResponseData<SyncResponse>;
    if (!status->isRegistered) co_return Response::Error(ERROR_CODE_NOT_REGISTERED);
    const VirodaMode* cities = VirodaMode::Get();
    const auto* board = ServicesRegistry::Get<IMergeCounter>();
    // Without the board the question would name 0 merges. That is right where the program has no
    // MergeTwoService, but with one it means that the board is not there, so nothing is asked.
    if (!cities || (!board && TypeOf(TypeNamed("MergeTwoService")))) co_return Response{};
    const BigNumber gems = Data(Currency::Gems)->Amount();
    // Asked again after a new registration, and then reads the status afresh. Gems beyond the
    // range of an int are sent as INT32_MAX, 3 billion as 2147483647.
    const auto ask = [&] {
        return user->Sync(cities->LastUnlockedCenterNumber(), board ? board->MergesCount() : 0,
                          gems >= BigNumber::MaxInt ? INT32_MAX : gems.AsInt(),
                          GlobalInAppStatus::Get().totalSpentOnInApps, status->doneActions,
                          mergeLeaderboard->MergesOfEarlierWeeks());
    };
    Response response = co_await ask();
    if (Get() != this) co_return response;
    // He has played on another server so far, or this one has lost what it knew.
    if (response.errorCode == static_cast<int32_t>(ServerError::UnknownPlayer)) {
        co_await Register();
        if (Get() != this || !status->isRegistered) co_return response;
        response = co_await ask();
        if (Get() != this) co_return response;
    }
    if (response.isValid) {
        status->uid = response.data.uid;
        ProcessActions(response.data.actions);
    }
    co_await mergeLeaderboard->Sync();
    co_return response;
}

// Does each action once, however often the server tells it. One that cannot be read is done with, and costs no others.
void ServerUserController::ProcessActions(const std::vector<ActionData>& actions) {
    if (actions.empty()) return;
    auto& done = status->doneActions;
    for (const ActionData& action : actions) {
        if (std::ranges::count(done, action.id)) continue;
        // Noted before it is done, so that an action that throws counts as done. One without an id
        // is not noted and is done whenever it comes.
        if (!action.id.empty()) done.push_back(action.id);
        Guarded("[ServerUser] " + action.action, [&] { ProcessAction(action); });
    }
    // Late answers tell of what the server has forgotten since.
    constexpr size_t enough = 20;
    // With 25 ids of which this answer names 22, tooMany is 5 but just the 3 others go. The oldest
    // go first, as new ones are added at the end, and tooMany falls by one for each that goes.
    size_t tooMany = done.size() - std::min(done.size(), enough);
    std::erase_if(done, [&](const std::string& id) {
        return tooMany > 0 && !std::ranges::count(actions, id, &ActionData::id) && tooMany-- > 0;
    });
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
}

void ServerUserController::ProcessAction(const ActionData& action) {
    if (action.action == "rewardLeaderboard") {
        auto reward = FromJson<LeaderboardRewardActionData>(Json::Parse(action.data));
        // What is turned down here keeps its id, if it has one, among the done ones and is not
        // looked at again.
        if (reward.leaderboardId != mergeLeaderboard->LeaderboardID() || reward.week < 0 || reward.place < 1 ||
            mergeLeaderboard->WasPlacedInOlderSave(reward.week))
            return;
        // Another server may owe more for that week.
        reward.before = status->placedWeeks.GetOr(reward.week, 0);
        // Lower is better. With 200 on record, place 2 passes with before = 200, and 200 coming
        // again after that stops here.
        if (reward.before != 0 && reward.place >= reward.before) return;
        // Returns before the place is recorded, so a place that brings nothing leaves the week
        // open for a better one.
        if (mergeLeaderboard->RewardsOf(reward).empty()) return;
        auto rewards = status->unresolvedLeaderboardRewards.Get();
        // Week 0 stands for a prize that names no week: it counts as over and is not recorded
        // below.
        const bool isOver = reward.week < gameserver::WeekOf(ServerTimeController::Now().UnixSeconds());
        if (!isOver || rewards.size() >= MostPlaces) {
            std::erase(status->doneActions, action.id);  // it is told again
            return;
        }
        if (reward.week != 0) status->placedWeeks.Set(reward.week, reward.place);
        // The save does not hold the week of a waiting prize. Cleared here, the entry stays the
        // same over a load, and OnRewardTaken can find it.
        reward.week = 0;
        rewards.push_back(std::move(reward));
        status->unresolvedLeaderboardRewards.SetAndNotify(std::move(rewards));
    } else if (action.action == "clanSupport") {
        Message::Publish(FromJson<ClanSupportActionData>(Json::Parse(action.data)));
        LogWarning("[ServerUser] обработка действия clanSupport");
    } else if (action.action == "clanExpelled") {
        Message::Publish(FromJson<ClanExpelledActionData>(Json::Parse(action.data)));
    } else if (action.action == "clanLeader") {
        Message::Publish(FromJson<ClanLeaderActionData>(Json::Parse(action.data)));
    } else if (action.action == "clanEventOver") {
        Message::Publish(FromJson<ClanEventData>(Json::Parse(action.data)));
    }
}

void ServerUserController::OnRewardTaken(const LeaderboardRewardActionData& reward) {
    auto rewards = status->unresolvedLeaderboardRewards.Get();
    // Compares whole prizes. Of two equal ones from different weeks one goes and the other still
    // waits.
    const auto found = std::ranges::find(rewards, reward);
    if (found == rewards.end()) return;
    rewards.erase(found);
    status->unresolvedLeaderboardRewards.SetAndNotify(std::move(rewards));
}

// ---- at the start of a game ----

StackState ServerUserController::InitState() {
    return []() -> Task<> {
        if (ServerUserController* account = Get()) co_await account->WaitAtStart(account->Init());
    };
}

// Registers a player whom the server could not be told of, as soon as it is there.
Task<> ServerUserController::CatchUp() {
    // After a refusal under both names the timer leaves him alone until the next load. Sync then
    // gives ERROR_CODE_NOT_REGISTERED without asking.
    if (!status->isRegistered && !isRefused) co_await Init();
    co_await Sync();
}

StackState ServerUserController::SyncState() {
    return []() -> Task<> {
        ServerUserController* account = Get();
        if (!account) co_return;
        Lifetime& life = UntilDisabled(*account->entity);
        // The timer is set before the first wait, so syncing goes on even if that Sync outlasts
        // the player's patience.
        Frame::Get().Every(life, account->settings->syncIntervalInSeconds, [account, &life] {
            Start(life, [account](CancellationToken) { return account->CatchUp(); });
        });
        co_await account->WaitAtStart(account->Sync());
    };
}

void RegisterServer(Types& types) {
    types.Add<ServerSettingsConfig>();
    types.Add<ServerErrorDescriptionSettings>();
    types.Add<ServerUserController>(21151);
    types.Add<ServerUserSettings>(21152);
    types.Add<ServerUserStatus>(21153);
    types.Add<MergeLeaderboardController>(21154);
    types.Add<MergeLeaderboardSettings>(21155);
    types.Add<MergeLeaderboardStatus>(21156);
}

}  // namespace dawn
