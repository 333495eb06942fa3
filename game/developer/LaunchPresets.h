#pragma once

#include "engine/base/Enums.h"
#include "engine/content/Asset.h"
#include "engine/system/DateTime.h"

// Games that begin in the middle, for those who make them.
namespace dawn {

class Types;

class PresetActionConfig : public Object {
public:
    virtual void Apply() const = 0;
};

//     PresetConfig: {
//         ThirdCity: { actions: [{ class: "LoadCenter", number: 3 }, { class: "SetBattlerStage", stage: 12 }] },
//     }
class PresetConfig : public Asset {
public:
    std::vector<std::shared_ptr<PresetActionConfig>> actions;
    void Apply() const;
    void Describe(Fields& fields) override;
};

// Begins a new game, and makes it what the preset says.
void LoadPreset(const PresetConfig& preset);

#define APP_LAUNCH_CONTEXTS(X) X(Default, 0) X(NewGame, 1) X(NewGameNoTutorial, 2) X(SelectedSave, 3) X(Preset, 4)
NAMED_ENUM(AppLaunchContext, int32_t, APP_LAUNCH_CONTEXTS)

// How the game is to begin. The developers' screen has a button for each.
class LaunchConfig : public Asset {
public:
    AppLaunchContext launchContext = AppLaunchContext::Default;  // by default, the best save
    std::string savePath;
    Handle<const PresetConfig> preset;
    void Launch() const;
    void Describe(Fields& fields) override;
};

// How long it takes until that weekday and time come next. 0 is Sunday.
TimeSpan CalculateTimeShift(DateTime now, int targetDay, TimeSpan targetTime);
// Begins the game anew, as if the player had been away for that long.
void SkipGameTime(TimeSpan shift);

void RegisterDeveloper(Types& types);

}  // namespace dawn
