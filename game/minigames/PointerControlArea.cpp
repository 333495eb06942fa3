/*
 * Lays a clear image behind its siblings and reports the pointer's place while it is pressed. A
 * press subscribes to the events step of each frame; lifting or hiding renews the lifetime that
 * holds the subscription and so ends the reports.
 */
#include "game/minigames/PointerControlArea.h"

#include "engine/base/Fields.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Layout.h"
#include "engine/frame/Application.h"
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

void PointerControlArea::OnWake() {
    Owner().MakeRect().Stretch();
    Owner().GetOrAdd<LayoutElement>().ignored = true;
    Owner().GetOrAdd<Image>().color = Color::Clear();
    Owner().SetSiblingIndex(0);
}

void PointerControlArea::OnShow() {
    instance = EffectInstance(controlTip, EffectTarget(&Owner()));
    if (!controlTip.source.Reference().IsEmpty()) instance.Show();
}

// In the same frame, before anything moves.
void PointerControlArea::OnPointerDown(PointerEvent&) {
    instance.Hide();
    // Ends the reports of an earlier press, so that a second one does not double them.
    pressed.Renew();
    const auto tell = [this] {
        const Vector2 pixel = Input::Get().PointerPosition(), size = Application::Get().windowSize;
        // Pixel 270 of a width of 1080 gives 0.25; places outside the window are held at 0 or 1.
        onMove.Emit({Clamp01(pixel.x / size.x), Clamp01(pixel.y / size.y)});
    };
    Frame::Get().On(FrameStep::Events).Subscribe(pressed, tell);
    tell();
}

void PointerControlArea::OnHide() {
    instance.Hide();
    pressed.Renew();
}

void PointerControlArea::Describe(Fields& fields) { FIELDS(controlTip); }

}  // namespace dawn
