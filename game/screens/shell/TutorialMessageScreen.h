#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/frame/Frame.h"
#include "engine/scene/RectTransform.h"
#include "framework/localization/LocalizableText.h"
#include "framework/ui/Taps.h"
#include "framework/ui/UIElement.h"
#include "framework/ui/UiManager.h"
#include "game/merge/MergeScreens.h"
#include "game/modes/BattleScreens.h"
#include "game/raids/RaidScreens.h"

namespace dawn {

// One line of a tutorial, over whatever is open.
class TutorialMessageScreen : public UIElement<LocalizableText> {
public:
    Handle<SceneObject> box;
    Handle<Label> text;
    float place = -312;  // from the upper edge, below all that the city reports

    void Describe(Fields& fields) override { FIELDS(box, text, place); }

protected:
    void OnShow(const LocalizableText& shown) override {
        text->SetText(shown.Localize());
        box->MakeRect().anchoredPosition.y = Place();
        StepAside();
        Frame::Get().Every(showing, 0.3f, [this] { StepAside(); });
    }

private:
    // What it speaks of must not lie under it.
    void StepAside() {
        const SceneObject* shown = FindOnScreen("pointer");
        if (!shown || shown->IsBelow(Owner())) return;
        Screen::Get().UpdateLayout();
        const Rect meant = shown->Rect()->WorldRect(), own = box->MakeRect().WorldRect();
        if (!own.Overlaps(meant)) return;
        constexpr float Gap = 24;
        const float below = meant.y - Gap - own.Top(), above = meant.Top() + Gap - own.y;
        const bool hasRoomBelow = own.y + below > Owner().MakeRect().WorldRect().y;
        box->MakeRect().anchoredPosition.y += hasRoomBelow ? below : above;
    }

    // Elsewhere than usual, where something that one must see stands there.
    float Place() const {
        constexpr float BelowOrders = -575, BetweenArmies = -800, AboveHeroes = -1560;
        const auto isOpen = [](UiElementType screen) { return UiManager::Get().IsShowing(screen); };
        if (isOpen(Screens::MergeTwoScreen) || isOpen(Screens::RaidsScreen)) return BelowOrders;
        if (!isOpen(Screens::BattlerView) && !isOpen(Screens::AdventureView)) return place;
        return FindOnScreen("startButton") ? BetweenArmies : AboveHeroes;
    }
};

}  // namespace dawn
