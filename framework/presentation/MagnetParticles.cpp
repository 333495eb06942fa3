/*
 * Lets the particles of a burst fly to one place and tells listeners as they arrive. Launch starts
 * the burst, and Update takes it from Launched through Waiting and Flying back to Idle. Each
 * particle carries its own flight in its two sets of extra numbers, which Update marks and Fly
 * fills and reads. MagnetParticlesTarget listens to several bursts, sends messages and beats its
 * icon.
 */
#include "framework/presentation/MagnetParticles.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/motion/SceneTweens.h"

namespace dawn {

namespace {
constexpr float Marked = -1;
}

void MagnetParticles::OnEnable() {
    if (!particles) particles = Owner().Get<ParticleSystem>();
    if (startOnEnable) Launch();
}

Stream<Unit> MagnetParticles::OnParticlesFlew() {
    if (!flew) flew = std::make_shared<Subject<Unit>>();
    return flew->Stream();
}

void MagnetParticles::Launch(SceneObject* to) {
    if (!to || !particles) return;
    target = to;
    phase = Phase::Launched;
    particles->Play();
    SetEnabled(true);
}

void MagnetParticles::Update() {
    if (!particles) phase = Phase::Idle;
    elapsedTime += Frame::Get().Step();
    if (phase == Phase::Launched) {
        // The place is read once for each launch; a target that moves afterwards isn't followed.
        if (target) targetPosition = target->Position();
        phase = Phase::Waiting;
        elapsedTime = 0;
    } else if (phase == Phase::Waiting && elapsedTime >= delay) {
        // Those that come out later stay where they are.
        for (Particle& particle : particles->Particles()) {
            // A speed below 0 tells Fly that the particle hasn't set off. The last number is its
            // extra wait: a delay of 2 and a maxDelay of 3 give up to 1 second, equal values give
            // none.
            particle.second = {Marked, -1, -1, random.Float(0, std::max(0.0f, maxDelay - delay))};
        }
        phase = Phase::Flying;
        elapsedTime = 0;
    } else if (phase == Phase::Flying) {
        if (particles->Particles().empty()) {
            phase = Phase::Idle;
            particles->Stop();
            // The stream serves one burst. It is taken out before it ends, so whoever asks during
            // the end gets a new one.
            if (auto ended = std::exchange(flew, nullptr)) ended->End();
            return;
        }
        for (Particle& particle : particles->Particles()) Fly(particle);
        // Listeners are told after the loop, so they can't disturb the particles while these are
        // walked. The local copy keeps the stream alive if a listener causes it to be replaced.
        int count = std::exchange(arrived, 0);
        for (auto told = flew; told && count > 0; --count) told->Emit();
    }
}

void MagnetParticles::Fly(Particle& particle) {
    auto& [mark, speed, distance, extraDelay] = particle.second;
    const float time = elapsedTime - extraDelay;
    if (mark != Marked || time < 0 || particle.lifetime < 0) return;
    const Vector3 position = particle.position, velocity = particle.velocity;
    // The first call for a particle only notes its start, bend, speed and distance, and clears its
    // velocity so that the curve alone moves it.
    if (speed < 0) {
        const Vector3 bend = position + velocity * p1Factor;
        particle.first = {position.x, position.y, bend.x, bend.y};
        speed = velocity.Length();
        distance = Distance(position, targetPosition);
        particle.velocity = {};
        return;
    }
    // The speed grows with time: from 100 towards 300 in 1 second, it is 200 after 0.5 seconds,
    // which makes a way of 100.
    const float way = time * Lerp(speed, maxMagnetVelocity, time / accelerationTime);
    if (way > distance) {
        particle.lifetime = -1;
        ++arrived;
        return;
    }
    const float t = way / distance;
    // A quadratic Bézier curve from start over bend to target, with weights 0.25, 0.5 and 0.25 at
    // half way. Only x and y of the start are kept, so z begins at 0.
    const auto [x0, y0, x1, y1] = particle.first;
    particle.position =
        Vector3{x0, y0, 0} * ((1 - t) * (1 - t)) + Vector3{x1, y1, 0} * (2 * (1 - t) * t) + targetPosition * (t * t);
}

void MagnetParticles::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(particles, delay, maxDelay, p1Factor, maxMagnetVelocity, accelerationTime, startOnEnable, target);
}

// ---- the target ----

void MagnetParticlesTarget::OnWake() {
    if (!target) target = &Owner();
    if (!icon) icon = &Owner();
}

void MagnetParticlesTarget::OnParticlesFlying(const std::vector<Handle<MagnetParticles>>& flying) {
    // All bursts are counted before the first subscription, so one that ends early can't bring the
    // count to 0 while others are still to come.
    auto open = std::make_shared<int>(0);
    for (const Handle<MagnetParticles>& particles : flying) *open += static_cast<bool>(particles);
    for (const Handle<MagnetParticles>& particles : flying) {
        if (!particles) continue;
        particles->OnParticlesFlew().Subscribe(
            UntilDestroyed(), [this] { Arrive(); },
            [this, open] {
                if (--*open == 0) lastParticleFlew.Send(EmptyContextMessage());
            });
    }
}

void MagnetParticlesTarget::Arrive() {
    const double now = RealTime::Now();
    // With a throttleTime of 0.5 and a message at 10.0, an arrival at 10.3 sends none and one at
    // 10.6 does.
    if (now > throttleEndTime) {
        throttleEndTime = now + static_cast<double>(throttleTime);
        everyParticleFlew.Send(EmptyContextMessage());
    }
    if (!scaleIcon || iconTween.IsPlaying()) return;
    if (!iconTween.IsActive()) {
        // One beat is there and back, so each way takes half: 0.1 of 0.2 seconds. The tween is
        // kept and restarted, and a beat under way is left to finish.
        iconTween = ScaleTo(icon, targetScale, tweenDuration / 2).SetLoops(2, LoopMode::BackAndForth).Keep();
    }
    iconTween.Restart(UntilDestroyed());
}

void MagnetParticlesTarget::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(target, icon, scaleIcon, targetScale, tweenDuration, throttleTime, everyParticleFlew, lastParticleFlew);
}

}  // namespace dawn
