#pragma once

#include "framework/core/HierarchyMessage.h"
#include "game/screens/heroes/RaidSkillPanels.h"
#include "game/screens/raids/RaidParts.h"

// The places for the heroes who lead a raid, and how the player picks them.
namespace dawn {

// The army has changed: the screen that shows it counts again.
struct RaidArmyChanged {};

struct RaidHeroPlace {
    std::shared_ptr<RaidInstance> raid;
    int index = 0;
    std::shared_ptr<Property<int>> picked;  // the place for which the player picks somebody; -1 for none
};

// Shows a place for a hero of one faction.
class RaidHeroPanel : public UIElement<RaidInstance>, public IPointerClickHandler {
public:
    int heroIndex = 0;
    std::shared_ptr<Property<int>> picked;
    SpriteLoader picture, factionIcon;
    Handle<Label> nameText;
    Handle<RaidSkillBigPanel> skillPanel;
    // 0 empty, 1 taken by a rare hero, 2 the player picks for it, 3 he picks for another one, 4 taken by an epic hero
    Handle<SkinSwitcher> emptyStateSkinSwitcher;
    Handle<Button> removeHeroButton;

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(RaidInstance& raid) override;

private:
    void UpdateHeroInfo(const RaidInstance& raid);
    void FollowHero(const RaidInstance& raid);
    Lifetime hero;
};

// Shows a hero who could take the place.
class RaidHeroPickPanel : public UIElement<CharacterCard>, public IPointerClickHandler {
public:
    SpriteLoader picture, faction;
    Handle<Label> nameText;
    Handle<RaidSkillBigPanel> skillPanel;
    Handle<SkinSwitcher> skin;                               // by rarity
    Handle<SceneObject> selected, assignedState, raidState;  // the last one shows that he is away on a raid

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;
};
struct RaidHeroPicked {
    CharacterCard* card;
};

class RaidHeroPickSheet : public UIElement<RaidHeroPlace>, public IHierarchyHandler<RaidHeroPicked> {
public:
    Handle<Label> skillText;
    Handle<PanelsGrid<RaidHeroPickPanel>> heroes;
    Handle<Button> confirmButton;
    LocalizableText assignText{"{raids.assign}"}, replaceText{"{raids.replace}"}, busyText{"{raids.busyHero}"};

    void OnMessage(const RaidHeroPicked& message) override { Select(message.card); }
    void Describe(Fields& fields) override;

protected:
    void OnShow(const RaidHeroPlace& place) override;
    void OnHide() override;

private:
    void Select(CharacterCard* card);
    Handle<CharacterCard> chosen;
};

}  // namespace dawn
