#pragma once

#include <span>

#include "engine/models/Mesh.h"

namespace dawn {

// What the truck gets on its way, once it is a house on wheels: something from every city that it has been to.
struct TruckPart {
    Vector3 place;  // the place of its middle, from the truck's own
    void (*add)(Mesh& mesh);
};

// The parts in the order in which the truck gets them.
std::span<const TruckPart> TruckPartsOfCities();

}  // namespace dawn
