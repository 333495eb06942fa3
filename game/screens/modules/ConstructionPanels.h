#pragma once

#include "framework/audio/AudioClipConfig.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/modules/Module.h"
#include "game/screens/city/PremiumAdvPanel.h"
#include "game/screens/clans/ClanSupportScreens.h"
#include "game/ui/PriceButton.h"
#include "game/ui/ResourcePanels.h"

// Everything about one step from a module's level to the next: what it asks for, and how far it is.
namespace dawn {

// A module that must be there first.
struct RequiredModule {
    Handle<ModuleController> module;
    int level = 1;
};

class RequiredModulePanel : public UIElement<RequiredModule> {
public:
    SpriteLoader icon;
    Handle<Label> requirementText;
    Handle<SkinSwitcher> skinSwitcher;  // 0: not yet, 1: there
    Handle<Button> redirectButton;
    Handle<BubbleInvoker> bubbleInvoker;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const RequiredModule& required) override;
};

// How long the builders need, in whole units.
std::string BuildTimeText(const ModuleController& module);

// Shows what the next level costs, and the button that begins it.
class ModuleConstructionPanel : public UIElement<ModuleController> {
public:
    Handle<Label> timeText;
    std::vector<Handle<RequiredResourcePanel>> costs;
    Handle<RequiredModulePanel> requiredModulePanel;
    Handle<PriceButton> buildButton;
    AudioClipPlayback constructionStartedSound;

    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;

private:
    void ShowTime(const ModuleController& module, const CurrencyInstance& price);
    void ShowCosts(const CurrencyInstance& price);
    void UpdateState(ModuleController& module);
    void StartConstruction(ModuleController& module);
};

// Shows a construction that runs, and the ways to hurry it: gems, tickets and the clan.
class ModuleUnderConstructionPanel : public UIElement<ModuleController> {
public:
    Handle<ProgressBar> progress;
    Handle<Label> progressTime;
    Handle<PriceButton> speedUpButton;
    Handle<Button> useTicketButton;
    Handle<ClanSupportRequestPanel> supportRequestPanel;

    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;
    // Whether the screen closes when the construction is finished.
    virtual bool ClosesWhenFinished() const { return true; }

private:
    void ShowSpeedUp(ModuleController& module);
    BigNumber speedUpPrice;
};

// Shows one of the constructions for which the player waits.
class ModuleConstructingPanel : public ModuleUnderConstructionPanel {
public:
    SpriteLoader preview;
    Handle<Label> nameText, levelText;

    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;
    bool ClosesWhenFinished() const override { return false; }
};

// Shows what the builders do, when all of them are busy.
class ConstructionQueuePopup : public UIElement<> {
public:
    Handle<Label> explanationText;
    Handle<PremiumAdvPanel> notSubscribedPanel;  // says that the subscription brings more builders
    Handle<PanelsLayout<ModuleConstructingPanel>> constructionState;
    Handle<SceneObject> emptyState;

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// Shows a ticket of one size, and how many of them the player has.
class ConstructionTicketPanel : public UIElement<ModuleController> {
public:
    Currency ticketCurrency = Currency::ConstructionTicketsSmall;
    SpriteLoader icon;
    Handle<Label> timeValue, amountText;
    Handle<SkinSwitcher> skinSwitcher;  // 0: none, 1: there are some
    Handle<Button> button;

    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;
};

// Spends tickets on the construction of one module.
class SpeedUpConstructionPopup : public UIElement<ModuleController> {
public:
    SpriteLoader preview;
    Handle<Label> nameText, levelText;
    Handle<ProgressBar> progress;
    Handle<Label> progressTime;
    std::vector<Handle<ConstructionTicketPanel>> ticketPanels;

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnShow(ModuleController& module) override;
    std::vector<Handle<UIElementBase>> Children() const override;
};

}  // namespace dawn
