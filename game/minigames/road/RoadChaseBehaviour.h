#pragma once

#include "engine/motion/Animator.h"
#include "framework/core/MessageRouting.h"
#include "framework/presentation/TweenConstructor.h"
#include "framework/scenarios/Dialogue.h"
#include "game/minigames/road/Scenery.h"
#include "game/minigames/road/Steering.h"
#include "game/minigames/road/Vehicles.h"

namespace dawn {

class PointerControlArea;

// The root of a chase's scene: runs it from the first enemy to the last.
class RoadChaseBehaviour : public Behaviour {
public:
    static RoadChaseBehaviour* Current() { return ServicesRegistry::Get<RoadChaseBehaviour>(); }

    Handle<TweenConstructorBehaviour> cameraStart, cameraFinish, wideCameraFinish;
    Handle<InputReactor> cameraPositionBehaviour;
    Handle<TruckRigidbodyInputReactor> heroPositionBehaviour;
    Handle<RoadChaseEnemySpawnBehaviour> spawnBehaviour;
    Handle<RoadChaseTruckBehaviour> truck;
    std::vector<Handle<RoadChaseDecorObjectSpawner>> decorSpawners;
    Handle<Channel> gameplayFinishedChannel;

    // Ends when the player has the wheel. When the last enemy is gone, the rest goes by itself.
    Task<> Activate(const EnemiesConfig& waves, const Dialogue* startDialogue, PointerControlArea& controls,
                    CancellationToken cancel);
    // Ends the game. Only the first call counts.
    void FinishGame();
    // Drives in the player's place when he hasn't touched the wheel for `patience` seconds: at whoever is nearest, and
    // pushes him off the road.
    void PlayAutomatically(double patience = 0);

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnDestroy() override;

private:
    Task<> Deactivate(CancellationToken cancel);
    void EnableControls(PointerControlArea& area);
    void DisableControls();
    void Steer(Vector2 input);

    Handle<PointerControlArea> controls;
    Lifetime controlSub, running;
    double startTime = 0, lastMove = 0;
    bool hasFinished = false;
};

}  // namespace dawn
