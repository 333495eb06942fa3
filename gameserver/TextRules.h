#pragma once

#include <cstdint>
#include <string>

namespace dawn::gameserver {

// What a text must be like, in the game as well as here.
struct TextRule {
    int32_t longest = 0;
    std::string pattern{};  // for the whole of it; "" for all that can be seen
};
struct TextRules {
    TextRule clanName{20}, clanDescription{200}, clanNews{150}, chatLine{150};
};

}  // namespace dawn::gameserver
