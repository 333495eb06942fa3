#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace dawn {

// The number that stands for a name in saves, and for an animator's states: never changes. 0 is no name's on purpose
// and means "unknown".
int32_t NameHash(std::string_view name);

// 32 lower-case hexadecimal digits, taken from the text's ASCII form.
std::string Md5(std::string_view text);

}  // namespace dawn
