/*
 * Checks what passive effects of captains, friends, members and supporters do once something has
 * happened in a battle: a tap, a blow, a new state, a fall of health or the end of a turn. Most
 * tests build a fresh Crew, hand out passives with give, bring the occasion about and then call
 * the matching answer function or the SkillEngine. Results are read from the battle itself, such
 * as health, states in force, slots and turn counters, while an Outcome collects entries along the
 * way. Order matters throughout: passives are given before the occasion, and the occasion is
 * recorded before it is answered. Many tests are tables whose cases share one body, with a new
 * Crew per case so that nothing carries over.
 */
#include <gtest/gtest.h>

#include <set>

#include "battle/passives/AttacksEnd.h"
#include "battle/passives/CaptainAnswers.h"
#include "battle/passives/CaptainBlows.h"
#include "battle/passives/EffectChanges.h"
#include "battle/passives/HealthAnswers.h"
#include "battle/passives/PassiveMoments.h"
#include "battle/passives/TapAnswers.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Health.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/NewState.h"
#include "battle/rules/SkillUses.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"
#include "battle/rules/Turns.h"
#include "battle/skills/Answers.h"
#include "battle/skills/SkillEngine.h"
#include "tests/battle/InForce.h"
#include "tests/battle/passives/Crew.h"

// What captains and members do because of something that has happened.
namespace Quest {
namespace {

using enum Whose;

// One effect that takes 500 health from a single target. Tests compare health before and after, so
// a change of this amount has to be carried over to the numbers they expect, such as 999,500.
constexpr const char* kBlow = R"([{"type":2,"value":500,"location":"single"}])";

// Counts the entries that hold the given alternative and also pass the test. Callers have to name
// the type, as in count<Came>, because a lambda gives the compiler nothing from which to deduce
// Entry through std::function.
template <class Entry>
int count(const Outcome& outcome, const std::function<bool(const Entry&)>& isMeant) {
    return static_cast<int>(
        std::ranges::count_if(outcome.entries, [&isMeant](const Outcome::Entry& entry) {
            // Null for an entry of another kind, which the && below relies on so that isMeant is
            // not called without a value.
            const auto* const found = std::get_if<Entry>(&entry);
            return found && isMeant(*found);
        }));
}

// Nobody has aimed when an effect comes without a skill.
TEST(Answers, StrikeTheMarkedEnemy) {
    // The occasion is a plain function pointer, so the lambdas in the table can't capture
    // anything. Whatever they need has to come through the crew and the outcome.
    struct Case {
        const char* name;
        Whose whose;
        SkillEffect effect;
        void (*happen)(Crew& crew, Outcome& outcome);
    };
    // The trigger is a template argument and not a parameter because the returned lambda must stay
    // free of captures to turn into the function pointer in Case.
    const auto answerTo = []<CaptainTrigger TRIGGER>() {
        return [](Crew& crew, Outcome& outcome) { answer(crew.battle, {TRIGGER}, outcome); };
    };
    // The same blow is reached by eight different roads. The first effect carries its value and
    // location itself, most others carry a list of effects, and the last case gives an empty
    // passive because its blow comes from a state put off earlier. The health case names no bounds
    // for its band, and the party's health as it starts counts as inside.
    const Case cases[]{
        {"after the attacks", Captain,
         effect(CaptainEffect::AfterAttackEffect,
                {{"skill_type", "2"}, {"value", "500"}, {"location", "single"}}),
         [](Crew& crew, Outcome& outcome) {
             strikeBySkills(crew.battle, CaptainTrigger::AfterAttack, outcome);
         }},
        {"as a wave opens", Captain,
         effect(CaptainEffect::AutoActivateInWave, {{"wave_count", "1"}, {"effects", kBlow}}),
         answerTo.operator()<CaptainTrigger::AutoActivateInWave>()},
        {"to a tapped slot", Captain,
         effect(CaptainEffect::GotSlotEffect, {{"slots", "[1]"}, {"effects", kBlow}}),
         [](Crew& crew, Outcome& outcome) {
             answerTap(crew.battle, crew.member.get(), nullptr, Timing::None, outcome);
         }},
        {"of a member to a tapped slot", Member,
         effect(MemberEffect::GotSlotEffect, {{"slots", "[1]"}, {"effects", kBlow}}),
         [](Crew& crew, Outcome& outcome) {
             answerTap(crew.battle, crew.member.get(), nullptr, Timing::None, outcome);
         }},
        {"to a skill", Captain, effect(CaptainEffect::MemberUsedSkill, {{"effects", kBlow}}),
         [](Crew& crew, Outcome& outcome) {
             // The use is booked first, so that by the time the trigger is answered there is a
             // used skill to speak of.
             bookSkill(crew.battle, *crew.member, SkillKind::Skill, outcome);
             answer(crew.battle, {CaptainTrigger::MemberUsedSkill}, outcome);
         }},
        {"to the party's health", Captain, effect(CaptainEffect::InHpBand, {{"effects", kBlow}}),
         answerTo.operator()<CaptainTrigger::InHpBand>()},
        {"to a state", Captain,
         effect(CaptainEffect::OnState, {{"abnormal_types", "[1]"}, {"effects", kBlow}}),
         [](Crew& crew, Outcome& outcome) {
             // Sets the very state that the passive lists, type 1, before asking for answers to
             // it. Without this step the trigger would find no new state.
             setState(crew.battle, *crew.member,
                      effect(EffectType::AttackUp, {{"turn", "2"}, {"coefficient", "2"}}), outcome);
             answer(crew.battle, {CaptainTrigger::OnState}, outcome);
         }},
        {"that was put off", Member, effect(MemberEffect::None, {}),
         [](Crew& crew, Outcome& outcome) {
             // Put off by one turn, so a single countdown makes it due and applyLaterEffects then
             // carries it out. With a specified_turn of 2 the one countdown below would not be
             // enough.
             putOffForTurns(crew.battle, *crew.member,
                            effect(EffectType::SpecifiedTurnBuff,
                                   {{"specified_turn", "1"}, {"effects", kBlow}}),
                            outcome);
             countDownStates(crew.battle, outcome);
             applyLaterEffects(crew.battle, outcome);
         }},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        Crew crew;
        // A second enemy beside the one the crew comes with. The player's mark lies on this one
        // while the allies aim at the other, so a blow that followed the wrong aim would show up
        // in the health of crew.enemy.
        const engine::Ref<Actor> marked = fighter(Team::Enemies, 1);
        marked->parameter.health = marked->parameter.maxHealth = 1'000'000;
        crew.battle.field.enemies.set(1, marked);
        crew.battle.taps.targetActor = marked.get();
        // Fits the slots listed as [1] in the two tap cases; another slot would leave those
        // passives silent.
        crew.member->status.chanceSlot = Slot::Power;
        // An attack on another one may go on.
        for (Actor* const ally : {crew.captain.get(), crew.member.get()}) {
            ally->target = crew.enemy.get();
        }
        crew.give(each.whose, {each.effect});
        Outcome outcome;
        each.happen(crew, outcome);
        // 1,000,000 less a single blow of 500. A blow dealt twice would leave 999,000.
        EXPECT_EQ(marked->parameter.health, 999'500);
        EXPECT_EQ(crew.enemy->parameter.health, crew.enemy->parameter.maxHealth);
        // The mark is borrowed for the answer alone: the member's own aim must come out as it went
        // in, or an attack still under way would switch to another enemy.
        EXPECT_EQ(crew.member->target.get(), crew.enemy.get());
        // Exactly one entry for the marked enemy, so the blow is reported once and not repeated
        // for each ally or each trigger.
        EXPECT_EQ(
            count<Came>(outcome, [&](const Came& came) { return came.target.get() == marked; }), 1);
    }
}

// Its own aim is only chosen when it acts.
TEST(Answers, OfAnEnemyFindTheParty) {
    Crew crew;
    Outcome outcome;
    // The party starts with 20,000 health in common, and 500 of it goes. The enemy has no target
    // before or after, so the effect has to find the party without choosing one for him.
    EXPECT_TRUE(applyEffects(
        crew.battle, *crew.enemy,
        {effect(EffectType::FixedDamage, {{"value", "500"}, {"location", "single"}})}, outcome));
    EXPECT_EQ(crew.battle.field.status.teamHp, 19'500);
    EXPECT_EQ(crew.enemy->target.get(), nullptr);
}

// Only a fall of the share is an occasion, also when the most health has risen.
TEST(Answers, WaitForTheNextFallOfTheHealth) {
    Crew crew;
    // Met at half of the health or less. The steps below cross that line in both directions:
    // 20,000 falls to 11,000, still above half, then to 9,000, which is below.
    crew.give(Captain, {effect(CaptainEffect::SpecificCondition,
                               {{"condition_type", "4"}, {"rate", "0.5"}})});
    TeamStatus& party = crew.battle.field.status;
    // Starts the remembered maximum at the present one, so that the first check doesn't see a
    // change of the maximum that never took place.
    party.totalMaxHpBefore = party.totalMaxHp;
    // A reference and not a copy, so that the checks below see what healthChanged writes into the
    // captain's state.
    const PassiveSkillState& skill = crew.captain->leaderSkill;
    Outcome outcome;
    // Runs one step and tells whether it alone was an occasion. The count is set back to zero
    // first, since otherwise an earlier success would make each later step look like one.
    const auto isOccasion = [&](const auto& happen) {
        crew.captain->leaderSkill.satisfySpecificConditionCountFlag = 0;
        happen();
        healthChanged(crew.battle);
        return skill.satisfySpecificConditionCountFlag > 0;
    };
    // The amount is captured by value because the inner lambda runs after hurtBy has returned; a
    // reference to the parameter would dangle by then.
    const auto hurtBy = [&](int64_t amount) {
        return [&, amount] {
            hurt(crew.battle, {.attacker = crew.enemy, .target = crew.member, .amount = amount},
                 outcome);
        };
    };
    EXPECT_FALSE(isOccasion(hurtBy(9'000)));
    EXPECT_TRUE(isOccasion(hurtBy(2'000)));
    EXPECT_TRUE(skill.stockValueConditionSatisfied) << "the player is called to look at him";
    EXPECT_FALSE(isOccasion([] {})) << "nothing has fallen since";
    // Health goes up by hand, and the check is run once at that level without an occasion. The
    // last step leaves the health at 15,000 but doubles the maximum to 40,000: the share drops to
    // 37.5 percent, which counts as a fall although nobody was hurt.
    party.teamHp = 15'000;
    EXPECT_FALSE(isOccasion([] {}));
    EXPECT_TRUE(isOccasion([&] { party.totalMaxHp = 40'000; }));
}

// What heals the party takes it out of the band at once.
TEST(Answers, ComeEachTimeTheHealthFallsIntoTheirBand) {
    Crew crew;
    crew.give(Captain,
              {effect(CaptainEffect::InHpBand, {{"less_than_or_equal_to", "0.5"},
                                                {"effects", R"([{"type":5,"value":500}])"}})});
    // Just above half of 20,000. The first hit leaves 9,800, which is in the band, and healing 500
    // gives 10,300. The second leaves 9,700 and ends at 10,200. Were the captain to answer just
    // once, the second round would stop at 9,700.
    crew.battle.field.status.teamHp = 10'400;
    Outcome outcome;
    for (const int64_t left : {10'300, 10'200}) {
        hurt(crew.battle, {.attacker = crew.enemy, .target = crew.member, .amount = 600}, outcome);
        answerHealth(crew.battle, HealthCheck::AfterSkill, outcome);
        EXPECT_EQ(crew.battle.field.status.teamHp, left);
    }
}

// Versus skills and their kin are what they are.
TEST(Answers, ChangeOnlyOrdinarySkills) {
    // Two kinds of captain effect go through the same table and must agree on which skills they
    // change.
    for (const int type : {75, 93}) {
        // The first pair spells out its type, and the braces after it take theirs from it. The
        // same form is used in the other loops over pairs.
        for (const auto& [kind, isChanged] : {std::pair{SkillKind::Skill, true},
                                              {SkillKind::Versus, false},
                                              {SkillKind::LastTap, false},
                                              {SkillKind::Initial, false}}) {
            Crew crew;
            crew.give(
                Captain,
                {effect(type, {{"replace_target_types", "[8]"},
                               {"replace_effect", R"([{"type":10,"coefficient":2,"turn":3}])"}})});
            // The engine gets a span over this one effect, which owns nothing, so the local has to
            // live until use has returned. It raises attack, which is the type 8 that the captain
            // replaces with type 10, better healing.
            const SkillEffect strength =
                effect(EffectType::AttackUp, {{"coefficient", "2"}, {"turn", "3"}});
            Outcome outcome;
            SkillEngine(crew.battle)
                .use(*crew.member, {.kind = kind, .effects = std::span(&strength, 1)}, outcome);
            const TeamStatus& party = crew.battle.field.status;
            // Both states are checked because a change must take the old effect away as well as
            // bring the new one. With either check alone, a skill that gave both would pass.
            EXPECT_EQ(party.isInForce(StateKind::HealingUp), isChanged);
            EXPECT_EQ(party.isInForce(StateKind::AttackUp), !isChanged);
        }
    }
}

// What the player has picked is as good as all else that the skill gives.
TEST(Answers, LengthenWhatThePlayerPicks) {
    Crew crew;
    // Adds a turn to type 1, the raised attack that is offered below for 2 turns. The final 3
    // shows that the extension reaches states that come by way of a choice.
    crew.give(Captain, {effect(CaptainEffect::ExtendState,
                               {{"target_abnormal_types", "[1]"}, {"turn", "1"}})});
    const SkillEffect choosing = effect(
        EffectType::ChooseBuffs,
        {{"select_limit", "1"}, {"abnormal_effects", R"([{"type":8,"coefficient":2,"turn":2}])"}});
    Outcome outcome;
    SkillEngine(crew.battle).use(*crew.member, {.effects = std::span(&choosing, 1)}, outcome);
    // Using the skill gives no state yet. It leaves a Choice among the entries, and the state
    // comes once pickStates is told what was picked.
    const auto choice = std::ranges::find_if(outcome.entries, [](const Outcome::Entry& entry) {
        return std::holds_alternative<Choice>(entry);
    });
    // Stops the test here if nothing was asked, since the iterator is dereferenced right after.
    ASSERT_NE(choice, outcome.entries.end());
    // A copy, because pickStates is handed the same outcome and may add to the entries while it
    // still reads the choice.
    const Choice asked = std::get<Choice>(*choice);
    // Picks by position among the offers, so 0 is the first and here the sole one. That stays
    // within the select_limit of 1.
    pickStates(crew.battle, asked, offersOf(crew.battle, asked), {0}, outcome);
    EXPECT_EQ(crew.battle.field.status.state(StateKind::AttackUp).left(), 3);
}

// The captain's extra turn depends on the kind of skill: 2 turns become 3 for the first four kinds
// and stay 2 for the other four. A new kind needs a row here to settle on which side it belongs.
TEST(Answers, LengthenWhatComesWhileASkillPlays) {
    for (const auto& [kind, turns] : {std::pair{SkillKind::Skill, 3},
                                      {SkillKind::Ship, 3},
                                      {SkillKind::Change, 3},
                                      {SkillKind::CoopAction, 3},
                                      {SkillKind::Exceed, 2},
                                      {SkillKind::LastTap, 2},
                                      {SkillKind::Rush, 2},
                                      {SkillKind::SuperCooperation, 2}}) {
        Crew crew;
        crew.give(Captain, {effect(CaptainEffect::ExtendState,
                                   {{"target_abnormal_types", "[1]"}, {"turn", "1"}})});
        const SkillEffect strength =
            effect(EffectType::AttackUp, {{"coefficient", "2"}, {"turn", "2"}});
        Outcome outcome;
        SkillEngine(crew.battle)
            .use(*crew.member, {.kind = kind, .effects = std::span(&strength, 1)}, outcome);
        // The kind is printed as a number because a scoped enum has no stream output of its own.
        EXPECT_EQ(crew.battle.field.status.state(StateKind::AttackUp).left(), turns)
            << static_cast<int>(kind);
    }
}

// Other captains change it at once.
TEST(Answers, ToAStateGoByItsStrengthAsItWasGiven) {
    // Stands for the captain who alters the state between its being given and its being answered.
    // In the first case 1.75 misses the bound of 2 and no later raise makes up for it. In the
    // second, 9 turns are taken off a poison of 2 turns, so it is over, yet its 2,000 still meets
    // the bound of 2,000.
    const SkillEffect raises = effect(CaptainEffect::StrengthenState,
                                      {{"target_abnormal_types", "[1]"}, {"coefficient", "0.5"}});
    const SkillEffect ends =
        effect(CaptainEffect::ShortenState, {{"target_abnormal_types", "[5]"}, {"turn", "9"}});
    const struct {
        const char* name;
        SkillEffect change;
        Team by;
        SkillEffect given;
        // The name of the parameter differs between the cases: one bound looks at the coefficient,
        // the other at the value.
        const char* bound;
        const char* least;
        bool isAnswered;
    } cases[]{
        {"too weak before it was raised", raises, Team::Allies,
         effect(EffectType::AttackUp, {{"turn", "2"}, {"coefficient", "1.75"}}),
         "greater_than_or_equal_to", "2", false},
        {"strong enough before it was ended", ends, Team::Enemies,
         effect(EffectType::Poison, {{"turn", "2"}, {"value", "2000"}}),
         "value_greater_than_or_equal_to", "2000", true},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        Crew crew;
        // The friend changes the state and the captain answers it. Two owners keep the change
        // apart from the answer under test.
        crew.give(Friend, {each.change});
        crew.give(Captain, {effect(CaptainEffect::OnState,
                                   {{"abnormal_types", "[1,5]"},
                                    {each.bound, each.least},
                                    {"effects", R"([{"type":10,"coefficient":2,"turn":2}])"}})});
        Outcome outcome;
        SkillEngine(crew.battle)
            .use(each.by == Team::Allies ? *crew.member : *crew.enemy,
                 {.effects = std::span(&each.given, 1)}, outcome);
        answer(crew.battle, {CaptainTrigger::OnState}, outcome);
        // Better healing is the sign of an answer because neither case gives it in any other way.
        EXPECT_EQ(crew.battle.field.status.isInForce(StateKind::HealingUp), each.isAnswered);
    }
}

TEST(Answers, FillGaugesWhenThePartyIsHurt) {
    // Both the kind of damage and its source count. Skill damage stands here twice, filling the
    // gauge when it comes from an enemy and not when it comes from an ally. Having no attacker
    // doesn't settle it either: damage over time and after attacks fills, damage of the map
    // doesn't.
    const struct {
        DamageKind kind;
        Team by;
        bool fills;
    } cases[]{
        {DamageKind::Attack, Team::Enemies, true},   {DamageKind::Skill, Team::Enemies, true},
        {DamageKind::OverTime, Team::None, true},    {DamageKind::Map, Team::None, false},
        {DamageKind::Exempt, Team::Enemies, false},  {DamageKind::Skill, Team::Allies, false},
        {DamageKind::AfterAttack, Team::None, true},
    };
    for (const auto& each : cases) {
        Crew crew;
        crew.give(Captain, {effect(CaptainEffect::SuperChangeByDamage, {{"count", "3"}})});
        // Marks the member as one who has a gauge to be filled.
        crew.member->hasSuperChangeSkill = true;
        Outcome outcome;
        // What the party does to the enemies fills nothing.
        hurt(crew.battle, {.attacker = crew.member, .target = crew.enemy, .amount = 10}, outcome);
        // Team::None becomes a null attacker, which is how damage without an author is handed to
        // hurt.
        Actor* const attacker = each.by == Team::Enemies  ? crew.enemy.get()
                                : each.by == Team::Allies ? crew.member.get()
                                                          : nullptr;
        hurt(crew.battle,
             {.attacker = attacker, .target = crew.member, .amount = 10, .kind = each.kind},
             outcome);
        // The gauge is read once the next turn has begun, not straight after the damage. A filling
        // case ends at 3, the count of the captain's effect, so the earlier blow against the enemy
        // has added nothing.
        beginTurn(crew.battle, outcome);
        EXPECT_EQ(crew.member->superChangeSkill.superChangeGauge, each.fills ? 3 : 0)
            << static_cast<int>(each.kind);
    }
}

// An answer takes up room that the next one lacks, and members go by what captains have made of the
// slot.
TEST(Answers, ToATappedSlotFindItAsItIsThen) {
    using K = StateKind;
    // Four answers to a slot: two to a Power slot, giving attack or healing, one that turns Power
    // into Speed, and one that waits for Speed. The last can fire only if the turning has already
    // happened, which makes the order visible.
    const Texts strength{{"slots", "[1]"}, {"effects", R"([{"type":8,"coefficient":2,"turn":2}])"}};
    const Texts healing{{"slots", "[1]"}, {"effects", R"([{"type":10,"coefficient":2,"turn":2}])"}};
    const Texts toSpeed{{"slots", "[1]"}, {"effects", R"([{"type":17,"to":"[3]"}])"}};
    const Texts ofSpeed{{"slots", "[3]"}, {"effects", R"([{"type":8,"coefficient":2,"turn":2}])"}};
    const auto inOrder = [](Crew&, Actor&) {};
    // Leaves room for a single good state, so that a second answer finds the party full.
    const auto fill = [](Crew& crew, Actor&) {
        putInForce(crew.battle, K::BuffLimit, 3).value = 1;
    };
    // Room is looked at before an owner's answer and not before each of his effects. With room for
    // one, captain and member together bring one state, but a member who gives two brings both. In
    // the turning cases the answer for Power must stay out, since the slot is Speed by the time
    // its owner is asked.
    const struct {
        const char* name;
        std::vector<SkillEffect> captains;
        std::vector<SkillEffect> members;
        std::function<void(Crew&, Actor&)> prepare;
        bool strengthens;
        bool heals;
        // Has a default so that the cases without a friend can leave it out.
        std::vector<SkillEffect> friends = {};
    } cases[]{
        {"both",
         {effect(CaptainEffect::GotSlotEffect, strength)},
         {effect(MemberEffect::GotSlotEffect, healing)},
         inOrder,
         true,
         true},
        {"the slot is out of order",
         {effect(CaptainEffect::GotSlotEffect, strength)},
         {effect(MemberEffect::GotSlotEffect, healing)},
         [](Crew&, Actor& tapped) { tapped.abnormalState.slotDisabledTurns = 1; },
         false,
         false},
        {"there is room for one of them",
         {effect(CaptainEffect::GotSlotEffect, strength)},
         {effect(MemberEffect::GotSlotEffect, healing)},
         fill,
         true,
         false},
        {"there is room for the only one, who gives two",
         {},
         {effect(MemberEffect::GotSlotEffect, strength),
          effect(MemberEffect::GotSlotEffect, healing)},
         fill,
         true,
         true},
        {"the captain has turned it",
         {effect(CaptainEffect::GotSlotEffect, toSpeed)},
         {effect(MemberEffect::GotSlotEffect, ofSpeed),
          effect(MemberEffect::GotSlotEffect, healing)},
         inOrder,
         true,
         false},
        {"one captain has turned it before the other",
         {effect(CaptainEffect::GotSlotEffect, toSpeed)},
         {},
         inOrder,
         true,
         false,
         {effect(CaptainEffect::GotSlotEffect, ofSpeed),
          effect(CaptainEffect::GotSlotEffect, healing)}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        Crew crew;
        // A third ally is tapped, who owns none of the passives, so the answers come from others
        // than the one whose slot it is.
        const engine::Ref<Actor> tapped = fighter(Team::Allies, 2);
        crew.battle.field.allies.set(2, tapped);
        tapped->status.hasChanceSlot = true;
        tapped->status.chanceSlot = Slot::Power;
        crew.give(Captain, each.captains);
        crew.give(Member, each.members);
        if (!each.friends.empty()) {
            crew.give(Friend, each.friends);
        }
        // Runs after the passives are given and right before the tap, because a case may disable
        // the tapped slot or fill the party here.
        each.prepare(crew, *tapped);
        Outcome outcome;
        answerTap(crew.battle, tapped.get(), nullptr, Timing::None, outcome);
        const TeamStatus& party = crew.battle.field.status;
        EXPECT_EQ(party.isInForce(K::AttackUp), each.strengthens);
        EXPECT_EQ(party.isInForce(K::HealingUp), each.heals);
    }
}

// One captain fills the party up with good states, so the next one has no room.
TEST(Answers, GoByTheRoomThatTheOneBeforeHasLeft) {
    // The same limit of one good state is put to four different answer functions. Each of them has
    // to look at the room again before the friend's turn, or both states would come.
    const struct {
        const char* name;
        CaptainEffect type;
        void (*happen)(Battle& battle, Outcome& outcome);
    } cases[]{
        {"to the party's health", CaptainEffect::InHpBand,
         [](Battle& battle, Outcome& outcome) {
             answerHealth(battle, HealthCheck::AfterSkill, outcome);
         }},
        {"to the enemies' attacks", CaptainEffect::AfterEnemyAttack,
         [](Battle& battle, Outcome& outcome) {
             // Written into the battle's memory by hand, in place of letting enemies attack.
             battle.memory.strikers = {1, 1};
             answerEnemiesAttacks(battle, outcome);
         }},
        {"to a critical attack", CaptainEffect::CriticalAttack,
         [](Battle& battle, Outcome& outcome) {
             // The flag is set directly, so the case needs no blow and no luck.
             Actor& striker = *battle.field.allies.at(1);
             striker.status.struckCritically = true;
             answerCritical(battle, striker, outcome);
         }},
        {"after the party's attacks", CaptainEffect::AfterAttackEffect,
         [](Battle& battle, Outcome& outcome) {
             strikeBySkills(battle, CaptainTrigger::AfterAttack, outcome);
         }},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        Crew crew;
        putInForce(crew.battle, StateKind::BuffLimit, 3).value = 1;
        // The captain brings raised attack and the friend better healing, so the states in force
        // tell who was let through. The type stands under several names because the four effects
        // don't read the same parameters, and one set of texts has to serve them all.
        for (const auto& [whose, type] : {std::pair{Captain, "8"}, std::pair{Friend, "10"}}) {
            // The type comes last in this text so that it can be appended and the list closed
            // behind it.
            const std::string listed = R"([{"coefficient":2,"turn":2,"type":)";
            crew.give(whose, {effect(each.type, {{"effect_type", type},
                                                 {"skill_type", type},
                                                 {"coefficient", "2"},
                                                 {"turn", "2"},
                                                 {"effects", listed + type + "}]"}})});
        }
        Outcome outcome;
        each.happen(crew.battle, outcome);
        const TeamStatus& party = crew.battle.field.status;
        EXPECT_TRUE(party.isInForce(StateKind::AttackUp));
        EXPECT_FALSE(party.isInForce(StateKind::HealingUp));
    }
}

// The first effect that reaches the attacker decides whether anything happens; then each ends what
// it names.
TEST(Answers, EndAllThatProtectsTheStruckEnemy) {
    // Makes no demand on the timing of the tap, unlike the next one, which wants a tap_timing of
    // 3. The order in which the two are given therefore decides the cases with an early tap.
    const SkillEffect evasion =
        effect(CaptainEffect::ShortenStateByBarrier, {{"badstates", "[22]"}});
    const SkillEffect cut =
        effect(CaptainEffect::ShortenStateByBarrier, {{"badstates", "[25]"}, {"tap_timing", "3"}});
    // With an early tap and evasion first, the first effect applies: evasion ends, and the cut
    // stays because its own timing was missed. With the cut first, the first effect fails and even
    // evasion stays. In the last case the first effect names a state nobody has and its condition
    // doesn't hold, yet the cut behind it still ends.
    const struct {
        const char* name;
        std::vector<SkillEffect> effects;
        Timing timing;
        bool passesBarriers;
        bool keepsEvasion;
        bool keepsCut;
        std::vector<SkillCondition> conditions = {};
    } cases[]{
        {"both", {evasion, cut}, Timing::Perfect, true, false, false},
        {"by somebody whom barriers hold", {evasion, cut}, Timing::Perfect, false, true, true},
        {"the second was timed badly", {evasion, cut}, Timing::Early, true, false, true},
        {"so was the first", {cut, evasion}, Timing::Early, true, true, true},
        {"the first for a state that isn't there, and not in force",
         {effect(CaptainEffect::ShortenStateByBarrier, {{"badstates", "[24]"}}), cut},
         Timing::Perfect,
         true,
         true,
         false,
         {condition(1, {{"less_than", "0.5"}}), condition(0, {})}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        Crew crew;
        crew.give(Captain, each.effects, each.conditions);
        // Without this ability the barriers hold the attacker, and the captain's effects end
        // nothing however good the timing is.
        if (each.passesBarriers) {
            crew.give(Potential, {effect(PotentialEffect::BarrierPenetration, {})});
        }
        putInForce(crew.battle, StateKind::EnemyEvasion, 3);
        putInForce(crew.battle, StateKind::EnemyDamageCut, 3);
        Outcome outcome;
        // The first argument is the one whose slot was tapped and the second the one who strikes.
        // Here just the strike is answered, while the slot tests pass the first and leave the
        // second null.
        answerTap(crew.battle, nullptr, crew.member.get(), each.timing, outcome);
        const TeamStatus& party = crew.battle.field.status;
        EXPECT_EQ(party.isInForce(StateKind::EnemyEvasion), each.keepsEvasion);
        EXPECT_EQ(party.isInForce(StateKind::EnemyDamageCut), each.keepsCut);
    }
}

// Each enemy keeps some of it for himself, and a skill would take it from all of them.
TEST(Answers, LeaveTheOthersWhatTheyKeepForThemselves) {
    // Captain and supporter have different numbers for the same behaviour, so both go through one
    // body.
    for (const auto& [whose, type] : {std::pair{Captain, 86}, {Supporter, 9}}) {
        Crew crew;
        crew.give(Potential, {effect(PotentialEffect::BarrierPenetration, {})});
        crew.give(whose, {effect(type, {{"badstates", "[44]"}, {"tap_timing", "6"}})});
        const engine::Ref<Actor> other = fighter(Team::Enemies, 1);
        crew.battle.field.enemies.set(1, other);
        // Guts are kept as turns on the enemy himself and not as a state of the party. That is why
        // the struck one can drop to 0 while his neighbour keeps all 3.
        crew.enemy->abnormalState.gutsTurns = other->abnormalState.gutsTurns = 3;
        Outcome outcome;
        answerTap(crew.battle, nullptr, crew.member.get(), Timing::Perfect, outcome);
        EXPECT_EQ(crew.enemy->abnormalState.gutsTurns, 0) << type;
        EXPECT_EQ(other->abnormalState.gutsTurns, 3) << type;
    }
}

// The draws move on with each fall, before the attacker is back.
TEST(Answers, ToACriticalAttackGoByTheAttackItself) {
    for (const bool isCritical : {true, false}) {
        Crew crew;
        crew.give(Captain, {effect(CaptainEffect::CriticalAttack, {{"effects", kBlow}})});
        crew.give(Potential, {effect(PotentialEffect::CriticalAttack,
                                     {{"coefficient", "0.5"}, {"rate", "0.5"}})});
        // The two draws are opposites: the attack takes the first, and the second is what would be
        // found after the draws have moved on. With 90 and then 10 the blow is critical, and with
        // 10 and then 90 it isn't. Judging too late would turn both results around.
        crew.battle.quest.persistRandoms = isCritical ? std::vector{90, 10} : std::vector{10, 90};
        crew.member->abnormalState.persistRandom = 0;
        crew.member->status.tapOrder = 0;
        crew.member->lastTapTiming = Timing::Perfect;
        crew.member->target = crew.enemy.get();
        // The blow that settles whether the attack was critical; what follows must not change that
        // verdict.
        crew.blow();
        Outcome outcome;
        // It strikes another one, too.
        const engine::Ref<Actor> other = fighter(Team::Enemies, 1);
        dealtBy(crew.battle, {.attacker = *crew.member, .target = *other, .tap = crew.tap},
                outcome);
        // Taken after both strikes, so the difference below is the captain's answer alone: 500 for
        // a critical attack and nothing otherwise.
        const int64_t health = crew.enemy->parameter.health;
        // A fall moves the draws on. It is placed before answerCritical so that an answer that
        // drew anew would get the wrong number.
        letSoulOut(crew.battle, *crew.enemy, outcome);
        answerCritical(crew.battle, *crew.member, outcome);
        EXPECT_EQ(crew.enemy->parameter.health, health - (isCritical ? 500 : 0));
    }
}

// With each strike of a rush the luck is another one.
TEST(Answers, CriticalStrikesOfARushAreDrawnOneByOne) {
    Crew crew;
    crew.give(Potential,
              {effect(PotentialEffect::CriticalAttack, {{"coefficient", "0.5"}, {"rate", "0.5"}})});
    // The first draw is critical and the second isn't, so the two strikes must differ in damage if
    // each has its own.
    crew.battle.quest.persistRandoms = {90, 10};
    crew.member->abnormalState.persistRandom = crew.member->status.tapOrder = 0;
    crew.member->lastTapTiming = Timing::Perfect;
    std::set<int64_t> blows;
    for (int strike = 1; strike <= 2; ++strike) {
        // Nothing but the number of the strike changes between the two blows, so the choice of the
        // draw has to depend on it.
        crew.battle.evaluators.rushRun.strikes = strike;
        blows.insert(crew.blow());
    }
    // A set drops equal values, so a size of 2 means that the two blows dealt different damage.
    EXPECT_EQ(blows.size(), 2U);
}

// After an attack on a weakness a captain turns bad slots into another one.
TEST(Answers, ToABlowOnAWeaknessTurnTheUsedSlot) {
    // The slot used is Power throughout. It counts as good for the member until a state makes it
    // bad, and the captain turns bad ones. In the last case a new Power slot has arrived since the
    // attack and must be left alone, although the used one was bad.
    const struct {
        const char* name;
        bool isMadeBad;
        bool hasNewSlot;
        const char* to;
        Slot left;
    } cases[]{
        {"a good one", false, false, "[5]", Slot::Blank},
        {"made a bad one by a state", true, false, "[5]", Slot::Intellect},
        {"into that of the captain", true, false, "[103]", Slot::Wa},
        {"another one has come since", true, true, "[5]", Slot::Power},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        Crew crew;
        crew.give(Captain, {effect(CaptainEffect::WeaknessSlotConvert,
                                   {{"used", "[102]"}, {"to", each.to}})});
        // The slot that [103] refers to: the third case expects the member to end up with this
        // one.
        crew.captain->status.chanceSlot = Slot::Wa;
        if (each.isMadeBad) {
            AbnormalState& state = putInForce(crew.battle, StateKind::SlotFavour, 3);
            // A negative value turns the favour round, making the listed slot, Power, a bad one
            // for the party.
            state.value = -1;
            state.slots = {1};
        }
        // These two attributes make the blow one on a weakness, without which the captain would
        // have no occasion.
        crew.member->parameter.attribute = Attribute::Power;
        crew.enemy->parameter.attribute = Attribute::Technical;
        CharacterStatus& own = crew.member->status;
        own.hasAttacked = true;
        own.hasChanceSlot = each.hasNewSlot;
        own.chanceSlot = each.hasNewSlot ? Slot::Power : Slot::Blank;
        // The slot has been spent by the attack, so the used one is found here and not in
        // chanceSlot, which is blank or already holds the next.
        own.previousChanceSlot = Slot::Power;
        Outcome outcome;
        answerAttack(crew.battle, *crew.member, crew.enemy.get(), outcome);
        EXPECT_EQ(own.chanceSlot, each.left);
    }
}

// What an enemy has from the start isn't answered, nor can he guard it.
TEST(Answers, ShortenWhatEnemiesGiveThemselves) {
    // Each state is given for 9 turns. The member takes off 2 and the end of the enemies' turn 1
    // more, which leaves 6. From the start the member doesn't answer, so just the one turn passes
    // and 8 are left. The cut sets ignore_obliterate, and it still ends at 6.
    const struct {
        const char* name;
        SkillEffect effect;
        StateKind state;
        bool isFromStart;
        int left;
    } cases[]{
        {"guts", effect(EffectType::Guts, {{"turn", "9"}}), StateKind::EnemyGuts, false, 6},
        {"a barrier", effect(EffectType::ComboBarrier, {{"turn", "9"}, {"count", "5"}}),
         StateKind::ComboBarrier, false, 6},
        {"a guarded cut",
         effect(EffectType::DamageCut,
                {{"turn", "9"}, {"coefficient", "0.5"}, {"ignore_obliterate", "1"}}),
         StateKind::EnemyDamageCut, false, 6},
        {"guts from the start", effect(EffectType::Guts, {{"turn", "9"}}), StateKind::EnemyGuts,
         true, 8},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        Crew crew;
        // Built as a list with one number and used both as the state that triggers the member and
        // the state he shortens, so other states can't interfere.
        const std::string states = "[" + std::to_string(static_cast<int>(each.state)) + "]";
        crew.give(Member,
                  {effect(MemberEffect::ShortenEnemyState, {{"trigger_abnormal_types", states},
                                                            {"target_abnormal_types", states},
                                                            {"value", "2"}})});
        Outcome outcome;
        SkillEngine engine(crew.battle);
        // Initial skills go in by their own entry point, which is what sets the last case apart.
        // The effect itself is the same as in the first.
        if (each.isFromStart) {
            crew.enemy->hasInitialSkill = true;
            crew.enemy->initialSkill.effects = {each.effect};
            engine.useInitialSkill(*crew.enemy, outcome);
        } else {
            engine.use(*crew.enemy, {.effects = std::span(&each.effect, 1)}, outcome);
        }
        endEnemyTurn(crew.battle, outcome);
        // Some states are counted on the enemy and others are kept with the party. A null counter
        // means the latter, and the turns are then read from the battle's status.
        const Counter* const own = counterOf(each.state);
        EXPECT_EQ(
            own ? turnsOf(*crew.enemy, *own) : crew.battle.field.status.state(each.state).left(),
            each.left);
    }
}

// Whoever resists for all does so for those behind him, too, although he is hindered himself.
TEST(Answers, ResistForAllBeforeAnybodyIsHindered) {
    // A hindrance of 3 turns meets a resistance of 2, so 1 turn is left for all three allies. The
    // last ally stands behind the one who resists: if the resistance lapsed as soon as its owner
    // was hindered, he would be left with 3.
    const struct {
        const char* name;
        Whose whose;
        SkillEffect resist;
        SkillEffect hindrance;
        // A pointer to the field, so that one loop can check the turns of either hindrance.
        int CharacterAbnormalState::*turns;
    } cases[]{
        {"a member", Member, effect(MemberEffect::Bind, {{"turn", "2"}}),
         effect(EffectType::Bind, {{"turn", "3"}, {"location", "all"}}),
         &CharacterAbnormalState::bindTurns},
        {"a captain", Captain,
         effect(CaptainEffect::ResistState, {{"resist_skill_types", "[1]"}, {"turn", "2"}}),
         effect(EffectType::LeaderSkillBind, {{"turn", "3"}, {"location", "all"}}),
         &CharacterAbnormalState::leaderSkillBindTurns},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        Crew crew;
        const engine::Ref<Actor> last = fighter(Team::Allies, 2);
        crew.battle.field.allies.set(2, last);
        crew.give(each.whose, {each.resist});
        Outcome outcome;
        SkillEngine(crew.battle).apply(*crew.enemy, each.hindrance, outcome);
        for (const Actor* const ally : {crew.captain.get(), crew.member.get(), last.get()}) {
            EXPECT_EQ(ally->abnormalState.*each.turns, 1) << ally->slotIndex;
        }
    }
}

// All have struck, so nobody holds any slot.
TEST(Answers, TurnBlankSlotsAsWell) {
    // Both slots are in the from list, so the outcome isn't a matter of which slots are named. A
    // blank one becomes an obstacle that the member then holds. Power without hasChanceSlot means
    // that he is still striking with it, and it must not change under his hands.
    for (const Slot old : {Slot::Blank, Slot::Power}) {
        Crew crew;
        CharacterStatus& own = crew.member->status;
        own.hasChanceSlot = false;
        own.chanceSlot = old;
        Outcome outcome;
        SkillEngine(crew.battle)
            .apply(*crew.enemy,
                   effect(EffectType::AutoSlotConvert,
                          {{"turn", "3"}, {"from", "[0,1]"}, {"to", "[97]"}}),
                   outcome);
        const bool isStriking = old != Slot::Blank;
        EXPECT_EQ(own.hasChanceSlot, !isStriking);
        EXPECT_EQ(own.chanceSlot, isStriking ? old : Slot::Obstacle);
    }
}

// A converting state works on slots already on the field at the moment it is given, whichever side
// gives it. The captain's Power turns into Intellect, while the member's Speed isn't in the from
// list and stays.
TEST(Answers, TurnTheSlotsThatAreThereWhenAStateDoes) {
    for (const Team by : {Team::Allies, Team::Enemies}) {
        for (const bool isBarred : {false, true}) {
            Crew crew;
            for (Actor* const ally : {crew.captain.get(), crew.member.get()}) {
                ally->status.chanceSlot = ally == crew.captain.get() ? Slot::Power : Slot::Speed;
                ally->status.hasChanceSlot = true;
            }
            if (isBarred) {
                // Protects Power from being turned. The captain's slot then stays as it is even
                // though the state lists it, and this holds against the party's own state as well
                // as an enemy's.
                putInForce(crew.battle, StateKind::KeptSlots, 3).slots = {1};
            }
            Outcome outcome;
            SkillEngine(crew.battle)
                .apply(by == Team::Allies ? *crew.member : *crew.enemy,
                       effect(EffectType::AutoSlotConvert,
                              {{"turn", "3"}, {"from", "[1]"}, {"to", "[5]"}}),
                       outcome);
            EXPECT_EQ(crew.captain->status.chanceSlot, isBarred ? Slot::Power : Slot::Intellect);
            EXPECT_EQ(crew.member->status.chanceSlot, Slot::Speed);
        }
    }
}

}  // namespace
}  // namespace Quest
