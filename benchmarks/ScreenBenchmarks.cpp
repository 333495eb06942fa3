/*
 * Measures what a screen with a list costs: opening it, filling it again, and running frames while
 * it stands still or scrolls. ManyNamesScreen is a small screen made for this and shown under the
 * id of the store; its static count sets the length of the list. Prepared registers the types and
 * starts the UI without the rest of the game. The benchmarks ask the UiManager for the screen and
 * then run frames, in which the work of showing is done.
 */
#include <benchmark/benchmark.h>

#include <filesystem>
#include <numeric>

#include "engine/base/Types.h"
#include "engine/binding/Binding.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/host/Host.h"
#include "engine/models/SolidModel.h"
#include "engine/scene/RectTransform.h"
#include "framework/ui/RegisterUi.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "game/resources/ResourceScreenIds.h"

namespace dawn {
namespace {

// One row of the list. Describe names the widgets that are filled in from outside; of these, only
// the name gets a text of its own here.
class NamePanel : public UIElement<int> {
public:
    Handle<Image> icon;
    Handle<Label> name, description;
    Handle<Button> buyButton;

    void Describe(Fields& fields) override { FIELDS(icon, name, description, buyButton); }

protected:
    void OnShow(int number) override { name->SetText("Survivor " + std::to_string(number)); }
};

class ManyNamesScreen : public UIElement<> {
public:
    Handle<PanelsLayout<NamePanel>> names;
    Handle<Label> time;
    void Describe(Fields& fields) override { FIELDS(names, time); }
    // Static, because the UiManager makes the screen and the benchmarks have no object to set it
    // on beforehand. It must be set before the screen is shown, and whoever changes it puts it
    // back to 12, since the other benchmarks share it.
    static inline int count = 12;

protected:
    void OnShow() override {
        std::vector<int> numbers(static_cast<size_t>(count));
        std::iota(numbers.begin(), numbers.end(), 0);
        names->ShowAll(numbers);
    }
};

// The host is a member and so exists before the constructor's body registers the types and
// initializes the UiManager. The screen has to be registered before that as well. The destructor
// clears the shared type registry for the next user.
struct Prepared {
    Prepared() {
        RegisterGraphics(Types::Get());
        RegisterModels(Types::Get());
        RegisterCanvas(Types::Get());
        RegisterBinding(Types::Get());
        RegisterWholeUi(Types::Get());
        AddScreen<ManyNamesScreen>(Types::Get(), Screens::Store);
        Assets::Get().SetStandIn<Sprite>(Sprite::Named);
        Assets::Get().AddFolder("content/looks");
        UiManager::Get().Initialize();
    }
    ~Prepared() { Types::Get().Clear(); }

    Host host{{.dataFolder = std::filesystem::temp_directory_path() / "bench", .contentFolder = ""}};
};

// The first time, its widgets are made.
void OpeningANewScreenOf100Widgets(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        // Everything is built anew in each iteration, because a screen that has been open once
        // would already have its widgets.
        auto screens = std::make_unique<Prepared>();
        screens->host.frame.Run(0.01);
        // The request itself is off the clock; the frame that follows does the opening and is what
        // gets measured.
        UiManager::Get().ShowUiElement(Screens::Store);
        state.ResumeTiming();
        screens->host.frame.Run(0.01);
        state.PauseTiming();
        // A screen that failed to open would look very fast, so the run is marked as failed
        // instead.
        if (!UiManager::Get().IsShowing(Screens::Store)) state.SkipWithError("it did not open");
        screens.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(OpeningANewScreenOf100Widgets)->Unit(benchmark::kMicrosecond)->Iterations(50);

void OpeningAScreenOf100WidgetsAgain(benchmark::State& state) {
    Prepared screens;
    for (auto _ : state) {
        // Here the request is measured together with its frame. Hiding the screen and letting a
        // second pass happen with the clock stopped, so that each iteration starts from a closed
        // screen.
        UiManager::Get().ShowUiElement(Screens::Store);
        screens.host.frame.Run(0.01);
        state.PauseTiming();
        if (!UiManager::Get().IsShowing(Screens::Store)) state.SkipWithError("it did not open");
        UiManager::Get().HideAllElements();
        screens.host.Pass(1, 0.1);
        if (UiManager::Get().IsShowing(Screens::Store)) state.SkipWithError("it did not close");
        state.ResumeTiming();
    }
}
BENCHMARK(OpeningAScreenOf100WidgetsAgain)->Unit(benchmark::kMicrosecond);

void FillingAListAnew(benchmark::State& state) {
    Prepared screens;
    // The length must be set before the first showing, since OnShow reads it to make the numbers.
    ManyNamesScreen::count = static_cast<int>(state.range(0));
    UiManager::Get().ShowUiElement(Screens::Store);
    screens.host.Pass(1, 0.1);
    for (auto _ : state) {
        // The screen is open already, so showing it again fills the list once more without opening
        // anything.
        UiManager::Get().ShowUiElement(Screens::Store);
        screens.host.frame.Run(0.01);
    }
    ManyNamesScreen::count = 12;
}
BENCHMARK(FillingAListAnew)->Arg(10)->Arg(10'000);

// A countdown beside a list goes on.
void AFrameWithAList(benchmark::State& state) {
    Prepared screens;
    ManyNamesScreen::count = static_cast<int>(state.range(0));
    UiManager::Get().ShowUiElement(Screens::Store);
    screens.host.Pass(1, 0.1);
    // The screen can be fetched only once it is active, which is why a second passes first.
    auto& screen = *UiManager::Get().GetActiveUiElement<ManyNamesScreen>();
    for (int i = 0; auto _ : state) {
        // The text changes with every frame, so the label can never keep the one it had.
        screen.time->SetText(std::to_string(++i));
        screens.host.frame.Run(0.01);
    }
    ManyNamesScreen::count = 12;
}
BENCHMARK(AFrameWithAList)->Arg(10)->Arg(10'000);

void ScrollingAList(benchmark::State& state) {
    Prepared screens;
    ManyNamesScreen::count = static_cast<int>(state.range(0));
    UiManager::Get().ShowUiElement(Screens::Store);
    screens.host.Pass(1, 0.1);
    auto& view = *UiManager::Get().GetActiveUiElement<ManyNamesScreen>()->names->Owner().GetAbove<ScrollView>();
    for (int i = 0; auto _ : state) {
        // A hundred steps of 40 one way and a hundred back: y goes up to 99 * 40 = 3960, down to
        // -40 and up again, so the list stays in the same stretch however long the run is.
        view.content->Rect()->anchoredPosition.y += ++i % 200 < 100 ? 40 : -40;
        screens.host.frame.Run(0.01);
    }
    ManyNamesScreen::count = 12;
}
BENCHMARK(ScrollingAList)->Arg(100)->Arg(10'000);

}  // namespace
}  // namespace dawn
