#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"

// Marked-up text: <b> <i> <color=#RRGGBB> <size=40> <voffset=0.12em> <font="Name" material="Preset"> <sprite=3>.
// A closing tag ends the last open tag of its name, however badly they nest. What is no tag shows as it stands.
namespace dawn {

struct TextStyle {
    bool bold = false, italic = false;
    std::optional<Color> color;  // none: the widget's own
    std::optional<float> size;
    float raise = 0;             // above the line, in sizes of the letters
    std::string font, material;  // empty: the widget's own

    bool operator==(const TextStyle&) const = default;
};

// Neighbouring characters of one style, or one sprite.
struct TextRun {
    TextStyle style;
    std::string text;
    int sprite = -1;
};

std::vector<TextRun> ParseMarkup(std::string_view text);

// For what others wrote, such as players' names: shows letter for letter, tags and all, inside marked-up text.
std::string Literal(std::string_view text);

}  // namespace dawn
