/*
 * Runs a road chase from the camera's opening move to the report of its playtime, and holds the
 * service that numbers the account's chases. Activate starts the enemies and hands over the wheel;
 * when the spawner reports the end, Deactivate takes the wheel back, plays the closing camera and
 * calls FinishGame. Two lifetimes share the work: controlSub holds whatever steers at the moment,
 * running holds the wait for the end and the automatic driver. RoadChaseService must be registered
 * before Activate, which reports the start to it.
 */
#include "game/minigames/road/RoadChaseBehaviour.h"

#include "engine/base/Types.h"
#include "engine/canvas/Canvas.h"
#include "engine/frame/Timing.h"
#include "engine/tasks/Task.h"
#include "framework/core/TypeAlias.h"
#include "framework/scenarios/Dialogue.h"
#include "game/minigames/MiniGameScene.h"
#include "game/minigames/PointerControlArea.h"
#include "game/minigames/road/Collisions.h"
#include "game/minigames/road/RaiderModel.h"
#include "game/minigames/road/RoadChaseService.h"

namespace dawn {

// Enemies find the truck, and the parent for their wrecks, through this registration.
void RoadChaseBehaviour::OnWake() { ServicesRegistry::Register(UntilDestroyed(), *this); }

// The timers of the chase may be due in this very frame, when the truck is gone.
void RoadChaseBehaviour::OnDestroy() {
    running.End();
    controlSub.End();
}

// The wait lasts as long as the caller says, whatever the length of the tween, and goes on even
// where no camera move is set.
static Task<> Move(const Handle<TweenConstructorBehaviour>& camera, double seconds, CancellationToken cancel) {
    if (camera) camera->Play();
    return Seconds(seconds, cancel);
}

// With a dialogue the enemies wait for the camera and the talk; without one they start coming
// while the camera still moves.
Task<> RoadChaseBehaviour::Activate(const EnemiesConfig& waves, const Dialogue* startDialogue, PointerControlArea& area,
                                    CancellationToken cancel) {
    // The coroutine goes on many frames later, so it keeps handles and not the bare reference and
    // pointer.
    const Handle<const EnemiesConfig> enemies(&waves);
    startTime = RealTime::Now();
    RoadChaseService::Get()->OnStart();
    if (startDialogue) {
        const Handle<const Dialogue> dialogue(startDialogue);
        co_await Move(cameraStart, 2, cancel);
        try {
            co_await PerformDialogue(dialogue, cancel);
        } catch (const InvalidOperation&) {
            // Where the dialogue can't be played, the enemies come without a word.
        }
        spawnBehaviour->StartSpawning(*enemies);
    } else {
        spawnBehaviour->StartSpawning(*enemies);
        co_await Move(cameraStart, 2, cancel);
    }
    // Comes before the wait for the end: if that end is reported at once, Deactivate has to find
    // the controls on to take them away. The other way round they could appear after the chase is
    // over.
    EnableControls(area);
    // The enemies may be gone already.
    spawnBehaviour->HasFinished().Stream().First([](bool isOver) { return isOver; }).Subscribe(running, [this, cancel] {
        Start(running, [this, cancel](CancellationToken) { return Deactivate(cancel); });
    });
}

Task<> RoadChaseBehaviour::Deactivate(CancellationToken cancel) {
    // Also frees controlSub, which then carries the steering back to the middle.
    DisableControls();
    if (gameplayFinishedChannel) gameplayFinishedChannel->Send(EmptyContextMessage());
    for (const Handle<RoadChaseDecorObjectSpawner>& spawner : decorSpawners) {
        if (spawner) spawner->Owner().SetActive(false);
    }
    // The truck drifts back to the middle of the road.
    Frame::Get().On(FrameStep::Events).Subscribe(controlSub, [this] { Steer({0.5f, 0.5f}); });
    co_await Seconds(1, cancel);
    co_await Move(wideCameraFinish && Screen::Get().IsWide() ? wideCameraFinish : cameraFinish, 3, cancel);
    // Stops the steering to the middle before the game is reported as finished.
    controlSub.Renew();
    FinishGame();
}

// Takes a place in the window as shares of its width and height, so {0.5, 0.5} is the middle. The
// camera is optional, the truck is not.
void RoadChaseBehaviour::Steer(Vector2 input) {
    if (cameraPositionBehaviour) cameraPositionBehaviour->OnMove(input);
    heroPositionBehaviour->OnMove(input);
}

void RoadChaseBehaviour::EnableControls(PointerControlArea& area) {
    // A second call would otherwise leave two subscriptions steering at once.
    DisableControls();
    controls = &area;
    area.Show();
    // Patience counts from here, so that the automatic driver doesn't take the wheel the moment
    // the player gets it.
    lastMove = Frame::Get().GameTime();
    area.OnMove().Subscribe(controlSub, [this](Vector2 place) {
        lastMove = Frame::Get().GameTime();
        Steer(place);
    });
}

void RoadChaseBehaviour::DisableControls() {
    controlSub.Renew();
    if (controls) controls->Hide();
}

// Looks ten times a second. With a patience of 5 and the last touch at 12 s, it stays out until 17
// s; with 0 it steers at every look. Without enemies the aim stays at the truck's own place.
void RoadChaseBehaviour::PlayAutomatically(double patience) {
    lastMove = Frame::Get().GameTime();
    Frame::Get().Every(running, 0.1, [this, patience] {
        if (hasFinished || Frame::Get().GameTime() - lastMove < patience) return;
        const Vector3 own = truck->Owner().Position();
        Vector3 aim = own;
        float least = 1e9f;
        for (const auto* enemy : Owner().GetAllHereAndBelow<RoadChaseEnemyBehaviour>()) {
            const Vector3 place = enemy->Owner().Position();
            // The aim lies 3 beyond the enemy on the side away from the truck, so that the truck
            // drives through it outwards. With the truck at x = 0, an enemy at 2 gives 5 and one
            // at -2 gives -5.
            if (const float way = Distance(place, own); way < least)
                least = way, aim = place + Vector3{place.x < own.x ? -3.0f : 3.0f, 0, 0};
        }
        heroPositionBehaviour->GoTo(aim);
    });
}

// Deactivate comes here too, so a game ended early from outside is still reported once. The
// playtime is real time since Activate and includes the dialogue and the camera moves.
void RoadChaseBehaviour::FinishGame() {
    if (std::exchange(hasFinished, true)) return;
    RoadChaseService::Get()->OnFinish(static_cast<float>(RealTime::Now() - startTime));
}

void RoadChaseBehaviour::Describe(Fields& fields) {
    FIELDS(cameraStart, cameraFinish, wideCameraFinish, cameraPositionBehaviour);
    // The three required handles are used without a check; the optional ones are tested before
    // use.
    FIELD(heroPositionBehaviour, Required());
    FIELD(spawnBehaviour, Required());
    FIELD(truck, Required());
    FIELDS(decorSpawners, gameplayFinishedChannel);
}

// ---- the account's side ----

void RoadChaseService::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<RoadChaseStatus>();
    // Drops the registration of an earlier entity before making the new one.
    registered.Renew();
    ServicesRegistry::Register(registered, *this);
}

// Raises the number first, so that OnFinish later reports the same one as the start.
void RoadChaseService::OnStart() {
    ++status->sessionCount;
    Message::Publish(RoadChaseStartMessage(status->sessionCount));
}

void RoadChaseService::OnFinish(float playtime) {
    Message::Publish(RoadChaseFinishedMessage(status->sessionCount, playtime));
}

void CenterRoadChaseSettings::Describe(Fields& fields) { FIELDS(sceneTemplate, waves, startDialogue); }

void RegisterRoadChase(Types& types) {
    types.Add<RoadChaseStatus>(21139);
    types.Add<RoadChaseService>(21138);
    types.Add<CenterRoadChaseSettings>(21137);
    types.Add<CenterRoadChaseController>(21136);
    types.Add<EnemiesConfig>();
    types.Add<VehicleConfig>();
    types.Add<VehicleSteering>();
    types.Add<RoadChaseTruckBehaviour>();
    types.Add<RoadChaseEnemyBehaviour>();
    types.Add<RoadChaseEnemySpawnBehaviour>();
    types.Add<RoadChaseBehaviour>();
    types.Add<TruckRigidbodyInputReactor>();
    types.Add<RigidbodyInputReactor>();
    types.Add<CameraPositionInputReactor>();
    types.Add<CustomGravityBehaviour>();
    types.Add<CustomVelocityBehaviour>();
    types.Add<RoadChaseDecorObjectBehaviour>();
    types.Add<RoadChaseDecorObjectSpawner>();
    types.Add<RoadChaseGround>();
    types.Add<TireTracks>();
    types.Add<VehicleCollisionSettingsConfig>();
    types.Add<DamageableCollisionBehaviour>();
    types.Add<RoadChaseCollisionsBehaviour>();
    types.Add<RoadsideAreaSettingsConfig>();
    types.Add<RoadsideAreaBehaviour>();
    types.Add<DeadVehicleBehaviour>();
    types.Add<RaiderModel>();
}

}  // namespace dawn
