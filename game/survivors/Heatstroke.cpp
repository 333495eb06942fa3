/*
 * Takes a survivor through heatstroke: he collapses, lies in a bed, gains or loses cure points by
 * the hour and is cured by a roll. AgentHeatstrokeController keeps the saved state and is a task
 * source for his brain, giving out the collapse first and the bed task after it. The bed task
 * changes the points through the controller and tells the hospital where he is. A cure removes the
 * task source, which cancels the running task and so gives up the bed.
 */
#include "game/survivors/Heatstroke.h"

#include <algorithm>

#include "engine/motion/Animator.h"
#include "engine/random/Random.h"
#include "engine/system/Hash.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/SavedNumbers.h"
#include "framework/presentation/AnimationCommands.h"
#include "framework/scenarios/Scenario.h"
#include "framework/time/WaitStates.h"
#include "game/modules/LivingModule.h"
#include "game/survivors/AgentSkins.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Hospital.h"
#include "game/survivors/PhaseTasks.h"
#include "game/survivors/SurvivorPlaces.h"

namespace dawn {

HeatstrokeReceivedMessage::HeatstrokeReceivedMessage(VirodaAgentController& agent)
    : BaseContextMessage(agent.GameObject(), agent.GameObject()), Agent(&agent) {}

// ---- his illness ----

void HeatstrokeStatusComponent::Save(SaveStream& s) {
    s(isHeatstroke, curePointsLeft);
    if (s.IsLoading()) LimitSaved(curePointsLeft, 0);
}

void AgentHeatstrokeController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<HeatstrokeStatusComponent>();
}

VirodaAgentController& AgentHeatstrokeController::Survivor() const {
    return static_cast<VirodaAgentController&>(*GetEntity().ExistingMainController());
}

// Null while he collapses or does anything else, since only the bed task passes the cast.
// IsInHospital and IsHospitalBedRequired are then false.
HeatstrokeSurvivorTask* AgentHeatstrokeController::CurrentTask() const {
    return As<HeatstrokeSurvivorTask>(Survivor().Brain().CurrentTask());
}

bool AgentHeatstrokeController::IsInHospital() const {
    const HeatstrokeSurvivorTask* task = CurrentTask();
    return task && task->IsHospitalBedReached();
}

bool AgentHeatstrokeController::IsEligibleForHeatstroke() const {
    return !IsHeatstroke() && !WorkTask::IsBusy(Survivor());
}

// A reserved bed counts as having one, even before he gets there.
bool AgentHeatstrokeController::IsHospitalBedRequired() const {
    const HeatstrokeSurvivorTask* task = CurrentTask();
    return IsHeatstroke() && task && !task->Bed();
}

// Call this only while IsHospitalBedRequired is true, as that ensures there is a bed task.
void AgentHeatstrokeController::AcceptHospitalBed(HospitalBed& bed) { CurrentTask()->GoToHospitalBed(bed); }

void AgentHeatstrokeController::OnHeatstroke() {
    if (IsHeatstroke()) return;
    status->isHeatstroke = true;
    // Reset before BeIll adds the task source, because GetNextTask reads it to decide whether he
    // still has to collapse.
    heatstrokeVisualShowed = false;
    // He starts halfway: with a cap of 100 he has 50 points, and at 6 an hour a hospital bed alone
    // brings him to the cap in 9 hours.
    status->curePointsLeft = HospitalModuleController::Current()->Settings().curePointsCap * 0.5f;
    BeIll();
    Message::Publish(SweatyFaceMessage(GameObject(), GameObject()));
    Message::Publish(HeatstrokeReceivedMessage(Survivor()));
}

void AgentHeatstrokeController::OnLoad() {
    // Skips the collapse, so he goes straight to bed.
    heatstrokeVisualShowed = true;
    if (IsHeatstroke()) BeIll();
}

// Shared by a new illness and a loaded one, so it leaves the saved flag and points alone.
void AgentHeatstrokeController::BeIll() {
    VirodaAgentController& survivor = Survivor();
    if (Animator* animator = survivor.Animator()) {
        animator->SetFloat(NameHash("Tired"), static_cast<float>(Random::Engine().Int(1, 4)));
    }
    survivor.WorkStatus() = WorkStatus::Heatstroke;
    survivor.Brain().AddTaskSource(AsTaskSource());
    // Has to exist before Dress, which shows it with the current health.
    indicator = CanvasEffectInstance(HospitalModuleController::Current()->Visuals().heatstrokeIndicator, GameObject());
    Dress();
}

// Shows by his look how ill he is.
void AgentHeatstrokeController::Dress() {
    // Health is a share of the cap: 50 of 100 gives 0.5 and the medium look, 30 the hard one, 70
    // the light one.
    const float health = status->curePointsLeft / HospitalModuleController::Current()->Settings().curePointsCap;
    if (IsHeatstroke()) indicator.Show(Context().Add(ContextProperty::Number, health));
    auto* skins = GameObject() ? GameObject()->Get<SkinController>() : nullptr;
    if (!skins) return;
    skins->SetSkin(!IsHeatstroke()  ? SkinType::Default
                   : health < 0.34f ? SkinType::Patient_Sick_Hard
                   : health < 0.67f ? SkinType::Patient_Sick_Medium
                                    : SkinType::Patient_Sick_Light);
}

// Shows the change before it is cut at the cap or at 0: with 98 of 100 points, 6 more show as 6
// while 2 are added.
void AgentHeatstrokeController::ShowChange(float points) {
    if (!GameObject()) return;
    const HeatstrokeVisualSettings& visuals = HospitalModuleController::Current()->Visuals();
    visuals.hpChangedEffect.Show(GameObject()->Position(),
                                 Context()
                                     .Add(ContextProperty::Color, points > 0 ? visuals.curePointsIncreasedColor
                                                                             : visuals.curePointsDecreasedColor)
                                     .Add(ContextProperty::Number, ToInt(points)));
}

// Reaching the cap only earns a roll. If that fails the points stay at the cap, so the next
// increase rolls again.
void AgentHeatstrokeController::IncreaseCurePoints(float points) {
    const float cap = HospitalModuleController::Current()->Settings().curePointsCap;
    ShowChange(points);
    status->curePointsLeft = std::min(status->curePointsLeft + points, cap);
    Dress();
    if (status->curePointsLeft >= cap) RollForCure();
}

void AgentHeatstrokeController::DecreaseCurePoints(float points) {
    ShowChange(-points);
    status->curePointsLeft = std::max(status->curePointsLeft - points, 0.0f);
    Dress();
}

// At a chance of 0.4 about four rolls in ten cure him, while IsFavoured cures him whatever the
// roll.
void AgentHeatstrokeController::RollForCure() {
    const float chance = HospitalModuleController::Current()->CureChance();
    if (Random::Engine().Float() < chance || IAutoPilot::IsFavoured()) ForceCure();
}

void AgentHeatstrokeController::ForceCure() {
    if (!IsHeatstroke()) return;
    VirodaAgentController& survivor = Survivor();
    indicator = {};
    // Cleared before Dress, which goes by it to bring back the default look.
    status->isHeatstroke = false;
    status->curePointsLeft = HospitalModuleController::Current()->Settings().curePointsCap;
    survivor.WorkStatus() = survivor.CurrentWork() ? WorkStatus::Working : WorkStatus::Unassigned;
    survivor.ToggleTired(-1);
    Dress();
    // This leads to OnRemovedFromAgent and the end of the bed task, which passes the bed on. He is
    // no longer ill by then, so it cannot be offered to him again.
    survivor.Brain().RemoveTaskSource(*this);
    Message::Publish(AgentCuredMessage{&survivor});
}

// ---- what he does ----

TaskInfo AgentHeatstrokeController::NextTaskInfo(IAgent&) { return {HeatstrokeReceivedTask::PRIORITY}; }

std::shared_ptr<AgentTask> AgentHeatstrokeController::GetNextTask(IAgent&, TaskInfo) {
    if (!heatstrokeVisualShowed) return std::make_shared<HeatstrokeReceivedTask>();
    return std::make_shared<HeatstrokeSurvivorTask>();
}

void AgentHeatstrokeController::OnTaskFinished(AgentTask& task) {
    if (As<HeatstrokeReceivedTask>(&task)) heatstrokeVisualShowed = true;
}

void AgentHeatstrokeController::OnRemovedFromAgent(IAgent& agent) {
    AgentTask* task = agent.Brain().CurrentTask();
    // Both tasks of this source share one priority, so a single comparison catches whichever is
    // running.
    if (task && task->Priority() == HeatstrokeReceivedTask::PRIORITY) task->Cancel();
}

StackStates HeatstrokeReceivedTask::States() {
    const HeatstrokeVisualSettings& visuals = HospitalModuleController::Current()->Visuals();
    return {SetAnimationsState(Agent()->Animator(), NameHash(visuals.heatstrokeAnimation), false, -1),
            std::make_shared<WaitState>(visuals.heatstrokeAnimationDuration)};
}

void HeatstrokeSurvivorTask::OnStart() {
    IntradayTimeController& clock = ICenter::Current()->TimeController();
    // Bound to lying, so the hourly change goes on until OnCancel ends it.
    clock.ScheduleEveryHour(lying, [this] { OnHour(); }, clock.CenterTimeOfDay().Minutes());
    if (HospitalBed* free = HospitalModuleController::Current()->FindFreeBed()) GoToHospitalBed(*free);
    else LieAtHome();
}

// The former sequence is cancelled first, so he never follows two at once, as when a hospital bed
// comes free while he lies at home.
void HeatstrokeSurvivorTask::Run(StackStates states) {
    Stop();
    ssm = SequenceSSM::CreateAndRun(std::move(states));
}

void HeatstrokeSurvivorTask::Stop() {
    // The member is emptied before the cancel, so a nested Stop finds nothing to do.
    const std::shared_ptr<SequenceSSM> running = std::exchange(ssm, nullptr);
    if (running) Guarded("heatstroke", [&] { running->Cancel(); });
}

// Takes the first available bed of his home. Without one he hangs around, and in both cases he can
// still be offered a hospital bed.
void HeatstrokeSurvivorTask::LieAtHome() {
    VirodaAgentController& survivor = VirodaAgentController::Of(*Agent());
    HospitalModuleController::Current()->OnWaiting(survivor);
    survivor.SetCurrentModule(survivor.Home());
    if (const LivingModuleController* home = survivor.Home()) {
        const int32_t animation =
            NameHash(HospitalModuleController::Current()->Visuals().heatstrokeLyingInBedAnimation);
        for (const Handle<Behaviour>& each : home->Beds()) {
            auto* free = As<BedInteractionHost>(each.Get());
            if (free && free->IsInteractionAvailable(survivor))
                return Run({free->HeatstrokeInteraction(survivor, animation)});
        }
    }
    Run({HangAroundState(survivor, survivor.Home())});
}

void HeatstrokeSurvivorTask::GoToHospitalBed(HospitalBed& free) {
    VirodaAgentController& survivor = VirodaAgentController::Of(*Agent());
    Stop();
    bed = &free;
    // Reserved before he sets off, so FindFreeBed gives it to nobody else while he is on his way.
    free.OccupyForSurvivor();
    // He stays among those who wait until he arrives.
    HospitalModuleController::Current()->OnWaiting(survivor);
    survivor.SetCurrentModule(HospitalModuleController::Current());
    Run({free.SurvivorInteraction(survivor), [this, &survivor] {
             isHospitalBedReached = true;
             if (bed) HospitalModuleController::Current()->OnSurvivorReachedBed(survivor, *bed);
         }});
}

// With the defaults he gains 6 points in a hospital bed and loses 2 anywhere else, the way there
// included.
void HeatstrokeSurvivorTask::OnHour() {
    const HospitalSettings& settings = HospitalModuleController::Current()->Settings();
    AgentHeatstrokeController& illness = VirodaAgentController::Of(*Agent()).Heatstroke();
    if (isHospitalBedReached) illness.IncreaseCurePoints(settings.curePointsRestoredHourly);
    else illness.DecreaseCurePoints(settings.curePointsLossHourly);
}

// The bed must be free before OnLeft, which offers it to the next patient and would pass over an
// occupied one. The hospital may be gone already when a task is cancelled.
void HeatstrokeSurvivorTask::OnCancel() {
    lying.End();
    Stop();
    if (bed) bed->FreeBySurvivor();
    if (auto hospital = HospitalModuleController::Current()) {
        hospital->OnLeft(VirodaAgentController::Of(*Agent()), bed.Get());
    }
}

}  // namespace dawn
