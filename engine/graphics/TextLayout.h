#pragma once

#include <string>
#include <vector>

#include "engine/base/Enums.h"
#include "engine/base/Math.h"
#include "engine/base/Object.h"

namespace dawn {

class Font;
class Sprite;

#define ALIGNS(X) X(Left, 0) X(Center, 1) X(Right, 2)
NAMED_ENUM(Align, int32_t, ALIGNS)

// How a whole text looks, as far as its marks don't say otherwise.
struct TextLook {
    float size = 40;  // of the letters
    bool bold = false, heading = false, upperCase = false, wraps = true;
    Align align = Align::Center;
    bool operator==(const TextLook&) const = default;
};

// A marked-up text broken into lines, ready to be drawn.
class TextLayout {
public:
    // Neighbouring letters of one style, one emoji or one sprite.
    struct Piece {
        Vector2 place;              // the left end on its line, from the upper left corner of the text's area; +y is up
        float width = 0, size = 0;  // of the letters; pictures are as wide as high
        std::string text;
        const Font* font = nullptr;    // Font::Emoji() for an emoji
        Handle<Sprite> sprite;         // instead of a text
        Color color = Color::Clear();  // clear: the label's own
    };
    std::vector<Piece> pieces;
    Vector2 size;                    // of all of it
    Color outline = Color::Clear();  // around all letters

    // A width of 0 is no limit.
    static TextLayout Make(const std::string& markedUp, const TextLook& form, float width = 0);
    // Places the text in an area of that size, with smaller letters where it would not fit.
    static TextLayout Fit(const std::string& markedUp, TextLook form, Vector2 area, bool shrinks);
};

}  // namespace dawn
