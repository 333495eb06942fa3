#pragma once

#include "engine/motion/Curve.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/movement/Brain.h"
#include "framework/presentation/Effects.h"
#include "game/modules/ModuleProperty.h"
#include "game/survivors/InteractionHosts.h"

namespace dawn {

class HospitalBed;
class Look;
class VirodaAgentController;

// How the illness looks, in the world and on screens.
class HeatstrokeVisualSettings : public Asset {
public:
    std::string heatstrokeAnimation = "Collapse", heatstrokeLyingInBedAnimation = "Sleep";
    float heatstrokeAnimationDuration = 3;
    Color curePointsIncreasedColor{0, 1, 0, 1}, curePointsDecreasedColor{0.97f, 0.24f, 0.24f, 1};
    CanvasEffectInfo hpChangedEffect;      // Color, Number: the points
    CanvasEffectInfo heatstrokeIndicator;  // Number: how well he is, from 0 to 1
    SpriteSource hospitalBedIcon, dormBedIcon;
    Handle<Look> positiveHpTile, negativeHpTile;  // for the tile that shows what the next minute brings or takes
    Color positiveCureTextColor{0, 1, 0, 1}, negativeCureTextColor{0.97f, 0.24f, 0.24f, 1};
    LocalizableText unemployedWorkerName;

    void Describe(Fields& fields) override;
};

struct HospitalSettings : SettingsComponent {
    float sickGuysRatio = 0.25f;  // so many of all survivors may be ill at a time
    float heatstrokeCheckInterval = 14.2f;
    float curePointsCap = 100, curePointsLossHourly = 2, curePointsRestoredHourly = 6;
    float cureAnimationTime = 5;  // how long the hero needs who treats them
    Curve heatstrokeChance;       // by how cool the city is: 0 is the hottest, 1 comfortable
    Handle<HeatstrokeVisualSettings> visualSettings;

    void Describe(Fields& fields) override;
};

// Where survivors are cured who had too much heat. It also decides who gets it: there is no illness before the city has
// a hospital to fight it.
class HospitalModuleController : public ModuleController {
public:
    // The hospital of the loaded city.
    static Found<HospitalModuleController> Current() { return ServicesRegistry::Get<HospitalModuleController>(); }

    const HospitalSettings& Settings() const { return *settings; }
    const HeatstrokeVisualSettings& Visuals() const;
    const Property<float>& CureChance() const { return cureChance; }
    const IResourceSkin& ResourceSkin() const override;

    // The patients, and those who wait for a bed.
    const std::vector<Handle<VirodaAgentController>>& GuysInHospital() const { return guysInHospital; }
    const std::vector<Handle<VirodaAgentController>>& GuysInDorms() const { return guysInDorms; }
    int TotalHeatstrokeGuys() const { return static_cast<int>(guysInHospital.size() + guysInDorms.size()); }
    Stream<Unit> OnGuysListsChange() const { return onGuysListsChange.Stream(); }
    // How fast patients get better or worse, as their panels show it.
    float GetHealthDeltaPerMinute(bool isInHospital) const;

    // Makes him ill by chance. False for somebody who cannot get it, or is lucky.
    bool TryHeatstroke(VirodaAgentController& agent, float chance);

    HospitalBed* FindFreeBed() const;
    void AddBed(HospitalBed& bed);
    HospitalBed* FindPatientToTreat() const;

    // ---- what survivors tell ----

    void OnWaiting(VirodaAgentController& agent);
    void OnSurvivorReachedBed(VirodaAgentController& agent, HospitalBed& bed);
    // Frees the bed of a patient who is cured, or gone.
    void OnLeft(VirodaAgentController& agent, HospitalBed* bed);

    void OnManagerActivated(IAgent& hero) override;

    void SetEntity(Entity& e) override;
    void Activate() override;
    void Disable() override;

protected:
    void PrimeInitialization() override;
    std::shared_ptr<PropertyEffectInfo> GetPropertyEffectInfo(int index) override;

private:
    void Begin();
    void CheckHeatstroke();
    void OfferBedToSurvivors(HospitalBed& bed);
    void StartManagerTask();
    void Forget(VirodaAgentController& agent);
    float CureFactor() const;

    const HospitalSettings* settings = nullptr;
    Property<float> cureChance;
    std::vector<Handle<VirodaAgentController>> guysInHospital, guysInDorms;
    Subject<Unit> onGuysListsChange;
    std::vector<Handle<HospitalBed>> beds;
    Handle<IAgent> manager;
    bool isActive = false;
    Lifetime active;
};

// Its first point is for the patient, the second for the hero who treats him.
class HospitalBed : public InteractionHost {
public:
    VirodaAgentController* Survivor() const { return survivor.Get(); }
    void SetSurvivor(VirodaAgentController* patient);
    bool IsFreeForSurvivor() { return !Root().Infos().front().IsOccupied; }
    void OccupyForSurvivor() { Root().Infos().front().IsOccupied = true; }
    void FreeBySurvivor();
    bool HasSurvivorForCure() const;

    StackState SurvivorInteraction(VirodaAgentController& patient);
    StackState ManagerInteraction(IAgent& hero, float seconds);

    void OnInitialized(ModuleController& module) override;

private:
    Handle<VirodaAgentController> survivor;
};

}  // namespace dawn
