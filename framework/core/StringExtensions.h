#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Enums.h"

namespace dawn {

// "ConstructionTicketsSmall" as analytics name it: "construction_tickets_small".
std::string ConvertToUnderscore(std::string_view name);

// Give the text up to the first such character, and from behind the last one; all of it where there is none.
std::string_view SubstringBefore(std::string_view text, char mark);
std::string_view SubstringAfter(std::string_view text, char mark);

// 1994 is "MCMXCIV". The Romans had no way to write 0, nor 4000 and more: these are empty.
std::string ToRoman(int number);

// Minutes and seconds of a clock: 7 is "07". Raises IndexError for other numbers.
const std::string& StringsFrom00To59(int index);

// The names of ValuesOf<E>(), in that order.
template <NamedEnum E>
std::vector<std::string> GetEnumToStringValues() {
    std::vector<std::string> names;
    for (E value : ValuesOf<E>()) names.push_back(NameOf(value));
    return names;
}

// Texts as bytes other than their own UTF-8. See also ToAscii and Base64Encode.
std::string ToBytesArrayUnicode(std::string_view text);  // UTF-16, the low byte first
std::string ToStringUnicode(std::string_view bytes);
std::string ToStringASCII(std::string bytes);  // "?" for each byte of more than 7 bits

}  // namespace dawn
