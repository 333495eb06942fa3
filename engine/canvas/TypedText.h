#pragma once

#include <string>

#include "engine/input/Handlers.h"

namespace dawn {

// A text while somebody writes it: where his cursor stands, what he has selected, and what the keys do to it. Places
// are counted in bytes, and never lie within a character.
class TypedText {
public:
    std::string text;

    // Replaces the text and puts the cursor at its end.
    void Set(std::string value);

    size_t Cursor() const { return cursor; }
    // The selection lies between the cursor and the anchor.
    size_t Anchor() const { return anchor; }
    size_t From() const { return std::min(cursor, anchor); }
    size_t To() const { return std::max(cursor, anchor); }
    std::string Selected() const { return text.substr(From(), To() - From()); }

    void MoveTo(size_t place, bool isSelecting);
    void SelectWordAt(size_t place);
    // Writes a text in place of what is selected.
    void Type(std::string_view typed);
    // Gives false for a key that changes nothing here.
    bool Press(Key key);

private:
    size_t Before(size_t place) const;
    size_t After(size_t place) const;
    size_t WordBefore(size_t place) const;
    size_t WordAfter(size_t place) const;

    size_t cursor = 0, anchor = 0;
};

}  // namespace dawn
