#pragma once

#include "framework/entities/EntityBuilder.h"
#include "framework/saves/AllSavesController.h"
#include "framework/session/IGameCycle.h"
#include "framework/ui/popups/TechMessages.h"

namespace dawn {

// A flow has failed. For analytics.
struct ProjectErrorMessage {
    ProjectError projectError;
};

// Starts, saves and reloads the game, and gets it going again whatever goes wrong.
class GameCycleController : public IGameCycle {
public:
    explicit GameCycleController(bool skipScenarios);

    dawn::GameCycleState GameCycleState() const override { return state; }
    bool IsSaveForbidden() const override { return isSaveForbidden; }
    void ForbidSave() override;
    void AllowSave() override;
    bool ShouldSave() const;

    bool TryCreateAutoSave(bool toCloudAtOnce = false) override;
    bool TrySaveNow() override;
    void CreateManualSave() override;
    void DontLoadOnFocus() override;

    void Continue() override;
    void NewGame(bool startWithTutorial) override;
    void HotLoadGame(const std::string& savePath) override;
    bool SkipScenarios() const override { return skipScenarios; }

    Stream<Unit> OnSessionStart() const override { return sessionStart.Stream(); }
    Stream<Unit> OnSessionClosed() const override { return sessionClosed.Stream(); }
    Stream<Unit> OnApplicationDisable() const override { return applicationDisable.Stream(); }
    Stream<Unit> OnApplicationReturn() const override { return applicationReturn.Stream(); }
    Stream<Unit> OnApplicationQuit() const override { return applicationQuit.Stream(); }
    Stream<Unit> OnNewGameStarted() const override { return newGameStarted.Stream(); }

private:
    using Save = AllSavesController::Save;

    void SetState(dawn::GameCycleState next);

    bool SaveNow();
    void SaveIfDue();
    void LeaveGame();
    void GiveUpGame();
    void OnFocus(bool isInFront);
    void NoticeAbsence();
    void CorrectTime();
    void LookIntoTheCloud();

    void NewGame();
    void Load(const Save& save);
    StackState CloseGameState();
    StackState AskForTheTimeState();
    void InitGame(bool newGame, StackState loadState, SequenceSSM::Callback callback);
    void OnNewGame(const IStackStateMachine& machine);
    void OnLoading(const IStackStateMachine& machine, const Save& save);
    // Puts that save aside. The next best one follows, or a new game.
    void GoOnWithout(const Save& save, const ProjectError& error);
    void LetPlayerTryAgain(const ProjectError& error, Callback<void()> goOnOtherwise = {});
    void OfferOlderSave(const ProjectError& error, Save newer);

    dawn::GameCycleState state = dawn::GameCycleState::SessionClosed;
    bool isSaveForbidden = false, skipScenarios;
    bool isStarting = false;   // a game is on its way
    bool hasSlept = false;     // the machine slept, and no game was loaded since
    bool hasSignedIn = false;  // the player signed in, and the cloud was not asked since
    std::string failedOnce;    // the save whose game did not come up for an unknown reason

    // What the next save is for, and when the last one was made, in real time.
    bool isSaveWanted = false, isWantedInCloud = false;
    bool hasNews = false;  // something was earned or paid since the last one
    double lastSave = 0;

    bool lostFocusInGame = false, isSentOut = false;
    double sentOutTime = 0, lastFrame = 0;
    Subject<Unit> sessionStart, sessionClosed, applicationDisable, applicationReturn, applicationQuit, newGameStarted;
    Lifetime life;
};

// What the player reads when a game can't begin for that reason.
TechScreenMode ScreenFor(ProjectErrors code);

}  // namespace dawn
