#pragma once

#include "framework/ui/PanelsLayout.h"
#include "game/quests/QuestHelper.h"
#include "game/screens/heroes/HeroParts.h"
#include "game/ui/PriceButton.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

// Two values beside each other: now, and with one star more.
struct StatInfo {
    std::string name, currentValue, nextValue;
};
class StatInfoRow : public UIElement<StatInfo> {
public:
    Handle<Label> nameText, currentValue, nextValue;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const StatInfo& stat) override;
};

// One of the things that he can do.
struct HeroSkill {
    SpriteSource icon;
    std::string title, description;
    std::string growth;  // his level in it, and what the next one brings
};
class HeroSkillPanel : public UIElement<HeroSkill> {
public:
    SpriteLoader icon;
    Handle<Label> nameText, descriptionText, growthText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const HeroSkill& skill) override;
};

// All about one hero. Here his levels are bought, and he joins when he has shards enough.
class CardInfoScreen : public UIElement<CharacterCard>, public IQuestHelper {
public:
    Handle<Label> titleText;
    Handle<Button> previousButton, nextButton;
    SpriteLoader icon, factionIcon, roleIcon;
    Handle<Label> aboutText, rarityText, levelText, powerText, statsText;
    Handle<CardStarsProgress> starsProgress;
    Handle<ShardUnlockProgressBar> shardsPanel;
    Handle<Label> professionText;  // whom he helps, or where he waits for the player
    Handle<PanelsLayout<HeroSkillPanel>> skills;
    Handle<PanelsLayout<RequiredResourcePanel>> costs;
    Handle<Button> starLevelButton;
    Handle<SceneObject> starLevelIndicator;
    Handle<PriceButton> levelButton;
    Handle<Button> unlockButton;
    Handle<Button> storeButton;  // while an offer has him

    void ShowHelper(QuestContext context) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;

private:
    void ShowSkills(const CharacterCard& card);
    void ShowStats(const CharacterCard& card);
    void Refresh(CharacterCard& card);
    void TryLevelUp(CharacterCard& card);
    void Browse(int step);
};

// What one more star brings. Missing shards can be bought.
class CardUpgradeInfoPopup : public UIElement<CharacterCard> {
public:
    Handle<CardStarsProgress> currentStarsProgress, nextStarsProgress;
    Handle<PanelsLayout<StatInfoRow>> stats;
    Handle<ShardUnlockProgressBar> shardsPanel;
    Handle<Button> upgradeButton;
    Handle<Button> convertJokerButton;  // while there are some
    Handle<PriceButton> buyButton;

    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;

private:
    void Refresh(CharacterCard& card);
    void BuyMissing(CharacterCard& card, int missingShards);
};

}  // namespace dawn
