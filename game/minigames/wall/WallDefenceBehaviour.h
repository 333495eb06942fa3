#pragma once

#include "engine/base/Fields.h"
#include "engine/reactive/Collections.h"
#include "game/minigames/InputReactors.h"
#include "game/minigames/wall/Enemy.h"
#include "game/minigames/wall/Guns.h"
#include "game/minigames/wall/WallDefenceService.h"

// The wall and who stands on it.
namespace dawn {

class PointerControlArea;
class WallDefenceHeroBehaviour;
class WallDefenceSkillBehaviour;

// The hero goes to where the finger points, on the ground before the wall.
class HeroPositionInputReactor : public WorldPositionInputReactor {
public:
    Handle<WallDefenceHeroBehaviour> hero;

    void OnMove(Vector2 input) override;
    void GoTo(float x);
    void Describe(Fields& fields) override;

protected:
    void MoveTarget() override;
};

// Walks along the wall and fires all the time.
class WallDefenceHeroBehaviour : public Behaviour, public IPlayerBehaviour {
public:
    Handle<HealthBehaviour> health;
    float maxHealth = 100;
    Handle<Animator> animator;
    float strafeStopTime = 0.5f, minDeltaToRestartAnimation = 0.01f;
    Handle<GunBehaviour> gun;
    Handle<WallDefenceSkillBehaviour> skill;
    Handle<OnHitBehaviour> onHitBehaviour;
    AudioClipPlayback buffTakenSound;
    EventList onBuffTaken;

    const Property<float>& CurrentHealth() const override { return health->CurrentHealth(); }
    float MaxHealth() const override { return health->MaxHealth(); }
    int HealthPercent() const;
    int HitsTaken() const { return hitsTaken; }

    void Move(float currentX, float targetX);
    void TakeDamage(float damage, float pushback, DamageSource source) override;
    void ApplyBuff(BuffType type, float value);
    void Describe(Fields& fields) override;

protected:
    void OnWake() override { health->Setup(maxHealth); }

private:
    int hitsTaken = 0;
};

// Shows the end of the wall, when it doesn't hold.
class WallDefenceLoseBehaviour : public Behaviour {
public:
    Handle<Animator> playerAnimator;
    EventList wallFalls;
    AudioClipPlayback wallSound;
    std::vector<Handle<SceneObject>> objectsToDisable;
    Handle<SceneObject> cameraTransform, cameraTargetPoint;
    float cameraTransitionTime = 2, lostAnimationTime = 5;

    void PlaySequence(Lifetime& life, Callback<void()> onComplete);
    void Describe(Fields& fields) override;
};

// The root of the wall's scene: runs one game from its start to its one end.
class WallDefenceBehaviour : public Behaviour {
public:
    static WallDefenceBehaviour* Current() { return ServicesRegistry::Get<WallDefenceBehaviour>(); }

    Handle<InputReactor> cameraPositionBehaviour;
    Handle<HeroPositionInputReactor> heroPositionBehaviour;
    Handle<WallDefenceEnemySpawnBehaviour> spawnBehaviour;
    Handle<WallDefenceHeroBehaviour> hero;
    Handle<WallDefenceLoseBehaviour> loseBehaviour;

    const WavesConfig* Scenario() const { return context.scenario.Get(); }
    const ObservableList<Handle<WallDefenceEnemyBehaviour>>& ActiveBosses() const { return activeBosses; }
    bool HasFinished() const { return hasFinished; }

    void Activate(const WavesConfig& waves, PointerControlArea& controls, Lifetime& showing);
    // Ends the game. Only the first call counts.
    void FinishGame(bool isWon);
    // Plays in the player's place when he hasn't told her where to go for so many seconds: goes to whoever is nearest,
    // and throws mines where they crowd.
    void PlayAutomatically(double patience = 0);

    void RegisterEnemyGun(GunConfig& gun);
    void RegisterBoss(WallDefenceEnemyBehaviour& boss) { activeBosses.Add(&boss); }
    void UnregisterBoss(WallDefenceEnemyBehaviour& boss) { activeBosses.Remove(&boss); }

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    void OnEnemiesBeaten();
    void ActAutomatically();

    std::vector<Handle<GunConfig>> enemyGuns;
    ObservableList<Handle<WallDefenceEnemyBehaviour>> activeBosses;
    double startTime = 0, lastMove = 0;
    WallDefenceFinishedMessageContext context;
    bool hasFinished = false;
    Lifetime playing;
};

}  // namespace dawn
