/*
 * Reads, measures, cuts and converts UTF-8 text. NextCharacter is the decoder and AppendCharacter
 * the encoder that the other functions build on, so broken bytes are treated alike wherever text
 * is walked through. Loops over UTF-8 keep a byte place that NextCharacter moves on, and where
 * lengths matter they count UTF-16 units beside it.
 */
#include "engine/text/Text.h"

#include <locale.h>
#include <wctype.h>

#include <bit>

namespace dawn {

namespace {

constexpr char32_t NoCharacter = 0xFFFD;

size_t UnitsOf(char32_t character) { return character > 0xFFFF ? 2 : 1; }

// Letters change their case as the C library knows it, whatever language the system speaks.
std::string ChangeCase(std::string_view text, wint_t (*change)(wint_t, locale_t)) {
    static const locale_t allAlphabets = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    std::string changed;
    for (size_t at = 0; at < text.size();) AppendCharacter(changed, change(NextCharacter(text, at), allAlphabets));
    return changed;
}

}  // namespace

size_t TextLength(std::string_view text) {
    size_t units = 0;
    for (size_t at = 0; at < text.size();) units += UnitsOf(NextCharacter(text, at));
    return units;
}

// A character that begins before start is skipped whole, yet its second half still counts towards
// length. In "Ёж 🦔!" the hedgehog has units 3 and 4, so a start of 4 with a length of 1 gives
// nothing, and with 2 gives "!".
std::string Substring(std::string_view text, size_t start, size_t length) {
    std::string part;
    size_t unit = 0;
    for (size_t at = 0; at < text.size();) {
        char32_t character = NextCharacter(text, at);
        size_t end = unit + UnitsOf(character);
        if (unit >= start) {
            // Compares by subtraction because start + length would overflow for npos; end is
            // beyond start here.
            if (end - start > length) break;
            AppendCharacter(part, character);
        }
        unit = end;
    }
    return part;
}

std::string ReplaceAll(std::string text, std::string_view what, std::string_view with) {
    // An empty text is found at every place, so the loop would not end.
    if (what.empty()) return text;
    for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += with.size()) text.replace(at, what.size(), with);
    return text;
}

std::string ToUpper(std::string_view text) { return ChangeCase(text, towupper_l); }
std::string ToLower(std::string_view text) { return ChangeCase(text, towlower_l); }

// Needs place < text.size(). On failure place has moved by just one byte, so a loop gets on and
// each broken byte gives its own U+FFFD.
char32_t NextCharacter(std::string_view text, size_t& place) {
    unsigned char first = static_cast<unsigned char>(text[place++]);
    if (first < 0x80) return first;
    // The leading ones of the first byte tell the length of the sequence: 0xE2 has three, so two
    // more bytes follow. A lone follower such as 0x80 gives 0 and is refused.
    size_t more = static_cast<size_t>(std::countl_one(first)) - 1;
    if (more < 1 || more > 3 || text.size() - place < more) return NoCharacter;

    // Keeps the bits below the length mark. For E2 82 AC that is 2, then 0x82, then 0x20AC, the
    // euro sign.
    char32_t character = first & (0x3Fu >> more);
    for (size_t i = 0; i < more; ++i) {
        unsigned char next = static_cast<unsigned char>(text[place + i]);
        if ((next & 0xC0) != 0x80) return NoCharacter;
        character = character << 6 | (next & 0x3Fu);
    }
    // The smallest character that needs this many further bytes. C0 AF would give 0x2F, which fits
    // in one byte, and is refused.
    constexpr char32_t lowest[] = {0, 0x80, 0x800, 0x10000};
    bool surrogate = character >= 0xD800 && character < 0xE000;
    if (character < lowest[more] || character > 0x10FFFF || surrogate) return NoCharacter;
    place += more;
    return character;
}

// Does not check c: a surrogate or a number above 0x10FFFF would be written as it is. FromUtf16
// therefore replaces lone halves first.
void AppendCharacter(std::string& text, char32_t c) {
    auto add = [&text](char32_t byte) { text += static_cast<char>(byte); };
    auto addRest = [&](int shift) {
        for (; shift >= 0; shift -= 6) add(0x80 | ((c >> shift) & 0x3F));
    };
    if (c < 0x80) {
        add(c);
    } else if (c < 0x800) {
        add(0xC0 | c >> 6);
        addRest(0);
    } else if (c < 0x10000) {
        add(0xE0 | c >> 12);
        addRest(6);
    } else {
        add(0xF0 | c >> 18);
        addRest(12);
    }
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    for (size_t at = 0; at < text.size();) {
        char32_t character = NextCharacter(text, at);
        if (character > 0xFFFF) {
            // 0xD7C0 is 0xD800 less 0x10000 >> 10, which spares a subtraction. U+1F994 gives
            // 0xD7C0 + 0x7E = 0xD83E and 0xDC00 + 0x194 = 0xDD94.
            units += static_cast<char16_t>(0xD7C0 + (character >> 10));
            units += static_cast<char16_t>(0xDC00 + (character & 0x3FF));
        } else {
            units += static_cast<char16_t>(character);
        }
    }
    return units;
}

std::string FromUtf16(std::u16string_view units) {
    std::string text;
    for (size_t i = 0; i < units.size(); ++i) {
        char32_t character = units[i];
        bool high = character >= 0xD800 && character < 0xDC00, low = character >= 0xDC00 && character < 0xE000;
        if (high && i + 1 < units.size() && units[i + 1] >= 0xDC00 && units[i + 1] < 0xE000) {
            // Undoes the sum in ToUtf16 and steps over the second half. A high half without a low
            // one behind it takes only itself, so the next unit is still read.
            character = ((character - 0xD7C0) << 10) + (units[++i] - 0xDC00u);
        } else if (high || low) {
            character = NoCharacter;
        }
        AppendCharacter(text, character);
    }
    return text;
}

std::string ToAscii(std::string_view text) {
    std::string ascii;
    for (char16_t unit : ToUtf16(text)) ascii += unit < 0x80 ? static_cast<char>(unit) : '?';
    return ascii;
}

}  // namespace dawn
