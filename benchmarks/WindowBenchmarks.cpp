/*
 * Plays the whole game without a display and reports as counters what it takes: processor time,
 * pixels drawn and memory. PlayedGame starts the game and brings it to the point where measuring
 * can begin, and Changes adds up what the painter draws again. ProcessorsInUse steps the real game
 * loop and compares processor time with the time on the clock, while DrawPictures passes fixed
 * steps of game time and draws without the loop. The benchmarks run a single iteration, so the
 * counters matter rather than the time of the benchmark itself.
 */
#include <SDL2/SDL.h>
#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include <algorithm>
#include <chrono>
#include <fstream>
#include <iostream>
#include <map>

#include "benchmarks/Games.h"
#include "engine/base/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/input/Input.h"
#include "engine/scene/SceneObject.h"
#include "game/app/App.h"
#include "game/city/RoadChaseContext.h"
#include "game/loading/LoadingScreen.h"
#include "game/modes/BattlerMode.h"
#include "game/modes/VirodaMode.h"
#include "player/desktop/GameLoop.h"
#include "player/paint/PictureStore.h"

// What the game takes of its machine while it is played: the very loop of the program, in a window of 1080 x 2196 that
// has no display.
namespace dawn {
namespace {

// The time of all threads together, in the program and in the system on its behalf. With several
// threads it can grow faster than the clock.
double ProcessorSeconds() {
    rusage used{};
    getrusage(RUSAGE_SELF, &used);
    const auto seconds = [](const timeval& time) {
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) * 1e-6;
    };
    return seconds(used.ru_utime) + seconds(used.ru_stime);
}

double MegabytesInUse() {
    std::ifstream file("/proc/self/statm");
    // The file counts pages, first of the whole address space, then of what is resident. 50'000
    // resident pages of 4096 bytes are 204.8 MB. If the file cannot be read, the result is 0.
    double all = 0, resident = 0;
    file >> all >> resident;
    return resident * 4096 / 1e6;
}
double MostMegabytesInUse() {
    rusage used{};
    getrusage(RUSAGE_SELF, &used);
    // Linux gives this in units of 1024 bytes. It is the peak since the process began, so it also
    // contains the benchmarks that ran before.
    return static_cast<double>(used.ru_maxrss) * 1024 / 1e6;
}

// What is drawn again, and for whom: CHANGES=1 ./bench InAWindow
class Changes {
public:
    // Names are gathered only if CHANGES is set; otherwise `pixels` stays empty and Tell prints
    // nothing.
    explicit Changes(ScreenPainter& painter) : painter(painter) {
        if (std::getenv("CHANGES"))
            painter.TellChanges([this](const SceneObject* drawn, const Area& area) {
                // Objects with the same name and the same parent's name are counted as one.
                std::string name = drawn ? drawn->Name() : "on the screen";
                if (drawn && drawn->Parent()) name += " of " + drawn->Parent()->Name();
                pixels[name] += area.Width() * area.Height();
            });
    }
    // The painter lives longer than this object, and its callback holds `this`.
    ~Changes() { painter.TellChanges({}); }

    // To be called once after each picture, since the averages divide by the number of calls.
    void Count() {
        ++pictures;
        for (const Area& area : painter.Changed()) all += area.Width() * area.Height();
    }
    double PixelsAPicture() const { return static_cast<double>(all) / std::max(1, pictures); }
    void Tell() const {
        // The map is sorted by name. Pairs with the count in front sort by size instead, largest
        // first.
        std::vector<std::pair<int64_t, std::string>> largest;
        for (const auto& [name, count] : pixels) largest.emplace_back(count / std::max(1, pictures), name);
        std::ranges::sort(largest, std::greater());
        for (size_t i = 0; i < std::min<size_t>(largest.size(), 25); ++i)
            std::cerr << largest[i].first << " pixels a picture: " << largest[i].second << "\n";
    }

private:
    ScreenPainter& painter;
    int pictures = 0;
    int64_t all = 0;
    std::map<std::string, int64_t> pixels;
};

struct PlayedGame {
    explicit PlayedGame(const auto& folder, bool skipsTutorials = true) : host({.dataFolder = folder.path, .seed = 1}) {
        folder.SetTime(host);
        App::Initialize({.skipTutorials = skipsTutorials});
        // Loading takes as many steps as it needs, so the constructor waits for the loading screen
        // to go rather than for a fixed time.
        loop.isLoading = []() -> bool { return LoadingScreen::Get().IsShown(); };
        while (loop.isLoading()) loop.Step();
        // With its tutorials the game stays where it begins; the way to the city is taken only
        // without them.
        if (!skipsTutorials) return;
        loop.Play(5);
        GoToTheCity([this] { loop.Play(2); });
        loop.Play(6);
        GoToTheCity([this] { loop.Play(2); });
    }
    // Quits while host, painter, window and loop still exist, since members go after this body.
    ~PlayedGame() { Application::Get().Quit(); }

    Host host;
    ScreenPainter painter;
    Window window{"Dawn", Canvas::Reference};
    // Made last, because it is given the three members above.
    GameLoop loop{host, painter, window};
};

enum Doing { Resting, Reading, Scrolling, Fighting, Driving, Behind };

void PlayWithoutADisplay() {
    // SDL reads these when it starts, so they must be set before a PlayedGame opens its window.
    // The 1 replaces a value that is already there.
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    SetLogLevel(LogLevel::Error);
}

template <class Start>
void ProcessorsInUse(benchmark::State& state, Doing doing) {
    PlayWithoutADisplay();
    const Start folder;
    PictureStore::Get().Use(folder.path + "/pictures");
    for (auto _ : state) {
        PlayedGame game(folder);
        const Vector2 middle = Application::Get().windowSize.Get() / 2;
        switch (doing) {
            case Resting: break;
            case Reading: TapOn("tabs[0]"); break;
            // The pointer stays down from here on, so that the moves below drag the city.
            case Scrolling: Input::Get().PointerDown(middle); break;
            case Fighting:
                // The mode gets five seconds to appear and the filled team one more, since the
                // buttons must be there before they are tapped.
                Game::LoadGameMode(*BattlerMode::Get());
                game.loop.Play(5);
                TapOn("autoFillButton");
                game.loop.Play(1);
                TapOn("startButton");
                break;
            case Driving:
                UiManager::Get().ShowUiElement(Screens::RoadChaseScreen, RoadChaseScreenContext{{}, true});
                game.loop.Play(5);
                break;
            case Behind: SDL_HideWindow(SDL_GetWindowFromID(1)); break;
        }
        // Two seconds for what was just begun, before anything is counted.
        game.loop.Play(2);
        Changes changes(game.painter);
        const auto start = std::chrono::steady_clock::now();
        const double before = ProcessorSeconds();
        for (int i = 0; i < 600; ++i) {
            // The two axes swing at different speeds, so the finger does not just go round in a
            // circle. It stays within 400 of the middle on each axis.
            if (doing == Scrolling)
                Input::Get().PointerMove(
                    middle + Vector2{Sin(static_cast<float>(i) * 0.03f), Cos(static_cast<float>(i) * 0.05f)} * 400);
            game.loop.Step();
            changes.Count();
        }
        changes.Tell();
        const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
        const double used = ProcessorSeconds() - before;
        // 5 seconds of processor time in 10 seconds are 0.5; more than 1 means that several
        // processors worked at once.
        state.counters["processors"] = used / passed.count();
        state.counters["processor time a picture, ms"] = used / 600 * 1000;
        state.counters["pixels drawn a picture"] = changes.PixelsAPicture();
        state.counters["pictures a second"] = 600 / passed.count();
        state.counters["memory, MB"] = MegabytesInUse();
        state.counters["memory at most, MB"] = MostMegabytesInUse();
        // Drawn after the counters are taken, so the picture is not part of them.
        if (const char* file = std::getenv("PICTURE")) SavePicture(game.painter.Draw(), file);
    }
}

// In steps of the same length, however busy the machine is: what pictures take of all processors together.
void DrawPictures(PlayedGame& game, int count, Changes* changes = nullptr, const std::function<void()>& move = {}) {
    for (int i = 0; i < count; ++i) {
        // The finger moves before time passes, so the picture drawn in this step already shows
        // where it went.
        if (move) move();
        game.host.Pass(1.0 / 60);
        game.painter.Draw();
        if (changes) changes->Count();
    }
}
void MeasurePictures(benchmark::State& state, PlayedGame& game, const std::function<void()>& move = {}) {
    constexpr int Pictures = 600;
    // Begins here, so that pictures drawn on the way to this point are not counted.
    Changes changes(game.painter);
    const double before = ProcessorSeconds();
    DrawPictures(game, Pictures, &changes, move);
    changes.Tell();
    state.counters["pixels drawn a picture"] = changes.PixelsAPicture();
    state.counters["processor time a picture, ms"] = (ProcessorSeconds() - before) / Pictures * 1000;
    state.counters["memory, MB"] = MegabytesInUse();
    if (const char* file = std::getenv("PICTURE")) SavePicture(game.painter.Draw(), file);
}

void DrawingABattle(benchmark::State& state) {
    PlayWithoutADisplay();
    const ThirdMonthFolder folder;
    for (auto _ : state) {
        PlayedGame game(folder);
        Game::LoadGameMode(*BattlerMode::Get());
        // At 60 pictures a second: 5 seconds for the mode to load, 1 for the team, 4 of fighting,
        // and then the 10 that are measured.
        DrawPictures(game, 300);
        TapOn("autoFillButton");
        DrawPictures(game, 60);
        TapOn("startButton");
        DrawPictures(game, 240);
        MeasurePictures(state, game);
    }
}
BENCHMARK(DrawingABattle)->Iterations(1);

// At rest, then while the player moves the city back and forth.
void DrawingTheLastCity(benchmark::State& state, Doing doing) {
    PlayWithoutADisplay();
    const ThirdMonthFolder folder;
    for (auto _ : state) {
        PlayedGame game(folder);
        game.loop.Play(5);  // its pictures are drawn beside the game, however fast time passes
        const Vector2 middle = Application::Get().windowSize.Get() / 2;
        // The lambda keeps its own angle. 600 pictures of 0.05 are 30 radians, nearly five rounds
        // on a circle of radius 400.
        const auto scroll = [middle, way = 0.0f]() mutable {
            way += 0.05f;
            Input::Get().PointerMove(middle + Vector2{Sin(way), Cos(way)} * 400);
        };
        if (doing == Scrolling) Input::Get().PointerDown(middle);
        // DrawPictures skips an empty function, so at rest nothing touches the pointer.
        const std::function<void()> move = doing == Scrolling ? std::function<void()>(scroll) : nullptr;
        // Goes through the same `move` as the measuring after it, so the angle continues and the
        // city does not jump in between.
        DrawPictures(game, 300, nullptr, move);
        MeasurePictures(state, game, move);
    }
}
BENCHMARK_CAPTURE(DrawingTheLastCity, resting, Resting)->Iterations(1);
BENCHMARK_CAPTURE(DrawingTheLastCity, scrolling, Scrolling)->Iterations(1);

// The first words in a city where much moves: smoke, ore and the heat.
void DrawingCinderhill(benchmark::State& state) {
    PlayWithoutADisplay();
    const Folder folder;
    for (auto _ : state) {
        PlayedGame game(folder, false);
        VirodaMode::Get()->CheatLoadCenter(2);
        game.loop.Play(15);  // a place that has just come is dark until all of it is drawn, however fast time passes
        MeasurePictures(state, game);
    }
}
BENCHMARK(DrawingCinderhill)->Iterations(1);

void NewGameInAWindow(benchmark::State& state, Doing doing) { ProcessorsInUse<Folder>(state, doing); }
BENCHMARK_CAPTURE(NewGameInAWindow, resting, Resting)->Iterations(1);

// The same measurement as for a new game, started from another folder; what the player does is
// chosen by `doing`.
void ThirdMonthInAWindow(benchmark::State& state, Doing doing) { ProcessorsInUse<ThirdMonthFolder>(state, doing); }
BENCHMARK_CAPTURE(ThirdMonthInAWindow, resting, Resting)->Iterations(1);
BENCHMARK_CAPTURE(ThirdMonthInAWindow, reading, Reading)->Iterations(1);
BENCHMARK_CAPTURE(ThirdMonthInAWindow, scrolling, Scrolling)->Iterations(1);
BENCHMARK_CAPTURE(ThirdMonthInAWindow, fighting, Fighting)->Iterations(1);
BENCHMARK_CAPTURE(ThirdMonthInAWindow, driving, Driving)->Iterations(1);
BENCHMARK_CAPTURE(ThirdMonthInAWindow, behind, Behind)->Iterations(1);

}  // namespace
}  // namespace dawn
