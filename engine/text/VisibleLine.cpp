/*
 * Tidies typed text in one pass over its characters. A blank is not written when it is met but
 * only remembered, and it goes out together with the next visible character. That way blanks at
 * the start, at the end and in rows need no clean-up afterwards.
 */
#include "engine/text/VisibleLine.h"

#include <algorithm>
#include <span>
#include <utility>

#include "engine/text/Text.h"

namespace dawn {

namespace {

// Both ends belong to the range.
struct CharacterRange {
    char32_t first, last;
};
// Controls, joiners, marks of direction, blanks that are no spaces, and what is no character at all.
constexpr CharacterRange unseen[] = {
    {0x00, 0x08},     {0x0E, 0x1F},     {0x7F, 0x84},     {0x86, 0x9F},     {0xAD, 0xAD},
    {0x034F, 0x034F}, {0x061C, 0x061C}, {0x115F, 0x1160}, {0x17B4, 0x17B5}, {0x180B, 0x180F},
    {0x200B, 0x200F}, {0x202A, 0x202E}, {0x2060, 0x206F}, {0x2800, 0x2800}, {0x3164, 0x3164},
    {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFD}, {0xE0000, 0xE0FFF},
};
constexpr CharacterRange spaces[] = {
    {0x09, 0x0D},     {0x20, 0x20},     {0x85, 0x85},     {0xA0, 0xA0},     {0x1680, 0x1680},
    {0x2000, 0x200A}, {0x2028, 0x2029}, {0x202F, 0x202F}, {0x205F, 0x205F}, {0x3000, 0x3000},
};

bool IsIn(std::span<const CharacterRange> ranges, char32_t character) {
    return std::ranges::any_of(ranges,
                               [=](const auto& range) { return range.first <= character && character <= range.last; });
}

}  // namespace

std::string VisibleLine(std::string_view typed, size_t longest) {
    std::string line;
    bool isAfterSpace = false;
    for (size_t place = 0, length = 0; place < typed.size();) {
        const char32_t character = NextCharacter(typed, place);
        // Blanks before the first visible character are forgotten. An unseen character between
        // blanks leaves the flag alone, so the blanks around it still become one.
        if (IsIn(spaces, character)) isAfterSpace = !line.empty();
        if (IsIn(spaces, character) || IsIn(unseen, character)) continue;
        // Counts characters, not UTF-16 units, and the waiting space along with its character.
        // With a limit of 2, "a b" reaches 3 at the b and gives "a", without a space at its end.
        length += isAfterSpace ? 2 : 1;
        if (length > longest) break;
        if (std::exchange(isAfterSpace, false)) line += ' ';
        AppendCharacter(line, character);
    }
    return line;
}

}  // namespace dawn
