/*
 * Sets up what a game runs on and moves its time. With isReal the machine's clock and network are
 * used; otherwise time is clock.now, which Pass moves frame by frame, and web requests are
 * answered from here. Members are made in the order of their declaration, so the clock is set
 * before the others start, and both network objects exist before outside gets their pointers.
 */
#include "engine/host/Host.h"

#include <filesystem>
#include <thread>

#include "engine/base/Errors.h"
#include "engine/content/Assets.h"
#include "engine/net/HttpClient.h"
#include "engine/net/HttpDate.h"
#include "engine/random/Random.h"
#include "engine/tasks/Task.h"
#include "engine/workers/Workers.h"

namespace dawn {

namespace {

// An absolute folder skips the search upwards. Errors count as not found, and the path as seen
// from the working directory is tried last.
std::string FindContent(const std::filesystem::path& folder) {
    std::error_code ignored;
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path();
    for (std::filesystem::path place = program; !folder.is_absolute(); place = place.parent_path()) {
        if (std::filesystem::is_directory(place / folder, ignored)) {
            // The short name where that means the same: mistakes in content are told with it.
            return std::filesystem::equivalent(place / folder, folder, ignored) ? folder : place / folder;
        }
        if (place == place.parent_path()) break;
    }
    if (std::filesystem::is_directory(folder, ignored)) return folder;
    throw Error("The game's content is missing: there is no folder \"" + folder.string() + "\" beside " +
                program.string() + "/dawn or above it.");
}

}  // namespace

Host::Clock::Clock(bool isReal) {
    if (!isReal) RealTime::SetSource([this] { return now; });
}
// The source reads this object's now, so it must be replaced before the clock is gone.
Host::Clock::~Clock() { RealTime::UseDeviceClock(); }

Host::Host(const Options& options)
    : clock(options.isReal),
      device(options.dataFolder),
      http(options.isReal ? std::make_unique<HttpClient>() : nullptr),
      datagrams(options.isReal ? std::make_unique<NetDatagrams>() : nullptr),
      outside(options.dataFolder + "/services", http.get(), datagrams.get()) {
    if (options.seed) Random::SetSeed(*options.seed);
    if (options.isReal) {
        device.FollowSystem();
        outside.AnswerAtOnce();
    } else {
        // start is read once, before the function is replaced, so the date goes on from there with
        // clock.now.
        device.utcTime = [this, start = device.utcTime()] { return start + TimeSpan::FromSeconds(clock.now); };
        outside.http.Serve("https://", [this](const HttpRequest&) {
            return Timed{HttpResponse{.headers = {{"Date", ToHttpDate(device.utcTime())}}}};
        });
    }
    if (!options.contentFolder.empty()) Assets::Get().AddFolder(FindContent(options.contentFolder));
}

// Done here, while all members are still alive.
Host::~Host() { DropAllThatWait(); }

void Host::Pass(double seconds, double ofFrame) {
    // Pass(1, 0.3) gives frames of 0.3, 0.3, 0.3 and 0.1. The bound keeps a rounding rest from
    // becoming a frame of its own, and ofFrame must be above zero for the loop to end.
    for (; seconds > 1e-9; seconds -= ofFrame) {
        const double step = std::min(seconds, ofFrame);
        clock.now += step;
        frame.Run(step);
    }
}

void Host::Rest(std::chrono::steady_clock::time_point until) {
    constexpr std::chrono::milliseconds Longest{5};  // of what is read at once
    // No work begins within 5 milliseconds of the end, so one read of that length is still done in
    // time.
    const auto hasTime = [=] { return std::chrono::steady_clock::now() + Longest < until; };
    while (hasTime() && Assets::Get().LoadNext()) {}
    if (frame.Number() % 30 == 0 && hasTime()) KeepMemoryReady();
    std::this_thread::sleep_until(until);
}

}  // namespace dawn
