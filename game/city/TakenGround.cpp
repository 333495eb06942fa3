/*
 * Answers quickly whether a circle is free by sorting what is taken into squares of 24. Take
 * enters a circle in each square that its bounds reach, and IsFree looks through the squares of
 * its own bounds. Two circles that overlap share a square, so none is missed.
 */
#include "game/city/TakenGround.h"

#include <algorithm>

#include "framework/core/MathHelper.h"

namespace dawn {

template <class Visit>
bool TakenGround::ForEachSquare(Vector3 place, float room, Visit visit) {
    constexpr float Length = 24;
    const auto squareOf = [](float at) { return FloorToInt(at / Length); };
    for (int x = squareOf(place.x - room); x <= squareOf(place.x + room); ++x) {
        for (int z = squareOf(place.z - room); z <= squareOf(place.z + room); ++z) {
            // Packs both indices into one key. Without the cast to unsigned, a negative z would
            // fill the upper half and overwrite x.
            if (!visit(int64_t{x} << 32 | static_cast<uint32_t>(z))) return false;
        }
    }
    return true;
}

void TakenGround::Take(Vector3 place, float room) {
    ForEachSquare(place, room, [&](int64_t square) {
        squares[square].push_back({place, room});
        return true;
    });
}

bool TakenGround::IsFree(Vector3 place, float room) const {
    return ForEachSquare(place, room, [&](int64_t square) {
        const auto found = squares.find(square);
        return found == squares.end() || std::ranges::none_of(found->second, [&](const Taken& other) {
                   return DistanceLessThanBothRadiuses(other.place, other.room, place, room);
               });
    });
}

}  // namespace dawn
