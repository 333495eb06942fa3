#pragma once

#include <vector>

#include "engine/base/Math.h"
#include "engine/reactive/Stream.h"

namespace dawn {

struct Gesture {
    int finger = 0;
    int fingers = 1;                 // that touch the screen
    Vector2 start, position, delta;  // pixels from the lower left corner
    float pinch = 0;                 // by how many pixels the fingers came closer, or further apart
    bool isOverUI = false;           // it began on a control rather than on the world
};

// What the fingers do, whatever lies under them: for the camera and other things that are moved by hand. The mouse is a
// finger, and its wheel pinches.
class Gestures {
public:
    // Nothing begins while it is off. What has begun still ends.
    bool isOn = true;
    // Gestures over controls pass for gestures over the world.
    bool ignoresUI = false;

    // One finger that moves. The start comes with the first movement that is more than a tap's trembling.
    Stream<Gesture> SwipeStart() const { return swipeStart.Stream(); }
    Stream<Gesture> Swipe() const { return swipe.Stream(); }
    Stream<Gesture> SwipeEnd() const { return swipeEnd.Stream(); }
    // Two fingers. Each movement is told as a pinch first, and then by its direction.
    Stream<Gesture> Pinch() const { return pinch.Stream(); }
    Stream<Gesture> PinchIn() const { return pinchIn.Stream(); }    // closer: shows more of the world
    Stream<Gesture> PinchOut() const { return pinchOut.Stream(); }  // further apart: shows it larger
    Stream<Gesture> PinchEnd() const { return pinchEnd.Stream(); }

private:
    friend class Input;
    struct Touch {
        int finger;
        Vector2 start, position;
        bool isOverUI, isSwiping = false;
    };
    Gesture Of(const Touch& touch, Vector2 delta = {}) const;
    Touch* Find(int finger);
    void Down(int finger, Vector2 position, bool isOverUI);
    void Move(int finger, Vector2 position);
    void Up(int finger);
    void Wheel(Vector2 position, float notches, bool isOverUI);
    void MovePinch(Gesture gesture, float closer);
    void EndPinch();

    std::vector<Touch> touches;
    bool isPinching = false;
    Gesture lastPinch;
    Lifetime wheelTurns;
    Subject<Gesture> swipeStart, swipe, swipeEnd, pinch, pinchIn, pinchOut, pinchEnd;
};

}  // namespace dawn
