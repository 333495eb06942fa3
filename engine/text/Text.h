#pragma once

#include <string>
#include <string_view>

// Texts are UTF-8. Their lengths are counted in UTF-16 units, as the limits of names and messages and the server count
// them: a Latin or Cyrillic letter is one unit, most emoji are two.
namespace dawn {

size_t TextLength(std::string_view text);
// Gives `length` units from the one at `start` on. A character of which only half would be inside is left out.
std::string Substring(std::string_view text, size_t start, size_t length = std::string_view::npos);
std::string ReplaceAll(std::string text, std::string_view what, std::string_view with);

// Both know the letters of every alphabet.
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);

// Gives the character at a byte's place, and moves that on to the next one. What is no UTF-8 reads as U+FFFD.
char32_t NextCharacter(std::string_view text, size_t& place);
void AppendCharacter(std::string& text, char32_t character);

std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view text);
// Writes 7 bits a character, and "?" for each unit that has more.
std::string ToAscii(std::string_view text);

}  // namespace dawn
