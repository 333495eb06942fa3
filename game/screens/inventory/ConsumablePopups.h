#pragma once

#include "framework/core/HierarchyMessage.h"
#include "game/cards/JokerCards.h"
#include "game/inventory/InventoryService.h"
#include "game/screens/heroes/HeroParts.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/ui/CountPanel.h"

// The popups where the player uses up what he has.
namespace dawn {

// Asks how many boxes or time skips to use, and shows what they would give now.
class ConsumableItemPopup : public UIElement<IConsumableItem> {
public:
    Handle<Label> titleText;
    SpriteLoader itemIcon;
    Handle<Label> itemDescription;
    Handle<RewardLayout> contents;
    Handle<Label> gainText;  // says why that is not all, or nothing
    Handle<CountPanel> count;
    Handle<Button> claim;
    void Describe(Fields& fields) override;

protected:
    void OnShow(IConsumableItem& item) override;

private:
    void ShowContents(const IConsumableItem& item, int chosen);
    ResourcesConsumeCache cache;
};

class CurrencyConsumableItemPopup : public ConsumableItemPopup {};
class TimeSkipConsumableItemPopup : public ConsumableItemPopup {};

// Turns jokers into shards of a hero: of one whom the player chooses, unless somebody has chosen already. Who holds his
// finger on one of them sees all about him meanwhile.
class JokerHeroPanel : public UIElement<CharacterCard>,
                       public IPointerClickHandler,
                       public IPointerDownHandler,
                       public IPointerUpHandler {
public:
    SpriteLoader portrait, factionIcon, roleIcon;
    Handle<Label> nameText, level;
    Handle<SkinSwitcher> skinSwitcher;  // by rarity
    Handle<SceneObject> selectedMark;
    float holdInterval = 1.5f;
    void OnPointerDown(PointerEvent&) override;
    void OnPointerUp(PointerEvent&) override;
    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;

private:
    Lifetime pressed;
    bool isHeld = false;
};
struct JokerHeroChosen {
    CardID card;
};
class JokerConsumableItemPopup : public UIElement<JokerExchange>, public IHierarchyHandler<JokerHeroChosen> {
public:
    SpriteLoader picture;
    Handle<SkinSwitcher> switcher;  // by rarity
    Handle<Label> heroName, shardsText;
    Handle<ShardUnlockProgressBar> shards;
    Handle<PanelsGrid<JokerHeroPanel>> options;
    Handle<CountPanel> count;
    Handle<Button> exchangeButton;

    void OnMessage(const JokerHeroChosen& chosen) override { SelectCard(chosen.card); }
    void Describe(Fields& fields) override;

protected:
    void OnShow(const JokerExchange& exchange) override;

private:
    void SelectCard(CardID id);
    void Refresh();
    CardID selected = CardID::None;
    bool isAnybody = true;  // true: the player can choose the hero
};

void RegisterConsumablePopups(Types& types);

}  // namespace dawn
