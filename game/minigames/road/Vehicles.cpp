/*
 * Moves, arms and counts the vehicles of a chase. The spawner works through a list of enemies,
 * gives them targets and watches their health; they drive there, shoot at the truck and explode
 * when their health is gone. The truck takes its look from the account and raises events as its
 * health falls. The chase is over when the list is done and the count of living enemies is zero,
 * which RoadChaseBehaviour waits for.
 */
#include "game/minigames/road/Vehicles.h"

#include "engine/base/Fields.h"
#include "engine/random/Random.h"
#include "engine/system/Hash.h"
#include "engine/tasks/Task.h"
#include "engine/templates/Template.h"
#include "game/effects/EffectsDatabase.h"
#include "game/minigames/MiniGameScene.h"
#include "game/minigames/road/RoadChaseBehaviour.h"
#include "game/minigames/road/Scenery.h"
#include "game/truck/TravelTruck.h"
#include "game/truck/TruckModel.h"

namespace dawn {

void EnemiesConfig::EnemySettings::Describe(Fields& fields) {
    FIELD(enemy, Required());
    FIELDS(spawnWhenEnemiesLeftIsAtMost, spawnDelay, spawnType);
}
void EnemiesConfig::Describe(Fields& fields) { FIELDS(enemies); }

void VehicleConfig::Describe(Fields& fields) { FIELDS(speed, acceleration, health); }

// ---- all vehicles ----

void VehicleSteering::Update() {
    const float wanted = Clamp(body->velocity.x * degreesPerSpeed, -mostDegrees, mostDegrees);
    // The exact angle is kept and just the model's is rounded; small changes would otherwise be
    // rounded away every frame. With a step of 15, an angle of 20 shows as 15 and one of 23 as 30.
    angle += (wanted - angle) * Clamp01(8 * Frame::Get().Step());
    model->SetLocalRotation(Quaternion::Euler({0, std::round(angle / step) * step, 0}));
}

void VehicleSteering::Describe(Fields& fields) {
    FIELD(body, Required());
    FIELD(model, Required());
    FIELDS(degreesPerSpeed, mostDegrees);
    // Divides the angle, so it can't be zero.
    FIELD(step, AtLeast(0.5));
}

// ---- the truck ----

void RoadChaseTruckBehaviour::OnWake() {
    // Set up before the marks below begin to watch the health.
    health->Setup(maxHealth);
    const auto* own = CenterTravelTruckController::Current();
    // Without a travel truck controller the model shows its highest level.
    if (model) model->level = own ? own->VisualLevel() : TruckModel::MaxLevel;
    if (model && own) model->hasOpossum = own->HasOpossum();
    // A mark fires once, when health first falls below its share: of 100, 75 is not enough for the
    // first mark but 74 is. One hit from 80 to 20 passes all three.
    const std::pair<float, EventList*> marks[] = {
        {0.75f, &onHit75Percent}, {0.5f, &onHit50Percent}, {0.25f, &onHit25Percent}};
    for (const auto& [share, events] : marks) {
        CurrentHealth()
            .Stream()
            .First([this, share = share](float now) { return now / MaxHealth() < share; })
            .Subscribe(UntilDestroyed(), [events = events] { Invoke(*events); });
    }
}

void RoadChaseTruckBehaviour::TakeDamage(float damage, float, DamageSource) {
    health->ChangeHealth(-damage);
    Invoke(onHit);
}

void RoadChaseTruckBehaviour::Describe(Fields& fields) {
    FIELDS(model);
    FIELD(health, Required());
    FIELD(maxHealth, AtLeast(1));
    FIELDS(onStart, onHit, onHit75Percent, onHit50Percent, onHit25Percent);
}

// ---- those who chase it ----

void RoadChaseEnemyBehaviour::OnWake() {
    // The timers on these two lifetimes call back into this enemy, so they must end with it.
    attackSub.EndWith(UntilDestroyed());
    roadside.EndWith(UntilDestroyed());
    health->Setup(config->health);
    hpBar = WorldEffectInstance(EffectsDatabase::Get().hpBarEnemyRoadChase,
                                EffectTarget(healthBarRoot ? healthBarRoot.Get() : &Owner()));
}

void RoadChaseEnemyBehaviour::OnStart() {
    // Without a running chase the truck stays unset, and the enemy neither aims nor shoots.
    if (auto* run = RoadChaseBehaviour::Current()) truck = run->truck;
    body->velocity = Owner().Forward() * config->speed;
    hpBar.Show(Context::FromArgs(this));
}

void RoadChaseEnemyBehaviour::PhysicsUpdate() {
    Vector3 desired = targetPosition - Owner().Position();
    // The way left serves as the wanted velocity, capped at the top speed. At speed 10, an enemy
    // 30 away wants 10 and one 4 away wants 4, so it slows down as it arrives.
    if (desired.Length() > config->speed) desired = desired.Normalized() * config->speed;
    body->velocity = MoveTowards(body->velocity, desired, config->acceleration * Frame::PhysicsStep);
}

void RoadChaseEnemyBehaviour::Update() {
    if (!gunTower || !truck) return;
    const Vector3 to = (truck->Owner().Position() - gunTower->Position()).Normalized(), ahead = gunTower->Forward();
    // The cross product tells on which side the truck lies, which gives the angle its sign. The
    // tower then turns by a share of it: 40 degrees off, at speed 2 and a frame of 0.02 s, makes
    // 1.6 degrees, so it slows as it comes into line.
    const float angle = Angle(to, ahead) * (Cross(to, ahead).y < 0 ? 1.0f : -1.0f);
    gunTower->SetRotation(Quaternion::AngleAxis(angle * gunTowerRotateSpeed * Frame::Get().Step(), {0, 1, 0}) *
                          gunTower->Rotation());
}

void RoadChaseEnemyBehaviour::AttackPlayer() {
    // A second call starts the rhythm anew and doesn't add a second gun.
    attackSub.Renew();
    if (animator) animator->SetSpeed(1);
    Frame::Get().Every(attackSub, 2, [this] { MakeShot(); });
}

void RoadChaseEnemyBehaviour::MakeShot() {
    if (!truck || health->IsGone()) return;
    if (animator) animator->SetTrigger(NameHash("shoot"));
    if (shotBehaviour) shotBehaviour->Launch(&truck->Owner());
    shotSound.Play();
    // The truck loses health at the moment of firing, whatever the flight of the shot looks like.
    truck->TakeDamage(1, 0, DamageSource::Shot);
}

void RoadChaseEnemyBehaviour::TakeDamage(float damage, float, DamageSource) {
    // Hits after the end do nothing, so that the enemy explodes once.
    if (health->IsGone()) return;
    health->ChangeHealth(-damage);
    // Small hits show no number; a shown one is negative, such as -12 for a damage of 12.
    if (damage > static_cast<float>(damageThresholdForNumbers)) {
        EffectsDatabase::Get().damageNumberRoadChase.Show(&Owner(),
                                                          Context().Add(ContextProperty::Number, -ToInt(damage)));
    }
    if (health->IsGone()) Explode();
    Invoke(onHit);
}

void RoadChaseEnemyBehaviour::Explode() {
    explosion.Show(Owner().Position());
    MiniGameDedicatedCameraBehaviour::ShakeCurrent(0.45f, 0.5f);
    auto* run = RoadChaseBehaviour::Current();
    // The wreck and the trails go under the chase's root, since the enemy's own object is
    // destroyed below.
    SceneObject* around = run ? &run->Owner() : nullptr;
    deadEnemy.GetGameObjectSync(
        InstantiationInfo{.position = Owner().Position(), .rotation = Owner().Rotation(), .root = around});
    for (const Handle<RoadChaseDecorObjectBehaviour>& trail : roadTrailEffects) {
        if (!trail) continue;
        // Moved out before the enemy is destroyed, then switched on, which sets them drifting at
        // their own default speed.
        trail->Owner().SetParent(around);
        trail->Owner().SetActive(true);
        DestroyAfter(3, &trail->Owner());
    }
    Destroy(&Owner());
}

void RoadChaseEnemyBehaviour::OnRoadside(bool isThere) {
    // Stops the sound of an earlier call in either case; on the roadside it then starts at once
    // and repeats four times a second.
    roadside.Renew();
    if (isThere) Frame::Get().AfterAndEvery(roadside, 0, 0.25, [this] { roadsideSound.Play(); });
}

void RoadChaseEnemyBehaviour::Describe(Fields& fields) {
    FIELD(config, Required());
    FIELD(health, Required());
    FIELDS(damageThresholdForNumbers);
    FIELD(body, Required());
    FIELDS(animator, healthBarRoot, onHit, explosion, deadEnemy, roadTrailEffects, roadsideSound, gunTower,
           gunTowerRotateSpeed, shotBehaviour, shotSound);
}

// ---- who comes when ----

Vector3 RoadChaseEnemySpawnBehaviour::RollTarget() const {
    const Vector3 target = targetPoint->Position();
    return {GetPosition(Random::Engine().Float()).x, target.y, target.z};
}

void RoadChaseEnemySpawnBehaviour::StartSpawning(const EnemiesConfig& settings) {
    // Also drops the health watchers of an earlier run, which would otherwise lower the new count.
    spawnSubs.Renew();
    enemiesLeft = 0;
    isSpawning = true;
    hasFinished = false;
    Start(spawnSubs, [this, all = Handle(&settings)](CancellationToken cancel) { return Spawning(all, cancel); });
}

// Entries come strictly in order. With a limit of 1 and a delay of 2, and three enemies alive, the
// next one waits until two are gone and then 2 seconds more.
Task<> RoadChaseEnemySpawnBehaviour::Spawning(Handle<const EnemiesConfig> settings, CancellationToken cancel) {
    for (size_t i = 0; settings && i < settings->enemies.size(); ++i) {
        const EnemiesConfig::EnemySettings& entry = settings->enemies[i];
        co_await Until([this, &entry] { return enemiesLeft <= entry.spawnWhenEnemiesLeftIsAtMost; }, cancel);
        co_await Seconds(static_cast<double>(entry.spawnDelay), cancel);
        Spawn(entry);
    }
    isSpawning = false;
    // Needed here as well: with an empty list, or if the enemies are already gone, no later loss
    // would bring the end.
    CheckIsFinished();
}

void RoadChaseEnemySpawnBehaviour::Spawn(const EnemiesConfig::EnemySettings& entry) {
    auto* enemy = Place(*entry.enemy, RollPositionX(entry.spawnType)).Get<RoadChaseEnemyBehaviour>();
    // What isn't an enemy is not counted, or the chase would wait for its death.
    if (!enemy) return;
    enemy->SetHealthMod(1);
    enemy->SetTargetPosition(RollTarget());
    // Counted before its health is watched, so that a loss can't be taken off first.
    ++enemiesLeft;
    // Rolls a new target every two seconds to keep the enemy moving about; the timer holds a bare
    // pointer and so ends with the enemy.
    Frame::Get().Every(enemy->UntilDestroyed(), 2, [this, enemy] { enemy->SetTargetPosition(RollTarget()); });
    enemy->CurrentHealth().Stream().First([](float health) { return health <= 0; }).Subscribe(spawnSubs, [this] {
        --enemiesLeft;
        CheckIsFinished();
    });
}

void RoadChaseEnemySpawnBehaviour::CheckIsFinished() {
    // A count of zero isn't enough, since it also occurs between two entries of the list.
    if (!isSpawning && enemiesLeft == 0) hasFinished = true;
}

void RoadChaseEnemySpawnBehaviour::Describe(Fields& fields) {
    SpawnLineBehaviour::Describe(fields);
    FIELD(targetPoint, Required());
}

}  // namespace dawn
