#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "player/showcase/PlaceView.h"

namespace dawn {

// How the program is started: ./play --help.
struct Options {
    bool isUnseen = false;
    std::optional<double> seconds;  // of the game; then it leaves as a player does
    double after = 0;               // an unseen run begins so long after the first one
    std::string server;             // "" for the game's own...
    bool invitesOthers = false;     // ...which others may play on, too
    std::string dataFolder;         // "" for the usual place
    std::string picture;            // taken at the end
    std::string sound;              // recorded from the start to there
    std::vector<std::string> taps;  // names, one after the other, before the picture
    std::optional<Vector2> size;    // of the window that there would be
    std::string tour;               // a file with steps and pictures
    double pause = 1;               // seconds after each tap
    std::optional<uint64_t> seed;
    std::optional<int> city;   // where it begins, if not where it was left
    std::optional<int> event;  // the event in whose city it begins
    PlaceView view;            // of that city, in an unseen run
    std::string events;
    bool isShowcase = false;
    std::string cloud;         // for saves that several data folders share
    bool isDeveloper = false;  // shortcuts lie over the city
    bool isCourse = false;     // the automated player finishes the first city
    int days = 0;              // through which the automated player lives
    std::string habit;         // the habit by which he does; "" for the usual one
    bool listsBattles = false, listsRivals = false;
    std::string worthFor;   // a folder of saved games: tells what all is worth to their players
    std::string listensTo;  // writes the sounds with that in their names
    bool playsRuns = false;
    bool hasTutorials = false;  // also in an unseen run
    bool isAutomated = false;   // the game plays itself
    bool isHelp = false;

    // Raises ArgumentError for what it doesn't understand.
    static Options Read(const std::vector<std::string>& arguments);
    static std::string Help();
};

}  // namespace dawn
