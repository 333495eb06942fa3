/*
 * Turns the command line into one run of the game and the outcome into an exit code. After the
 * requests that only print or save something, a run either goes through days, runs or a course, or
 * plays the game itself, in a window or unseen. A host made on a data folder drives the game and
 * passes its time. One copy at a time may hold that folder, so playing claims it before any
 * service or save is touched. Failures travel upwards as exceptions or false results and become
 * nonzero codes at the end.
 */
#include <SDL2/SDL.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "engine/base/Errors.h"
#include "engine/content/Assets.h"
#include "engine/host/Host.h"
#include "engine/input/Input.h"
#include "engine/net/HttpClient.h"
#include "game/app/App.h"
#include "game/battles/campaign/BattleTable.h"
#include "game/events/Leaderboard.h"
#include "game/loading/LoadingScreen.h"
#include "game/modes/EventsMode.h"
#include "game/modes/VirodaMode.h"
#include "game/purchases/GamePurchases.h"
#include "game/screens/developer/DeveloperScreen.h"
#include "player/course/Course.h"
#include "player/course/Days.h"
#include "player/course/Runs.h"
#include "player/course/WorthTable.h"
#include "player/desktop/DesktopNotifications.h"
#include "player/desktop/GameLoop.h"
#include "player/desktop/Options.h"
#include "player/desktop/SingleCopy.h"
#include "player/paint/PictureStore.h"
#include "player/paint/ScreenPainter.h"
#include "player/showcase/Showcase.h"
#include "player/showcase/Tour.h"

namespace dawn {

namespace {

// A variable that is set but empty counts as missing. With XDG_DATA_HOME unset and HOME=/home/a
// the result is /home/a/.local/share/dawn; with neither it lies below /tmp.
std::string UsualDataFolder() {
    const char* home = std::getenv("XDG_DATA_HOME");
    if (home && *home) return std::string(home) + "/dawn";
    home = std::getenv("HOME");
    return std::string(home && *home ? home : "/tmp") + "/.local/share/dawn";
}

// Each unseen run begins anew, and leaves the player's own game and other such runs alone.
class FreshFolder {
public:
    FreshFolder() {
        // mkdtemp writes the real name over the six X in place, so path holds the name of the new
        // folder afterwards. When this throws, the destructor doesn't run, and there is no folder
        // to remove.
        if (!mkdtemp(path.data())) throw Error("There is no room for temporary files in " + path);
    }
    ~FreshFolder() {
        // With an error code, a folder that can't be deleted is left behind quietly. An exception
        // leaving a destructor would end the program.
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    // The object owns this folder: whatever uses the path has to be finished before the object
    // goes.
    std::string path = std::filesystem::temp_directory_path() / "dawn-XXXXXX";
};

// What a player would see, for those who have nothing to see it on.
int TakePictures(Host& host, ScreenPainter& painter) {
    std::puts("There is no display here. The game runs unseen for a while and takes pictures:");
    const std::filesystem::path folder = std::filesystem::absolute("pictures");
    auto take = [&](const std::string& name) {
        const std::string file = folder / (name + ".png");
        if (!SavePicture(painter.Draw(true), file)) return false;
        std::printf("  %s\n", file.c_str());
        // Shows each line at once even where output goes to a pipe, which would otherwise hold it
        // back until the end.
        std::fflush(stdout);
        return true;
    };
    host.Pass(20);
    if (!take("1 the city")) return 1;
    // Half the window size is its middle: 800 by 600 would give a tap at 400, 300.
    Input::Get().Tap(Application::Get().windowSize.Get() * 0.5f);
    host.Pass(3);
    if (!take("2 a tapped building")) return 1;
    Input::Get().KeyDown(Key::Escape);
    host.Pass(5 * 60);
    return take("3 five minutes later") ? 0 : 1;
}

// Locals go in reverse order, so the loop ends before the notifications, and both before the
// window that the loop was given.
void PlayInWindow(Host& host, const Options& options, ScreenPainter& painter, SingleCopy& copy) {
    Window window("Dawn");
    copy.ListenForCalls();
    const DesktopNotifications notifications(host.outside.notifications);
    GameLoop loop(host, painter, window);
    loop.isLoading = []() -> bool { return LoadingScreen::Get().IsShown(); };
    loop.Play(options.seconds);
}

// The empty name stands for no autopilot; App::Initialize gets the result as it is.
std::string AutopilotFor(const Options& options, bool isInWindow) {
    if (!options.isAutomated) return "";
    return isInWindow ? "QuickPlayer" : "PatientPlayer";
}

// The game that runs already comes to the front, or the player reads why this one does not begin.
int LeaveToTheFirst(const SingleCopy& copy, bool isInWindow) {
    const char* reason = "The game is running already, with the same saves.";
    // Reaching the first copy counts as success, so the exit code is 0 and nothing is printed.
    // Only a call that fails leads to the message and 1.
    if (copy.CallTheFirst()) return 0;
    if (isInWindow) SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Dawn", reason, nullptr);
    else std::fprintf(stderr, "%s\n", reason);
    return 1;
}

int PlayAlone(const Options& options) {
    // Declared before the copy, so that the folder is removed only after the claim on it has
    // ended. It is made even when the options name another folder, and then stays unused.
    const FreshFolder fresh;
    const std::string folder = options.dataFolder.empty() ? fresh.path : options.dataFolder;
    const SingleCopy copy(folder);
    if (!copy.IsFirst()) return LeaveToTheFirst(copy, false);
    // Without a seed it is always 1, so that two runs with the same options begin alike.
    const uint64_t seed = options.seed.value_or(1);
    // Days come before runs when both are asked for, and the course is what remains when neither
    // is.
    if (options.days > 0)
        return PlayDays(options.days, Habit::Named(options.habit), folder, seed, options.after, options.events) ? 0 : 1;
    return (options.playsRuns ? PlayRuns : PlayCourse)(folder, seed) ? 0 : 1;
}

// Prints rivals as they come in an event, then each kind alone.
void TellOfRivals(const LeaderboardBotsConfig& rivals, uint32_t seed) {
    constexpr int Count = 10, Rows = 24;
    const auto print = [&](const std::string& name, const std::vector<FunctionConfig>& curves) {
        for (bool areLogarithms : {false, true}) {
            // The time up to eventMaxTime is cut into Rows steps: 48 would give a step of 2.
            std::printf("%s%s\n%s", name.c_str(), areLogarithms ? ", powers of ten" : "",
                        rivals.CurvesAsCsv(curves, rivals.eventMaxTime / Rows, areLogarithms).c_str());
        }
    };
    Random random(seed);
    print(rivals.Name(), rivals.CreateEvaluateFunctions(Count, random));
    for (size_t kind = 0; kind < rivals.bots.size(); ++kind) {
        // Every kind starts from the same seed again, so its curves don't depend on how many kinds
        // were printed before it.
        Random own(seed);
        std::vector<FunctionConfig> curves;
        for (int i = 0; i < Count; ++i) curves.push_back(rivals.CreateBot(static_cast<int>(kind), own));
        print(rivals.bots[kind]->Name(), curves);
    }
}

// Prints what those want to know who make the game.
int Tell(const Options& options) {
    // Must come before the host, which keeps its data in this folder and is destroyed first.
    const FreshFolder fresh;
    Host host({.dataFolder = fresh.path, .seed = 1});
    App::Initialize({.skipTutorials = true});
    host.Pass(10);
    // Sounds exclude the lists: when they are asked for, neither battles nor rivals are printed.
    if (!options.listensTo.empty()) return SaveSounds(options.listensTo, "sounds") ? 0 : 1;
    if (options.listsBattles) std::fputs(BattleTable().c_str(), stdout);
    if (!options.listsRivals) return 0;
    for (const LeaderboardBotsConfig* rivals : Assets::Get().FindAll<LeaderboardBotsConfig>())
        TellOfRivals(*rivals, static_cast<uint32_t>(options.seed.value_or(1)));
    return 0;
}

// The services that stand in for the outside world keep what they know in a folder of their own. Saved games in the
// cloud may lie elsewhere, for another copy of the game to go on with.
void PrepareServices(const std::string& dataFolder, const std::string& cloud) {
    const std::filesystem::path services = dataFolder + "/services";
    std::filesystem::create_directories(services);
    // Without a cloud named, a link from an earlier run stays as it was.
    if (cloud.empty()) return;
    std::filesystem::create_directories(cloud);
    std::error_code isThere;
    // The target is made absolute because a relative link is resolved from the folder that holds
    // it: "shared" would be sought inside services. On a second run the link exists already and
    // creating it fails, so the error is set aside and the comparison below decides.
    std::filesystem::create_directory_symlink(std::filesystem::absolute(cloud), services / "cloud", isThere);
    if (!std::filesystem::equivalent(cloud, services / "cloud"))
        throw Error("This game keeps its saves in another cloud: " + (services / "cloud").string());
}

// Without a window the game knows no network, and its time flies. So it stands still until that server has answered.
void ReachServer(Host& host, const std::string& address) {
    // Asks once before the game begins, so that a wrong address ends the run here. Only a missing
    // connection counts as failure; any other outcome is accepted.
    if (HttpClient::AskAndWait({.url = address, .method = HttpMethod::Head}).outcome == HttpOutcome::NoConnection) {
        throw Error("No game server answers at " + address);
    }
    host.outside.http.Serve(address,
                            [](const HttpRequest& request) { return Timed{HttpClient::AskAndWait(request), 0}; });
}

// Goes to a city as soon as there is a game.
void BeginInCity(int city) {
    // The game instance may not exist yet in early frames, hence the null check. A game that
    // greets a returning player counts as begun too.
    const auto isPlaying = [](Unit) {
        auto* game = ServicesRegistry::Get<IGameInstance>();
        return game && IsOneOf(game->SessionState(), SessionState::InGame | SessionState::WelcomeBack);
    };
    // This function returns long before the moment comes, so the subscription is tied to no scope
    // here and the city is captured by value.
    Frame::Get().On(FrameStep::End).First(isPlaying).Subscribe(Lifetime::Forever(), [city] {
        // Cities are counted from 1 in the options and from 0 here: city 2 loads center 1.
        VirodaMode::Get()->CheatLoadCenter(city - 1);
    });
}

void BeginWhereAsked(Host& host, const Options& options) {
    // Newcomers know of no events.
    if (options.city || options.event) BeginInCity(options.city.value_or(2));
    if (!options.event) return;
    // The jump to the city waits for a frame with a running game, so time has to pass before the
    // event is loaded.
    host.Pass(10);
    // Where the content keeps the game from beginning, that was said.
    if (EventsMode* events = EventsMode::Get()) events->CheatLoadEvent(*options.event);
}

// Taps what the options name, and keeps the picture that they ask for. False when it can't be saved.
bool TapAndTakePicture(Host& host, const Options& options, ScreenPainter& painter, bool isInWindow) {
    if (!options.picture.empty() && !options.taps.empty()) painter.Draw();  // what windows have behind them
    // Taps go in the order given, with a pause after each, so that a later one can name what an
    // earlier one opened.
    for (const std::string& name : options.taps) {
        Touch(host, name);
        host.Pass(options.pause);
    }
    if (!isInWindow && !options.tour.empty()) TakeTour(host, painter, options.tour);
    return options.picture.empty() || SavePicture(painter.Draw(true), options.picture);
}

int Play(const Options& options) {
    const bool isInWindow = !options.isUnseen && Window::IsPossible();
    // Filled only for an unseen run without a named folder. It stands before the copy and the host
    // so that it outlives both.
    std::optional<FreshFolder> fresh;
    std::string folder = options.dataFolder;
    if (folder.empty()) folder = isInWindow ? UsualDataFolder() : fresh.emplace().path;
    SingleCopy copy(folder);
    if (!copy.IsFirst()) return LeaveToTheFirst(copy, isInWindow);
    PrepareServices(folder, options.cloud);
    Host host({.dataFolder = folder, .isReal = isInWindow, .seed = options.seed});
    // Time passes before the game is initialized, so a game with older saves finds that its player
    // was away.
    if (!isInWindow) host.Sleep(options.after);
    // The default file lies in the services folder, which PrepareServices has made by now.
    host.outside.events.WriteTo(options.events.empty() ? folder + "/services/events.txt" : options.events);
    if (isInWindow && !options.isAutomated) host.outside.store.askPlayer = AskToBuy;
    if (!isInWindow && !options.server.empty()) ReachServer(host, options.server);
    if (isInWindow) PictureStore::Get().Use(folder + "/pictures");
    if (!isInWindow && options.size) Application::Get().windowSize = *options.size;
    ScreenPainter painter;
    if (options.isShowcase) Showcase::Open();
    else
        App::Initialize({.skipTutorials = !isInWindow && !options.hasTutorials,
                         .autopilot = AutopilotFor(options, isInWindow),
                         .server = options.server,
                         .invitesOthers = options.invitesOthers});
    if (options.isDeveloper) {
        ShowDeveloperTools();
        Assets::Get().Check(true);
    }
    BeginWhereAsked(host, options);
    std::optional<SoundRecording> recording;
    if (!isInWindow && !options.sound.empty()) recording.emplace();
    int result = 0;
    if (isInWindow) PlayInWindow(host, options, painter, copy);
    else if (options.isUnseen) host.Pass(options.seconds.value_or(60));
    else result = TakePictures(host, painter);
    if (!isInWindow) options.view.Show(host);
    // A failure here or above is only noted, so that the game still quits properly below.
    if (!TapAndTakePicture(host, options, painter, isInWindow)) result = 1;
    if (recording && !recording->Save(options.sound)) result = 1;
    // As when a player leaves: what must be kept is written inside these calls.
    Application::Get().SetFocus(false);
    Application::Get().Quit();
    return result;
}

}  // namespace
}  // namespace dawn

int main(int count, char** arguments) {
    using namespace dawn;
    SDL_SetMainReady();
    try {
        // The first argument is the program's own name and is left out.
        const Options options = Options::Read({arguments + 1, arguments + count});
        if (options.isHelp) {
            std::fputs(Options::Help().c_str(), stdout);
            return 0;
        }
        if (!options.worthFor.empty()) {
            PrintWorth(options.worthFor);
            return 0;
        }
        if (options.listsBattles || options.listsRivals || !options.listensTo.empty()) return Tell(options);
        return options.isCourse || options.days > 0 || options.playsRuns ? PlayAlone(options) : Play(options);
    } catch (const ArgumentError& error) {
        // Wrong arguments get the help text and code 2, which tells them apart from a run that
        // failed with 1. This handler stands first because the general one would also take any
        // error derived from std::exception.
        std::fprintf(stderr, "%s\n\n%s", error.what(), Options::Help().c_str());
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
