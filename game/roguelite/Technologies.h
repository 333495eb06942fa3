#pragma once

#include "framework/assets/SpriteLoader.h"
#include "framework/entities/EntityController.h"
#include "game/events/EventSkills.h"
#include "game/resources/CurrencyInstance.h"
#include "game/roguelite/RogueliteGambling.h"

// What players learn in one run and have in all that follow: how far a module is at the beginning and how far it can
// grow, what there is in the store, and how good the cards of the draw are.
namespace dawn {

// Saves hold the numbers, analytics the names.
#define TECHNOLOGY_TYPES(X)                                                                                            \
    X(Canteen, 0) X(HousesA1, 1) X(HousesB1, 2) X(HousesB2, 3) X(HousesB3, 4)                                          \
    X(ModuleA1, 5) X(ModuleD1, 6) X(ModuleC1, 7) X(ModuleC3, 8) X(ModuleB2, 9) X(ModuleD2, 10) X(ModuleB1, 11)         \
    X(ModuleC4, 12) X(ModuleB3, 13) X(ModuleC5, 14) X(ModuleC6, 15) X(ModuleC2, 16)                                    \
    X(ResourceGamble, 17) X(ResourceStar, 18) X(ResourceA1, 19) X(ResourceD1, 20) X(ResourceC1, 21) X(ResourceC3, 22)  \
    X(ResourceB2, 23) X(ResourceD2, 24) X(ResourceB1, 25) X(ResourceC4, 26) X(ResourceB3, 27) X(ResourceC5, 28)        \
    X(ResourceC6, 29) X(ResourceC2, 30)                                                                                \
    X(GambleModuleRarity, 31) X(GambleResourceRarity, 32)
NAMED_ENUM(TechnologyType, int32_t, TECHNOLOGY_TYPES)

constexpr bool IsHouse(TechnologyType type) {
    return type >= TechnologyType::HousesA1 && type <= TechnologyType::HousesB3;
}
constexpr bool IsModule(TechnologyType type) { return type <= TechnologyType::ModuleC2 && !IsHouse(type); }
constexpr bool IsResource(TechnologyType type) {
    return type >= TechnologyType::ResourceGamble && type <= TechnologyType::ResourceC2;
}
constexpr bool IsGamble(TechnologyType type) { return type >= TechnologyType::GambleModuleRarity; }

class TechnologyConfig : public Asset {
public:
    TechnologyType type{};
    int startLevel = 0;
    LocalizableText label;
    std::optional<TechnologyType> requiredTechnology;
    int requiredTechnologyLevel = 1;

    virtual int MaxLevel() const = 0;
    // The price of the step from that level to the next, in RogueliteCash.
    virtual BigNumber GetCost(int level) const = 0;
    virtual void ActivateOnStartEvent(int level) const {}
    virtual void ActivateOnOpenCenter(int level) const {}
    virtual SpriteSource Picture(int level) const = 0;
    virtual SpriteSource Icon() const = 0;
    void Describe(Fields& fields) override;

protected:
    virtual bool IsValidType() const = 0;
    void OnLoaded() override;
};

// Has one entry for each level, from 0. A level without one is like the nearest.
template <class Tier>
class TechnologyConfigOf : public TechnologyConfig {
public:
    std::vector<Tier> tiers;

    const Tier& GetInfo(int level) const { return tiers.at(static_cast<size_t>(std::clamp(level, 0, MaxLevel()))); }
    int MaxLevel() const override { return static_cast<int>(tiers.size()) - 1; }
    BigNumber GetCost(int level) const override { return GetInfo(level).cost; }
    void Describe(Fields& fields) override {
        TechnologyConfig::Describe(fields);
        FIELD(tiers, AtLeast(1));
    }
};

// What a module begins a run with, and how far it can be built up in it. Houses come in pairs.
struct ModuleTechnologyTier {
    int startValue = 0, maxValue = 1;
    BigNumber cost;
    int secondStartValue = 0, secondMaxValue = 0;
    void Describe(Fields& fields);
};
class ModuleTechnologyConfig : public TechnologyConfigOf<ModuleTechnologyTier> {
public:
    RefContext moduleType = RefContext::None, secondModuleType = RefContext::None;

    void ActivateOnStartEvent(int level) const override;
    void ActivateOnOpenCenter(int level) const override;
    SpriteSource Picture(int level) const override;
    SpriteSource Icon() const override;
    void Describe(Fields& fields) override;

protected:
    bool IsValidType() const override {
        return IsHouse(type) == (secondModuleType != RefContext::None) && (IsHouse(type) || IsModule(type));
    }
};

struct ResourceTechnologyTier {
    BigNumber startValue, cost;
    void Describe(Fields& fields);
};
class ResourceTechnologyConfig : public TechnologyConfigOf<ResourceTechnologyTier> {
public:
    Currency resource = Currency::CenterResource1;

    // The module where the resource is made.
    RefContext GetRefContext() const;
    void ActivateOnStartEvent(int level) const override;
    SpriteSource Picture(int level) const override;
    SpriteSource Icon() const override;
    void Describe(Fields& fields) override;

protected:
    bool IsValidType() const override { return IsResource(type); }
};

struct GambleTechnologyTier {
    int value = 0;  // the weight that goes from common cards to each other rarity
    BigNumber cost;
    void Describe(Fields& fields);
};
class GambleTechnologyConfig : public TechnologyConfigOf<GambleTechnologyTier> {
public:
    EGamblingRewardGroup rewardGroup = EGamblingRewardGroup::Resources;
    SpriteSource picture;

    void ActivateOnOpenCenter(int level) const override;
    SpriteSource Picture(int) const override { return picture; }
    SpriteSource Icon() const override { return picture; }
    void Describe(Fields& fields) override;

protected:
    bool IsValidType() const override { return IsGamble(type); }
};

struct RogueliteTechnologiesSettings : SettingsComponent {
    std::vector<int> pointsToLevel;  // how many lead to each next tier; the last number holds for all further ones
    std::vector<Handle<const TechnologyConfig>> technologyConfigs;  // in the order in which they are shown

    int PointsToTier(int targetTier) const;
    int CalculateTier(int points) const;
    void Describe(Fields& fields) override;
};

struct TechnologyStatus {
    TechnologyType type{};
    Property<int> level;
    void Save(SaveStream& s) { s(type, level); }
};
struct RogueliteTechnologiesStatus : Component {
    std::vector<std::shared_ptr<TechnologyStatus>> technologies;
    BigNumber restoreSkillCurrency;  // what a patch gives back

    // Finds the status of the technology. A new one begins at that level.
    std::shared_ptr<TechnologyStatus> GetOrCreate(TechnologyType type, int startLevel);
    void Save(SaveStream& s) override;
};

class TechnologyController : public Object {
public:
    TechnologyController(const TechnologyConfig& config, std::shared_ptr<TechnologyStatus> status)
        : config(config), status(std::move(status)) {}

    const TechnologyConfig& config;

    TechnologyType Type() const { return config.type; }
    const Property<int>& Level() const { return status->level; }
    bool IsMaxLevel() const { return Level() >= config.MaxLevel(); }
    SingleCurrencyInstance LevelUpCost() const { return {Currency::RogueliteCash, config.GetCost(Level())}; }
    // Whether the next level can be paid for. What it requires besides is another question: see IsRequirementMet.
    bool CanUpgrade() const { return !IsMaxLevel() && LevelUpCost().CanSpend(); }
    // Raises the level, for those who have paid.
    void LevelUp();

private:
    const std::shared_ptr<TechnologyStatus> status;
};

class RogueliteTechnologyController : public EntityController {
public:
    void SetEntity(Entity& e) override;

    const std::vector<std::shared_ptr<TechnologyController>>& Technologies() const { return technologies; }
    // Gives none where the event has no technology of that type.
    TechnologyController* Find(TechnologyType type) const;
    bool IsRequirementMet(const TechnologyController& technology) const;
    // How many levels the player has learnt, above those that all begin with.
    const Property<int>& TotalTechnologyPoints() const { return points; }
    const Property<int>& TechnologyTier() const { return tier; }
    int TechnologyPointsToTier(int targetTier) const { return settings->PointsToTier(targetTier); }
    // Tells when any technology gets a new level.
    Stream<Unit> OnTechnologyUpgraded() const;

    void ActivateStartEventTechnologies() const;
    void ActivateOpenCenterTechnologies() const;

private:
    const RogueliteTechnologiesSettings* settings = nullptr;
    std::vector<std::shared_ptr<TechnologyController>> technologies;
    Property<int> points, tier;
};

void RegisterTechnologies(Types& types);

}  // namespace dawn
