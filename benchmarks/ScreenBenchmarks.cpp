#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/base/Types.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/host/Host.h"
#include "framework/ui/PanelsLayout.h"
#include "framework/ui/RegisterUi.h"
#include "framework/ui/UiManager.h"

namespace dawn {
namespace {

class NamePanel : public UIElement<int> {
public:
    Handle<Image> icon;
    Handle<Label> name, description;
    Handle<Button> buyButton;

    void Describe(Fields& fields) override {
        fields.Add("icon", icon);
        fields.Add("name", name);
        fields.Add("description", description);
        fields.Add("buyButton", buyButton);
    }

protected:
    void OnShow(int number) override { name->SetText("Survivor " + std::to_string(number)); }
};

class ManyNamesScreen : public UIElement<> {
public:
    Handle<PanelsLayout<NamePanel>> names;
    void Describe(Fields& fields) override { fields.Add("names", names); }

protected:
    void OnShow() override {
        std::vector<int> numbers(25);
        for (int i = 0; i < 25; ++i) numbers[static_cast<size_t>(i)] = i;
        names->ShowAll(numbers);
    }
};

struct Screens {
    Screens() {
        RegisterGraphics(Types::Get());
        RegisterCanvas(Types::Get());
        RegisterUi(Types::Get());
        AddScreen<ManyNamesScreen>(Types::Get(), UiElementType::Store);
        Assets::Get().SetStandIn<Sprite>(Sprite::Named);
        Assets::Get().AddFolder("content/looks");
        UiManager::Get().Initialize();
    }
    ~Screens() { Types::Get().Clear(); }

    Host host{{.dataFolder = std::filesystem::temp_directory_path() / "bench", .contentFolder = ""}};
};

// The first time, its widgets are made.
void OpeningANewScreenOf100Widgets(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        auto screens = std::make_unique<Screens>();
        screens->host.frame.Run(0.01);
        UiManager::Get().ShowUiElement(UiElementType::Store);
        state.ResumeTiming();
        screens->host.frame.Run(0.01);
        state.PauseTiming();
        if (!UiManager::Get().IsShowing(UiElementType::Store)) state.SkipWithError("it did not open");
        screens.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(OpeningANewScreenOf100Widgets)->Unit(benchmark::kMicrosecond)->Iterations(50);

void OpeningAScreenOf100WidgetsAgain(benchmark::State& state) {
    Screens screens;
    for (auto _ : state) {
        UiManager::Get().ShowUiElement(UiElementType::Store);
        screens.host.frame.Run(0.01);
        state.PauseTiming();
        if (!UiManager::Get().IsShowing(UiElementType::Store)) state.SkipWithError("it did not open");
        UiManager::Get().HideAllElements();
        screens.host.Pass(1, 0.1);
        if (UiManager::Get().IsShowing(UiElementType::Store)) state.SkipWithError("it did not close");
        state.ResumeTiming();
    }
}
BENCHMARK(OpeningAScreenOf100WidgetsAgain)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace dawn
