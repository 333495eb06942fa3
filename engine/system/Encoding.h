#pragma once

#include <string>
#include <string_view>

// Bytes and texts on their way through a web address or a text file. Bytes travel as std::string.
namespace dawn {

// Write and read a value as web forms do: "a b&c" is "a+b%26c".
std::string FormEncode(std::string_view value);
std::string FormDecode(std::string_view text);

std::string Base64Encode(std::string_view bytes);
// Raises FormatError for what is no Base64.
std::string Base64Decode(std::string_view text);

}  // namespace dawn
