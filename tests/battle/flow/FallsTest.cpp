/*
 * Brings parties and enemies to their fall and checks how the battle goes on from there. A fallen
 * party leads to `QuestEnd`. From there a `Revival` event raises it in one of two ways, and
 * `nextTurn` tells who has the turn afterwards. Other tests leave a battle midway, build a second
 * one from its `BattleSave` and ask the same. The revival must be sent only once `QuestEnd` is
 * reached, and `expectEnd` comes last, since it makes the party nearly unbeatable and plays the
 * battle out.
 */
#include <gtest/gtest.h>

#include <functional>

#include "battle/actors/BattleSave.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/passives/Bonuses.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"
#include "battle/special/Revivals.h"
#include "tests/battle/FighterTexts.h"
#include "tests/battle/InForce.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/QuestFight.h"

namespace Quest {
namespace {

using State = DirectorState;

// Two allies give the party 1000 health, so a single blow of 9000 from an enemy fells it.
const std::string kOfAlly = R"("health":500,"attack_damage":300,)";
// Two waves of two enemies are worth 4 * 7 = 28 money in all.
const std::string kOfEnemy = R"("health":2000,"attack_damage":9000,"money":7,)";

// Two waves of two. Nobody looks on.
struct FallingFight : QuestFight {
    // Both waves are copies of the same text, so whatever is given for the first enemy also holds
    // for the first one of the second wave.
    explicit FallingFight(const std::string& ofFirstEnemy = {})
        : QuestFight(fighterText(1, kOfAlly + skill(R"({"type":2,"value":10,"location":"all"})")) +
                         "," + fighterText(2, kOfAlly),
                     std::vector(2, fighterText(11, ofFirstEnemy + kOfEnemy) + "," +
                                        fighterText(12, kOfEnemy))) {}
    // Goes on from a saved battle; the fighters come from the save and not from the texts above.
    explicit FallingFight(const BattleSave& save) : QuestFight(save) {}

    // Which state has the turn once all that only shows is over.
    State nextTurn() {
        // In all other states the wait goes on, including `QuestEnd`. A party that nobody raises
        // therefore makes the expectation fail.
        EXPECT_TRUE(reach([this] {
            const State state = run.logic->state();
            return state == State::PlayerTurnStart || state == State::PlayerTurn ||
                   state == State::EnemyTurn;
        }));
        return run.logic->state();
    }
    // Nothing that was left behind keeps the battle from its end.
    void expectEnd(const char* name) {
        // Blows of 9000 and poison may no longer decide the battle. What is left to see is whether
        // its states lead on to a won end.
        field().status.teamHp = field().status.totalMaxHp = 1'000'000'000;
        field().status.state(StateKind::Poison).turn = 0;
        EXPECT_TRUE(reach([this] { return run.logic->isOver(); }, tap))
            << name << ": stands still in state " << static_cast<int>(run.logic->state());
        EXPECT_TRUE(run.logic->isCleared()) << name;
    }

    // Whoever can be tapped is.
    const std::function<void()> tap = [this] {
        // A negative `tapOrder` means that the ally has not been tapped in this turn. One call
        // taps one ally at most and does nothing when the player may not act, so it can run at
        // every step of `reach`.
        Actor* const next = field().allies.find(
            [](const Actor& ally) { return ally.status.tapOrder < 0 && !ally.isBlownAway(); });
        if (next && run.logic->mayPlayerAct()) {
            run.taps->attack(*next);
        }
    };
};

// He fells the party before its first turn.
const std::string kStrikesFirst = behaves(answer(R"("type":1)", blow(90'000)));

// How the party comes to its fall, and who has the turn when it stands up again.
struct PartyFall {
    const char* name;
    // Runs when the player may first act, or after the fall if an enemy struck before that. It
    // prepares the fall and need not bring it about itself.
    void (*cause)(FallingFight& fight);
    GameOverReason reason;
    // The state after `Way::Anew`, while the next field is for `Way::AsItWas`. They differ where
    // the party fell amid its own turn: the first way begins a new turn, the second goes on with
    // the old one.
    State afterPayment;
    State afterRevival;
    // False where the party must fall without an attack, as the taps would change the reason.
    bool taps = true;
    std::string ofFirstEnemy = {};
};

TEST(FallsTest, ThePartyGoesOnWhereItFell) {
    const PartyFall kFalls[]{
        {"an enemy's blow", [](FallingFight&) {}, GameOverReason::None, State::PlayerTurnStart,
         State::PlayerTurnStart, true, kStrikesEachTurn},
        {"an enemy that strikes first", [](FallingFight&) {}, GameOverReason::None,
         State::PlayerTurnStart, State::PlayerTurnStart, true, kStrikesFirst},
        {"poison as the turn ends",
         [](FallingFight& fight) {
             // The poison is worth 5000 against a party of 1000, so its first effect is deadly.
             AbnormalState& poison = fight.field().status.state(StateKind::Poison);
             poison.abnormalState = StateKind::Poison;
             poison.turn = 3;
             poison.value = 5000;
         },
         GameOverReason::AtTurnStart, State::PlayerTurnStart, State::PlayerTurnStart},
        {"a poisoned slot",
         [](FallingFight& fight) {
             // Too little to outlast a poisoned slot, so the attack itself brings the fall.
             fight.field().status.teamHp = 5;
             fight.field().allies.each([](Actor& ally) { ally.status.chanceSlot = Slot::Poison; });
         },
         GameOverReason::AfterAttack, State::PlayerTurnStart, State::PlayerTurn},
        {"the price of a skill", [](FallingFight& fight) { fight.field().status.teamHp = 0; },
         GameOverReason::BeforeAttack, State::PlayerTurnStart, State::PlayerTurn, false},
        {"bombs",
         [](FallingFight& fight) {
             fight.field().status.teamHp = 5;
             fight.field().status.foldBombItems = {{0, 1}};
         },
         GameOverReason::AtTurnStart, State::PlayerTurnStart, State::PlayerTurnStart},
        {"bombs after a won wave",
         [](FallingFight& fight) {
             fight.field().status.teamHp = 5;
             fight.field().status.foldBombItems = {{0, 1}};
             // The party's own attacks now win the wave, and the bombs go off before the next one
             // begins.
             fight.field().enemies.each([](Actor& each) { each.setHealth(1); });
         },
         GameOverReason::BetweenWaves, State::EnemyTurn, State::EnemyTurn},
    };
    for (const PartyFall& fall : kFalls) {
        for (const Revival::Way way : {Revival::Way::Anew, Revival::Way::AsItWas}) {
            SCOPED_TRACE(fall.name);
            // Each way gets a fight of its own, because a raised party would carry its turn count
            // and states into the next.
            FallingFight fight(fall.ofFirstEnemy);
            const auto hasFallen = [&] { return fight.run.logic->state() == State::QuestEnd; };
            // An enemy that strikes first fells the party before the player can ever act. Waiting
            // for the turn alone would then not end.
            fight.reach([&] { return hasFallen() || fight.run.logic->mayPlayerAct(); });
            fall.cause(fight);
            ASSERT_TRUE(fight.reach(hasFallen, fall.taps ? fight.tap : nullptr));
            EXPECT_EQ(fight.field().status.gameOverReason, fall.reason);
            fight.run.events->send(Revival{way});
            // One tick lets the battle take up the revival before the next turn is looked for.
            fight.run.tick();
            const bool isPaid = way == Revival::Way::Anew;
            EXPECT_EQ(fight.nextTurn(), isPaid ? fall.afterPayment : fall.afterRevival) << isPaid;
            EXPECT_GT(fight.field().status.teamHp, 0);
            fight.expectEnd(fall.name);
        }
    }
}

// The captains are asked in the order of their places, each for all that he can do.
TEST(FallsTest, TheFirstCaptainWhoCanBringsThePartyBack) {
    // In the first case both captains could help and the earlier place wins. In the other two the
    // first one's skill 1 is no rescue, so the second is found, be he friend or partner.
    const struct {
        const char* name;
        int firstSkill;
        int secondSkill;
        bool CharacterParameter::*secondsRole;
        int rescuer;
    } cases[]{
        {"Tolu before a friend's skill", 94, 57, &CharacterParameter::isFriendLeader, 0},
        {"a friend", 1, 57, &CharacterParameter::isFriendLeader, 1},
        {"the partner", 1, 94, &CharacterParameter::isCoopFirstLeader, 1},
    };
    for (const auto& each : cases) {
        FallingFight fight;
        ASSERT_TRUE(fight.reach(State::PlayerTurn));
        Actor& first = fight.ally(0);
        Actor& second = fight.ally(1);
        // The role of the second captain is chosen through a pointer to a member, so one line
        // serves all cases.
        first.parameter.isLeader = second.parameter.*each.secondsRole = true;
        first.leaderSkill.setEffects({{each.firstSkill, "", {}}});
        second.leaderSkill.setEffects({{each.secondSkill, "", {}}});
        // Roles and skills were changed behind the battle's back. The passives have to be set up
        // again before a rescue is looked for.
        setUpPassives(fight.battle());
        const std::optional<Rescue> rescue = findRescue(fight.battle());
        ASSERT_TRUE(rescue) << each.name;
        EXPECT_EQ(rescue->captain.get(), &fight.ally(each.rescuer)) << each.name;
    }
}

// The turn in which it fell counts for what is charged, and the strongest gear has worn down.
TEST(FallsTest, AFallAfterTheAttackCountsAsATurn) {
    for (const Revival::Way way : {Revival::Way::Anew, Revival::Way::AsItWas}) {
        FallingFight fight;
        ASSERT_TRUE(fight.reach([&] { return fight.run.logic->mayPlayerAct(); }));
        // A reference, so the check at the end reads the charge of the same skill after the
        // revival.
        Skill& skill = fight.ally(0).skill;
        skill.interval = 9;
        skill.remainingTurns = 7;
        fight.field().status.teamHp = 5;
        // With 5 health left, a poisoned slot fells the party after its attack and before the
        // enemies' turn.
        fight.field().allies.each([](Actor& ally) { ally.status.chanceSlot = Slot::Poison; });
        ASSERT_TRUE(fight.reach(State::QuestEnd, fight.tap));
        fight.run.events->send(Revival{way});
        ASSERT_TRUE(fight.reach([&] { return fight.run.logic->mayPlayerAct(); }));
        // The charge goes from 7 to 6 in both ways. The number of turns differs: it is 2 after a
        // new beginning and still 1 where the old turn goes on.
        EXPECT_EQ(skill.remainingTurns, 6) << static_cast<int>(way);
        EXPECT_EQ(fight.battle().progress.battleTurns, way == Revival::Way::Anew ? 2 : 1);
    }
}

TEST(FallsTest, WhatHindersARaisedPartyLastsATurnLessAfterThatRound) {
    // Both falls lie within the first round, one before and one within the enemies' turn. Neither
    // may make the states lose a turn twice or not at all.
    const struct {
        const char* name;
        bool isAmidAttacks;
        std::string ofFirstEnemy;
    } falls[]{{"amid its attacks", true, ""},
              {"in the enemies' turn", false, R"("ai":{"attack_interval":9,"start_at":1},)"}};
    for (const auto& each : falls) {
        SCOPED_TRACE(each.name);
        FallingFight fight(each.ofFirstEnemy);
        ASSERT_TRUE(fight.reach([&] { return fight.run.logic->mayPlayerAct(); }));
        // This stays a reference to the state in the battle, so `left` below tells what remains of
        // it after the revival.
        const AbnormalState& blind = putInForce(fight.battle(), StateKind::Blind, 5);
        fight.field().territories = {{.type = Territory::Kind::Enemy, .turn = 5}};
        if (each.isAmidAttacks) {
            fight.field().status.teamHp = 5;
            fight.field().allies.each([](Actor& ally) { ally.status.chanceSlot = Slot::Poison; });
        }
        ASSERT_TRUE(fight.reach(State::QuestEnd, fight.tap));
        fight.run.events->send(Revival{Revival::Way::AsItWas});
        // The taps finish the round in which the party fell. Only when the second turn has come
        // must the 5 turns have become 4.
        ASSERT_TRUE(
            fight.reach([&] { return fight.battle().progress.battleTurns == 2; }, fight.tap));
        EXPECT_EQ(blind.left(), 4);
        EXPECT_EQ(fight.field().territories.at(0).turn, 4);
    }
}

// The turn in which its owner has used his skill goes on.
TEST(FallsTest, ALastTapOutlastsOnlyAFallBeforeTheFirstAttack) {
    // The same fighter has a last tap skill and a skill with an effect of type 8, which is what
    // the enemy's answer waits for.
    const std::string waits = R"("last_tap_skill":{"conditions":[{"type":5}],
        "effects":[{"type":2,"value":10}]},"ability_id":1,"ability":{"interval":9,"start_at":0,
        "effects":[{"type":8,"coefficient":2,"turn":9}]},)";
    const std::string answers =
        behaves(answer(R"("type":5,"trigger_skill_type":[8])", blow(90'000)));
    // Without a strike, the enemy answers the skill with 90,000 and the party falls before anyone
    // has attacked. With one, the enemy has no answer and a poisoned slot fells the party after
    // the attack.
    for (const bool hasStruck : {false, true}) {
        QuestFight fight(fighterText(1, waits),
                         {fighterText(11, kLong + (hasStruck ? "" : answers))});
        // A reference, so each check below reads the flag as it is at that moment.
        const bool& isReady = fight.ally(0).status.canDemonstrateLastTapSkill;
        fight.use(0);
        if (hasStruck) {
            fight.field().status.teamHp = 5;
            fight.ally(0).status.chanceSlot = Slot::Poison;
            // The tap is tried again at each step until it is accepted, because the skill that was
            // just used may still be running.
            ASSERT_TRUE(fight.reach([&] { return fight.run.taps->attack(fight.ally(0)); }));
        }
        ASSERT_TRUE(fight.reach(State::QuestEnd));
        fight.run.events->send(Revival{Revival::Way::AsItWas});
        ASSERT_TRUE(fight.reachTurn());
        // The last tap is still ready if the party fell before its first attack, and gone if it
        // had struck. After the next strike it is gone in both cases.
        EXPECT_EQ(isReady, !hasStruck);
        fight.strikeWith({0});
        EXPECT_FALSE(isReady) << "in the next turn";
    }
}

TEST(FallsTest, CaptainsCountNoTurnBeforeTheFirstOne) {
    FallingFight fight(kStrikesFirst);
    ASSERT_TRUE(fight.reach(State::WaveBattleStart));
    Actor& captain = fight.ally(0);
    // The captain is made by hand before the enemy's first strike, so a turn that was counted
    // wrongly at the fall or the revival would show in his counter.
    captain.parameter.isLeader = captain.leaderSkillEnabled = true;
    captain.leaderSkill.conditions = {condition(23, {{"turn_stock", "1"}})};
    ASSERT_TRUE(fight.reach(State::QuestEnd));
    fight.run.events->send(Revival{Revival::Way::AsItWas});
    ASSERT_TRUE(fight.reach([&] { return fight.run.logic->mayPlayerAct(); }));
    EXPECT_EQ(captain.leaderSkill.turnElapsedAndEnemyKilledCount, 0);
}

TEST(FallsTest, AResumedBattleGoesOnWhereItWasLeft) {
    const struct {
        const char* name;
        void (*leave)(FallingFight& fight);
        State next;
        // False where attacks had been made in the turn that was left, since these are lost with
        // it.
        bool isRescued = true;
    } kCases[]{
        {"as a wave begins", [](FallingFight& fight) { fight.reach(State::WaveBattleStart); },
         State::PlayerTurnStart},
        {"before the first tap", [](FallingFight& fight) { fight.reach(State::PlayerTurn); },
         State::PlayerTurnStart},
        {"in the middle of an attack",
         [](FallingFight& fight) {
             fight.reach([&] { return fight.run.logic->mayPlayerAct(); });
             fight.tap();
         },
         State::EnemyTurn, false},
        {"as the enemies begin",
         [](FallingFight& fight) { fight.reach(State::EnemyTurn, fight.tap); }, State::EnemyTurn},
        {"after the last enemy of a wave",
         [](FallingFight& fight) {
             // With 1 health each, the taps clear the wave, and the battle is left as soon as
             // nobody of it lives.
             fight.field().enemies.each([](Actor& each) { each.setHealth(1); });
             fight.reach([&] { return fight.field().enemies.all(&Actor::isDead); }, fight.tap);
         },
         State::EnemyTurn, false},
    };
    for (const auto& each : kCases) {
        SCOPED_TRACE(each.name);
        FallingFight left;
        // The captain must be marked before the battle is left, because the second fight knows
        // only what the save holds. The first case is then already where it wants to be.
        left.reach(State::WaveBattleStart);
        Actor& captain = left.ally(0);
        captain.parameter.isLeader = true;
        each.leave(left);
        FallingFight fight(BattleSave(left.battle()));
        EXPECT_EQ(fight.nextTurn(), each.next);
        // Whose attacks were lost may not live the turn through again.
        Actor& again = fight.ally(0);
        // The rescuing skill is given only after the battle has been resumed, so whether a rescue
        // is found depends on how it was left.
        again.leaderSkill.setEffects({{.type = 57, .name = "", .args = {}}});
        EXPECT_EQ(findRescue(fight.battle()).has_value(), each.isRescued);
        // The next one has nothing to do with that.
        fight.reach(State::PlayerTurn);
        EXPECT_TRUE(findRescue(fight.battle()));
        fight.expectEnd(each.name);
    }
}

TEST(FallsTest, WhoLeftBeforeTheFallWasSeenComesBackToTheSameQuestion) {
    FallingFight left;
    ASSERT_TRUE(left.reach(State::EnemyTurnEnd, left.tap));
    // The party has no health at the end of the enemies' turn, but the battle has not yet told so.
    // The save has to carry this over, and the second fight must come to the same end.
    left.field().status.teamHp = 0;
    FallingFight fight(BattleSave(left.battle()));
    EXPECT_TRUE(fight.reach(State::QuestEnd));
    EXPECT_EQ(fight.field().status.gameOverReason, GameOverReason::AtTurnStart);
}

// Whatever fells an enemy, its last act comes first, and may save it.
TEST(FallsTest, AnEnemyThatHealsItselfAtTheLastMomentStandsAgain) {
    // The last argument limits the act to a single time, so the enemy falls for good when it is
    // beaten again.
    const std::string heals =
        behaves(answer(R"("type":4)", R"({"type":5,"value":400,"location":"single"})", "", 1));
    const struct {
        const char* name;
        void (*strike)(FallingFight& fight);
    } kBlows[]{{"an attack", [](FallingFight& fight) { fight.tap(); }},
               {"a skill", [](FallingFight& fight) { fight.run.taps->skill(fight.ally(0)); }},
               {"sudden death", [](FallingFight& fight) {
                    Actor& user = fight.ally(0);
                    // The ally's own skill is replaced by one that leaves a single target with a
                    // share of its health, which ends in a fall here too.
                    user.skill.effects = {{45, "",
                                           Arguments(Arguments::Texts{{"remain_hp_percent", "1"},
                                                                      {"location", "single"}})}};
                    fight.run.taps->skill(user);
                }}};
    for (const auto& blow : kBlows) {
        SCOPED_TRACE(blow.name);
        FallingFight fight(heals);
        ASSERT_TRUE(fight.reach([&] { return fight.run.logic->mayPlayerAct(); }));
        // The enemy is held on to, because it is looked at through several stages of its fall.
        const engine::Ref<Actor> held = fight.field().enemies.at(0);
        Actor& beaten = *held;
        putInForce(fight.battle(), StateKind::SoulAbsorption, 9);
        beaten.setHealth(1);
        // The poison has turns left as the enemy falls, so the check for 0 below shows that
        // standing up again has cleared it.
        beaten.abnormalState.deadlyPoisonTurns = 9;
        // All three blows must meet the enemy that can heal itself, not its neighbour.
        fight.battle().taps.targetActor = &beaten;
        blow.strike(fight);
        // The test stops while the last act is under way, since the finisher is known by then but
        // no soul may be counted yet.
        EXPECT_TRUE(fight.reach([&] { return beaten.status.actionState == ActionState::DyingActs; },
                                fight.tap));
        EXPECT_EQ(fight.battle().memory.finishingActor.get(), &fight.ally(0));
        EXPECT_EQ(fight.battle().memory.souls, 0) << "before it flies off for good";
        EXPECT_TRUE(fight.reach([&] { return beaten.isStanding(); }, fight.tap));
        EXPECT_EQ(beaten.parameter.health, 400);
        EXPECT_EQ(beaten.abnormalState.deadlyPoisonTurns, 0);
        fight.expectEnd(blow.name);
        // Four enemies at 7 each. The one that stood up again has paid once, not for both of its
        // falls.
        EXPECT_EQ(fight.battle().progress.money, 4 * 7);
    }
}

// Both effects of the skill find it with the health that the first one has left.
TEST(FallsTest, WhoIsFelledTwiceLeavesHisLastEffectsOnce) {
    QuestFight fight(
        fighterText(1, skill(R"({"type":84,"location":"all","remain_hp_percent":1},
                              {"type":84,"location":"all","remain_hp_percent":1})")),
        {fighterText(11, leaves(R"({"type":2,"location":"all","value":100})")), fighterText(12)});
    fight.use(0);
    ASSERT_TRUE(fight.reach([&] { return fight.battle().progress.wave == 1; }));
    // The dying effect of 100 came once. Had the second effect felled the enemy again, 200 would
    // be missing.
    EXPECT_EQ(fight.field().status.teamHp, fight.field().status.totalMaxHp - 100);
}

TEST(FallsTest, AnEnemyMayRunAwayInsteadOfFalling) {
    // At its fall the enemy moves to x = 400 instead of healing or striking.
    FallingFight fight(behaves(R"({"trigger":{"type":4},"count":1,"acts":[{"behavior_type":6,
        "pos_x":400,"pos_y":260,"frame_num":100}]})"));
    ASSERT_TRUE(fight.reach([&] { return fight.run.logic->mayPlayerAct(); }));
    const engine::Ref<Actor> beaten = fight.field().enemies.at(0);
    beaten->setHealth(1);
    fight.run.taps->skill(fight.ally(0));
    // Although it ran away it must end as dead, or the wave would never be won.
    EXPECT_TRUE(fight.reach([&] { return beaten->isDead(); }, fight.tap));
    EXPECT_EQ(beaten->transform.currentX, 400);
    fight.expectEnd("a battle without it");
}

// Nobody has to attack, and the enemies get no turn.
TEST(FallsTest, ASkillThatBeatsAllEnemiesWinsTheWaveAtOnce) {
    FallingFight fight;
    ASSERT_TRUE(fight.reach([&] { return fight.run.logic->mayPlayerAct(); }));
    // The skill takes 10 from all enemies, so 1 health each is enough to clear the wave with it.
    fight.field().enemies.each([](Actor& each) { each.setHealth(1); });
    fight.run.taps->skill(fight.ally(0));
    EXPECT_TRUE(fight.reach([&] {
        // Looked at in each step on the way. A failure also ends the wait, so the battle does not
        // run on to its limit.
        EXPECT_NE(fight.run.logic->state(), State::PlayerTurnEnd);
        return fight.run.logic->state() == State::WaveEndWait || ::testing::Test::HasFailure();
    }));
}

TEST(FallsTest, TheAttackerStaysLongerAfterTheFinalTap) {
    // Plays the same attack with or without the final tap and returns how long the attacker stays
    // once his target has fallen.
    const auto ticksToLeave = [](bool isFinalTapMade) {
        FallingFight fight;
        fight.reach([&] { return fight.run.logic->mayPlayerAct(); });
        fight.field().enemies.each([](Actor& each) { each.setHealth(1); });
        Actor& attacker = fight.ally(0);
        fight.tap();
        fight.reach([&] { return attacker.status.actionState == ActionState::Attacking; });
        if (isFinalTapMade) {
            EXPECT_TRUE(fight.run.taps->lastTap(attacker, attacker.target.get()));
        }
        // Counting begins only with the fall of the target, so the time that the attack itself
        // takes does not enter.
        fight.reach([&] { return !attacker.target->isStanding(); });
        int ticks = 0;
        fight.reach(
            [&] { return ++ticks && attacker.status.actionState == ActionState::Returning; });
        return ticks;
    };
    EXPECT_EQ(ticksToLeave(true), ticksToLeave(false) + 10);
}

TEST(FallsTest, WhoWasFallingAsThePlayerLeftHasLeftItsMoney) {
    FallingFight left;
    ASSERT_TRUE(left.reach([&] { return left.run.logic->mayPlayerAct(); }));
    Actor& beaten = left.enemy(0);
    beaten.setHealth(1);
    left.run.taps->skill(left.ally(0));
    // Caught in the middle of the fall, when the money has not been paid yet. The save is made at
    // just this point.
    ASSERT_TRUE(left.reach([&] { return beaten.status.actionState == ActionState::Dying; }));
    EXPECT_EQ(left.battle().progress.money, 0);
    FallingFight fight(BattleSave(left.battle()));
    fight.nextTurn();
    // The resumed battle pays the 7 for the enemy that was still falling.
    EXPECT_EQ(fight.battle().progress.money, 7);
    // And only once.
    FallingFight again(BattleSave(fight.battle()));
    // A second save and resumption must not find the same enemy falling again, or the sum would be
    // 14.
    again.nextTurn();
    EXPECT_EQ(again.battle().progress.money, 7);
}

}  // namespace
}  // namespace Quest
