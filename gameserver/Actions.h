#pragma once

#include "engine/content/Json.h"
#include "gameserver/Community.h"

namespace dawn::gameserver {

using Form = std::vector<std::pair<std::string, std::string>>;

// One question of a player.
struct Call {
    Community& community;
    Account& me;
    const Form& form;
    UnixTime now;

    const std::string& Text(std::string_view name) const;
    int32_t Whole(std::string_view name) const;
};

// Raised by an action that is refused.
struct Refused {
    ServerError error;
};

// The answer's data.
Json Answer(Call call);

// Ends the week of the leaderboards when it is over, and announces the places.
void TurnWeek(Community& community, UnixTime now);

}  // namespace dawn::gameserver
