#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/motion/Tween.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/localization/LocalizableText.h"
#include "framework/presentation/Effects.h"
#include "framework/ui/values/ProgressBar.h"

// The small signs over the modules of a city. Each is a handler on its effect's template, which gets the module from
// the context and follows it until the effect is released.
namespace dawn {

class ModuleController;
class Types;

// Waits until the player is in his city, then fills itself.
class ModuleBadge : public VisualEffectHandler {
public:
    void OnPlay(const IContext& context) override;
    void OnRelease() override;

protected:
    virtual void OnInGame(ModuleController& module) = 0;
    // The bar is there while the module is built.
    void FollowConstruction(const ModuleController& module, const Handle<ProgressBar>& progress,
                            const Handle<Label>& timeLeft);
    Lifetime playing;

private:
    Lifetime construction;
};

// The module's level, how its construction gets on, and one sign for what the player should do next. It shows while he
// moves over the city, and a moment longer.
class ModuleInfoEffectHandler : public ModuleBadge {
public:
    Handle<SceneObject> canvas;  // holds all of the sign; off while there is no building
    Handle<CanvasGroup> canvasGroup;
    Handle<Label> text;
    LocalizableText levelText, maxLevelText;
    SpriteLoader icon;
    Handle<ProgressBar> constructionProgress;
    Handle<Label> constructionTimeLeft;
    Handle<SceneObject> managerIcon, upgradeIcon, newIcon;  // at most one of these is shown
    float transitionTime = 0.5f, showTime = 2;

    void OnPlay(const IContext& context) override;
    void OnRelease() override;
    void Describe(Fields& fields) override;

protected:
    void OnInGame(ModuleController& module) override;

private:
    void UpdateLevel(const ModuleController& module);
    void UpdateIcons(ModuleController& module);
    void Fade(float alpha);

    Lifetime price, staying;
    Tween visibleTween;
};

// Minutes until the generator runs dry, when there are few left.
class MainModuleWarningEffectHandler : public ModuleBadge {
public:
    Handle<SceneObject> canvas;
    Handle<Label> timeLeft;
    SpriteLoader fuelIcon;
    float timeToShow = 10;  // minutes

    void OnPlay(const IContext& context) override;
    void OnRelease() override;
    void Describe(Fields& fields) override;

protected:
    void OnInGame(ModuleController& module) override;
};

// What there is to eat: food for the cooks, and dinners that are ready.
class CanteenStockEffectHandler : public ModuleBadge {
public:
    Handle<SceneObject> canvas;  // off until the canteen is built
    Handle<SceneObject> raw;     // off in cities that dine without food from the store
    Handle<Label> food, dinners;
    SpriteLoader foodIcon, mealIcon;

    void OnPlay(const IContext& context) override;
    void OnRelease() override;
    void Describe(Fields& fields) override;

protected:
    void OnInGame(ModuleController& module) override;
};

// Over a workstation: whether somebody works there, and whether anybody can.
class WorkstationSlotEffectHandler : public VisualEffectHandler {
public:
    std::vector<Handle<SceneObject>> assignedIcons;
    Handle<SceneObject> unassignedIcon, lockIcon;

    void OnPlay(const IContext& context) override;
    void OnRelease() override { playing.Renew(); }
    void Describe(Fields& fields) override;

private:
    Lifetime playing;
};

void RegisterCityEffects(Types& types);

}  // namespace dawn
