#pragma once

#include <string>
#include <string_view>

// Regular expressions. They count whole characters: "[а-я]{1,20}" is up to twenty letters.
// An expression that is none raises FormatError.
namespace dawn {

// Whether the whole text is as the expression says.
bool Matches(std::string_view text, std::string_view expression);

}  // namespace dawn
