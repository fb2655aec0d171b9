// Processor time of the start up to the first picture of the opening, with Java's own start, and of
// a frame of the title. OpenGL's calls do nothing here.

#include <benchmark/benchmark.h>

#include "app/boot/InitializeScene.h"
#include "app/opening/OpeningScene.h"
#include "engine/gl/Renderer.h"
#include "phone/Screen.h"
#include "sample/server/GameServer.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/TestPhone.h"
#include "text/misc_menu.h"

namespace {

constexpr double kPatience = 20;

Phone& phone() {
    static const DeviceFolder device;
    static GameServer server;
    static Phone phone({.dataFolder = device.path(),
                        .assetFolder = KORVEL_RESOURCES "/assets",
                        .server = server.address(),
                        .isHeadless = true,
                        .heldClock = kNoonInJapan});
    return phone;
}

void launch(benchmark::State& state) {
    for (auto _ : state) {
        phone().runUntil([] { return OpeningScene::current(); }, kPatience);
    }
}
BENCHMARK(launch)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

void titleFrame(benchmark::State& state) {
    tapText(phone(), rzresource::misc_menu::BEGINNING_OF_USE);
    if (!phone().runUntil([] { return InitializeScene::current(); }, kPatience)) {
        state.SkipWithError("no title");
    }
    for (auto _ : state) {
        phone().frame();
    }
    state.counters["drawCalls"] =
        static_cast<double>(engine::Renderer::instance().getDrawCallCount());
}
BENCHMARK(titleFrame)->Iterations(600)->Unit(benchmark::kMillisecond);

}  // namespace
