#pragma once

#include "engine/motion/Animator.h"
#include "engine/tasks/Task.h"
#include "framework/core/SceneExtensions.h"
#include "game/battles/scene/BattlerBehaviour.h"

namespace dawn {

// A battle is about to begin: the screen counts down.
struct StartBattleTimerMessage {
    int seconds;
    bool isShort;
};

// Runs to the middle of the ring with his flag, plants it and runs back. The ring is the GameObjectRequestHandler
// above.
class EmptyBattleAgentBehaviour : public GameObjectRequester {
public:
    float speed = 20, settingFlagDuration = 1.2f;
    Handle<SceneObject> flagTransform;

    Task<> MoveTo(Vector3 position, CancellationToken cancel);
    Task<> SetFlag(CancellationToken cancel);
    void ResetFlag();
    void SetGameObject(SceneObject& object) override { ring = &object; }
    void Describe(Fields& fields) override;

private:
    Handle<SceneObject> ring;
};

// The ring of the arena, and what happens there around each stage. Each step is over when its task is.
class AdventureBehaviour : public Behaviour {
public:
    Handle<SceneObject> gates;
    float gatesOpeningDuration = 0.6f, openedGatesHeight = 0.04f;  // how much of them can still be seen
    BattleCameraBehaviour::View cameraBeforeStage, cameraAfterStage;
    float cameraTransitionDuration = 0.8f;
    int counterTime = 3, counterTimeShort = 1;  // seconds; the first before the first battle of each visit
    Handle<EmptyBattleAgentBehaviour> agentWithFlag;
    Vector3 flagPosition, agentInitialPosition;
    float happinessDuration = 2;
    Handle<SceneObject> showman, chest, extraBonus;
    std::vector<Handle<SceneObject>> spectators;
    float chestSceneDuration = 1;

    // Whatever the last run has left is cleared away.
    void OnBeforeRun();
    Task<> OnBeforeStage(CancellationToken cancel);
    Task<> OnBeforeBattle(CancellationToken cancel);
    Task<> OnEmptyBattle(CancellationToken cancel);
    Task<> OnAfterBattle(CancellationToken cancel);
    // The rewards are shown while everybody looks at the chest.
    Task<> OnAfterStage(int index, Callback<void()> showRewards, CancellationToken cancel);
    void Describe(Fields& fields) override;

private:
    void MoveGates(float height);  // out of the ground: 1 when they are closed
    void SetShowReward(bool active);
    BattleCameraBehaviour* Camera() const { return Owner().Get<BattleCameraBehaviour>(); }

    bool isFirstBattle = true;
};

}  // namespace dawn
