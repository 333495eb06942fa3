/*
 * Carries out what effects do when they are played, mostly by reading an object, a value or a
 * sprite from the context and setting up particles, images, labels or tweens with it. Some of the
 * work outlasts OnPlay: the image fills in Update, a rising number looks for room in the next
 * LateUpdate, and tweens run until they end or are killed. The field lists and the registration at
 * the end make these behaviours available to content.
 */
#include "framework/presentation/EffectHandlers.h"

#include "framework/presentation/DecorPreview.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/motion/SceneTweens.h"
#include "engine/scene/Copy.h"
#include "engine/scene/RectTransform.h"
#include "framework/core/MathHelper.h"
#include "framework/presentation/AnimationCommands.h"
#include "framework/presentation/EffectReactors.h"
#include "framework/presentation/EffectsManager.h"
#include "framework/presentation/SceneBehaviours.h"
#include "framework/presentation/ShowHideHandlers.h"
#include "framework/presentation/Sounds.h"
#include "framework/presentation/TweenComponents.h"

namespace dawn {

// The copies form a pool that grows to the largest number of parts met so far. After an object
// with five parts, one with two plays the first two copies again and leaves three alone.
void BoundsVolumeEffectHandler::OnPlay(const IContext& context) {
    const SceneObject* object = context.Get<SceneObject>(gameObjectProperty);
    if (!object || !source) return;
    size_t count = 0;
    for (const Renderer* part : object->GetAllHereAndBelow<Renderer>()) {
        // Particle systems are renderers as well, but sparks are meant for the solid parts.
        if (As<const ParticleSystem>(part)) continue;
        if (count == instances.size()) {
            SceneObject& copy = Copy(source->Owner(), &Owner());
            copy.SetActive(true);
            instances.emplace_back(copy.Get<ParticleSystem>());
        }
        ParticleSystem& particles = *instances[count++];
        const Bounds bounds = part->WorldBounds();
        // Extents are half sizes, so they are doubled to measure the whole part.
        const float volume = TwoDimensionFakeVolume(bounds.extents * 2);
        particles.Owner().SetPosition(bounds.center);
        particles.shape = EmitterShape::Box;
        particles.extents = bounds.extents;
        // Both entries must exist before they are indexed; further bursts of the source are
        // dropped.
        particles.bursts.resize(2);
        // With 1 star per volume and a minimum of 4, a volume of 10 gives 10 particles and a
        // volume of 2 still gives 4.
        particles.bursts[0].count = std::max(ToInt(burst1StarsPerVolume * volume), minParticles);
        particles.bursts[1].count = std::max(ToInt(burst2StarsPerVolume * volume), minParticles);
        particles.Play();
    }
}

// Goes through the whole pool, including copies that the last play didn't need.
void BoundsVolumeEffectHandler::OnRelease() {
    for (const auto& particles : instances) {
        if (particles) particles->Stop();
    }
}

void ParticlesShapeEffectHandler::OnPlay(const IContext& context) {
    const SceneObject* object = context.Get<SceneObject>(gameObjectProperty);
    if (!object || !particles) return;
    // Stays at its default if only the object itself is asked and it has no renderer.
    Bounds bounds;
    if (findAllMeshesInHierarchy) bounds = Renderer::BoundsBelow(*object);
    else if (const Renderer* renderer = object->Get<Renderer>()) bounds = renderer->WorldBounds();
    const Vector3 size = bounds.extents;

    Vector3 place = bounds.center;
    // Extents reach from the centre to the side: a centre at height 3 with a half height of 2 puts
    // the particles at 1.
    if (projectOntoBottom) place.y -= size.y;
    particles->Owner().SetPosition(place);
    particles->shape = shape;
    particles->radius = 1;
    // With a radius of 1, the scale of the object is the reach of the disc: a half width of 3 and
    // a factor of 1 make it reach 3 along x, and it may become an ellipse. A box takes its extents
    // directly. Other shapes are only moved and given the radius.
    if (shape == EmitterShape::Disc) {
        particles->Owner().SetLocalScale({size.x * scaleFactor.x, 1, size.z * scaleFactor.z});
    } else if (shape == EmitterShape::Box) {
        particles->extents = {size.x * scaleFactor.x, size.y * scaleFactor.y, size.z * scaleFactor.z};
    }
    particles->Play();
}

// Without a sprite in the context the systems keep the one they have. This doesn't start them.
void ParticlesTextureSheetSpriteEffectHandler::OnPlay(const IContext& context) {
    Sprite* sprite = spriteGetter.GetContext(context);
    for (const auto& system : particles) {
        if (sprite && system) system->sprite = sprite;
    }
}

void MagnetParticlesEffectHandler::OnPlay(const IContext& context) {
    SceneObject* object = targetGetter.GetContext(context);
    if (!object) return;
    auto* target = object->Get<MagnetParticlesTarget>();
    for (const auto& particles : magnetParticles) {
        // A target component can name another object to fly to; without the component they fly to
        // the object itself.
        if (particles) particles->Launch(target ? target->target.Get() : object);
    }
    // Told once, after the launches, with the whole list, in which handles may be empty.
    if (target) target->OnParticlesFlying(magnetParticles);
}

void FillImageEffectHandler::OnPlay(const IContext& context) {
    duration = context.Get<float>(property);
    elapsedTime = 0;
}

void FillImageEffectHandler::Update() {
    elapsedTime += Frame::Get().Step();
    // With a duration of 4 the image is a quarter full after one second, and it stays full after
    // the fourth. A duration of 0 or less fills it at once instead of dividing by it.
    if (fillImage) fillImage->fill = duration > 0 ? Clamp01(elapsedTime / duration) : 1;
}

// Nothing is to be seen around what went with its window.
static bool IsOfClosedWindow(const SceneObject& control) {
    // Climbs past elements that have no Info or are showing, so a closed window further out counts
    // even when a nearer one is open.
    const auto* element = control.GetHereOrAbove<UIElementBase>();
    while (element && !(element->Info() && !element->IsShowing())) element = element->Owner().GetAbove<UIElementBase>();
    return element != nullptr;
}

void FitRectTransformEffectHandler::OnPlay(const IContext& context) {
    const SceneObject* control = context.Get<SceneObject>();
    if (!control || !control->Rect() || IsOfClosedWindow(*control)) return;
    RectTransform& rect = Owner().MakeRect();
    // With another pivot, the same size and position would cover a different area.
    rect.pivot = control->Rect()->pivot;
    rect.SetSize(control->Rect()->Size());
    Owner().SetPosition(control->Position());
}

namespace {

// Finds where an effect has words, with what belongs to them. Gives nothing if it has none.
std::optional<Rect> WrittenOn(const SceneObject& effect) {
    // Starts inside out, so that the first rectangle sets all four sides.
    Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    bool hasWords = false;
    for (const Graphic* graphic : effect.GetAllHereAndBelow<Graphic>()) {
        Rect own = graphic->Owner().Rect()->WorldRect();
        if (const Label* label = As<const Label>(graphic)) {
            if (label->Text().empty()) continue;
            hasWords = true;
            // A label's rectangle can be far wider than its text. Centred text of width 80 in a
            // rectangle from 0 to 200 counts as 60 to 140. The new x needs the old centre, so the
            // width is replaced last.
            const float width = std::min(own.width, label->PreferredSize().x * label->Owner().WorldScale().x);
            if (label->align == Align::Center) own.x = own.Center().x - width / 2;
            own.width = width;
        }
        low = {std::min(low.x, own.x), std::min(low.y, own.y)};
        high = {std::max(high.x, own.Right()), std::max(high.y, own.Top())};
    }
    // Graphics without words widen the area but don't make one on their own.
    if (!hasWords) return {};
    return Rect{low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace

// Looks for room once per play. By now the OnPlay of other handlers on this effect has run, so a
// text that one of them sets is measured whatever their order.
void StepAsideEffectHandler::LateUpdate() {
    if (!std::exchange(isNew, false)) return;
    const SceneObject* all = Owner().Parent();
    const std::optional<Rect> own = WrittenOn(Owner());
    if (!all || !own) return;
    // Siblings that come later subtract this from the same measure to learn how far this one has
    // risen.
    begins = own->y - Owner().Position().y;
    std::vector<Rect> taken;
    for (size_t i = 0; i < all->ChildCount(); ++i) {
        const SceneObject& other = all->Child(i);
        if (&other == &Owner() || !other.IsActiveSelf() || other.LocalScale().x == 0) continue;
        std::optional<Rect> written = WrittenOn(other);
        // Places are sought only upwards and downwards, so what lies wholly to the left or right
        // can't be in the way.
        if (!written || written->Right() < own->x || written->x > own->Right()) continue;
        // One that rises as well is slower by now: this one would catch up with it if it began above where that did.
        const auto* riser = other.Get<StepAsideEffectHandler>();
        // How far the taken space is extended downwards. Words that stay put block the full rise
        // below them: at 300 to 340 with a rise of 110 they take 190 to 340. A new riser sets out
        // together with this one and needs nothing more; its `begins` isn't set for this play yet
        // and must not be read. One whose words were 10 above its place and are now 40 above has
        // risen 30, and blocks down to where it began.
        const float way = !riser         ? rise * Owner().WorldScale().y
                          : riser->isNew ? 0
                                         : std::max(written->y - other.Position().y - riser->begins, 0.0f);
        written->y -= way;
        written->height += way;
        taken.push_back(*written);
    }
    const auto isFree = [&](float lift) {
        const Rect there{own->x, own->y + lift, own->width, own->height};
        return std::ranges::none_of(taken, [&](const Rect& one) { return one.Overlaps(there); });
    };
    // As near as there is room.
    std::optional<float> best;
    // Only a strictly shorter way replaces the best, so of two equal ones the first stays.
    const auto consider = [&](float lift) {
        if ((!best || std::abs(lift) < std::abs(*best)) && isFree(lift)) best = lift;
    };
    // Tried first, since nothing is nearer than not moving.
    consider(0);
    for (const Rect& one : taken) {
        // The nearest free place borders on something taken, so just above and just below each one
        // are enough to try, with a gap of 1. For words at 100 to 120 and a taken 90 to 130 these
        // are 31 and -31, and up wins as the first.
        consider(one.Top() - own->y + 1);
        consider(one.y - own->Top() - 1);
    }
    // The limit below is one and a half rises: 165 for a rise of 110 at scale 1. Having found no
    // place at all counts as too far.
    auto* effect = Owner().Get<CanvasEffect>();
    if (!effect) return;
    // Far from where it was made it would only be in the way.
    if (best && std::abs(*best) <= 1.5f * rise * Owner().WorldScale().y) effect->StepAside({0, *best});
    else effect->Release();
}

void SimpleTextVisualEffectHandler::OnPlay(const IContext& context) {
    if (text) text->SetText(context.Get<std::string>(property));
}

void TweenConstructorEffectHandler::OnPlay(const IContext& context) {
    tween = tweenConstructor.GetTween(&context);
    if (releaseEffectOnTweenCompleted) {
        // Set before Play, so that even a tween that ends at once releases the effect. The effect
        // may sit on an object above this one.
        tween.OnComplete([this] {
            if (auto* effect = Owner().GetHereOrAbove<VisualEffect>()) effect->Release();
        });
    }
    tween.Play(UntilDestroyed());
}

void MoveByWaypointsEffect::Play() {
    // Set before the checks below: a Play that finds too few places also needs a Stop before the
    // next can try again.
    if (std::exchange(isPlaying, true)) return;
    std::vector<Vector3> places;
    for (const auto& waypoint : waypoints) {
        // Places are read once, so waypoints that move later count only from the next Play.
        if (waypoint) places.push_back(waypoint->Position());
    }
    if (places.size() < 2) return;
    visualEffect = effect.GetGameObjectSync(InstantiationInfo::At(*waypoints.front(), &Owner()));
    if (!visualEffect) return;
    visualEffect->SetPosition(places.front());
    // Closes the round: two places give the way there and the way back, and each loop starts where
    // the last one ended.
    places.push_back(places.front());
    Sequence round;
    for (size_t i = 1; i < places.size(); ++i) {
        // Legs take time by their length, which keeps the pace even: 6 units at speed 2 take 3
        // seconds. The speed must be above 0.
        const float seconds = Distance(places[i - 1], places[i]) / speed;
        round.Append(MoveTo(visualEffect, places[i], seconds).SetEase(Ease::Linear));
    }
    tweener = round.SetEase(Ease::Linear).SetLoops(Endless);
    tweener.Play(UntilDestroyed());
}

// May be called repeatedly, and also runs on destruction. The tween is killed before the object it
// moves is released.
void MoveByWaypointsEffect::Stop() {
    if (!std::exchange(isPlaying, false)) return;
    tweener.Kill();
    effect.Release(visualEffect.Get());
    visualEffect = nullptr;
}

// ---- fields ----

void BoundsVolumeEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(gameObjectProperty, source, burst1StarsPerVolume, burst2StarsPerVolume, minParticles);
}
void ParticlesShapeEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(gameObjectProperty, particles, findAllMeshesInHierarchy, projectOntoBottom, scaleFactor, shape);
}
void ParticlesTextureSheetSpriteEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(particles, spriteGetter);
}
void MagnetParticlesEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(magnetParticles, targetGetter);
}
void FillImageEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(property, fillImage);
}
void SetSiblingIndexEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(index);
}
void StepAsideEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(rise);
}
void SimpleTextVisualEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(property, text);
}
void TweenConstructorEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(tweenConstructor, releaseEffectOnTweenCompleted);
}
void MoveByWaypointsEffect::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(waypoints, speed, effect);
    // Either action may come twice in a row, as isPlaying makes the second do nothing.
    fields.AddAction("Play", [this] { Play(); });
    fields.AddAction("Stop", [this] { Stop(); });
}

// A new behaviour of this library needs its line here before content can name it.
void RegisterPresentation(Types& types) {
    types.Add<TargetImage>();
    types.Add<DecorPreview>();
    types.Add<PreviewCameraSnapshotBehaviour>();
    types.Add<DecorPreviewController>();
    types.Add<Animator>();
    types.Add<AnimationsCallbackReceiver>();
    types.Add<AnimationStateEvents>();
    types.Add<IntRandomizer>();
    types.Add<FloatRandomizer>();

    types.Add<WorldEffect>();
    types.Add<CanvasEffect>();
    types.Add<OverlayEffect>();
    types.Add<MasterObject>();
    types.Add<WorldEffectMessageReactor>();
    types.Add<CanvasEffectMessageReactor>();
    types.Add<OverlayEffectMessageReactor>();
    types.Add<EffectClickHandler>();
    types.Add<CanvasSign>();

    types.Add<BoundsVolumeEffectHandler>();
    types.Add<ParticlesShapeEffectHandler>();
    types.Add<ParticlesTextureSheetSpriteEffectHandler>();
    types.Add<MagnetParticlesEffectHandler>();
    types.Add<FillImageEffectHandler>();
    types.Add<FitRectTransformEffectHandler>();
    types.Add<SetSiblingIndexEffectHandler>();
    types.Add<StepAsideEffectHandler>();
    types.Add<SimpleTextVisualEffectHandler>();
    types.Add<TweenConstructorEffectHandler>();
    types.Add<MoveByWaypointsEffect>();
    types.Add<MagnetParticles>();
    types.Add<MagnetParticlesTarget>();

    types.Add<TweenConstructorBehaviour>();
    types.Add<AnchoredPositionTweenComponent>();
    types.Add<AnchorsTweenComponent>();
    types.Add<CanvasGroupTweenComponent>();
    types.Add<FillImageTweenComponent>();
    types.Add<GraphicColorTweenComponent>();
    types.Add<LocalPositionsTweenComponent>();
    types.Add<LocalPositionTweenComponent>();
    types.Add<RectTransformOffsetTweenComponent>();
    types.Add<LocalRotationTweenComponent>();
    types.Add<MovePositionTweenComponent>();
    types.Add<ScaleTweenComponent>();
    types.Add<SizeTweenComponent>();
    types.Add<MessageSenderTweenComponent>();
    types.Add<WaitForAnyClickTweenHandler>();

    types.Add<CameraToggleShowHideHandler>();
    types.Add<RestoreZoomHideHandler>();
    types.Add<TweenConstructorShowHideHandler>();

    types.Add<AudioClipEffectHandler>();
    types.Add<PlayAudioClipTweenHandler>();
    types.Add<AudioClipShowHideHandler>();
    types.Add<ControlSounds>();
    types.Add<PlayAudioClipOnClick>();
    types.Add<AudioClipManualPlay>();
    types.Add<AudioSourceVolumeZoomReactor>();
    types.Add<AudioSourceVolumeUIReactor>();
    types.Add<BackgroundMusicScreenReactor>();
    types.Add<BackgroundMusicZoomReactor>();

    types.Add<MoveOnPath>();
    types.Add<ParticleCameraData>();
    types.Add<SpinBehaviour>();
    types.Add<FadeGraphicsBehaviour>();
    types.Add<SkeletalAnimationEventReactor>();
}

}  // namespace dawn
