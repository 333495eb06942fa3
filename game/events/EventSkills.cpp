/*
 * Turns the levels of an event's skills into multipliers for prices, times and amounts, and raises
 * those levels for payment or as a reward. EventSkillController pairs the designers' configs with
 * the saved levels, in one SkillController per configured skill. The balance service and the
 * rewards look it up in ServicesRegistry on each call and keep no skill, since a reset makes the
 * controllers anew. SetEntity has to come first: it fills the settings and the status that the
 * rest reads. A level lives in a SkillLevelStatus shared by the status and the controller, so a
 * raise is at once part of what is saved.
 */
#include "game/events/EventSkills.h"

#include "engine/content/Assets.h"
#include "engine/text/Format.h"
#include "framework/core/TextFormatter.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/values/UIHelper.h"
#include "game/events/BaseEventController.h"
#include "game/events/EventMessages.h"
#include "game/events/EventStore.h"
#include "game/modules/Places.h"
#include "game/modules/ProductionModule.h"
#include "game/resources/Payments.h"

namespace dawn {

std::string FormatValueType(EValueType type, float value) {
    if (type == EValueType::Percent) return UIHelper::AsIntPercent(ToInt(value));
    return type == EValueType::X ? UIHelper::FormatMultiplierFloat(value, "0.#") : UIHelper::FormatFloat(value, "0.#");
}

// At level 0 the power formula gives 1, which as a multiplier changes nothing, while BasePerLevel
// gives 0. With base 1.5 and holding 0.01, level 2 makes (1.5 - 0.02) ^ 2, about 2.19.
float SkillEffectSettings::GetEffectValue(int level) const {
    const auto steps = static_cast<float>(level);
    if (skillEffectType == ESkillEffectType::BasePerLevel) return baseCoefficient * steps;
    return Pow(baseCoefficient - holdingCoefficient * steps, steps);
}

// With base 1 and increases on levels 3 and 5, the price is 1 at level 2, 2 at level 3 and 3 from
// level 5 on. The list needs no order, and a level that stands in it twice counts twice.
int SkillCostSettings::GetCost(int currentLevel) const {
    return baseValue +
           static_cast<int>(std::ranges::count_if(increasedOnLevels, [&](int level) { return currentLevel >= level; }));
}

// Relies on the order of SkillType: whatever stands before EventCashIncome fits any event.
// EventCashIncome itself is for events other than Roguelite, and the types after it, of one hall
// each, are for Roguelite alone.
static bool AvailableInEvent(SkillType skill, EventID event) {
    if (skill < SkillType::EventCashIncome) return true;
    return (skill == SkillType::EventCashIncome) == (event != EventID::Roguelite);
}

// ---- what designers set ----

void SkillEffectSettings::Describe(Fields& fields) { FIELDS(skillEffectType, baseCoefficient, holdingCoefficient); }

void SkillCostSettings::Describe(Fields& fields) { FIELDS(baseValue, increasedOnLevels); }

void EventSkillConfig::Describe(Fields& fields) {
    FIELDS(eventID, skillType, maxLevel);
    FIELD(analyticsId, Required());
    FIELDS(titleText, descriptionText, progressDescriptionText, picture, valueType, descriptionValueColor,
           progressDescriptionValueColor, effect);
}

// Only reports a skill that doesn't fit its event; the config stays loaded and LoadSkills still
// takes it.
void EventSkillConfig::OnLoaded() {
    if (AvailableInEvent(skillType, eventID)) return;
    Assets::Get().Report(Asset::Name() + ": " +
                         Format("Скилл {0} не доступен в ивенте {1}", NameOf(skillType), NameOf(eventID)));
}

void EventSkillSettings::Describe(Fields& fields) {
    FIELDS(costSettings, currencyTierSettings, skillSettings, needPurgeSkills);
}

ResourceTier EventSkillSettings::GetTierForCurrency(Currency currency) const {
    const ResourceTier* tier = currencyTierSettings.Find(currency);
    // A currency that designers left out counts as T1, so its price and time follow the T1 skills.
    return tier ? *tier : ResourceTier::T1;
}

// ---- what is saved ----

std::shared_ptr<SkillLevelStatus> EventSkillStatus::Get(SkillType type) {
    const auto found = std::ranges::find(skills, type, [](const auto& skill) { return skill->type; });
    if (found != skills.end()) return *found;
    // A type asked for the first time gets its own entry here, so callers need no null check. The
    // entry is shared: whoever holds it sees later changes of the level.
    skills.push_back(std::make_shared<SkillLevelStatus>());
    skills.back()->type = type;
    return skills.back();
}

void EventSkillStatus::Save(SaveStream& s) {
    // The older form holds six bare levels without their types, for the types 0 to 5 in that
    // order. The loop therefore depends on those enum values and on the count of six, whatever is
    // added to SkillType later.
    if (!s.Since(500)) {
        for (int type = 0; type < 6; ++type) s(Get(static_cast<SkillType>(type))->value);
        return;
    }
    s.List(skills, [&s](std::shared_ptr<SkillLevelStatus>& skill) {
        // An entry may come as null while the list is read, and must exist before it is
        // dereferenced.
        if (!skill) skill = std::make_shared<SkillLevelStatus>();
        s(*skill);
    });
}

// ---- one skill ----

SingleCurrencyInstance SkillController::LevelUpCost() const {
    // The price of the next level goes by the present one, so a locked skill asks for the cost at
    // level 0. Without a modifier service the designers' price stands.
    const int amount = cost.GetCost(Level());
    const auto* modifier = ServicesRegistry::Get<IBalanceModifierService>();
    return {Currency::EventSkillResource, modifier ? modifier->GetSkillCost(Type(), amount) : amount};
}

// The last level is checked before the halls, so a finished skill gives that reason even where its
// hall is missing. Where no skill service is registered, the halls are not asked about.
Gain SkillController::Brings() const {
    if (IsMaxLevel()) return Gain::Nothing("{gain.lastLevel}");
    const auto* skills = ServicesRegistry::Get<IEventSkillController>();
    return skills && !skills->HasHallFor(Type()) ? Gain::Nothing("{gain.noHall}") : Gain();
}

// The sum is capped: at level 8 of 10, raising by 5 gives 10.
void SkillController::LevelUp(int up) { level->value = std::min(Level() + up, config.maxLevel); }

void SkillController::LevelUpAndTell(int up) {
    LevelUp(up);
    // Read after the level was raised and, when coming from TryLearn, after the price was taken.
    // The message thus carries the new level and what is left of the resource, or 0 where there is
    // no data for it.
    const ICurrencyData* bank = Data(Currency::EventSkillResource);
    Message::Publish(EventSkillUpgradeMessage(config.analyticsId, Level(), bank ? bank->Amount()->AsInt() : 0));
}

bool SkillController::TryLearn() {
    // The order matters: TrySpend takes the price, so it is tried only once it is known that the
    // level would bring something.
    if (Brings().IsNothing() || !LevelUpCost().TrySpend(CurrencySpendContext::Ignore())) return false;
    LevelUpAndTell(1);
    return true;
}

std::string SkillController::Value(float effect, const Color& color) const {
    return TextFormatter{.color = color}.Format(FormatValueType(config.valueType, effect));
}

std::string SkillController::Description() const {
    const Color& color = config.descriptionValueColor;
    // A locked skill is described as if it had level 1, so its text names the effects of levels 1
    // and 2.
    const int shown = std::max(Level().Get(), 1);
    return config.descriptionText.Localize(
        {Tokens::Amount(Value(GetEffect(shown), color)), Tokens::Level(Value(GetEffect(shown + 1), color))});
}

// The target level is capped as in LevelUp: 3 more on level 8 of 10 shows the effect of level 10.
// A locked skill has no present effect worth comparing and a finished one has no later one, so
// both use the plain description with a single value.
std::string SkillController::DescriptionProgress(int progress) const {
    const Color& color = config.progressDescriptionValueColor;
    const std::string after = Value(GetEffect(std::min(Level() + progress, config.maxLevel)), color);
    if (!Unlocked() || IsMaxLevel()) return config.descriptionText.Localize({Tokens::Amount(after)});
    return config.progressDescriptionText.Localize({Tokens::Amount(Value(Effect(), color)), Tokens::Level(after)});
}

// ---- all of them ----

void EventSkillController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<EventSkillSettings>();
    status = &e.GetOrAddComponent<EventSkillStatus>();
    LoadSkills();
}

// Makes the controllers anew, in the designers' order and without empty handles. Pointers that
// GetSkill gave before are dead after this. Asking the status for the level also creates the entry
// of a skill that has none yet.
void EventSkillController::LoadSkills() {
    skills.clear();
    for (const auto& config : settings ? settings->skillSettings : std::vector<Handle<EventSkillConfig>>()) {
        if (config)
            skills.push_back(
                std::make_unique<SkillController>(settings->costSettings, *config, status->Get(config->skillType)));
    }
}

void EventSkillController::ResetAllSkills() {
    // The controllers share the old entries, so clearing the status alone would leave them at
    // their old levels, apart from what is saved. LoadSkills ties them to new entries.
    status->skills.clear();
    LoadSkills();
}

void EventSkillController::OnEventFinished() {
    // Without settings the skills are forgotten too; only needPurgeSkills set to false keeps them
    // for the next round.
    if (!settings || settings->needPurgeSkills) ResetAllSkills();
}

SkillController* EventSkillController::GetSkill(SkillType type) const {
    const auto found = std::ranges::find(skills, type, [](const auto& skill) { return skill->Type(); });
    return found == skills.end() ? nullptr : found->get();
}

// `withoutIt` stands in only where the event lacks the skill. One that is there but locked answers
// with its own formula at level 0.
float EventSkillController::EffectOf(SkillType type, float withoutIt) const {
    const SkillController* skill = GetSkill(type);
    return skill ? skill->Effect() : withoutIt;
}

// Counts on the three tier types following each other in SkillType: from ResourceCostT1, which is
// 1, tier T3 leads to 1 + 2, ResourceCostT3. Tier A has no type of its own and takes `first`.
SkillType EventSkillController::ForTier(SkillType first, Currency currency) const {
    const ResourceTier tier = settings ? settings->GetTierForCurrency(currency) : ResourceTier::T1;
    return static_cast<SkillType>(static_cast<int>(first) + (tier == ResourceTier::A ? 0 : static_cast<int>(tier)));
}

float EventSkillController::StorehouseResourcePriceMultiplier(Currency currency) const {
    return EffectOf(ForTier(SkillType::ResourceCostT1, currency), 1);
}

// The effect is a divisor here: 1.25 brings the cost down to 0.8 of it. RogueliteBuildingResource
// keeps its price.
float EventSkillController::BuildAndUpgradeCostMultiplier(Currency currency) const {
    return currency == Currency::RogueliteBuildingResource ? 1 : 1 / EffectOf(SkillType::UpgradeAndBuildingCost, 1);
}

// The effect is a percentage taken off the time: 20 gives 1 - 20 / 100, so 0.8 of it. Currencies
// that are no center resources keep their time.
float EventSkillController::ProductionTimeMultiplier(Currency currency) const {
    return IsCenterResource(currency) ? 1 - EffectOf(ForTier(SkillType::ProductionTimeT1, currency), 0) / 100 : 1;
}

// These belong to the halls from Module_Resource_1 on, in their order.
static std::optional<SkillType> SkillOfHall(RefContext module) {
    using enum SkillType;
    // The place in this list is the hall's distance from Module_Resource_1, and it differs from
    // the order of SkillType. A new entry in between would move the later halls to other skills.
    static constexpr SkillType ofHalls[] = {EventCashIncomeA1, EventCashIncomeD1, EventCashIncomeC1, EventCashIncomeC3,
                                            EventCashIncomeB2, EventCashIncomeD2, EventCashIncomeB1, EventCashIncomeC4,
                                            EventCashIncomeB3, EventCashIncomeC5, EventCashIncomeC6, EventCashIncomeC2};
    const int hall = static_cast<int>(module) - static_cast<int>(Places::Module_Resource_1);
    if (hall < 0 || hall >= static_cast<int>(std::size(ofHalls))) return std::nullopt;
    return ofHalls[hall];
}

// The skill for the whole city goes before those of single halls: where the event has it, `module`
// is not looked at, even while it is locked.
float EventSkillController::ProductionAmountMultiplier(Currency currency, RefContext module) const {
    if (currency == Currency::EventLevelResource) return EffectOf(SkillType::LevelResourceIncome, 1);
    if (currency != Currency::EventCash) return 1;
    if (const SkillController* all = GetSkill(SkillType::EventCashIncome)) return all->Effect();
    const auto ofHall = SkillOfHall(module);
    return ofHall ? EffectOf(*ofHall, 1) : 1;
}

bool EventSkillController::HasHallFor(SkillType type) const {
    bool isForHalls = false;
    for (const ModuleController* module :
         ICenter::Current() ? ICenter::Current()->Modules() : std::vector<ModuleController*>()) {
        const auto* hall = dynamic_cast<const ProductionModuleController*>(module);
        // A hall concerns the skill in one of three ways: by its own income, or by the time or
        // resource cost tier of the currency that it makes.
        if (!hall || (SkillOfHall(hall->RefContext()) != type &&
                      ForTier(SkillType::ProductionTimeT1, hall->ProductionCurrency()) != type &&
                      ForTier(SkillType::ResourceCostT1, hall->ProductionCurrency()) != type))
            continue;
        // A standing hall will do, and so will one that is not built yet but still has levels to
        // gain.
        if (hall->IsBuilt() || !hall->IsMaxLevel()) return true;
        isForHalls = true;
    }
    // Getting here with no hall matched means that the skill is for the whole city, such as
    // TruckCapacity, or that no city is loaded. Only halls that matched and can't be had make it
    // false.
    return !isForHalls;
}

// Goes by what designers listed, so a currency that GetTierForCurrency counts as T1 for want of an
// entry is missing here.
std::vector<Currency> EventSkillController::GetAllTierCurrencies(ResourceTier tier) const {
    std::vector<Currency> all;
    if (!settings) return all;
    for (const auto& [currency, its] : settings->currencyTierSettings) {
        if (tier == ResourceTier::A || its == tier) all.push_back(currency);
    }
    return all;
}

// ---- as a reward ----

namespace {

// Gives levels of a skill. It looks the skill up each time it is asked, so it can be made before
// the event's city is loaded; the config is held by reference and must outlive it.
class EventSkillReward : public IReward {
public:
    EventSkillReward(const EventSkillConfig& config, int amount) : config(config), amount(amount) {}
    Currency RewardId() const override { throw NotImplemented("a skill is no currency"); }
    BigNumber RewardAmount() const override { return amount; }
    Gain Brings() const override {
        const SkillController* skill = Skill();
        if (!skill) return Gain::Nothing("{gain.notHere}");
        if (const Gain gain = skill->Brings(); gain.IsNothing()) return gain;
        // At level 8 of 10 a reward of 5 has room for 2 and is announced as a part.
        const int left = config.maxLevel - skill->Level();
        return left < amount ? Gain::Part("{gain.levels}", {Tokens::Amount(left)}) : Gain();
    }
    void Claim(CurrencyAddContext) override {
        SkillController* skill = Skill();
        if (!skill) return;
        // A finished skill gets no level and analytics hear nothing, yet EarnedMessage still goes
        // out below.
        if (!skill->IsMaxLevel()) skill->LevelUpAndTell(amount);
        Message::Publish(EarnedMessage{});
    }
    RewardClaimedSkins ClaimedSkin() const override {
        return {{.targetType = TargetType::Skills, .sprite = config.picture, .rewardInfo = nullptr, .amount = amount}};
    }

private:
    // Of use only in its own event.
    SkillController* Skill() const {
        const auto* skills = ServicesRegistry::Get<IEventSkillController>();
        const BaseEventController* event = BaseEventController::Current();
        // The event is compared as well, because another event may have a skill of the same type.
        return skills && event && event->ID() == config.eventID ? skills->GetSkill(config.skillType) : nullptr;
    }

    const EventSkillConfig& config;
    const int amount;
};

class EventSkillRewardInfo : public IRewardInfo {
public:
    EventSkillRewardInfo(const EventSkillConfig& config, int amount) : config(config), amount(std::to_string(amount)) {}
    SpriteSource Icon() const override { return config.picture; }
    std::string Name() const override { return config.Name(); }
    std::string Description(const TokenList& tokens = {}) const override { return config.Description(tokens); }
    std::string Amount() const override { return amount; }

private:
    const EventSkillConfig& config;
    const std::string amount;
};

}  // namespace

std::shared_ptr<IReward> EventSkillConfig::CreateReward(int amount, bool) const {
    return std::make_shared<EventSkillReward>(*this, amount);
}
std::shared_ptr<IRewardInfo> EventSkillConfig::AsRewardInfo(int amount) const {
    return std::make_shared<EventSkillRewardInfo>(*this, amount);
}

// ---- in the city ----

SingleCurrencyInstance EventSkillsBalanceModifierService::ModifyModuleCost(SingleCurrencyInstance cost) const {
    if (const auto* skills = ServicesRegistry::Get<IEventSkillController>())
        cost.amount *= skills->BuildAndUpgradeCostMultiplier(cost.type);
    return cost;
}

SingleCurrencyInstance EventSkillsBalanceModifierService::ModifyPropertyCost(SingleCurrencyInstance cost) const {
    // The qualified name calls this very version, so a subclass that overrides ModifyModuleCost
    // doesn't change the price of properties through it.
    return EventSkillsBalanceModifierService::ModifyModuleCost(std::move(cost));
}

float EventSkillsBalanceModifierService::GetProductionTime(float baseValue, Currency currency, RefContext) const {
    const auto* skills = ServicesRegistry::Get<IEventSkillController>();
    return skills ? skills->ProductionTimeMultiplier(currency) * baseValue : baseValue;
}

// The skill and the store multiply one another, but the store only for EventLevelResource: 100
// with a skill of 1.5 and a store multiplier of 2 gives 300. Either service may be absent and then
// changes nothing.
BigNumber EventSkillsBalanceModifierService::GetProductionAmount(BigNumber baseValue, Currency currency,
                                                                 RefContext module) const {
    if (const auto* skills = ServicesRegistry::Get<IEventSkillController>())
        baseValue *= skills->ProductionAmountMultiplier(currency, module);
    const auto* store = ServicesRegistry::Get<IEventStoreController>();
    return store && currency == Currency::EventLevelResource ? baseValue * store->LevelResourceMultiplier() : baseValue;
}

}  // namespace dawn
