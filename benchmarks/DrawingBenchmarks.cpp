#include <benchmark/benchmark.h>

#include "engine/camera/Camera.h"
#include "engine/host/Host.h"
#include "player/paint/ScreenPainter.h"
#include "player/showcase/Showcase.h"

namespace dawn {
namespace {

// The time on the clock, and that of all processors together. In the size of the canvas, with 120 people about. The game moves on between the pictures.
void DrawCity(benchmark::State& state, bool isZooming) {
    Host host({.dataFolder = "build/temporary/benchmark"});
    Showcase::Open();
    host.Pass(1);
    ScreenPainter painter;
    for (int i = 0; i < 120; ++i) {
        host.Pass(1.0 / 60);
        painter.Draw(true);
    }
    for (auto _ : state) {
        state.PauseTiming();
        host.Pass(1.0 / 60);
        if (isZooming) Camera::All().front()->orthographicSize *= 1.001f;
        state.ResumeTiming();
        painter.Draw();
    }
}

void DrawingAFullCity(benchmark::State& state) { DrawCity(state, false); }
BENCHMARK(DrawingAFullCity)->MeasureProcessCPUTime()->UseRealTime();
void DrawingAFullCityWhileZooming(benchmark::State& state) { DrawCity(state, true); }
BENCHMARK(DrawingAFullCityWhileZooming)->MeasureProcessCPUTime()->UseRealTime();

}  // namespace
}  // namespace dawn
