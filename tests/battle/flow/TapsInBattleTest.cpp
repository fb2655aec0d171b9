/*
 * Plays turns in a QuestFight and checks who may still be tapped, when a tap is taken and what a
 * turn waits for before it ends. A fight is made of texts for the allies, the waves and, where
 * needed, further quest settings. Taps go through run.taps->attack, which yields false as long as
 * the tap can't be taken; where one has to wait for its moment, the call stands inside reach() and
 * is repeated. battleTurns reaching 2 is the usual sign that the first turn has come to its end.
 * An ally has 1000 health unless his text says otherwise, and teamHp is the sum.
 */
#include <gtest/gtest.h>

#include <set>
#include <tuple>

#include "battle/bars/StatusChip.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/elements/Message.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/menus/FinalTapButton.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/Slots.h"
#include "battle/special/Rush.h"
#include "battle/special/VersusGauge.h"
#include "tests/battle/FighterTexts.h"
#include "tests/battle/InForce.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/QuestFight.h"

// Who can be tapped in a turn, and what becomes of a tap whose moment has passed.
namespace Quest {
namespace {

// Gives one special as a piece of a fighter's text, with the comma that the next piece needs. The
// conditions are empty, so it is ready without any preparation; config is the inside of a single
// object, which stays empty if none is given.
std::string special(const std::string& name, const std::string& effects,
                    const std::string& config = {}) {
    return "\"" + name + R"(":{"name":"Special","level":1,"config":[{)" + config +
           R"(}],"conditions":[],"effects":[)" + effects + "]},";
}

TEST(TapsInBattle, WhoIsFreedAmidTheAttacksWaitsForTheNextTurn) {
    QuestFight fight(fighterText(1) + "," + fighterText(2), {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    Outcome outcome;
    // The bind lasts 3 turns, longer than the test, so free() is what ends it. The order matters:
    // he is bound before the first tap and freed after it, and canTap stays false for the rest of
    // that turn.
    hinder(fight.battle(), fight.ally(1), Counter::Bind, 3, outcome);
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    free(fight.battle(), fight.ally(1), Counter::Bind, outcome);
    EXPECT_FALSE(canTap(fight.battle(), fight.ally(1)));
    ASSERT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
    EXPECT_TRUE(canTap(fight.battle(), fight.ally(1)));
}

// He strikes last, by himself.
TEST(TapsInBattle, AHungryCaptainsStrikeIsNoNewFirstTap) {
    // In the first turn both are tapped, after which the captain is hungry. From then on the test
    // taps the other one alone and lets the captain follow by himself.
    QuestFight fight(fighterText(1, captainWith(R"({"type":55,"turn":1})")) + "," + fighterText(2),
                     {fighterText(11, kLong)});
    fight.strikeWith({0, 1});
    ASSERT_TRUE(fight.ally(0).isHungry());
    // The first tap of a turn moves this value to healedBeforeAttack. If the captain's own strike
    // passed for a first tap too, it would overwrite the 70 there.
    fight.field().status.healedSinceAttack = 70;
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(1)));
    // A tapOrder of 0 or more shows that his strike has been taken as a tap, which is the moment
    // when the value could be lost.
    ASSERT_TRUE(fight.reach([&] { return fight.ally(0).status.tapOrder >= 0; }));
    EXPECT_EQ(fight.field().status.healedBeforeAttack, 70);
}

// However long his tap isn't taken yet.
TEST(TapsInBattle, AHungryCaptainDrawsOnceWhomHeStrikes) {
    // Collects whom he strikes for each length of the input lock, from 0 to 5 ticks. One entry at
    // the end means that the delay has no influence on the choice.
    std::set<int> struck;
    for (int lock = 0; lock < 6; ++lock) {
        QuestFight fight(
            fighterText(1, captainWith(R"({"type":55,"turn":1})")) + "," + fighterText(2),
            {fighterText(11, kLong) + "," + fighterText(12, kLong) + "," + fighterText(13, kLong)});
        fight.strikeWith({0, 1});
        ASSERT_TRUE(fight.run.taps->attack(fight.ally(1)));
        ASSERT_TRUE(fight.reach(DirectorState::PlayerTurnEnd));
        // The same seed is set at the same point of each fight. If he drew anew in every tick that
        // he has to wait, a longer lock would use up more numbers and lead to other targets.
        fight.battle().random = BattleRandom(1);
        fight.battle().taps.inputLockTicks = lock;
        ASSERT_TRUE(fight.reach([&] { return fight.ally(0).target.get() != nullptr; }));
        struck.insert(fight.ally(0).target->originalSlotIndex);
    }
    EXPECT_EQ(struck.size(), 1U);
}

TEST(TapsInBattle, TheTurnWaitsForAHungryCaptainWhoStillChanges) {
    QuestFight fight(fighterText(1, captainWith(R"({"type":55,"turn":1})")) + "," + fighterText(2),
                     {fighterText(11, kLong)});
    fight.strikeWith({0, 1});
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(1)));
    ASSERT_TRUE(fight.reach(DirectorState::PlayerTurnEnd));
    // The change is ordered just as the player's turn ends and keeps his figure busy when his own
    // strike is due. The enemies' turn may begin only after he has struck nevertheless.
    fight.run.elements->character(fight.ally(0))->order(orders::Change{});
    ASSERT_TRUE(fight.reach(DirectorState::EnemyTurn));
    EXPECT_TRUE(fight.ally(0).status.hasAttacked);
}

// Healing flies to the party's bar as long as the attack lasts.
TEST(TapsInBattle, TheTurnWaitsForASupporterWhoCouldNotComeYet) {
    QuestFight fight(fighterText(1, R"("support_character":{"unique_id":50,"character_id":50,
                         "support_skill":{"effects":[{"type":4,"coefficient":1.5}],
                                          "conditions":[{"type":9,"trademarks":[1]}]}},)"),
                     {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    // The hold plays the part of healing that is still on its way to the bar. As long as it lasts
    // the supporter can't come, and a turn that ended without waiting would never show him.
    Waits::Hold flying = fight.run.waits->hold(Wait::PartyBar);
    constexpr int kTicks = 100;
    int ticks = 0;
    // reach() serves as a clock here: its condition counts its own calls and is met at the 101st.
    ASSERT_TRUE(fight.reach([&] { return ++ticks > kTicks; }));
    flying.reset();
    ASSERT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
    EXPECT_GE(fight.field().supports.at(0)->supportSkill.supportState, SupportState::Shown);
}

// Both are due at half of the health, and the first one heals all of it.
TEST(TapsInBattle, ASupporterDoesNothingOnceAnotherHasEndedWhatHeHasComeFor) {
    // Puts the given effect into a supporter who is due at half of the health or less. The health
    // of 2000 belongs to the ally who brings him.
    const auto supportedBy = [](const char* effect) {
        return std::string(R"("health":2000,"support_character":{"unique_id":50,"character_id":50,
                   "support_skill":{"effects":[{"type":10,)") +
               effect + R"(}],"conditions":[{"type":1,"less_than_or_equal_to":0.5}]}},)";
    };
    // The party has 4000, and the enemy's 3000 leave 1000, a quarter, so both supporters are due.
    // The first heals up to the full 4000; with that the second one's condition no longer holds,
    // and no AttackUp may appear.
    QuestFight fight(
        fighterText(1, supportedBy(R"("skill_type":5,"value":9000)")) + "," +
            fighterText(2, supportedBy(R"("skill_type":8,"coefficient":2,"turn":9)")),
        {fighterText(11,
                     kLong + R"("attack_damage":3000,"ai":{"attack_interval":9,"start_at":1},)")});
    // The enemy strikes in the first turn and then not for 9 turns, so the second turn shows what
    // the supporters have done without another blow.
    fight.strikeWith({0, 1});
    fight.strikeWith({0, 1});
    EXPECT_EQ(fight.field().status.teamHp, 4000);
    EXPECT_FALSE(fight.field().status.isInForce(StateKind::AttackUp));
}

// Also between two steps of his attack: else he would go on, and nobody could tap in time.
TEST(TapsInBattle, WhoStrikesStandsStillInAPauseWheneverItComes) {
    constexpr int kBegun = 4;
    constexpr int kOver = 40;
    // Each tick from 4 to 39 gets a fight of its own. A pause that works in the middle of a step
    // could still fail between two, and a single moment would not show it.
    for (int ticks = kBegun; ticks < kOver; ++ticks) {
        QuestFight fight(fighterText(1) + "," + fighterText(2), {fighterText(11, kLong)});
        ASSERT_TRUE(fight.reachTurn());
        ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
        const auto pass = [&fight](int count) {
            for (int i = 0; i < count; ++i) {
                fight.run.tick();
            }
        };
        pass(ticks);
        // Takes together what could betray that he goes on: his motion, his place, his state and
        // the damage that the enemy has taken.
        const auto look = [&fight] {
            const Actor& ally = fight.ally(0);
            return std::tuple(ally.motion, ally.transform.currentX, ally.status.actionState,
                              fight.lostBy(0));
        };
        const auto before = look();
        const auto pause = fight.run.elements->pause();
        pass(3);
        EXPECT_EQ(look(), before) << ticks;
    }
}

// All enemies of the wave fall before he can begin.
TEST(TapsInBattle, ARushWithoutAnyEnemyCostsNothing) {
    // The rush would cost 500 health. The first ally fells the only enemy of the wave, so the rush
    // that has been tapped meanwhile finds no target, and the party must still have its full 2000
    // in the next wave.
    QuestFight fight(fighterText(1) + "," +
                         fighterText(2, special("rush_attack", R"({"type":1,"value":10})",
                                                R"("tap_count":3,"consumed_hp_value":500)")),
                     {fighterText(11), fighterText(12, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    ASSERT_TRUE(fight.reach([&] { return fight.run.taps->attack(fight.ally(1)); }));
    ASSERT_TRUE(fight.reach([&] { return fight.battle().progress.wave == 1; }));
    EXPECT_EQ(fight.field().status.teamHp, fight.field().status.totalMaxHp);
}

// The poison of the first one's slot has hurt the party meanwhile.
TEST(TapsInBattle, ALastTapGoesByTheHealthBeforeTheFirstTap) {
    // Health and value both run from 0 to 2000, so the special adds just as much as the health
    // that it goes by. 2000 means the health before the first tap; the health at the time of the
    // last tap is already lower.
    QuestFight fight(
        fighterText(1) + "," +
            fighterText(2, special("last_tap_skill", R"({"type":10,"health_range":[0,2000],
                                                         "value_range":[0,2000]})")),
        {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    fight.ally(0).status.hasChanceSlot = true;
    fight.ally(0).status.chanceSlot = Slot::Poison;
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    // Waits until the poison has taken effect. Without this the two healths would be the same and
    // the test could not tell which one is used.
    ASSERT_TRUE(fight.reach([&] { return fight.field().status.teamHp < 2000; }));
    ASSERT_TRUE(fight.reach([&] { return fight.run.taps->attack(fight.ally(1)); }));
    // A reference into the battle, so that the condition below sees the value change as the fight
    // goes on.
    const int64_t& added = fight.battle().evaluators.lastTap.baseAttackByHealth;
    EXPECT_TRUE(fight.reach([&] { return added > 0; }));
    EXPECT_EQ(added, 2000);
}

// The second one's attack is what the quest lets both do together.
TEST(TapsInBattle, ThePlayerOwesNothingForAStrikeOfTheQuest) {
    QuestFight fight(fighterText(1) + "," + fighterText(2), {fighterText(11, kLong)},
                     R"(,"cooperations":[{"id":1,"name":"Together","member":[1,2],"conditions":[],
                          "effects":[{"type":2,"value":1,"location":"single"}]}])");
    ASSERT_TRUE(fight.reachTurn());
    // Three things count strikes here: a rank for strong attacks, the second ally's gauge, which a
    // perfect hit fills, and a burn of 100 for a tap. Each would move once too often if the strike
    // of the quest were put down to the player.
    FellowRank strong;
    strong.rankingType = FellowRank::Type::StrongAttacks;
    fight.battle().quest.fellowRanks = {strong};
    Actor& second = fight.ally(1);
    second.hasVersusSkill = true;
    second.versusSkill.gaugeMax = 9;
    second.versusSkill.conditions = {condition(VersusEvent::PerfectHit)};
    putInForce(fight.battle(), StateKind::SuperBurn, 3).value = 100;
    // Both need the cooperation slot, else each would strike for himself.
    for (const int place : {0, 1}) {
        fight.ally(place).status.hasChanceSlot = true;
        fight.ally(place).status.chanceSlot = Slot::Cooperation;
    }
    fight.strikeInTime();
    ASSERT_TRUE(fight.reach(DirectorState::PlayerTurnEnd));
    const TapTurn& taps = fight.battle().taps;
    EXPECT_EQ(taps.attackDamage.total, 1900);
    EXPECT_EQ(fight.battle().quest.fellowRanks[0].overDamageAttackCount, 1);
    // Only the first tap has burnt: 2000 less 100 are 1900, where two burns would leave 1800.
    EXPECT_EQ(fight.field().status.teamHp, 1900);
    EXPECT_EQ(second.versusSkill.gauge, 0);
}

// The enemy whom the first one fells takes along who was to rush.
TEST(TapsInBattle, ARushWhoseBearerIsGoneClosesNoChip) {
    // Position [1,2] is the second ally, the one with the rush. The falling enemy takes him away
    // after he has been tapped but before his rush is done.
    QuestFight fight(fighterText(1) + "," +
                         fighterText(2, special("rush_attack", "", R"("tap_count":3)")) + "," +
                         fighterText(3),
                     {fighterText(11, leaves(R"({"type":73,"positions":[1,2]})")) + "," +
                      fighterText(12, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0), &fight.enemy(0)));
    ASSERT_TRUE(fight.reach([&] { return fight.run.taps->attack(fight.ally(1)); }));
    // A rush that is still to come keeps the chips of the others closed.
    EXPECT_FALSE(mayFollowRush(fight.battle(), fight.ally(2)));
    ASSERT_TRUE(fight.reach([&] { return fight.ally(1).isBlownAway(); }));
    // Gives the run one tick to drop the rush that has lost its bearer; after that the third ally
    // may be tapped, and the turn can end.
    fight.run.tick();
    EXPECT_TRUE(mayFollowRush(fight.battle(), fight.ally(2)));
    EXPECT_TRUE(fight.reach([&] { return fight.run.taps->attack(fight.ally(2)); }));
    EXPECT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
}

// Else the others' victory would wait for the strike that he never ends.
TEST(TapsInBattle, WhoIsBlownAwayByTheOneHeFellsCountsAsResting) {
    // Position [1,1] is the very ally who fells the enemy, so his attack breaks off before its
    // end. Both the next turn and the later victory come about only if he no longer counts as one
    // who is striking.
    QuestFight fight(fighterText(1) + "," + fighterText(2),
                     {fighterText(11, leaves(R"({"type":127,"turn":1,"positions":[1,1]})")) + "," +
                      fighterText(12)});
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0), &fight.enemy(0)));
    ASSERT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(1), &fight.enemy(1)));
    EXPECT_TRUE(fight.reach([&] { return fight.run.logic->isCleared(); }));
}

// He is tapped in the very tick in which the enemy falls that takes him along.
TEST(TapsInBattle, NobodyWaitsForWhoIsBlownAwayAsHeIsTapped) {
    // Once with a plain attack and once with a rush, because a rush also closes the chips of the
    // others and has to be given up separately.
    for (const std::string& own : {std::string(), special("rush_attack", "", R"("tap_count":3)")}) {
        SCOPED_TRACE(own);
        QuestFight fight(fighterText(1, own) + "," + fighterText(2) + "," + fighterText(3),
                         {fighterText(11, leaves(R"({"type":73,"positions":[1,1]})")) + "," +
                          fighterText(12, kLong)});
        ASSERT_TRUE(fight.reachTurn());
        ASSERT_TRUE(fight.run.taps->attack(fight.ally(1), &fight.enemy(0)));
        // Late is the last judgement on the first striker, so the tap on ally 0 comes as close as
        // it can to the fall that takes him along.
        ASSERT_TRUE(fight.reach([&] { return judge(fight.ally(1)) == Timing::Late; }));
        ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
        ASSERT_TRUE(fight.reach([&] { return fight.ally(0).isBlownAway(); }));
        fight.run.tick();
        // Three things could still wait for him: the chip of the third ally, the tap on it and the
        // end of the turn. Each is checked in this order.
        EXPECT_TRUE(mayFollowRush(fight.battle(), fight.ally(2)));
        ASSERT_TRUE(fight.reach([&] { return fight.run.taps->attack(fight.ally(2)); }));
        EXPECT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
    }
}

TEST(TapsInBattle, WhoIsBlownAwayLetsGoOfWhomHeHasDrawn) {
    QuestFight fight(fighterText(1, R"("attack_type":{"type":1},)") + "," + fighterText(2),
                     {fighterText(11, leaves(R"({"type":73,"positions":[1,1]})")) + "," +
                      fighterText(12, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(1), &fight.enemy(0)));
    // Tapped now, the first ally still has time to reach his own enemy and draw him before the
    // other one's blow fells enemy 0 and he is taken away.
    ASSERT_TRUE(fight.reach([&] { return judge(fight.ally(1)) == Timing::Perfect; }));
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0), &fight.enemy(1)));
    ASSERT_TRUE(fight.reach([&] { return fight.enemy(1).status.pulled; }));
    ASSERT_TRUE(fight.reach([&] { return fight.ally(0).isBlownAway(); }));
    // The drawn enemy is let go in the tick after. The attack that would normally release him
    // never comes to its end, so being blown away has to do it.
    fight.run.tick();
    EXPECT_FALSE(fight.enemy(1).status.pulled);
}

// Its last act heals the enemy whom the second ally fells before the fortress has stepped aside.
TEST(TapsInBattle, ATapOnAFortressLapsesWithTheLastEnemy) {
    // The slow movement keeps the fortress on his way aside for long enough that the enemy falls
    // before he has arrived.
    std::string allies =
        fighterText(1, R"("movement_speed":1,)" + skill(R"({"type":134,"remain_hp_percent":0.5,
                                                      "coefficient":1,"fortress_position_x":95,"fortress_position_y":260,
                      "rear_position_x":49,"rear_position_y":260})"));
    // Fills the party up to all its places.
    for (int id = 2; id <= Party::PLACES; ++id) {
        allies += "," + fighterText(id);
    }
    QuestFight fight(
        allies,
        {fighterText(11, behaves(answer(R"("type":4)",
                                        R"({"type":5,"value":400,"location":"single"})", "", 1)))});
    fight.use(0);
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(1)));
    // The fortress stepping aside is the moment in which a touch on his chip can't be carried out
    // at once.
    ASSERT_TRUE(
        fight.reach([&] { return !fight.run.elements->character(fight.ally(0))->isIdle(); }));
    StatusChip* const chip = StatusChip::at(fight.run, fight.ally(0).slotIndex);
    ASSERT_TRUE(chip);
    // A finger goes down on the chip itself, as taps->attack would pass it by. holdsTap() then
    // shows that the tap is kept for later and not refused.
    chip->message({.kind = Message::Kind::Began, .position = chip->touchPoint()});
    ASSERT_TRUE(chip->holdsTap());
    ASSERT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
    // The last act has left the enemy with 400. Exactly that amount shows that the tap which was
    // kept has lapsed and struck nobody, while the turn ended all the same.
    EXPECT_EQ(fight.enemy(0).parameter.health, 400);
}

// "Next" stands over the second target, though others may have become weaker since.
TEST(TapsInBattle, AFallenTargetPassesItsPlaceToTheMarkedOne) {
    // The three enemies differ only in when they first strike: after 1, 2 or 3 turns. Their health
    // of 2500 outlasts two strikes but not the third.
    const auto enemy = [](int id, int start) {
        return fighterText(id, R"("health":2500,"attack_damage":1,"ai":{"attack_interval":3,
                                   "start_at":)" +
                                   std::to_string(start) + "},");
    };
    QuestFight fight(fighterText(1), {enemy(11, 1) + "," + enemy(12, 2) + "," + enemy(13, 3)});
    fight.strikeWith({0});
    fight.strikeWith({0});
    ASSERT_TRUE(fight.reachTurn());
    fight.run.tick();
    const TapTurn& taps = fight.battle().taps;
    // Owning references, taken before the blow, so that the comparison is made with the two that
    // were marked then, whatever becomes of the fallen one.
    const engine::Ref<Actor> target = taps.targetActor.get();
    const engine::Ref<Actor> next = taps.subTargetActor.get();
    ASSERT_TRUE(next);
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    // The change of the target is the sign that the first one has fallen. The one marked as next
    // must take the place, although the damage already dealt could suggest another choice.
    ASSERT_TRUE(fight.reach([&] { return taps.targetActor.get() != target.get(); }));
    EXPECT_EQ(taps.targetActor.get(), next.get());
}

// Its effects count what the others have dealt, and its cut-in would stop them. Who is blown away
// by then doesn't come back for it.
TEST(TapsInBattle, ASuperCooperationWaitsForThoseWhoWereTappedBefore) {
    // With a health of 1 any hit fells this enemy, and his fall takes away position [1,1], the
    // ally who was tapped before the cooperation.
    const std::string takesHimAlong = R"("health":1,"ai":{"attack_interval":99,"start_at":99,
        "dying_effects":[{"type":73,"positions":[1,1]}]},)";
    // In the first case the ally ends his attack and comes back; in the second he is blown away
    // amid it. The earlier tap in the second case leaves time for that before the cooperation
    // begins.
    for (const auto& [enemies, timing] :
         {std::pair{fighterText(11, kLong), Timing::Perfect},
          {fighterText(11, takesHimAlong) + "," + fighterText(12, kLong), Timing::Good}}) {
        SCOPED_TRACE(enemies);
        QuestFight fight(fighterText(1) + "," +
                             fighterText(2, R"("super_cooperation":{"name":"Together","level":1,
                "conditions":[{"type":6,"trademarks":[1],"target_self":1,"min":2}],
                "effects":[{"type":3,"coefficient":1}]},)"),
                         {enemies},
                         R"(,"chance_slot_rate":[{"type":)" +
                             std::to_string(codeOf(Slot::Cooperation)) + R"(,"frequency":100}])");
        ASSERT_TRUE(fight.reachTurn());
        // Six hits from 20 to 70 stretch the attack, so it is still under way when the second ally
        // is tapped.
        fight.ally(0).attackHitFrames.frames = {20, 30, 40, 50, 60, 70};
        ASSERT_TRUE(fight.run.taps->attack(fight.ally(0), &fight.enemy(0)));
        ASSERT_TRUE(fight.reach([&] { return judge(fight.ally(0)) == timing; }));
        ASSERT_TRUE(fight.run.taps->attack(fight.ally(1), &fight.enemy(0)));
        const int64_t& added = fight.battle().evaluators.superCooperation.additionalDamage;
        ASSERT_TRUE(fight.reach([&] { return added > 0; }));
        // The damage is added only once the first ally has finished. Its coefficient is 1, so it
        // equals the whole damage of the turn so far; a cooperation that started too early would
        // miss the later hits.
        EXPECT_NE(fight.ally(0).status.actionState, ActionState::Attacking);
        EXPECT_EQ(added, fight.battle().taps.damage.total);
        ASSERT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
        // Left of the screen's edge and blown away have to agree: who was not taken along must be
        // back in view, and who was must not return.
        EXPECT_EQ(fight.ally(0).transform.currentX < 0, fight.ally(0).isBlownAway());
    }
}

// It belongs to whom the player taps last, and the hungry can't be tapped.
TEST(TapsInBattle, AHungryCaptainEndsNoTurnWithALastTap) {
    // In the first turn he is tapped before the other, so his special isn't due. In the second he
    // is hungry and strikes after the last tap, by himself.
    QuestFight fight(
        fighterText(
            1, captainWith(R"({"type":55,"turn":1})") +
                   special("last_tap_skill", R"({"type":2,"value":500000,"location":"single"})")) +
            "," + fighterText(2),
        {fighterText(11, kLong)});
    fight.strikeWith({0, 1});
    fight.strikeWith({1});
    EXPECT_TRUE(fight.ally(0).isHungry());
    // The special would take 500000 at once, so any smaller loss shows that ordinary attacks alone
    // have struck.
    EXPECT_LT(fight.lostBy(0), 500000);
}

// He has aimed at the enemy whom the other one fells.
TEST(TapsInBattle, ALastTapTurnsToAnotherEnemy) {
    // Both aim at the first enemy, who falls to the first ally. With a coefficient of 7 the
    // special has to take at least 7000, and it must take them from the second enemy, at whom
    // nobody was sent.
    QuestFight fight(
        fighterText(1) + "," +
            fighterText(
                2, special("last_tap_skill", R"({"type":1,"coefficient":7,"location":"single"})")),
        {fighterText(11) + "," + fighterText(12, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0), &fight.enemy(0)));
    ASSERT_TRUE(
        fight.reach([&] { return fight.run.taps->attack(fight.ally(1), &fight.enemy(0)); }));
    EXPECT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
    EXPECT_GE(fight.lostBy(1), 7000);
}

// It strikes as often as it would without a touch.
TEST(TapsInBattle, NoTouchCutsAToysAttackShort) {
    // The loss without a touch stands at 0 and the one with touches at 1, as isTouched is used as
    // the index.
    int64_t lost[2]{};
    for (const bool isTouched : {false, true}) {
        QuestFight fight(fighterText(1) + "," + fighterText(2, kMakesToy),
                         {fighterText(11, kLong)});
        fight.use(1);
        ASSERT_TRUE(fight.reachTurn());
        // Six hits at a distance of 20 leave many ticks in which a touch could end the toy's
        // attack early and cost some of them.
        fight.ally(0).attackHitFrames.frames = {20, 40, 60, 80, 100, 120};
        ASSERT_TRUE(fight.run.taps->attack(fight.ally(1)));
        // The second function runs along the way and looks for the button each time, as it is
        // there only for a part of the turn.
        ASSERT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; },
                                [&] {
                                    auto* const button = fight.run.elements->find<FinalTapButton>();
                                    if (button && isTouched) {
                                        button->message({.kind = Message::Kind::Began});
                                    }
                                }));
        lost[isTouched] = fight.lostBy(0);
    }
    EXPECT_EQ(lost[0], lost[1]);
}

// Nobody touches a toy's chip.
TEST(TapsInBattle, ToysStrikeBesidesTheTapsThatAreLeft) {
    for (const int taps : {1, 2}) {
        QuestFight fight(fighterText(1) + "," + fighterText(2, kMakesToy) + "," + fighterText(3),
                         {fighterText(11, kLong)});
        fight.use(1);
        ASSERT_TRUE(fight.reachTurn());
        // With a limit of 2, the tap on the toy's maker leaves 1. The toy then strikes as second
        // in order without lowering that, the third ally takes the tap that is left, and 3 attacks
        // are counted: two taps and the toy.
        putInForce(fight.battle(), StateKind::TapLimit, 9).count = taps;
        ASSERT_TRUE(fight.run.taps->attack(fight.ally(1)));
        ASSERT_TRUE(fight.reach([&] { return fight.ally(0).status.tapOrder == 1; })) << taps;
        EXPECT_EQ(tapsLeft(fight.battle()), taps - 1);
        if (taps == 2) {
            EXPECT_TRUE(fight.reach([&] { return fight.run.taps->attack(fight.ally(2)); }));
        }
        EXPECT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
        EXPECT_EQ(fight.battle().progress.attacks, taps + 1);
    }
}

// It counts with the whole turn, as one that the player calls for.
TEST(TapsInBattle, ASkillThatHasBegunByItselfMakesALastTapReady) {
    // The test calls for no skill: the captain lets his own begin on the way to the first turn.
    // The condition of the last tap has to count that one too, though it began before the player
    // could act.
    QuestFight fight(fighterText(1, captainWith(R"({"type":63})") +
                                        skill(R"({"type":8,"coefficient":2,"turn":3})") +
                                        R"("last_tap_skill":{"name":"Last","level":1,"config":[{}],
                              "conditions":[{"type":5}],"effects":[{"type":2,"value":10}]},)"),
                     {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    EXPECT_TRUE(fight.ally(0).status.canDemonstrateLastTapSkill);
}

// Gives an ally a meat slot and spreads his hits from 20 to 120, so that another tap can fall
// between the beginning and the end of his attack.
void holdMeat(Actor& ally) {
    ally.status.hasChanceSlot = true;
    ally.status.chanceSlot = Slot::Meat;
    ally.attackHitFrames.frames = {20, 40, 60, 80, 100, 120};
}

// The slot of the second one lets the captain turn all meat into power.
TEST(TapsInBattle, ATapTakesNoMeatThatHasComeOut) {
    // As the second ally is tapped, the captain's effect changes the slots of the party. Its
    // effects are JSON text within a string, hence the escaped quotes.
    QuestFight fight(fighterText(1, captainWith(R"({"type":83,"slots":"[1]","positions":"[1,2]",
                           "effects":"[{\"type\":17,\"from\":[98],\"to\":[1]}]"})")) +
                         "," + fighterText(2),
                     {fighterText(11, kLong)},
                     R"(,"chance_slot_rate":[{"type":1,"frequency":100}])");
    ASSERT_TRUE(fight.reachTurn());
    holdMeat(fight.ally(0));
    // Half of the party's health is taken away at most, so that a meal can be seen as a gain.
    fight.field().status.teamHp = 500;
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    ASSERT_TRUE(fight.reach([&] { return judge(fight.ally(0)) == Timing::Good; }));
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(1)));
    // The slot itself does become power, which proves that the captain's effect has reached it.
    // The meat has already left it by then, so the party must still be healed.
    EXPECT_EQ(fight.ally(0).status.chanceSlot, Slot::Power);
    ASSERT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
    EXPECT_GT(fight.field().status.teamHp, 500);
}

// All taps on a toy's attack count as perfect ones, which come too late for a meal.
TEST(TapsInBattle, AToysMeatIsSavedByAnEarlyTap) {
    // Good is the early tap and saves the meat; Perfect comes too late, and the health stays at
    // 500 or below. The single check at the end covers both.
    for (const Timing moment : {Timing::Good, Timing::Perfect}) {
        QuestFight fight(fighterText(1) + "," + fighterText(2, kMakesToy) + "," + fighterText(3),
                         {fighterText(11, kLong)});
        fight.use(1);
        ASSERT_TRUE(fight.reachTurn());
        Actor& toy = fight.ally(0);
        holdMeat(toy);
        fight.field().status.teamHp = 500;
        ASSERT_TRUE(fight.run.taps->attack(fight.ally(1)));
        // The motion is asked as well, so that the judgement is taken during the toy's own attack
        // and not while it still waits.
        ASSERT_TRUE(
            fight.reach([&] { return toy.motion == Motion::Attack && judge(toy) == moment; }));
        ASSERT_TRUE(fight.run.taps->attack(fight.ally(2)));
        ASSERT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
        EXPECT_EQ(fight.field().status.teamHp > 500, moment == Timing::Good);
    }
}

// Searches all levels below the node, but not the node itself. A child's position is compared as
// the child gives it, without adding those of its parents, and has to match exactly.
bool hasNodeAt(const engine::Node& node, const engine::Point& place) {
    return std::ranges::any_of(node.getChildren(), [&](const auto& child) {
        return child->getPosition() == place || hasNodeAt(*child, place);
    });
}

// The counter is recognised by its place alone. It has to appear while the burn is still to come
// and to be gone one tick after the party has lost health, before the turn is over.
TEST(TapsInBattle, APartyIsToldHowMuchItWillBurnUntilItHas) {
    constexpr engine::Point kCounter{43, 366};
    const std::string burns =
        R"("health":2500,"initial_ability":{"effects":[{"type":135,"turn":9,"value":100}]},)";
    QuestFight fight(fighterText(1) + "," + fighterText(2),
                     {fighterText(11, burns), fighterText(12, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    fight.strikeInTime();
    const engine::Node& screen = fight.run.elements->node();
    EXPECT_TRUE(fight.reach([&] { return hasNodeAt(screen, kCounter); }));
    ASSERT_TRUE(fight.reach([&] { return fight.field().status.teamHp < 2000; }));
    fight.run.tick();
    EXPECT_FALSE(hasNodeAt(screen, kCounter));
}

// The last effect that lets him choose says how many; each time all of them act.
TEST(TapsInBattle, ThePlayerChoosesAsOftenAsTheLastEffectSays) {
    // The first effect takes 2 turns and the second 1, so each choice takes 3. The first would
    // allow one choice, the last allows two, and that one counts: 9 less 2 times 3 leaves 3.
    QuestFight fight(fighterText(1, skill(R"({"type":87,"value":2,"select":1},)"
                                          R"({"type":87,"value":1,"select":2})")) +
                         "," + fighterText(2, skill("")),
                     {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    // Enough turns to wait for every possible outcome to leave a different number: a single choice
    // would leave 6.
    fight.ally(1).skill.remainingTurns = 9;
    fight.use(0);
    // The result is read once no choice is pending, that is after the second one.
    ASSERT_TRUE(fight.reach([&] { return !fight.run.waits->any({Wait::Choice}); }));
    EXPECT_EQ(fight.ally(1).skill.remainingTurns, 9 - 2 * 3);
}

}  // namespace
}  // namespace Quest
