#include "engine/binding/Layouts.h"

#include "engine/content/Assets.h"
#include "engine/content/ContentReader.h"
#include "engine/text/Format.h"

namespace dawn {

void LayoutPart::Describe(Fields& fields) {
    FIELDS(text, sprite, look, letters, color, size, at, by, grow, column, row, grid, align, spacing, padding, count,
           columns, cell, with, set, hidden, head, footer, wide);
    const auto expect = [&fields](const std::string& name, const char* type) {
        if (name.empty() || Assets::Get().TypeOf(name) == type) return;
        fields.Expect(false, Format("the name of a {0}, not {1}", type, name));
    };
    expect(look, "Look");
    expect(letters, "LetterLook");
}

void Layout::Describe(Fields& fields) {
    FIELDS(like, shape);
    whole.Describe(fields);
    FIELDS(parts);
}

void Pictograms::Describe(Fields& fields) { FIELDS(words); }

}  // namespace dawn
