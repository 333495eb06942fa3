/*
 * Ties a survivor's stored status to his home, his work, his brain and the effects shown on his
 * figure. SetEntity fetches the components first; PrimeInitialization then makes the controllers
 * that the brain and the effects build on. SetHome and SetWork keep three things in step: his own
 * handle, the stored reference and the module's list of occupants or workers. Disable takes him
 * off those lists but leaves the stored references, while fleeing and dying clear them too. A
 * simpler controller at the end runs a brain for figures without needs.
 */
#include "game/survivors/VirodaAgent.h"

#include <iterator>
#include <sstream>

#include "engine/base/Fields.h"
#include "engine/models/figures/FigureModel.h"
#include "engine/motion/Animator.h"
#include "engine/random/Picks.h"
#include "engine/system/Hash.h"
#include "framework/entities/Components.h"
#include "framework/entities/EntityRx.h"
#include "framework/movement/Doors.h"
#include "framework/movement/MovementBehaviour.h"
#include "game/effects/EffectsDatabase.h"
#include "game/modules/LivingModule.h"
#include "game/modules/WorkModule.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Heatstroke.h"
#include "game/survivors/Hydration.h"
#include "game/survivors/PhaseTasks.h"

namespace dawn {

void MovementSettings::Describe(Fields& fields) { FIELDS(moveSpeed, runSpeed); }

// ---- life ----

void VirodaAgentController::SetEntity(Entity& e) {
    MainController::SetEntity(e);
    movementSettings = &e.Settings<MovementSettings>();
    // Got or added, so a survivor who already has a status keeps it and a new one starts with a
    // fresh one.
    status = &e.GetOrAddComponent<AgentStatus>();
    skinStatus = &e.GetOrAddComponent<AgentSkinStatus>();
}

void VirodaAgentController::PrimeInitialization() {
    // Both controllers have to be there before the brain starts and before ShowHowHeIs subscribes
    // to the hydration status, which it does without a check.
    heatstroke = &GetEntity().GetOrCreateController<AgentHeatstrokeController>();
    hydration = &GetEntity().GetOrCreateController<AgentHydrationController>();
    if (MovementBehaviour* movement = Movement()) movement->Agent().avoidsOthers = false;
    brain.StartBrain();
    ShowHowHeIs();
}

std::string VirodaAgentController::Name() const {
    const bool isFemale = AgentSkinSettings::Current().GetSkin(SkinId()).female;
    // The translated text is one list of names parted by white space, so a name with a space in it
    // would count as two.
    std::istringstream names(LocalizableText{isFemale ? "{survivors.women}" : "{survivors.men}"}.Localize());
    const std::vector<std::string> all{std::istream_iterator<std::string>(names), {}};
    // The name is worked out anew each time and stored nowhere: with 5 names, a Guid of 17 gives
    // index 2. Changing the length or order of a list therefore renames survivors.
    return all.empty() ? "" : all[static_cast<size_t>(GetEntity().Guid()) % all.size()];
}

void VirodaAgentController::Carry(FigureTool what) {
    auto* figure = GameObject() ? GameObject()->GetHereOrBelow<FigureModel>(true) : nullptr;
    if (figure) figure->carries = what;
}

void VirodaAgentController::OnAfterCreated() { SetHome(AgentsController::Current()->GetFreeRoom()); }

void VirodaAgentController::OnAfterLoaded() {
    const ICenter& center = *ICenter::Current();
    const auto job = status->workRefContext;
    auto* room = As<LivingModuleController>(center.FindModule(status->homeRefContext));
    // His room may be gone, or smaller than it was.
    SetHome(room && room->HasFreeBed() ? room : AgentsController::Current()->GetFreeRoom());
    // If the module is gone or is no longer a work module, this passes null, which leaves him
    // without a job and clears the stored reference.
    SetWork(As<WorkModuleController>(center.FindModule(job)));
}

void VirodaAgentController::Disable() {
    // The brain stops first, so that no task goes on while his effects and places are taken away.
    brain.StopBrain();
    whileAtWork.End();
    shownEffects.clear();
    hydrationEffect = {};
    // His places stay in the save.
    if (home) home->Occupants().Remove(this);
    // Leaves the list directly, because SetWork(nullptr) would also write RefContext::None into
    // his status. The same holds for his home above.
    if (currentWork) currentWork->Workers().Remove(this);
    MainController::Disable();
}

void VirodaAgentController::ShowHowHeIs() {
    Lifetime& life = UntilDisabled(GetEntity());
    const EffectsDatabase& effects = EffectsDatabase::Get();
    for (const StatType type : {StatType::Temperature, StatType::Food, StatType::Rest}) {
        // All three needs use the same complaint effect; the need's type goes along as an argument
        // to tell them apart.
        CanvasEffectInstance complaint(effects.agentStatComplaint, GameObject());
        Stat(type).IsComplaining().Subscribe(
            life, [complaint, type](bool complains) mutable { complaint.Toggle(complains, Context::FromArgs(type)); });
        shownEffects.push_back(complaint);
    }
    CanvasEffectInstance tired(effects.tiredEffect, GameObject());
    isTired.Subscribe(life, [this, tired](bool value) mutable { tired.Toggle(value, Context::FromArgs(this)); });
    shownEffects.push_back(tired);

    hydrationEffect = WorldEffectInstance(effects.agentHydration, GameObject());
    hydration->HydrationStatus().Subscribe(life, [this](AgentHydrationStatus value) {
        hydrationEffect.Toggle(value != AgentHydrationStatus::Dehydrated);
    });
}

// ---- where he belongs ----

void VirodaAgentController::SetHome(LivingModuleController* newHome) {
    // He must leave the old list before the handle changes, or the old home would go on counting
    // him. Null is allowed and means that he has no home.
    if (home) home->Occupants().Remove(this);
    home = newHome;
    status->homeRefContext = newHome ? newHome->RefContext() : RefContext::None;
    if (newHome) newHome->Occupants().Add(this);
}

void VirodaAgentController::SetCurrentModule(ModuleController* module) { currentModule = module; }

void VirodaAgentController::SetWork(WorkModuleController* work) {
    // Ends the subscription to the old module's extra work before a new job is taken.
    whileAtWork.Renew();
    if (currentWork) currentWork->Workers().Remove(this);
    currentWork = work;
    // A job always gives Working. Without one, the status tells whether he is free to be given
    // work or kept from it by heatstroke.
    workStatus = work ? WorkStatus::Working : CanWork() ? WorkStatus::Unassigned : WorkStatus::Heatstroke;
    status->workRefContext = work ? work->RefContext() : RefContext::None;
    if (work) work->Workers().Add(this);

    // Work is asked to end at a moment that suits it, while rest is cancelled outright. Any other
    // task, such as sleep, goes on untouched here.
    if (auto* task = As<WorkTask>(brain.CurrentTask())) task->EndWhenPossible();
    else if (auto* rest = As<RestTask>(brain.CurrentTask())) rest->Cancel();
    // Extra work is followed only if the job set above is still his after the calls in between.
    if (currentWork == work && work) FollowExtraWork();
}

// Turning extra work on wakes him if he sleeps; turning it off lets his present work task run out.
// Tasks of other kinds are left alone.
void VirodaAgentController::FollowExtraWork() {
    const auto follow = [this](bool worksAtNight) {
        AgentTask* task = brain.CurrentTask();
        if (worksAtNight && As<SleepTask>(task)) task->Cancel();
        if (auto* atWork = As<WorkTask>(task); atWork && !worksAtNight) atWork->EndWhenPossible();
    };
    const Property<bool>& extraWork = currentWork->ExtraWorkMode();
    // Only a mode that is already on is applied at once, so somebody hired while asleep gets up
    // for it. A mode that is off needs nothing until it changes.
    if (extraWork) follow(true);
    extraWork.Changes().Subscribe(whileAtWork, follow);
}

// ---- how he is ----

bool VirodaAgentController::CanWork() const { return !heatstroke || !heatstroke->IsHeatstroke(); }

// WorkSpeed divides the time: at 1.25, a base time of 10 becomes 8.
float VirodaAgentController::ProductionTime(float baseTime) const {
    return hydration->IsSomehowHydrated() ? baseTime / HydrationSettingsComponent::WorkSpeed : baseTime;
}

int VirodaAgentController::Complaints() const {
    int count = 0;
    for (const auto& [type, stat] : Stats()) count += stat->IsComplaining() ? 1 : 0;
    return count;
}

void VirodaAgentController::ToggleTired(float value) {
    static const int32_t tired = NameHash("Tired");
    if (dawn::Animator* animator = Animator()) animator->SetFloat(tired, value);
    // Zero already counts as tired, and only negative values as fresh. ShowHowHeIs listens to this
    // property and switches the effect.
    isTired = value >= 0;
}

float VirodaAgentController::RunSpeed() const {
    const auto* mechanic = ServicesRegistry::Get<IAgentSpeedMechanic>();
    const float percent = mechanic ? mechanic->SpeedPercentValue() : 1;
    // The percentage scales only what running adds to walking. With speeds of 2 and 4, a value of
    // 0.5 gives 3, and 0 gives plain walking speed. Without a mechanic he runs at full speed.
    return WalkSpeed() + (movementSettings->runSpeed - WalkSpeed()) * percent;
}

// Without a figure nothing happens, and the position is not kept for later.
void VirodaAgentController::PlaceAt(Vector3 position, bool outdoors) {
    SceneObject* figure = GameObject();
    if (!figure) return;
    if (auto* handler = figure->Get<BaseOutdoorsHandler>()) handler->SetOutdoors(outdoors);
    figure->SetRotation({});
    if (MovementBehaviour* movement = Movement()) movement->WarpTo(position);
    else figure->SetPosition(position);
}

// ---- his end ----

void VirodaAgentController::OnBeforeFlee() {
    for (const auto& [type, stat] : Stats()) {
        // Reports only the first need that has run down to exactly 0, even if several have. When
        // none has, no analytics message is sent.
        if (stat->Value() != 0) continue;
        // One is taken off the count to leave him out: with 10 agents the message says 9.
        Message::Publish(AgentLeavingAnalyticMessage(type, AgentsController::Current()->Agents().Count() - 1));
        break;
    }
    // Sent before his places are cleared, so that whoever handles it at once can still ask where
    // he lived and worked.
    Message::Publish(AgentLeavingMessage{this});
    SetHome(nullptr);
    SetWork(nullptr);
}

void VirodaAgentController::OnBeforeKilled() {
    // As with fleeing, the message goes out while his home and work are still set.
    Message::Publish(AgentDiedMessage{this});
    SetHome(nullptr);
    SetWork(nullptr);
}

// ---- others ----

void CommonAgentController::SetEntity(Entity& e) {
    MainController::SetEntity(e);
    movementSettings = &e.Settings<MovementSettings>();
}

void CommonAgentController::PrimeInitialization() {
    // ShowWhoHeIs uses the figure's object without a check, so it is called only when there is
    // one.
    if (GameObject()) ShowWhoHeIs();
    brain.StartBrain();
}

void CommonAgentController::ShowWhoHeIs() {
    auto* figure = GameObject()->GetHereOrBelow<FigureModel>(true);
    // A list of pictures goes before the single picture. The pick is random and not stored, so he
    // may look different the next time he is set up.
    if (const auto* looks = entity->GetStaticComponent<PictureComponent>(); looks && figure)
        figure->picture = looks->pictures.empty() ? looks->picture : RandomElement(looks->pictures);
    if (const auto* description = entity->GetStaticComponent<DescriptionComponent>()) {
        // Kept in a member so that Disable can let go of it. The text is translated once, when it
        // is shown.
        name = CanvasEffectInstance(EffectsDatabase::Get().agentName, GameObject());
        name.Show(Context().Add(ContextProperty::Text, LocalizableText{description->description}.Localize()));
    }
}

void CommonAgentController::Disable() {
    name = {};
    brain.StopBrain();
    MainController::Disable();
}

}  // namespace dawn
