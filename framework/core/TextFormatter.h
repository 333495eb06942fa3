#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Math.h"

namespace dawn {

class Fields;

// Puts rich-text marks around a text, as designers or code ask for them:
//
//     TextFormatter{.bold = true, .color = Color::Hex(0xFF0000)}.Format("x")   // <b><color=#FF0000>x</b></color>
struct TextFormatter {
    std::string prefix, suffix;
    bool bold = false;
    bool italic = false;
    std::optional<Color> color;  // without its alpha
    std::optional<int> size;

    std::string Format(std::string_view text) const;
    void Describe(Fields& fields);
};

// A font as designers choose it, with one of its materials.
struct FontInfo {
    std::string font, material;

    // Empty without a font.
    std::string OpenTag() const;
    void Describe(Fields& fields);
};

// The text with its marks between other brackets: <b> becomes [b].
std::string FormatStyle(std::string_view text, std::string_view beginning, std::string_view ending);

}  // namespace dawn
