/*
 * Follows the raises of passive skills from the event that calls for them to their end, and reads
 * the result as attack, as a team's value or as health. Where events are counted by hand, pass
 * replaces the whole tick, so that no strikes mix into the counts. Durations are given in seconds
 * and pass at 40 ticks each.
 */
#include "arenafight/rules/RunningEffects.h"

#include <gtest/gtest.h>

#include "arenafight/rules/Values.h"
#include "tests/kit/MadeFight.h"

using namespace arenafight;

namespace {

std::string passive(const std::string& effect) {
    return R"("passive_skill":)" + madeSkill(effect);
}

// Triggers are judged first and effects begun last, so an event counted before the call already
// shows after a single tick. The 190 in the second test rely on this.
void pass(FightState& fight, int ticks) {
    for (; ticks > 0; --ticks) {
        judgeTriggers(fight);
        passEffects(fight);
        beginEffects(fight);
    }
}

}  // namespace

TEST(FightRaises, ComeOncePerEventAndEndByThemselves) {
    MadeFight made;
    made.own = {
        {.attack = 100,
         .more = passive(R"({"effect":{"type":1,"value":30,"second":10},)"
                         R"("trigger":{"type":7,"affect_count":2},"target":{"target_self":1}})")}};
    Fight fight = made.opened();
    FightState state = fight.state();
    EXPECT_EQ(attackOf(state[1]), 100);
    // Each call takes 100 ticks, a quarter of the 400 for which a raise of 10 s lasts.
    const auto strikeCritically = [&state] {
        state.count(1, FighterCount::Criticals);
        pass(state, 100);
    };
    strikeCritically();
    EXPECT_EQ(attackOf(state[1]), 130);
    strikeCritically();
    EXPECT_EQ(attackOf(state[1]), 160);
    // affect_count allows two raises, so the third critical strike adds nothing.
    strikeCritically();
    EXPECT_EQ(attackOf(state[1]), 160);
    // The first one began 300 ticks ago.
    pass(state, 100);
    EXPECT_EQ(attackOf(state[1]), 130);
    pass(state, 100);
    strikeCritically();
    // Both raises have ended by now, yet a new critical strike brings none: the limit counts
    // raises given, not raises that still hold.
    EXPECT_EQ(attackOf(state[1]), 100);
}

// A captain's counts begin anew after his skill.
TEST(FightRaises, ComeForEventsThatAreCountedAnew) {
    MadeFight made;
    made.own = {{.attack = 100,
                 .more = passive(R"({"effect":{"type":1,"value":30},"trigger":{"type":7},)"
                                 R"("target":{"target_self":1}})")}};
    Fight fight = made.opened();
    FightState state = fight.state();
    state.count(1, FighterCount::Criticals, 3);
    pass(state, 1);
    // Three events counted at once give three raises: 100 + 3 * 30.
    EXPECT_EQ(attackOf(state[1]), 190);
    state[1].log.clearCounts();
    // Lets the triggers see the cleared count before the next strike. The raises that already hold
    // stay, so one more makes 190 + 30 = 220.
    pass(state, 1);
    state.count(1, FighterCount::Criticals);
    pass(state, 1);
    EXPECT_EQ(attackOf(state[1]), 220);
}

TEST(FightRaises, OfAWholeTeamCountForNobodyElse) {
    MadeFight made;
    made.own = {{.more = passive(R"({"effect":{"type":8,"value":100},"target":{"team":"ALLY"}})")}};
    Fight fight = made.opened();
    EXPECT_EQ(raiseOf(fight.state(), Team::Own, Raise::Avoid), 100);
    // The raise belongs to one team and one kind of value: the other team gets nothing from it,
    // nor does another value of the same team.
    EXPECT_EQ(raiseOf(fight.state(), Team::Other, Raise::Avoid), 0);
    EXPECT_EQ(raiseOf(fight.state(), Team::Own, Raise::Attribute), 0);
}

TEST(FightRaises, OfHealthDontWoundWhoIsntThereYet) {
    MadeFight made;
    made.own = {{.position = 1,
                 .more = passive(R"({"effect":{"type":3,"value":-600,"second":1},)"
                                 R"("target":{"team":"ALLY"}})")},
                {.position = 2},
                {.position = 3},
                {.position = 4},
                {.position = 5},
                {.position = 6}};
    Fight fight = made.opened();
    // Five stand on the field and lose 600 of 1000. The sixth is in reserve and keeps his health,
    // although he belongs to the same team.
    EXPECT_EQ(fight.state()[5].health, 400);
    EXPECT_EQ(fight.state()[6].health, 1000);
}

TEST(FightRaises, OfHealthFillUpBeforeTheFightAndCutWhenTheyEnd) {
    MadeFight made;
    made.own = {
        {.health = 1000, .more = passive(R"({"effect":{"type":3,"value":500,"second":1}})")}};
    Fight fight = made.opened();
    EXPECT_EQ(fight.state()[1].health, 1500);
    // The raise lasts 1 s, or 40 ticks; 50 are sure to be past its end.
    for (int i = 0; i < 50; ++i) {
        fight.tick();
    }
    EXPECT_EQ(fight.state()[1].health, 1000);
}
