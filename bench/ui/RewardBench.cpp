// Opens the rewards of an event with 500 goals: what is asked of the tables, and the list. That has
// to take less than 50 ms.

#include <benchmark/benchmark.h>

#include "db/models/master/trail/MstTrailEventBossRewardModel.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/SampleResources.h"
#include "ui/reward/RewardTables.h"
#include "ui/scene/RZNormalScene.h"

namespace {

void openRewards(benchmark::State& state) {
    const MasterDatabases master;
    const SampleResources resources;
    std::string rows;
    for (int level = 1; level <= 500; ++level) {
        for (const char* const gift : {"Jewel", "GiftItem::Money", "Item::QuestKey"}) {
            rows +=
                (rows.empty() ? "(1, " : ", (1, ") + std::to_string(level) + ", '" + gift + "', 5)";
        }
    }
    addRows<MstTrailEventBossRewardModel>("trailEventId, level, contentType, quantity", rows);
    RZNormalScene scene;
    for (auto _ : state) {
        benchmark::DoNotOptimize(
            RewardGroupList::create({.ground = "trail_base_reward_list.png", .size = {260, 81}},
                                    RewardTables::trail(1, 250), {0, 0, 300, 290}, scene.popups()));
    }
}
BENCHMARK(openRewards)->Unit(benchmark::kMillisecond);

}  // namespace
