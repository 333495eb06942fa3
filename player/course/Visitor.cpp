/*
 * Plays visits on one running clock, each in a fresh host over the same data folder. Visit repeats
 * Run until its time is played; Run comes back early when Pupil has quit in a lesson, and a minute
 * later the next one goes on. `now` counts all time, absences too, `played` only what follows the
 * start-up. Errors, gifts and quit lessons are kept in Visitor, so they outlast the single runs.
 */
#include "player/course/Visitor.h"

#include "engine/content/Assets.h"
#include "engine/host/Host.h"
#include "engine/input/Input.h"
#include "engine/text/Format.h"
#include "framework/core/MessageService.h"
#include "framework/entities/EntityBuilder.h"
#include "framework/scenarios/GiftStep.h"
#include "framework/ui/UiManager.h"
#include "game/app/App.h"
#include "game/autopilot/VarnhollowAutopilot.h"
#include "game/city/CityScreenIds.h"
#include "game/minigames/MiniGameScreenIds.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleProperty.h"

namespace dawn {

namespace {

constexpr double Step = 5, Blink = 0.5, StartUp = 10;

// Lets scenarios run, and closes what they leave open.
class Pupil : public VarnhollowAutopilot {
public:
    // With a count for each scenario he quits in them.
    explicit Pupil(std::map<int, int>* timesQuit)
        : VarnhollowAutopilot(*Assets::Get().Find<AutopilotConfig>("PatientPlayer")), timesQuit(timesQuit) {
        Frame::Get().Every(life, Step, [this] { CloseWhatStays(); });
    }
    bool HasQuit() const { return hasQuit; }
    bool TakesFavours() const override { return false; }

    ScenarioStatus ResolveTriggeredScenario(const Scenario& scenario, const ScenarioStepsComponent&) override {
        constexpr double Patience[] = {0.2, 4};  // in its first words, and in what follows them
        const int id = scenario.GetEntity().BlueprintId();
        // The count picks the patience: at 0 he quits after 0.2 seconds, at 1 after 4, and at 2
        // the lesson runs to its end. Without a map he never quits.
        if (!timesQuit || (*timesQuit)[id] >= std::ssize(Patience)) return ScenarioStatus::InProgress;
        Frame::Get().After(life, Patience[(*timesQuit)[id]], [this, id, lesson = Handle<const Scenario>(&scenario)] {
            // The lesson may be gone or over by now; then it doesn't count as quit.
            if (!lesson || lesson->Status() != ScenarioStatus::InProgress) return;
            ++(*timesQuit)[id];
            hasQuit = true;
        });
        return ScenarioStatus::InProgress;
    }

private:
    // Fights and rides end by themselves.
    void CloseWhatStays() {
        const UiManager* ui = ICenter::Current() ? &UiManager::Get() : nullptr;
        const bool isOpen = ui && ui->IsLocked() && !ui->IsShowing(Screens::WallDefenceScreen) &&
                            !ui->IsShowing(Screens::RoadChaseScreen);
        const Handle<UIElementBase> top = isOpen ? ui->ActiveElements().back() : nullptr;
        // Escape is pressed only for what was on top at the last look too, five seconds ago, so a
        // window that has just opened gets its time. If it stays, the next look presses again.
        if (top && top.Get() == open.Get()) Input::Get().KeyDown(Key::Escape);
        open = top;
    }

    std::map<int, int>* const timesQuit;
    bool hasQuit = false;
    Handle<UIElementBase> open;  // when he last looked
    Lifetime life;
};

}  // namespace

Visitor::Visitor(std::string dataFolder, std::optional<uint64_t> seed, std::string events)
    : dataFolder(std::move(dataFolder)), events(std::move(events)), seed(seed) {
    SetLogLevel(LogLevel::Error);
    readerBefore = SetLogReader([this](LogLevel level, const std::string&) { errors += level == LogLevel::Error; });
}

// The reader points to this object and must not outlive it.
Visitor::~Visitor() { SetLogReader(readerBefore); }

void Visitor::Visit(double seconds, const std::function<bool()>& watch) {
    // `end` is fixed once, so a visit that is broken off by quitting still gets its full playing
    // time over several runs.
    for (const double end = played + seconds; !Run(end, watch);) StayAway(60);
}

bool Visitor::Run(double until, const std::function<bool()>& watch) {
    Host host({.dataFolder = dataFolder, .seed = seed});
    // Each host is new, so it sleeps through the whole of `now` and not just the last absence.
    host.Sleep(now);
    if (!events.empty()) {
        host.outside.events.WriteTo(events, played > 0);
        // Days count from one: after 36 hours this is day 2.50.
        host.outside.events.Add("visit", Format("on day {0:0.00}", now / Day + 1));
    }
    App::Initialize();
    Pupil pupil(quitsInLessons ? &timesQuit : nullptr);
    pupil.Start();
    news.Listen();
    Lifetime running;
    Message::Receive<ScenarioGiftMessage>().Subscribe(running, [this](const ScenarioGiftMessage& given) {
        // `gifts` spans all visits, so a gift repeated after a restart is found too. The error
        // goes to the reader set in the constructor and raises the count of errors.
        if (!gifts.emplace(given.blueprint, given.gift).second)
            LogError(EntityBuilder::Find(given.blueprint)->Name() + " has given its gift a second time");
    });
    const auto pass = [&](double seconds, double ofFrame) {
        // Goes in half seconds, so that quitting stops the game soon and `now` grows only by what
        // was really passed.
        for (; seconds > 0 && !pupil.HasQuit(); seconds -= Blink, now += Blink) host.Pass(Blink, ofFrame);
    };
    // Asked before the start-up, which already moves `now`.
    const bool isFirst = now == 0;
    pass(StartUp, 1.0 / 60);
    if (isFirst) Assets::Get().Check();  // also what he will not meet
    while (played < until && !pupil.HasQuit()) {
        const double before = now;
        pass(Step, FrameTime);
        played += now - before;
        news.Look();
        if (!watch()) break;
    }
    news.EndVisit();
    Application::Get().SetFocus(false);
    Application::Get().Quit();
    return !pupil.HasQuit();
}

int SumOfLevels() {
    int sum = 0;
    for (const ModuleController* module : ICenter::Current()->Modules()) {
        // A level under construction counts as one already, so the sum grows when the work begins.
        sum += module->Level() + module->IsConstructing();
        for (const auto& property : module->Properties()) sum += property->Level();
    }
    return sum;
}

}  // namespace dawn
