#include "engine/services/StandIns.h"

#include <utility>

namespace dawn {

namespace {
// Null while no StandIns exists, and then Get throws.
Outside* current = nullptr;
}

Outside& Outside::Get() {
    if (!current) throw InvalidOperation("there is no outside world");
    return *current;
}

StandIns::StandIns(const std::string& folder, IHttpClient* network, IDatagrams* others)
    : http(network),
      datagrams(others),
      store(folder + "/store.json"),
      gameServices(folder + "/cloud"),
      previous(std::exchange(current, &outside)) {}

StandIns::~StandIns() { current = previous; }

void StandIns::AnswerAtOnce() {
    constexpr double nextFrame = 0;
    update.asking.Always(StoreUpdateInfo{}, nextFrame);
    ads.initializing.Always({.countryCode = "US", .consentRegion = 2}, nextFrame);
    for (AnalyticsStandIn* service : {&firstAnalytics, &secondAnalytics}) service->starting.Always(true, nextFrame);
    online.initializing.Always(true, nextFrame);
    gameServices.signingIn.Always(true, nextFrame);
}

}  // namespace dawn
