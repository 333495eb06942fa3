/*
 * Shows what the player owns, by section, and opens the fitting popup for what can be used.
 * Refresh picks the sections that have something in them; each fills a grid of item panels or, for
 * totems, a separate one. While the screen is open, messages about used, received, placed or
 * upgraded things lead to a new Refresh in the next frame. Closing it clears the record of
 * recently received items, on which the marks on the panels and the indicator of the tab depend.
 */
#include "game/screens/inventory/InventoryScreen.h"

#include "engine/base/Fields.h"
#include "engine/frame/Timing.h"
#include "engine/text/Text.h"
#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/modules/Center.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/screens/city/AttentionIndicator.h"
#include "game/screens/inventory/ConsumablePopups.h"
#include "game/totems/TotemScreenIds.h"
#include "game/totems/TotemsMechanic.h"
#include "game/ui/Pointer.h"

namespace dawn {

// ---- one thing ----

// Chips are of use only where an event has games for them.
static bool CanOpen(const IInventoryItem& item) {
    // Without a current center this is false, and so lucky boxes stay shut.
    const bool isInEvent = ICenter::Current() && ICenter::Current()->EventId();
    return As<const IConsumableItem>(&item) && item.Amount() > 0 && (!IsLuckyBox(item.Id()) || isInEvent);
}

// Goes by the type of the item: jokers and time skips are recognized first, and what remains gets
// the popup for currency boxes. That last branch makes no check of its own, so callers let only
// items through that pass CanOpen.
static void OpenPopup(const std::shared_ptr<IInventoryItem>& item) {
    UiManager& ui = UiManager::Get();
    if (const auto* joker = As<JokerConsumableItem>(item.get())) {
        ui.ShowUiElement(Screens::JokerExchangePopup, JokerExchange{joker->Id()}, {.force = true});
    } else if (As<TimeSkipConsumableItem>(item.get())) {
        ui.ShowUiElement(UiElementInfo::Of<TimeSkipConsumableItemPopup>(), item, {.force = true});
    } else {
        ui.ShowUiElement(UiElementInfo::Of<CurrencyConsumableItemPopup>(), item, {.force = true});
    }
}

void InventoryItemPanel::OnShow(IInventoryItem& item) {
    reward->Show(item.RewardInfo());
    reward->label->SetText("");
    // Holds a share in the item, so it still exists when the tap comes, even if the inventory has
    // let go of it by then.
    const auto open = [this, shown = Context().GetShared<IInventoryItem>()] {
        if (const auto* screen = Owner().GetAbove<InventoryScreen>()) screen->consumableClickSound.Play();
        OpenPopup(shown);
    };
    // Set to an empty callback where there is nothing to open; otherwise a panel used again would
    // keep the tap of its former item.
    reward->onTap = CanOpen(item) ? open : Callback<void()>();
    const auto info = item.RewardInfo();
    const auto* shards = dynamic_cast<const CardRewardInfo*>(info.get());
    const auto* heroes = ServicesRegistry::Get<ICardCollectionForRewards>();
    // Shards of a known hero go by his name. If the service, the card or its type doesn't fit, the
    // name of the reward is used.
    const auto* hero = shards && heroes && shards->id != CardID::None
                           ? dynamic_cast<CharacterCard*>(heroes->GetCard(shards->id))
                           : nullptr;
    nameText->SetText(hero ? hero->Config().name.Localize() : info->Name());
    amountText->SetText(WholePieces(item.Amount()).ToString());
    const auto* inventory = InventoryService::Get();
    // Marks only what can be consumed; other new things come without a mark.
    indicator->SetActive(inventory && As<IConsumableItem>(&item) && inventory->IsItemReceivedRecently(item));
}
void InventoryItemPanel::OnPointerClick(PointerEvent&) {
    // A tap on the panel beside the reward does the same as one on it, and nothing if the item
    // can't be opened.
    if (IsShowing() && reward->onTap) reward->onTap();
}
void InventoryItemPanel::Describe(Fields& fields) { FIELDS(reward, nameText, amountText, indicator); }

// ---- a section ----

void InventorySectionPanel::OnShow(ItemType section) {
    // The key is made from the name of the enum value in lower case, so renaming an ItemType also
    // calls for a new key in the texts.
    titleText->SetText(LocalizableText{"{inventory." + ToLower(NameOf(section)) + "}"}.Localize());
    const auto items = InventoryService::Get()->GetDisplayableItems(section);
    if (!IsTotem(section)) {
        // One of the two grids is always put away at once, as the panel may have shown a section
        // of the other kind before.
        totems->Hide(TransitionMode::Force);
        return grid->ShowAll(items);
    }
    grid->Hide(TransitionMode::Force);
    totems->ShowAll(items);
}
void InventorySectionPanel::Describe(Fields& fields) { FIELDS(titleText, grid, totems); }

// ---- all of them ----

void InventoryScreen::OnShow() {
    ServicesRegistry::Register<IQuestHelper>(showing, *this);
    buttonTotems->Clicks().Subscribe(showing, [this] {
        // Set before hiding, so that the pointer stays off at the next Refresh: the player has
        // found the way.
        disablePointer = true;
        Hide();  // it comes back after the other
        UiManager::Get().ShowUiElement(Screens::TotemsEvolveScreen, {}, {.force = true});
    });
    // What was used or melted is gone when the player is back.
    Merge(Message::Receive<ItemConsumedMessage>().AsUnit(), Message::Receive<InventoryItemReceivedMessage>().AsUnit(),
          Message::Receive<TotemPlacedMessage>().AsUnit(), Message::Receive<TotemUpgradedMessage>().AsUnit())
        .Subscribe(showing, [this] {
            // Drops a refresh that is still waiting, so several messages in one frame lead to a
            // single Refresh. Waiting for the next frame also lets whoever sent them finish first.
            refreshing.Renew();
            Frame::Get().Next(refreshing, [this] { Refresh(); });
        });
    Refresh();
}

void InventoryScreen::Refresh() {
    const TotemsMechanic* mechanic = TotemsMechanic::Get();
    // Three steps: the button is there once the mechanic is available, can be pressed once
    // evolving is, and gets the pointer only if there are totems to evolve as well. Without a
    // mechanic all three are off.
    buttonTotems->Owner().SetActive(mechanic && mechanic->IsAvailable());
    buttonTotems->SetInteractable(mechanic && mechanic->IsEvolvingAvailable());
    buttonTotemsPointer->SetActive(!disablePointer && mechanic && mechanic->IsEvolvingAvailable() &&
                                   mechanic->HasTotemsToEvolve());

    const auto* inventory = InventoryService::Get();
    std::vector<ItemType> shown;
    for (const EnumName& section : EnumNamesOf(ItemType())) {
        const auto type = static_cast<ItemType>(section.value);
        // Sections without items are left out; the rest keep the order of the enum.
        if (inventory && !inventory->GetDisplayableItems(type).empty()) shown.push_back(type);
    }
    sections->ShowAll(shown);
    // Totems don't count here: the note appears for a bag with nothing but totems too, and for an
    // entirely empty one, since all_of is true for an empty list.
    emptyState->Owner().SetActive(std::ranges::all_of(shown, [](ItemType type) { return IsTotem(type); }));
}

void InventoryScreen::OnHide() {
    // A refresh still waiting must not run on a closed screen.
    refreshing.Renew();
    if (auto* inventory = InventoryService::Get()) inventory->ClearReceivedItemsCache();
}

void InventoryScreen::OnMessage(const TotemItemChosen& chosen) {
    consumableClickSound.Play();
    UiManager::Get().ShowUiElement(UiElementInfo::Of<TotemInventoryPopup>(), chosen.item, {.force = true});
}

// Points at the evolve button, or at the first item that CanOpen accepts, in the order shown. For
// other contexts, or if no item can be opened, it does nothing.
void InventoryScreen::ShowHelper(QuestContext context) {
    if (context == QuestContext::TotemsEvolve) return PointAtControl(buttonTotems.Get());
    if (context != QuestContext::ConsumableItem) return;
    for (const InventorySectionPanel* section : sections->Panels()) {
        for (InventoryItemPanel* panel : section->grid->Panels()) {
            if (CanOpen(*panel->Context().Get<IInventoryItem>())) return PointAtControl(panel);
        }
    }
}

void InventoryScreen::Describe(Fields& fields) {
    FIELDS(buttonTotems, buttonTotemsPointer, emptyState, sections, consumableClickSound);
}

// Waits when something has come since the player looked last.
class InventoryTabIndicator : public AttentionIndicator {
protected:
    // Works out the state anew at each new item and whenever a screen has opened or closed, since
    // the answer also depends on whether the inventory is showing. StartWith makes it tell once
    // right away, without waiting for a first change.
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override {
        auto refresh = [tell] {
            const auto* inventory = InventoryService::Get();
            tell(inventory && inventory->IsAnyRecentlyReceivedItems() &&
                 !UiManager::Get().IsShowing(Screens::InventoryScreen));
        };
        // The bag forgets what was new just after it has closed.
        Merge(Message::Receive<InventoryItemReceivedMessage>().AsUnit(), UiManager::Get().OnAfterShow().AsUnit(),
              DelayedFrames(1, UiManager::Get().OnAfterHide().AsUnit()))
            .StartWith({})
            .Subscribe(showing, refresh);
    }
};

void RegisterInventoryScreens(Types& types) {
    types.Add<InventoryTabIndicator>();
    AddScreen<InventoryScreen>(types, Screens::InventoryScreen);
    // The popups opened from here are registered along with the screen.
    RegisterConsumablePopups(types);
}

}  // namespace dawn
