#pragma once

#include "engine/scene/Behaviour.h"
#include "framework/core/MessageRouting.h"

// What the player does, as messages for designers: see MessageRouting.h.
namespace dawn {

// Tells about each click on the button of its object.
class ButtonMessageSender : public Behaviour {
public:
    Gate gate;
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
