#pragma once

#include "game/events/BaseEventController.h"

namespace dawn {

// Cards in a barn, and a bullet in a cylinder: cities with a game of chance, whose settings make the difference.
class RanchEventController : public BaseEventController {
public:
    EventID ID() const override { return EventID::Ranch; }
};
class BulletEventController : public BaseEventController {
public:
    EventID ID() const override { return EventID::Bullet; }
};

}  // namespace dawn
