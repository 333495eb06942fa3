/*
 * Collects what the window reports and tells it to the scene once a frame. The public calls only
 * queue reports; the Events step first notes what each press would hit, then runs the reports in
 * order. Press, Move and Release look up the object under the pointer, find the nearest handler
 * above it and keep in the Pointer who holds the press and the drag. The same movements go on to
 * gestures, whatever took them. Keys and text go to the selected object, and the filter set by
 * Restrict can shut objects out.
 */
#include "engine/input/Input.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/Log.h"
#include "engine/frame/Application.h"
#include "engine/input/QuickTaps.h"
#include "engine/input/StandsStill.h"

namespace dawn {

namespace {

constexpr double DoubleClick = 0.3;
constexpr double TapsThatGoOn = 0.4;   // from press to press
constexpr float Slip = 2;              // so far may a hand move on what it taps, in drag thresholds
constexpr float DoubleClickReach = 4;  // so far from the first press may the second one be, in drag thresholds

// Null for a behaviour that is gone, switched off or not a Handler, so callers needn't ask for
// these themselves.
template <class Handler>
Handler* HandlerIn(const Handle<Behaviour>& behaviour) {
    return behaviour && behaviour->IsActiveAndEnabled() ? As<Handler>(behaviour.Get()) : nullptr;
}

// Tells every fitting behaviour of the object, not just the first. The argument types are taken
// from the method alone, which lets callers pass a Pointer for a PointerEvent& or {-1, 0} for a
// Vector2.
template <class Handler, class... Arguments>
void Tell(const Handle<SceneObject>& object, void (Handler::*call)(Arguments...),
          std::type_identity_t<Arguments>... arguments) {
    if (!object) return;
    for (const Handle<Behaviour>& behaviour : object->Behaviours()) {
        Handler* handler = HandlerIn<Handler>(behaviour);
        if (handler) Guarded("input", [&] { (handler->*call)(arguments...); });
    }
}

template <class Handler>
SceneObject* FindHandler(SceneObject* object) {
    for (; object; object = object->Parent()) {
        for (const Handle<Behaviour>& behaviour : object->Behaviours()) {
            if (HandlerIn<Handler>(behaviour)) return object;
        }
    }
    return nullptr;
}

// What a press there is for. What lies on a button and can be tapped itself comes first, for it is asked at the end,
// too.
SceneObject* Taker(SceneObject* under) {
    SceneObject *takes = FindHandler<IPointerDownHandler>(under), *clicked = FindHandler<IPointerClickHandler>(under);
    // A tappable label on a button that handles presses wins over the button, since it lies
    // deeper. Where one object has both handlers, or the click handler lies higher up, the press
    // handler takes it.
    const bool isOnIt = takes && clicked && clicked != takes && clicked->IsBelow(*takes);
    return takes && !isOnIt ? takes : clicked;
}

}  // namespace

Input::Input() {
    Frame& frame = Frame::Get();
    // Both stay readable from the Events step until the next frame begins.
    frame.On(FrameStep::Begin).Subscribe(life, [this] { somethingWentDown = pointerWentDown = false; });
    frame.On(FrameStep::Events).Subscribe(life, [this] {
        // The queue is emptied here, so the next move must not replace a report that is no longer
        // in it.
        movingFinger = -1;
        // Looked up for all presses before any report runs: the first tap may change the scene,
        // and IsMeant compares against what was there before.
        for (const auto& press : std::exchange(presses, {})) press->seen = Taker(Pick(press->pixel).object.Get());
        // Only entries from earlier steps are dropped after the telling. One added during it stays
        // for the next step, whose presses may still have been aimed at the old picture.
        const auto before = static_cast<ptrdiff_t>(changed.size());
        isTelling = true;
        // The queue is taken out first, so what a handler reports meanwhile waits for the next
        // frame.
        for (const auto& report : std::exchange(reports, {})) Guarded("input", [&] { report(); });
        isTelling = false;
        changed.erase(changed.begin(), changed.begin() + before);  // by now it has been seen
        // Things come and go under a resting mouse too.
        auto pointer = pointers.find(0);
        if (pointer != pointers.end()) Enter(pointer->second, Look(pointer->second).object.Get());
    });
}

// ---- reports ----

void Input::PointerMove(Vector2 pixel, int finger) {
    // movingFinger names a finger only while its move is the last report. All other reports set it
    // to -1, or this would remove the wrong one.
    if (movingFinger == finger) reports.pop_back();  // the frame sees only where it came to
    reports.push_back([this, pixel, finger] { Move(PointerOf(finger), pixel); });
    movingFinger = finger;
}

void Input::PointerDown(Vector2 pixel, int finger, Moment moment) {
    // The pointer goes there first, so the press finds its position and the entered object up to
    // date.
    PointerMove(pixel, finger);
    auto press = std::make_shared<PressReport>(pixel, moment);
    // Shared by both lists: the Events step writes seen through this one, and the queued report
    // reads it later.
    presses.push_back(press);
    reports.push_back([this, finger, press] { Press(PointerOf(finger), *press); });
    movingFinger = -1;
}

void Input::PointerUp(Vector2 pixel, int finger, Moment moment) {
    PointerMove(pixel, finger);
    reports.push_back([this, finger, moment] { Release(PointerOf(finger), moment); });
    movingFinger = -1;
}

void Input::Tap(Vector2 pixel) {
    PointerDown(pixel);
    PointerUp(pixel);
}

void Input::Wheel(float notches) {
    reports.push_back([this, notches] { Turn(notches); });
    movingFinger = -1;
}

void Input::KeyDown(Key key, bool isRepeated) {
    reports.push_back([this, key, isRepeated] { Press(key, isRepeated); });
    movingFinger = -1;
}

void Input::Type(std::string text) {
    reports.push_back([this, text = std::move(text)] {
        // Asked when the report runs, so the text goes to whoever is selected then.
        if (Allows(selected)) Tell(selected, &ITypingHandler::OnText, text);
    });
    movingFinger = -1;
}

// ---- questions ----

bool Input::IsPointerDown() const {
    return std::ranges::any_of(pointers, [](const auto& entry) { return entry.second.isDown; });
}

float Input::DragThreshold() const {
    constexpr float Least = 10;  // a small window doesn't make a hand steadier
    const Vector2 window = Application::Get().windowSize;
    // One percent of the shorter side: a window of 1080 by 1920 gives 10.8 pixels, one of 800 by
    // 600 gives the least, 10.
    return std::max(Least, 0.01f * std::min(window.x, window.y));
}

PointerHit Input::Pick(Vector2 pixel) const {
    std::vector<IRaycaster*> order = raycasters;
    // UI comes before the world, then the higher Order. Equal ones keep the order in which they
    // were added, and the first that hits an object wins.
    std::ranges::stable_sort(order, [](IRaycaster* a, IRaycaster* b) {
        return a->IsUI() != b->IsUI() ? a->IsUI() : a->Order() > b->Order();
    });
    for (IRaycaster* raycaster : order) {
        PointerHit hit = raycaster->Raycast(pixel);
        if (!hit.object) continue;
        hit.isUI = raycaster->IsUI();
        return hit;
    }
    return {};
}

// ---- the pointer ----

Input::Pointer& Input::PointerOf(int finger) {
    Pointer& pointer = pointers[finger];
    pointer.finger = finger;
    return pointer;
}

PointerHit Input::Look(Pointer& pointer) {
    PointerHit hit = Pick(pointer.position);
    pointer.under = hit.object;
    pointer.point = hit.point;
    return hit;
}

// Tells the way from one object to another, from the innermost outwards on both sides. Objects
// above both hear nothing: between two buttons of one panel only the buttons are told. The new
// object is stored before anyone is told, so a handler sees the state as it will be.
void Input::Enter(Pointer& pointer, SceneObject* object) {
    if (pointer.entered == object) return;
    const Handle<SceneObject> to(object), from = std::exchange(pointer.entered, to);
    for (Handle<SceneObject> left = from; left && !(to && to->IsBelow(*left)); left = left->Parent()) {
        Tell(left, &IPointerExitHandler::OnPointerExit, pointer);
    }
    for (Handle<SceneObject> come = to; come && !(from && from->IsBelow(*come)); come = come->Parent()) {
        Tell(come, &IPointerEnterHandler::OnPointerEnter, pointer);
    }
}

void Input::Move(Pointer& pointer, Vector2 pixel) {
    pointer.delta = pixel - pointer.position;
    pointer.position = pixel;
    if (pointer.finger == 0) mouse = pixel;
    Enter(pointer, Look(pointer).object.Get());
    gestures.Move(pointer.finger, pixel);

    // Whoever moves the world by one of its signs doesn't tap that.
    const bool isTapping = pointer.isDown && pointer.isOnSign && pointer.pressed;
    // On UI that lets gestures through, a press ends without a click once the hand is more than
    // two thresholds away.
    if (isTapping && Distance(pixel, pointer.pressPosition) > Slip * DragThreshold()) LetGo(pointer);
    if (!pointer.isDown || !pointer.dragged || pointer.delta == Vector2{}) return;
    if (!pointer.isDragging) {
        // Also on a button that lies in a list.
        const bool isTapped =
            pointer.pressed && pointer.pressed != pointer.dragged && pointer.pressed->IsBelow(*pointer.dragged);
        // With a threshold of 10, a list begins to move at 10 pixels, but only at 20 if the press
        // is on a button inside it.
        if (Distance(pixel, pointer.pressPosition) < (isTapped ? Slip : 1) * DragThreshold()) return;
        pointer.isDragging = true;
        Tell(pointer.dragged, &IDragBeginHandler::OnDragBegin, pointer);
    }
    // The drag belongs to another object than the press, so the press ends without a click. Where
    // one object holds both, its press goes on.
    if (pointer.pressed != pointer.dragged) {
        pointer.canClick = false;
        const Handle<SceneObject> pressed = std::exchange(pointer.pressed, nullptr);
        Tell(pressed, &IPointerUpHandler::OnPointerUp, pointer);
    }
    Tell(pointer.dragged, &IDragHandler::OnDrag, pointer);
}

SceneObject* Input::JustPressed() const {
    const auto first = pointerWentDown ? pointers.find(0) : pointers.end();
    return first != pointers.end() && first->second.hasHit ? first->second.lastPressed.Get() : nullptr;
}

// An earlier tap may have closed what the player saw there, or have put something else in its place.
bool Input::IsMeant(const Pointer& pointer, const PressReport& report, SceneObject* under) const {
    SceneObject* taker = Taker(under);
    const auto isBelow = [under](const auto& object) { return object && under && under->IsBelow(*object); };
    const auto* quickTaps = taker ? taker->Get<QuickTaps>() : nullptr;
    const bool isSame = (quickTaps && quickTaps->areTaken) || std::ranges::none_of(changed, isBelow);
    if (taker != report.seen.Get() || !isSame) return false;
    // Nobody aims anew from one frame to the next, nor between the two presses of a double-click. Whoever has missed
    // something that moves does.
    const Frame& frame = Frame::Get();
    // The extra hundredth makes up for rounding when two frame times are compared.
    const bool isNextFrame = frame.UnscaledTime() - pointer.lastClick < frame.UnscaledStep() * 1.01;
    const bool isDoubleClick =
        report.moment && pointer.letGo && std::abs(*report.moment - *pointer.letGo) < DoubleClick;
    const bool isSamePlace = Distance(pointer.position, pointer.pressPosition) < DoubleClickReach * DragThreshold();
    // Nothing was hit before, or the hand has gone elsewhere: then the time between the presses
    // doesn't matter.
    if (!pointer.hasHit || !isSamePlace) return true;
    // On the same object a quick second tap is left out only if it has QuickTaps that don't take
    // it. On another object at the same spot, a press 0.2 seconds after the last release is left
    // out, and one after 0.3 seconds counts.
    if (pointer.lastPressed == taker)
        return !isDoubleClick || !quickTaps || quickTaps->areTaken || GoesOnTapping(pointer, report, taker);
    return !isNextFrame && !isDoubleClick;
}
// Whoever taps a third time after a double-click means it.
bool Input::GoesOnTapping(const Pointer& pointer, const PressReport& report, const SceneObject* taker) const {
    // leftOut moves along with each press that goes on. With presses at 0, 0.1 and 0.3 seconds and
    // the second left out, the third is 0.2 after it and counts, and one at 0.5 is measured from
    // the third.
    return pointer.lastPressed == taker && report.moment && pointer.leftOut &&
           std::abs(*report.moment - *pointer.leftOut) < TapsThatGoOn;
}

bool Input::IsOverUI(Vector2 pixel) const {
    // Asks every UI raycaster, not just the one that was hit, for another may hold gestures back
    // at that pixel.
    return std::ranges::any_of(raycasters,
                               [pixel](IRaycaster* one) { return one->IsUI() && one->StopsGestures(pixel); });
}

// What is not meant gets no tap. But whoever begins to move the world or a list there goes on doing so.
void Input::Press(Pointer& pointer, const PressReport& report) {
    const PointerHit hit = Look(pointer);
    SceneObject* under = hit.object.Get();
    const bool isMeant = IsMeant(pointer, report, under);
    // Asked before leftOut and lastPressed change, since GoesOnTapping reads both.
    if (!isMeant || GoesOnTapping(pointer, report, Taker(under))) pointer.leftOut = report.moment;
    else pointer.leftOut.reset();
    somethingWentDown |= isMeant;
    pointerWentDown |= isMeant && pointer.finger == 0;
    pointer.isDown = true;
    pointer.isDragging = false;
    pointer.canClick = isMeant;
    // A press that was left out keeps the old value, so that the next one is still compared with
    // the last that counted.
    if (isMeant) pointer.hasHit = Allows(hit.object) && Taker(under);
    pointer.pressPosition = pointer.position;
    pointer.pressed = pointer.dragged = nullptr;
    const bool isOnScreen = under && under->GetHereOrAbove<StandsStill>();
    const bool isOverUI = isOnScreen || IsOverUI(pointer.position);
    // UI was hit, but nothing there stops gestures: the press may still turn into moving the
    // world.
    pointer.isOnSign = hit.isUI && !isOverUI;
    // Told even of presses that aren't meant or allowed, so that moving the world still works.
    gestures.Down(pointer.finger, pointer.position, isOverUI);

    // A press that counts takes the selection away unless it falls on the selected object or
    // something below it that has no select handler of its own.
    if (isMeant && selected && FindHandler<ISelectHandler>(under) != selected.Get()) Select(nullptr);
    if (!Allows(hit.object)) return;

    // Set even if the press isn't meant: a list can still be dragged from there.
    pointer.dragged = FindHandler<IDragHandler>(under);
    if (isMeant) {
        pointer.pressed = Taker(under);
        const double now = Frame::Get().UnscaledTime();
        // Here the time of frames counts, not the moments of the reports. A third quick press
        // gives 3 clicks.
        const bool isSecond = pointer.pressed == pointer.lastPressed && now - pointer.lastClick < DoubleClick;
        pointer.clicks = isSecond ? pointer.clicks + 1 : 1;
        pointer.lastClick = now;
        pointer.lastPressed = pointer.pressed;
        Tell(pointer.pressed, &IPointerDownHandler::OnPointerDown, pointer);
    }
    // Asked again, for OnPointerDown may have changed what is allowed.
    if (Allows(pointer.dragged)) Tell(pointer.dragged, &IDragInitHandler::OnDragInit, pointer);
}

void Input::Release(Pointer& pointer, Moment moment) {
    // A release without a press before it does nothing.
    if (!std::exchange(pointer.isDown, false)) return;
    if (!pointer.isDragging && pointer.canClick) {
        // Counted from the release from now on, so a long press doesn't use up the time in which
        // IsMeant looks for a second tap.
        pointer.lastClick = Frame::Get().UnscaledTime();
        pointer.letGo = moment;
    }
    Look(pointer);
    // Told before canClick is read, so a handler can still refuse the click here.
    if (Allows(pointer.pressed)) Tell(pointer.pressed, &IPointerUpHandler::OnPointerUp, pointer);

    SceneObject* clicked = FindHandler<IPointerClickHandler>(pointer.under.Get());
    // The nearest click handler under the pointer must be the one that holds the press: sliding
    // off a button or onto another one gives no click.
    if (clicked && pointer.pressed == clicked && pointer.canClick) {
        if (Allows(pointer.pressed)) Tell(pointer.pressed, &IPointerClickHandler::OnPointerClick, pointer);
    } else if (pointer.isDragging && Allows(pointer.under)) {
        // Something is dropped only where no click was due, and the drop is told before the end of
        // the drag.
        Tell(Handle(FindHandler<IDropHandler>(pointer.under.Get())), &IDropHandler::OnDrop, pointer);
    }
    if (pointer.isDragging && Allows(pointer.dragged)) {
        Tell(pointer.dragged, &IDragEndHandler::OnDragEnd, pointer);
    }
    pointer.isDragging = false;
    pointer.pressed = pointer.dragged = nullptr;
    // A lifted finger rests on nothing, so what it had entered is left. The mouse stays where it
    // is.
    if (pointer.finger != 0 && Allows(pointer.entered)) Enter(pointer, nullptr);
    gestures.Up(pointer.finger);
}

// Ends press and drag early, without a click. isDown stays true, so the later Release still
// reaches the gestures. Both objects are taken out of the pointer first, so a handler that lets go
// again finds nothing held.
void Input::LetGo(Pointer& pointer) {
    if (!pointer.isDown) return;
    pointer.canClick = false;
    const Handle<SceneObject> pressed = std::exchange(pointer.pressed, nullptr);
    const Handle<SceneObject> dragged = std::exchange(pointer.dragged, nullptr);
    Tell(pressed, &IPointerUpHandler::OnPointerUp, pointer);
    if (std::exchange(pointer.isDragging, false)) Tell(dragged, &IDragEndHandler::OnDragEnd, pointer);
}

void Input::LetGo(const SceneObject& object) {
    const auto isBelow = [&object](const Handle<SceneObject>& held) { return held && held->IsBelow(object); };
    for (auto& [finger, pointer] : pointers) {
        if (isBelow(pointer.pressed) || isBelow(pointer.dragged)) LetGo(pointer);
    }
}

void Input::StandsForAnother(const SceneObject& object) {
    // Counts only while reports are told, for only then can a later press of the same step meet
    // the change.
    if (isTelling) changed.emplace_back(&object);
}

void Input::Turn(float notches) {
    Pointer& pointer = PointerOf(0);
    const PointerHit hit = Look(pointer);
    if (Allows(hit.object)) {
        // Set just for this call, so other events carry no scroll.
        pointer.scroll = notches;
        Tell(Handle(FindHandler<IScrollHandler>(hit.object.Get())), &IScrollHandler::OnScroll, pointer);
        pointer.scroll = 0;
    }
    // Told also when a handler has scrolled; whoever listens can tell by isOverUI.
    gestures.Wheel(pointer.position, notches, IsOverUI(pointer.position));
}

// ---- keys ----

void Input::Select(SceneObject* object) {
    if (selected == object) return;
    const Handle<SceneObject> before = std::exchange(selected, Handle<SceneObject>(object));
    Tell(before, &IDeselectHandler::OnDeselect);
    // OnDeselect may itself have selected something else. Then that one has been told already, and
    // this object is not.
    if (selected == object) Tell(selected, &ISelectHandler::OnSelect);
}

void Input::Press(Key key, bool isRepeated) {
    if (!isRepeated) {
        somethingWentDown = true;
        // Told first, whatever is selected or allowed.
        keyDowns.Emit(key);
    }
    if (!Allows(selected)) return;
    for (const Handle<Behaviour>& behaviour : selected->Behaviours()) {
        ITypingHandler* typing = HandlerIn<ITypingHandler>(behaviour);
        // The first handler that uses the key keeps it from submitting, cancelling or moving.
        if (typing && typing->OnKey(key)) return;
    }
    const bool isSubmit = key == Key::Enter || key == Key::Space;
    // A key held down submits or cancels once, while the arrows below go on moving.
    if (isSubmit && !isRepeated) Tell(selected, &ISubmitHandler::OnSubmit);
    if (key == Key::Escape && !isRepeated) Tell(selected, &ICancelHandler::OnCancel);
    switch (key) {
        case Key::Left: return Tell(selected, &IMoveHandler::OnMove, {-1, 0});
        case Key::Right: return Tell(selected, &IMoveHandler::OnMove, {1, 0});
        case Key::Up: return Tell(selected, &IMoveHandler::OnMove, {0, 1});
        case Key::Down: return Tell(selected, &IMoveHandler::OnMove, {0, -1});
        default: return;
    }
}

// ---- what makes it work ----

void Input::Add(Lifetime& lifetime, IRaycaster& raycaster) {
    raycasters.push_back(&raycaster);
    // Kept as a bare pointer, so the raycaster must not be gone before the lifetime ends and takes
    // it out.
    lifetime.Add(Subscription([this, added = &raycaster] {
        auto found = std::ranges::find(raycasters, added);
        if (found != raycasters.end()) raycasters.erase(found);
    }));
}

void Input::Restrict(std::function<bool(const SceneObject&)> filter) {
    // Everything held is let go before the new filter counts, so no press goes on under an object
    // that is now shut out.
    for (auto& [finger, pointer] : pointers) LetGo(pointer);
    allows = std::move(filter);
}

}  // namespace dawn
