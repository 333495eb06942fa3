/*
 * Breaks marked-up text into lines and places each stretch of one style. The parsed runs go
 * through Breaker in turn: it appends letters to pieces, remembers where a line may end and moves
 * the tail of a line down once a letter passes the limit. Finish closes the last line and aligns
 * them all, so it comes after the last run. Make does this once; Fit repeats it with other letter
 * sizes, then shifts the pieces into their area.
 */
#include "engine/graphics/TextLayout.h"

#include <algorithm>

#include "engine/content/Assets.h"
#include "engine/graphics/Font.h"
#include "engine/graphics/Sprite.h"
#include "engine/text/Markup.h"
#include "engine/text/Text.h"

namespace dawn {

namespace {

// Holds references to the layout and the look, so both must outlive it. Pieces from lineStart on
// belong to the open line and carry only their raise in place.y; EndLine gives them their height.
class Breaker {
public:
    Breaker(TextLayout& layout, const TextLook& look, float limit) : layout(layout), look(look), limit(limit) {}

    void Add(const TextRun& run) {
        const float size = run.style.size.value_or(look.size);
        const Color color = run.style.color.value_or(Color::Clear());
        if (run.sprite >= 0) {
            auto* glyphs = Assets::Get().FindUnique<GlyphTokens>();
            if (Sprite* sprite = glyphs ? glyphs->SpriteAt(run.sprite) : nullptr) {
                AddPicture({.size = size, .sprite = sprite});
            }
            return;
        }
        const std::string text = look.upperCase ? ToUpper(run.text) : run.text;
        const bool isHeading = look.heading && !run.style.italic;
        const Font& font = isHeading ? Font::Heading() : Font::Get(look.bold || run.style.bold, run.style.italic);
        for (size_t place = 0; place < text.size();) {
            bool isPicture = false;
            const size_t end = EndOfGlyph(text, place, isPicture);
            const std::string_view glyph = std::string_view(text).substr(place, end - place);
            size_t at = place;
            const char32_t character = NextCharacter(text, at);
            place = end;
            if (character == '\n') {
                EndLine(size);
            } else if (isPicture) {
                AddPicture({.size = size, .text = std::string(glyph), .font = &Font::Emoji()});
            } else {
                const float width = font.WidthOf(character) * size;
                const bool isSpace = character == ' ';
                const bool belongsBefore =
                    std::u32string_view(U".,;:!?)»%").find(character) != std::u32string_view::npos;
                // Punctuation right after a picture must not begin a line, so the chance to break
                // behind the picture is given up for the one noted before it.
                if (belongsBefore && lastSpace.x == x) lastSpace = beforePicture;
                // Nor does a number end a text on a line of its own.
                const bool isLastNumber = character >= '0' && character <= '9' && text.find(' ', place) == text.npos;
                // In "upgrade to level 3" the digit follows the space behind "level", so the
                // chance moves back to the space behind "to" and "level 3" stays together. With
                // only one space on the line nothing changes.
                if (isLastNumber && lastSpace.x == x && beforeSpace.piece != SIZE_MAX) lastSpace = beforeSpace;
                // A space never wraps: it may hang over the limit, since inked stops at the last
                // visible letter.
                if (!isSpace && x + width > limit && limit > 0 && look.wraps) Wrap();
                TextLayout::Piece* last = lineStart < layout.pieces.size() ? &layout.pieces.back() : nullptr;
                const float raise = run.style.raise * size;
                if (!last || last->font != &font || last->size != size || last->color != color ||
                    last->place.y != raise) {
                    layout.pieces.push_back({.place = {x, raise}, .size = size, .font = &font, .color = color});
                    last = &layout.pieces.back();
                }
                last->text += glyph;
                last->width += width;
                x += width;
                // The break lies behind the space: length, width and x include it, while inked is
                // still the end of the letters before.
                if (isSpace)
                    beforeSpace =
                        std::exchange(lastSpace, {layout.pieces.size() - 1, last->text.size(), last->width, x, inked});
                else inked = x;
                lineSize = std::max(lineSize, size);
            }
        }
    }

    void Finish() {
        // Empty text still gets one line of the look's size, so that it has a height.
        if (x > 0 || layout.pieces.empty()) EndLine(look.size);
        layout.size.y = height;
        for (const Line& line : lines) {
            const float share = look.align == Align::Left ? 0 : look.align == Align::Center ? 0.5f : 1;
            // Lines are aligned within the widest one, not within the limit: centred beside a line
            // of 100, one of 60 moves by 20.
            const float shift = (layout.size.x - line.width) * share;
            for (size_t i = line.first; i < line.end; ++i) layout.pieces[i].place.x += shift;
        }
    }

    bool HasCutWord() const { return hasCutWord; }

private:
    struct Line {
        size_t first, end;
        float width;
    };
    struct Break {
        size_t piece = SIZE_MAX, length = 0;
        float width = 0, x = 0, inked = 0;  // without the space itself
    };

    void AddPicture(TextLayout::Piece piece) {
        piece.width = piece.size * Font::EmojiWidth;
        // A line may always end before a picture, so Wrap isn't needed. At x = 0 even one that is
        // too wide is placed, or an empty line would come first.
        if (limit > 0 && x > 0 && x + piece.width > limit && look.wraps) EndLine(piece.size);
        piece.place.x = x;
        x += piece.width;
        inked = x;
        lineSize = std::max(lineSize, piece.size);
        layout.pieces.push_back(std::move(piece));
        // A line may also end behind it, unless a comma or the like follows.
        beforePicture = lastSpace;
        lastSpace = {layout.pieces.size() - 1, layout.pieces.back().text.size(), layout.pieces.back().width, x, x};
    }

    // The word that doesn't fit goes to the next line. One that is longer than a whole line is cut.
    void Wrap() {
        if (x <= 0) return;
        if (lastSpace.piece == SIZE_MAX) {
            hasCutWord = true;
            return EndLine(lineSize);
        }
        const Break at = lastSpace;
        // What lies behind the break is taken out before EndLine, which would otherwise lower it
        // together with the line that ends.
        std::vector<TextLayout::Piece> rest(layout.pieces.begin() + at.piece + 1, layout.pieces.end());
        TextLayout::Piece& cut = layout.pieces[at.piece];
        if (at.length < cut.text.size()) {
            TextLayout::Piece second = cut;
            second.text = cut.text.substr(at.length);
            second.width = cut.width - at.width;
            second.place.x = at.x;
            cut.text.resize(at.length);
            cut.width = at.width;
            rest.insert(rest.begin(), std::move(second));
        }
        layout.pieces.resize(at.piece + 1);
        const float end = x;
        inked = at.inked;
        EndLine(lineSize);
        for (TextLayout::Piece& piece : rest) {
            piece.place.x -= at.x;
            lineSize = std::max(lineSize, piece.size);
            layout.pieces.push_back(std::move(piece));
        }
        x = inked = end - at.x;
    }

    void EndLine(float size) {
        if (lineSize == 0) lineSize = size;
        for (size_t i = lineStart; i < layout.pieces.size(); ++i) {
            // Pieces of every size on a line are lowered by the same amount, so they stand at one
            // height, apart from their raise.
            layout.pieces[i].place.y -= height + lineSize * Font::Ascent;
        }
        height += lineSize * Font::LineHeight;
        layout.size.x = std::max(layout.size.x, inked);
        lines.push_back({lineStart, layout.pieces.size(), inked});
        lineStart = layout.pieces.size();
        lastSpace = beforePicture = beforeSpace = {};
        x = inked = lineSize = 0;
    }

    TextLayout& layout;
    const TextLook& look;
    float limit, x = 0, inked = 0, height = 0, lineSize = 0;
    size_t lineStart = 0;
    bool hasCutWord = false;
    Break lastSpace, beforePicture, beforeSpace;
    std::vector<Line> lines;
};

}  // namespace

static TextLayout Broken(const std::string& markedUp, const TextLook& look, float width, bool& isWordCut) {
    TextLayout layout;
    Breaker breaker(layout, look, width);
    for (const TextRun& run : ParseMarkup(markedUp)) breaker.Add(run);
    breaker.Finish();
    isWordCut = breaker.HasCutWord();
    return layout;
}

TextLayout TextLayout::Make(const std::string& markedUp, const TextLook& look, float width) {
    bool isWordCut = false;
    return Broken(markedUp, look, width, isWordCut);
}

TextLayout TextLayout::Fit(const std::string& markedUp, TextLook look, Vector2 area, bool shrinks) {
    const float wanted = look.size, limit = look.wraps ? area.x : 0;
    TextLayout layout;
    // Each call leaves the layout and look.size of its try behind, whether it fits or not.
    const auto fits = [&](float size) {
        look.size = size;
        bool isWordCut = false;  // smaller letters are better than that
        layout = Broken(markedUp, look, limit, isWordCut);
        return !isWordCut && layout.size.x <= area.x + 1 && layout.size.y <= area.y + 1;
    };
    float size = wanted, tooLarge = wanted;
    bool isFitting = fits(size);
    for (int step = 0; shrinks && !isFitting && step < 8 && size > wanted * 0.4f; ++step) {
        // The share of the size that can stay. Without wrapping, 0.7 of the width takes 40 to 40 *
        // 0.7 * 0.995 = 27.86. With wrapping, 0.25 gives its root, 0.5; the cap of 0.93 keeps
        // letters shrinking where only a cut word stood in the way.
        const float missing = std::min(area.x / layout.size.x, area.y / layout.size.y);
        tooLarge = size;
        // A text of several lines gets shorter lines and fewer of them.
        size *= look.wraps ? std::min(0.93f, std::sqrt(std::max(missing, 0.2f))) : std::max(missing, 0.2f) * 0.995f;
        isFitting = fits(size);
    }
    // Where that has saved a line, far less may do.
    while (look.wraps && isFitting && size < tooLarge * 0.98f) {
        // Halves the gap between a size that fits and the smallest that didn't, until they are
        // within two percent. If the wanted size fitted at once, both are equal and nothing is
        // tried.
        const float middle = (size + tooLarge) / 2;
        (fits(middle) ? size : tooLarge) = middle;
    }
    // The last try may have been a size that failed, so the layout is made again for the one kept.
    if (look.size != size) fits(size);
    const float share = look.align == Align::Left ? 0 : look.align == Align::Center ? 0.5f : 1;
    // Y points up, so a text of height 40 in an area of 100 moves by -30, down to the middle.
    const Vector2 shift{(area.x - layout.size.x) * share, (layout.size.y - area.y) / 2};
    for (Piece& piece : layout.pieces) piece.place += shift;
    return layout;
}

}  // namespace dawn
