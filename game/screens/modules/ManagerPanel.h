#pragma once

#include "framework/ui/values/ProgressBar.h"
#include "game/cards/CharacterCard.h"
#include "game/modules/Module.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/ui/PriceButton.h"
#include "game/ui/ResourcePanels.h"

// The hero who runs a module, and what he can do for it.
namespace dawn {

// The colour of a hero who has not come to the city yet.
constexpr Color LockedHeroColor{0.3f, 0.3f, 0.35f, 1};

// Shows how far the hero's skill is. A tap opens it.
class CardSkillMiniPanel : public UIElement<CharacterCard> {
public:
    SpriteLoader icon;
    Handle<SkinSwitcher> skin;  // 0: ready, 1: at work, 2: he has to rest
    Handle<Label> timeLeft;
    Handle<ProgressBar> effectProgress;
    Handle<Button> button;

    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;

private:
    void Update(const CharacterCard& card);
};

class ModuleManagerPanel : public UIElement<ModuleController> {
public:
    SpriteLoader picture;
    Handle<Label> nameText, levelText;
    SpriteLoader effectIcon;  // shows what he is good for
    Handle<Label> effectText;
    Handle<Label> lockedText;
    Handle<SceneObject> levelUpgradeAvailable, starLevelUpgradeAvailable;
    Handle<CardSkillMiniPanel> skillPanel;
    Handle<Button> cardButton;

    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;

private:
    void Update(const ModuleController& module, CharacterCard& card);
};

// Uses the skill, for a price. After some uses it grows, and pays a reward.
class CardSkillPopup : public UIElement<CharacterCard> {
public:
    SpriteLoader icon;
    Handle<Label> nameText, description, levelText;
    Handle<ProgressBar> levelProgress;
    Handle<RewardPanel> reward;  // the reward of the next level
    Handle<Label> cooldownTip, resourceTip;
    Handle<PriceButton> useButton;
    AudioClipPlayback waterSound, oilSound;

    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;

private:
    void ShowLevel(CharacterCard& card);
    void ShowTips(const CharacterCard& card);
    void FillUp(CharacterCard& card, int newLevel);
    void UseSkill(CharacterCard& card);
};

}  // namespace dawn
