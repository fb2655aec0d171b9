#include "battle/actors/Battle.h"
#include "battle/flow/BattleEvents.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/EventManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "framework/json/JsonTree.h"

namespace Quest {
namespace {

std::string character(int id, int column, int row, int health, int attack) {
    return "{\"unique_id\":" + std::to_string(id) + ",\"character_id\":" + std::to_string(id) +
           ",\"column\":" + std::to_string(column) + ",\"row\":" + std::to_string(row) +
           ",\"x\":" + std::to_string(id < 10 ? 90 : 230) +
           ",\"y\":" + std::to_string(230 + row * 30) + ",\"health\":" + std::to_string(health) +
           ",\"attack_damage\":" + std::to_string(attack) +
           ",\"movement_speed\":20,\"ai\":{\"attack_interval\":2,\"start_at\":1}}";
}

// Writes down each blow, with the tick in which it was told.
class Chronicle : public WeakTarget, public Hears<CommitDamage> {
public:
    void hear(const CommitDamage& event) override {
        text += std::to_string(tick) + ": " +
                std::to_string(event.attacker->parameter.characterId) + " hits " +
                std::to_string(event.target->parameter.characterId) + " for " +
                std::to_string(event.amount) + "\n";
    }

    int tick = 0;
    std::string text;
};

class BattleTest : public testing::Test {
protected:
    void fill(const std::string& allies, const std::vector<std::string>& waves) {
        std::string enemies;
        for (const std::string& wave : waves) {
            enemies +=
                (enemies.empty() ? "" : ",") + ("{\"wave\":1,\"characters\":[" + wave) + "]}";
        }
        const JsonTree reply("{\"user_quest_id\":7,\"allies\":[" + allies + "],\"enemies\":[" +
                             enemies + "]}");
        run.battle->quest.read(ServerObject(reply));
        run.battle->random = BattleRandom(1);
        run.events->addListener<CommitDamage>(&chronicle);
        run.logic->start();
    }

    // Taps all who can be tapped, one every few ticks, until the battle is over.
    bool fight(int ticksBetweenTaps = 12, int limit = 20000) {
        for (chronicle.tick = 0; chronicle.tick < limit; ++chronicle.tick) {
            if (run.logic->isOver()) {
                return true;
            }
            if (run.logic->state() == DirectorState::PlayerTurn &&
                chronicle.tick % ticksBetweenTaps == 0) {
                const auto waits = [](const Actor& ally) { return ally.status.tapOrder < 0; };
                if (Actor* ally = run.battle->field.allies.find(waits)) {
                    run.taps->attack(*ally);
                }
            }
            run.tick();
        }
        return false;
    }

    BattleRun run;
    Chronicle chronicle;
};

TEST_F(BattleTest, ATapFellsTheOnlyEnemy) {
    fill(character(1, 1, 1, 1000, 500), {character(11, 1, 1, 10, 1)});
    EXPECT_TRUE(fight()) << "stands in state " << static_cast<int>(run.logic->state());
    EXPECT_TRUE(run.logic->isCleared());
    EXPECT_EQ(run.battle->progress.waveTurns, 0);
    EXPECT_NE(chronicle.text, "");
}

}  // namespace
}  // namespace Quest
