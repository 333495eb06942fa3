/*
 * UI elements for the shelf and the store beside the merge board, each typed with the model that
 * its OnShow receives. On the shelf's side, a slot panel reports a tap with TakeOut, the popup
 * around it handles that, and the storage button both opens the popup and accepts dropped
 * elements. On the store's side, the button and the popup share one StoreModel, while each item
 * panel stands for a single item of it.
 */
#pragma once

#include "framework/core/HierarchyMessage.h"
#include "game/screens/merge/BoardBehaviour.h"
#include "game/screens/merge/ElementPopups.h"

// What lies beside the board: a shelf, and a store.
namespace dawn {

// Shows a thing on the shelf. A tap brings it back to the board.
class MergeTwoStorageSlotPanel : public UIElement<StorageModel::Slot> {
public:
    SpriteLoader icon;
    Handle<Button> takeButton, infoButton;
    void Describe(Fields& fields) override;

    // Travels up the hierarchy to the popup, which finds the slot through the panel's context. The
    // panel isn't owned by the message.
    struct TakeOut {
        MergeTwoStorageSlotPanel* panel;
    };

protected:
    void OnShow(StorageModel::Slot& slot) override;
};

class MergeTwoStoragePopup : public UIElement<StorageModel>,
                             public IHierarchyHandler<MergeTwoStorageSlotPanel::TakeOut> {
public:
    Handle<Label> explanationText;
    Handle<PanelsGrid<MergeTwoStorageSlotPanel>> layout;
    // Hidden when the storage has no further slot to sell.
    Handle<PriceButton> buySlotButton;
    // The warning for when the board doesn't take a thing back.
    LocalizableText boardFullText;

    void OnMessage(const MergeTwoStorageSlotPanel::TakeOut& message) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(StorageModel& storage) override;
};

// Opens the storage, and takes what is dropped on the button.
class MergeTwoStorageButton : public UIElement<MergeTwoService>, public IElementTaker, public IPointerEnterHandler {
public:
    Handle<Button> storageButton;
    Handle<Label> countText;
    AudioClipPlayback storeSound;

    void Take(ElementPtr element) override;
    void OnPointerEnter(PointerEvent& event) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(MergeTwoService& service) override;

private:
    void Refresh();
    void Beat();

    // Null until the first OnShow. Take and OnPointerEnter can come earlier and test it; Refresh
    // relies on it.
    Handle<MergeTwoService> service;
    // Kept so that the next beat can complete this one first.
    Tween beat;
};

class MergeTwoStoreButton : public UIElement<StoreModel> {
public:
    Handle<Button> button;
    Handle<SceneObject> indicator;  // shown when there is something new
    void Describe(Fields& fields) override;

protected:
    void OnShow(StoreModel& store) override;
};

class MergeTwoStoreItemPanel : public UIElement<StoreItemModel> {
public:
    SpriteLoader icon;
    Handle<Label> nameText, purchasesLeftText;
    Handle<Button> infoButton;
    Handle<PriceButton> buyButton;
    Handle<SkinSwitcher> skinSwitcher;  // 1: an order asks for it
    void Describe(Fields& fields) override;

protected:
    void OnShow(StoreItemModel& item) override;
};

class MergeTwoStorePopup : public UIElement<StoreModel> {
public:
    // The common items are filled again after each refresh of the store, the special ones only on
    // showing.
    Handle<PanelsGrid<MergeTwoStoreItemPanel>> specialItems, commonItems;
    Handle<TimerText> timer;
    Handle<PriceButton> refreshButton;

    // Reads the store from the popup's context, so the popup must have been shown before.
    void ScrollToItem(const ElementModel& element);
    void Describe(Fields& fields) override;

protected:
    void OnShow(StoreModel& store) override;
};

}  // namespace dawn
