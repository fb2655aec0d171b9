/*
 * Plays whole battles drawn from seeds and checks that they end without a fault, come out the same
 * when repeated or interrupted, and between them show a fixed list of special actions. A battle is
 * played out while its RandomBattle is constructed, so results can be read on the next line.
 * Watchers handed to it look on: TurnRecorder keeps turns for comparing two plays, SpecialsSeen
 * gathers names over many battles. Each test creates its PlayerDatabase before the first battle.
 */
#include <gtest/gtest.h>

#include <set>
#include <vector>

#include "battle/actors/Battle.h"
#include "battle/run/BattleRun.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/RandomBattle.h"
#include "tests/kit/TurnRecorder.h"

namespace Quest {
namespace {

// Which of the things that only some characters can do have been done.
struct SpecialsSeen : BattleWatcher {
    // Nothing is cleared here, so one watcher can gather over many battles.
    void begin(BattleRun&) override {}
    // Looks at each tick, because a state such as a jump may be over long before the battle is.
    void tick(BattleRun& run) override {
        const Battle& battle = *run.battle;
        const Evaluators& evaluators = battle.evaluators;
        const auto note = [this](bool isSeen, const char* name) {
            if (isSeen) {
                seen.insert(name);
            }
        };
        note(evaluators.rushRun.isRunning, "rush");
        note(battle.field.isCombined(), "combination");
        note(battle.field.status.fortressActive, "fortress");
        battle.field.allies.each([&](const Actor& ally) {
            note(ally.status.lastTapPlanned, "last tap");
            note(ally.status.cooperationSub, "cooperation");
            note(ally.versusSkill.isCooling(), "versus");
            // Whether there is such a skill is asked first, so that exceedSkill() is read only for
            // allies who have one.
            note(ally.hasExceedSkill() &&
                     ally.exceedSkill().exceedSkillStatus == ExceedStatus::Active,
                 "exceed");
            note(ally.uniqueParameter.changeActionUsed, "change");
            note(ally.uniqueAbnormalState.jumpTurns > 0, "jump");
            note(ally.uniqueAbnormalState.toyTurns > 0, "toy");
            note(ally.uniqueParameter.stealthTurns > 0, "stealth");
            // Level 0 counts as seen here, while the turn counters above must be greater than 0.
            note(ally.uniqueAbnormalState.transformLevel >= 0, "gear");
            note(ally.isHungry(), "hunger");
        });
    }
    std::set<std::string> seen;
};

}  // namespace
}  // namespace Quest

// build/release/tests/battles plays more of them.
TEST(RandomBattles, AllComeToAnEndWithSoundNumbers) {
    const PlayerDatabase player;
    for (uint32_t seed = 1; seed <= 30; ++seed) {
        EXPECT_EQ(RandomBattle(seed).fault, "") << seed;
    }
}

// Plays one seed straight through and once with interruptions, then compares the recorded turns as
// well as the winner, so a difference that leaves the result alone is still found.
static void expectSameWhenInterrupted(uint32_t seed, int interruptions = 50) {
    TurnRecorder turns;
    TurnRecorder interruptedTurns;
    const RandomBattle whole(seed, {}, 0, &turns);
    const RandomBattle interrupted(seed, {}, interruptions, &interruptedTurns);
    EXPECT_EQ(interruptedTurns.differenceTo(turns), "") << seed;
    EXPECT_EQ(interrupted.isWon, whole.isWon) << seed;
}

TEST(RandomBattles, EndTheSameHoweverOftenThePlayerLeavesThem) {
    const PlayerDatabase player;
    // These once stood still, ended as the player came back, or missed a turn.
    std::vector<uint32_t> seeds{1332, 5407, 10696};
    for (uint32_t seed = 1; seed <= 20; ++seed) {
        seeds.push_back(seed);
    }
    for (const uint32_t seed : seeds) {
        expectSameWhenInterrupted(seed);
    }
}

TEST(RandomBattles, EndTheSameWhenThePlayerLeavesEachOfTheirTurns) {
    const PlayerDatabase player;
    for (uint32_t seed = 21; seed <= 30; ++seed) {
        // Twice the default of 50 interruptions, on seeds that the test above does not use.
        expectSameWhenInterrupted(seed, 100);
    }
}

TEST(RandomBattles, EndTheSameWhenAllThatIsSeenTakesItsTime) {
    // Stands before the battles so that both plays of each seed run with it.
    const BattleAnimations animations;
    const PlayerDatabase player;
    for (const uint32_t seed : {5, 10, 16}) {
        expectSameWhenInterrupted(seed);
    }
}

TEST(RandomBattles, OneSeedGivesOneBattle) {
    const PlayerDatabase player;
    for (uint32_t seed = 1; seed <= 5; ++seed) {
        const RandomBattle first(seed);
        const RandomBattle second(seed);
        EXPECT_EQ(first.ticks, second.ticks);
        EXPECT_EQ(first.damage, second.damage);
    }
}

TEST(RandomBattles, UseWhateverACharacterCanDo) {
    const PlayerDatabase player;
    // These names must match those noted in tick() letter for letter; one that differs would send
    // the loop through all 305 seeds and then fail.
    const std::set<std::string> all{"change",  "combination", "cooperation", "exceed",   "fortress",
                                    "gear",    "hunger",      "jump",        "last tap", "rush",
                                    "stealth", "toy",         "versus"};
    Quest::SpecialsSeen specials;
    // These show one after another; should that change, more battles are needed.
    std::vector<uint32_t> seeds{5, 8, 81, 85, 205};
    for (uint32_t seed = 100; seed < 400; ++seed) {
        seeds.push_back(seed);
    }
    // Stops at the first battle that completes the set, so the 300 seeds from 100 on are only a
    // reserve.
    for (size_t i = 0; i < seeds.size() && specials.seen != all; ++i) {
        const RandomBattle battle(seeds[i], {}, 0, &specials);
        EXPECT_EQ(battle.fault, "") << seeds[i];
    }
    EXPECT_EQ(specials.seen, all);
}
