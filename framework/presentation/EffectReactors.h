#pragma once

#include "engine/input/Handlers.h"
#include "framework/core/MessageRouting.h"
#include "framework/presentation/Effects.h"

// How designers show effects without code.
namespace dawn {

// Shows its effect for each message it gets, at an object or a place that the message names.
template <class Info>
class EffectMessageReactor : public MessageReactor {
public:
    ContextGetter<SceneObject> targetGetter;
    ContextGetter<Vector3> vectorTargetGetter;
    bool vectorMode = false;
    Info effectInfo;

    void Describe(Fields& fields) override {
        MessageReactor::Describe(fields);
        FIELDS(targetGetter, vectorTargetGetter, vectorMode, effectInfo);
    }

protected:
    void React(const IContextMessage& message) override {
        if (vectorMode) effectInfo.Show(vectorTargetGetter.GetContext(message), message);
        else if (SceneObject* target = targetGetter.GetContext(message)) effectInfo.Show(target, message);
    }
};
class WorldEffectMessageReactor : public EffectMessageReactor<WorldEffectInfo> {};
class CanvasEffectMessageReactor : public EffectMessageReactor<CanvasEffectInfo> {};
class OverlayEffectMessageReactor : public EffectMessageReactor<OverlayEffectInfo> {};

// Shows an effect over itself at each click on its object, or on another.
class EffectClickHandler : public Behaviour {
public:
    Handle<SceneObject> clickableSource;
    OverlayEffectInfo effectInfo;
    float minRepeatInterval = 0.4f;
    bool isBlocked = false;

    void OnClick();
    void Describe(Fields& fields) override;

protected:
    void OnStart() override;

private:
    double lastClick = 0;
};

// A sign over something that can be tapped: taps on the sign count as well.
class CanvasSign : public CanvasEffect, public IPointerClickHandler {
public:
    void OnPointerClick(PointerEvent& event) override;
};

}  // namespace dawn
