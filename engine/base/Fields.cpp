#include "engine/base/Fields.h"

#include <charconv>
#include <cstdio>

namespace dawn {

std::string TextForm<Color>::Write(const Color& color) {
    auto byte = [](float part) { return static_cast<int>(Clamp01(part) * 255 + 0.5f); };
    char text[10];
    int length = std::snprintf(text, sizeof text, "#%02X%02X%02X", byte(color.r), byte(color.g), byte(color.b));
    if (color.a < 1) length += std::snprintf(text + length, 3, "%02X", byte(color.a));
    return std::string(text, length);
}

bool TextForm<Color>::Read(std::string_view text, Color& color) {
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return false;
    uint32_t bits = 0;
    auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
    if (error != std::errc() || end != text.data() + text.size()) return false;
    color = text.size() == 7 ? Color::Hex(bits) : Color::Hex(bits >> 8, (bits & 255) / 255.0f);
    return true;
}

}  // namespace dawn
