#pragma once

#include "engine/base/Enums.h"
#include "engine/models/Grain.h"

namespace dawn {

#define GROUND_KINDS(X)                                                                                               \
    X(Desert, 0) X(Grass, 1) X(Snow, 2) X(Ash, 3) X(Concrete, 4) X(Asphalt, 5) X(Water, 6) X(Soil, 7)                 \
    X(Salt, 8) X(Seabed, 9) X(Slag, 10) X(Moss, 11) X(Stone, 12) X(Paving, 13) X(Rails, 14) X(Planks, 15)             \
    X(Cinder, 16) X(Bricks, 17) X(Leaves, 18) X(Clouds, 19) X(Lawn, 20) X(Scorched, 21)
NAMED_ENUM(GroundKind, int32_t, GROUND_KINDS)

// A place with what differs from one to the next there, 0 to 1: over some metres, and from hand to hand.
struct GroundSpot {
    Vector2 at;
    float broad, fine;

    static GroundSpot At(Vector2 place) {
        return {place, Noise(place * 0.11f) * 0.6f + Noise(place * 0.37f) * 0.4f,
                Noise(place * 2.3f) * 0.5f + Grain(CellOf(place.x * 9), CellOf(place.y * 9)) * 0.5f};
    }
};

// The colour of the ground itself, without anything that lies on it.
Color ColorOf(GroundKind kind, const GroundSpot& spot);

// Shared by all that paint the ground.
namespace ground {
inline Color Mix(uint32_t dark, uint32_t light, float t) { return Lerp(Color::Hex(dark), Color::Hex(light), t); }
inline float Within(float value) { return value - static_cast<float>(CellOf(value)); }
}  // namespace ground

}  // namespace dawn
