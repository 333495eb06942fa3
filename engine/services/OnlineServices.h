#pragma once

#include <string>

#include "engine/tasks/Script.h"

namespace dawn {

// What the maker of a game engine offers online. The game starts it and asks nothing of it.
class IOnlineServices {
public:
    virtual ~IOnlineServices() = default;
    // This task always ends, for the game's start waits for it.
    virtual Task<bool> Initialize(std::string environment) = 0;
};

class OnlineServicesStandIn : public IOnlineServices {
public:
    Script<bool> initializing{true};

    Task<bool> Initialize(std::string) override { return initializing.AskInTime(false); }
};

}  // namespace dawn
