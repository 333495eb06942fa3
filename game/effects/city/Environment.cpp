/*
 * Changes the surroundings of the generator with its level and running state. OnEnable waits for
 * the generator, then routes level changes to OnLevelChanged and starts and stops to OnToggle.
 * Both hand the grass entries one shared lifetime, growing, and renew it first, so a new change
 * ends the stepping that the last one began. DecorScaleBehaviour stands apart and listens only to
 * whether the generator runs.
 */
#include "game/effects/city/Environment.h"

#include "engine/base/Fields.h"
#include "engine/frame/Timing.h"
#include "engine/motion/SceneTweens.h"
#include "engine/random/Random.h"
#include "framework/daynight/DayNight.h"

namespace dawn {

// With level 2 and the generator going through 1, 2 and 3, the cases give on-on-off, off-on-off
// and off-on-on, in their order here.
void EnvironmentObjectSettings::Toggle(int moduleLevel) const {
    if (!target) return;
    switch (type) {
        case ShowType::UntilAndOnTargetLevel: return target->SetActive(moduleLevel <= level);
        case ShowType::OnTargetLevel: return target->SetActive(moduleLevel == level);
        case ShowType::OnAndAfterTargetLevel: return target->SetActive(moduleLevel >= level);
    }
}

// ---- grass ----

void GrassSettings::OnLevelChanged(Lifetime& growing) const {
    for (const auto& system : systems) {
        if (!system) continue;
        system->Play(false);
        system->Pause(false);
    }
    // The systems were left paused above, so Simulate moves them on, until Time() reaches the
    // limit. The callback has its own copy of the handles and tests them on each frame, since a
    // system may go meanwhile.
    EveryFrameFor(simulationTime).Subscribe(growing, [systems = systems, time = simulationTime] {
        for (const auto& system : systems) {
            if (system && system->Time() < time) system->Simulate(Frame::Get().Step());
        }
    });
}

void GrassSettings::OnToggle(bool active, Lifetime& growing) const {
    for (const auto& system : systems) {
        if (!system) continue;
        if (active) system->Stop(true, false);
        system->Play(false);
    }
    if (!active) return;
    EveryFrameFor(simulationTime).Subscribe(growing, [systems = systems] {
        for (const auto& system : systems) {
            if (system) system->Simulate(Frame::Get().Step());
        }
    });
}

// ---- all of it ----

void MainModuleToggleEnvironmentBehaviour::OnEnable() {
    growing.EndWith(WhileEnabled());
    WaitForMainModuleMechanic(WhileEnabled(), [this](MainModuleController& generator) {
        generator.Level().Subscribe(WhileEnabled(),
                                    [this, &generator](int level) { OnLevelChanged(level, generator.Active()); });
        generator.Active().Changes().Subscribe(
            WhileEnabled(), [this, &generator](bool active) { OnToggle(active, generator.Level()); });
    });
}

void MainModuleToggleEnvironmentBehaviour::OnLevelChanged(int level, bool active) {
    // Objects follow the level even while the generator stands still; grass and colours need it
    // running.
    for (const EnvironmentObjectSettings& entry : entries) entry.Toggle(level);
    if (!active) return;
    // Renewed once, before the loop: inside it, each entry would end the growth of the one before.
    growing.Renew();
    for (const GrassSettings& grass : grassEntries) {
        if (grass.level <= level) grass.OnLevelChanged(growing);
    }
    for (const MaterialColorSettings& water : colorEntries) {
        if (water.level > level || !water.targetMaterial) continue;
        auto* light = ServicesRegistry::Get<DayNightMaterialsController>();
        // The outdoors counterpart needs the same colours; without the service its pointer is null
        // and is skipped.
        for (Material* worn :
             {water.targetMaterial.Get(), light ? light->OutdoorsMaterial(water.targetMaterial.Get()) : nullptr}) {
            if (!worn) continue;
            auto& colors = worn->values.colors;
            for (const auto& [name, color] : {std::pair{"_SurfaceColor", water.surfaceColor},
                                              {"_DeepColor", water.deepColor},
                                              {"_FoamColor", water.foamColor}}) {
                if (colors.Find(name)) colors.Set(name, color);
            }
        }
    }
}

void MainModuleToggleEnvironmentBehaviour::OnToggle(bool active, int level) {
    if (active && smokeSystem) smokeSystem->Play();
    growing.Renew();
    for (const GrassSettings& grass : grassEntries) {
        if (grass.level <= level) grass.OnToggle(active, growing);
    }
}

// ---- decorations ----

void DecorScaleBehaviour::OnEnable() {
    // Starts from nothing with isActive false, so a running generator makes Toggle grow the object
    // and a stopped one changes nothing.
    Owner().SetLocalScale({0, 0, 0});
    isActive = false;
    WhileEnabled().Add(Subscription([this] { tween.Kill(); }));
    WaitForMainModuleMechanic(WhileEnabled(), [this](MainModuleController& generator) {
        generator.Active().Subscribe(WhileEnabled(), [this](bool active) { Toggle(active); });
    });
}

void DecorScaleBehaviour::Toggle(bool active) {
    // Stores the new state and leaves if it is the old one, so a repeated value does not restart
    // the tween.
    if (std::exchange(isActive, active) == active) return;
    tween.Kill();
    tween = ScaleTo(&Owner(), active ? 1 : 0, duration);
    // With the defaults, a delay of 0 to 1 and a duration of 1 end the change 1 to 2 seconds after
    // the switch.
    tween.SetDelay(Random::Engine().Float(delayMin, delayMax)).Play(WhileEnabled());
}

// ---- fields ----

void EnvironmentObjectSettings::Describe(Fields& fields) { FIELDS(target, type, level); }
void GrassSettings::Describe(Fields& fields) { FIELDS(level, simulationTime, systems); }
void MaterialColorSettings::Describe(Fields& fields) {
    FIELDS(level, targetMaterial, surfaceColor, deepColor, foamColor);
}
void MainModuleToggleEnvironmentBehaviour::Describe(Fields& fields) {
    FIELDS(smokeSystem, entries, grassEntries, colorEntries);
}
void DecorScaleBehaviour::Describe(Fields& fields) { FIELDS(delayMin, delayMax, duration); }

}  // namespace dawn
