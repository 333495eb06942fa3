/*
 * Steps through a list of texts by two buttons; these and the opening share Select, which sets the
 * title and emits the index.
 */
#include "framework/ui/buttons/ArrowOptionsPanel.h"

#include "engine/base/Fields.h"

namespace dawn {

void ArrowOptionsPanel::OnShow(const ArrowOptions& shown) {
    options = shown;
    left->Clicks().Subscribe(showing, [this] { Select(current - 1); });
    right->Clicks().Subscribe(showing, [this] { Select(current + 1); });
    Select(options.startIndex);
}

void ArrowOptionsPanel::Select(int index) {
    const int count = static_cast<int>(options.options.size());
    if (count == 0) return;
    // Wraps at both ends: of three options, -1 becomes 2 and 3 becomes 0.
    current = (index + count) % count;
    title->SetText(options.options[static_cast<size_t>(current)]);
    selected.Emit(current);
}

void ArrowOptionsPanel::Describe(Fields& fields) { FIELDS(left, title, right); }

}  // namespace dawn
