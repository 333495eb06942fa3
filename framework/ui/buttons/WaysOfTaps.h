#pragma once

#include "engine/input/Handlers.h"
#include "engine/scene/Behaviour.h"

// Where taps and drags go that begin on an object.
namespace dawn {

// A drag that begins here moves nothing: what lies behind doesn't scroll.
class DragBlocker : public Behaviour, public IDragHandler {
    void OnDrag(PointerEvent&) override {}
};

// What has a use for taps itself, such as a picture that explains itself, lets the button below it react as well.
class TapForwarder : public Behaviour,
                     public IPointerDownHandler,
                     public IPointerUpHandler,
                     public IPointerClickHandler {
    void OnPointerDown(PointerEvent& event) override { PassOn(&IPointerDownHandler::OnPointerDown, event); }
    void OnPointerUp(PointerEvent& event) override { PassOn(&IPointerUpHandler::OnPointerUp, event); }
    void OnPointerClick(PointerEvent& event) override { PassOn(&IPointerClickHandler::OnPointerClick, event); }

    template <class Handler>
    void PassOn(void (Handler::*call)(PointerEvent&), PointerEvent& event) const {
        if (Handler* above = Owner().GetAbove<Handler>()) (above->*call)(event);
    }
};

}  // namespace dawn
