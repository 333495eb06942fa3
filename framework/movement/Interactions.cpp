/*
 * Lets figures use things at numbered points, from walking there to getting up again.
 * InteractionRoot owns the points and picks one; Interact() wraps it in an InteractionState, which
 * runs the use as an inner sequence of steps and reports the end to the outer machine. Along the
 * way the state tells the handlers of the point. The root is one of them and passes the news on to
 * the InteractionHandler behaviours on its own object and on that of an active override. Whether a
 * point is occupied is kept in the root's infos.
 */
#include "framework/movement/Interactions.h"

#include <algorithm>
#include <utility>

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/motion/Animator.h"
#include "engine/random/Picks.h"
#include "engine/text/Format.h"
#include "framework/movement/AnimHashes.h"
#include "framework/movement/MovementBehaviour.h"
#include "framework/presentation/AnimationCommands.h"
#include "framework/time/WaitStates.h"

namespace dawn {

// ---- points ----

void InteractionInfo::Describe(Fields& fields) {
    FIELDS(approach, warpOnApproach, warp, finishPoint, agentState, randomizeAnimationTime);
}

// Falls back on the root of this info, not of the shown one, since OnWake() sets the root for the
// root's own points.
Handle<SceneObject> InteractionInfo::ApproachPoint() const {
    if (Shown().approach || !root) return Shown().approach;
    return &root->Owner();
}

Handle<SceneObject> InteractionInfo::WarpPoint() const {
    const InteractionInfo& shown = Shown();
    if (!shown.warpOnApproach) return nullptr;
    // Without a warp object the figure is placed exactly at the approach point.
    return shown.warp ? shown.warp : ApproachPoint();
}

int32_t InteractionInfo::AgentState() const { return NameHash(Shown().agentState); }

// ---- the root ----

void InteractionRoot::Describe(Fields& fields) { FIELD(infos, AtLeast(1)); }

// Points need their number and root before use: an InteractionState finds its point again through
// both, and AddHandler() compares the number.
void InteractionRoot::OnWake() {
    for (size_t i = 0; i < infos.size(); ++i) {
        infos[i].index = static_cast<int>(i);
        infos[i].root = this;
    }
    // Through this the root hears of all its points and can pass the news on.
    AddHandler(*this);
}

InteractionInfo* InteractionRoot::FindPoint(int index) {
    // An occupied point is returned too; only the random choice below looks for free ones.
    if (index >= 0) return index < static_cast<int>(infos.size()) ? &infos[index] : nullptr;
    std::vector<InteractionInfo*> free;
    for (InteractionInfo& info : infos) {
        if (!info.IsOccupied) free.push_back(&info);
    }
    return RandomElement(free);
}

// Stricter than Interact() where an index is given: an occupied point counts as unavailable here.
bool InteractionRoot::IsInteractionAvailable(IAgent&, int index) {
    if (index < 0) return std::ranges::any_of(infos, [](const auto& info) { return !info.IsOccupied; });
    return index < static_cast<int>(infos.size()) && !infos[index].IsOccupied;
}

StackState InteractionRoot::Interact(IAgent& agent, float seconds, int index) {
    InteractionInfo* info = FindPoint(index);
    if (!info) {
        throw InvalidOperation(
            Format("{0}: точка взаимодействия index = {1} занята, взаимодействие невозможно", Owner().Name(), index));
    }
    // The point is not occupied yet. That happens when the state runs.
    return std::make_shared<InteractionState>(*info, agent, InteractionOptions{.seconds = seconds});
}

// Clears the marks only. A state that is using the point goes on.
void InteractionRoot::ForceFree(int index) {
    for (InteractionInfo& info : infos) {
        if (index < 0 || info.index == index) info.IsOccupied = false;
    }
}

void InteractionRoot::AddHandler(IInteractionHandler& handler, int index) {
    for (InteractionInfo& info : infos) {
        if (index >= 0 && info.index != index) continue;
        if (std::ranges::find(info.handlers, &handler) == info.handlers.end()) info.handlers.emplace_back(&handler);
    }
}

template <class Call>
void InteractionRoot::EachHandler(Call call) {
    // Looked up at each call, so behaviours that are added later are told without registering.
    for (InteractionHandler* handler : Owner().GetAll<InteractionHandler>()) call(*handler);
    if (!interactionOverride) return;
    for (InteractionHandler* handler : interactionOverride->Owner().GetAll<InteractionHandler>()) call(*handler);
}

void InteractionRoot::OnStarted(IAgent& agent, InteractionInfo& info) {
    EachHandler([&](InteractionHandler& handler) { handler.OnStarted(agent, info); });
}
void InteractionRoot::OnCompleted(IAgent& agent, InteractionInfo& info) {
    EachHandler([&](InteractionHandler& handler) { handler.OnCompleted(agent, info); });
}
void InteractionRoot::OnInterrupted(IAgent& agent, InteractionInfo& info) {
    EachHandler([&](InteractionHandler& handler) { handler.OnInterrupted(agent, info); });
}

std::vector<INavigationSource::Destination> InteractionRoot::Destinations() const {
    std::vector<Destination> all;
    for (const InteractionInfo& info : infos) {
        // A point without an approach object gives the root's own object.
        all.push_back(Destination::Of(info.ApproachPoint()));
        if (info.FinishPoint()) all.push_back(Destination::Of(info.FinishPoint()));
    }
    return all;
}

void InteractionRoot::SetOverride(InteractionOverride* value) {
    interactionOverride = value;
    // With a different number of points, say 2 against 3, the root's own points stay in use,
    // though the handlers of the override are still told. Null takes the override away.
    const bool fits = value && value->infos.size() == infos.size();
    // These point into the list of the override, which must not be resized while it is active.
    for (size_t i = 0; i < infos.size(); ++i) infos[i].nestedInfo = fits ? &value->infos[i] : nullptr;
}

void InteractionOverride::Describe(Fields& fields) { FIELDS(infos); }

void InteractionOverride::OnEnable() {
    root = Owner().GetHereOrAbove<InteractionRoot>();
    if (root) root->SetOverride(this);
}

void InteractionOverride::OnDisable() {
    // Another override may have taken over in the meantime, and that one must stay.
    if (root && root->interactionOverride == this) root->SetOverride(nullptr);
}

// ---- using a point ----

InteractionState::InteractionState(InteractionInfo& info, IAgent& agent, InteractionOptions options)
    : root(info.root), index(info.index), agent(&agent), options(options) {}

// Looked up anew each time, so it gives null once the root is gone.
InteractionInfo* InteractionState::Info() const { return root ? &root->Infos()[index] : nullptr; }

void InteractionState::Tell(void (IInteractionHandler::*what)(IAgent&, InteractionInfo&)) {
    if (!Info() || !agent) return;
    // Works on a copy, because a handler may add others while it is told. Root and agent are
    // checked before each call, as a handler may have removed them.
    for (const Handle<IInteractionHandler>& handler : std::vector(Info()->handlers)) {
        if (handler && Info() && agent) Guarded("interaction", [&] { (handler.Get()->*what)(*agent, *Info()); });
    }
}

void InteractionState::PerformState(IStackStateMachine& machine) {
    InteractionInfo* info = Info();
    // These checks come before the point is occupied, so a failure here leaves no mark behind.
    if (!info || !agent) throw InvalidOperation("there is nothing to use, or nobody to use it");
    if (!info->ApproachPoint()) throw InvalidOperation(root->Owner().Name() + " has a point without a place");
    outer = machine.weak_from_this();
    if (options.occupy) info->IsOccupied = true;

    // The steps hold the state until they are through.
    const auto self = std::static_pointer_cast<InteractionState>(shared_from_this());
    const auto tell = [self](auto what) -> StackState {
        return [self, what] {
            // Once the state is over, a step that still runs must not report a start or
            // completion.
            if (!self->isOver) self->Tell(what);
        };
    };
    const Handle<Animator> animator = agent->Animator();
    const int32_t animation = options.animation.value_or(info->AgentState());

    StackStates todo;
    if (options.move) {
        // Read once, at the start: the figure walks to where the point is now, even if the thing
        // moves later.
        const Vector3 place = info->ApproachPoint()->Position();
        todo.push_back(std::make_shared<MoveState>(agent.Get(), place, MoveOptions{.mode = options.moveMode}));
    }
    if (info->WarpPoint()) {
        todo.push_back(StopNavMeshUpdating(agent.Get()));
        // Follows the walk, so the figure first goes to the approach point, then is put in place,
        // for example from the side of a bed onto the mattress.
        todo.push_back(WarpToTarget(agent.Get(), info->WarpPoint()));
    }
    if (options.tellHandlers) todo.push_back(tell(&IInteractionHandler::OnStarted));
    if (animation != 0) todo.push_back(SetAnimationsState(animator, animation, info->RandomizeAnimationTime(), -1));
    // Without the wait, the return to idle and the move to the finish point are left out too, so
    // the figure keeps the animation set above.
    if (options.wait) {
        if (options.seconds > 0) todo.push_back(std::make_shared<WaitState>(options.seconds));
        else todo.push_back(std::make_shared<WaitForCancellationState>());
        if (animation != 0) todo.push_back(SetAnimationsState(animator, AnimHashes::IdleState, true, -1));
        if (info->FinishPoint()) todo.push_back(NavMeshWarp(agent.Get(), info->FinishPoint()->Position()));
    }
    if (options.tellHandlers) todo.push_back(tell(&IInteractionHandler::OnCompleted));

    const auto inner = std::make_shared<SequenceSSM>();
    // Held weakly, since the sequence holds this state through its callback and steps. A strong
    // pointer would make a cycle.
    steps = inner;
    // Callback and steps are set before Start(), because steps may finish, or cancel the state,
    // while it is still running.
    inner->SetCallback([self](IStackStateMachine& ended) { self->End(ended.IsCompleted()); });
    inner->PushStates(std::move(todo));
    inner->Start();
}

void InteractionState::End(bool completed) {
    // Only the first call counts. Cancelling the inner sequence may already have come here through
    // its callback before Cancel() does so itself.
    if (std::exchange(isOver, true)) return;
    // Freed before the outer machine goes on, so that its next state finds the point free.
    if (options.occupy && Info()) Info()->IsOccupied = false;
    if (!completed && agent) {
        if (MovementBehaviour* movement = agent->Movement()) movement->InterruptMovement();
        AnimationCommandBuffer::Get().PlayState(agent->Animator(), AnimHashes::IdleState, true, -1);
        Tell(&IInteractionHandler::OnInterrupted);
    }
    // Reported last, since the outer machine may then go on or let go of this state. If it is
    // gone, there is nobody to tell.
    const std::shared_ptr<SequenceSSM> machine = outer.lock();
    if (!machine) return;
    if (completed) machine->StateCompleted(*this);
    else machine->StateFailed(*this);
}

void InteractionState::Cancel(IStackStateMachine&) {
    // Keeps the state alive to the end of this method, even if the cancelled steps held the last
    // reference.
    const auto self = shared_from_this();
    try {
        if (const auto inner = steps.lock()) inner->Cancel();
    } catch (const InvalidCast&) {
        // Cancelled from within a step that cannot be interrupted.
    }
    // Also runs after the exception above, so the point is freed in that case too.
    End(false);
}

void InteractionState::InterruptAndComplete(IStackStateMachine&) {
    throw NotImplemented("an interaction cannot be completed early");
}
void InteractionState::CompleteOnStart(IStackStateMachine&) {
    throw NotImplemented("an interaction cannot be left out");
}

// ---- handlers ----

void InteractionHandler::Describe(Fields& fields) { FIELDS(specificIndex, filter); }

bool InteractionHandler::Applies(IAgent& agent, const InteractionInfo& info) const {
    // Without a specificIndex the point's index is compared with itself, which fits all points.
    // With 2, a point of index 0 is refused before the filter is asked.
    return specificIndex.value_or(info.Index()) == info.Index() && (!filter || filter->Filter(agent, info));
}
void InteractionHandler::OnStarted(IAgent& agent, InteractionInfo& info) {
    if (Applies(agent, info)) InnerOnStarted(agent, info);
}
void InteractionHandler::OnCompleted(IAgent& agent, InteractionInfo& info) {
    if (Applies(agent, info)) InnerOnCompleted(agent, info);
}
void InteractionHandler::OnInterrupted(IAgent& agent, InteractionInfo& info) {
    if (Applies(agent, info)) InnerOnInterrupted(agent, info);
}

void AnimationInteractionHandler::Describe(Fields& fields) {
    InteractionHandler::Describe(fields);
    FIELDS(animator, activeState, inactiveState);
}
void AnimationInteractionHandler::Play(const std::string& state) {
    // Searched for at each play unless one is set, so a replaced model below is found.
    Animator* played = animator ? animator.Get() : Owner().GetHereOrBelow<Animator>();
    AnimationCommandBuffer::Get().PlayState(played, NameHash(state), false, 0.2f);
}

void ParticlesInteractionHandler::Describe(Fields& fields) {
    InteractionHandler::Describe(fields);
    FIELDS(particles);
}
void ParticlesInteractionHandler::InnerOnStarted(IAgent&, InteractionInfo&) {
    for (const Handle<ParticleSystem>& system : particles) {
        if (system) system->Play();
    }
}
// Runs on interruption as well, through the base's InnerOnInterrupted(), so the particles stop
// either way.
void ParticlesInteractionHandler::InnerOnCompleted(IAgent&, InteractionInfo&) {
    for (const Handle<ParticleSystem>& system : particles) {
        if (system) system->Stop();
    }
}

void ToggleGameObjectInteractionHandler::Describe(Fields& fields) {
    InteractionHandler::Describe(fields);
    FIELDS(gameObjects);
}
// Sets the objects without regard to their earlier state: after the use they are inactive, even if
// they were active before it.
void ToggleGameObjectInteractionHandler::Toggle(bool value) {
    for (const Handle<SceneObject>& object : gameObjects) {
        if (object) object->SetActive(value);
    }
}

void EquipItemsInteractionHandler::Describe(Fields& fields) {
    InteractionHandler::Describe(fields);
    FIELDS(items);
}
void EquipItemsInteractionHandler::InnerOnStarted(IAgent& agent, InteractionInfo&) {
    EquipmentController* equipment = agent.Equipment();
    for (const auto& item : items) {
        if (equipment) equipment->Equip(item);
    }
}
void EquipItemsInteractionHandler::InnerOnCompleted(IAgent& agent, InteractionInfo&) {
    // Gives back all that the figure holds, including what it had before this interaction.
    if (EquipmentController* equipment = agent.Equipment()) equipment->DisarmAndReleaseAll();
}

}  // namespace dawn
