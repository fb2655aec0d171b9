#include <gtest/gtest.h>

#include <functional>

#include "battle/actors/BattleSave.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/passives/Bonuses.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"
#include "battle/special/Revivals.h"
#include "framework/json/JsonTree.h"
#include "tests/battle/FighterTexts.h"
#include "tests/battle/InForce.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/QuestFight.h"

namespace Quest {
namespace {

using State = DirectorState;

const char kAllies[] = R"(
    {"unique_id":1,"character_id":1,"column":1,"row":1,"x":90,"y":260,"health":500,"attack_damage":300,
     "movement_speed":20,"ability_id":1,"ability":{"interval":5,"start_at":0,"effects":[
        {"type":2,"value":10,"location":"all"}]}},
    {"unique_id":2,"character_id":2,"column":1,"row":2,"x":90,"y":290,"health":500,"attack_damage":300,
     "movement_speed":20})";

std::string fallingEnemy(int id, const std::string& ai = R"("attack_interval":9,"start_at":9)") {
    return R"({"unique_id":)" + std::to_string(id) + R"(,"character_id":)" + std::to_string(id) +
           R"(,"column":1,"row":)" + std::to_string(id - 10) +
           R"(,"x":230,"y":260,"health":2000,"attack_damage":9000,"movement_speed":20,"money":7,)"
           R"("ai":{)" +
           ai + "}}";
}

// Two waves of two. Nobody looks on; whoever can be tapped is when it is asked for.
struct FallingFight {
    explicit FallingFight(const std::string& firstEnemy = fallingEnemy(11)) {
        const std::string wave = R"({"characters":[)" + firstEnemy + "," + fallingEnemy(12) + "]}";
        run.battle->quest.read(JsonTree(std::string(R"({"allies":[)") + kAllies +
                                        R"(],"enemies":[)" + wave + "," + wave + "]}"));
        run.battle->random = BattleRandom(1);
        run.logic->start();
    }
    explicit FallingFight(const BattleSave& save) {
        resumeBattle(*run.battle, save);
        run.resumed = std::make_unique<BattleSave>(save);
        run.logic->start();
    }
    bool reach(const std::function<bool()>& isThere, bool taps = false) {
        for (int i = 0; i < 20000 && !isThere(); ++i) {
            if (taps && i % 12 == 0 && run.logic->mayPlayerAct()) {
                tap();
            }
            run.tick();
        }
        return isThere();
    }
    bool reach(State state, bool taps = false) {
        return reach([=, this] { return run.logic->state() == state; }, taps);
    }
    void tap() {
        Actor* const next = party().allies.find(
            [](const Actor& ally) { return ally.status.tapOrder < 0 && !ally.isBlownAway(); });
        if (next) {
            run.taps->attack(*next);
        }
    }
    // Which state has the turn once all that only shows is over.
    State nextTurn() {
        const auto isTurn = [this] {
            const State state = run.logic->state();
            return state == State::PlayerTurnStart || state == State::PlayerTurn ||
                   state == State::EnemyTurn;
        };
        EXPECT_TRUE(reach(isTurn));
        return run.logic->state();
    }
    // Nothing that was left behind keeps the battle from its end.
    void expectEnd(const char* name) {
        party().status.teamHp = party().status.totalMaxHp = 1'000'000'000;
        party().status.state(StateKind::Poison).turn = 0;
        EXPECT_TRUE(reach([this] { return run.logic->isOver(); }, true))
            << name << ": stands still in state " << static_cast<int>(run.logic->state());
        EXPECT_TRUE(run.logic->isCleared()) << name;
    }
    BattleField& party() { return run.battle->field; }

    BattleRun run;
};

// How the party comes to its fall, and who has the turn when it stands up again.
struct PartyFall {
    const char* name;
    void (*cause)(FallingFight& fight);
    GameOverReason reason;
    State afterPayment;
    State afterRevival;
    bool taps = true;
    std::string firstEnemy = fallingEnemy(11);
};

TEST(FallsTest, ThePartyGoesOnWhereItFell) {
    const std::string strikesFirst = R"("attack_interval":9,"start_at":9,"behaviors":[
        {"trigger":{"type":1},"count":1,"acts":[{"behavior_type":2,
         "effects":[{"type":2,"value":90000,"location":"all"}]}]}])";
    const PartyFall kFalls[]{
        {"an enemy's blow", [](FallingFight&) {}, GameOverReason::None, State::PlayerTurnStart,
         State::PlayerTurnStart, true, fallingEnemy(11, R"("attack_interval":1,"start_at":1)")},
        {"an enemy that strikes first", [](FallingFight&) {}, GameOverReason::None,
         State::PlayerTurnStart, State::PlayerTurnStart, true, fallingEnemy(11, strikesFirst)},
        {"poison as the turn ends",
         [](FallingFight& fight) {
             AbnormalState& poison = fight.party().status.state(StateKind::Poison);
             poison.abnormalState = StateKind::Poison;
             poison.turn = 3;
             poison.value = 5000;
         },
         GameOverReason::AtTurnStart, State::PlayerTurnStart, State::PlayerTurnStart},
        {"a poisoned slot",
         [](FallingFight& fight) {
             fight.party().status.teamHp = 5;
             fight.party().allies.each([](Actor& ally) { ally.status.chanceSlot = Slot::Poison; });
         },
         GameOverReason::AfterAttack, State::PlayerTurnStart, State::PlayerTurn},
        {"the price of a skill", [](FallingFight& fight) { fight.party().status.teamHp = 0; },
         GameOverReason::BeforeAttack, State::PlayerTurnStart, State::PlayerTurn, false},
        {"bombs",
         [](FallingFight& fight) {
             fight.party().status.teamHp = 5;
             fight.party().status.foldBombItems = {{0, 1}};
         },
         GameOverReason::AtTurnStart, State::PlayerTurnStart, State::PlayerTurnStart},
        {"bombs after a won wave",
         [](FallingFight& fight) {
             fight.party().status.teamHp = 5;
             fight.party().status.foldBombItems = {{0, 1}};
             fight.party().enemies.each([](Actor& each) { each.setHealth(1); });
         },
         GameOverReason::BetweenWaves, State::EnemyTurn, State::EnemyTurn},
    };
    for (const PartyFall& fall : kFalls) {
        for (const Revival::Way way : {Revival::Way::Anew, Revival::Way::AsItWas}) {
            SCOPED_TRACE(fall.name);
            FallingFight fight(fall.firstEnemy);
            const auto hasFallen = [&] { return fight.run.logic->state() == State::QuestEnd; };
            fight.reach([&] { return hasFallen() || fight.run.logic->mayPlayerAct(); });
            fall.cause(fight);
            ASSERT_TRUE(fight.reach(hasFallen, fall.taps));
            EXPECT_EQ(fight.party().status.gameOverReason, fall.reason);
            fight.run.events->send(Revival{way});
            fight.run.tick();
            const bool isPaid = way == Revival::Way::Anew;
            EXPECT_EQ(fight.nextTurn(), isPaid ? fall.afterPayment : fall.afterRevival) << isPaid;
            EXPECT_GT(fight.party().status.teamHp, 0);
            fight.expectEnd(fall.name);
        }
    }
}

// The captains are asked in the order of their places, each for all that he can do.
TEST(FallsTest, TheFirstCaptainWhoCanBringsThePartyBack) {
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
        Actor& first = *fight.party().allies.at(0);
        Actor& second = *fight.party().allies.at(1);
        first.parameter.isLeader = second.parameter.*each.secondsRole = true;
        first.leaderSkill.setEffects({{each.firstSkill, "", {}}});
        second.leaderSkill.setEffects({{each.secondSkill, "", {}}});
        setUpPassives(*fight.run.battle);
        const std::optional<Rescue> rescue = findRescue(*fight.run.battle);
        ASSERT_TRUE(rescue) << each.name;
        EXPECT_EQ(rescue->captain.get(), fight.party().allies.at(each.rescuer)) << each.name;
    }
}

// The turn in which it fell counts for what is charged, and the strongest gear has worn down.
TEST(FallsTest, AFallAfterTheAttackCountsAsATurn) {
    for (const Revival::Way way : {Revival::Way::Anew, Revival::Way::AsItWas}) {
        FallingFight fight;
        ASSERT_TRUE(fight.reach([&] { return fight.run.logic->mayPlayerAct(); }));
        Skill& skill = fight.party().allies.at(0)->skill;
        skill.interval = 9;
        skill.remainingTurns = 7;
        fight.party().status.teamHp = 5;
        fight.party().allies.each([](Actor& ally) { ally.status.chanceSlot = Slot::Poison; });
        ASSERT_TRUE(fight.reach(State::QuestEnd, true));
        fight.run.events->send(Revival{way});
        ASSERT_TRUE(fight.reach([&] { return fight.run.logic->mayPlayerAct(); }));
        EXPECT_EQ(skill.remainingTurns, 6) << static_cast<int>(way);
        EXPECT_EQ(fight.run.battle->progress.battleTurns, way == Revival::Way::Anew ? 2 : 1);
    }
}

TEST(FallsTest, WhatHindersARaisedPartyLastsATurnLessAfterThatRound) {
    const struct {
        const char* name;
        bool isAmidAttacks;
        std::string firstEnemy;
    } falls[]{
        {"amid its attacks", true, fallingEnemy(11)},
        {"in the enemies' turn", false, fallingEnemy(11, R"("attack_interval":9,"start_at":1)")}};
    for (const auto& each : falls) {
        SCOPED_TRACE(each.name);
        FallingFight fight(each.firstEnemy);
        ASSERT_TRUE(fight.reach([&] { return fight.run.logic->mayPlayerAct(); }));
        const AbnormalState& blind = putInForce(*fight.run.battle, StateKind::Blind, 5);
        fight.party().territories = {{.type = Territory::Kind::Enemy, .turn = 5}};
        if (each.isAmidAttacks) {
            fight.party().status.teamHp = 5;
            fight.party().allies.each([](Actor& ally) { ally.status.chanceSlot = Slot::Poison; });
        }
        ASSERT_TRUE(fight.reach(State::QuestEnd, true));
        fight.run.events->send(Revival{Revival::Way::AsItWas});
        ASSERT_TRUE(fight.reach([&] { return fight.run.battle->progress.battleTurns == 2; }, true));
        EXPECT_EQ(blind.left(), 4);
        EXPECT_EQ(fight.party().territories.at(0).turn, 4);
    }
}

// An enemy who strikes first fells it before its first turn.
TEST(FallsTest, CaptainsCountNoTurnBeforeTheFirstOne) {
    FallingFight fight(fallingEnemy(11, R"("attack_interval":9,"start_at":9,"behaviors":[
        {"trigger":{"type":1},"count":1,"acts":[{"behavior_type":2,
         "effects":[{"type":2,"value":90000,"location":"all"}]}]}])"));
    ASSERT_TRUE(fight.reach(State::WaveBattleStart));
    Actor& captain = *fight.party().allies.at(0);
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
        {"as the enemies begin", [](FallingFight& fight) { fight.reach(State::EnemyTurn, true); },
         State::EnemyTurn},
        {"after the last enemy of a wave",
         [](FallingFight& fight) {
             fight.party().enemies.each([](Actor& each) { each.setHealth(1); });
             fight.reach([&] { return fight.party().enemies.all(&Actor::isDead); }, true);
         },
         State::EnemyTurn, false},
    };
    for (const auto& each : kCases) {
        SCOPED_TRACE(each.name);
        FallingFight left;
        left.reach(State::WaveBattleStart);
        Actor& captain = *left.party().allies.at(0);
        captain.parameter.isLeader = true;
        each.leave(left);
        FallingFight fight(BattleSave(*left.run.battle));
        EXPECT_EQ(fight.nextTurn(), each.next);
        // Whose attacks were lost may not live the turn through again.
        Actor& again = *fight.party().allies.at(0);
        again.leaderSkill.setEffects({{.type = 57, .name = "", .args = {}}});
        EXPECT_EQ(findRescue(*fight.run.battle).has_value(), each.isRescued);
        // The next one has nothing to do with that.
        fight.reach(State::PlayerTurn);
        EXPECT_TRUE(findRescue(*fight.run.battle));
        fight.expectEnd(each.name);
    }
}

TEST(FallsTest, WhoLeftBeforeTheFallWasSeenComesBackToTheSameQuestion) {
    FallingFight left;
    ASSERT_TRUE(left.reach(State::EnemyTurnEnd, true));
    left.party().status.teamHp = 0;
    FallingFight fight(BattleSave(*left.run.battle));
    EXPECT_TRUE(fight.reach(State::QuestEnd));
    EXPECT_EQ(fight.party().status.gameOverReason, GameOverReason::AtTurnStart);
}

// Whatever fells an enemy, its last act comes first, and may save it.
TEST(FallsTest, AnEnemyThatHealsItselfAtTheLastMomentStandsAgain) {
    const std::string heals = R"("attack_interval":9,"start_at":9,"behaviors":[
        {"trigger":{"type":4},"count":1,"acts":[{"behavior_type":2,
         "effects":[{"type":5,"value":400,"location":"single"}]}]}])";
    const struct {
        const char* name;
        void (*strike)(FallingFight& fight);
    } kBlows[]{
        {"an attack", [](FallingFight& fight) { fight.tap(); }},
        {"a skill",
         [](FallingFight& fight) { fight.run.taps->skill(*fight.party().allies.at(0)); }},
        {"sudden death", [](FallingFight& fight) {
             Actor& user = *fight.party().allies.at(0);
             user.skill.effects = {
                 {45, "",
                  Arguments(Arguments::Texts{{"remain_hp_percent", "1"}, {"location", "single"}})}};
             fight.run.taps->skill(user);
         }}};
    for (const auto& blow : kBlows) {
        SCOPED_TRACE(blow.name);
        FallingFight fight(fallingEnemy(11, heals));
        ASSERT_TRUE(fight.reach([&] { return fight.run.logic->mayPlayerAct(); }));
        const engine::Ref<Actor> held = fight.party().enemies.at(0);
        Actor& beaten = *held;
        putInForce(*fight.run.battle, StateKind::SoulAbsorption, 9);
        beaten.setHealth(1);
        beaten.abnormalState.deadlyPoisonTurns = 9;
        fight.run.battle->taps.targetActor = &beaten;
        blow.strike(fight);
        EXPECT_TRUE(
            fight.reach([&] { return beaten.status.actionState == ActionState::DyingActs; }, true));
        EXPECT_EQ(fight.run.battle->memory.finishingActor.get(), fight.party().allies.at(0));
        EXPECT_EQ(fight.run.battle->memory.souls, 0) << "before it flies off for good";
        EXPECT_TRUE(fight.reach([&] { return beaten.isStanding(); }, true));
        EXPECT_EQ(beaten.parameter.health, 400);
        EXPECT_EQ(beaten.abnormalState.deadlyPoisonTurns, 0);
        fight.expectEnd(blow.name);
        EXPECT_EQ(fight.run.battle->progress.money, 4 * 7);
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
    EXPECT_EQ(fight.field().status.teamHp, fight.field().status.totalMaxHp - 100);
}

TEST(FallsTest, AnEnemyMayRunAwayInsteadOfFalling) {
    FallingFight fight(fallingEnemy(11, R"("attack_interval":9,"start_at":9,"behaviors":[
        {"trigger":{"type":4},"count":1,"acts":[{"behavior_type":6,"pos_x":400,"pos_y":260,
         "frame_num":100}]}])"));
    ASSERT_TRUE(fight.reach([&] { return fight.run.logic->mayPlayerAct(); }));
    const engine::Ref<Actor> beaten = fight.party().enemies.at(0);
    beaten->setHealth(1);
    fight.run.taps->skill(*fight.party().allies.at(0));
    EXPECT_TRUE(fight.reach([&] { return beaten->isDead(); }, true));
    EXPECT_EQ(beaten->transform.currentX, 400);
    fight.expectEnd("a battle without it");
}

// Nobody has to attack, and the enemies get no turn.
TEST(FallsTest, ASkillThatBeatsAllEnemiesWinsTheWaveAtOnce) {
    FallingFight fight;
    ASSERT_TRUE(fight.reach([&] { return fight.run.logic->mayPlayerAct(); }));
    fight.party().enemies.each([](Actor& each) { each.setHealth(1); });
    fight.run.taps->skill(*fight.party().allies.at(0));
    EXPECT_TRUE(fight.reach([&] {
        EXPECT_NE(fight.run.logic->state(), State::PlayerTurnEnd);
        return fight.run.logic->state() == State::WaveEndWait || ::testing::Test::HasFailure();
    }));
}

TEST(FallsTest, TheAttackerStaysLongerAfterTheFinalTap) {
    const auto ticksToLeave = [](bool isFinalTapMade) {
        FallingFight fight;
        fight.reach([&] { return fight.run.logic->mayPlayerAct(); });
        fight.party().enemies.each([](Actor& each) { each.setHealth(1); });
        Actor& attacker = *fight.party().allies.at(0);
        fight.tap();
        fight.reach([&] { return attacker.status.actionState == ActionState::Attacking; });
        if (isFinalTapMade) {
            EXPECT_TRUE(fight.run.taps->lastTap(attacker, attacker.target.get()));
        }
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
    Actor& beaten = *left.party().enemies.at(0);
    beaten.setHealth(1);
    left.run.taps->skill(*left.party().allies.at(0));
    ASSERT_TRUE(left.reach([&] { return beaten.status.actionState == ActionState::Dying; }));
    EXPECT_EQ(left.run.battle->progress.money, 0);
    FallingFight fight(BattleSave(*left.run.battle));
    fight.nextTurn();
    EXPECT_EQ(fight.run.battle->progress.money, 7);
    // And only once.
    FallingFight again(BattleSave(*fight.run.battle));
    again.nextTurn();
    EXPECT_EQ(again.run.battle->progress.money, 7);
}

}  // namespace
}  // namespace Quest
