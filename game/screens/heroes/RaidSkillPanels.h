#pragma once

#include "engine/canvas/Controls.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/ui/UIElement.h"
#include "game/cards/CharacterCard.h"

namespace dawn {

// Shows what a hero does for raids, and how far he is with it. Hides for one without such a skill. A tap tells more.
class RaidSkillBigPanel : public UIElement<CharacterCard>, public IPointerClickHandler {
public:
    SpriteLoader icon;
    Handle<Label> level;
    LocalizableText levelPrefix{"{raids.skillLevel}"};

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;
};

class RaidSkillInfoBubble : public UIElement<CharacterCard> {
public:
    SpriteLoader icon;
    Handle<Label> titleText, descriptionText;
    Handle<Label> nextText;  // says what the next level brings, and when
    LocalizableText next{"{raids.skillNext}"}, most{"{raids.skillMost}"};
    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;
};

}  // namespace dawn
