/*
 * Measures the game as a whole: the start, the longest frames, autosaves, frames and pictures of
 * full cities, and ten days of automated play. Each benchmark runs a Host on a temporary folder
 * from Games.h, and the folder is made before the host so that it outlasts it. PlayToTheCity
 * brings a game past its loading screen, FillTheCity then raises the first city to its greatest
 * load, and ThirdMonth starts from a stored late game instead. Frames plays in real time and
 * gathers the worst values, while the other loops run as fast as they can or keep their own clock.
 */
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <chrono>
#include <iostream>
#include <optional>
#include <thread>

#include "benchmarks/Games.h"
#include "engine/base/Log.h"
#include "engine/base/Spent.h"
#include "engine/content/Assets.h"
#include "engine/input/Input.h"
#include "engine/net/HttpDate.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/saves/AllSavesController.h"
#include "framework/session/IGameCycle.h"
#include "framework/ui/Screens.h"
#include "framework/ui/Taps.h"
#include "framework/ui/UiManager.h"
#include "game/app/App.h"
#include "game/autopilot/VarnhollowAutopilot.h"
#include "game/loading/LoadingScreen.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/WorkModule.h"
#include "game/survivors/AgentsController.h"
#include "player/paint/PictureStore.h"
#include "player/paint/ScreenPainter.h"

// The game as a whole, unseen.
namespace dawn {
namespace {

// Without lessons, whose dialogues would lie over the city.
void PlayToTheCity(Host& host) {
    // The app has to be initialized first, since the loop below waits for its loading screen to
    // go, without a limit on the number of frames.
    App::Initialize({.skipTutorials = true});
    while (LoadingScreen::Get().IsShown()) host.Pass(1.0 / 60);
}

// What a player waits for, answers of the outside world and pictures included: half a second from a save, a second for
// a new game. Frames follow each other as in the window, and the servers that tell the time are a tenth of a second
// away.
void StartToTheFirstPictureOfTheCity(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    constexpr double Frame = 1.0 / 60, ShortestFrame = 0.001;
    SetLogLevel(LogLevel::Error);
    const bool isNew = state.range(0) == 0;
    const Folder folder;
    // A start from a save needs a folder that has been played in. This game runs once, outside the
    // measured loop: 100 steps of 0.05 s make five seconds of the game, and the sleeps give work
    // on other threads at least two seconds of real time.
    if (!isNew) {
        Host host({.dataFolder = folder.path, .seed = 1});
        PictureStore::Get().Use(folder.path + "/pictures");
        PlayToTheCity(host);
        ScreenPainter painter;
        for (int i = 0; i < 100; ++i) {
            host.Pass(0.05);
            painter.Draw();
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
        Application::Get().Quit();
    }
    for (auto _ : state) {
        // Without this the second start of a new game would find the save and the pictures of the
        // first.
        if (isNew) std::filesystem::remove_all(folder.path);
        // Starting at minus one frame lets the first pass through the loop draw at once, because
        // waited - drawn is then already a whole frame.
        double waited = 0, drawn = -Frame;
        Clock::time_point before = Clock::now();
        // Sleeps until at least the given time has gone by since the last call, then adds the real
        // time to waited and returns it. With 1/60 s asked for, 10 ms of work is followed by about
        // 6.7 ms of sleep; after 20 ms of work there is no sleep and the step is 20 ms.
        const auto wait = [&](double atLeast) {
            std::this_thread::sleep_until(before + std::chrono::duration<double>(atLeast));
            const Clock::time_point now = Clock::now();
            const std::chrono::duration<double> spent = now - std::exchange(before, now);
            waited += spent.count();
            return spent.count();
        };
        // The clock is already running here, so opening the pictures, making the host and
        // initializing the app are all part of the start.
        PictureStore::Get().Use(folder.path + "/pictures");
        Host host({.dataFolder = folder.path, .seed = 1});
        host.outside.AnswerAtOnce();
        host.outside.http.Serve("https://", [](const HttpRequest&) {
            return Timed{HttpResponse{.headers = {{"Date", ToHttpDate(Device::Get().utcTime())}}}, 0.1};
        });
        ScreenPainter painter;
        App::Initialize({.skipTutorials = true});
        // Goes on after loading until the painter no longer reports that it shows the last
        // picture. While loading, the steps may be as short as a millisecond; afterwards they last
        // a frame or longer.
        for (bool isLoading = true; isLoading || painter.ShowsTheLastOne();) {
            const double step = wait(isLoading ? ShortestFrame : Frame);
            // The step is as long as the time to pass, so the game takes it in one frame, however
            // late that frame is.
            host.Pass(step, step);
            isLoading = LoadingScreen::Get().IsShown();
            // While loading, the game moves on more often than it is drawn. If the last picture
            // came at 0.100 s, a pass at 0.110 s goes without one and a pass at 0.117 s draws
            // again.
            if (isLoading && waited - drawn < Frame) continue;
            painter.Draw();
            drawn = waited;
        }
        // Time is counted only inside wait, so without this call the last picture would be missing
        // from the result.
        wait(0);
        // Reported before the host is taken down, which therefore does not count as part of the
        // start.
        state.SetIterationTime(waited);
    }
}
BENCHMARK(StartToTheFirstPictureOfTheCity)
    ->ArgName("fromSave")
    ->Arg(1)
    ->Arg(0)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

// Sixty frames a second, each with its picture, as in a window. On a busy machine only the processor time of the thread
// that draws says something. LATE=1 ./bench LongestFrames tells what the late ones were spent for, LATE=6 the same
// for all above 6 ms.
struct Frames {
    explicit Frames(Host& host) : host(host) {
        const char* late = std::getenv("LATE");
        if (!late) return;
        listener.emplace();
        // Only a number above 1 replaces the limit. LATE=1 keeps the 12 ms, and so does text that
        // is no number, for which atof gives 0.
        if (const double from = std::atof(late); from > 1) lateFrom = from;
    }

    // Plays frames at the pace of a window and keeps the worst of them until Tell. Each frame is
    // measured twice: by the clock, which decides whether it is late, and by the processor time of
    // this thread, which decides whether its parts are printed. A frame of 20 ms with 8 ms of work
    // counts as late, yet is not printed at the usual limit.
    void Play(int count) {
        using Clock = std::chrono::steady_clock;
        constexpr std::chrono::microseconds Length{16'667};
        // Drops what was gathered before this call, so that it is not charged to the first frame.
        if (listener) listener->Take();
        for (int i = 0; i < count; ++i) {
            const Clock::time_point start = Clock::now();
            const double before = ThreadMillis();
            host.Pass(1.0 / 60);
            painter.DrawInTime(start);
            const double busy = ThreadMillis() - before;
            // Both times are taken before the listener prints anything, so the output does not
            // count towards the frame it describes.
            const std::chrono::duration<double, std::milli> spent = Clock::now() - start;
            longest = std::max(longest, spent.count());
            busiest = std::max(busiest, busy);
            ++number;
            if (listener) {
                const std::vector<Spent::Part> parts = listener->Take();
                if (busy > lateFrom) std::cerr << "frame " << number << ":\n" << ToLines(parts, 1);
            }
            late += spent > Length;
            // Waits for the rest of the frame, counted from its start, so a short frame does not
            // bring the next one forward.
            host.Rest(start + Length);
        }
    }
    void Tell(benchmark::State& state, const std::string& what) {
        // Each value is set back to zero as it is reported, so the next part of the run begins
        // afresh. The frame number is not reset and runs on through all parts. With a listener,
        // the name is printed below the frames it belongs to, since Play has already written
        // those.
        state.counters[what + " longest, ms"] = std::exchange(longest, 0);
        state.counters[what + " in processor time, ms"] = std::exchange(busiest, 0);
        state.counters[what + " late"] = std::exchange(late, 0);
        if (listener) std::cerr << "-- " << what << "\n";
    }

    Host& host;
    ScreenPainter painter;
    double longest = 0, busiest = 0;
    int late = 0, number = 0;
    double lateFrom = 12;  // ms
    std::optional<Spent::Listener> listener;
};

// Nothing may hold up a frame: neither what is seen for the first time, nor a screen that opens, nor a zoom, which
// needs all in other sizes.
template <class Start>
void LongestFrames(benchmark::State& state) {
    // Start is the kind of folder to begin from. SetTime is not virtual: the template parameter
    // picks the version, so a plain Folder leaves the clock alone and ThirdMonthFolder sets its
    // own date.
    SetLogLevel(LogLevel::Error);
    const Start folder;
    PictureStore::Get().Use(folder.path + "/pictures");
    for (auto _ : state) {
        Host host({.dataFolder = folder.path, .seed = 1});
        // The date must be set before the app starts, or the game would load its save under
        // another time.
        folder.SetTime(host);
        Frames frames(host);
        App::Initialize({.skipTutorials = true});
        while (LoadingScreen::Get().IsShown()) {
            host.Pass(1.0 / 60);
            // Asks again because the pass may have ended the loading. The first picture of the
            // city is then left to frames.Play, where it is measured.
            if (LoadingScreen::Get().IsShown()) frames.painter.Draw();
        }
        // Each round of closing plays 60 measured frames, so the way back to the city counts
        // towards the part that is told next.
        const auto goBack = [&] { GoToTheCity([&] { frames.Play(60); }); };
        frames.Play(5 * 60);
        goBack();
        frames.Play(5 * 60);
        frames.Tell(state, "first 10 s:");
        for (int i = 0; i < 120; ++i) {
            // Sixty turns of the wheel one way and sixty back add up to zero, so the screens that
            // follow begin without a zoom left over.
            Input::Get().Wheel(i < 60 ? 0.2f : -0.2f);
            frames.Play(1);
        }
        frames.Play(60);
        frames.Tell(state, "zoom:");
        for (const char* button :
             {"questsButton", "scheduleButton", "productionButton", "managementButton", "storeButton", "settingsButton",
              "profileButton", "tabs[0]", "tabs[1]", "tabs[3]", "tabs[4]"}) {
            TapOn(button);
            frames.Play(60);
            goBack();
        }
        frames.Tell(state, "screens:");
        // The city comes nearer for it, and goes back.
        const std::vector<ModuleController*> modules = ICenter::Current()->Modules();
        // Eight buildings at most, fewer if the city has fewer.
        for (size_t i = 0; i < std::min<size_t>(8, modules.size()); ++i) {
            UiManager::Get().ShowUiElement(Screens::ModuleScreen_Built, modules[i], {.force = true});
            frames.Play(60);
            goBack();
        }
        frames.Tell(state, "buildings:");
        Application::Get().Quit();
    }
}
// One iteration only: a second one would find the pictures and saves of the first in the same
// folder and would no longer see things for the first time.
BENCHMARK(LongestFrames<Folder>)->Name("LongestFrames/newGame")->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK(LongestFrames<ThirdMonthFolder>)->Name("LongestFrames/thirdMonth")->Iterations(1)->Unit(benchmark::kSecond);

// Below 5 ms: players must not notice it.
void Autosave(benchmark::State& state) {
    SetLogLevel(LogLevel::Error);
    const Folder folder;
    Host host({.dataFolder = folder.path, .seed = 1});
    PlayToTheCity(host);
    for (auto _ : state) ServicesRegistry::Get<AllSavesController>()->CreateAutoSave(false);
}
BENCHMARK(Autosave);

// Puts one more piece with the same id below each piece the module has. The id is set in the
// function given to Add, before Bind connects the new piece with the module.
void AddTheSameEquipment(ModuleController& module) {
    for (const auto* piece : module.InScene()->Owner().GetAllHereAndBelow<ModuleObjectBehaviour>()) {
        SceneObject::Create("more", &piece->Owner())
            .Add<ModuleObjectBehaviour>([&](auto& more) { more.id = piece->id; })
            .Bind(module);
    }
}

// All modules at their best with twice the equipment, all beds taken, everybody at work.
void FillTheCity(Host& host) {
    // Needs a loaded city, because it works on the current center. The levels come first and the
    // equipment after them, so pieces that a higher level brings to the scene are doubled too.
    for (ModuleController* module : ICenter::Current()->Modules()) {
        module->SetLevel(module->MaxLevel());
        for (const auto& property : module->Properties()) {
            while (!property->IsMaxLevel()) property->Upgrade();
        }
        AddTheSameEquipment(*module);
    }
    // Ten minutes of the game pass before work is given out, so that those who arrive in the
    // meantime can be assigned as well.
    host.Pass(10 * 60);
    for (ModuleController* module : ICenter::Current()->Modules()) {
        // The cast gives null for a module without work, and the loop below then does nothing. For
        // the others it assigns one after another until an attempt fails.
        auto* work = dynamic_cast<WorkModuleController*>(module);
        while (work && AgentsController::Current()->TryToAssignTo(*work)) {}
    }
    MainModuleController::Current()->SetActive(true);
}

// One frame of a full city below 0.5 ms; unseen, in steps of a tenth of a second, at least 200 times as fast as the
// clock.
void FullFirstCity(benchmark::State& state) {
    SetLogLevel(LogLevel::Error);
    const Folder folder;
    Host host({.dataFolder = folder.path, .seed = 1});
    PlayToTheCity(host);
    FillTheCity(host);
    const auto& agents = AgentsController::Current()->Agents().Items();
    const double atWork =
        std::ranges::count_if(agents, [](const auto& agent) { return agent->CurrentWork() != nullptr; });
    // The argument is in milliseconds: 16 gives a step of 0.016 s, 100 one of 0.1 s.
    const double step = state.range(0) / 1000.0;
    for (auto _ : state) host.frame.Run(step);
    state.counters["survivors"] = AgentsController::Current()->Agents().Count();
    state.counters["atWork"] = atWork;
    // The library multiplies the step by the iterations and divides by the time spent. Steps of
    // 0.1 s that take 500 microseconds each come out as 200 times real time.
    state.counters["timesRealTime"] = benchmark::Counter(step, benchmark::Counter::kIsIterationInvariantRate);
}
BENCHMARK(FullFirstCity)->ArgName("stepMs")->Arg(16)->Arg(100)->Unit(benchmark::kMicrosecond);

// The same city as its player sees it, in the size of the canvas: below 20 ms.
void DrawingTheFullFirstCity(benchmark::State& state) {
    SetLogLevel(LogLevel::Error);
    const Folder folder;
    Host host({.dataFolder = folder.path, .seed = 1});
    PlayToTheCity(host);
    FillTheCity(host);
    ScreenPainter painter;
    // One picture before the loop keeps the cost of the very first out of the result.
    painter.Draw(true);
    for (auto _ : state) {
        state.PauseTiming();
        host.Pass(1.0 / 60);
        state.ResumeTiming();
        painter.Draw();
    }
}
BENCHMARK(DrawingTheFullFirstCity)->MeasureProcessCPUTime()->UseRealTime()->Unit(benchmark::kMicrosecond);

// A running game in the last city, ready to be measured. The folder is declared before the host,
// so the host is destroyed first and its files are removed afterwards. The host is optional
// because the constructor makes it in its body, once the log level is set.
class ThirdMonth {
public:
    ThirdMonth() {
        SetLogLevel(LogLevel::Error);
        host.emplace(Host::Options{.dataFolder = folder.path, .seed = 1});
        // Comes before the app is initialized, so that the save is loaded under the date that
        // belongs to it.
        folder.SetTime(*host);
        PlayToTheCity(*host);
        host->Pass(10);
        // Each round of closing windows lets 25 s pass, and GoToTheCity makes ten rounds at most.
        GoToTheCity([this] { host->Pass(25); });
    }

private:
    const ThirdMonthFolder folder;

public:
    std::optional<Host> host;
};

void AutosaveInTheThirdMonth(benchmark::State& state) {
    ThirdMonth game;
    for (auto _ : state) ServicesRegistry::Get<AllSavesController>()->CreateAutoSave(false);
    state.counters["city"] = ICenter::Current()->Index() + 1;
}
BENCHMARK(AutosaveInTheThirdMonth)->Unit(benchmark::kMicrosecond);

void GrandestCity(benchmark::State& state) {
    ThirdMonth game;
    for (auto _ : state) game.host->frame.Run(1.0 / 60);
    state.counters["survivors"] = AgentsController::Current()->Agents().Count();
}
BENCHMARK(GrandestCity)->Unit(benchmark::kMicrosecond);

void DrawingTheGrandestCity(benchmark::State& state) {
    ThirdMonth game;
    ScreenPainter painter;
    painter.Draw(true);
    int frame = 0;
    for (auto _ : state) {
        state.PauseTiming();
        // With zooming on, the wheel turns one way for 60 pictures and back for the next 60. It is
        // turned before the pass, so the picture that follows is drawn at the new size.
        if (state.range(0)) Input::Get().Wheel(frame++ % 120 < 60 ? 0.2f : -0.2f);
        game.host->Pass(1.0 / 60);
        state.ResumeTiming();
        painter.Draw();
    }
}
BENCHMARK(DrawingTheGrandestCity)
    ->ArgName("zooming")
    ->Arg(0)
    ->Arg(1)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Unit(benchmark::kMicrosecond);

// Plays like any automated player, but stays where he is.
class SettledPlayer : public IAutopilotConfig {
public:
    const std::string& Name() const override { return everyday.Name(); }
    float TimeScale() const override { return everyday.TimeScale(); }
    float TickTime() const override { return everyday.TickTime(); }
    std::vector<std::shared_ptr<IAutopilotState>> CreateStates() const override {
        auto states = everyday.CreateStates();
        // Relies on the order of the list: a state added behind this one in CreateStates would be
        // taken out in its place.
        states.pop_back();  // Relocate
        return states;
    }

private:
    const AutopilotConfig& everyday = *Assets::Get().Find<AutopilotConfig>("PatientPlayer");
};

// The automated player in a full city: neither memory nor the cost of a frame may grow from the first day to the last.
void TenDaysOfAFullCity(benchmark::State& state) {
    // A day lasts 720 s of the game, which makes 7200 frames at this step.
    constexpr double Day = 12 * 60, Step = 0.1;
    SetLogLevel(LogLevel::Error);
    for (auto _ : state) {
        const Folder folder;
        Host host({.dataFolder = folder.path, .seed = 1});
        App::Initialize({.skipTutorials = true});
        const SettledPlayer config;
        VarnhollowAutopilot player(config);
        // The player is already at work while FillTheCity lets its ten minutes pass.
        player.Start();
        host.Pass(10);
        FillTheCity(host);
        // One day goes unmeasured, so that the first reported day does not include the city
        // settling down after it was filled.
        host.Pass(Day, Step);
        for (int day = 1; day <= 10; ++day) {
            const auto start = std::chrono::steady_clock::now();
            host.Pass(Day, Step);
            const std::chrono::duration<double, std::micro> spent = std::chrono::steady_clock::now() - start;
            // All ten days are played, but only the first and the last are reported, as growth
            // shows in the difference between them.
            if (day > 1 && day < 10) continue;
            const std::string name = "day" + std::to_string(day);
            // Divides the time of the day by its frames: 3.6 s of real time over 7200 frames are
            // 500 microseconds each.
            state.counters[name + " frame, us"] = spent.count() * Step / Day;
            // Counts the bytes that malloc has handed out and not got back, so freed memory that
            // it keeps in reserve does not look like growth.
            state.counters[name + " memory, MB"] = static_cast<double>(mallinfo2().uordblks) / 1e6;
        }
        player.Stop();
    }
}
BENCHMARK(TenDaysOfAFullCity)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace dawn
