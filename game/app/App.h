#pragma once

#include <string>

namespace dawn {

// The program's own part of the game: what stands from its start to its end, whatever becomes of the game that is
// played. Tests, the window and the unseen run start it alike:
//
//     Host host({.dataFolder = folder});
//     App::Initialize();
//     host.Pass(10);      // in the first city
class App {
public:
    struct Options {
        bool skipTutorials = false;  // a new game begins as if the player had seen them
        std::string autopilot{};     // the AutopilotConfig of the program that plays; "" for a person
        std::string server{};        // the address of the game server; "" for the one that comes with the game...
        bool invitesOthers = false;  // ...which others may play on, too
    };
    // Begins to start the game. The rest comes with the frames. A second call does nothing.
    static void Initialize(Options options);
    static void Initialize() { Initialize({}); }
    // Start-up is done; the game itself may still load.
    static bool IsInitialized();
};

// All classes that content and saves name. Each library registers its own.
void RegisterTypes();

}  // namespace dawn
