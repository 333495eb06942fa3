/*
 * Turns the steps that designers set up into tweens within one sequence. When the sequence is
 * built, HandleSequence of a step leaves quietly if its target is missing, has the start value set
 * at the front of the sequence, and hands its tween to Add, or a small sequence of several tweens
 * to Place, along with the step and its start time. The callbacks run much later, when the
 * sequence plays, so they hold copies and handles and test those again. Two handlers at the end
 * move nothing: one sends a message, the other holds the sequence until a press. OnFastForward
 * brings about the end state directly, without the tween.
 */
#include "framework/presentation/TweenComponents.h"

#include "engine/base/Fields.h"
#include "engine/input/Input.h"
#include "engine/motion/SceneTweens.h"

namespace dawn {

namespace {

// `apply` sets the start value of a target that is still there.
template <class T, class Value, class Apply>
void StartWith(const std::optional<Value>& start, const Handle<T>& target, Sequence& sequence, Apply apply) {
    // Without a start value nothing is added, and the tween sets out from whatever the target has
    // by then.
    if (!start) return;
    // Goes to the front of the whole sequence and not to the step's own place, so the target
    // doesn't show its old state while earlier steps play.
    sequence.PrependCallback([target, start = *start, apply] {
        if (target) apply(*target, start);
    });
}

// Moves a member of a behaviour, or of what a handle points to.
template <class T, class Value>
Tween MemberTo(const Handle<T>& target, Value T::* member, Value end, float seconds) {
    // Reads and writes through the handle at every step of the tween. Once the target is gone it
    // reads a default value and writes nothing. With &Image::fill, an end of 1 and 0.5 seconds, it
    // fills an image in half a second.
    return To([target, member] { return target ? (*target).*member : Value{}; },
              [target, member](Value now) {
                  if (target) (*target).*member = now;
              },
              end, seconds)
        .SetTarget(target);
}

// Between 0.1 and 0.5, both included, the flags stay as they are: 1 switches them on, 0 off, and
// 0.3 leaves a group that reacts reacting.
void FollowAlpha(CanvasGroup& group, float alpha) {
    if (alpha > 0.5f) group.interactable = group.blocksTaps = true;
    if (alpha < 0.1f) group.interactable = group.blocksTaps = false;
}

}  // namespace

void AnchoredPositionTweenComponent::HandleSequence(Sequence& sequence, const SequenceStep& step, float startTime,
                                                    const IContext&) const {
    if (!target) return;
    StartWith(startPosition, target, sequence,
              [](SceneObject& object, Vector2 start) { object.MakeRect().anchoredPosition = start; });
    // The tween goes to Add without an ease, unlike those below that are bundled for Place and get
    // theirs one by one.
    Add(RectTo(target, &RectTransform::anchoredPosition, targetPosition, duration), sequence, step, startTime);
}

void AnchorsTweenComponent::HandleSequence(Sequence& sequence, const SequenceStep& step, float startTime,
                                           const IContext&) const {
    if (!target) return;
    StartWith(startAnchors, target, sequence, [](SceneObject& object, AnchorsInfo start) {
        object.MakeRect().anchorMin = start.anchorMin;
        object.MakeRect().anchorMax = start.anchorMax;
    });
    // Both corners have to move as one step, so they are bundled. Join lets the second tween run
    // beside the first, and the bundle lasts for one duration, not two. Appended singly, the
    // rectangle would first stretch and then follow.
    Sequence both;
    both.Append(RectTo(target, &RectTransform::anchorMin, targetAnchors.anchorMin, duration).SetEase(ease));
    both.Join(RectTo(target, &RectTransform::anchorMax, targetAnchors.anchorMax, duration).SetEase(ease));
    Place(both, sequence, step, startTime);
}

void RectTransformOffsetTweenComponent::HandleSequence(Sequence& sequence, const SequenceStep& step, float startTime,
                                                       const IContext&) const {
    if (!target) return;
    StartWith(startOffsets, target, sequence, [](SceneObject& object, OffsetsInfo start) {
        object.MakeRect().SetOffsetMin(start.offsetMin);
        object.MakeRect().SetOffsetMax(start.offsetMax);
    });
    // Bundled like the anchors above: both corners run at the same time and with the same ease, so
    // a rectangle whose offsets change by equal amounts keeps its size on the way.
    Sequence both;
    both.Append(OffsetMinTo(target, targetOffsets.offsetMin, duration).SetEase(ease));
    both.Join(OffsetMaxTo(target, targetOffsets.offsetMax, duration).SetEase(ease));
    Place(both, sequence, step, startTime);
}

void CanvasGroupTweenComponent::HandleSequence(Sequence& sequence, const SequenceStep& step, float startTime,
                                               const IContext&) const {
    if (!canvasGroup) return;
    StartWith(startAlpha, canvasGroup, sequence, [](CanvasGroup& group, float start) { group.alpha = start; });
    // Goes in before the fade, at the end of what the sequence holds so far. For a step that comes
    // after the others, the flags thus change as the fade begins: a group fading to 1 can be
    // tapped before it is fully there, and one fading to 0 stops reacting at once.
    sequence.AppendCallback([group = canvasGroup, alpha = targetAlpha] {
        if (group) FollowAlpha(*group, alpha);
    });
    Add(MemberTo(canvasGroup, &CanvasGroup::alpha, targetAlpha, duration), sequence, step, startTime);
}
void CanvasGroupTweenComponent::OnFastForward() const {
    // The callback's rule once more, for when the sequence isn't played through.
    if (canvasGroup) FollowAlpha(*canvasGroup, targetAlpha);
}

void FillImageTweenComponent::HandleSequence(Sequence& sequence, const SequenceStep& step, float startTime,
                                             const IContext&) const {
    if (!image) return;
    // An empty start makes StartWith do nothing, so `from` counts only without
    // startFromCurrentFill.
    const std::optional<float> start = startFromCurrentFill ? std::nullopt : std::optional(from);
    StartWith(start, image, sequence, [](Image& shown, float fill) { shown.fill = fill; });
    Add(MemberTo(image, &Image::fill, to, duration), sequence, step, startTime);
}
void FillImageTweenComponent::OnFastForward() const {
    // Sets the end value itself, since the tween that would have led there is passed over.
    if (image) image->fill = to;
}

void GraphicColorTweenComponent::HandleSequence(Sequence& sequence, const SequenceStep& step, float startTime,
                                                const IContext&) const {
    if (!graphic) return;
    StartWith(startColor, graphic, sequence, [](Graphic& shown, Color start) { shown.color = start; });
    Add(MemberTo(graphic, &Graphic::color, targetColor, duration), sequence, step, startTime);
}
void GraphicColorTweenComponent::OnFastForward() const {
    if (graphic) graphic->color = targetColor;
}

void LocalPositionsTweenComponent::HandleSequence(Sequence& sequence, const SequenceStep& step, float startTime,
                                                  const IContext&) const {
    Sequence all;
    // Part of the step's own sequence, unlike StartWith, so the objects jump to their starts only
    // when the step begins. It has to come before the moves, which set out from there.
    all.AppendCallback([moves = moves] {
        for (const Move& move : moves) {
            if (move.target) move.target->SetLocalPosition(move.start);
        }
    });
    // All are inserted at 0 and so run side by side: five moves of 0.3 seconds take 0.3 seconds,
    // not 1.5.
    for (const Move& move : moves) all.Insert(0, MoveLocalTo(move.target, move.finish, duration).SetEase(ease));
    Place(all, sequence, step, startTime);
}

void LocalPositionTweenComponent::HandleSequence(Sequence& sequence, const SequenceStep& step, float startTime,
                                                 const IContext&) const {
    if (!target) return;
    StartWith(startPosition, target, sequence,
              [](SceneObject& object, Vector3 start) { object.SetLocalPosition(start); });
    Add(MoveLocalTo(target, targetPosition, duration), sequence, step, startTime);
}

void LocalRotationTweenComponent::HandleSequence(Sequence& sequence, const SequenceStep& step, float startTime,
                                                 const IContext&) const {
    if (!target) return;
    StartWith(startRotation, target, sequence,
              [](SceneObject& object, Vector3 start) { object.SetLocalRotation(Quaternion::Euler(start)); });
    // The target is handed on as angles, not as a quaternion: from 0 to 720 about one axis gives
    // two full turns, which as a quaternion would look the same as none.
    Add(SpinLocalTo(target, targetRotation, duration), sequence, step, startTime);
}

// Moves along an arc in the world. Way and swing are both worked out from the share of the way
// done, and the swing is a sine that is 0 at both ends, so it starts where the object stands and
// arrives at `end` whatever the bow.
static Tween FlyTo(Handle<SceneObject> object, Vector3 end, float seconds, float bow) {
    auto put = [object, end, bow, start = std::optional<Vector3>()](float share) mutable {
        if (!object) return;
        // Taken at the first step of the tween and not when it is built, because start values and
        // earlier steps may move the object before. It is then kept, as the object's own position
        // changes with every call.
        if (!start) start = object->Position();
        const Vector3 way = end - *start;
        // The swing is at right angles to the way, in the x-y plane, and as long as the way there
        // times the bow. From (0, 0, 0) to (4, 0, 0) with a bow of 0.5, halfway is (2, 0, 0) plus
        // (0, 4, 0) * 0.5, that is (2, 2, 0). A negative bow swings to the other side.
        object->SetPosition(*start + way * share + Vector3{-way.y, way.x, 0} * (bow * Sin(Pi * share)));
    };
    // The tween counts the share from 0 to 1, not the position, which `put` works out.
    return To([] { return 0.0f; }, put, 1, seconds).SetTarget(object);
}

void MovePositionTweenComponent::HandleSequence(Sequence& sequence, const SequenceStep& step, float startTime,
                                                const IContext& context) const {
    if (!target) return;
    StartWith(startPosition, target, sequence,
              [](SceneObject& object, Vector3 start) { object.SetLocalPosition(start); });
    // Looked up while the sequence is built, and its position is copied then. If the destination
    // moves afterwards, the tween still goes to the old place.
    const SceneObject* destination = destinationGetter.GetContext(context);
    const Vector3 end = destination ? destination->Position() : startPosition.value_or(target->LocalPosition());
    Add(bow == 0 ? MoveTo(target, end, duration) : FlyTo(target, end, duration, bow), sequence, step, startTime);
}

void ScaleTweenComponent::HandleSequence(Sequence& sequence, const SequenceStep& step, float startTime,
                                         const IContext&) const {
    if (!target) return;
    StartWith(startScale, target, sequence, [](SceneObject& object, Vector3 start) { object.SetLocalScale(start); });
    Add(ScaleTo(target, targetScale, duration), sequence, step, startTime);
}

void SizeTweenComponent::HandleSequence(Sequence& sequence, const SequenceStep& step, float startTime,
                                        const IContext&) const {
    if (!target) return;
    StartWith(startSize, target, sequence,
              [](SceneObject& object, Vector2 start) { object.MakeRect().sizeDelta = start; });
    Add(RectTo(target, &RectTransform::sizeDelta, targetSize, duration), sequence, step, startTime);
}

void MessageSenderTweenComponent::HandleSequence(Sequence& sequence, const SequenceStep&, float,
                                                 const IContext&) const {
    // Makes a new message each time the sequence gets here. The modifier has to work on it before
    // it is sent, so that those who receive it find it filled in.
    sequence.AppendCallback([gate = gate, modifier = modifier] {
        EmptyContextMessage message;
        modifier.Modify(message);
        gate.Send(message);
    });
}

void WaitForAnyClickTweenHandler::HandleSequence(Sequence& sequence, const SequenceStep&, float,
                                                 const IContext&) const {
    // Shared, because the callback needs it long after this method has returned. It lives as long
    // as the callback, and with it ends the listening.
    auto waiting = std::make_shared<Lifetime>();
    // Holds the sequence weakly: the sequence owns this callback, and a strong hold would keep
    // both alive for ever.
    sequence.AppendCallback([whole = WeakTween(sequence), waiting] {
        // Time scale 0 halts the sequence, so it can't notice the press itself; the frame's update
        // does that instead.
        whole.Get().SetTimeScale(0);
        // Drops a listener left from an earlier run, if the sequence gets here again.
        waiting->Renew();
        // Has only the plain pointer to the lifetime. A shared one would be held by the very
        // subscription that the lifetime holds, and neither would go.
        Frame::Get().On(FrameStep::Update).Subscribe(*waiting, [whole, life = waiting.get()] {
            if (!Input::Get().DidAnythingGoDown()) return;
            // Ends the listening, so that later presses don't touch the time scale.
            life->Renew();
            whole.Get().SetTimeScale(1);
        });
    });
    // Comes after the callback, and no time passes in the halted sequence, so the delay counts
    // from the press: with 0.5, the next step begins half a second after it.
    if (delayAfterClick > 0) sequence.AppendInterval(delayAfterClick);
}

// ---- fields ----

void AnchoredPositionTweenComponent::Describe(Fields& fields) {
    // The base describes what the steps have in common; here and below, only a step's own fields
    // are added.
    TweenComponent::Describe(fields);
    FIELDS(target, startPosition, targetPosition);
}
// Takes over the anchors that a rectangle has now, as a copy that doesn't follow it.
AnchorsInfo AnchorsInfo::Create(const RectTransform& rect) { return {rect.anchorMin, rect.anchorMax}; }
void AnchorsInfo::Describe(Fields& fields) { FIELDS(anchorMin, anchorMax); }
void AnchorsTweenComponent::Describe(Fields& fields) {
    TweenComponent::Describe(fields);
    FIELDS(target, startAnchors, targetAnchors);
}
void OffsetsInfo::Describe(Fields& fields) { FIELDS(offsetMin, offsetMax); }
void RectTransformOffsetTweenComponent::Describe(Fields& fields) {
    TweenComponent::Describe(fields);
    FIELDS(target, startOffsets, targetOffsets);
}
void CanvasGroupTweenComponent::Describe(Fields& fields) {
    TweenComponent::Describe(fields);
    FIELDS(canvasGroup, startAlpha, targetAlpha);
}
void FillImageTweenComponent::Describe(Fields& fields) {
    TweenComponent::Describe(fields);
    FIELDS(image, startFromCurrentFill, from, to);
}
void GraphicColorTweenComponent::Describe(Fields& fields) {
    TweenComponent::Describe(fields);
    FIELDS(graphic, startColor, targetColor);
}
// Each entry of the list below describes itself through this.
void LocalPositionsTweenComponent::Move::Describe(Fields& fields) { FIELDS(target, start, finish); }
void LocalPositionsTweenComponent::Describe(Fields& fields) {
    TweenComponent::Describe(fields);
    FIELDS(moves);
}
void LocalPositionTweenComponent::Describe(Fields& fields) {
    TweenComponent::Describe(fields);
    FIELDS(target, startPosition, targetPosition);
}
void LocalRotationTweenComponent::Describe(Fields& fields) {
    TweenComponent::Describe(fields);
    FIELDS(target, startRotation, targetRotation);
}
void MovePositionTweenComponent::Describe(Fields& fields) {
    TweenComponent::Describe(fields);
    FIELDS(target, startPosition, destinationGetter, bow);
}
void ScaleTweenComponent::Describe(Fields& fields) {
    TweenComponent::Describe(fields);
    FIELDS(target, startScale, targetScale);
}
void SizeTweenComponent::Describe(Fields& fields) {
    TweenComponent::Describe(fields);
    FIELDS(target, startSize, targetSize);
}
// This handler and the next derive from TweenHandler directly, so they have no duration or ease to
// describe.
void MessageSenderTweenComponent::Describe(Fields& fields) { FIELDS(gate, modifier); }
void WaitForAnyClickTweenHandler::Describe(Fields& fields) { FIELDS(delayAfterClick); }

}  // namespace dawn
