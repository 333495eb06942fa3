#pragma once

#include <array>

#include "engine/canvas/Controls.h"
#include "framework/ui/Aligners.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/popups/Bubble.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "game/battles/CharacterSelector.h"
#include "game/battles/scene/UnitBars.h"

// What the screens of battles and of the arena have in common.
namespace dawn {

// A unit on its card. With a selector, a tap chooses it or lets it go, and who holds his finger on it reads about its
// skill meanwhile. Without one, a tap tells that.
struct BattlerCard {
    std::shared_ptr<BattlerUnitInfo> unit;
    ICharacterSelector* selector = nullptr;
};
class BattlerCardPanel : public UIElement<BattlerCard> {
public:
    SpriteLoader picture, faction, role;
    Handle<Label> level;
    Handle<ProgressBar> health;  // only without a selector
    Handle<SceneObject> selected;
    Handle<Button> button;
    Handle<SkinSwitcher> skin;  // by rarity; 2 for a boss
    LocalizableText noRoom;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const BattlerCard& card) override;

private:
    static constexpr double HoldTime = 0.4;
    void OnPressed(const BattlerUnitInfo& unit);
    Lifetime pressed;
    Handle<UIElementBase> bubble;
    bool isHeld = false;
};

// Tells what a unit's skill does, beside whatever was tapped.
void ShowSkillBubble(const BattlerUnitInfo& unit, const AlignSettings& place,
                     Callback<void(UIElementBase*)> callback = {});
std::string DescribeSkill(const BattlerUnitInfo& unit);

// Shows up to five who stand together, the strongest in the middle and in front.
struct Lineup {
    SpriteLoader farLeftFighter, farRightFighter, leftFighter, rightFighter, leader;

    void Show(const std::vector<UnitGroup::Unit>& units);
    std::array<SpriteLoader*, 5> All() {
        return {&leader, &leftFighter, &rightFighter, &farLeftFighter, &farRightFighter};
    }
    void AddTo(Fields& fields);
};
// The name of the unit, if it has one.
std::string NameOf(const BattlerUnitInfo& unit);
// The name of the boss who leads these units.
std::string BossOf(const std::vector<UnitGroup::Unit>& units);

// The strongest heroes who can stand beside each other in the campaign.
std::vector<UnitGroup::Unit> BestTeam();

// One place of the team: who has it, and what he is worth. A tap tells what he can do.
struct TeamPlace {
    UnitGroup::Unit unit;  // may be none
};
class CharacterInfoPanel : public UIElement<TeamPlace> {
public:
    SpriteLoader picture;
    Handle<Label> power;
    Handle<SceneObject> emptySlot;
    Handle<Button> button;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const TeamPlace& place) override;
};

// Lists whom the player can take along, the strongest first.
class CharacterSelectorPanel : public UIElement<ICharacterSelector> {
public:
    Handle<PanelsLayout<CharacterInfoPanel>> team;
    Handle<ScrollView> cardsView;  // the scroll view around the cards
    Handle<PanelsLayout<BattlerCardPanel>> cards;
    Handle<Button> autoFillButton, startButton;
    LocalizableText needHeroes;

    void AutoFill();
    void ConfirmSelection();
    // Gives none beyond the end of the list.
    BattlerCardPanel* GetCardPanel(int index) const;
    void Describe(Fields& fields) override;

protected:
    void OnShow(ICharacterSelector& selector) override;

private:
    void ShowTeam();
    Handle<ICharacterSelector> selector;
};

// How many units a side has, and how strong they are.
struct UnitGroupInfo {
    const UnitGroup* group;
    const Property<int>* living = nullptr;  // only set while they fight
};
class UnitGroupPanel : public UIElement<UnitGroupInfo> {
public:
    Handle<Label> unitsAmount, unitsPower;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const UnitGroupInfo& shown) override;
};

// What one of the player's units did in the battle.
struct UnitDeeds {
    std::shared_ptr<BattlerAgent> agent;
    float most = 1;  // the most that any unit did
};
class UnitDeedsPanel : public UIElement<UnitDeeds> {
public:
    SpriteLoader picture;
    Handle<ProgressBar> damage;
    Handle<Label> damageText, healText;
    Handle<SceneObject> fallen;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const UnitDeeds& deeds) override;
};
std::vector<UnitDeeds> DeedsOf(const BattlerAgents& agents);

}  // namespace dawn
