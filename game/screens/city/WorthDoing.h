#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "game/ui/PriceButton.h"

namespace dawn {

class CenterController;

// Something that the player can do at once: pay for a building, open a chest, train a hero.
struct WorthDoing {
    SpriteSource picture;
    std::string title, note;
    std::vector<PriceAmount> prices;
    Callback<void()> go;  // goes to where it can be done
};

// Lists what is worth doing now, at most one thing of each kind.
std::vector<WorthDoing> WhatIsWorthDoing(CenterController& center);

class WorthDoingPricePanel : public PricePanel {};
class WorthDoingPanel : public UIElement<WorthDoing> {
public:
    SpriteLoader picture;
    Handle<Label> titleText, noteText;
    Handle<PanelsLayout<WorthDoingPricePanel>> prices;
    Handle<Button> button;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const WorthDoing& shown) override;
};

// The player has chosen something to do.
struct WorthDoingChosen {
    Callback<void()> go;
};

}  // namespace dawn
