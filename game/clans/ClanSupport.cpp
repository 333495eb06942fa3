/*
 * Carries requests for help between the player and his clan, and turns the help that arrives into
 * shorter waiting. The player's own requests are built by MySupportRequest, sent and stored by
 * AskSupportFor, and matched by IsFor when a ClanSupportActionData message comes in. FindTarget
 * then tells whether the thing can be sped up now, later or no more; help for later waits in the
 * saved status until a game mode is loaded. The requests of others are polled, and comparing their
 * ids with those last shown gives newSupportRequest. SetEntity has to run before the rest, as it
 * sets status and settings.
 */
#include "game/clans/ClanSupport.h"

#include <algorithm>

#include "engine/content/Assets.h"
#include "engine/content/FieldsJson.h"
#include "engine/frame/Frame.h"
#include "framework/entities/EntityBuilder.h"
#include "framework/entities/EntityRx.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/popups/Notifications.h"
#include "game/city/CenterSettings.h"
#include "game/clans/ClanController.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Center.h"
#include "game/modules/ConstructionController.h"
#include "game/server/ServerLimits.h"

namespace dawn {

// ---- what a request is about ----

namespace {

// The names of these fields are known to all games.
struct BoostConstructionInfo {
    int level = 0;  // before the construction
    std::string center, name;
    int centerUniqueID = 0;
    void Describe(Fields& fields) { FIELDS(level, center, name, centerUniqueID); }
};
struct BoostRaid {
    int difficlty = 0, rarity = 0;
    std::string name;
    void Describe(Fields& fields) { FIELDS(difficlty, rarity, name); }
};
struct BoostCreateRaidArmy {
    int resourceType = 0, level = 0, amount = 0;
    void Describe(Fields& fields) { FIELDS(resourceType, level, amount); }
};

template <class Info>
MySupportRequest Request(TypeSupport type, int target, const Info& info, TimeSpan timeLeft) {
    MySupportRequest request;
    request.Type = static_cast<int>(type);
    request.Target = target;
    request.Info = ToJson(info).Write();
    // The fraction of a second is cut off: 90.9 seconds left are sent as 90.
    request.LifeTimeSeconds = static_cast<int>(timeLeft.TotalSeconds());
    return request;
}

int CurrentCityId() {
    const auto* city = As<const ICenterController>(ICenter::Current());
    // The -1 stands for "no city", so that FindConstruction can compare ids without asking whether
    // a city is loaded.
    return city ? city->UniqueID() : -1;
}

// Only what this game calls such a thing is shown: others may write anything.
template <class Settings>
std::string NameAmong(const std::string& key) {
    // The key may come from another player's text, so it is just compared with the keys of this
    // game's blueprints and never shown itself. An empty key matches nothing and raises, even if
    // some blueprint has no name key.
    for (const EntityBuilder* blueprint : Assets::Get().FindAll<EntityBuilder>()) {
        const auto* settings = blueprint->GetComponent<Settings>();
        if (settings && !key.empty() && settings->name.key == key) return settings->name.Localize();
    }
    throw FormatError("nothing is called " + key);
}

std::string NameOfRaid(const std::string& key) {
    const auto* raids = ServicesRegistry::Get<IRaidsForClans>();
    if (!raids || !raids->IsTitle(key)) throw FormatError("no raid is called " + key);
    return LocalizableText{key}.Localize();
}

std::string NameOfTroops(int troops) {
    static constexpr std::pair<int, Currency> all[] = {
        {1, Currency::ArmyMoto}, {2, Currency::ArmyCars}, {4, Currency::ArmyTrucks}};
    for (const auto& [type, currency] : all) {
        // A known kind of troops whose currency has no skin ends in the same error as an unknown
        // one, since there is no name to show.
        if (const ResourceSkin* skin = Skin(currency); skin && type == troops) return skin->Name();
    }
    throw FormatError("there are no such troops");
}

// Raises for what cannot be read.
TokenList TokensOf(const SupportRequest& request) {
    // The result depends on the type: each kind of request has its own JSON layout and its own set
    // of tokens. GetLocalizedDescription relies on the errors raised here to fall back to its
    // default text.
    const Json info = Json::Parse(request.Info);
    switch (static_cast<TypeSupport>(request.Type)) {
        case TypeSupport::BoostConstruction: {
            const auto construction = FromJson<BoostConstructionInfo>(info);
            return {Tokens::Module(NameAmong<ModuleCommonSettings>(construction.name)),
                    Tokens::Level(int64_t{construction.level} + 1),
                    Tokens::Center(NameAmong<CenterCommonSettings>(construction.center))};
        }
        case TypeSupport::BoostCreateRaidArmy: {
            const auto army = FromJson<BoostCreateRaidArmy>(info);
            return {Tokens::Resource(NameOfTroops(army.resourceType)), Tokens::Level(army.level),
                    Tokens::Amount(army.amount)};
        }
        case TypeSupport::BoostRaid: {
            const auto raid = FromJson<BoostRaid>(info);
            return {Tokens::Level(raid.difficlty),
                    Tokens::Rarity(std::string(NameOf(static_cast<RaidRarity>(raid.rarity)))),
                    Tokens::Name(NameOfRaid(raid.name))};
        }
        default: throw FormatError("nobody knows how to help with that");
    }
}

HelpTarget FindConstruction(const SupportRequest& request) {
    const auto info = FromJson<BoostConstructionInfo>(Json::Parse(request.Info));
    // Modules can be looked up in the loaded city alone. For another city the answer is a default
    // HelpTarget and not Gone, because the construction may well be going on there.
    if (CurrentCityId() != info.centerUniqueID) return {};
    for (const auto& module : ConstructionController::Get().ModulesConstructing()) {
        // The level ties the request to one construction. A request made at level 4 does not match
        // the same building once it is at level 5, so late help can't speed up the next upgrade.
        if (static_cast<int>(module->RefContext()) != request.Target || module->Level() != info.level) continue;
        const auto& timer = module->ConstructionTimer();
        if (!timer || timer->TimeLeft() <= TimeSpan()) continue;
        return {HelpTarget::InProgress, timer->TimeLeft(),
                [module](int seconds) { ConstructionController::Get().FastForwardSeconds(*module, seconds); }};
    }
    return {HelpTarget::Gone};
}

// Without active raids nothing can be said about troops or raids, so those requests are not called
// Gone. A type that this game doesn't know is Gone at once, which makes
// UpdateSupportRequestsStatus forget it.
HelpTarget FindTarget(const SupportRequest& request) {
    const auto* raids = ServicesRegistry::Get<IRaidsForClans>();
    const bool hasRaids = raids && raids->IsActive();
    switch (static_cast<TypeSupport>(request.Type)) {
        case TypeSupport::BoostConstruction: return FindConstruction(request);
        case TypeSupport::BoostCreateRaidArmy:
            return hasRaids ? raids->TroopsInProduction(request.Target) : HelpTarget{};
        case TypeSupport::BoostRaid: return hasRaids ? raids->RaidInProgress(request.Target) : HelpTarget{};
        default: return {HelpTarget::Gone};
    }
}

}  // namespace

MySupportRequest MySupportRequest::Create(const ModuleController& module) {
    // A center has to be loaded here, as its entity is read without a check. A module without a
    // timer gets a lifetime of 0, which TryAskSupportFor turns down.
    const auto* city = ICenter::Current()->CenterEntity().GetStaticComponent<CenterCommonSettings>();
    const BoostConstructionInfo info{.level = module.Level(),
                                     .center = city ? city->name.key : "",
                                     .name = module.CommonSettings().name.key,
                                     .centerUniqueID = CurrentCityId()};
    const auto& timer = module.ConstructionTimer();
    return Request(TypeSupport::BoostConstruction, static_cast<int>(module.RefContext()), info,
                   timer ? timer->TimeLeft() : TimeSpan());
}
MySupportRequest MySupportRequest::ForTroops(int troops, int level, int amount, TimeSpan timeLeft) {
    // The kind of troops is both the target and part of the text: FindTarget looks for it by the
    // target, while level and amount just describe the request to others.
    return Request(TypeSupport::BoostCreateRaidArmy, troops,
                   BoostCreateRaidArmy{.resourceType = troops, .level = level, .amount = amount}, timeLeft);
}
MySupportRequest MySupportRequest::ForRaid(int mapRaidIndex, int difficulty, RaidRarity rarity,
                                           const LocalizableText& title, TimeSpan timeLeft) {
    // The key of the title is sent and not its wording, so each reader sees the raid's name in his
    // own language.
    return Request(TypeSupport::BoostRaid, mapRaidIndex,
                   BoostRaid{.difficlty = difficulty, .rarity = static_cast<int>(rarity), .name = title.key}, timeLeft);
}

// ---- settings and status ----

int ClanSupportSettings::GetBoostInSeconds(TimeSpan timeLeft) const {
    // With 10 per cent and 5 minutes, two hours left (7200 seconds) give 720 seconds, while 20
    // minutes left (1200 seconds) give 120, which is raised to 300. The result can be more than
    // the time that is left.
    return std::max(static_cast<int>(timeLeft.TotalSeconds() * boostTimer / 100), boostMinutes * 60);
}

void ClanSupportSettings::Describe(Fields& fields) {
    FIELDS(UpdateMembersRequestsTime, TimerCycleHours, boostTimer, boostMinutes, limitedHelp, askSupportSuccess,
           notifications, requestDescriptions, defaultRequestDescription);
}

constexpr size_t MostHelps = 20;  // that wait

void ClanSupportStatus::Save(SaveStream& s) {
    s(supportRequests);
    helps.Save(s);
    s.List(supportActions, [&](ClanSupportActionData& help) {
        s(help.supporterId, help.supporterName, help.helpType, help.objectId, help.requestId);
    });
    // A save may hold more entries than MostHelps, so the limit is applied again after loading.
    if (s.IsLoading()) KeepLast(supportActions, MostHelps);
}

void ClanSupportController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = &e.Settings<ClanSupportSettings>();
    status = &e.GetOrAddComponent<ClanSupportStatus>();
    Lifetime& untilDisabled = UntilDisabled(e);
    ServicesRegistry::Register(untilDisabled, *this);
    // Ends life together with the entity. The coroutines below ask life.HasEnded() after waiting
    // for the server and before they touch status, which may be gone by then.
    untilDisabled.Add(Subscription([this] { life.End(); }));
    status->helps.Run(life, settings->limitedHelp, settings->TimerCycleHours);
    Message::Receive<ClanLeaveMessage>().Subscribe(life, [this] { OnLeft(); });
    Message::Receive<ClanSupportActionData>().Subscribe(
        life, [this](const ClanSupportActionData& help) { ApplySupport(help); });
}

// ---- the player's own requests ----

// Nobody knows the number of a request whose answer was lost. Help may come all the same.
static bool IsFor(const ClanSupportActionData& help, const SupportRequestDto& request) {
    return request.Id.empty() ? request.Type == help.helpType && request.Target == help.objectId
                              : request.Id == std::to_string(help.requestId);
}

// Forgets those that are over, and help for them.
void ClanSupportController::UpdateSupportRequestsStatus() {
    const DateTime now = TimeSystem::Get().DateTimeNow();
    // Requests are dropped before help, because help is kept just as long as IsFor finds a request
    // for it. The other way round, help for a request dropped now would stay until the next pass.
    std::erase_if(status->supportRequests, [&](const SupportRequestDto& request) {
        return request.LifeTime < now || FindTarget(request).state == HelpTarget::Gone;
    });
    std::erase_if(status->supportActions, [&](const ClanSupportActionData& help) {
        return std::ranges::none_of(status->supportRequests, std::bind_front(IsFor, help));
    });
}

SupportStatusType ClanSupportController::IsCanAskSupport(const SupportRequest& request) {
    if (!ClanController::Get()->InClan()) return SupportStatusType::NotInClan;
    UpdateSupportRequestsStatus();
    const bool isOpen = std::ranges::any_of(status->supportRequests, [&](const SupportRequestDto& open) {
        // A request without an Id does not count as open, so the player can ask again after a lost
        // answer. AskSupportFor then replaces the earlier entry.
        return !open.Id.empty() && open.Type == request.Type && open.Target == request.Target;
    });
    return isOpen ? SupportStatusType::InProgress : SupportStatusType::None;
}

// The request is taken by value because the coroutine goes on after the caller's own object may be
// gone.
Task<bool> ClanSupportController::AskSupportFor(MySupportRequest request) {
    if (!user) co_return false;
    const auto response = co_await user->SendSupportRequest(static_cast<TypeSupport>(request.Type), request.Target,
                                                            request.LifeTimeSeconds, request.Info);
    if (life.HasEnded()) co_return false;
    // A second tap, or one after a lost answer, has asked for the same again.
    std::erase_if(status->supportRequests, [&](const SupportRequestDto& earlier) {
        return (earlier.Id.empty() || earlier.Id == response.data.helpId) && earlier.Type == request.Type &&
               earlier.Target == request.Target;
    });
    const bool isRefused = response.errorCode > 0;
    if (isRefused) co_return false;
    SupportRequestDto open;
    static_cast<SupportRequest&>(open) = request;
    open.Id = response.data.helpId;
    // The end is counted from the arrival of the answer: 600 seconds, answered at 12:00, last
    // until 12:10.
    open.LifeTime = TimeSystem::Get().DateTimeNow() + TimeSpan::FromSeconds(request.LifeTimeSeconds);
    status->supportRequests.push_back(std::move(open));
    // An answer that is not valid but carries no positive errorCode may still mean that the server
    // has the request. It is therefore stored above, so that help for it can be matched, though
    // the caller is told false.
    if (!response.isValid) co_return false;
    ShowSuccess(settings->askSupportSuccess.Localize());
    onSupportUpdate.Emit();
    co_return true;
}

bool ClanSupportController::TryAskSupportFor(const MySupportRequest& request) {
    // With 59 seconds left nothing is asked, with 60 it is. True means that the request was passed
    // to AskSupportFor, whose outcome nobody waits for here.
    if (request.LifeTimeSeconds < 60 || IsCanAskSupport(request) != SupportStatusType::None) return false;
    (void)AskSupportFor(request);
    return true;
}

bool ClanSupportController::TryApply(const ClanSupportActionData& help) {
    const auto found = std::ranges::find_if(status->supportRequests, std::bind_front(IsFor, help));
    if (found == status->supportRequests.end()) return true;  // nobody waits for it any more
    const HelpTarget target = FindTarget(*found);
    // Nothing has been changed up to here, so the request stays open and the caller can keep the
    // help for later.
    if (target.state == HelpTarget::OutOfReach) return false;
    // The copy is needed because erase invalidates found, and the message below still reads the
    // request. A target that is Gone loses its request too, but without a boost or a message.
    const SupportRequestDto request = *found;
    status->supportRequests.erase(found);
    if (target.state == HelpTarget::InProgress) {
        target.fastForward(settings->GetBoostInSeconds(target.timeLeft));
        if (const auto* text = settings->notifications.Find(static_cast<TypeSupport>(request.Type))) {
            ShowSuccess(text->Localize(Tokens::Append(TokensOf(request), Tokens::Name(help.supporterName))));
        }
    }
    onSupportUpdate.Emit();
    return true;
}

void ClanSupportController::ApplySupport(const ClanSupportActionData& help) {
    UpdateSupportRequestsStatus();
    // TryApply returns true also for help that nobody waits for, so just help whose target is out
    // of reach gets stored.
    if (TryApply(help)) return;
    status->supportActions.push_back(help);
    KeepLast(status->supportActions, MostHelps);
}

void ClanSupportController::ApplySavedSupportActions() {
    UpdateSupportRequestsStatus();
    // The list is emptied first, so help that arrives while this runs goes into a fresh one. What
    // still waits is put in front of it at the end, which keeps the oldest first.
    auto waiting = std::exchange(status->supportActions, {});
    for (size_t i = waiting.size(); i-- > 0;) {  // the latest one counts
        // Going backwards, an erase moves just entries already handled. If two helps are for one
        // request, the later one uses it up, and the earlier one then finds no request and is
        // dropped.
        if (TryApply(waiting[i])) waiting.erase(waiting.begin() + static_cast<std::ptrdiff_t>(i));
    }
    status->supportActions.insert(status->supportActions.begin(), waiting.begin(), waiting.end());
}

void ClanSupportController::OnLeft() {
    // Waiting help needs no clearing here: with no request left, the next
    // UpdateSupportRequestsStatus drops it. The allowance stays as it is, so changing clans gives
    // no new helps.
    status->supportRequests.clear();
    shownRequests.clear();
    actualRequests.clear();
    newSupportRequest = false;
    onSupportUpdate.Emit();
}

// ---- those of the others ----

static std::vector<std::string> IdsOf(const std::vector<SupportRequestData>& requests) {
    std::vector<std::string> ids;
    for (const SupportRequestData& request : requests) ids.push_back(request.help_id);
    return ids;
}

void ClanSupportController::UpdateShowSupportStatus() {
    // With actualRequests 7 and 8 and shownRequests 7, the 8 makes this true. Out of a clan it is
    // false, whatever the lists hold.
    newSupportRequest =
        ClanController::Get()->InClan() && std::ranges::any_of(actualRequests, [this](const std::string& id) {
            return !std::ranges::count(shownRequests, id);
        });
}

Task<bool> ClanSupportController::UpdateMembersRequestsStatus() {
    if (!user || !ClanController::Get()->InClan()) co_return false;
    const auto requests = co_await user->GeSupportRequests();
    if (life.HasEnded()) co_return false;
    // After a failed answer the ids of the last good one stay, so a lost connection doesn't make
    // the mark for new requests vanish.
    if (requests.isValid) actualRequests = IdsOf(requests.data);
    UpdateShowSupportStatus();
    co_return requests.isValid;
}

Task<ResponseData<std::vector<SupportRequestData>>> ClanSupportController::GeSupportRequests(CancellationToken cancel) {
    if (!user) co_return ResponseData<std::vector<SupportRequestData>>::Error(ERROR_CODE_NOT_REGISTERED);
    const auto requests = co_await user->GeSupportRequests(cancel);
    if (requests.isValid && !life.HasEnded()) {
        // Fetching the list through this method counts as the player having looked at it, whereas
        // the polling in UpdateMembersRequestsStatus leaves shownRequests alone.
        shownRequests = IdsOf(requests.data);
        UpdateShowSupportStatus();
    }
    co_return requests;
}

Task<ResponseData<SupportToMemberResponse>> ClanSupportController::SupportToMember(std::string helpId,
                                                                                   CancellationToken cancel) {
    if (!user) co_return ResponseData<SupportToMemberResponse>::Error(ERROR_CODE_NOT_REGISTERED);
    const auto response = co_await user->SupportToMember(helpId, cancel);
    // A help is used up when the server has accepted it, not when it is sent. Several answers may
    // be under way with one help left, so the count is held at 0.
    if (response.isValid && !life.HasEnded()) status->helps.left = std::max(status->helps.left - 1, 0);
    co_return response;
}

std::string ClanSupportController::GetLocalizedDescription(const SupportRequest& request) const {
    const auto* text = settings->requestDescriptions.Find(static_cast<TypeSupport>(request.Type));
    try {
        // A type without a text skips this and gets the default description, just as one whose
        // tokens can't be made.
        if (text) return text->Localize(TokensOf(request));
    } catch (const Error&) {
        // Written by a game that knows more than this one, or by none at all.
    }
    return settings->defaultRequestDescription.Localize();
}

bool ClanSupportController::IsShowNotificator() const {
    return ClanController::Get()->InClan() && CanSupport() && newSupportRequest;
}

StackState ClanSupportController::UpdateSupportState() {
    return []() -> Task<> {
        ClanSupportController* support = Get();
        if (!support) co_return;
        // Loading a game mode can bring a target within reach, so that is when saved help is tried
        // again. The subscription and the repeated polling last as long as life, and running this
        // step twice within it would double both.
        Message::Receive<LoadGameModeMessage>().Subscribe(support->life,
                                                          [support] { support->ApplySavedSupportActions(); });
        Frame::Get().Every(support->life, support->settings->UpdateMembersRequestsTime, [support] {
            Start(support->life,
                  [support](CancellationToken) -> Task<> { co_await support->UpdateMembersRequestsStatus(); });
        });
        // The first poll is made here directly, as part of the start; the later ones run on their
        // own under life.
        co_await ServerUserController::Get()->WaitAtStart(support->UpdateMembersRequestsStatus());
    };
}

}  // namespace dawn
