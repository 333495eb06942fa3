#pragma once

#include "framework/assets/SpriteLoader.h"
#include "framework/entities/Component.h"
#include "framework/entities/EntityReferences.h"
#include "framework/localization/LocalizableText.h"
#include "game/modules/Places.h"
#include "game/resources/Currency.h"

// What designers set for a city, and what is saved of it.
namespace dawn {

struct CenterCommonSettings : SettingsComponent {
    LocalizableText name, description;
    SpriteSource render, lockedPicture, unlockedPicture;
    // A completed city yields it for good.
    Currency infiniteResourceAfterCompletion = Currency::InfiniteResource1;
    LocalizableText titleAfterCompletion, descriptionAfterCompletion;
    std::vector<Currency> currencies;  // what one sees over the city; its resources where none are named

    void Describe(Fields& fields) override;
};

struct CenterModulesSettings : SettingsComponent {
    struct ModuleInfo {
        AssetId config;
        bool isBuilt = false;  // from the beginning
        void Describe(Fields& fields);
    };
    OrderedMap<RefContext, ModuleInfo> modules;

    void Describe(Fields& fields) override { FIELDS(modules); }
};

// What the camera does when the city is opened.
struct CenterCameraInitialSettings : SettingsComponent {
    RefContext focusModule = Places::Module_Main;
    float startZoom = 200, endZoom = 80;
    float duration = 3, delay = 1;  // of the zoom

    void Describe(Fields& fields) override;
};

// How much the survivors hurry: 0 for a walk, 1 for running as fast as they can.
struct CenterAgentSpeedSettings : SettingsComponent {
    float speedPercent = 1;
    void Describe(Fields& fields) override { FIELDS(speedPercent); }
};

struct CenterStatus : Component {
    bool everLoaded = false, completed = false;
    int sandstormsCount = 0;
    DateTime startTime;  // of the first visit
    void Save(SaveStream& s) override { s(everLoaded, completed, sandstormsCount, startTime); }
};

}  // namespace dawn
