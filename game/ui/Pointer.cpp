/*
 * Draws the player's eye to a control in two ways. PointAtControl() puts a child frame on it,
 * whose ControlPointer scrolls it into view, beats, and goes with the next tap or when the control
 * is disabled. BeckonAtEnds() watches the scroll position and punches the button to the page
 * before or after once an end is reached.
 */
#include "game/ui/Pointer.h"

#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Widgets.h"
#include "engine/frame/Frame.h"
#include "engine/motion/SceneTweens.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

namespace {

class ControlPointer : public Behaviour {
    void OnStart() override {
        Owner().MakeRect().Stretch(-24);
        Screen::Get().UpdateLayout();  // a window that has just come is not as large yet as it will be
        if (auto* view = Owner().GetAbove<ScrollView>()) view->Reveal(Owner());
        Frame::Get().On(FrameStep::Late).Subscribe(UntilDestroyed(), [this] {
            // At 7 radians a second one beat takes about 0.9 seconds, and the margin swings
            // between -8 and -20. Unscaled time keeps it beating while the game is paused.
            const float beat = std::sin(static_cast<float>(Frame::Get().UnscaledTime()) * 7);
            Owner().MakeRect().Stretch(-14 - 6 * beat);
            if (Input::Get().DidAnythingGoDown()) Destroy(&Owner());
        });
    }
    // With its control: it would come back where nobody expects it.
    void OnDisable() override { Destroy(&Owner()); }
};

}  // namespace

void PointAtControl(Behaviour* control) {
    if (!control || !control->Owner().IsActive()) return;
    SceneObject& frame = SceneObject::Create("pointer", &control->Owner());
    Widgets::SetLook(frame, "Outline");
    frame.Get<Image>()->takesTaps = false;
    frame.GetOrAdd<LayoutElement>().ignored = true;
    frame.Add<ControlPointer>();
}

void BeckonAtEnds(Behaviour& page, Handle<Button> before, Handle<Button> after, Lifetime& showingPage) {
    const auto* view = page.Owner().GetAbove<ScrollView>();
    if (!view) return;
    const auto beckon = [&showingPage](const Handle<Button>& button) {
        if (button && button->IsInteractable())
            PunchScale(&button->Owner(), {0.25f, 0.25f, 0}, 0.5f, 5).Play(showingPage);
    };
    // Both flags start as true, so a page that opens at an end doesn't beckon at once.
    view->Positions().Subscribe(showingPage, [=, up = true, down = true](Vector2 position) mutable {
        constexpr float Away = 0.1f;
        // An end counts again only after the view has been more than a tenth away: 1, 0.95, 1
        // beckons nobody, while 1, 0.85, 1 beckons once.
        if (position.y < 1 - Away) up = false;
        if (position.y > Away) down = false;
        // std::exchange gives the old flag while `up` already holds the new one, so this is true
        // only in the step that arrives at the end.
        if (!std::exchange(up, up || position.y >= 1) && up) beckon(before);
        if (!std::exchange(down, down || position.y <= 0) && down) beckon(after);
    });
}

}  // namespace dawn
