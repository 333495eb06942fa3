/*
 * Makes, moves and retires particles, and works out their colours, sizes and bounds for drawing.
 * Update calls Simulate, which ages and moves what flies, drops what is too old and then, unless
 * stopped, lets EmitFor add new ones through Emit and Born. EmitFor runs on two counters: time,
 * the place within the duration, and owed, the fraction of a particle still due. The camera's size
 * and position are read from the renderer's own values, so a change there shows from the next
 * reading on.
 */
#include "engine/graphics/ParticleSystem.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"

namespace dawn {

template <class Call>
void ParticleSystem::ForAll(bool alsoBelow, Call call) {
    if (!alsoBelow) return call(*this);
    for (ParticleSystem* system : Owner().GetAllHereAndBelow<ParticleSystem>(true)) call(*system);
}

void ParticleSystem::Play(bool alsoBelow) {
    ForAll(alsoBelow, [](ParticleSystem& system) {
        // Only a start after a stop begins anew; after a pause, time and the fraction due go on.
        if (system.state == State::Stopped) system.time = system.owed = 0;
        system.state = State::Playing;
    });
}

void ParticleSystem::Stop(bool clear, bool alsoBelow) {
    ForAll(alsoBelow, [clear](ParticleSystem& system) {
        system.state = State::Stopped;
        if (clear) system.particles.clear();
    });
}

void ParticleSystem::Pause(bool alsoBelow) {
    ForAll(alsoBelow, [](ParticleSystem& system) { system.state = State::Paused; });
}

void ParticleSystem::Clear(bool alsoBelow) {
    ForAll(alsoBelow, [](ParticleSystem& system) { system.particles.clear(); });
}

Particle ParticleSystem::Born() {
    Particle particle;
    Vector3 place, direction{0, 1, 0};
    if (shape == EmitterShape::Ball) {
        direction = random.Direction();
        place = direction * random.Float(0, radius);
    } else if (shape == EmitterShape::Box || shape == EmitterShape::View) {
        place = {random.Float(-extents.x, extents.x), random.Float(-extents.y, extents.y),
                 random.Float(-extents.z, extents.z)};
        if (shape == EmitterShape::View) place = place * CameraSize();
    } else if (shape != EmitterShape::Point) {
        // The root spreads points evenly over the disc: a quarter of the draws fall within half
        // the radius, which is a quarter of the area.
        const float turn = random.Float(0, 2 * Pi), out = std::sqrt(random.Float());
        place = Vector3{Cos(turn), 0, Sin(turn)} * (out * radius);
        // A cone leans further towards its rim: with an angle of 15, 7.5 degrees halfway out and
        // 15 at the edge.
        const float tilt = shape == EmitterShape::Cone ? angle * out * DegreesToRadians : 0;
        direction = Vector3{Cos(turn) * Sin(tilt), Cos(tilt), Sin(turn) * Sin(tilt)};
    }
    // The emitter replaces only the place, which is drawn from its whole box; the direction still
    // comes from the shape.
    if (const Renderer* surface = emitter.Get()) {
        const Bounds box = surface->WorldBounds();
        particle.position =
            box.center + Vector3{random.Float(-1, 1) * box.extents.x, random.Float(-1, 1) * box.extents.y,
                                 random.Float(-1, 1) * box.extents.z};
    } else {
        particle.position = Owner().ToWorld(place);
    }
    particle.velocity = Owner().Rotation() * direction * Between(speed);
    // ColorOf and SizeOf divide by the lifetime, so it may not be 0.
    particle.lifetime = std::max(Between(lifetime), 0.01f);
    particle.size = Between(size);
    particle.spin = Between(spin);
    particle.color = color;
    if (shape == EmitterShape::View) KeepInView(particle);
    return particle;
}

float ParticleSystem::CameraSize() const {
    const float* size = own.numbers.Find("_CameraSize");
    return size ? *size : 1;
}

void ParticleSystem::KeepInView(Particle& particle) const {
    // The position travels as a colour: r, g and b are x, y and z.
    const Color* found = own.colors.Find("_CameraPosition");
    if (!found) return;
    const Vector3 camera{found->r, found->g, found->b}, half = extents * CameraSize();
    const Quaternion turn = Owner().Rotation();
    const auto wrapped = [](float place, float half) {
        // With a half of 1, 1.2 becomes 1.2 - 2 * 1 = -0.8, in from the other side. An axis
        // without extent stays as it is, for it would divide by zero.
        return half > 0 ? place - 2 * half * std::round(place / (2 * half)) : place;
    };
    const Vector3 place = turn.Inverse() * (particle.position - camera);
    particle.position =
        camera + turn * Vector3{wrapped(place.x, half.x), wrapped(place.y, half.y), wrapped(place.z, half.z)};
}

void ParticleSystem::Emit(int count) {
    // With 495 of 500 flying, a wish for 10 gives 5. A count below zero makes none.
    count = std::min(count, most - static_cast<int>(particles.size()));
    for (int i = 0; i < count; ++i) particles.push_back(Born());
}

void ParticleSystem::EmitBursts(float from, float to) {
    for (const Burst& burst : bursts) {
        // The end is left out, so a burst on the border of two steps fires once.
        if (burst.time >= from && burst.time < to) Emit(burst.count);
    }
}

void ParticleSystem::EmitFor(float seconds) {
    EmitBursts(time, time + seconds);
    time += seconds;
    // At 10 a second and steps of 0.03, each adds 0.3; the fourth reaches 1.2, makes one particle
    // and keeps 0.2.
    owed += rate * seconds;
    const int whole = FloorToInt(owed);
    owed -= static_cast<float>(whole);
    Emit(whole);
    if (time < duration) return;
    if (!loop) {
        state = State::Stopped;
        return;
    }
    // With a duration of 5, a step to 5.1 wraps to 0.1, and the bursts of that first 0.1 still
    // fire in this step.
    time = duration > 0 ? std::fmod(time, duration) : 0;
    EmitBursts(0, time);
}

void ParticleSystem::Simulate(float seconds) {
    for (Particle& particle : particles) {
        particle.age += seconds;
        particle.velocity.y -= gravity * seconds;
        particle.position += particle.velocity * seconds;
        particle.angle += particle.spin * seconds;
        if (shape == EmitterShape::View) KeepInView(particle);
    }
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
    // Births come after the movement, so new particles start unmoved at age 0. A paused system
    // emits too when Simulate is called directly.
    if (state != State::Stopped) EmitFor(seconds);
}

void ParticleSystem::Update() {
    if (state != State::Paused) Simulate(Frame::Get().Step());
}

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    if (playsAtOnce) Play(false);
}

Color ParticleSystem::ColorOf(const Particle& particle) const {
    const float part = particle.age / particle.lifetime;
    if (!colorOverLife.keys.empty()) return particle.color * colorOverLife.At(part);
    // Keeps its full alpha for half its life and then fades: at 0.75 the factor is 2 * 0.25 = 0.5.
    return particle.color.WithAlpha(particle.color.a * std::min(1.0f, 2 * (1 - part)));
}

float ParticleSystem::SizeOf(const Particle& particle) const {
    return particle.size * Lerp(1, growth, particle.age / particle.lifetime) * CameraSize();
}

Bounds ParticleSystem::WorldBounds() const {
    // Starts from the object itself, so without particles the box is a point there.
    Vector3 low = Owner().Position(), high = low;
    for (const Particle& particle : particles) {
        const Vector3 p = particle.position;
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    return Bounds::Between(low, high);
}

void ParticleSystem::Burst::Describe(Fields& fields) { FIELDS(time, count); }

void ParticleSystem::Describe(Fields& fields) {
    Renderer::Describe(fields);
    FIELDS(sprite, rate, bursts, duration, loop, playsAtOnce, lifetime, speed, size, spin, color, colorOverLife, growth,
           gravity, most, shape, radius, angle, extents, emitter);
    fields.AddAction("Play", [this] { Play(); });
    fields.AddAction("Stop", [this] { Stop(); });
}

}  // namespace dawn
