/*
 * Turns what content says of an effect into a playing scene object, keeps it in place and gives it
 * back. A request passes the checks in IsToBeShown, waits for its instance, is linked to a master
 * and then plays. From there LateUpdate places it in each frame and releases it when its time is
 * over or its target is gone. Play, End and Release share isPlaying, so a repeated call to one of
 * them changes nothing.
 */
#include "framework/presentation/Effects.h"

#include <utility>

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/frame/Frame.h"
#include "engine/random/Random.h"
#include "engine/scene/RectTransform.h"
#include "framework/camera/CameraController.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/presentation/EffectsManager.h"
#include "framework/ui/TakenPlaces.h"

namespace dawn {

// ---- playing ----

void VisualEffect::Play(const EffectInfo& how, const GameObjectSource& from, const EffectTarget& at,
                        const IContext& context) {
    // An effect that plays already keeps its info, target and elapsed time; the new ones are
    // dropped.
    if (std::exchange(isPlaying, true)) return;
    info = how;
    source = from;
    target = at;
    elapsedTime = 0;
    handlers.clear();
    for (VisualEffectHandler* handler : Owner().GetAllHereAndBelow<VisualEffectHandler>(true)) {
        handlers.emplace_back(handler);
    }
    // Goes through a copy, because a handler may release the effect in OnPlay, and End then
    // empties the list that would be walked here.
    for (const auto& handler : std::vector(handlers)) {
        if (handler) Guarded("effect", [&] { handler->OnPlay(context); });
    }
    // Released by one of its handlers: the object has gone back to its source and mustn't be
    // placed or switched on. Otherwise it is placed first, so it is in position by the time it is
    // switched on.
    if (!isPlaying) return;
    Place(true);
    Owner().SetActive(true);
}

// Release and OnDestroy both come through here. The flag falls before the handlers are told, so an
// OnRelease that calls Release again finds nothing to do.
void VisualEffect::End() {
    if (!std::exchange(isPlaying, false)) return;
    for (const auto& handler : std::exchange(handlers, {})) {
        if (handler) Guarded("effect", [&] { handler->OnRelease(); });
    }
    target = nullptr;
    if (master) master->RemoveLinkedObject(*this);
    master = nullptr;
}

void VisualEffect::Release() {
    if (!isPlaying) return;
    End();
    // The source is moved out first, so the call doesn't lean on this effect's own fields while
    // its object is given back.
    std::exchange(source, {}).Release(&Owner());
}

void VisualEffect::LateUpdate() {
    if (!isPlaying) return;
    elapsedTime += Frame::Get().Step();
    // With a releaseAfter of 2 it goes in the first frame in which more than 2 seconds have
    // passed. Manual ones ignore the time.
    const bool isOver = info.releaseStrategy == ReleaseStrategy::Auto && elapsedTime > info.releaseAfter;
    // One that follows has nowhere to go without its target.
    const bool isLost = info.positionMode != PositionMode::LeaveItBe && target.IsGone();
    if (isOver || isLost) return Release();
    Place(false);
}

void WorldEffect::Place(bool atStart) {
    SceneObject& object = Owner();
    switch (info.positionMode) {
        case PositionMode::LeaveItBe:
            if (atStart) object.SetPosition(target.Position() + offset);
            return;
        case PositionMode::SnapToTarget:
            object.SetPosition(target.Position() + offset);
            if (atStart) object.SetRotation({});
            return;
        case PositionMode::ParentToTarget:
            // The offset is added once only: PlaceOf has made the object a child of its target,
            // which carries it along from then on.
            if (atStart) object.SetPosition(object.Position() + offset);
            return;
        case PositionMode::AlignWithCamera: {
            const ICameraController* camera = ServicesRegistry::Get<ICameraController>();
            const Vector3 from = target.Position();
            // Steps from the target towards the camera: with the target at 0, the camera at z -10
            // and a distance of 2, the effect hovers at z -2, plus the offset.
            const Vector3 way = camera ? camera->Camera().Owner().Position() - from : Vector3{};
            object.SetPosition(from + way.Normalized() * info.distanceFromTarget + offset);
            return;
        }
    }
}

// The area of a sign, which is as large as its picture.
static Rect AreaOfSign(const SceneObject& effect) {
    // Goes down through first children to the one with a Graphic, since a holder without a picture
    // may have another size. It stops at an object without children or whose first child has no
    // rect. The effect itself must have a rect.
    const SceneObject* sign = &effect;
    while (sign->ChildCount() > 0 && !sign->Get<Graphic>() && sign->Child(0).Rect()) sign = &sign->Child(0);
    return sign->Rect()->WorldRect();
}

// Whole between the view's sides, or not at all: false for one whose place isn't in view, or hidden by a window.
static bool StepBetweenSides(SceneObject& effect) {
    const Rect free = Screen::Get().FreeArea();
    RectTransform& rect = *effect.Rect();
    const Rect sign = AreaOfSign(effect);
    const float at = rect.WorldRect().Center().x;
    // A sign whose middle is outside is left where it is, and is to be hidden only if part of it
    // still reaches into the free area.
    if (at < free.x || at > free.Right()) return !sign.Overlaps(free);
    // Moves by as much as sticks out: with a free area from 0 to 100 and a sign from 90 to 110,
    // the shift is -10. It doesn't add up over the frames, as Place sets anchoredPosition anew
    // before each call.
    rect.anchoredPosition.x += std::min(0.0f, free.Right() - sign.Right()) + std::max(0.0f, free.x - sign.x);
    return true;
}

// Moves the rect at once and also remembers the sum, because Place puts a following effect back to
// aside in every frame.
void CanvasEffect::StepAside(Vector2 way) {
    aside = aside + way;
    Owner().MakeRect().anchoredPosition += way;
}

void CanvasEffect::Place(bool atStart) {
    if (atStart) aside = {};
    const ICameraController* city = ServicesRegistry::Get<ICameraController>();
    if (!city) return;
    const Camera* camera = EffectsManager::SeenThrough();
    // Behind a screen that covers everything, it has nothing to be over.
    if (!camera && !atStart) return Owner().SetLocalScale({});
    // At its start it is placed by the city's camera even if that rests, so an effect that stays
    // where it began still gets its anchors.
    if (!camera) camera = &city->Camera();
    const Vector3 place = camera->WorldToViewport(target.Position() + offset);
    if (atStart || info.positionMode != PositionMode::LeaveItBe) {
        RectTransform& rect = Owner().MakeRect();
        // Both anchors on one point pin the rect to that place of the view, and anchoredPosition
        // counts from there.
        rect.anchorMin = rect.anchorMax = place.XY();
        rect.anchoredPosition = aside;
    }
    const float zoom = std::max(camera->HalfHeightAt(place.z), 0.1f);
    // With a reference of 30 and a zoom of 60 the scale is 0.5; the old way with a factor of 0.5
    // makes that (0.5 - 1) * 0.5 + 1 = 0.75. Curve mode without a curve keeps the plain 0.5.
    float scale = scaleMode == EffectScaleMode::Constant ? 1 : referenceOrthographicSize / zoom;
    if (scaleMode == EffectScaleMode::OldWay) scale = (scale - 1) * Clamp01(scaleFactor) + 1;
    if (scaleMode == EffectScaleMode::Curve && scaleCurve) scale = scaleCurve->curve.At(zoom);
    Owner().SetLocalScale({scale, scale, scale});
    if (atStart || scale <= 0) return;
    const bool isWhole = info.positionMode == PositionMode::LeaveItBe || StepBetweenSides(Owner());
    // Hidden by its scale and not switched off. The next frame gives it its size back before
    // measuring, so it shows again once there is room.
    if (!isWhole || LiesUnderControls(AreaOfSign(Owner()), &Owner())) Owner().SetLocalScale({});
}

// ---- showing ----

namespace {

bool IsToBeShown(const EffectInfo& info, const EffectTarget& target) {
    if (!EffectsManager::Get().IsInitialized()) return false;
    // A chance of 1 needs no draw; with 0.25, a draw above 0.25 shows nothing.
    if (info.chance < 1 && Random::Engine().Float() > info.chance) return false;
    const ICameraController* camera = ServicesRegistry::Get<ICameraController>();
    return !info.showOnlyIfVisible || !camera || camera->PositionIsVisible(target.Position());
}

GameObjectSource::Place PlaceOf(const WorldEffectInfo& info, const EffectTarget& target) {
    InstantiationInfo place{.position = target.Position(), .root = EffectsManager::Get().WorldRoot()};
    if (!target.object) return place;
    const PositionMode mode = info.positionMode;
    // In both modes the effect becomes a child of its target; in the others it lies under the
    // world root.
    if (mode == PositionMode::ParentToTarget || mode == PositionMode::AlignWithCamera) place.root = target.object;
    const bool turns = !info.ignoreTargetRotation && mode != PositionMode::SnapToTarget;
    if (turns) place.rotation = target.object->Rotation();
    return place;
}
GameObjectSource::Place PlaceOf(const CanvasEffectInfo&, const EffectTarget&) {
    return EffectsManager::Get().ScreenSpaceEffectsRoot();
}
GameObjectSource::Place PlaceOf(const OverlayEffectInfo&, const EffectTarget& target) {
    if (target.object && target.object->Rect()) return target.object;
    InstantiationInfo place{.position = target.Position(), .root = EffectsManager::Get().OverlayEffectsRoot()};
    // Something in the world: where the player sees it.
    const ICameraController* camera = ServicesRegistry::Get<ICameraController>();
    // Only a target object is converted to the screen. A bare position is taken as it stands.
    if (target.object && camera) {
        const Vector2 seen = Screen::Get().FromPixel(camera->Camera().WorldToScreen(place.position).XY());
        place.position = {seen.x, seen.y, 0};
    }
    return place;
}

// It needs what it uses for itself: whoever asked may be gone when the template is there.
template <class E>
Task<Handle<E>> Make(EffectInfoOf<E> info, EffectTarget target, EffectContext context, Handle<SceneObject> master,
                     CancellationToken cancel) {
    if (!IsToBeShown(info, target)) co_return nullptr;
    // Settled before the wait, so an effect that loads while the game mode ends isn't linked to
    // the master of the next one.
    if (!master) master = EffectsManager::Get().MasterOfPlace();
    const Handle<E> effect = co_await info.source.GetComponentAsync(PlaceOf(info, target), cancel);
    if (!effect) co_return nullptr;
    // Looks again after the wait, when target or master may be gone. The master is tested before
    // it is dereferenced, and one that is switched off refuses the link. The instance then goes
    // back to its source, as nobody else holds it.
    if (target.IsGone() || !master || !EffectsManager::SetMasterObject(*master, *effect)) {
        info.source.Release(effect.Get());
        co_return nullptr;
    }
    if (std::is_same_v<E, OverlayEffect> && info.reparentAfterInstantiation) {
        effect->Owner().SetParent(EffectsManager::Get().OverlayEffectsRoot());
    }
    // A handler may release the effect within Play, so the one returned isn't sure to be playing.
    effect->Play(info, info.source, target, *context);
    co_return effect;
}

// Show drops its task, so there is no caller to take an exception; it is caught and logged here.
template <class E>
Task<> Logged(Task<Handle<E>> showing) {
    try {
        co_await showing;
    } catch (...) {
        LogCurrentException("effect");
    }
}

}  // namespace

template <class E>
Task<Handle<E>> EffectInfoOf<E>::ShowAsync(EffectTarget target, EffectContext context, Handle<SceneObject> master,
                                           CancellationToken cancel) const {
    return Make(*this, std::move(target), std::move(context), std::move(master), std::move(cancel));
}
template <class E>
void EffectInfoOf<E>::Show(EffectTarget target, EffectContext context, Handle<SceneObject> master) const {
    (void)Logged(ShowAsync(std::move(target), std::move(context), std::move(master)));
}
template <class E>
void EffectInfoOf<E>::Describe(Fields& fields) {
    FIELDS(source);
    EffectInfo::Describe(fields);
}
// The templates are defined in this source file, so others can link only to the kinds named here.
// A new kind needs its line, and a PlaceOf that takes its info.
template struct EffectInfoOf<WorldEffect>;
template struct EffectInfoOf<CanvasEffect>;
template struct EffectInfoOf<OverlayEffect>;

// ---- fields ----

void EffectInfo::Describe(Fields& fields) {
    FIELDS(releaseStrategy, releaseAfter, positionMode, distanceFromTarget, ignoreTargetRotation,
           reparentAfterInstantiation, showOnlyIfVisible);
    FIELD(chance, Between(0, 1));
}

void WorldEffect::Describe(Fields& fields) {
    VisualEffect::Describe(fields);
    FIELDS(offset);
}
void CanvasEffect::Describe(Fields& fields) {
    VisualEffect::Describe(fields);
    FIELDS(offset, scaleMode, referenceOrthographicSize, scaleFactor, scaleCurve);
}

}  // namespace dawn
