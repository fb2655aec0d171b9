/*
 * Follows skills from the swipe or request through the cut-in and the blows to the state they
 * leave behind. The fixture gives each of three allies another kind of skill, and a test starts
 * one, lets waitForEnd() finish it and reads health, slots and waiting turns. Further tests change
 * enemies or files beforehand to reach an early end, and the last skips at many moments and then
 * takes the resources away.
 */
#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/TapRequests.h"
#include "battle/presentations/CutIn.h"
#include "battle/run/BattleRun.h"
#include "framework/core/Directory.h"
#include "framework/core/SafeFile.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/AnimationFile.h"

namespace Quest {
namespace {

// Three who can each do something else, against three.
class PlaySkillTest : public BattleScreen {
protected:
    // The first skill strikes all, the second heals, frees and changes slots, the third strikes
    // four times at single enemies and then raises the attack.
    PlaySkillTest() {
        open(battleAnswer(
            skill(R"({"type":2,"value":300,"location":"all"})"),
            skill(R"({"type":5,"value":900},{"type":22,"turn":3},{"type":17,"to":"[4]"})"),
            skill(R"({"type":79,"value":50,"hit":4,"location":"single"},)"
                  R"({"type":8,"coefficient":2,"turn":2})")));
    }
};

TEST_F(PlaySkillTest, StrikesAllHealsFreesAndChangesSlots) {
    // Up from the chip, as a finger does it.
    const engine::Point chip = StatusChip::at(run(), 0)->touchPoint();
    phone.touchBegan(0, chip.x, chip.y);
    phone.run(0.1);
    // A swipe of 70 points upwards, for y grows towards the top.
    phone.touchEnded(0, chip.x, chip.y + 70);
    phone.run(0.6);
    look("cutin");
    EXPECT_TRUE(playsSkill());
    // Nobody may be hurt while the cut-in still covers the field.
    EXPECT_EQ(enemy(0).parameter.health, 1000);
    ASSERT_TRUE(phone.runUntil([&] { return !run().elements->find<CutIn>(); }, 5));
    phone.run(0.25);
    look("hit");
    ASSERT_TRUE(waitForEnd());
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(enemy(i).parameter.health, 700) << i;
    }
    look("after");

    // Low enough to leave room for the heal: 1000 + 900 = 1900. The bind of 3 turns matches the 3
    // that the same skill takes off.
    battle().field.status.teamHp = 1000;
    ally(2).abnormalState.bindTurns = 3;
    phone.run(0.3);
    look("bound");
    EXPECT_TRUE(run().taps->skill(ally(1)));
    phone.run(1.9);
    look("heal");
    // The field ends above the chips.
    EXPECT_TRUE(phone.runUntil(
        [&] { return countIn(run().elements->screenLayer(), "lite_exchange.ssd") > 0; }, 5));
    ASSERT_TRUE(waitForEnd());
    phone.run(0.3);
    look("free");
    EXPECT_EQ(battle().field.status.teamHp, 1900);
    EXPECT_FALSE(ally(2).isBound());
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(ally(i).status.chanceSlot, Slot::Heart) << i;
    }
}

TEST_F(PlaySkillTest, ASkillMayChargeItselfAndTakesThePriceOfWhomItFells) {
    ally(0).skill.effects.push_back(
        effect(141, {{"value", "1"}, {"turn", "1"}, {"location", "all"}}));
    // With 1 health left, the first enemy surely falls to the strike of 300, and only a fallen one
    // pays its bounty.
    enemy(0).setHealth(1);
    enemy(0).abnormalState.bountyHeadTurns = enemy(0).abnormalState.bountyHeadValue = 2;
    ASSERT_TRUE(run().taps->skill(ally(0)));
    ASSERT_TRUE(waitForEnd());
    // The wait starts anew at 9, loses 1 by the added effect, which reaches the user too, and 2 by
    // the bounty: 6 are left.
    EXPECT_EQ(ally(0).skill.remainingTurns, 9 - 1 - 2);
}

TEST_F(PlaySkillTest, AFierceBattleTakesItsPriceOnceTheSkillWasSeen) {
    begin(StateKind::FierceBattle);
    const int64_t health = battle().field.status.teamHp;
    ASSERT_TRUE(run().taps->skill(ally(0)));
    // Stops at the first loss of health. By then the skill must be over and its strike done, or
    // the price was taken too early.
    EXPECT_TRUE(phone.runUntil([&] { return battle().field.status.teamHp < health; }, 20));
    EXPECT_FALSE(playsSkill());
    EXPECT_EQ(enemy(0).parameter.health, 700);
    // Another second shows that the price is 10 in all and isn't taken again.
    phone.run(1);
    EXPECT_EQ(battle().field.status.teamHp, health - 10);
}

TEST_F(PlaySkillTest, EachBlowOfABarrageStrikesByItself) {
    enemy(0).setHealth(60);
    ASSERT_TRUE(run().taps->skill(ally(2)));
    ASSERT_TRUE(waitForEnd());
    int64_t lost = 0;
    battle().field.enemies.each([&](const Actor& each) {
        lost += (each.originalSlotIndex == 0 ? 60 : 1000) - each.parameter.health;
    });
    // Four blows of 50 make 200 at most. If two of them hit the enemy with 60, he loses 50 and
    // then only 10, which leaves 60 + 2 * 50 = 160.
    EXPECT_GE(lost, 160);
    EXPECT_LE(lost, 200);
    EXPECT_TRUE(battle().field.status.isInForce(StateKind::AttackUp));
}

// Its own large animation would go on for long, with a blow at each mark and more behind it.
TEST_F(PlaySkillTest, ABarrageEndsWithTheLastEnemy) {
    const std::string files = lussetBase::IO::Directory::getIMP()->getCachePath() + "/motion_0001_";
    ASSERT_TRUE(writeFileSafely(files + "skill.ssd", makeAnimation("frames 9")));
    // Written before the battle is opened again below, so that the new battle finds them. The
    // effect has only four marks for the skill's 40 hits and runs for 400 frames, far longer than
    // three enemies with 1 health need.
    ASSERT_TRUE(writeFileSafely(files + "skill_effect.ssd",
                                makeAnimation("frames 400\nmark 5 add_damage\nmark 9 add_damage\n"
                                              "mark 13 add_damage\nmark 17 add_damage")));
    open(battleAnswer(skill(R"({"type":79,"value":50,"hit":40,"location":"single"})")));
    battle().field.enemies.each([](Actor& each) { each.setHealth(1); });
    ASSERT_TRUE(run().taps->skill(ally(0)));
    const auto areBeaten = [&] { return battle().field.enemies.all(std::not_fn(&Actor::isAlive)); };
    ASSERT_TRUE(phone.runUntil(areBeaten, 5));
    // The animation is still on the screen when the last enemy falls, so the end of the skill that
    // follows isn't just the animation's own.
    EXPECT_EQ(countPlaying("motion_0001_skill_effect.ssd"), 1);
    EXPECT_TRUE(phone.runUntil([&] { return !playsSkill(); }, 2));
}

TEST_F(PlaySkillTest, TwoTapsCutItShort) {
    // The round without taps is the measure: the skill must outlast the same second in which two
    // taps end it.
    for (const bool isTapped : {false, true}) {
        ally(0).skill.remainingTurns = 0;
        ASSERT_TRUE(run().taps->skill(ally(0)));
        phone.run(0.1);
        if (isTapped) {
            tapTwice();
        }
        EXPECT_EQ(phone.run(1, [&] { return !playsSkill(); }), isTapped);
        ASSERT_TRUE(waitForEnd());
    }
}

TEST_F(PlaySkillTest, EndsWheneverItIsSkippedAndWhateverIsMissing) {
    for (int frame = 0; frame <= 60; frame += 10) {
        SCOPED_TRACE(frame);
        // Restored each time, since four strikes of 300 would already be more than 1000. The other
        // two enemies are restored at the end of the round.
        const int64_t before = enemy(2).parameter.health = 1000;
        ally(0).skill.remainingTurns = 0;
        ASSERT_TRUE(run().taps->skill(ally(0)));
        phone.run(frame / 45.0);
        tapTwice();
        ASSERT_TRUE(waitForEnd());
        // Skipping at any of these moments must neither lose the strike nor deal it twice.
        EXPECT_EQ(enemy(2).parameter.health, before - 300);
        EXPECT_EQ(ally(0).status.actionState, ActionState::Idle);
        enemy(0).setHealth(1000);
        enemy(1).setHealth(1000);
        phone.run(0.5);
    }
    // From here on it matters only that each of the three skills comes to its end with nothing to
    // show.
    m_resources.reset();
    for (int i = 0; i < 3; ++i) {
        ally(i).skill.remainingTurns = 0;
        ASSERT_TRUE(run().taps->skill(ally(i)));
        ASSERT_TRUE(waitForEnd()) << i;
        phone.run(0.5);
    }
}

}  // namespace
}  // namespace Quest
