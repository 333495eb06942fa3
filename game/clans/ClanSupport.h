#pragma once

#include "framework/core/SequenceSSM.h"
#include "game/clans/ClanSettings.h"
#include "game/clans/RaidsForClans.h"
#include "game/resources/CurrencyInstance.h"
#include "game/server/ServerUserController.h"

// Members of a clan shorten each other's waiting: for a building, for troops, for a raid.
namespace dawn {

class ModuleController;

// What somebody asks help with. What it is like is told to the others by a JSON text.
struct SupportRequest {
    int Type = 0;    // a TypeSupport; others write it, too
    int Target = 0;  // which building, troops or raid
    std::string Info;
};

// A request that the player may send.
struct MySupportRequest : SupportRequest {
    int LifeTimeSeconds = 0;

    // Asks help with a building under construction in the loaded city.
    static MySupportRequest Create(const ModuleController& constructing);
    static MySupportRequest ForTroops(int troops, int level, int amount, TimeSpan timeLeft);
    static MySupportRequest ForRaid(int mapRaidIndex, int difficulty, RaidRarity rarity, const LocalizableText& title,
                                    TimeSpan timeLeft);
};

struct ClanSupportSettings : SettingsComponent {
    int UpdateMembersRequestsTime = 120;  // in seconds
    int TimerCycleHours = 15;             // when the helps of a day come back
    // How much time one help saves: `boostTimer` per cent of what is left, and so many minutes at least.
    float boostTimer = 10;
    int boostMinutes = 5;
    int limitedHelp = 3;  // a day
    LocalizableText askSupportSuccess;
    // What helped players are told, and what others read in the list.
    OrderedMap<TypeSupport, LocalizableText> notifications, requestDescriptions;
    LocalizableText defaultRequestDescription;

    int GetBoostInSeconds(TimeSpan timeLeft) const;
    void Describe(Fields& fields) override;
};

struct SupportRequestDto : SupportRequest {
    std::string Id;
    DateTime LifeTime;
    void Save(SaveStream& s) { s(Id, Target, Type, Info, LifeTime); }
};
struct ClanSupportStatus : Component {
    std::vector<SupportRequestDto> supportRequests;     // the player's own
    DailyAllowance helps;                               // how often he may still help today
    std::vector<ClanSupportActionData> supportActions;  // help that could not be used yet
    void Save(SaveStream& s) override;
};

enum class SupportStatusType { None, NotInClan, InProgress };

class ClanSupportController : public EntityController, public IServerPart {
public:
    static Found<ClanSupportController> Get() { return ServicesRegistry::Get<ClanSupportController>(); }

    // ---- asking ----

    // Tells why the player can't ask: `InProgress` where the clan has been asked for it already.
    SupportStatusType IsCanAskSupport(const SupportRequest& request);
    Task<bool> AskSupportFor(MySupportRequest request);
    // For the automated player: asks only for what takes long, and once.
    bool TryAskSupportFor(const MySupportRequest& request);
    // The player's own requests have changed.
    Stream<Unit> OnSupportUpdate() const { return onSupportUpdate.Stream(); }

    // ---- helping ----

    Task<ResponseData<std::vector<SupportRequestData>>> GeSupportRequests(CancellationToken cancel = {});
    Task<ResponseData<SupportToMemberResponse>> SupportToMember(std::string helpId, CancellationToken cancel = {});
    std::string GetLocalizedDescription(const SupportRequest& request) const;
    const Property<int>& SupportRequestsCount() const { return status->helps.left; }
    int MaxSupportRequests() const { return settings->limitedHelp; }
    const Property<std::shared_ptr<SimpleTimer>>& Timer() const { return status->helps.timer; }
    bool CanSupport() const { return SupportRequestsCount() > 0; }
    // Somebody asks for help, and the player has not looked at it yet.
    const Property<bool>& NewSupportRequest() const { return newSupportRequest; }
    bool IsShowNotificator() const;

    // A step of every start: looks for help and requests, and again and again from then on.
    static StackState UpdateSupportState();

    void SetEntity(Entity& e) override;
    void Setup(const std::shared_ptr<QuillonServerUser>& server) override { user = server; }

private:
    void UpdateSupportRequestsStatus();
    // Uses the help that somebody gave. False when it has to wait.
    bool TryApply(const ClanSupportActionData& help);
    void ApplySupport(const ClanSupportActionData& help);
    void ApplySavedSupportActions();
    Task<bool> UpdateMembersRequestsStatus();
    void UpdateShowSupportStatus();
    void OnLeft();

    const ClanSupportSettings* settings = nullptr;
    ClanSupportStatus* status = nullptr;
    std::shared_ptr<QuillonServerUser> user;
    Subject<Unit> onSupportUpdate;
    Property<bool> newSupportRequest{false};
    std::vector<std::string> shownRequests, actualRequests;
    Lifetime life;
};

}  // namespace dawn
