#include <gmock/gmock.h>

#include "battle/bars/StatusChip.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"
#include "battle/rules/Strength.h"
#include "battle/taps/Targets.h"
#include "battle/taps/Timing.h"
#include "tests/kit/QuestFight.h"

// Skills as the server tells them, used in a battle. What they change is asked of the battle.
namespace Quest {
namespace {

std::string skill(const std::string& effects, const std::string& more = {}) {
    return R"("ability_id":1,"ability":{"interval":9,"start_at":0,"effects":[)" + effects + "]" +
           more + "},";
}

std::string captainSkill(const std::string& effects) {
    return R"("leader_skill_active":true,"leader_skill":{"effects":[)" + effects + "]},";
}

const std::string kLong = R"("health":1000000,)";

TEST(PlayedSkills, CountInTheStrengthThatNoStateHasRaised) {
    const std::string raise = R"({"type":8,"coefficient":2,"turn":3})";
    const std::string raiseHealing = R"({"type":10,"coefficient":2,"turn":3})";
    const struct {
        const char* name;
        std::string effect;
        int64_t hurt = 0;
        int64_t healed = 0;
    } cases[]{
        {"a blow", R"({"type":1,"coefficient":10,"location":"single"})", 10'000},
        {"healing", R"({"type":4,"coefficient":10})", 0, 3000},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        QuestFight fight(
            fighterText(1, captainSkill(R"({"type":1,"coefficient":3})") + skill(each.effect)) +
                "," + fighterText(2, kLong + skill(raise + "," + raiseHealing)),
            {fighterText(11, R"("health":1900000,)")});
        fight.use(1);
        EXPECT_EQ(attackWithStates(fight.battle(), fight.ally(0)), 6000);
        fight.field().status.teamHp = 1;
        fight.use(0);
        EXPECT_EQ(fight.lostBy(0), each.hurt);
        EXPECT_EQ(fight.field().status.teamHp, 1 + each.healed);
    }
}

TEST(PlayedSkills, FellOnlyWhomTheOwnStrengthCouldFell) {
    const std::string strong = captainSkill(R"({"type":1,"coefficient":3})");
    for (const bool isWeak : {false, true}) {
        QuestFight fight(
            fighterText(1, strong + skill(R"({"type":84,"coefficient":2,"location":"single"})")),
            {fighterText(11, isWeak ? R"("health":2000,)" : R"("health":2001,)")});
        ASSERT_TRUE(fight.reachTurn());
        EXPECT_EQ(fight.run.taps->skill(fight.ally(0)), isWeak);
    }
}

TEST(PlayedSkills, ThatHadToWaitActWhenTheirMomentComes) {
    QuestFight fight(fighterText(1, R"("exceed_trademark_skill":{"name":"Beyond","level":1,
            "conditions":[{"type":8,"turn":1}],
            "effects":[{"type":2,"value":30,"location":"single"}]},)") +
                         "," + fighterText(2),
                     {fighterText(11, kLong)});
    fight.strikeWith({1});
    const auto isReady = [&] {
        return fight.ally(0).exceedSkill().exceedSkillStatus == ExceedStatus::Ready;
    };
    ASSERT_TRUE(fight.reach([&] { return isReady() && fight.run.logic->mayPlayerAct(); }));
    const int64_t before = fight.lostBy(0);
    EXPECT_TRUE(fight.run.taps->specialAction(fight.ally(0)));
    EXPECT_TRUE(fight.reach([&] { return fight.lostBy(0) > before; }));
    EXPECT_EQ(fight.lostBy(0), before + 30);
}

TEST(PlayedSkills, StrikeTheMarkedEnemyAgainAfterABarrage) {
    QuestFight fight(
        fighterText(1, skill(R"({"type":79,"value":1,"hit":8,"location":"random"},
                                {"type":2,"value":500,"location":"single"})")),
        {fighterText(11, kLong) + "," + fighterText(12, kLong) + "," + fighterText(13, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    for (int marked = 0; marked < 3; ++marked) {
        fight.ally(0).skill.remainingTurns = 0;
        moveCursor(fight.battle(), &fight.enemy(marked));
        const int64_t before = fight.lostBy(marked);
        fight.use(0);
        EXPECT_GE(fight.lostBy(marked), before + 500) << marked;
    }
}

TEST(PlayedSkills, ChangeTypes) {
    QuestFight fight(fighterText(1, skill(R"({"type":249,"turn":2,"main_from":[1],"main_to":5})")),
                     {fighterText(11)});
    const CharacterType own = typeInForce(fight.field(), fight.ally(0));
    fight.use(0);
    const AbnormalState& state = fight.field().status.state(StateKind::GainedTypes);
    ASSERT_TRUE(state.isInForce());
    EXPECT_EQ(typeInForce(fight.field(), fight.ally(0)), CharacterType::Freedom);
    Outcome outcome;
    endState(fight.battle(), StateKind::GainedTypes, outcome);
    EXPECT_EQ(typeInForce(fight.field(), fight.ally(0)), own);
}

TEST(PlayedSkills, BringSomethingForTheNextTurnWhenAllTapsAreTimed) {
    const std::string later =
        R"({"type":56,"chain_timing":5,"effects":"[{\"type\":8,\"coefficient\":2,\"turn\":1}]"})";
    QuestFight fight(fighterText(1, skill(later)) + "," + fighterText(2), {fighterText(11, kLong)});
    fight.use(0);
    const auto isTimeFor = [&](int place) {
        return fight.reach([&] { return judge(fight.ally(place)) == Timing::Perfect; });
    };
    EXPECT_TRUE(fight.run.taps->attack(fight.ally(0)));
    ASSERT_TRUE(isTimeFor(0));
    EXPECT_TRUE(fight.run.taps->attack(fight.ally(1)));
    ASSERT_TRUE(isTimeFor(1));
    EXPECT_TRUE(fight.run.taps->lastTap(fight.ally(1), &fight.enemy(0)));
    ASSERT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
    EXPECT_TRUE(fight.field().status.isInForce(StateKind::AttackUp));
}

TEST(PlayedSkills, OfTheShipAreRefusedWhereTheyWouldDoNothing) {
    const std::string ship = R"(,"ship":{"ability":{"interval":5,"start_at":0,
        "effects":[{"type":22,"turn":9}]}})";
    QuestFight fight(fighterText(1), {fighterText(11)}, ship);
    ASSERT_TRUE(fight.reachTurn());
    fight.field().status.shipTurnsLeft = 0;
    EXPECT_FALSE(fight.run.taps->shipSkill());
    fight.ally(0).abnormalState.bindTurns = 3;
    EXPECT_TRUE(fight.run.taps->shipSkill());
}

}  // namespace
}  // namespace Quest
