#pragma once

#include <string>
#include <string_view>

namespace dawn {

// "ConstructionTicketsSmall" as analytics name it: "construction_tickets_small".
std::string ConvertToUnderscore(std::string_view name);

// Up to the first such character, and from behind the last one; the whole text where there is none.
std::string_view SubstringBefore(std::string_view text, char mark);
std::string_view SubstringAfter(std::string_view text, char mark);

// 1994 is "MCMXCIV". The Romans had no way to write 0, nor 4000 and more: these are empty.
std::string ToRoman(int number);

}  // namespace dawn
