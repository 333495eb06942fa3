#pragma once

#include "engine/content/EventList.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "game/modules/MainModule.h"

// How the city shows that its generator runs: things in the scene that turn, glow, smoke and fill with water.
namespace dawn {

// The scene may be there before its generator: calls as soon as it is.
void WaitForMainModuleMechanic(Lifetime& life, Callback<void(MainModuleController&)> found);

class MainModuleReactorBase : public Behaviour {
public:
    virtual void SetInactiveMode() = 0;
    virtual void SetActiveMode() = 0;
    // Comes only where content names it as an action.
    virtual void SetTurboMode() = 0;
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
};

// The animator's parameter "Mode" is 0, 1 or 2.
class MainModuleAnimationSwitcher : public MainModuleReactorBase {
public:
    Handle<Animator> anim;

    void SetInactiveMode() override { SetMode(0); }
    void SetActiveMode() override { SetMode(1); }
    void SetTurboMode() override { SetMode(2); }
    void Describe(Fields& fields) override;

private:
    void SetMode(int mode);
};

class MainModuleReactorAction : public MainModuleReactorBase {
public:
    EventList inactiveMode, activeMode, turboMode;

    void SetInactiveMode() override { Invoke(inactiveMode); }
    void SetActiveMode() override { Invoke(activeMode); }
    void SetTurboMode() override { Invoke(turboMode); }
    void Describe(Fields& fields) override;
};

// Both materials are lit by the hour of the day.
class MainModuleReactorMaterialSwitcher : public MainModuleReactorBase {
public:
    std::vector<Handle<Renderer>> meshes;
    Handle<Material> inactive, active;

    void SetInactiveMode() override { Wear(inactive); }
    void SetActiveMode() override { Wear(active); }
    void SetTurboMode() override { Wear(active); }
    void Describe(Fields& fields) override;

private:
    void Wear(const Handle<Material>& material);
};

// What flows in the tubes shines. All of them wear the material.
class MainModuleReactorTubeFlow : public MainModuleReactorBase {
public:
    Handle<Material> material;
    float inactiveMainContrast = 0, activeMainContrast = 0.49f;

    void SetInactiveMode() override { SetContrast(inactiveMainContrast); }
    void SetActiveMode() override { SetContrast(activeMainContrast); }
    void SetTurboMode() override { SetContrast(activeMainContrast); }
    void Describe(Fields& fields) override;

private:
    void SetContrast(float contrast);
};

// A basin that is the fuller the higher the generator's level is, with a waterfall while it runs.
class MainModuleWaterEffectBehaviour : public Behaviour {
public:
    Handle<Renderer> water;                          // of the waterfall
    std::string dissolvePropertyName = "_Dissolve";  // 0: not there yet, 0.5: there, 1: gone
    std::vector<Handle<ParticleSystem>> particles;
    float transitionDuration = 1;
    std::vector<float> waterLevels;  // heights: without the generator, and at each of its levels
    Handle<SceneObject> waterLevelTransform;

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
    // Lets the fall begin or end; at once when it is seen for the first time.
    virtual void OnFall(bool active);

private:
    float Height(const MainModuleController& generator) const;
    void Dissolve(float from, float to);

    Tween waterLevelTween, waterfallTween;
};

// Water with parts that are only seen while the generator runs.
class MainModuleWaterEffectBehaviour1 : public MainModuleWaterEffectBehaviour {
public:
    std::vector<Handle<Renderer>> meshesToAffect;
    std::string visiblePropertyName = "_visible";
    Handle<SceneObject> meshToScale;

    void Describe(Fields& fields) override;

protected:
    void OnDisable() override;
    void OnFall(bool active) override;

private:
    void ChangeVisibility(bool visible, float duration);
    void ScaleMesh(bool active, float duration, float delay);
    Tween scaleTween;
};

// A fan that turns about its own x axis, and the wind before it.
class VentRotatorBehaviour : public Behaviour, public IUpdated {
public:
    Handle<SceneObject> vent;
    float normalSpeed = 180;  // degrees a second
    Handle<ParticleSystem> wind;
    std::string windPropertyName;
    float windNormalSpeed = 1;
    float transitionDuration = 2;

    void Update() override;
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;

private:
    float currentSpeed = 0;
    Tween tween;
};

}  // namespace dawn
