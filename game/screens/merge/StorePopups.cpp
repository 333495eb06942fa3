/*
 * Puts the models of the shelf and of the store on the screen and turns taps into calls on them. A
 * slot panel doesn't move its thing itself: it sends a message up the hierarchy, and the popup
 * asks the board to take the thing back. The storage button works the other way, passing what is
 * dropped on it to the board and counting anew. ShowMergeStore opens the store from anywhere and
 * can scroll to one element. Subscriptions are bound to showing, so they end with the showing that
 * made them.
 */
#include "game/screens/merge/StorePopups.h"

#include "engine/canvas/Canvas.h"
#include "engine/motion/SceneTweens.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/lists/Scrolling.h"
#include "framework/ui/popups/Notifications.h"

namespace dawn {

// ---- the shelf ----

void MergeTwoStorageSlotPanel::OnShow(StorageModel::Slot& slot) {
    // A slot can be empty; then the icon is purged, so that no picture of an earlier thing stays.
    if (slot.element) icon.LoadImmediate(slot.element->IconSource());
    else icon.Purge();
    infoButton->Owner().SetActive(slot.element != nullptr);
    // The slot is held by reference, so a tap explains what lies there at that moment, not what
    // lay there when the panel was shown.
    infoButton->Clicks().Subscribe(showing, [&slot] { ShowElementInfo(slot.element); });
    takeButton->Clicks().Subscribe(showing, [this] { SendHierarchy(*this, TakeOut{this}); });
}

void MergeTwoStorageSlotPanel::Describe(Fields& fields) { FIELDS(takeButton, icon, infoButton); }

void MergeTwoStoragePopup::OnShow(StorageModel& storage) {
    layout->ShowAll(storage.Slots());
    // When no further slot can be bought, this returns before a next price is asked for.
    if (!storage.CanBuySlot()) return buySlotButton->Hide(TransitionMode::Force);
    const SingleCurrencyInstance price(Currency::Gems, storage.NextSlotPrice());
    // After the unlock the popup shows itself again, which brings the new slot into the grid and
    // the price of the following one onto the button.
    buySlotButton->Show(PriceInfo(price, [this, &storage] {
                            storage.UnlockNextSlot();
                            Show(&storage);
                        }).WithSpendContext(CurrencySpendContext("merge_vault")));
}

// The slot comes from the context of the panel that sent the message. A tap on an empty slot does
// nothing. If the board takes the thing, the popup closes; if not, it stays open and a warning
// says why.
void MergeTwoStoragePopup::OnMessage(const MergeTwoStorageSlotPanel::TakeOut& message) {
    auto& slot = *message.panel->Context().Get<StorageModel::Slot>();
    if (!slot.element) return;
    if (MergeTwoService::Get()->Board().TakeFromStorage(slot, &message.panel->Owner())) Hide();
    else ShowWarning(boardFullText.Localize());
}

void MergeTwoStoragePopup::Describe(Fields& fields) { FIELDS(explanationText, layout, buySlotButton, boardFullText); }

void MergeTwoStorageButton::OnShow(MergeTwoService& shown) {
    service = &shown;
    // The storage is looked up at the tap, through the service, and not kept from the time of
    // showing.
    storageButton->Clicks().Subscribe(showing, [this] {
        UiManager::Get().ShowUiElement(UiElementInfo::Of<MergeTwoStoragePopup>(), &service->Level().Storage(),
                                       {.force = true});
    });
    // The popup can change what lies on the shelf, so the count is renewed whenever a UI element
    // has been hidden.
    UiManager::Get().OnAfterHide().Subscribe(showing, [this] { Refresh(); });
    Refresh();
}

// Hides the whole button while the storage is locked. The text gives filled slots and all slots:
// two things in five slots read "2/5".
void MergeTwoStorageButton::Refresh() {
    const StorageModel& storage = service->Level().Storage();
    Owner().SetActive(storage.Unlocked());
    const auto used = std::ranges::count_if(storage.Slots(), [](const auto& slot) { return slot->element != nullptr; });
    countText->SetText(Format("{0}/{1}", used, storage.Slots().size()));
}

// Beats as an invitation, but only if the pointer drags something from a board and that board's
// thing can be stored. The checks run from left to right, each guarding the next against null.
void MergeTwoStorageButton::OnPointerEnter(PointerEvent& event) {
    const auto* board = event.dragged ? event.dragged->GetHereOrAbove<BoardBehaviour>() : nullptr;
    if (!service || !board || !board->DraggingElement() || !service->Board().CanStore(*board->DraggingElement()))
        return;
    Beat();
}

void MergeTwoStorageButton::Beat() {
    // The running punch is brought to its end first; otherwise the new one would start from a
    // half-grown button and leave it at a wrong size.
    beat.Complete();
    beat = PunchScale(&Owner(), {0.15f, 0.15f, 0}, 0.4f, 5);
    beat.Play(showing);
}

// Store can refuse the element; then there is no sound, no beat and no new count.
void MergeTwoStorageButton::Take(ElementPtr element) {
    if (!service || !service->Board().Store(element)) return;
    storeSound.Play();
    Beat();
    Refresh();
}

void MergeTwoStorageButton::Describe(Fields& fields) { FIELDS(storageButton, countText, storeSound); }

// ---- the store ----

void ShowMergeStore(ElementModel* element) {
    auto* service = MergeTwoService::Get();
    if (!service) return;
    UiManager::Get().ShowUiElement(
        UiElementInfo::Of<MergeTwoStorePopup>(), &service->Level().Store(),
        {.force = true, .callback = [shown = Handle<ElementModel>(element)](UIElementBase* popup) {
             // The popup can be missing and the element gone by the time this runs, so both are
             // tested. Without an element the store just opens.
             if (popup && shown) dynamic_cast<MergeTwoStorePopup*>(popup)->ScrollToItem(*shown);
         }});
}

void MergeTwoStoreButton::OnShow(StoreModel& store) {
    store.firstOpen.Subscribe(showing, [this](bool isNew) { indicator->SetActive(isNew); });
    // Opening the store here also lowers firstOpen, and the subscription above then turns the
    // indicator off. ShowMergeStore by itself leaves the flag as it is.
    button->Clicks().Subscribe(showing, [&store] {
        ShowMergeStore();
        store.firstOpen = false;
    });
}
void MergeTwoStoreButton::Describe(Fields& fields) { FIELDS(button, indicator); }

void MergeTwoStoreItemPanel::OnShow(StoreItemModel& item) {
    icon.LoadImmediate(item.Element().IconSource());
    nameText->SetText(item.Element().Name());
    // Both conditions are needed for skin 1: an item without a limit keeps skin 0 even when its
    // element is a goal.
    skinSwitcher->ActivateSkin(item.IsLimited() && item.Element().IsGoalTarget() ? 1 : 0);
    infoButton->Clicks().Subscribe(showing, [&item] { ShowElementInfo(&item.Element()); });
    // The callback keeps a share of the item, so the model lives until the purchase is through.
    // TryPurchase takes the price itself, hence PaidByController.
    buyButton->Show(PriceInfo(
        item.Price(), [this, keep = Context().GetShared<StoreItemModel>()] { keep->TryPurchase(&Owner()); },
        PaidByController));
    purchasesLeftText->Owner().SetActive(item.IsLimited());
    // Number and blocking are renewed together with each change, so the button locks as soon as
    // the last piece is sold.
    item.PurchasesLeft().Subscribe(showing, [this, &item](int left) {
        purchasesLeftText->SetText("×" + std::to_string(left));
        buyButton->SetBlocked(!item.CanPurchase());
    });
}

void MergeTwoStoreItemPanel::Describe(Fields& fields) {
    FIELDS(icon, nameText, purchasesLeftText, infoButton, buyButton, skinSwitcher);
}

void MergeTwoStorePopup::OnShow(StoreModel& store) {
    specialItems->ShowAll(store.SpecialItems());
    timer->Follow(showing, [&store] { return store.RefreshTimer(); });
    // StartWith fires once at the start, so one subscription both fills the common items on
    // showing and replaces them after a refresh. The special items above are set once per showing.
    store.OnRefresh().StartWith({}).Subscribe(showing, [this, &store] { commonItems->ShowAll(store.CommonItems()); });
    refreshButton->Show(PriceInfo(store.RefreshPrice(), [&store] { store.TryBuyRefresh(); }, PaidByController));
}

// Searches the common items first, then the special ones, and compares addresses, so it must be
// the very model that the store holds. The position in the list serves as the panel's index: the
// third item gives 2. If neither list has it, nothing scrolls.
void MergeTwoStorePopup::ScrollToItem(const ElementModel& element) {
    const auto& store = *Context().Get<StoreModel>();
    for (const auto& [items, shown] :
         {std::pair(&store.CommonItems(), commonItems.Get()), std::pair(&store.SpecialItems(), specialItems.Get())}) {
        const auto found = std::ranges::find(*items, &element, [](const StoreItem& item) { return &item->Element(); });
        if (found != items->end()) return dawn::ScrollToItem(*shown, static_cast<size_t>(found - items->begin()));
    }
}

void MergeTwoStorePopup::Describe(Fields& fields) { FIELDS(timer, commonItems, specialItems, refreshButton); }

}  // namespace dawn
