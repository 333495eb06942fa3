/*
 * Turns clicks on an object, and presses anywhere on the screen, into messages for a gate or a
 * reactor.
 */
#include "framework/ui/buttons/MessageSenders.h"

#include "engine/canvas/Controls.h"
#include "engine/input/Input.h"

namespace dawn {

void ButtonMessageSender::OnStart() {
    if (auto* button = Owner().Get<Button>())
        button->Clicks().Subscribe(UntilDestroyed(), [this] { gate.Send(ButtonClickMessage(this)); });
}

void ButtonMessageSender::OnPointerClick(PointerEvent&) {
    // With a Button present its Clicks already send, so this path stays quiet and one click gives
    // one message.
    if (!Owner().Get<Button>()) gate.Send(ButtonClickMessage(this));
}

void AnyClickAtAllReactor::Update() {
    if (!reactor || !Input::Get().DidPointerGoDown()) return;
    EmptyContextMessage press;
    const Vector2 pixel = Input::Get().PointerPosition();
    press.Add(ContextProperty::Position, Vector3{pixel.x, pixel.y, 0});
    reactor->Send(press);
}

}  // namespace dawn
