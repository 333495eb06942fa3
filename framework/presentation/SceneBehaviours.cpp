/*
 * Holds small behaviours that work apart from each other: a move along places, a spin in steps,
 * camera values for particles, a fading graphic and an answer to animation events. MoveOnPath runs
 * in a circle, from BeginPass to Rest and after a pause to BeginPass again. The others work from
 * each frame's update, from a call or from an event.
 */
#include "framework/presentation/SceneBehaviours.h"

#include <cmath>

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "engine/camera/Camera.h"
#include "engine/frame/Frame.h"
#include "engine/motion/Path.h"

namespace dawn {

void MoveOnPath::OnStart() {
    // Each pass starts from here, not from where the last one ended.
    initialPosition = Owner().Position();
    BeginPass();
}

void MoveOnPath::BeginPass() {
    // The places are read anew for each pass, so a target that has moved counts from the next one,
    // and one that is gone is left out.
    std::vector<Vector3> places{initialPosition};
    for (const auto& target : targets) {
        if (target) places.push_back(target->Position());
    }
    // Without a single target there is no pass, and as Rest isn't reached, no later one either.
    if (places.size() < 2) return LogError("the path has no places to go to: " + Owner().Name());
    for (const auto& particles : particleSystems) {
        if (particles && !particles->IsPlaying()) particles->Play();
    }
    const Path path = isCurved ? Path::Through(places) : Path(places);
    auto place = std::make_shared<float>(0.0f);
    // Runs over the length of the path, and duration counts for each stretch: three places and a
    // duration of 2 make 4 seconds in all, shared by length and not evenly by stretch. The value
    // is held by a shared pointer because the tween goes on after this method returns.
    To([place] { return *place; },
       [this, place, path](float now) {
           *place = now;
           Owner().SetPosition(path.PointAt(now));
           if (looksAhead) Owner().SetRotation(path.RotationAt(now));
       },
       path.Length(), duration * static_cast<float>(places.size() - 1))
        .SetEase(ease)
        .OnComplete([this] { Rest(); })
        .Play(UntilDestroyed());
}

void MoveOnPath::Rest() {
    for (const auto& particles : particleSystems) {
        if (particles) particles->Stop();
    }
    Frame::Get().After(UntilDestroyed(), delayBetweenLoops, [this] { BeginPass(); });
}

void SpinBehaviour::Update() {
    // Keeps the exact angle within one turn, so it doesn't lose precision as it grows.
    angle = std::fmod(angle + degreesPerSecond * Frame::Get().Step(), 360.0f);
    // Only the shown angle is rounded: with a step of 45, 100 shows as 90. Rounding the kept one
    // would swallow the small gain of each frame.
    Owner().SetLocalRotation(Quaternion::AngleAxis(std::round(angle / step) * step, axis));
}

void ParticleCameraData::Update() {
    if (!particleSystem) particleSystem = Owner().Get<ParticleSystem>();
    for (const Handle<Camera>& camera : Camera::All()) {
        if (!particleSystem || !camera->target.empty()) continue;
        const Vector3 place = camera->Owner().Position();
        // The size is relative: a camera at 60 with a usualView of 30 gives 2. The first camera
        // without a target decides, and the rest are not looked at.
        particleSystem->own.numbers.Set("_CameraSize", camera->orthographicSize / usualView);
        particleSystem->own.colors.Set("_CameraPosition", {place.x, place.y, place.z, 0});
        return;
    }
}

void FadeGraphicsBehaviour::OnWake() {
    if (!graphic) graphic = Owner().Get<Graphic>();
    if (!graphic) return;
    // Kept before the alpha is cleared. Fade takes the colour from here and sets only the alpha
    // itself.
    initialColor = graphic->color;
    if (hideOnAwake) graphic->color.a = 0;
}

void FadeGraphicsBehaviour::Fade(float from, float to) {
    // An older fade would go on writing to the same colour.
    tween.Kill();
    if (!graphic) return;
    graphic->color = initialColor.WithAlpha(from);
    // The graphic may go while this behaviour stays, so both functions ask for it each time.
    tween = To([this] { return graphic ? graphic->color : Color{}; },
               [this](Color now) {
                   if (graphic) graphic->color = now;
               },
               initialColor.WithAlpha(to), duration);
    tween.Play(UntilDestroyed());
}

void SkeletalAnimationEventReactor::OnEnable() {
    if (!skeletonGraphic) skeletonGraphic = Owner().Get<SkeletalAnimation>();
    if (!skeletonGraphic) return;
    // The subscription lasts only while this is enabled, so switching it off and on doesn't make
    // an event count twice.
    skeletonGraphic->Events().Subscribe(WhileEnabled(), [this](const ClipEvent& event) {
        if (event.function == eventName) Invoke(onEvent);
    });
}

// ---- fields ----

void MoveOnPath::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(targets, duration, ease, isCurved, looksAhead, particleSystems, delayBetweenLoops);
}
void SpinBehaviour::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(degreesPerSecond, axis);
    // Update divides by step, so it must stay above 0.
    FIELD(step, AtLeast(0.1));
}
void ParticleCameraData::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(particleSystem);
    FIELD(usualView, AtLeast(1));
}
void FadeGraphicsBehaviour::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(graphic, hideOnAwake, duration);
    fields.AddAction("FadeIn", [this] { FadeIn(); });
    fields.AddAction("FadeOut", [this] { FadeOut(); });
}
void SkeletalAnimationEventReactor::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(skeletonGraphic, eventName, onEvent);
}

}  // namespace dawn
