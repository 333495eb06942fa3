#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/base/Log.h"
#include "engine/host/Host.h"
#include "engine/random/Random.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/session/IGameCycle.h"
#include "framework/session/IGameInstance.h"
#include "game/app/App.h"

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

}  // namespace
}  // namespace dawn
