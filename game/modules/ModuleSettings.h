#pragma once

#include <string>
#include <vector>

#include "framework/assets/SpriteLoader.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/entities/Component.h"
#include "framework/entities/EntityReferences.h"
#include "framework/localization/LocalizableText.h"
#include "game/cards/interface/Cards.h"
#include "game/resources/PriceItem.h"

// What designers set for a module, besides its properties: see PropertyTables.h.
namespace dawn {

#define MODULE_TYPES(X)                                                                                             \
    X(OilModule, 0) X(WatchTower, 1) X(FoodModule, 2) X(Dormitory, 3) X(ProductionModule_Universal, 4) X(Canteen, 5) \
    X(Storehouse, 6) X(Hospital, 7) X(ProductionModule_Foundry, 8) X(ProductionModule_Scrapyard, 9)                 \
    X(ProductionModule_Gas, 10) X(ProductionModule_Plant, 11) X(ProductionModule_Plastic, 12)                       \
    X(ProductionModule_Rubber, 13) X(ProductionModule_Workshop, 14) X(ProductionModule_Electric, 15)                \
    X(ProductionModule_Water, 16) X(ProductionModule_Greenery, 17) X(ProductionModule_Oil, 18)
NAMED_ENUM(ModuleType, int32_t, MODULE_TYPES)

// A number or word behind the name, for modules of which there are several.
struct ModuleNameSettings : SettingsComponent {
    int number = 1;
    void Describe(Fields& fields) override { FIELDS(number); }
};

struct ModuleCommonSettings : SettingsComponent {
    LocalizableText name, description;
    SpriteSource icon, smallIcon, previewIcon;
    bool playSoundWhenScreenOpened = false;
    AudioClipPlayback moduleSound;
    ModuleType moduleType = ModuleType::OilModule;

    std::string Name(const ModuleNameSettings* nameSettings = nullptr) const;
    std::string Name(const Entity& entity) const;
    std::string Name(const EntityBuilder& blueprint) const;
    std::string ModuleInvariant() const { return NameOf(moduleType); }

    void Describe(Fields& fields) override;
};

// One picture for each visual level, from the first.
struct ModulePreviewIconSettings : SettingsComponent {
    std::vector<SpriteSource> icons;

    SpriteSource Get(int level) const;
    void Describe(Fields& fields) override { FIELDS(icons); }
};

// The hero who manages the module, if any.
struct ModuleManagerSettings : SettingsComponent {
    CardID managerID = CardID::None;
    SpriteSource effectIcon;
    std::vector<int> slots;  // the level that the hero needs for each workstation

    bool HasManager() const { return managerID != CardID::None; }
    int GetRequiredLevel(int slotIndex) const;
    void Describe(Fields& fields) override;
};

struct ModuleConstructionSettings : SettingsComponent {
    // What it takes to bring the module to the next level.
    struct LevelInfo {
        RefContext requirement = RefContext::None;  // another module of the city...
        int level = 1;                              // ...which must have this level
        std::vector<SingleCurrencyInstance> cost;
        Handle<const IPriceItem> requiredItem;  // a thing that it costs besides, if any
        float time = 5;
        // What the module takes from the generator at that next level. The generator's own is negative.
        float oilRequired = 0;

        bool HasRequirement() const { return requirement != RefContext::None; }
        void Describe(Fields& fields);
    };

    int startingVisualLevel = 1;  // what the first level looks like
    std::vector<LevelInfo> levels;

    int MaxLevel() const { return static_cast<int>(levels.size()); }
    // What it takes to get from that level to the next. For a module that can't grow, this is the last step.
    const LevelInfo& Info(int currentLevel) const;
    int GetVisualLevel(int moduleLevel) const { return moduleLevel == 0 ? 0 : moduleLevel + startingVisualLevel - 1; }
    void Describe(Fields& fields) override;
};

// What goes into a worker's cycle, what comes out, and how long it takes.
struct ModuleProductionSettings : SettingsComponent {
    struct CurrencyInfo {
        Currency type = Currency::CenterResource1;
        float multiplier = 1;  // of what the module's properties yield
        void Describe(Fields& fields);
    };
    struct Info {
        float time = 0;
        float secondPropertyDefaultValue = 0;  // the cap of an oil module whose tank doesn't grow
        std::vector<CurrencyInfo> input, output;
        void Describe(Fields& fields);
    };

    bool extraWorkModeAvailable = false;
    LocalizableText workerName;
    Info info;

    Currency ProductionCurrency() const { return info.output.front().type; }
    void Describe(Fields& fields) override;
};
struct ModuleProductionStatus : Component {
    Property<bool> extraWork{false};
    void Save(SaveStream& s) override { s(extraWork); }
};

}  // namespace dawn
