#pragma once

#include <string_view>

#include "engine/scene/SceneObject.h"

// What a behaviour implements to be told of the pointer, the keys and the selection. Of the object that lies under the
// pointer and those above it in the tree, the nearest one with an enabled handler of that kind is told.
namespace dawn {

// The mouse or a finger. Positions are pixels from the lower left corner of the window.
struct PointerEvent {
    int finger = 0;  // 0 is the mouse, or the first finger
    Vector2 position, delta, pressPosition;
    float scroll = 0;             // the wheel, in notches away from the player
    Handle<SceneObject> under;    // what lies under it now
    Vector3 point;                // where in the world it meets that
    Handle<SceneObject> pressed;  // what took the press
    Handle<SceneObject> dragged;
    bool isDragging = false;
    int clicks = 0;        // 2 in the second click of a double click
    bool canClick = true;  // a handler can say no: the press then ends without a click
};

struct IPointerEnterHandler {
    virtual ~IPointerEnterHandler() = default;
    virtual void OnPointerEnter(PointerEvent& event) = 0;
};
struct IPointerExitHandler {
    virtual ~IPointerExitHandler() = default;
    virtual void OnPointerExit(PointerEvent& event) = 0;
};
struct IPointerDownHandler {
    virtual ~IPointerDownHandler() = default;
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
struct IPointerUpHandler {
    virtual ~IPointerUpHandler() = default;
    virtual void OnPointerUp(PointerEvent& event) = 0;
};
// Released over the handler that took the press. A drag that begins on another one meanwhile ends the press.
struct IPointerClickHandler {
    virtual ~IPointerClickHandler() = default;
    virtual void OnPointerClick(PointerEvent& event) = 0;
};

// Only what has this can be dragged; the other drag handlers are told along with it.
struct IDragHandler {
    virtual ~IDragHandler() = default;
    virtual void OnDrag(PointerEvent& event) = 0;
};
// Is called at the press, before it is known whether there will be a drag.
struct IDragInitHandler {
    virtual ~IDragInitHandler() = default;
    virtual void OnDragInit(PointerEvent& event) = 0;
};
struct IDragBeginHandler {
    virtual ~IDragBeginHandler() = default;
    virtual void OnDragBegin(PointerEvent& event) = 0;
};
struct IDragEndHandler {
    virtual ~IDragEndHandler() = default;
    virtual void OnDragEnd(PointerEvent& event) = 0;
};
// Something dragged was let go over it.
struct IDropHandler {
    virtual ~IDropHandler() = default;
    virtual void OnDrop(PointerEvent& event) = 0;
};
struct IScrollHandler {
    virtual ~IScrollHandler() = default;
    virtual void OnScroll(PointerEvent& event) = 0;
};

enum class Key {
    Other,
    Escape,
    Enter,
    Space,
    Tab,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    // What a system's keys do together, while somebody writes.
    Copy,
    Cut,
    Paste,
    SelectAll,
    SelectLeft,
    SelectRight,
    SelectHome,
    SelectEnd,
    WordLeft,
    WordRight,
    SelectWordLeft,
    SelectWordRight,
    WordBackspace,
    WordDelete
};

// The rest is for the object that is selected.
struct ISelectHandler {
    virtual ~ISelectHandler() = default;
    virtual void OnSelect() = 0;
};
struct IDeselectHandler {
    virtual ~IDeselectHandler() = default;
    virtual void OnDeselect() = 0;
};
struct ITypingHandler {
    virtual ~ITypingHandler() = default;
    virtual void OnText(std::string_view text) = 0;
    // False for a key that it has no use for: that may then submit, cancel or move.
    virtual bool OnKey(Key key) = 0;
};
struct ISubmitHandler {
    virtual ~ISubmitHandler() = default;
    virtual void OnSubmit() = 0;
};
struct ICancelHandler {
    virtual ~ICancelHandler() = default;
    virtual void OnCancel() = 0;
};
struct IMoveHandler {
    virtual ~IMoveHandler() = default;
    virtual void OnMove(Vector2 direction) = 0;
};

}  // namespace dawn
