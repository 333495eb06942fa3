#pragma once

#include <algorithm>

#include "engine/content/Json.h"
#include "gameserver/Community.h"
#include "gameserver/TextRules.h"

namespace dawn::gameserver {

using Form = std::vector<std::pair<std::string, std::string>>;

// One question of a player.
struct Call {
    Community& community;
    const TextRules& rules;
    const Account& me;       // without a uid as long as he is not registered
    const std::string& key;  // that he signs with
    const Form& form;
    UnixTime now;
    const std::string& mark;  // of this server: see MarkOf

    bool Has(std::string_view name) const { return std::ranges::count(form, name, &Form::value_type::first); }
    const std::string& Text(std::string_view name) const;
    int32_t Whole(std::string_view name) const;
    // Gives a text as people will see it. It is refused where the rule forbids it.
    std::string Line(std::string_view name, const TextRule& rule) const;
};

// Raised by an action that is refused.
struct Refused {
    ServerError error;
};

// Gives the data of the server's answer.
Json Answer(Call call);

}  // namespace dawn::gameserver
