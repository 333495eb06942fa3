#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/system/DateTime.h"
#include "engine/system/FileWriter.h"
#include "engine/tasks/Script.h"

namespace dawn {

struct CloudCopy {
    std::string bytes;
    TimeSpan playedTime;
    std::string description;  // one line for the player
};

// The player's account at the store: who it is, and a place for saved games.
class IGameServices {
public:
    virtual ~IGameServices() = default;
    // May end late, when the game has long begun, or never: whoever waits for it does so WithinSeconds.
    virtual Task<bool> SignIn() = 0;

    // Gives how long the saved game was played: no time where there is none yet. Nothing when it cannot be opened.
    virtual Task<std::optional<TimeSpan>> Open(std::string name) = 0;
    // Gives the bytes of the saved game, none where there is none yet. Nothing when it cannot be read.
    virtual Task<std::optional<std::string>> Read(std::string name) = 0;
    // Writes one at a time: a write is refused while another is under way.
    virtual Task<bool> Write(std::string name, CloudCopy save) = 0;
    virtual Task<bool> Delete(std::string name) = 0;
};

// Keeps the saved games in a folder, which needs no time to answer: who leaves the game has his copy there.
class GameServicesStandIn : public IGameServices {
public:
    explicit GameServicesStandIn(std::string folder) : folder(std::move(folder)) {}

    Script<bool> signingIn{true};
    Script<bool> opening{true, InsideTheCall}, reading{true, InsideTheCall}, writing{true, InsideTheCall};

    Task<bool> SignIn() override;
    Task<std::optional<TimeSpan>> Open(std::string name) override;
    Task<std::optional<std::string>> Read(std::string name) override;
    Task<bool> Write(std::string name, CloudCopy save) override;
    Task<bool> Delete(std::string name) override;

private:
    FileWriter& FileOf(const std::string& name);
    CloudCopy Load(const std::string& name);

    std::string folder;
    std::map<std::string, FileWriter> files;
    bool isSignedIn = false, isWriting = false;
};

}  // namespace dawn
