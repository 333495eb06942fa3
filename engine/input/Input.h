#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/frame/Frame.h"
#include "engine/input/Gestures.h"
#include "engine/input/Handlers.h"

namespace dawn {

struct PointerHit {
    Handle<SceneObject> object;
    Vector3 point;  // in the world
    bool isUI = false;
};

// Knows what lies under a pixel: the controls of a canvas, or the colliders that a camera sees.
class IRaycaster {
public:
    virtual ~IRaycaster() = default;
    // Gives the nearest thing there that takes the pointer, or none.
    virtual PointerHit Raycast(Vector2 pixel) = 0;
    // Whether something there keeps drags and the wheel from what lies behind it. What only answers taps does not.
    virtual bool StopsGestures(Vector2 pixel) { return static_cast<bool>(Raycast(pixel).object); }
    // All controls are asked before the world; among each of them, the highest order is asked first.
    virtual bool IsUI() const = 0;
    virtual int Order() const { return 0; }
};

// Pointer, wheel and keys. The window reports them, or a test; in the Events step of the next frame they become calls
// of handlers (see Handlers.h) and gestures.
//
//     Input& input = Input::Get();
//     input.Tap({540, 300});
//     frame.Run(0.02);
class Input {
public:
    static Input& Get() { return Frame::Get().Own<Input>(); }
    Input();

    // ---- reports; pixels are counted from the lower left corner ----

    // Whoever reports a hand says when it did that, in seconds of any clock. The second press of a double-click doesn't
    // tap what the first one has brought there, for nobody has seen that yet. A program looks before it taps.
    using Moment = std::optional<double>;

    void PointerMove(Vector2 pixel, int finger = 0);
    void PointerDown(Vector2 pixel, int finger = 0, Moment moment = {});
    void PointerUp(Vector2 pixel, int finger = 0, Moment moment = {});
    void Tap(Vector2 pixel);
    void Wheel(float notches);  // away from the player is positive
    void KeyDown(Key key, bool isRepeated = false);
    void Type(std::string text);

    // ---- questions ----

    Vector2 PointerPosition() const { return mouse; }
    bool IsPointerDown() const;
    // Whether any key or button was pressed in this frame.
    bool DidAnythingGoDown() const { return somethingWentDown; }
    // Whether the mouse or the first finger went down in this frame, whatever lies under it.
    bool DidPointerGoDown() const { return pointerWentDown; }
    // What that press was for, if anything. By now it may have been tapped, too, and have closed its window.
    SceneObject* JustPressed() const;
    Stream<Key> KeyDowns() const { return keyDowns.Stream(); }
    PointerHit Pick(Vector2 pixel) const;
    // How far a pointer may move and still be taken for resting.
    float DragThreshold() const;

    Gestures gestures;

    // ---- the object that gets the keys ----

    SceneObject* Selected() const { return selected.Get(); }
    void Select(SceneObject* object);

    // ---- what makes it work ----

    void Add(Lifetime& life, IRaycaster& raycaster);
    // From now on only objects that pass get presses, clicks, drops, scrolling and keys. What is pressed or dragged at
    // this moment is let go without a click. An empty function lets all be reached again.
    void Restrict(std::function<bool(const SceneObject&)> allows);
    // Lets go, without a click, what is pressed or dragged at that object or below it.
    void LetGo(const SceneObject& object);
    // Says that an object and all below it stand for something else now. A tap counts for what was on the screen when
    // it was made: those that follow in this frame or the next one mean nothing to it.
    void StandsForAnother(const SceneObject& object);

private:
    struct Pointer : PointerEvent {
        bool isDown = false;
        double lastClick = -1;
        Moment letGo;    // after the last click
        Moment leftOut;  // the last press that was not meant, or one that followed it quickly
        Handle<SceneObject> lastPressed;
        bool hasHit = false;  // with the last press
        Handle<SceneObject> entered;
        bool isOnSign = false;  // it pressed something that lets its movements through
    };
    struct PressReport {
        Vector2 pixel;
        Moment moment;
        Handle<SceneObject> seen;  // what would have taken it before anything else happened in the frame
    };
    bool Allows(const Handle<SceneObject>& object) const { return object && (!allows || allows(*object)); }
    Pointer& PointerOf(int finger);
    PointerHit Look(Pointer& pointer);
    void Enter(Pointer& pointer, SceneObject* object);
    void Move(Pointer& pointer, Vector2 pixel);
    void Press(Pointer& pointer, const PressReport& report);
    bool IsMeant(const Pointer& pointer, const PressReport& report, SceneObject* under) const;
    bool GoesOnTapping(const Pointer& pointer, const PressReport& report, const SceneObject* taker) const;
    bool IsOverUI(Vector2 pixel) const;
    void Release(Pointer& pointer, Moment moment);
    void Turn(float notches);
    void Press(Key key, bool isRepeated);
    void LetGo(Pointer& pointer);

    std::vector<Callback<void()>> reports;
    std::vector<std::shared_ptr<PressReport>> presses;  // those among the reports
    std::vector<Handle<const SceneObject>> changed;     // objects that mean something else by now
    bool isTelling = false;
    int movingFinger = -1;  // of the last report, when that was a movement
    std::map<int, Pointer> pointers;
    std::vector<IRaycaster*> raycasters;
    std::function<bool(const SceneObject&)> allows;
    Handle<SceneObject> selected;
    Vector2 mouse;
    bool somethingWentDown = false, pointerWentDown = false;
    Subject<Key> keyDowns;
    Lifetime life;
};

}  // namespace dawn
