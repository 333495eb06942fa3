/*
 * Keeps the list of the player's items and answers what to show in each section. Initialize fills
 * the list from the settings, and features can add items of their own for as long as their
 * lifetime lasts. Shards and totems are not kept there but built afresh from the cards and the
 * totem mechanic at each request. The service also remembers which items were received, and the
 * quest at the end counts the messages that used items send.
 */
#include "game/inventory/InventoryService.h"

#include <algorithm>

#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/ui/UiManager.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/inventory/InventoryAutopilot.h"
#include "game/modules/StorageModules.h"
#include "game/quests/QuestHelper.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/totems/TotemsMechanic.h"

namespace dawn {

namespace {

// Fills a part of what the player's own city can store, wherever he is.
class SupplyConsumableItem : public CurrencyConsumableItem {
public:
    // `share` is kept as a reference into the settings, so these must outlive the item, and a
    // temporary must not be passed.
    SupplyConsumableItem(Currency id, int priority, SupplyId supply, const float& share)
        : CurrencyConsumableItem(id, priority), supply(supply), share(share) {}
    Currency ResourceCurrency() const override { return ToResource(supply); }
    SingleCurrencyInstance Contents(BigNumber amount) const override {
        // GetCache and Brings take the store from here, so the room is measured in the same place
        // where the grant goes: the home city, even if the player is elsewhere.
        return {ResourceCurrency(), amount, DataAtHome};
    }
    BigNumber GetOneItemResourceAmount() const override {
        const auto* store = ISupplyReceiver::GetAtHome(supply);
        // The cap is read at each call, so a box grows with the storage: a share of 0.25 gives 500
        // at a cap of 2000 and 1000 at 4000. Without a store it is worth zero, and then brings
        // nothing.
        return store ? store->Cap() * share : BigNumber::Zero;
    }

private:
    const SupplyId supply;
    const float& share;
};

class NitraConsumableItem : public CurrencyConsumableItem {
public:
    NitraConsumableItem(Currency id, int priority, const NitraSkipConfig& config)
        : CurrencyConsumableItem(id, priority), config(config) {}
    Currency ResourceCurrency() const override { return Currency::CardLevelResource; }
    BigNumber GetOneItemResourceAmount() const override {
        // Minutes become seconds, then the minimum applies. With an income of 2 and 30 minutes
        // that is 2 * 1800 = 3600, but a minValue of 5000 would win.
        return std::max(Income(ResourceCurrency()).maxIncome * (config.minuteSkip * 60), config.minValue);
    }

private:
    const NitraSkipConfig& config;
};

}  // namespace

void InventoryService::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = &e.Settings<InventorySettings>();
    // Registered under two types, so that those who need only the box contents can ask for
    // ISkipBoxes. Both registrations end when the entity is disabled.
    ServicesRegistry::Register(UntilDisabled(e), *this);
    ServicesRegistry::Register<ISkipBoxes>(UntilDisabled(e), *this);
}

Task<bool> InventoryService::Initialize(CancellationToken cancel) {
    const InventorySettings& s = *settings;
    // Time skips are listed only if their controller is registered by now; it is not looked up
    // again later.
    if (auto* skips = ServicesRegistry::Get<TimeSkipController>()) {
        // The four types get -1 to 2, just below the supplies, which start at 3. A fifth type here
        // would share its priority with the small water box.
        int priority = -1;
        for (TimeSkipType type : {TimeSkipType::TimeSkipSuperSmall, TimeSkipType::TimeSkip0, TimeSkipType::TimeSkip1,
                                  TimeSkipType::TimeSkip2}) {
            items.push_back(std::make_shared<TimeSkipConsumableItem>(*skips, type, priority++));
        }
    }
    // `share` has to stay a reference here as well. Taken by value, it would leave the item with a
    // reference to a parameter that is gone after the call.
    const auto supply = [this](Currency id, int priority, SupplyId of, const float& share) {
        items.push_back(std::make_shared<SupplyConsumableItem>(id, priority, of, share));
    };
    supply(Currency::WaterSkipSmall, 3, SupplyId::Water, s.smallWaterSkip);
    supply(Currency::WaterSkipMedium, 4, SupplyId::Water, s.mediumWaterSkip);
    supply(Currency::WaterSkipBig, 5, SupplyId::Water, s.bigWaterSkip);
    supply(Currency::OilSkipSmall, 6, SupplyId::Oil, s.smallOilSkip);
    supply(Currency::OilSkipMedium, 7, SupplyId::Oil, s.mediumOilSkip);
    supply(Currency::OilSkipBig, 8, SupplyId::Oil, s.bigOilSkip);
    items.push_back(std::make_shared<JokerConsumableItem>(Currency::JokerRare, 9));
    items.push_back(std::make_shared<JokerConsumableItem>(Currency::JokerEpic, 10));
    items.push_back(std::make_shared<NitraConsumableItem>(Currency::NitraSkipSmall, 20, s.smallNitraSkip));
    items.push_back(std::make_shared<NitraConsumableItem>(Currency::NitraSkipMedium, 21, s.mediumNitraSkip));
    items.push_back(std::make_shared<NitraConsumableItem>(Currency::NitraSkipBig, 22, s.bigNitraSkip));
    items.push_back(std::make_shared<LuckyBoxConsumableItem>(Currency::LuckyBoxSmall, 23, s.smallLuckyBox));
    items.push_back(std::make_shared<LuckyBoxConsumableItem>(Currency::LuckyBoxMedium, 24, s.mediumLuckyBox));
    items.push_back(std::make_shared<LuckyBoxConsumableItem>(Currency::LuckyBoxBig, 25, s.bigLuckyBox));

    // These are of the section Items, so their priorities, 40 to 48, are not compared with those
    // of the consumables above. The order of the list is the order on display.
    int priority = 40;
    for (Currency id :
         {Currency::ConstructionTicketsSmall, Currency::ConstructionTicketsMedium, Currency::ConstructionTicketsBig,
          Currency::CardLevelResource, Currency::CardStarLevelResource, Currency::ArenaTickets, Currency::RaidBeer,
          Currency::KeyChestEpic, Currency::KeyChestLegendary}) {
        items.push_back(std::make_shared<CurrencyItem>(id, priority++));
    }

    Message::Receive<InventoryItemReceivedMessage>().Subscribe(UntilDisabled(GetEntity()),
                                                               [this](const InventoryItemReceivedMessage& message) {
                                                                   // Ids are remembered instead of pointers, as the
                                                                   // items themselves are dropped in Disable. An id
                                                                   // that is already there is not added twice.
                                                                   if (!IsItemReceivedRecently(*message.item))
                                                                       receivedItems.push_back(message.item->Id());
                                                               });
    return EntityController::Initialize(cancel);
}

// They follow stores that are gone soon.
void InventoryService::Disable() { items.clear(); }

void InventoryService::Register(Lifetime& life, std::shared_ptr<IInventoryItem> item) {
    items.push_back(item);
    // When `life` ends, the item is taken out again. The service may be gone by then, hence the
    // handle, and the captured item stays alive until that moment. If Disable has already cleared
    // the list, the erase finds nothing.
    life.Add(Subscription([inventory = Handle<InventoryService>(this), item] {
        if (inventory) std::erase(inventory->items, item);
    }));
}

// ---- sections ----

static InventoryService::Items Shards() {
    const auto* heroes = ICardCollection::OfAccount();
    std::vector<const CharacterCard*> cards;
    if (!heroes) return {};
    for (const auto& card : heroes->All()) {
        if (card->Shards() > 0) cards.push_back(card.get());
    }
    // Sorts by rarity, lowest value first, and within it by most shards, for which the count is
    // negated: of two equally rare heroes with 5 and 12 shards, the one with 12 leads.
    std::ranges::stable_sort(cards, {},
                             [](const CharacterCard* card) { return std::pair(card->Rarity(), -card->Shards()); });
    InventoryService::Items shards;
    for (const CharacterCard* card : cards) shards.push_back(std::make_shared<CardShardsInventoryItem>(*card));
    return shards;
}

// Totems that stand in modules come first, and the rarest of them.
static InventoryService::Items Totems(ItemType section) {
    TotemsMechanic* mechanic = TotemsMechanic::Get();
    std::vector<std::shared_ptr<TotemInventoryItem>> all;
    if (!mechanic) return {};
    // Undoes ToItemType, which adds 20: section 21 becomes totem type 1. Callers must have checked
    // IsTotem first.
    for (Totem* totem : mechanic->GetExistingTotemsForType(static_cast<TotemType>(static_cast<int>(section) - 20))) {
        if (totem->IsAvailable())
            all.push_back(std::make_shared<TotemInventoryItem>(*totem, TotemStateMode::Available));
        // One totem can appear several times: once if it is available, and once more for each
        // module it stands in.
        for (const auto& module : totem->Modules()) {
            all.push_back(std::make_shared<TotemInventoryItem>(*totem, TotemStateMode::Locked, module.Get()));
        }
    }
    // Greater puts the larger pair first, so Locked (2) comes before Available (1), and then the
    // higher rarity. Changing the numbers of TotemStateMode would change this order.
    std::ranges::stable_sort(all, std::greater(),
                             [](const auto& item) { return std::pair(item->mode, item->totem->Rarity()); });
    return {all.begin(), all.end()};
}

InventoryService::Items InventoryService::GetDisplayableItems(ItemType section) const {
    // These two sections have to be answered before the loop, since their items are built on
    // request and need no place in `items`.
    if (section == ItemType::Shards) return Shards();
    if (IsTotem(section)) return Totems(section);
    Items shown;
    for (const auto& item : items) {
        if (item->ItemType() == section && item->IsDisplayable()) shown.push_back(item);
    }
    // Items of equal priority stay in the order in which they were added. The autopilot depends on
    // this sorting too: it takes the first item that suits it.
    std::ranges::stable_sort(shown, {}, [](const auto& item) { return item->Priority(); });
    return shown;
}

IInventoryItem* InventoryService::GetItem(Currency id) const {
    // Searches the kept list alone, whether or not the item has an amount, and gives the first if
    // several share an id. The pointer belongs to the list and must not be used after the item is
    // removed.
    const auto found = std::ranges::find_if(items, [id](const auto& item) { return item->Id() == id; });
    return found == items.end() ? nullptr : found->get();
}

bool InventoryService::IsItemReceivedRecently(const IInventoryItem& item) const {
    // Compares ids, so two items of the same currency count as one.
    return std::ranges::find(receivedItems, item.Id()) != receivedItems.end();
}

// ---- what is in the boxes ----

int InventoryService::GetNitraSkipInMinutes(Currency box) const {
    // Any other currency gives 0, so callers can ask without knowing whether it is a nitra box.
    switch (box) {
        case Currency::NitraSkipSmall: return settings->smallNitraSkip.minuteSkip;
        case Currency::NitraSkipMedium: return settings->mediumNitraSkip.minuteSkip;
        case Currency::NitraSkipBig: return settings->bigNitraSkip.minuteSkip;
        default: return 0;
    }
}
float InventoryService::GetWaterOrOilSkipPercent(Currency box) const {
    // The result is the share that the box multiplies with the cap, so a quarter is 0.25 and not
    // 25.
    switch (box) {
        case Currency::WaterSkipSmall: return settings->smallWaterSkip;
        case Currency::WaterSkipMedium: return settings->mediumWaterSkip;
        case Currency::WaterSkipBig: return settings->bigWaterSkip;
        case Currency::OilSkipSmall: return settings->smallOilSkip;
        case Currency::OilSkipMedium: return settings->mediumOilSkip;
        case Currency::OilSkipBig: return settings->bigOilSkip;
        default: return 0;
    }
}

void NitraSkipConfig::Describe(Fields& fields) {
    // With 0 minutes a box is still worth minValue, as long as that is above zero.
    FIELD(minuteSkip, AtLeast(0));
    FIELDS(minValue);
}
void LuckyBoxConfig::Describe(Fields& fields) {
    FIELD(Value, AtLeast(1));
    FIELDS(Icon);
}
void InventorySettings::Describe(Fields& fields) {
    FIELDS(smallWaterSkip, mediumWaterSkip, bigWaterSkip, smallOilSkip, mediumOilSkip, bigOilSkip, smallNitraSkip,
           mediumNitraSkip, bigNitraSkip, smallLuckyBox, mediumLuckyBox, bigLuckyBox);
}

// ---- quests ----

void UseConsumableQuestInfo::Follow(Quest& quest) const {
    // Counts items, not uses: five boxes opened in one go add 5. A use that failed sends no
    // message and adds nothing.
    quest.Count(Message::Receive<ItemConsumedMessage>().Select(
        [](const ItemConsumedMessage& used) { return BigNumber(used.amount); }));
}
Callback<void()> UseConsumableQuestInfo::HelperAction() const {
    // Nothing happens until the caller runs the returned function, which captures nothing and so
    // may outlive the quest info.
    return [] {
        PointAt(QuestContext::ConsumableItem);
        UiManager::Get().ShowUiElement(Screens::InventoryScreen);
    };
}

void RegisterInventory(Types& types) {
    types.Add<InventoryService>(30055);
    types.Add<InventorySettings>(30056);
    types.Add<UseConsumableQuestInfo>();
    RegisterInventoryAutopilot(types);
}

}  // namespace dawn
