/*
 * Moves the player from one place to another by running chains of steps. Move is the core: it
 * saves, unloads the current mode, runs the caller's change, loads the target, and shows it only
 * when that whole chain has completed. The two chains are run separately, and a failure in either
 * ends in ContinueIfFailed, which hands over to the game cycle. Steps receive a function that
 * finds the mode, not the mode itself, because the registered one changes while they run.
 * Unloading goes on past errors, whereas loading stops at the first.
 */
#include "game/modes/Game.h"

#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "framework/assets/AddressablesHelper.h"
#include "framework/audio/BackgroundMusicController.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/entities/EntityStates.h"
#include "framework/input/InputController.h"
#include "framework/presentation/DecorPreview.h"
#include "framework/presentation/EffectsManager.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/session/IGameCycle.h"
#include "framework/session/RunningGame.h"
#include "framework/time/TimeSystem.h"
#include "framework/ui/UiStates.h"
#include "game/loading/LoadingScreen.h"
#include "game/modes/EventsMode.h"

namespace dawn {

// ---- what modes have in common ----

Task<bool> IGameMode::Initialize(CancellationToken cancel) {
    const bool isReady = co_await MainController::Initialize(cancel);
    // The list is taken only now, so tasks added while the base initializes are awaited too. The
    // exchange empties it, so a second call does not wait for them again.
    co_await WhenAll(std::exchange(initializing, {}));
    co_return isReady;
}

void IGameMode::CreateController(TypeAlias alias) {
    if (TypeOf(alias)) GetEntity().GetOrCreateController(alias);
}
void IGameMode::LoadPart(TypeAlias alias) {
    // The cast gives null both for a controller that isn't there and for one that is no IModePart,
    // so either is passed over.
    if (auto* part = dynamic_cast<IModePart*>(GetEntity().GetExistingController(alias))) part->Load();
}
void IGameMode::UnloadPart(TypeAlias alias) {
    if (auto* part = dynamic_cast<IModePart*>(GetEntity().GetExistingController(alias))) part->Unload();
}
void IGameMode::BeforeLoad() {
    for (IModePart* part : GetEntity().GetControllersExceptMain<IModePart>()) part->BeforeLoad(whileLoaded);
}

StackState PlayMusic(MusicType type) {
    // The service is looked up when the step runs, not when the chain is put together. Without one
    // the step does nothing.
    return [type] {
        if (auto* music = ServicesRegistry::Get<BackgroundMusicController>()) music->SetWithFade(type);
    };
}

// ---- the time of a game ----

namespace {
struct GameTime {
    Lifetime life;
    std::unique_ptr<TimeSystem> system;
};
GameTime& Time() { return Frame::Get().Own<GameTime>(); }
}  // namespace

void Game::Initialize() {
    // The old system has to be disabled first, since the assignment below destroys it.
    Disable();
    Time().system = std::make_unique<TimeSystem>();
    ServicesRegistry::Register(Time().life, *Time().system);
}

void Game::Disable() {
    // Timers of the old game may still refer to it.
    if (Time().system) Time().system->Disable();
}

// ---- steps ----

namespace {

// Runs one step in a machine of its own, so that its error ends there. The outer machine is told
// that the step completed, whatever came of it, and goes on with the next.
struct StepInAnyCase : InstantState {
    explicit StepInAnyCase(StackState step) : step(std::move(step)) {}
    void Enter(IStackStateMachine& machine) override {
        // The step may end long after Enter has returned. Weak pointers let the callback find out
        // whether this state and the outer machine still exist, and only then is `this` used.
        auto done = [this, self = weak_from_this(), outer = machine.weak_from_this()](IStackStateMachine& inner) {
            if (inner.HasError()) LogError("leaving: " + inner.Error()->message);
            const auto keep = self.lock();
            const auto waiting = outer.lock();
            if (keep && waiting) waiting->StateCompleted(*this);
        };
        Guarded("leaving", [&] { SequenceSSM::CreateAndRun({step}, done, machine.Context()); });
    }
    StackState step;
};

}  // namespace

StackState Game::InAnyCase(StackStates steps) {
    // Each step is wrapped on its own, not the list as a whole. With steps A, B and C and an error
    // in B, the error is logged and C still runs.
    for (StackState& step : steps) step = std::make_shared<StepInAnyCase>(step);
    return steps;
}

// What screens still pay when they hide is saved too.
StackState Game::StartLoadingState() {
    // The order matters: isLoading turns true only after the screens are gone, and saving is
    // forbidden last.
    return StackStates{
        DisableInput(),
        [] {
            if (auto* previews = ServicesRegistry::Get<DecorPreviewController>()) previews->StopRender();
        },
        [] { Guarded("leaving", [] { Message::Publish(BeforeLoadingMessage{}); }); },
        RemoveUiState(),
        [] { Guarded("leaving", [] { RunningGame::Get().isLoading = true; }); },
        ForbidSave(),
    };
}
StackState Game::FinishLoadingState() {
    return StackStates{[] { RunningGame::Get().isLoading = false; }, EnableInput(), AllowSave()};
}

StackState Game::UnloadGameModeState(GetMode mode) {
    return [mode = std::move(mode)]() -> StackState {
        StackStates steps = {
            [] {
                if (auto* time = ServicesRegistry::Get<TimeSystem>()) time->PauseTime();
            },
            EffectsManager::ReleaseEffectsState(),
            [mode] {
                // From here until MakeCurrent of the next mode, Game::Mode() gives null. Listeners
                // are therefore told first, with the mode still registered.
                if (IGameMode* leaving = mode()) Message::Publish(GameModeUnloadStarted{leaving});
                ServicesRegistry::Unregister<IGameMode>();
            },
        };
        // Asked while the list is being made, before the step above unregisters the mode. Inside a
        // later step, Game::Mode would find none and nothing would be unloaded.
        if (IGameMode* leaving = mode()) steps.push_back(leaving->Unload());
        steps.push_back(EffectsManager::ReleaseEffectsState());
        // Comes after the mode's own steps, so that assets which they let go count as unused.
        steps.push_back([] { AddressablesHelper::Get().UnloadUnusedAssets(); });
        return InAnyCase(std::move(steps));
    };
}

StackState Game::LoadGameModeState(GetMode mode) {
    // The mode is made current before it loads. If loading fails halfway, the next unloading finds
    // it through Game::Mode and takes down what is there. Unlike in unloading, mode() must not
    // give null here.
    return StackStates{
        [mode] { mode()->MakeCurrent(); },
        [mode] { return mode()->Load(); },
        EventsMode::ApplyEventsState(),
    };
}

StackState Game::SwitchToGameModeState(GetMode mode) {
    // Time was paused when the old mode began to unload. It runs again before the new place is
    // shown, and the autosave follows once SwitchTo is through.
    return StackStates{
        [] { TimeSystem::Get().RunTime(); },
        [mode] { return mode()->SwitchTo(); },
        [] { ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave(); },
    };
}

StackState Game::LoadTutorialState(DimensionName dimension) {
    return [dimension]() -> StackState {
        // The scenarios are initialized before the tutorial is enabled; unloading goes the other
        // way and resets the tutorial before their controllers are disabled.
        return StackStates{
            std::make_shared<InitMainControllersForEntityTypes>(false, std::vector{TypeNamed("Scenario")},
                                                                &DimensionsUtility::GetDimension(dimension)),
            [] { ServicesRegistry::Get<Tutorial>()->Enable(); },
        };
    };
}

StackState Game::UnloadTutorialState(DimensionName dimension) {
    return [dimension]() -> StackState {
        ServicesRegistry::Get<Tutorial>()->Reset();
        return std::make_shared<DisableMainControllersForEntityTypes>(&DimensionsUtility::GetDimension(dimension),
                                                                      false, std::vector{TypeNamed("Scenario")});
    };
}

// ---- changes of place ----

namespace {

// Closes both chains of a move. A machine may stop without an error of its own, in which case an
// empty one is logged.
void ContinueIfFailed(IStackStateMachine& machine) {
    if (machine.IsCompleted()) return;
    LogError("the player cannot get there: " + machine.Error().value_or(ProjectError()).message);
    ServicesRegistry::Get<IGameCycle>()->Continue();
}

// Where the game is left on the way, the place is built to its end, and never shown.
void Move(IGameMode& target, std::function<void()> prepare, std::function<void()> arrived) {
    RunningGame& game = RunningGame::Get();
    if (game.life.HasEnded() || ServicesRegistry::Get<IGameInstance>()->SessionState() == SessionState::Loading) return;
    // Must come before the chain: StartLoadingState forbids saving, and `prepare` changes the
    // state of the game.
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    const auto toTarget = [target = Handle<IGameMode>(&target)] { return target.Get(); };
    // `prepare` stands between unloading and loading because both sides depend on it. The old
    // place still unloads with the old state, for example the index of its city, and Load reads
    // the new one.
    const StackStates building = {
        SetSessionState(SessionState::Loading), Game::StartLoadingState(),
        Game::UnloadGameModeState(Game::Mode),  std::move(prepare),
        Game::LoadGameModeState(toTarget),
    };
    // SwitchTo comes before the loading screen hides, so the player doesn't see the place before
    // it is ready. `arrived` runs last.
    const StackStates showing = {
        Game::FinishLoadingState(),
        Game::SwitchToGameModeState(toTarget),
        HideLoadingScreen(),
        std::move(arrived),
    };
    // Set before the chain starts, as its callback clears it. It covers only the building, not the
    // showing.
    game.isMoving = true;
    SequenceSSM::CreateAndRun(building, [&game, showing](IStackStateMachine& machine) {
        game.isMoving = false;
        if (machine.IsCompleted()) game.Run(showing, ContinueIfFailed);
        else ContinueIfFailed(machine);
    });
}

}  // namespace

void Game::LoadGameMode(IGameMode& target) {
    // Taken now, because at the end of the move Mode() already gives the target. It is null if no
    // mode is current.
    IGameMode* previous = Mode();
    Move(target, [] {}, [previous, &target] { Message::Publish(ChangeGameModeMessage{previous, &target}); });
}

// The city is the one in lastLoadedCenterIndex, which VirodaMode leaves alone when a battle
// unloads. A player who fought during a visit thus returns to the visited city.
void Game::LeaveBattle() { LoadGameMode(*VirodaMode::Get()); }

void Game::Relocate(IGameMode& target, std::function<void()> prepare, std::function<void()> arrived) {
    // Unlike LoadGameMode, this publishes no ChangeGameModeMessage. Callers tell what they need to
    // in `arrived`.
    Move(target, std::move(prepare), std::move(arrived));
}

}  // namespace dawn
