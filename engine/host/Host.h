#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "engine/frame/Application.h"
#include "engine/frame/Frame.h"
#include "engine/scene/World.h"
#include "engine/services/StandIns.h"
#include "engine/system/Device.h"

namespace dawn {

// Everything that a running game stands on, made in order and gone in the reverse one. The window, the unseen run and
// tests use it alike.
//
//     Host host({.dataFolder = folder});
//     App::Initialize();
//     host.Pass(10 * 60);
class Host {
public:
    struct Options {
        std::string dataFolder;
        // Looked for beside the program and in the folders above it, from wherever it is started.
        std::string contentFolder = "content";
        // Uses the machine's own clock, language and network. Otherwise time passes only by the calls below, nothing
        // leaves the program, and every run is the same.
        bool isReal = false;
        // All that is left to chance follows from this number, where there is one.
        std::optional<uint64_t> seed;
    };
    explicit Host(const Options& options);
    Host(const Host&) = delete;
    ~Host();

    // Plays for that many seconds. The last frame may be shorter.
    void Pass(double seconds, double ofFrame = 1.0 / 60);
    // Waits until a frame that is seen is over. Content that will be needed some time is read meanwhile, so that no
    // frame has to wait for it later.
    void Rest(std::chrono::steady_clock::time_point until);
    // The machine sleeps: time goes by without frames.
    void Sleep(double seconds) { clock.now += seconds; }

private:
    struct Clock {
        explicit Clock(bool isReal);
        ~Clock();
        double now = 0;
    } clock;

public:
    Device device;
    Frame frame;

private:
    std::unique_ptr<IHttpClient> http;
    std::unique_ptr<IDatagrams> datagrams;

public:
    StandIns outside;
    World world;
};

}  // namespace dawn
