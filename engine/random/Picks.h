#pragma once

#include <span>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/Errors.h"
#include "engine/random/Random.h"

// Picks from lists by chance: vectors, arrays, spans. Where there is nothing to pick, the answer is an empty value.
namespace dawn {

template <class List>
using ElementOf = std::remove_cvref_t<decltype(std::declval<List&>()[0])>;

template <class List>
ElementOf<List> RandomElement(const List& list) {
    if (std::size(list) == 0) return {};
    return list[static_cast<size_t>(Random::Engine().Int(0, static_cast<int>(std::size(list))))];
}

// Gives the first member that fits, from a random place on and around.
template <class List, class Condition>
ElementOf<List> RandomElement(const List& list, Condition&& fits) {
    size_t count = std::size(list);
    if (count == 0) return {};
    size_t start = static_cast<size_t>(Random::Engine().Int(0, static_cast<int>(count)));
    for (size_t i = 0; i < count; ++i) {
        const auto& element = list[(start + i) % count];
        if (fits(element)) return element;
    }
    return {};
}

// Draws the place of one of the weights, in proportion to them; -1 when all are 0.
int RandomIndexByWeight(std::span<const float> weights, Random& random = Random::Engine());

// A weight below 0 means that nothing is picked.
template <class List, class Weight>
ElementOf<List> RandomElementByWeight(const List& list, Weight&& weightOf) {
    std::vector<float> weights;
    for (const auto& element : list) {
        float weight = weightOf(element);
        if (weight < 0) return {};
        weights.push_back(weight);
    }
    int index = RandomIndexByWeight(weights);
    if (index < 0) return {};
    return list[static_cast<size_t>(index)];
}

// Shuffles only the part from `first` up to and including `last`.
template <class List>
void Shuffle(List& list, int first, int last) {
    for (int i = last; i > first; --i) {
        std::swap(list[static_cast<size_t>(i)], list[static_cast<size_t>(Random::Picks().Int(first, i + 1))]);
    }
}

template <class List>
void Shuffle(List& list) {
    Shuffle(list, 0, static_cast<int>(std::size(list)) - 1);
}

// Shuffles by draws of the engine's source, from the front on. Wheels, boards and offers are shuffled in this way.
template <class List>
void ShuffleFromStart(List& list) {
    int count = static_cast<int>(std::size(list));
    for (int i = 0; i < count; ++i) {
        std::swap(list[static_cast<size_t>(i)], list[static_cast<size_t>(Random::Engine().Int(i, count))]);
    }
}

// Gives `count` different members in random order, or all of them in their own order when there are no more.
template <class List>
std::vector<ElementOf<List>> ChooseRandomElements(const List& list, int count) {
    if (count < 0) throw ArgumentOutOfRange("count");
    std::vector<ElementOf<List>> chosen(std::begin(list), std::end(list));
    if (static_cast<size_t>(count) >= chosen.size()) return chosen;
    Shuffle(chosen);
    chosen.erase(chosen.begin() + count, chosen.end());
    return chosen;
}

}  // namespace dawn
