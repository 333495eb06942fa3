/*
 * Loads fonts through SDL_ttf, measures their letters and finds where an emoji of several
 * characters ends. Each Font has two handles over the same bytes: one stays at MeasuredSize for
 * WidthOf and Has, the other is resized by InSize. The shared fonts are built on first use and
 * never destroyed. EndOfGlyph relies on the regular and the emoji font to tell letters from
 * pictures.
 */
#include "engine/graphics/Font.h"

#include <SDL2/SDL_ttf.h>

#include <unordered_map>

#include "engine/base/Log.h"
#include "engine/system/Files.h"
#include "engine/text/Text.h"

namespace dawn {

namespace {
constexpr int MeasuredSize = 256;  // large, for the widths come in whole pixels
const std::string& folder = *new std::string("/usr/share/fonts/truetype/");

// SDL reads these bytes without copying them, so they must outlive the font. Gives null on
// failure.
TTF_Font* Open(std::string_view bytes, int size) {
    TTF_Font* font = TTF_OpenFontRW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), true, size);
    if (font) TTF_SetFontHinting(font, TTF_HINTING_NONE);
    return font;
}
}  // namespace

// All of it stays for the program's life.
struct Font::Metrics {
    std::string_view bytes;
    TTF_Font *font = nullptr, *drawn = nullptr;
    std::unordered_map<char32_t, float> widths;
};

Font::Font(const std::string& file) : file(file), metrics(std::make_unique<Metrics>()) {
    if (!TTF_WasInit()) TTF_Init();
    metrics->bytes = KeepFileOpen(file);
    metrics->font = Open(metrics->bytes, MeasuredSize);
    if (!metrics->font) LogWarning("no font " + file + ": widths of texts are guessed");
}

// Stands here because unique_ptr can only delete Metrics where that type is complete.
Font::~Font() = default;

// Each static loads when control first reaches it: the first call for slanted also loads regular
// and heavy.
const Font& Font::Get(bool bold, bool italic) {
    static const Font& regular = *new Font(folder + "open-sans/OpenSans-Semibold.ttf");
    if (!bold && !italic) return regular;
    static const Font& heavy = *new Font(folder + "open-sans/OpenSans-ExtraBold.ttf");
    if (!italic) return heavy;
    static const Font& slanted = *new Font(folder + "open-sans/OpenSans-SemiboldItalic.ttf");
    if (!bold) return slanted;
    static const Font& both = *new Font(folder + "open-sans/OpenSans-ExtraBoldItalic.ttf");
    return both;
}

const Font& Font::Heading() {
    static const Font& heading = *new Font("/usr/share/fonts/opentype/roboto/slab/RobotoSlab-Bold.otf");
    return heading;
}

const Font& Font::Emoji() {
    static const Font& emoji = *new Font(folder + "noto/NotoColorEmoji.ttf");
    return emoji;
}

void* Font::InSize(int size) const {
    if (!metrics->drawn) metrics->drawn = Open(metrics->bytes, size);
    else TTF_SetFontSize(metrics->drawn, size);
    return metrics->drawn;
}

bool Font::Has(char32_t character) const {
    return metrics->font && TTF_GlyphIsProvided32(metrics->font, character) != 0;
}

float Font::WidthOf(char32_t character) const {
    auto known = metrics->widths.find(character);
    if (known != metrics->widths.end()) return known->second;
    // The guess, 153 / 256 or about 0.6 of the size, stays where there is no font.
    int width = MeasuredSize * 6 / 10;
    if (metrics->font) TTF_GlyphMetrics32(metrics->font, character, nullptr, nullptr, nullptr, nullptr, &width);
    return metrics->widths[character] = static_cast<float>(width) / MeasuredSize;
}

// ---- emoji ----

namespace {

constexpr char32_t Joiner = 0x200D, PictureSign = 0xFE0F, TextSign = 0xFE0E, Keycap = 0x20E3;

bool IsFlagLetter(char32_t c) { return c >= 0x1F1E6 && c <= 0x1F1FF; }
bool BelongsToPicture(char32_t c) {
    return c == PictureSign || c == TextSign || c == Keycap || (c >= 0x1F3FB && c <= 0x1F3FF) ||
           (c >= 0xE0020 && c <= 0xE007F);
}

bool IsPicture(char32_t c) {
    if (c >= 0x1F000) return c < 0x20000;
    if (c < 0x2100 || (c >= 0x3000 && c != 0x3030)) return false;
    // In the range that is left, the text font goes first: a sign is a picture only if that font
    // lacks it and the emoji font has it.
    return !Font::Get().Has(c) && Font::Emoji().Has(c);
}

}  // namespace

size_t EndOfGlyph(const std::string& text, size_t place, bool& isPicture) {
    const char32_t first = NextCharacter(text, place);
    size_t next = place;
    // Peeks with a copy of the place, so a plain letter ends before its successor.
    const char32_t second = place < text.size() ? NextCharacter(text, next) : 0;
    isPicture = IsPicture(first) || second == PictureSign || second == Keycap;
    if (!isPicture) return place;
    if (IsFlagLetter(first) && IsFlagLetter(second)) return next;
    while (place < text.size()) {
        next = place;
        const char32_t following = NextCharacter(text, next);
        // A joiner also takes the character after it, but one that ends the text is left out. In
        // UTF-8, woman, joiner, medical sign and picture sign make 4 + 3 + 3 + 3 = 13 bytes.
        if (following == Joiner && next < text.size()) NextCharacter(text, next);
        else if (!BelongsToPicture(following)) break;
        place = next;
    }
    return place;
}

}  // namespace dawn
