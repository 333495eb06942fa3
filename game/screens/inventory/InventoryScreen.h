#pragma once

#include "framework/audio/AudioClipConfig.h"
#include "game/inventory/InventoryService.h"
#include "game/quests/QuestHelper.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/screens/totems/TotemPanels.h"

namespace dawn {

// One of the things that the player has. What can be used up opens on a tap, all else is explained.
class InventoryItemPanel : public UIElement<IInventoryItem>, public IPointerClickHandler {
public:
    Handle<ShownRewardPanel> reward;
    Handle<Label> nameText, amountText;
    Handle<SceneObject> indicator;  // shown for what is new

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(IInventoryItem& item) override;
};

class InventorySectionPanel : public UIElement<ItemType> {
public:
    Handle<Label> titleText;
    Handle<PanelsGrid<InventoryItemPanel>> grid;
    Handle<PanelsGrid<TotemPanelState>> totems;
    void Describe(Fields& fields) override;

protected:
    void OnShow(ItemType section) override;
};

class InventoryScreen : public UIElement<>, public IQuestHelper, public IHierarchyHandler<TotemItemChosen> {
public:
    Handle<Button> buttonTotems;
    Handle<SceneObject> buttonTotemsPointer;
    Handle<Label> emptyState;
    Handle<PanelsLayout<InventorySectionPanel>> sections;
    AudioClipPlayback consumableClickSound;  // for things that open a popup

    void OnMessage(const TotemItemChosen& chosen) override;
    void ShowHelper(QuestContext context) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void Refresh();
    bool disablePointer = false;  // true once he has found the way
    Lifetime refreshing;
};

void RegisterInventoryScreens(Types& types);

}  // namespace dawn
