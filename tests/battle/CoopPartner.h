/*
 * Sets up the other side of a coop fight as a second BattleRun in the test's own process. The
 * quest's answer supplies the enemies and the partner's crew, the player's crew is read separately
 * as the partner's deck, and a TestLink in the shared room connects the hub.
 */
#pragma once

#include <memory>
#include <string>

#include "battle/actors/Battle.h"
#include "battle/flow/QuestLogic.h"
#include "battle/partner/PartnerHub.h"
#include "battle/run/BattleRun.h"
#include "data/user/UserDataManager.h"
#include "framework/json/JsonTree.h"
#include "tests/battle/FighterTexts.h"
#include "tests/kit/TestLink.h"

// Somebody with whom the phone's player fights, within the same process.
namespace Quest {

constexpr int64_t kOther = 77;

// A battle of this crew against two.
inline std::string coopAnswer(const std::string& crew) {
    // Enemy ids 11 and 12 are above 9, so fighter gives both of them character 2.
    return R"({"user_quest_id":1,"background":{"file_list":["sample_battle_sea.ssd"]},)"
           R"("sounds":{"normal":"","boss":""},"coop":{"write_interval_msec":100},"allies":[)" +
           crew + R"(],"enemies":[{"wave":1,"characters":[)" + fighter(11, 1, 1, 230) + "," +
           fighter(12, 1, 2, 250) + "]}]}";
}

// The partner's game, with his crew and the player's.
inline std::unique_ptr<BattleRun> joinAsPartner(TestRoom& room, const std::string& crew,
                                                const std::string& players, bool isTurnFirst) {
    auto run = std::make_unique<BattleRun>();
    CoopBattle& coop = run->battle->quest.multiBattleData;
    coop.isMultiBattle = true;
    coop.isTurnFirst = isTurnFirst;
    coop.partnerUserId = UserDataManager::getInstance().createUserData().getUserId();
    run->battle->quest.read(JsonTree(coopAnswer(crew)));
    coop.readPartnerDeck(JsonTree("{\"coop_allies\":[" + players + "]}"));
    // The hub has to be in place before start and before reportLoaded, which is called through it.
    run->partner =
        std::make_unique<PartnerHub>(*run, kOther, std::make_unique<TestLink>(room, kOther));
    run->logic->start();
    run->partner->reportLoaded();
    return run;
}

}  // namespace Quest
