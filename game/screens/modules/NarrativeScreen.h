#pragma once

#include "framework/core/HierarchyMessage.h"
#include "game/moduleskins/ModuleSkins.h"
#include "game/narrative/NarrativeModule.h"
#include "game/screens/modules/ConstructionPanels.h"
#include "game/screens/rewards/RewardPanel.h"

namespace dawn {

// ---- a building with a story ----

// A currency that a level costs.
struct NarrativeModuleCostContext {
    std::shared_ptr<const SingleCurrencyInstance> currency;
    Handle<NarrativeModuleController> controller;
};
class NarrativeModuleCostPanel : public UIElement<NarrativeModuleCostContext> {
public:
    Handle<RequiredResourcePanel> costPanel;
    Handle<FigurePanel> paidPanel;  // shown in its place, once it is paid
    Handle<Button> spendButton;
    Handle<SkinSwitcher> skin;  // 0: it has to be brought, 1: it is there

    void Describe(Fields& fields) override;

protected:
    void OnShow(const NarrativeModuleCostContext& cost) override;
};

class NarrativeModuleUpgradeScreen : public UIElement<NarrativeModuleController> {
public:
    Handle<Label> titleText, story, timeText, tellingText;
    SpriteLoader modulePreview;
    Handle<RewardLayout> rewardLayout;
    Handle<PanelsLayout<NarrativeModuleCostPanel>> costs;
    Handle<RequiredModulePanel> requiredModulePanel;
    Handle<ModuleUnderConstructionPanel> underConstructionPanel;
    Handle<Button> build, claimButton, startScenarioButton;
    AudioClipPlayback constructionStartedSound;

    void Describe(Fields& fields) override;

protected:
    void OnShow(NarrativeModuleController& module) override;
    void OnHide() override;

private:
    void ShowConstruction(NarrativeModuleController& module);
};

// ---- the looks of a module ----

// The player has tapped a look: the screen shows it on the module.
struct ModuleSkinChosen {
    Handle<const ModuleSkinConfig> config;
};
struct ModuleSkinTile {
    Handle<const ModuleSkinConfig> config;  // none for looks that are still to come
    bool isSelected = false, isActive = false, isUnlocked = false;
};
class ModuleSkinPanel : public UIElement<ModuleSkinTile> {
public:
    Handle<Label> title;
    SpriteLoader picture;
    SpriteSource comingSoon;
    Handle<Button> button;
    Handle<SkinSwitcher> skin;  // 0 locked, 1 unlocked, 2 worn
    Handle<SceneObject> selectedOutline;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const ModuleSkinTile& tile) override;
};

class ModuleSkinScreen : public UIElement<ModuleController>, public IHierarchyHandler<ModuleSkinChosen> {
public:
    Handle<PanelsLayout<ModuleSkinPanel>> layout;
    Handle<Label> aboutText;
    Handle<Button> useButton;

    void OnMessage(const ModuleSkinChosen& message) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;
    void OnHide() override;

private:
    void Refresh();
    Handle<const ModuleSkinConfig> selected;
};

}  // namespace dawn
