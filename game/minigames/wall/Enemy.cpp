/*
 * Runs the wall's attackers: they walk forward, beat at the wall, stagger when hit, and die.
 * SetState is the centre; it starts each state's animation and timers, and Update moves the enemy
 * only while it is Moving. A hit passes through TakeDamage, which plays the hit effects, lowers
 * the health, pushes the enemy back and, on the last hit, starts the dying. Blows at the hero come
 * from animation events, not from a timer. The OnHit classes supply the flash, sound and damage
 * number for enemies and hero.
 */
#include "game/minigames/wall/Enemy.h"

#include "engine/base/Fields.h"
#include "engine/frame/Seen.h"
#include "engine/motion/SceneTweens.h"
#include "framework/movement/AnimHashes.h"
#include "framework/presentation/AnimationCommands.h"
#include "game/effects/EffectsDatabase.h"
#include "game/minigames/MiniGameScene.h"
#include "game/minigames/wall/WallDefenceBehaviour.h"

namespace dawn {

void EnemyConfig::Describe(Fields& fields) { FIELDS(isBoss, name, speed, health, wallDamage); }

float EnemyCommonSettingsConfig::DeathPushback(float initial) const {
    // Moves the push part of the way to the maximum. With the defaults the part is 4 / 10 = 0.4,
    // so 0 becomes 4 and 5 becomes 7, while 10 or more stays as it is.
    return initial >= deathPushbackMax ? initial : Lerp(initial, deathPushbackMax, deathPushbackAdd / deathPushbackMax);
}

void EnemyCommonSettingsConfig::Describe(Fields& fields) {
    FIELDS(deathTime, deathTweenDelay, deathTweenYPosition, pushbackTime, deathPushbackAdd);
    // DeathPushback divides by this, so it must stay above zero.
    FIELD(deathPushbackMax, AtLeast(0.01));
    FIELDS(fallEffect, fallTime);
}

// ---- hits ----

void OnHitBehaviour::OnHit(float damage, DamageSource source) {
    // Subclasses choose the renderer and the sound; the order of effects is the same for all of
    // them.
    PlayHitEffect(GetRendererToUpdate(source), hitEffectDuration);
    GetHitSound(source).Play();
    Invoke(onHit);
}

void OnHitBehaviour::Describe(Fields& fields) { FIELDS(hitEffectDuration, onHit); }

void EnemyOnHitBehaviour::OnHit(float damage, DamageSource source) {
    OnHitBehaviour::OnHit(damage, source);
    // The number is negated to read as a loss: 3 damage shows as -3.
    EffectsDatabase::Get().damageNumberWallDefence.Show(&Owner(),
                                                        Context().Add(ContextProperty::Number, -ToInt(damage)));
}

void EnemyOnHitBehaviour::Describe(Fields& fields) {
    OnHitBehaviour::Describe(fields);
    FIELDS(hitRenderer, hitSound);
}

const HeroOnHitBehaviour::OnHitSettings* HeroOnHitBehaviour::Find(DamageSource source) const {
    // The first entry for a source wins. Without one, the caller gets no renderer and an empty
    // sound.
    const auto found = std::ranges::find(options, source, &OnHitSettings::source);
    return found == options.end() ? nullptr : &*found;
}
Handle<Renderer> HeroOnHitBehaviour::GetRendererToUpdate(DamageSource source) const {
    const OnHitSettings* found = Find(source);
    return found ? found->renderer : nullptr;
}
AudioClipPlayback HeroOnHitBehaviour::GetHitSound(DamageSource source) const {
    const OnHitSettings* found = Find(source);
    return found ? found->sound : AudioClipPlayback();
}

void HeroOnHitBehaviour::OnHitSettings::Describe(Fields& fields) { FIELDS(source, renderer, sound); }
void HeroOnHitBehaviour::Describe(Fields& fields) {
    OnHitBehaviour::Describe(fields);
    FIELDS(options);
}

// ---- an enemy ----

void WallDefenceEnemyBehaviour::OnWake() {
    // Ties the stun timer to the object's life, so that it can't call SetState on an enemy that is
    // gone.
    stunSub.EndWith(UntilDestroyed());
    // Starts with the plain health from the config; SetHealthMod sets it up anew with a
    // multiplier.
    health->Setup(config->health);
    hpBar = WorldEffectInstance(EffectsDatabase::Get().hpBarEnemyWallDefence,
                                EffectTarget(healthBarRoot ? healthBarRoot.Get() : &Owner()));
    Message::Receive<WallDefenceFinishedMessage>().First().Subscribe(UntilDestroyed(),
                                                                     [this](const WallDefenceFinishedMessage& end) {
                                                                         // The enemies cheer only when the hero has lost.
                                                                         // Those already dying go on falling, since SetState
                                                                         // refuses to leave Dying.
                                                                         if (!end.IsWon()) SetState(EnemyState::Happy);
                                                                     });
    if (config->isBoss) {
        if (auto* game = WallDefenceBehaviour::Current()) game->RegisterBoss(*this);
    }
}

void WallDefenceEnemyBehaviour::OnStart() {
    SetState(EnemyState::Moving);
    hpBar.Show(Context::FromArgs(this));
}

void WallDefenceEnemyBehaviour::OnDestroy() {
    hpBar.Hide();
    // Also reached by an enemy removed without dying. One that did die comes here a second time,
    // and so do those that are no boss.
    if (auto* game = WallDefenceBehaviour::Current()) game->UnregisterBoss(*this);
}

void WallDefenceEnemyBehaviour::Play(int32_t animation) {
    AnimationCommandBuffer::Get().PlayState(animator.Get(), animation);
}

void WallDefenceEnemyBehaviour::SetState(EnemyState next) {
    // Dying is final: no late timer, message or attack order can bring the enemy back.
    if (state == EnemyState::Dying) return;
    state = next;
    // Drops a pending end of stun. A second hit thus starts the full pushbackTime again, and an
    // enemy that has begun to die isn't sent walking.
    stunSub.Renew();
    // Stunned freezes the figure in its pose; every other state lets it run again.
    animator->SetSpeed(next == EnemyState::Stunned ? 0 : 1);
    switch (next) {
        case EnemyState::Moving:
            Play(AnimHashes::IdleState);
            animator->SetFloat(AnimHashes::Parameter_MoveSpeed, config->speed);
            break;
        case EnemyState::Attacking:
            Play(AnimHashes::IdleState);
            animator->SetFloat(AnimHashes::Parameter_MoveSpeed, 0);
            animator->SetBool(AnimHashes::Parameter_Attack, true);
            break;
        case EnemyState::Dying:
            hpBar.Hide();
            // Bullets find their target through the collider, so the falling body no longer stops
            // them.
            collider->SetEnabled(false);
            if (auto* gun = Owner().GetHereOrBelow<GunBehaviour>()) gun->StopShooting();
            animator->SetBool(AnimHashes::Parameter_Attack, false);
            Play(AnimHashes::Fall);
            Frame::Get().After(UntilDestroyed(), commonSettingsConfig->fallTime,
                               [this] { commonSettingsConfig->fallEffect.Show(Owner().Position()); });
            // By default the body lies until 1.5 seconds and then sinks for 5 - 1.5 = 3.5 seconds,
            // so it arrives just as TakeDamage's DestroyAfter removes it. The place is read only
            // when the sinking starts, so that it includes the last pushback.
            Frame::Get().After(UntilDestroyed(), commonSettingsConfig->deathTweenDelay, [this] {
                const Vector3 place = Owner().LocalPosition();
                MoveLocalTo(&Owner(), {place.x, commonSettingsConfig->deathTweenYPosition, place.z},
                            commonSettingsConfig->deathTime - commonSettingsConfig->deathTweenDelay)
                    .Play(UntilDestroyed());
            });
            if (auto* game = WallDefenceBehaviour::Current()) game->UnregisterBoss(*this);
            break;
        case EnemyState::Stunned:
            Frame::Get().After(stunSub, commonSettingsConfig->pushbackTime, [this] { SetState(EnemyState::Moving); });
            break;
        case EnemyState::Happy: Play(AnimHashes::Happy); break;
    }
}

void WallDefenceEnemyBehaviour::AttackPlayer() {
    // Only the first call sets the place. A stunned enemy remembers it too, but attacks only once
    // it has walked there again.
    if (!wall) wall = Owner().Position();
    if (state != EnemyState::Stunned) SetState(EnemyState::Attacking);
}

void WallDefenceEnemyBehaviour::Update() {
    if (state != EnemyState::Moving) return;
    Owner().SetPosition(Owner().Position() + Owner().Forward() * (config->speed * SeenStep()));
    // The product is negative while the enemy is short of its place: thrown back by 0.3 it starts
    // at -0.3, walks on, and attacks again at 0.
    if (wall && Dot(Owner().Position() - *wall, Owner().Forward()) >= 0) AttackPlayer();
}

void WallDefenceEnemyBehaviour::OnAnimationEvent(const ClipEvent& event) {
    // The state check drops blows from a clip that is still playing after the enemy was stunned or
    // killed.
    if (event.function == "OnHit" && state == EnemyState::Attacking && IsSeen()) HitTheWall();
}

void WallDefenceEnemyBehaviour::HitTheWall() {
    auto* game = WallDefenceBehaviour::Current();
    if (game) game->hero->TakeDamage(config->wallDamage, 0, DamageSource::MeleeHit);
}

void WallDefenceEnemyBehaviour::TakeDamage(float damage, float pushback, DamageSource source) {
    if (health->IsGone()) return;
    onHitBehaviour->OnHit(damage, source);
    health->ChangeHealth(-damage);
    const bool isDead = health->IsGone();
    // The push has to come before Dying. It sets Stunned, which Dying then replaces, setting the
    // animator going again; the other way round SetState would ignore the stun. The tween itself
    // runs on while the enemy falls.
    Pushback(isDead ? commonSettingsConfig->DeathPushback(pushback) : pushback);
    if (!isDead) return;
    SetState(EnemyState::Dying);
    DestroyAfter(commonSettingsConfig->deathTime, &Owner());
}

void WallDefenceEnemyBehaviour::Pushback(float power) {
    // Two tweens would pull at the same position, so the old one ends first. The new one starts
    // from where the enemy is now, so quick hits add up.
    pushbackTween.Kill();
    pushbackTween =
        MoveTo(&Owner(), Owner().Position() - Owner().Forward() * power, commonSettingsConfig->pushbackTime);
    pushbackTween.SetEase(Ease::OutQuad).Play(UntilDestroyed());
    // Even a push of 0 stuns, so each hit interrupts walking or attacking for pushbackTime.
    SetState(EnemyState::Stunned);
}

void WallDefenceEnemyBehaviour::Describe(Fields& fields) {
    FIELD(commonSettingsConfig, Required());
    FIELD(config, Required());
    FIELD(health, Required());
    FIELD(animator, Required());
    FIELD(collider, Required());
    FIELDS(healthBarRoot);
    FIELD(onHitBehaviour, Required());
}

}  // namespace dawn
