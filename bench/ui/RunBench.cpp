// A minute of a run at its fullest. OpenGL's calls do nothing here.

#include <benchmark/benchmark.h>

#include "tests/scenes/rungame/FastRun.h"
#include "ui/character/SmallMotion.h"

namespace {

// Plays a run frame by frame with the director's fixed step and reports the longest time that
// FastRun's frame() gave, next to its counts of things and blows.
void runFast(benchmark::State& state) {
    engine::Director& director = engine::Director::instance();
    director.reset();
    director.setFixedDelta(1.0f / 60);
    engine::GLView::instance().setFrameSize(640, 960);
    FastRun fast;
    double longest = 0;
    for (auto _ : state) {
        longest = std::max(longest, fast.frame());
    }
    state.counters["longest frame in ms"] = longest;
    state.counters["most things"] = static_cast<double>(fast.mostThings);
    state.counters["blows"] = static_cast<double>(fast.blows);
    // 1 if the runner's "run" motion was found, 0 if it came back empty.
    state.counters["motions"] = !findSmallMotion(RunView::RUNNER, "run").empty();
}
BENCHMARK(runFast)->Iterations(3000)->Unit(benchmark::kMillisecond);

}  // namespace
