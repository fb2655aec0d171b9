// A minute of a run at its highest speed, with three patterns at once, blows and warnings: a frame
// is to take less than 4 ms of processor time. OpenGL's calls do nothing here.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Scene.h"
#include "scenes/rungame/RunHead.h"
#include "scenes/rungame/RunView.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/SampleResources.h"
#include "ui/character/SmallMotion.h"

namespace {

double processorMilliseconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}

void runFast(benchmark::State& state) {
    constexpr int64_t kEvent = 902;
    const MasterDatabases master;
    addSampleRows();
    const SampleResources resources;
    HeldResources motions;
    RunCourse course = RunCourse::load(kEvent, [](int) { return true; });
    motions.add(RESOURCE_CHARACTERS, RunView::RUNNER);
    for (const RunCourse::Enemy& enemy : course.enemies) {
        motions.add(RESOURCE_CHARACTERS, enemy.characterId);
    }
    motions.loadNow();
    course.speedUpScore = 1;
    course.pause /= 3;

    engine::Director& director = engine::Director::instance();
    director.reset();
    director.setFixedDelta(1.0f / 60);
    engine::GLView::instance().setFrameSize(640, 960);
    Run run(course, 1);
    RunView* const view = RunView::create(run);
    RunHead* const head = RunHead::create(course, 0);
    engine::Scene* const scene = engine::Scene::create();
    scene->addChild(view);
    scene->addChild(head);
    director.runScene(scene);
    for (int i = 0; i < 60; ++i) {
        director.drawFrame();
    }

    double longest = 0;
    size_t things = 0;
    int blows = 0;
    int steps = 0;
    for (auto _ : state) {
        const double start = processorMilliseconds();
        run.step(1.0 / 60, ++steps % 11 == 0);
        view->show(run);
        head->show(run);
        director.drawFrame();
        const double time = processorMilliseconds() - start;
        longest = std::max(longest, time);
        const RunField& field = run.field();
        things = std::max(things, field.enemies.size() + field.holes.size() + field.items.size());
        blows += static_cast<int>(std::ranges::count(run.events(), RunEvent::Struck, &RunEvent::kind));
    }
    state.counters["longest frame in ms"] = longest;
    state.counters["most things"] = static_cast<double>(things);
    state.counters["blows"] = blows;
    state.counters["motions"] = !findSmallMotion(RunView::RUNNER, "run").empty();
    director.reset();
}
BENCHMARK(runFast)->Iterations(3000)->Unit(benchmark::kMillisecond);

}  // namespace
