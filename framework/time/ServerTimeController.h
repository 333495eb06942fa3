#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/system/DateTime.h"
#include "engine/tasks/Task.h"
#include "framework/core/SequenceSSM.h"

namespace dawn {

#define TIME_SYNC_SOURCES(X) X(HTTP, 0) X(NTP, 1) X(Local, 2) X(NetworkException, 3)
NAMED_ENUM(TimeSyncSource, int32_t, TIME_SYNC_SOURCES)

// What a web site said of the time.
struct HttpTimeResponse {
    DateTime dateTime;   // UTC
    std::string server;  // "any" for all of them
    std::string error;

    bool IsSuccess() const { return dateTime != DateTime(); }
};

// How the last fetch went.
struct TimeFetchResult {
    TimeSyncSource syncSource = TimeSyncSource::HTTP;  // the last one asked
    HttpTimeResponse httpTimeResponse;
    DateTime localStart, localFinish;  // by the device's clock

    int SecondsTaken() const;
};

// What any public source said.
struct PublicTime {
    TimeSyncSource source = TimeSyncSource::HTTP;
    HttpTimeResponse web;
    DateTime time;  // DateTime() where none answered
};

// The game's notion of now, in UTC: what public sources said at the last fetch, and the real time since. Players can
// set the clocks of their devices, so the game goes by those only until a public source has answered.
class ServerTimeController {
public:
    // The time that the registered controller tells.
    static DateTime Now();

    DateTime ApproximateServerTime() const {
        return pretended ? *pretended : loginTimestamp + TimeSinceLoginTimestamp();
    }
    TimeSpan TimeSinceLoginTimestamp() const;
    TimeSpan TimeTillMidnight() const;

    // Asks web sites and time servers, all at once. The last known time goes on where nobody answers.
    Task<> Fetch();
    // Fetches the time while the program still gets ready for the first of the steps below.
    void FetchAhead() { ahead = Fetch(); }
    bool LastUpdateSuccess() const { return lastUpdateSuccess; }
    const TimeFetchResult& FetchResult() const { return fetchResult; }
    void SetTime(DateTime utc);
    // Lets it be that moment for the length of the call: what the machine slept through is saved as it was before.
    void PretendItIs(DateTime moment, const std::function<void()>& call);

    // What to go by when no public source has answered within this many seconds, for those who play without a network.
    // There is none unless the program sets one.
    std::function<DateTime()> localSource;
    static constexpr double patience = 2;
    // Players may set that clock back, but the time never goes behind what was known before.
    void NotBefore(DateTime known);
    // How far that clock is behind, once a public source has answered all the same. Whoever runs the game corrects the
    // time when nothing is lost by it.
    std::optional<TimeSpan> Correction() const { return correction; }
    void Correct();

    // How far developers have moved the game on in all. It is that much later for everything, whoever tells the time.
    void SetCheatTimeShift(TimeSpan shift);

    // ---- two steps of start-up and of every load, one after the other ----

    // Fetches, unless that was done just before.
    static StackState UpdateServerTimeIfRequired();
    // Goes on once there is a time. Where there is none, the player can try again.
    static StackState EnsureServerTimeReceived();

private:
    Task<> CorrectLater(Task<PublicTime> answer);

    DateTime loginTimestamp;              // what the last fetch gave...
    double loginTimestampUpdateTime = 0;  // ...and the real time then
    int serverTimeTotalRequests = 0;
    bool lastUpdateSuccess = false;
    TimeFetchResult fetchResult;
    TimeSpan skipped;
    TimeSpan movedOn;  // by NotBefore, until the game that is loaded has told what was skipped
    std::optional<DateTime> pretended;
    std::optional<TimeSpan> correction;
    bool isPublic = false;  // some public source has answered in this run
    std::optional<Task<>> ahead;
};

}  // namespace dawn
