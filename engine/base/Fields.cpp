/*
 * Turns colours into text and back, and keeps the table of colour names that reading falls back on
 * when a text has no leading #. Writing gives digits, not names.
 */
#include "engine/base/Fields.h"

#include <charconv>
#include <cstdio>
#include <map>

#include "engine/base/ColorNames.h"

namespace dawn {

// The transparent std::less<> lets Find search with a string_view without building a string.
static std::map<std::string, Color, std::less<>>& NamedColors() {
    static std::map<std::string, Color, std::less<>> named;
    return named;
}
bool ColorNames::Add(const std::string& name, Color color) {
    // The first colour under a name stays. Adding it again is true only if the colour is equal.
    return NamedColors().try_emplace(name, color).first->second == color;
}
const Color* ColorNames::Find(std::string_view name) {
    const auto found = NamedColors().find(name);
    return found == NamedColors().end() ? nullptr : &found->second;
}

std::string TextForm<Color>::Write(const Color& color) {
    auto byte = [](float part) { return static_cast<int>(Clamp01(part) * 255 + 0.5f); };
    // Room for #, eight digits and the closing zero.
    char text[10];
    int length = std::snprintf(text, sizeof text, "#%02X%02X%02X", byte(color.r), byte(color.g), byte(color.b));
    if (color.a < 1) length += std::snprintf(text + length, 3, "%02X", byte(color.a));
    return std::string(text, length);
}

bool TextForm<Color>::Read(std::string_view text, Color& color) {
    if (!text.starts_with('#')) {
        const Color* named = ColorNames::Find(text);
        if (named) color = *named;
        return named != nullptr;
    }
    if (text.size() != 7 && text.size() != 9) return false;
    uint32_t bits = 0;
    auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
    if (error != std::errc() || end != text.data() + text.size()) return false;
    // With nine characters the alpha is the lowest byte: #FFAA0080 splits into FFAA00 and 128 /
    // 255, about 0.5.
    color = text.size() == 7 ? Color::Hex(bits) : Color::Hex(bits >> 8, (bits & 255) / 255.0f);
    return true;
}

}  // namespace dawn
