#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>

#include "engine/base/Log.h"
#include "player/course/News.h"

namespace dawn {

constexpr double Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;
constexpr double FrameTime = 0.1;  // nobody watches

// The automated player, who comes to the game, plays for a while and goes, as people do. Each visit is a run of the
// program. Unlike the player that is watched in a window, he sits through all lessons.
class Visitor {
public:
    // What is sent to analytics goes into that file, if one is named.
    Visitor(std::string dataFolder, std::optional<uint64_t> seed, std::string events = "");
    ~Visitor();

    // `watch` sees the game every few seconds; the visit ends when it says so, or after that time.
    void Visit(double seconds, const std::function<bool()>& watch);
    // From now on each lesson is cut short twice before he hears it out. The visit goes on with a new run.
    void QuitInLessons() { quitsInLessons = true; }
    void StayAway(double seconds) { now += seconds; }

    double Now() const { return now; }  // since he first came
    double Played() const { return played; }
    News& WhatWasNew() { return news; }
    int LoggedErrors() const { return errors; }

private:
    // Gives false when he has quit in a lesson.
    bool Run(double until, const std::function<bool()>& watch);

    const std::string dataFolder, events;
    const std::optional<uint64_t> seed;
    double now = 0, played = 0;
    int errors = 0;
    bool quitsInLessons = false;
    std::map<int, int> timesQuit;         // by the blueprint of a scenario
    std::set<std::pair<int, int>> gifts;  // that scenarios have given
    News news{[this] { return now; }};
    LogReader readerBefore;
};

// Levels of all modules and their equipment in the loaded city.
int SumOfLevels();

}  // namespace dawn
