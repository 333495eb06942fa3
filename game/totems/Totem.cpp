/*
 * Turns the rarity, type and effect of a totem into rules, texts and numbers, and describes how
 * its data is saved. An effect is just a kind and one number, from which both the text for the
 * player and the term for calculations are made. Texts and icons come from one config, with an
 * empty one in its place when content has none.
 */
#include "game/totems/Totem.h"

#include <algorithm>

#include "engine/content/Assets.h"
#include "framework/core/SavedNumbers.h"
#include "framework/core/StringExtensions.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "game/totems/TotemRewards.h"

namespace dawn {

// ---- rarities and types ----

static TotemRarity Known(TotemRarity rarity) {
    // The check by range, like the step to the next rarity, needs the rarities to be numbered
    // without gaps from Common to Legendary.
    if (rarity >= TotemRarity::Common && rarity <= TotemRarity::Legendary) return rarity;
    throw ArgumentOutOfRange("rarity", Format("Unknown rarity: {0}", static_cast<int>(rarity)));
}

// The highest rarity gives itself back instead of throwing, so a result equal to the argument
// means that there is no further step.
TotemRarity GetNextRarity(TotemRarity rarity) {
    return Known(rarity) == TotemRarity::Legendary ? rarity : static_cast<TotemRarity>(static_cast<int>(rarity) + 1);
}

// Every second step takes what is only alike.
TotemUpgradeRules GetUpgradeRules(TotemRarity rarity) {
    // Goes by the number behind the rarity: 2 gives Typed, 3 gives Strict. Reordering the rarities
    // would swap the rules.
    return static_cast<int>(Known(rarity)) % 2 == 0 ? TotemUpgradeRules::Typed : TotemUpgradeRules::Strict;
}

std::string ToAnalyticsName(TotemRarity rarity) { return ConvertToUnderscore(NameOf(Known(rarity))); }

std::string ToAnalyticsName(TotemType type) {
    switch (type) {
        case TotemType::TypeA: return "ancient_relic";
        case TotemType::TypeB: return "wasteland_relic";
        case TotemType::TypeC: return "plant_relic";
        // TotemType::Random ends here as well: only a definite type has a name for analytics.
        default: throw ArgumentOutOfRange("type");
    }
}

// ---- effects ----

std::string TotemEffect::AnalyticsName() const {
    switch (kind) {
        case TotemEffectKind::DummyEffect: return "dummy";
        case TotemEffectKind::IncreaseProduction: return "prod_volume";
        case TotemEffectKind::DecreaseConsumption: return "res_consumption";
        case TotemEffectKind::SpeedUpProduction: return "prod_time";
        case TotemEffectKind::HeroMultiplier: return "hero_efficiency";
        case TotemEffectKind::OtherTotemsMultiplier: return "totems_efficiency";
        case TotemEffectKind::RestAfterProduction: return "rest_bonus";
    }
    // Reached only by a number that is none of the kinds above, for instance from bad content.
    throw ArgumentOutOfRange("kind");
}

std::string TotemEffect::Value() const {
    if (kind == TotemEffectKind::DummyEffect) return "";
    // The player sees x with its own sign, even for kinds whose term is negative. Rest is shown
    // with two decimals, so 0.5 reads as 0.50 where a point is used.
    return Format(UnitWords::Numbers(), kind == TotemEffectKind::RestAfterProduction ? "{0:N2}%" : "{0}%", x);
}

std::string TotemEffect::Name() const { return TotemUiConfig::Get().effects.GetOr(kind, {}).name.Localize(); }
std::string TotemEffect::Description() const {
    return TotemUiConfig::Get().effects.GetOr(kind, {}).description.Localize({Tokens::Amount(Value())});
}

// Gives what this effect adds to one factor, and 0 for every factor that is not its own, so terms
// of different effects can be summed without sorting them first. Percentages become fractions:
// DecreaseConsumption with an x of 20 gives -0.2 for ConsumptionResourceFactor. RestPerSecond
// takes x as it is.
float TotemEffect::Term(TotemEffectType factor) const {
    const auto when = [&](TotemEffectType changed, float term) { return factor == changed ? term : 0; };
    switch (kind) {
        case TotemEffectKind::DummyEffect: return 0;
        case TotemEffectKind::IncreaseProduction: return when(TotemEffectType::ProductionResourceFactor, x / 100);
        case TotemEffectKind::DecreaseConsumption: return when(TotemEffectType::ConsumptionResourceFactor, -x / 100);
        case TotemEffectKind::SpeedUpProduction: return when(TotemEffectType::ProductionTimeFactor, -x / 100);
        case TotemEffectKind::HeroMultiplier: return when(TotemEffectType::HeroMultiplier, x / 100);
        case TotemEffectKind::OtherTotemsMultiplier: return when(TotemEffectType::OtherTotemsEffectMultiplier, x / 100);
        case TotemEffectKind::RestAfterProduction: return when(TotemEffectType::RestPerSecond, x);
    }
    throw ArgumentOutOfRange("kind");
}

void TotemEffect::Describe(Fields& fields) { FIELDS(kind, x); }

const TotemEffect& TotemEffectsConfig::GetEffect(TotemRarity rarity) const {
    // Rarity number 1 takes the first effect. A number past the end takes the last one: with 3
    // effects, rarity 5 still gets index 2.
    return effects.at(
        static_cast<size_t>(std::clamp(static_cast<int>(rarity) - 1, 0, static_cast<int>(effects.size()) - 1)));
}

// ---- how they look ----

const TotemUiConfig& TotemUiConfig::Get() {
    // Static, because a reference to it is returned and must outlive the call.
    static const TotemUiConfig plain;
    const auto* config = Assets::Get().FindUnique<TotemUiConfig>();
    return config ? *config : plain;
}

std::string TotemUiConfig::GetRarityName(TotemRarity rarity) const { return rarities.GetOr(rarity, {}).Localize(); }

const SpriteSource& TotemUiConfig::GetTypeIcon(TotemType type) const {
    // Returning early for an empty list also keeps the clamp below from getting an upper bound of
    // -1.
    if (type == TotemType::Random || typeIcons.empty()) return randomType;
    return typeIcons[static_cast<size_t>(
        std::clamp(static_cast<int>(type), 0, static_cast<int>(typeIcons.size()) - 1))];
}

void TotemUiConfig::EffectTexts::Describe(Fields& fields) { FIELDS(name, description); }
void TotemUiConfig::Describe(Fields& fields) { FIELDS(effects, rarities, typeIcons, randomType); }

// ---- kinds ----

std::shared_ptr<IReward> TotemConfig::CreateReward(int amount, bool) const {
    return std::make_shared<SpecificTotemReward>(*this, amount);
}
std::shared_ptr<IRewardInfo> TotemConfig::AsRewardInfo(int amount) const {
    return std::make_shared<SpecificTotemRewardInfo>(*this, std::to_string(amount));
}

void TotemConfig::Describe(Fields& fields) {
    FIELDS(title, rarity, type, iconSource);
    FIELD(effectsConfig, Required());
}

// ---- what is saved ----

void TotemID::Save(SaveStream& s) {
    // The same calls serve loading and saving, so their order is the save format.
    s(ID);
    s.Byte(Rarity);
}

void TotemData::Save(SaveStream& s) {
    // Saves before version 2400 hold only the inner ID, so the rarity is not read from them and
    // keeps the value it had.
    if (s.Since(2400)) s(ID);
    else s(ID.ID);
    s(TotalAmount);
    // Only a loaded total is limited, to between 0 and 10,000. BookedAmount is not part of what is
    // saved here.
    if (s.IsLoading()) LimitSaved(TotalAmount, 0, 10'000);
}

// Books one totem by raising the booked amount; the total stays the same. When none is available
// it changes nothing and returns false, so callers have to look at the result.
bool Totem::Book() {
    if (!IsAvailable()) return false;
    ++data->BookedAmount;
    return true;
}

}  // namespace dawn
