#include "game/resources/CurrencyContext.h"

#include "engine/base/Errors.h"
#include "engine/text/Text.h"
#include "framework/core/MessageService.h"

namespace dawn {

namespace {

using Parameters = std::initializer_list<std::pair<const char*, Json>>;

template <class Context>
Context Make(const char* source, Parameters parameters = {}) {
    Context context{std::string(source)};
    for (const auto& [name, value] : parameters) context.AddParam(name, value);
    return context;
}
CurrencyAddContext From(const char* source, Parameters parameters = {}) {
    return Make<CurrencyAddContext>(source, parameters);
}
CurrencySpendContext For(const char* sink, Parameters parameters = {}) {
    return Make<CurrencySpendContext>(sink, parameters);
}
CurrencySpendContext For(const char* sink, Currency currency, Parameters parameters = {}) {
    CurrencySpendContext context = For(sink, parameters);
    context.SetCurrency(currency);
    return context;
}

std::string Lower(const ContextName& name) { return ToLower(name); }

}  // namespace

Currency ToCurrency(ChestType type) {
    switch (type) {
        case ChestType::Common: return Currency::ChestCommon;
        case ChestType::Rare: return Currency::ChestRare;
        case ChestType::Epic: return Currency::ChestEpic;
        case ChestType::Legendary: return Currency::ChestLegendary;
        case ChestType::TotemRare: return Currency::ChestTotemsRare;
        case ChestType::TotemEpic: return Currency::ChestTotemsEpic;
        default: throw ArgumentOutOfRange("chestType");
    }
}

int CurrencyContext::Reported(BigNumber value) { return value < BigNumber::MaxInt ? value.AsInt() : -1; }

std::string CurrencyContext::GetParam(std::string_view name) const {
    const Json& value = parameters[name];
    if (value.IsNull()) return "";
    return value.GetKind() == Json::Kind::Text ? value.AsText() : value.Write();
}

std::string CurrencyContext::GetParameters() const {
    return parameters.Count() > 0 ? parameters.Write(JsonLayout::Indented) : "";
}

// ---- sources ----

CurrencyAddContext CurrencyAddContext::Unknown() { return From("unknown"); }
CurrencyAddContext CurrencyAddContext::ChestOpening(ChestType type, ChestSource source) {
    return From("chest_obtaining", {{"chest_type", Lower(type)}, {"source", Lower(source)}});
}
CurrencyAddContext CurrencyAddContext::OfferPurchase(const ContextName& offer, const ContextName& source) {
    return From("buying_offer", {{"offer", offer}, {"source", source}});
}
CurrencyAddContext CurrencyAddContext::QuestReward(const ContextName& quest) {
    return From("quest_reward", {{"quest", quest}});
}
CurrencyAddContext CurrencyAddContext::DrifterRelationship(const ContextName& drifter, int level) {
    return From("level_up_wanderer", {{"wanderer_name", drifter}, {"level", level}});
}
CurrencyAddContext CurrencyAddContext::HeroSkillLevelUp(const ContextName& card, int skillLevel) {
    return From("hero_level_up_skill", {{"hero", card}, {"level", skillLevel}});
}
CurrencyAddContext CurrencyAddContext::StashVirodaReward(const ContextName& inappName, const ContextName& configName) {
    return From("buying_piggy_stash", {{"inapp_name", inappName}, {"config_name", configName}});
}
CurrencyAddContext CurrencyAddContext::BuyingInMiniInventory() { return From("buying_in_mini_inventory"); }
CurrencyAddContext CurrencyAddContext::BuyingInappInMiniInventory(const ContextName& inappName) {
    return From("buying_inapp_in_mini_inventory", {{"inapp_name", inappName}});
}
CurrencyAddContext CurrencyAddContext::SkinEventGamblingSlot() { return From("skinable_event_gamble_game"); }
CurrencyAddContext CurrencyAddContext::SkinEventGamblingChest() { return From("skinable_event_chest"); }
CurrencyAddContext CurrencyAddContext::DailyQuestsReward() { return From("daily_quest_rewards"); }
CurrencyAddContext CurrencyAddContext::WeklyQuestsReward() { return From("weekly_quest_rewards"); }
CurrencyAddContext CurrencyAddContext::BattlePassReward() { return From("battlepass_rewards"); }
CurrencyAddContext CurrencyAddContext::GettingEndlessOffer() { return From("getting_chain_offer"); }
CurrencyAddContext CurrencyAddContext::TruckUpgradeReward() { return From("prometheus_upgrade"); }
CurrencyAddContext CurrencyAddContext::ArenaShop() { return From("arena_shop"); }
CurrencyAddContext CurrencyAddContext::EventLeaderboard() { return From("lte_leaderboard"); }
CurrencyAddContext CurrencyAddContext::RacingEvent() { return From("racing_reward"); }

ChestSource CurrencyAddContext::GetChestSource() const {
    if (SourceOfSink() == "quest_reward") return ChestSource::quest;
    if (SourceOfSink() == "buying_offer") return ChestSource::offer;
    if (SourceOfSink() == "skinable_event_chest") return ChestSource::skin_event;
    return ParseEnum<ChestSource>(GetParam("source")).value_or(ChestSource::quest);
}

// ---- sinks ----

CurrencySpendContext CurrencySpendContext::Unknown() { return For("unknown"); }
CurrencySpendContext CurrencySpendContext::ChestObtaining(ChestType type, ChestSource source, Currency currency) {
    return For(IsTotem(type) ? "buy_totem_chest_store" : "chest_obtaining", currency,
               {{"chest_type", Lower(type)}, {"source", Lower(source)}});
}
CurrencySpendContext CurrencySpendContext::HeroLevelUpgrade(const ContextName& card, int level) {
    return For("hero_level_upgrade", {{"hero", card}, {"level", level}});
}
CurrencySpendContext CurrencySpendContext::BeforeHeroStarLevelUpgrade(const ContextName& card, int wheels,
                                                                      int fragments) {
    return For("buying_before_hero_star_upgrade", Currency::Gems,
               {{"hero", card}, {"ruli", wheels}, {"hero_fragment", fragments}});
}
CurrencySpendContext CurrencySpendContext::HeroStarLevelUpgrade(const ContextName& card, int starLevel,
                                                                bool isFragment) {
    CurrencySpendContext context = For("hero_star_upgrade", {{"hero", card}, {"star_level", starLevel}});
    if (isFragment) context.SetCurrency("hero_fragment");
    return context;
}
CurrencySpendContext CurrencySpendContext::RaidSpeedUp() { return For("raid_speed_up"); }
CurrencySpendContext CurrencySpendContext::TroopsSpeedUp(const ContextName& troops) {
    return For("troops_speed_up", {{"troops", troops}});
}
CurrencySpendContext CurrencySpendContext::EventGambling(const ContextName& event) {
    return For("event_gambling", {{"event_id", Lower(event)}});
}
CurrencySpendContext CurrencySpendContext::HeroSkill(const ContextName& card) {
    return For("hero_skill", {{"hero", card}});
}
CurrencySpendContext CurrencySpendContext::SpeedUpConstruction() { return For("speedup_building"); }
CurrencySpendContext CurrencySpendContext::InventoryItem(Currency item) {
    return For("inventory", item, {{"item", NameOf(item)}});
}
CurrencySpendContext CurrencySpendContext::InventoryItem(Currency item, const ContextName& card) {
    return For("inventory", item, {{"hero", card}});
}
CurrencySpendContext CurrencySpendContext::InventoryItem(Currency timeSkip, int amount, int balanceAfter) {
    CurrencySpendContext context = For("inventory", timeSkip, {{"item", AnalyticsName(timeSkip)}});
    context.SetAmount(amount);
    context.SetBalanceAfter(balanceAfter);
    return context;
}
CurrencySpendContext CurrencySpendContext::Store(const ContextName& item, int amount) {
    return For("buying_in_store", {{"item", item}, {"amount", amount}});
}
CurrencySpendContext CurrencySpendContext::ArenaShop(Currency currency) { return For("arena_shop", currency); }
CurrencySpendContext CurrencySpendContext::DrifterExchange(Currency price, Currency reward,
                                                           const ContextName& drifter) {
    if (price != Currency::Gems) return Ignore();
    return For("wanderer_exchange", {{"wanderer_name", drifter}, {"exchange_item", AnalyticsName(reward)}});
}
CurrencySpendContext CurrencySpendContext::MiniInventory(bool isBought) {
    return For("mini_inventory", {{"is_bought", isBought ? "True" : "False"}});
}
CurrencySpendContext CurrencySpendContext::MiniInventoryFromEvent(MiniInventoryEventSpend type) {
    switch (type) {
        case MiniInventoryEventSpend::Event_Gamble: return For("mini_store_gamble");
        case MiniInventoryEventSpend::Event_Stars: return For("mini_store_stars");
        case MiniInventoryEventSpend::Event_Skills: return For("mini_store_skills");
    }
    throw ArgumentOutOfRange("type");
}
CurrencySpendContext CurrencySpendContext::MergeTwoStore() { return For("merge_store"); }
CurrencySpendContext CurrencySpendContext::MergeTwoStorage() { return For("merge_vault"); }
CurrencySpendContext CurrencySpendContext::MergeTwoTimerSkip(int type) {
    return For(type == 1 ? "merge_container_skip" : type == 2 ? "merge_exhaust" : "merge_bubble");
}
CurrencySpendContext CurrencySpendContext::SkinEventGamblingReroll() { return For("skinable_event_reset_gamble_game"); }
CurrencySpendContext CurrencySpendContext::SkinEventGamblingGame() { return For("skinable_event_spin_gamble_game"); }
CurrencySpendContext CurrencySpendContext::BuyingEndlessOffer() { return For("buying_chain_offer"); }

// ---- reports ----

void CurrencyMessage::FillInParameters(EventParameters& parameters) const {
    parameters.Add("currency_type", context.CurrencyId());
    parameters.Add("amount", context.Amount());
    parameters.Add("current_balance", context.BalanceAfter());
    parameters.Add("source_or_sink", context.SourceOfSink());
    parameters.Add("additional_params", context.GetParameters());
}

void CurrencyLogger::Add(const CurrencyAddContext& context) {
    if (!context.IsIgnored() && !context.CurrencyId().empty()) Message::Publish(CurrencyAddMessage(context));
}
void CurrencyLogger::Spend(const CurrencySpendContext& context) {
    if (!context.IsIgnored() && !context.CurrencyId().empty()) Message::Publish(CurrencySpendMessage(context));
}

}  // namespace dawn
