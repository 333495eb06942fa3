#pragma once

#include <functional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/reactive/Lifetime.h"

namespace dawn {

// What the player meets for the first time: buildings, heroes, travellers, events, moments of the story, parts of the
// truck, surprises, and all that he does there. A game in which nothing new comes for long is left.
class News {
public:
    explicit News(std::function<double()> clock) : clock(std::move(clock)) {}

    void Listen();  // from the first moment of a visit to its end
    void Look();    // at the game as it is now
    void EndVisit() { visit.Renew(); }
    // Gives all that was new since it was last asked, each with its time.
    std::vector<std::pair<double, std::string>> Take() { return std::exchange(fresh, {}); }

private:
    void Tell(const std::string& what);

    const std::function<double()> clock;
    std::set<std::string> known;
    std::vector<std::pair<double, std::string>> fresh;
    Lifetime visit;
};

}  // namespace dawn
