// Opens the list of 200 quests for two: what is asked of the tables, and the screen up to its first
// picture. That has to take less than 100 ms.

#include <benchmark/benchmark.h>

#include <algorithm>

#include "db/master/MstQuest.h"
#include "db/models/master/coop/MstCoopAdventureModel.h"
#include "db/models/master/coop/MstCoopQuestModel.h"
#include "db/user/KorvelDatabase.h"
#include "engine/Director.h"
#include "engine/Scene.h"
#include "scenes/coop/CoopQuestScene.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/SampleResources.h"
#include "ui/social/RowList.h"

namespace {

// With its rows.
bool hasList(const engine::Node& node) {
    // Null for a node of another type. A list without rows doesn't count, but the search goes on
    // among its children, as it does among those of other nodes.
    const auto* const list = dynamic_cast<const RowList*>(&node);
    return (list && list->getChildrenCount() > 0) ||
           std::ranges::any_of(node.getChildren(),
                               [](const auto& child) { return hasList(*child); });
}

bool isThere(const engine::Scene* scene) {
    // The scene has to be the running one first: until the director has changed over to it, its
    // nodes aren't searched.
    return engine::Director::instance().getRunningScene() == scene && hasList(*scene);
}

void openCoopQuests(benchmark::State& state) {
    const MasterDatabases master;
    PlayerDatabase player;
    player.open<korveldb::KorvelDatabase>("user");
    const SampleResources resources;
    std::string quests;
    std::string forTwo;
    for (int number = 1; number <= 200; ++number) {
        const std::string begin = number == 1 ? "(" : ",(";
        // From 12001 to 12200, the same in both tables, so that each quest has its entry for two.
        // The first rows are (12000,12001,1,'二人の冒険12001',2,6,1,1,1) and (12001,1,2,0).
        const std::string id = std::to_string(12'000 + number);
        quests += begin + "12000," + id + "," + std::to_string(number) + ",'二人の冒険" + id +
                  "',2,6,1,1,1)";
        forTwo += begin + id + ",1,2,0)";
    }
    addRows<masterdb3::MstQuest>(
        "areaId, questId, sortNo, questName, battle, stamina, repeatable, enable, coop", quests);
    addRows<MstCoopQuestModel>("questId, category, rewardGreatFeastStone, coopQuestGroupId",
                               forTwo);
    addRows<MstCoopAdventureModel>(
        "serverId, seasonCode, startAt, endAt, displayEndAt, eventCategory",
        "(1, 1, 1, 253402214400, 253402214400, 3)");
    for (auto _ : state) {
        engine::Scene* const scene = RZSceneBase::createLtSceneBaseScene(new CoopQuestScene);
        engine::Director::instance().replaceScene(scene);
        int frames = 0;
        // Draws at least one frame and stops as soon as the rows are there. After 1,000 frames it
        // gives up, so that a list that doesn't come ends in an error, not in an endless loop.
        do {
            engine::Director::instance().drawFrame();
        } while (!isThere(scene) && ++frames < 1000);
        if (!isThere(scene)) {
            state.SkipWithError("no list");
        }
    }
    // The director is reset while the databases and resources that the scene was built with still
    // exist.
    engine::Director::instance().reset();
}
BENCHMARK(openCoopQuests)->Unit(benchmark::kMillisecond);

}  // namespace
