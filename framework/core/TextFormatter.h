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

}  // namespace dawn
