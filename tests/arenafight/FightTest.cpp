/*
 * Computes fights tick by tick from made descriptions and checks the order, ticks and values of
 * their events. MadeFight describes the two teams, start() or opened() makes a Fight of them, and
 * runTo() ticks on to the next event of a kind, so successive calls also check the order. Own
 * fighters are numbered from 1, the others from 9, and the own captain is 17. The last tests run
 * fights from seeds, to check bounds and copies.
 */
#include "arenafight/Fight.h"

#include <gtest/gtest.h>

#include "arenafight/rules/Triggers.h"
#include "arenafight/state/Field.h"
#include "tests/kit/MadeFight.h"
#include "tests/kit/RandomFight.h"

using namespace arenafight;

TEST(Fight, DrawsTheSameEverywhere) {
    FightRandom random(5489);
    // Held against fixed numbers, because two generators within one build would agree even where
    // platforms differ.
    for (const int expected : {1351727964, 581869302, 1742863086, 1438850937, 545404204}) {
        EXPECT_EQ(random.draw(), expected);
    }
}

TEST(Fight, LetsTheFasterOneStrikeFirst) {
    Fight fight = MadeFight().start();
    const FightEvent harm = runTo(fight, EventKind::Harm);
    EXPECT_EQ(harm.text(), "24 Harm 1 9 95");
    while (fight.state().ticks < 33) {
        fight.tick();
    }
    EXPECT_EQ(fight.events().front().value, static_cast<int>(MotionKind::Finish));
    const FightEvent next = runTo(fight, EventKind::OrderChanged);
    EXPECT_EQ(next.tick, 66);
    EXPECT_GT(fight.state()[9].motions.size(), 1u);
}

// Nobody runs around the one whom he wants to harm.
TEST(Fight, LetsEachTeamActFromItsOwnSide) {
    const MadeFighter acts{.speed = 12,
                           .more =
                               R"("pirates_behavior_patterns":[{"target_type":1,"behaviors":[)"
                               R"({"data_json":{"behavior_type":2,"data":[{"effect":)"
                               R"({"type":1,"coefficient":1},"target":{"team":"ENEMY"}}]}}]}])"};
    const struct {
        MadeFighter own;
        MadeFighter other;
        FighterId who;
        Cell from;
    } cases[]{{acts, {.speed = 0}, 1, {8, 2}}, {{.speed = 0}, acts, 9, {7, 2}}};
    // The same fighter acts once on each side. The opponent has speed 0, so the first effect done
    // is that of the fighter in question, and his cell shows where he acted from.
    for (const auto& [own, other, who, from] : cases) {
        MadeFight made;
        made.own = {own};
        made.other = {other};
        Fight fight = made.start();
        EXPECT_EQ(runTo(fight, EventKind::EffectDone).by, who);
        EXPECT_EQ(fight.state()[who].place, placeOf(from)) << who;
    }
}

TEST(Fight, FillsGaugesByTheirSpeed) {
    MadeFight made;
    made.own = {{.speed = 0,
                 .more = R"("active_skill":)" + madeSkill("{}", 3) + R"(,"passive_skill":)" +
                         madeSkill(R"({"effect":{"type":12,"value":100}})")}};
    made.other = {{.speed = 0}};
    Fight fight = made.start();
    std::vector<int> ticks;
    // The first tick() call counts as -2, so the 40 below is the 43rd call. The first point of the
    // gauge takes 40 ticks, the next two 20 each.
    for (int clock = -3, gauge = 0; gauge < 3; ++clock) {
        fight.tick();
        if (fight.state()[1].gauge > gauge) {
            gauge = fight.state()[1].gauge;
            ticks.push_back(clock + 1);
        }
        // The loop ends when the gauge reaches 3; this stops it if the gauge doesn't fill.
        ASSERT_LT(clock, 200);
    }
    // One turn stops nobody's clock.
    EXPECT_EQ(ticks, (std::vector{40, 60, 80}));
}

TEST(Fight, PlaysSkillsStepByStepWhileTheClockStands) {
    MadeFight made;
    made.own = {
        {.attack = 400,
         .more = R"("active_skill":)" +
                 madeSkill(R"({"effect":{"type":1,"coefficient":1},"target":{"team":"ENEMY"}},)"
                           R"({"effect":{"type":7,"value":50},"target":{"team":"ENEMY"}})",
                           0)}};
    Fight fight = made.start();
    const int begun = runTo(fight, EventKind::SkillBegins).tick;
    // Noted in the tick in which the skill begins. It has to be the same five ticks later, when
    // the skill ends, and the tick after that takes 1 from it again.
    const int limit = fight.state().limit;
    EXPECT_EQ(runTo(fight, EventKind::EffectChosen).tick, begun + 1);
    EXPECT_EQ(runTo(fight, EventKind::EffectDone).tick, begun + 2);
    EXPECT_EQ(runTo(fight, EventKind::EffectChosen).tick, begun + 3);
    EXPECT_EQ(runTo(fight, EventKind::EffectDone).tick, begun + 4);
    EXPECT_EQ(runTo(fight, EventKind::SkillEnds).tick, begun + 5);
    EXPECT_EQ(fight.state().limit, limit);
    fight.tick();
    EXPECT_EQ(fight.state().limit, limit - 1);
}

TEST(Fight, BindsWhoDoesntResist) {
    MadeFight made;
    made.own = {
        {.more = R"("active_skill":)" +
                 madeSkill(R"({"effect":{"type":22,"second":2},"target":{"team":"ENEMY"}})", 0)}};
    Fight fight = made.start();
    const FightEvent bind = runTo(fight, EventKind::StateBegins);
    // The 2 seconds of the effect are told as 80, which is 40 for each second.
    EXPECT_EQ(bind.detail, 80);
    EXPECT_EQ(fight.state()[9].timers, std::vector{0.0});
    // The rate of 1 leaves nothing to chance: the same skill is now resisted.
    made.other = {{.more = R"("ability":)" + madeSkill(R"({"effect":{"type":1,"rate":1}})")}};
    fight = made.start();
    EXPECT_EQ(runTo(fight, EventKind::Resisted).who, 9);
    // A resisted effect still ends with its event, but with the value 0.
    EXPECT_EQ(runTo(fight, EventKind::EffectDone).value, 0);
    EXPECT_FALSE(fight.state()[9].has(State::Bound));
}

TEST(Fight, LetsTheCaptainUseHisSkillWhenHeIsToldTo) {
    MadeFight made;
    made.ownTeam =
        R"("user_pirates_gp_party_leader_character":)" +
        MadeFighter{.more =
                        R"("gp_ability":{"burst":)" +
                        madeSkill(R"({"effect":{"type":2,"value":70},"target":{"team":"ENEMY"}})",
                                  0, R"("limit":1,"condition":{"data":[{"trigger":{"type":0}}]})") +
                        "}"}
            .text();
    for (const GameMode game : {GameMode::GrandParty, GameMode::Ordinary}) {
        Fight fight = made.opened({.game = game});
        // Asked for before the first tick. In the ordinary game this has no effect: no skill is
        // expected to begin, and the 0 below is no fighter's number.
        fight.reserveCaptainSkill();
        const bool isGrandParty = game == GameMode::GrandParty;
        EXPECT_EQ(runTo(fight, EventKind::SkillBegins).by, isGrandParty ? 17 : 0);
        // The one use is still there when the skill begins and is gone when it ends.
        EXPECT_EQ(fight.state()[17].log.usesLeft, 1);
        EXPECT_EQ(runTo(fight, EventKind::SkillEnds).by, isGrandParty ? 17 : 0);
        EXPECT_EQ(fight.state()[17].log.usesLeft, isGrandParty ? 0 : 1);
    }
}

TEST(Fight, LetsTheCaptainsGaugeFillAtExactlyTheHitThatIsDue) {
    MadeFight made;
    const std::string slower =
        madeSkill(R"({"effect":{"type":16,"coefficient":0.2},"target":{"team":"ALLY"}})");
    made.own = {{.more = R"("passive_skill":)" + slower}};
    made.ownTeam =
        R"("user_pirates_gp_party_leader_character":)" +
        MadeFighter{
            .more =
                R"("gp_ability":{"burst":)" +
                madeSkill("{}", 0, R"("condition":{"data":[{"trigger":{"type":14,"value":5}}]})") +
                "}"}
            .text();
    Fight fight = made.opened({.game = GameMode::GrandParty});
    // A copy, so the hits added by hand don't change the fight itself.
    FightState state = fight.state();
    Fighter& captain = state[CAPTAINS.own];
    captain.log.add(FighterCount::HitsTaken, 5);
    EXPECT_LT(captainReadiness(state, Team::Own), 1);
    captain.log.add(FighterCount::HitsTaken);
    // The trigger asks for 5 hits, and the passive skill adds a fifth: 5 * 1.2 = 6. After 5 hits
    // the gauge is below 1, and the sixth must make it exactly 1, with no rounding error left
    // under it.
    EXPECT_EQ(captainReadiness(state, Team::Own), 1);
}

TEST(Fight, ReportsWhoFell) {
    MadeFight made;
    // So strong and fast that the fight is decided with the other fighter fallen and none of his
    // own team.
    made.own = {{.attack = 5000, .speed = 50, .more = R"("character_id":4)"}};
    made.other = {{.more = R"("character_id":5)"}};
    Fight fight = made.start();
    EXPECT_EQ(runTo(fight, EventKind::Decided).value, static_cast<int>(Team::Own));
    const FightResult result = fight.result();
    EXPECT_TRUE(result.isWon);
    EXPECT_EQ(result.battleId, 1);
    EXPECT_TRUE(result.own.fallenCharacterIds.empty());
    // Names the character's id, 5, and not the fighter's number in the fight, 9.
    EXPECT_EQ(result.other.fallenCharacterIds, std::vector{5});
    EXPECT_EQ(result.own.fighters.front().log[FighterCount::EnemiesFallen], 1);
    EXPECT_GE(result.damage, 1000);
}

// Tens of thousands more are computed by the program of tests/fights.cpp.
TEST(Fight, EndsWithAllNumbersInTheirBounds) {
    // Fixed seeds make a failing fight repeatable; the message names the seed and the tick.
    for (uint32_t seed = 1; seed <= 40; ++seed) {
        const RandomFight fight(seed);
        EXPECT_EQ(fight.fault, "") << "seed " << seed << ", tick " << fight.ticks;
    }
}

TEST(Fight, GoesOnAlikeFromACopy) {
    for (uint32_t seed = 50; seed < 60; ++seed) {
        Fight fight(*FightDescription::read(RandomFight::description(seed)),
                    RandomFight::facts(seed), RandomFight::mode(seed));
        // Copies in the middle of the fight, so that running timers, gauges and the state of the
        // random numbers have to come along. Anything left out, or shared between the two, could
        // make the logs differ.
        for (int i = 0; i < 700; ++i) {
            fight.tick();
        }
        const Fight copy = fight;
        EXPECT_EQ(logOf(fight), logOf(copy)) << "seed " << seed;
    }
}
