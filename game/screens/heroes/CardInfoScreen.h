#pragma once

#include "framework/ui/lists/PanelsLayout.h"
#include "game/cards/CardInfo.h"
#include "game/quests/QuestHelper.h"
#include "game/screens/heroes/HeroPlace.h"
#include "game/screens/heroes/HeroSkills.h"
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

class TrainingCostPanel : public RequiredResourcePanel {};

// All about one hero. Here his levels are bought, and he joins when he has shards enough.
class CardInfoScreen : public UIElement<CardInfoScreenContext>, public IQuestHelper {
public:
    Handle<Label> titleText;
    Handle<SkinSwitcher> rarity;
    Handle<Button> closeButton;
    Handle<HeroPlace> place;
    SpriteLoader icon;
    FactionAndRole faction;
    Handle<Button> previousButton, nextButton;
    SpriteLoader previousIcon, nextIcon;  // the heroes that these buttons lead to
    Handle<SceneObject> levelUpEffects;
    Handle<Label> aboutText, levelText, powerText;
    Handle<ProgressBar> levelBar;  // fills up to the highest level that his stars allow
    Handle<Label> attackText, defenceText, healthText;
    Handle<SceneObject> bestState;  // shown when these are what a hero can become who isn't there yet
    Handle<CardStarsProgress> starsProgress;
    Handle<ShardUnlockProgressBar> shardsPanel;
    Handle<Label> professionText;  // says whom he helps, or where he waits for the player
    Handle<HeroSkillsPanel> skills;
    Handle<PanelsLayout<TrainingCostPanel>> costs;
    Handle<Button> starLevelButton;
    Handle<SceneObject> starLevelIndicator;
    Handle<PriceButton> levelButton;
    Handle<Button> unlockButton;
    Handle<Button> storeButton;  // shown while an offer has him

    void ShowHelper(QuestContext context) override;
    void Describe(Fields& fields) override;

protected:
    bool CanShow(const Value& context) const override;
    void OnShow(const CardInfoScreenContext& context) override;

private:
    void ShowHero(CharacterCard& card);
    void Refresh(CharacterCard& card);
    void RefreshButtons(CharacterCard& card);
    void TellWhatIsMissing(const CharacterCard& card) const;
    void LevelUp(CharacterCard& card);
    // Finds the next or previous one of all heroes, round and round.
    CharacterCard* Neighbour(int step) const;
    void Browse(int step);

    // The strongest come first, and whoever is trained here may overtake others. His neighbours stay who they are.
    std::vector<Handle<CharacterCard>> inOrder;
};

// Shows what one more star brings. Missing shards can be bought.
class CardUpgradeInfoPopup : public UIElement<CharacterCard> {
public:
    Handle<CardStarsProgress> currentStarsProgress, nextStarsProgress;
    Handle<PanelsLayout<StatInfoRow>> stats;
    Handle<ShardUnlockProgressBar> shardsPanel;
    Handle<Button> upgradeButton;
    Handle<Button> convertJokerButton;  // shown while there are jokers
    Handle<Button> storeButton;         // shown where chests have shards
    Handle<PriceButton> buyButton;

    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;

private:
    void Refresh(CharacterCard& card);
};

}  // namespace dawn
