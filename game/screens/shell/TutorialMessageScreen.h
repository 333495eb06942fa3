#pragma once

#include "engine/canvas/Graphic.h"
#include "framework/localization/LocalizableText.h"
#include "framework/ui/UIElement.h"
#include "framework/ui/UiManager.h"

namespace dawn {

// One line of a tutorial, over whatever is open.
class TutorialMessageScreen : public UIElement<LocalizableText> {
public:
    Handle<SceneObject> box;
    Handle<Label> text;
    // From the upper edge. On the merge board, customers stand there.
    float place = -222, placeOnMergeBoard = -575;

    void Describe(Fields& fields) override {
        fields.Add("box", box);
        fields.Add("text", text);
        fields.Add("place", place);
        fields.Add("placeOnMergeBoard", placeOnMergeBoard);
    }

protected:
    void OnShow(const LocalizableText& shown) override {
        text->SetText(shown.Localize());
        box->MakeRect().anchoredPosition.y = UiManager::Get().IsShowing(UiElementType::MergeTwoScreen) ? placeOnMergeBoard : place;
    }
};

}  // namespace dawn
