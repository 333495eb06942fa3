#pragma once

#include "engine/canvas/Graphic.h"
#include "framework/localization/LocalizableText.h"
#include "framework/ui/UIElement.h"
#include "framework/ui/UiManager.h"
#include "game/merge/MergeScreens.h"
#include "game/raids/RaidScreens.h"

namespace dawn {

// One line of a tutorial, over whatever is open.
class TutorialMessageScreen : public UIElement<LocalizableText> {
public:
    Handle<SceneObject> box;
    Handle<Label> text;
    // From the upper edge, and where something that one must see stands there.
    float place = -222, lowerPlace = -575;
    std::vector<UiElementType> lowerOn{Screens::MergeTwoScreen, Screens::RaidsScreen};

    void Describe(Fields& fields) override { FIELDS(box, text, place, lowerPlace, lowerOn); }

protected:
    void OnShow(const LocalizableText& shown) override {
        text->SetText(shown.Localize());
        const bool isLower =
            std::ranges::any_of(lowerOn, [](UiElementType screen) { return UiManager::Get().IsShowing(screen); });
        box->MakeRect().anchoredPosition.y = isLower ? lowerPlace : place;
    }
};

}  // namespace dawn
