#pragma once

#include "game/modules/Module.h"
#include "game/modules/ModuleLooks.h"
#include "game/rewards/RewardInfo.h"

// Looks that the player earns for his modules. They are his in all cities.
namespace dawn {

// One look. It is a reward like any other: { item: "TeapotGenerator" }.
class ModuleSkinConfig : public Asset, public IRewardItem {
public:
    int index = 0;  // its place among those of its kind of module; 0 is the module as it is built
    dawn::ModuleType moduleType = dawn::ModuleType::OilModule;
    LocalizableText title;
    SpriteSource picture;
    BuildingLook look;

    dawn::RewardType RewardType() const override { return dawn::RewardType::ModuleSkin; }
    std::shared_ptr<IReward> CreateReward(int amount, bool silent) const override;
    std::shared_ptr<IRewardInfo> AsRewardInfo(int amount) const override;
    void Describe(Fields& fields) override;
};

#define MODULE_SKIN_AVAILABILITIES(X) X(Always, 0) X(RestrictCity, 1)
NAMED_ENUM(ModuleSkinAvailability, int32_t, MODULE_SKIN_AVAILABILITIES)

// Set on the module: the looks that it can wear.
struct ModuleSkinSettings : SettingsComponent {
    std::vector<Handle<const ModuleSkinConfig>> skinConfigs;  // in the order of their indices
    ModuleSkinAvailability availability = ModuleSkinAvailability::Always;
    int startCity = 1;  // with RestrictCity: the first one where they show

    // Finds a look by its index; for one from a larger game, the last look. None where looks don't show.
    const ModuleSkinConfig* TryGetConfig(int index) const;
    void Describe(Fields& fields) override;
};

// Set on the account: how lists of rewards show any of them.
struct ModuleSkinMechanicSettings : SettingsComponent {
    Handle<const ResourceSkin> resourceSkin;
    void Describe(Fields& fields) override { FIELDS(resourceSkin); }
};

struct ModuleSkinStatusEntry {
    ModuleType moduleType = ModuleType::OilModule;
    std::vector<bool> unlocked{true};
    int currentSkin = 0;

    bool IsUnlocked(int index) const {
        return index >= 0 && static_cast<size_t>(index) < unlocked.size() && unlocked[static_cast<size_t>(index)];
    }
    void Unlock(int index);
    void Save(SaveStream& s);
};
struct ModuleSkinStatus : Component {
    std::vector<ModuleSkinStatusEntry> entries;
    ModuleSkinStatusEntry& GetOrAddEntry(ModuleType type);
    void Save(SaveStream& s) override { s(entries); }
};

class ModuleSkinService : public EntityController, public IModuleLooks {
public:
    // Gives the skins that the module can wear, or none.
    const ModuleSkinSettings* SkinsOf(const ModuleController& module) const;
    const ModuleSkinConfig* ActiveSkin(const ModuleController& module) const;
    bool IsUnlocked(const ModuleSkinConfig& config) const {
        return status->GetOrAddEntry(config.moduleType).IsUnlocked(config.index);
    }
    void Unlock(const ModuleSkinConfig& config) { status->GetOrAddEntry(config.moduleType).Unlock(config.index); }
    // Dresses the module in that look. False for one that is locked.
    bool TryApply(const ModuleSkinConfig& config);
    // Shows the look on its module, without wearing it. None ends that.
    void Preview(const ModuleSkinConfig* config);
    const IResourceSkin* ResourceSkin() const { return settings ? settings->resourceSkin.Get() : nullptr; }

    const BuildingLook* LookOf(const ModuleController& module) const override;
    Stream<Unit> OnLooksChanged() const override { return changed.Stream(); }

    void SetEntity(Entity& e) override;
    void Disable() override { registered.Renew(); }

private:
    ModuleSkinStatus* status = nullptr;
    const ModuleSkinMechanicSettings* settings = nullptr;
    Handle<const ModuleSkinConfig> preview;
    Subject<Unit> changed;
    Lifetime registered;
};

}  // namespace dawn
