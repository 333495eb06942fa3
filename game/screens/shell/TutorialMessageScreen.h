#pragma once

#include "engine/canvas/Graphic.h"
#include "framework/localization/LocalizableText.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// One line of a tutorial, over whatever is open.
class TutorialMessageScreen : public UIElement<LocalizableText> {
public:
    Handle<Label> text;

    void Describe(Fields& fields) override { fields.Add("text", text); }

protected:
    void OnShow(const LocalizableText& shown) override { text->SetText(shown.Localize()); }
};

}  // namespace dawn
