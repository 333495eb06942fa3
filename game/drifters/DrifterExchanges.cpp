/*
 * Carries out the trades and presents of drifters. Settings create an exchange for one drifter;
 * RollRewards then draws what he offers, and TryExchange or Claim hands it over. A successful deal
 * ends in DrifterExchange::Complete, which counts it and tells the rest of the game. An option
 * gives its reward away once and refuses until the next roll, so RollRewards has to come before a
 * trade. The reward types near the end work out their amounts at the moment of the roll, several
 * of them from the state of the city.
 */
#include "game/drifters/DrifterExchanges.h"

#include <algorithm>

#include "engine/random/Picks.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/MainModule.h"
#include "game/modules/Places.h"
#include "game/modules/ProductionModule.h"
#include "game/modules/StorageModules.h"

namespace dawn {

// ---- one option ----

void ExchangeOption::Offer(SingleCurrencyInstance newPrice, const dawn::RewardInfo& newReward) {
    price = std::move(newPrice);
    offered = newReward;
    // This and the doubled amount stay when TryExchange takes `reward` away, so the offer can
    // still be described after the trade.
    rewardInfo = newReward.AsRewardInfo();
    reward = newReward.CreateReward();
    doubleRewardAmount = reward->RewardAmount() * 2;
}

void ExchangeOption::OfferNothing() {
    price = {};
    rewardInfo = nullptr;
    reward = nullptr;
    doubleRewardAmount = 0;
}

std::shared_ptr<IRewardInfo> ExchangeOption::RewardInfo() const {
    // A currency is described anew on each call, anything else by the object made in Offer.
    // OfferNothing leaves `offered` as it was, so `rewardInfo` has to be checked as well.
    return offered.IsCurrency() && rewardInfo ? offered.AsRewardInfo() : rewardInfo;
}

Gain ExchangeOption::DoublingBrings() const {
    if (!reward) return Gain::Nothing("{gain.over}");
    const ICurrencyData* store = As<ResourceReward>(reward.get()) ? Data(reward->RewardId()) : nullptr;
    if (!store) return {};
    // Compares what the store can take of two rewards and of one. With a reward of 100 and room
    // for 150, doubling adds 150 - 100 = 50, and 50 * 100 > 100 makes it worthwhile. With room for
    // 101 it adds 1, and 100 > 100 fails: the gain has to be more than one percent of the reward.
    const BigNumber once = reward->RewardAmount(), more = store->CanBeAdded(once * 2) - store->CanBeAdded(once);
    return more * 100 > once ? Gain() : Gain::Nothing("{gain.full}");
}

// Only what costs gems is reported.
static CurrencySpendContext Reason(Currency price, Currency reward, DrifterId drifter) {
    if (price != Currency::Gems) return CurrencySpendContext::Ignore();
    return CurrencySpendContext("wanderer_exchange",
                                {{"wanderer_name", NameOf(drifter)}, {"exchange_item", AnalyticsName(reward)}});
}

std::shared_ptr<IReward> ExchangeOption::TryExchange(DrifterId drifter, bool isFree, bool isDoubled) {
    if (!reward) return nullptr;
    // Whether the reward brings anything is settled before the price is spent, so a refusal costs
    // nothing. A free exchange skips both steps.
    if (!isFree && !Brings().OrSayWhyNot()) return nullptr;
    if (!isFree && !price.TrySpend(Reason(price.type, reward->RewardId(), drifter))) return nullptr;
    // Taken out before it is claimed, so that another call finds no reward and can't give it
    // twice.
    const auto given = std::exchange(reward, nullptr);
    if (isDoubled) given->Modify(2);
    given->Claim();
    return given;
}

// ---- what may come ----

DrifterRewardTipData DrifterRewardTipData::FromRewardInfo(const RewardInfo& reward, float chance) {
    const std::shared_ptr<IRewardInfo> info = reward.AsRewardInfo();
    return {info, info->Icon(), info->Amount(), chance};
}

// The skin stays where it is: it belongs to the city or to the content.
DrifterRewardTipData DrifterRewardTipData::Of(const IResourceSkin* skin, std::string title, float chance) {
    // A shared pointer with an empty owner neither counts nor deletes what it points to. The skin
    // therefore has to outlive the tip.
    const std::shared_ptr<const IResourceSkin> notOwned(std::shared_ptr<void>(), skin);
    return {notOwned, skin ? skin->Icon() : SpriteSource(), std::move(title), chance};
}

// ---- any exchange ----

bool DrifterExchange::Complete(const std::shared_ptr<IReward>& reward) {
    // No reward means that the trade didn't take place: it isn't counted for the friendship, and
    // no message goes out.
    if (!reward) return false;
    const auto friendship = drifter.Relationship().IncreaseExchanges();
    drifter.OnExchangeCompleted();
    Message::Publish(DrifterExchangeMessage{&drifter, reward, friendship});
    return true;
}

bool TradeDrifterExchange::TryExchange(int optionIndex, bool isDoubled) {
    const auto options = ExchangeOptions();
    if (!isAvailable || optionIndex < 0 || optionIndex >= static_cast<int>(options.size())) return false;
    const auto reward = options[static_cast<size_t>(optionIndex)]->TryExchange(drifter.Id(), false, isDoubled);
    // One trade closes the whole exchange, so only one of a merchant's options can be had. A
    // failed attempt leaves it open.
    if (reward) isAvailable = false;
    return Complete(reward);
}

// Nobody sells what the generator's next level waits for.
static bool IsSavedUp(const SingleCurrencyInstance& price) {
    const auto* generator = MainModuleController::Current();
    const ICurrencyData* store = Data(price.type);
    // Where there is no generator, no store for the currency, or no construction that can start,
    // nothing is held back.
    if (!generator || !store || generator->IsMaxLevel() || !generator->CanStartConstruction(false)) return false;
    const CurrencyInstance next = generator->ConstructionCost();
    return std::ranges::any_of(next.Currencies(), [&](const auto& part) {
        // Example: the next level costs 500 and the drifter asks 80 of the same currency. With 560
        // in store, 560 < 580, so it is saved up; with 580 the trade may go ahead.
        return part->type == price.type && store->Amount() < part->amount + price.amount;
    });
}

bool TradeDrifterExchange::AutoExchange() {
    const auto options = ExchangeOptions();
    for (int i = 0; i < static_cast<int>(options.size()); ++i) {
        // The order of the options decides: the first that spares the savings and goes through is
        // taken, and the rest aren't tried.
        if (!IsSavedUp(options[static_cast<size_t>(i)]->Price()) && TryExchange(i, false)) return true;
    }
    return false;
}

// ---- out of a bag ----

SackOption::SackOption(const std::vector<std::shared_ptr<ExchangerReward>>& rewards,
                       Callback<SingleCurrencyInstance()> price)
    : rewards(rewards), getPrice(std::move(price)) {
    std::vector<int> weights;
    // The weights keep the order of the rewards, so that a rolled index finds its reward in
    // Resolve.
    for (const auto& reward : rewards) weights.push_back(reward->weight);
    sack = Sack::FromMaxes(weights);
}

void SackOption::Resolve() {
    const int rolled = sack.Roll();
    if (rolled < 0) OfferNothing();
    else Offer(getPrice(), rewards[static_cast<size_t>(rolled)]->CreateReward());
}

std::vector<DrifterRewardTipData> SackOption::RewardTips() const {
    float total = 0;
    for (const auto& reward : rewards) total += static_cast<float>(reward->weight);
    std::vector<DrifterRewardTipData> tips;
    for (const auto& reward : rewards) {
        tips.push_back(reward->GetRewardTipData(DrifterMechanic::Get()->UiConfig()));
        // The share in all weights: with weights 1 and 3, the chances are 0.25 and 0.75. This
        // replaces whatever chance the reward itself has put in the tip.
        tips.back().chance = static_cast<float>(reward->weight) / total;
    }
    return tips;
}

bool SackOption::IsWorthIt() const {
    // One reward that brings nothing is enough to spoil the bag, because the roll could hit it.
    return std::ranges::none_of(rewards, [](const auto& reward) { return reward->Brings().IsNothing(); });
}

namespace {

// One option for the exchanger, two for the merchant.
class SackDrifterExchange : public TradeDrifterExchange {
public:
    SackDrifterExchange(DrifterController& drifter, std::vector<std::shared_ptr<SackOption>> options)
        : TradeDrifterExchange(drifter), options(std::move(options)) {}

    // With a single option the player has no choice, so it has to be worth it. With two, the
    // drifter comes in any case. There has to be at least one option.
    bool Prepare() override { return options.size() > 1 || options[0]->IsWorthIt(); }
    void RollRewards() override {
        for (const auto& option : options) option->Resolve();
        isAvailable = true;
    }
    std::vector<std::shared_ptr<ExchangeOption>> ExchangeOptions() const override {
        // The vector is new, but the options in it are the same objects, so a trade made through
        // it changes the ones held here.
        return {options.begin(), options.end()};
    }
    std::vector<DrifterRewardSetData> RewardsData() const override {
        const DriftersUiConfig& config = DrifterMechanic::Get()->UiConfig();
        std::vector<DrifterRewardSetData> sets;
        for (const auto& option : options) {
            const LocalizableText& title = sets.empty() ? config.exchangerRewardsTitle : config.exchangerRewardsTitle2;
            sets.push_back({{}, title.Localize(), option->RewardTips()});
        }
        return sets;
    }

private:
    const std::vector<std::shared_ptr<SackOption>> options;
};

}  // namespace

void MerchantOptionInfo::Describe(Fields& fields) {
    FIELD(rewards, AtLeast(1));
    FIELD(priceProgression, Required());
    FIELDS(isByTank);
}

SingleCurrencyInstance MerchantOptionInfo::Price(Currency currency, int priceLevel) const {
    const BigNumber price = priceProgression->Get(priceLevel);
    const auto* tank = isByTank ? ISupplyReceiver::GetSupplyReceiver(SupplyId::Water) : nullptr;
    // The progression's number serves both as thousandths of the water tank and as the least
    // price, whatever the currency. Example: for 50, a tank of 10000 gives 10000 * 50 / 1000 =
    // 500; a tank of 400 gives 20, so the price stays 50.
    return {currency, tank ? std::max(WholePieces(tank->Cap() * price / 1000), price) : price};
}

std::shared_ptr<DrifterExchange> ExchangerDrifterSettings::CreateExchange(DrifterController& drifter) const {
    // The callback lives as long as the option and refers to these settings and the drifter, so
    // both have to outlive the exchange.
    auto price = [this, &drifter] {
        return option.Price(priceCurrency, PriceLevel(drifter.Relationship().CurrentLevelIndex()));
    };
    return std::make_shared<SackDrifterExchange>(drifter,
                                                 std::vector{std::make_shared<SackOption>(option.rewards, price)});
}

void ExchangerDrifterSettings::Describe(Fields& fields) {
    DrifterExchangeSettings::Describe(fields);
    FIELDS(priceCurrency);
    // The option's fields are read directly among the drifter's own, not nested under a name.
    option.Describe(fields);
}

std::shared_ptr<DrifterExchange> MerchantDrifterSettings::CreateExchange(DrifterController& drifter) const {
    std::vector<std::shared_ptr<SackOption>> made;
    for (const MerchantOptionInfo& option : options) {
        // `option` is a reference into the settings' own list, not a copy. That list mustn't
        // change while the exchange is in use.
        made.push_back(std::make_shared<SackOption>(option.rewards, [this, &option, &drifter] {
            return option.Price(currency, PriceLevel(drifter.Relationship().CurrentLevelIndex()));
        }));
    }
    return std::make_shared<SackDrifterExchange>(drifter, std::move(made));
}

void MerchantDrifterSettings::Describe(Fields& fields) {
    DrifterExchangeSettings::Describe(fields);
    FIELDS(currency);
    FIELD(options, Between(Choices, Choices));
}

// ---- a present ----

std::shared_ptr<DrifterExchange> FreeExchangerDrifterSettings::CreateExchange(DrifterController& drifter) const {
    return std::make_shared<FreeDrifterExchange>(drifter, *this);
}

void FreeExchangerDrifterSettings::Describe(Fields& fields) {
    DrifterExchangeSettings::Describe(fields);
    FIELDS(reward);
}

void FreeDrifterExchange::RollRewards() {
    rewardInfo = settings.reward.AsRewardInfo();
    reward = settings.reward.CreateReward();
}

bool FreeDrifterExchange::Claim() {
    // Emptied first, so that a second claim finds nothing; Complete then gives false.
    const auto given = std::exchange(reward, nullptr);
    if (given) given->Claim();
    return Complete(given);
}

// ---- what comes out of bags. Only content names these ----

namespace {

std::string MinutesText(int minutes) { return UIHelper::FormatWeightedTime(TimeSpan::FromMinutes(minutes)); }

RewardInfo AtLeastThat(Currency currency, BigNumber amount, int least) {
    // Raises a small amount to the least one: 30 with a least of 50 becomes 50.
    return RewardInfo::AbsoluteResource(currency, std::max<BigNumber>(amount, least), true);
}

// Some minutes of what one of the city's halls makes.
struct RandomProductionResource : ExchangerReward {
    int yMinutes = 1, minAbsoluteAmount = 0;
    float lastThreeWeight = 1, otherWeight = 0.2f;

    RewardInfo CreateReward() const override {
        std::vector<Currency> made;
        for (ModuleController* module : ICenter::Current()->Modules()) {
            const auto* hall = As<ProductionModuleController>(module);
            // Only halls that are built count, and those for water and oil are left out.
            if (hall && hall->IsBuilt() && !IsWaterOrOil(hall->ProductionCurrency()))
                made.push_back(hall->ProductionCurrency());
        }
        // A city without such a hall still gives something definite: the least amount of a fixed
        // resource.
        if (made.empty()) return AtLeastThat(Currency::CenterResource1, 0, minAbsoluteAmount);
        std::vector<float> weights(made.size(), otherWeight);
        // The last three in the order of the modules get their own weight. With five halls and the
        // default weights that makes 0.2, 0.2, 1, 1, 1, so each of the last three has 1 / 3.4,
        // about 29%. With fewer than three halls, the minimum keeps the range inside the vector.
        std::fill(weights.end() - std::min<std::ptrdiff_t>(3, std::ssize(weights)), weights.end(), lastThreeWeight);
        // A negative index, when nothing could be drawn, falls back to the first hall.
        const Currency drawn = made[static_cast<size_t>(std::max(RandomIndexByWeight(weights, DriftersLuck()), 0))];
        // The income is multiplied by seconds: at 5 and 2 minutes this gives 5 * 120 = 600.
        return AtLeastThat(drawn, Income(drawn).maxIncome * (yMinutes * 60), minAbsoluteAmount);
    }
    DrifterRewardTipData GetRewardTipData(const DriftersUiConfig& config) const override {
        return DrifterRewardTipData::Of(config.randomProductionResource.Get(), MinutesText(yMinutes));
    }
    void Describe(Fields& fields) override {
        ExchangerReward::Describe(fields);
        FIELD(yMinutes, AtLeast(1));
        FIELD(lastThreeWeight, AtLeast(0));
        FIELD(otherWeight, AtLeast(0));
        FIELDS(minAbsoluteAmount);
    }
};

// As much as the food module's people gather on some of their ways; or some minutes of a hall that makes food.
struct Food : ExchangerReward {
    int zRides = 1, yMinutes = 1, minAbsoluteAmount = 0;

    static ModuleController* Module() { return ICenter::Current()->FindModule(Places::Module_Food); }
    RewardInfo CreateReward() const override {
        // The food module may be an ordinary hall, which is reckoned in minutes, or one whose
        // people gather food, which is reckoned in rides. A city with neither can't use this
        // reward, and that is an error.
        if (const auto* hall = As<ProductionModuleController>(Module())) {
            const Currency made = hall->ProductionCurrency();
            return AtLeastThat(made, Income(made).maxIncome * (yMinutes * 60), minAbsoluteAmount);
        }
        const auto* module = As<FoodProductionModuleController>(Module());
        if (!module) throw ArgumentError("Food", "the city makes no food");
        const CurrencyAmounts gathered = module->ProductionProvider().ProductionResources(1, true);
        // Example: 40 gathered and 3 rides give 120. If nothing is gathered, only the least amount
        // remains.
        return AtLeastThat(Currency::CenterFood, gathered.empty() ? BigNumber::Zero : gathered[0].amount * zRides,
                           minAbsoluteAmount);
    }
    DrifterRewardTipData GetRewardTipData(const DriftersUiConfig& config) const override {
        // Makes the same choice as CreateReward, so that the tip speaks of minutes or rides just
        // as the reward is reckoned.
        const bool isHall = As<ProductionModuleController>(Module()) != nullptr;
        return DrifterRewardTipData::Of(
            ProductionOrResourceSkin(Currency::CenterFood),
            isHall ? MinutesText(yMinutes) : config.foodForRides.Localize({Tokens::Amount(zRides)}));
    }
    void Describe(Fields& fields) override {
        ExchangerReward::Describe(fields);
        FIELD(zRides, AtLeast(1));
        FIELD(yMinutes, AtLeast(1));
        FIELDS(minAbsoluteAmount);
    }
};

// All that fits in the tank.
template <SupplyId id>
struct TillCap : ExchangerReward {
    static constexpr float MaxSupplyRatio = 0.95f;

    RewardInfo CreateReward() const override {
        const auto* tank = ISupplyReceiver::GetSupplyReceiver(id);
        // The room left in the tank at the moment of the roll, but at least 1, so that even a full
        // tank gives a valid reward. Without a tank it is one unit of the resource.
        return AtLeastThat(tank ? tank->StoredCurrency() : ToResource(id), tank ? tank->TillCap() : BigNumber::One, 1);
    }
    DrifterRewardTipData GetRewardTipData(const DriftersUiConfig& config) const override {
        constexpr bool isWater = id == SupplyId::Water;
        auto tip = DrifterRewardTipData::Of(Skin(ToResource(id)),
                                            (isWater ? config.waterTillCapText : config.oilTillCapText).Localize());
        // Replaces the plain icon that came with the skin.
        tip.sprite = isWater ? config.waterTillCapSprite : config.oilTillCapSprite;
        return tip;
    }
    Gain Brings() const override {
        const auto* tank = ISupplyReceiver::GetSupplyReceiver(id);
        // A tank at 95% or more counts as full. Through SackOption::IsWorthIt, this keeps a
        // drifter with a single option from being prepared while his bag holds this reward.
        return tank && tank->Ratio() < MaxSupplyRatio ? Gain() : Gain::Nothing("{gain.full}");
    }
};
struct WaterTillCap : TillCap<SupplyId::Water> {};
struct OilTillCap : TillCap<SupplyId::Oil> {};

struct SimpleReward : ExchangerReward {
    RewardInfo reward;

    // The amount is made absolute only at the roll; the tip shows the reward as the content states
    // it.
    RewardInfo CreateReward() const override { return reward.AsAbsolute(); }
    DrifterRewardTipData GetRewardTipData(const DriftersUiConfig&) const override {
        return DrifterRewardTipData::FromRewardInfo(reward);
    }
    void Describe(Fields& fields) override {
        ExchangerReward::Describe(fields);
        FIELDS(reward);
    }
};

}  // namespace

// The reward types above are in an unnamed namespace, so they can only be registered from here.
void RegisterDrifterExchanges(Types& types) {
    types.Add<ExchangerDrifterSettings>();
    types.Add<MerchantDrifterSettings>();
    types.Add<FreeExchangerDrifterSettings>();
    types.Add<RandomProductionResource>();
    types.Add<Food>();
    types.Add<WaterTillCap>();
    types.Add<OilTillCap>();
    types.Add<SimpleReward>();
}

}  // namespace dawn
