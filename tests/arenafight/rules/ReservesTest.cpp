/*
 * Checks what follows when fighters fall or are out: who replaces them, in which order, what the
 * newcomer takes over, and when a team is lost. The tests set actions, cells and states by hand on
 * a copy of a started fight. Then they call the steps that a tick would otherwise take, such as
 * dropClaims before openBoard, because the result depends on their order.
 */
#include "arenafight/rules/Reserves.h"

#include <gtest/gtest.h>

#include "arenafight/rules/Health.h"
#include "tests/kit/MadeFight.h"

using namespace arenafight;

namespace {

// The size is the interval of the skill, which limits how much gauge its owner can hold.
std::string gauge(int size) {
    return R"("active_skill":)" + madeSkill("{}", size);
}

}  // namespace

TEST(FightReserves, TakeOverPlaceTimeAndGauge) {
    MadeFight made;
    made.own = {{.position = 1}, {.position = 2, .more = gauge(10)},
                {.position = 3}, {.position = 4},
                {.position = 5}, {.position = 6, .more = gauge(5)}};
    // Who else stands around the cell decides where the newcomer goes.
    const std::vector<std::pair<std::vector<Cell>, Cell>> cases{{{}, {6, 3}},
                                                                {{{6, 3}}, {6, 2}},
                                                                {{{6, 3}, {6, 2}}, {6, 4}},
                                                                {{{6, 3}, {6, 2}, {6, 4}}, {6, 1}}};
    for (const auto& [taken, cell] : cases) {
        const Fight fight = made.start();
        FightState state = fight.state();
        for (const FighterId id : {1, 3, 4, 5}) {
            // Moves the other four far off first, so that only the cells of the case are taken.
            state[id].cell = {1, id};
        }
        for (size_t i = 0; i < taken.size(); ++i) {
            // Fighters 1, 3 and 4 take the cells in turn. A case with a fourth cell would need a
            // fourth id in this array.
            state[std::array{1, 3, 4}[i]].cell = taken[i];
        }
        Fighter& fallen = state[2];
        fallen.action = Action::Dead;
        fallen.gauge = 7;
        fallen.timerAtFall = 30.5;
        state.toReplace.own.push_back(2);
        bringReserves(state);
        const Fighter& newcomer = state[6];
        EXPECT_EQ(newcomer.cell, cell);
        // The fallen one had 7, but the newcomer's gauge holds only 5.
        EXPECT_EQ(newcomer.gauge, 5);
        EXPECT_EQ(newcomer.timers, std::vector{30.5});
        EXPECT_TRUE(state.isOnField(6) && !state.isOnField(2));
        EXPECT_TRUE(state.isEntering);
    }
}

// Those of one tick by their places, behind those who wait since an earlier one.
TEST(FightReserves, ReplaceTheFallenInTheOrderOfTheirPlaces) {
    MadeFight made;
    made.own = {{.position = 1}, {.position = 2}, {.position = 3}};
    const Fight fight = made.start();
    FightState state = fight.state();
    dropClaims(state, state[3]);
    // While somebody is entering, openBoard opens nothing, and 3 keeps waiting from this call on.
    // Then 2 and 1 drop out in one go and are sorted by place behind him, which gives 3, 1, 2.
    state.isEntering = true;
    openBoard(state);
    ASSERT_FALSE(state.board);
    dropClaims(state, state[2]);
    dropClaims(state, state[1]);
    state.isEntering = false;
    openBoard(state);
    ASSERT_TRUE(state.board);
    EXPECT_EQ(std::vector<FighterId>(state.board->fallen.begin(), state.board->fallen.end()),
              (std::vector<FighterId>{3, 1, 2}));
}

TEST(FightReserves, LeaveWhoWasOutBehindOnlyIfNobodyElseIsThere) {
    MadeFight made;
    made.other = {{.position = 1, .health = 500}, {.position = 2, .health = 300}};
    const Fight fight = made.start();
    FightState state = fight.state();
    for (const FighterId id : {9, 10}) {
        state[id].action = Action::Out;
    }
    // Fighter 9 still has 40 ticks to wait, while 10 is out with none left and so is the one who
    // can return. As soon as 10 has to wait too, nobody is there, and both are defeated at once.
    state[9].states[State::Out] = 40;
    // One is due back, so the team isn't lost.
    defeatWhoIsOut(state);
    EXPECT_EQ(state.remaining.other, 2);
    state[10].states[State::Out] = 40;
    defeatWhoIsOut(state);
    EXPECT_EQ(state.remaining.other, 0);
}

TEST(FightReserves, NoteWhenTheLastOneIsDefeatedOutsideAFightForSurvival) {
    MadeFight made;
    made.rule = R"({"rule_type":8,"limit_time":90})";
    const Fight fight = made.start();
    FightState state = fight.state();
    state[9].action = Action::Out;
    state[9].states[State::Out] = 40;
    defeatWhoIsOut(state);
    // The 90 are the limit_time of the rule.
    EXPECT_EQ(state.survivedSeconds, 90);
}
