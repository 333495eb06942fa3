/*
 * Computes smooth noise from a fixed table, with no state, so the same arguments give the same
 * result. Noise() scales the point, finds the grid cell around it, hashes each corner of that cell
 * through the table and turns the hash into a number, either directly or as the dot product with a
 * gradient. It then blends the corners axis by axis with the weights from Smooth(). NoiseSum()
 * calls it once per octave and divides by the summed strengths.
 */
#include "framework/core/Noise.h"

#include <cmath>
#include <cstdint>

namespace dawn {

namespace {

// Ken Perlin's permutation of the numbers up to 255.
constexpr uint8_t permutation[] = {
    151, 160, 137, 91,  90,  15,  131, 13,  201, 95,  96,  53,  194, 233, 7,   225, 140, 36,  103, 30,  69,  142,
    8,   99,  37,  240, 21,  10,  23,  190, 6,   148, 247, 120, 234, 75,  0,   26,  197, 62,  94,  252, 219, 203,
    117, 35,  11,  32,  57,  177, 33,  88,  237, 149, 56,  87,  174, 20,  125, 136, 171, 168, 68,  175, 74,  165,
    71,  134, 139, 48,  27,  166, 77,  146, 158, 231, 83,  111, 229, 122, 60,  211, 133, 230, 220, 105, 92,  41,
    55,  46,  245, 40,  244, 102, 143, 54,  65,  25,  63,  161, 1,   216, 80,  73,  209, 76,  132, 187, 208, 89,
    18,  169, 200, 196, 135, 130, 116, 188, 159, 86,  164, 100, 109, 198, 173, 186, 3,   64,  52,  217, 226, 250,
    124, 123, 5,   202, 38,  147, 118, 126, 255, 82,  85,  212, 207, 206, 59,  227, 47,  16,  58,  17,  182, 189,
    28,  42,  223, 183, 170, 213, 119, 248, 152, 2,   44,  154, 163, 70,  221, 153, 101, 155, 167, 43,  172, 9,
    129, 22,  39,  253, 19,  98,  108, 110, 79,  113, 224, 232, 178, 185, 112, 104, 218, 246, 97,  228, 251, 34,
    242, 193, 238, 210, 144, 12,  191, 179, 162, 241, 81,  51,  145, 235, 249, 14,  239, 107, 49,  192, 214, 31,
    181, 199, 106, 157, 184, 84,  204, 176, 115, 121, 50,  45,  127, 4,   150, 254, 138, 236, 205, 93,  222, 114,
    67,  29,  24,  72,  243, 141, 128, 195, 78,  66,  215, 61,  156, 180};
static_assert(sizeof permutation == 256);

constexpr float diagonal = 0.70710677f, root2 = 1.4142135f;
constexpr Vector3 gradients2D[] = {{1, 0},
                                   {-1, 0},
                                   {0, 1},
                                   {0, -1},
                                   {diagonal, diagonal},
                                   {-diagonal, diagonal},
                                   {diagonal, -diagonal},
                                   {-diagonal, -diagonal}};
// Twelve directions, four of them repeated to fill sixteen places, so that `hash & 15` can pick
// one without a division.
constexpr Vector3 gradients3D[] = {{1, 1, 0},  {-1, 1, 0},  {1, -1, 0}, {-1, -1, 0}, {1, 0, 1},  {-1, 0, 1},
                                   {1, 0, -1}, {-1, 0, -1}, {0, 1, 1},  {0, -1, 1},  {0, 1, -1}, {0, -1, -1},
                                   {1, 1, 0},  {-1, 1, 0},  {0, -1, 1}, {0, -1, -1}};

Vector3 Gradient(int dimensions, int hash) {
    if (dimensions == 1) return {hash & 1 ? -1.0f : 1.0f};
    return dimensions == 2 ? gradients2D[hash & 7] : gradients3D[hash & 15];
}

// Runs from 0 to 1 with no slope or curvature at either end, so neighbouring cells join without a
// visible crease. Halfway it gives 0.125 * 4 = 0.5.
float Smooth(float t) { return t * t * t * (t * (6 * t - 15) + 10); }

}  // namespace

float Noise(NoiseMethodType type, int dimensions, Vector3 point, float frequency) {
    const float coordinates[] = {point.x * frequency, point.y * frequency, point.z * frequency};
    int cell[3] = {};
    float inCell[3] = {};
    for (int axis = 0; axis < dimensions; ++axis) {
        // Rounds down, not towards zero: -0.25 lies in cell -1, which the mask makes 255, at 0.75
        // within it. The mask also makes the pattern repeat after 256 cells.
        float floor = std::floor(coordinates[axis]);
        cell[axis] = static_cast<int>(ToLong(floor) & 255);
        inCell[axis] = coordinates[axis] - floor;
    }

    // The corners of the cell: bit 0 of their number is one step along x, bit 1 along y, bit 2 along z.
    float values[8];
    // There is room for eight corners and three axes, so `dimensions` must be from 1 to 3.
    for (int corner = 0; corner < 1 << dimensions; ++corner) {
        int hash = 0;
        float offset[3] = {};
        for (int axis = 0; axis < dimensions; ++axis) {
            int step = corner >> axis & 1;
            // Each axis is mixed into the hash of the one before. The mask keeps the index inside
            // the table: cell 255 with a step wraps to entry 0, just as the next cell does.
            hash = permutation[(hash + cell[axis] + step) & 255];
            offset[axis] = inCell[axis] - static_cast<float>(step);
        }
        values[corner] = type == NoiseMethodType::Value
                             ? static_cast<float>(hash)
                             : Dot(Gradient(dimensions, hash), Vector3{offset[0], offset[1], offset[2]});
    }
    // Each pass blends pairs that differ in bit 0 and halves the list, which moves the next axis
    // into bit 0: 8, 4, 2, 1 values. Writing in place works because `i` is never beyond `2 * i`.
    for (int axis = 0; axis < dimensions; ++axis) {
        float t = Smooth(inCell[axis]);
        for (int i = 0; i < 1 << (dimensions - axis - 1); ++i) values[i] = Lerp(values[2 * i], values[2 * i + 1], t);
    }

    if (type == NoiseMethodType::Value) return values[0] / 255;
    // Stretches the result to about -1 to 1. In one dimension the middle of a cell gives at most
    // 0.5, hence 2; in two, a diagonal gradient there gives 0.7071, hence the root of 2.
    return values[0] * (dimensions == 1 ? 2 : dimensions == 2 ? root2 : 1);
}

float NoiseSum(NoiseMethodType type, int dimensions, Vector3 point, float frequency, int octaves, float lacunarity,
               float persistence) {
    float sum = Noise(type, dimensions, point, frequency);
    float amplitude = 1, range = 1;
    for (int octave = 1; octave < octaves; ++octave) {
        frequency *= lacunarity;
        amplitude *= persistence;
        range += amplitude;
        sum += Noise(type, dimensions, point, frequency) * amplitude;
    }
    // Three octaves with a persistence of 0.5 have a range of 1 + 0.5 + 0.25 = 1.75.
    return sum / range;
}

}  // namespace dawn
