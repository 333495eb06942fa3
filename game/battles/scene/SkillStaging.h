#pragma once

#include <vector>

#include "engine/graphics/Renderer.h"
#include "engine/tasks/Task.h"

namespace dawn {

class SkillUsageBehaviour;

// A hero of the player begins to show his skill, and has shown it.
struct SkillStartedMessage {
    Handle<SkillUsageBehaviour> owner;
};
struct SkillFinishedMessage {
    Handle<SkillUsageBehaviour> owner;
};

// On a unit's figure. The player's heroes show their skills one after the other, and all else steps back meanwhile.
// What the skills do doesn't wait for it.
class SkillUsageBehaviour : public Behaviour {
public:
    // Shows the skill as soon as no other one is being shown.
    void StartSkill();
    void StopSkill() { showing.Renew(); }
    // The skill has had its effect: the next one may be shown.
    void OnSkillEffectApplied();
    // The skill will never have its effect: the next one may be shown.
    void GiveUp();

protected:
    void OnDisable() override { GiveUp(); }

private:
    Task<> Show(CancellationToken cancel);
    Lifetime showing;
};

// On the scene of a battle: its surroundings grow dark while a hero shows his skill.
class SkillUsageMaterialBehaviour : public Behaviour {
public:
    float transitionDuration = 0.5f;  // in real time, whatever the battle's speed
    float defaultBrightness = 0, activeBrightness = -0.4f;
    float particlesBrightness = 0.25f;

    void OnActivate() { Fade(activeBrightness); }
    void OnDeactivate() { Fade(defaultBrightness); }
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Fade(float to);
    void SetBrightness(float value);

    float brightness = 0;
    std::vector<Handle<Renderer>> surroundings;
    Lifetime enabled, fading;
};

// On particles: they grow faint while a skill of somebody else is shown.
class SkillUsageParticleBehaviour : public Behaviour {
public:
    bool adjustBrightnessForOwner = false;  // also while their own unit shows its skill
    float extraBrightness = 0;

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
    void OnDisable() override { enabled.Renew(); }

private:
    void Fade(const Handle<SkillUsageBehaviour>& owner, bool isStart);

    float currentBrightness = 1;
    Lifetime enabled, fading;
};

}  // namespace dawn
