/*
 * Turns trades described in content into a concrete price and reward, for two kinds of drifter
 * exchange: lists of bargains and a wheel. Prepare computes both sides from the city's present
 * stock, tank capacity and income, and an empty optional on either side closes the trade. Rolling
 * then draws by weight from what Prepare left, so Prepare has to run first. Exchanges and their
 * options keep references to the settings, which must outlive them.
 */
#include "game/drifters/Bargains.h"

#include <algorithm>

#include "engine/random/Picks.h"
#include "game/drifters/DrifterCenter.h"

namespace dawn {

// ---- which currency ----

ProductionResource* BargainCurrency::GetUnlockedProductionResource() const {
    const auto production = ProductionController::Current();
    if (!production) return nullptr;
    // When top is set it takes the place of currency, and what the lookup gives is returned as it
    // is. A plain currency counts only once it is unlocked.
    if (top) return production->TryGetResource(*top);
    ProductionResource* found = production->TryGetResource(currency);
    return found && found->IsUnlocked() ? found : nullptr;
}

void BargainCurrency::Describe(Fields& fields) { FIELDS(currency, top); }

namespace {

// Gems are always there.
std::optional<Currency> PriceCurrency(const BargainCurrency& price) {
    if (!price.top && price.currency == Currency::Gems) return Currency::Gems;
    const ProductionResource* resource = price.GetUnlockedProductionResource();
    return resource ? std::optional(resource->Currency()) : std::nullopt;
}

// Turns down a price of zero, and one the player cannot pay at this moment. The trade then closes
// instead of being shown as too dear.
std::optional<SingleCurrencyInstance> IfPayable(Currency currency, BigNumber amount) {
    const SingleCurrencyInstance price(currency, amount);
    return amount > 0 && price.CanSpend() ? std::optional(price) : std::nullopt;
}

// An amount of zero or less is no reward, which closes the trade too.
std::optional<RewardInfo> Resource(Currency currency, BigNumber amount) {
    return amount > 0 ? std::optional(RewardInfo::AbsoluteResource(currency, amount, true)) : std::nullopt;
}

// Only water and oil have a tank here. Any other currency, or a price or reward given by top,
// yields null, and the trades measured by capacity stay closed.
ISupplyReceiver* Tank(const BargainCurrency& side) {
    if (side.top || !IsWaterOrOil(side.currency)) return nullptr;
    return ISupplyReceiver::GetSupplyReceiver(side.currency == Currency::Water ? SupplyId::Water : SupplyId::Oil);
}

// ---- prices. Only content names them ----

struct FixBargainPrice : BargainPrice {
    BigNumber fixAmount;
    std::optional<SingleCurrencyInstance> GetPriceResult(const RewardInfo*) const override {
        // The fixed amount does not go through IfPayable, so this trade can be offered to a player
        // who cannot pay for it yet.
        const auto type = PriceCurrency(*this);
        return type ? std::optional(SingleCurrencyInstance(*type, fixAmount)) : std::nullopt;
    }
    void Describe(Fields& fields) override {
        BargainPrice::Describe(fields);
        FIELD(fixAmount, Required());
    }
};

// Asks for a share of what a tank can hold.
struct ShareFromCapBargainPrice : ShareFromExistingBargainPrice {
    std::optional<SingleCurrencyInstance> GetPriceResult(const RewardInfo*) const override {
        const ISupplyReceiver* tank = Tank(*this);
        // With a capacity of 200, a share of 0.5 and a min of 150, the price is max(100, 150) =
        // 150, and it stands only if the player can spend that much.
        return tank ? IfPayable(tank->StoredCurrency(), std::max(tank->Cap() * share, min)) : std::nullopt;
    }
};

// Asks for some minutes of what the city makes.
struct TimeBargainPrice : BargainPrice {
    BigNumber min;
    int minutes = 1;
    std::optional<SingleCurrencyInstance> GetPriceResult(const RewardInfo*) const override {
        const ProductionResource* resource = GetUnlockedProductionResource();
        if (!resource) return std::nullopt;
        // Income counts per second, hence the 60. An income of 2 over 10 minutes asks for 1200, or
        // for min if that is more.
        return IfPayable(resource->Currency(), std::max(Income(resource->Currency()).maxIncome * (minutes * 60), min));
    }
    void Describe(Fields& fields) override {
        BargainPrice::Describe(fields);
        FIELDS(min);
        FIELD(minutes, AtLeast(1));
    }
};

struct RelativeBargainPrice : BargainPrice {
    // Tells Bargain to work out the reward first and hand it to this price.
    bool IsRelative() const override { return true; }
    std::optional<SingleCurrencyInstance> GetPriceResult(const RewardInfo* reward) const override {
        const auto type = PriceCurrency(*this);
        // The price is measured by the reward, so without one there is none.
        if (!type || !reward) return std::nullopt;
        return DrifterCenterMechanic::Current()->GetRelativePrice(*type, *reward->CreateReward());
    }
};

// ---- rewards ----

struct FixBargainReward : BargainReward {
    RewardInfo rewardInfo;
    std::optional<RewardInfo> GetRewardResult(const SingleCurrencyInstance*) const override { return rewardInfo; }
    std::optional<DrifterRewardTipData> TipData() const override {
        return DrifterRewardTipData::FromRewardInfo(rewardInfo);
    }
    void Describe(Fields& fields) override { FIELDS(rewardInfo); }
};

struct ShareFromExistingBargainReward : BargainResourceReward {
    BigNumber min;
    float share = 0.5f;
    std::optional<RewardInfo> GetRewardResult(const SingleCurrencyInstance*) const override {
        const ProductionResource* resource = GetUnlockedProductionResource();
        // An empty stock gives nothing, even when min is set. With 10 in stock, a share of 0.5 and
        // a min of 20, the reward is 20; with 0 it is none.
        if (!resource || resource->Current() <= 0) return std::nullopt;
        return Resource(resource->Currency(), std::max(resource->Current() * share, min));
    }
    void Describe(Fields& fields) override {
        BargainResourceReward::Describe(fields);
        FIELDS(min);
        FIELD(share, Between(0, 1));
    }
};
// Takes min, share and their description from the reward by stock, and changes only what the share
// is taken of.
struct ShareFromCapBargainReward : ShareFromExistingBargainReward {
    std::optional<RewardInfo> GetRewardResult(const SingleCurrencyInstance*) const override {
        const ISupplyReceiver* tank = Tank(*this);
        return tank ? Resource(tank->StoredCurrency(), std::max(tank->Cap() * share, min)) : std::nullopt;
    }
};

struct TimeBargainReward : BargainResourceReward {
    BigNumber min;
    int minutes = 1;
    std::optional<RewardInfo> GetRewardResult(const SingleCurrencyInstance*) const override {
        const ProductionResource* resource = GetUnlockedProductionResource();
        // Where IsNitra holds, the currency can do without an unlocked resource, and income alone
        // measures it. With top there is no such way out, because the currency itself comes from
        // the resource.
        if (!resource && (top || !IsNitra(currency))) return std::nullopt;
        const Currency type = resource ? resource->Currency() : currency;
        const BigNumber income = Income(type).maxIncome;
        // No income closes the trade before min is looked at, so min raises a small reward but
        // does not make one out of nothing.
        return income > 0 ? Resource(type, std::max(income * (minutes * 60), min)) : std::nullopt;
    }
    void Describe(Fields& fields) override {
        BargainResourceReward::Describe(fields);
        FIELDS(min);
        FIELD(minutes, AtLeast(1));
    }
};

}  // namespace

std::optional<SingleCurrencyInstance> ShareFromExistingBargainPrice::GetPriceResult(const RewardInfo*) const {
    const auto type = PriceCurrency(*this);
    // Reads the stored amount through the currency's data and not through the production resource,
    // so gems, which PriceCurrency lets through, can be asked for as well.
    const ICurrencyData* store = type ? Data(*type) : nullptr;
    return store ? IfPayable(*type, std::max(store->Amount() * share, min)) : std::nullopt;
}
void ShareFromExistingBargainPrice::Describe(Fields& fields) {
    BargainPrice::Describe(fields);
    FIELDS(min);
    FIELD(share, Between(0, 1));
}

std::optional<RewardInfo> RelativeBargainReward::GetRewardResult(const SingleCurrencyInstance* price) const {
    Currency type = currency;
    // A production resource has to be unlocked before it is given, and top has to be resolved to a
    // real currency. Other currencies skip this check.
    if (top || IsProductionResource(currency)) {
        const ProductionResource* resource = GetUnlockedProductionResource();
        if (!resource) return std::nullopt;
        type = resource->Currency();
    }
    return price ? DrifterCenterMechanic::Current()->GetRelativeReward(type, *price) : std::nullopt;
}

std::optional<DrifterRewardTipData> BargainResourceReward::TipData() const {
    // The amount depends on the trade, so the tip shows a question mark. A currency without an
    // unlocked resource is shown by its skin and name; top without a resource has no tip.
    if (const ProductionResource* resource = GetUnlockedProductionResource())
        return DrifterRewardTipData::Of(resource, "?");
    const dawn::ResourceSkin* skin = top ? nullptr : Skin(currency);
    return skin ? std::optional(DrifterRewardTipData::Of(skin, skin->Name())) : std::nullopt;
}

// ---- one trade out of a list ----

namespace {

bool IsMostRequiredResource(Currency currency) {
    const auto* center = DrifterCenterMechanic::Current();
    return center && center->MostRequiredResource() == currency;
}

class Bargain : public ExchangeOption {
public:
    Bargain(const BargainSettings& settings, int weightIfRequired)
        : settings(settings), weightIfRequired(weightIfRequired) {}

    bool Prepare() {
        // Clears the last offer first, so that a trade which fails this time does not keep the old
        // one.
        OfferNothing();
        isReady = isRequired = false;
        std::optional<SingleCurrencyInstance> price;
        std::optional<dawn::RewardInfo> reward;
        // One side may be measured by the other, so the independent side is computed first and
        // passed on. If both are relative there is nothing to begin from, and the trade stays
        // closed.
        if (settings.price->IsRelative()) {
            if (settings.reward->IsRelative()) return false;
            reward = settings.reward->GetRewardResult(nullptr);
            if (reward) price = settings.price->GetPriceResult(&*reward);
        } else {
            price = settings.price->GetPriceResult(nullptr);
            if (price) reward = settings.reward->GetRewardResult(&*price);
        }
        if (!price || !reward) return false;
        Offer(*price, *reward);
        // Asked after Offer, since it looks at what this option now brings.
        if (Brings().IsNothing()) return false;
        // The type is compared only for a currency reward. The result raises the weight here and,
        // through the list, that of the drifter.
        isRequired = reward->IsCurrency() && IsMostRequiredResource(reward->type);
        return isReady = true;
    }
    bool IsReady() const { return isReady; }
    bool IsRequired() const { return isRequired; }
    // With a weight of 10 and 5 for a required resource, the trade weighs 15 while the city needs
    // that resource most, and 10 otherwise.
    int Weight() const { return settings.weight + (isRequired ? weightIfRequired : 0); }
    std::optional<DrifterRewardTipData> TipData() const {
        auto tip = settings.reward->TipData();
        // A raw weight for now. BargainList::Tips divides it by the sum to make it a chance.
        if (tip) tip->chance = static_cast<float>(Weight());
        return tip;
    }

private:
    // Borrowed from the drifter's settings, not copied.
    const BargainSettings& settings;
    const int weightIfRequired;
    bool isReady = false, isRequired = false;
};

// One list gives at most one trade. It is locked while none of its bargains is ready, and required
// when a ready one brings the most needed resource.
struct BargainList {
    std::vector<std::shared_ptr<Bargain>> bargains;
    std::shared_ptr<Bargain> rolled;
    bool isLocked = true, isRequired = false;

    void Prepare() {
        isLocked = true;
        isRequired = false;
        // Does not stop at the first ready bargain: Roll reads the readiness and weight of each,
        // so all must be fresh.
        for (const auto& bargain : bargains) {
            if (!bargain->Prepare()) continue;
            isLocked = false;
            isRequired = isRequired || bargain->IsRequired();
        }
    }
    void Roll() {
        std::vector<float> weights;
        // A bargain that is not ready keeps its slot with weight 0, so that the index drawn is
        // still its index in the list.
        for (const auto& bargain : bargains)
            weights.push_back(bargain->IsReady() ? static_cast<float>(bargain->Weight()) : 0);
        const int drawn = RandomIndexByWeight(weights, DriftersLuck());
        // A negative index means nothing was drawn. The list then adds no option to the exchange.
        rolled = drawn >= 0 ? bargains[static_cast<size_t>(drawn)] : nullptr;
    }
    // Bargains that are not ready are shown too. Chances are shares among the tips on display:
    // weights 3 and 1 become 0.75 and 0.25. If the sum is 0, each chance is 0 and nothing is
    // divided by it.
    std::vector<DrifterRewardTipData> Tips() const {
        std::vector<DrifterRewardTipData> tips;
        float total = 0;
        for (const auto& bargain : bargains) {
            if (auto tip = bargain->TipData()) tips.push_back(std::move(*tip));
        }
        for (const auto& tip : tips) total += tip.chance;
        for (auto& tip : tips) tip.chance = total > 0 ? tip.chance / total : 0;
        return tips;
    }
};

class BargainSetDrifterExchange : public TradeDrifterExchange {
public:
    BargainSetDrifterExchange(DrifterController& drifter, const BargainDrifterSettings& settings)
        : TradeDrifterExchange(drifter), settings(settings) {
        for (const auto* bargains : {&settings.bargains, &settings.bargains2}) {
            // An empty list is not created, so it adds neither a set of tips nor a title.
            if (bargains->empty()) continue;
            BargainList& list = lists.emplace_back();
            for (const BargainSettings& each : *bargains) {
                list.bargains.push_back(std::make_shared<Bargain>(each, settings.mostRequiredBargainWeight));
            }
        }
    }

    bool Prepare() override {
        for (BargainList& list : lists) list.Prepare();
        // One open list is enough for the drifter to come. With no lists at all, all_of is true
        // and the answer is no.
        return !std::ranges::all_of(lists, &BargainList::isLocked);
    }
    int AdditionalWeight() const override {
        // The bonus is added once, however many lists are required.
        return std::ranges::any_of(lists, &BargainList::isRequired) ? settings.mostRequiredDrifterWeight : 0;
    }
    void RollRewards() override {
        for (BargainList& list : lists) list.Roll();
        isAvailable = true;
    }
    std::vector<std::shared_ptr<ExchangeOption>> ExchangeOptions() const override {
        std::vector<std::shared_ptr<ExchangeOption>> options;
        for (const BargainList& list : lists) {
            if (list.rolled) options.push_back(list.rolled);
        }
        return options;
    }
    std::vector<DrifterRewardSetData> RewardsData() const override {
        const DriftersUiConfig& config = DrifterMechanic::Get()->UiConfig();
        std::vector<DrifterRewardSetData> sets;
        for (const BargainList& list : lists) {
            // The first set takes the first title, and any set after it takes the second.
            const LocalizableText& title = sets.empty() ? config.exchangerRewardsTitle : config.exchangerRewardsTitle2;
            sets.push_back({{}, title.Localize(), list.Tips()});
        }
        return sets;
    }

private:
    const BargainDrifterSettings& settings;
    std::vector<BargainList> lists;
};

}  // namespace

void BargainSettings::Describe(Fields& fields) {
    FIELD(weight, AtLeast(0));
    FIELD(price, Required());
    FIELD(reward, Required());
}

std::shared_ptr<DrifterExchange> BargainDrifterSettings::CreateExchange(DrifterController& drifter) const {
    // The exchange keeps a reference to these settings, so they must live as long as it does.
    return std::make_shared<BargainSetDrifterExchange>(drifter, *this);
}

void BargainDrifterSettings::Describe(Fields& fields) {
    DrifterExchangeSettings::Describe(fields);
    // The first list needs a bargain; the second may be left empty.
    FIELD(bargains, AtLeast(1));
    FIELDS(bargains2, mostRequiredDrifterWeight, mostRequiredBargainWeight);
}

// ---- the wheel ----

void DrifterRouletteRewardInfo::Describe(Fields& fields) {
    FIELD(weight, AtLeast(0));
    FIELD(priceFactor, AtLeast(0));
    // The reward's own fields are read from the same level as weight and priceFactor, not from a
    // nested object.
    reward.Describe(fields);
}
void RouletteOptionInfo::Describe(Fields& fields) {
    price.Describe(fields);
    FIELD(weight, AtLeast(0));
    FIELD(minMinutes, AtLeast(0));
    // Exactly as many rewards as the wheel has sectors, neither fewer nor more.
    FIELD(rewards, Between(RouletteDrifterSettings::Sectors, RouletteDrifterSettings::Sectors));
}
std::shared_ptr<DrifterExchange> RouletteDrifterSettings::CreateExchange(DrifterController& drifter) const {
    return std::make_shared<RouletteDrifterExchange>(drifter, *this);
}
void RouletteDrifterSettings::Describe(Fields& fields) {
    DrifterExchangeSettings::Describe(fields);
    // An exact number again. The constructor of the exchange takes the first option without asking
    // whether there is one.
    FIELD(options, Between(Choices, Choices));
}

RouletteExchangeOption::RouletteExchangeOption(const RouletteOptionInfo& info) : info(info) {
    std::vector<int> weights;
    // In the order of the rewards, so that a rolled index names a reward.
    for (const DrifterRouletteRewardInfo& reward : info.rewards) weights.push_back(reward.weight);
    sack = Sack::FromMaxes(weights);
}

bool RouletteExchangeOption::Prepare() {
    rewards.clear();
    price = info.price.GetPriceResult(nullptr);
    for (const DrifterRouletteRewardInfo& each : info.rewards) {
        // The price also serves as the sign that all is well: a sector without a reward resets it,
        // and the next pass ends here. If that was the last sector, the final return says no. One
        // failed sector closes the whole option.
        if (!price) return false;
        // Each sector is measured by its own part of the price: at a price of 100 and a factor of
        // 1.5, the reward is worked out as if 150 had been paid.
        const SingleCurrencyInstance worth(price->type, price->amount * each.priceFactor);
        const auto reward = each.reward.GetRewardResult(&worth);
        if (!reward) {
            price.reset();
            continue;
        }
        // The least a sector may give, in minutes of income. With an income of 2, 10 minutes and a
        // factor of 1.5 it is 2 * 600 * 1.5 = 1800, and a smaller currency reward is raised to
        // that. Rewards that are not currency stay as they are.
        const BigNumber least = Income(reward->type).maxIncome * (info.minMinutes * 60) * each.priceFactor;
        const bool isLess = reward->IsCurrency() && reward->GetValue().amount < least;
        // One entry for each sector, in order, so that Resolve can use the same index for both.
        rewards.push_back(isLess ? RewardInfo::AbsoluteResource(reward->type, least, true) : *reward);
    }
    return price.has_value();
}

void RouletteExchangeOption::Resolve() {
    rewardIndex = sack.Roll();
    // A Prepare that failed may have left the rewards incomplete, so the lock is checked before
    // the index is used.
    if (rewardIndex < 0 || IsLocked()) OfferNothing();
    else Offer(*price, rewards[static_cast<size_t>(rewardIndex)]);
}

DrifterRewardSetData RouletteExchangeOption::Tips() const {
    float total = 0;
    // Sectors without a tip count in the sum as well, so the chances shown may add up to less than
    // 1. With weights 1, 1 and 2 and no tip for the last, the others show 0.25 each.
    for (const DrifterRouletteRewardInfo& reward : info.rewards) total += static_cast<float>(reward.weight);
    const dawn::ResourceSkin* skin = Skin(info.price.currency);
    DrifterRewardSetData set{Icon(info.price.currency), skin ? skin->Name() : "", {}};
    for (const DrifterRouletteRewardInfo& reward : info.rewards) {
        auto tip = reward.reward.TipData();
        if (!tip) continue;
        tip->chance = static_cast<float>(reward.weight) / total;
        set.tips.push_back(std::move(*tip));
    }
    return set;
}

RouletteDrifterExchange::RouletteDrifterExchange(DrifterController& drifter, const RouletteDrifterSettings& settings)
    : DrifterExchange(drifter) {
    std::vector<int> weights;
    for (const RouletteOptionInfo& info : settings.options) {
        options.push_back(std::make_shared<RouletteExchangeOption>(info));
        weights.push_back(info.weight);
    }
    // There is a current option even before the first roll.
    option = options.front();
    sack = Sack::FromMaxes(weights);
}

bool RouletteDrifterExchange::Prepare() {
    bool isAny = false;
    // The operator does not stop at the first success, so every option gets a fresh price and
    // rewards.
    for (const auto& each : options) isAny |= each->Prepare();
    return isAny;
}

void RouletteDrifterExchange::RollRewards() {
    const auto open = std::ranges::find(options, false, &RouletteExchangeOption::IsLocked);
    // The weighted draw could land on a locked option, so it is used only when none is locked.
    const int rolled = std::ranges::any_of(options, &RouletteExchangeOption::IsLocked) ? -1 : sack.Roll();
    // If the first option is locked and the other ones are open, the second is taken. If all are
    // locked the first is, and its Resolve offers nothing.
    option = rolled >= 0 ? options[static_cast<size_t>(rolled)] : open != options.end() ? *open : options.front();
    option->Resolve();
}

std::vector<DrifterRewardSetData> RouletteDrifterExchange::RewardsData() const {
    std::vector<DrifterRewardSetData> sets;
    // Locked options are listed too, so the tips show the whole wheel.
    for (const auto& each : options) sets.push_back(each->Tips());
    return sets;
}

// These names are how content refers to the types; one that is not added here cannot be found
// through this registry.
void RegisterBargains(Types& types) {
    types.Add<BargainDrifterSettings>();
    types.Add<RouletteDrifterSettings>();
    types.Add<FixBargainPrice>();
    types.Add<ShareFromCapBargainPrice>();
    types.Add<ShareFromExistingBargainPrice>();
    types.Add<TimeBargainPrice>();
    types.Add<RelativeBargainPrice>();
    types.Add<FixBargainReward>();
    types.Add<RelativeBargainReward>();
    types.Add<ShareFromCapBargainReward>();
    types.Add<ShareFromExistingBargainReward>();
    types.Add<TimeBargainReward>();
}

}  // namespace dawn
