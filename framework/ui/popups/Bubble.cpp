/*
 * Shows a bubble beside a control, with an arrow at its edge. ShowBubble hands the data and the
 * place to UiManager, OnShow fills the labels, and Align places the bubble and has ShowArrow draw
 * the arrow. BubbleInvoker starts this from a tap on its object.
 */
#include "framework/ui/popups/Bubble.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/canvas/Layout.h"
#include "engine/frame/Frame.h"
#include "framework/ui/SeenArea.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Arrow.h"
#include "framework/ui/popups/Confirmation.h"
#include "framework/ui/popups/TechMessages.h"
#include "framework/ui/skins/CircleGraphic.h"

namespace dawn {

void Bubble::OnShow(const BubbleData& data) {
    title->Owner().SetActive(data.mode != BubbleMode::MessageOnly);
    title->SetText(data.title);
    message->SetText(data.message);
    onClick = data.onClick;
    goText->Owner().SetActive(data.mode == BubbleMode::TitleMessageButton);
    goText->SetText("<b>" + LocalizableText{"{ui.go}"}.Localize() + " ›</b>");
    goText->color = Color::Hex(0xFFD36B);
}

void Bubble::OnPointerDown(PointerEvent&) {
    // Works on a copy, since the callback may show another bubble, and OnShow would then replace
    // onClick while it runs.
    if (const Callback<void()> called = IsShowing() ? onClick : nullptr) called();
}

void Bubble::Align(const AlignSettings& settings) {
    const AlignMode side = AlignUtility::AlignElement(Owner(), settings);
    const Handle<SceneObject> control = settings.anchorFrame;
    if (!control) return;
    const Vector2 seen = SeenArea(*control).Center();
    PointAt(seen, side);
    if (control->Rect()) return;
    // It stays with a thing in the world while the camera moves.
    Frame::Get()
        .On(FrameStep::Screens)
        .First([control, seen](Unit) { return control && SeenArea(*control).Center() != seen; })
        .Subscribe(Showing(), [this, settings] { Align(settings); });
}

void Bubble::PointAt(Vector2 control, AlignMode side) { ShowArrow(Owner(), control, side); }

void ShowArrow(SceneObject& owner, Vector2 control, AlignMode side) {
    constexpr float corner = 40;
    const Rect box = owner.MakeRect().WorldRect();
    // Keeps the arrow 40 away from the corners: for a box from 100 to 500, a control at 80 gives
    // 140. The box must be at least 80 wide and high, as std::clamp needs its lower bound not to
    // exceed the upper.
    const float x = std::clamp(control.x, box.x + corner, box.Right() - corner);
    const float y = std::clamp(control.y, box.y + corner, box.Top() - corner);
    // Bottom, top, right and left edge, each with the angle that points outwards. The side is used
    // as an index, so this order must match the values of AlignMode.
    struct {
        Vector2 place;
        float angle;
    } const arrows[] = {{{x, box.y}, -90}, {{x, box.Top()}, 90}, {{box.Right(), y}, 0}, {{box.x, y}, 180}};
    const auto& arrow = arrows[static_cast<int>(side)];

    // Align may run many times for one bubble, and each run brings a new arrow.
    if (SceneObject* before = owner.FindChild("arrow")) Destroy(before);
    SceneObject& object = SceneObject::Create("arrow", &owner);
    // Otherwise the bubble's layout would give the arrow a place among the texts.
    object.GetOrAdd<LayoutElement>().ignored = true;
    object.MakeRect().SetSize({32, 40});
    object.SetPosition({arrow.place.x, arrow.place.y, 0});
    object.SetLocalRotation(Quaternion::Euler({0, 0, arrow.angle}));
    auto& triangle = object.Add<CircleGraphic>();
    triangle.detail = 3;  // its first corner is the tip
    triangle.color = Color::Hex(0xE0B25A);
}

void Bubble::Describe(Fields& fields) { FIELDS(title, message, goText); }

void ShowBubble(BubbleData data, AlignSettings settings, Callback<void(UIElementBase*)> callback) {
    UiManager::Get().ShowUiElement(UiElementInfo::Of<Bubble>(), std::move(data),
                                   {.force = true, .callback = std::move(callback), .align = std::move(settings)});
}

void BubbleInvoker::OnPointerClick(PointerEvent&) {
    if (IsShowing()) return ShowBubble(Context().Get<BubbleData>(), AlignSettings(*this));
    if (message.IsEmpty()) return;
    const std::string text = message.Localize();
    ShowBubble(title.IsEmpty() ? BubbleData::MessageOnly(text) : BubbleData::TitleMessage(title.Localize(), text),
               AlignSettings(*this));
}

void BubbleInvoker::Describe(Fields& fields) { FIELDS(title, message); }

void RegisterShortNotifications(Types& types);

void RegisterPopups(Types& types) {
    types.Add<BubbleInvoker>();
    RegisterConfirmations(types);
    RegisterShortNotifications(types);
    RegisterTechMessages(types);
}

}  // namespace dawn
