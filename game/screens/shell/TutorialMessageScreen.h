#pragma once

#include "engine/canvas/Graphic.h"
#include "framework/localization/LocalizableText.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// Stands on a screen or a part of one. It says where a guide's words usually stand on a phone as long as that shows, so
// that they hide nothing of the place behind it that one must see. Of several, the innermost one counts.
class GuideSpeaksAt : public Behaviour {
public:
    float place = 0;  // how far from the upper edge
    void Describe(Fields& fields) override { FIELDS(place); }
};

// Shows one line of a tutorial, over whatever is open. It stands where it covers the least of what one reads or taps,
// and nothing of what it speaks of.
class TutorialMessageScreen : public UIElement<LocalizableText> {
public:
    Handle<SceneObject> box, face;
    Handle<Label> text;
    float place = -312;  // how far from a phone's upper edge: below all that the city reports

    void Describe(Fields& fields) override { FIELDS(box, face, text, place); }

protected:
    void OnShow(const LocalizableText& shown) override;

private:
    // A place for the bubble, with its face beside it where there is room.
    struct Spot {
        Rect bubble, whole;
        float farness = 0;  // how far it is from where it would like to be
    };
    std::vector<Spot> Spots();
    void StepAside();
    // How high the bubble is when it has that width.
    float HeightOf(float width);
};

}  // namespace dawn
