#pragma once

#include "framework/ui/lists/PanelsLayout.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/screens/city/AttentionIndicator.h"
#include "game/screens/city/StatusPanels.h"
#include "game/screens/heroes/HeroParts.h"

namespace dawn {

class Types;

// Shows a hero among others. A tap opens him.
class BaseCardPanel : public UIElement<CharacterCard> {
public:
    SpriteLoader agentPicture, professionIcon;  // for the module that he manages here
    SpriteLoader factionIcon, roleIcon;
    Handle<Label> nameText;
    Handle<Label> cityText;  // says where he waits for the player
    Handle<Button> button;
    Handle<SkinSwitcher> skinSwitcher;  // by rarity
    Handle<Image> eventIcon;
    Handle<SkinSwitcher> eventSkinSwitcher;  // by the event in whose city the player is

    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;
};

class UnlockedCardPanel : public BaseCardPanel {
public:
    Handle<CardStarsProgress> starsProgress;
    Handle<Label> level;
    Handle<SceneObject> levelUpSign, rankPromotionSign, statusPanel;  // the panel shows that he works
    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;
};

class LockedCardPanel : public BaseCardPanel {
public:
    Handle<ShardUnlockProgressBar> shardUnlockProgressBar;
    Handle<SceneObject> indicator;  // shown when he can join
    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;
};

// All heroes: the player's own, those whom he can win now, and those of the cities to come.
class CardCollectionScreen : public UIElement<> {
public:
    Handle<CurrencyInfoPanel> levelCurrencyPanel, starLevelCurrencyPanel;
    Handle<PanelsGrid<UnlockedCardPanel>> unlockedCollection;
    Handle<Label> inProcessLabel;
    Handle<PanelsGrid<LockedCardPanel>> inProcessCollection;
    Handle<Label> lockedLabel;
    Handle<PanelsGrid<LockedCardPanel>> lockedCollection;

    // Gives none where that hero can't be seen.
    BaseCardPanel* GetCardPanel(CardID id) const;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void ShowAll();
};

// Waits while somebody can join or get a star, and after somebody could be trained until the player has looked at them.
class HeroesTabIndicator : public AttentionIndicator {
protected:
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};

void RegisterHeroScreens(Types& types);
// The steps by which scenarios use these screens.
void RegisterHeroSteps(Types& types);

}  // namespace dawn
