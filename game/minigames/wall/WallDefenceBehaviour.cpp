/*
 * Runs one battle at the wall, from the first wave to the report of its result. Activate ties
 * input and spawning to one lifetime, and when the spawner is done the game is finished as won. A
 * finger's place is cast onto the ground, turned into a share of the hero's range and passed on to
 * his strafe animation. Automatic play steers through the same GoTo, so it moves under the same
 * limits as a player.
 */
#include "game/minigames/wall/WallDefenceBehaviour.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Types.h"
#include "engine/frame/Seen.h"
#include "engine/motion/SceneTweens.h"
#include "engine/system/Hash.h"
#include "framework/core/TypeAlias.h"
#include "game/minigames/MiniGameScene.h"
#include "game/minigames/PointerControlArea.h"
#include "game/minigames/wall/Buffs.h"
#include "game/minigames/wall/MineField.h"

namespace dawn {

// ---- the hero ----

void HeroPositionInputReactor::OnMove(Vector2) {
    // The argument isn't used: the target comes from the pointer's own position, cast through the
    // camera onto the ground.
    const auto* eye = ServicesRegistry::Get<MiniGameDedicatedCameraBehaviour>();
    const std::optional<Vector3> point = eye ? eye->Camera().GroundPoint(Input::Get().PointerPosition()) : std::nullopt;
    if (point) GoTo(point->x);  // else it looks into the sky
}

void HeroPositionInputReactor::GoTo(float x) {
    // The curve's two ends are offsets from this object. With ends of -4 and 4 and the object at
    // 10 the range is 6 to 14, so an x of 12 becomes 0.75.
    const float middle = Owner().Position().x;
    WorldPositionInputReactor::OnMove(
        {ShareBetween(middle + inputToPositionXCurve.At(0), middle + inputToPositionXCurve.At(1), x), 0});
}

void HeroPositionInputReactor::MoveTarget() {
    // The base goes first, so that the hero is given the positions of this step and not of the
    // last.
    WorldPositionInputReactor::MoveTarget();
    if (hero) hero->Move(CurrentNormalizedPosition(), TargetNormalizedPosition());
}

void HeroPositionInputReactor::Describe(Fields& fields) {
    WorldPositionInputReactor::Describe(fields);
    FIELDS(hero);
}

// 0 is to the left, 1 to the right, and 0.5 stands.
void WallDefenceHeroBehaviour::Move(float currentX, float targetX) {
    static const int32_t strafe = NameHash("strafe");
    float now = animator->GetFloat(strafe);
    // While there is way to go the value jumps to a full strafe; close to the target it slides
    // back to 0.5. With a stop time of 0.5 and a step of 0.1 it goes from 1 to 0.9, then to 0.82,
    // so it slows down as it nears the middle.
    if (std::abs(targetX - currentX) > minDeltaToRestartAnimation) now = targetX >= currentX ? 1 : 0;
    else now = Lerp(now, 0.5f, Frame::Get().Step() / strafeStopTime);
    animator->SetFloat(strafe, now);
}

int WallDefenceHeroBehaviour::HealthPercent() const {
    // Rounded, so 0 doesn't prove that he is dead: 0.4 of 100 also gives 0.
    return std::clamp(RoundToInt(CurrentHealth() / MaxHealth() * 100), 0, 100);
}

void WallDefenceHeroBehaviour::TakeDamage(float damage, float, DamageSource source) {
    // Counts each call, whatever the damage, and the pushback is ignored. OnHit runs while the
    // health is still what it was before the hit.
    ++hitsTaken;
    onHitBehaviour->OnHit(damage, source);
    health->ChangeHealth(-damage);
}

void WallDefenceHeroBehaviour::ApplyBuff(BuffType type, float value) {
    // Healing is the one buff that the hero takes himself; the others go to his gun.
    if (type == BuffType::RestoreHealth) health->ChangeHealth(value);
    else gun->ApplyBuff(type, value);
    Invoke(onBuffTaken);
    buffTakenSound.Play();
}

void WallDefenceHeroBehaviour::Describe(Fields& fields) {
    FIELD(health, Required());
    FIELD(maxHealth, AtLeast(1));
    FIELD(animator, Required());
    // Move divides by this, so it must stay above zero.
    FIELD(strafeStopTime, AtLeast(0.01));
    FIELDS(minDeltaToRestartAnimation);
    FIELD(gun, Required());
    FIELD(skill, Required());
    FIELD(onHitBehaviour, Required());
    FIELDS(buffTakenSound, onBuffTaken);
}

// ---- the end of the wall ----

void WallDefenceLoseBehaviour::PlaySequence(Lifetime& life, Callback<void()> onComplete) {
    playerAnimator->CrossFade(NameHash("Fall"), 0.2f);
    Invoke(wallFalls);
    wallSound.Play();
    MiniGameDedicatedCameraBehaviour::ShakeCurrent(0.5f, 1.2f);
    for (const Handle<SceneObject>& object : objectsToDisable) {
        if (object) object->SetActive(false);
    }
    if (cameraTransform && cameraTargetPoint) {
        MoveTo(cameraTransform, cameraTargetPoint->Position(), cameraTransitionTime)
            .SetEase(Ease::InOutQuad)
            .Play(UntilDestroyed());
    }
    // The callback hangs on the caller's lifetime, the camera's move on this object's. With the
    // defaults the camera arrives after 2 seconds and the callback comes after 5; a camera time
    // above lostAnimationTime would let the callback come in mid-move.
    Frame::Get().After(life, static_cast<double>(lostAnimationTime), std::move(onComplete));
}

void WallDefenceLoseBehaviour::Describe(Fields& fields) {
    FIELD(playerAnimator, Required());
    FIELDS(wallFalls, wallSound, objectsToDisable, cameraTransform, cameraTargetPoint, cameraTransitionTime,
           lostAnimationTime);
}

// ---- the game ----

void WallDefenceBehaviour::OnWake() {
    LayersHelper::SeparateLayers();
    ServicesRegistry::Register(UntilDestroyed(), *this);
}

void WallDefenceBehaviour::Activate(const WavesConfig& waves, PointerControlArea& controls, Lifetime& showing) {
    // The subscriptions below and the automatic play all hang on this lifetime, so they end when
    // the showing does.
    playing.EndWith(showing);
    startTime = RealTime::Now();
    // Counts as a move, so that the patience of automatic play runs from the start of the game.
    lastMove = Frame::Get().GameTime();
    // Sets the scenario and puts the results back to their defaults. It must come before spawning,
    // because the wave event reads Scenario() without a check.
    context = {&waves};
    WallDefenceService::Get()->OnStart(waves);
    controls.OnMove().Subscribe(playing, [this](Vector2 place) {
        lastMove = Frame::Get().GameTime();
        if (cameraPositionBehaviour) cameraPositionBehaviour->OnMove(place);
        heroPositionBehaviour->OnMove(place);
    });
    spawnBehaviour->OnWaveStarted().Subscribe(playing, [this](int wave) {
        Message::Publish(
            AnalyticsEvent("wall_wave_start",
                           {{"id_scenario", Scenario()->Name()}, {"wave_id", wave}, {"hp", hero->HealthPercent()}}));
    });
    // Before the first comes: there may be none.
    spawnBehaviour->OnFinished().First().Subscribe(playing, [this] { OnEnemiesBeaten(); });
    // Comes last, since a wave may start, or the spawner finish, within this call.
    spawnBehaviour->StartSpawning(waves);
}

void WallDefenceBehaviour::OnEnemiesBeaten() {
    // The list is emptied as it is taken, so no gun is handled twice.
    for (const Handle<GunConfig>& gun : std::exchange(enemyGuns, {})) {
        if (auto* pools = ServicesRegistry::Get<GameObjectPoolBehaviour>()) pools->DisposePool(*gun->bullet);
    }
    FinishGame(true);
}

void WallDefenceBehaviour::FinishGame(bool isWon) {
    // The first result stands: if the hero falls just after the last enemy is beaten, the loss is
    // dropped. The flag isn't reset in Activate, so this object plays a single game.
    if (std::exchange(hasFinished, true)) return;
    spawnBehaviour->Owner().SetActive(false);
    context.isWon = isWon;
    context.playerHits = hero->HitsTaken();
    context.skillUses = hero->skill->UsedCount();
    // The service gets the context by reference, so it has to be filled in before this call.
    WallDefenceService::Get()->OnFinish(static_cast<float>(RealTime::Now() - startTime), context);
}

void WallDefenceBehaviour::PlayAutomatically(double patience) {
    // GoTo doesn't touch lastMove, so automatic play never interrupts itself, while a move of the
    // player holds it off for the whole patience. With a patience of 0 it acts at each tick.
    Frame::Get().Every(playing, 0.15, [this, patience] {
        if (IsSeen() && !hasFinished && Frame::Get().GameTime() - lastMove >= patience) ActAutomatically();
    });
}

void WallDefenceBehaviour::ActAutomatically() {
    constexpr float Near = 14;
    const float wall = hero->Owner().Position().z, x = hero->Owner().Position().x;
    const WallDefenceEnemyBehaviour* worst = nullptr;
    float least = 1e9f;
    int near = 0;
    for (const auto* enemy : Owner().GetAllHereAndBelow<WallDefenceEnemyBehaviour>()) {
        if (enemy->State() == EnemyState::Dying) continue;
        const Vector3 place = enemy->Owner().Position();
        // Roughly the time until the enemy is at the wall, plus 0.35 for each unit the hero must
        // go sideways; the least is the most urgent. One 20 away at speed 4 and 2 to the side gets
        // 5.7 and goes before one straight ahead, 12 away at speed 2, who gets 6.
        const float way = (place.z - wall) / enemy->config->speed + std::abs(place.x - x) * 0.35f;
        near += place.z - wall < Near;
        if (way < least) least = way, worst = enemy;
    }
    // Activate doesn't check the cooldown itself, so it is asked here.
    if (near >= 5 && hero->skill->IsReady()) hero->skill->Activate();
    if (worst) heroPositionBehaviour->GoTo(worst->Owner().Position().x);
    // The better side of a gate that is about to pass.
    for (const auto* gate : Owner().GetAllHereAndBelow<BuffWallBehaviour>()) {
        if (gate->Owner().Position().z - wall > 5) continue;
        // With equal values the right side is taken. This GoTo comes after the one for the enemy,
        // so a close gate goes first.
        const BuffWallSideBehaviour& good =
            gate->leftSide->Info().value > gate->rightSide->Info().value ? *gate->leftSide : *gate->rightSide;
        heroPositionBehaviour->GoTo(good.Owner().Position().x);
    }
}

void WallDefenceBehaviour::RegisterEnemyGun(GunConfig& gun) {
    // Many enemies may share a gun config, and it is kept once.
    if (std::ranges::find(enemyGuns, &gun) == enemyGuns.end()) enemyGuns.emplace_back(&gun);
}

void WallDefenceBehaviour::Describe(Fields& fields) {
    // May be left empty, as Activate checks it. The three required ones below are used without a
    // check.
    FIELDS(cameraPositionBehaviour);
    FIELD(heroPositionBehaviour, Required());
    FIELD(spawnBehaviour, Required());
    FIELD(hero, Required());
    FIELDS(loseBehaviour);
}

void RegisterWallDefence(Types& types) {
    types.Add<WallDefenceSettings>(21142);
    types.Add<WallDefenceStatus>(21141);
    types.Add<WallDefenceService>(21140);
    types.Add<CenterWallDefenceSettings>(21133);
    types.Add<CenterWallDefenceController>(21129);
    types.Add<WatchtowerWallDefenceInfoEffectHandler>();
    types.Add<WavesConfig>();
    types.Add<EnemyConfig>();
    types.Add<EnemyCommonSettingsConfig>();
    types.Add<GunConfig>();
    types.Add<WallDefenceEnemySpawnBehaviour>();
    types.Add<EnemyOnHitBehaviour>();
    types.Add<HeroOnHitBehaviour>();
    types.Add<WallDefenceEnemyBehaviour>();
    types.Add<BulletBehaviour>();
    types.Add<GunBehaviour>();
    types.Add<HeroPositionInputReactor>();
    types.Add<WallDefenceHeroBehaviour>();
    types.Add<WallDefenceLoseBehaviour>();
    types.Add<WallDefenceBehaviour>();
    // Buffs and mines register their own types, and this call takes them in.
    RegisterBuffs(types);
    RegisterMineField(types);
}

}  // namespace dawn
