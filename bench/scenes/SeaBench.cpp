// A frame at full sail, which has to take less than 4 ms, and the menu of 40 islands, which has to
// open in less than 100 ms. OpenGL's calls do nothing here.

#include <benchmark/benchmark.h>

#include "data/world/WorldMapCondition.h"
#include "db/master/MstWarpMenu.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/UserQuestModel.h"
#include "db/user/KorvelDatabase.h"
#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Scene.h"
#include "framework/core/Clock.h"
#include "scenes/world/SeaLayer.h"
#include "scenes/world/WarpMenu.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/SampleResources.h"

namespace {

// Times two things in a sample world: frames of a sea on which the ship sails to and fro, and the
// building of a warp menu. Both benchmarks make a World first, which fills the databases and
// resets the director, and add their own rows before they load the map or the list. The sea
// follows the Helm, which sail() updates by hand in each iteration before the layer is shown and
// the frame drawn.
struct World {
    World() {
        addSampleRows();
        player.open<korveldb::KorvelDatabase>("user");
        engine::Director& director = engine::Director::instance();
        director.reset();
        director.setFixedDelta(1.0f / 60);
        engine::GLView::instance().setFrameSize(640, 960);
    }
    // The body runs before the members are destroyed, so the director is reset while the databases
    // and resources still exist.
    ~World() { engine::Director::instance().reset(); }

    MasterDatabases master;
    PlayerDatabase player;
    SampleResources resources;
};

void sail(benchmark::State& state) {
    const World world;
    for (const int quest : {101, 102, 103, 104, 105}) {
        UserQuestModel::save({1, quest}, Json("{'counter':1,'clear_counter':1}"));
    }
    constexpr int kMap = WorldMapCondition::DEFAULT_MAP_TYPE_ID;
    const WorldMapData data = WorldMapData::load(kMap, WorldMap::STORY, Clock::wallSeconds());
    WorldMapMoveInfo way;
    way.init(kMap, data.areas, data.paths);
    way.setCurrentIdx(0);
    Helm helm(way, {});
    SeaLayer* const sea = SeaLayer::create(kMap, data, helm, [] { return true; });
    engine::Scene* const scene = engine::Scene::create();
    scene->addChild(sea);
    engine::Director::instance().runScene(scene);
    int direction = 1;
    double underWay = 0;
    for (auto _ : state) {
        // A helm at rest is sent the other way: 1, then -1, then 1 again. Without this the ship
        // could lie still for the remaining frames, and their mean would say little about sailing.
        if (helm.isAtRest()) {
            helm.sailOn(direction);
            direction = -direction;
        }
        helm.update(1);
        // Counted after update(), so the counter tells how many of the 1,200 frames were drawn
        // with the ship under way.
        underWay += helm.isAtRest() ? 0 : 1;
        sea->show(1);
        engine::Director::instance().drawFrame();
    }
    state.counters["frames under way"] = underWay;
}
BENCHMARK(sail)->Iterations(1200)->Unit(benchmark::kMillisecond);

void openWarpMenu(benchmark::State& state) {
    const World world;
    std::string areas;
    std::string rows;
    for (int id = 301; id <= 340; ++id) {
        const std::string comma = id == 301 ? "" : ", ";
        areas += comma + "(" + std::to_string(id) + ", 'Area::Story', 1, " + std::to_string(id) +
                 ", '島', 1, 1, 253402214400)";
        rows += comma + "(1, " + std::to_string(id) + ", " + std::to_string(id) + ")";
    }
    addRows<MstAreaModel>("areaId, areaType, mapTypeId, sortNo, name, enable, startAt, endAt",
                          areas);
    addRows<masterdb9::MstWarpMenu>("categoryId, seqNo, areaId", rows);
    size_t cells = 0;
    for (auto _ : state) {
        const auto list = loadWarpList(WorldMap::STORY, Clock::wallSeconds());
        // Starts anew in each iteration, so the counter gives the islands of one list, not the sum
        // over the iterations.
        cells = 0;
        for (const WarpTitle& title : list) {
            cells += title.cells.size();
        }
        benchmark::DoNotOptimize(WarpMenu::create(list, {}));
    }
    state.counters["islands"] = static_cast<double>(cells);
}
BENCHMARK(openWarpMenu)->Unit(benchmark::kMillisecond);

}  // namespace
