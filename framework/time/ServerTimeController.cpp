/*
 * Keeps the game's idea of the present time, anchored to a moment of real time by SetTime. Fetch
 * asks web sites and time servers together and, where a local source exists, falls back to it when
 * they fail or take too long. An answer that comes too late is kept as a correction until the next
 * UpdateServerTimeIfRequired applies it. In a sequence that step belongs before
 * EnsureServerTimeReceived, which checks whether a time was set. Time skipped by cheats is part of
 * the anchor, so it is taken off wherever a running time goes back into SetTime.
 */
#include "framework/time/ServerTimeController.h"

#include <algorithm>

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
    // Real time before the anchor is logged and counts as no time passed, so callers don't get a
    // negative span.
    if (now >= loginTimestampUpdateTime) return TimeSpan::FromSeconds(now - loginTimestampUpdateTime);
    LogError(Format("Time: unscaled: {0}, LoginUpdate: {1}", now, loginTimestampUpdateTime));
    return {};
}

TimeSpan ServerTimeController::TimeTillMidnight() const {
    const DateTime now = ApproximateServerTime();
    // At midnight exactly this is a whole day, not zero.
    return now.Date() + TimeSpan::FromDays(1) - now;
}

void ServerTimeController::SetTime(DateTime utc) {
    // Expects a time without the skipped part. It also clears movedOn, so whoever needs that has
    // to read it first.
    loginTimestamp = utc + skipped;
    loginTimestampUpdateTime = RealTime::Now();
    lastUpdateSuccess = true;
    movedOn = {};
}

void ServerTimeController::PretendItIs(DateTime moment, const std::function<void()>& call) {
    // Calls must not be nested: the inner one clears the moment, and the rest of the outer call
    // would see the present again.
    pretended = moment;
    Guarded("a moment of the past", call);
    pretended.reset();
}

void ServerTimeController::NotBefore(DateTime known) {
    const TimeSpan behind = known - ApproximateServerTime();
    if (fetchResult.syncSource != TimeSyncSource::Local || behind <= TimeSpan()) return;
    // So far behind, it is more likely right at last. Otherwise no absence would count until it has caught up.
    if (behind > TimeSpan::FromDays(1)) return;
    // Saved because SetTime clears it. If the clock says 9:30 and 10:00 is known, it is set to
    // 10:00 and movedOn grows by 30 minutes, which SetCheatTimeShift takes into account later.
    const TimeSpan before = movedOn;
    SetTime(known - skipped);
    movedOn = before + behind;
}

namespace {

Task<PublicTime> AskPublicSources() {
    const Task<HttpTimeResponse> web = HTTPTime::GetNetworkTime();
    const Task<DateTime> servers = NTPTime::GetNetworkTime();
    const auto hasWeb = [web] { return web.IsDone() && web.Result().IsSuccess(); };
    const auto hasServer = [servers] { return servers.IsDone() && servers.Result() != DateTime(); };
    // Ends with the first usable time from either side, or when both are over without one. If both
    // have one by then, the web's is taken.
    co_await Until([=] { return hasWeb() || hasServer() || (web.IsDone() && servers.IsDone()); });
    if (hasWeb()) co_return PublicTime{TimeSyncSource::HTTP, web.Result(), web.Result().dateTime};
    // The source is NTP even when nobody answered; Fetch sees that from the empty time.
    co_return PublicTime{TimeSyncSource::NTP, web.IsDone() ? web.Result() : HTTPTime::NoAnswer(),
                         hasServer() ? servers.Result() : DateTime()};
}

}  // namespace

Task<> ServerTimeController::Fetch() {
    const DateTime known = ApproximateServerTime();
    // Stays false if no branch below sets a time, and EnsureServerTimeReceived then reports the
    // missing connection.
    lastUpdateSuccess = false;
    fetchResult = {.localStart = Device::Get().LocalTime()};
    const Task<PublicTime> answer = AskPublicSources();
    // Patience limits the waiting only where a local source can step in; without one, the answer
    // is awaited to its end.
    if (localSource) (void)co_await WithinSeconds(answer, patience);
    else (void)co_await answer;
    const PublicTime heard =
        answer.IsDone() ? answer.Result() : PublicTime{TimeSyncSource::Local, HTTPTime::NoAnswer()};
    fetchResult.syncSource = heard.source;
    fetchResult.httpTimeResponse = heard.web;
    fetchResult.localFinish = Device::Get().LocalTime();
    if (heard.time != DateTime()) {
        isPublic = true;
        correction.reset();
        SetTime(heard.time);
    } else if (localSource) {
        fetchResult.syncSource = TimeSyncSource::Local;
        if (correction) Correct();
        else SetTime(isPublic ? ApproximateServerTime() - skipped : localSource());
        // Keeps the fallback from setting the clock back behind where it stood when this call
        // began, within the one day that NotBefore allows.
        NotBefore(known);
        if (!answer.IsDone()) (void)CorrectLater(answer);
    }
}

Task<> ServerTimeController::CorrectLater(Task<PublicTime> answer) {
    const DateTime time = (co_await answer).time;
    // A public time that was set in the meantime makes this late answer needless.
    if (time == DateTime() || fetchResult.syncSource != TimeSyncSource::Local) co_return;
    // Only the difference is kept, so the time doesn't jump during play. With an answer of 12:00,
    // 2 hours skipped and a clock at 13:30, it is +30 minutes.
    correction = time + skipped - ApproximateServerTime();
}

void ServerTimeController::Correct() {
    isPublic = true;
    // The exchange empties the correction, so it is applied once. One has to be there when this is
    // called.
    SetTime(ApproximateServerTime() + *std::exchange(correction, {}) - skipped);
}

void ServerTimeController::SetCheatTimeShift(TimeSpan shift) {
    // The shift is the new total, not an addition; `more` is what it adds to the old one.
    const TimeSpan more = shift - std::exchange(skipped, shift);
    // A save is known by its time before it tells how much of that was skipped.
    const TimeSpan counted = std::clamp(std::exchange(movedOn, {}), TimeSpan(), std::max(more, TimeSpan()));
    loginTimestamp += more - counted;
    // The skipped time grew by `more`, but the clock only by `more - counted`, so the difference
    // between them grows by `counted`.
    if (correction) *correction += counted;
    Device::Get().settings.Set("ShiftLastSeen", static_cast<float>(skipped.TotalHours()));
}

// ---- steps ----

namespace {

ServerTimeController& Registered() { return *ServicesRegistry::Get<ServerTimeController>(); }
Task<> FetchTime() { return Registered().Fetch(); }

struct EnsureServerTimeReceivedState : InstantState {
    void Enter(IStackStateMachine& machine) override {
        if (Registered().LastUpdateSuccess()) return machine.StateCompleted(*this);
        // The step isn't completed here. The message carries the sequence and the steps for
        // another try: fetch, then check again.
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
        // Comes before Fetch, which then takes the corrected time as the one not to fall behind.
        if (controller.correction) controller.Correct();
        if (isFirstLoad && controller.lastUpdateSuccess) return Task<>::From();
        // A fetch already kept in `ahead` is used instead of a new one, and only once.
        return controller.ahead ? *std::exchange(controller.ahead, {}) : controller.Fetch();
    };
}

StackState ServerTimeController::EnsureServerTimeReceived() {
    return std::make_shared<EnsureServerTimeReceivedState>();
}

}  // namespace dawn
