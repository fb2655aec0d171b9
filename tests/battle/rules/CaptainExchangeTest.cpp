/*
 * Checks what moves with the captaincy and what stays with a person when a member takes the
 * captain's place, gives it back, or is found there after a resume. No screen is involved: the
 * rules are called directly on the two parties, and actors are compared before and after. Leader
 * and member skills with their binds go with the role, while states such as a raised attack go
 * with the actor.
 */
#include "battle/rules/CaptainExchange.h"

#include "battle/rules/States.h"
#include "battle/skills/Conditions.h"
#include "battle/skills/SkillEngine.h"
#include "tests/battle/InForce.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/TwoParties.h"

namespace Quest {
namespace {

struct CaptainExchangeTest : TwoParties {
    CaptainExchangeTest() {
        // Each gets a leader and a member effect, so that no skill is empty, and a deck record
        // with his own column and row. The record's reference is used up before the next one is
        // added, as a growing list may move its elements.
        battle.field.allies.each([this](Actor& ally) {
            ally.leaderSkill.effects.resize(1);
            ally.memberSkills[0].effects.resize(1);
            CharacterRecord& record = battle.quest.allyDeck.members.emplace_back();
            record.column = ally.transform.column;
            record.row = ally.transform.row;
        });
        first.parameter.isLeader = first.leaderSkillEnabled = member.memberSkillEnabled = true;
    }

    // These are bound before the constructor's body runs, which is why it may use them already.
    Actor& first = ally(0);
    Actor& member = ally(2);
};

TEST_F(CaptainExchangeTest, SkillsAndTheirBindsStayWithTheRole) {
    // Two different numbers, so that an exchange of the binds can be told from a copy: the new
    // captain must have 3, the old one 2, and both former fields 0.
    first.abnormalState.leaderSkillBindTurns = 3;
    member.abnormalState.memberSkillBindTurns = 2;
    exchangeCaptain(battle, member, outcome);
    EXPECT_TRUE(member.leaderSkillEnabled && first.memberSkillEnabled);
    EXPECT_FALSE(first.leaderSkillEnabled || member.memberSkillEnabled);
    EXPECT_EQ(member.abnormalState.leaderSkillBindTurns, 3);
    EXPECT_EQ(first.abnormalState.memberSkillBindTurns, 2);
    EXPECT_EQ(first.abnormalState.leaderSkillBindTurns + member.abnormalState.memberSkillBindTurns,
              0);
}

TEST_F(CaptainExchangeTest, SkillsKnowWhoHasSteppedBack) {
    const SkillCondition steppedBack = condition(SkillConditionType::CaptaincyGivenUp);
    putInForce(battle, StateKind::CaptainExchange, 3);
    exchangeCaptain(battle, member, outcome);
    // The condition must hold for the old captain alone, neither for the new one nor for a
    // bystander.
    for (const int place : {0, 1, 2}) {
        EXPECT_EQ(conditionHolds(battle, steppedBack, &ally(place)), place == 0) << place;
    }
}

TEST_F(CaptainExchangeTest, WhomThePlayerHasStrengthenedStaysStrong) {
    const auto strength =
        effect(EffectType::AttackUp, {{"turn", "3"}, {"coefficient", "2"}, {"select", "1"}});
    // The 2 is the place the player has picked, that of the member who becomes captain next.
    SkillEngine(battle).resume(first, {strength}, {2}, outcome);
    EXPECT_TRUE(isUnder(battle.field, member, StateKind::AttackUp));
    exchangeCaptain(battle, member, outcome);
    EXPECT_TRUE(isUnder(battle.field, member, StateKind::AttackUp));
    EXPECT_FALSE(isUnder(battle.field, first, StateKind::AttackUp));
}

TEST_F(CaptainExchangeTest, AStateForItsUserAndOthersFollowsEachOfThem) {
    const struct {
        int user;
        Arguments::Texts others;
        std::vector<bool> areUnderIt;
    } cases[]{
        {0, {{"is_related_to_chara", "1"}, {"positions", "[2,1]"}}, {true, false, true}},
        {0, {{"is_related_to_chara", "1"}}, {true, false, false}},
        {1, {{"positions", "[1,1]"}}, {true, true, false}},
    };
    for (const auto& [user, others, areUnderIt] : cases) {
        Arguments::Texts texts{{"turn", "3"}, {"coefficient", "2"}, {"target_self", "1"}};
        texts.insert(others.begin(), others.end());
        // Emptied for each row, or the state of the row before would still cover somebody.
        battle.field.status.state(StateKind::AttackUp) = {};
        SkillEngine(battle).apply(ally(user), effect(EffectType::AttackUp, texts), outcome);
        const auto expectThem = [&](const char* when) {
            // The places name the same persons throughout, so the expected row doesn't change when
            // they swap their slots.
            for (int place = 0; place < 3; ++place) {
                EXPECT_EQ(isUnder(battle.field, ally(place), StateKind::AttackUp),
                          areUnderIt[static_cast<size_t>(place)])
                    << place << when << others.begin()->second;
            }
        };
        expectThem(" at first ");
        exchangeCaptain(battle, member, outcome);
        expectThem(" behind the new captain ");
        // Also puts the parties back in order for the next row.
        returnCaptain(battle, outcome);
        expectThem(" after his return ");
    }
}

TEST_F(CaptainExchangeTest, TheFirstCaptainReturnsAfterAResumeToo) {
    exchangeCaptain(battle, member, outcome);
    // As both are made from their records.
    first.slotIndex = 0;
    // Puts back slots and flags as a fresh load would, while the battle still remembers the
    // exchange. resumeExchange() has to make the two agree again.
    member.slotIndex = 2;
    first.leaderSkillEnabled = true;
    member.leaderSkillEnabled = false;
    resumeExchange(battle);
    EXPECT_EQ(member.slotIndex, 0);
    EXPECT_TRUE(member.leaderSkillEnabled);
    returnCaptain(battle, outcome);
    EXPECT_TRUE(first.parameter.isLeader && first.leaderSkillEnabled);
    // The slot and the column must both be the old ones: rules go by the first, the place on the
    // field by the second.
    EXPECT_EQ(first.slotIndex, 0);
    EXPECT_EQ(first.transform.column, 1);
}

}  // namespace
}  // namespace Quest
