#pragma once

#include "engine/canvas/Controls.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/ui/UIElement.h"

namespace dawn {

class CenterController;

// Something that the player can do at once: pay for a building, open a chest, train a hero.
struct WorthDoing {
    SpriteSource picture, noteIcon;
    std::string title, note;
    Callback<void()> go;  // there
};

// One of each kind at most.
std::vector<WorthDoing> WhatIsWorthDoing(CenterController& center);

class WorthDoingPanel : public UIElement<WorthDoing> {
public:
    SpriteLoader picture, noteIcon;
    Handle<Label> titleText, noteText;
    Handle<Button> button;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const WorthDoing& shown) override;
};

// It was chosen.
struct WorthDoingChosen {
    Callback<void()> go;
};

}  // namespace dawn
