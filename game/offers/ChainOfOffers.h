#pragma once

#include "framework/entities/EntityController.h"
#include "framework/time/Timers.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/modes/EventsMode.h"
#include "game/offers/OfferScreenIds.h"
#include "game/offers/Offers.h"
#include "game/purchases/PurchaseConfigs.h"

// Packs that are bought one after the other: for money, for a currency, for a video, or for nothing. The next one opens
// when the one before it was taken.
namespace dawn {

// ---- what something costs ----

class PriceImplementation : public Object {
public:
    virtual std::string GetNameForAnalytics() const = 0;
    virtual int GetAmountForAnalytics() const { return 0; }
};
struct InAppPrice : PriceImplementation {
    Handle<ChainOfOffersPurchaseConfig> purchaseConfig;
    std::string GetNameForAnalytics() const override { return "real_money"; }
    void Describe(Fields& fields) override { FIELD(purchaseConfig, Required()); }
};
struct CurrencyPrice : PriceImplementation {
    SingleCurrencyInstance price;
    std::string GetNameForAnalytics() const override { return NameOf(price.type); }
    int GetAmountForAnalytics() const override { return price.type == Currency::Gems ? price.amount.AsInt() : 0; }
    void Describe(Fields& fields) override { price.Describe(fields); }
};
struct AdPrice : PriceImplementation {
    std::string GetNameForAnalytics() const override { return "ads"; }
};
struct FreePrice : PriceImplementation {
    std::string GetNameForAnalytics() const override { return "free"; }
};

// Gives what was paid for, and tells analytics. Nothing is taken here.
void GiveBought(const std::vector<RewardInfo>& rewards, const PriceImplementation& price);

// ---- chains ----

struct ChainOfOffersRewardConfig {
    bool additionalReward = false;  // the block counts for the chain's own reward
    std::vector<RewardInfo> rewards;
    std::shared_ptr<PriceImplementation> price;
    void Describe(Fields& fields);
};

class ChainOfOffersConfig : public Asset {
public:
    LocalizableText title, subTitle;
    UiElementType popup = Screens::ChainOfOffersPopup;  // a ChainOfOffersPopup
    bool enableAdditionalReward = false;
    RewardInfo additionalReward;  // comes once all blocks that count for it are bought
    std::vector<ChainOfOffersRewardConfig> rewards;
    ComplexTrigger triggers;
    std::shared_ptr<OfferCompletion> completion;

    int NumberOfAdditionalRewards() const;
    void Describe(Fields& fields) override;
};

// Only one of these chains runs at a time.
class ChainOfOffersConfigContainer : public Asset {
public:
    std::vector<Handle<ChainOfOffersConfig>> configs;
    void Describe(Fields& fields) override { FIELDS(configs); }
};
struct ChainOfOffersSettings : SettingsComponent {
    Handle<ChainOfOffersConfigContainer> configsContainer;
    std::vector<Handle<ChainOfOffersConfigContainer>> additionalContainers;
    void Describe(Fields& fields) override;
};

struct ChainOfferStatus {
    int ID = 0;
    int currentBlockIndex = 0, additionalRewardProgress = 0;
    std::shared_ptr<SimpleTimer> timer;
    bool started = false;
    Property<bool> finished{false};
    bool shown = false;
    DateTime finishTime;
    bool purchased = false;

    void Reset();
    void Save(SaveStream& s);
};
struct ChainOfOffersStatus : Component {
    OrderedMap<int, std::shared_ptr<ChainOfferStatus>> offers;
    ChainOfferStatus& GetOfferStatus(const Asset& config);
    void Save(SaveStream& s) override;
};

class ChainOfferScope;

class ChainOfferInstance : public std::enable_shared_from_this<ChainOfferInstance> {
public:
    ChainOfferInstance(ChainOfferScope& scope, const ChainOfOffersConfig& config, ChainOfferStatus& status)
        : scope(scope), config(config), status(status) {}

    const ChainOfOffersConfig& Config() const { return config; }
    int CurrentBlockIndex() const { return status.currentBlockIndex; }
    int AdditionalRewardProgress() const { return status.additionalRewardProgress; }
    const std::shared_ptr<SimpleTimer>& Timer() const { return status.timer; }
    bool EverShown() const { return status.shown; }
    void OnShownFirstTime() { status.shown = true; }
    bool IsActive() const { return status.started && !status.finished; }
    DateTime FinishTime() const { return status.finishTime; }
    // Tells the index of the next block, when one was bought.
    Stream<int> OnBuyBlock() const { return bought.Stream(); }
    Stream<Unit> OnFinished() const { return finished.Stream(); }

    void Load();
    void Unload() { loaded.End(); }
    // Lets the chain wait for its trigger again.
    void Reset();
    bool TryStart();
    // Gives the current block, which is paid for.
    bool TryBuy();
    // The chain's own reward, if the block that was just bought has brought it. It is the player's already, and whoever
    // takes it announces it, and then shows it by OnAfterClaimed.
    std::shared_ptr<IReward> TakeGift() { return std::exchange(gift, nullptr); }

private:
    // Who pays money for a block gets that block, however late the payment comes.
    struct Sale : ITryBuy {
        Sale(ChainOfferInstance& chain, int block) : chain(chain), block(block) {}
        bool TryBuy() override;
        ChainOfferInstance& chain;
        const int block;
    };
    void PayFreeBlocks();
    void Finish(bool expired);

    ChainOfferScope& scope;
    const ChainOfOffersConfig& config;
    ChainOfferStatus& status;
    Subject<int> bought;
    Subject<Unit> finished;
    std::vector<std::shared_ptr<Sale>> sales;
    std::shared_ptr<IReward> gift;
    Lifetime loaded;
};

class ChainOfferScope {
public:
    ChainOfferScope(const ChainOfOffersConfigContainer& container, ChainOfOffersStatus& status);
    const std::string& ID() const { return container.Name(); }
    Property<std::shared_ptr<ChainOfferInstance>> activeOffer;
    const std::vector<std::shared_ptr<ChainOfferInstance>>& Instances() const { return instances; }
    void Load();
    void Unload();

private:
    const ChainOfOffersConfigContainer& container;
    std::vector<std::shared_ptr<ChainOfferInstance>> instances;
};

// The chains of the cities, or of an event. Those of the place where the player is are found as a service.
class ChainOfOffersController : public EntityController, public IEventPart {
public:
    static ChainOfOffersController* Current() { return ServicesRegistry::Get<ChainOfOffersController>(); }

    ChainOfferScope* MainOfferScope() const { return scopes.empty() ? nullptr : scopes[0].get(); }
    ChainOfferScope* GetChainOfferScope(const std::string& id) const;  // none where there is no such chain
    // Forgets how far the player got with that chain.
    void Reset(const ChainOfOffersConfig& config);
    void Purge();

    void SetEntity(Entity& e) override;
    void BeforeLoad(Lifetime& whileLoaded) override { ServicesRegistry::Register(whileLoaded, *this); }
    void Load() override;
    void Unload() override;
    void OnEventFinished() override { Purge(); }
    void Disable() override { Unload(); }

private:
    const ChainOfOffersSettings* settings = nullptr;
    ChainOfOffersStatus* status = nullptr;
    std::vector<std::unique_ptr<ChainOfferScope>> scopes;  // the main one first
};

struct ChainOfferOpenMessage : AnalyticsEvent {
    ChainOfferOpenMessage(const std::string& id, int step, const std::string& place)
        : AnalyticsEvent("chain_offer_open", {{"id", id}, {"step", step}, {"open_trigger", place}}) {}
};
struct ChainOfferBoughtMessage : AnalyticsEvent {
    ChainOfferBoughtMessage(const std::string& id, int step, const PriceImplementation& price)
        : AnalyticsEvent("chain_offer_bought", {{"id", id},
                                                {"step", step},
                                                {"resource_spent", price.GetNameForAnalytics()},
                                                {"amount", price.GetAmountForAnalytics()}}) {}
};

void RegisterChains(Types& types);

}  // namespace dawn
