/*
 * Turns the config of a chest into two lists of reward infos, what is certain and what is only
 * possible, and shows them in a bubble. ChestContents::Of reads either the chest's drop lists,
 * which AddDraws sums up into one line for each currency and kind of card, or its fixed contents,
 * where AddCards counts equal cards. The bubble then joins both lists and hands them to its
 * layout, the certain things first.
 */
#include "game/screens/rewards/ChestContents.h"

#include <map>

#include "framework/localization/Tokens.h"
#include "game/cards/CharacterCardCollection.h"

namespace dawn {

static std::string UpTo(const std::string& amount) {
    return LocalizableText{"{chest.upTo}"}.Localize({Tokens::Amount(amount)});
}

// Only a Selected card keeps its ID; others are counted by rarity under CardID::None. Two Selected
// cards of one hero and three rolled ones of the same rarity give two lines, "2" and "3".
static void AddCards(const std::vector<CardInfo>& cards, RewardInfos& all) {
    std::map<std::pair<CardRarity, CardID>, int> counts;
    for (const CardInfo& info : cards)
        ++counts[{info.GetCardRarity(), info.type == CardRollType::Selected ? info.card : CardID::None}];
    for (const auto& [card, count] : counts)
        all.push_back(std::make_shared<CardRewardInfo>(card.first, card.second, std::to_string(count)));
}

// Adds a line for each kind of thing that may come out of so many draws from a drop list.
static void AddDraws(const DropListConfig& list, int draws, RewardInfos& all) {
    struct Range {
        BigNumber least, most;
    };
    OrderedMap<Currency, Range> currencies;
    std::map<std::pair<CardRarity, bool>, int> cards;  // heroes themselves, and shards: how many a draw brings
    for (const WeightReward& entry : list.rewards) {
        const RewardInfo reward = entry.reward.AsItComes();
        if (reward.IsCurrency()) {
            const BigNumber amount = reward.GetAmount();
            // The first entry of a currency sets both ends to its amount, so that `least` doesn't
            // start from a default value.
            Range& range =
                currencies.Find(reward.type) ? currencies[reward.type] : (currencies[reward.type] = {amount, amount});
            // Entries of 10 and 50 leave the range at 10 to 50.
            range = {std::min(range.least, amount), std::max(range.most, amount)};
        } else if (reward.IsCard()) {
            // Cards are grouped by rarity, so a named hero only lends his rarity to the line. An
            // entry with neither hero nor rarity counts as Rare.
            const CardRarity rarity =
                reward.card == CardID::None ? reward.rarity.value_or(CardRarity::Rare) : FindHero(reward.card).Rarity();
            int& most = cards[{rarity, reward.isFullCharacter}];
            most = std::max(most, reward.amount);
        } else {
            // Other rewards are neither merged nor multiplied by the draws: each entry gets its
            // own line.
            all.push_back(reward.AsRewardInfo());
        }
    }
    // With a second kind of card or currency in the list, some draws may go to it, so the totals
    // below become upper limits.
    const bool isOneKind = cards.size() + currencies.Count() == 1;
    for (const auto& [kind, each] : cards) {
        const std::string shards = std::to_string(draws * each);
        // A whole hero is counted by draws, not by the amount in the entry.
        if (kind.second) all.push_back(std::make_shared<FullCardRewardInfo>(kind.first, CardID::None, draws));
        else
            all.push_back(
                std::make_shared<CardRewardInfo>(kind.first, CardID::None, isOneKind ? shards : UpTo(shards)));
    }
    // Three draws from a range of 10 to 50 read as up to 150. Only a lone currency with one fixed
    // amount, say 50, is given as a plain 150.
    for (const auto& [currency, range] : currencies) {
        const std::string most = (range.most * draws).ToString();
        const bool isFixed = isOneKind && range.least == range.most;
        all.push_back(std::make_shared<CurrencyRewardInfo>(currency, isFixed ? most : UpTo(most)));
    }
}

ChestContents ChestContents::Of(const ChestConfig& chest) {
    ChestContents contents;
    for (const RepeatedDropList& drops : chest.dropsCollection) {
        if (drops.dropList)
            AddDraws(*drops.dropList, drops.repeatCount,
                     drops.dropList->IsRare() ? contents.sometimes : contents.always);
    }
    // A chest with drop lists is described by them alone, and its fixed contents below are not
    // read.
    if (chest.UsesDropCollection()) return contents;

    for (const ManagedCurrencyInfo& currency : chest.currencies)
        contents.always.push_back(std::make_shared<CurrencyRewardInfo>(currency));
    AddCards(chest.cards, contents.always);
    for (const RewardInfo& reward : chest.rewards) contents.always.push_back(reward.AsRewardInfo());
    if (chest.possibleReward) contents.sometimes.push_back(chest.possibleReward->AsRewardInfo());
    const auto* store = As<const StoreChestConfig>(&chest);
    // Possible currencies and cards are listed only for store chests that are free.
    if (!store || !store->isFree) return contents;
    for (const ManagedCurrencyInfo& currency : store->possibleCurrencies)
        contents.sometimes.push_back(std::make_shared<CurrencyRewardInfo>(currency));
    AddCards(store->possibleCards, contents.sometimes);
    return contents;
}

void ChestContentBubble::OnShow(ChestConfig& chest) {
    title->SetText(chest.Name());
    ChestContents contents = ChestContents::Of(chest);
    contents.always.insert(contents.always.end(), contents.sometimes.begin(), contents.sometimes.end());
    content->ShowAll(contents.always);
}

void ChestContentBubble::Describe(Fields& fields) { FIELDS(title, content); }

}  // namespace dawn
