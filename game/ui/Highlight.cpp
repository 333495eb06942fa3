/*
 * Draws a frame and a bobbing finger on a control until something goes down or the caller's
 * lifetime ends. Highlight() builds the frame as a child of the control, and HighlightFrame adds
 * the finger and watches the input. Either end may come first, so both only destroy the frame.
 */
#include "game/ui/Highlight.h"

#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/input/Input.h"
#include "engine/motion/SceneTweens.h"

namespace dawn {

namespace {

class HighlightFrame : public Behaviour, public IUpdated {
    void OnEnable() override {
        SceneObject& finger = Widgets::Picture("finger", Owner(), 110).Owner();
        Widgets::Float(finger, {0.5f, 0}, {0, 20}, {110, 110}).pivot = {0.5f, 1};
        finger.Get<Image>()->sprite = Assets::Get().Find<Sprite>("👆");
        // Frame and finger take no taps, so the tap reaches the control itself.
        finger.Get<Image>()->takesTaps = false;
        RectTo(&finger, &RectTransform::anchoredPosition, {0, -10}, 0.4f)
            .SetLoops(Endless, LoopMode::BackAndForth).SetTime(TimeKind::Unscaled).Play(UntilDestroyed());
    }
    void Update() override {
        if (Input::Get().DidAnythingGoDown()) Destroy(&Owner());
    }
};

}  // namespace

void Highlight(SceneObject& control, Lifetime& showing) {
    SceneObject& frame = SceneObject::Create("highlight", &control);
    frame.MakeRect().Stretch(-10);
    // A layout on the control would otherwise place the frame among its own children.
    frame.Add<LayoutElement>().ignored = true;
    Widgets::SetLook(frame, "Outline");
    frame.Get<Image>()->takesTaps = false;
    frame.Add<HighlightFrame>();
    // A handle, since a tap may have destroyed the frame long before the lifetime ends.
    showing.Add(Subscription([shown = Handle<SceneObject>(&frame)] { Destroy(shown); }));
}

}  // namespace dawn
