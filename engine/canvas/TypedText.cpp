#include "engine/canvas/TypedText.h"

#include <algorithm>

#include "engine/graphics/Font.h"

namespace dawn {

void TypedText::Set(std::string value) {
    text = std::move(value);
    cursor = anchor = text.size();
}

void TypedText::MoveTo(size_t place, bool isSelecting) {
    cursor = std::min(place, text.size());
    if (!isSelecting) anchor = cursor;
}

void TypedText::SelectWordAt(size_t place) {
    anchor = WordBefore(After(place));
    cursor = anchor;
    while (cursor < text.size() && text[cursor] != ' ') ++cursor;
}

void TypedText::Type(std::string_view typed) {
    const size_t from = From();
    text.replace(from, To() - from, typed);
    cursor = anchor = from + typed.size();
}

size_t TypedText::After(size_t place) const {
    bool isPicture = false;
    return place < text.size() ? EndOfGlyph(text, place, isPicture) : text.size();
}

size_t TypedText::Before(size_t place) const {
    size_t before = 0;
    for (size_t next = 0; next < place; next = After(next)) before = next;
    return before;
}

size_t TypedText::WordBefore(size_t place) const {
    while (place > 0 && text[place - 1] == ' ') --place;
    while (place > 0 && text[place - 1] != ' ') --place;
    return place;
}

size_t TypedText::WordAfter(size_t place) const {
    while (place < text.size() && text[place] != ' ') ++place;
    while (place < text.size() && text[place] == ' ') ++place;
    return place;
}

bool TypedText::Press(Key key) {
    const bool hasSelection = cursor != anchor;
    const auto remove = [&](size_t to) {
        if (!hasSelection) cursor = to;
        Type("");
    };
    switch (key) {
        case Key::Left: MoveTo(hasSelection ? From() : Before(cursor), false); break;
        case Key::Right: MoveTo(hasSelection ? To() : After(cursor), false); break;
        case Key::WordLeft: MoveTo(WordBefore(cursor), false); break;
        case Key::WordRight: MoveTo(WordAfter(cursor), false); break;
        case Key::Home: MoveTo(0, false); break;
        case Key::End: MoveTo(text.size(), false); break;
        case Key::SelectLeft: MoveTo(Before(cursor), true); break;
        case Key::SelectRight: MoveTo(After(cursor), true); break;
        case Key::SelectWordLeft: MoveTo(WordBefore(cursor), true); break;
        case Key::SelectWordRight: MoveTo(WordAfter(cursor), true); break;
        case Key::SelectHome: MoveTo(0, true); break;
        case Key::SelectEnd: MoveTo(text.size(), true); break;
        case Key::SelectAll:
            anchor = 0;
            cursor = text.size();
            break;
        case Key::Backspace: remove(Before(cursor)); break;
        case Key::Delete: remove(After(cursor)); break;
        case Key::WordBackspace: remove(WordBefore(cursor)); break;
        case Key::WordDelete: remove(WordAfter(cursor)); break;
        default: return false;
    }
    return true;
}

}  // namespace dawn
