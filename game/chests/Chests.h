#pragma once

#include "framework/time/Timers.h"
#include "game/analytics/ReportMessages.h"
#include "game/chests/DropLists.h"

namespace dawn {

class Types;
class ChestConfig;
class SceneObject;

constexpr bool IsTotem(ChestType type) { return type == ChestType::TotemRare || type == ChestType::TotemEpic; }

#define CHEST_SOURCES(X) X(store, 0) X(quest, 1) X(relocation, 2) X(offer, 3) X(ftue_event, 4) X(skin_event, 5)
NAMED_ENUM(ChestSource, int32_t, CHEST_SOURCES)

// Tells from the context with which a chest was given where it comes from.
ChestSource GetChestSource(const CurrencyAddContext& context);

// What was in a chest, or in several.
struct ChestOpeningResult : Object {
    using Other = std::pair<std::shared_ptr<IReward>, std::shared_ptr<IRewardInfo>>;

    explicit ChestOpeningResult(const ChestConfig& config);

    Handle<const ChestConfig> config;
    CurrencyInstance currencies;
    std::vector<CardID> cards;      // one for each shard
    std::vector<CardID> fullCards;  // whole heroes
    std::vector<Other> rewards;
    std::vector<std::shared_ptr<const ChestOpeningResult>> additionalResults;  // of chests that were added to this one

    void Add(const std::shared_ptr<const ChestOpeningResult>& other);
    // As screens show it: cards, heroes, currencies, the rest. Cards of several chests come chest by chest unless they
    // are grouped.
    RewardInfos GetAllRewards(bool groupAllCards) const;

private:
    void AddCardsTo(RewardInfos& all) const;
};

// Luck is counted for each kind of chest.
struct ChestStatistic {
    ChestType type = ChestType::Common;
    int chestsOpened = 0;
    uint8_t badLuckStreak = 0;  // free ones since the last lucky one
    // One chest in each row of so many, called a sack, is lucky.
    int leftInSack = 0, luckyIndex = 0;
    void Save(SaveStream& s);
};

// What chests of a kind have in common.
class ChestRarityConfig : public Asset {
public:
    ChestType type = ChestType::Common;
    LocalizableText title;
    SpriteSource picture;
    void Describe(Fields& fields) override;
};

#define CARD_ROLL_TYPES(X) X(Selected, 0) X(RareRandom, 1) X(EpicRandom, 2)
NAMED_ENUM(CardRollType, int32_t, CARD_ROLL_TYPES)

// A shard in a chest.
struct CardInfo {
    CardRollType type = CardRollType::Selected;
    CardID card = CardID::None;

    CardID GetValue() const;
    CardRarity GetCardRarity() const;
    void Describe(Fields& fields);
};

// One thing that may be in a chest, and how many times it is there on average.
struct ChestDropRate {
    RewardInfo reward;
    float rate = 1;
};

class ChestConfig : public Asset, public IRewardItem {
public:
    Handle<ChestRarityConfig> rarity;
    std::vector<ManagedCurrencyInfo> currencies;
    std::vector<CardInfo> cards;
    std::vector<RewardInfo> rewards;
    int gemsCost = -1;  // where a popup sells it
    // One chest in each sack holds this as well.
    std::optional<RewardInfo> possibleReward;
    int sackAmount = 10;
    // When this has any drops, the chest holds nothing else.
    DropsCollection dropsCollection;

    ChestType Type() const { return rarity->type; }
    std::string Name() const { return rarity->title.Localize(); }
    // "totem_rare"; "" for those of the roguelite, which analytics don't count.
    std::string AnalyticsType() const;
    bool UsesDropCollection() const { return !dropsCollection.empty(); }

    // What the chest would give if it were opened now.
    std::vector<ChestDropRate> DropRates() const;
    // Draws what is in the chest, but grants nothing.
    std::shared_ptr<ChestOpeningResult> RollResult(ChestStatistic& statistic) const;

    dawn::RewardType RewardType() const override { return dawn::RewardType::Chest; }
    std::shared_ptr<IReward> CreateReward(int amount, bool silent) const override;
    std::shared_ptr<IRewardInfo> AsRewardInfo(int amount) const override;

    void Describe(Fields& fields) override;

protected:
    void OnLoaded() override;
    virtual void AddLuckyRewards(ChestOpeningResult& result, ChestStatistic& statistic) const {}
    virtual void AddLuckyRates(std::vector<ChestDropRate>& rates) const {}

private:
    void RollFixedContents(ChestOpeningResult& result, ChestStatistic& statistic) const;
};

// A chest that the store sells, or gives away now and then.
class StoreChestConfig : public ChestConfig {
public:
    bool isFree = false;
    // Says how many are left until the drop list's rule of that tag gives something.
    std::string remainingOpenForRewardTag;
    LocalizableText remainingOpenForRewardText;
    // One in so many free chests holds `possibleCurrencies` and `possibleCards` too.
    int amountToGetLucky = 0;
    std::vector<ManagedCurrencyInfo> possibleCurrencies;
    std::vector<CardInfo> possibleCards;

    bool IsNextLucky(int badLuckStreak) const { return badLuckStreak + 1 >= amountToGetLucky; }
    // "" where nothing is counted.
    std::string GetRemainingOpenForRewardText() const;

    void Describe(Fields& fields) override;

protected:
    void AddLuckyRewards(ChestOpeningResult& result, ChestStatistic& statistic) const override;
    void AddLuckyRates(std::vector<ChestDropRate>& rates) const override;
};

struct ChestPrices {
    Handle<ChestConfig> chest;
    std::vector<SingleCurrencyInstance> x1PriceList, x5PriceList;  // the player chooses one
    void Describe(Fields& fields);
};

struct ChestSettings : SettingsComponent {
    std::vector<Handle<ChestConfig>> chests;
    std::vector<ChestPrices> chestsStore;
    int adsCount = 1;                  // free chests for watching ads until the next one is free
    int freeChestCooldownInHours = 8;  // also of the rare totem chest

    // Finds the first chest of that type; none when there is none.
    ChestConfig* GetChest(ChestType type) const;
    StoreChestConfig* GetFreeChest() const;
    const ChestPrices* GetPrices(const ChestConfig& chest) const;
    void Describe(Fields& fields) override;
};

struct ChestsStatus : Component {
    Property<int> adsChestsAvailable;
    Property<std::shared_ptr<SimpleTimer>> freeChestTimer, totemChestTimer;  // none once it is over
    std::vector<ChestStatistic> statistics;

    ChestStatistic& GetStatistic(ChestType type);
    void Save(SaveStream& s) override;
};

// Opens chests. A service of the account.
//
//     std::string name = chests.AnalyticsName(chest);
//     auto result = chests.Open(chest, ChestSource::store);
//     Message::Publish(ChestObtainingAnalyticMessage(result, ChestObtainingContext::Store, name));
//     ChestResults::Get().Show(result);
class ChestMechanicController : public EntityController, public IRewardItemSubProvider {
public:
    void SetEntity(Entity& e) override;

    const ChestSettings& Settings() const { return *settings; }
    bool Get(Currency id, const IRewardItem*& item) override;

    // Grants what is in the chest. Whoever wants to change that first does it in the callback.
    std::shared_ptr<ChestOpeningResult> Open(const ChestConfig& chest, ChestSource source,
                                             Callback<void(ChestOpeningResult&)> onRewardRolled = {});
    // Takes the price. False, taking nothing, when the player has too little.
    bool TrySpend(const ChestConfig& chest, const SingleCurrencyInstance& price) const;
    std::optional<SingleCurrencyInstance> GetGemPrice(const ChestConfig& chest) const;

    // These tell of the totem chest if the type is that one, and else of the store's free chest.
    bool IsFreeAvailable(ChestType type) const;
    bool IsAdsAvailable(ChestType type) const;
    const Property<std::shared_ptr<SimpleTimer>>& ChestTimer(ChestType type) const;
    const Property<int>& AdsChestsAvailable() const { return status->adsChestsAvailable; }

    // Has to be asked before the chest is opened: the free one is called after the way in which it was got.
    std::string AnalyticsName(const ChestConfig& chest) const;

private:
    void UseCooldowns(const ChestConfig& chest);
    void StartCooldown(Property<std::shared_ptr<SimpleTimer>>& timer);
    static void Grant(const ChestOpeningResult& result, const CurrencyAddContext& context);

    const ChestSettings* settings = nullptr;
    ChestsStatus* status = nullptr;
};

// Opened chests wait here until the screen has shown them, one after the other.
class ChestResults {
public:
    static ChestResults& Get();  // of the running game

    void Show(std::shared_ptr<const ChestOpeningResult> result);
    // Opens the screen once more when it was closed before it had shown all.
    void ShowRest();
    // Hands the screen the next result to show; none when all were shown.
    std::shared_ptr<const ChestOpeningResult> TakeNext();

private:
    std::vector<std::shared_ptr<const ChestOpeningResult>> waiting;
    bool isOpening = false;
};

// ---- as a reward ----

class ChestReward : public IReward {
public:
    ChestReward(const ChestConfig& chest, int amount, bool silent) : chest(chest), amount(amount), silent(silent) {}

    Currency RewardId() const override { return ToCurrency(chest.Type()); }
    BigNumber RewardAmount() const override { return amount; }
    void Modify(float factor) override { amount = RoundToInt(static_cast<float>(amount) * factor); }
    void Claim(CurrencyAddContext context = {}) override;
    void OnAfterClaimed(SceneObject* sender = nullptr) override;
    const IRewardItem* Item() const override { return &chest; }
    // What was in the chests, once they are claimed.
    const std::vector<std::shared_ptr<const ChestOpeningResult>>& Results() const { return results; }

private:
    const ChestConfig& chest;
    int amount;
    const bool silent;
    std::vector<std::shared_ptr<const ChestOpeningResult>> results;  // of the last claim
};

class ChestRewardInfo : public IRewardInfo {
public:
    ChestRewardInfo(const ChestConfig& config, std::string amount) : config(&config), amount(std::move(amount)) {}
    const Handle<const ChestConfig> config;

    SpriteSource Icon() const override { return config ? config->rarity->picture : SpriteSource(); }
    std::string Name() const override { return config ? config->Name() : ""; }
    std::string Amount() const override { return amount; }
    bool operator==(const ChestRewardInfo& other) const { return config == other.config && amount == other.amount; }

private:
    const std::string amount;
};

#define CHEST_OBTAINING_CONTEXTS(X) X(Store, 0) X(Offer, 1) X(Quest, 2) X(FtueEvent, 3)
NAMED_ENUM(ChestObtainingContext, int32_t, CHEST_OBTAINING_CONTEXTS)
struct ChestObtainingAnalyticMessage : AnalyticsEvent, IGameReportMessage {
    ChestObtainingAnalyticMessage(const std::shared_ptr<const ChestOpeningResult>& result, ChestObtainingContext source,
                                  const std::string& chestType);
    const std::shared_ptr<const ChestOpeningResult> result;
    const ChestObtainingContext source;
    std::string ReportId() const override { return "chest_open"; }
    std::string ReportContext() const override;
};

void RegisterChests(Types& types);

}  // namespace dawn
