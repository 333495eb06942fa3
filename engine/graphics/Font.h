#pragma once

#include <memory>
#include <string>

namespace dawn {

// The letters of the interface. Texts are measured here, also where nothing is drawn, and whoever draws them takes the
// same files. Widths and heights are multiples of the letters' size.
class Font {
public:
    static const Font& Get(bool bold = false, bool italic = false);
    // The font of titles.
    static const Font& Heading();
    // For emoji, of which each is one picture: "👩‍⚕️".
    static const Font& Emoji();
    static constexpr float EmojiWidth = 1.2f;

    const std::string& File() const { return file; }
    // A TTF_Font in this size, in pixels, until the next call. None without the file.
    void* InSize(int size) const;
    bool Has(char32_t character) const;
    float WidthOf(char32_t character) const;
    // Heights above and below the line that the letters stand on.
    static constexpr float Ascent = 1.069f, Descent = 0.293f;
    static constexpr float LineHeight = Ascent + Descent;

    ~Font();

private:
    explicit Font(const std::string& file);
    std::string file;
    struct Metrics;
    std::unique_ptr<Metrics> metrics;
};

// Where a character that begins at a byte's place ends, together with all that belongs to it. `isPicture` tells whether
// it is one from the emoji font.
size_t EndOfGlyph(const std::string& text, size_t place, bool& isPicture);

}  // namespace dawn
