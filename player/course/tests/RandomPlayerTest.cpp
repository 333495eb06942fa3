/*
 * Plays the whole program with random input and reports logged errors and places from which the
 * city can't be reached. Step draws one action by chance, Do records its name before running it,
 * and Pass lets time go by; Report then ties a mistake to the step and the action. FindHome is
 * both one of the actions and the last check of the run. The random choices here come from one
 * seeded generator, so an added or dropped draw changes the rest of a run. Launch starts each
 * life, while the tap counts and the mistakes last from one life to the next.
 */
#include <chrono>
#include <cstdlib>

#include "engine/camera/Camera.h"
#include "engine/content/Loads.h"
#include "engine/random/Random.h"
#include "engine/system/Files.h"
#include "framework/saves/SaveMeta.h"
#include "framework/ui/Screens.h"
#include "game/app/tests/AppTest.h"
#include "game/app/tests/WalkTest.h"
#include "game/merge/MergeTwoService.h"
#include "game/quests/QuestsController.h"
#include "game/resources/CurrencyProviders.h"
#include "player/paint/ScreenPainter.h"

namespace dawn {
namespace {

// A variable that is set but empty counts as set: the usual value is for unset ones.
std::string Setting(const char* name, const std::string& usual = "") {
    const char* value = std::getenv(name);
    return value ? value : usual;
}

// He taps whatever he sees, drags, goes back, lets his machine sleep and starts the program anew. In a third of his
// lives he comes into money, so that he gets at what others save for. Nothing may go wrong by it, and he always finds
// back to his city. For a long run, in which he tells each step:
//
//     DAWN_MINUTES=30 DAWN_SEED=7 DAWN_SAVE=some/autosave.sve build/checked/player_course_tests
//     --gtest_filter='Random*'
//
// DAWN_SAVE=new begins a game, with its lessons.
class RandomPlayerTest : public AppTest {
protected:
    // Any error the program logs becomes a test failure, without stopping the run.
    RandomPlayerTest() {
        SetLogReader([this](LogLevel level, const std::string& text) {
            if (level == LogLevel::Error) Report(text);
        });
    }
    // The painter and the host go while the log is still read, so errors of the shutdown are
    // reported too. The reader holds this object and must be taken away before it dies.
    ~RandomPlayerTest() override {
        painter.reset();
        host.reset();
        SetLogReader(nullptr);
    }

    // Puts the given save in the place of the autosave and wakes an hour after it was written: the
    // difference between its date and the clock of the host, plus 3600 seconds.
    void Begin(const std::string& save) {
        Prepare();
        RegisterTypes();
        if (save == "new") return Launch(0);
        const auto described = SaveMeta::FromFile(save);
        ASSERT_TRUE(described) << save;
        ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", *ReadFile(save)));
        Launch((described->SaveDateTime() - host->device.utcTime()).TotalSeconds() + 3600);
    }

    // The upper bound of Int is exclusive, so what runs from 0 to 999 and the limits below are
    // running sums in thousandths: 4 restarts, 16 sleeps, 5 looks elsewhere, 10 ways home and so
    // on, which leaves 780 for tapping something.
    void Step() {
        if (isRich && random.Int(0, 80) == 0) Inherit();
        const int what = random.Int(0, 1000);
        if (what < 4) Restart();
        else if (what < 20) Sleep();
        else if (what < 25) LookElsewhere();
        else if (what < 35) FindHome();
        else if (what < 100) GoBack();
        else if (what < 170) Drag();
        else if (what < 180) Do("wheel", [&] { Input::Get().Wheel(random.Float(-3, 3)); });
        else if (what < 220) Do("tap anywhere", [&] { Input::Get().Tap(Anywhere()); });
        else TapSomething();
        // Often before the last thing is over.
        const float waits[] = {0.02f, 0.05f, 0.2f, 0.4f, 0.7f, 0.7f, 1.5f, random.Int(0, 10) == 0 ? 20.f : 1.f};
        // The long wait of 20 seconds comes once in 80 steps: one slot of eight, and there one
        // time in ten.
        Pass(waits[random.Int(0, 8)]);
        if (random.Int(0, 40) == 0) painter->Draw();
    }

    // By what closes and by the back key. On a screen that wants an answer he tries its buttons, and a lesson
    // that lets him do nothing else he plays to its end.
    void FindHome() {
        // Does nothing itself, but gives the name under which later errors are reported until
        // another action follows.
        Do("find home", [] {});
        // Each try looks at the screen afresh, does one thing and waits a second, since any tap
        // may open or close something.
        for (int tries = 0; tries < 230; ++tries) {
            if (IsInCity()) return;
            const auto open = Reachable();
            const SceneObject* cross = open.empty() ? nullptr : WayOutOf(*open.front());
            const bool isLocked = UiManager::Get().IsLocked();
            const bool isAsked = !IsHome() && UiManager::Get().IsShowing(Screens::ConfirmationScreen);
            const SceneObject* home = isAsked    ? FindOnScreen("confirmButton")
                                      : isLocked ? nullptr
                                                 : FindOnScreen("EventHomeButton");
            // The order matters: under restricted input most other ways are closed, and
            // TapSomething picks just what is allowed. Otherwise a home or confirm button goes
            // before the cross, which gets the even tries and leaves the odd ones to the back key.
            // While the UI is locked, from try 10 on, two of three such turns tap something
            // instead: 13 and 17 tap, 15 goes back.
            if (IsRestricted()) TapSomething();
            else if (home && CanBeHit(*home)) Tap(*home);
            else if (cross && tries % 2 == 0) Tap(*cross);
            else if (!isLocked || tries < 10 || tries % 3 == 0) GoBack();
            else TapSomething();
            // Goes to the host directly, as Pass would take steps of 0.25 for so long a time. That
            // leaves 29 tries to get home afterwards.
            Pass(1);
            // A small game plays itself when he lets go, but its shots only hit in frames as short as a window's.
            if (tries == 200) host->Pass(240, 1.0 / 60);
        }
        // Names what is open before the restart clears it, then goes on with a new life, so that
        // one dead end does not end a long run.
        std::string open;
        for (const auto& element : UiManager::Get().ActiveElements()) open += " " + element->Owner().Name();
        Report("nothing leads back to the city from" + open + (IsRestricted() ? ", where input is restricted" : ""));
        Restart();
    }

    const bool isLong = !Setting("DAWN_MINUTES").empty();
    int step = 0;

private:
    // The same text fails the test once, however often it comes up again.
    void Report(const std::string& text) {
        if (mistakes.insert(text).second) ADD_FAILURE() << "step " << step << ", after " << last << ": " << text;
    }
    // The name is set and printed before the action runs, so that an error or a crash within it is
    // put down to the right one.
    void Do(const std::string& what, const std::function<void()>& act) {
        last = what;
        if (isLong) std::fprintf(stderr, "%d %s\n", step, what.c_str());
        act();
    }
    // Longer waits take coarser frames: 20 seconds are 80 frames instead of 200.
    void Pass(double seconds) { host->Pass(seconds, seconds > 2 ? 0.25 : 0.1); }

    // ---- the program ----

    void Launch(double clock) {
        // The old painter goes before Prepare and a new one comes after it, so none outlives the
        // host it was made for. Window and wealth are drawn anew for each life, and the window
        // must have its size before App::Initialize.
        painter.reset();
        Prepare();
        host->Sleep(clock);
        Application::Get().windowSize = random.Int(0, 3) == 0 ? Vector2{240, 135} : Vector2{135, 274};
        isRich = random.Int(0, 3) == 0;
        Loads::Get().ScriptOthers({.frames = random.Int(0, 3)});
        painter.emplace();
        Camera::SetPhotographer({});  // pictures take most of the time
        App::Initialize();
        Pass(random.Float(0, 10));
    }
    // Half of the absences last up to 1000 seconds, the others up to 100,000, more than a day.
    double TimeAway() { return random.Int(0, 2) ? random.Float(121, 1000) : random.Float(1000, 100'000); }
    void Restart() {
        // One time in three the program gets no Quit, and so no chance to finish its work in
        // order.
        const bool isPowerCut = random.Int(0, 3) == 0;
        Do(isPowerCut ? "power cut" : "restart", [&] {
            if (!isPowerCut) Application::Get().Quit();
            // The clock is read here, before Launch prepares the host again, so the new life
            // begins later than the old one ended.
            Launch(RealTime::Now() + TimeAway());
        });
    }
    void Sleep() {
        Do("sleep", [&] { host->Sleep(TimeAway()); });
        // Up to seven short frames are drawn right after waking, while the game may still be
        // changing over.
        for (int frame = random.Int(0, 8); frame > 0; --frame) {
            Pass(0.03);
            painter->Draw();
        }
    }
    void LookElsewhere() {
        Do("look elsewhere", [] { Application::Get().SetFocus(false); });
        Pass(random.Float(0, 5));
        Application::Get().SetFocus(true);
    }

    // Money of all kinds, a thing on the merge board, and a quest that is done.
    void Inherit() {
        // Compares by the order of the enum: currencies up to CenterResource12 grow with what he
        // has, so 200 bring 2000 more, while others get 1 to 199. Those without a store are passed
        // over.
        Do("inherit", [] {});
        for (const Currency currency : ValuesOf<Currency>()) {
            ICurrencyData* store = Data(currency);
            const bool isOfCity = currency <= Currency::CenterResource12;
            if (store) store->Add(isOfCity ? store->Amount() * 5 + 1000 : BigNumber(random.Int(1, 200)));
        }
        if (auto* merge = MergeTwoService::Get()) {
            std::vector<ElementModel*> things;
            merge->Level().ForEachModel([&](ElementModel& thing) { things.push_back(&thing); });
            ElementModel& thing = *things[static_cast<size_t>(random.Int(0, static_cast<int>(things.size())))];
            merge->Level().AddReward(&thing);
            if (random.Int(0, 2) == 0) merge->Board().TakeReward(thing);
        }
        const auto isActive = [](const Quest& quest) { return quest.State() == QuestState::Active; };
        const auto city = QuestsController::Current();
        if (const auto quest = city ? city->Quests().GetQuest(isActive) : nullptr) quest->ForceComplete();
    }

    // ---- his hands ----

    Vector2 Anywhere() {
        const Vector2 size = Screen::Get().PixelSize();
        return {random.Float(0, size.x), random.Float(0, size.y)};
    }
    void GoBack() {
        Do("back", [] { Input::Get().KeyDown(Key::Escape); });
    }
    void Tap(const SceneObject& widget) {
        Do("tap " + KindOf(widget), [&] { Input::Get().Tap(MiddleOf(widget)); });
    }
    // The machine may sleep while his finger is down.
    void Drag() {
        // The end lies somewhere on the line to a second point, so drags come in many lengths.
        const Vector2 from = Anywhere(), to = Lerp(from, Anywhere(), random.Float());
        Do("drag", [&] { Input::Get().PointerDown(from); });
        for (int part = 1; part <= 3; ++part) {
            Pass(0.05);
            Input::Get().PointerMove(Lerp(from, to, static_cast<float>(part) / 3));
        }
        // The finger is lifted after the sleep, so the release may reach a game that never saw the
        // press.
        if (random.Int(0, 8) == 0) Sleep();
        Input::Get().PointerUp(to);
    }

    static const InputController* Hands() { return ServicesRegistry::Get<InputController>(); }
    static bool IsRestricted() { return Hands() && Hands()->RestrictedMode(); }
    // Hands is not null here when it is used, since IsRestricted is false without it.
    static bool Answers(const SceneObject& object) { return !IsRestricted() || Hands()->IsAllowed(&object); }

    // Widgets of one name in the same type of panel share a kind, and so one count in taps.
    static std::string KindOf(const SceneObject& widget) {
        const auto* panel = widget.GetHereOrAbove<UIElementBase>();
        return (panel ? Types::NameFor(typeid(*panel)) + " > " : "") + widget.Name();
    }
    // What he has tapped less often draws him more.
    void TapSomething() {
        if (!UiManager::Get().IsLocked() && random.Int(0, 4) == 0 && TouchTheWorld()) return;
        std::vector<std::pair<float, SceneObject*>> widgets;
        for (const auto& element : Reachable()) {
            for (auto* handler : element->Owner().GetAllHereAndBelow<IPointerClickHandler>()) {
                auto& behaviour = dynamic_cast<Behaviour&>(*handler);
                const auto* control = As<Control>(&behaviour);
                SceneObject& widget = behaviour.Owner();
                if (!widget.Rect() || !Answers(widget) || (control && !control->IsInteractable())) continue;
                // The smallest number is tried first. An untapped kind draws from 0 to 1, one
                // tapped nine times from 0 to 10, so it mostly comes later but is not shut out.
                widgets.emplace_back(random.Float() * static_cast<float>(1 + taps[KindOf(widget)]), &widget);
            }
        }
        // Sorts by the number alone. Comparing the pointers as well would let memory addresses
        // decide, and the same seed could play differently.
        std::ranges::stable_sort(widgets, {}, [](const auto& one) { return one.first; });
        for (const auto& [dullness, widget] : widgets) {
            // Scrolling may still leave it covered or out of reach, hence the second look before
            // it is given up for the next.
            if (!CanBeHit(*widget)) ScrollTo(*widget);
            if (!CanBeHit(*widget)) continue;
            ++taps[KindOf(*widget)];
            return Tap(*widget);
        }
        if (!TouchTheWorld()) Do("tap anywhere", [&] { Input::Get().Tap(Anywhere()); });
    }
    bool TouchTheWorld() {
        std::vector<std::pair<std::string, Vector2>> seen;
        for (const Behaviour* thing : ThingsToTouch()) {
            for (const auto& camera : Camera::All()) {
                const Vector3 at = camera->WorldToScreen(thing->Owner().Position());
                const Vector2 pixel{at.x, at.y}, size = Screen::Get().PixelSize();
                // Keeps what lies in the window with no widget over it, where a tap would
                // otherwise hit the widget. A thing in view of two cameras is listed twice.
                if (Rect{0, 0, size.x, size.y}.Contains(pixel) && !Screen::Get().Find(pixel) && Answers(thing->Owner()))
                    seen.emplace_back(thing->Owner().Name(), pixel);
            }
        }
        if (seen.empty()) return false;
        const auto& [name, pixel] = seen[static_cast<size_t>(random.Int(0, static_cast<int>(seen.size())))];
        Do("touch " + name, [&] { Input::Get().Tap(pixel); });
        return true;
    }

    // ---- where he is ----

    // With its controls, and nothing over them.
    static bool IsInCity() {
        // A button that can be hit proves that the controls are there and uncovered; the view
        // being active would not.
        const UIElementBase* view = UiManager::Get().GetActiveUiElement(Screens::GameView);
        if (!IsHome() || !view || UiManager::Get().IsLocked() || IsRestricted()) return false;
        return std::ranges::any_of(view->Owner().GetAllHereAndBelow<Button>(),
                                   [](const Button* button) { return CanBeHit(button->Owner()); });
    }

    Random random{std::stoull(Setting("DAWN_SEED", "1"))};
    std::optional<ScreenPainter> painter;
    bool isRich = false;
    std::map<std::string, int> taps;
    std::set<std::string> mistakes;
    std::string last = "the start";
};

// Without DAWN_MINUTES it takes 300 steps. With it the clock is looked at between steps, so the
// last one may run over.
TEST_F(RandomPlayerTest, NothingGoesWrongAndHeAlwaysFindsBackToTheCity) {
    ASSERT_NO_FATAL_FAILURE(Begin(Setting("DAWN_SAVE", "game/app/tests/saves/RaidAndBattles.sve")));
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(std::stoi(Setting("DAWN_MINUTES", "0")));
    for (; isLong ? std::chrono::steady_clock::now() < end : step < 300; ++step) Step();
    FindHome();
}

}  // namespace
}  // namespace dawn
