/*
 * Lets attacks play out in a running battle and checks how attackers and targets move: pulling and
 * letting go, cramps from paralysis, waiting for a beaten target to fall, and being knocked back.
 * The fixture opens the battle. Its cases then change actors directly, start attacks through the
 * taps and run the game until a state shows or a limit is reached. Conditions are looked at while
 * the game runs, so whatever is to be compared later has to be noted before the attack starts. The
 * case about hit marks needs no battle and reads them from an animation file on the device.
 */
#include <functional>

#include "battle/bars/EnemyBar.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/HitMarks.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/Fallen.h"
#include "battle/rules/Attributes.h"
#include "tests/battle/BattleScreen.h"
#include "tests/kit/AnimationFile.h"
#include "tests/kit/DeviceStorage.h"

namespace Quest {
namespace {

// How attackers come to their targets, and what moves these.
class ApproachTest : public BattleScreen {
protected:
    ApproachTest() { open(battleAnswer()); }
    // A state that doesn't come within 10 gives false instead of waiting on, so callers have to
    // check the result.
    bool isReached(const std::function<bool()>& state) { return phone.runUntil(state, 10); }
    // Looks the target up at each call and dereferences it unchecked. Keep the reference where the
    // first target is meant, as the battle may choose another one.
    Actor& struck() { return *battle().taps.targetActor.get(); }
};

TEST_F(ApproachTest, APullerDrawsItsTargetAndLetsItGo) {
    Actor& puller = ally(0);
    // Attack type 1 is what makes the attacks in these cases pull.
    puller.parameter.attackType = 1;
    puller.parameter.attackFrame = 4;
    Actor& target = struck();
    // The place of rest is x, while currentX is where he is drawn just now. Both values are noted
    // before the attack, since the bar moves along with its target.
    const float home = target.transform.x;
    const float bar = EnemyBar::endOf(run(), target).x;
    EXPECT_TRUE(run().taps->attack(puller));
    ASSERT_TRUE(isReached([&] { return target.status.pulled; }));
    EXPECT_EQ(puller.transform.currentX, 150);
    EXPECT_TRUE(isReached([&] { return target.transform.currentX < home; }));
    EXPECT_LT(EnemyBar::endOf(run(), target).x, bar);
    phone.run(0.1);
    look("pulled");
    EXPECT_TRUE(isReached([&] { return !target.status.pulled; }));
    // The comparison is exact: a target that stops only near its place would fail here.
    EXPECT_EQ(target.transform.currentX, home);
    EXPECT_LT(target.parameter.health, 1000);
    EXPECT_TRUE(isReached([&] { return puller.transform.currentX == puller.transform.x; }));
}

TEST_F(ApproachTest, APullerLetsGoOfWhoStillActsAndWhenHisPartyFalls) {
    // Both rounds share one battle, so the flag also serves as index: ally 0 pulls enemy 0, then
    // ally 1 pulls enemy 1, who hasn't been beaten yet.
    for (const bool hasPartyFallen : {false, true}) {
        Actor& puller = ally(hasPartyFallen);
        puller.parameter.attackType = 1;
        Actor& target = enemy(hasPartyFallen);
        // One act on death gives the target something left to do once the blow has taken its last
        // health point. In the first round this ends the pull.
        target.enemyAI.behaviors = {{.trigger = {.type = BehaviorTrigger::Death}}};
        target.enemyAI.behaviorCounts = {1};
        target.setHealth(1);
        battle().taps.targetActor = &target;
        EXPECT_TRUE(run().taps->attack(puller));
        ASSERT_TRUE(isReached([&] { return target.status.pulled; }));
        if (hasPartyFallen) {
            battle().field.status.teamHp = 0;
        }
        EXPECT_TRUE(isReached([&] { return !target.status.pulled; })) << hasPartyFallen;
        // With the party standing, the target goes on to its dying acts. With the party fallen it
        // is let go without them.
        EXPECT_EQ(target.status.actionState == ActionState::DyingActs, !hasPartyFallen);
    }
}

TEST_F(ApproachTest, APullerWhoIsParalysedOnlyTakesHisStand) {
    Actor& puller = ally(0);
    puller.parameter.attackType = 1;
    puller.abnormalState.paralyzeTurns = 2;
    // A chance of 1 takes luck out of the case. He still walks to 150, the stand of a puller,
    // before the cramp stops him.
    puller.abnormalState.paralyzeChance = 1;
    EXPECT_TRUE(run().taps->attack(puller));
    ASSERT_TRUE(isReached([&] { return puller.motion == Motion::Damage; }));
    EXPECT_EQ(puller.transform.currentX, 150);
    EXPECT_FALSE(struck().status.pulled);
}

TEST_F(ApproachTest, WhoIsParalysedDoesNothingOnceTheLastEnemyHasFallen) {
    for (const int place : {1, 2}) {
        enemy(place).setHealth(0);
    }
    // Their health was set by hand and not by a blow, so they have to be felled by an explicit
    // call.
    fellTheBeaten(run(), nullptr);
    ASSERT_TRUE(isReached([&] { return enemy(1).isDead() && enemy(2).isDead(); }));
    enemy(0).setHealth(1);
    ally(1).abnormalState.paralyzeTurns = 2;
    ally(1).abnormalState.paralyzeChance = 1;
    tapInTime(0);
    // Too early, so that he waits for the other one's blow.
    ASSERT_TRUE(isReached([&] { return battle().taps.inputLockTicks == 0; }));
    EXPECT_TRUE(run().taps->attack(ally(1)));
    // Gathered during the whole wait, because a cramp could be over again by the time the turn
    // ends.
    bool hasCramped = false;
    EXPECT_TRUE(isReached([&] {
        hasCramped |= ally(1).motion == Motion::Damage;
        return run().logic->state() != DirectorState::PlayerTurn;
    }));
    EXPECT_FALSE(hasCramped);
    // Only the first attack counts; the one who waited never got to strike.
    EXPECT_EQ(battle().progress.attacks, 1);
}

TEST_F(ApproachTest, WhoIsTappedInTimeLetsABeatenTargetFallFirst) {
    Actor& target = struck();
    target.setHealth(1);
    Actor& first = ally(0);
    EXPECT_TRUE(run().taps->attack(first));
    // Nobody waits for long: the blow has to be near.
    constexpr int kFramesBefore = 4;
    // Counts from the hit mark backwards: with the mark at frame 10 this first holds at frame 7,
    // as 7 + 4 > 10.
    EXPECT_TRUE(isReached([&] {
        return first.motion == Motion::Attack &&
               first.motionFrame + kFramesBefore > first.attackHitFrames.fromEnd(1);
    }));
    tapInTime(1);
    // The two waits in a row check the order: he holds first and strikes afterwards.
    EXPECT_TRUE(isReached([&] { return ally(1).motion == Motion::Hold; }));
    EXPECT_TRUE(isReached([&] { return ally(1).motion == Motion::Attack; }));
    EXPECT_NE(ally(1).target.get(), &target);
}

TEST_F(ApproachTest, TheWeakestBlowsMoveNobody) {
    Actor& attacker = ally(0);
    Actor& target = enemy(0);
    // Gives the knock-back order directly, without an attack, and tells whether the target shows
    // the damage motion soon after.
    const auto isMoved = [&] {
        run().elements->character(target)->order(orders::KnockBack{&attacker});
        return phone.run(0.5, [&] { return target.motion == Motion::Damage; });
    };
    EXPECT_TRUE(isMoved());
    // The first knock has to be over, or its motion would be taken for that of the second.
    ASSERT_TRUE(isReached([&] { return target.motion == Motion::Wait; }));
    // The stronger attribute and the slot result of -1 are set together; the case doesn't show
    // what either does alone.
    target.parameter.attribute = strongerThan(attacker.attributeInForce());
    attacker.chanceSlotResults[static_cast<size_t>(attacker.status.chanceSlot)] = -1;
    EXPECT_FALSE(isMoved());
}

TEST(HitMarks, OfARushAreThoseOfItsCharacter) {
    const DeviceStorage device;
    // The name is made of the character's number in four digits, the combo, the tap difficulty and
    // the suffix that the caller gives. Without the suffix no such file exists, and a single mark
    // at frame 10 takes its place.
    device.put("assets/hit_tag_0001_4_s_start.ssd",
               makeAnimation("frames 9\nmark 3 hit\nmark 7 hit"));
    const auto actor = engine::Ref<Actor>::adopt(new Actor());
    actor->parameter.characterId = 1;
    actor->parameter.combo = 4;
    actor->parameter.tapDifficulty = "s";
    EXPECT_EQ(readHitMarks(*actor, "_start").frames, (std::vector<int>{3, 7}));
    EXPECT_EQ(readHitMarks(*actor).frames, std::vector<int>{10}) << "without a file";
}

}  // namespace
}  // namespace Quest
