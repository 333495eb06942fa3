#pragma once

#include "engine/input/Handlers.h"
#include "engine/scene/Behaviour.h"
#include "framework/core/MessageRouting.h"

// What the player does, as messages for designers: see MessageRouting.h.
namespace dawn {

// Tells about each click on its object, be it a button or a picture.
class ButtonMessageSender : public Behaviour, public IPointerClickHandler {
public:
    Gate gate;
    void OnPointerClick(PointerEvent& event) override;
    void Describe(Fields& fields) override { FIELDS(gate); }

protected:
    void OnStart() override;
};

// Hands a reactor every press on the screen, whatever lies under it, with its position.
class AnyClickAtAllReactor : public Behaviour, public IUpdated {
public:
    Handle<MessageReactor> reactor;
    void Update() override;
    void Describe(Fields& fields) override { FIELDS(reactor); }
};

}  // namespace dawn
