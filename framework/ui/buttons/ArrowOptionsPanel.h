#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// What the player can choose from by two arrows.
struct ArrowOptions {
    std::vector<std::string> options;  // as they are shown
    int startIndex = 0;
};

class ArrowOptionsPanel : public UIElement<ArrowOptions> {
public:
    Handle<Button> left, right;
    Handle<Label> title;

    // Tells the index of what is chosen, also of the one to begin with.
    Stream<int> OnOptionSelected() const { return selected.Stream(); }

    void Describe(Fields& fields) override;

protected:
    void OnShow(const ArrowOptions& shown) override;

private:
    void Select(int index);

    ArrowOptions options;
    int current = 0;
    Subject<int> selected;
};

}  // namespace dawn
