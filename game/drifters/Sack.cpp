#include "game/drifters/Sack.h"

#include <algorithm>
#include <bit>

#include "engine/frame/Frame.h"
#include "engine/random/Picks.h"

namespace dawn {

Random& DriftersLuck() {
    struct Luck {
        Random random{std::bit_cast<uint64_t>(RealTime::Now())};
    };
    return Frame::Get().Own<Luck>().random;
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
        for (const auto& entry : entries) entry->Reset();
    }
    std::vector<float> weights;
    for (const auto& entry : entries) weights.push_back(canCome(entry) ? static_cast<float>(entry->Weight()) : 0);
    const int drawn = RandomIndexByWeight(weights, DriftersLuck());
    if (drawn >= 0) entries[static_cast<size_t>(drawn)]->Increase();
    return drawn;
}

}  // namespace dawn
