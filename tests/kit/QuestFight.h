#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

#include "battle/actors/Battle.h"
#include "battle/actors/BattleSave.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "battle/taps/Timing.h"
#include "framework/json/JsonTree.h"

// Somebody with a thousand of health and of attack, who strikes by himself once in a hundred turns.
// Allies count from 1, enemies from 11. More members end with a comma and come before these.
inline std::string fighterText(int id, const std::string& more = {}) {
    const int place = id % 10 - 1;
    return "{" + more + R"("unique_id":)" + std::to_string(id) + R"(,"character_id":)" +
           std::to_string(id) + R"(,"column":)" + std::to_string(place / 3 + 1) + R"(,"row":)" +
           std::to_string(place % 3 + 1) + R"(,"x":)" + (id > 10 ? "230" : "90") + R"(,"y":)" +
           std::to_string(230 + 30 * (place % 3)) +
           R"(,"attribute":1,"character_type":1,"health":1000,"attack_damage":1000,)"
           R"("restoration":300,"movement_speed":20,"ai":{"attack_interval":99,"start_at":99}})";
}

// A battle as the server tells of it, fought without a screen.
struct QuestFight {
    using State = Quest::DirectorState;

    // More members of the reply begin with a comma.
    QuestFight(const std::string& allies, const std::vector<std::string>& waves,
               const std::string& more = {}) {
        std::string enemies;
        for (const std::string& wave : waves) {
            enemies += (enemies.empty() ? "" : ",") + (R"({"characters":[)" + wave + "]}");
        }
        run.battle->quest.read(
            JsonTree(R"({"allies":[)" + allies + R"(],"enemies":[)" + enemies + "]" + more + "}"));
        run.battle->random = Quest::BattleRandom(1);
        run.logic->start();
    }
    explicit QuestFight(const Quest::BattleSave& save) {
        resumeBattle(*run.battle, save);
        run.resumed = std::make_unique<Quest::BattleSave>(save);
        run.logic->start();
    }

    bool reach(const std::function<bool()>& isThere, const std::function<void()>& act = {}) {
        for (int i = 0; i < 20'000; ++i) {
            if (isThere()) {
                return true;
            }
            if (act) {
                act();
            }
            run.tick();
        }
        return false;
    }
    bool reach(State state, const std::function<void()>& act = {}) {
        return reach([this, state] { return run.logic->state() == state; }, act);
    }
    // He may act, and nobody has struck yet.
    bool reachTurn() {
        return reach(
            [this] { return run.logic->mayPlayerAct() && battle().taps.attackCount == 0; });
    }
    void use(int place) {
        ASSERT_TRUE(reachTurn());
        EXPECT_TRUE(run.taps->skill(ally(place))) << place;
        EXPECT_TRUE(reach([this] { return !run.waits->any({Quest::Wait::Skill}); }));
    }
    // One after the other; then the enemies' turn passes.
    void strikeWith(const std::vector<int>& places) {
        ASSERT_TRUE(reachTurn());
        for (const int place : places) {
            EXPECT_TRUE(reach([&] { return run.taps->attack(ally(place)); }));
        }
        const int turn = battle().progress.battleTurns;
        EXPECT_TRUE(reach([&] {
            return run.logic->isOver() ||
                   (battle().progress.battleTurns > turn && run.logic->mayPlayerAct());
        }));
    }
    // The first two, and each tap is in time.
    void strikeInTime() {
        const auto isTimeFor = [this](int place) {
            return reach([&] { return judge(ally(place)) == Quest::Timing::Perfect; });
        };
        EXPECT_TRUE(run.taps->attack(ally(0)));
        ASSERT_TRUE(isTimeFor(0));
        EXPECT_TRUE(run.taps->attack(ally(1)));
        ASSERT_TRUE(isTimeFor(1));
        EXPECT_TRUE(run.taps->lastTap(ally(1), &enemy(0)));
    }

    Quest::Battle& battle() { return *run.battle; }
    Quest::BattleField& field() { return run.battle->field; }
    Quest::Actor& ally(int place) { return *field().allies.at(place); }
    Quest::Actor& enemy(int place) { return *field().enemies.at(place); }
    int64_t lostBy(int place) {
        const auto& parameter = enemy(place).parameter;
        return parameter.maxHealth - parameter.health;
    }

    Quest::BattleRun run;
};
