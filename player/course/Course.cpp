#include "player/course/Course.h"

#include <cstdio>

#include "engine/base/Log.h"
#include "engine/content/Assets.h"
#include "engine/host/Host.h"
#include "engine/text/Format.h"
#include "game/app/App.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleProperty.h"
#include "game/quests/QuestsController.h"
#include "game/resources/CurrencyProviders.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

namespace {

// How long the player plays, and then stays away. The last session has no end.
struct Session {
    double seconds, away;
};
constexpr double Minute = 60, Hour = 60 * Minute;
constexpr Session Sessions[] = {{20 * Minute, 1 * Minute}, {25 * Minute, 10 * Minute}, {15 * Minute, 8 * Hour}, {1e9, 0}};
constexpr double Longest = 6 * Hour;

constexpr Currency Resources[] = {Currency::CenterResource1, Currency::CenterResource2, Currency::Water,
                                  Currency::CenterFood,      Currency::Oil,             Currency::Gems};

std::string Clock(double seconds) {
    const int minutes = static_cast<int>(seconds / Minute + 1e-6);
    return Format("{0}:{1:00}", minutes / 60, minutes % 60);
}

class Course {
public:
    Course(const std::string& dataFolder, std::optional<uint64_t> seed) : dataFolder(dataFolder), seed(seed) {}

    bool Play() {
        std::puts("played quests bought idle people  scrap planks  water   food    oil   gems  modules (level.equipment)");
        for (const Session& session : Sessions) {
            if (PlaySession(session)) return true;
        }
        return false;
    }

private:
    // True when the player has left the city.
    bool PlaySession(const Session& session) {
        Host host({.dataFolder = dataFolder, .seed = seed});
        host.Sleep(now);
        App::Initialize({.skipTutorials = true, .autopilot = "PatientPlayer"});
        host.Pass(StartUp);
        if (now == 0) Assets::Get().Check();  // also what this course will not meet
        now += StartUp;
        for (const double end = played + session.seconds; played < end;) {
            host.Pass(Step, FrameTime);
            played += Step;
            now += Step;
            if (VirodaMode::Get()->LastUnlockedCenterNumber() > 1) return Arrive(host);
            Watch();
            if (played > Longest) return Leave(), Tell("is stuck"), false;
        }
        Tell(Format("leaves for {0}", Clock(session.away)));
        Leave();
        now += session.away;
        return false;
    }

    static void Leave() {
        Application::Get().SetFocus(false);
        Application::Get().Quit();
    }

    bool Arrive(Host& host) {
        Tell("has done everything");
        host.Pass(Minute, FrameTime);
        const bool isThere = ICenter::Current() && ICenter::Current()->Number() == 2;
        Tell(isThere ? "has arrived in the second city" : "has not arrived in the second city");
        Leave();
        return isThere;
    }

    void Watch() {
        const int levels = SumOfLevels();
        if (levels != lastLevels) lastBought = played;
        longestIdle = std::max(longestIdle, played - lastBought);
        bought += std::max(0, levels - std::exchange(lastLevels, levels));
        if (played < nextRow) return;
        nextRow += 10 * Minute;
        PrintRow();
    }

    static int SumOfLevels() {
        int sum = 0;
        for (const ModuleController* module : ICenter::Current()->Modules()) {
            sum += module->Level() + module->IsConstructing();
            for (const auto& property : module->Properties()) sum += property->Level();
        }
        return sum;
    }

    void PrintRow() {
        const QuestSystem& quests = QuestsController::Current()->Quests();
        std::printf("%6s %3d/%-2d %6d %4s %6d", Clock(played).c_str(), quests.Completed(), quests.Total(), std::exchange(bought, 0),
                    Clock(std::exchange(longestIdle, 0) * 60).c_str(), AgentsController::Current()->Count());
        for (const Currency resource : Resources) std::printf(" %6s", Data(resource)->DisplayedValue().c_str());
        std::printf(" ");
        for (const ModuleController* module : ICenter::Current()->Modules()) {
            if (!module->IsBuilt()) continue;
            std::printf(" %s %d", module->Name().c_str(), module->Level().Get());
            for (const auto& property : module->Properties()) std::printf(".%d", property->Level().Get());
        }
        std::puts("");
        std::fflush(stdout);
    }

    void Tell(const std::string& what) const { std::printf("%6s the player %s\n", Clock(played).c_str(), what.c_str()); }

    static constexpr double Step = 5, FrameTime = 0.1, StartUp = 10;
    const std::string dataFolder;
    const std::optional<uint64_t> seed;
    double now = 0, played = 0, nextRow = 10 * Minute;
    double lastBought = 0, longestIdle = 0;
    int lastLevels = 0, bought = 0;
};

}  // namespace

bool PlayCourse(const std::string& dataFolder, std::optional<uint64_t> seed) {
    int errors = 0;
    SetLogLevel(LogLevel::Warning);
    const LogReader before = SetLogReader([&errors](LogLevel level, const std::string&) { errors += level == LogLevel::Error; });
    const bool hasArrived = Course(dataFolder, seed).Play();
    SetLogReader(before);
    if (errors > 0) std::printf("The game logged %d errors.\n", errors);
    return hasArrived && errors == 0;
}

}  // namespace dawn
