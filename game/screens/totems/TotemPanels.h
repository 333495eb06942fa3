#pragma once

#include "engine/canvas/Controls.h"
#include "engine/input/Handlers.h"
#include "framework/core/HierarchyMessage.h"
#include "framework/ui/Aligners.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "game/inventory/InventoryItems.h"
#include "game/totems/TotemsModuleController.h"

// How all screens show totems.
namespace dawn {

// Shows the picture of a totem, or of what one may get.
class TotemPanel : public UIElement<ITotemSkin> {
public:
    SpriteLoader totemIcon, typeIcon;
    Handle<SkinSwitcher> skinSwitcher;  // by rarity
    void Describe(Fields& fields) override;

protected:
    void OnShow(ITotemSkin& skin) override;
};

// Says in a few words what a totem does: "More goods 8%".
std::string WhatItDoes(const Totem& totem);

// Shows a totem in a grid, with how many there are or the module in which it stands. A tap tells the screen.
struct TotemItemChosen {
    std::shared_ptr<TotemInventoryItem> item;
};
class TotemPanelState : public UIElement<TotemInventoryItem>, public IPointerClickHandler {
public:
    Handle<TotemPanel> totemPanel;
    SpriteLoader icon;
    Handle<Label> text, nameText, effectText;
    Handle<SceneObject> selectedMark;      // shown when it stands in the place that is being changed
    Handle<SceneObject> highlightedState;  // shown when the player looks at it

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(TotemInventoryItem& item) override;
};

// ---- in a module ----

struct TotemSlot {
    Handle<TotemsModuleController> places;
    TotemType type = TotemType::TypeA;
};

// Shows one place for a totem. A tap opens those that fit.
class TotemModulePanel : public UIElement<TotemSlot>, public IPointerClickHandler {
public:
    Handle<TotemPanel> totemPanel;
    SpriteLoader typeIcon;
    Handle<SkinSwitcher> skinSwitcher;  // 0 empty, 1 empty though the player has some that are free, 2 taken
    Handle<SceneObject> selectedState;  // shown while its popup is open

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const TotemSlot& slot) override;
};

// All places of a module that has some, once the player knows what they are for.
class TotemsModulePanel : public UIElement<ModuleController> {
public:
    Handle<Label> label;
    std::vector<Handle<TotemModulePanel>> totems;
    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;
};

// Puts a totem into a place, replaces it or takes it out, and leads to the module that has it. It lies above the place.
class TotemModulePopup : public UIElement<TotemSlot>,
                         public IHierarchyHandler<TotemItemChosen>,
                         public IElementAligner {
public:
    Handle<Label> titleText, totemName, totemDes;
    Handle<PanelsGrid<TotemPanelState>> totemsGrid;
    SpriteLoader modulePicture;  // shows where the chosen totem stands
    Handle<Button> placeButton, takeOutButton, moduleButton;

    void OnMessage(const TotemItemChosen& chosen) override;
    void Align(const AlignSettings& settings) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const TotemSlot& slot) override;

private:
    void Choose(const std::shared_ptr<TotemInventoryItem>& item);
    std::shared_ptr<TotemInventoryItem> selected;
    AlignSettings place;  // where the popup lies: its size changes with what is chosen
};

// Shows a totem of the inventory.
class TotemInventoryPopup : public UIElement<TotemInventoryItem> {
public:
    Handle<TotemPanel> totemPanel;
    Handle<Label> titleText, rarityText, totemDes, amount, moduleName;
    SpriteLoader modulePicture;
    Handle<Button> moduleButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(TotemInventoryItem& item) override;
};

}  // namespace dawn
