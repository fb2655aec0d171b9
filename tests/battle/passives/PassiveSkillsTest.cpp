/*
 * Checks skills that work by themselves across a whole battle: what they add to blows and healing,
 * when they answer taps, states and skills, how they shorten or resist what hinders, and when they
 * stop. The tests share the Crew fixture: give stores a skill and sets the passives up, then rules
 * are called directly or skills go through SkillEngine, and the numbers are read from the battle's
 * status. dealtBy works damage out without touching health, while SkillEngine carries effects out.
 * Tables hold the many small cases, and two sweeps at the end run through the numbered effect
 * types, for results that stay in range and for blows without allocations.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <utility>

#include "battle/actors/BattleSave.h"
#include "battle/data/ConditionTypes.h"
#include "battle/data/EffectTypes.h"
#include "battle/passives/AttacksEnd.h"
#include "battle/passives/Bonuses.h"
#include "battle/passives/CaptainAnswers.h"
#include "battle/passives/CaptainCounts.h"
#include "battle/passives/PassiveConditions.h"
#include "battle/passives/StateSkills.h"
#include "battle/passives/SupportSkills.h"
#include "battle/passives/TapAnswers.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Health.h"
#include "battle/rules/HitDamage.h"
#include "battle/rules/NewState.h"
#include "battle/rules/SkillUses.h"
#include "battle/rules/SlotUses.h"
#include "battle/rules/Slots.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"
#include "battle/rules/Turns.h"
#include "battle/skills/SkillEngine.h"
#include "data/deck/TeamSkills.h"
#include "tests/battle/InForce.h"
#include "tests/battle/passives/Crew.h"
#include "tests/kit/Allocations.h"

using namespace Quest;

// The player is called to look at him once his condition holds, and no more when it doesn't.
TEST(PassiveSkills, CallAttentionToACaptainWhoseStockHasChanged) {
    Crew crew;
    crew.give(Whose::Captain, {effect(CaptainEffect::Attack, {{"coefficient", "2"}})},
              {condition(static_cast<int>(PassiveConditionType::Stock),
                         {{"stock_type", "4"}, {"min", "500"}, {"max", "900"}})});
    const struct {
        Stock stock;
        int64_t amount;
        bool isCalled;
    } steps[] = {{Stock::Healing, 400, false},
                 {Stock::Kills, 600, false},
                 {Stock::Healing, 100, true},
                 {Stock::Healing, 100, true},
                 {Stock::Healing, 900, false}};
    for (const auto& step : steps) {
        addToStock(crew.battle, step.stock, step.amount);
        EXPECT_EQ(crew.captain->leaderSkill.stockValueConditionSatisfied, step.isCalled)
            << step.amount;
    }
}

// Each case strikes twice, without and with the skill, so that a wrong preparation shows in the
// first number and a wrong skill in the second.
TEST(PassiveSkills, ChangeABlow) {
    struct Case {
        const char* name;
        Whose whose;
        SkillEffect effect;
        int64_t before;
        int64_t after;
        std::function<void(Crew&)> prepare = [](Crew&) {};
        bool isOfEnemy = false;
    };
    using enum Whose;
    // The timings are captured by copy: the returned function is called long after this parameter
    // is gone.
    const auto taps = [](std::vector<Timing> timings) {
        return [=](Crew& crew) { crew.tap.tapResults = timings; };
    };
    const auto tapped = [](Timing timing) {
        return [=](Crew& crew) { crew.member->lastTapTiming = timing; };
    };
    // Cases are filled by position, and isOfEnemy comes after prepare. An enemy's blow therefore
    // has to name a preparation even if it needs none.
    const auto none = [](Crew&) {};
    const Timing p = Timing::Perfect;
    // The numbers also fix the order of the steps. An added value goes in before the share: (1000
    // + 200) * 1.5 = 1800. A shield takes its share first and its value afterwards: 1000 * 0.7 -
    // 100 = 600. Lists by members are read at the count of those who fit, here captain and member,
    // hence 1.4. Kill turns add up: 1 + 2 * 0.5 = 2. A critical coefficient comes on top of the
    // whole: 1900 * 1.5 = 2850.
    const Case cases[] = {
        {"a share and a number", Captain,
         effect(CaptainEffect::Attack, {{"coefficient", "1.5"}, {"value", "200"}}), 1000, 1800},
        {"of the ship", Ship, effect(CaptainEffect::Attack, {{"coefficient", "2"}}), 1000, 2000},
        {"for another attribute only", Captain,
         effect(CaptainEffect::Attack, {{"coefficient", "1.5"}, {"trademarks", "[2]"}}), 1000,
         1000},
        {"half of the health gives half of it", Captain,
         effect(CaptainEffect::AttackByHp,
                {{"min_hp_coefficient", "1"}, {"max_hp_coefficient", "3"}}),
         1000, 2000,
         [](Crew& crew) {
             // Both figures are one above a round number. Halfway between 1 and 3 lies 2, which
             // makes 2000.
             crew.battle.field.status.teamHp = 50'001;
             crew.battle.field.status.totalMaxHp = 100'001;
         }},
        {"half of the turns, too", Captain,
         effect(CaptainEffect::AttackByTurn,
                {{"start_coefficient", "1"}, {"end_coefficient", "2"}, {"turn", "4"}}),
         1000, 1500, [](Crew& crew) { crew.battle.progress.waveTurns = 2; }},
        {"three perfect taps in a row", Captain,
         effect(CaptainEffect::ConsecutivePerfect, {{"value", "3"}, {"coefficient", "2"}}), 1000,
         2000, taps({p, p, p})},
        {"with one that isn't", Captain,
         effect(CaptainEffect::ConsecutivePerfect, {{"value", "3"}, {"coefficient", "2"}}), 1000,
         1000, taps({p, Timing::Great, p})},
        {"good taps after each other", Captain,
         effect(CaptainEffect::TimingSequence, {{"taps", "[2,3]"}, {"coefficient", "2"}}), 1000,
         2000, taps({Timing::Good, Timing::Great, p})},
        {"two who fit", Captain,
         effect(CaptainEffect::AttackByMembers,
                {{"rates", "[1.2,1.4,1.6,1.8,2,2.2]"}, {"trademarks", "[1]"}}),
         1000, 1400},
        {"a combo", Captain,
         effect(CaptainEffect::AttackByCombo, {{"count", "10"}, {"coefficient", "1.5"}}), 1000,
         1500, [](Crew& crew) { crew.battle.taps.comboCount = 10; }},
        {"kills in two turns", Captain,
         effect(CaptainEffect::AttackByKillTurns, {{"count", "3"}, {"coefficient", "0.5"}}), 1000,
         2000, [](Crew& crew) { crew.battle.field.status.killTurnCount = 2; }},
        {"a good slot counts twice", Captain,
         effect(CaptainEffect::AttributeSlot, {{"coefficient", "2"}}), 2000, 4000,
         [](Crew& crew) {
             // A slot of the member's own attribute already doubles the blow to 2000 before the
             // skill is given; the skill doubles that again.
             crew.member->parameter.attribute = Attribute::Power;
             crew.member->status.chanceSlot = Slot::Power;
         }},
        {"what a member adds for all", Member, effect(MemberEffect::BaseAttack, {{"value", "100"}}),
         1000, 1100},
        {"nothing while he is bound", Member, effect(MemberEffect::BaseAttack, {{"value", "100"}}),
         1000, 1000, [](Crew& crew) { crew.member->abnormalState.bindTurns = 1; }},
        {"against an attribute", Member,
         effect(MemberEffect::DamageByAttribute,
                {{"coefficient", "1.5"}, {"target_attributes", "[2]"}}),
         2000, 3000, [](Crew& crew) { crew.enemy->parameter.attribute = Attribute::Technical; }},
        {"more damage with a good tap", Member,
         effect(MemberEffect::AdditionalDamage, {{"value", "300"}}), 1297, 1597,
         tapped(Timing::Good)},
        {"a critical hit", Potential,
         effect(PotentialEffect::CriticalAttack, {{"coefficient", "0.5"}}), 1900, 2850, tapped(p)},
        {"which a great tap isn't", Potential,
         effect(PotentialEffect::CriticalAttack, {{"coefficient", "0.5"}}), 1594, 1594,
         tapped(Timing::Great)},
        {"after the party was hurt", Potential,
         effect(PotentialEffect::AttackUpWhenHurt, {{"value", "200"}}), 1000, 1200,
         [](Crew& crew) { crew.battle.field.status.wasAngered = true; }},
        {"a part of the supporter's attack", Supporter,
         effect(SupporterEffect::OwnAttackAdded, {{"coefficient", "0.1"}}), 1000, 1100,
         [](Crew& crew) { crew.supporter->parameter.attack = 1000; }},
        {"a supporter against a group that counts as his", Supporter,
         effect(SupporterEffect::DamageUp,
                {{"coefficient", "1.5"}, {"target_character_groups", "[300]"}}),
         1000, 1500,
         [](Crew& crew) {
             // The enemy's own group is 400 and the skill names 300. It fits only through the
             // mapping, which lets 400 count as 300 and 301 as well.
             crew.enemy->parameter.characterGroupId = 400;
             crew.battle.quest.enemyCharacterMappings = {{400, {300, 301}}};
         }},
        {"a captain's shield", Captain,
         effect(CaptainEffect::DamageReduction, {{"coefficient", "0.3"}, {"value", "100"}}), 1000,
         600, none, true},
        {"against certain enemies", Captain,
         effect(CaptainEffect::DamageReduction, {{"coefficient", "0.3"}, {"trademarks", "[2]"}}),
         1000, 1000, none, true},
        {"a member's", Potential,
         effect(PotentialEffect::DamageReduction, {{"coefficient", "0.2"}}), 1000, 800, none, true},
        {"a supporter's", Supporter,
         effect(SupporterEffect::DamageReduction, {{"coefficient", "0.25"}}), 1000, 750, none,
         true},
    };
    for (const Case& expected : cases) {
        Crew crew;
        // Comes before the first blow, so that "before" already holds the effect of taps, slots
        // and attributes and the difference is the skill's alone.
        expected.prepare(crew);
        EXPECT_EQ(crew.blow(expected.isOfEnemy), expected.before) << expected.name;
        crew.give(expected.whose, {expected.effect});
        EXPECT_EQ(crew.blow(expected.isOfEnemy), expected.after)
            << expected.name << "\n"
            << explainDamage(crew.battle, {*crew.member, *crew.enemy, crew.tap});
    }
}

// Each condition guards the effect at its own position. Full health meets the first and gives
// 2000; a conditionHp of 1 meets the second and gives 3000. A bound leader skill gives neither, so
// the plain 1000 is left. It is conditionHp that is compared here, while teamHp stays full.
TEST(PassiveSkills, AskTheirOwnConditions) {
    Crew crew;
    crew.give(Whose::Captain,
              {effect(CaptainEffect::Attack, {{"coefficient", "2"}}),
               effect(CaptainEffect::Attack, {{"coefficient", "3"}})},
              {condition(1, {{"greater_than_or_equal_to", "0.5"}}),
               condition(1, {{"less_than", "0.5"}})});
    EXPECT_EQ(crew.blow(), 2000);
    crew.battle.field.status.conditionHp = 1;
    EXPECT_EQ(crew.blow(), 3000);
    crew.captain->abnormalState.leaderSkillBindTurns = 1;
    EXPECT_EQ(crew.blow(), 1000);
}

// The condition wants the health to have held for two turns. Both are counted before the captain
// is put out of action, which the 2000 proves. The health is low at the moment he comes back and
// whole again before the last blow, so the 1000 can only come from turns that are no longer
// counted.
TEST(PassiveSkills, SeeOnceTheyActAgainThatTheHealthHasFallenMeanwhile) {
    for (const bool hasFainted : {false, true}) {
        Crew crew;
        crew.give(Whose::Captain, {effect(CaptainEffect::Attack, {{"coefficient", "2"}})},
                  {condition(1, {{"greater_than_or_equal_to", "0.5"}, {"turn", "2"}})});
        countHealthTurns(crew.battle, true);
        countHealthTurns(crew.battle, true);
        EXPECT_EQ(crew.blow(), 2000);
        // The flag turns into 1 or 0 turns: a captain is either bound or has fainted, and each way
        // back is tried alone.
        crew.captain->abnormalState.bindTurns = !hasFainted;
        crew.captain->abnormalState.fainted = hasFainted;
        int64_t& health = crew.battle.field.status.teamHp;
        // Keeps the old health and leaves 1 in its place, as health is a reference into the
        // battle's status.
        const int64_t whole = std::exchange(health, 1);
        Outcome outcome;
        if (hasFainted) {
            const SkillEffect wakes = effect(EffectType::EndFaint, {{"location", "all"}});
            SkillEngine(crew.battle).use(*crew.member, {.effects = std::span(&wakes, 1)}, outcome);
        } else {
            free(crew.battle, *crew.captain, Counter::Bind, outcome);
        }
        health = whole;
        EXPECT_EQ(crew.blow(), 1000) << hasFainted;
    }
}

// The member already has a leader skill with factor 5 before he leads. After the exchange his
// factor counts, although he now stands where the old captain stood; going by places would give
// 2000.
TEST(PassiveSkills, StayWithWhomTheyBelongToWhenTheCaptainChanges) {
    Crew crew;
    crew.give(Whose::Captain, {effect(CaptainEffect::Attack, {{"coefficient", "2"}})});
    crew.member->leaderSkill.setEffects({effect(CaptainEffect::Attack, {{"coefficient", "5"}})});
    crew.captain->parameter.isLeader = false;
    crew.member->parameter.isLeader = true;
    std::swap(crew.captain->slotIndex, crew.member->slotIndex);
    std::swap(crew.captain->transform, crew.member->transform);
    // The leader was changed by hand, so the passives have to be set up again before a blow can
    // follow the new one.
    setUpPassives(crew.battle);
    EXPECT_EQ(crew.blow(), 5000);

    // This Crew was given no skill at all. A blow of 5000 shows that the save carries both the
    // skill and who leads.
    Crew resumed;
    ASSERT_TRUE(resumeAllies(resumed.battle, BattleSave(crew.battle)));
    setUpPassives(resumed.battle);
    EXPECT_EQ(resumed.blow(), 5000);
}

// The guard belongs to the first enemy who strikes and not to his first blow: he is halved twice,
// while the other one deals his full 1000.
TEST(PassiveSkills, ProtectAgainstTheFirstAttackOfATurn) {
    Crew crew;
    crew.give(Whose::Captain, {effect(CaptainEffect::DamageReduction,
                                      {{"coefficient", "0.5"}, {"one_attack_only", "1"}})});
    const auto other = fighter(Team::Enemies, 1);
    crew.battle.field.enemies.set(1, other);
    Outcome outcome;
    EXPECT_EQ(crew.blow(true), 500);
    EXPECT_EQ(crew.blow(true), 500);
    // Others may change their forms meanwhile.
    setUpPassives(crew.battle);
    EXPECT_EQ(dealtBy(crew.battle, {*other, *crew.member, crew.tap}, outcome).damage, 1000);
    // It is there again for the next phase, also when an enemy has struck in the party's turn.
    for (void (*const end)(Battle&, Outcome&) : {endEnemyTurn, endTurn}) {
        end(crew.battle, outcome);
        EXPECT_EQ(crew.blow(true), 500);
        EXPECT_EQ(dealtBy(crew.battle, {*other, *crew.member, crew.tap}, outcome).damage, 1000);
    }
}

// Blows of 1000 meet 500 health, so a saved party takes 499. Two different enemies use up both
// savings in the first phase. In the second just the one for each phase is back: it serves once,
// and the third enemy deals his whole 1000.
TEST(PassiveSkills, KeepThePartyFromFalling) {
    Crew crew;
    TeamStatus& party = crew.battle.field.status;
    // One for each phase of the enemies, the other once in a battle.
    crew.give(Whose::Captain,
              {effect(CaptainEffect::Guts, {}), effect(CaptainEffect::GutsResurrection, {})});
    party.teamHp = 500;
    const auto other = fighter(Team::Enemies, 1);
    const auto third = fighter(Team::Enemies, 2);
    Outcome outcome;
    const auto damageBy = [&](Actor& enemy) {
        return dealtBy(crew.battle, {enemy, *crew.member, crew.tap}, outcome).damage;
    };
    EXPECT_EQ(damageBy(*crew.enemy), 499);
    EXPECT_EQ(damageBy(*other), 499);
    endEnemyTurn(crew.battle, outcome);
    // Cleared by hand so that the saving of the new phase counts as unused. The captain's saving
    // for the battle is not touched and stays spent.
    crew.battle.memory.gutsUsed = false;
    EXPECT_EQ(damageBy(*other), 499);
    EXPECT_EQ(damageBy(*third), 1000);
}

// It is seen on whom the blow has hit; what the crew does is for all.
TEST(PassiveSkills, ShowWhomGutsHaveSaved) {
    for (const CaptainEffect saving :
         {CaptainEffect::Guts, CaptainEffect::GutsResurrection, CaptainEffect::None}) {
        Crew crew;
        crew.give(Whose::Captain, {effect(saving, {})});
        TeamStatus& party = crew.battle.field.status;
        party.crewGutsHold = saving == CaptainEffect::None;
        party.teamHp = 500;
        Outcome outcome;
        dealtBy(crew.battle, {*crew.enemy, *crew.member, crew.tap}, outcome);
        const Cue* endured = nullptr;
        for (const Outcome::Entry& entry : outcome.entries) {
            const Cue* const cue = std::get_if<Cue>(&entry);
            // Entries are of several kinds, and get_if gives null for those that aren't cues. The
            // last cue of endurance is kept, and it points into the outcome, which must not grow
            // while it is read.
            endured = cue && cue->kind == CueKind::Endured ? cue : endured;
        }
        ASSERT_TRUE(endured);
        EXPECT_EQ(endured->actor.get(),
                  saving == CaptainEffect::None ? nullptr : crew.member.get());
    }
}

// The party stands at 1000 of 20'000, so no healing is cut off by the maximum. Half of the
// captain's recovery of 200 gives 100. The list by members is read at two who fit, which gives 20.
TEST(PassiveSkills, HealTheParty) {
    struct Case {
        const char* name;
        Whose whose;
        SkillEffect effect;
        int64_t healed;
        int ofCrew = 0;
    };
    using enum Whose;
    const Case cases[] = {
        {"a number", Captain, effect(CaptainEffect::TurnEndHealing, {{"value", "300"}}), 300},
        {"what the captain heals", Captain,
         effect(CaptainEffect::TurnEndHealingSecond, {{"coefficient", "0.5"}}), 100},
        {"by who fits", Captain,
         effect(CaptainEffect::TurnEndHealingByMembersToo, {{"values", "[10,20,30,40,50,60]"}}),
         20},
        {"of a member", Member, effect(MemberEffect::Regeneration, {{"value", "70"}}), 70},
        {"of the whole crew", Captain, effect(CaptainEffect::None), 40, 40},
    };
    for (const Case& expected : cases) {
        Crew crew;
        TeamStatus& party = crew.battle.field.status;
        crew.captain->status.baseRecovery = crew.captain->status.recovery = 200;
        crew.give(expected.whose, {expected.effect});
        // Written after give, whose setup then can't overwrite it. The other cases put 0 here, so
        // their healing is the skill's alone.
        crew.battle.evaluators.crew[TEAM_SKILL_AUTO_HEAL] = expected.ofCrew;
        party.teamHp = 1000;
        Outcome outcome;
        leaveWave(crew.battle, outcome);
        EXPECT_EQ(party.teamHp, 1000 + expected.healed) << expected.name;
    }
}

// The armour of 600 is taken off the attack while a turn is still missing: 1000 - 600 = 400. At 0
// turns it is passed over and the full 1000 lands. The count is read at the blow, without setting
// the passives up again.
TEST(PassiveSkills, LetHungryCaptainsBiteThroughArmour) {
    Crew crew;
    crew.give(Whose::Captain, {effect(CaptainEffect::Hungry, {})});
    crew.enemy->parameter.defense = 600;
    Outcome outcome;
    for (const int turns : {1, 0}) {
        crew.captain->status.turnsUntilHungry = turns;
        EXPECT_EQ(dealtBy(crew.battle, {*crew.captain, *crew.enemy, crew.tap}, outcome).damage,
                  turns == 0 ? 1000 : 400);
    }
}

// A perfect stop picks no meat up by itself, so the first call heals nothing. The captain's skill
// makes it worth 200, and the member's adds 50 to that, 1200 + 250 = 1450. The captain's skill
// still works in the last step because give replaces one owner's skill only.
TEST(PassiveSkills, LetPerfectTapsPickUpMealsToo) {
    Crew crew;
    TeamStatus& party = crew.battle.field.status;
    party.teamHp = 1000;
    crew.member->status.chanceSlot = Slot::Meat;
    // Taken from the actor's last stop; the tap that is handed to slotEnds is left as it was made.
    crew.member->lastStopTiming = Timing::Perfect;
    Outcome outcome;
    slotEnds(crew.battle, *crew.member, crew.tap, outcome);
    EXPECT_EQ(party.teamHp, 1000);
    crew.give(Whose::Captain, {effect(CaptainEffect::MeatInPerfect, {})});
    slotEnds(crew.battle, *crew.member, crew.tap, outcome);
    EXPECT_EQ(party.teamHp, 1200);
    crew.give(Whose::Member, {effect(MemberEffect::ExtraHeal, {{"value", "50"}})});
    slotEnds(crew.battle, *crew.member, crew.tap, outcome);
    EXPECT_EQ(party.teamHp, 1450);
}

// The first strike is used up by its first answer. The enemy has far more health than the blow
// takes, so the second call fails for that reason and not because nobody is left to strike.
TEST(PassiveSkills, StrikeWhenTheWaveOpens) {
    Crew crew;
    crew.give(Whose::Captain, {effect(CaptainEffect::Preemptive, {{"coefficient", "0.2"}})});
    Outcome outcome;
    EXPECT_TRUE(answer(crew.battle, {CaptainTrigger::Preemptive}, outcome));
    EXPECT_TRUE(hasCue(outcome, CueKind::FirstStrike));
    EXPECT_FALSE(answer(crew.battle, {CaptainTrigger::Preemptive}, outcome));
}

// With a turn_limit of 1 the second skill of the same turn goes unanswered. bookSkill comes before
// each question, as it is the booked use that gives the captain his occasion.
TEST(PassiveSkills, AnswerSkillsOfMembersAsOftenAsTheyMay) {
    Crew crew;
    crew.give(
        Whose::Captain,
        {effect(CaptainEffect::MemberUsedSkill,
                {{"turn_limit", "1"}, {"effects", R"([{"type":8,"coefficient":1.5,"turn":2}])"}})});
    // A reference to the battle's own state, so it shows the answer's coefficient without being
    // fetched again.
    const AbnormalState& state = crew.battle.field.status.state(StateKind::AttackUp);
    Outcome outcome;
    bookSkill(crew.battle, *crew.member, SkillKind::Skill, outcome);
    ASSERT_TRUE(mayAnswer(crew.battle, CaptainTrigger::MemberUsedSkill));
    EXPECT_TRUE(answer(crew.battle, {CaptainTrigger::MemberUsedSkill}, outcome));
    EXPECT_EQ(state.coefficient, 1.5);
    bookSkill(crew.battle, *crew.member, SkillKind::Skill, outcome);
    EXPECT_FALSE(answer(crew.battle, {CaptainTrigger::MemberUsedSkill}, outcome));
}

// The same damage cut is refused or answered depending on ActionMemory: not while just territories
// are answered, not while a captain is answering, but otherwise yes. Evasion is refused because
// its type isn't on the list.
TEST(PassiveSkills, AnswerStatesThatDoNotComeOfSomebodysOwnAccord) {
    Crew crew;
    crew.give(Whose::Captain,
              {effect(CaptainEffect::OnState,
                      {{"abnormal_types", "[1,25,135]"},
                       {"effects", R"([{"type":8,"coefficient":1.5,"turn":9}])"}})});
    ActionMemory& memory = crew.battle.memory;
    Outcome outcome;
    const auto isAnswered = [&](StateKind kind) {
        // A captain who is already waiting would look as if he had been woken by this state.
        // Clearing the flag first ties the result to the one state set below.
        crew.captain->leaderSkill.abnormalStateActivationWaiting = false;
        setState(crew.battle, *crew.enemy,
                 effect(EffectType::None, {{"turn", "5"}, {"force", "1"}}), kind, outcome);
        return mayAnswer(crew.battle, CaptainTrigger::OnState);
    };
    EXPECT_FALSE(isAnswered(StateKind::EnemyEvasion));
    memory.answered = ActionMemory::Answered::Territories;
    EXPECT_FALSE(isAnswered(StateKind::EnemyDamageCut)) << "as a wave opens";
    memory.answered = ActionMemory::Answered::All;
    memory.answeringCaptain = crew.captain.get();
    EXPECT_FALSE(isAnswered(StateKind::EnemyDamageCut)) << "by a captain who takes an occasion";
    memory.answeringCaptain = nullptr;
    EXPECT_TRUE(isAnswered(StateKind::EnemyDamageCut));
    EXPECT_TRUE(answer(crew.battle, {CaptainTrigger::OnState}, outcome));
    EXPECT_TRUE(crew.battle.field.status.isInForce(StateKind::AttackUp));
    // His answer is strength, type 1, which is on his own list. If it counted as an occasion, he
    // would go on answering himself.
    EXPECT_FALSE(mayAnswer(crew.battle, CaptainTrigger::OnState)) << "his own answer";

    // What an enemy keeps himself is a state like the others.
    const SkillEffect paralysis = effect(EffectType::ParalyseEnemy, {{"turn", "2"}, {"rate", "1"}});
    ASSERT_TRUE(SkillEngine(crew.battle).apply(*crew.member, paralysis, outcome));
    EXPECT_TRUE(mayAnswer(crew.battle, CaptainTrigger::OnState));
}

// The coefficient of 2 meets a bound of 2, so the bound itself is included. The captain may answer
// as soon as the chain is set, although it is meant for the next turn.
TEST(PassiveSkills, AnswerStatesThatWaitByWhatTheyAreWorth) {
    Crew crew;
    crew.give(Whose::Captain,
              {effect(CaptainEffect::OnState,
                      {{"abnormal_types", "[167]"},
                       {"greater_than_or_equal_to", "2"},
                       {"effects", R"([{"type":8,"coefficient":1.5,"turn":9}])"}})});
    Outcome outcome;
    const auto chain = static_cast<int>(EffectType::NextTurnChain);
    ASSERT_TRUE(
        SkillEngine(crew.battle)
            .apply(*crew.member, effect(chain, {{"turn", "1"}, {"coefficient", "2"}}), outcome));
    EXPECT_TRUE(mayAnswer(crew.battle, CaptainTrigger::OnState));
}

// The group that counts is the one a character had as his skill began. He turns from group 7 to 8
// during the first, which is still answered for 7; the second begins as 8 and isn't.
TEST(PassiveSkills, AnswerWhoeverSomebodyWasBeforeHisSkill) {
    Crew crew;
    crew.give(Whose::Captain,
              {effect(CaptainEffect::OnSkillUse,
                      {{"character_groups", "[7]"},
                       {"effects", R"([{"type":8,"coefficient":1.5,"turn":2}])"}})});
    crew.member->parameter.characterGroupId = 7;
    crew.battle.quest.allyDeck.childCharacters.resize(1);
    CharacterRecord& other = crew.battle.quest.allyDeck.childCharacters.front();
    // Points at place 1, where the member stands. ChangeCharacter finds his other form in the deck
    // by this, and with it group 8.
    other.parentIndex = 1;
    other.isOriginalForm = true;
    other.characterGroupId = 8;
    Outcome outcome;
    ASSERT_TRUE(
        SkillEngine(crew.battle)
            .apply(*crew.member, effect(EffectType::ChangeCharacter, {{"turn", "2"}}), outcome));
    EXPECT_EQ(crew.member->parameter.characterGroupId, 8);
    bookSkill(crew.battle, *crew.member, SkillKind::Skill, outcome);
    EXPECT_TRUE(answer(crew.battle, {CaptainTrigger::OnSkillUse}, outcome));
    // Sent through the engine although it has no effects: use begins a new skill, and with it the
    // character is taken as he is now.
    SkillEngine(crew.battle).use(*crew.member, {.kind = SkillKind::Skill}, outcome);
    bookSkill(crew.battle, *crew.member, SkillKind::Skill, outcome);
    EXPECT_FALSE(answer(crew.battle, {CaptainTrigger::OnSkillUse}, outcome)) << "he is another now";
}

// Poison of 5 turns is shortened by 2 to 3. Strength is lengthened only when it comes from a
// skill: set directly it keeps 2 turns, through use it gets 2 + 1 = 3.
TEST(PassiveSkills, ShortenWhatHindersAndLengthenWhatHelps) {
    Crew crew;
    crew.give(
        Whose::Captain,
        {effect(CaptainEffect::ShortenState, {{"target_abnormal_types", "[5]"}, {"turn", "2"}}),
         effect(CaptainEffect::ExtendState, {{"target_abnormal_types", "[1]"}, {"turn", "1"}})});
    const TeamStatus& party = crew.battle.field.status;
    Outcome outcome;
    setState(crew.battle, *crew.enemy, effect(EffectType::None, {{"turn", "5"}}), StateKind::Poison,
             outcome);
    EXPECT_EQ(party.state(StateKind::Poison).left(), 3);
    const SkillEffect strength =
        effect(EffectType::AttackUp, {{"turn", "2"}, {"coefficient", "2"}});
    setState(crew.battle, *crew.member, strength, outcome);
    EXPECT_EQ(party.state(StateKind::AttackUp).left(), 2) << "without a skill";
    // Ends the strength that was set directly, so that the 3 turns below come from the skill
    // alone.
    crew.battle.field.status.state(StateKind::AttackUp).turn = 0;
    SkillEngine(crew.battle).use(*crew.member, {.effects = std::span(&strength, 1)}, outcome);
    EXPECT_EQ(party.state(StateKind::AttackUp).left(), 3);

    // A form that comes along with it lasts as long.
    SkillEngine(crew.battle)
        .use(*crew.member,
             {.effects = std::vector{effect(EffectType::Transform, {{"turn", "2"}}),
                                     effect(EffectType::SlotFactorUp,
                                            {{"turn", "2"}, {"coefficient", "2"}})}},
             outcome);
    EXPECT_EQ(crew.member->uniqueAbnormalState.transformTurns, 2) << "of another state";
    crew.battle.field.status.state(StateKind::AttackUp).turn = 0;
    // Strength is on the list and gets its third turn, and the form used in the same skill follows
    // it from 2 to 3.
    SkillEngine(crew.battle)
        .use(*crew.member,
             {.effects =
                  std::vector{effect(EffectType::Transform, {{"turn", "2"}}),
                              effect(EffectType::AttackUp, {{"turn", "2"}, {"coefficient", "2"}})}},
             outcome);
    EXPECT_EQ(crew.member->uniqueAbnormalState.transformTurns, 3);
}

// They help the party out of its own states, and nobody pays less for his own skill.
TEST(PassiveSkills, LeaveAloneWhatTheOwnSideDoesToTheOther) {
    Crew crew;
    crew.give(Whose::Captain, {effect(CaptainEffect::ObliterateOnTurns, {{"turn", "2"}})});
    TeamStatus& party = crew.battle.field.status;
    Outcome outcome;
    const auto leftOf = [&](const char* side) {
        putInForce(crew.battle, StateKind::EnemyDamageCut, 9);
        const SkillEffect shortens =
            effect(EffectType::CancelListed,
                   {{"badstates", "[25]"}, {"turn", "3"}, {"target_team", side}});
        SkillEngine(crew.battle).use(*crew.member, {.effects = std::span(&shortens, 1)}, outcome);
        return party.state(StateKind::EnemyDamageCut).left();
    };
    EXPECT_EQ(leftOf("1"), 4);
    EXPECT_EQ(leftOf("2"), 6);

    crew.give(Whose::Potential, {effect(PotentialEffect::LockedSlot, {{"count", "2"}})});
    const SkillEffect locks =
        effect(EffectType::LockSlot, {{"count", "5"}, {"chain_timing", "5"}, {"location", "all"}});
    // The lock is 5 turns long. From the enemy the potential takes 2 off and leaves 3; from the
    // member himself the whole 5 stay. The potential is the member's, but the captain's slot is
    // the one looked at, so it must work for others too.
    for (Actor* const user : {crew.member.get(), crew.enemy.get()}) {
        // Without this the second round would begin with the lock of the first.
        crew.captain->abnormalState.tapTimingLockSlotTurns = 0;
        SkillEngine(crew.battle).use(*user, {.effects = std::span(&locks, 1)}, outcome);
        EXPECT_EQ(crew.captain->abnormalState.tapTimingLockSlotTurns,
                  user == crew.enemy.get() ? 3 : 5);
    }
}

// Who was paralysed has struck nobody; a sealed slot isn't used up, but the blow is what it is.
TEST(PassiveSkills, AnswerAttacksThatHaveLanded) {
    const struct {
        bool hasStruck;
        int sealedTurns;
        int usedSlots;
        int weaknesses;
    } cases[]{{true, 0, 1, 1}, {false, 0, 0, 0}, {true, 2, 0, 1}};
    for (const auto& each : cases) {
        Crew crew;
        Actor& member = *crew.member;
        member.parameter.attribute = Attribute::Power;
        crew.enemy->parameter.attribute = Attribute::Technical;
        member.usesExceedTypeSkill = true;
        member.exceedSkill().conditions = {
            condition(static_cast<int>(ExceedConditionType::WeaknessAttacks), {})};
        crew.give(Whose::Captain, {effect(CaptainEffect::GotSlotBaseAttack, {{"slots", "[1]"}}),
                                   effect(CaptainEffect::WeaknessSlotConvert, {{"to", "[2]"}})});
        // The slot the blow was struck with. It is Power, which is type 1 and so on the captain's
        // list; the new slot is looked for in chanceSlot afterwards.
        member.status.previousChanceSlot = Slot::Power;
        member.status.hasAttacked = each.hasStruck;
        member.abnormalState.slotDisabledTurns = each.sealedTurns;
        Outcome outcome;
        answerAttack(crew.battle, member, crew.enemy.get(), outcome);
        EXPECT_EQ(crew.captain->leaderSkill.gotSlotBaseAttackUpValue, each.usedSlots);
        EXPECT_EQ(member.exceedSkill().gotSlotCount, each.weaknesses);
        EXPECT_EQ(member.status.chanceSlot == Slot::Technical,
                  each.hasStruck && each.sealedTurns == 0);
    }
}

// The resistance of 3 is taken from old and new turns together. 2 + 4 - 3 leaves 3, and 1 + 2 - 3
// leaves none. If it were held against the new turns alone, one turn would be left in the second
// case. The result tells whether he is still hindered.
TEST(PassiveSkills, ResistAllThatHindersAtOnce) {
    Crew crew;
    crew.give(Whose::Captain,
              {effect(CaptainEffect::ResistState, {{"resist_skill_types", "[2]"}, {"turn", "3"}})});
    int& turns = crew.member->abnormalState.bindTurns;
    Outcome outcome;
    turns = 2;
    EXPECT_TRUE(hinder(crew.battle, *crew.member, Counter::Bind, 4, outcome));
    EXPECT_EQ(turns, 3);
    turns = 1;
    EXPECT_FALSE(hinder(crew.battle, *crew.member, Counter::Bind, 2, outcome));
    EXPECT_EQ(turns, 0);
}

// The setback is first cut to the interval and then resisted: 4 + 9 would be 13, but 10 is the
// most, so the skill was really set back by 6. Resisting 2 of these leaves 8. Taking 2 off the 9
// first would have ended at 10.
TEST(PassiveSkills, ResistWhatASkillWasReallySetBack) {
    Crew crew;
    crew.give(Whose::Captain,
              {effect(CaptainEffect::ResistState, {{"resist_skill_types", "[5]"}, {"turn", "2"}})});
    Skill& skill = crew.member->skill;
    crew.member->hasSkill = true;
    skill.interval = 10;
    skill.remainingTurns = 4;
    Outcome outcome;
    SkillEngine(crew.battle)
        .apply(*crew.enemy, effect(EffectType::SkillTurnsUp, {{"value", "9"}, {"location", "all"}}),
               outcome);
    EXPECT_EQ(skill.remainingTurns, 8);
}

// An effect without a number of turns wards off the whole new bind of 3, but the 2 turns from
// before stay. Resisting the sum, as effects with a number do, would have left 0 here.
TEST(PassiveSkills, LeaveOlderTurnsToOthersWhenTheyNameNone) {
    Crew crew;
    crew.give(Whose::Member, {effect(MemberEffect::SkillBind, {})});
    int& turns = crew.member->abnormalState.skillBindTurns;
    turns = 2;
    Outcome outcome;
    hinder(crew.battle, *crew.member, Counter::SkillBind, 3, outcome);
    EXPECT_EQ(turns, 2);
}

// Each share of the healing that was put by goes with whoever has put it by.
TEST(PassiveSkills, TakeTheirSavingsWithThem) {
    Crew crew;
    crew.give(Whose::Captain, {effect(CaptainEffect::StockedHealing, {{"coefficient", "0.5"}})});
    Outcome outcome;
    setState(crew.battle, *crew.member,
             effect(EffectType::StockedHealing, {{"turn", "3"}, {"coefficient", "1"}}), outcome);
    const double& stock = crew.battle.field.status.stockDamageHealing;
    stockHealing(crew.battle, 1000);
    EXPECT_EQ(stock, 1500);
    endState(crew.battle, StateKind::StockedHealing, outcome);
    EXPECT_EQ(stock, 500);
    hinder(crew.battle, *crew.captain, Counter::LeaderSkillBind, 1, outcome);
    EXPECT_EQ(stock, 0);
}

// Ordinary blows leave the guard with the enemy who came first, even when another strikes. A
// damage skill moves it to its user. One of fixed strength doesn't, since the guard would do
// nothing against it.
TEST(PassiveSkills, GuardAgainstTheNextEnemyWhoUsesASkill) {
    Crew crew;
    crew.give(Whose::Captain, {effect(CaptainEffect::DamageReduction,
                                      {{"coefficient", "0.5"}, {"one_attack_only", "1"}})});
    const engine::Ref<Actor> other = fighter(Team::Enemies, 1);
    crew.battle.field.enemies.set(1, other);
    Outcome outcome;
    // Asks the captain's evaluator anew each time and gives the plain pointer, which is compared
    // with the enemies and owns nothing.
    const auto guarded = [&] { return crew.battle.evaluators.captains[0].weakened.get(); };
    for (Actor* const enemy : {crew.enemy.get(), other.get()}) {
        dealtBy(crew.battle, {*enemy, *crew.member, crew.tap}, outcome);
        EXPECT_EQ(guarded(), crew.enemy.get());
    }
    // Nobody softens a blow of a fixed strength.
    const Texts texts{{"value", "1"}, {"coefficient", "1"}, {"location", "all"}};
    SkillEngine(crew.battle).apply(*other, effect(EffectType::FixedDamage, texts), outcome);
    EXPECT_EQ(guarded(), crew.enemy.get());
    SkillEngine(crew.battle).apply(*other, effect(EffectType::Damage, texts), outcome);
    EXPECT_EQ(guarded(), other.get());
}

// With no_leader_attack the same kind of guard is no longer tied to one enemy: both are halved
// until the captain has attacked, and then neither is. hasAttacked is read at the blow, so
// changing it is enough.
TEST(PassiveSkills, GuardAgainstAllUntilTheirCaptainAttacks) {
    Crew crew;
    crew.give(
        Whose::Captain,
        {effect(CaptainEffect::DamageReduction,
                {{"coefficient", "0.5"}, {"one_attack_only", "1"}, {"no_leader_attack", "1"}})});
    const engine::Ref<Actor> other = fighter(Team::Enemies, 1);
    crew.battle.field.enemies.set(1, other);
    Outcome outcome;
    for (const bool hasAttacked : {false, true}) {
        crew.captain->status.hasAttacked = hasAttacked;
        for (Actor* const enemy : {crew.enemy.get(), other.get()}) {
            EXPECT_EQ(dealtBy(crew.battle, {*enemy, *crew.member, crew.tap}, outcome).damage,
                      hasAttacked ? 1000 : 500);
        }
    }
}

// Both reductions apply one after the other, 1000 * 0.5 * 0.8 = 400. Both enemies use a damage
// skill, so the guard moves on to the second; if it had stayed with the first, the second would
// take 800.
TEST(PassiveSkills, GuardWithAllThatStandsBehindSuchAGuard) {
    Crew crew;
    crew.give(Whose::Captain, {effect(CaptainEffect::DamageReduction,
                                      {{"coefficient", "0.5"}, {"one_attack_only", "1"}}),
                               effect(CaptainEffect::DamageReduction, {{"coefficient", "0.2"}})});
    const engine::Ref<Actor> other = fighter(Team::Enemies, 1);
    crew.battle.field.enemies.set(1, other);
    Outcome outcome;
    for (Actor* const enemy : {crew.enemy.get(), other.get()}) {
        // Read anew for each enemy, because the engine takes the damage off the party's health,
        // unlike dealtBy.
        const int64_t before = crew.battle.field.status.teamHp;
        SkillEngine(crew.battle)
            .apply(*enemy, effect(EffectType::Damage, {{"coefficient", "1"}, {"location", "all"}}),
                   outcome);
        EXPECT_EQ(before - crew.battle.field.status.teamHp, 400);
    }
}

// The captain is the one here who can absorb souls. Strength leaves the soul alone. After the
// enemy's bind and the end of that bind he is free again, but the soul is gone: it did not wait
// for him.
TEST(PassiveSkills, SoulsThatNobodyCouldAbsorbAreLost) {
    Crew crew;
    crew.give(Whose::Captain, {effect(CaptainEffect::SoulAbsorption, {{"coefficient", "1"}})});
    crew.battle.memory.souls = 1;
    Outcome outcome;
    SkillEngine engine(crew.battle);
    const Texts texts{{"turn", "1"}, {"location", "all"}};
    engine.apply(*crew.captain, effect(EffectType::AttackUp, {{"turn", "1"}, {"coefficient", "2"}}),
                 outcome);
    EXPECT_EQ(crew.battle.memory.souls, 1);
    engine.apply(*crew.enemy, effect(EffectType::Bind, texts), outcome);
    engine.apply(*crew.captain, effect(EffectType::EndBind, texts), outcome);
    EXPECT_EQ(crew.captain->abnormalState.bindTurns, 0);
    EXPECT_EQ(crew.battle.memory.souls, 0);
}

// Both poisons are one immunity.
TEST(PassiveSkills, OvercomeTheImmunityToEachPoison) {
    Crew crew;
    crew.give(Whose::Captain, {effect(CaptainEffect::CancelImmunity, {{"badstates", "[14]"}})});
    crew.battle.field.status.state(StateKind::Immunity).turn = 3;
    for (const auto& [type, state] : {std::pair{EffectType::Poison, StateKind::EnemyPoison},
                                      {EffectType::MaxHpPoison, StateKind::MaxHpPoison}}) {
        EXPECT_EQ(stateOf(crew.battle, *crew.member, effect(type, {})), state);
    }
}

// Two states that are on the trigger list come in the same turn, yet the cut loses one turn, from
// 5 to 4. Setting them doesn't shorten anything yet; that is left to answerEnemiesStates, and a
// second call in the turn takes nothing more.
TEST(PassiveSkills, AnswerTheEnemiesStatesOnceATurn) {
    Crew crew;
    crew.give(Whose::Member,
              {effect(MemberEffect::ShortenEnemyState, {{"trigger_abnormal_types", "[25,22]"},
                                                        {"target_abnormal_types", "[25]"},
                                                        {"value", "1"}})});
    const AbnormalState& cut = crew.battle.field.status.state(StateKind::EnemyDamageCut);
    const SkillEffect lasting = effect(EffectType::None, {{"turn", "5"}, {"coefficient", "0.5"}});
    Outcome outcome;
    for (const StateKind kind : {StateKind::EnemyDamageCut, StateKind::EnemyEvasion}) {
        setState(crew.battle, *crew.enemy, lasting, kind, outcome);
    }
    EXPECT_EQ(cut.left(), 5);
    for (int i = 0; i < 2; ++i) {
        answerEnemiesStates(crew.battle, outcome);
        EXPECT_EQ(cut.left(), 4);
    }
}

// The slot is there before the captain gets his skill. refreshBonuses turns Power into Speed, and
// an Acted entry names the captain, so that it can be seen who did it.
TEST(PassiveSkills, ConvertSlotsThatAreThereAlready) {
    Crew crew;
    crew.member->status.chanceSlot = Slot::Power;
    crew.member->status.hasChanceSlot = true;
    crew.give(Whose::Captain,
              {effect(CaptainEffect::AutoSlotConvert, {{"from", "[1]"}, {"to", "[3]"}})});
    Outcome outcome;
    refreshBonuses(crew.battle, outcome);
    EXPECT_EQ(crew.member->status.chanceSlot, Slot::Speed);
    EXPECT_TRUE(std::ranges::any_of(outcome.entries, [&crew](const Outcome::Entry& entry) {
        const auto* const acted = std::get_if<Acted>(&entry);
        return acted && acted->actor == crew.captain;
    }));
}

// The coefficient is kept as a factor that starts from 1. The first 0.5 gives 1.5; the second
// would give 2.0 but is cut at 1 + 0.8 = 1.8. While there is room, nothing comes into force. The
// third finds the store full and becomes a state, which a countdown of turns doesn't end.
TEST(PassiveSkills, KeepBackWhatStrengthensLastTapsUntilTheLastWave) {
    Crew crew;
    // With two waves the battle is not yet in its last one, and so there is a reason to keep the
    // strength back.
    crew.battle.quest.waves.resize(2);
    crew.give(Whose::Captain, {effect(CaptainEffect::StoreLastTap, {{"max_coefficient", "0.8"}})});
    const SkillEffect strength = effect(EffectType::LastTapEnhance, {{"coefficient", "0.5"}});
    const AbnormalState& state = crew.battle.field.status.state(StateKind::StoredLastTap);
    Outcome outcome;
    SkillEngine engine(crew.battle);
    for (const double kept : {1.5, 1.8}) {
        engine.apply(*crew.member, strength, outcome);
        EXPECT_DOUBLE_EQ(crew.captain->leaderSkill.storedLastTapEnhanceCoefficient, kept);
        EXPECT_FALSE(state.isInForce());
    }
    engine.apply(*crew.member, strength, outcome);
    EXPECT_TRUE(state.isInForce()) << "once there is no more room";
    countDownStates(crew.battle, outcome);
    EXPECT_TRUE(state.isInForce()) << "until a last tap has used it";
}

// A supporter goes from Armed to shown, works for one turn and is Ended. nextSupported names the
// member he supports and not him. Once endSupport has run he is no longer called, but his 100
// count in the blow until the enemies' turn is over.
TEST(Supporters, ShowThemselvesThenActForTheirTerm) {
    Crew crew;
    crew.give(Whose::Supporter, {effect(SupporterEffect::BaseAttack, {{"value", "100"}})},
              {condition(1, {{"less_than", "0.5"}})});
    PassiveSkillState& skill = crew.supporter->supportSkill;
    skill.supportState = SupportState::Armed;
    skill.supportTerm = SupportTerm::Turn;
    EXPECT_EQ(nextSupported(crew.battle), nullptr);
    crew.battle.field.status.conditionHp = 1;
    ASSERT_EQ(nextSupported(crew.battle), crew.member.get());
    Outcome outcome;
    endSupport(crew.battle, *crew.member, outcome);
    EXPECT_EQ(nextSupported(crew.battle), nullptr);
    crew.battle.field.status.conditionHp = 1;
    EXPECT_EQ(crew.blow(), 1100);
    endEnemyTurn(crew.battle, outcome);
    EXPECT_EQ(skill.supportState, SupportState::Ended);
}

// By default a bad tap such as Early breaks the state and a perfect one doesn't; a tap_timing of 3
// lets the perfect one do it.
TEST(Supporters, BreakWhatProtectsEnemiesByBadTapsUnlessTheySayOtherwise) {
    const struct {
        Texts texts;
        Timing timing;
        bool breaks;
        StateKind state = StateKind::EnemyEvasion;
    } cases[]{
        {{}, Timing::Early, true},
        {{}, Timing::Perfect, false},
        {{{"tap_timing", "3"}}, Timing::Perfect, true},
        // The one that stands for it suffices.
        {{{"badstates", "[23]"}}, Timing::Early, true, StateKind::SecondAilmentDamageUp},
    };
    for (const auto& each : cases) {
        Crew crew;
        Texts texts = each.texts;
        // emplace adds the type only where the case names none, so the last case keeps its own
        // "[23]".
        texts.emplace("badstates", "[22]");
        crew.give(Whose::Supporter, {effect(SupporterEffect::BreakBarrier, texts)});
        putInForce(crew.battle, each.state, 3);
        Outcome outcome;
        supportStrike(crew.battle, *crew.member, *crew.enemy, each.timing, outcome);
        EXPECT_EQ(crew.battle.field.status.isInForce(each.state), !each.breaks);
    }
}

// Both conditions must hold together: the skill's type and the low health. Type 8 is refused at
// full health and accepted at 1, and type 9 is refused even then. Asking is not using, so nobody
// is called at the end.
TEST(Supporters, TellWhetherASkillWouldCallThem) {
    Crew crew;
    crew.give(
        Whose::Supporter, {effect(SupporterEffect::BaseAttack, {{"value", "100"}})},
        {condition(12, {{"trigger_skill_type", "[8]"}}), condition(1, {{"less_than", "0.5"}})});
    crew.supporter->supportSkill.supportState = SupportState::Armed;
    const auto would = [&crew](int type) {
        return wouldSupport(crew.battle, *crew.member, {effect(type, {})});
    };
    EXPECT_FALSE(would(8));
    crew.battle.field.status.conditionHp = 1;
    EXPECT_TRUE(would(8));
    EXPECT_FALSE(would(9));
    // Nothing has been used yet.
    EXPECT_EQ(nextSupported(crew.battle), nullptr);
}

// Quests may bring any type with any words, or none.
TEST(PassiveSkills, BearEveryTypeWithAndWithoutWords) {
    const Texts full{{"coefficient", "1.2"},
                     {"value", "10"},
                     {"turn", "1"},
                     {"count", "2"},
                     {"rates", "[1]"},
                     {"values", "[1]"},
                     {"from", "[1]"},
                     {"to", "[2]"},
                     {"slots", "[1]"},
                     {"badstates", "[14]"},
                     {"wave_count", "1"},
                     {"tap_timing", "3"},
                     {"rate", "1"},
                     {"skill_type", "8"},
                     {"effect_type", "8"},
                     {"value_range", "[1]"},
                     {"use_count", "1"},
                     {"max_coefficient", "2"},
                     {"condition_type", "1"},
                     {"invoker_leader", "1"},
                     {"effects", R"([{"type":8,"coefficient":1.5,"turn":2}])"}};
    constexpr std::pair<Whose, int> kLastTypes[]{{Whose::Captain, 112},
                                                 {Whose::Member, 29},
                                                 {Whose::Potential, 23},
                                                 {Whose::Supporter, 10},
                                                 {Whose::Ship, 112}};
    for (const auto& [whose, lastType] : kLastTypes) {
        for (int type = 0; type <= lastType + 1; ++type) {
            for (const Texts& texts : {Texts{}, full}) {
                Crew crew;
                // The remainder keeps condition types between 0 and 40, so they come round again
                // as effect types go on. Effect and condition share the same texts.
                crew.give(whose, {effect(type, texts)}, {condition(type % 41, texts)});
                Outcome outcome;
                // From here to leaveWave the calls follow a round in its order, so that skills
                // which wait for an earlier step get their occasion.
                beginTurn(crew.battle, outcome);
                EXPECT_GE(crew.blow(), 0);
                EXPECT_GE(crew.blow(true), 0);
                crew.battle.taps.attackCount = 1;
                answerTap(crew.battle, crew.captain.get(), crew.member.get(), Timing::Perfect,
                          outcome);
                answerAttack(crew.battle, *crew.member, crew.enemy.get(), outcome);
                bookSkill(crew.battle, *crew.member, SkillKind::Skill, outcome);
                // Goes through the triggers by number, whether or not the skill answers them; an
                // answer that finds nothing to do must be harmless.
                for (int trigger = 0; trigger < 80; ++trigger) {
                    answer(crew.battle, {static_cast<CaptainTrigger>(trigger)}, outcome);
                }
                endTurn(crew.battle, outcome);
                endEnemyTurn(crew.battle, outcome);
                leaveWave(crew.battle, outcome);
                EXPECT_GE(crew.battle.field.status.teamHp, 0);
            }
        }
    }
}

#ifdef __SANITIZE_ADDRESS__
// Their texts were read when the battle began.
TEST(PassiveSkills, AllocateNothingDuringABlow) {
    EXPECT_GT(countAllocations([] { Crew().blow(); }), 0);
    const Texts texts{{"coefficient", "1.2"}, {"value", "10"},       {"rates", "[1,2,3]"},
                      {"values", "[1,2]"},    {"badstates", "[14]"}, {"trademarks", "[0,1]"}};
    constexpr std::pair<Whose, int> kLastTypes[]{
        {Whose::Captain, 112}, {Whose::Member, 29}, {Whose::Potential, 23}, {Whose::Supporter, 10}};
    for (const auto& [whose, lastType] : kLastTypes) {
        for (int type = 1; type <= lastType; ++type) {
            Crew crew;
            // A share of health is at most 1 here, so the condition "less than 2" holds and the
            // effect isn't skipped for want of it.
            crew.give(whose, {effect(type, texts)}, {condition(1, {{"less_than", "2"}})});
            Outcome outcome;
            // Room is made beforehand, or the growing list of entries would be counted as an
            // allocation of the blow.
            outcome.entries.reserve(100);
            // Calls dealtBy directly, in both directions, because blow would make a new Outcome
            // inside the part that is counted.
            const auto strike = [&] {
                dealtBy(crew.battle, {*crew.member, *crew.enemy, crew.tap}, outcome);
                dealtBy(crew.battle, {*crew.enemy, *crew.member, crew.tap}, outcome);
            };
            EXPECT_EQ(countAllocations(strike), 0) << static_cast<int>(whose) << " " << type;
        }
    }
}
#endif
