#include "game/app/GameCycleController.h"

#include "engine/base/Log.h"
#include "engine/content/Assets.h"
#include "engine/frame/Application.h"
#include "engine/text/Format.h"
#include "framework/audio/BackgroundMusicController.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityStates.h"
#include "framework/input/InputController.h"
#include "framework/localization/LocalizableText.h"
#include "framework/saves/SocialController.h"
#include "framework/session/RunningGame.h"
#include "framework/time/ServerTimeController.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "framework/ui/popups/TechMessages.h"
#include "game/account/GameInstanceController.h"
#include "game/analytics/ShellEvents.h"
#include "game/clans/ClanChat.h"
#include "game/clans/ClanController.h"
#include "game/clans/ClanSupport.h"
#include "game/loading/LoadingScreen.h"
#include "game/modes/VirodaMode.h"
#include "game/resources/Payments.h"
#include "game/server/ServerUserController.h"
#include "game/sevendays/Event7D.h"
#include "game/surveys/Surveys.h"

namespace dawn {

namespace {
AllSavesController& Saves() { return *ServicesRegistry::Get<AllSavesController>(); }

// Seconds between two moments of a game that goes on.
constexpr double LongestGap = 120;
}  // namespace

GameCycleController::GameCycleController(bool skipScenarios)
    : skipScenarios(skipScenarios), lastFrame(RealTime::Now()) {
    GiveUpGame();  // there is none yet
    Application::Get().FocusChanges().Subscribe(life, [this](bool isInFront) { OnFocus(isInFront); });
    Application::Get().Quitting().Subscribe(life, [this] {
        applicationQuit.Emit();
        applicationDisable.Emit();
        TrySaveNow();
    });
    Frame::Get().On(FrameStep::Begin).Subscribe(life, [this] {
        NoticeAbsence();
        CorrectTime();
        LookIntoTheCloud();
    });
    Frame::Get().On(FrameStep::End).Subscribe(life, [this] { SaveIfDue(); });
    const auto hasGotSomething = [this] { hasNews = true; };
    Message::Receive<PricePaidMessage>().Subscribe(life, hasGotSomething);
    Message::Receive<EarnedMessage>().Subscribe(life, hasGotSomething);
    if (auto* social = ServicesRegistry::Get<SocialController>()) {
        social->SignedIn().Subscribe(life, [this](bool isIn) { hasSignedIn = isIn; });
    }
}

void GameCycleController::SetState(dawn::GameCycleState next) {
    if (std::exchange(state, next) == next) return;
    (next == dawn::GameCycleState::SessionActive ? sessionStart : sessionClosed).Emit();
}

// ---- saving ----

bool GameCycleController::ShouldSave() const {
    return GameState::Get() && state == dawn::GameCycleState::SessionActive && !isSaveForbidden;
}

bool GameCycleController::TryCreateAutoSave(bool toCloudAtOnce) {
    if (!ShouldSave()) return false;
    isSaveWanted = true;
    isWantedInCloud |= toCloudAtOnce;
    return true;
}

bool GameCycleController::SaveNow() {
    if (!ShouldSave()) return false;
    lastSave = RealTime::Now();
    hasNews = isSaveWanted = false;
    return Saves().CreateAutoSave(std::exchange(isWantedInCloud, false));
}

// Comes at the end of a frame, when what was paid for in it is there.
void GameCycleController::SaveIfDue() {
    constexpr double shortest = 1, longest = 60;
    const double since = RealTime::Now() - lastSave;
    if (isSaveWanted || since >= (hasNews ? shortest : longest)) SaveNow();
    if (Saves().TakeFailure()) ShowError(LocalizableText{"{saves.notWritten}"}.Localize());
}

void GameCycleController::ForbidSave() {
    if (isSaveWanted || hasNews) SaveNow();
    isSaveForbidden = true;
}

// A game that was left may still come to the end of its loading.
void GameCycleController::AllowSave() { isSaveForbidden = RunningGame::Get().life.HasEnded(); }

bool GameCycleController::TrySaveNow() {
    TryCreateAutoSave(true);
    const bool isSaved = SaveNow();
    return Saves().FinishWriting() && isSaved;
}

void GameCycleController::CreateManualSave() {
    if (ShouldSave()) Saves().CreateManualSave();
}

// The running game is given up for one that is loaded. Its sequences stop, no answer from outside reaches it any more,
// and its screens pay what they still owe and are gone. Then it is saved for the last time. One that can't be saved
// now, because it loads, goes on from the save before that.
void GameCycleController::LeaveGame() {
    Lifetime& game = RunningGame::Get().life;
    if (game.HasEnded()) return;
    game.End();
    TryCreateAutoSave();
    SequenceSSM::CreateAndRun({Game::StartLoadingState()});
}

// Leaves the running game without saving it: nothing of it is worth that.
void GameCycleController::GiveUpGame() {
    isSaveForbidden = true;
    RunningGame::Get().life.End();
}

// ---- leaving and coming back ----

// The player is about to be sent to another program. He goes there within a moment, or not at all.
void GameCycleController::DontLoadOnFocus() { sentOutTime = RealTime::Now(); }

void GameCycleController::OnFocus(bool isInFront) {
    constexpr double aMoment = 10;
    if (!isInFront) {
        applicationDisable.Emit();
        isSentOut = sentOutTime > 0 && RealTime::Now() - std::exchange(sentOutTime, 0) < aMoment;
        lostFocusInGame = ShouldSave();
        TrySaveNow();
        return;
    }
    const bool wasSentOut = std::exchange(isSentOut, false);
    if (wasSentOut) lastFrame = RealTime::Now();
    else NoticeAbsence();
    if (std::exchange(lostFocusInGame, false) && !wasSentOut && !isStarting) applicationReturn.Emit();
}

// A game that goes on behind another window is played. One that stands still, because the machine sleeps for instance,
// is left: it is saved as it was then, and what the time since has brought comes with the loading.
void GameCycleController::NoticeAbsence() {
    const double now = RealTime::Now(), away = now - std::exchange(lastFrame, now);
    if (away > LongestGap && !RunningGame::Get().life.HasEnded()) {
        const TimeSpan slept = TimeSpan::FromSeconds(away);
        if (GameInstanceController* account = GameInstanceController::Get()) account->LeaveOut(slept);
        auto& time = *ServicesRegistry::Get<ServerTimeController>();
        time.PretendItIs(time.ApproximateServerTime() - slept, [this] { LeaveGame(); });
        hasSlept = true;
    }
    hasSlept |= away > LongestGap && isStarting;
    if (!isStarting && std::exchange(hasSlept, false)) Continue();
}

// The game has begun by the device's clock, and now there is a better time. One that is far off counts as time away.
void GameCycleController::CorrectTime() {
    auto& time = *ServicesRegistry::Get<ServerTimeController>();
    if (!time.Correction() || isStarting) return;
    const double off = std::abs(time.Correction()->TotalSeconds());
    if (off <= LongestGap || !ShouldSave()) return time.Correct();
    LeaveGame();
    time.Correct();
    Continue();
}

// The player has signed in, and his game may have gone on elsewhere. While one loads, or he is on his way, that waits.
void GameCycleController::LookIntoTheCloud() {
    if (!hasSignedIn || isStarting || !TryCreateAutoSave()) return;
    hasSignedIn = false;
    const StackStates steps = {dawn::ForbidSave(), DisableInput(), AllSavesController::ResolveCloudSave(),
                               EnableInput(), dawn::AllowSave()};
    RunningGame::Get().Run(steps, [this](IStackStateMachine&) {
        const bool isOnHisWay = ServicesRegistry::Get<IGameInstance>()->SessionState() == SessionState::Loading;
        if (isOnHisWay) hasSignedIn = true;
        else if (Saves().IsCloudAhead()) Continue();
    });
}

// ---- which game ----

void GameCycleController::Continue() {
    if (std::exchange(isStarting, true)) return;
    LeaveGame();
    const StackStates steps = {
        SetLoadingState(LoadingStates::JustStarted, true, true),
        CloseGameState(),
        SocialWaitForAuthFinished(),
        [this] { hasSignedIn = false; },  // asked now
        AllSavesController::ResolveCloudSave(),
    };
    // Whatever becomes of the cloud, there are the saves here.
    SequenceSSM::CreateAndRun(steps, [this](IStackStateMachine&) {
        if (const Save save = Saves().PreferredAutoSave()) Load(save);
        else NewGame();
    });
}

void GameCycleController::NewGame(bool startWithTutorial) {
    if (std::exchange(isStarting, true)) return;
    LeaveGame();
    skipScenarios = !startWithTutorial;
    Saves().PutAside();
    NewGame();
}

void GameCycleController::HotLoadGame(const std::string& savePath) {
    const Save save = Saves().GetSave(savePath);
    if (!save || std::exchange(isStarting, true)) return;
    LeaveGame();
    save->Choose(Saves().TimeOfChoice());
    Load(save);
}

namespace {

// Creates the entities that the first configuration names.
void CreateNewGameState() {
    auto* configs = Assets::Get().FindUnique<GlobalGameConfigs>();
    if (!configs || configs->gameConfigs.empty())
        throw InvalidOperation("content does not say what a new game begins with");
    GameState::Run(std::make_shared<GameState>());
    Dimension::SetCurrent(&GameState::Get()->GetDimension(DimensionName::General));
    for (const EntityCreationInfo& info : configs->gameConfigs[0]->entityCreationInfos) {
        DimensionsUtility::GetDimension(info.dimensionName).CreateEntity(info.config.Get());
    }
}

}  // namespace

void GameCycleController::NewGame() {
    InitGame(true, CreateNewGameState, [this](IStackStateMachine& machine) { OnNewGame(machine); });
}

void GameCycleController::Load(const Save& save) {
    InitGame(false, AllSavesController::LoadingGameState(save),
             [this, save](IStackStateMachine& machine) { OnLoading(machine, save); });
}

// ---- from the old game to the new one ----

namespace {

StackState CloseSessionState() {
    return []() -> StackState {
        if (!GameState::Get()) return StackStates{};
        return Game::InAnyCase({
            std::make_shared<DisableAllControllersInDimension>(DimensionName::GameTemp),
            std::make_shared<DisableAllControllersInDimension>(DimensionName::General),
            Game::Disable,
        });
    };
}

}  // namespace

// Takes down whatever there is of a game that was left.
StackState GameCycleController::CloseGameState() {
    return StackStates{
        []() -> Task<> { co_await Until([] { return !RunningGame::Get().isMoving; }); },
        Game::StartLoadingState(),
        [] { UiManager::Get().Disable(); },  // what it still asks for would show a place that is half gone
        Game::UnloadGameModeState(Game::Mode),
        CloseSessionState(),
        [] { UiManager::Get().Enable(); },
        [this] { SetState(dawn::GameCycleState::SessionClosed); },
    };
}

// What was answered before a sleep is wrong after it.
StackState GameCycleController::AskForTheTimeState() {
    return StackStates{
        [this] { hasSlept = false; },
        ServerTimeController::UpdateServerTimeIfRequired(),
        ServerTimeController::EnsureServerTimeReceived(),
        [this] { return hasSlept ? AskForTheTimeState() : StackStates{}; },
    };
}

void GameCycleController::InitGame(bool newGame, StackState loadState, SequenceSSM::Callback callback) {
    const auto city = []() -> IGameMode* { return VirodaMode::Get(); };
    StackStates steps = {
        CloseGameState(),
        StartBackgroundMusic(!newGame || skipScenarios),
        SetLoadingState(LoadingStates::RemoteFinished),
        AskForTheTimeState(),
        [] { RunningGame::Get().life.Renew(); },
        Game::Initialize,
        std::move(loadState),
        SetLoadingState(LoadingStates::SceneLoaded),
        std::make_shared<SetCurrentDimension>(DimensionName::General),
        std::make_shared<InitMainControllersForEntityTypes>(
            true, std::vector{TypeNamed("GameInstance"), TypeNamed("BattlerMode"), TypeNamed("AdventureMode"),
                              TypeNamed("VirodaMode"), TypeNamed("EventsMode")}),
        ServerUserController::InitState(),
        ServerUserController::SyncState(),
        ClanController::SyncState(),
        ClanChatController::UpdateChatState(),
        ClanSupportController::UpdateSupportState(),
        std::make_shared<InitOrCreate>(TypeNamed("Tutorial")),
        Game::LoadGameModeState(city),
        [this] { SetState(dawn::GameCycleState::SessionActive); },
        SurveyService::Activate,
        Event7DService::UpdateEvent7dState(),
        Game::FinishLoadingState(),
        SetLoadingState(LoadingStates::BeforeCenterPrepared),
        Game::SwitchToGameModeState(city),
        SetLoadingState(LoadingStates::AfterCenterPrepared),
        HideLoadingScreen(),
        [] { SendTotalTimePlayed(ServicesRegistry::Get<IGameInstance>()->TotalTimePlayed()); },
    };
    SequenceSSM::CreateAndRun(std::move(steps), [this, callback = std::move(callback)](IStackStateMachine& machine) {
        isStarting = false;
        if (machine.IsFailed()) GiveUpGame();
        callback(machine);
    });
}

// ---- what went wrong ----

namespace {

// A sequence that was cancelled gives no reason.
ProjectError ErrorOf(const IStackStateMachine& machine) { return machine.Error().value_or(ProjectError()); }

void Report(ProjectErrors code, const std::string& message) {
    LogError(Format("{0}: {1}", code, message));
    Message::Publish(ProjectErrorMessage{ProjectError{code, message}});
}

}  // namespace

TechScreenMode ScreenFor(ProjectErrors code) {
    switch (code) {
        case ProjectErrors::NoConnection:
        case ProjectErrors::ServerTimeFetchingFailed: return TechScreenMode::NoInternet;
        case ProjectErrors::IncompatibleSave: return TechScreenMode::IncompatibleSave;
        case ProjectErrors::ObsoleteVersion: return TechScreenMode::ObsoleteVersion;
        default: return TechScreenMode::StartFailed;
    }
}

void GameCycleController::LetPlayerTryAgain(const ProjectError& error, Callback<void()> goOnOtherwise) {
    const auto tryAgain = [this] {
        Saves().RefreshSaves();
        Continue();
    };
    std::string reason = error.message;
    const auto& mistakes = Assets::Get().Problems();
    if (!mistakes.empty() && mistakes.front() != reason) reason = mistakes.front() + "\n" + reason;
    ShowTechMessage({ScreenFor(error.code), tryAgain, reason, std::move(goOnOtherwise)});
}

// A save that only a newer version reads is kept. Meanwhile the player can go on with the next best one.
void GameCycleController::OfferOlderSave(const ProjectError& error, Save newer) {
    while (newer && !newer->IsCompatible()) {
        Saves().MarkUnreadable(newer);
        newer = Saves().PreferredAutoSave();
    }
    if (!newer) return LetPlayerTryAgain(error);
    LetPlayerTryAgain(error, [this, older = newer] {
        if (!std::exchange(isStarting, true)) Load(older);
    });
}

void GameCycleController::OnNewGame(const IStackStateMachine& machine) {
    newGameStarted.Emit();
    if (machine.IsCompleted()) return;
    const ProjectError error = ErrorOf(machine);
    Report(error.code, "NewGame " + error.message);
    LetPlayerTryAgain(error);
}

void GameCycleController::OnLoading(const IStackStateMachine& machine, const Save& save) {
    if (machine.IsCompleted()) {
        failedOnce.clear();
        if (!save->IsBackup() && !save->IsCloud()) Saves().BackUpTheNext();
        TryCreateAutoSave();
        return;
    }
    const ProjectError error = ErrorOf(machine);
    Report(error.code, error.message);
    ServicesRegistry::Get<ServerTimeController>()->SetCheatTimeShift({});  // the next one has its own
    switch (error.code) {
        case ProjectErrors::NoSaveAtPath:
        case ProjectErrors::SaveDeserializationException:
        case ProjectErrors::NoEntityWithType: break;
        case ProjectErrors::IncompatibleSave: return OfferOlderSave(error, save);
        case ProjectErrors::NoConnection:
        case ProjectErrors::ObsoleteVersion: return LetPlayerTryAgain(error);
        default:
            // It may go well the next time. One that fails twice is no better than a damaged one.
            if (std::exchange(failedOnce, save->SaveName()) == save->SaveName()) break;
            isStarting = true;
            return Load(save);
    }
    const auto goOn = [this, error, save] { GoOnWithout(save, error); };
    // Mistakes in the content may be the reason. Then the save stays where it is, unless the player decides otherwise.
    if (error.code == ProjectErrors::NoSaveAtPath || Assets::Get().Problems().empty()) goOn();
    else LetPlayerTryAgain(error, goOn);
}

void GameCycleController::GoOnWithout(const Save& save, const ProjectError& error) {
    const std::string why = Format("{0} {1}", error.code, error.message);
    if (save->IsCloud()) Report(ProjectErrors::CloudSaveFail, why);
    if (save->IsBackup()) Report(ProjectErrors::BackupSaveFail, why);
    Saves().MarkUnreadable(save);
    isStarting = true;
    if (const Save next = Saves().PreferredAutoSave()) Load(next);
    else NewGame();
}

}  // namespace dawn
