#include "player/course/Visitor.h"

#include "engine/content/Assets.h"
#include "engine/host/Host.h"
#include "engine/text/Format.h"
#include "game/app/App.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleProperty.h"

namespace dawn {

constexpr double Day = 86400, Step = 5, FrameTime = 0.1, StartUp = 10;

Visitor::Visitor(std::string dataFolder, std::optional<uint64_t> seed, std::string events)
    : dataFolder(std::move(dataFolder)), events(std::move(events)), seed(seed) {
    SetLogLevel(LogLevel::Error);
    readerBefore = SetLogReader([this](LogLevel level, const std::string&) { errors += level == LogLevel::Error; });
}

Visitor::~Visitor() { SetLogReader(readerBefore); }

void Visitor::Visit(double seconds, const std::function<bool()>& watch) {
    Host host({.dataFolder = dataFolder, .seed = seed});
    host.Sleep(now);
    if (!events.empty()) {
        host.outside.events.WriteTo(events, played > 0);
        host.outside.events.Add("visit", Format("on day {0:0.00}", now / Day + 1));
    }
    App::Initialize({.autopilot = "PatientPlayer"});
    news.Listen();
    host.Pass(StartUp);
    if (now == 0) Assets::Get().Check();  // also what he will not meet
    now += StartUp;
    for (const double end = played + seconds; played < end;) {
        host.Pass(Step, FrameTime);
        played += Step;
        now += Step;
        news.Look();
        if (!watch()) break;
    }
    news.EndVisit();
    Application::Get().SetFocus(false);
    Application::Get().Quit();
}

int SumOfLevels() {
    int sum = 0;
    for (const ModuleController* module : ICenter::Current()->Modules()) {
        sum += module->Level() + module->IsConstructing();
        for (const auto& property : module->Properties()) sum += property->Level();
    }
    return sum;
}

}  // namespace dawn
