#pragma once

#include <string>
#include <vector>

#include "engine/base/Object.h"

namespace dawn {

// What designers have objects do when something happens. A class that has such an event has a field for it:
//
//     EventList onFinished;                                            // Invoke(onFinished);
//     onFinished: [{ target: "ShopPopup", action: "Show" }]            // in content
//
// and the target's class names its actions beside its fields:
//
//     fields.AddAction("Show", [this] { Show(); });
struct EventCall {
    Handle<Mortal> target;
    std::string action;

    void Describe(Fields& fields);
};
using EventList = std::vector<EventCall>;

// In order. Targets that are gone are passed over, an action that the target doesn't have is an error in the log.
void Invoke(const EventList& events);

}  // namespace dawn
