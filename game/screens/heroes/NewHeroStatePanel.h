#pragma once

#include "engine/input/Handlers.h"
#include "engine/motion/Tween.h"
#include "framework/input/InputController.h"
#include "game/screens/heroes/HeroSkills.h"

namespace dawn {

// Shows somebody who joins. He steps out of the dark; a tap hurries him on, the next one goes on.
class NewHeroStatePanel : public UIElement<CharacterCard>, public IPointerClickHandler, public IBackButtonHandler {
public:
    SpriteLoader icon;
    FactionAndRole faction;
    Handle<Label> nickname, rarity, professionText;
    Handle<SkinSwitcher> skin;  // by rarity
    Handle<HeroSkillsPanel> skills;

    void OnPointerClick(PointerEvent&) override { OnTap(); }
    void OnBackButton() override { OnTap(); }
    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;

private:
    void OnTap();
    Tween reveal;
};

}  // namespace dawn
