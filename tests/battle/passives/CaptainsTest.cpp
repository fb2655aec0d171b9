/*
 * Plays out single rules in small battles: how the skills of captains, members, potentials and
 * supporters add up, whom they strike first and what becomes of them while they are held back. A
 * test builds a Crew, hands out skills through give, which also sets the passives up, calls the
 * rule in question and reads the result from the actors or the battle. The battle's field holds
 * the same actors as the Crew, so a change through one is seen through the other. A plain blow is
 * worth 1000 and the party begins with 20'000 health, which is what the expected numbers build on.
 */
#include <gtest/gtest.h>

#include "battle/passives/Awakening.h"
#include "battle/passives/CaptainAnswers.h"
#include "battle/passives/CaptainBlows.h"
#include "battle/passives/PassiveMoments.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/passives/SupportSkills.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Health.h"
#include "battle/rules/NewState.h"
#include "battle/rules/SkillUses.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/Turns.h"
#include "battle/skills/SkillEngine.h"
#include "battle/special/Crew.h"
#include "battle/taps/Timing.h"
#include "tests/battle/InForce.h"
#include "tests/battle/passives/Crew.h"

// What captains make of numbers, slots and health, and what others make of captains.
namespace Quest {
namespace {

using enum Whose;

// Power is 1, Technical 2 and Speed 3. The new captain turns 1 into 2 and the friend then turns 2
// into 3, so Power ends as Speed. Were the friend asked first, his "[2]" would not fit yet and the
// slot would stop at Technical.
TEST(Captains, TurnADrawnSlotOneAfterTheOtherAlsoAfterAnExchange) {
    Crew crew;
    const engine::Ref<Actor> exchanged = fighter(Team::Allies, 2);
    crew.battle.field.allies.set(2, exchanged);
    // The captain is known by isLeader and not by his place: the new one stands at place 2. Both
    // flags and his effects must be written before give, because give is what runs setUpPassives
    // here.
    crew.captain->parameter.isLeader = false;
    exchanged->parameter.isLeader = true;
    exchanged->leaderSkill.setEffects(
        {effect(CaptainEffect::AutoSlotConvert, {{"from", "[1]"}, {"to", "[2]"}})});
    crew.give(Friend, {effect(CaptainEffect::AutoSlotConvert, {{"from", "[2]"}, {"to", "[3]"}})});
    Outcome outcome;
    EXPECT_EQ(convertSlot(crew.battle, *crew.member, Slot::Power, false, outcome), Slot::Speed);
}

// The limit of -3 holds for the finished sum and not for what goes into it. Two captains ease by 2
// each, which makes -4 and is cut to -3. With a state that hardens by 3 the sum is -4 + 3 = -1;
// cutting first would have given -3 + 3 = 0.
TEST(Captains, EaseTapsFurtherThanTheyCanGet) {
    Crew crew;
    for (const Whose whose : {Captain, Friend}) {
        crew.give(whose, {effect(CaptainEffect::TimingLevelDown, {{"value", "2"}})});
    }
    EXPECT_EQ(timingLevelOf(crew.battle, *crew.member), -3);
    putInForce(crew.battle, StateKind::TimingHarder, 3).value = 3;
    EXPECT_EQ(timingLevelOf(crew.battle, *crew.member), -1);
}

// The first blow fells the marked enemy.
TEST(Captains, StrikeTheNextEnemyOnceTheMarkedOneIsBeaten) {
    Crew crew;
    const engine::Ref<Actor> next = fighter(Team::Enemies, 1);
    crew.battle.field.enemies.set(1, next);
    // One blow of 1000 is more than these 500, so the first captain's blow leaves 0 and not a
    // negative number. The 500 to spare are not carried over: the next enemy loses exactly the
    // second blow, 10'000 - 1000 = 9000.
    crew.enemy->parameter.health = 500;
    crew.battle.taps.tapResults = {Timing::Perfect};
    for (const Whose whose : {Captain, Friend}) {
        crew.give(whose, {effect(CaptainEffect::AfterPerfect, {{"location", "single"}})});
    }
    Outcome outcome;
    // The callback runs once for the captain and once for the friend, and the target has to be
    // chosen anew for the second, as the marked enemy has no health left by then.
    eachActing(crew.battle, CaptainEffect::AfterPerfect,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   strikeAsSeen(crew.battle, skill, effect, outcome);
               });
    EXPECT_EQ(crew.enemy->parameter.health, 0);
    EXPECT_EQ(next->parameter.health, 9000);
}

// The first one struck uses the turn's damage up.
TEST(Captains, StrikeTheMarkedEnemyFirstUnlessNothingStopsThem) {
    for (const bool passesAll : {false, true}) {
        SCOPED_TRACE(passesAll);
        Crew crew;
        const engine::Ref<Actor> marked = fighter(Team::Enemies, 1);
        crew.battle.field.enemies.set(1, marked);
        // Brought down from the billion that Crew gives him, so that both enemies begin with the
        // same health and their losses compare directly.
        crew.enemy->parameter.health = 10'000;
        crew.battle.taps.targetActor = marked.get();
        putInForce(crew.battle, StateKind::LimitedDamage, 3).value = 100;
        Texts share{{"coefficient", "0.5"}};
        if (passesAll) {
            share["is_all_penetration_defence"] = "1";
        }
        crew.give(Captain, {effect(CaptainEffect::Preemptive, share)});
        Outcome outcome;
        strikeBySkills(crew.battle, CaptainTrigger::Preemptive, outcome);
        EXPECT_EQ(marked->parameter.health, passesAll ? 10'000 : 9'900);
        EXPECT_EQ(crew.enemy->parameter.health, passesAll ? 9'900 : 10'000);
    }
}

// Conditions go with effects by their position: the first guards the factor 2, the second the
// factor 3. The score of 10 is below 50, so just the first holds and the blow is 1000 * 2 = 2000.
TEST(Captains, AwakenByTheScoreThatEachEffectAsksFor) {
    Crew crew;
    const auto isAwake = [](const char* bound) {
        return condition(27, {{bound, "50"}, {"turn", "3"}});
    };
    crew.give(Captain,
              {effect(CaptainEffect::Attack, {{"coefficient", "2"}}),
               effect(CaptainEffect::Attack, {{"coefficient", "3"}})},
              {isAwake("value_less_than"), isAwake("value_greater_than_or_equal_to")});
    Outcome outcome;
    awaken(crew.battle, *crew.captain, 10, outcome);
    EXPECT_EQ(crew.blow(), 2000);
}

// Health that there is no room for any more is lost as by the enemies, or stays on top.
TEST(Captains, CostHealthWhenTheirsIsBound) {
    for (const bool mayOverHeal : {false, true}) {
        Crew crew;
        crew.give(Captain, {effect(CaptainEffect::Stamina, {{"coefficient", "2"}})});
        Outcome outcome;
        // The doubled maximum has to be in place before the health is filled up to it; the
        // assertion below stops the test if it isn't.
        refreshBonuses(crew.battle, outcome);
        TeamStatus& party = crew.battle.field.status;
        ASSERT_EQ(party.totalMaxHp, 40'000);
        party.teamHp = 40'000;
        party.isUnharmed = true;
        if (mayOverHeal) {
            putInForce(crew.battle, StateKind::OverHeal, 3);
        }
        SkillEngine(crew.battle)
            .apply(*crew.enemy, effect(EffectType::LeaderSkillBind, {{"turn", "2"}}), outcome);
        ASSERT_EQ(party.totalMaxHp, 20'000);
        EXPECT_EQ(party.teamHp, mayOverHeal ? 40'000 : 20'000);
        EXPECT_EQ(party.isUnharmed, mayOverHeal);
        EXPECT_EQ(party.damageSinceAttack, mayOverHeal ? 0 : 20'000);
    }
}

// He can do so only once in a battle.
TEST(Captains, StandInForThePartyOnlyWhereNothingElseSavesIt) {
    Crew crew;
    crew.give(Captain, {effect(CaptainEffect::GutsResurrection, {})});
    putInForce(crew.battle, StateKind::Guts, 1);
    crew.battle.field.status.teamHp = 500;
    EXPECT_EQ(crew.blow(true), 499);
    EXPECT_FALSE(crew.battle.memory.hasStoodIn);
    Outcome outcome;
    // The state was set for one turn and runs out here, so that nothing but the captain is left to
    // save the party. The blow is 499 again because working a blow out doesn't take the health
    // away: teamHp is still 500.
    endEnemyTurn(crew.battle, outcome);
    crew.battle.memory.gutsUsed = false;
    EXPECT_EQ(crew.blow(true), 499);
    EXPECT_TRUE(crew.battle.memory.hasStoodIn);
}

// The exception looks at who used the skill. A captain of Power is trademark 1 and left out, so
// the 5 turns stay; one of Speed isn't, and the member's effect takes 1 off, which leaves 4.
TEST(Members, DoNotChargeWithWhomTheyLeaveOut) {
    // The first pair names its type, and the bare braces after it are converted to that type; with
    // bare braces alone the list could not be deduced.
    for (const auto& [attribute, left] : {std::pair{Attribute::Power, 5}, {Attribute::Speed, 4}}) {
        Crew crew;
        const engine::Ref<Actor> charging = fighter(Team::Allies, 2);
        crew.battle.field.allies.set(2, charging);
        charging->hasSkill = true;
        charging->skill.remainingTurns = 5;
        crew.captain->parameter.attribute = attribute;
        crew.captain->parameter.wasCaptainAtSkill = true;
        crew.give(
            Member,
            {effect(
                MemberEffect::SkillTurnsDownBySkill,
                {{"value", "1"}, {"invoker_leader", "1"}, {"invoker_except_trademarks", "[1]"}})});
        Outcome outcome;
        chargeBySkill(crew.battle, *crew.captain, outcome);
        EXPECT_EQ(charging->skill.remainingTurns, left);
    }
}

// Its use charges it again: at once, or as the next turn begins, but not later.
TEST(Potentials, ChargeASkillAgainOnlySoonAfterItsUse) {
    for (const auto& [turnsHeldBack, left] : {std::pair{0, 4}, {1, 4}, {2, 9}}) {
        Crew crew;
        crew.give(Potential, {effect(PotentialEffect::Reboot, {{"value", "5"}})});
        crew.member->hasSkill = true;
        crew.member->skill.interval = crew.member->skill.remainingTurns = 9;
        AbnormalState& heldBack =
            putInForce(crew.battle, StateKind::NoPotentialSkills, turnsHeldBack);
        Outcome outcome;
        bookSkill(crew.battle, *crew.member, SkillKind::Skill, outcome);
        for (int turn = 0; turn < 2; ++turn) {
            // Counted down before beginTurn, since a hold of one turn must be over when the new
            // turn looks for waiting charges. The comparison gives 0 or 1, so the count stops at
            // zero.
            heldBack.turn -= heldBack.turn > 0;
            beginTurn(crew.battle, outcome);
        }
        EXPECT_EQ(crew.member->skill.remainingTurns, left) << turnsHeldBack;
    }
}

// The ship ends what holds it back.
TEST(Potentials, ChargeASkillAgainAsSoonAsTheyMay) {
    Crew crew;
    crew.give(Potential, {effect(PotentialEffect::Reboot, {{"value", "5"}})});
    crew.member->hasSkill = true;
    crew.member->skill.interval = crew.member->skill.remainingTurns = 9;
    putInForce(crew.battle, StateKind::NoPotentialSkills, 3);
    Outcome outcome;
    bookSkill(crew.battle, *crew.member, SkillKind::Skill, outcome);
    EXPECT_EQ(crew.member->skill.remainingTurns, 9);
    endState(crew.battle, StateKind::NoPotentialSkills, outcome);
    bookSkill(crew.battle, *crew.captain, SkillKind::Ship, outcome);
    EXPECT_EQ(crew.member->skill.remainingTurns, 4);
}

// Others ask what he is able to, not whether he can do it now.
TEST(Potentials, CountAlsoWhileTheyAreHeldBack) {
    Crew crew;
    crew.give(Potential, {effect(PotentialEffect::CriticalAttack, {{"coefficient", "0.5"}}),
                          effect(PotentialEffect::AttackUpWhenHurt, {{"value", "200"}})});
    // Bound for two turns, the member could not use his potentials now. Both questions below must
    // still be answered by what he has, or a bind would change whom a critical rate can be given
    // to.
    crew.member->abnormalState.bindTurns = 2;
    EXPECT_TRUE(canSetState(crew.battle, *crew.captain,
                            effect(EffectType::CriticalRate, {{"turn", "2"}, {"coefficient", "2"}}),
                            *crew.member));
    EXPECT_TRUE(hasAskedPotentials(crew.battle, *crew.member,
                                   Arguments(Texts{{"potential_types", "[6]"}})));
}

// He waits for a skill of his member as captain.
TEST(Supporters, ForgetASkillThatWasUsedBeforeItsTime) {
    Crew crew;
    crew.give(Supporter,
              {effect(SupporterEffect::SkillEffect,
                      {{"skill_type", "8"}, {"coefficient", "2"}, {"turn", "1"}})},
              {condition(12, {{"trigger_skill_types", "[8]"}}), condition(24, {})});
    // Written after give, which leaves the support skill as Shown; nextSupported is asked here
    // about one that is still armed.
    crew.supporter->supportSkill.supportState = SupportState::Armed;
    // The span in useSkill only points at this effect, so it has to outlive both calls of the
    // lambda.
    const SkillEffect strength =
        effect(EffectType::AttackUp, {{"coefficient", "2"}, {"turn", "1"}});
    Outcome outcome;
    const auto useSkill = [&] {
        SkillEngine(crew.battle).use(*crew.member, {.effects = std::span(&strength, 1)}, outcome);
        bookSkill(crew.battle, *crew.member, SkillKind::Skill, outcome);
    };
    useSkill();
    EXPECT_EQ(nextSupported(crew.battle), nullptr);
    std::swap(crew.captain->parameter.isLeader, crew.member->parameter.isLeader);
    EXPECT_EQ(nextSupported(crew.battle), nullptr);
    // Ends the strength of the first use, so that the second use begins from the same battle as
    // the first did.
    endState(crew.battle, StateKind::AttackUp, outcome);
    useSkill();
    EXPECT_EQ(nextSupported(crew.battle), crew.member.get());
}

}  // namespace
}  // namespace Quest
