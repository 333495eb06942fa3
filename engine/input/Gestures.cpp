/*
 * Turns the movements of fingers and the wheel into swipes and pinches. Down, Move and Up keep the
 * list of touches: a single finger swipes once it has passed the threshold, and with more of them
 * the first two pinch. A turn of the wheel passes for a pinch that ends after a short rest.
 * MovePinch and EndPinch serve both.
 */
#include "engine/input/Gestures.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/input/Input.h"

namespace dawn {

namespace {
constexpr float PinchOfANotch = 75;
constexpr double WheelRest = 0.2;  // after which a turn of the wheel is over
}  // namespace

Gesture Gestures::Of(const Touch& touch, Vector2 delta) const {
    return {.finger = touch.finger,
            .fingers = static_cast<int>(touches.size()),
            .start = touch.start,
            .position = touch.position,
            .delta = delta,
            .isOverUI = touch.isOverUI && !ignoresUI};
}

Gestures::Touch* Gestures::Find(int finger) {
    auto found = std::ranges::find(touches, finger, &Touch::finger);
    return found == touches.end() ? nullptr : &*found;
}

void Gestures::Down(int finger, Vector2 position, bool isOverUI) {
    if (!isOn || Find(finger)) return;
    touches.push_back({finger, position, position, isOverUI});
}

void Gestures::Move(int finger, Vector2 position) {
    Touch* touch = Find(finger);
    if (!touch || !isOn) return;
    const Vector2 delta = position - touch->position;
    if (delta == Vector2{}) return;
    if (touches.size() > 1) {
        if (touch != &touches[0] && touch != &touches[1]) return;
        // Taken before the position changes: from 200 apart to 180 gives 20, which is closer and
        // tells pinchIn.
        const float before = Distance(touches[0].position, touches[1].position);
        touch->position = position;
        Gesture gesture = Of(touches[0], delta);
        gesture.isOverUI = !ignoresUI && (touches[0].isOverUI || touches[1].isOverUI);
        MovePinch(gesture, before - Distance(touches[0].position, touches[1].position));
        // The pinch is told first, so that who follows both doesn't take it for the finger being lifted.
        for (size_t i = 0; i < touches.size(); ++i) {
            if (std::exchange(touches[i].isSwiping, false)) swipeEnd.Emit(Of(touches[i]));
        }
        return;
    }
    if (!touch->isSwiping) {
        // Measured from the start, so slow movements add up too. The first gesture then carries
        // the whole way as its delta.
        if (Distance(position, touch->start) <= Input::Get().DragThreshold()) return;
        touch->isSwiping = true;
        touch->position = position;
        swipeStart.Emit(Of(*touch, position - touch->start));
    } else {
        touch->position = position;
        swipe.Emit(Of(*touch, delta));
    }
}

void Gestures::Up(int finger) {
    const Touch* found = Find(finger);
    if (!found) return;
    // Copied, since the entry is erased below. The gesture is also made before that and still
    // counts the finger being lifted.
    const Touch touch = *found;
    const Gesture gesture = Of(touch);
    std::erase_if(touches, [finger](const Touch& t) { return t.finger == finger; });
    if (isPinching && touches.size() == 1) {
        // The finger that stays begins anew, or the view would leap.
        touches[0].start = touches[0].position;
        EndPinch();
    }
    if (touch.isSwiping) swipeEnd.Emit(gesture);
}

void Gestures::Wheel(Vector2 position, float notches, bool isOverUI) {
    if (!isOn || touches.size() > 1) return;
    // A notch away from the player is positive, so closer becomes negative and tells pinchOut.
    MovePinch({.fingers = 2, .start = position, .position = position, .isOverUI = isOverUI && !ignoresUI},
              -notches * PinchOfANotch);
    // Drops the end set by an earlier notch, so a turn is over 0.2 seconds after its last one.
    wheelTurns.Renew();
    Frame::Get().After(wheelTurns, WheelRest, [this] { EndPinch(); }, TimeKind::Unscaled);
}

void Gestures::MovePinch(Gesture gesture, float closer) {
    // A waiting end of the wheel must not close a pinch that fingers have taken over.
    wheelTurns.Renew();
    isPinching = true;
    gesture.pinch = std::abs(closer);
    lastPinch = gesture;
    pinch.Emit(gesture);
    // Where the distance stays the same, as when one finger circles the other, only pinch tells
    // it.
    if (closer > 0) pinchIn.Emit(gesture);
    if (closer < 0) pinchOut.Emit(gesture);
}

void Gestures::EndPinch() {
    if (std::exchange(isPinching, false)) pinchEnd.Emit(lastPinch);
}

}  // namespace dawn
