/*
 * Checks how passive skills of captain, friend, member, supporter and ship change the battle's
 * figures and states. Each test builds a fresh Crew, hands out skills with crew.give, calls a
 * battle rule directly and compares the result with a number worked out by hand. Pure calculations
 * stand in a table and are measured before and after the skills are given, so a case shows the
 * skill's own share. The later tests bring about an event such as a skill use, a hit or a new
 * state, then look at what it leaves in the battle's status or memory.
 */
#include <gtest/gtest.h>

#include <functional>

#include "battle/data/EffectTypes.h"
#include "battle/passives/AttacksEnd.h"
#include "battle/passives/CaptainAnswers.h"
#include "battle/passives/CaptainValues.h"
#include "battle/passives/PassiveMoments.h"
#include "battle/passives/SlotSkills.h"
#include "battle/passives/SupportSkills.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Health.h"
#include "battle/rules/NewState.h"
#include "battle/rules/SkillUses.h"
#include "battle/rules/SlotUses.h"
#include "battle/rules/Strength.h"
#include "battle/rules/TurnEndHarm.h"
#include "battle/rules/Turns.h"
#include "battle/skills/SkillEngine.h"
#include "tests/battle/InForce.h"
#include "tests/battle/passives/Crew.h"

namespace Quest {
namespace {

using enum Whose;

// The table of cases holds plain pointers of type int64_t (*)(Crew&). Crew's own method doesn't
// fit that type, and a default argument is lost through a pointer, so each measurement gets a free
// function of this shape.
int64_t blow(Crew& crew) {
    return crew.blow();
}
int64_t enemysBlow(Crew& crew) {
    return crew.blow(true);
}
int64_t health(Crew& crew) {
    return mostHealthOf(crew.battle, *crew.member);
}
// The sum over two allies shows whether a bonus counts once or once per head: with 200 each, a
// bonus of 70 gives 470 in the first case and 540 in the second.
int64_t recovery(Crew& crew) {
    return recoveryWithStates(crew.battle, *crew.captain) +
           recoveryWithStates(crew.battle, *crew.member);
}
// The slot comes back as its number so that it fits the common signature. The member's draw is
// Power, which is 1 as long as no captain converts it.
int64_t slotDrawn(Crew& crew) {
    Outcome outcome;
    return static_cast<int64_t>(
        convertedByCaptains(crew.battle, *crew.member, Slot::Power, outcome));
}

// The captain has fainted until he hears it.
int64_t bomb(Crew& crew) {
    TeamStatus& party = crew.battle.field.status;
    // Health is filled up again on every call. The second measurement therefore starts from 10'000
    // like the first, and what is missing afterwards is the harm of this one explosion.
    party.teamHp = party.totalMaxHp = 10'000;
    party.foldBombItems = {{1, BOMB}};
    crew.captain->abnormalState.fainted = true;
    Outcome outcome;
    explodeBombs(crew.battle, outcome);
    return party.totalMaxHp - party.teamHp;
}

// What a skill makes of a number that is worked out in passing.
TEST(SkillsInNumbers, ChangeWhatIsAsked) {
    // What one holder gets in a single crew.give. A case may list several of these for different
    // holders.
    struct Given {
        Whose whose;
        std::vector<SkillEffect> effects;
        // May be left out by skills without conditions. Where given, they stand in the same order
        // as the effects: in the bomb case the third condition doesn't hold, so the 0.9 is passed
        // over and the 0.6 before it decides, leaving 1000 * (1 - 0.6) = 400. Adding up or
        // multiplying the reductions would give another number.
        std::vector<SkillCondition> conditions = {};
    };
    const struct {
        const char* name;
        // Order matters here, among holders and among the effects of one holder. The supporter's
        // tenth is taken of the original 10'000: added first, (10'000 + 1'000) * 2 = 22'000; added
        // last, 10'000 * 2 + 1'000 = 21'000. Slots go from captain to friend, 1 to 2 to 3, but a
        // captain's second conversion doesn't pick up the result of his first.
        std::vector<Given> skills;
        int64_t (*of)(Crew&);
        // Measured after prepare but before any skill is given, so it already contains poison,
        // attributes or recovery set up by the case.
        int64_t before;
        int64_t after;
        // The empty default lets the loop call prepare for every case; calling a std::function
        // without a target would throw.
        std::function<void(Crew&)> prepare = [](Crew&) {};
    } cases[]{
        {"a captain against the ailing",
         {{Captain,
           {effect(CaptainEffect::AilmentDamageUp,
                   {{"coefficient", "2"}, {"badstates", "[14]"}})}}},
         blow,
         1000,
         2000,
         [](Crew& crew) { putInForce(crew.battle, StateKind::EnemyPoison, 3); }},
        {"who do not strike harder themselves",
         {{Captain,
           {effect(CaptainEffect::AilmentDamageUp,
                   {{"coefficient", "2"}, {"badstates", "[14]"}})}}},
         enemysBlow,
         1000,
         1000,
         [](Crew& crew) { putInForce(crew.battle, StateKind::EnemyPoison, 3); }},
        {"a member against an attribute, which he has himself",
         {{Member,
           {effect(MemberEffect::DamageByAttribute,
                   {{"coefficient", "1.5"}, {"target_attributes", "[1]"}})}}},
         enemysBlow,
         1000,
         1000},
        {"a supporter: first what is his own, then the factor",
         {{Supporter,
           {effect(SupporterEffect::OwnStaminaAdded, {{"coefficient", "0.1"}}),
            effect(SupporterEffect::BaseStamina, {{"coefficient", "2"}})}}},
         health,
         10'000,
         22'000},
        {"and the other way round",
         {{Supporter,
           {effect(SupporterEffect::BaseStamina, {{"coefficient", "2"}}),
            effect(SupporterEffect::OwnStaminaAdded, {{"coefficient", "0.1"}})}}},
         health,
         10'000,
         21'000},
        {"the ship adds to healing once",
         {{Ship, {effect(CaptainEffect::Healing, {{"value", "70"}})}}},
         recovery,
         400,
         470,
         [](Crew& crew) {
             for (const auto& ally : {crew.captain, crew.member}) {
                 ally->status.recovery = ally->status.baseRecovery = 200;
             }
         }},
        {"what one captain makes of a slot is the next one's",
         {{Captain, {effect(CaptainEffect::AutoSlotConvert, {{"from", "[1]"}, {"to", "[2]"}})}},
          {Friend, {effect(CaptainEffect::AutoSlotConvert, {{"from", "[2]"}, {"to", "[3]"}})}}},
         slotDrawn,
         1,
         3},
        {"but nothing of his own",
         {{Captain,
           {effect(CaptainEffect::AutoSlotConvert, {{"from", "[1]"}, {"to", "[2]"}}),
            effect(CaptainEffect::AutoSlotConvert, {{"from", "[2]"}, {"to", "[3]"}})}}},
         slotDrawn,
         1,
         2},
        {"the ship's influence beside captains whose own cancel each other",
         {{Captain, {effect(CaptainEffect::Influence, {{"coefficient", "0.5"}})}},
          {Friend, {effect(CaptainEffect::Influence, {{"coefficient", "2"}})}},
          {Ship, {effect(CaptainEffect::Influence, {{"coefficient", "2"}})}}},
         blow,
         2000,
         4000,
         [](Crew& crew) {
             // Power against Technical doubles the blow from 1000 to 2000 before any skill. The
             // captains' 0.5 and 2 make 1 together, and the ship's 2 comes on top: 4000. If the
             // ship merely competed with the captains for the strongest factor, their cancelling
             // out wouldn't show.
             crew.member->parameter.attribute = Attribute::Power;
             crew.enemy->parameter.attribute = Attribute::Technical;
         }},
        {"the last that acts decides about bombs",
         {{Captain,
           {effect(CaptainEffect::BombReduction, {{"coefficient", "0.3"}}),
            effect(CaptainEffect::BombReduction, {{"coefficient", "0.6"}}),
            effect(CaptainEffect::BombReduction, {{"coefficient", "0.9"}})},
           {condition(0, {}), condition(0, {}), condition(1, {{"less_than", "0.5"}})}}},
         bomb,
         1000,
         400},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        Crew crew;
        // Must come before the first measurement, or the difference would include the preparation
        // as well as the skills.
        each.prepare(crew);
        EXPECT_EQ(each.of(crew), each.before);
        // Both measurements use the same crew, so whatever a measuring function changes has to be
        // harmless to the next call or be set anew by it, as bomb does with the health.
        for (const auto& [whose, effects, conditions] : each.skills) {
            crew.give(whose, effects, conditions);
        }
        EXPECT_EQ(each.of(crew), each.after);
    }
}

// The second of four hits by a good slot against a weaker attribute, in a chain. Worked by hand:
// (1000 + 100 + 100) * 1.5 * 2 = 3600; a quarter of it and nine tenths are 4140; * 1.3 * 2 * 2 =
// 21527; less 600 of armour, and half as much again.
TEST(SkillsInNumbers, MakeABlowTogether) {
    Crew crew;
    crew.member->parameter.attribute = Attribute::Power;
    crew.member->status.chanceSlot = Slot::Power;
    crew.member->lastTapTiming = Timing::Perfect;
    crew.enemy->parameter.attribute = Attribute::Technical;
    crew.enemy->parameter.defense = 600;
    // As a float this is slightly less than 1.3. That is why 4140 * 1.3 * 2 * 2 comes to 21527
    // once the fraction is cut off, and not to 21528.
    crew.tap.chainValue = 1.3F;
    AbnormalState& strength = putInForce(crew.battle, StateKind::AttackUp, 3);
    strength.coefficient = 1.5;
    // One factor of 1.5 belongs to this skill and one to the state above. They enter at different
    // places, one before the armour and one after it: (21527 - 600) * 1.5 = 31390.5, cut to 31390.
    // With both before the armour the result would differ.
    crew.give(Member, {effect(MemberEffect::BaseAttack, {{"value", "100"}}),
                       effect(MemberEffect::DamageByAttribute,
                              {{"coefficient", "1.5"}, {"target_attributes", "[2]"}})});
    crew.give(Captain, {effect(CaptainEffect::Attack, {{"coefficient", "2"}, {"value", "100"}})});
    workOutSlotResults(crew.battle);
    Outcome outcome;
    // Hits count from zero, so 1 of 4 is the second. If the number is wrong, explainDamage adds
    // its account of the same hit to the failure message.
    const Hit hit{*crew.member, *crew.enemy, crew.tap, 1, 4};
    EXPECT_EQ(dealtBy(crew.battle, hit, outcome).damage, 31390) << explainDamage(crew.battle, hit);
}

// (200 + 30 + 20) * 2 * 1.5, half of which a state takes away.
TEST(SkillsInNumbers, MakeAHealingTogether) {
    Crew crew;
    crew.member->status.recovery = crew.member->status.baseRecovery = 200;
    putInForce(crew.battle, StateKind::HealingUp, 3).coefficient = 2;
    putInForce(crew.battle, StateKind::HealingDown, 3).coefficient = 0.5;
    crew.give(Member, {effect(MemberEffect::BaseHealing, {{"value", "30"}})});
    crew.give(Captain, {effect(CaptainEffect::Healing, {{"coefficient", "1.5"}, {"value", "20"}})});
    EXPECT_EQ(recoveryWithStates(crew.battle, *crew.member), 375);
}

// Whoever holds such a slot later has a good one.
TEST(SkillsInNumbers, SlotsSuitWhomTheSkillNames) {
    for (const Whose whose : {Captain, Member}) {
        const int type = whose == Captain ? 25 : 9;
        // The member has attribute 1. A skill naming it makes his slot good and doubles the blow
        // to 2000; one naming attribute 3 leaves it at 1000.
        for (const auto& [attribute, expected] : {std::pair{"[1]", 2000}, {"[3]", 1000}}) {
            Crew crew;
            crew.give(whose, {effect(type, {{"slots", "[5]"}, {"trademarks", attribute}})});
            Outcome outcome;
            refreshBonuses(crew.battle, outcome);
            // The slot is handed over only after the bonuses have been refreshed. Swapping these
            // steps would test a slot that was already there, not one that comes later.
            crew.member->status.chanceSlot = Slot::Intellect;
            EXPECT_EQ(crew.blow(), expected) << static_cast<int>(whose) << attribute;
        }
    }
}

// A skill of ten turns with three left, after others have been used or the battle has begun.
TEST(SkillsInNumbers, ChargeSkills) {
    const struct {
        const char* name;
        Whose whose;
        std::vector<SkillEffect> effects;
        void (*happens)(Crew& crew, Outcome& outcome);
        int left;
        // The shortenedTurns expected afterwards. No case sets it: even when two reductions of 3
        // meet 3 remaining turns, the surplus is not stored for the next charge.
        int kept = 0;
    } cases[]{
        {"by a captain's skill",
         Member,
         {effect(MemberEffect::SkillTurnsDownBySkill, {{"value", "2"}, {"invoker_leader", "1"}})},
         [](Crew& crew, Outcome& outcome) {
             // The skill asks for a leader as invoker, and this mark is set by hand because no
             // real skill use precedes the call. With it, 3 - 2 leaves 1 turn; the member in the
             // next case lacks it and nothing is taken off.
             crew.captain->parameter.wasCaptainAtSkill = true;
             chargeBySkill(crew.battle, *crew.captain, outcome);
         },
         1},
        {"not by a member's",
         Member,
         {effect(MemberEffect::SkillTurnsDownBySkill, {{"value", "2"}, {"invoker_leader", "1"}})},
         [](Crew& crew, Outcome& outcome) { chargeBySkill(crew.battle, *crew.member, outcome); },
         3},
        {"until it is full",
         Potential,
         {effect(PotentialEffect::SkillTurnsDown, {{"value", "3"}}),
          effect(PotentialEffect::SkillTurnsDown, {{"value", "3"}})},
         [](Crew& crew, Outcome& outcome) { beginWithBonuses(crew.battle, outcome); },
         0},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        Crew crew;
        crew.member->hasSkill = crew.captain->hasSkill = true;
        Skill& skill = crew.member->skill;
        skill.interval = 10;
        crew.give(each.whose, each.effects);
        // Set after the skills are given, so the count starts at 3 whatever giving them does to
        // it.
        skill.remainingTurns = 3;
        Outcome outcome;
        each.happens(crew, outcome);
        EXPECT_EQ(skill.remainingTurns, each.left);
        EXPECT_EQ(skill.shortenedTurns, each.kept);
    }
}

TEST(SkillsInNumbers, AfterTheAttacksNothingComesForAWonWave) {
    for (const bool isWon : {false, true}) {
        Crew crew;
        crew.give(
            Captain,
            {effect(CaptainEffect::AfterAttackEffect,
                    {{"skill_type", "8"}, {"coefficient", "2"}, {"turn", "2"}, {"rate", "1"}})});
        if (isWon) {
            // The enemy's health and the isWon flag passed below have to tell the same story.
            crew.enemy->setHealth(0);
        }
        Outcome outcome;
        endPartysAttacks(crew.battle, isWon, outcome);
        EXPECT_EQ(crew.battle.field.status.isInForce(StateKind::AttackUp), !isWon);
    }
}

TEST(SkillsInNumbers, OfTwoCaptainsWhoAnswerASkillOneActs) {
    Crew crew;
    // The answer's own effects travel as a JSON list inside a string parameter. The types differ,
    // 8 for AttackUp and 10 for HealingUp, so the resulting state tells which captain acted.
    const auto answersWith = [](int type) {
        return effect(CaptainEffect::OnSkillUse,
                      {{"effects", R"([{"type":)" + std::to_string(type) +
                                       R"(,"coefficient":1.5,"turn":2}])"}});
    };
    crew.give(Captain, {answersWith(8)});
    crew.give(Friend, {answersWith(10)});
    const TeamStatus& party = crew.battle.field.status;
    Outcome outcome;
    bookSkill(crew.battle, *crew.member, SkillKind::Skill, outcome);
    // Runs until nobody has an answer left. After a single call, the missing HealingUp could just
    // mean that the friend's turn hadn't come yet.
    while (answer(crew.battle, {CaptainTrigger::OnSkillUse}, outcome)) {
    }
    EXPECT_TRUE(party.isInForce(StateKind::AttackUp));
    EXPECT_FALSE(party.isInForce(StateKind::HealingUp));
}

TEST(SkillsInNumbers, CaptainsAnswerOnlyWhatTheyCould) {
    Crew crew;
    crew.give(Captain, {effect(CaptainEffect::OnState,
                               {{"abnormal_types", "[1]"},
                                {"effects", R"([{"type":10,"coefficient":1.5,"turn":9}])"}})});
    Outcome outcome;
    const SkillEffect strength =
        effect(EffectType::AttackUp, {{"turn", "5"}, {"force", "1"}, {"coefficient", "2"}});
    // The bound captain comes first. An answer still waiting from the free round could otherwise
    // make the bound one look answerable.
    for (const int bound : {3, 0}) {
        crew.captain->abnormalState.leaderSkillBindTurns = bound;
        setState(crew.battle, *crew.member, strength, outcome);
        // Freed before the question is asked, so a refusal can only come from his being bound when
        // the state was set. What he missed then is not made up for later.
        crew.captain->abnormalState.leaderSkillBindTurns = 0;
        EXPECT_EQ(mayAnswer(crew.battle, CaptainTrigger::OnState), bound == 0);
    }
}

// Attacks are answered, skills aren't.
TEST(SkillsInNumbers, CaptainsAnswerEnemiesWhoAttack) {
    for (const bool isSkill : {false, true}) {
        Crew crew;
        Outcome outcome;
        // No captain's skill is needed: the attacker is noted among the strikers by the harm
        // itself, provided it was an attack.
        hurt(crew.battle,
             {.attacker = crew.enemy, .target = crew.member, .amount = 9, .isSkill = isSkill},
             outcome);
        EXPECT_EQ(crew.battle.memory.strikers.empty(), isSkill);
    }
}

TEST(SkillsInNumbers, AStateInTheOldOnesPlaceIsNotLengthened) {
    Crew crew;
    crew.give(Captain, {effect(CaptainEffect::ExtendState,
                               {{"target_abnormal_types", "[1]"}, {"turn", "2"}})});
    // A reference taken before the state exists; it has to follow the live state through both
    // uses.
    const AbnormalState& state = crew.battle.field.status.state(StateKind::AttackUp);
    Outcome outcome;
    for (const char* const coefficient : {"1.5", "2"}) {
        const SkillEffect strength = effect(EffectType::AttackUp, {{"turn", "3"},
                                                                   {"coefficient", coefficient},
                                                                   {"overwriteable", "1"},
                                                                   {"overwrite", "1"}});
        SkillEngine(crew.battle).use(*crew.member, {.effects = std::span(&strength, 1)}, outcome);
        // The captain's 2 turns make 5 of the 3. The second, stronger state takes the first one's
        // place and still shows 5, not 5 + 2 = 7.
        EXPECT_EQ(state.left(), 5);
    }
}

// One captain lets the old state stay beside the new one; then nothing is replaced.
TEST(SkillsInNumbers, AStateBesideTheOldOneHasTurnsOfItsOwn) {
    Crew crew;
    crew.give(Captain,
              {effect(CaptainEffect::DoubleState, {{"badstates", "[1]"}, {"coefficient", "1.5"}})});
    Outcome outcome;
    // The turns differ so that the two states can be told apart: the older one, with 3, ends up in
    // the second place, and the newer one, with 4, stands in the first.
    for (const char* const turns : {"3", "4"}) {
        const SkillEffect strength =
            effect(EffectType::AttackUp,
                   {{"turn", turns}, {"coefficient", "1.5"}, {"overwriteable", "1"}});
        SkillEngine(crew.battle).use(*crew.member, {.effects = std::span(&strength, 1)}, outcome);
    }
    const TeamStatus& party = crew.battle.field.status;
    EXPECT_EQ(party.state(StateKind::SecondAttackUp).left(), 3);
    EXPECT_EQ(party.state(StateKind::AttackUp).left(), 4);
}

// A supporter who waited for an enemy's skill has forgotten it when his member is back.
TEST(SkillsInNumbers, WhoIsBlownAwayLosesWhatHisSupporterWaitedFor) {
    Crew crew;
    crew.give(Supporter, {effect(SupporterEffect::BaseAttack, {{"value", "100"}})});
    PassiveSkillState& skill = crew.supporter->supportSkill;
    // Armed by hand, after crew.give has filled the supporter's skill, so that no enemy has to use
    // a skill first.
    skill.supportState = SupportState::Armed;
    skill.supportTargetStateTaken = true;
    Outcome outcome;
    hinder(crew.battle, *crew.member, Counter::Blow, 2, outcome);
    EXPECT_FALSE(skill.supportTargetStateTaken);
}

}  // namespace
}  // namespace Quest
