/*
 * Decides who falls ill from heat, shares out the hospital's beds and lets a hero speed up the
 * cure. Once begun, the module checks at intervals how hot the city is and makes survivors ill up
 * to a limit. Their tasks report when they wait, reach a bed or leave; from this it keeps its two
 * lists and offers freed beds to the sickest. A task source has the hero treat patients, or hang
 * around when there are none, and a scenario step can force an illness.
 */
#include "game/survivors/Hospital.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Look.h"
#include "engine/random/Picks.h"
#include "engine/system/Hash.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/presentation/AnimationCommands.h"
#include "framework/scenarios/Scenarios.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/time/TimeSystem.h"
#include "framework/time/WaitStates.h"
#include "game/modules/Center.h"
#include "game/modules/MainModule.h"
#include "game/modules/TemporaryEffects.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/HangAround.h"
#include "game/survivors/Heatstroke.h"

namespace dawn {

#define HOSPITAL_TUTORIALS(X) X(C2_Heatstroke, 59) X(C2_Hospital, 60)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, HOSPITAL_TUTORIALS)

// ---- settings ----

void HeatstrokeVisualSettings::Describe(Fields& fields) {
    FIELDS(heatstrokeAnimation, heatstrokeLyingInBedAnimation, heatstrokeAnimationDuration, curePointsIncreasedColor,
           curePointsDecreasedColor, hpChangedEffect, heatstrokeIndicator, hospitalBedIcon, dormBedIcon, positiveHpTile,
           negativeHpTile, positiveCureTextColor, negativeCureTextColor, unemployedWorkerName);
}

void HospitalSettings::Describe(Fields& fields) {
    FIELDS(sickGuysRatio, heatstrokeCheckInterval, curePointsCap, curePointsLossHourly, curePointsRestoredHourly,
           cureAnimationTime, heatstrokeChance, visualSettings);
}

// ---- the hero who treats patients ----

namespace {

// One treatment: the hero works at the bed, the patient gets the points, and a short pause
// follows.
class HeatstrokeManagerTask : public StackTask {
public:
    static constexpr int PRIORITY = 1000;
    explicit HeatstrokeManagerTask(HospitalBed& bed) : bed(&bed) {}
    int Priority() const override { return PRIORITY; }

private:
    StackStates States() override {
        const HospitalModuleController& hospital = *HospitalModuleController::Current();
        // A faster time scale shortens the work: 5 at a scale of 2 becomes 2.5.
        return {bed->ManagerInteraction(*Agent(), hospital.Settings().cureAnimationTime / TimeScale::Scale()),
                [this, &hospital] {
                    // Looked up only after the work, since the patient may have left the bed
                    // meanwhile; then nobody gets the points.
                    VirodaAgentController* patient = bed ? bed->Survivor() : nullptr;
                    if (patient) patient->Heatstroke().IncreaseCurePoints(hospital.ManagerEffect());
                },
                std::make_shared<WaitState>(1.0f)};
    }
    Handle<HospitalBed> bed;
};

class HospitalManagerTaskSource : public ITaskSource, public std::enable_shared_from_this<HospitalManagerTaskSource> {
public:
    explicit HospitalManagerTaskSource(HospitalModuleController& hospital) : hospital(&hospital) {}

private:
    // High when somebody needs treatment and low when he would only hang around, so that other
    // sources can come first in quiet times.
    TaskInfo NextTaskInfo(IAgent&) override {
        return {hospital && hospital->FindPatientToTreat() ? HeatstrokeManagerTask::PRIORITY : 10};
    }
    std::shared_ptr<AgentTask> GetNextTask(IAgent&, TaskInfo info) override {
        // Searched afresh, as the patient behind the priority may be gone by now. Hanging around
        // is the fallback, and without a place for it there is no task.
        HospitalBed* bed = hospital ? hospital->FindPatientToTreat() : nullptr;
        if (bed && info.priority == HeatstrokeManagerTask::PRIORITY)
            return std::make_shared<HeatstrokeManagerTask>(*bed);
        auto* place = hospital ? PlacesOf<HangAroundBehaviour>(*hospital) : nullptr;
        return place ? std::make_shared<HangAroundTask>(*place, 9999) : nullptr;
    }
    void OnAddedToAgent(IAgent& agent) override { agent.Brain().ReviewTaskSource(shared_from_this()); }
    Handle<HospitalModuleController> hospital;
};

}  // namespace

// ---- the module ----

void HospitalModuleController::SetEntity(Entity& e) {
    ModuleController::SetEntity(e);
    settings = &e.Settings<HospitalSettings>();
    ServicesRegistry::Register<HospitalModuleController>(UntilDisabled(), *this);
}

void HospitalModuleController::PrimeInitialization() {
    ModuleController::PrimeInitialization();
    const auto update = [this] {
        float sum = 0;
        for (const auto& property : Properties()) sum += property->Effect().AsFloat();
        // The effects are percentages: 20 and 15 with a temporary boost of 0.5 give 35 / 100 * 1.5
        // = 0.525. RollForCure compares this with its roll.
        cureChance = sum / 100 * CureFactor();
    };
    PropertyLevels().Subscribe(UntilDisabled(), update);
    OnTemporaryEffectUpdated(RefContext(), BoostedProperty::CureChance).Subscribe(UntilDisabled(), update);
    // Sets the first value without waiting for a level or a boost to change.
    update();
}

// Falls back to one static set of defaults, so callers need no null check.
const HeatstrokeVisualSettings& HospitalModuleController::Visuals() const {
    static const HeatstrokeVisualSettings none;
    return settings->visualSettings ? *settings->visualSettings : none;
}

// Indices 0 and 1 both describe the cure chance, and higher ones throw. The factor is passed as a
// function, so it follows the boosts of the moment.
std::shared_ptr<PropertyEffectInfo> HospitalModuleController::GetPropertyEffectInfo(int index) {
    if (index > 1) throw ArgumentOutOfRange("index");
    return std::make_shared<SimpleEffectInfo>(PropertyEffectType::CureChance, [this] { return CureFactor(); });
}

float HospitalModuleController::CureFactor() const {
    return 1 + GetTemporaryEffect(RefContext(), BoostedProperty::CureChance);
}

const IResourceSkin& HospitalModuleController::ResourceSkin() const {
    static const SimpleEffectInfo effect(PropertyEffectType::CureChance);
    return effect.Skin();
}

// From the third city on, illness begins at once. In the second it waits for either of two
// tutorials to be completed, and in the first it does not begin.
void HospitalModuleController::Activate() {
    const int city = ICenter::Current()->Number();
    if (city > 2) return Begin();
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    if (city < 2 || !tutorial) return;
    for (const auto type : {Tutorials::C2_Hospital, Tutorials::C2_Heatstroke}) {
        tutorial->OnScenarioCompleted(type).Subscribe(active, [this] { Begin(); });
    }
}

void HospitalModuleController::Begin() {
    // Both tutorials may complete, and the second call must not load the patients or start the
    // checks again.
    if (std::exchange(isActive, true)) return;
    std::vector<Handle<VirodaAgentController>> sickestFirst = AgentsController::Current()->Agents().Items();
    // OnLoad sends the ill to look for a bed, so the order matters: with a single bed, a patient
    // at 20 points comes before one at 60.
    std::ranges::stable_sort(sickestFirst, {}, [](const auto& agent) { return agent->Heatstroke().CurePointsLeft(); });
    for (const auto& agent : sickestFirst) agent->Heatstroke().OnLoad();
    Frame::Get().Every(active, settings->heatstrokeCheckInterval, [this] { CheckHeatstroke(); });
    // Picks up a hero who came before the hospital began, whom OnManagerActivated only remembered.
    StartManagerTask();
}

void HospitalModuleController::Disable() {
    // Cleared first, so that beds given up during the shutdown are not offered again.
    isActive = false;
    active.End();
    ModuleController::Disable();
}

// With the defaults a survivor outside loses 4 and a patient gains 12. With a hero and 4 patients
// each gets 12 / 4 = 3 more, 15 in all. The check for an empty list prevents a division by zero.
float HospitalModuleController::GetHealthDeltaPerMinute(bool isInHospital) const {
    if (!isInHospital) return -2 * settings->curePointsLossHourly;
    const float treated = manager && !guysInHospital.empty() ? 12.0f / static_cast<float>(guysInHospital.size()) : 0;
    return 2 * settings->curePointsRestoredHourly + treated;
}

// ---- who falls ill ----

void HospitalModuleController::CheckHeatstroke() {
    const MainModuleController* generator = MainModuleController::Current();
    const std::vector<Handle<VirodaAgentController>> all = AgentsController::Current()->Agents().Items();
    if (all.empty() || !generator) return;
    // Rounded down: at a ratio of 0.25, 10 survivors allow 2 patients and 3 allow none.
    const int limit = static_cast<int>(settings->sickGuysRatio * static_cast<float>(all.size()));
    auto sick = std::ranges::count_if(all, [](const auto& agent) { return agent->Heatstroke().IsHeatstroke(); });
    const float chance = settings->heatstrokeChance.At(1 - generator->TemperatureRatio());
    if (sick >= limit || chance <= 0) return;
    // A random start that wraps round spares those at the front of the list from being tried first
    // each time: with 5 survivors and a start of 3 the order is 3, 4, 0, 1, 2.
    const size_t start = static_cast<size_t>(Random::Engine().Int(0, static_cast<int>(all.size())));
    for (size_t i = 0; i < all.size() && sick < limit; ++i) {
        const auto& agent = all[(start + i) % all.size()];
        if (agent && TryHeatstroke(*agent, chance)) ++sick;
    }
}

// A roll below the chance makes him ill. The limit on patients is kept by CheckHeatstroke and not
// here, so a scenario step can go past it.
bool HospitalModuleController::TryHeatstroke(VirodaAgentController& agent, float chance) {
    if (agent.Heatstroke().IsHeatstroke() || chance <= Random::Engine().Float()) return false;
    if (!agent.Heatstroke().IsEligibleForHeatstroke()) return false;
    agent.Heatstroke().OnHeatstroke();
    AgentsController::Current()->OnHeatstroke(agent);
    return true;
}

// ---- who lies where ----

HospitalBed* HospitalModuleController::FindFreeBed() const {
    for (const auto& bed : beds) {
        if (bed && bed->IsFreeForSurvivor()) return bed.Get();
    }
    return nullptr;
}

// Picks at random among beds whose patient has arrived and is ill, so two calls may give different
// beds.
HospitalBed* HospitalModuleController::FindPatientToTreat() const {
    return RandomElement(beds, [](const Handle<HospitalBed>& bed) { return bed && bed->HasSurvivorForCure(); }).Get();
}

void HospitalModuleController::AddBed(HospitalBed& bed) {
    beds.emplace_back(&bed);
    // Somebody may be lying at home for want of a bed, so a new one is offered at once.
    OfferBedToSurvivors(bed);
}

// The bed goes to the one with the fewest points among the ill who have none. On a tie the first
// one found keeps it, as only a smaller number replaces him.
void HospitalModuleController::OfferBedToSurvivors(HospitalBed& bed) {
    const AgentsController* agents = AgentsController::Current();  // none while the city is left
    if (!isActive || !agents || !bed.IsFreeForSurvivor()) return;
    AgentHeatstrokeController* sickest = nullptr;
    for (const auto& agent : agents->Agents()) {
        AgentHeatstrokeController& illness = agent->Heatstroke();
        if (!illness.IsHospitalBedRequired()) continue;
        if (!sickest || illness.CurePointsLeft() < sickest->CurePointsLeft()) sickest = &illness;
    }
    if (sickest) sickest->AcceptHospitalBed(bed);
}

// Runs before each insertion, so a survivor is in one list at most and TotalHeatstrokeGuys counts
// him once.
void HospitalModuleController::Forget(VirodaAgentController& agent) {
    std::erase(guysInHospital, &agent);
    std::erase(guysInDorms, &agent);
}

void HospitalModuleController::OnWaiting(VirodaAgentController& agent) {
    Forget(agent);
    guysInDorms.emplace_back(&agent);
    onGuysListsChange.Emit({});
}

void HospitalModuleController::OnSurvivorReachedBed(VirodaAgentController& agent, HospitalBed& bed) {
    // Has to come before the hero's task, which finds the patient through the bed.
    bed.SetSurvivor(&agent);
    Forget(agent);
    guysInHospital.emplace_back(&agent);
    onGuysListsChange.Emit({});
    if (manager) manager->Brain().ReviewTask(std::make_shared<HeatstrokeManagerTask>(bed));
}

// The bed must be free by now or it is not offered. It is null for somebody who had no hospital
// bed.
void HospitalModuleController::OnLeft(VirodaAgentController& agent, HospitalBed* bed) {
    Forget(agent);
    onGuysListsChange.Emit({});
    if (bed) OfferBedToSurvivors(*bed);
}

void HospitalModuleController::OnManagerActivated(IAgent& hero) {
    manager = &hero;
    if (isActive) StartManagerTask();
}

void HospitalModuleController::StartManagerTask() {
    if (manager) manager->Brain().AddTaskSource(std::make_shared<HospitalManagerTaskSource>(*this));
}

// ---- beds ----

void HospitalBed::OnInitialized(ModuleController& module) {
    if (auto* hospital = As<HospitalModuleController>(&module)) hospital->AddBed(*this);
}

void HospitalBed::SetSurvivor(VirodaAgentController* patient) { survivor = patient; }

// Undoes OccupyForSurvivor and takes the patient off the bed, so the hero finds nobody to treat
// here.
void HospitalBed::FreeBySurvivor() {
    Root().ForceFree(0);
    survivor = nullptr;
}

bool HospitalBed::HasSurvivorForCure() const { return survivor && survivor->Heatstroke().IsHeatstroke(); }

// OccupyForSurvivor has already taken the point when he set off, so the interaction must not
// occupy it itself.
StackState HospitalBed::SurvivorInteraction(VirodaAgentController& patient) {
    return std::make_shared<InteractionState>(
        Root().Infos().front(), patient, InteractionOptions{.occupy = false, .tellHandlers = false, .wait = false});
}

// Takes the last point: of two that is index 1, which leaves index 0 to the patient.
StackState HospitalBed::ManagerInteraction(IAgent& hero, float seconds) {
    return Root().Interact(hero, seconds, static_cast<int>(Root().Infos().size()) - 1);
}

// ---- for tutorials ----

// Lets somebody fall ill, and the scenario goes on with him: as its `Object`, and his figure as its `GameObject`.
struct ForceHeatstrokeStep : ScenarioStep {
    void Describe(Fields& fields) override {
        FIELDS(canGetAgentWithHeatstroke, ignoreMainStoryCharacters, continueBranch);
    }
    void PerformState(IStackStateMachine& machine) override {
        VirodaAgentController* chosen = Choose();
        // With nobody to choose, the step completes and the branch is skipped.
        if (!chosen) return machine.StateCompleted(*this);
        Entity& scenario = *machine.GetContext<Entity>();
        ReplaceObjectRef(scenario, chosen->GameObject(), RefContext::GameObject);
        ReplaceObjectRef(scenario, chosen, RefContext::Object);
        // The references are set before this, so the steps of the branch find the chosen survivor.
        // Copies leave the configured branch as it was.
        machine.ReplaceStates(CopiesOf(continueBranch));
    }
    // Choosing has an effect: unless somebody already ill will do, the survivor it returns has
    // just been made ill.
    VirodaAgentController* Choose() const {
        HospitalModuleController* hospital = HospitalModuleController::Current();
        if (!hospital) return nullptr;
        std::vector<Handle<VirodaAgentController>> all = AgentsController::Current()->Agents().Items();
        for (const auto& agent : all) {
            if (canGetAgentWithHeatstroke && agent->Heatstroke().IsHeatstroke()) return agent.Get();
        }
        // Those whom the story needs came first.
        if (ignoreMainStoryCharacters) std::ranges::reverse(all);
        for (const auto& agent : all) {
            // 1.01 is above any roll, so only those who are ill or busy are passed over.
            if (agent && hospital->TryHeatstroke(*agent, 1.01f)) return agent.Get();
        }
        return nullptr;
    }
    bool canGetAgentWithHeatstroke = false, ignoreMainStoryCharacters = true;
    std::vector<std::shared_ptr<ScenarioStep>> continueBranch;
};

void RegisterHospital(Types& types) {
    types.Add<HospitalSettings>(30003);
    types.Add<HeatstrokeVisualSettings>();
    types.Add<HeatstrokeStatusComponent>(30004);
    types.Add<AgentHeatstrokeController>(30005);
    types.Add<HospitalModuleController>(30002);
    types.Add<HospitalBed>();
    types.Add<ForceHeatstrokeStep>();
}

}  // namespace dawn
