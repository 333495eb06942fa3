/*
 * Throws mines from above the hero and lets each go off when something that takes damage comes
 * near. The skill takes the mines from a pool, starts their flight and arms them with Setup; from
 * then on a mine runs by itself on its collider's events and one timer. Both lead to Explode,
 * which works once for each Setup. Mines are used again, so OnEnable clears what the last use
 * left.
 */
#include "game/minigames/wall/MineField.h"

#include "engine/base/Types.h"
#include "engine/frame/Seen.h"
#include "engine/motion/SceneTweens.h"
#include "game/minigames/MiniGameScene.h"
#include "game/minigames/wall/WallDefenceBehaviour.h"

namespace dawn {

void WallDefenceSkillConfig::Describe(Fields& fields) { FIELD(cooldown, AtLeast(0.1)); }

void WallDefenceSkillBehaviour::Activate() {
    OnActivate();
    ++usedCount;
    cooldownLeft = Cooldown();
}

void WallDefenceSkillBehaviour::Update() {
    // Stops at the first value that isn't above zero: 0.01 left and a step of 0.03 give -0.02,
    // which IsReady takes as ready.
    if (cooldownLeft > 0) cooldownLeft = cooldownLeft - SeenStep();
}

void WallDefenceSkillBehaviour::Describe(Fields& fields) { FIELDS(type); }

void MineFieldSkillConfig::Describe(Fields& fields) {
    WallDefenceSkillConfig::Describe(fields);
    FIELDS(radius, pushback, damage);
}

// ---- a mine ----

void MineBehaviour::Setup(const MineFieldSkillConfig& settings) {
    config = &settings;
    collider->radius = settings.radius;
}

void MineBehaviour::OnEnable() {
    targets.clear();
    activationSub.Renew();
    collider->Entered().Subscribe(WhileEnabled(), [this](const Handle<Collider>& other) {
        auto* target = other ? other->Owner().GetHereOrAbove<IDamageable>() : nullptr;
        if (!target) return;
        targets.emplace_back(target);
        // Only the first to come starts the countdown. Later ones join the list and are hit by the
        // same blast.
        if (activationSub.IsIdle())
            Frame::Get().After(activationSub, static_cast<double>(activationTime), [this] { Explode(); });
    });
    collider->Left().Subscribe(WhileEnabled(), [this](const Handle<Collider>& other) {
        // Whoever leaves is still in targets, so the blast hits him too.
        if (other && other->Owner().GetHereOrAbove<IDamageable>()) Explode();
    });
}

void MineBehaviour::Land() {
    // Undoes the random turning of the flight.
    Owner().SetRotation({});
    if (landEffect) landEffect->Play();
}

void MineBehaviour::Explode() {
    // Taking the config out disarms the mine, so the timer and a leaving target can't both set it
    // off.
    const Handle<const MineFieldSkillConfig> charge = std::exchange(config, nullptr);
    if (!charge) return;
    activationSub.Renew();
    explosion.Show(Owner().Position());
    explodeSound.Play();
    MiniGameDedicatedCameraBehaviour::ShakeCurrent(0.35f, 0.4f);
    // Dealing damage may run code that destroys this mine, hence the handle and the check after
    // the loop.
    const Handle<MineBehaviour> self(this);
    for (const Handle<IDamageable>& target : std::exchange(targets, {})) {
        if (target) target->TakeDamage(charge->damage, charge->pushback, DamageSource::Explosion);
    }
    if (self) Owner().SetActive(false);
}

void MineBehaviour::Describe(Fields& fields) {
    FIELDS(activationTime);
    FIELD(collider, Required());
    FIELDS(explosion, explodeSound, landEffect);
}

// ---- the field ----

void MineFieldSkillBehaviour::OnActivate() {
    auto* pools = ServicesRegistry::Get<GameObjectPoolBehaviour>();
    auto* game = WallDefenceBehaviour::Current();
    const auto pool = pools ? pools->GetObjectPool<MineBehaviour>(*mine) : nullptr;
    if (!pool || !game) return;
    const Vector3 from = game->hero->Owner().Position() + Vector3{0, 10, 0};
    for (const Handle<SceneObject>& position : positions) {
        MineBehaviour& thrown = pool->Request();
        thrown.Owner().SetPosition(from);
        Throw(thrown, from, position->Position());
        thrown.Setup(*config);
    }
}

void MineFieldSkillBehaviour::Throw(MineBehaviour& thrown, Vector3 from, Vector3 to) {
    const Handle<SceneObject> object(&thrown.Owner());
    // Each axis has its own tween that writes only its own part, so the three can run at once with
    // different easing. Halfway in time OutQuad is at 0.75 and InQuad at 0.25: a fall from 10 to 0
    // is still at 7.5 when three quarters of the way across are done.
    const auto along = [&](float Vector3::* axis, Ease ease) {
        return To([object, axis] { return object ? object->Position().*axis : 0.0f; },
                  [object, axis](float now) {
                      if (!object) return;
                      Vector3 place = object->Position();
                      place.*axis = now;
                      object->SetPosition(place);
                  },
                  to.*axis, animationTime)
            .SetEase(ease)
            .SetTarget(object);
    };
    Sequence flight;
    flight.Append(RotateTo(object, Random::Engine().Direction() * (360 * animationRotationSpeed), animationTime)
                      .SetEase(Ease::Linear));
    flight.Join(along(&Vector3::x, Ease::OutQuad));
    flight.Join(along(&Vector3::y, Ease::InQuad));
    flight.Join(along(&Vector3::z, Ease::OutQuad));
    flight.OnComplete([landed = Handle(&thrown)] {
        if (landed) landed->Land();
    });
    // Bound to the mine's enabled time, so that a mine switched off in flight isn't moved on.
    flight.Play(thrown.WhileEnabled());
}

void MineFieldSkillBehaviour::Describe(Fields& fields) {
    WallDefenceSkillBehaviour::Describe(fields);
    FIELD(config, Required());
    FIELDS(positions);
    FIELD(mine, Required());
    FIELDS(animationTime, animationRotationSpeed);
}

void RegisterMineField(Types& types) {
    types.Add<MineFieldSkillConfig>();
    types.Add<MineBehaviour>();
    types.Add<MineFieldSkillBehaviour>();
}

}  // namespace dawn
