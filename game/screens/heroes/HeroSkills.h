#pragma once

#include "engine/input/Handlers.h"
#include "framework/ui/Aligners.h"
#include "game/screens/heroes/HeroParts.h"

// What a hero can do: in the city, in battles and for raids. Each is a small picture that a tap explains.
namespace dawn {

class HeroSkillPanel : public UIElement<CharacterCard>, public IPointerClickHandler {
public:
    SpriteLoader icon;
    Handle<Label> nameText, levelText;

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    // `level` is not shown for a hero who is not there yet.
    void ShowSkill(const CharacterCard& card, const SpriteSource& picture, const std::string& name, int level);
    virtual void Explain() = 0;
};

class CardSkillPanel : public HeroSkillPanel {  // his skill in the city
    void OnShow(CharacterCard& card) override;
    void Explain() override;
};
class SkillInfoPanel : public HeroSkillPanel {  // his skill in battles
    void OnShow(CharacterCard& card) override;
    void Explain() override;
};
class RaidSkillPanel : public HeroSkillPanel {
    void OnShow(CharacterCard& card) override;
    void Explain() override;
};

// Shows all skills of a hero.
class HeroSkillsPanel : public UIElement<CharacterCard> {
public:
    Handle<CardSkillPanel> skillPanel;
    Handle<SkillInfoPanel> skillInfoPanel;
    Handle<RaidSkillPanel> raidSkillPanel;
    void Describe(Fields& fields) override;

protected:
    std::vector<Handle<UIElementBase>> Children() const override {
        return {skillPanel.Get(), skillInfoPanel.Get(), raidSkillPanel.Get()};
    }
    void OnShow(CharacterCard&) override {}
};

template <class Shown>
class HeroSkillBubble : public UIElement<Shown> {
public:
    SpriteLoader icon;
    Handle<Label> titleText, descriptionText;
    Handle<Label> growthText;  // says which level he has in it, and what the next one brings
    void Describe(Fields& fields) override { FIELDS(icon, titleText, descriptionText, growthText); }
};
class VirodaSkillInfoBubble : public HeroSkillBubble<CharacterCard> {
    void OnShow(CharacterCard& card) override;
};

// What a hero or an enemy can do in battles, with the numbers that follow from his attack.
struct BattleSkill {
    const BaseCardConfig* who;
    BigNumber attack;
    int level;
};
class SkillInfoBubble : public HeroSkillBubble<BattleSkill> {
    void OnShow(const BattleSkill& shown) override;
};
void ShowBattleSkill(const BattleSkill& skill, AlignSettings place, Callback<void(UIElementBase*)> callback = {});

}  // namespace dawn
