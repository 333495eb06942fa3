/*
 * Writes values as form text and bytes as Base64, and reads both back. Damaged form text passes
 * through as it stands, while bad Base64 raises.
 */
#include "engine/system/Encoding.h"

#include <charconv>
#include <cstdint>

#include "engine/base/Errors.h"

namespace dawn {

namespace {

// The place of a letter is its Base64 value, so the order must stay.
constexpr std::string_view Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";

}  // namespace

std::string FormEncode(std::string_view value) {
    std::string text;
    for (char c : value) {
        if (c == ' ') {
            text += '+';
        } else if (Letters.find(c) != Letters.npos || std::string_view("-_.!*()").find(c) != std::string_view::npos) {
            text += c;
        } else {
            constexpr char digits[] = "0123456789abcdef";
            // As a signed char, a byte above 127 would be negative and give a wrong index.
            unsigned byte = static_cast<unsigned char>(c);
            text += {'%', digits[byte >> 4], digits[byte & 15]};
        }
    }
    return text;
}

std::string FormDecode(std::string_view text) {
    std::string value;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned char byte = 0;
        std::string_view digits = text.substr(i + 1, 2);
        // Both digits must be read, so "%4z" or a "%" at the end stays as it is.
        if (text[i] == '%' && digits.size() == 2 &&
            std::from_chars(digits.data(), digits.data() + 2, byte, 16).ptr == digits.data() + 2) {
            value += static_cast<char>(byte);
            i += 2;
        } else {
            value += text[i] == '+' ? ' ' : text[i];
        }
    }
    return value;
}

std::string Base64Encode(std::string_view bytes) {
    std::string text;
    auto digit = [](uint32_t value) { return value < 62 ? Letters[value] : value == 62 ? '+' : '/'; };
    for (size_t i = 0; i < bytes.size(); i += 3) {
        std::string_view group = bytes.substr(i, 3);
        uint32_t bits = 0;
        for (size_t k = 0; k < 3; ++k) bits = bits << 8 | (k < group.size() ? static_cast<unsigned char>(group[k]) : 0);
        // The lone byte "M" gives "TQ==": digits 19 and 16, then padding.
        for (size_t k = 0; k < 4; ++k) text += k > group.size() ? '=' : digit(bits >> (18 - 6 * k) & 63);
    }
    return text;
}

std::string Base64Decode(std::string_view text) {
    if (text.size() % 4 != 0) throw FormatError("no Base64");
    size_t padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
    std::string bytes;
    uint32_t bits = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
        // Padding counts as zero only in the last places; elsewhere "=" isn't found and raises.
        size_t value = c == '+' ? 62 : c == '/' ? 63 : i >= text.size() - padding ? 0 : Letters.find(c);
        if (value == Letters.npos) throw FormatError("no Base64");
        bits = bits << 6 | static_cast<uint32_t>(value);
        if (i % 4 == 3) {
            // Bits of earlier groups are still above these 24, and the cast drops them.
            for (int shift : {16, 8, 0}) bytes += static_cast<char>(bits >> shift);
        }
    }
    bytes.resize(bytes.size() - padding);
    return bytes;
}

}  // namespace dawn
