#include <benchmark/benchmark.h>

#include "engine/host/Host.h"
#include "player/paint/ScreenPainter.h"
#include "player/showcase/Showcase.h"

namespace dawn {
namespace {

// In the size of the canvas, with 120 people about. The game moves on between the pictures.
void DrawingAFullCity(benchmark::State& state) {
    RegisterShowcaseTypes();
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
        state.ResumeTiming();
        painter.Draw();
    }
}
BENCHMARK(DrawingAFullCity);

}  // namespace
}  // namespace dawn
