#include "engine/base/Object.h"

namespace dawn {

Mortal::Mortal() : life(new Life{1, true}) {}

Mortal::~Mortal() {
    life->alive = false;
    Release(life);
}

bool Mortal::IsDestroyed() const { return !life->alive; }

void Mortal::EndLife() { life->alive = false; }

}  // namespace dawn
