/*
 * Turns what content writes into the text to show, through the game's reader once Use has set one.
 */
#include "engine/graphics/KeyedTexts.h"

#include "engine/frame/Frame.h"

namespace dawn {

KeyedTexts& KeyedTexts::Get() { return Frame::Get().Own<KeyedTexts>(); }

void KeyedTexts::Use(Callback<std::string(const std::string&)> reader) {
    read = std::move(reader);
    ++changes;
}

std::string KeyedTexts::Read(const std::string& written) const {
    if (read) return read(written);
    // "{settings.music} Music" says so itself.
    const size_t end = written.find("} ");
    // Gives "Music" here; text without a key in front stays whole.
    return !written.empty() && written[0] == '{' && end != written.npos ? written.substr(end + 2) : written;
}

}  // namespace dawn
