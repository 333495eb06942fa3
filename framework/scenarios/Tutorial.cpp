/*
 * Brings scenarios into a dimension, decides which of them may run and when, and records those
 * that are over. Scenarios gathered before Enable are enabled by priority. From then on their
 * status changes lead through OnStatusChanged into the triggered list, and
 * LaunchTriggeredScenarios moves them into the active list one at a time. The restriction counter
 * decides whether a triggered one must wait, and each ending looks at the waiting list again.
 * Reset empties the lists and the counter, so Enable has to follow before scenarios are launched
 * again.
 */
#include "framework/scenarios/Tutorial.h"

#include <algorithm>
#include <utility>

#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/input/InputController.h"
#include "framework/scenarios/Scenarios.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/session/GameStatusBuilder.h"
#include "framework/session/IGameCycle.h"
#include "framework/session/IGameInstance.h"
#include "framework/time/SavedMoments.h"
#include "framework/time/ServerTimeController.h"
#include "framework/ui/UiManager.h"

namespace dawn {

void Tutorial::SetEntity(Entity& e) {
    MainController::SetEntity(e);
    loadedAt = Frame::Get().GameTime();
    status = &e.GetOrAddComponent<TutorialStatusComponent>();
    lastTold = &e.GetOrAddComponent<DateTimeComponent>();
    LimitPast(lastTold->dateTime);
    ServicesRegistry::Register(UntilDisabled(e), *this);
}

// A scenario initialised before Enable is only collected, so that Enable can sort the whole batch.
// One initialised later is enabled at once and skips the sorting.
void Tutorial::FinishInitialization() {
    OnInitialized<Scenario>().Subscribe(UntilDisabled(*entity), [this](Scenario* scenario) {
        if (enabled) EnableScenario(*scenario);
        else initializedScenarios.push_back(scenario);
    });
}

// ---- what the player has seen ----

bool Tutorial::AllCompleted(const std::vector<AuxiliaryTutorialType>& types) const {
    // An empty list counts as completed, so a ScenarioCompletedTrigger without types fires as soon
    // as it is enabled.
    return std::all_of(types.begin(), types.end(), [this](auto type) { return IsCompleted(type); });
}

// Looks at launched scenarios only. One that is triggered but still waits for its turn doesn't
// count as running.
bool Tutorial::IsScenarioRunning(AuxiliaryTutorialType type) const {
    return std::any_of(activeScenarios.begin(), activeScenarios.end(),
                       [type](auto& scenario) { return scenario && scenario->TutorialType() == type; });
}

bool Tutorial::IsAnyScenarioActive() const {
    return std::any_of(activeScenarios.begin(), activeScenarios.end(),
                       [](auto& scenario) { return scenario && scenario->IsActive(); });
}

double Tutorial::Lull() const {
    // Counts from the later of the two moments: loaded at 100 with nothing heard yet, it gives 30
    // at 130; if a scenario ended at 120, it gives 10.
    return IsAnyScenarioActive() ? 0 : Frame::Get().GameTime() - std::max(lastHeard, loadedAt);
}

// Counts in server time from the last OnCompleted. A cancelled scenario renews Lull but not this.
TimeSpan Tutorial::Silence() const { return ServerTimeController::Now() - lastTold->dateTime; }

Stream<Unit> Tutorial::OnScenarioCompleted(AuxiliaryTutorialType type) const {
    // For a type that isn't remembered as completed this waits for the next message, which
    // MarkOneShotTutorialAsCompleted publishes too.
    if (IsCompleted(type)) return Stream<Unit>::Of({});
    return Message::Receive<ScenarioCompletedMessage>()
        .First([type](const ScenarioCompletedMessage& message) { return message.info.type == type; })
        .AsUnit();
}

void Tutorial::OnCompleted(const Scenario& scenario) {
    // Recorded before the message goes out, because listeners such as ScenarioCompletedTrigger ask
    // AllCompleted as soon as they hear it.
    status->OnCompleted(scenario.Info());
    lastTold->dateTime = ServerTimeController::Now();
    Message::Publish(ScenarioCompletedMessage{scenario.Info(), scenario.GetEntity().BlueprintId()});
    if (scenario.RestrictOthers()) DecreaseRestrictions();
}

// Static, so it finds the tutorial by its entity and adds the status component if there is none
// yet. It throws when the dimension has no tutorial, even if types is empty. The time of the last
// told scenario stays as it was.
void Tutorial::MarkOneShotTutorialAsCompleted(Dimension& dimension, std::span<const AuxiliaryTutorialType> types) {
    const std::vector<Entity*> tutorials = dimension.GetEntitiesByType(TypeNamed("Tutorial"));
    if (tutorials.empty()) throw InvalidOperation(dimension.ToString() + " has no tutorial");
    auto& status = tutorials[0]->GetOrAddComponent<TutorialStatusComponent>();
    for (AuxiliaryTutorialType type : types) {
        const ScenarioInfo info = ScenarioInfo::OneShot(type);
        status.OnCompleted(info);
        Message::Publish(ScenarioCompletedMessage{info});
    }
}

// ---- where scenarios come from ----

Entity* Tutorial::CreateScenarioEntity(Dimension& dimension, int config) {
    const auto* blueprint = Assets::Get().Find<EntityBuilder>(config);
    const auto* steps = blueprint ? blueprint->GetComponent<ScenarioStepsComponent>() : nullptr;
    if (!steps || (steps->info.oneShot && IsCompleted(steps->info.type))) return nullptr;
    return dimension.CreateEntity(blueprint);
}

void Tutorial::CreateScenariosEntities(Dimension& dimension, const std::vector<AssetId>& configs) {
    for (int config : configs) CreateScenarioEntity(dimension, config);
}

// Scenarios that a feature brings to a city, a battle or whatever else has some:
//
//     ScenarioList: { RaidScenarios: { owner: "City3", scenarios: ["RaidersCome"] } }
struct ScenarioList : Asset {
    AssetId owner;  // its blueprint
    std::vector<AssetId> scenarios;
    void Describe(Fields& fields) override {
        FIELD(owner, Required());
        FIELDS(scenarios);
    }
};
void RegisterScenarioLists(Types& types) { types.Add<ScenarioList>(); }

// The owner's own list comes first, then each ScenarioList whose owner is this blueprint.
// Scenarios named twice stay in the result twice.
std::vector<AssetId> ScenariosOf(const Entity& owner) {
    std::vector<AssetId> all;
    if (const auto* component = owner.GetStaticComponent<ScenariosComponent>()) all = component->scenarios;
    for (const ScenarioList* list : Assets::Get().FindAll<ScenarioList>()) {
        if (list->owner == owner.BlueprintId()) all.insert(all.end(), list->scenarios.begin(), list->scenarios.end());
    }
    return all;
}

void Tutorial::CreateScenarios(const Entity& owner) {
    const std::vector<AssetId> scenarios = ScenariosOf(owner);
    // Remembers what came at the first load, so that CreateAddedScenarios can tell a scenario that
    // is gone from one that is new.
    status->Bring(scenarios);
    if (!ServicesRegistry::Get<IGameCycle>()->SkipScenarios())
        return CreateScenariosEntities(owner.GetDimension(), scenarios);
    std::vector<AuxiliaryTutorialType> types;
    for (int config : scenarios) {
        const auto* blueprint = Assets::Get().Find<EntityBuilder>(config);
        const auto* steps = blueprint ? blueprint->GetComponent<ScenarioStepsComponent>() : nullptr;
        // Without a type there is nothing to record a completion under.
        if (steps && steps->info.type != AuxiliaryTutorialType::None) types.push_back(steps->info.type);
    }
    MarkOneShotTutorialAsCompleted(GetEntity().GetDimension(), types);
}

// Sorts each listed scenario into one of three cases: its entity still exists and is left alone;
// it was brought before and is gone, so it counts as completed; or it is new, and is created or,
// when scenarios are skipped, marked as completed.
void Tutorial::CreateAddedScenarios(const Entity& owner) {
    Dimension& dimension = owner.GetDimension();
    const std::vector<Entity*> existing = dimension.GetEntitiesByType(TypeNamed("Scenario"));
    const std::vector<AssetId> scenarios = ScenariosOf(owner);
    for (int config : scenarios) {
        const auto* blueprint = Assets::Get().Find<EntityBuilder>(config);
        const auto* steps = blueprint ? blueprint->GetComponent<ScenarioStepsComponent>() : nullptr;
        if (!steps || std::ranges::count(existing, config, &Entity::BlueprintId)) continue;
        const ScenarioInfo& info = steps->info;
        const bool hasId = info.type != AuxiliaryTutorialType::None;
        // What came with the city and is gone has been told, maybe before it had an id.
        if (std::ranges::count(status->brought, config)) {
            // Goes straight to the status: no message is published and Silence doesn't start anew.
            status->OnCompleted(info);
            continue;
        }
        // A new scenario with an id comes on a later load only if it is one-shot and not completed
        // yet. One without an id gets through.
        if (hasId && (!info.oneShot || IsCompleted(info.type))) continue;
        if (!ServicesRegistry::Get<IGameCycle>()->SkipScenarios()) CreateScenarioEntity(dimension, config);
        else if (hasId) MarkOneShotTutorialAsCompleted(GetEntity().GetDimension(), std::array{info.type});
    }
    // Has to come after the loop. Before it, each new scenario would count as brought and be
    // recorded as completed without ever being created.
    status->Bring(scenarios);
}

// Sets enabled first, so scenarios initialised while the loop runs are enabled directly instead of
// landing in the emptied list. Higher priority goes first, and equal ones keep the order in which
// they were initialised. Dead handles are removed before the sort, which dereferences them, and
// checked again in the loop, since enabling one scenario may end another.
void Tutorial::Enable() {
    enabled = true;
    Scenarios scenarios = std::exchange(initializedScenarios, {});
    std::erase(scenarios, nullptr);
    std::stable_sort(scenarios.begin(), scenarios.end(),
                     [](auto& a, auto& b) { return a->Priority() > b->Priority(); });
    for (auto& scenario : scenarios) {
        if (scenario) EnableScenario(*scenario);
    }
}

void Tutorial::EnableScenario(Scenario& scenario) {
    // First, so that one which was running when the game was closed waits for its triggers before anybody looks at it.
    const Handle<Scenario> handle = &scenario;
    // Read before Enable, which may change the status.
    const bool wasWaiting = scenario.Status() == ScenarioStatus::Triggered;
    scenario.Enable();
    // Enabling may already have destroyed the scenario or its controller, and then there is
    // nothing left to follow.
    if (!handle || !scenario.GetEntity().ExistingMainController()) return;
    const auto follow = [this, handle] {
        OnChanged<ScenarioStatusComponent>(handle->GetEntity(), true)
            .Subscribe(UntilDisabled(handle->GetEntity()), [this, handle] {
                if (enabled && handle) OnStatusChanged(*handle);
            });
    };
    const auto* game = ServicesRegistry::Get<IGameInstance>();
    if (!wasWaiting || !game) return follow();
    // One that was saved while it waited for its turn has no trigger left that waits for the place and the player.
    const auto isThere = [game](Unit) { return game->SessionState() == SessionState::InGame; };
    // Lets one frame end pass, then looks at each further one until the session is in the game,
    // and only then follows the status.
    Frame::Get().On(FrameStep::End).Skip(1).First(isThere).Subscribe(UntilDisabled(scenario.GetEntity()), follow);
}

void Tutorial::Reset() {
    // Comes first, because the status subscriptions check it: whatever changes while things are
    // taken down launches nothing.
    enabled = false;
    initializedScenarios.clear();
    // Must be asked before activeScenarios is cleared, or the answer would be no each time.
    if (IsAnyScenarioActive()) lastHeard = Frame::Get().GameTime();
    activeScenarios.clear();  // they are cancelled with the dimension's other controllers
    restrictionsCounter = 0;
    activationRestriction = false;
    for (auto& scenario : std::exchange(triggeredScenarios, {})) {
        if (scenario) scenario->Disable();
    }
}

void Tutorial::ForceDestroyActiveScenarios() {
    ServicesRegistry::Get<IGameCycle>()->AllowSave();
    ServicesRegistry::Get<InputController>()->SwitchToRegular();
    for (UiElementType told : {Screens::Dialogue, Screens::IntroScreen}) UiManager::Get().HideUiElement(told);
    // Emptied before the loop, so that OnStatusChanged finds none of these in the list and neither
    // gives back a restriction a second time nor launches anything on their behalf. The loop then
    // ends the latest started first.
    const Scenarios running = std::exchange(activeScenarios, {});
    for (auto scenario = running.rbegin(); scenario != running.rend(); ++scenario) {
        if (!*scenario) continue;
        OnCompleted(**scenario);
        EntityDisableUtility::DisableAndDestroy(**scenario);
    }
    restrictionsCounter = 0;
    activationRestriction = false;
    // With the counter at zero, those that were held back get their turn now.
    LaunchTriggeredScenarios();
}

// ---- launching ----

void Tutorial::OnStatusChanged(Scenario& scenario) {
    if (scenario.Status() == ScenarioStatus::Triggered) {
        triggeredScenarios.push_back(&scenario);
        LaunchTriggeredScenarios();
    } else if (scenario.InStatus(ScenarioStatus::CompletedSomehow) || scenario.Status() == ScenarioStatus::Canceled) {
        // Nothing is erased for a scenario that was never launched or that
        // ForceDestroyActiveScenarios has already taken out, so its end has no further effect
        // here.
        if (std::erase(activeScenarios, &scenario) == 0) return;
        lastHeard = Frame::Get().GameTime();
        if (scenario.Status() == ScenarioStatus::Canceled) {
            // Only for a cancelled one: for a completed one OnCompleted gives the restriction
            // back.
            if (scenario.RestrictOthers()) DecreaseRestrictions();
            // It may have kept the player from everything else.
            auto* input = ServicesRegistry::Get<InputController>();
            if (input && !IsAnyScenarioActive()) input->SwitchToRegular();
        }
        LaunchTriggeredScenarios();
    }
}

void Tutorial::LaunchTriggeredScenarios() {
    // One that ends at once comes back here from inside, so the list is looked at anew each time.
    while (Scenario* next = TakeNextToLaunch()) {
        // Listed and counted before Activate, since a scenario may end inside that call.
        // OnStatusChanged must then find it in the list, and launches from inside must already see
        // its restriction.
        activeScenarios.push_back(next);
        if (next->RestrictOthers()) IncreaseRestrictions();
        next->Activate();
    }
}

Scenario* Tutorial::TakeNextToLaunch() {
    std::erase_if(triggeredScenarios,
                  [](auto& scenario) { return !scenario || scenario->Status() != ScenarioStatus::Triggered; });
    // Of equal priority, the one triggered last.
    auto best = triggeredScenarios.end();
    // With priorities 5, 3 and 5 in the order of triggering, the first is taken, the second is
    // passed over and the third replaces the first, because >= lets the later one win. While a
    // restriction holds, only those that ignore it take part.
    for (auto it = triggeredScenarios.begin(); it != triggeredScenarios.end(); ++it) {
        if (IsActivationRestricted() && !(*it)->IgnoreRestriction()) continue;
        if (best == triggeredScenarios.end() || (*it)->Priority() >= (*best)->Priority()) best = it;
    }
    if (best == triggeredScenarios.end()) return nullptr;
    // Taken out before the erase, which makes the iterator invalid.
    Scenario* next = best->Get();
    triggeredScenarios.erase(best);
    return next;
}

void Tutorial::IncreaseRestrictions() {
    ++restrictionsCounter;
    activationRestriction = true;
}

void Tutorial::DecreaseRestrictions() {
    // Never falls below zero, so one release too many does no harm to the next count. With two
    // holders the first release leaves 1 and the property stays true.
    if (restrictionsCounter > 0) --restrictionsCounter;
    activationRestriction = restrictionsCounter > 0;
}

// Asks the lists, not the running game: scenarios from a ScenarioList count too, and so do
// completed ones.
bool HasScenario(const Entity& owner, AuxiliaryTutorialType type) {
    return std::ranges::any_of(ScenariosOf(owner), [type](AssetId scenario) {
        const EntityBuilder* blueprint = EntityBuilder::Find(scenario);
        const auto* steps = blueprint ? blueprint->GetComponent<ScenarioStepsComponent>() : nullptr;
        return steps && steps->info.type == type;
    });
}

bool IsPlayerFree() {
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    // Without a registered tutorial, no scenario counts as active.
    return GameStatusBuilder().BuildAsResult() && !(tutorial && tutorial->IsAnyScenarioActive());
}

}  // namespace dawn
