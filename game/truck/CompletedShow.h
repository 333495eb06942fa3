#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "framework/presentation/Effects.h"
#include "game/survivors/HangAround.h"

// The last evening in a city that is done: a fire show at the truck, before it leaves.
namespace dawn {

// Lets somebody run to the fire show, and stay there.
class GoToFireShowTask : public StackTask {
public:
    static constexpr int PRIORITY = 1001;
    GoToFireShowTask(HangAroundBehaviour& place, int maxCycles) : hangAroundBehaviour(&place), maxCycles(maxCycles) {}
    int Priority() const override { return PRIORITY; }

private:
    StackStates States() override;
    Handle<HangAroundBehaviour> hangAroundBehaviour;
    const int maxCycles;
};

// Plays as long as it is enabled, and opens the map for the way to the next city.
class CenterCompletedShowBehaviour : public Behaviour {
public:
    // Lets particles go on and off again and again: each row holds until its time.
    struct ParticleSystemInfo {
        struct ActivityInfo {
            float time = 0;
            bool active = false;
            void Describe(Fields& fields);
        };
        Handle<ParticleSystem> particleSystem;
        std::vector<ActivityInfo> settings;
        void Describe(Fields& fields);
    };
    std::vector<ParticleSystemInfo> burstJets;
    float duration = 6;
    Handle<SceneObject> cameraFocusPoint;
    float startCameraZoom = 20, finishCameraZoom = 30;
    int agentsAmount = 12;
    Handle<HangAroundBehaviour> agentsArea;
    OverlayEffectInfo fadeOutEffect;  // while the truck leaves

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;

private:
    void StartJet(const ParticleSystemInfo& jet);
    void HideSigns();
    void CallSurvivors();
    void MoveCamera();
    void FadeOut();
};

// Stands in the city's scene. The show comes to where the truck stands.
class CenterCompletedShowController : public Behaviour {
public:
    bool hasShow = true;  // false: the map opens at once
    ComponentSource<CenterCompletedShowBehaviour> show;
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
};

}  // namespace dawn
