#pragma once

#include "framework/audio/AudioClipConfig.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/values/ProgressBar.h"
#include "framework/ui/values/TimerText.h"
#include "game/modules/LivingModule.h"
#include "game/survivors/VirodaAgent.h"
#include "game/ui/ResourcePanels.h"

// The survivors on the screens of modules: those who live in a dormitory, and those who lie in the hospital.
namespace dawn {

class HospitalModuleController;
class HydrationMechanic;

// A picture of what he does at present: 👷, or 💪 after a drink, and so on.
SpriteSource PictureOf(WorkStatus status, bool isHydrated);

// Shows somebody who lives in a dormitory. He works twice as fast after a drink.
class RoomerPanel : public UIElement<VirodaAgentController> {
public:
    SpriteLoader portrait, workStatusIcon;
    Handle<Label> nameText, workModuleText;
    Handle<TimerText> hydrationTimer;
    Handle<ProgressBar> drinkProgress;  // how much of his last drink is left
    Handle<SkinSwitcher> skinSwitcher;  // 0: thirsty, 1: he has had a drink
    Handle<Button> drinkButton;
    AudioClipPlayback drinkSound;

    void Describe(Fields& fields) override;

protected:
    void OnShow(VirodaAgentController& agent) override;
    void OnHide() override;

private:
    void UpdateHydration(const VirodaAgentController& agent);
    void ShowDrink(const std::shared_ptr<SimpleTimer>& timer, const HydrationMechanic* water);
    void Drink(VirodaAgentController& agent);
    // Counts the price on the button down to nothing. Then the button says what is true by then.
    void CountDown(const VirodaAgentController& agent, BigNumber volume);
    void StopCounting();
    Lifetime drinking, counting;
    bool isCounting = false;
};

// Shows a bed that waits for somebody, or one that is not there yet.
#define NO_ROOMER_STATUSES(X) X(TemporaryUnavailable, 0) X(AvailableOnTierTwo, 1)
NAMED_ENUM(NoRoomerStatus, int32_t, NO_ROOMER_STATUSES)

class NoRoomerPanel : public UIElement<NoRoomerStatus> {
public:
    Handle<Label> explanationText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(NoRoomerStatus status) override;
};

class DormPanel : public UIElement<ModuleController> {
public:
    Handle<PanelsLayout<RoomerPanel>> roomers;
    Handle<PanelsLayout<NoRoomerPanel>> noRoomers;
    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;

private:
    void Update(const LivingModuleController& dorm);
};

// ---- in the hospital ----

class PatientPanel : public UIElement<VirodaAgentController> {
public:
    SpriteLoader portrait, bedIcon;
    Handle<Label> workerText, healthDeltaText;
    Handle<ProgressBar> backHealth, frontHealth;  // what lies between them comes or goes within a minute
    Handle<FigurePanel> cureChance;
    void Describe(Fields& fields) override;

protected:
    void OnShow(VirodaAgentController& agent) override;

private:
    void Refresh(const VirodaAgentController& agent, const HospitalModuleController& hospital);
};

// Everybody who has had too much heat: in the hospital's beds first, then those who wait at home.
class HospitalPopup : public UIElement<> {
public:
    Handle<Label> noPatientsState;
    Handle<PanelsLayout<PatientPanel>> layout;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn
