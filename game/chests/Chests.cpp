/*
 * Draws what a chest holds, grants it to the account and queues the result for the opening screen.
 * ChestMechanicController::Open leads the way: it uses up a cooldown, lets the config fill a
 * ChestOpeningResult, offers that to a callback, grants it and asks for an autosave. Luck carries
 * over between openings in the ChestStatistic of the chest's type, which is saved in ChestsStatus
 * beside the timers. Showing is a separate step: the caller hands the result to ChestResults,
 * which opens the screen and gives out results in order. ChestReward wraps both steps for chests
 * that come as rewards.
 */
#include "game/chests/Chests.h"

#include <algorithm>
#include <map>
#include <numeric>

#include "engine/content/Assets.h"
#include "engine/random/Random.h"
#include "engine/text/Text.h"
#include "framework/core/MessageService.h"
#include "framework/core/StringExtensions.h"
#include "framework/core/TextFormatter.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/localization/Tokens.h"
#include "framework/session/IGameCycle.h"
#include "framework/time/TimeSystem.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/chests/ChestScreenIds.h"
#include "game/rewards/HeroGift.h"

namespace dawn {

namespace {

ICardCollectionForRewards& Cards() {
    auto* cards = ServicesRegistry::Get<ICardCollectionForRewards>();
    if (!cards) throw InvalidOperation("there is no card collection");
    return *cards;
}
// A card that the collection doesn't know counts as Rare, so callers have to filter out
// CardID::None themselves before they count or list by rarity.
CardRarity RarityOf(CardID id) {
    const ICard* card = Cards().GetCard(id);
    return card ? card->Rarity() : CardRarity::Rare;
}

CurrencyAddContext ChestOpening(ChestType type, ChestSource source) {
    return CurrencyAddContext("chest_obtaining",
                              {{"chest_type", ToLower(NameOf(type))}, {"source", ToLower(NameOf(source))}});
}
CurrencySpendContext ChestObtaining(ChestType type, ChestSource source, Currency currency) {
    return CurrencySpendContext(IsTotem(type) ? "buy_totem_chest_store" : "chest_obtaining", currency,
                                {{"chest_type", ToLower(NameOf(type))}, {"source", ToLower(NameOf(source))}});
}

}  // namespace

// These three sinks decide the source by themselves, before any parameter is looked at. Otherwise
// the "source" parameter is parsed, the same one that ChestOpening writes, and quest is the answer
// when it yields no value.
ChestSource GetChestSource(const CurrencyAddContext& context) {
    if (context.SourceOfSink() == "quest_reward") return ChestSource::quest;
    if (context.SourceOfSink() == "buying_offer") return ChestSource::offer;
    if (context.SourceOfSink() == "skinable_event_chest") return ChestSource::skin_event;
    return ParseEnum<ChestSource>(context.GetParam("source")).value_or(ChestSource::quest);
}

// ---- what was in it ----

ChestOpeningResult::ChestOpeningResult(const ChestConfig& config) : config(&config) {}

// The contents are merged into the flat lists, and the other result is also kept whole, so that
// GetAllRewards can still list cards chest by chest. Whoever grants or counts must use either the
// lists or the parts, since using both would count everything twice.
void ChestOpeningResult::Add(const std::shared_ptr<const ChestOpeningResult>& other) {
    currencies = currencies + other->currencies;
    cards.insert(cards.end(), other->cards.begin(), other->cards.end());
    fullCards.insert(fullCards.end(), other->fullCards.begin(), other->fullCards.end());
    rewards.insert(rewards.end(), other->rewards.begin(), other->rewards.end());
    additionalResults.push_back(other);
}

// Turns one entry per shard into one entry per card: for shards A, B, A with A Rare and B Epic, it
// adds A with "2" and then B with "1". The outer loop puts Rare before Epic, and cards of another
// rarity are not listed.
void ChestOpeningResult::AddCardsTo(RewardInfos& all) const {
    OrderedMap<CardID, int> counts;
    for (CardID id : cards) {
        if (id != CardID::None) ++counts[id];
    }
    for (CardRarity rarity : {CardRarity::Rare, CardRarity::Epic}) {
        for (const auto& [id, count] : counts) {
            if (RarityOf(id) == rarity) {
                all.push_back(std::make_shared<CardRewardInfo>(rarity, id, std::to_string(count)));
            }
        }
    }
}

RewardInfos ChestOpeningResult::GetAllRewards(bool groupAllCards) const {
    RewardInfos all;
    // Ungrouped cards are read from the parts and not from the merged list, so a card found in two
    // chests appears twice, each time with that chest's own count.
    if (groupAllCards || additionalResults.empty()) AddCardsTo(all);
    else
        for (const auto& result : additionalResults) result->AddCardsTo(all);

    for (CardID id : fullCards) {
        if (id != CardID::None) all.push_back(std::make_shared<FullCardRewardInfo>(RarityOf(id), id));
    }
    auto amounts = currencies.Currencies();
    // Sorts a copy, from the highest currency value to the lowest, so the order in which things
    // were rolled stays as it was in the result. The other rewards below are treated likewise by
    // their RewardId, and the stable sort keeps equal ones in rolled order.
    std::ranges::stable_sort(amounts, std::greater(), [](const auto& one) { return one->type; });
    for (const auto& one : amounts) {
        all.push_back(std::make_shared<CurrencyRewardInfo>(one->type, one->amount.ToString()));
    }
    auto others = rewards;
    std::ranges::stable_sort(others, std::greater(), [](const Other& other) { return other.first->RewardId(); });
    for (const Other& other : others) all.push_back(other.second);
    return all;
}

// ---- rolling ----

CardID CardInfo::GetValue() const {
    // A selected card is returned as it stands, even when it is None. That is one reason why
    // readers of the cards list skip None.
    if (type == CardRollType::Selected) return card;
    CardID rolled = RollCard(GetCardRarity());
    if (rolled != CardID::None) return rolled;
    // Nobody of that rarity can be met yet: then it is the first there is.
    if (auto* collection = As<ICardCollection>(&Cards())) {
        for (const auto& each : collection->All()) {
            if (each->Rarity() == GetCardRarity()) return each->ID();
        }
    }
    // Reached when the collection has nobody of that rarity, or when the registered service isn't
    // an ICardCollection and can't be searched.
    return CardID::None;
}
CardRarity CardInfo::GetCardRarity() const {
    switch (type) {
        case CardRollType::RareRandom: return CardRarity::Rare;
        case CardRollType::EpicRandom: return CardRarity::Epic;
        default: return RarityOf(card);
    }
}

namespace {
// A reward may reveal itself as several others, which then take its place. When it reveals
// nothing, it goes in itself with its own info. Each pair keeps the two together: Grant claims the
// first, GetAllRewards shows the second.
void AddReward(const RewardInfo& info, ChestOpeningResult& result) {
    std::shared_ptr<IReward> reward = info.CreateReward();
    auto revealed = reward->Reveal();
    if (revealed.empty()) revealed = {{reward, info.AsRewardInfo()}};
    result.rewards.insert(result.rewards.end(), revealed.begin(), revealed.end());
}
}  // namespace

// Contents come either from the drop collection or from the fixed lists, never from both. The drop
// path leaves the statistic alone, so the sack and the bad luck streak move only for chests with
// fixed contents.
std::shared_ptr<ChestOpeningResult> ChestConfig::RollResult(ChestStatistic& statistic) const {
    auto result = std::make_shared<ChestOpeningResult>(*this);
    if (!UsesDropCollection()) {
        RollFixedContents(*result, statistic);
        return result;
    }
    auto* rolls = ServicesRegistry::Get<RollsMechanicController>();
    if (!rolls) throw InvalidOperation("nobody rolls drop lists now");
    for (const RewardInfo& drawn : rolls->Roll(dropsCollection)) {
        const RewardInfo info = drawn.AsItComes();
        if (info.IsCurrency()) {
            result->currencies.Add(info.GetValue());
        } else if (info.card != CardID::None) {
            auto& list = info.isFullCharacter ? result->fullCards : result->cards;
            // Adds the id once per piece: an amount of 3 gives three equal entries. The max
            // matters because a negative amount converted to size_t would become a huge count.
            list.insert(list.end(), static_cast<size_t>(std::max(0, info.amount)), info.card);
        } else {
            AddReward(info, *result);
        }
    }
    return result;
}

void ChestConfig::RollFixedContents(ChestOpeningResult& result, ChestStatistic& statistic) const {
    ++statistic.chestsOpened;
    for (const ManagedCurrencyInfo& currency : currencies) result.currencies.Add(currency.GetValue());
    for (const CardInfo& card : cards) result.cards.push_back(card.GetValue());
    for (const RewardInfo& reward : rewards) AddReward(reward, result);
    if (possibleReward) {
        // leftInSack counts down to 0 within a sack, and the step below 0 starts a new one. With a
        // sackAmount of 10, the first opening goes from 0 to -1, so it is set to 9 and a lucky
        // index is drawn. If that is 4, the openings count 9, 8, 7, 6, 5, 4 and the sixth chest
        // holds the extra reward.
        if (--statistic.leftInSack < 0) {
            statistic.leftInSack = sackAmount - 1;
            statistic.luckyIndex = Random::Engine().Int(0, sackAmount);
        }
        if (statistic.leftInSack == statistic.luckyIndex) AddReward(*possibleReward, result);
    }
    // Does nothing for a plain ChestConfig; StoreChestConfig overrides it for free chests.
    AddLuckyRewards(result, statistic);
}

void StoreChestConfig::AddLuckyRewards(ChestOpeningResult& result, ChestStatistic& statistic) const {
    // Paid chests neither lengthen nor reset the streak, even when they share the statistic of a
    // free chest of the same type.
    if (!isFree) return;
    // With amountToGetLucky at 3, streaks of 0 and 1 fail and become 1 and 2; then 2 + 1 >= 3
    // makes the third free chest lucky and the streak returns to 0. At 0 or 1 every free chest is
    // lucky.
    if (!IsNextLucky(statistic.badLuckStreak)) {
        ++statistic.badLuckStreak;
        return;
    }
    statistic.badLuckStreak = 0;
    for (const CardInfo& card : possibleCards) result.cards.push_back(card.GetValue());
    for (const ManagedCurrencyInfo& currency : possibleCurrencies) result.currencies.Add(currency.GetValue());
}

// ---- how likely it all is ----

static void AddRates(const std::vector<ManagedCurrencyInfo>& currencies, const std::vector<CardInfo>& cards, float rate,
                     std::vector<ChestDropRate>& rates) {
    for (const ManagedCurrencyInfo& currency : currencies) rates.push_back({currency, rate});
    // Equal cards become one line with a count, while the rate stays the same for all. Random
    // rolls use None as their key, so two RareRandom entries are counted together whatever card is
    // set in them. The map's order puts selected cards first, then rare, then epic.
    std::map<std::pair<CardRollType, CardID>, int> counts;
    for (const CardInfo& card : cards)
        ++counts[{card.type, card.type == CardRollType::Selected ? card.card : CardID::None}];
    for (const auto& [card, count] : counts) {
        const auto [type, id] = card;
        if (type == CardRollType::Selected) rates.push_back({RewardInfo::Card(id, count), rate});
        else
            rates.push_back(
                {RewardInfo::Card(type == CardRollType::RareRandom ? CardRarity::Rare : CardRarity::Epic, count, false),
                 rate});
    }
}

std::vector<ChestDropRate> ChestConfig::DropRates() const {
    std::vector<ChestDropRate> rates;
    const auto* rolls = ServicesRegistry::Get<RollsMechanicController>();
    if (UsesDropCollection() && rolls) {
        for (const DropChance& chance : rolls->CalculateDropChance(dropsCollection)) {
            // Each weight becomes its share of the list, scaled by the counter: weights 1 and 3
            // with a counter of 2 give rates of 0.5 and 1.5. The weights run parallel to the
            // list's rewards, so the index must be the same for both.
            const auto total = static_cast<float>(std::reduce(chance.weights.begin(), chance.weights.end()));
            for (size_t i = 0; i < chance.weights.size(); ++i) {
                // Entries without weight can't be drawn and are left out. This also means that a
                // list whose weights are all 0 never gets to the division by total.
                if (chance.weights[i] <= 0) continue;
                rates.push_back(
                    {chance.list->rewards[i].reward, chance.counter * static_cast<float>(chance.weights[i]) / total});
            }
        }
    }
    // Without a RollsMechanicController the rates of a chest with drops are simply empty, whereas
    // RollResult throws in that case.
    if (UsesDropCollection()) return rates;
    AddRates(currencies, cards, 1, rates);
    for (const RewardInfo& reward : rewards) rates.push_back({reward});
    // A sackAmount of 10 gives 0.1. Describe requires at least 1, which keeps this from dividing
    // by zero.
    if (possibleReward) rates.push_back({*possibleReward, 1 / static_cast<float>(sackAmount)});
    AddLuckyRates(rates);
    return rates;
}

void StoreChestConfig::AddLuckyRates(std::vector<ChestDropRate>& rates) const {
    // An amountToGetLucky of 0 is lucky each time, just like 1, so both have to give a rate of 1;
    // the max also avoids dividing by zero. An amount of 4 gives 0.25.
    if (isFree)
        AddRates(possibleCurrencies, possibleCards, 1 / static_cast<float>(std::max(1, amountToGetLucky)), rates);
}

std::string StoreChestConfig::GetRemainingOpenForRewardText() const {
    auto* rolls = ServicesRegistry::Get<RollsMechanicController>();
    std::optional<int> left;
    if (rolls) left = rolls->CalculateElapsedCount(dropsCollection, remainingOpenForRewardTag);
    // Covers both a missing service and a tag for which it returns no number.
    if (!left) return "";
    return remainingOpenForRewardText.Localize({Tokens::Amount(*left).Formatted({.color = Color::Hex(0xB9FF72)})});
}

// ---- the account's chests ----

ChestConfig* ChestSettings::GetChest(ChestType type) const {
    for (const auto& chest : chests) {
        // A handle in the list may be empty, so it is tested before Type() reads through it.
        if (chest && chest->Type() == type) return chest.Get();
    }
    return nullptr;
}
StoreChestConfig* ChestSettings::GetFreeChest() const {
    for (const auto& chest : chests) {
        auto* store = As<StoreChestConfig>(chest.Get());
        if (store && store->isFree) return store;
    }
    return nullptr;
}
const ChestPrices* ChestSettings::GetPrices(const ChestConfig& chest) const {
    for (const ChestPrices& prices : chestsStore) {
        // Compares addresses, so prices belong to exactly this config and not to another chest of
        // the same type.
        if (prices.chest == &chest) return &prices;
    }
    return nullptr;
}

// Creates the entry when a type is first asked for. The reference points into a vector, so don't
// keep it across another call, which may add an entry and move the others.
ChestStatistic& ChestsStatus::GetStatistic(ChestType type) {
    auto found = std::ranges::find(statistics, type, &ChestStatistic::type);
    return found != statistics.end() ? *found : statistics.emplace_back(ChestStatistic{type});
}

void ChestMechanicController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    // Settings and status have to be set before the controller is registered below, since its
    // methods use both pointers without testing them.
    settings = &e.Settings<ChestSettings>();
    status = &e.GetOrAddComponent<ChestsStatus>();
    ServicesRegistry::Register(UntilDisabled(e), *this);
    RewardItemProvider::Get().Register(UntilDisabled(e), *this);
    // What a game that ends would still have shown is not for the next one.
    UntilDisabled(e).Add(Subscription([] {
        while (ChestResults::Get().TakeNext()) continue;
    }));
    // A running cooldown has its callback attached again here, because that callback is what
    // clears the property. The lambda copies a pointer into the status component, so it stays
    // valid after the loop.
    for (auto* timer : {&status->freeChestTimer, &status->totemChestTimer}) {
        std::shared_ptr<SimpleTimer> saved = *timer;
        if (saved && saved->IsActive()) saved->Restart(UntilDisabled(e), [timer] { *timer = nullptr; });
        // Deliberately not an else: it also catches a timer that is no longer active after
        // Restart. One that stayed here would block the free chest, because availability only asks
        // whether the property is empty.
        if (saved && !saved->IsActive()) *timer = nullptr;
    }
}

bool ChestMechanicController::Get(Currency id, const IRewardItem*& item) {
    for (const auto& chest : settings->chests) {
        const auto* sold = As<StoreChestConfig>(chest.Get());
        if (sold && sold->isFree) continue;  // only the store has it
        // The first chest whose type maps to the currency wins. Roguelite chests have an empty
        // analytics name and are therefore not found here. On failure the item is left untouched.
        if (IsBetween(id, 499, 504) && chest && !chest->AnalyticsType().empty() && ToCurrency(chest->Type()) == id) {
            item = chest.Get();
            return true;
        }
    }
    return false;
}

bool ChestMechanicController::IsFreeAvailable(ChestType type) const {
    return type != ChestType::TotemRare && !status->freeChestTimer.Get();
}
// The rare totem chest has only its own timer to wait for, while the others use up a counter that
// is refilled when a free chest is taken.
bool ChestMechanicController::IsAdsAvailable(ChestType type) const {
    return type == ChestType::TotemRare ? !status->totemChestTimer.Get() : status->adsChestsAvailable > 0;
}
const Property<std::shared_ptr<SimpleTimer>>& ChestMechanicController::ChestTimer(ChestType type) const {
    return type == ChestType::TotemRare ? status->totemChestTimer : status->freeChestTimer;
}

// The callback writes through the reference hours later, so pass only properties of the status
// component, never a local one.
void ChestMechanicController::StartCooldown(Property<std::shared_ptr<SimpleTimer>>& timer) {
    timer = TimeSystem::Get().AddTimer(UntilDisabled(*entity), TimeSpan::FromHours(settings->freeChestCooldownInHours),
                                       [&timer] { timer = nullptr; });
}

// Takes note of an opening but refuses none, so availability has to be asked before. With an
// adsCount of 1, the first free chest starts the timer and sets the counter to 1; the next one,
// while the timer runs, brings it to 0.
void ChestMechanicController::UseCooldowns(const ChestConfig& chest) {
    const auto* store = As<const StoreChestConfig>(&chest);
    if (store && store->isFree) {
        if (status->freeChestTimer.Get()) {
            status->adsChestsAvailable = status->adsChestsAvailable - 1;
        } else {
            StartCooldown(status->freeChestTimer);
            // Sets the counter instead of adding to it, so ad chests left over from the last
            // cooldown don't pile up.
            status->adsChestsAvailable = settings->adsCount;
        }
    } else if (chest.Type() == ChestType::TotemRare && !status->totemChestTimer.Get()) {
        // Opening another rare totem chest while the timer runs doesn't prolong the cooldown.
        StartCooldown(status->totemChestTimer);
    }
}

std::shared_ptr<ChestOpeningResult> ChestMechanicController::Open(const ChestConfig& chest, ChestSource source,
                                                                  Callback<void(ChestOpeningResult&)> onRewardRolled) {
    // The order counts: the callback comes after the roll and before the grant, so its changes are
    // what the player gets. The save comes last and so includes the cooldown, the luck and the
    // rewards together.
    UseCooldowns(chest);
    std::shared_ptr<ChestOpeningResult> result = chest.RollResult(status->GetStatistic(chest.Type()));
    if (onRewardRolled) onRewardRolled(*result);
    Grant(*result, ChestOpening(chest.Type(), source));
    if (auto* game = ServicesRegistry::Get<IGameCycle>()) game->TryCreateAutoSave(true);
    return result;
}

// Reads only the flat lists and not additionalResults, whose contents Add has already merged into
// them. Each entry in cards is worth one shard, so three equal ids give three. Cards that the
// collection doesn't have are skipped.
void ChestMechanicController::Grant(const ChestOpeningResult& result, const CurrencyAddContext& context) {
    for (const auto& currency : result.currencies.Currencies()) currency->Grant(context);
    for (CardID id : result.cards) {
        if (ICard* card = Cards().GetCard(id)) card->AddShards(1, context);
    }
    for (CardID id : result.fullCards) {
        if (ICard* card = Cards().GetCard(id)) GiveHero(*card, context);
    }
    for (const auto& [reward, info] : result.rewards) reward->Claim(context);
}

// The store's price list comes first, and gemsCost is used when it has no price in gems. A
// negative gemsCost, which is the default, means that there is no gem price, while 0 is a valid
// one.
std::optional<SingleCurrencyInstance> ChestMechanicController::GetGemPrice(const ChestConfig& chest) const {
    if (const ChestPrices* prices = settings->GetPrices(chest)) {
        auto found = std::ranges::find(prices->x1PriceList, Currency::Gems, &SingleCurrencyInstance::type);
        if (found != prices->x1PriceList.end()) return *found;
    }
    if (chest.gemsCost < 0) return std::nullopt;
    return SingleCurrencyInstance(Currency::Gems, chest.gemsCost);
}

bool ChestMechanicController::TrySpend(const ChestConfig& chest, const SingleCurrencyInstance& price) const {
    return Data(price.type)->TrySpend(price.amount, ChestObtaining(chest.Type(), ChestSource::store, price.type));
}

std::string ChestMechanicController::AnalyticsName(const ChestConfig& chest) const {
    const auto* store = As<const StoreChestConfig>(&chest);
    if (store && store->isFree) return status->freeChestTimer.Get() ? "rare_ads" : "rare_free";
    return chest.AnalyticsType();
}

// ---- the way to the screen ----

ChestResults& ChestResults::Get() { return Frame::Get().Own<ChestResults>(); }

void ChestResults::Show(std::shared_ptr<const ChestOpeningResult> result) {
    waiting.push_back(std::move(result));
    // A screen that is already showing gets the new result from TakeNext, so it needn't be opened
    // again.
    if (!UiManager::Get().IsShowing(Screens::ChestOpenScreen)) ShowRest();
}

void ChestResults::ShowRest() {
    // The flag is set only when something waits, and it stays set until the screen's callback
    // runs. A reward of five chests calls Show five times in a row, and this keeps them from
    // asking for the screen more than once meanwhile.
    if (waiting.empty() || std::exchange(isOpening, true)) return;
    // The condition looks at the queue again because it may have been emptied since the request,
    // as happens when the game ends. It also needs the card collection, without which looking up
    // rarities throws.
    UiManager::Get().ShowUiElement(
        Screens::ChestOpenScreen, {},
        {.force = true,
         .persistent = true,
         .priority = UiPriorities::Highest + 1,
         .condition = [this] { return !waiting.empty() && ServicesRegistry::Get<ICardCollectionForRewards>(); },
         .callback = [this](UIElementBase*) { isOpening = false; }});
}

std::shared_ptr<const ChestOpeningResult> ChestResults::TakeNext() {
    if (waiting.empty()) return nullptr;
    auto next = waiting.front();
    waiting.erase(waiting.begin());
    return next;
}

// ---- as a reward ----

std::string ChestConfig::AnalyticsType() const {
    // Relies on the order of ChestType: any type placed at or after RogueliteBronze gets no name,
    // and ChestReward::Claim then neither logs nor reports it.
    return Type() >= ChestType::RogueliteBronze ? "" : ConvertToUnderscore(NameOf(Type()));
}

// The reward holds a reference to this config, so the config has to outlive it.
std::shared_ptr<IReward> ChestConfig::CreateReward(int amount, bool silent) const {
    return std::make_shared<ChestReward>(*this, amount, silent);
}
std::shared_ptr<IRewardInfo> ChestConfig::AsRewardInfo(int amount) const {
    return std::make_shared<ChestRewardInfo>(*this, std::to_string(amount));
}

void ChestReward::Claim(CurrencyAddContext context) {
    auto* chests = ServicesRegistry::Get<ChestMechanicController>();
    if (!chests) throw InvalidOperation("nobody opens chests now");
    const std::string name = chest.AnalyticsType();
    if (!name.empty()) {
        CurrencyAddContext obtained = context;
        obtained.SetCurrency(ToCurrency(chest.Type()));
        obtained.SetAmount(1);
        CurrencyLogger::Add(obtained);
    }
    results.clear();
    // Each chest is opened on its own, so every one of them moves the sack and the streak, and
    // each gets its own result and message.
    for (int i = 0; i < amount; ++i) {
        std::shared_ptr<const ChestOpeningResult> result = chests->Open(chest, GetChestSource(context));
        if (!name.empty()) {
            const bool isOffer = GetChestSource(context) == ChestSource::offer;
            Message::Publish(ChestObtainingAnalyticMessage(
                result, isOffer ? ChestObtainingContext::Offer : ChestObtainingContext::Quest, name));
        }
        results.push_back(std::move(result));
    }
}

void ChestReward::OnAfterClaimed(SceneObject*) {
    // A silent reward has still been granted in full and can be read through Results(); only the
    // screen is left out.
    if (silent) return;
    for (const auto& result : results) ChestResults::Get().Show(result);
}

namespace {

const char* SourceName(ChestObtainingContext source) {
    return source == ChestObtainingContext::Quest   ? "quest"
           : source == ChestObtainingContext::Offer ? "offer"
                                                    : "store";
}
// Counts shards and not different cards: three shards of one Rare card count as 3. None is left
// out first, since RarityOf would take an unknown card for Rare. Whole heroes are not included.
int CountCards(const ChestOpeningResult& result, CardRarity rarity) {
    return static_cast<int>(
        std::ranges::count_if(result.cards, [&](CardID id) { return id != CardID::None && RarityOf(id) == rarity; }));
}

}  // namespace

ChestObtainingAnalyticMessage::ChestObtainingAnalyticMessage(const std::shared_ptr<const ChestOpeningResult>& result,
                                                             ChestObtainingContext source, const std::string& chestType)
    : AnalyticsEvent("chest_obtaining", {{"source", SourceName(source)},
                                         {"chest_type", chestType},
                                         {"rare_amount", CountCards(*result, CardRarity::Rare)},
                                         {"epic_amount", CountCards(*result, CardRarity::Epic)}}),
      result(result),
      source(source) {}

std::string ChestObtainingAnalyticMessage::ReportContext() const { return ToLower(NameOf(source)); }

// ---- content and saves ----

void ChestRarityConfig::Describe(Fields& fields) { FIELDS(type, title, picture); }
void CardInfo::Describe(Fields& fields) { FIELDS(type, card); }
void ChestConfig::Describe(Fields& fields) {
    FIELD(rarity, Required());
    FIELDS(currencies, cards, rewards, gemsCost, possibleReward);
    // The sack size divides in DropRates and bounds the draw of the lucky index, so 0 must not get
    // in.
    FIELD(sackAmount, AtLeast(1));
    FIELDS(dropsCollection);
}
void ChestConfig::OnLoaded() {
    // RewardType needs the namespace here because the class has a method of that name, which hides
    // the enum.
    const auto isOther = [](const RewardInfo& reward) { return reward.RewardType() != dawn::RewardType::Totem; };
    if (std::ranges::any_of(rewards, isOther))
        Assets::Get().Report(Asset::Name() + ": В Rewards можно добавлять только Тотемы");
    if (possibleReward && isOther(*possibleReward))
        Assets::Get().Report(Asset::Name() + ": В Possible Reward можно добавлять только Тотемы");
}
void StoreChestConfig::Describe(Fields& fields) {
    ChestConfig::Describe(fields);
    FIELDS(isFree, remainingOpenForRewardTag, remainingOpenForRewardText);
    // The streak is a byte and can't exceed 255. At 256, 255 + 1 is still lucky; with a larger
    // amount the byte would wrap to 0 first and no chest would ever be lucky.
    FIELD(amountToGetLucky, AtMost(256));
    FIELDS(possibleCurrencies, possibleCards);
}
void ChestPrices::Describe(Fields& fields) {
    FIELD(chest, Required());
    FIELDS(x1PriceList, x5PriceList);
}
void ChestSettings::Describe(Fields& fields) { FIELDS(chests, chestsStore, adsCount, freeChestCooldownInHours); }

// The same code reads and writes, so the order of fields is the save format. Saves from before
// 2000 leave both sack fields at 0, and the next chest with a possible reward then starts a new
// sack.
void ChestStatistic::Save(SaveStream& s) {
    s(type, chestsOpened, badLuckStreak);
    if (s.Since(2000)) s(leftInSack, luckyIndex);
}
void ChestsStatus::Save(SaveStream& s) {
    s(statistics);
    // Older saves have a bool at this place. It has to be passed over, or all that follows would
    // be read from the wrong position.
    if (!s.Since(1700)) s.Unused<bool>();
    s(adsChestsAvailable);
    // The stream works on a plain pointer, which is put back into the property only when loading,
    // so saving doesn't assign to it.
    auto saveTimer = [&s](Property<std::shared_ptr<SimpleTimer>>& timer) {
        std::shared_ptr<SimpleTimer> saved = timer;
        s.ObjectIfExists(saved);
        if (s.IsLoading()) timer = std::move(saved);
    };
    saveTimer(freeChestTimer);
    // For older saves the totem timer stays empty, which means that no cooldown is running.
    if (s.Since(2000)) saveTimer(totemChestTimer);
}

// Includes the types for drop lists and rolls, because chests with a drop collection can't be
// opened without RollsMechanicController.
void RegisterChests(Types& types) {
    types.Add<DropListConfig>();
    types.Add<ChestRarityConfig>();
    types.Add<ChestConfig>();
    types.Add<StoreChestConfig>();
    types.Add<ChestSettings>(25003);
    types.Add<ChestsStatus>(21063);
    types.Add<ChestMechanicController>(21062);
    types.Add<RollsStatus>(45500);
    types.Add<RollsMechanicController>(45501);
}

}  // namespace dawn
