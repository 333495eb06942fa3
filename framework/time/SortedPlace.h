#pragma once

#include <compare>
#include <cstddef>
#include <vector>

namespace dawn {

// Where a new item goes in a sorted list: to the first equal one that halving the list meets, or else where it belongs.
// This decides the order of what is due at the same time. `compare` says how an item stands to the new one.
template <class Item, class Compare>
size_t SortedPlace(const std::vector<Item>& items, Compare compare) {
    size_t low = 0, high = items.size();
    while (low < high) {
        const size_t middle = low + (high - 1 - low) / 2;
        const auto order = compare(items[middle]);
        if (order == 0) return middle;
        if (order < 0) low = middle + 1;
        else high = middle;
    }
    return low;
}

}  // namespace dawn
