#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Callback.h"

namespace dawn {

// A text with the values of all that stands in brackets, "{kitchen.name}" and "[amount]"; what has none stays as it is.
// What is filled in is not looked at again: a player may be called "[amount]".
std::string FillIn(std::string_view text, const Callback<std::optional<std::string>(std::string_view name)>& valueOf);

}  // namespace dawn
