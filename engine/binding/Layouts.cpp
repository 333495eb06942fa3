/*
 * Describes the fields of layouts and pictograms and checks a layout against the class it is named
 * after. A layout's settings for the whole panel are described into the same fields as like and
 * shape, so they stand beside those and not in a block of their own.
 */
#include "engine/binding/Layouts.h"

#include "engine/binding/LayoutReader.h"
#include "engine/binding/PanelClasses.h"
#include "engine/content/Assets.h"
#include "engine/text/Format.h"

namespace dawn {

void LayoutPart::Describe(Fields& fields) {
    FIELDS(text, sprite, look, letters, color, size, at, by, grow, column, row, grid, align, spacing, padding, count,
           columns, cell, with, set, hidden, head, footer, wide);
}

void Layout::Describe(Fields& fields) {
    FIELDS(like, shape);
    whole.Describe(fields);
    FIELDS(parts);
    const auto expect = [&fields](const std::string& part, const std::string& name, const char* type) {
        // An empty name means that the layout says nothing, and passes.
        if (name.empty() || Assets::Get().TypeOf(name) == type) return;
        fields.Expect(false, Format("the name of a {0} for {1}, not {2}", type, part, name));
    };
    const auto expectLooks = [&expect](const std::string& name, const LayoutPart& part) {
        expect(name, part.look, "Look");
        expect(name, part.letters, "LetterLook");
    };
    // The names can be checked only after the fields above have been described.
    expectLooks("the whole", whole);
    for (const auto& [name, part] : parts) expectLooks(name, part);
}

std::string Layout::Mistake() const {
    if (Name().starts_with("Any")) return "";
    // A panel is made just to learn its fields, and goes away when the check ends.
    const std::shared_ptr<Behaviour> panel = MakePanelNamed(Name());
    // Some are there for others to be like them.
    if (!panel) return Assets::Get().IsNamed(*this) ? "" : "there is no screen or panel of that name";
    std::vector<WidgetField> items;
    return LayoutReader(*panel, ShapeOf(*panel), items).Mistake();
}

void Pictograms::Describe(Fields& fields) { FIELDS(words); }

}  // namespace dawn
