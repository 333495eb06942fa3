#pragma once

#include "framework/scenarios/ScenarioData.h"
#include "framework/ui/GiveWay.h"
#include "framework/ui/popups/Confirmation.h"
#include "game/battles/campaign/BattlerController.h"
#include "game/screens/battles/BattlePanels.h"
#include "game/screens/rewards/RewardPanel.h"

namespace dawn {

class PropPicture;

// One of the player's units while it fights. A tap lets it use its skill, which the panel then turns over to show.
class BattlerAgentPanel : public UIElement<BattlerAgent> {
public:
    SpriteLoader picture, faction, skillPicture;
    Handle<SceneObject> skill;                        // the other side of the panel
    Handle<SkinSwitcher> skin;                        // by rarity; 2 for a dead unit
    float fadeDuration = 0.12f, hideDuration = 0.7f;  // in real time, whatever the battle's speed
    BattlerProgressBar health;
    BattlerShieldBar shield;
    Handle<ProgressBar> cooldown;  // empties while energy gathers
    Handle<Label> cooldownText;    // in seconds
    Handle<BattlerUnitEffectsPanel> effects;
    Handle<SceneObject> availableFrame, dead;
    Handle<Button> skillButton;

    const Property<bool>& IsSkillAvailable() const { return isSkillAvailable; }
    void Describe(Fields& fields) override;

protected:
    void OnShow(BattlerAgent& agent) override;

private:
    void TurnOver(bool toSkill);
    Property<bool> isSkillAvailable{false};
    Lifetime turning;
};

// Hides a part of a screen from players who have not come so far.
class BattlerConditionalPanel : public Behaviour, public IElementShowHandler {
public:
    std::string part;
    int minBattleIndex = 0;                         // so many victories
    std::optional<AuxiliaryTutorialType> scenario;  // this scenario must be completed first, where there is one

    void OnElementShown(UIElementBase& element, TransitionMode mode) override;
    void Describe(Fields& fields) override;
};

// A battle of the campaign: first whom to take along, then the fight.
class BattlerViewScreen : public UIElement<BattlerController>, public IBackButtonHandler, public IGroundScreen {
public:
    Handle<Label> battleLevel, bossLabel;
    Handle<Button> infoButton;  // tells who beats whom
    LocalizableText infoTitle, info;
    Handle<UnitGroupPanel> playerGroup, enemyGroup;
    Handle<CharacterSelectorPanel> selectionPanel;
    Handle<SceneObject> battlePanel;
    Handle<PanelsLayout<BattlerAgentPanel>> agents;
    Handle<Toggle> autoSkillsToggle;
    Handle<Button> timeButton, closeButton;
    Handle<SkinSwitcher> speed;       // the look shows the speed
    Handle<SceneObject> skillAnchor;  // moves to where a unit was tapped
    StylizableConfirmationContext leave;

    void OnBackButton() override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(BattlerController& controller) override;
    void OnHide() override;

private:
    void OnBattleStarted(BattlerController& controller);
    Handle<BattlerController> controller;
};

// Shows what a won battle brings.
class BattlerVictoryScreen : public UIElement<RewardInfos>, public IBackButtonHandler, public IGroundScreen {
public:
    Lineup fighters;
    Handle<Image> chest;
    Handle<Label> battleText;
    Handle<RewardLayout> rewards;
    Handle<PanelsLayout<UnitDeedsPanel>> deeds;
    Handle<Label> incomeText;
    LocalizableText income;
    Handle<Button> nextButton, homeButton;

    void OnBackButton() override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const RewardInfos& won) override;

private:
    void Celebrate();
    std::shared_ptr<PropPicture> openedChest;
};

// Why a battle was lost, and what to do about it.
class BattlerDefeatScreen : public UIElement<>, public IBackButtonHandler, public IGroundScreen {
public:
    Lineup fighters;
    Handle<Label> adviceText;
    Handle<PanelsLayout<UnitDeedsPanel>> deeds;
    Handle<Button> againButton, heroesButton, homeButton;
    LocalizableText tooWeak, tooFew, noFront, close;

    void OnBackButton() override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    std::string Advice(const BattlerController& controller) const;
};

}  // namespace dawn
