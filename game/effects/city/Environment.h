#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "game/effects/city/MainModuleReactors.h"

// How the city gets greener with its generator.
namespace dawn {

#define SHOW_TYPES(X) X(UntilAndOnTargetLevel, 0) X(OnTargetLevel, 1) X(OnAndAfterTargetLevel, 2)
NAMED_ENUM(ShowType, int32_t, SHOW_TYPES)

// A thing that is there at some of the generator's levels.
struct EnvironmentObjectSettings {
    Handle<SceneObject> target;
    ShowType type = ShowType::OnAndAfterTargetLevel;
    int level = 1;
    void Toggle(int moduleLevel) const;
    void Describe(Fields& fields);
};

// Particles that grow for so many seconds, and stay.
struct GrassSettings {
    int level = 1;  // from this level of the generator on it grows
    float simulationTime = 2;
    std::vector<Handle<ParticleSystem>> systems;

    void OnLevelChanged(Lifetime& growing) const;
    void OnToggle(bool active, Lifetime& growing) const;
    void Describe(Fields& fields);
};

// The colours that water has from that level on.
struct MaterialColorSettings {
    int level = 1;
    Handle<Material> targetMaterial;
    Color surfaceColor, deepColor, foamColor;
    void Describe(Fields& fields);
};

class MainModuleToggleEnvironmentBehaviour : public Behaviour {
public:
    Handle<ParticleSystem> smokeSystem;
    std::vector<EnvironmentObjectSettings> entries;
    std::vector<GrassSettings> grassEntries;
    std::vector<MaterialColorSettings> colorEntries;  // the last one that fits counts

    void OnLevelChanged(int level, bool active);
    void OnToggle(bool active, int level);
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;

private:
    Lifetime growing;
};

// Lets things grow and shrink as the generator starts and stops, each in its own time.
class DecorScaleBehaviour : public Behaviour {
public:
    float delayMin = 0, delayMax = 1, duration = 1;
    void Toggle(bool active);
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;

private:
    bool isActive = false;
    Tween tween;
};

}  // namespace dawn
