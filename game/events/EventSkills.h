#pragma once

#include "framework/entities/EntityController.h"
#include "game/modes/EventsMode.h"
#include "game/resources/BalanceModifier.h"
#include "game/resources/ResourceSkin.h"
#include "game/rewards/RewardInfo.h"

// Skills that last as long as an event: what its city builds, makes and sells becomes cheaper, faster or dearer by
// them. Nobody asks for levels. What a skill does is asked of the service, which has an answer also where there is no
// skill:
//
//     if (auto* skills = ServicesRegistry::Get<IEventSkillController>()) size *=
//     skills->StorehouseTruckCapacityMultiplier();
namespace dawn {

#define SKILL_TYPES(X)                                                                                                 \
    X(UpgradeAndBuildingCost, 0) X(ResourceCostT1, 1) X(ResourceCostT2, 2) X(ResourceCostT3, 3) X(TruckCapacity, 4)    \
    X(LevelResourceIncome, 5) X(LuckyChance, 6) X(ProductionTimeT1, 7) X(ProductionTimeT2, 8) X(ProductionTimeT3, 9)   \
    X(EventCashIncome, 10)                                                                                             \
    /* of one production hall each */                                                                                  \
    X(EventCashIncomeA1, 11) X(EventCashIncomeB1, 12) X(EventCashIncomeB2, 13) X(EventCashIncomeB3, 14)                \
    X(EventCashIncomeC1, 15) X(EventCashIncomeC2, 16) X(EventCashIncomeC3, 17) X(EventCashIncomeC4, 18)                \
    X(EventCashIncomeC5, 19) X(EventCashIncomeC6, 20) X(EventCashIncomeD1, 21) X(EventCashIncomeD2, 22)
NAMED_ENUM(SkillType, int32_t, SKILL_TYPES)

#define SKILL_EFFECT_TYPES(X)                                                   \
    X(BasePerLevel, 0)           /* base * level */                             \
    X(BaseWithHoldInPowLevel, 1) /* (base - holding * level) ^ level */
NAMED_ENUM(ESkillEffectType, int32_t, SKILL_EFFECT_TYPES)

#define RESOURCE_TIERS(X) X(T1, 0) X(T2, 1) X(T3, 2) X(A, 3) /* all of them */
NAMED_ENUM(ResourceTier, int32_t, RESOURCE_TIERS)

#define SKILL_VALUE_TYPES(V) V(None, 0) V(X, 1) V(Percent, 2)
NAMED_ENUM(EValueType, int32_t, SKILL_VALUE_TYPES)
std::string FormatValueType(EValueType type, float value);

struct SkillEffectSettings {
    ESkillEffectType skillEffectType = ESkillEffectType::BaseWithHoldInPowLevel;
    float baseCoefficient = 0, holdingCoefficient = 0;

    float GetEffectValue(int level) const;
    void Describe(Fields& fields);
};

// The price grows by one more for each of the levels that is reached.
struct SkillCostSettings {
    int baseValue = 1;
    std::vector<int> increasedOnLevels;

    int GetCost(int currentLevel) const;
    void Describe(Fields& fields);
};

// Rewards give levels of the skill: { item: "RanchTruckSkill", amount: 2 }.
class EventSkillConfig : public Asset, public IResourceSkin, public IRewardItem {
public:
    EventID eventID = EventID::Ranch;
    SkillType skillType = SkillType::UpgradeAndBuildingCost;
    int maxLevel = 10;
    std::string analyticsId;
    // [amount] is what the skill does, [level] what it will do at the next one.
    LocalizableText titleText, descriptionText, progressDescriptionText;
    SpriteSource picture;
    EValueType valueType = EValueType::None;
    Color descriptionValueColor = Color::White(), progressDescriptionValueColor = Color::White();
    SkillEffectSettings effect;

    SpriteSource Icon() const override { return picture; }
    std::string Name() const override { return titleText.Localize(); }
    std::string Description(const TokenList& tokens = {}) const override { return descriptionText.Localize(tokens); }

    dawn::RewardType RewardType() const override { return dawn::RewardType::EventSkill; }
    std::shared_ptr<IReward> CreateReward(int amount, bool silent) const override;
    std::shared_ptr<IRewardInfo> AsRewardInfo(int amount) const override;

    void Describe(Fields& fields) override;
    void OnLoaded() override;
};

struct EventSkillSettings : SettingsComponent {
    SkillCostSettings costSettings;
    OrderedMap<Currency, ResourceTier> currencyTierSettings;
    std::vector<Handle<EventSkillConfig>> skillSettings;  // in the order in which they are shown
    bool needPurgeSkills = true;                          // the skills are forgotten when the event is over

    ResourceTier GetTierForCurrency(Currency currency) const;
    void Describe(Fields& fields) override;
};

struct SkillLevelStatus {
    SkillType type{};
    Property<int> value;  // 0 while it is locked
    void Save(SaveStream& s) { s(type, value); }
};
struct EventSkillStatus : Component {
    std::vector<std::shared_ptr<SkillLevelStatus>> skills;  // in the order in which they were first needed

    std::shared_ptr<SkillLevelStatus> Get(SkillType type);
    void Save(SaveStream& s) override;
};

class SkillController {
public:
    SkillController(const SkillCostSettings& cost, const EventSkillConfig& config,
                    std::shared_ptr<SkillLevelStatus> level)
        : config(config), cost(cost), level(std::move(level)) {}

    const EventSkillConfig& config;

    SkillType Type() const { return config.skillType; }
    const Property<int>& Level() const { return level->value; }
    bool Unlocked() const { return Level() > 0; }
    bool IsMaxLevel() const { return Level() >= config.maxLevel; }
    float Effect() const { return GetEffect(Level()); }
    float GetEffect(int atLevel) const { return config.effect.GetEffectValue(atLevel); }
    SingleCurrencyInstance LevelUpCost() const;
    // What another level would bring: nothing where the city can't have what it is for.
    Gain Brings() const;
    // Raises the level, but never above the highest one.
    void LevelUp(int up);
    // Raises the level for a player who has paid for it, or won it: analytics are told.
    void LevelUpAndTell(int up);
    // Takes the price and raises the level, without any screen.
    bool TryLearn();

    SpriteSource Icon() const { return config.picture; }
    std::string Name() const { return config.Name(); }
    // Says what the skill does; of one that nobody has learnt yet, what its first level will do.
    std::string Description() const;
    // Says what so many levels more would change.
    std::string DescriptionProgress(int progress) const;

private:
    std::string Value(float effect, const Color& color) const;
    const SkillCostSettings& cost;
    const std::shared_ptr<SkillLevelStatus> level;
};

// Registered while the event's city is loaded.
class IEventSkillController {
public:
    virtual ~IEventSkillController() = default;
    virtual const std::vector<std::unique_ptr<SkillController>>& Skills() const = 0;
    // Gives none where the event has no skill of that type.
    virtual SkillController* GetSkill(SkillType type) const = 0;
    // Whether one of the halls that the skill is for stands, or can be built. Also true for a skill that is for the
    // whole city.
    virtual bool HasHallFor(SkillType type) const = 0;
    virtual float LuckyChance() const = 0;  // percent
    virtual float StorehouseTruckCapacityMultiplier() const = 0;
    virtual float StorehouseResourcePriceMultiplier(Currency currency) const = 0;
    virtual float BuildAndUpgradeCostMultiplier(Currency currency) const = 0;
    virtual float ProductionTimeMultiplier(Currency currency) const = 0;
    virtual float ProductionAmountMultiplier(Currency currency, RefContext module) const = 0;
    virtual std::vector<Currency> GetAllTierCurrencies(ResourceTier tier) const = 0;
};

class EventSkillController : public EntityController, public IEventPart, public IEventSkillController {
public:
    void SetEntity(Entity& e) override;

    const std::vector<std::unique_ptr<SkillController>>& Skills() const override { return skills; }
    SkillController* GetSkill(SkillType type) const override;
    bool HasHallFor(SkillType type) const override;
    float LuckyChance() const override { return EffectOf(SkillType::LuckyChance, 0); }
    float StorehouseTruckCapacityMultiplier() const override { return EffectOf(SkillType::TruckCapacity, 1); }
    float StorehouseResourcePriceMultiplier(Currency currency) const override;
    float BuildAndUpgradeCostMultiplier(Currency currency) const override;
    float ProductionTimeMultiplier(Currency currency) const override;
    float ProductionAmountMultiplier(Currency currency, RefContext module) const override;
    std::vector<Currency> GetAllTierCurrencies(ResourceTier tier) const override;

    void ResetAllSkills();

    void BeforeLoad(Lifetime& whileLoaded) override {
        ServicesRegistry::Register<IEventSkillController>(whileLoaded, *this);
    }
    void OnEventFinished() override;

private:
    void LoadSkills();
    float EffectOf(SkillType type, float withoutIt) const;
    // The type for the currency's tier: `first`, or one of the two that follow it.
    SkillType ForTier(SkillType first, Currency currency) const;

    const EventSkillSettings* settings = nullptr;
    EventSkillStatus* status = nullptr;
    std::vector<std::unique_ptr<SkillController>> skills;
};

// What the skills make of prices, times and amounts in the event's city.
class EventSkillsBalanceModifierService : public IBalanceModifierService {
public:
    using IBalanceModifierService::ModifyModuleCost;
    SingleCurrencyInstance ModifyModuleCost(SingleCurrencyInstance cost) const override;
    SingleCurrencyInstance ModifyPropertyCost(SingleCurrencyInstance cost) const override;
    float GetProductionTime(float baseValue, Currency currency, RefContext module) const override;
    BigNumber GetProductionAmount(BigNumber baseValue, Currency currency, RefContext module) const override;
};

}  // namespace dawn
