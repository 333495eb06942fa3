#include "engine/host/Host.h"

#include "engine/content/Assets.h"
#include "engine/net/HttpClient.h"
#include "engine/net/HttpDate.h"
#include "engine/random/Random.h"

namespace dawn {

Host::Clock::Clock(bool isReal) {
    if (!isReal) RealTime::SetSource([this] { return now; });
}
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
        device.utcTime = [this, start = device.utcTime()] { return start + TimeSpan::FromSeconds(clock.now); };
        outside.http.Serve("https://", [this](const HttpRequest&) {
            return Timed{HttpResponse{.headers = {{"Date", ToHttpDate(device.utcTime())}}}};
        });
    }
    if (!options.contentFolder.empty()) Assets::Get().AddFolder(options.contentFolder);
}

void Host::Pass(double seconds, double ofFrame) {
    for (; seconds > 1e-9; seconds -= ofFrame) {
        const double step = std::min(seconds, ofFrame);
        clock.now += step;
        frame.Run(step);
    }
}

}  // namespace dawn
