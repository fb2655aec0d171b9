/*
 * Checks what happens when a skill gives a state to a party that already has one like it. The new
 * one may pile up, strengthen the old one, take its place, go to a second place beside it, or be
 * turned away. Tests lay out the party with putInForce, captain effects or earlier skills, then
 * use a skill and read coefficients and places from the party's status. DoubleDamageUp and the
 * captain's DoubleState are what open the second place, so several tests set one of them first.
 */
#include "battle/rules/LaterEffects.h"
#include "battle/rules/NewState.h"
#include "battle/rules/StateEnds.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/SkillEngine.h"
#include "battle/special/SpecialConditions.h"
#include "tests/battle/InForce.h"
#include "tests/battle/passives/Crew.h"

#include <gtest/gtest.h>

// What skills make of states that are in force.
namespace Quest {
namespace {

using enum Whose;

// All effects of one call belong to one use of a skill, which matters where a skill must not act
// on what it has itself just given. The outcome is dropped, so the tests see only what is left in
// the battle.
void use(Crew& crew, Actor& user, const std::vector<SkillEffect>& effects) {
    Outcome outcome;
    SkillEngine(crew.battle).use(user, {.effects = effects}, outcome);
}

// Worth 1.2 when it comes fresh and 1.6 when it lands on one of the same id in the same turn.
SkillEffect piling(const char* id) {
    return effect(EffectType::PileUpAttack,
                  {{"id", id}, {"turn", "3"}, {"coefficient", "1.2"}, {"coefficient2", "1.6"}});
}

TEST(GivenStates, PileUpOnlyOnTheSameSkillInOneTurn) {
    const SkillEffect plain = effect(EffectType::AttackUp, {{"turn", "5"}, {"coefficient", "3"}});
    // The strength is what is left after piling 7 has been used on top of the first state. On its
    // like it rises to 1.6. On piling 8, or on a 7 from the turn before, it starts again at 1.2.
    // The ordinary 3 is stronger and stays.
    const struct {
        const char* name;
        SkillEffect first;
        bool isTurnBetween;
        double strength;
    } cases[]{
        {"the same", piling("7"), false, 1.6},
        {"another one", piling("8"), false, 1.2},
        {"of an earlier turn", piling("7"), true, 1.2},
        {"on an ordinary one", plain, false, 3},
    };
    for (const auto& each : cases) {
        Crew crew;
        use(crew, *crew.member, {each.first});
        if (each.isTurnBetween) {
            Outcome outcome;
            // The first one has three turns, so it is still in force after this, but now it
            // belongs to an earlier turn.
            countDownStates(crew.battle, outcome);
        }
        use(crew, *crew.member, {piling("7"), effect(EffectType::FixedDamage, {{"value", "1"}})});
        EXPECT_EQ(crew.battle.field.status.state(StateKind::AttackUp).coefficient, each.strength)
            << each.name;
    }
}

// The first use gives 2. The second finds its like of the same turn and makes it 3, though the
// captain has expanded the state in between. The captain's increase then adds 1, which gives 4.
TEST(GivenStates, StayExpandedAsTheyPileUp) {
    Crew crew;
    const SkillEffect piling =
        effect(EffectType::PileUpAttack,
               {{"id", "7"}, {"turn", "3"}, {"coefficient", "2"}, {"coefficient2", "3"}});
    use(crew, *crew.member, {piling});
    use(crew, *crew.captain, {effect(EffectType::ExpandBuff, {{"badstates", "[1]"}})});
    use(crew, *crew.member, {piling});
    use(crew, *crew.captain,
        {effect(EffectType::IncreaseBuff,
                {{"target_abnormal_types", "[1]"}, {"plus_coefficient", "1"}})});
    EXPECT_EQ(crew.battle.field.status.state(StateKind::AttackUp).coefficient, 4);
}

// What keeps the new one out doesn't matter to a captain who strengthens the old one by it.
TEST(GivenStates, AreMadeStrongerByWhatCannotStandBesideThem) {
    using K = StateKind;
    using E = EffectType;
    const auto ailing = [](const char* ailment, const char* turns) {
        return effect(E::AilmentDamageUp,
                      {{"turn", turns}, {"coefficient", "1.5"}, {"badstates", ailment}});
    };
    const SkillEffect doubling = effect(E::DoubleDamageUp, {{"turn", "9"}});
    const SkillEffect chain =
        effect(E::NextTurnChain, {{"turn", "5"}, {"coefficient", "1.5"}, {"max_value", "9"}});
    // Whatever is in force before has a coefficient of 1.5 and is raised by the 1.5 of the same
    // kind of effect, so each case ends at 3. The states before are given by separate uses, in the
    // order of the list.
    const struct {
        const char* name;
        std::vector<SkillEffect> before;
        SkillEffect again;
        K state;
    } cases[]{
        {"by one that piles up on its like",
         {effect(E::AttackUp, {{"turn", "5"}, {"coefficient", "1.5"}})},
         effect(E::PileUpAttack, {{"id", "5"}, {"turn", "5"}, {"coefficient", "1.5"}}),
         K::AttackUp},
        {"by its like for the same ailment",
         {doubling, ailing("[14]", "5")},
         ailing("[14]", "5"),
         K::AilmentDamageUp},
        {"the second one that stands for the first",
         {doubling, ailing("[7]", "1"), ailing("[14]", "5")},
         ailing("[14]", "5"),
         K::SecondAilmentDamageUp},
        {"a chain that is carried over", {chain}, chain, K::ChainCarryOver},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        Crew crew;
        crew.give(Captain, {effect(CaptainEffect::AppendCoefficient,
                                   {{"target_abnormal_types", "[1,23,167]"}})});
        for (const SkillEffect& before : each.before) {
            use(crew, *crew.member, {before});
        }
        Outcome outcome;
        // One turn passes. In the third case the ailment 7 had a single turn and leaves the first
        // place here, so that just the second place is left to be raised. The states with more
        // turns live on.
        countDownStates(crew.battle, outcome);
        ASSERT_TRUE(crew.battle.field.status.isInForce(each.state));
        // Asked before the use, as the state is still to be raised then. A new one has no place of
        // its own here, yet the skill must count as having something to do.
        EXPECT_TRUE(findsTarget(crew.battle, *crew.member, each.again));
        use(crew, *crew.member, {each.again});
        EXPECT_EQ(crew.battle.field.status.state(each.state).coefficient, 3);
    }
}

TEST(GivenStates, APilingAttackReplacesNothingBesideItself) {
    Crew crew;
    // This captain would let an attack stand in a second place. A piling attack that finds an
    // ordinary one must still not push it over there.
    crew.give(Captain,
              {effect(CaptainEffect::DoubleState, {{"badstates", "[1]"}, {"coefficient", "1.5"}})});
    use(crew, *crew.member,
        {effect(EffectType::AttackUp, {{"turn", "5"}, {"coefficient", "1.1"}})});
    use(crew, *crew.member, {piling("7")});
    EXPECT_FALSE(crew.battle.field.status.isInForce(StateKind::SecondAttackUp));
}

TEST(GivenStates, ACountDownGetsDearerByItsOwnSkillAlone) {
    for (const bool isSame : {true, false}) {
        Crew crew;
        // The two skills need different ids, since the id tells whether a count down meets its own
        // skill again. The captain's second use raises the share from 0.1 to 0.5, while the
        // member's leaves it at 0.1.
        crew.captain->skill.skillId = 1;
        crew.member->skill.skillId = 2;
        const SkillEffect countDown = effect(
            EffectType::CountDown,
            {{"turn", "5"}, {"consume_hp_rate", "0.1"}, {"duplicate_consume_hp_rate", "0.5"}});
        use(crew, *crew.captain, {countDown});
        use(crew, isSame ? *crew.captain : *crew.member, {countDown});
        EXPECT_FLOAT_EQ(crew.battle.field.status.state(StateKind::CountDown).consumeHpRate,
                        isSame ? 0.5f : 0.1f);
    }
}

// Nothing new comes, so the party needs no room for it.
TEST(GivenStates, AreMadeStrongerThoughNoMoreMayCome) {
    for (const bool isFull : {false, true}) {
        Crew crew;
        crew.give(Captain,
                  {effect(CaptainEffect::AppendCoefficient, {{"target_abnormal_types", "[1]"}})});
        const SkillEffect strength =
            effect(EffectType::AttackUp, {{"turn", "5"}, {"coefficient", "1.5"}});
        use(crew, *crew.member, {strength});
        // Set after the first use, so that with a limit of 1 the party is already full. A limit of
        // 9 leaves room, and both must give the same result.
        putInForce(crew.battle, StateKind::BuffLimit, 5).value = isFull ? 1 : 9;
        EXPECT_TRUE(findsTarget(crew.battle, *crew.member, strength));
        // The same attack, offered as a choice. It must be found useful by the same rule as when
        // the skill gives it directly.
        const SkillEffect choice =
            effect(EffectType::ChooseBuffs,
                   {{"select_limit", "1"},
                    {"abnormal_effects", R"([{"type":8,"turn":5,"coefficient":1.5}])"}});
        EXPECT_TRUE(findsTarget(crew.battle, *crew.member, choice));
        use(crew, *crew.member, {strength});
        EXPECT_EQ(crew.battle.field.status.state(StateKind::AttackUp).coefficient, 3) << isFull;
        // Asked with room for more as well, so it is not the limit that turns the skill away, but
        // the raise that has already happened.
        EXPECT_FALSE(findsTarget(crew.battle, *crew.member, strength)) << "it is raised once";
    }
}

TEST(GivenStates, TakeASecondPlaceUnlessTheFirstMayBeOverwritten) {
    for (const bool mayBe : {false, true}) {
        Crew crew;
        // Without this the party has no second place for the state at all, and the test would not
        // tell the two cases apart.
        putInForce(crew.battle, StateKind::DoubleDamageUp, 5);
        for (const char* const ailments : {"[14]", "[7]"}) {
            Texts texts{{"turn", "5"}, {"coefficient", "2"}, {"badstates", ailments}};
            if (mayBe) {
                texts["overwriteable"] = "1";
            }
            use(crew, *crew.member, {effect(EffectType::AilmentDamageUp, texts)});
        }
        // Ailment 14 takes the first place and 7 comes after it. If it may overwrite, it replaces
        // the first and the second place stays empty, otherwise it goes there.
        EXPECT_EQ(crew.battle.field.status.isInForce(StateKind::SecondAilmentDamageUp), !mayBe);
    }
}

TEST(GivenStates, TheSecondOneStandsForTheFirstThatHasEnded) {
    for (const auto& [ailment, mayCome] : {std::pair{"[7]", false}, {"[5]", true}}) {
        Crew crew;
        TeamStatus& party = crew.battle.field.status;
        putInForce(crew.battle, StateKind::DoubleDamageUp, 5);
        // Only the second place is filled, as though the first had run out. A new state for the
        // ailment it already covers is turned away, one for another ailment takes the free first
        // place.
        putInForce(crew.battle, StateKind::SecondAilmentDamageUp, 5).badStates = {
            static_cast<int>(StateKind::DefenseDown)};
        use(crew, *crew.member,
            {effect(EffectType::AilmentDamageUp,
                    {{"turn", "5"}, {"coefficient", "2"}, {"badstates", ailment}})});
        EXPECT_EQ(party.isInForce(StateKind::AilmentDamageUp), mayCome) << ailment;
        // Who asks for the first one finds it, and who asks for both as many as there are.
        const std::string count = mayCome ? "2" : "1";
        // Asking for 23 alone must succeed even when only the second place is filled. Asking for
        // both kinds counts the places in use, and the equal least and most demand exactly 1 or 2.
        for (const Texts& asked :
             {Texts{{"abnormal_types", "[23]"}},
              Texts{{"abnormal_types", "[23,164]"}, {"min", count}, {"max", count}}}) {
            EXPECT_TRUE(hasListedStates(crew.battle, Arguments(asked))) << ailment;
        }
    }
}

// More damage to the ailing was kept, and stands there already as the second one.
TEST(GivenStates, AKeptOneIsNotAddedToTheSecondThatStandsForIt) {
    for (const auto& [ailment, comesAgain] :
         {std::pair{StateKind::DefenseDown, false}, {StateKind::EnemyPoison, true}}) {
        Crew crew;
        const TeamStatus& party = crew.battle.field.status;
        AbnormalState& kept = crew.member->skill.keptAbnormalState;
        // The state is put in force just to get a complete one to copy. It is taken off the party
        // again below, so that the first place is empty when the skill brings the kept one back.
        kept = putInForce(crew.battle, StateKind::AilmentDamageUp, 4);
        kept.badStates = {static_cast<int>(ailment)};
        crew.battle.field.status.state(StateKind::AilmentDamageUp) = {};
        putInForce(crew.battle, StateKind::DoubleDamageUp, 5);
        putInForce(crew.battle, StateKind::SecondAilmentDamageUp, 5).badStates = {
            static_cast<int>(StateKind::DefenseDown)};
        // The second place covers DefenseDown. A kept state for the same ailment would double it
        // and stays away, one for EnemyPoison comes back to the first place.
        use(crew, *crew.member, {effect(EffectType::KeepState, {})});
        EXPECT_EQ(party.isInForce(StateKind::AilmentDamageUp), comesAgain);
    }
}

TEST(GivenStates, TheOlderOfTwoStaysWhenNoMoreMayStandSideBySide) {
    for (const bool hasFirstEnded : {false, true}) {
        Crew crew;
        const TeamStatus& party = crew.battle.field.status;
        Outcome outcome;
        const auto give = [&crew](const char* ailments) {
            use(crew, *crew.member,
                {effect(EffectType::AilmentDamageUp,
                        {{"turn", "5"}, {"coefficient", "2"}, {"badstates", ailments}})});
        };
        putInForce(crew.battle, StateKind::DoubleDamageUp, 5);
        give("[14]");
        give("[7]");
        if (hasFirstEnded) {
            // The first place falls empty and the next use fills it again. Now the state in the
            // second place is the older one, the reverse of the order of the places.
            endState(crew.battle, StateKind::AilmentDamageUp, outcome, true);
            give("[14]");
        }
        // Without DoubleDamageUp just one may stay, and age decides, not the place. If the first
        // never ended it is the older and stays, otherwise the second does.
        endState(crew.battle, StateKind::DoubleDamageUp, outcome, true);
        EXPECT_EQ(party.isInForce(StateKind::AilmentDamageUp), !hasFirstEnded);
        EXPECT_EQ(party.isInForce(StateKind::SecondAilmentDamageUp), hasFirstEnded);
    }
}

// Only what held before the skill moves on to make room.
TEST(GivenStates, AreNotDoubledByTheSkillThatHasGivenThem) {
    for (const bool wasThere : {false, true}) {
        Crew crew;
        crew.give(Captain, {effect(CaptainEffect::DoubleState,
                                   {{"badstates", "[1]"}, {"coefficient", "1"}})});
        const Texts texts{{"turn", "5"}, {"coefficient", "2"}};
        if (wasThere) {
            putInForce(crew.battle, StateKind::AttackUp, 5).coefficient = 2;
        }
        // Both effects give an attack and must stand in one use. The second meets what the first
        // has just given and may not move it to the second place. An attack that was there before
        // the skill does move.
        use(crew, *crew.member,
            {effect(EffectType::AttackUpToo, texts), effect(EffectType::AttackUp, texts)});
        EXPECT_EQ(crew.battle.field.status.isInForce(StateKind::SecondAttackUp), wasThere);
    }
}

// One good state is all that the party may have.
TEST(GivenStates, ThatWerePutOffCountForTheNextOnes) {
    Crew crew;
    // Makes a list with one state that carries an effect to be applied later. It goes to the
    // party's side because the caster is an ally.
    const auto later = [&crew](int type) {
        AbnormalState state;
        state.casterTeam = Team::Allies;
        state.storedEffect = effect(type, {{"turn", "3"}, {"coefficient", "2"}});
        return std::vector{state};
    };
    TeamStatus& party = crew.battle.field.status;
    // The limit allows a single good state. Both waiting lists come due in the same call, the one
    // for a specified turn before the one for the next turn. Its attack takes the only room, and
    // the healing must then find the party full.
    putInForce(crew.battle, StateKind::BuffLimit, 5).value = 1;
    party.specifiedTurnBuff = party.nextTurnAffectReady = true;
    party.specifiedTurnAffectInfo = later(8);
    party.nextTurnAffectInfo = later(10);
    Outcome outcome;
    applyLaterEffects(crew.battle, outcome);
    EXPECT_TRUE(party.isInForce(StateKind::AttackUp));
    EXPECT_FALSE(party.isInForce(StateKind::HealingUp));
}

}  // namespace
}  // namespace Quest
