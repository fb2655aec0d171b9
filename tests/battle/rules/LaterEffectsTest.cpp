/*
 * Puts effects off through putOffToNextTurn, putOffForTurns, carryChainOver and storeLastTap, then
 * moves the battle on and reads what has arrived in the party's status. Taps are weighed by
 * settleLaterEffects, the results are used up by applyLaterEffects, and waiting by turns runs
 * through countDownStates. Loops share one battle, so a state left over from one pass would spoil
 * the next.
 */
#include "battle/rules/LaterEffects.h"

#include "battle/rules/StateEnds.h"
#include "tests/battle/InForce.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/TwoParties.h"

using namespace Quest;
using K = StateKind;

namespace {

struct LaterEffects : TwoParties {
    Actor& user() { return ally(1); }

    TeamStatus& party = battle.field.status;
};

}  // namespace

TEST_F(LaterEffects, ComeInTheNextTurnWhenTheTapsEarnThem) {
    const SkillEffect later =
        effect(56, {{"tap_count", "2"}, {"effects", R"([{"type":8},{"type":10}])"}});
    struct Case {
        K state;
        std::vector<Timing> taps;
        bool isEarned;
    };
    constexpr Timing kNone = Timing::None;
    constexpr Timing kPerfect = Timing::Perfect;
    for (const Case& given : {
             // With a tap_count of 2, NextTurnByPerfect fails if a Great ends the row, while
             // NextTurnByPerfectCount accepts two perfect taps with a Great between them.
             Case{K::NextTurnByPerfect, {kNone, kPerfect, kPerfect, kPerfect}, true},
             Case{K::NextTurnByPerfect, {kNone, kPerfect, kPerfect, Timing::Great}, false},
             Case{K::NextTurnByPerfect, {kNone, kPerfect, kPerfect}, false},
             Case{K::NextTurnByPerfectCount, {kPerfect, Timing::Great, kPerfect}, true},
             Case{K::NextTurnByPerfectCount, {}, false},
         }) {
        ASSERT_TRUE(putOffToNextTurn(battle, user(), later, given.state, outcome));
        // A second put-off of the same kind is refused while the first is in force, which is why
        // each pass has to end its state.
        EXPECT_FALSE(putOffToNextTurn(battle, user(), later, given.state, outcome));
        battle.taps.tapResults = party.lastTurnChainTimings = given.taps;
        settleLaterEffects(battle);
        EXPECT_EQ(party.nextTurnAffectReady, given.isEarned);
        // The two entries of the effects list become two waiting effects, or none if the taps
        // didn't earn them.
        EXPECT_EQ(party.nextTurnAffectInfo.size(), given.isEarned ? 2u : 0u);
        applyLaterEffects(battle, outcome);
        EXPECT_TRUE(party.nextTurnAffectInfo.empty());
        endState(battle, given.state, outcome, true);
    }
}

TEST_F(LaterEffects, GoOnlyWithTheStateThatHasPutThemOff) {
    for (const bool isGuarded : {true, false}) {
        Arguments::Texts texts{{"effects", R"([{"type":8}])"}};
        if (isGuarded) {
            texts["ignore_obliterate"] = "1";
        }
        ASSERT_TRUE(
            putOffToNextTurn(battle, user(), effect(56, texts), K::NextTurnByPerfect, outcome));
        cure(battle, Team::Enemies, Team::Enemies, outcome, Team::Allies);
        // What was put off survives the cure only if its effect carries ignore_obliterate, so the
        // guarded pass still has a state to end.
        EXPECT_EQ(party.nextTurnInfo.empty(), !isGuarded);
        endState(battle, K::NextTurnByPerfect, outcome);
    }
}

TEST_F(LaterEffects, WaitForTheirTurn) {
    const SkillEffect later = effect(163, {{"specified_turn", "2"}, {"next_skill_type", "8"}});
    ASSERT_TRUE(putOffForTurns(battle, user(), later, outcome));
    countDownStates(battle, outcome);
    EXPECT_FALSE(party.specifiedTurnBuff);
    countDownStates(battle, outcome);
    EXPECT_TRUE(party.specifiedTurnBuff);
    ASSERT_EQ(party.specifiedTurnAffectInfo.size(), 1u);
    // The stored effect takes its type from next_skill_type, and its caster index is that of
    // user(), ally 1.
    EXPECT_EQ(party.specifiedTurnAffectInfo[0].storedEffect.type, 8);
    EXPECT_EQ(party.specifiedTurnAffectInfo[0].casterIndex, 1);
}

TEST_F(LaterEffects, AreAsStrongAsTheChainUpToALimit) {
    const SkillEffect later =
        effect(231, {{"turn", "5"}, {"coefficient", "1.5"}, {"max_value", "3"}});
    ASSERT_TRUE(carryChainOver(battle, user(), later, outcome));
    // The chain is multiplied by 1.5: 1.3 gives 1.95, 2.5 would give 3.75 but stops at max_value
    // 3, and 1.55 gives 2.325, written as 2.33.
    for (const auto& [chain, text] : {std::pair{1.3f, "1.95"}, {2.5f, "3"}, {1.55f, "2.33"}}) {
        battle.taps.chainFactor = chain;
        settleLaterEffects(battle);
        EXPECT_EQ(party.chainEffectToTheNextTurnAffectInfo.storedEffect.args.text("coefficient"),
                  text);
    }
}

TEST_F(LaterEffects, AddUpWhatACaptainStoresForLastTaps) {
    Actor& captain = user();
    captain.leaderSkill.effects = {effect(95, {{"max_coefficient", "1"}})};
    // Storing 1.5 again doesn't make 3: with a max_coefficient of 1 the sum stops at 2, and a
    // third store leaves it there.
    for (const double expected : {1.5, 2.0, 2.0}) {
        captain.leaderSkill.storedLastTapEnhanceCoefficient = 1.5;
        storeLastTap(battle, captain, outcome);
        EXPECT_EQ(party.state(K::StoredLastTap).coefficient, expected);
    }
}

TEST_F(LaterEffects, CostHealthWithEachStepOfACountDown) {
    AbnormalState& state = putInForce(battle, K::CountDown, 3);
    // A step costs a quarter of the full 1000, so 250 is paid and 750 is left.
    state.consumeHpRate = 0.25f;
    state.casterTeam = Team::Allies;
    state.casterIndex = 1;
    party.teamHp = party.totalMaxHp = 1000;
    // Nothing raises or eases a price, and nobody takes revenge for it.
    party.state(K::DamageTakenUp).turn = 9;
    party.state(K::DamageTakenUp).value = 100;
    applyLaterEffects(battle, outcome);
    EXPECT_EQ(party.teamHp, 750);
    EXPECT_EQ(party.damageSinceAttack, 0);
    EXPECT_EQ(state.turn, 2);
    // The next 250 would take the last of the health, so nothing is paid and the countdown ends
    // instead.
    party.teamHp = 250;
    applyLaterEffects(battle, outcome);
    EXPECT_EQ(party.teamHp, 250);
    EXPECT_FALSE(state.isInForce());
}
