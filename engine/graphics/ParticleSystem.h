#pragma once

#include <array>
#include <vector>

#include "engine/graphics/Renderer.h"
#include "engine/graphics/Sprite.h"
#include "engine/motion/Curve.h"
#include "engine/random/Random.h"

namespace dawn {

// View is a box that goes along with the camera: what leaves it comes in again at the other side.
#define EMITTER_SHAPES(X) X(Point, 0) X(Ball, 1) X(Cone, 2) X(Box, 3) X(Disc, 4) X(View, 5)
NAMED_ENUM(EmitterShape, int32_t, EMITTER_SHAPES)

struct Particle {
    Vector3 position, velocity;   // in the world, or on the canvas for a system that lies there
    float age = 0, lifetime = 1;  // in seconds
    float size = 1;
    float angle = 0, spin = 0;  // in degrees
    Color color = Color::White();
    std::array<float, 4> first{}, second{};  // for whoever moves them by rules of their own
};

// Smoke, sparks, leaves: many small pictures that come out of an object and fly on.
//
//     { class: "ParticleSystem", sprite: "🍂", rate: 3, lifetime: [2, 4], speed: [1, 2], gravity: 0.5 }
//
// ParticleCameraData tells it of the camera, by two values of its surface: _CameraSize, which all sizes are multiplied
// by, and _CameraPosition.
class ParticleSystem : public Renderer, public IUpdated {
public:
    struct Burst {
        float time = 0;
        int count = 10;
        void Describe(Fields& fields);
    };

    Handle<Sprite> sprite;  // none: a soft round cloud
    float rate = 10;        // a second
    std::vector<Burst> bursts;
    float duration = 5;  // in seconds; it then begins anew, where it loops
    bool loop = true, playsAtOnce = true;
    // Each particle draws its own between the least and the most.
    Vector2 lifetime{1, 1}, speed{1, 1}, size{0.5f, 0.5f}, spin;
    Color color = Color::White();
    Gradient colorOverLife;  // times from 0 to 1; without keys it fades out
    float growth = 1;        // how many times its size at the end
    float gravity = 0;       // in units a second squared
    int most = 500;          // at a time

    EmitterShape shape = EmitterShape::Cone;
    float radius = 0.2f, angle = 15;  // of a ball, cone or disc
    Vector3 extents{0.5f, 0.5f, 0.5f};
    // Particles come from the surface of this one instead, if it is named.
    Handle<Renderer> emitter;

    void Play(bool alsoBelow = true);
    // Makes no more particles. Those that fly go on, unless they are cleared.
    void Stop(bool clear = false, bool alsoBelow = true);
    void Pause(bool alsoBelow = true);
    void Clear(bool alsoBelow = true);
    void Emit(int count);
    // Lets time pass for this one alone, also while it is paused.
    void Simulate(float seconds);

    bool IsPlaying() const { return state == State::Playing; }
    // Whether something flies, or still will.
    bool IsAlive() const { return IsPlaying() || !particles.empty(); }
    float Time() const { return time; }
    // The caller may change them: the next frame goes on from there.
    std::vector<Particle>& Particles() { return particles; }
    const std::vector<Particle>& Particles() const { return particles; }
    Color ColorOf(const Particle& particle) const;
    float SizeOf(const Particle& particle) const;

    Bounds WorldBounds() const override;
    void Update() override;
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;

private:
    enum class State { Stopped, Playing, Paused };
    template <class Call>
    void ForAll(bool alsoBelow, Call call);
    void EmitFor(float seconds);
    void EmitBursts(float from, float to);
    Particle Born();
    float CameraSize() const;
    void KeepInView(Particle& particle) const;
    float Between(Vector2 range) { return random.Float(range.x, range.y); }

    State state = State::Stopped;
    float time = 0, owed = 0;
    std::vector<Particle> particles;
    Random random{7};  // of its own: what is only seen changes no luck
};

}  // namespace dawn
