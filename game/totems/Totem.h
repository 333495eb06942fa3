#pragma once

#include <vector>

#include "engine/reactive/Property.h"
#include "framework/core/SaveStream.h"
#include "game/cards/interface/ModuleTotems.h"
#include "game/rewards/RewardInfo.h"

// What totems are. Who keeps them: TotemsMechanic.h; what they do in a module: TotemsModuleController.h.
namespace dawn {

class ModuleController;

// `Default` stands for the rarity that the kind of totem has.
#define TOTEM_RARITIES(X)                                                                                        \
    X(Default, 0) X(Common, 1) X(CommonPlus, 2) X(Rare, 3) X(RarePlus, 4) X(Epic, 5) X(EpicPlus, 6) X(Legendary, 7)
NAMED_ENUM(TotemRarity, uint8_t, TOTEM_RARITIES)

// These raise an ArgumentOutOfRange for a rarity without a next one, or without a name.
TotemRarity GetNextRarity(TotemRarity rarity);
std::string ToAnalyticsName(TotemRarity rarity);
constexpr bool CanBeUpgraded(TotemRarity rarity) { return rarity != TotemRarity::Legendary; }

// What is melted together must be the same, or only of the same type and rarity.
enum class TotemUpgradeRules { Strict, Typed };
TotemUpgradeRules GetUpgradeRules(TotemRarity rarity);

// A module has one place for each type. `Random` is only a picture.
#define TOTEM_TYPES(X) X(Random, -1) X(TypeA, 0) X(TypeB, 1) X(TypeC, 2)
NAMED_ENUM(TotemType, int32_t, TOTEM_TYPES)
std::string ToAnalyticsName(TotemType type);

#define TOTEM_EFFECT_KINDS(X)                                                                      \
    X(DummyEffect, 0) X(IncreaseProduction, 1) X(DecreaseConsumption, 2) X(SpeedUpProduction, 3)   \
    X(HeroMultiplier, 4) X(OtherTotemsMultiplier, 5) X(RestAfterProduction, 6)
NAMED_ENUM(TotemEffectKind, int32_t, TOTEM_EFFECT_KINDS)

// In content: ["IncreaseProduction", 8].
struct TotemEffect {
    TotemEffectKind kind = TotemEffectKind::DummyEffect;
    float x = 8;  // in percent; for RestAfterProduction, points of a need in each second

    std::string AnalyticsName() const;
    std::string Value() const;  // "" for an effect that does nothing
    std::string Name() const;
    std::string Description() const;
    // What the effect adds to that factor of a module.
    float Term(TotemEffectType factor) const;
    void Describe(Fields& fields);
};

class TotemEffectsConfig : public Asset {
public:
    std::vector<TotemEffect> effects;  // from Common to Legendary
    // Finds the effect for that rarity, or the nearest where there are fewer.
    const TotemEffect& GetEffect(TotemRarity rarity) const;
    void Describe(Fields& fields) override { FIELD(effects, FieldRule{.least = 7, .most = 7, .required = true}); }
};

class TotemUiConfig : public Asset {
public:
    struct EffectTexts {
        LocalizableText name, description;
        void Describe(Fields& fields);
    };
    OrderedMap<TotemEffectKind, EffectTexts> effects;
    OrderedMap<TotemRarity, LocalizableText> rarities;
    std::vector<SpriteSource> typeIcons;
    SpriteSource randomType;

    // Finds the settings in the game's content.
    static const TotemUiConfig& Get();
    std::string GetRarityName(TotemRarity rarity) const;  // "" for none
    const SpriteSource& GetTypeIcon(TotemType type) const;
    void Describe(Fields& fields) override;
};

class ITotemSkin {
public:
    virtual ~ITotemSkin() = default;
    virtual TotemRarity Rarity() const = 0;
    virtual TotemType Type() const = 0;
    virtual SpriteSource Icon() const = 0;
};

// A kind of totems. It can be a reward: { item: "SunDisc", amount: 2 }
class TotemConfig : public Asset, public IResourceSkin, public IRewardItem {
public:
    LocalizableText title;
    TotemRarity rarity = TotemRarity::Common;  // players get it with this rarity
    TotemType type = TotemType::TypeA;
    SpriteSource iconSource;
    Handle<TotemEffectsConfig> effectsConfig;

    const std::string& StringId() const { return Asset::Name(); }
    const TotemEffect& GetEffect(TotemRarity of) const { return effectsConfig->GetEffect(of); }

    SpriteSource Icon() const override { return iconSource; }
    std::string Name() const override { return title.Localize(); }
    std::string Description(const TokenList& = {}) const override { return GetEffect(rarity).Description(); }

    dawn::RewardType RewardType() const override { return dawn::RewardType::Totem; }
    std::shared_ptr<IReward> CreateReward(int amount, bool silent) const override;
    std::shared_ptr<IRewardInfo> AsRewardInfo(int amount) const override;

    void Describe(Fields& fields) override;
};

struct TotemID {
    int32_t ID = 0;  // the number of its TotemConfig
    TotemRarity Rarity = TotemRarity::Default;

    bool operator==(const TotemID&) const = default;
    std::string ToString() const { return Format("Totem ID: {0}, Rarity: {1}", ID, Rarity); }
    void Save(SaveStream& s);
};

// What the player has of one kind in one rarity.
struct TotemData : Object, IBinarySerializable {
    TotemID ID;
    Property<int> TotalAmount{0};
    int BookedAmount = 0;  // how many of them stand in modules of the loaded city

    bool IsAvailable() const { return BookedAmount < TotalAmount; }
    int AvailableAmount() const { return std::max(0, TotalAmount - BookedAmount); }
    void Save(SaveStream& s) override;
};

class Totem : public Mortal, public ITotemSkin {
public:
    Totem(const TotemConfig& config, std::shared_ptr<TotemData> data) : config(config), data(std::move(data)) {}

    const TotemConfig& Config() const { return config; }
    const TotemID& ID() const { return data->ID; }
    const std::string& StringId() const { return config.StringId(); }
    TotemRarity Rarity() const override { return data->ID.Rarity; }
    TotemType Type() const override { return config.type; }
    SpriteSource Icon() const override { return config.iconSource; }
    std::string Name() const { return config.Name(); }
    std::string Description() const { return Effect().Description(); }
    const TotemEffect& Effect() const { return config.GetEffect(Rarity()); }

    const Property<int>& Total() const { return data->TotalAmount; }
    int Used() const { return data->BookedAmount; }
    bool IsAvailable() const { return data->IsAvailable(); }
    int AvailableAmount() const { return data->AvailableAmount(); }
    // The modules of the loaded city where they stand, one entry for each.
    const std::vector<Handle<ModuleController>>& Modules() const { return modules; }

private:
    friend class TotemsMechanic;
    friend class TotemsModuleController;
    bool Book();

    const TotemConfig& config;
    const std::shared_ptr<TotemData> data;
    std::vector<Handle<ModuleController>> modules;
};

}  // namespace dawn
