#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/content/Json.h"

// What a server may say, whoever runs it. Each answer is cut to that before anybody sees it. What games let their
// players write, the largest clan, and what waits for somebody who was away for half a year are all far below.
namespace dawn {

constexpr size_t LongestAnswer = 2 << 20;  // in bytes
constexpr size_t MostClanEvents = 4;       // those of this week and of an earlier one
constexpr size_t MostActions = 30;         // told at once, and remembered as done
constexpr size_t LongestActionId = 150;

// Whether an answer, as JSON, has so many values that a frame would stand still while they are read.
bool HasTooManyValues(std::string_view json);

// Gives the answer with as much of each list and text as there may be. `isCut` becomes true where that isn't all.
Json WithinLimits(const Json& answer, bool& isCut);

// For texts in saves, which may be older than these limits.
std::string LimitedText(const std::string& text);

// Keeps the newest ones: what servers tell must not pile up in a save.
template <class T>
void KeepLast(std::vector<T>& all, size_t most) {
    if (all.size() > most) all.erase(all.begin(), all.end() - static_cast<std::ptrdiff_t>(most));
}
template <class Key, class Value>
void KeepLast(OrderedMap<Key, Value>& all, size_t most) {
    if (all.Count() <= most) return;
    OrderedMap<Key, Value> kept;
    size_t older = all.Count() - most;
    for (const auto& [key, value] : all) {
        if (older > 0) --older;
        else kept.Set(key, value);
    }
    all = std::move(kept);
}

}  // namespace dawn
