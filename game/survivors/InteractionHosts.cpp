/*
 * Ties the places that survivors use to the modules they belong to, so that work is paid for and
 * shown, needs are met and idle spots are offered. A host finds its module in OnInitialized,
 * leaves the interaction itself to its InteractionRoot and reacts in OnStarted, OnCompleted and
 * OnInterrupted. For work the order matters: IsInteractionAvailable pays for the cycle, Interact
 * sets its length, and OnStarted notes the time from which Progress counts.
 */
#include "game/survivors/InteractionHosts.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/motion/Animator.h"
#include "engine/system/Hash.h"
#include "framework/presentation/AnimationCommands.h"
#include "framework/time/TimeSystem.h"
#include "game/effects/EffectsDatabase.h"
#include "game/effects/ResourceEffects.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/Center.h"
#include "game/modules/ProductionModule.h"
#include "game/survivors/AgentEffects.h"
#include "game/survivors/Heatstroke.h"
#include "game/survivors/SurvivorPlaces.h"
#include "game/survivors/VirodaAgent.h"

namespace dawn {

InteractionRoot& InteractionHost::Root() {
    // Found or made on first use, so it doesn't matter whether waking or initializing asks for it
    // first.
    if (!root) root = &Owner().GetOrAdd<InteractionRoot>();
    return *root;
}

// ---- work ----

void WorkstationInteractionHost::OnInitialized(ModuleController& initialized) {
    module = As<WorkModuleController>(&initialized);
    if (!module) return;
    slot = module->Register(*this);
    // Food production gets its slot but no effect, so OnStarted has to leave it out as well.
    if (As<FoodProductionModuleController>(&initialized)) return;
    const EffectsDatabase& effects = EffectsDatabase::Get();
    // A displayed resource keeps its effect from now on, between cycles too; for others it appears
    // when work starts and is hidden when it ends.
    showsAlways = IsDisplayedProductionResource(module->ProductionCurrency());
    const Handle<SceneObject> place = Root().Infos().front().ApproachPoint();
    effect = CanvasEffectInstance(showsAlways ? effects.workstationInteraction : effects.simpleInteraction, place);
    if (showsAlways) ShowProduction();
}

void WorkstationInteractionHost::ShowProduction() {
    // The effect asks for the progress by itself. It holds a handle instead of a plain pointer, so
    // it reads 0 once this host is gone.
    effect.Show(Context()
                    .Add(ContextProperty::Progress,
                         ProgressSource([self = Handle(this)] { return self ? self->Progress() : 0; }))
                    .Add(ContextProperty::SpriteSource, Icon(module->ProductionCurrency()))
                    .Add(slot));
}

// Work that was interrupted adds up: 0.4 from before and 3 of 10 seconds now give 0.7. The sum
// stops at 1 if the worker takes longer than planned.
float WorkstationInteractionHost::Progress() const {
    if (!started) return progressBefore;
    const auto worked = static_cast<float>(Frame::Get().GameTime() - *started);
    return std::min(progressBefore + worked / interactionTime, 1.0f);
}

bool WorkstationInteractionHost::IsInteractionAvailable(IAgent& agent, int index) {
    if (!module || !Root().IsInteractionAvailable(agent, index)) return false;
    // Checked before paying, so that a slot the manager's level doesn't reach yet uses up no
    // resources.
    if (module->ManagerInfo().Level() < slot->RequiredLevel()) return false;
    // Asking has a price: the first question that gets this far takes the input. isPaid keeps
    // later questions in the same cycle from taking it again, and it outlasts an interruption so
    // that the next worker can go on.
    if (!slot->isPaid) slot->isPaid = module->ConsumeResources();
    return slot->isPaid;
}

StackState WorkstationInteractionHost::Interact(IAgent& agent, float seconds, int index) {
    // This is the length of the whole cycle, and the worker gets only what is left of it: with 10
    // seconds and 0.4 done before, 6. The lower limit of 0.01 also keeps Progress from dividing by
    // zero.
    interactionTime = std::max({MinInteractionTime(), seconds, 0.01f});
    // Never nothing, which would be for ever.
    return Root().Interact(agent, std::max(interactionTime * (1 - Progress()), 0.01f), index);
}

void WorkstationInteractionHost::OnStarted(IAgent&, InteractionInfo&) {
    started = Frame::Get().GameTime();
    if (!showsAlways && module && !As<FoodProductionModuleController>(module.Get())) ShowProduction();
}

void WorkstationInteractionHost::OnCompleted(IAgent&, InteractionInfo&) {
    // The cycle is closed before the module is looked at, so the next one starts from nothing and
    // has to be paid for again even if the module is gone.
    started.reset();
    progressBefore = 0;
    if (slot) slot->isPaid = false;
    if (!module) return;
    if (!showsAlways) return effect.Hide();
    const Handle<SceneObject> place = Root().Infos().front().ApproachPoint();
    float delay = 0;
    // What was made is shown piece by piece, half a second apart: at 0, 0.5, 1 and so on.
    for (const SingleCurrencyInstance& made : module->ProductionProvider().TemporaryProductionResources(1, true)) {
        ShowReceivedResource(UntilDestroyed(), place, made, delay);
        delay += 0.5f;
    }
}

void WorkstationInteractionHost::OnInterrupted(IAgent&, InteractionInfo&) {
    // Has to come before the reset: without a start time, Progress returns only the old share, and
    // what this worker did would be lost.
    progressBefore = Progress();
    started.reset();
    if (!showsAlways) effect.Hide();
}

// ---- rides ----

void ModuleObjectTransportConfig::TransportInteractionInfo::Describe(Fields& fields) {
    FIELDS(centerIndex, startAnimation, finishAnimation, startInteractionTime, finishInteractionTime);
}

void ModuleObjectTransportConfig::Describe(Fields& fields) { FIELDS(settings, eventSettings); }

ModuleObjectTransportConfig::TransportInteractionInfo ModuleObjectTransportConfig::GetSettings() const {
    const ICenter* center = ICenter::Current();
    TransportInteractionInfo found;
    // The last entry that isn't above the city's index wins, so the lists have to be in rising
    // order. With entries for 0, 2 and 5, city 3 gets the one for 2. With no city loaded or no
    // entry that fits, the defaults of the struct are returned.
    for (const auto& info : center && center->EventId() ? eventSettings : settings) {
        if (center && info.centerIndex <= center->Index()) found = info;
    }
    return found;
}

void TransportInteractionHost::Describe(Fields& fields) {
    WorkstationInteractionHost::Describe(fields);
    FIELDS(transportAnimator, idleAnimation, transportSeat, interactionConfig);
}

void TransportInteractionHost::OnInitialized(ModuleController& initialized) {
    WorkstationInteractionHost::OnInitialized(initialized);
    // Without a config, the ride keeps its defaults of 2 seconds each for leaving and coming back.
    if (interactionConfig) ride = interactionConfig->GetSettings();
}

// Rides are shorter in a city that runs faster, as all work is.
float TransportInteractionHost::MinInteractionTime() const {
    // With 2 + 2 seconds and a scale of 2, this is 2 seconds. Interact takes it as the lower
    // limit, so both animations fit into the cycle.
    return (ride.startInteractionTime + ride.finishInteractionTime) / TimeScale::Scale();
}

void TransportInteractionHost::OnStarted(IAgent& agent, InteractionInfo& info) {
    WorkstationInteractionHost::OnStarted(agent, info);
    const auto play = [this](const std::string& state) {
        AnimationCommandBuffer::Get().PlayState(transportAnimator.Get(), NameHash(state));
    };
    play(ride.startAnimation);
    // The time beyond both animations is spent away. At scale 1, a ride of 10 seconds with 2 + 2
    // for the animations leaves 6, so the vehicle starts to come back after 8 and is there at 10.
    const float onTheWay = std::max(0.0f, interactionTime - MinInteractionTime());
    Frame::Get().After(riding, ride.startInteractionTime / TimeScale::Scale() + onTheWay,
                       [this, play] { play(ride.finishAnimation); });
    // As a child of the seat, he moves along with the vehicle until Dismount puts him back under
    // the city's object.
    if (transportSeat && agent.GameObject()) agent.GameObject()->SetParent(transportSeat.Get());
}

void TransportInteractionHost::Dismount(IAgent& agent) {
    // Cancels a return that is still waiting, or its animation would start after an interrupted
    // ride has already gone back to idle.
    riding.Renew();
    AnimationCommandBuffer::Get().PlayState(transportAnimator.Get(), NameHash(idleAnimation));
    const ICenter* center = ICenter::Current();
    if (center && agent.GameObject()) agent.GameObject()->SetParent(center->CenterObject());
}

void TransportInteractionHost::OnCompleted(IAgent& agent, InteractionInfo& info) {
    WorkstationInteractionHost::OnCompleted(agent, info);
    Dismount(agent);
}

void TransportInteractionHost::OnInterrupted(IAgent& agent, InteractionInfo& info) {
    WorkstationInteractionHost::OnInterrupted(agent, info);
    Dismount(agent);
    if (Slot()) Slot()->isPaid = false;
}

// ---- needs ----

void NeedsInteractionHost::OnStarted(IAgent& agent, InteractionInfo&) {
    if (IsUsable(agent)) changeEffects = ShowStatChanges(VirodaAgentController::Of(agent), Needs(), InteractionTime());
}

void NeedsInteractionHost::OnCompleted(IAgent& agent, InteractionInfo&) {
    // Cleared before the check, so the effects go away even if he has become unable to use the
    // place since he started.
    changeEffects.clear();
    if (!IsUsable(agent)) return;
    const std::vector<StatAmount> needs = Needs();
    for (const StatAmount& need : needs) VirodaAgentController::Of(agent).AddToStat(need.type, need.amount.AsFloat());
    ShowReceived(agent, needs);
}

void BedInteractionHost::OnInitialized(ModuleController& initialized) {
    module = As<LivingModuleController>(&initialized);
    if (module) module->Beds().Add(this);
}

std::vector<StatAmount> BedInteractionHost::Needs() const {
    return module ? module->Needs() : std::vector<StatAmount>();
}
float BedInteractionHost::InteractionTime() const { return LivingModuleController::BedInteractionTime; }
// Whoever is busy with a heatstroke gets no rest from lying here: the base class asks this both at
// the start, for the effects, and at the end, for the stats.
bool BedInteractionHost::IsUsable(IAgent& agent) const {
    return !As<HeatstrokeSurvivorTask>(agent.Brain().CurrentTask());
}

// Builds the state itself and turns tellHandlers off, so that lying ill doesn't count as a normal
// use of the bed. The bed needs at least one place, as the first is taken when none is free.
StackState BedInteractionHost::HeatstrokeInteraction(IAgent& agent, int32_t layAnimation) {
    auto& infos = Root().Infos();
    const auto free = std::ranges::find(infos, false, &InteractionInfo::IsOccupied);
    InteractionInfo& place = free == infos.end() ? infos.front() : *free;
    return std::make_shared<InteractionState>(place, agent,
                                              InteractionOptions{.tellHandlers = false, .animation = layAnimation});
}

void TableInteractionHost::OnInitialized(ModuleController& initialized) {
    module = As<CanteenModuleController>(&initialized);
    if (module) module->Tables().Add(this);
}

std::vector<StatAmount> TableInteractionHost::Needs() const {
    return module ? module->Needs() : std::vector<StatAmount>();
}
float TableInteractionHost::InteractionTime() const {
    return module ? module->DinnerSettings().tableInteractionTime : 0;
}

// The steps run in order: take the tray, walk to the seat, put everything away, sit down. Without
// a seat to approach, the walk is left out. The index of the seat that was found is passed on, so
// he sits down where he walked to, whatever index was asked for.
StackState TableInteractionHost::Interact(IAgent& agent, float seconds, int index) {
    const InteractionInfo* seat = Root().FindPoint(index);
    StackStates states{EquipState(&agent, {trayItem})};
    if (seat && seat->ApproachPoint()) {
        const MoveOptions calmly{.mode = MoveMode::Custom, .customSpeed = agent.WalkSpeed()};
        states.push_back(std::make_shared<MoveState>(&agent, seat->ApproachPoint()->Position(), calmly));
    }
    states.push_back(DisarmAllState(&agent));
    states.push_back(Root().Interact(agent, seconds, seat ? seat->Index() : index));
    return states;
}

void TableInteractionHost::OnInterrupted(IAgent& agent, InteractionInfo& info) {
    NeedsInteractionHost::OnInterrupted(agent, info);
    if (EquipmentController* equipment = agent.Equipment()) equipment->DisarmAndReleaseAll();
}

void TableInteractionHost::ShowReceived(IAgent& agent, const std::vector<StatAmount>& amounts) {
    // Only the display depends on his object; the stats have been added by then.
    if (!agent.GameObject()) return;
    float delay = 0;
    for (const StatAmount& amount : amounts) {
        ShowReceivedStat(agent.GameObject()->UntilDestroyed(), agent.GameObject()->Position(), amount, delay);
        delay += 0.5f;
    }
}

// ---- spots ----

void DecorInteractionHost::Describe(Fields& fields) { FIELDS(time); }

void DecorInteractionHost::OnInitialized(ModuleController&) {
    // The spot is offered to a HangAroundBehaviour on this object or above it; without one, nobody
    // hears of it.
    auto* place = Owner().GetHereOrAbove<HangAroundBehaviour>();
    if (place) place->decor.push_back({&Owner().GetOrAdd<InteractionRoot>(), time});
}

}  // namespace dawn
