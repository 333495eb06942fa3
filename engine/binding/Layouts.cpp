#include "engine/binding/Layouts.h"

#include "engine/content/ContentReader.h"

namespace dawn {

void LayoutPart::Describe(Fields& fields) {
    FIELDS(text, sprite, look, letters, color, size, at, by, grow, column, row, grid, align, spacing, padding, count,
           columns, cell, with, set, hidden, head, footer, wide);
}

void Layout::Describe(Fields& fields) {
    FIELDS(like, shape);
    whole.Describe(fields);
    FIELDS(parts);
}

void Pictograms::Describe(Fields& fields) { FIELDS(words); }

}  // namespace dawn
