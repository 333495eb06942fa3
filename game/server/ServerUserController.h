#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/frame/Frame.h"
#include "framework/core/SequenceSSM.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "framework/localization/LocalizableText.h"
#include "game/account/PersonalAccountController.h"
#include "game/server/ServerUser.h"

namespace dawn {

class MergeLeaderboardController;
class ServerLeaderboardController;

// What somebody in a clan may ask help with, as the game writes it.
struct HelpIdea {
    TypeSupport type = TypeSupport::BoostConstruction;
    Json info;
    void Describe(Fields& fields);
};

// Where the server is. The program may name another one: it registers that as IServerSettingsConfig.
class ServerSettingsConfig : public Asset, public IServerSettingsConfig {
public:
    std::string path, salt;
    // The names of what the clans on the game's own server compete in. Features add what they count.
    std::vector<std::string> clashes;
    std::vector<HelpIdea> neighboursNeed;

    std::string Path() const override { return path; }
    std::string Salt() const override { return salt; }
    void Describe(Fields& fields) override;
};

// Knows what players are told when the server refuses. A registered service.
class IErrorDescriptionsProvider {
public:
    virtual ~IErrorDescriptionsProvider() = default;
    virtual std::string GetErrorDescription(int code, const TokenList& tokens = {}) const = 0;
};
struct ErrorDescription {
    int errorCode = 0;
    LocalizableText description;
    void Describe(Fields& fields) { FIELDS(errorCode, description); }
};
class ServerErrorDescriptionSettings : public Asset, public IErrorDescriptionsProvider {
public:
    LocalizableText defaultErrorDescription;
    std::vector<ErrorDescription> errors;

    std::string GetErrorDescription(int code, const TokenList& tokens = {}) const override;
    void Describe(Fields& fields) override { FIELDS(defaultErrorDescription, errors); }
};

struct ServerUserSettings : SettingsComponent {
    Handle<const ServerSettingsConfig> serverSettings;
    int syncIntervalInSeconds = 60;
    Handle<const ServerErrorDescriptionSettings> errorDescriptions;
    void Describe(Fields& fields) override;
};
struct ServerUserStatus : Component {
    bool isRegistered = false;
    std::string uid;
    Property<std::vector<LeaderboardRewardActionData>> unresolvedLeaderboardRewards;
    std::vector<std::string> doneActions;  // only the last ones: the server may tell them again
    // The best place that has come for each week: the server of another machine has one, too.
    OrderedMap<int32_t, int32_t> placedWeeks;
    void Save(SaveStream& s) override;
};

// Counts what the server ranks players by. The merge board registers as this service.
class IMergeCounter {
public:
    virtual ~IMergeCounter() = default;
    virtual int MergesCount() const = 0;  // of all time
    virtual Stream<Unit> Merged() const = 0;
};

// A controller of the account that talks to the server. It is given the client at every start, whether or not the
// server could be reached.
class IServerPart {
public:
    virtual ~IServerPart() = default;
    virtual void Setup(const std::shared_ptr<QuillonServerUser>& server) = 0;
};

// The player's account on the game server: it registers him, tells the server how far he is, and does what the server
// wants done on his device. What comes from his clan arrives as the messages ClanSupportActionData,
// ClanExpelledActionData and, for an event that is over, ClanEventData.
class ServerUserController : public EntityController, public IProfileServer {
public:
    static Found<ServerUserController> Get() { return ServicesRegistry::Get<ServerUserController>(); }

    // Whether the server knows the player. Without that there is nothing to ask it.
    bool ShouldTryToSendRequests() const { return status->isRegistered; }
    const std::string& Me() const { return status->uid; }
    bool IsMe(const std::string& uid) const { return status->isRegistered && uid == status->uid; }

    // Registers the player where he is not yet, and gives the client to all parts.
    Task<bool> Init();
    Task<ResponseData<SyncResponse>> Sync();
    // Gives the server's error, 0 for none.
    Task<int> UpdateProfile(std::string name, int avatarIndex) override;
    void ProcessActions(const std::vector<ActionData>& actions);

    // Places of weeks that are over, whose rewards the player has not taken yet.
    const Property<std::vector<LeaderboardRewardActionData>>& UnresolvedLeaderboardRewards() const {
        return status->unresolvedLeaderboardRewards;
    }
    void OnRewardTaken(const LeaderboardRewardActionData& reward);

    MergeLeaderboardController& MergeLeaderboard() const { return *mergeLeaderboard; }

    void SetEntity(Entity& e) override;

    // Two steps of every start, one after the other. Whatever the server does, the start goes on.
    static StackState InitState();
    static StackState SyncState();
    // For steps of the start that ask the server: all of them together keep the player waiting for a few seconds at
    // most. The work goes on behind the game.
    template <class T>
    Task<> WaitAtStart(Task<T> work) {
        const double before = Frame::Get().UnscaledTime();
        try {
            if (patience > 0) (void)co_await WithinSeconds(work, patience);
        } catch (...) {
            LogCurrentException("the game server");
        }
        patience -= Frame::Get().UnscaledTime() - before;
    }

private:
    std::shared_ptr<QuillonServerUser> InitializeServerUser(const std::string& udid) const;
    Task<> Register();
    void ProcessAction(const ActionData& action);
    Task<> CatchUp();

    const ServerUserSettings* settings = nullptr;
    ServerUserStatus* status = nullptr;
    std::shared_ptr<QuillonServerUser> user;
    MergeLeaderboardController* mergeLeaderboard = nullptr;
    double patience = 5;  // in seconds
    bool isNamed = false, isStarting = false;
    bool isRefused = false;  // the server refused him under both names: the next loading tries again
};

void RegisterServer(Types& types);

}  // namespace dawn
