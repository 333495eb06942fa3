#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace dawn {

// The number that stands for a name in saves, which is why it never changes. 0 stands for no name at all.
int32_t NameHash(std::string_view name);

// 32 lower-case hexadecimal digits, taken from the text's ASCII form.
std::string Md5(std::string_view text);
// 64 lower-case hexadecimal digits, taken from the bytes as they are.
std::string Sha256(std::string_view bytes);

}  // namespace dawn
