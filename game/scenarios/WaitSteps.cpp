/*
 * Holds scenarios up until the game reaches a certain state: a module level, an open screen,
 * dinners, rested survivors, a finished quest or a message. PerformState mostly looks first
 * whether the wait is pointless or already over and completes at once if so. Otherwise it
 * subscribes to the matching stream and completes from there. Subscriptions are bound to
 * `running`, so they don't outlive the step. Only QuestCompletedStep and WaitForMessageStep can
 * fail instead of completing.
 */
#include <algorithm>

#include "framework/core/MessageRouting.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/scenarios/ScenarioTags.h"
#include "framework/scenarios/TutorialObjects.h"
#include "framework/ui/UiManager.h"
#include "game/events/Storehouse.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/ModuleTap.h"
#include "game/modules/Places.h"
#include "game/quests/QuestsController.h"
#include "game/scenarios/GameScenarios.h"
#include "game/survivors/AgentsController.h"

// Steps that hold a scenario up until something happens in the game. The player plays meanwhile. What a city doesn't
// have is not waited for. Only content names them.
namespace dawn {

namespace {

// Null both without a current centre and for a module the centre lacks. The callers take either as
// a reason to complete at once.
ModuleController* Find(RefContext module) {
    const ICenter* center = ICenter::Current();
    return center ? center->FindModule(module) : nullptr;
}

struct WaitForModuleLevel : ScenarioStep {
    RefContext type = Places::Module_Main;
    int level = 1;

    void Describe(Fields& fields) override {
        FIELD(type, Required());
        FIELDS(level);
    }
    void PerformState(IStackStateMachine& machine) override {
        const ModuleController* module = Find(type);
        if (!module) return machine.StateCompleted(*this);
        // Compared with >=, so a level that jumps from 1 to 3 still ends a wait for level 2. First
        // lets one value through, so the step completes once.
        module->Level().Stream().First([this](int now) { return now >= level; }).Subscribe(running, [this, &machine] {
            machine.StateCompleted(*this);
        });
    }
};
// Waits for level 1. The level is left out of Describe, so content can't set it and the inherited
// default stays.
struct WaitForModuleBuilt : WaitForModuleLevel {
    void Describe(Fields& fields) override { FIELD(type, Required()); }
};

// Points at the building, and once its screen is open, at what speeds it up.
struct WaitForSkippableConstructingModuleBuilt : WaitForModuleBuilt {
    TutorialObjectTag moduleTutorialObjectTag, skipTutorialObjectTag;

    void Describe(Fields& fields) override {
        WaitForModuleBuilt::Describe(fields);
        FIELDS(moduleTutorialObjectTag, skipTutorialObjectTag);
    }
    void PerformState(IStackStateMachine& machine) override {
        const ModuleController* module = Find(type);
        // Checked before any pointer is switched on, so a finished building is never pointed at.
        if (!module || module->IsBuilt()) return machine.StateCompleted(*this);
        TutorialManager::Get().Enable(moduleTutorialObjectTag);
        // Runs when `running` ends, be it by completion or because the scenario was cut short, and
        // clears both pointers whichever is on at the time. The tags are copied, so it doesn't
        // reach into the step.
        running.Add(Subscription([building = moduleTutorialObjectTag, skip = skipTutorialObjectTag] {
            TutorialManager::Get().Disable(building);
            TutorialManager::Get().Disable(skip);
        }));
        UiManager::Get().OnAfterShow().Subscribe(running, [this](const Handle<UIElementBase>& element) {
            // Shows of other screens leave the pointers as they are. The step keeps listening, so
            // each later opening of this screen does the same again.
            if (!element || element->Type() != Screens::ModuleScreen_NotBuilt) return;
            // The pointer moves from the building to the screen a frame after the screen was
            // shown. If the step ends within that frame, nothing is switched on any more.
            Frame::Get().Next(running, [this] {
                TutorialManager::Get().Disable(moduleTutorialObjectTag);
                TutorialManager::Get().Enable(skipTutorialObjectTag);
            });
        });
        // The wait itself is the inherited one; what comes before only guides the player.
        WaitForModuleBuilt::PerformState(machine);
    }
};

// Waits for the screen of the module that the scenario holds as its `Object`.
struct WaitForContextModuleScreenOpenStep : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override {
        Entity* scenario = machine.GetContext<Entity>();
        // Completes at once without a scenario entity, or when its Object isn't a module.
        const Value kept = scenario ? GetObjectRef(*scenario, RefContext::Object) : Value();
        if (!kept.Is<ModuleController>()) return machine.StateCompleted(*this);
        const auto& module = *kept.Get<ModuleController>();
        // The main module, once built, has an upgrade screen of its own. Before that, and for
        // every other module, ScreenOf decides.
        const bool isGenerator = module.RefContext() == Places::Module_Main && module.IsBuilt();
        const UiElementType type = isGenerator ? Screens::MainModule_Upgrade : ScreenOf(module);
        // OnAfterShow reports screens as they are shown, so one that is already open has to be
        // caught here.
        if (UiManager::Get().IsShowing(type)) return machine.StateCompleted(*this);
        UiManager::Get().OnAfterShow().Subscribe(running, [this, &machine, type](const Handle<UIElementBase>& element) {
            if (element && element->Type() == type) machine.StateCompleted(*this);
        });
    }
};

struct WaitForDinnerStep : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override {
        const auto agents = AgentsController::Current();
        const auto* canteen = agents ? agents->Canteen() : nullptr;
        if (!canteen) return machine.StateCompleted(*this);
        canteen->DinnersReady()
            .Stream()
            // Survivors who leave meanwhile need no dinner.
            .First([agents, count = agents->Count()](int ready) { return ready >= std::min(count, agents->Count()); })
            .Subscribe(running, [this, &machine] { machine.StateCompleted(*this); });
    }
};

struct WaitForNoAgentsTired : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override {
        const auto agents = AgentsController::Current();
        if (!agents) return machine.StateCompleted(*this);
        // Looks through everybody again at each change, because one rested survivor says nothing
        // about the others. Empty entries count as not tired, and with no survivors at all the
        // test passes.
        const auto test = [this, &machine, agents] {
            if (std::ranges::none_of(agents->Agents().Items(),
                                     [](const auto& agent) { return agent && agent->IsTired(); }))
                machine.StateCompleted(*this);
        };
        for (const auto& agent : agents->Agents().Items()) agent->IsTired().Changes().Subscribe(running, test);
        // Needed for the case where nobody is tired to begin with: then no change might ever come
        // to run the test.
        test();
    }
};

struct QuestCompletedStep : ScenarioStep {
    Handle<const QuestInfo> quest;

    void Describe(Fields& fields) override { FIELD(quest, Required()); }
    void PerformState(IStackStateMachine& machine) override {
        const auto city = QuestsController::Current();
        // A quest already completed is looked up first, and a missing city or quest counts as
        // nothing to wait for.
        if (!city || !quest || city->Quests().IsCompleted(*quest)) return machine.StateCompleted(*this);
        const auto found = city->Quests().GetQuest([this](const Quest& one) { return &one.Info() == quest.Get(); });
        if (!found) return machine.StateFailed(*this);  // it is yet to come, and the scenario with it
        found->State()
            .Stream()
            .First([](QuestState now) { return now > QuestState::Active; })
            .Subscribe(running, [this, &machine] { machine.StateCompleted(*this); });
    }
};

struct WaitForMessageStep : ScenarioStep {
    Handle<Channel> channel;

    void Describe(Fields& fields) override { FIELD(channel, Required()); }
    void PerformState(IStackStateMachine& machine) override {
        // Fails rather than completes: without a channel no message could ever end the wait.
        if (!channel) return machine.StateFailed(*this);
        channel->OnMessage().Subscribe(running, [this, &machine] { machine.StateCompleted(*this); });
    }
};

struct WaitTruckUsedStep : ScenarioStep {
    // Has no early way out. The next use of a truck ends it, whichever truck it was, as the
    // message isn't examined.
    void PerformState(IStackStateMachine& machine) override {
        Message::Receive<TruckUsedMessage>().Subscribe(running, [this, &machine] { machine.StateCompleted(*this); });
    }
};

}  // namespace

// Derived steps are listed beside their base, since content picks each by its own type.
void RegisterWaitSteps(Types& types) {
    types.Add<WaitForModuleLevel>();
    types.Add<WaitForModuleBuilt>();
    types.Add<WaitForSkippableConstructingModuleBuilt>();
    types.Add<WaitForContextModuleScreenOpenStep>();
    types.Add<WaitForDinnerStep>();
    types.Add<WaitForNoAgentsTired>();
    types.Add<QuestCompletedStep>();
    types.Add<WaitForMessageStep>();
    types.Add<WaitTruckUsedStep>();
}

}  // namespace dawn
