#include "framework/time/ServerTimeController.h"

#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "engine/system/Device.h"
#include "engine/text/Format.h"
#include "framework/core/Messages.h"
#include "framework/time/NetworkTime.h"

namespace dawn {

int TimeFetchResult::SecondsTaken() const { return RoundToInt((localFinish - localStart).TotalSeconds()); }

DateTime ServerTimeController::Now() {
    auto* registered = ServicesRegistry::Get<ServerTimeController>();
    if (!registered) throw InvalidOperation("nobody knows the time yet");
    return registered->ApproximateServerTime();
}

TimeSpan ServerTimeController::TimeSinceLoginTimestamp() const {
    const double now = RealTime::Now();
    if (now >= loginTimestampUpdateTime) return TimeSpan::FromSeconds(now - loginTimestampUpdateTime);
    LogError(Format("Time: unscaled: {0}, LoginUpdate: {1}", now, loginTimestampUpdateTime));
    return {};
}

TimeSpan ServerTimeController::TimeTillMidnight() const {
    const DateTime now = ApproximateServerTime();
    return now.Date() + TimeSpan::FromDays(1) - now;
}

void ServerTimeController::SetTime(DateTime utc) {
    loginTimestamp = utc;
    loginTimestampUpdateTime = RealTime::Now();
    lastUpdateSuccess = true;
}

void ServerTimeController::PretendItIs(DateTime moment, const std::function<void()>& call) {
    pretended = moment;
    Guarded("a moment of the past", call);
    pretended.reset();
}

void ServerTimeController::NotBefore(DateTime known) {
    if (fetchResult.syncSource == TimeSyncSource::Local && ApproximateServerTime() < known) SetTime(known);
}

Task<> ServerTimeController::Fetch() {
    const DateTime known = ApproximateServerTime();
    lastUpdateSuccess = false;
    fetchResult = {.localStart = Device::Get().LocalTime()};
    fetchResult.httpTimeResponse = co_await HTTPTime::GetNetworkTime();
    DateTime fetched = fetchResult.httpTimeResponse.dateTime;
    if (fetched == DateTime()) {
        fetchResult.syncSource = TimeSyncSource::NTP;
        fetched = co_await NTPTime::GetNetworkTime();
    }
    if (fetched == DateTime() && localSource) {
        fetchResult.syncSource = TimeSyncSource::Local;
        fetched = localSource();
    }
    fetchResult.localFinish = Device::Get().LocalTime();
    if (fetched != DateTime()) SetTime(fetched);
    NotBefore(known);
}

void ServerTimeController::AddCheatTimeShift(TimeSpan shift) {
    cheatTotalShift += shift;
    Device::Get().settings.Set("ShiftLastSeen", static_cast<float>(cheatTotalShift.TotalHours()));
}

// ---- steps ----

namespace {

ServerTimeController& Registered() { return *ServicesRegistry::Get<ServerTimeController>(); }
Task<> FetchTime() { return Registered().Fetch(); }

struct EnsureServerTimeReceivedState : InstantState {
    void Enter(IStackStateMachine& machine) override {
        if (Registered().LastUpdateSuccess()) return machine.StateCompleted(*this);
        Message::Publish(NoInternetMessage{machine.shared_from_this(),
                                           {FetchTime, std::make_shared<EnsureServerTimeReceivedState>()}});
    }
};

}  // namespace

StackState ServerTimeController::UpdateServerTimeIfRequired() {
    return [] {
        auto& controller = Registered();
        // The first load comes right after start-up.
        const bool isFirstLoad = ++controller.serverTimeTotalRequests == 2;
        if (isFirstLoad && controller.lastUpdateSuccess) return Task<>::From();
        return controller.ahead ? *std::exchange(controller.ahead, {}) : controller.Fetch();
    };
}

StackState ServerTimeController::EnsureServerTimeReceived() {
    return std::make_shared<EnsureServerTimeReceivedState>();
}

}  // namespace dawn
