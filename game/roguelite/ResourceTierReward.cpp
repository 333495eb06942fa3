/*
 * Turns a span of minutes into amounts of resources, going by what the city of the present event
 * can produce. GetValues works the amounts out, and CreateReward puts them into a
 * ResourceTierReward, which can be scaled and then granted. AsRewardInfo shows just the icon, the
 * name and the time, so it can be used without a city.
 */
#include "game/roguelite/ResourceTierReward.h"

#include "framework/ui/values/UIHelper.h"
#include "game/modes/EventsMode.h"
#include "game/modules/ProductionModule.h"
#include "game/resources/CurrencyProviders.h"

namespace dawn {

namespace {

// Carries several currencies at once, so the questions for a single id or amount throw. Callers
// have to use Claim and ClaimedSkin.
class ResourceTierReward : public IReward {
public:
    explicit ResourceTierReward(CurrencyInstance values) : values(std::move(values)) {}
    Currency RewardId() const override { throw NotImplemented("a tier is no currency"); }
    BigNumber RewardAmount() const override { throw NotImplemented("a tier has many amounts"); }
    void Modify(float factor) override { values = values * factor; }
    void Claim(CurrencyAddContext context) override {
        for (const auto& one : values.Currencies()) one->Grant(context);
    }
    RewardClaimedSkins ClaimedSkin() const override {
        RewardClaimedSkins skins;
        for (const auto& one : values.Currencies()) skins.push_back(ClaimedSkinOf(*one));
        return skins;
    }

private:
    CurrencyInstance values;
};

}  // namespace

CurrencyInstance ResourceTierInfo::GetValues() const {
    CurrencyInstance values;
    const auto* skills = ServicesRegistry::Get<IEventSkillController>();
    if (!Game::IsIn<EventsMode>() || !ICenter::Current() || !skills) return values;
    const std::vector<Currency> currencies = skills->GetAllTierCurrencies(tier);
    for (const ModuleController* module : ICenter::Current()->Modules()) {
        const auto* hall = dynamic_cast<const ProductionModuleController*>(module);
        // Counts only built production modules whose currency belongs to the tier.
        if (!hall || !hall->IsBuilt() || std::ranges::find(currencies, hall->ProductionCurrency()) == currencies.end())
            continue;
        // The minutes are turned into seconds: an income of 2 over 30 minutes makes 3600. An
        // amount below minAbsoluteAmount is raised to it in the next step.
        const BigNumber made =
            Income(hall->ProductionCurrency()).maxIncome.AsFloat() * static_cast<float>(minutes) * 60;
        values.Add(hall->ProductionCurrency(), std::max(made, BigNumber(minAbsoluteAmount)));
    }
    // With no fitting module built yet, the reward falls back to the minimum of the tier's first
    // currency.
    if (values.Currencies().empty() && !currencies.empty()) values.Add(currencies.front(), minAbsoluteAmount);
    return values;
}

std::string ResourceTierInfo::DisplayedValue() const {
    return UIHelper::FormatWeightedTime(TimeSpan::FromMinutes(minutes));
}

std::shared_ptr<IReward> ResourceTierInfo::CreateReward(int, bool) const {
    // Both arguments are ignored. The amounts are fixed now, so a city that grows before the claim
    // does not change them.
    return std::make_shared<ResourceTierReward>(GetValues());
}

std::shared_ptr<IRewardInfo> ResourceTierInfo::AsRewardInfo(int) const {
    auto skin = std::make_shared<ResourceSkin>();
    skin->icon = sprite;
    skin->name = name;
    return std::make_shared<FakeRewardInfo>(skin, DisplayedValue());
}

void ResourceTierInfo::Describe(Fields& fields) {
    FIELDS(sprite, name, tier);
    FIELD(minutes, AtLeast(1));
    FIELD(minAbsoluteAmount, AtLeast(0));
}

}  // namespace dawn
