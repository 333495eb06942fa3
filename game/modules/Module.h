#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/reactive/Property.h"
#include "framework/core/SequenceSSM.h"
#include "framework/entities/EntityController.h"
#include "framework/entities/EntityRx.h"
#include "framework/presentation/Effects.h"
#include "framework/time/Timers.h"
#include "game/modules/ModuleManagers.h"
#include "game/modules/ModuleObjectID.h"
#include "game/modules/ModuleSettings.h"
#include "game/resources/ResourceSkin.h"

namespace dawn {

class IAgent;
class ModuleBehaviour;
class ModulePropertyController;
class PropertyEffectInfo;
struct ModulePropertiesSettings;

struct ModuleStatus : Component {
    // Levels of properties count from 1. Those that the save does not know yet begin there.
    Property<int>& GetPropertyLevel(size_t index);
    void Save(SaveStream& s) override;

    Property<bool> hasSomethingNew{false};
    Property<int> level{0};                                    // 0: not built
    Property<std::shared_ptr<SimpleTimer>> constructionTimer;  // none while nothing is built
    std::vector<std::unique_ptr<Property<int>>> properties;
};

enum class ConstructionResult { None, AlreadyConstructing, NotEnoughBuilders, NotEnoughResources, ConstructionStarted };

// A building of the city: the generator, a dormitory, a production hall. Its level grows by one with each construction,
// which takes builders, resources and time (ConstructionController.h). In between, its properties grow
// (ModuleProperty.h). Its scene object only follows it (ModuleBehaviour.h).
//
//     if (module.CanStartConstruction(false)) result = module.TryStartConstruction();
//
// Each kind of module derives from this class.
class ModuleController : public MainController, public IManagedModule {
public:
    ModuleController();
    ~ModuleController() override;

    // ---- what it is ----

    dawn::RefContext RefContext() const override { return refContext; }
    void SetRefContext(dawn::RefContext context) { refContext = context; }
    std::string BaseName() const { return commonSettings->Name(GetEntity()); }
    std::string Name() const override { return BaseName(); }
    std::string Description() const { return commonSettings->description.Localize(); }
    const ModuleCommonSettings& CommonSettings() const { return *commonSettings; }
    dawn::ModuleType ModuleType() const { return commonSettings->moduleType; }
    std::string ModuleInvariant() const { return commonSettings->ModuleInvariant(); }
    // A small picture for signs.
    virtual SpriteSource PreviewIcon() const {
        return commonSettings->previewIcon.IsEmpty() ? commonSettings->icon : commonSettings->previewIcon;
    }
    SpriteSource GetPreviewPicture(int level) const;
    // What the module yields.
    virtual const IResourceSkin& ResourceSkin() const = 0;

    // ---- its place in the city ----

    void SetBehaviour(ModuleBehaviour& inScene);
    ModuleBehaviour* InScene() const { return behaviour.Get(); }

    // ---- construction ----

    const Property<int>& Level() const { return status->level; }
    void SetLevel(int level) { status->level = level; }
    const Property<int>& VisualLevel() const { return visualLevel; }
    bool IsBuilt() const override { return status->level > 0; }
    int MaxLevel() const;
    bool IsMaxLevel() const { return status->level >= MaxLevel(); }
    Property<bool>& HasSomethingNew() { return status->hasSomethingNew; }

    const ModuleConstructionSettings::LevelInfo& NextLevel() const { return constructionSettings->Info(status->level); }
    // The module that must have grown before, if any.
    ModuleController* RequiredForNextLevel() const;
    // Tells when that module grows.
    Stream<Unit> RequirementChanged() const;
    // What the next level costs, and how long it takes to build.
    CurrencyInstance ConstructionCost() const;
    float ConstructionTime() const;

    const Property<bool>& IsConstructing() const { return isConstructing; }
    // Whether the player may see the module as one to build.
    const Property<bool>& VisibleForConstruction() const { return visibleForConstruction; }
    virtual bool CanStartConstruction(bool checkCost) const;
    // Takes the price and begins. Asks neither for the greatest level nor for the modules it requires.
    virtual ConstructionResult TryStartConstruction();
    bool TrySpeedUpConstruction();
    bool TryUseConstructionTicket(Currency ticketCurrency);

    // The queue of constructions keeps its timer here.
    const std::shared_ptr<SimpleTimer>& ConstructionTimer() const { return status->constructionTimer; }
    void SetConstructionTimer(std::shared_ptr<SimpleTimer> timer) { status->constructionTimer = std::move(timer); }
    virtual void OnConstructionFinished();
    // How much of it is still being built, 0 to 1.
    virtual float Scaffolding() const;

    // Lets an event hold the module's levels down. The function is asked each time.
    void SetLevelModifier(std::function<int()> maxLevel);

    // ---- properties ----

    const std::vector<std::shared_ptr<ModulePropertyController>>& Properties() const { return properties; }
    ModulePropertyController* Property0() const { return properties.empty() ? nullptr : properties[0].get(); }
    // The first of them must be far enough before the module can grow.
    std::vector<std::shared_ptr<ModulePropertyController>> PropertiesForUpgraded() const;
    const Property<bool>& CanBeUpgraded() const { return canBeUpgraded; }
    // Tells when one of these has grown, and each subscriber at once as well.
    Stream<Unit> PropertiesUpgraded() const;
    // Tells at once, and when the level of any property changes.
    Stream<Unit> PropertyLevels() const;
    // Tells of new levels, and of whatever else changes what the properties yield.
    Stream<Unit> PropertyEffects() const;
    // How one of its scene objects looks.
    const Property<int>& ObjectGrade(const ModuleObjectIndexedID& id) const;

    // ---- the rest ----

    const ModuleManagerInfo& ManagerInfo() const { return managerInfo; }
    void SetManagerEffectIcon(SpriteSource icon) { managerInfo.SetEffectIcon(std::move(icon)); }
    // Gives true where a tap on its building has done something else than open the usual screen.
    virtual bool TakeTap() { return false; }
    // Comes when the hero's figure is there.
    virtual void OnManagerActivated(IAgent& hero) {}
    // By how much the module's hero multiplies what it makes at the moment.
    float ManagerEffect() const;

    // What it takes from the generator.
    const Property<float>& OilConsumption() const { return oilConsumption; }
    float GetOilConsumption(int level) const;

    void SetEntity(Entity& e) override;
    // Comes when the city begins to live: its survivors are there.
    virtual void Activate() {}
    void Disable() override;

protected:
    void PrimeInitialization() override;
    virtual bool IsVisibleForConstruction() const;
    // The sign over it, which gets the module; none for modules without one.
    virtual const CanvasEffectInfo* ModuleInfoEffect() const;
    // Over the building, for as long as the module is there.
    CanvasEffectInstance ShowOverBuilding(const CanvasEffectInfo& effect);
    // How its property of that number works and is shown.
    virtual std::shared_ptr<PropertyEffectInfo> GetPropertyEffectInfo(int index) = 0;
    Lifetime& UntilDisabled() const { return dawn::UntilDisabled(GetEntity()); }
    bool IsRequirementMet() const;

private:
    void FollowStatus();
    void UpdateVisibleForConstruction();
    void FollowProperties();

    Handle<ModuleBehaviour> behaviour;
    dawn::RefContext refContext = dawn::RefContext::None;
    const ModuleCommonSettings* commonSettings = nullptr;
    const ModuleConstructionSettings* constructionSettings = nullptr;
    const ModulePropertiesSettings* propertiesSettings = nullptr;
    ModuleStatus* status = nullptr;

    Property<int> visualLevel;
    Property<bool> isConstructing, visibleForConstruction, canBeUpgraded;
    Property<float> oilConsumption;
    std::function<int()> levelModifier;
    const Property<int> noGrade{0};
    std::vector<std::shared_ptr<ModulePropertyController>> properties;
    ModuleManagerInfo managerInfo;
    CanvasEffectInstance moduleInfo;
};

}  // namespace dawn
