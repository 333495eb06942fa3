#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "engine/base/Log.h"
#include "player/course/News.h"

namespace dawn {

// The automated player, who comes to the game, plays for a while and goes, as people do. Each visit is a run of the
// program.
class Visitor {
public:
    // What is sent to analytics goes into that file, if one is named.
    Visitor(std::string dataFolder, std::optional<uint64_t> seed, std::string events = "");
    ~Visitor();

    // `watch` sees the game every few seconds; the visit ends when it says so, or after that time.
    void Visit(double seconds, const std::function<bool()>& watch);
    void StayAway(double seconds) { now += seconds; }

    double Now() const { return now; }  // since he first came
    double Played() const { return played; }
    News& WhatWasNew() { return news; }
    int LoggedErrors() const { return errors; }

private:
    const std::string dataFolder, events;
    const std::optional<uint64_t> seed;
    double now = 0, played = 0;
    int errors = 0;
    News news{[this] { return now; }};
    LogReader readerBefore;
};

// Levels of all modules and their equipment in the loaded city.
int SumOfLevels();

}  // namespace dawn
