/*
 * Brings the program from its start to the point where a game is loaded or begun. App::Initialize
 * does what can't wait, checks the content, and hands a fixed list of steps to Run, which works
 * through them as a sequence over the coming frames. The steps share one Running object, which
 * owns the controllers and the lifetime that most registrations hang on. Later steps rely on what
 * earlier ones registered, so their order matters. A step that fails stops the sequence and shows
 * a message, from which the player can go on at that same step.
 */
#include "game/app/App.h"

#include "engine/base/Log.h"
#include "engine/content/Assets.h"
#include "engine/content/ParsedContent.h"
#include "engine/frame/Application.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/World.h"
#include "engine/services/OnlineServices.h"
#include "engine/services/Outside.h"
#include "engine/system/Device.h"
#include "framework/assets/StartUpAssets.h"
#include "framework/audio/AudioService.h"
#include "framework/core/MessageRouting.h"
#include "framework/core/VersionsController.h"
#include "framework/entities/EntityStates.h"
#include "framework/input/InputController.h"
#include "framework/legacy/Services.h"
#include "framework/localization/Localization.h"
#include "framework/presentation/EffectsManager.h"
#include "framework/saves/AllSavesController.h"
#include "framework/saves/SocialController.h"
#include "framework/scenarios/Unasked.h"
#include "framework/session/UserIdService.h"
#include "framework/time/ServerTimeController.h"
#include "framework/time/WaitStates.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/TechMessages.h"
#include "game/ads/RewardedAdsController.h"
#include "game/analytics/AnalyticsService.h"
#include "game/analytics/ShellEvents.h"
#include "game/app/GameCycleController.h"
#include "game/app/GlobalParameters.h"
#include "game/app/ServiceLinks.h"
#include "game/app/StoreSteps.h"
#include "game/autopilot/VarnhollowAutopilot.h"
#include "game/clans/ClanSettings.h"
#include "game/loading/LoadingCover.h"
#include "game/loading/LoadingScreen.h"
#include "game/loading/ProjectScene.h"
#include "game/purchases/GamePurchases.h"
#include "game/server/HomeServer.h"
#include "game/server/ServerUserController.h"
#include "game/sounds/Moods.h"
#include "game/sounds/SoundsOfThings.h"
#include "game/ui/UiSounds.h"

namespace dawn {

namespace {

// Members are destroyed in reverse order: the autopilot and the game cycle go before the saves and
// the server, and life, which the registrations are tied to, goes last. Keep that in mind when
// adding a member.
struct Running {
    Lifetime life;
    MessageService messages;
    VersionsController versions;
    ServerTimeController serverTime;
    SocialController social{TimeSpan::FromSeconds(40)};
    std::unique_ptr<HomeServer> server;
    std::unique_ptr<AllSavesController> saves;
    std::unique_ptr<GameCycleController> gameCycle;
    std::unique_ptr<VarnhollowAutopilot> autopilot;
    App::Options options;
    bool hasBegun = false, isInitialized = false;
};
Running& Now() { return Frame::Get().Own<Running>(); }

void InitLocalization() {
    for (const std::string& folder : Assets::Get().Folders()) Localization::Get().Initialize(folder + "/texts");
}

void CreateServerTimeController() {
    // Only a device that counts as a time source lends its clock. The flag lives in the closure,
    // so the warning is logged at the first use of that clock and not at later ones.
    if (Device::Get().isTimeSource) {
        Now().serverTime.localSource = [hasTold = false]() mutable {
            if (!std::exchange(hasTold, true))
                LogWarning("no time server answers: the game goes by the clock of this machine");
            return Device::Get().utcTime();
        };
    }
    ServicesRegistry::Register(Now().life, Now().serverTime);
    Now().serverTime.FetchAhead();
}

void InitInput() {
    SceneObject& object = SceneObject::Create("Input");
    World::Get().KeepAcrossScenes(object);
    auto& input = object.Add<InputController>();
    // Tied to the input object and not to the lifetime of the program, so the registration ends
    // when the object is destroyed.
    ServicesRegistry::Register(input.UntilDestroyed(), input);
    input.Initialize();
}

// The service hears messages and has its global parameters before it starts. Without consent it
// isn't started, but the user id is still marked as set, so that mark says nothing about consent.
// With consent, the mark waits until Start is through.
Task<> InitAnalytics() {
    AnalyticsService::Get().Initialize(Now().messages);
    AnalyticsService::Get().SetGlobalParameters(FillInGlobalParameters);
    if (IsConsentResolved()) co_await AnalyticsService::Get().Start(UserIdService::Get().UserId());
    UserIdService::Get().MarkUserIdSet();
}

// Begins the sign-in and then waits two frames, not for the outcome. The game cycle waits for that
// itself before it looks at cloud saves.
StackState SocialInitAndSignIn() {
    return [] {
        ServicesRegistry::Register(Now().life, Now().social);
        Now().social.SignInAndEnableCloudSaves();
        return std::make_shared<WaitForFramesState>(2);
    };
}

// The saves have to be registered before the game cycle exists: from its constructor on it listens
// to frames, and at the end of each it asks the registered saves for failures. With skipTutorials,
// a new game skips its scenarios and unasked ones are not allowed.
void InitAppControllers() {
    Dimension::SetCurrent(&ApplicationState::Get()->Application());
    Now().saves = std::make_unique<AllSavesController>();
    ServicesRegistry::Register(Now().life, *Now().saves);
    Now().gameCycle = std::make_unique<GameCycleController>(Now().options.skipTutorials);
    AllowUnasked(!Now().options.skipTutorials);
    ServicesRegistry::Register<IGameCycle>(Now().life, *Now().gameCycle);
}

void StartGameServer() {
    auto* settings = Assets::Get().FindUnique<ServerSettingsConfig>();
    if (!settings) throw InvalidOperation("content does not say where the game server is");
    const App::Options& options = Now().options;
    Now().server = std::make_unique<HomeServer>(
        HomeServer::Options{options.server, options.invitesOthers, RulesForClanTexts()}, *settings);
    ServicesRegistry::Register<IServerSettingsConfig>(Now().life, *Now().server);
}

// A name that content doesn't know is logged, and start-up goes on without an automated player.
void ResolveAutopilot() {
    const std::string& name = Now().options.autopilot;
    if (name.empty()) return;
    auto* config = Assets::Get().Find<AutopilotConfig>(name);
    if (!config) return LogError("there is no automated player " + name);
    Now().autopilot = std::make_unique<VarnhollowAutopilot>(*config);
    Now().autopilot->Start();
}

// Asks all at once, and goes on when each has answered. When start-up is tried again, only those that failed are asked.
class AskOutside : public InstantState {
public:
    explicit AskOutside(StackStates questions) : questions(std::move(questions)) {}

    void Enter(IStackStateMachine& machine) override {
        // Set to the full number before the first question is asked, because an answer may come
        // while the loop still runs. With 5 questions, counting up one by one could reach zero
        // after the first answer and end the state too early.
        open = questions.size();
        failed.clear();
        // Goes through a copy, since the last answer replaces questions and may do so inside this
        // loop. Each question runs as a sequence of its own, so one failure doesn't stop the
        // others, and the callback holds this state and the outer machine until the answer is
        // there.
        for (const StackState& question : StackStates(questions)) {
            Guarded("start-up", [&] {
                SequenceSSM::CreateAndRun(
                    {question}, [this, question, self = shared_from_this(), outer = machine.shared_from_this()](
                                    IStackStateMachine& asked) { OnAnswer(question, asked, *outer); });
            });
        }
    }

private:
    // Only the last answer moves the outer machine on, so there must be at least one question. If
    // 2 of 5 fail, questions shrinks to those 2, and entering this same object again asks just
    // them. Of several errors, the one that came last is passed on.
    void OnAnswer(const StackState& question, const IStackStateMachine& asked, IStackStateMachine& machine) {
        if (asked.IsFailed()) {
            failed.push_back(question);
            error = asked.Error();
        }
        if (--open > 0) return;
        questions = failed;
        if (failed.empty()) machine.StateCompleted(*this);
        else machine.StateFailed(*this, error);
    }

    StackStates questions, failed;
    std::optional<ProjectError> error;
    size_t open = 0;
};

// Everything that happens between the start of the program and that of the game, in this order.
StackStates StartUp() {
    // The last step needs the game cycle that InitAppControllers makes. isInitialized turns true
    // before the sound and purchase steps, so IsInitialized doesn't wait for those. The answer of
    // the online services is ignored and can't hold up the game.
    return {
        SetLoadingState(LoadingStates::JustStarted, true, true),
        ClearOldCacheState(),
        SetLoadingState(LoadingStates::AfterCacheCleared),
        InitLocalization,
        SetLoadingState(LoadingStates::AfterAddressablesInitialized),
        ConfigureDimensions(),
        PrepareProjectScene(),
        [] { UiManager::Get().Initialize(); },
        InitInput,
        TechMessageDaemon::Init(),
        DownloadAddressablesState("Audio", 7),
        DownloadAddressablesState("SpriteAtlas", 7),
        DownloadAddressablesState("CommonProps", 7),
        [] { Application::Get().targetFrameRate = 60; },
        std::make_shared<AskOutside>(StackStates{
            InAppUpdateState(),
            StackStates{ServerTimeController::UpdateServerTimeIfRequired(),
                        ServerTimeController::EnsureServerTimeReceived(),
                        SetLoadingState(LoadingStates::AfterTimeReceived)},
            SocialInitAndSignIn(),
            StackStates{InitRewardedAds(LinkServices), InitAnalytics},
            []() -> Task<> { (void)co_await Outside::Get().online.Initialize("production"); },
        }),
        ActivateSocial,
        LogTimeFetchToAnalytics(),
        InitEtherState(),
        EffectsManager::InitializeState(),
        SetLoadingState(LoadingStates::AfterAppSystems),
        ApplicationState::Load,
        StartGameServer,
        InitAppControllers,
        ResolveAutopilot,
        ApplicationState::SaveToFile,
        [] { Now().isInitialized = true; },
        AudioService::InitAudioService(),
        InitUiSounds(),
        InitMoods(),
        InitSoundsOfThings(),
        InitInApps(),
        [] { Now().gameCycle->Continue(); },
    };
}

// Runs the steps from `first` on. Without them there is no game, so the player can try again what fails.
void Run(StackStates steps, size_t first) {
    // Counts finished steps as an index into the whole list. A counting step follows each real one
    // and isn't reached when that one fails: if steps 0 to 4 are done and step 5 fails, done is 5,
    // and trying again starts with step 5. It is shared because the callbacks outlive this call.
    auto done = std::make_shared<size_t>(first);
    StackStates counted;
    for (size_t i = first; i < steps.size(); ++i) {
        counted.push_back(steps[i]);
        counted.push_back([done] { ++*done; });
    }
    Guarded("start-up", [&] {
        SequenceSSM::CreateAndRun(counted, [steps, done](IStackStateMachine& machine) {
            if (machine.IsCompleted()) return;
            const ProjectError error = machine.Error().value_or(ProjectError());
            LogError("start-up stopped: " + error.message);
            ShowTechMessage({ScreenFor(error.code), [steps, done] { Run(steps, *done); }, error.message});
        });
    });
}

}  // namespace

// Mistakes found here are thrown to the caller, while those in the steps become a message to the
// player. The types are registered before the checks, as content is held against them. The options
// are copied, because steps read them in later frames.
void App::Initialize(Options options) {
    if (std::exchange(Now().hasBegun, true)) return;
    Now().options = options;
    CreateServerTimeController();
    RegisterTypes();
    if (!OpenNames::Clashes().empty()) throw InvalidOperation(OpenNames::Clashes().front());
    if (const auto& files = Assets::Get().UnreadableFiles(); !files.empty()) throw InvalidOperation(files.front());
    RequireClassesOfContent();
    utilities::InitializeServices(Now().life);
    Assets::Get().SetStandIn<Sprite>(Sprite::Named);
    ServicesRegistry::Register(Now().life, Now().messages);
    ServicesRegistry::Register(Now().life, Now().versions);
    LoadingCover::Create();
    Run(StartUp(), 0);
}

bool App::IsInitialized() { return Now().isInitialized; }

}  // namespace dawn
