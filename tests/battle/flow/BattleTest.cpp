/*
 * Fights battles from texts that describe the fighters and checks how they end. Everything happens
 * in the constructor of Fought: it sets up the quest, listens for blows and moves the battle on,
 * tapping on the way, until it is over or a chosen turn is reached. The tests then read the state
 * it has left. The record of blows serves to compare two fights and to explain one that got stuck.
 */
#include <gmock/gmock.h>

#include "battle/flow/QuestAutoTap.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"
#include "tests/battle/FighterTexts.h"
#include "tests/kit/QuestFight.h"

namespace Quest {
namespace {

std::string character(int id, int health, int attack) {
    return fighterText(id, R"("health":)" + std::to_string(health) + R"(,"attack_damage":)" +
                               std::to_string(attack) +
                               R"(,"ai":{"attack_interval":2,"start_at":1},)");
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

    // Counted up by Fought, not here, so it has to be kept in step with the battle from outside.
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

// Whoever can be tapped is, one after the other, until it is over.
struct Fought : QuestFight {
    explicit Fought(const Fight& fight)
        : QuestFight(fight.allies, fight.waves,
                     R"(,"turn_limit":)" + std::to_string(fight.turnLimit)) {
        // Listening begins before the battle is moved on, so that the record holds the blows from
        // the first one.
        run.events->addListener<CommitDamage>(&chronicle);
        run.autoTap->setAutoPlay(fight.isAutoPlay);
        const auto isThere = [&] {
            // The state alone would not do, since each turn of the player passes through it. The
            // turn number has to match as well.
            return fight.until > 0 ? run.logic->state() == DirectorState::PlayerTurn &&
                                         battle().progress.battleTurns == fight.until
                                   : run.logic->isOver();
        };
        const auto act = [&] {
            // The count goes on in all states, so the distance between taps is measured in ticks
            // of the whole battle. With 12, taps can fall on ticks 0, 12, 24 and so on, if it is
            // the player's turn then.
            if (!fight.isAutoPlay && run.logic->state() == DirectorState::PlayerTurn &&
                chronicle.tick % fight.ticksBetweenTaps == 0) {
                tapNext();
            }
            ++chronicle.tick;
        };
        EXPECT_TRUE(reach(isThere, act))
            << "stands still in state " << static_cast<int>(run.logic->state()) << "\n"
            << chronicle.text;
    }

    // An ally with a negative tapOrder has not been tapped yet, and the first such one attacks.
    // Once all have been, the tap goes to whoever is attacking, and if nobody is, it does nothing.
    void tapNext() {
        const auto waits = [](const Actor& ally) { return ally.status.tapOrder < 0; };
        if (Actor* ally = field().allies.find(waits)) {
            run.taps->attack(*ally);
        } else if (Actor* attacking = battle().taps.currentAttacker.get()) {
            run.taps->lastTap(*attacking, nullptr);
        }
    }

    Chronicle chronicle;
};

const std::string kCrew =
    character(1, 1000, 50) + "," + character(2, 1000, 40) + "," + character(3, 1000, 30);

TEST(BattleTest, ATapFellsTheOnlyEnemy) {
    const Fought fought({character(1, 1000, 500), {character(11, 10, 1)}});
    EXPECT_TRUE(fought.run.logic->isCleared());
    EXPECT_EQ(fought.run.battle->progress.battleTurns, 1);
}

TEST(BattleTest, GoesOnFromWaveToWaveWhileTheEnemiesStrikeBack) {
    const std::string wave = character(11, 300, 20) + "," + character(12, 300, 20);
    const Fought fought({kCrew, {wave, wave}});
    EXPECT_TRUE(fought.run.logic->isCleared());
    // Waves are counted from 0, so this is the second one.
    EXPECT_EQ(fought.run.battle->progress.wave, 1);
    EXPECT_GT(fought.run.battle->progress.battleTurns, 2);
    // The three allies bring 1000 each, and anything below 3000 shows that they were hit.
    EXPECT_LT(fought.run.battle->field.status.teamHp, 3000);
    EXPECT_THAT(fought.chronicle.text, testing::HasSubstr("11 hits"));
}

TEST(BattleTest, TheTurnThatWinsAWaveCountsInTheNextOne) {
    const Fought fought({.allies = character(1, 1000, 500),
                         .waves = {character(11, 10, 1), character(12, 10, 1)},
                         .until = 2});
    const TeamStatus& party = fought.run.battle->field.status;
    // Turn 2 already belongs to the second wave. The numbers of turn 1, which won the first, must
    // not have been cleared in between.
    EXPECT_EQ(party.killTurnCount, 1);
    EXPECT_GT(party.lastTurnDamage, 0);
    EXPECT_EQ(fought.run.battle->quest.result.turnsPerWave, std::vector{1});
}

TEST(BattleTest, ASkillThatOpensAWaveCostsNothing) {
    const std::string captain = captainWith(R"({"type":63})") +
                                R"("attack_damage":5,"ability_id":7,)" +
                                skill(R"({"type":2,"value":100,"location":"all"})", 3);
    const Fought fought(
        {.allies = fighterText(1, captain), .waves = {character(11, 1000, 1)}, .until = 1});
    const Battle& battle = *fought.run.battle;
    EXPECT_LT(battle.field.enemies.at(0)->parameter.health, 1000);
    // The skill has struck and counts as used under its id 7, yet its 3 turns of waiting are
    // untouched.
    EXPECT_EQ(battle.field.allies.at(0)->skill.remainingTurns, 3);
    EXPECT_EQ(battle.quest.result.skillUses, std::vector{7});
}

TEST(BattleTest, IsLostWhenThePartyFalls) {
    const Fought fought({character(1, 100, 1), {character(11, 100000, 60)}});
    EXPECT_FALSE(fought.run.logic->isCleared());
    EXPECT_EQ(fought.run.battle->field.status.teamHp, 0);
}

TEST(BattleTest, IsLostWhenItsTurnsRunOut) {
    const std::string enemy = character(11, 1000, 1);
    // The same fight twice, too short with 2 turns and long enough with 20, so that the limit
    // alone decides.
    for (const int limit : {2, 20}) {
        const Fought fought(
            {.allies = character(1, 1000, 200), .waves = {enemy}, .turnLimit = limit});
        EXPECT_EQ(fought.run.logic->isCleared(), limit == 20) << limit;
    }
}

TEST(BattleTest, AutoPlayTapsForThePlayer) {
    const std::string wave = character(11, 700, 20) + "," + character(12, 700, 20);
    const Fought fought({.allies = kCrew, .waves = {wave}, .isAutoPlay = true});
    EXPECT_TRUE(fought.run.logic->isCleared());
    EXPECT_TRUE(fought.run.autoTap->wasUsed());
    // Three allies who each attack once per turn: no tap was left out and none was made twice.
    EXPECT_EQ(fought.run.battle->progress.attacks, 3 * fought.run.battle->progress.battleTurns);
}

TEST(BattleTest, OneSeedAndOneScriptGiveOneBattle) {
    for (const int ticks : {3, 12, 40}) {
        SCOPED_TRACE(ticks);
        const std::string wave = character(11, 900, 20) + "," + character(12, 700, 20);
        const Fight fight{kCrew, {wave, wave}, ticks};
        // Each distance between taps is fought twice and compared only with itself. As the text
        // holds the ticks, the blows must agree in time as well as in order and amount.
        EXPECT_EQ(Fought(fight).chronicle.text, Fought(fight).chronicle.text);
    }
}

}  // namespace
}  // namespace Quest
