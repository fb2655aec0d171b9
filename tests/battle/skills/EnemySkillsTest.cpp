/*
 * Lets the enemy of a small crew use skills and checks what reaches the party, what its passives
 * keep off, and what happens to the enemies themselves. Most tests build a new crew, give the
 * captain or a member a passive effect where one is needed, send an effect through the skill
 * engine and then read the field's status or the actors. The tests about helpers first put a
 * record into the quest's list, because a call looks its helper up there by id. Others follow a
 * skill into the money, the trace of the latest skill and the exceed skills that wait for a state.
 */
#include "battle/data/ConditionTypes.h"
#include "battle/passives/CaptainValues.h"
#include "battle/rules/Kills.h"
#include "battle/rules/NewState.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/SkillEngine.h"
#include "battle/special/ExceedSkills.h"
#include "tests/battle/InForce.h"
#include "tests/battle/passives/Crew.h"

#include <gtest/gtest.h>

// What enemies do, and what the party has against it.
namespace Quest {
namespace {

using enum Whose;

// The effect is only borrowed as a span of one. A temporary passed by a test is fine, as it lives
// until the call has returned. No conditions are given, and the outcome is dropped, so tests read
// the crew afterwards.
void use(Crew& crew, const SkillEffect& effect) {
    Outcome outcome;
    SkillEngine(crew.battle).use(*crew.enemy, {.effects = std::span(&effect, 1)}, outcome);
}

// Captains let an enemy take only what does the party nothing but harm.
TEST(EnemySkills, AreKeptFromStatesThatHelpTheParty) {
    // One helpful state in the list saves the whole list: Poison alone is cancelled, but together
    // with AttackUp both stay.
    const struct {
        std::vector<StateKind> states;
        bool areKept;
    } cases[]{
        {{StateKind::DefenseDown}, true}, {{StateKind::CountedEvasion}, true},
        {{StateKind::CountDown}, true},   {{StateKind::AttackUp, StateKind::Poison}, true},
        {{StateKind::Poison}, false},
    };
    for (const auto& each : cases) {
        Crew crew;
        crew.give(Captain, {effect(CaptainEffect::KeepStates, {{"limit", "1"}})});
        std::string list;
        for (const StateKind kind : each.states) {
            putInForce(crew.battle, kind, 3);
            // The numbers of the states are joined by commas, as the argument is a list in text
            // form. The same text names the case if it fails.
            list += (list.empty() ? "" : ",") + std::to_string(static_cast<int>(kind));
        }
        use(crew, effect(EffectType::CancelListed, {{"badstates", "[" + list + "]"}}));
        for (const StateKind kind : each.states) {
            EXPECT_EQ(crew.battle.field.status.isInForce(kind), each.areKept) << list;
        }
    }
}

// One of the party stands at the place of an enemy who has fallen.
TEST(EnemySkills, StrengthenOnlyWhoIsOnTheirSide) {
    const Crew crew;
    for (const auto& [place, isOwn] : {std::pair{"[1,1]", true}, {"[1,2]", false}}) {
        // The place [1,1] is that of the enemy who uses the skill, so he finds himself. At [1,2]
        // somebody stands, but from the other side, and that mustn't count as a target.
        const SkillEffect strength = effect(
            EffectType::AttackUp, {{"turn", "3"}, {"coefficient", "2"}, {"positions", place}});
        EXPECT_EQ(findsTarget(crew.battle, *crew.enemy, strength), isOwn) << place;
    }
}

TEST(EnemySkills, DrawNobodyByATauntThatWasShakenOff) {
    for (const bool isShakenOff : {false, true}) {
        Crew crew;
        if (isShakenOff) {
            // Nine turns off a taunt of two leave nothing, so the state must not begin.
            crew.give(Captain, {effect(CaptainEffect::ShortenState,
                                       {{"target_abnormal_types", "[66]"}, {"turn", "9"}})});
        }
        use(crew, effect(EffectType::Taunt, {{"turn", "2"}}));
        EXPECT_EQ(crew.battle.field.status.isInForce(StateKind::Taunt), !isShakenOff);
        // Here -1 means that no target is locked. The lock has to go along with the state, or the
        // party would stay bound to an enemy without any taunt that could run out.
        EXPECT_EQ(crew.battle.field.status.lockSelectTarget, isShakenOff ? -1 : 11);
    }
}

// Nothing would ever bring him back.
TEST(EnemySkills, ExchangeNoCaptainWhoShakesThatOffAtOnce) {
    for (const bool isShakenOff : {false, true}) {
        Crew crew;
        if (isShakenOff) {
            // One turn less one is none, so the exchange must not happen at all and the captain
            // stays leader. Without this effect he loses that role.
            crew.give(Captain, {effect(CaptainEffect::ShortenState,
                                       {{"target_abnormal_types", "[77]"}, {"turn", "1"}})});
        }
        use(crew, effect(EffectType::ExchangeCaptain, {{"turn", "1"}, {"positions", "[1,2]"}}));
        EXPECT_EQ(crew.captain->parameter.isLeader, isShakenOff);
    }
}

// Theirs goes by their health. Who falls keeps what he had at last.
TEST(EnemySkills, ChangeTheirAttributeToAnotherOne) {
    // Several seeds are tried because the new attribute is drawn. Were 2 still among the choices,
    // an even draw would pass all eight rounds only once in 256.
    for (int seed = 0; seed < 8; ++seed) {
        Crew crew;
        crew.battle.random = BattleRandom(seed);
        crew.enemy->parameter.attribute = Attribute::Power;
        // Attribute 2 belongs to the lower half of his health. At health 0 it is in force instead
        // of his own Power, so it is 2 that the draw from [2,3] has to leave out.
        crew.enemy->parameter.staminaTrademarks = {{3, 0.5, 1}, {2, 0, 0.5}};
        crew.enemy->setHealth(0);
        EXPECT_EQ(crew.enemy->attributeInForce(), static_cast<Attribute>(2));
        use(crew, effect(EffectType::AttributeChange, {{"to_trademarks", "[2,3]"}}));
        EXPECT_EQ(crew.enemy->attributeInForce(), static_cast<Attribute>(3));
    }
}

// Helpers feel what changes the enemies' attribute, unless it is for others.
TEST(EnemySkills, CallHelpersWhoAreAsTheOthers) {
    for (const int meant : {1, 2}) {
        Crew crew;
        CharacterRecord helper;
        helper.userCharacterId = 77;
        helper.health = 500;
        // The helper comes with attribute 1. A change meant for 1 turns him to 5, Intellect, while
        // one meant for 2 leaves him at Power.
        helper.attribute = 1;
        crew.battle.quest.enemyHelpers.characters = {helper};
        Outcome outcome;
        // This effect comes from a member of the party, so it can't go through use(), which acts
        // for the enemy. It has to be in force before the helper is called, as the test is about
        // who arrives later.
        SkillEngine(crew.battle)
            .apply(*crew.member,
                   effect(EffectType::EnemyAttributeChange,
                          {{"turn", "3"},
                           {"alt_trademark", "5"},
                           {"trademarks", "[" + std::to_string(meant) + "]"}}),
                   outcome);
        ASSERT_TRUE(crew.battle.field.status.isInForce(StateKind::EnemyAttributeChange));
        use(crew, effect(EffectType::CallHelp, {{"help_id", "[77]"}, {"positions", "[2,1]"}}));
        const Actor* const called = crew.battle.field.enemies.at(1);
        ASSERT_TRUE(called);
        EXPECT_EQ(called->attributeInForce(), meant == 1 ? Attribute::Intellect : Attribute::Power);
    }
}

// Whoever has fallen elsewhere is still asked for: what he took, and stories about his end.
TEST(EnemySkills, CallHelpersToPlacesOfTheirOwn) {
    // At the place of the fallen enemy the helper takes over slot 1, whether or not something was
    // dropped. At a place of his own he gets slot 2, because the fallen one keeps his.
    const struct {
        const char* place;
        const char* way;
        int slot;
        int turns;
        bool hasCarried = false;
    } cases[]{{"[1,2]", "", 1, 3},
              {"[1,2]", "", 1, 3, true},
              {"[2,2]", "", 2, 3},
              {"[2,2]", "run", 2, 0}};
    for (const auto& each : cases) {
        Crew crew;
        const auto fallen = fighter(Team::Enemies, 1);
        fallen->status.actionState = ActionState::Dead;
        // It was booked as he fell.
        fallen->drop.kind = each.hasCarried ? DropKind::Money : DropKind::None;
        fallen->status.deathProcessed = true;
        crew.battle.field.enemies.set(1, fallen);
        CharacterRecord helper;
        helper.userCharacterId = 77;
        helper.health = 500;
        // The helper starts with these 3 turns before his attack, but with 0 if he comes in by
        // "run".
        helper.ai.attackInterval = 3;
        crew.battle.quest.enemyHelpers.characters = {helper};
        const SkillEffect call =
            effect(EffectType::CallHelp,
                   {{"help_id", "[77]"}, {"positions", each.place}, {"in_type", each.way}});
        use(crew, call);
        const Actor* const called = crew.battle.field.enemies.at(each.slot);
        ASSERT_TRUE(called && called->isStanding()) << each.place;
        EXPECT_EQ(called->enemyAI.attackTurns, each.turns) << each.way;
        // Once the helper stands, the same call finds no free place, so it can't be used again.
        EXPECT_FALSE(findsTarget(crew.battle, *crew.enemy, call)) << "he stands there";
    }
}

// What comes after the helper goes by what held before the skill, and the partner is told of all.
TEST(EnemySkills, GoOnWhereAHelperBeginsWithOneOfHisOwn) {
    Crew crew;
    CharacterRecord helper;
    helper.userCharacterId = 77;
    helper.health = 500;
    helper.initialAbility.isEmpty = false;
    // The helper's ability puts a state in force in the middle of the enemy's skill, between its
    // second and third effect.
    helper.initialAbility.effects = {
        effect(EffectType::DefenseUp, {{"turn", "3"}, {"coefficient", "2"}})};
    crew.battle.quest.enemyHelpers.characters = {helper};
    const std::vector effects{
        effect(EffectType::Poison, {{"turn", "3"}, {"value", "10"}}),
        effect(EffectType::CallHelp, {{"help_id", "[77]"}, {"positions", "[2,1]"}}),
        effect(EffectType::Blind, {{"turn", "3"}})};
    // Conditions belong to effects by index, and the first two ask for nothing. The third wants
    // less than one state: that was true before the skill, but not after DefenseUp, so Blind shows
    // which moment counts.
    const std::vector conditions{SkillCondition(), SkillCondition(),
                                 condition(static_cast<int>(SkillConditionType::StateCount),
                                           {{"is_ally", "1"}, {"value_less_than", "1"}})};
    Outcome outcome;
    SkillEngine(crew.battle)
        .use(*crew.enemy, {.conditions = conditions, .effects = effects}, outcome);

    const TeamStatus& status = crew.battle.field.status;
    EXPECT_TRUE(status.isInForce(StateKind::Poison) && status.isInForce(StateKind::DefenseUp));
    EXPECT_TRUE(status.isInForce(StateKind::Blind));
    // The trace lists the helper's DefenseUp among the begun states, in the order of events, but
    // only the skill's own three effects as acted. His ability neither replaces the trace nor adds
    // its effect to it.
    const SkillTrace& left = crew.battle.memory.latestSkill;
    EXPECT_EQ(left.begunStates,
              (std::vector{StateKind::Poison, StateKind::DefenseUp, StateKind::Blind}));
    std::vector<int> acted;
    std::ranges::transform(left.actedEffects, std::back_inserter(acted), &SkillEffect::type);
    EXPECT_EQ(acted, (std::vector{effects[0].type, effects[1].type, effects[2].type}));
}

// He was poisoned, and his last act calls somebody before he is gone.
TEST(EnemySkills, PayForWhomAHelperReplaces) {
    Crew crew;
    // He is dying but still in slot 0, so the helper called to [1,1] takes his place before his
    // spoils were taken.
    crew.enemy->status.actionState = ActionState::Dying;
    crew.enemy->money = 7;
    CharacterRecord helper;
    helper.userCharacterId = 77;
    helper.health = 500;
    crew.battle.quest.enemyHelpers.characters = {helper};
    use(crew, effect(EffectType::CallHelp, {{"help_id", "[77]"}, {"positions", "[1,1]"}}));
    ASSERT_NE(crew.battle.field.enemies.at(0), crew.enemy.get());
    EXPECT_EQ(crew.battle.progress.money, 7);
    Outcome outcome;
    // The 7 was paid when he was replaced. Asking again must not make it 14. The crew still holds
    // him, though his slot now has somebody else.
    takeSpoils(crew.battle, *crew.enemy, outcome);
    EXPECT_EQ(crew.battle.progress.money, 7);
}

// Some exceed skills wait for what enemies do to the party, also if it is resisted.
TEST(EnemySkills, AwakenWhoWaitsForThem) {
    // The awaited state isn't always named like the effect: Bind is waited for as Delay.
    const struct {
        EffectType type;
        StateKind awaited;
    } cases[]{
        {EffectType::Paralyse, StateKind::Paralysis},
        {EffectType::Faint, StateKind::Faint},
        {EffectType::Bind, StateKind::Delay},
        {EffectType::Poison, StateKind::Poison},
    };
    for (const auto& each : cases) {
        // Each effect is tried with the state it brings and with Blind, which it doesn't bring, so
        // that a skill that awakens at just anything would fail.
        for (const StateKind used : {each.awaited, StateKind::Blind}) {
            Crew crew;
            // The member's resistance covers Bind and Faint, so for these two the attempt alone
            // has to count.
            crew.give(Member, {effect(MemberEffect::Bind, {}), effect(MemberEffect::Faint, {})});
            crew.captain->usesExceedAttributeSkill = true;
            crew.captain->exceedAttributeSkill.exceedSkillStatus = ExceedStatus::Wait;
            crew.captain->exceedAttributeSkill.conditions = {condition(
                7, {{"abnormal_types", "[" + std::to_string(static_cast<int>(used)) + "]"}})};
            use(crew,
                effect(each.type, {{"turn", "3"}, {"location", "all"}, {"coefficient", "1"}}));
            EXPECT_EQ(isExceedReady(crew.battle, *crew.captain), used == each.awaited)
                << static_cast<int>(each.type);
        }
    }
}

// Who asks for none of some states waits for another one.
TEST(EnemySkills, AwakenNobodyWhoWaitsForAnyOtherStateBeforeThereIsOne) {
    Crew crew;
    crew.captain->usesExceedAttributeSkill = true;
    crew.captain->exceedAttributeSkill.exceedSkillStatus = ExceedStatus::Wait;
    // No state at all also means none of kind 1, yet that isn't enough. Poison is another state,
    // and only with it does the count of 0 between min 0 and max 0 hold.
    crew.captain->exceedAttributeSkill.conditions = {
        condition(7, {{"abnormal_types", "[1]"}, {"min", "0"}, {"max", "0"}})};
    EXPECT_FALSE(isExceedReady(crew.battle, *crew.captain));
    use(crew, effect(EffectType::Poison, {{"turn", "3"}, {"value", "10"}}));
    EXPECT_TRUE(isExceedReady(crew.battle, *crew.captain));
}

}  // namespace
}  // namespace Quest
