/*
 * Runs the controller against simulated web sites, time servers and clocks. A test sets up which
 * sources answer, starts a fetch and lets frames pass, since answers arrive only while frames run;
 * then it looks at the time, its source or a pending correction. The later tests go through the
 * loading steps, the local clock as a fallback, skipped time and a clock in a scene.
 */
#include "framework/time/ServerTimeController.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/frame/Frame.h"
#include "engine/random/Random.h"
#include "engine/scene/World.h"
#include "engine/services/StandIns.h"
#include "engine/system/Device.h"
#include "engine/system/Encoding.h"
#include "framework/core/Messages.h"
#include "framework/time/NetworkTime.h"

namespace dawn {
namespace {

const NetAddress timeAddress = {10, 0, 0, 1};

struct ServerTimeTest : testing::Test {
    ServerTimeTest() {
        RealTime::SetSource([this] { return realTime; });
        ServicesRegistry::Register(life, serverTime);
        ServicesRegistry::Register(life, messages);
        messages.Receive<NoInternetMessage>().Subscribe(life, [this](auto& message) { noInternet = message; });
    }
    ~ServerTimeTest() {
        // The time source set in the constructor points into this fixture, so it must not outlive
        // it.
        RealTime::UseDeviceClock();
        std::filesystem::remove_all(folder);
    }

    // Servers answer every web site and every time server alike.
    void ServeWeb(std::string date, double after = 0) {
        // Each question is counted, which shows whether a load fetched at all. With `after` the
        // answer comes that many seconds late.
        outside.http.Serve("https://", [this, date, after](const HttpRequest&) {
            ++webQuestions;
            return Timed{HttpResponse{.headers = {{"Date", date}}}, after};
        });
    }
    // Answers for all the hosts that the client knows, with the time in bytes 40 to 47 of the
    // reply: first the whole seconds, then the fraction, each with its highest byte first. A
    // `size` below 48 cuts off the end.
    void ServeNtp(uint32_t seconds, uint32_t fraction = 0, size_t size = 48) {
        for (const std::string& host : NTPTime::ntpServer) {
            outside.datagrams.Serve(host, {timeAddress}, [=](const NetAddress&, const Datagram& question) {
                EXPECT_EQ(question.size(), 48u);
                EXPECT_EQ(question[0], 0x1B);
                Datagram reply(48);
                for (int i = 0; i < 4; ++i) {
                    reply[40 + i] = static_cast<uint8_t>(seconds >> (24 - 8 * i));
                    reply[44 + i] = static_cast<uint8_t>(fraction >> (24 - 8 * i));
                }
                reply.resize(size);
                return Timed{reply};
            });
        }
    }
    void Pass(double seconds) {
        // Real time and frames move on together in steps of a tenth. The steps don't add up
        // exactly, so this may run one step too many: ten of them come to just under 1, and
        // Pass(1) takes eleven. Where a test needs an exact time, it moves `realTime` itself.
        for (double passed = 0; passed < seconds; passed += 0.1) {
            realTime += 0.1;
            frame.Run(0.1);
        }
    }
    bool Fetch() {
        (void)serverTime.Fetch();
        // The task is not kept, so the outcome is read from the controller once 30 seconds have
        // gone by.
        Pass(30);
        return serverTime.LastUpdateSuccess();
    }

    // The process number keeps test programs that run side by side out of each other's folders.
    std::string folder = std::filesystem::temp_directory_path() / ("time" + std::to_string(getpid()));
    double realTime = 100;
    Device device{folder};
    Frame frame;
    StandIns outside{folder};
    Lifetime life;
    MessageService messages;
    ServerTimeController serverTime;
    std::optional<NoInternetMessage> noInternet;
    int webQuestions = 0;
};

TEST_F(ServerTimeTest, GoesOnFromWhatAWebSiteSays) {
    ServeWeb("Fri, 07 Mar 2025 23:59:00 GMT");
    ASSERT_TRUE(Fetch());
    EXPECT_EQ(serverTime.FetchResult().syncSource, TimeSyncSource::HTTP);
    // Time went on during Fetch, so the clock is set anew to make the sums exact: 30 seconds after
    // 23:59:00 it is 23:59:30, with 30 left until midnight.
    serverTime.SetTime(DateTime(2025, 3, 7, 23, 59, 0));
    realTime += 30;
    EXPECT_EQ(serverTime.ApproximateServerTime(), DateTime(2025, 3, 7, 23, 59, 30));
    EXPECT_EQ(serverTime.TimeTillMidnight(), TimeSpan::FromSeconds(30));
}

TEST_F(ServerTimeTest, WebSitesMustTellADate) {
    struct Case {
        const char* date;
        DateTime time;
        const char* error;
    };
    // Only the first is a time. The others leave the default DateTime and say why: 31 February has
    // the right form but is not in the calendar, and a zone other than GMT is not accepted.
    const Case cases[] = {
        {"Sun, 06 Nov 1994 08:49:37 GMT", DateTime(1994, 11, 6, 8, 49, 37), ""},
        {"", {}, "Date header not found in the response."},
        {"yesterday", {}, "Failed to parse server timestamp."},
        {"Sun, 31 Feb 2025 08:49:37 GMT", {}, "Failed to parse server timestamp."},
        {"Sun, 06 Nov 1994 08:49:37 PST", {}, "Failed to parse server timestamp."},
    };
    for (const Case& c : cases) {
        ServeWeb(c.date);
        auto answer = HTTPTime::GetNetworkTime("https://site/");
        Pass(1);
        EXPECT_EQ(answer.Result().dateTime, c.time) << c.date;
        EXPECT_EQ(answer.Result().error, c.error);
    }
}

TEST_F(ServerTimeTest, TimeServersAreAskedWhereNoWebSiteAnswersAndTheOneThatDidIsRemembered) {
    // No web site is served here. NTP counts seconds from 1900, and this many lead to the start of
    // 2024; the fraction is in parts of 2 to the power of 32, so 1 << 31 is half a second.
    ServeNtp(3'913'056'000, 1u << 31);
    ASSERT_TRUE(Fetch());
    EXPECT_EQ(serverTime.FetchResult().syncSource, TimeSyncSource::NTP);
    EXPECT_EQ(serverTime.FetchResult().httpTimeResponse.server, "any");
    // The address is stored as its four bytes in Base64. The length has to be given, because the
    // string would otherwise end at its first zero byte; the newline is byte 10.
    EXPECT_EQ(device.settings.Get("timeServer", ""), Base64Encode(std::string("\n\0\0\1", 4)));

    auto time = NTPTime::GetTimeFromAddress(timeAddress);
    Pass(1);
    EXPECT_EQ(time.Result(), DateTime(2024, 1, 1) + TimeSpan::FromSeconds(0.5));
}

TEST_F(ServerTimeTest, AnEmptyOrShortReplyIsNoTime) {
    serverTime.SetTime(DateTime(2025, 3, 7));
    // The first reply is long enough but holds zero seconds. The second has good seconds in bytes
    // 40 to 43 and stops where the fraction should begin. Neither may replace the time set above.
    for (auto [seconds, size] : {std::pair(0u, size_t{48}), std::pair(3'913'056'000u, size_t{44})}) {
        ServeNtp(seconds, 0, size);
        EXPECT_FALSE(Fetch());
        EXPECT_EQ(serverTime.ApproximateServerTime().Year(), 2025) << "the last known time goes on";
    }
}

TEST_F(ServerTimeTest, WithoutAnyTimeTheSequenceWaitsForThePlayerToTryAgain) {
    auto load = [] {
        return SequenceSSM::CreateAndRun(
            {ServerTimeController::UpdateServerTimeIfRequired(), ServerTimeController::EnsureServerTimeReceived()});
    };
    auto startUp = load();
    Pass(30);
    ASSERT_TRUE(noInternet);
    EXPECT_FALSE(startUp->IsFinished());

    ServeWeb("Fri, 07 Mar 2025 12:00:00 GMT");
    // The message brings along the machine that is waiting and the steps to run again. With a web
    // site answering now, they get through.
    noInternet->loadingStateMachine->ReplaceStates(noInternet->retryStates);
    Pass(1);
    EXPECT_TRUE(startUp->IsCompleted());

    // The first round lives on the fetch that the retry has just made and asks nobody; the second
    // has to ask again. The count starts from zero in each.
    for (bool isAsked : {false, true}) {
        webQuestions = 0;
        auto nextLoad = load();
        Pass(1);
        EXPECT_TRUE(nextLoad->IsCompleted());
        EXPECT_EQ(webQuestions > 0, isAsked) << "only the load right after start-up does without a fetch";
    }
}

TEST_F(ServerTimeTest, TheProgramMayOfferATimeWhereThereIsNoNetwork) {
    // With no source served, the fetch still counts as a success, because the program's own clock
    // steps in.
    serverTime.localSource = [] { return DateTime(2025, 3, 7); };
    ASSERT_TRUE(Fetch());
    EXPECT_EQ(serverTime.FetchResult().syncSource, TimeSyncSource::Local);
}

TEST_F(ServerTimeTest, NobodyWaitsLongForANetworkThatAnswersLate) {
    serverTime.localSource = [] { return DateTime(2025, 3, 7, 9, 0, 0); };
    ServeWeb("Fri, 07 Mar 2025 12:00:00 GMT", 5);
    const Task<> fetch = serverTime.Fetch();
    // Patience ends after 2 seconds and the web site answers after 5, so at this point the fetch
    // is done with the local 9:00 and there is nothing to correct yet.
    Pass(2.3);
    ASSERT_TRUE(fetch.IsDone());
    EXPECT_EQ(serverTime.ApproximateServerTime().Hour(), 9);
    EXPECT_FALSE(serverTime.Correction());
    Pass(3);
    // The late answer is only noted. The clock goes on from 9:00 until Correct moves it to 12:00.
    ASSERT_TRUE(serverTime.Correction());
    serverTime.Correct();
    EXPECT_EQ(serverTime.ApproximateServerTime().Hour(), 12);

    (void)serverTime.Fetch();
    Pass(2.3);
    EXPECT_EQ(serverTime.ApproximateServerTime().Hour(), 12) << "what was heard once is better than the device's clock";
}

TEST_F(ServerTimeTest, WhatDevelopersSkipIsOverWhoeverTellsTheTime) {
    serverTime.SetTime(DateTime(2025, 3, 7));
    // The shift is a total and not a step: 2 hours and then 4 make 4, not 6. It also stays on top
    // of a newly set time until it is taken back.
    for (int hours : {2, 4}) serverTime.SetCheatTimeShift(TimeSpan::FromHours(hours));
    EXPECT_EQ(serverTime.ApproximateServerTime(), DateTime(2025, 3, 7, 4));
    serverTime.SetTime(DateTime(2025, 3, 8));
    EXPECT_EQ(serverTime.ApproximateServerTime(), DateTime(2025, 3, 8, 4));
    serverTime.SetCheatTimeShift({});
    EXPECT_EQ(serverTime.ApproximateServerTime(), DateTime(2025, 3, 8)) << "another game";
}

// The save's time is known first, and what was skipped in it only after loading.
TEST_F(ServerTimeTest, WhatWasSkippedCountsOnceAfterARestartWithoutNetwork) {
    // The device says 0:00, or 0:10 in the second round, while the save knows of 0:30, of which 30
    // minutes were skipped. NotBefore moves the clock on, and the shift told afterwards must not
    // be added in full, or the first round would end at 1:00. Expected are 0:30 and 0:40.
    const DateTime device(2025, 3, 7), half = device + TimeSpan::FromMinutes(30);
    for (const TimeSpan away : {TimeSpan(), TimeSpan::FromMinutes(10)}) {
        ServerTimeController restarted;
        restarted.localSource = [now = device + away] { return now; };
        const Task<> fetch = restarted.Fetch();
        Pass(ServerTimeController::patience + 1);
        ASSERT_TRUE(fetch.IsDone());
        restarted.NotBefore(half);
        restarted.SetCheatTimeShift(TimeSpan::FromMinutes(30));
        // The tolerance covers the seconds that pass while the fetch waits.
        EXPECT_NEAR((restarted.ApproximateServerTime() - half - away).TotalSeconds(), 0, 5);
        const DateTime before = restarted.ApproximateServerTime();
        restarted.SetCheatTimeShift(TimeSpan::FromMinutes(40));
        // No time passes between the two readings, so the step from 30 to 40 minutes shows up as
        // exactly 10.
        EXPECT_EQ(restarted.ApproximateServerTime() - before, TimeSpan::FromMinutes(10)) << "skipped in this game";
    }
}

TEST_F(ServerTimeTest, AClockInASceneFallsBackToTheDevice) {
    World world;
    auto& clock = SceneObject::Create("clock").Add<NTPDate>();
    EXPECT_FALSE(clock.IsTimeInitialized());
    Pass(30);
    EXPECT_TRUE(clock.IsTimeInitialized());
    // Only the days are compared, since seconds go by while the clock waits for an answer.
    EXPECT_EQ(clock.Date().Date(), device.utcTime().Date());
    ServeNtp(3'913'056'000);
    // Makes the clock ask again, this time with a server that answers.
    clock.Reset();
    Pass(1);
    EXPECT_EQ(clock.Date().Date(), DateTime(2024, 1, 1));
}

}  // namespace
}  // namespace dawn
