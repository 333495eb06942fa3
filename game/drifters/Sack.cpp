/*
 * Draws lots without putting them back. Roll turns what is left of each entry into a weight,
 * DrawByWeight picks an index in proportion, and the entry's count then lowers its chance for the
 * next draw.
 */
#include "game/drifters/Sack.h"

#include <algorithm>

#include "engine/frame/Frame.h"
#include "engine/random/Random.h"

namespace dawn {

Random& DriftersLuck() {
    struct Luck {
        Random random;
    };
    return Frame::Get().Own<Luck>().random;
}

int DrawByWeight(const std::vector<float>& weights) {
    float total = 0, sum = 0;
    for (float weight : weights) total += weight;
    if (total <= 0) return -1;
    const float drawn = DriftersLuck().Float(0, total);
    for (size_t i = 0; i < weights.size(); ++i) {
        sum += weights[i];
        // With weights 2, 0, 1 and 2.5 drawn, the sums are 2, 2, 3, so index 2 wins. The test for
        // a positive weight keeps a drawn 0 from choosing an empty lot in front.
        if (weights[i] > 0 && sum >= drawn) return static_cast<int>(i);
    }
    return -1;
}

Sack Sack::FromMaxes(const std::vector<int>& maxes) {
    std::vector<std::shared_ptr<ISackEntry>> entries;
    for (int max : maxes) entries.push_back(std::make_shared<SackEntry>(max));
    return Sack(std::move(entries));
}

int Sack::Roll() {
    const auto isIn = [](const auto& entry) { return !entry->IsExcludedFromRoll(); };
    const auto canCome = [&](const auto& entry) { return isIn(entry) && !entry->IsMaxReached(); };
    if (std::ranges::none_of(entries, canCome)) {
        if (std::ranges::none_of(entries, isIn)) return -1;
        // Excluded entries are reset too, even if they had lots left.
        for (const auto& entry : entries) entry->Reset();
    }
    std::vector<float> weights;
    for (const auto& entry : entries) weights.push_back(canCome(entry) ? static_cast<float>(entry->Weight()) : 0);
    const int drawn = DrawByWeight(weights);
    if (drawn >= 0) entries[static_cast<size_t>(drawn)]->Increase();
    return drawn;
}

}  // namespace dawn
