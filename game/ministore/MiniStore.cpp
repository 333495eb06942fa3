/*
 * Sells a player what he is short of. A message about a missing resource opens the popup,
 * GetOffers turns the currency into a mode and the mode into at most four packs, and SetReward
 * notes the chosen one before Buy hands it over. The note lies in the saved status, since a
 * purchase for money may be applied later; Buy then goes by the product id first. An owned box is
 * used up, a paid box is opened or stored, and what comes in no box is granted directly. The
 * automated player at the end takes the same path.
 */
#include "game/ministore/MiniStore.h"

#include <algorithm>

#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/core/MessageService.h"
#include "framework/core/StringExtensions.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/time/ServerTimeController.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "game/battles/campaign/BattlerOfflineController.h"
#include "game/inventory/InventoryService.h"
#include "game/ministore/MiniStoreScreenIds.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/StorageModules.h"
#include "game/purchases/PurchaseConfigs.h"
#include "game/resources/WhatIsMissing.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

// Config and status are filled in before the controller is registered, so whoever finds it can use
// both. It is registered twice, because Get() looks for the class itself and others ask for
// IMiniInventory. Both registrations end when the entity is disabled.
void MiniInventoryController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    config = e.Settings<MiniInventorySettings>().config.Get();
    status = &e.GetOrAddComponent<MiniInventoryStatus>();
    ServicesRegistry::Register(UntilDisabled(e), *this);
    ServicesRegistry::Register<IMiniInventory>(UntilDisabled(e), *this);
}

Task<bool> MiniInventoryController::Initialize(CancellationToken cancel) {
    // The handler holds this controller, so the subscription must not outlive the entity's enabled
    // time.
    Message::Receive<NotEnoughResourceMessage>().Subscribe(
        UntilDisabled(GetEntity()),
        [this](const NotEnoughResourceMessage& missing) { ShowPopup(missing.currency, missing.required); });
    return EntityController::Initialize(cancel);
}

// ---- what it has ----

static bool IsStored(Currency currency, SupplyId id) {
    // A supply without a receiver counts as not stored here, and ModeOf then goes on to its other
    // cases.
    const auto* store = ISupplyReceiver::GetSupplyReceiver(id);
    return store && store->StoredCurrency() == currency;
}

// Asks the water and oil stores what they keep before it looks at fixed currencies. A currency
// that nothing else claims ends up as SupplyBoxes, so that mode alone doesn't mean the store can
// help; CanGetResource has to check it.
MiniStoreMode MiniInventoryController::ModeOf(Currency currency) const {
    if (IsStored(currency, SupplyId::Water)) return MiniStoreMode::Water;
    if (IsStored(currency, SupplyId::Oil)) return MiniStoreMode::Oil;
    switch (currency) {
        case Currency::CardLevelResource: return MiniStoreMode::CardLevelResource;
        case Currency::CardStarLevelResource: return MiniStoreMode::CardStarLevelResource;
        case Currency::EventLevelResource: return MiniStoreMode::EventLevelResource;
        case Currency::EventSkillResource: return MiniStoreMode::EventSkills;
        case Currency::EventChipResource: return MiniStoreMode::EventChips;
        case Currency::MergeTwoEnergy: return MiniStoreMode::MergeEnergy;
        default: return MiniStoreMode::SupplyBoxes;
    }
}

static std::optional<EventID> CurrentEvent() {
    // Having no center and being in a center without an event both give nothing, and callers treat
    // the two alike.
    return ICenter::Current() ? ICenter::Current()->EventId() : std::nullopt;
}

// Within an event only the config's list of events counts. Outside of one the home center must
// have reached minCenterIndex, except for merge energy, which is sold from the start. With an
// index of 1, a player whose home is at 0 gets no popup for other currencies.
bool MiniInventoryController::CanShowMiniInventory(Currency currency) const {
    if (const auto event = CurrentEvent()) {
        if (!config->events.Find(*event)) return false;
    } else if (currency != Currency::MergeTwoEnergy) {
        if (VirodaMode::Get()->Home().Index() < config->minCenterIndex) return false;
    }
    return CanGetResource(currency);
}

bool MiniInventoryController::CanGetResource(Currency currency) const {
    switch (ModeOf(currency)) {
        case MiniStoreMode::CardLevelResource: {
            const BattlerMode* battles = BattlerMode::Get();
            const auto* income =
                battles ? battles->GetEntity().GetExistingController<BattlerOfflineController>() : nullptr;
            // Without a battle mode, without an offline controller or with no income per minute
            // the answer is no.
            return income && income->IncomePerMinute(battles->BattleIndex()) > 0;
        }
        // Its boxes would go home, and help nobody here.
        case MiniStoreMode::Water:
        // Compares which data object is in use, not how much it holds: equal amounts in two
        // different places must not pass.
        case MiniStoreMode::Oil: return DataAtHome(currency) == Data(currency);
        case MiniStoreMode::SupplyBoxes: {
            const auto* skips = ServicesRegistry::Get<TimeSkipController>();
            // The fallback mode takes in any currency, so the time skips must really hold this
            // one.
            return skips && skips->Hold(currency);
        }
        default: return true;
    }
}

// Boxes of supplies hold what somebody is at work on.
Stream<Unit> MiniInventoryController::OnGoodsChanged() const {
    return Message::Receive<WorkersCountChanged>().AsUnit();
}

void MiniInventoryController::ShowPopup(Currency currency, BigNumber required) const {
    // Nothing that it sells would help.
    if (const std::string why = WhyNeedsLargerStore({currency, required}); !why.empty())
        return ShowNotification(Icon(currency), why);
    // Closes the matter silently: unlike a store that is too small, this case gives the player no
    // message.
    if (!CanShowMiniInventory(currency)) return;
    const bool isNitra = currency == Currency::CardLevelResource;
    UiManager::Get().ShowUiElement(isNitra ? Screens::MiniInventoryCardLevelPopup : Screens::MiniInventoryPopup,
                                   MiniInventoryResourceInfo{currency, required}, {.force = true});
}

static int DayOfYear() { return ServicesRegistry::Get<ServerTimeController>()->ApproximateServerTime().DayOfYear(); }
// Goes by the server's day, so both the discount and the note that Buy makes turn over at the same
// moment.
bool MiniInventoryController::HasPurchaseToday() const { return status->DayOfLastPurchase == DayOfYear(); }

// ---- its packs ----

std::vector<ProductPanelInfo> MiniInventoryController::Boxes(const CellFromService& cell, std::array<Currency, 3> boxes,
                                                             Currency missing) const {
    const auto* inventory = InventoryService::Get();
    const auto* skips = ServicesRegistry::Get<TimeSkipController>();
    std::vector<ProductPanelInfo> products;
    for (const Currency box : boxes) {
        auto* item = inventory ? inventory->GetConsumable(box) : nullptr;
        // A box that the inventory doesn't know is skipped here, and the size check below then
        // drops the whole offer.
        if (!item) continue;
        ProductPanelInfo& product = products.emplace_back();
        product.icon = item->RewardInfo()->Icon();
        // The reward shows the missing currency even if the box yields none of it; the amount then
        // stays as it was created.
        product.reward.type = missing;
        if (const auto* becomes = As<CurrencyConsumableItem>(item))
            product.reward.amount = becomes->GetOneItemResourceAmount();
        if (const auto* skip = As<TimeSkipConsumableItem>(item)) {
            // A time skip can pay out several currencies. Only the missing one is shown, though
            // opening the box grants them all.
            for (const auto& one : skips->GetPayoutOf(skip->Type(), 1).currencies) {
                if (one.type == missing) product.reward = one;
            }
        }
        product.numberOfProductAvailable = item->IntAmount();
        product.rewardParentCurrency = box;
    }
    // All three or nothing. The prices below go by position, so with one box absent the medium
    // price would land on the wrong pack, or the index would run past the end.
    if (products.size() < boxes.size()) return {};
    products[0].priceHard = cell.smallPrice;
    products[1].priceHard = cell.mediumPrice;
    // The first purchase for money in a day gets discountPrice, and later ones that day get
    // fullPrice. PackOfProduct accepts either, since the day may change between paying and
    // receiving.
    products[2].priceIAP = HasPurchaseToday() ? cell.fullPrice : cell.discountPrice;
    products[2].isDiscount = !HasPurchaseToday();
    // Only the big pack holds several boxes. The others keep the default of 1.
    products[2].rewardParentNumber = cell.numberOfRewards;
    return products;
}

// Builds a pack from the config. Its parent currency is the reward itself, which tells Buy that
// there is no box to open. Outside an event store, or for an unlimited pack, the limit stays at -1
// and nothing is counted.
ProductPanelInfo MiniInventoryController::PackOf(const StoreCurrencyConfig& pack) const {
    const SingleCurrencyInstance reward = pack.reward.GetValue();
    ProductPanelInfo product{.icon = pack.picture.IsEmpty() ? Icon(reward.type) : pack.picture,
                             .reward = reward,
                             .priceHard = pack.cost,
                             .rewardParentCurrency = reward.type};
    auto* store = As<EventStoreController>(ServicesRegistry::Get<IEventStoreController>());
    if (!store || !pack.isLimited) return product;
    // Of chips that cost nothing, every second is for a video.
    const bool isFree = pack.type == EventOfferType::FreeChips;
    product.isAds = store->IsAdsRequired(pack.type);
    // A free pack that now asks for a video is counted as AdsChips, so SetReward lowers that limit
    // and not the one of the free chips.
    product.counted = product.isAds ? EventOfferType::AdsChips : pack.type;
    // While the timer for free chips holds a value, a free pack without a video shows a limit of
    // 0, whatever the store has left.
    product.limit =
        isFree && !product.isAds && store->FreeChipsTimer().Get() ? 0 : store->GetInfo(*product.counted).limit.Get();
    return product;
}

std::vector<ProductPanelInfo> MiniInventoryController::Packs(const CellFromConfig& cell) const {
    return {PackOf(cell.smallProduct), PackOf(cell.mediumProduct), PackOf(cell.bigProduct)};
}

static void AddEnergyForMoney(std::vector<ProductPanelInfo>& products, const Handle<MergeTwoEnergyPurchaseConfig>& pack,
                              Currency energy) {
    // Needs a list that isn't empty, which Packs grants with its three entries. The discount mark
    // goes on the last of these, so it must be set before the pack for money is added as the
    // fourth.
    products.front().isAds = true;
    products.back().isDiscount = true;
    if (!pack) return;
    products.push_back(
        {.icon = pack->picture, .reward = {energy, pack->amount}, .priceIAP = pack, .rewardParentCurrency = energy});
}

// What is sold stands behind the boxes that the player has.
static void PutOwnBoxesFirst(std::vector<ProductPanelInfo>& products) {
    const auto* inventory = InventoryService::Get();
    // Counts up from LuckyBoxSmall, one kind for each pack, so the lucky boxes must follow each
    // other in the Currency enum in the same order as the packs. The number moves on even where a
    // box is missing, which keeps the others at their places.
    auto box = static_cast<int>(Currency::LuckyBoxSmall);
    for (ProductPanelInfo& product : products) {
        const Currency kind{box++};
        const auto* item = inventory ? As<LuckyBoxConsumableItem>(inventory->GetItem(kind)) : nullptr;
        if (!item || item->IntAmount() < 1) continue;
        // Replaces the whole pack, so its price, video mark and limit vanish too. The count above
        // zero makes SetReward treat it as owned.
        product = {.icon = item->Icon(),
                   .reward = {item->ResourceCurrency(), item->GetOneItemResourceAmount()},
                   .numberOfProductAvailable = item->IntAmount(),
                   .rewardParentCurrency = kind};
    }
}

// The currency must have data, as its amount is read at once. Box modes are priced by the service
// cells, the others by config packs.
MiniStoreOffers MiniInventoryController::GetOffers(Currency currency) const {
    MiniStoreOffers offers{.mode = ModeOf(currency), .current = Data(currency)->Amount()};
    const auto boxes = [&](const CellFromService& cell, std::array<Currency, 3> kinds) {
        offers.title = cell.title.Localize();
        offers.products = Boxes(cell, kinds, currency);
    };
    const auto packs = [&](const CellFromConfig& cell) {
        offers.title = cell.title.Localize();
        offers.products = Packs(cell);
    };
    // Null outside an event and for an event that the config doesn't list. The event modes then
    // leave title and products empty.
    const EventResources* event = CurrentEvent() ? config->events.GetOr(*CurrentEvent(), {}).Get() : nullptr;
    switch (offers.mode) {
        case MiniStoreMode::Water:
            boxes(config->water, {Currency::WaterSkipSmall, Currency::WaterSkipMedium, Currency::WaterSkipBig});
            break;
        case MiniStoreMode::Oil:
            boxes(config->oil, {Currency::OilSkipSmall, Currency::OilSkipMedium, Currency::OilSkipBig});
            break;
        case MiniStoreMode::CardLevelResource:
            boxes(config->cardLevelResource,
                  {Currency::NitraSkipSmall, Currency::NitraSkipMedium, Currency::NitraSkipBig});
            break;
        case MiniStoreMode::SupplyBoxes:
            boxes(config->supplyBox, {Currency::TimeSkipSuperSmall, Currency::TimeSkip0, Currency::TimeSkip1});
            break;
        case MiniStoreMode::CardStarLevelResource: packs(config->cardStarLevelResource); break;
        case MiniStoreMode::MergeEnergy:
            packs(config->mergeTwoEnergy);
            AddEnergyForMoney(offers.products, config->energyForMoney, currency);
            break;
        case MiniStoreMode::EventSkills:
            if (event) packs(event->skill);
            break;
        case MiniStoreMode::EventLevelResource:
            if (event) packs(event->level);
            break;
        case MiniStoreMode::EventChips:
            if (!event) break;
            packs(event->chip);
            PutOwnBoxesFirst(offers.products);
            break;
    }
    int number = 0;
    for (ProductPanelInfo& product : offers.products) {
        // Packs beyond the list of sizes take the last size: with three sizes, the fourth pack
        // gets the third one. The number rises only afterwards, so the index starts at 0 while
        // panelNumber starts at 1.
        product.iconSize = config->iconSizes[std::min(static_cast<size_t>(number), config->iconSizes.size() - 1)];
        product.panelNumber = ++number;
    }
    return offers;
}

// ---- buying ----

static CurrencySpendContext Spent(bool isBought) {
    return CurrencySpendContext("mini_inventory", {{"is_bought", isBought ? "True" : "False"}});
}

// Must come before Buy, which has no other way to know a pack bought without a product id. Type,
// amount and count go into the saved status; the panel number, isOwned and spentGems live only as
// long as the controller.
void MiniInventoryController::SetReward(const ProductPanelInfo& product) {
    status->RewardType = product.rewardParentCurrency;
    status->AmountOfResource = product.reward.amount;
    status->NumberOfPacks = product.rewardParentNumber;
    panelNumber = product.panelNumber;
    isOwned = product.numberOfProductAvailable > 0;
    // Kept for the log that Buy writes. An owned pack or one for a video costs no gems, whatever
    // price it carries.
    spentGems = isOwned || product.isAds ? BigNumber::Zero : product.priceHard;
    auto* store = As<EventStoreController>(ServicesRegistry::Get<IEventStoreController>());
    // The limit goes down when the pack is chosen, not when Buy gives it, so each call uses up
    // one.
    if (product.counted && store) store->CountDown(*product.counted);
}

// Another pack may have been chosen since this one was paid for.
std::optional<MiniInventoryController::Pack> MiniInventoryController::PackOfProduct(
    const std::string& productId) const {
    // Must pair each cell with the same big box that GetOffers puts third, or a player would be
    // given another box than the one he paid for.
    const std::pair<const CellFromService*, Currency> cells[]{{&config->water, Currency::WaterSkipBig},
                                                              {&config->oil, Currency::OilSkipBig},
                                                              {&config->cardLevelResource, Currency::NitraSkipBig},
                                                              {&config->supplyBox, Currency::TimeSkip1}};
    for (const auto& [cell, box] : cells) {
        // Looks at both prices, not just today's, because the payment may arrive on another day
        // than the choice.
        for (const auto& product : {cell->fullPrice, cell->discountPrice}) {
            if (product && product->ProductId() == productId) return Pack{box, cell->numberOfRewards};
        }
    }
    const auto& energy = config->energyForMoney;
    // Energy comes in no box, so the amount travels in the pack and Buy grants it directly.
    if (energy && energy->ProductId() == productId) return Pack{Currency::MergeTwoEnergy, 1, energy->amount};
    return {};
}

static void Grant(const SingleCurrencyInstance& amount) {
    ResourceReward reward(amount);
    reward.Claim();
    reward.OnAfterClaimed();
}

// One is opened at once, where it is of use. The others go to the inventory.
void MiniInventoryController::GivePaid(const Pack& pack, const std::string& productId) const {
    const auto* inventory = InventoryService::Get();
    IConsumableItem* item = inventory ? inventory->GetConsumable(pack.type) : nullptr;
    // The box is opened only if one of it would bring something now. A full store, for example,
    // can leave nothing to gain, and then all boxes are kept.
    const bool isOpened = item && !item->Brings(1).IsNothing();
    // The bool counts as 1: of 5 boxes one is opened and 4 are stored, or all 5 if none was
    // opened.
    const int left = pack.count - isOpened;
    if (const auto* skip = As<TimeSkipConsumableItem>(item)) {
        if (isOpened) {
            const auto contents = ServicesRegistry::Get<TimeSkipController>()->GetPayoutOf(skip->Type(), 1).currencies;
            // The payout is granted directly, so the opened box never enters the inventory and
            // needn't be taken out again.
            for (const auto& currency : contents) Grant(currency);
        }
        if (left > 0) {
            TimeSkipReward reward(skip->Type(), left);
            reward.Claim();
            reward.OnAfterClaimed();
        }
        Message::Publish(TimeSkipBoughtAtMiniStoreMessage{});
    } else if (const auto* box = As<CurrencyConsumableItem>(item)) {
        if (isOpened) Grant(box->Contents(box->GetOneItemResourceAmount()));
        // What is left is granted as the box currency itself, not as its contents.
        if (left > 0) Grant({pack.type, left});
    }
    CurrencySpendContext spent = Spent(true);
    spent.SetCurrency(pack.type);
    spent.SetAmount(1);
    CurrencyLogger::Spend(spent);
    const bool isBig =
        pack.type == Currency::WaterSkipBig || pack.type == Currency::OilSkipBig || pack.type == Currency::TimeSkip2;
    CurrencyAddContext added = isBig ? CurrencyAddContext("buying_inapp_in_mini_inventory", {{"inapp_name", productId}})
                                     : CurrencyAddContext("buying_in_mini_inventory");
    added.SetCurrency(pack.type);
    added.SetAmount(pack.count);
    CurrencyLogger::Add(added);
}

void MiniInventoryController::UseOwned(Currency box) const {
    const auto* inventory = InventoryService::Get();
    IConsumableItem* item = inventory ? inventory->GetConsumable(box) : nullptr;
    // Consume both takes the box and tells what it gave. If it gives nothing back, neither the
    // message nor the log entry below is written.
    const auto given = item ? item->Consume(item->GetCache(1)) : std::nullopt;
    if (!given) return;
    Message::Publish(RewardsClaimedMessage(nullptr, *given));
    CurrencySpendContext spent = Spent(false);
    spent.SetCurrency(box);
    spent.SetAmount(1);
    CurrencyLogger::Spend(spent);
}

static const char* EventSinkOf(Currency currency) {
    switch (currency) {
        case Currency::EventLevelResource: return "mini_store_stars";
        case Currency::EventSkillResource: return "mini_store_skills";
        case Currency::EventChipResource: return "mini_store_gamble";
        default: return nullptr;
    }
}

// Gives the pack on one of three ways, then clears the note, reports the use and tells the
// listeners. It takes no gems: whoever calls it must have had the price paid.
void MiniInventoryController::Buy(const std::string& productId) {
    const auto ofProduct = productId.empty() ? std::nullopt : PackOfProduct(productId);
    // An id that names a known pack wins over the note. With no id, or with an unknown one, the
    // pack noted by SetReward is given.
    const Pack pack = ofProduct.value_or(Pack{status->RewardType, status->NumberOfPacks, status->AmountOfResource});
    const auto isBox = [&] { return InventoryService::Get() && InventoryService::Get()->GetConsumable(pack.type); };
    // Also stops a second call for the same choice, since the count is set back to 0 below.
    if (!pack.count) return;  // nothing was chosen
    // Owned boxes count only for a noted pack. One found by its id was paid for, even if the
    // player has since picked a box of his own.
    if (!ofProduct && isOwned) {
        UseOwned(pack.type);
    } else if (isBox()) {
        GivePaid(pack, productId);
    } else {
        Grant({pack.type, pack.amount});
        // Only the three event currencies have a name for this log; for others, and for packs
        // without a price in gems, nothing is written here.
        if (const char* sink = EventSinkOf(pack.type); sink && spentGems > 0) {
            CurrencySpendContext spent(sink);
            spent.SetCurrency(Currency::Gems);
            spent.SetAmount(spentGems);
            CurrencyLogger::Spend(spent);
        }
    }
    // A late payment for another pack leaves the present choice alone. If water boxes arrive while
    // an oil pack is noted, the oil pack stays noted and can still be bought.
    if (!ofProduct || status->RewardType == pack.type) {
        status->RewardType = Currency::CenterResource1;
        status->NumberOfPacks = 0;
    }
    // Only purchases for money carry an id, so spending gems or using an owned box doesn't end the
    // day's discount.
    if (!productId.empty()) status->DayOfLastPurchase = DayOfYear();
    Message::Publish(AnalyticsEvent(
        "ministore_use",
        {{"index", status->ShowCounter}, {"type", ConvertToUnderscore(NameOf(mode))}, {"slot", panelNumber}}));
    // Comes last, so listeners that ask for offers again see the cleared note and the new day of
    // purchase.
    bought.Emit();
}

bool MiniInventoryPurchaseConfig::InnerTryApplyPurchase() {
    auto* store = MiniInventoryController::Get();
    // Without a controller nothing is given and the result is false. With one it is true, whatever
    // Buy found to give.
    if (store) store->Buy(ProductId());
    return store != nullptr;
}

void MergeTwoEnergyPurchaseConfig::OnAfterPurchased() { Message::Publish(GemsPurchasedMessage{ProductId()}); }
void MergeTwoEnergyPurchaseConfig::Describe(Fields& fields) {
    MiniInventoryPurchaseConfig::Describe(fields);
    FIELDS(picture);
    FIELD(amount, AtLeast(1));
}

void MiniInventoryController::OnShow(const MiniStoreOffers& offers, BigNumber required) {
    mode = offers.mode;
    // Raised before the event is sent, so the first opening has index 1. Buy sends the same
    // counter, which ties a use to its opening.
    ++status->ShowCounter;
    EventParameters parameters{{"index", status->ShowCounter}, {"type", ConvertToUnderscore(NameOf(mode))}};
    // Both numbers are sent as int. A need above this bound leaves out what the player has as
    // well, and the event goes out with index and type alone.
    if (required <= 2147483648.f) {
        parameters.Add("have", static_cast<int>(offers.current.AsLong()));
        parameters.Add("need", static_cast<int>(required.AsLong()));
    }
    Message::Publish(AnalyticsEvent("ministore_open", parameters));
}

// ---- content and saves ----

void MiniInventoryStatus::Save(SaveStream& s) {
    // The three fields of the note belong together: Buy reads type, count and amount as one pack
    // after a restart.
    s(RewardType);
    s.Object(AmountOfResource);
    s(NumberOfPacks, DayOfLastPurchase, ShowCounter);
}

void CellFromService::Describe(Fields& fields) {
    FIELDS(title);
    FIELD(smallPrice, AtLeast(1));
    FIELD(mediumPrice, AtLeast(1));
    FIELDS(fullPrice, discountPrice);
    // A count of 0 would make Buy stop before it gives a pack that was paid for.
    FIELD(numberOfRewards, AtLeast(1));
}
void CellFromConfig::Describe(Fields& fields) { FIELDS(title, smallProduct, mediumProduct, bigProduct); }
void EventResources::Describe(Fields& fields) { FIELDS(chip, skill, level); }
void MiniInventoryConfig::Describe(Fields& fields) {
    FIELDS(minCenterIndex, water, oil, supplyBox, cardLevelResource, mergeTwoEnergy, energyForMoney);
    // GetOffers takes the size of this list minus one, which would wrap around for an empty list.
    FIELD(iconSizes, AtLeast(1));
    FIELDS(cardStarLevelResource, events);
}

// The automated player buys wheels for his heroes when a pack costs him a tenth of his gems.
struct BuyWheelsState : IAutopilotState {
    AutopilotActionResult Perform() override {
        constexpr Currency Wheels = Currency::CardStarLevelResource;
        auto* store = MiniInventoryController::Get();
        // More than 10 wheels in stock are enough, and he buys no others.
        if (!store || !store->CanShowMiniInventory(Wheels) || Data(Wheels)->Amount() > 10)
            return AutopilotActionResult::Fail();
        for (const ProductPanelInfo& pack : store->GetOffers(Wheels).products) {
            const SingleCurrencyInstance price(Currency::Gems, pack.priceHard);
            // The order matters: TrySpend really takes the gems, so it runs only after the other
            // tests pass. A pack for 30 gems needs 300 in hand. Free packs and those for a video
            // have no price and are passed over.
            if (pack.priceHard <= 0 || !Data(price.type)->CanSpend(price.amount * 10) || !price.TrySpend(Spent(true)))
                continue;
            // The gems are gone by now, so the note and the purchase follow at once, and one pack
            // ends the action.
            store->SetReward(pack);
            store->Buy();
            return AutopilotActionResult::Success();
        }
        return AutopilotActionResult::Fail();
    }
};
struct BuyWheels : SimpleActionConfig<BuyWheelsState> {};

void RegisterMiniStore(Types& types) {
    types.Add<BuyWheels>();
    types.Add<MiniInventoryController>(40006);
    types.Add<MiniInventorySettings>(40007);
    types.Add<MiniInventoryStatus>(40008);
    types.Add<MiniInventoryConfig>();
    types.Add<EventResources>();
    types.Add<MiniInventoryPurchaseConfig>();
    types.Add<MergeTwoEnergyPurchaseConfig>();
}

}  // namespace dawn
