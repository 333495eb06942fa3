/*
 * Plays the roguelite event over and over in one host and prints a row for each run. PlayRuns
 * starts the game and counts logged errors, and Play brings the player to the right city, waits
 * until a run can begin, then alternates ten minutes of play with twenty of absence until the
 * count of completed events goes up. Run() is asked anew at each use instead of being kept, since
 * the controller may be another one after an absence.
 */
#include "player/course/Runs.h"

#include <cstdio>

#include "engine/base/Log.h"
#include "engine/host/Host.h"
#include "framework/session/IGameCycle.h"
#include "game/app/App.h"
#include "game/events/EventMessages.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Module.h"
#include "game/quests/QuestsController.h"
#include "game/roguelite/RogueliteEvent.h"
#include "player/course/Visitor.h"

namespace dawn {

namespace {

constexpr int Runs = 20;
constexpr double Visit = 10 * Minute, Away = 20 * Minute;

// The game loads itself anew after a long absence.
RogueliteEventController& Run() { return *RogueliteEventController::Get(); }

void Pass(Host& host, double seconds) { host.Pass(seconds, FrameTime); }
void StayAway(Host& host, double seconds) {
    // Saved first, for a game that loads itself anew after the sleep goes on from what was saved.
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    host.Sleep(seconds);
}

// Takes him to the first city that knows of the sea, with all that it takes.
void Settle(Host& host) {
    const int city = Run().Settings().minCenterLevel;
    VirodaMode::Get()->CheatLoadCenter(city);
    Pass(host, 20);
    if (ModuleController* module = ICenter::Current()->FindModule(Run().Settings().requiredBuiltModule))
        module->SetLevel(1);
}

// A scheduled event is slept through, with one second more so that its start is past, and the
// minute after it lets the status change. With another status only the minute passes. After 21
// vain rounds it gives up.
bool WaitForLowWater(Host& host) {
    for (int tries = 0; Run().Status() != EventStatus::ReadyToStart && Run().Status() != EventStatus::Active; ++tries) {
        if (tries > 20) return false;
        if (Run().Status() == EventStatus::Scheduled) StayAway(host, Run().TimeLeft().TotalSeconds() + 1);
        Pass(host, Minute);
    }
    return true;
}

struct Outcome {
    BigNumber income;
    int milestones = 0, quests = 0;
    // A long, since std::max below needs the same type as the result of count_if.
    long buildings = 0;

    // Keeps the highest values seen, so a later look at lower ones takes nothing away.
    void Look() {
        income = std::max(income, Run().EventProgress().Get());
        buildings = std::max(buildings, std::ranges::count_if(ICenter::Current()->Modules(),
                                                              [](const auto* module) { return module->IsBuilt(); }));
        quests = std::max(quests, QuestsController::Current()->Quests().Claimed());
    }
};

void PrintRow(int number, const Outcome& outcome) {
    const auto& technologies = Run().TechnologyController();
    std::printf("%4d %11d %7d/%-3d %9s/m %10ld %7d %7d %5d\n", number, Run().CurrentDifficultyIndex() + 1,
                outcome.milestones, Run().CurrentDifficulty().milestonesCountForCompletion,
                outcome.income.ToString().c_str(), outcome.buildings, outcome.quests,
                technologies.TotalTechnologyPoints().Get(), technologies.TechnologyTier().Get());
    // Shows the row at once, while the next run is still being played.
    std::fflush(stdout);
}

bool Play(Host& host) {
    std::puts(" run  difficulty  milestones      income  buildings  quests  learnt  tier");
    Settle(host);
    for (int number = 1; number <= Runs; ++number) {
        if (!WaitForLowWater(host)) return std::puts("The player is stuck."), false;
        Outcome outcome;
        // Declared after `outcome`, so it goes first and no message can reach an outcome that is
        // gone.
        Lifetime watching;
        Message::Receive<EventMilestoneReachedMessage>().Subscribe(
            watching,
            [&outcome](const EventMilestoneReachedMessage& message) { outcome.milestones = message.milestone; });
        const int before = Run().EventsCompleted();
        for (int visits = 0; Run().EventsCompleted() == before; ++visits) {
            if (visits > 20) return std::puts("The run does not end."), false;
            // Steps of ten seconds, sixty at most in a visit, so that the end of a run is noticed
            // soon.
            for (double played = 0; played < Visit && Run().EventsCompleted() == before; played += 10) {
                Pass(host, 10);
                // Buildings and quests are read from the current city, so only looks from within
                // the event may count.
                if (Run().Status() == EventStatus::Active && Game::IsIn<EventsMode>()) outcome.Look();
            }
            // When the run has just ended there is no absence here; the wait for the next one
            // takes care of the time.
            if (Run().Status() == EventStatus::Active) StayAway(host, Away);
        }
        PrintRow(number, outcome);
    }
    return true;
}

}  // namespace

bool PlayRuns(const std::string& dataFolder, std::optional<uint64_t> seed) {
    int errors = 0;
    SetLogLevel(LogLevel::Warning);
    // The reader holds a reference to `errors`, so it has to be replaced before this method
    // returns.
    const LogReader before =
        SetLogReader([&errors](LogLevel level, const std::string&) { errors += level == LogLevel::Error; });
    bool isDone = false;
    {
        Host host({.dataFolder = dataFolder, .seed = seed});
        App::Initialize({.skipTutorials = true, .autopilot = "RunPlayer"});
        Pass(host, 15);
        isDone = Play(host);
    }
    // Comes after the host's block, so errors logged while the game shuts down are counted too.
    SetLogReader(before);
    if (errors > 0) std::printf("The game logged %d errors.\n", errors);
    return isDone && errors == 0;
}

}  // namespace dawn
