#pragma once

#include "engine/input/Handlers.h"
#include "engine/scene/Behaviour.h"

// Clicks of another kind than a button's, and clicks that a parent takes for its children.
namespace dawn {

// Gets the clicks of what is below it, where it is the nearest active handler above that.
template <class T>
struct IChildClickHandler {
    virtual ~IChildClickHandler() = default;
    virtual void OnChildClick(T& child) = 0;
};

// Tells the nearest handler above a behaviour's object.
template <class T>
void ChildClick(T& child) {
    for (SceneObject* above = dynamic_cast<Behaviour&>(child).Owner().Parent(); above; above = above->Parent()) {
        if (!above->IsActive()) continue;
        bool handled = false;
        for (const Handle<Behaviour>& behaviour : above->Behaviours()) {
            auto* handler = As<IChildClickHandler<T>>(behaviour.Get());
            if (!handler || !behaviour->IsActiveAndEnabled()) continue;
            handled = true;
            handler->OnChildClick(child);
        }
        if (handled) return;
    }
}

struct IClickable {
    virtual ~IClickable() = default;
    virtual Stream<Unit> OnClick() = 0;
};

// Something that passes its clicks on to an IChildClickHandler<IClickDispatcher>.
struct IClickDispatcher {
    virtual ~IClickDispatcher() = default;
};

// Taps on things that can also be dragged over, such as a house: a click counts only when the pointer stayed where it
// was pressed.
class ObservablePointerClickWithinThresholdTrigger : public Behaviour, public IPointerClickHandler, public IClickable {
public:
    float threshold = 0.02f;  // as a share of the window's shorter side

    Stream<PointerEvent> OnPointerClickWithinThreshold() const { return clicks.Stream(); }
    Stream<Unit> OnClick() override { return clicks.Stream().AsUnit(); }

    void OnPointerClick(PointerEvent& event) override;
    void Describe(Fields& fields) override;

protected:
    void OnDestroy() override { clicks.End(); }

private:
    Subject<PointerEvent> clicks;
};

class ClickWithinThresholdDispatcher : public Behaviour, public IClickDispatcher {
public:
    Handle<ObservablePointerClickWithinThresholdTrigger> clickTrigger;  // on its own object, unless another is set

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
};

// Clicks at once and, while it is held, again and again, faster and faster.
class ObservableStickClickTrigger : public Behaviour,
                                    public IPointerDownHandler,
                                    public IPointerUpHandler,
                                    public IPointerExitHandler,
                                    public IUpdated {
public:
    float maxInterval = 0.3f, minInterval = 0.06f;

    Stream<Unit> OnStickClick() const { return clicks.Stream(); }

    void OnPointerDown(PointerEvent&) override;
    void OnPointerUp(PointerEvent&) override { stick = false; }
    void OnPointerExit(PointerEvent&) override { stick = false; }
    void Update() override;
    void Describe(Fields& fields) override;

protected:
    void OnDisable() override { stick = false; }
    void OnDestroy() override { clicks.End(); }

private:
    Subject<Unit> clicks;
    float currentInterval = 0, timePassed = 0;
    int stickClicksCount = 0;
    int64_t pressedIn = 0;  // the frame of the press, whose time had passed before
    bool stick = false;
};

// Follow clicks on any object, which gets its trigger. A threshold of 0 leaves that as it is. Empty without an object.
Stream<PointerEvent> OnClickWithinThresholdAsObservable(SceneObject* object, float threshold = 0);
Stream<Unit> OnStickClickAsObservable(SceneObject* object);

}  // namespace dawn
