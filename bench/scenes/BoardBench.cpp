// A frame of the largest board, over which the ship sails, has to take less than 4 ms. OpenGL's
// calls do nothing here.

#include <benchmark/benchmark.h>

#include "data/boardgame/BoardGame.h"
#include "db/user/KorvelDatabase.h"
#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Scene.h"
#include "scenes/boardgame/BoardLayer.h"
#include "tests/kit/LargeBoard.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/SampleResources.h"

namespace {

// Keeps a ship sailing while frames of a board of 400 spots are timed. The databases, the rows and
// the director are set up first, then the board is built from the voyage and put on a scene.
// sailOn() is called once to set off and hands itself to the board for the next leg. Each
// iteration draws one frame of fixed length.
void sailOverBoard(benchmark::State& state) {
    constexpr int kSpots = 400;
    const MasterDatabases master;
    PlayerDatabase player;
    const SampleResources resources;
    addSampleRows();
    player.open<korveldb::KorvelDatabase>("user");
    engine::Director& director = engine::Director::instance();
    director.reset();
    director.setFixedDelta(1.0f / 60);
    engine::GLView::instance().setFrameSize(640, 960);
    const auto game = beginVoyage(createBoardMap(kSpots));
    engine::Scene* const scene = engine::Scene::create();
    BoardLayer* const board = BoardLayer::create(*game);
    scene->addChild(board);
    director.runScene(scene);
    int64_t spot = 1;
    std::function<void()> sailOn = [&] {
        // Spots run from 1 to 400 and round again: 1 gives 2, 400 gives 1.
        spot = spot % kSpots + 1;
        board->sail(spot, sailOn);
    };
    sailOn();
    for (auto _ : state) {
        director.drawFrame();
    }
    state.counters["spots"] = static_cast<double>(spot);
    director.reset();
    BoardRecord::getInstance().play() = {};
}
BENCHMARK(sailOverBoard)->Iterations(1200)->Unit(benchmark::kMillisecond);

}  // namespace
