#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/OrderedMap.h"

namespace dawn {

// One text in all languages, as translators write it:
//
//     // a comment
//     {kitchen.goal}
//     en: Cook [amount] meals.
//         A line that is set in goes on below the last one.
//     ru: Приготовьте блюда: [amount].
struct Translations {
    std::string key;
    int line = 0;
    OrderedMap<std::string, std::string> texts;  // by language
};

// Tells the number of each line that it can't make anything of, and goes on.
std::vector<Translations> ReadTexts(std::string_view text, const Callback<void(int line)>& onUnreadable);

}  // namespace dawn
