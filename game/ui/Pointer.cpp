#include "game/ui/Pointer.h"

#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Widgets.h"
#include "engine/frame/Frame.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

namespace {

class ControlPointer : public Behaviour {
    void OnStart() override {
        Frame::Get().On(FrameStep::Late).Subscribe(UntilDestroyed(), [this] {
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

}  // namespace dawn
