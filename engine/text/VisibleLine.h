#pragma once

#include <string>
#include <string_view>

namespace dawn {

// Gives what people see of a text that somebody typed, in one line: blanks are single spaces, and what leaves no trace
// on a screen is gone. Of more than `longest` characters only the first stay.
std::string VisibleLine(std::string_view typed, size_t longest = std::string_view::npos);

}  // namespace dawn
