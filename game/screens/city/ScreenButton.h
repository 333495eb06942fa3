#pragma once

#include "engine/canvas/Controls.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/localization/LocalizableText.h"
#include "framework/ui/UIElement.h"
#include "game/screens/city/AttentionIndicator.h"
#include "game/screens/city/CenterCondition.h"

namespace dawn {

// A button that opens a screen. It is only there when the game has that screen.
class ScreenButton : public UIElement<> {
public:
    UiElementType screen = UiElementType::Unknown;
    TransitionMode mode = TransitionMode::OpenOrClose;  // how the screen opens
    CenterCondition condition;
    SpriteSource picture;
    LocalizableText caption;
    Handle<Button> button;
    Handle<Image> icon;
    Handle<Label> text;
    std::shared_ptr<AttentionIndicator> attention;
    bool IsThere() const { return isThere && IsOfUse(); }
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    virtual void OnTap();
    // Whether the button is of any use now. Call Refresh when that changes.
    virtual bool IsOfUse() const { return true; }
    void Refresh() { Owner().SetActive(IsThere()); }
    SpriteLoader iconLoader;

private:
    bool isThere = false;
};

// A button on the belt, which is always there.
class BeltButton : public ScreenButton {};

// A small button in the upper corner.
class CornerButton : public ScreenButton {};

}  // namespace dawn
