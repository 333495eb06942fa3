#pragma once

#include <string>
#include <string_view>

#include "engine/content/Json.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/numbers/BigNumber.h"
#include "game/resources/Currency.h"

// Every change of a currency says where the amount comes from or goes to, and analytics hear of it:
//
//     price.Spend(CurrencySpendContext::HeroSkill(card.Id()));
//     price.Spend(CurrencySpendContext::Ignore());                // nobody needs to know
//
// A context is a value: the store that it is given to fills in a copy.
namespace dawn {

#define CHEST_TYPES(X)                                                                                              \
    X(Common, 0) X(Rare, 1) X(Epic, 2) X(Legendary, 3) X(TotemRare, 10) X(TotemEpic, 11) X(RogueliteBronze, 20)     \
    X(RogueliteSilver, 21) X(RogueliteGold, 22)
NAMED_ENUM(ChestType, int32_t, CHEST_TYPES)

// What stands for it in rewards. Raises an error for chests of the roguelite, which have none.
Currency ToCurrency(ChestType type);
constexpr bool IsTotem(ChestType type) { return type == ChestType::TotemRare || type == ChestType::TotemEpic; }

#define CHEST_SOURCES(X) X(store, 0) X(quest, 1) X(relocation, 2) X(offer, 3) X(ftue_event, 4) X(skin_event, 5)
NAMED_ENUM(ChestSource, int32_t, CHEST_SOURCES)

enum class MiniInventoryEventSpend { Event_Gamble, Event_Stars, Event_Skills };

// A text, or what an enumeration calls its value.
struct ContextName : std::string {
    ContextName(std::string text) : std::string(std::move(text)) {}
    ContextName(const char* text) : std::string(text) {}
    template <NamedEnum E>
    ContextName(E value) : std::string(NameOf(value)) {}
};

class CurrencyContext {
public:
    // What is not known to be from somewhere is not reported.
    CurrencyContext() = default;
    explicit CurrencyContext(std::string sourceOfSink) : sourceOfSink(std::move(sourceOfSink)) {}

    bool IsIgnored() const { return sourceOfSink.empty(); }
    const std::string& SourceOfSink() const { return sourceOfSink; }
    const std::string& CurrencyId() const { return currencyId; }
    // -1 for two billions and more.
    int Amount() const { return amount; }
    int BalanceAfter() const { return balanceAfter; }

    void SetCurrency(Currency currency) { currencyId = AnalyticsName(currency); }
    void SetCurrency(std::string id) { currencyId = std::move(id); }
    void SetAmount(BigNumber value) { amount = Reported(value); }
    void SetBalanceAfter(BigNumber value) { balanceAfter = Reported(value); }

    void AddParam(std::string_view name, Json value) { parameters.Set(name, std::move(value)); }
    // As text; "" where there is none.
    std::string GetParam(std::string_view name) const;
    // All as one text.
    std::string GetParameters() const;

private:
    static int Reported(BigNumber value);

    std::string currencyId, sourceOfSink;
    int amount = 0, balanceAfter = 0;
    Json parameters = Json::Object();
};

class CurrencyAddContext : public CurrencyContext {
public:
    using CurrencyContext::CurrencyContext;

    static CurrencyAddContext Ignore() { return {}; }
    static CurrencyAddContext Unknown();
    static CurrencyAddContext ChestOpening(ChestType type, ChestSource source);
    static CurrencyAddContext OfferPurchase(const ContextName& offer, const ContextName& source);
    static CurrencyAddContext QuestReward(const ContextName& quest);
    static CurrencyAddContext DrifterRelationship(const ContextName& drifter, int level);
    static CurrencyAddContext HeroSkillLevelUp(const ContextName& card, int skillLevel);
    static CurrencyAddContext StashVirodaReward(const ContextName& inappName, const ContextName& configName);
    static CurrencyAddContext BuyingInMiniInventory();
    static CurrencyAddContext BuyingInappInMiniInventory(const ContextName& inappName);
    static CurrencyAddContext SkinEventGamblingSlot();
    static CurrencyAddContext SkinEventGamblingChest();
    static CurrencyAddContext DailyQuestsReward();
    static CurrencyAddContext WeklyQuestsReward();
    static CurrencyAddContext Event7dQuestsReward() { return WeklyQuestsReward(); }
    static CurrencyAddContext BattlePassReward();
    static CurrencyAddContext GettingEndlessOffer();
    static CurrencyAddContext TruckUpgradeReward();
    static CurrencyAddContext ArenaShop();
    static CurrencyAddContext EventLeaderboard();
    static CurrencyAddContext RacingEvent();

    // Where a chest comes from that was given with this context.
    ChestSource GetChestSource() const;
};

class CurrencySpendContext : public CurrencyContext {
public:
    using CurrencyContext::CurrencyContext;

    static CurrencySpendContext Ignore() { return {}; }
    static CurrencySpendContext Unknown();
    static CurrencySpendContext ChestObtaining(ChestType type, ChestSource source, Currency currency);
    static CurrencySpendContext HeroLevelUpgrade(const ContextName& card, int level);
    static CurrencySpendContext BeforeHeroStarLevelUpgrade(const ContextName& card, int wheels, int fragments);
    static CurrencySpendContext HeroStarLevelUpgrade(const ContextName& card, int starLevel, bool isFragment);
    static CurrencySpendContext RaidSpeedUp();
    static CurrencySpendContext TroopsSpeedUp(const ContextName& troops);
    static CurrencySpendContext EventGambling(const ContextName& event);
    static CurrencySpendContext HeroSkill(const ContextName& card);
    static CurrencySpendContext SpeedUpConstruction();
    static CurrencySpendContext InventoryItem(Currency item);
    static CurrencySpendContext InventoryItem(Currency item, const ContextName& card);
    // For time skips, which are not kept in a store.
    static CurrencySpendContext InventoryItem(Currency timeSkip, int amount, int balanceAfter);
    static CurrencySpendContext Store(const ContextName& item, int amount = 1);
    static CurrencySpendContext ArenaShop(Currency currency);
    // Only what costs gems is reported.
    static CurrencySpendContext DrifterExchange(Currency price, Currency reward, const ContextName& drifter);
    static CurrencySpendContext MiniInventory(bool isBought);
    static CurrencySpendContext MiniInventoryFromEvent(MiniInventoryEventSpend type);
    static CurrencySpendContext MergeTwoStore();
    static CurrencySpendContext MergeTwoStorage();
    // 1 for a container, 2 for an exhausted one, else for a bubble.
    static CurrencySpendContext MergeTwoTimerSkip(int type);
    static CurrencySpendContext SkinEventGamblingReroll();
    static CurrencySpendContext SkinEventGamblingGame();
    static CurrencySpendContext BuyingEndlessOffer();
};

// An event with what the context says at that moment.
class CurrencyMessage : public IEverywhereAnalyticsMessage {
public:
    explicit CurrencyMessage(const CurrencyContext& context) : context(context) {}
    void FillInParameters(EventParameters& parameters) const override;

    const CurrencyContext context;
};
class CurrencyAddMessage : public CurrencyMessage {
public:
    using CurrencyMessage::CurrencyMessage;
    std::string Id() const override { return "game_currency_add"; }
};
class CurrencySpendMessage : public CurrencyMessage {
public:
    using CurrencyMessage::CurrencyMessage;
    std::string Id() const override { return "game_currency_spend"; }
};

// Stores call it. Who keeps amounts elsewhere calls it too, with everything set.
struct CurrencyLogger {
    static void Add(const CurrencyAddContext& context);
    static void Spend(const CurrencySpendContext& context);
};

}  // namespace dawn
