/*
 * Draws a place in a list of weights by chance, with larger weights winning more often.
 */
#include "engine/random/Picks.h"

namespace dawn {

int RandomIndexByWeight(std::span<const float> weights) {
    float total = 0;
    for (float weight : weights) total += weight;
    if (!(total > 0)) return -1;
    float drawn = Random::Engine().Float(0, total);
    float sum = 0;
    for (size_t i = 0; i < weights.size(); ++i) {
        sum += weights[i];
        // A weight of 0 must not win on a draw of 0.
        if (weights[i] > 0 && sum >= drawn) return static_cast<int>(i);
    }
    return -1;
}

}  // namespace dawn
