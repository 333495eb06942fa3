/*
 * Builds the picture of a board thing from layered images and animates it. Create puts the layers
 * together and ends in Refresh, which later calls use to bring the timer, the marks and the
 * counter in line with the element. On the object itself moveTween owns the position and
 * effectsTween the scale, so a thing can travel and beat at once, while a new move or effect
 * replaces the last of its kind. Whether a thing is locked is kept in the icon's colour alone:
 * SetState writes it and IsLocked reads it.
 */
#include "game/screens/merge/MergeElementBehaviour.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/ImageEffect.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/motion/SceneTweens.h"
#include "engine/random/Random.h"

namespace dawn {

namespace {

constexpr float MoveDuration = 0.2f, CurveMoveDuration = 0.4f, CurveMoveCoef = 0.35f;
constexpr float DragSpeed = 28;  // a second

Image& AddImage(const char* name, SceneObject& parent, std::string_view look, float size, Vector2 at = {}) {
    SceneObject& object = SceneObject::Create(name, &parent);
    Image& image = object.Add<Image>();
    if (!look.empty()) Widgets::SetLook(object, look);
    object.MakeRect().sizeDelta = {size, size};
    object.Rect()->anchoredPosition = at;
    return image;
}

}  // namespace

MergeElementBehaviour& MergeElementBehaviour::Create(SceneObject& board, ElementPtr element, float size) {
    const ElementModel& model = element->Model();
    SceneObject& object = SceneObject::Create("element", &board);
    object.MakeRect().sizeDelta = {size, size};
    object.Add<CanvasGroup>();
    return object.Add<MergeElementBehaviour>([&](MergeElementBehaviour& view) {
        view.element = std::move(element);
        const bool isBubble = view.element->Type() == ElementType::Bubble;
        const bool isSource = view.element->Type() == ElementType::Spawner;
        if (isSource) AddImage("plate", object, "MergeSource", size * 0.92f).color = model.Group().Config().color;
        // With a size of 100 a bubble's icon is 56 wide inside its shell of 92, a spawner's is 70
        // on its plate of 92, and other icons are 76.
        view.icon = &AddImage("icon", object, "", size * (isBubble ? 0.56f : isSource ? 0.7f : 0.76f));
        view.iconLoader.image = view.icon.Get();
        view.iconLoader.LoadImmediate(model.BoardIconSource());
        if (isBubble) {
            view.shell = &AddImage("shell", object, "MergeBubble", size * 0.92f);
            // Icon and shell get the same tween and so float together. It moves the children,
            // which leaves the object's own position to moveTween.
            for (const auto& floating : {view.icon, view.shell}) {
                RectTo(&floating->Owner(), &RectTransform::anchoredPosition, {0, size * 0.06f}, 1.4f)
                    .SetEase(Ease::InOutSine)
                    .SetLoops(Endless, LoopMode::BackAndForth)
                    .Play(floating->UntilDestroyed());
            }
        }
        // Arc and glass are children of the ring, so Refresh hides the three with one call.
        if (As<ITimerElement>(view.element.get())) {
            view.timerRing = &AddImage("timer", object, "", size * 0.4f, {size * 0.28f, size * 0.28f});
            view.timerRing->sprite = Assets::Get().Find<Sprite>("MergeTimer");
            SceneObject& ring = view.timerRing->Owner();
            view.timerArc = &AddImage("arc", ring, "", size * 0.36f);
            view.timerArc->sprite = Assets::Get().Find<Sprite>("MergeTimerArc");
            view.timerArc->way = FillWay::Around;
            AddImage("glass", ring, "", size * 0.2f).sprite = Assets::Get().Find<Sprite>("⏳");
            if (!isBubble) {
                view.readyMark = &AddImage("ready", object, "", size * 0.36f, {size * 0.3f, size * 0.3f});
                view.readyMark->sprite = Assets::Get().Find<Sprite>("MergeReady");
                ScaleTo(&view.readyMark->Owner(), 1.15f, 0.8f)
                    .SetEase(Ease::InOutSine)
                    .SetLoops(Endless, LoopMode::BackAndForth)
                    .Play(view.UntilDestroyed());
            }
        }
        view.goalMark = &AddImage("goal", object, "", size * 0.34f, {size * 0.3f, -size * 0.3f});
        view.goalMark->sprite = Assets::Get().Find<Sprite>("✅");
        if (As<ContainerModelInstance>(view.element.get())) {
            SceneObject& number = SceneObject::Create("counter", &object);
            view.counter = &number.Add<Label>();
            Widgets::SetLetters(*view.counter, "ValueText");
            number.MakeRect().sizeDelta = {size * 0.5f, size * 0.36f};
            number.Rect()->anchoredPosition = {-size * 0.26f, -size * 0.3f};
        }
        // Has to come last: Refresh uses goalMark without a check, and for timed things and
        // containers also the ring and the counter made above.
        view.Refresh();
    });
}

void RandomSpriteSwitcher::OnWake() {
    Owner().Get<Image>()->sprite =
        sprites[static_cast<size_t>(Random::Engine().Int(0, static_cast<int>(sprites.size())))];
}

void MergeVisitor::OnPointerClick(PointerEvent&) {
    // A tap during a hop is dropped. Otherwise the next hop would take a point in mid-air for its
    // ground, and the visitor would drift upwards.
    if (hop.IsPlaying()) return;
    hopSound.Play();
    hop = RectTo(&Owner(), &RectTransform::anchoredPosition, Owner().Rect()->anchoredPosition + Vector2{0, 34}, 0.13f)
              .SetEase(Ease::OutQuad)
              .SetLoops(4, LoopMode::BackAndForth);
    hop.Play(UntilDestroyed());
}

void MergeVisitor::Describe(Fields& fields) {
    RandomSpriteSwitcher::Describe(fields);
    FIELDS(hopSound);
}

// ---- looks ----

void MergeElementBehaviour::Refresh() {
    if (const auto* timed = As<ITimerElement>(element.get())) {
        const bool isResting = !timed->TimerExpired();
        timerRing->Owner().SetActive(isResting);
        if (isResting) timerArc->fill = std::clamp(timed->Timer()->Progress(), 0.0f, 1.0f);
        // Only the alpha may change here, since IsLocked reads the red of the same colour.
        if (!shell) icon->color = icon->color.WithAlpha(isResting ? 0.6f : 1);
        if (readyMark) readyMark->Owner().SetActive(!isResting && !IsLocked());
    }
    if (const auto* container = As<ContainerModelInstance>(element.get()))
        counter->SetText(std::to_string(container->InteractionsLeft()));
    goalMark->Owner().SetActive(!isDragging && !shell && Model().IsGoalTarget() && !IsLocked());
}

void MergeElementBehaviour::SetState(bool isLocked) {
    Owner().SetName(Format("{0}{1} {2}", isLocked ? "locked " : "", Model().Group().ID(), Model().Grade()));
    // The colour is set before Refresh, which asks IsLocked: a red of 0.5 means locked, 1 means
    // free. This also puts the alpha back to 1, and Refresh then dims a resting thing again.
    icon->color = isLocked ? Color{0.5f, 0.5f, 0.5f, 1} : Color::White();
    Refresh();
}

// Finishes the running effect and puts the scale back to 1 before the next one starts, so that
// effects don't build on each other's half-done scale.
void MergeElementBehaviour::Beat(const Tween& tween) {
    effectsTween.Complete();
    Owner().SetLocalScale({1, 1, 1});
    effectsTween = tween;
    effectsTween.Play(UntilDestroyed());
}

void MergeElementBehaviour::ShowOutline() {
    // Dragging and waiting for a merge share one outline, so it goes away only when both flags are
    // down.
    icon->Owner().GetOrAdd<ImageEffect>().mode =
        isDragging || isMerging ? ImageEffectMode::Outline : ImageEffectMode::None;
}

void MergeElementBehaviour::ShowMergePossibility(bool value) {
    // A repeated call with the same value changes nothing, so the beat isn't restarted. A bubble
    // returns before the flag is touched.
    if (shell || std::exchange(isMerging, value) == value) return;
    ShowOutline();
    if (value) Beat(ScaleTo(&Owner(), 1.14f, 0.28f).SetEase(Ease::InOutSine).SetLoops(Endless, LoopMode::BackAndForth));
    else Beat(ScaleTo(&Owner(), 1, 0.1f));
}

void MergeElementBehaviour::ShowDragEffect(bool value) {
    if (std::exchange(isDragging, value) == value) return;
    ShowOutline();
    // What lies below it must be found.
    Owner().Get<CanvasGroup>()->blocksTaps = !value;
    if (value) Owner().MoveToFront();
    Refresh();
}

void MergeElementBehaviour::ShowInteraction() { Beat(PunchScale(&Owner(), {0.12f, 0.12f, 0}, 0.3f, 6)); }

void MergeElementBehaviour::ShowSpawnEffect() {
    // Beat comes first because it sets the scale to 1. The small starting scale would be lost if
    // it were set before.
    Beat(ScaleTo(&Owner(), 1, 0.3f).SetEase(Ease::OutBack, 2.2f));
    Owner().SetLocalScale({0.2f, 0.2f, 1});
}

void MergeElementBehaviour::ShowDestroyEffect() {
    // Taps are let through at once, though the object lives until it has shrunk. The caller must
    // not use the view after that.
    Owner().Get<CanvasGroup>()->blocksTaps = false;
    Beat(ScaleTo(&Owner(), 0, 0.2f).SetEase(Ease::InBack).OnComplete([this] { Destroy(&Owner()); }));
}

// ---- moves ----

void MergeElementBehaviour::Put(Vector2 position) {
    moveTween.Kill();
    Owner().Rect()->anchoredPosition = position;
}

void MergeElementBehaviour::MoveTo(Vector2 position) {
    moveTween.Kill();
    moveTween = RectTo(&Owner(), &RectTransform::anchoredPosition, position, MoveDuration).SetEase(Ease::OutCubic);
    moveTween.Play(UntilDestroyed());
}

void MergeElementBehaviour::CurveMoveTo(Vector2 position, Callback<void()> onFinish) {
    moveTween.Kill();
    Owner().MoveToFront();
    const Vector2 start = Position();
    // At half time the curve is halfway between the middle of the straight line and this point,
    // hence the factor 2. Over a distance of 200 this point lies 140 above the middle, and the
    // thing passes 70 above it, which is 0.35 of the distance.
    const Vector2 top = (start + position) / 2 + Vector2{0, Distance(start, position) * CurveMoveCoef * 2};
    // Both functions of the tween need this value after the call has returned, so they share it on
    // the heap.
    auto way = std::make_shared<float>(0.0f);
    moveTween = To([way] { return *way; },
                   [this, way, start, top, position](float t) {
                       *way = t;
                       Owner().Rect()->anchoredPosition =
                           start * ((1 - t) * (1 - t)) + top * (2 * t * (1 - t)) + position * (t * t);
                   },
                   1, CurveMoveDuration)
                    .SetEase(Ease::OutQuad);
    if (onFinish) moveTween.OnEnded(std::move(onFinish));
    moveTween.Play(UntilDestroyed());
}

void MergeElementBehaviour::Follow(Vector2 finger) {
    moveTween.Kill();
    // Covers a share of the way that is left, so the thing slows down near the finger. At 60
    // frames a second the share is 28 / 60, about 0.47.
    Owner().Rect()->anchoredPosition = Lerp(Position(), finger, Frame::Get().UnscaledStep() * DragSpeed);
}

}  // namespace dawn
