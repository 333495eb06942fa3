/*
 * Keeps the shared record by which handles learn that their object is gone, and words the error
 * for using one that leads nowhere.
 */
#include "engine/base/Object.h"

#include <string>

#include "engine/base/Errors.h"

namespace dawn {

// Its end is "[T = dawn::Button]".
void detail::RaiseNothingThere(const char* function) {
    std::string name = function;
    name = name.substr(name.rfind(" = ") + 3);
    name.pop_back();
    if (const size_t space = name.rfind("::"); space != name.npos) name = name.substr(space + 2);
    throw InvalidOperation("there is no " + name +
                           ": it is gone or was never there, or nothing has set the field that leads to it");
}

// The object itself is the first user, so the record lasts until it and its handles have all let
// go.
Mortal::Mortal() : life(new Life{1, true}) {}

Mortal::~Mortal() {
    life->alive = false;
    Release(life);
}

bool Mortal::IsDestroyed() const { return !life->alive; }

void Mortal::EndLife() { life->alive = false; }

}  // namespace dawn
