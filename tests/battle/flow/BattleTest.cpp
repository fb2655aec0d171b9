#include <gmock/gmock.h>

#include "battle/actors/Battle.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"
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

struct Fight {
    std::string allies;
    std::vector<std::string> waves;
    int ticksBetweenTaps = 12;
    bool isAutoPlay = false;
    int turnLimit = -1;
    // In which player's turn the battle is looked at; without one it is fought to its end.
    int until = 0;
};

// A battle without a screen. Whoever can be tapped is, one after the other, until it is over.
struct Fought {
    explicit Fought(const Fight& fight) {
        std::string waves;
        for (const std::string& wave : fight.waves) {
            waves += (waves.empty() ? "" : ",") + ("{\"characters\":[" + wave + "]}");
        }
        const JsonTree reply("{\"allies\":[" + fight.allies + "],\"enemies\":[" + waves + "]}");
        run.battle->quest.read(reply);
        run.battle->quest.turnLimit = fight.turnLimit;
        run.battle->random = BattleRandom(1);
        run.events->addListener<CommitDamage>(&chronicle);
        run.logic->start();
        run.autoTap->setAutoPlay(fight.isAutoPlay);
        const auto isThere = [&] {
            return fight.until > 0 ? run.logic->state() == DirectorState::PlayerTurn &&
                                         run.battle->progress.battleTurns == fight.until
                                   : run.logic->isOver();
        };
        for (; chronicle.tick < 20000 && !isThere(); ++chronicle.tick) {
            if (!fight.isAutoPlay && run.logic->state() == DirectorState::PlayerTurn &&
                chronicle.tick % fight.ticksBetweenTaps == 0) {
                tapNext();
            }
            run.tick();
        }
        EXPECT_TRUE(isThere()) << "stands still in state " << static_cast<int>(run.logic->state())
                               << "\n"
                               << chronicle.text;
    }

    void tapNext() {
        const auto waits = [](const Actor& ally) { return ally.status.tapOrder < 0; };
        if (Actor* ally = run.battle->field.allies.find(waits)) {
            run.taps->attack(*ally);
        } else if (Actor* attacking = run.battle->taps.currentAttacker.get()) {
            run.taps->lastTap(*attacking, nullptr);
        }
    }

    BattleRun run;
    Chronicle chronicle;
};

const std::string kCrew = character(1, 1, 1, 1000, 50) + "," + character(2, 1, 2, 1000, 40) + "," +
                          character(3, 2, 1, 1000, 30);

TEST(BattleTest, ATapFellsTheOnlyEnemy) {
    const Fought fought({character(1, 1, 1, 1000, 500), {character(11, 1, 1, 10, 1)}});
    EXPECT_TRUE(fought.run.logic->isCleared());
    EXPECT_EQ(fought.run.battle->progress.battleTurns, 1);
}

TEST(BattleTest, GoesOnFromWaveToWaveWhileTheEnemiesStrikeBack) {
    const std::string wave = character(11, 1, 1, 300, 20) + "," + character(12, 1, 2, 300, 20);
    const Fought fought({kCrew, {wave, wave}});
    EXPECT_TRUE(fought.run.logic->isCleared());
    EXPECT_EQ(fought.run.battle->progress.wave, 1);
    EXPECT_GT(fought.run.battle->progress.battleTurns, 2);
    EXPECT_LT(fought.run.battle->field.status.teamHp, 3000);
    EXPECT_THAT(fought.chronicle.text, testing::HasSubstr("11 hits"));
}

TEST(BattleTest, TheTurnThatWinsAWaveCountsInTheNextOne) {
    const Fought fought({.allies = character(1, 1, 1, 1000, 500),
                         .waves = {character(11, 1, 1, 10, 1), character(12, 1, 1, 10, 1)},
                         .until = 2});
    const TeamStatus& party = fought.run.battle->field.status;
    EXPECT_EQ(party.killTurnCount, 1);
    EXPECT_GT(party.lastTurnDamage, 0);
    EXPECT_EQ(fought.run.battle->quest.result.turnsPerWave, std::vector{1});
}

TEST(BattleTest, ASkillThatOpensAWaveCostsNothing) {
    std::string captain = character(1, 1, 1, 1000, 5);
    captain.pop_back();
    captain += R"(,"ability_id":7,"ability":{"interval":9,"start_at":3,
        "effects":[{"type":2,"value":100,"location":"all"}]},
        "leader_skill_active":true,"leader_skill":{"effects":[{"type":63}]}})";
    const Fought fought({.allies = captain, .waves = {character(11, 1, 1, 1000, 1)}, .until = 1});
    const Battle& battle = *fought.run.battle;
    EXPECT_LT(battle.field.enemies.at(0)->parameter.health, 1000);
    EXPECT_EQ(battle.field.allies.at(0)->skill.remainingTurns, 3);
    EXPECT_EQ(battle.quest.result.skillUses, std::vector{7});
}

TEST(BattleTest, IsLostWhenThePartyFalls) {
    const Fought fought({character(1, 1, 1, 100, 1), {character(11, 1, 1, 100000, 60)}});
    EXPECT_FALSE(fought.run.logic->isCleared());
    EXPECT_EQ(fought.run.battle->field.status.teamHp, 0);
}

TEST(BattleTest, IsLostWhenItsTurnsRunOut) {
    const std::string enemy = character(11, 1, 1, 1000, 1);
    for (const int limit : {2, 20}) {
        const Fought fought(
            {.allies = character(1, 1, 1, 1000, 200), .waves = {enemy}, .turnLimit = limit});
        EXPECT_EQ(fought.run.logic->isCleared(), limit == 20) << limit;
    }
}

TEST(BattleTest, AutoPlayTapsForThePlayer) {
    const std::string wave = character(11, 1, 1, 700, 20) + "," + character(12, 1, 2, 700, 20);
    const Fought fought({.allies = kCrew, .waves = {wave}, .isAutoPlay = true});
    EXPECT_TRUE(fought.run.logic->isCleared());
    EXPECT_TRUE(fought.run.autoTap->wasUsed());
    EXPECT_EQ(fought.run.battle->progress.attacks, 3 * fought.run.battle->progress.battleTurns);
}

TEST(BattleTest, OneSeedAndOneScriptGiveOneBattle) {
    for (const int ticks : {3, 12, 40}) {
        SCOPED_TRACE(ticks);
        const std::string wave = character(11, 1, 1, 900, 20) + "," + character(12, 1, 2, 700, 20);
        const Fight fight{kCrew, {wave, wave}, ticks};
        EXPECT_EQ(Fought(fight).chronicle.text, Fought(fight).chronicle.text);
    }
}

}  // namespace
}  // namespace Quest
