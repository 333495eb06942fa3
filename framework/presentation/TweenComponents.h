#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "framework/core/MessageRouting.h"
#include "framework/presentation/TweenConstructor.h"

// The steps of designers' animations. A start value, where one is given, is there from the beginning of the whole
// sequence on, however late the step comes.
namespace dawn {

class AnchoredPositionTweenComponent : public TweenComponent {
public:
    Handle<SceneObject> target;
    std::optional<Vector2> startPosition;
    Vector2 targetPosition;

    void HandleSequence(Sequence&, const SequenceStep&, float, const IContext&) const override;
    void Describe(Fields& fields) override;
};

struct AnchorsInfo {
    Vector2 anchorMin, anchorMax{1, 1};
    static AnchorsInfo Create(const RectTransform& rect);
    void Describe(Fields& fields);
};
class AnchorsTweenComponent : public TweenComponent {
public:
    Handle<SceneObject> target;
    std::optional<AnchorsInfo> startAnchors;
    AnchorsInfo targetAnchors;

    void HandleSequence(Sequence&, const SequenceStep&, float, const IContext&) const override;
    void Describe(Fields& fields) override;
};

// The distances of a rectangle's corners from its anchors.
struct OffsetsInfo {
    Vector2 offsetMin, offsetMax;
    void Describe(Fields& fields);
};
class RectTransformOffsetTweenComponent : public TweenComponent {
public:
    Handle<SceneObject> target;
    std::optional<OffsetsInfo> startOffsets;
    OffsetsInfo targetOffsets;

    void HandleSequence(Sequence&, const SequenceStep&, float, const IContext&) const override;
    void Describe(Fields& fields) override;
};

// Controls that have nearly faded don't react, those that nearly show do.
class CanvasGroupTweenComponent : public TweenComponent {
public:
    Handle<CanvasGroup> canvasGroup;
    std::optional<float> startAlpha;
    float targetAlpha = 0;

    void HandleSequence(Sequence&, const SequenceStep&, float, const IContext&) const override;
    void OnFastForward() const override;
    void Describe(Fields& fields) override;
};

class FillImageTweenComponent : public TweenComponent {
public:
    Handle<Image> image;
    bool startFromCurrentFill = false;
    float from = 0, to = 1;

    void HandleSequence(Sequence&, const SequenceStep&, float, const IContext&) const override;
    void OnFastForward() const override;
    void Describe(Fields& fields) override;
};

class GraphicColorTweenComponent : public TweenComponent {
public:
    Handle<Graphic> graphic;
    std::optional<Color> startColor;
    Color targetColor = Color::White();

    void HandleSequence(Sequence&, const SequenceStep&, float, const IContext&) const override;
    void OnFastForward() const override;
    void Describe(Fields& fields) override;
};

// Moves several objects at once, from start to finish. They are put at their start only when the step begins.
class LocalPositionsTweenComponent : public TweenComponent {
public:
    struct Move {
        Handle<SceneObject> target;
        Vector3 start, finish;
        void Describe(Fields& fields);
    };
    std::vector<Move> moves;

    void HandleSequence(Sequence&, const SequenceStep&, float, const IContext&) const override;
    void Describe(Fields& fields) override;
};

class LocalPositionTweenComponent : public TweenComponent {
public:
    Handle<SceneObject> target;
    std::optional<Vector3> startPosition;
    Vector3 targetPosition;

    void HandleSequence(Sequence&, const SequenceStep&, float, const IContext&) const override;
    void Describe(Fields& fields) override;
};

// The angles are in degrees. It turns through the whole difference, more than once around if need be.
class LocalRotationTweenComponent : public TweenComponent {
public:
    Handle<SceneObject> target;
    std::optional<Vector3> startRotation;
    Vector3 targetRotation;

    void HandleSequence(Sequence&, const SequenceStep&, float, const IContext&) const override;
    void Describe(Fields& fields) override;
};

// Moves something to where an object of the context is at that time.
class MovePositionTweenComponent : public TweenComponent {
public:
    Handle<SceneObject> target;
    std::optional<Vector3> startPosition;  // relative to its parent
    ContextGetter<SceneObject> destinationGetter;
    float bow = 0;  // how far it swings out, as a share of the way

    void HandleSequence(Sequence&, const SequenceStep&, float, const IContext&) const override;
    void Describe(Fields& fields) override;
};

class ScaleTweenComponent : public TweenComponent {
public:
    Handle<SceneObject> target;
    std::optional<Vector3> startScale;
    Vector3 targetScale{1, 1, 1};

    void HandleSequence(Sequence&, const SequenceStep&, float, const IContext&) const override;
    void Describe(Fields& fields) override;
};

class SizeTweenComponent : public TweenComponent {
public:
    Handle<SceneObject> target;
    std::optional<Vector2> startSize;
    Vector2 targetSize;

    void HandleSequence(Sequence&, const SequenceStep&, float, const IContext&) const override;
    void Describe(Fields& fields) override;
};

class MessageSenderTweenComponent : public TweenHandler {
public:
    Gate gate;
    Modifier modifier;

    void HandleSequence(Sequence&, const SequenceStep&, float, const IContext&) const override;
    void Describe(Fields& fields) override;
};

// The whole sequence stands still until the player taps or presses a key.
class WaitForAnyClickTweenHandler : public TweenHandler {
public:
    float delayAfterClick = 0;

    void HandleSequence(Sequence&, const SequenceStep&, float, const IContext&) const override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn
