#pragma once

#include "engine/content/Asset.h"
#include "engine/content/EventList.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/physics/Collider.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/localization/LocalizableText.h"
#include "framework/presentation/Effects.h"
#include "game/minigames/Damage.h"

namespace dawn {

class GunBehaviour;
class Renderer;

class EnemyConfig : public Asset {
public:
    bool isBoss = false;
    LocalizableText name;  // only of a boss
    float speed = 2;       // metres a second
    float health = 3;
    float wallDamage = 1;  // of each blow

    void Describe(Fields& fields) override;
};

// How all enemies stagger and fall.
class EnemyCommonSettingsConfig : public Asset {
public:
    float deathTime = 5, deathTweenDelay = 1.5f, deathTweenYPosition = -3;
    float pushbackTime = 0.2f;
    float deathPushbackAdd = 4, deathPushbackMax = 10;
    WorldEffectInfo fallEffect;  // when the enemy meets the ground
    float fallTime = 0.4f;

    // The last hit throws further, the more so the less it would by itself.
    float DeathPushback(float initial) const;
    void Describe(Fields& fields) override;
};

// What is to be seen and heard of a hit.
class OnHitBehaviour : public Behaviour {
public:
    float hitEffectDuration = 0.15f;
    EventList onHit;

    virtual void OnHit(float damage, DamageSource source);
    void Describe(Fields& fields) override;

protected:
    virtual Handle<Renderer> GetRendererToUpdate(DamageSource source) const = 0;
    virtual AudioClipPlayback GetHitSound(DamageSource source) const = 0;
};

class EnemyOnHitBehaviour : public OnHitBehaviour {
public:
    Handle<Renderer> hitRenderer;
    AudioClipPlayback hitSound;

    void OnHit(float damage, DamageSource source) override;
    void Describe(Fields& fields) override;

protected:
    Handle<Renderer> GetRendererToUpdate(DamageSource) const override { return hitRenderer; }
    AudioClipPlayback GetHitSound(DamageSource) const override { return hitSound; }
};

class HeroOnHitBehaviour : public OnHitBehaviour {
public:
    struct OnHitSettings {
        DamageSource source = DamageSource::Shot;
        Handle<Renderer> renderer;
        AudioClipPlayback sound;
        void Describe(Fields& fields);
    };
    std::vector<OnHitSettings> options;

    void Describe(Fields& fields) override;

protected:
    Handle<Renderer> GetRendererToUpdate(DamageSource source) const override;
    AudioClipPlayback GetHitSound(DamageSource source) const override;

private:
    const OnHitSettings* Find(DamageSource source) const;
};

enum class EnemyState { Moving, Attacking, Dying, Stunned, Happy };

// Comes to the wall and beats at it. Hits throw it back and let it stand for a moment. Its figure's blows count.
class WallDefenceEnemyBehaviour : public Behaviour, public IEnemyBehaviour, public IUpdated, public IAnimationEvents {
public:
    Handle<EnemyCommonSettingsConfig> commonSettingsConfig;
    Handle<EnemyConfig> config;
    Handle<HealthBehaviour> health;
    Handle<Animator> animator;
    Handle<Collider> collider;
    Handle<SceneObject> healthBarRoot;
    Handle<OnHitBehaviour> onHitBehaviour;

    std::string Name() const { return config->name.Localize(); }
    const Property<float>& CurrentHealth() const override { return health->CurrentHealth(); }
    float MaxHealth() const override { return health->MaxHealth(); }
    EnemyState State() const { return state; }

    void SetHealthMod(float multiplier) override { health->Setup(config->health * multiplier); }
    void AttackPlayer() override;
    void TakeDamage(float damage, float pushback, DamageSource source) override;
    void HitTheWall();

    void Update() override;
    void OnAnimationEvent(const ClipEvent& event) override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnStart() override;
    void OnDestroy() override;
    void SetState(EnemyState next);

private:
    void Pushback(float power);
    void Play(int32_t animation);

    EnemyState state = EnemyState::Moving;
    std::optional<Vector3> wall;  // the place where it reached the wall; thrown back, it comes as far again
    Tween pushbackTween;
    WorldEffectInstance hpBar;
    Lifetime stunSub;
};

}  // namespace dawn
