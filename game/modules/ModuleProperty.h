#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Context.h"
#include "game/modules/Module.h"
#include "game/modules/PropertyTables.h"

namespace dawn {

class TargetImage;

#define VISUAL_CHANGES(X) X(New, 0) X(Grade, 1)
NAMED_ENUM(VisualChange, int32_t, VISUAL_CHANGES)

// What each level of a property changes in the module's scene.
struct VisualInfo {
    struct ElementInfo {
        int level = 1;   // of the property
        std::string ID;  // the kind of equipment
        VisualChange type = VisualChange::New;
        int grade = 1;  // what it looks like from then on
        int index = 0;  // the last one of its kind that changes; those before it do too

        ModuleObjectIndexedID IndexedID() const { return {ID, index}; }
        // Photographs such a piece for that place on a screen. False where nobody can.
        bool ShowPicture(TargetImage& place) const;
        void Describe(Fields& fields);
    };
    std::vector<ElementInfo> table;  // by level

    // Finds the last change up to that level, if any.
    const ElementInfo* GetUpgradedObject(int level) const;
    // Finds the change at exactly that level, if any.
    const ElementInfo* UpgradeAtLevel(int level) const;
    const ElementInfo* UpgradeAtLevel(int level, const ModuleObjectIndexedID& id) const;
    void Describe(Fields& fields) { FIELDS(table); }
};

#define MODULE_UPGRADE_MODES(X) X(Main, 1) X(MainAndAdditional, 2)
NAMED_ENUM(ModuleUpgradeMode, int32_t, MODULE_UPGRADE_MODES)

// The equipment that players improve between two constructions.
struct ModulePropertiesSettings : SettingsComponent {
    struct PropertySettings {
        std::shared_ptr<ICostInfo> cost;
        LevelingInfo leveling;
        LevelEffectInfo effect;
        VisualInfo visual;

        BigNumber GetEffect(int level, bool withBonus) const;
        void Describe(Fields& fields);
    };
    // So many of the first ones must reach their cap before the module can grow.
    ModuleUpgradeMode moduleUpgradeMode = ModuleUpgradeMode::Main;
    std::vector<PropertySettings> properties;

    void Describe(Fields& fields) override;
};

// How pieces of equipment are called.
class ModuleObjectNamesConfig : public Asset {
public:
    OrderedMap<std::string, LocalizableText> names;
    static std::string NameOf(const std::string& id);
    void Describe(Fields& fields) override { FIELDS(names); }
};

// Later cities begin with better equipment.
class ModuleObjectTierConfig : public Asset {
public:
    struct CenterInfo {
        int centerNumber = 1;         // from this city on...
        int startingVisualLevel = 1;  // ...the first grade looks like this one
        void Describe(Fields& fields);
    };
    std::vector<CenterInfo> settings, eventSettings;  // the last that fits counts

    int GetVisualLevel(int grade, int centerNumber, bool isEvent) const;
    // The look that this grade has in the loaded city.
    static int VisualLevelOf(int grade);
    void Describe(Fields& fields) override;
};

#define PROPERTY_EFFECT_TYPES(X) \
    X(Default, 0) X(Time, 1) X(Speed, 2) X(Rest, 3) X(CureChance, 4) X(WaterCapacity, 5) X(OilCapacity, 6)
NAMED_ENUM(PropertyEffectType, int32_t, PROPERTY_EFFECT_TYPES)

// What a property's effect means: seconds, a share, an amount of a resource.
class PropertyEffectInfo {
public:
    virtual ~PropertyEffectInfo() = default;
    virtual PropertyEffectType Type() const { return PropertyEffectType::Default; }
    virtual const IResourceSkin& Skin() const;
    virtual BigNumber GetValue(BigNumber baseValue) const { return baseValue; }
    // What the module has more of when the effect grows by that much: heroes, moods and boosts count as they do there.
    virtual BigNumber Adds(BigNumber difference) const { return GetValue(difference); }
    // One signal at once, and one whenever the value changes for a reason outside the property.
    virtual Stream<Unit> UpdateObservable() const { return Stream<Unit>::Of({}); }
};

class SimpleEffectInfo : public PropertyEffectInfo {
public:
    // `factor` is what the module makes of it at present.
    explicit SimpleEffectInfo(PropertyEffectType type, std::function<float()> factor = {})
        : type(type), factor(std::move(factor)) {}
    PropertyEffectType Type() const override { return type; }
    BigNumber Adds(BigNumber difference) const override { return factor ? difference * factor() : difference; }

private:
    PropertyEffectType type;
    std::function<float()> factor;
};

// How each kind of effect is shown.
class PropertyEffectSkins : public Asset {
public:
    OrderedMap<PropertyEffectType, Handle<ResourceSkin>> skins;
    void Describe(Fields& fields) override { FIELDS(skins); }
};

// One property of one module. Its level begins at 1.
class ModulePropertyController : public Object, public std::enable_shared_from_this<ModulePropertyController> {
public:
    using EffectInfo = PropertyEffectInfo;

    ModulePropertyController(ModuleController& module, int index, Property<int>& level,
                             const ModulePropertiesSettings::PropertySettings& settings,
                             std::shared_ptr<PropertyEffectInfo> effectInfo);
    void Begin(Lifetime& life);

    ModuleController& Module() const { return module; }
    int Index() const { return index; }
    const Property<int>& Level() const { return level; }
    int LevelCap() const { return LevelCapAt(module.Level()); }
    int LevelCapAt(int moduleLevel) const { return settings.leveling.GetCap(moduleLevel); }
    int MaxLevelCap() const { return settings.leveling.GetCap(module.MaxLevel()); }
    bool IsCappedLevel() const { return level >= LevelCap(); }
    int MaxLevel() const { return settings.leveling.MaxLevel(); }
    bool IsMaxLevel() const { return level >= MaxLevel(); }
    // How far the level has come within its tier, from 0 to 1.
    float Progress() const;
    // How far it has come from what the module's last level allowed to what this one does.
    float CapProgress() const;
    int NextTierLevel() const { return settings.leveling.GetNextTier(level); }
    float GetEffectMultiplierAtLevel(int ofLevel) const { return settings.leveling.GetLastEffectMultiplier(ofLevel); }

    BigNumber GetBaseEffect(int ofLevel, bool withBonus) const { return settings.GetEffect(ofLevel, withBonus); }
    BigNumber GetEffect(int ofLevel, bool withBonus) const {
        return effectInfo->GetValue(settings.GetEffect(ofLevel, withBonus));
    }
    BigNumber BaseEffect() const { return GetBaseEffect(level, true); }
    BigNumber Effect() const { return GetEffect(level, true); }
    const IResourceSkin& EffectSkin() const { return effectInfo->Skin(); }
    PropertyEffectType EffectType() const { return effectInfo->Type(); }
    Stream<Unit> EffectUpdateObservable() const { return effectInfo->UpdateObservable(); }
    // What the next level adds at present, "+5%"; none where there is nothing to say.
    std::string DisplayedUpgradeEffect() const;

    bool CanUpgrade() const { return !IsMaxLevel() && !IsCappedLevel(); }
    SingleCurrencyInstance UpgradeCost() const { return settings.cost->Get(level + 1); }
    bool TryUpgrade();
    // Raises the level without taking a price.
    void Upgrade();

    // The equipment that changes at that level.
    std::string Name(int atLevel) const;
    const VisualInfo& Visual() const { return settings.visual; }
    SceneObject* GetUpgradingObject(int atLevel) const;
    // The place of the object that this level changes, or else of the module.
    Vector3 FocusTarget(int atLevel) const;
    // Gives none for equipment that no change of this property concerns.
    const Property<int>* ObjectGrade(const ModuleObjectIndexedID& id) const;

private:
    void UpdateGrades(int newLevel);

    ModuleController& module;
    const int index;
    Property<int>& level;
    const ModulePropertiesSettings::PropertySettings& settings;
    std::shared_ptr<PropertyEffectInfo> effectInfo;
    OrderedMap<ModuleObjectIndexedID, std::shared_ptr<Property<int>>> objects;
};

// For effects in the scene. The sender is the property, the subject the scene object that changes, if any.
struct PropertyUpgradeMessage : BaseContextMessage {
    using BaseContextMessage::BaseContextMessage;
};
struct PropertyTierUpgradeMessage : BaseContextMessage {
    using BaseContextMessage::BaseContextMessage;
};

}  // namespace dawn
