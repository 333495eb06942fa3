#include "framework/core/MathHelper.h"

#include "engine/random/Random.h"

namespace dawn {

std::optional<int> RandomMinMaxInclusive::RollNewRandom() {
    if (static_cast<int64_t>(previousGenerated.size()) > int64_t{max} - min) return std::nullopt;
    auto isUsed = [this](int number) {
        return std::find(previousGenerated.begin(), previousGenerated.end(), number) != previousGenerated.end();
    };
    int number = Random::Engine().Int(min, max + 1);
    while (isUsed(number)) number = Random::Engine().Int(min, max + 1);
    return previousGenerated.emplace_back(number);
}

}  // namespace dawn
