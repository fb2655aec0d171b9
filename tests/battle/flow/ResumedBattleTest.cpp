/*
 * Saves a running battle, builds a second one from the save and checks that the second goes on
 * where the first was left. A save is made either directly, by packing a BattleSave to text and
 * unpacking it, or by the run itself once isKept is set, and then loadKeptBattle reads it back. In
 * the fixture, left is the battle that is abandoned and again the one restored from it; the last
 * fixture test plays on in left alone. The free tests build their own fights, as they need
 * particular allies, waves or quest settings. Tests that read the kept battle hold a
 * PlayerDatabase throughout, and those that loop over cases call forgetKeptBattle first, so that
 * no case loads the save of the one before.
 */
#include <gtest/gtest.h>

#include "battle/actors/BattleSave.h"
#include "battle/actors/FillActor.h"
#include "battle/data/Packing.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/passives/CaptainCounts.h"
#include "battle/rules/CaptainExchange.h"
#include "battle/rules/Outcome.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"
#include "battle/special/Readiness.h"
#include "tests/battle/FighterTexts.h"
#include "tests/battle/InForce.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/QuestFight.h"

namespace Quest {
namespace {

// With start_at 0 the skill can be called in the very first turn. Its interval of 9 is what
// remainingTurns must show once it has been used, and its effect is seen as AttackUp.
const std::string kShowsAMovie = R"("ability":{"is_action_skill":true,"interval":9,"start_at":0,
    "effects":[{"type":8,"coefficient":2,"turn":3}]},)";
// The third fighter bears this, so ally(2) is the one whose superCooperationMembers and attention
// flag the tests read.
const std::string kStrikesWithFriends = R"("super_cooperation":{"name":"Together","level":1,
    "conditions":[{"type":6,"trademarks":[1],"target_self":1,"min":2}],
    "effects":[{"type":1,"coefficient":1.5}]},)";

// Three allies against one enemy that neither falls nor strikes.
struct ResumedBattleTest : testing::Test {
    // The fatal ASSERT macros of gtest can't be used in a constructor, so a failure here is
    // reported but doesn't keep the test from running on.
    ResumedBattleTest() { EXPECT_TRUE(left.reach(DirectorState::PlayerTurn)); }

    // By way of the text that is stored.
    void resume() { resume(*unpack<BattleSave>(pack(BattleSave(left.battle())))); }
    // Replaces whatever again held before and plays it up to the player's turn. A failed ASSERT
    // leaves just this function, so the calling test goes on with its own checks.
    void resume(const BattleSave& save) {
        again.emplace(save);
        ASSERT_TRUE(again->reach(DirectorState::PlayerTurn));
    }

    // ally() counts from 0: ally(1) has the skill with the movie, ally(2) the cooperation. Every
    // fixture test starts with this battle already in the player's turn.
    QuestFight left{fighterText(1) + "," + fighterText(2, kShowsAMovie) + "," +
                        fighterText(3, kStrikesWithFriends),
                    {fighterText(11, kLong)}};
    // Empty until resume() has been called, so no test may look into it earlier.
    std::optional<QuestFight> again;
};

// The toy is made by setting its fields and not by any skill. The restored battle therefore finds
// no cause from which it could work them out again: turns, owner and changed name must all come
// out of the save.
TEST_F(ResumedBattleTest, AToyStaysOneThoughTheSkillThatMadeItHasGone) {
    Actor& toy = left.ally(1);
    toy.uniqueAbnormalState.toyTurns = 3;
    toy.uniqueParameter.toyOwner = 0;
    toy.parameter.characterName = "Doll";
    resume();
    const Actor& restored = again->ally(1);
    EXPECT_EQ(restored.uniqueAbnormalState.toyTurns, 3);
    EXPECT_EQ(restored.uniqueParameter.toyOwner, 0);
    EXPECT_EQ(restored.parameter.characterName, "Doll");
}

// All three allies are moved to 500, but only the third has turns of a jump left. After the
// restore he is still at 500, while the first stands at 230 again: a place on the way is dropped,
// a place in the air is kept.
TEST_F(ResumedBattleTest, WhoWasOnHisWayStandsAtHomeButForThoseInTheAir) {
    left.field().allies.each([](Actor& ally) { ally.transform.currentY = 500; });
    left.ally(2).uniqueAbnormalState.jumpTurns = 2;
    resume();
    EXPECT_EQ(again->ally(0).transform.currentY, 230);
    EXPECT_EQ(again->ally(2).transform.currentY, 500);
}

// After the exchange the number given to ally() and the slotIndex no longer agree, as ally(2) sits
// in slot 0. The whole arrangement has to come back, 0 to 2, 1 to 1 and 2 to 0; actors put back in
// plain order would fail the first and the last check.
TEST_F(ResumedBattleTest, ACaptainWhoHasChangedPlacesKeepsHisChip) {
    Outcome outcome;
    exchangeCaptain(left.battle(), left.ally(2), outcome);
    ASSERT_EQ(left.ally(2).slotIndex, 0);
    resume();
    EXPECT_EQ(again->ally(0).slotIndex, 2);
    EXPECT_EQ(again->ally(1).slotIndex, 1);
    EXPECT_EQ(again->ally(2).slotIndex, 0);
}

// The fixture's battle is already past the start of its wave, so this test begins a run of its own
// with the same quest and keeps it from its first moment.
TEST_F(ResumedBattleTest, OneLeftBeforeItsFirstWaveStillHasItsEnemies) {
    const PlayerDatabase player;
    BattleRun begun;
    begun.battle->quest = left.battle().quest;
    // The quest copied from left has already been played up to a turn, so its workState is emptied
    // before begun starts with it.
    begun.battle->quest.workState = {};
    // Has to be set before start(), because the save is loaded right after it without a tick
    // between.
    begun.isKept = true;
    begun.logic->start();
    const std::optional<BattleSave> save = loadKeptBattle();
    ASSERT_TRUE(save);
    resume(*save);
    EXPECT_EQ(again->battle().progress.wave, 0);
    ASSERT_TRUE(again->field().enemies.at(0));
    EXPECT_TRUE(again->enemy(0).isStanding());
}

// The save catches an enemy in the middle of his fall. Nothing ticks in left after he is put
// there, so left can't have paid out his 70 or counted his defeat; both have to be credited on the
// way through the save.
TEST_F(ResumedBattleTest, AnEnemyThatWasFallingLeavesWhatItCarried) {
    std::vector<CharacterRecord>& records = left.battle().quest.waves[0].characters;
    // The vector is given one of its own elements, which push_back allows even where it has to
    // move its storage. The index is used again afterwards, since a reference to the first record
    // might no longer hold.
    records.push_back(records[0]);
    records[1].row = 2;
    const engine::Ref<Actor> falling = makeActor(records[1], Team::Enemies);
    falling->setHealth(0);
    // Health 0 alone would not say how far the fall has come: the state and dyingStarted mark it
    // as begun but not finished.
    falling->status.actionState = ActionState::Dying;
    falling->status.dyingStarted = true;
    falling->drop.kind = DropKind::Money;
    falling->drop.quantity = 70;
    left.field().enemies.set(1, falling);
    resume();
    EXPECT_EQ(again->battle().progress.money, 70);
    EXPECT_EQ(again->battle().quest.result.defeatCount, 1);
}

// The save is loaded straight after the skill is called, before left ticks on, so the restored
// battle has to play the skill itself. It must then look like a single use: one counted, 9 turns
// to wait and one price paid.
TEST_F(ResumedBattleTest, ASkillWithAMovieBeginsAnewAndCountsOnce) {
    const PlayerDatabase player;
    Actor& user = left.ally(1);
    // Read before the skill is called. With the price of 70 a single use leaves health - 70; had
    // the use been charged both before the save and after it, 140 would be missing.
    const int64_t health = left.field().status.teamHp;
    AbnormalState& fierce = left.field().status.state(StateKind::FierceBattle);
    fierce.turn = 9;
    fierce.value = 70;
    left.run.isKept = true;
    ASSERT_TRUE(left.run.taps->skill(user));
    const std::optional<BattleSave> save = loadKeptBattle();
    ASSERT_TRUE(save);
    resume(*save);
    ASSERT_TRUE(again->reachTurn());
    EXPECT_TRUE(again->field().status.isInForce(StateKind::AttackUp));
    const Skill& skill = again->ally(1).skill;
    EXPECT_EQ(skill.usedSkillCount, 1);
    EXPECT_EQ(skill.remainingTurns, 9);
    EXPECT_EQ(again->field().status.teamHp, health - 70) << "each skill has its price";
}

// What belongs to the turn that was left has to survive: one of two uses is spent and
// renkoAddedThisTurn is 3. The skill that is called just before the save doesn't change the count
// of uses, which is still 1 when the turn is reached again.
TEST_F(ResumedBattleTest, ASkillWithAMovieGoesOnInTheSameTurn) {
    const PlayerDatabase player;
    TeamStatus& party = left.field().status;
    party.skillConditionLimit = 2;
    party.skillConditionUses = 1;
    left.ally(2).uniqueParameter.renkoAddedThisTurn = 3;
    left.run.isKept = true;
    ASSERT_TRUE(left.run.taps->skill(left.ally(1)));
    const std::optional<BattleSave> save = loadKeptBattle();
    ASSERT_TRUE(save);
    resume(*save);
    EXPECT_EQ(again->field().status.skillConditionLimit, 2);
    EXPECT_EQ(again->field().status.skillConditionUses, 1);
    EXPECT_EQ(again->ally(2).uniqueParameter.renkoAddedThisTurn, 3);
}

// NoPotentialSkills comes into force after the friends have been found, so left still has them. A
// restored battle that looked for them afresh under that state would find none, hence they have to
// be taken over from the save.
TEST_F(ResumedBattleTest, FriendsCanStillStrikeTogetherWhileNothingNewBecomesReady) {
    const auto friends = [](QuestFight& each) {
        return each.ally(2).status.superCooperationMembers.size();
    };
    // Without this the comparison at the end would also hold with no friends on either side.
    ASSERT_GT(friends(left), 0);
    putInForce(left.battle(), StateKind::NoPotentialSkills, 3);
    resume();
    EXPECT_EQ(friends(*again), friends(left));
}

// refreshReadiness raises the flag for an owner who has a cooperation slot and his friends beside
// him. The test then clears it by hand, with the slot and the friends still there, so the restored
// battle has every ground to raise it again and must not.
TEST_F(ResumedBattleTest, NobodyIsToldAgainWhoCanStrikeTogether) {
    CharacterStatus& owner = left.ally(2).status;
    owner.chanceSlot = Slot::Cooperation;
    owner.hasChanceSlot = true;
    Outcome outcome;
    refreshReadiness(left.battle(), outcome);
    ASSERT_TRUE(owner.needSuperCooperationAttention);
    // He has looked at it.
    owner.needSuperCooperationAttention = false;
    resume();
    EXPECT_FALSE(again->ally(2).status.needSuperCooperationAttention);
}

// The health is written to teamHp but read back from conditionHp: the restored battle has to set
// both from the saved 77. The guts that are used up must stay so, else they would hold a second
// time.
TEST_F(ResumedBattleTest, KnowsThePartysHealthAndThatItsGutsAreSpent) {
    left.field().status.teamHp = 77;
    left.field().status.crewGutsUsed = 1;
    resume();
    EXPECT_EQ(again->field().status.conditionHp, 77);
    EXPECT_EQ(again->field().status.crewGutsUsed, 1);
}

// All six had come, one has fallen, and another one has called somebody to his place.
TEST(ResumedBattle, KnowsWhoHasComeToAFallenOnesPlace) {
    // The skill's blow of 1000 fells enemy 11, and enemy 12 answers the skill by calling 17 to
    // position [1,1], which is enemy(0), the place that has just become free.
    const std::string strikes = skill(R"({"type":2,"value":1000,"location":"single"})");
    const std::string calls = R"({"type":68,"help_id":[17],"positions":[1,1]})";
    std::string wave =
        fighterText(11) + "," + enemy(12, answer(R"("type":5,"trigger_skill_type":[2])", calls));
    // 13 to 16 join 11 and 12, which makes the six of a full wave; the helper can stand nowhere
    // but in the place of a fallen one.
    for (int id = 13; id <= 16; ++id) {
        wave += "," + fighterText(id);
    }
    QuestFight fight(fighterText(1, strikes), {wave},
                     R"(,"help_enemies":[)" + fighterText(17) + "]");
    fight.use(0);
    ASSERT_TRUE(fight.reachTurn());
    QuestFight again(*unpack<BattleSave>(pack(BattleSave(fight.battle()))));
    ASSERT_TRUE(again.reachTurn());
    // The same checks run on the battle that was left, so that a mistake in the setup shows there
    // and is not taken for one of the restore.
    for (QuestFight* const each : {&fight, &again}) {
        EXPECT_EQ(each->enemy(0).parameter.userCharacterId, 17u);
        EXPECT_TRUE(each->enemy(0).isStanding());
    }
}

// What he had charged is in the blow, and the captains know of that whole blow.
TEST(ResumedBattle, KnowsTheBlowThatHasFelledTheParty) {
    const PlayerDatabase player;
    // A plain blow is 900, less than the party's 1000. That the party falls, and that at least
    // 1000 are counted as taken, both need the charge to be in the blow.
    const std::string charges = R"("attack_damage":900,"ai":{"attack_interval":1,"start_at":1,
        "behaviors":[{"trigger":{"type":0},"conditions":[],"count":1,"act_finish":true,
            "acts":[{"behavior_type":4,"coefficient":3}]}]},)";
    QuestFight fight(fighterText(1), {fighterText(11, kLong + charges)});
    // This turn is spent on the charge, which shows as a coefficient above 1. The blow itself
    // comes in the next turn.
    fight.strikeWith({0});
    EXPECT_GT(fight.enemy(0).enemyAI.chargeCoefficient, 1);
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    // Keeping starts only after the tap, so whatever is loaded below was stored in the turn that
    // fells the party.
    fight.run.isKept = true;
    ASSERT_TRUE(fight.reach([&] { return fight.field().status.teamHp <= 0; }));
    ASSERT_TRUE(fight.reach(DirectorState::QuestEnd));
    const std::optional<BattleSave> save = loadKeptBattle();
    ASSERT_TRUE(save);
    QuestFight again(*save);
    ASSERT_TRUE(again.reach(DirectorState::QuestEnd));
    const auto allDamageTaken = static_cast<size_t>(Stock::AllDamageTaken);
    EXPECT_GE(again.ally(0).leaderSkill.stockValues.at(allDamageTaken), 1000);
    EXPECT_FALSE(again.enemy(0).status.hasChanceSlot);
    // 1 is the coefficient without a charge. Were the charged one restored, the enemy would bring
    // the same charge into another blow.
    EXPECT_EQ(again.enemy(0).enemyAI.chargeCoefficient, 1);
}

// It is seen for a while before anybody is asked whether to go on.
TEST(ResumedBattle, ComesBackToTheFallThatWasStillSeen) {
    const PlayerDatabase player;
    const auto answers = [](const std::string& trigger) {
        return enemy(11, answer(trigger, blow(9999)));
    };
    const std::string kStrikesBehind = fighterText(11, kLong + R"("initial_ability":{"effects":[
        {"type":95,"turn":9,"value":9999}]},)");
    const std::string kHeals = skill(R"({"type":5,"value":1})");
    // The reason records in which part of the turn the party fell. An answer to the skill comes
    // before the party has attacked; the other two blows come after the attack and count as the
    // start of a turn.
    const struct {
        const char* name;
        std::string enemy;
        bool usesSkill;
        GameOverReason reason;
    } cases[]{
        {"an answer to a skill", answers(R"("type":5,"trigger_skill_type":[5])"), true,
         GameOverReason::BeforeAttack},
        {"a reaction to the turn", answers(R"("type":3)"), false, GameOverReason::AtTurnStart},
        {"a blow behind the enemies' attacks", kStrikesBehind, false, GameOverReason::AtTurnStart},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        forgetKeptBattle();
        QuestFight fight(fighterText(1, kHeals), {each.enemy});
        fight.run.isKept = true;
        // reach() calls this on the way. The check for mayPlayerAct() keeps it from tapping while
        // the battle is busy, and the two ways of acting decide which enemy answer is provoked.
        const auto act = [&] {
            if (fight.run.logic->mayPlayerAct()) {
                each.usesSkill ? fight.run.taps->skill(fight.ally(0))
                               : fight.run.taps->attack(fight.ally(0));
            }
        };
        ASSERT_TRUE(fight.reach([&] { return fight.field().status.teamHp <= 0; }, act));
        // One tick after the fall lets the run store it. The state must not be QuestEnd yet, as
        // the test is about the time between the fall and the question.
        fight.run.tick();
        const std::optional<BattleSave> save = loadKeptBattle();
        ASSERT_TRUE(save);
        EXPECT_NE(fight.run.logic->state(), DirectorState::QuestEnd) << "nobody is asked yet";
        QuestFight again(*save);
        // Being allowed to act also ends the wait, so a party that has wrongly come back to life
        // is caught by the health check below.
        ASSERT_TRUE(again.reach([&] {
            return again.run.logic->state() == DirectorState::QuestEnd ||
                   again.run.logic->mayPlayerAct();
        }));
        EXPECT_EQ(again.field().status.teamHp, 0);
        EXPECT_EQ(again.field().status.gameOverReason, each.reason);
    }
}

// The state that has felled it has one more turn, which passes before the player is asked.
TEST(ResumedBattle, APartyThatWasPaidForIsNotFelledAgain) {
    const PlayerDatabase player;
    // Both states last 2 turns. In the second case it is the captain's own heal that brings the
    // party down while the enemy's state is in force.
    const struct {
        const char* name;
        std::string ally;
        std::string state;
    } cases[]{
        {"by a blow behind the enemies' attacks", "", R"({"type":95,"turn":2,"value":9999})"},
        {"by a captain who heals it after them",
         captainWith(R"({"type":73,"effect_type":5,"value":9999})"),
         R"({"type":187,"turn":2,"coefficient":1})"},
    };
    for (const auto& [name, ally, state] : cases) {
        SCOPED_TRACE(name);
        forgetKeptBattle();
        QuestFight fight(fighterText(1, ally),
                         {fighterText(11, kLong + R"("attack_damage":10,)" + kStrikesEachTurn +
                                              R"("initial_ability":{"effects":[)" + state + "]},")});
        ASSERT_TRUE(fight.reachTurn());
        fight.run.isKept = true;
        ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
        ASSERT_TRUE(fight.reach([&] { return fight.field().status.teamHp <= 0; }));
        fight.run.tick();
        QuestFight again(*loadKeptBattle());
        for (QuestFight* const each : {&fight, &again}) {
            ASSERT_TRUE(each->reach(DirectorState::QuestEnd));
            // The revival may be sent only at QuestEnd, where the player is asked. The strike
            // after it plays one more turn, in which the state would fell the party again if its
            // last turn had not passed by then.
            each->run.events->send(Revival{Revival::Way::Anew});
            each->strikeWith({0});
            // The streamed flag tells the two battles apart: it is true for the restored one.
            EXPECT_GT(each->field().status.teamHp, 0) << (each == &again);
        }
    }
}

// A captain's answer has felled it, so the turn is over.
TEST(ResumedBattle, ComesBackToTheQuestionThatWasAsked) {
    const PlayerDatabase player;
    // The captain's effects are JSON text within a JSON string, hence the escaped quotes. He
    // answers the ally's own skill, so the party falls in the player's turn without any attack.
    const std::string captain =
        captainWith(R"({"type":105,"effects":"[{\"type\":5,\"value\":9999}]"})") +
        skill(R"({"type":8,"coefficient":2,"turn":1})");
    QuestFight fight(fighterText(1, captain),
                     {fighterText(11, kLong + R"("initial_ability":{"effects":[
                         {"type":187,"turn":9,"coefficient":1}]},)")});
    ASSERT_TRUE(fight.reachTurn());
    fight.run.isKept = true;
    ASSERT_TRUE(fight.run.taps->skill(fight.ally(0)));
    ASSERT_TRUE(fight.reach(DirectorState::QuestEnd));
    // No reason is set for such a fall. The restored battle has to come to the same question
    // nevertheless, and not take None for a sign that the fight goes on.
    EXPECT_EQ(fight.field().status.gameOverReason, GameOverReason::None);
    QuestFight again(*loadKeptBattle());
    ASSERT_TRUE(again.reach(DirectorState::QuestEnd));
    EXPECT_EQ(again.field().status.gameOverReason, GameOverReason::None);
}

// The map heals on the way to the next wave, a poison as the turn ends, and Tolu opens a new turn.
TEST(ResumedBattle, GoesOnWhereHungerHasFelledTheParty) {
    const PlayerDatabase player;
    // Builds the skill that makes the party hungry for 9 turns; a case may add further effects to
    // it, which then have to begin with a comma.
    const auto hungry = [](const std::string& more) {
        return skill(R"({"type":169,"turn":9,"value":9999})" + more);
    };
    const std::string kHealingMap = R"(,"map_effect":{"map_type":1,"turn":{"effects":[
        {"type":4,"value":500,"location":"ally"}]}})";
    // health is what the party has when its second turn opens, counted up from 0. The map alone
    // gives 500; a tenth of 1000 gives 100; 100 healed, less the last act's blow of 10, and 500
    // from the map make 590; Tolu brings back the full 1000.
    const struct {
        const char* name;
        std::string ally;
        std::vector<std::string> waves;
        std::string quest;
        int64_t health;
    } cases[]{
        {"a won wave", hungry(""), {fighterText(11), fighterText(12, kLong)}, kHealingMap, 500},
        {"a poison that heals",
         hungry(R"(,{"type":199,"turn":9,"coefficient":0.1})"),
         {fighterText(11, kLong)},
         "",
         100},
        {"what heals before an enemy's last act",
         hungry(R"(,{"type":212,"turn":9,"end_effects":"[{\"type\":5,\"value\":100}]"})"),
         {fighterText(11, behaves(answer(R"("type":4)", blow(10), "", 1))), fighterText(12, kLong)},
         kHealingMap,
         590},
        {"Tolu", captainWith(R"({"type":94})") + hungry(""), {fighterText(11, kLong)}, "", 1000},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        forgetKeptBattle();
        QuestFight fight(fighterText(1, each.ally), each.waves, each.quest);
        fight.use(0);
        ASSERT_TRUE(fight.reachTurn());
        fight.run.isKept = true;
        ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
        ASSERT_TRUE(fight.reach([&] { return fight.field().status.teamHp <= 0; }));
        EXPECT_EQ(fight.run.logic->state(), DirectorState::HungryDamage);
        // What is kept may still be older than the fall, so the fight runs on until the save
        // itself shows a party without health.
        ASSERT_TRUE(fight.reach([&] {
            const std::optional<BattleSave> save = loadKeptBattle();
            return save && save->status.teamHp <= 0;
        }));
        QuestFight again(*loadKeptBattle());
        for (QuestFight* const one : {&fight, &again}) {
            // isOver() ends the wait as well, so that a battle which gives up at the fall is
            // reported by the two checks below.
            EXPECT_TRUE(one->reach([&] {
                return one->run.logic->isOver() ||
                       (one->battle().progress.battleTurns == 2 && one->run.logic->mayPlayerAct());
            }));
            EXPECT_EQ(one->battle().progress.battleTurns, 2);
            EXPECT_EQ(one->field().status.teamHp, each.health);
        }
    }
}

// Its captain's guts hold from half of its health, as it was before the enemies came.
TEST(ResumedBattle, MeetsFirstStrikesWithTheGutsThatItHad) {
    const PlayerDatabase player;
    // The opening blow of 600 leaves 400 of 1000, which is less than half. Judged by that, the
    // guts would fail against the 9000 that follow; they hold and leave 1 because the condition
    // goes by the 1000 from before, which the save must therefore carry.
    QuestFight fight(
        fighterText(1, captainWith(R"({"type":8})", R"({"type":1,"greater_than_or_equal_to":0.5})")),
        {fighterText(11, R"("initial_ability":{"effects":[)" + blow(600) + "]}," + kLong +
                             behaves(answer(R"("type":1)", blow(9000), R"(,"act_finish":true)")))});
    fight.run.isKept = true;
    ASSERT_TRUE(fight.reach(DirectorState::EnemyTurn));
    QuestFight again(*loadKeptBattle());
    ASSERT_TRUE(again.reachTurn());
    EXPECT_EQ(again.field().status.teamHp, 1);
}

// They have saved it in the turn before, too.
TEST(ResumedBattle, MeetsTheEnemiesTurnWithItsGuts) {
    const PlayerDatabase player;
    const std::string guts =
        captainWith(R"({"type":8})", R"({"type":1,"greater_than_or_equal_to":0.5})");
    QuestFight fight(fighterText(1, guts + skill(R"({"type":5,"value":9999})")),
                     {fighterText(11, kLong + R"("attack_damage":9000,)" + kStrikesEachTurn)});
    // The 9000 of the first enemy turn are met with full health, so the guts hold and leave 1.
    fight.strikeWith({0});
    ASSERT_EQ(fight.field().status.teamHp, 1);
    // At 1 the party is far below the half that its guts ask for. The heal brings it back to 1000,
    // without which they could not hold a second time.
    fight.use(0);
    ASSERT_TRUE(fight.reachTurn());
    fight.run.isKept = true;
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    // The tap itself has stored this save, as nothing ticks between the two. The enemies' turn is
    // still to come, so the restored party starts with 1000 and has to use its guts on its own.
    QuestFight again(*loadKeptBattle());
    ASSERT_EQ(again.field().status.teamHp, 1000);
    EXPECT_TRUE(again.reachTurn());
    EXPECT_EQ(again.field().status.teamHp, 1);
}

// Its captain's guts hold against two enemies: a helper comes before the blow.
TEST(ResumedBattle, CountsTheEnemiesInTheirTurnAsTheyAreThen) {
    const PlayerDatabase player;
    const std::string calls =
        answer(R"("type":0)", R"({"type":68,"help_id":[17],"positions":[2,1]})", "", 1);
    // The guts ask for at least two enemies. At the save there is one, and the second is called in
    // the enemies' turn before the blow of 9000; a count carried over from the save would let the
    // party fall, where 1 has to be left.
    QuestFight fight(
        fighterText(
            1, captainWith(R"({"type":8})", R"({"type":22,"value_greater_than_or_equal_to":2})")),
        {fighterText(11, kLong + R"("attack_damage":9000,)" + behaves(calls, 1))},
        R"(,"help_enemies":[)" + fighterText(17) + "]");
    ASSERT_TRUE(fight.reachTurn());
    fight.run.isKept = true;
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    QuestFight again(*loadKeptBattle());
    EXPECT_TRUE(again.reachTurn());
    EXPECT_EQ(again.field().status.teamHp, 1);
}

// Its captain heals as the attacks end, where an enemy was there as they began.
TEST(ResumedBattle, OfAWonWaveKnowsWhatTheAttacksWereLike) {
    const PlayerDatabase player;
    // The captain's heal asks for at least one enemy, but the only one of this wave has fallen
    // when the attacks end. The restored battle can't count him any more and needs what was noted
    // as the attacks began.
    QuestFight fight(fighterText(1, captainWith(R"({"type":5,"value":300})",
                                                R"({"type":22,"value_greater_than_or_equal_to":1})")),
                     {fighterText(11), fighterText(12, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    // Leaves room for the heal to be seen: 100 and 300 make 400 in the next wave. A heal that is
    // lost would leave 100, one given twice 700.
    fight.field().status.teamHp = 100;
    fight.run.isKept = true;
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    ASSERT_TRUE(fight.reach(DirectorState::SorbelHeal));
    QuestFight again(*loadKeptBattle());
    for (QuestFight* const one : {&fight, &again}) {
        EXPECT_TRUE(one->reach([&] {
            return one->battle().progress.wave == 1 && one->run.logic->mayPlayerAct();
        }));
        EXPECT_EQ(one->field().status.teamHp, 400);
    }
}

// What else opens the wave is still to come.
TEST(ResumedBattle, OpensAWaveAnewThatHasFelledTheParty) {
    const PlayerDatabase player;
    QuestFight fight(fighterText(1), {fighterText(11, R"("initial_ability":{"effects":[
        {"type":2,"value":9999,"location":"all"}]},)")});
    fight.run.isKept = true;
    // forgetKeptBattle runs along the way and drops what was stored before the fall. That nothing
    // can be loaded afterwards shows that the fall itself isn't stored, so a resumed battle never
    // begins with it.
    ASSERT_TRUE(fight.reach([&] { return fight.field().status.teamHp <= 0; }, forgetKeptBattle));
    // The states are compared by their order in the enum: the fall comes no later than the start
    // of the wave.
    EXPECT_LE(fight.run.logic->state(), DirectorState::WaveBattleStart);
    EXPECT_FALSE(loadKeptBattle());
}

// Revenge still wins, and the map heals.
TEST(ResumedBattle, GoesOnWhereAFallWasNotTheEnd) {
    const PlayerDatabase player;
    const std::string revenge = captainWith(R"({"type":26,"coefficient":100})");
    // The health of 1500 lets the enemy outlive the ally's attack; otherwise he would not strike,
    // and there would be nothing to avenge.
    const std::string strikes = R"("health":1500,"attack_damage":10,
        "ai":{"attack_interval":1,"start_at":1},
        "initial_ability":{"effects":[{"type":95,"turn":9,"value":9999}]},)";
    const std::string poisons =
        kLong + R"("initial_ability":{"effects":[{"type":16,"turn":9,"value":1000}]},)";
    const std::string heals = R"(,"map_effect":{"map_type":1,"turn":{"effects":[
        {"type":4,"value":500,"location":"ally"}]}})";
    // left is the state in which the health reaches 0, while further steps of the turn are still
    // to come. wins tells how it goes on: true for a cleared quest, false for a party that is
    // healed and may act again.
    const struct {
        const char* name;
        std::string captain;
        std::string enemy;
        std::string quest;
        DirectorState left;
        bool wins;
    } cases[]{
        {"before its revenge", revenge, strikes, "", DirectorState::AttacksEnd, true},
        {"the same where the map heals", revenge, strikes, heals, DirectorState::AttacksEnd, true},
        {"before the map heals", "", poisons, heals, DirectorState::MapTurnEndEffect, false},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        forgetKeptBattle();
        QuestFight fight(fighterText(1, each.captain), {fighterText(11, each.enemy)}, each.quest);
        fight.run.isKept = true;
        ASSERT_TRUE(fight.reachTurn());
        EXPECT_TRUE(fight.run.taps->attack(fight.ally(0)));
        ASSERT_TRUE(fight.reach([&] { return fight.field().status.teamHp <= 0; }));
        EXPECT_EQ(fight.run.logic->state(), each.left);
        // Builds a new battle from whatever is kept at the time of the call, so it can be used at
        // two moments of the same fight: just after the fall and, for a victory, again when the
        // last wave is cleared. QuestEnd is among the stops because a wrong restore would ask the
        // player there.
        const auto goesOn = [&each] {
            QuestFight again(*loadKeptBattle());
            EXPECT_TRUE(again.reach([&] {
                return again.run.logic->isOver() || again.run.logic->mayPlayerAct() ||
                       again.run.logic->state() == DirectorState::QuestEnd;
            }));
            EXPECT_EQ(again.run.logic->isCleared(), each.wins);
            EXPECT_EQ(again.run.logic->mayPlayerAct(), !each.wins);
        };
        fight.run.tick();
        goesOn();
        if (each.wins) {
            ASSERT_TRUE(fight.reach(DirectorState::LastWaveCleared));
            goesOn();
        }
    }
}

// Each perfect tap burns, the second one too much.
TEST(ResumedBattle, KnowsWhatThePartyHasStruckBeforeItFell) {
    const PlayerDatabase player;
    // Two allies make a party of 2000. The first burn of 1500 leaves 500 and the second takes the
    // rest, so the party falls by its own taps and not by a blow of the enemy.
    QuestFight fight(fighterText(1) + "," + fighterText(2),
                     {fighterText(11, kLong + R"("initial_ability":{"effects":[
                         {"type":251,"turn":9,"value":1500}]},)")});
    ASSERT_TRUE(fight.reachTurn());
    fight.run.isKept = true;
    fight.strikeInTime();
    ASSERT_TRUE(fight.reach(DirectorState::QuestEnd));
    ASSERT_EQ(fight.field().status.teamHp, 0);
    const std::optional<BattleSave> save = loadKeptBattle();
    ASSERT_TRUE(save);
    // Both strikes count, also the one whose tap felled the party: the saved damage has to match
    // what the enemy has really lost.
    EXPECT_EQ(save->progress.damage, fight.lostBy(0));
    EXPECT_EQ(save->progress.attacks, 2);
}

// With a limit of one turn, a single attack leads to QuestEnd. Coming back must not count that
// turn once more.
TEST(ResumedBattle, ComesBackToTheSameTurnWhenAllTurnsAreSpent) {
    const PlayerDatabase player;
    QuestFight fight(fighterText(1), {fighterText(11, kLong)}, R"(,"turn_limit":1)");
    ASSERT_TRUE(fight.reachTurn());
    fight.run.isKept = true;
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    ASSERT_TRUE(fight.reach(DirectorState::QuestEnd));
    const int turn = fight.battle().progress.battleTurns;
    for (int times = 0; times < 2; ++times) {
        const std::optional<BattleSave> save = loadKeptBattle();
        ASSERT_TRUE(save);
        QuestFight again(*save);
        // The restored battle is kept as well, so the second pass may load what the first has
        // stored. A turn added with each restore would thus show at the latest there.
        again.run.isKept = true;
        ASSERT_TRUE(again.reach(DirectorState::QuestEnd));
        EXPECT_EQ(again.battle().progress.battleTurns, turn);
    }
}

// The tap has stored the save, and the restored battle plays the rest of that turn. Its end has to
// come exactly once: the turn goes from 1 to 2, the skill's wait from 5 to 4 and the map's 100
// bring the health from 1000 to 900.
TEST(ResumedBattle, ATurnThatWasLeftAfterItsFirstTapCounts) {
    const PlayerDatabase player;
    const std::string waits =
        R"("ability_id":2,"ability":{"interval":9,"start_at":5,"effects":[{"type":2,"value":1}]},)";
    QuestFight fight(fighterText(1, waits), {fighterText(11, kLong)},
                     R"(,"map_effect":{"map_type":1,"turn":{"effects":[
                         {"type":1,"value":100,"location":"ally"}]}})");
    ASSERT_TRUE(fight.reachTurn());
    fight.run.isKept = true;
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    const std::optional<BattleSave> save = loadKeptBattle();
    ASSERT_TRUE(save);
    QuestFight again(*save);
    ASSERT_TRUE(again.reachTurn());
    EXPECT_EQ(again.battle().progress.battleTurns, 2);
    EXPECT_EQ(again.ally(0).skill.remainingTurns, 4);
    EXPECT_EQ(again.field().status.teamHp, 900);
}

// One that can nearly fell the party with a blow, as the party was when he came.
TEST(ResumedBattle, KnowsWhoHasComeAsAFormidableEnemy) {
    // Against a party of 1000 a blow of 900 makes an enemy formidable and one of 700 doesn't. The
    // restored battle has to come to the same verdict for each of the two.
    QuestFight fight(fighterText(1), {fighterText(11, R"("attack_damage":900,)") + "," +
                                      fighterText(12, R"("attack_damage":700,)")});
    ASSERT_TRUE(fight.reachTurn());
    QuestFight again(*unpack<BattleSave>(pack(BattleSave(fight.battle()))));
    ASSERT_TRUE(again.reachTurn());
    EXPECT_EQ(again.enemy(0).abnormalState.formidableTurns, 1);
    EXPECT_EQ(again.enemy(1).abnormalState.formidableTurns, 0);
}

// The second ally is bound when auto play starts and freed after both others have attacked. The
// turn has to end without him: if it waited for the one who could now be tapped, he would have
// acted.
TEST_F(ResumedBattleTest, ATurnOfAutoPlayDoesNotWaitForWhoeverIsFreedInIt) {
    Actor& bound = left.ally(1);
    bound.abnormalState.bindTurns = 1;
    left.run.autoTap->setAutoPlay(true);
    ASSERT_TRUE(left.reach([&] { return left.battle().taps.attackCount == 2; }));
    bound.abnormalState.bindTurns = 0;
    ASSERT_TRUE(left.reach(DirectorState::PlayerTurnEnd));
    EXPECT_FALSE(bound.status.actedThisTurn);
}

}  // namespace
}  // namespace Quest
