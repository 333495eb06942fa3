#pragma once

#include <algorithm>
#include <limits>
#include <type_traits>
#include <vector>

namespace dawn {

// Picks by chance are in engine/random/Picks.h.

// Steps through a list in a circle. From something that is not in it, both lead to the first; an empty list gives a
// blank value.
template <class T>
T NextOrFirst(const std::vector<T>& list, const T& current) {
    if (list.empty()) return T{};
    auto found = std::find(list.begin(), list.end(), current);
    return found == list.end() || found + 1 == list.end() ? list.front() : found[1];
}

template <class T>
T PreviousOrLast(const std::vector<T>& list, const T& current) {
    if (list.empty()) return T{};
    auto found = std::find(list.begin(), list.end(), current);
    if (found == list.end()) return list.front();
    return found == list.begin() ? list.back() : found[-1];
}

// Gives the first element for which `measure` is smallest, or a blank value where there is none.
template <class List, class Measure>
auto SelectMin(const List& list, Measure&& measure) {
    std::remove_cvref_t<decltype(*std::begin(list))> best{};
    float least = std::numeric_limits<float>::max();
    for (const auto& element : list) {
        const float value = measure(element);
        if (value >= least || value != value) continue;
        least = value;
        best = element;
    }
    return best;
}

}  // namespace dawn
