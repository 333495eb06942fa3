/*
 * Implements how inventory items tell their amount and turn into something else. Using an item
 * goes in two steps: GetCache works out what so many would give, then Consume checks that again,
 * lets the item's own InnerConsume spend and pay, and publishes a message. Stored items spend from
 * their currency's store, while time skips leave counting and paying to their controller.
 */
#include "game/inventory/InventoryItems.h"

#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "game/cards/CharacterCardCollection.h"

namespace dawn {

// ---- what is only listed ----

BigNumber IInventoryItem::Amount() const {
    // A currency without a store counts as zero, which also keeps its item out of the displayed
    // list.
    const ICurrencyData* store = Data(id);
    return store ? store->Amount().Get() : BigNumber::Zero;
}
std::shared_ptr<IRewardInfo> IInventoryItem::RewardInfo() const { return std::make_shared<CurrencyRewardInfo>(id, ""); }

std::shared_ptr<IRewardInfo> CardShardsInventoryItem::RewardInfo() const {
    return std::make_shared<CardRewardInfo>(card->Rarity(), card->ID(), std::to_string(card->Shards().Get()));
}

// ---- what is used up ----

std::optional<RewardClaimedSkins> IConsumableItem::Consume(const ResourcesConsumeCache& cache) {
    // Brings is asked afresh, as the room may have changed since the cache was made.
    if (cache.amount < 1 || cache.amount > IntAmount() || !Brings(cache.amount).OrSayWhyNot()) return {};
    auto given = InnerConsume(cache);
    // Sent only after success, when the items are already spent. Quests count from it.
    if (given) Message::Publish(ItemConsumedMessage{this, cache.amount});
    return given;
}

StoredConsumableItem::StoredConsumableItem(Currency id, int priority) : IConsumableItem(id, priority) {
    Data(id)->OnValueChangedByDelta().Subscribe(life, [this](BigNumber delta) {
        // Spending also changes the store, with a negative delta, and must not look like a new
        // item.
        if (delta > 0) Message::Publish(InventoryItemReceivedMessage{this});
    });
}

ResourcesConsumeCache CurrencyConsumableItem::GetCache(int amount) const {
    // With 3 items of 100 each and room for 120, desired is 300, granted 120 and fullyAdded false.
    // A desired amount of zero is not fully added either, though both numbers agree.
    ResourcesConsumeCache cache{.amount = std::min(amount, IntAmount())};
    const BigNumber desired = GetOneItemResourceAmount() * cache.amount;
    const ICurrencyData* store = Contents(desired).Store();
    const BigNumber granted = store ? store->CanBeAdded(desired) : BigNumber::Zero;
    cache.currencies.push_back(Contents(granted));
    cache.fullyAdded = granted > 0 && granted == desired;
    return cache;
}

Gain CurrencyConsumableItem::Brings(int amount) const {
    const BigNumber contents = GetOneItemResourceAmount() * amount;
    return RoomFor(contents, contents > 0 ? Contents(contents).Store() : nullptr);
}

// Used up as a whole, also where the store took only a part of it: the player saw that.
std::optional<RewardClaimedSkins> CurrencyConsumableItem::InnerConsume(const ResourcesConsumeCache& cache) {
    // Spending comes first, so a failed payment grants nothing. What is granted then is what the
    // cache holds, without working it out again.
    if (!SingleCurrencyInstance(Id(), cache.amount)
             .TrySpend(CurrencySpendContext("inventory", Id(), {{"item", NameOf(Id())}})))
        return {};
    RewardClaimedSkins given;
    for (const SingleCurrencyInstance& currency : cache.currencies) {
        currency.Grant();
        given.push_back(ClaimedSkinOf(currency));
    }
    return given;
}

// For all the stars that he can still get.
static int ShardsMissing(const CharacterCard& hero) {
    // Shards in hand count against the need: with 30 of them and steps of 50 and 100 left, 120 are
    // missing. Zero or less means that he has enough already.
    int missing = -hero.Shards();
    for (int star = hero.CurrentStarLevel(); star < CharacterCard::MaxStarLevel; ++star)
        missing += hero.Config().ShardsToStarLevel(star);
    return missing;
}

Gain JokerConsumableItem::Brings(int amount) const {
    const auto* heroes = ICardCollection::OfAccount();
    const CharacterCard* hero = heroes ? heroes->GetCard(card) : nullptr;
    // Without a hero nothing limits the amount here, and InnerConsume is what refuses.
    const int missing = hero ? ShardsMissing(*hero) : amount;
    if (missing < 1) return Gain::Nothing("{gain.allStars}");
    return missing < amount ? Gain::Part("{gain.stars}", {Tokens::Amount(missing)}) : Gain();
}

std::optional<RewardClaimedSkins> JokerConsumableItem::InnerConsume(const ResourcesConsumeCache& cache) {
    auto* heroes = ServicesRegistry::Get<ICardCollectionForRewards>();
    ICard* hero = heroes ? heroes->GetCard(card) : nullptr;
    // The hero is looked up before the payment, so no jokers are lost when he isn't found. Each
    // joker becomes one shard.
    if (!hero || !SingleCurrencyInstance(Id(), cache.amount)
                      .TrySpend(CurrencySpendContext("inventory", Id(), {{"hero", NameOf(card)}})))
        return {};
    CardReward shards(Rarity(), card, cache.amount);
    shards.Claim(CurrencyAddContext::Ignore());
    return shards.ClaimedSkin();
}

TimeSkipConsumableItem::TimeSkipConsumableItem(TimeSkipController& controller, TimeSkipType type, int priority)
    : IConsumableItem(ToCurrency(type), priority), controller(controller), type(type) {
    // The controller reports all types through one event, so the item filters for its own. The
    // subscription captures `this` and is therefore tied to `life`.
    controller.TimeSkipAdded().Where([type](TimeSkipType added) { return added == type; }).Subscribe(life, [this] {
        Message::Publish(InventoryItemReceivedMessage{this});
    });
}
std::shared_ptr<IRewardInfo> TimeSkipConsumableItem::RewardInfo() const {
    return std::make_shared<TimeSkipRewardInfo>(controller.GetConfig(type), "");
}

}  // namespace dawn
