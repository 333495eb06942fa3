/*
 * Makes a standing truck look as if it drove, by moving the scenery past it. Spawners take decor
 * from pools and give it a direction, a speed and a time to live; the ground slides its surface
 * and carries particles along; tyre tracks switch their emission on while a body slides sideways.
 * The ground and the decor have separate speeds, which must agree for them to move as one.
 */
#include "game/minigames/road/Scenery.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"
#include "engine/random/Picks.h"
#include "framework/core/ServicesRegistry.h"

namespace dawn {

void RoadChaseDecorObjectBehaviour::Update() {
    Owner().SetPosition(Owner().Position() + targetDirection * (targetSpeed * Frame::Get().Step()));
}
void RoadChaseDecorObjectBehaviour::Describe(Fields& fields) { FIELDS(defaultWorldDirection, defaultSpeed); }

void RoadChaseDecorObjectSpawner::SpawnLater() {
    // Drops a timer that still waits, so that a spawner has one at a time.
    waiting.Renew();
    Frame::Get().After(waiting, Random::Engine().Float(spawnTimeMin, spawnTimeMax), [this] { Spawn(); });
}

void RoadChaseDecorObjectSpawner::Spawn() {
    const Handle<Template> source = RandomElement(prefabs);
    auto* pools = ServicesRegistry::Get<GameObjectPoolBehaviour>();
    const auto pool = pools && source ? pools->GetObjectPool<RoadChaseDecorObjectBehaviour>(*source) : nullptr;
    if (pool) {
        RoadChaseDecorObjectBehaviour& decor = pool->Request();
        decor.Owner().SetPosition(Owner().Position());
        // Comes after Request, since switching the decor on puts back its default direction and
        // speed.
        decor.Setup(Owner().Forward(), speed);
        // At the defaults, 80 / 25 gives 3.2 seconds. The timer ends with this use of the object,
        // so it can't switch off a later use from the pool.
        Frame::Get().After(decor.WhileEnabled(), lifetimeDistance / speed,
                           [&decor] { decor.Owner().SetActive(false); });
    }
    // Runs even when nothing could be spawned, or the chain would break for good.
    SpawnLater();
}

void RoadChaseDecorObjectSpawner::Describe(Fields& fields) {
    FIELDS(prefabs, spawnTimeMin, spawnTimeMax);
    // Keeps the lifetime's divisor above zero.
    FIELD(speed, AtLeast(0.1));
    FIELDS(lifetimeDistance);
}

void RoadChaseGround::Update() {
    const float step = speed * Frame::Get().Step();
    // Wraps at the number of repeats, where the pattern looks the same, so the value stays small
    // on a long drive: with 4 repeats, 3.9 + 0.5 becomes 0.4.
    way = std::fmod(way + step, std::max(ground->Plan().repeats, 1.0f));
    ground->slide = {0, 0, -way};
    for (auto* particles : Owner().GetAllHereAndBelow<ParticleSystem>()) {
        const auto isNew = [](const Particle& particle) { return particle.age == 0; };
        const auto born = static_cast<float>(std::ranges::count_if(particles->Particles(), isNew));
        // Counts the new particles to share out the frame's step: with a step of 0.6 and three
        // born, they move 0.2, 0.4 and 0.6. Older ones move the whole 0.6.
        float part = 0;
        // Those of one frame lie one behind the other, so that tyres draw a line.
        for (Particle& particle : particles->Particles())
            particle.position.z -= isNew(particle) ? step * ++part / born : step;
    }
}
void RoadChaseGround::Describe(Fields& fields) {
    FIELD(ground, Required());
    FIELDS(speed);
}

void TireTracks::OnStart() {
    if (!body) body = Owner().GetHereOrAbove<Body>();
    // Without this the first frame would take the way from the origin for a slide.
    previousPosition = body->Owner().Position();
}
void TireTracks::Update() {
    const Vector3 now = body->Owner().Position();
    tire->rate = std::abs(now.x - previousPosition.x) > movementThreshold ? emissionRate : 0;
    previousPosition = now;
}
void TireTracks::Describe(Fields& fields) {
    FIELDS(body);
    FIELD(tire, Required());
    FIELDS(movementThreshold, emissionRate);
}

}  // namespace dawn
