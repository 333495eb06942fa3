/*
 * Measures how long pictures take, from whole scenes of the showcase down to single figures. The
 * scene benchmarks build a host and a showcase, add what they need and hand over to Draw, which
 * warms up and then times the painter alone. What changes between two pictures comes in as a
 * function and runs while the clock is stopped. DrawingFighters goes without the painter and times
 * the building and outlining of one figure per iteration.
 */
#include <benchmark/benchmark.h>

#include "engine/camera/Camera.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/content/Assets.h"
#include "engine/host/Host.h"
#include "engine/models/figures/FigureModel.h"
#include "engine/random/Random.h"
#include "engine/scene/RectTransform.h"
#include "player/paint/Figures.h"
#include "player/paint/ScreenPainter.h"
#include "player/showcase/Showcase.h"

namespace dawn {
namespace {

// The time on the clock, and that of all processors together. The game moves on between the pictures.
template <class Move>
void Draw(benchmark::State& state, Host& host, Move&& move) {
    // Two seconds of the game are drawn before the timed loop, so that work done just for the
    // first pictures does not count.
    ScreenPainter painter;
    for (int i = 0; i < 120; ++i) {
        host.Pass(1.0 / 60);
        painter.Draw(true);
    }
    for (auto _ : state) {
        // Moving and passing the frame stay off the clock; otherwise the cost of the game would be
        // mixed with that of the picture.
        state.PauseTiming();
        move();
        host.Pass(1.0 / 60);
        state.ResumeTiming();
        painter.Draw();
    }
}

// In the size of the canvas, with 120 people about.
void DrawCity(benchmark::State& state, bool isZooming) {
    Host host({.dataFolder = "build/temporary/benchmark"});
    Showcase::Open();
    host.Pass(1);
    Draw(state, host, [isZooming] {
        // The factor adds up over the pictures: after 100 of them the view is about 1.105 times as
        // large, so each picture is drawn at a size not used before.
        if (isZooming) Camera::All().front()->orthographicSize *= 1.001f;
    });
}

void DrawingAFullCity(benchmark::State& state) { DrawCity(state, false); }
BENCHMARK(DrawingAFullCity)->MeasureProcessCPUTime()->UseRealTime();
void DrawingAFullCityWhileZooming(benchmark::State& state) { DrawCity(state, true); }
BENCHMARK(DrawingAFullCityWhileZooming)->MeasureProcessCPUTime()->UseRealTime();

// Everybody walks, each in clothes of his own.
void DrawingTwoThousandFigures(benchmark::State& state) {
    Host host({.dataFolder = "build/temporary/benchmark"});
    Showcase::Open();
    host.Pass(1);
    Random random(3);
    std::vector<std::shared_ptr<FigureLook>> looks;
    // Sixty looks serve 2000 figures, 33 or 34 figures to a look. The figures get bare pointers to
    // them, so this vector has to stay alive as long as anything is drawn.
    for (int i = 0; i < 60; ++i) {
        looks.push_back(std::make_shared<FigureLook>());
        looks.back()->seed = i + 1;
        looks.back()->female = i % 2 == 0;
    }
    std::vector<SceneObject*> people;
    for (int i = 0; i < 2000; ++i) {
        SceneObject& object = SceneObject::Create("figure");
        object.SetPosition({random.Float(-45, 45), 0, random.Float(-45, 45)});
        object.SetRotation(Quaternion::Euler({0, static_cast<float>(i % 8) * 45, 0}));
        object.Add<FigureModel>().picture = looks[static_cast<size_t>(i) % looks.size()].get();
        people.push_back(&object);
    }
    Draw(state, host, [&people] {
        // At 60 frames a second a step of 0.03 makes 1.8 units a second, along one of eight
        // directions 45 degrees apart.
        for (SceneObject* one : people) one->SetPosition(one->Position() + one->Forward() * 0.03f);
    });
}
BENCHMARK(DrawingTwoThousandFigures)->MeasureProcessCPUTime()->UseRealTime();

// Poses of those who fight, each as large as in a battle.
void DrawingFighters(benchmark::State& state) {
    Host host({.dataFolder = "build/temporary/benchmark"});
    Showcase::Open();
    const std::vector<FigureLook*> looks = Assets::Get().FindAll<FigureLook>();
    const Quaternion eye = Quaternion::Euler({48, 0, 0});
    const View view{eye * Vector3{1, 0, 0}, eye * Vector3{0, 1, 0}, eye * Vector3{0, 0, 1}, 172};
    int i = 0;
    for (auto _ : state) {
        // The remainder needs at least one look among the assets. Look, arm angle, tool and
        // direction all follow from i and repeat after different numbers of steps, so neighbouring
        // iterations draw different pictures.
        const FigureLook& look = *looks[static_cast<size_t>(i) % looks.size()];
        Pose pose;
        pose[Pose::LeftArm] = {static_cast<float>(i % 60), 10, 20};
        FigurePicture one =
            DrawFigure(look.Build(pose, FigureTool(i % 30), true), static_cast<float>(i * 45), view, {.reach = 0.35f});
        benchmark::DoNotOptimize(one.body.Outlined(Color::Hex(0x3399DD), 3));
        ++i;
    }
}
BENCHMARK(DrawingFighters)->MeasureProcessCPUTime()->UseRealTime();

// As in a long list of heroes, all of whom move.
void DrawingSixtyPortraits(benchmark::State& state) {
    Host host({.dataFolder = "build/temporary/benchmark"});
    Showcase::Open();
    host.Pass(1);
    Canvas& canvas = Canvas::Create("Portraits", 800);
    std::vector<std::shared_ptr<FigureLook>> looks;
    for (int i = 0; i < 60; ++i) {
        looks.push_back(std::make_shared<FigureLook>());
        looks.back()->seed = i + 1;
        SceneObject& object = SceneObject::Create("portrait", &canvas.Owner());
        RectTransform& rect = object.MakeRect();
        rect.SetSize({160, 160});
        // Six columns and ten rows around the centre: x runs from -425 to 5 * 170 - 425 = 425, and
        // y from -765 to 9 * 170 - 765 = 765.
        rect.anchoredPosition = {static_cast<float>(i % 6) * 170 - 425, static_cast<float>(i / 6) * 170 - 765};
        object.Add<Image>().sprite = looks.back().get();
        object.Add<SkeletalAnimation>();
    }
    // Nothing is moved from here; what changes between two pictures comes from the frame that Draw
    // lets pass.
    Draw(state, host, [] {});
}
BENCHMARK(DrawingSixtyPortraits)->MeasureProcessCPUTime()->UseRealTime();

}  // namespace
}  // namespace dawn
