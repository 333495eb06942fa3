#pragma once

#include "framework/ui/PanelsLayout.h"
#include "game/cards/CardInfo.h"
#include "game/quests/QuestHelper.h"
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

// All about one hero. Here his levels are bought, and he joins when he has shards enough.
class CardInfoScreen : public UIElement<CardInfoScreenContext>, public IQuestHelper {
public:
    Handle<Label> titleText;
    Handle<Button> previousButton, nextButton;
    SpriteLoader icon;
    FactionAndRole faction;
    Handle<SceneObject> levelUpEffects;
    Handle<Label> aboutText, rarityText, levelText, powerText;
    Handle<Button> infoButton;  // what his power comes from
    Handle<CardStarsProgress> starsProgress;
    Handle<ShardUnlockProgressBar> shardsPanel;
    Handle<Label> professionText;  // whom he helps, or where he waits for the player
    Handle<HeroSkillsPanel> skills;
    Handle<PanelsLayout<RequiredResourcePanel>> costs;
    Handle<Button> starLevelButton;
    Handle<SceneObject> starLevelIndicator;
    Handle<PriceButton> levelButton;
    Handle<Button> unlockButton;
    Handle<Button> storeButton;  // while an offer has him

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
    Handle<Button> storeButton;         // where chests have shards
    Handle<PriceButton> buyButton;

    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;

private:
    void Refresh(CharacterCard& card);
    void BuyMissing(CharacterCard& card, int missingShards);
};

}  // namespace dawn
