#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/base/Log.h"
#include "engine/host/Host.h"
#include "engine/random/Random.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/session/IGameCycle.h"
#include "framework/session/IGameInstance.h"
#include "game/app/App.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/WorkModule.h"
#include "game/survivors/AgentsController.h"

// The game as a whole, unseen.
namespace dawn {
namespace {

struct Folder {
    ~Folder() { std::filesystem::remove_all(path); }
    std::string path = std::filesystem::temp_directory_path() / ("bench" + NewGuid());
};

void PlayToTheFirstCity(Host& host) {
    App::Initialize();
    while (true) {
        auto* instance = ServicesRegistry::Get<IGameInstance>();
        if (instance && instance->SessionState() == SessionState::InGame) return;
        host.Pass(1.0 / 60);
    }
}

// Below a second: what the player waits for besides the answers of the outside world.
void StartToTheFirstCity(benchmark::State& state) {
    SetLogLevel(LogLevel::Error);
    const Folder folder;
    for (auto _ : state) {
        Host host({.dataFolder = folder.path, .seed = 1});
        PlayToTheFirstCity(host);
    }
}
BENCHMARK(StartToTheFirstCity);

// Below 5 ms: players must not notice it.
void Autosave(benchmark::State& state) {
    SetLogLevel(LogLevel::Error);
    const Folder folder;
    Host host({.dataFolder = folder.path, .seed = 1});
    PlayToTheFirstCity(host);
    for (auto _ : state) ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
}
BENCHMARK(Autosave);

void AddTheSameEquipment(ModuleController& module) {
    for (const auto* piece : module.InScene()->Owner().GetAllHereAndBelow<ModuleObjectBehaviour>()) {
        SceneObject::Create("more", &piece->Owner()).Add<ModuleObjectBehaviour>([&](auto& more) { more.id = piece->id; }).Bind(module);
    }
}

// All modules at their best with twice the equipment, all beds taken, everybody at work.
void FillTheCity(Host& host) {
    for (ModuleController* module : ICenter::Current()->Modules()) {
        module->SetLevel(module->MaxLevel());
        for (const auto& property : module->Properties()) {
            while (!property->IsMaxLevel()) property->Upgrade();
        }
        AddTheSameEquipment(*module);
    }
    host.Pass(10 * 60);
    for (ModuleController* module : ICenter::Current()->Modules()) {
        auto* work = dynamic_cast<WorkModuleController*>(module);
        while (work && AgentsController::Current()->TryToAssignTo(*work)) {}
    }
    MainModuleController::Current()->SetActive(true);
}

// One frame of a full city below 0.5 ms; unseen, in steps of a tenth of a second, at least 200 times as fast as the clock.
void FullFirstCity(benchmark::State& state) {
    SetLogLevel(LogLevel::Error);
    const Folder folder;
    Host host({.dataFolder = folder.path, .seed = 1});
    PlayToTheFirstCity(host);
    FillTheCity(host);
    const auto& agents = AgentsController::Current()->Agents().Items();
    const double atWork = std::ranges::count_if(agents, [](const auto& agent) { return agent->CurrentWork() != nullptr; });
    const double step = state.range(0) / 1000.0;
    for (auto _ : state) host.frame.Run(step);
    state.counters["survivors"] = AgentsController::Current()->Agents().Count();
    state.counters["atWork"] = atWork;
    state.counters["timesRealTime"] = benchmark::Counter(step, benchmark::Counter::kIsIterationInvariantRate);
}
BENCHMARK(FullFirstCity)->ArgName("stepMs")->Arg(16)->Arg(100)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace dawn
