/*
 * Checks how effects, states and conditions work out on a small battle of three allies and three
 * enemies, without taps or animation. A test sets fields of the battle by hand, passes effects to
 * the engine or calls a rule directly, and then reads health, counters or states. States of both
 * sides lie in the one team status, and what one call leaves there is seen by the next; tests that
 * go through several cases therefore often clear a state in between. Numbers are chosen so that a
 * wrong order or a wrong target gives a different result.
 */
#include "battle/skills/SkillEngine.h"

#include "battle/actors/BattleSave.h"
#include "battle/data/EffectTypes.h"
#include "battle/data/Packing.h"
#include "battle/rules/Counters.h"
#include "battle/rules/HitDamage.h"
#include "battle/rules/Kills.h"
#include "battle/rules/NewState.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/Turns.h"
#include "battle/skills/Answers.h"
#include "battle/skills/Conditions.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/PlayedSkill.h"
#include "battle/skills/Pressure.h"
#include "battle/skills/SkillNotes.h"
#include "battle/skills/StateConditions.h"
#include "battle/special/Fortress.h"
#include "tests/battle/InForce.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/TwoParties.h"

using namespace Quest;

namespace {

using Texts = Arguments::Texts;

// The first ally is the captain.
struct SkillEngineTest : TwoParties {
    // Attributes run from 1 to 3 by place while the type is the same for all six, so effects for
    // one attribute meet one fighter a side and effects for the type meet all of them.
    SkillEngineTest() {
        for (int i = 0; i < 3; ++i) {
            for (Actor* const actor : {&ally(i), &enemy(i)}) {
                actor->parameter.attribute = static_cast<Attribute>(1 + i);
                actor->parameter.characterType = CharacterType::Slash;
                actor->parameter.isLeader = i == 0;
                actor->hasSkill = true;
                // Half charged: a charge and a delay both have room to show.
                actor->skill.interval = 10;
                actor->skill.remainingTurns = 5;
            }
        }
        // With 2000 of 3000 the party stands at about 0.67. It can be healed and hurt, and
        // conditions on a half of its health have a clear answer.
        battle.field.status.totalMaxHp = 3000;
        battle.field.status.teamHp = battle.field.status.conditionHp = 2000;
        // Effects for a single target go to the target of their user, so the first two face each
        // other and the tests know who is struck.
        ally(0).target = &enemy(0);
        enemy(0).target = &ally(0);
    }

    int64_t partyHp() const { return battle.field.status.teamHp; }

    // Effects and conditions go to the engine in one call, as a skill's do. That matters where a
    // later effect builds on an earlier one, or where conditions belong to effects by their index.
    // What happens is added to the fixture's outcome, which isn't emptied here between calls.
    void use(Actor& user, std::vector<SkillEffect> effects,
             std::vector<SkillCondition> conditions = {}) {
        engine.use(user, {.conditions = conditions, .effects = effects}, outcome);
    }

    // Works on the fixture's own battle, so fields that a test sets by hand count for the next
    // use.
    SkillEngine engine{battle};
};

// No place at all means everybody. Of three enemies two stand in front and one behind, which is
// why front strikes two and back one.
TEST_F(SkillEngineTest, ReachesWhomTheEffectNames) {
    const struct {
        const char* location;
        int struck;
    } cases[] = {{"", 3}, {"single", 1}, {"front", 2}, {"back", 1}, {"random", 1}};
    for (const auto& each : cases) {
        for (int i = 0; i < 3; ++i) {
            // Every case starts from full health, so whoever has 900 was struck exactly once.
            enemy(i).setHealth(1000);
        }
        use(ally(0),
            {effect(EffectType::FixedDamage, {{"value", "100"}, {"location", each.location}})});
        EXPECT_EQ(battle.field.enemies.count(
                      [](const Actor& one) { return one.parameter.health == 900; }),
                  each.struck)
            << each.location;
    }
}

// Some know only one and all, some mean all whatever they say; a delay goes by the place.
TEST_F(SkillEngineTest, ReachesOneOrAllWhereNoPlaceCounts) {
    // Single and random come to one target for those effects that know one or all, and any other
    // place comes to all. The delay tells front from all, and the last three types touch three
    // whatever is written.
    const struct {
        EffectType type;
        const char* location;
        int touched;
    } cases[]{
        {EffectType::ForcedDelay, "random", 1},      {EffectType::ForcedDelay, "front", 2},
        {EffectType::ForcedParalysis, "front", 3},   {EffectType::ForcedParalysis, "single", 1},
        {EffectType::InstantDeathDamage, "back", 3}, {EffectType::InstantDeathDamage, "random", 3},
        {EffectType::BountyHead, "single", 3},       {EffectType::DelayedSkill, "single", 3},
    };
    for (const auto& each : cases) {
        // Wipes out the marks of the case before. The attack turns are set to 0 as well, so that
        // any delay shows as more than that.
        for (int i = 0; i < 3; ++i) {
            enemy(i).abnormalState = {};
            enemy(i).parameter.health = 1000;
            enemy(i).enemyAI.attackTurns = 0;
        }
        battle.field.status.state(StateKind::Delay) = {};
        // Random targets are drawn before the effect is applied and travel with it. A remaining
        // share of 1 lets enemies with full health be felled, too.
        use(ally(0), {withDrawnTargets(battle, ally(0),
                                       effect(each.type, {{"location", each.location},
                                                          {"turn", "3"},
                                                          {"remain_hp_percent", "1"}}))});
        // The effects leave different marks, so the turns of all of them are added up, and a fall
        // counts as well. Both sides are counted, as some effects may mark the user's own side.
        const auto isTouched = [](const Actor& actor) {
            return actor.abnormalState.enemyParalyzeTurns + actor.abnormalState.bountyHeadTurns +
                           actor.uniqueParameter.zemaZemaTurns + actor.enemyAI.attackTurns >
                       0 ||
                   actor.parameter.health == 0;
        };
        EXPECT_EQ(battle.field.enemies.count(isTouched) + battle.field.allies.count(isTouched),
                  each.touched)
            << static_cast<int>(each.type) << " " << each.location;
    }
}

TEST_F(SkillEngineTest, EffectsSeeWhatThoseBeforeThemDid) {
    // Half of it, and half of the rest.
    const SkillEffect half =
        effect(EffectType::PercentDamage, {{"coefficient", "0.5"}, {"location", "single"}});
    use(ally(0), {half, half});
    // 1000 to 500 to 250. Had both halves been taken from the health at the start, nothing would
    // be left.
    EXPECT_EQ(enemy(0).parameter.health, 250);

    const SkillEffect cost = effect(EffectType::HurtSelf, {{"remain_hp_percent", "0.5"}});
    use(ally(0), {cost, cost});
    // The price is taken from what is left each time: 2000 to 1000 to 500.
    EXPECT_EQ(partyHp(), 500);
    // A price that would fell the party isn't paid.
    use(ally(0), {effect(EffectType::HurtSelfByMaxHp, {{"reduce_hp_percent", "0.5"}})});
    // Half of the largest health would be 1500, but the party has just 500, so nothing is taken.
    EXPECT_EQ(partyHp(), 500);
}

TEST_F(SkillEngineTest, WhatWasStruckBeyondHealthCountsInBandsFromATrillionOn) {
    constexpr int64_t kBillion = 1'000'000'000;
    // Below 1000 billion everything counts, from there on a tenth: 1000 gives 100 and 10'000 gives
    // 1000. Beyond that it grows more slowly still: the next 10'000 add 500, and the 80'000 after
    // them add 2500. The total therefore drops sharply at the first border.
    const struct {
        int64_t overkill;
        int64_t damage;
    } cases[] = {{999 * kBillion, 999 * kBillion},
                 {1000 * kBillion, 100 * kBillion},
                 {10'000 * kBillion, 1000 * kBillion},
                 {20'000 * kBillion, 1500 * kBillion},
                 {100'000 * kBillion, 4000 * kBillion}};
    for (const auto& [overkill, damage] : cases) {
        // The enemy's health of 10'000 billion is more than the largest expected damage of 4000
        // billion, so his fall can't cut the result short. Without defense nothing is taken off it
        // either.
        enemy(0).parameter.maxHealth = enemy(0).parameter.health = 10'000 * kBillion;
        enemy(0).parameter.defense = 0;
        battle.field.status.lastTurnOverkill = overkill;
        // The limit in the effect lies far above all results, so the bands alone decide.
        use(ally(0), {effect(EffectType::OverkillDamage, {{"coefficient", "1"},
                                                          {"max_value", "999999999999999"},
                                                          {"location", "single"}})});
        EXPECT_EQ(enemy(0).parameter.maxHealth - enemy(0).parameter.health, damage) << overkill;
    }
}

TEST_F(SkillEngineTest, OnlyEffectsWhoseConditionsHoldAct) {
    SkillCondition low = condition(1, {{"less_than", "0.5"}});
    SkillCondition high = condition(1, {{"greater_than", "0.5"}});
    const SkillEffect blow =
        effect(EffectType::FixedDamage, {{"value", "100"}, {"location", "single"}});
    // Without an index the conditions go with the effects in order. At 0.67 the first one fails
    // and the second holds, so one of two equal blows lands; 800 would mean that both did.
    use(ally(0), {blow, blow}, {low, high});
    EXPECT_EQ(enemy(0).parameter.health, 900);

    // Several for one effect: one of them is enough, or all are needed.
    low.args.set("effect_index", "0");
    high.args.set("effect_index", "0");
    const std::vector conditions{low, high};
    // Both conditions now belong to the first effect, and as one of them fails, it doesn't act.
    EXPECT_FALSE(effectActs(battle, conditions, 0, nullptr));
    // Conditions that name another effect don't leave this one free to act.
    EXPECT_FALSE(effectActs(battle, conditions, 1, nullptr)) << "without one of its own";
    low.args.set("is_or_multiple_condition", "");
    // The flag on one of the two is enough. A new list is needed, since the earlier one holds
    // copies from before it was set.
    EXPECT_TRUE(effectActs(battle, std::vector{low, high}, 0, nullptr));
}

TEST_F(SkillEngineTest, ABlowUsesUpTheSlotsThatMakeItStronger) {
    for (int i = 0; i < 3; ++i) {
        // Two slots of the kind that the blow counts and one of another kind, which must be left
        // as it is.
        ally(i).status.chanceSlot = i < 2 ? Slot::Power : Slot::Speed;
        ally(i).status.hasChanceSlot = true;
    }
    // His slot is of the right kind but disabled. It neither counts nor is used up.
    ally(1).abnormalState.slotDisabledTurns = 1;
    use(ally(0), {effect(EffectType::SlotCountDamage,
                         {{"value", "100"}, {"from", "[1]"}, {"rates", "[2,3]"}})});
    // The amount isn't of interest here, just that the blow has landed; the next test reckons it.
    EXPECT_LT(enemy(0).parameter.health, 1000);
    EXPECT_EQ(ally(0).status.chanceSlot, Slot::Blank);
    EXPECT_EQ(ally(1).status.chanceSlot, Slot::Power) << "it had no part in it";
    EXPECT_EQ(ally(2).status.chanceSlot, Slot::Speed);
}

// Each holds the slot of his own attribute.
TEST_F(SkillEngineTest, ABlowCountsTheSlotsThatItUsesUp) {
    // The attributes 1 to 3 are the numbers of the matching slots as well, so the cast gives
    // everyone the slot that suits him.
    for (int i = 0; i < 3; ++i) {
        ally(i).status.chanceSlot = static_cast<Slot>(ally(i).parameter.attribute);
    }
    enemy(0).parameter.defense = 0;
    use(ally(0), {effect(EffectType::SlotCountDamage,
                         {{"value", "100"}, {"from", "[101]"}, {"rates", "[2,3,4]"}})});
    // Three slots match, so the third rate applies: 100 times 4 is 400, and 1000 - 400 = 600. If
    // the slots were used up before they were counted, the blow would be weaker.
    EXPECT_EQ(enemy(0).parameter.health, 600);
    EXPECT_TRUE(battle.field.allies.all(
        [](const Actor& ally) { return ally.status.chanceSlot == Slot::Blank; }));
}

TEST_F(SkillEngineTest, AnEffectThatComesWithoutASkillCountsTheSlotsOfNow) {
    const SkillEffect blow = effect(EffectType::SlotCountDamage,
                                    {{"value", "100"}, {"from", "[1]"}, {"rates", "[2,3]"}});
    // Measures one blow at a time, as health isn't restored between the two.
    const auto strike = [&] {
        const int64_t health = enemy(0).parameter.health;
        // Goes past use, so no skill has counted the slots beforehand and the effect must look at
        // them itself.
        engine.apply(ally(0), blow, outcome);
        return health - enemy(0).parameter.health;
    };
    const int64_t without = strike();
    ally(0).status.chanceSlot = Slot::Power;
    // With no matching slot the blow has its plain value, with one the first rate of 2 applies.
    // The difference is one more hundred.
    EXPECT_EQ(strike(), without + 100);
}

// The uses are counted from the first ally's conditions but asked for the second, so the count
// must be kept for the party and not for a single skill.
TEST_F(SkillEngineTest, LimitsWhatAllMayUseTogether) {
    const SkillCondition twice = condition(9, {{"value", "2"}});
    ally(0).skill.conditions = {twice};
    for (const bool isAllowed : {true, true, false}) {
        // Asked before the use is counted: with 0 and 1 uses behind it the condition holds, with 2
        // it doesn't.
        EXPECT_EQ(conditionHolds(battle, twice, &ally(1)), isAllowed);
        countLimitedUse(battle.field.status, ally(0).skill.conditions);
    }
    // The beginning of a turn clears the count.
    beginTurn(battle, outcome);
    EXPECT_TRUE(conditionHolds(battle, twice, &ally(1))) << "in the next turn";
}

TEST_F(SkillEngineTest, BringsAKeptStateBackWhenThePartyHasLostIt) {
    TeamStatus& party = battle.field.status;
    const SkillEffect keeping =
        effect(EffectType::KeepState, {{"selectable_states", "[23,1]"}, {"keep_turn", "4"}});
    putInForce(battle, StateKind::SecondAilmentDamageUp, 2);
    // With a listed state in force the effect doesn't keep it at once. It leaves a choice in the
    // outcome, which has to be answered with pickStates before anything is kept.
    use(ally(0), {keeping});
    ASSERT_EQ(outcome.entries.size(), 1U);
    const Choice choice = std::get<Choice>(outcome.entries.front());
    const Offers offers = offersOf(battle, choice);
    // Two states are listed but one is in force, so there is one to offer. The pick below is its
    // index among the offers and not a state's number.
    ASSERT_EQ(offers.states.size(), 1U);
    pickStates(battle, choice, offers, {0}, outcome);

    endState(battle, StateKind::SecondAilmentDamageUp, outcome, true);
    use(ally(0), {keeping});
    const AbnormalState& back = party.state(StateKind::AilmentDamageUp);
    // It comes back in the plain form with the 4 turns that the effect grants, and not with the 2
    // it had before.
    EXPECT_EQ(back.left(), 4);
    // Once more changes nothing.
    party.state(StateKind::AilmentDamageUp).turn = 1;
    use(ally(0), {keeping});
    // Had it been brought back a second time, it would have 4 turns again.
    EXPECT_EQ(back.left(), 1);
}

// Only what takes states away takes their other forms, too. The second damage to the ailing stands
// for the first once that has ended.
TEST_F(SkillEngineTest, KeepsAndLengthensNoOtherFormsOfAState) {
    // The first ailment damage, 23, is found through its second form by all three effects. A
    // counted cut isn't found through 3, nor the stronger burn through 97, nor the second attack
    // raise through 1.
    const struct {
        EffectType type;
        Texts texts;
        StateKind inForce;
        bool finds;
    } cases[]{
        {EffectType::KeepState, {{"selectable_states", "[3]"}}, StateKind::CountedDamageCut, false},
        {EffectType::KeepState,
         {{"selectable_states", "[23]"}},
         StateKind::SecondAilmentDamageUp,
         true},
        {EffectType::ExtendStates, {{"goodstates", "[97]"}}, StateKind::SuperBurn, false},
        {EffectType::ExtendStates,
         {{"goodstates", "[23]"}},
         StateKind::SecondAilmentDamageUp,
         true},
        {EffectType::ExpandBuff, {{"badstates", "[23]"}}, StateKind::SecondAilmentDamageUp, true},
        {EffectType::ExpandBuff, {{"badstates", "[1]"}}, StateKind::SecondAttackUp, false},
    };
    for (const auto& each : cases) {
        putInForce(battle, each.inForce, 3);
        EXPECT_EQ(findsTarget(battle, ally(0), effect(each.type, each.texts)), each.finds)
            << static_cast<int>(each.type) << " " << static_cast<int>(each.inForce);
        // States of earlier cases must be gone, or a later effect could find one of them instead.
        battle.field.status.state(each.inForce) = {};
    }
}

TEST_F(SkillEngineTest, BringsAKeptStateBackThatTakesNoRoom) {
    // The party may not gain advantages. Strength is one of them and can't come back; the state
    // about chains isn't held back by that.
    battle.field.status.noAdvantages = true;
    for (const auto& [kind, comes] :
         {std::pair{StateKind::ChainLimit, true}, std::pair{StateKind::AttackUp, false}}) {
        // The kept state is written straight into the skill, as if it had been chosen before. The
        // kind, the turns and the mark that it is active are all set again for each case.
        AbnormalState& kept = ally(0).skill.keptAbnormalState;
        kept = {};
        kept.abnormalState = kind;
        kept.turn = 3;
        kept.isActive = true;
        EXPECT_EQ(findsTarget(battle, ally(0), effect(EffectType::KeepState)), comes)
            << static_cast<int>(kind);
    }
}

TEST_F(SkillEngineTest, AShareOfHealthIsEvadedWhateverIsIgnored) {
    const SkillEffect half =
        effect(EffectType::PercentDamage, {{"coefficient", "0.5"}, {"location", "single"}});
    putInForce(battle, StateKind::EnemyEvasion, 3).coefficient = 0.2;
    use(ally(0), {half});
    const int64_t left = enemy(0).parameter.health;
    // Half of 1000 would leave 500. More is left, as a part of the blow is evaded. The exact
    // number isn't stated, since the test is about its staying the same.
    EXPECT_GT(left, 500);
    use(ally(0), {effect(EffectType::IgnoreEffective, {{"turn", "3"}})});
    // Without this check the last comparison would also pass if the effect had never come into
    // force.
    ASSERT_TRUE(battle.field.status.isInForce(StateKind::IgnoreEffective));
    // A share depends on the health it is taken from, so the second blow has to start from the
    // same 1000.
    enemy(0).setHealth(1000);
    use(ally(0), {half});
    EXPECT_EQ(enemy(0).parameter.health, left);
}

// It only leaves the poison that it has brought itself.
TEST_F(SkillEngineTest, AnEnemyCuresThePoisonOfThePartysLastSkill) {
    use(ally(0), {effect(EffectType::Poison, {{"turn", "3"}, {"value", "10"}})});
    ASSERT_TRUE(battle.field.status.isInForce(StateKind::EnemyPoison));
    // The party's poison is taken away at a price in health.
    use(enemy(0), {effect(EffectType::CurePoisonWithDamage, {{"coefficient", "0.1"}})});
    EXPECT_FALSE(battle.field.status.isInForce(StateKind::EnemyPoison));
    // The price is a tenth of 1000. It is paid by the second enemy although the first one used the
    // skill, so it isn't the user's alone.
    EXPECT_EQ(enemy(1).parameter.health, 900);
}

// All that a quest may bring, for both sides, with arguments that fit, don't, or are missing.
TEST_F(SkillEngineTest, BearsEveryEffect) {
    // Sensible values for as many arguments as possible, with a few numbers in the lists that fit
    // no state, such as 999 and -4.
    const Texts full{{"value", "3"},           {"turn", "2"},
                     {"coefficient", "1.5"},   {"range", "[1,5]"},
                     {"rates", "[1,2,3]"},     {"from", "[0,1,97]"},
                     {"to", "[101]"},          {"badstates", "[1,5,17,999,-4]"},
                     {"goodstates", "[1,23]"}, {"count", "2"},
                     {"rate", "0.5"},          {"remain_hp_percent", "0.5"},
                     {"max_value", "100"},     {"max_turn", "0"}};
    // Values that can't be used as they are: too large for any integer, not a number, a range with
    // one end, a text in a list of numbers, a place that doesn't exist and a negative rate.
    const Texts wild{{"value", "-99999999999999999999"},
                     {"turn", "nan"},
                     {"coefficient", "1e300"},
                     {"range", "[1]"},
                     {"location", "random"},
                     {"to", "[\"x\"]"},
                     {"positions", "[9]"},
                     {"rate", "-1"}};
    // One number below the first effect and one at the count itself are asked as well, so unknown
    // types from a quest are covered.
    for (int type = -1; type <= static_cast<int>(EFFECT_COUNT); ++type) {
        for (const Texts& texts : {Texts{}, full, wild}) {
            for (Actor* const user : {&ally(0), &enemy(0)}) {
                const SkillEffect each = effect(type, texts);
                // Asking for a target changes nothing, and leaves nothing to chance.
                const std::string before = pack(BattleSave(battle));
                // A copy taken before the question, to be compared with the battle's generator
                // after it.
                const BattleRandom random = battle.random;
                findsTarget(battle, *user, each);
                // The packed save is compared as a whole, so a change to anything it holds is
                // noticed, even one far from the effect that was asked about.
                ASSERT_EQ(pack(BattleSave(battle)), before) << type;
                // Draws from copies, so that the comparison doesn't move the battle's own
                // generator on. If the question had drawn a number, the next one would most likely
                // differ.
                ASSERT_EQ(BattleRandom(random).below(1000), BattleRandom(battle.random).below(1000))
                    << type;
                // What the effects leave behind stays in force, so later types meet a battle that
                // is full of the states of earlier ones.
                use(*user, {each});
                ASSERT_GE(partyHp(), 0) << type;
                ASSERT_GE(enemy(0).parameter.health, 0) << type;
                // Brings the party back to its health, so that one heavy effect doesn't leave the
                // rest of the loop with a fallen party.
                battle.field.status.teamHp = 2000;
            }
        }
    }
}

TEST_F(SkillEngineTest, EnemiesFindWhomTheyHinder) {
    // One set of arguments serves all types; whatever a type doesn't read makes no difference to
    // it.
    const Texts texts{{"turn", "2"}, {"count", "2"}, {"coefficient", "1"}};
    for (const EffectType type :
         {EffectType::Bind, EffectType::SkillBind, EffectType::LeaderSkillBind,
          EffectType::Paralyse, EffectType::Interval, EffectType::Immunity, EffectType::Guts,
          EffectType::Poison, EffectType::Silence, EffectType::Faint, EffectType::FixSkillTurns}) {
        // The effects are asked about but not used, so none of them gets in the way of those that
        // follow.
        EXPECT_TRUE(findsTarget(battle, enemy(0), effect(type, texts))) << static_cast<int>(type);
    }
    EXPECT_TRUE(findsTarget(battle, enemy(0), effect(EffectType::Blow, {{"positions", "[1,1]"}})));
    // Nothing to be healed, freed or taken.
    battle.field.status.teamHp = battle.field.status.conditionHp = 3000;
    for (const EffectType type : {EffectType::HealUpTo, EffectType::EndBind, EffectType::CurePoison,
                                  EffectType::CancelStates, EffectType::EndParalysis}) {
        // The party's health was filled just above; with the usual 2000 of 3000 there would be
        // something to heal.
        EXPECT_FALSE(findsTarget(battle, ally(0), effect(type, texts))) << static_cast<int>(type);
    }
}

TEST_F(SkillEngineTest, HelpersComeToTheirPlacesWithWhatTheyCanDo) {
    CharacterRecord helper;
    // As large as ids of characters become.
    helper.userCharacterId = 5'000'000'077;
    helper.health = 500;
    // An ability counts as absent until this is cleared, whatever its effects say.
    helper.initialAbility.isEmpty = false;
    helper.initialAbility.effects = {effect(EffectType::Bind, {{"turn", "2"}})};
    // The effect names helpers by id, and they are looked up in this list of the quest. The id is
    // larger than 32 bits can hold, so it has to come through the text and the search without
    // being cut.
    battle.quest.enemyHelpers.characters = {helper};
    use(enemy(0),
        {effect(EffectType::CallHelp,
                {{"help_id", "[5000000077]"}, {"positions", "[2,3]"}, {"in_type", "run"}})});
    // Places count from 0, and the first three are taken, so the helper appears as the fourth.
    ASSERT_NE(battle.field.enemies.at(3), nullptr);
    const CharacterPlace& place = enemy(3).transform;
    EXPECT_EQ(place.x, 297);
    // He starts 200 beside his place and has yet to get there.
    EXPECT_EQ(place.currentX, 497) << "he runs in from the side";
    // His first ability has acted along with his coming.
    EXPECT_EQ(turnsOf(ally(1), Counter::Bind), 2);
}

TEST_F(SkillEngineTest, ACounterGivesBackWhatItHasTaken) {
    // The counter has to stand before the blow falls, since it is the one that remembers what was
    // taken.
    use(enemy(0), {effect(EffectType::Counter, {{"turn", "2"}})});
    use(ally(0), {effect(EffectType::FixedDamage, {{"value", "460"}, {"location", "single"}})});
    use(enemy(0),
        {effect(EffectType::CounterDamage, {{"coefficient", "2"}, {"location", "single"}})});
    // 460 were taken and come back twice: 2000 - 920 = 1080.
    EXPECT_EQ(partyHp(), 2000 - 2 * 460);
}

TEST_F(SkillEngineTest, WhoeverIsImmuneIsNotDelayedAlongWithABlow) {
    const std::vector effects{
        effect(EffectType::Bind, {{"turn", "2"}, {"location", "all"}}),
        effect(EffectType::FixedDamage, {{"value", "1"}, {"location", "all"}})};
    // In the first round the wait of 3 grows by 2. Then the enemies are given their guard, so the
    // second round leaves the 3 as it was. The blow lands in both and must not carry the delay
    // with it.
    for (const int expected : {5, 3}) {
        enemy(0).enemyAI.attackTurns = 3;
        use(ally(0), effects);
        EXPECT_EQ(enemy(0).enemyAI.attackTurns, expected);
        // Otherwise the delay of the first round would still be in force and could be the reason
        // why the second does nothing.
        battle.field.status.state(StateKind::Delay) = {};
        use(enemy(0), {effect(EffectType::NoDelay, {{"turn", "9"}})});
    }
}

TEST_F(SkillEngineTest, AnEnemyWhoFallsEndsNoDelayOfAnAlly) {
    // Used by an enemy, so it is the allies who are delayed. The state is the same one that holds
    // delays of enemies.
    use(enemy(1), {effect(EffectType::ForcedDelay, {{"turn", "3"}})});
    const AbnormalState& delay = battle.field.status.state(StateKind::Delay);
    ASSERT_EQ(delay.left(), 3);
    // The first enemy was never among the delayed, so his fall must leave the three turns alone.
    forgetDelayed(battle, enemy(0), outcome);
    EXPECT_EQ(delay.left(), 3);
}

// Of two with three and two turns left the first one goes.
TEST_F(SkillEngineTest, ADelayLastsAsLongAsThoseWhoAreLeftWait) {
    for (const bool haveCounted : {false, true}) {
        // The state lasts as long as the longest wait among its targets, here 3 for the first
        // enemy. When he goes, it has to shrink to the 2 of the other.
        AbnormalState& delay = putInForce(battle, StateKind::Delay, 3);
        delay.delayTargets = {0, 1};
        // Once the enemies' turn has come, they have already counted one turn off but the state
        // hasn't. The flag takes that one from both waits.
        enemy(0).enemyAI.attackTurns = 3 - haveCounted;
        enemy(1).enemyAI.attackTurns = 2 - haveCounted;
        battle.turn = haveCounted ? Team::Enemies : Team::Allies;
        forgetDelayed(battle, enemy(0), outcome);
        // Before the count the second enemy has 2 left, which is taken as it is. After it he has
        // 1, and one is added for the turn that the state still has to count: 2 again.
        EXPECT_EQ(delay.left(), 2) << haveCounted;
    }
}

// Paralysis has held their turns, but not the state's.
TEST_F(SkillEngineTest, ADelayLastsAsLongAsTheParalysedWaitWhenOneOfThemFalls) {
    AbnormalState& delay = putInForce(battle, StateKind::Delay, 3);
    delay.delayTargets = {0, 1};
    enemy(0).enemyAI.attackTurns = 3;
    // One turn longer than the state itself, as can happen when a wait stands still while the
    // state goes on counting.
    enemy(1).enemyAI.attackTurns = 4;
    battle.turn = Team::Allies;
    // Goes through the booking of a kill and not straight to forgetDelayed, so it also checks that
    // a fall leads there.
    bookKill(battle, enemy(0), &ally(0), Going::ByAttack, outcome);
    // The remaining enemy waits 4 turns, so the delay may grow from 3 to 4 as well as shrink.
    EXPECT_EQ(delay.left(), 4);
}

TEST_F(SkillEngineTest, OnlySlotsThatAStateHasMadeBadCountAsBad) {
    // A value above zero makes the slot a good one, one below zero a bad one. The change goes for
    // bad slots, so the second case alone turns it from Power into Speed.
    for (const int value : {50, -50}) {
        ally(0).status.chanceSlot = Slot::Power;
        ally(0).status.hasChanceSlot = true;
        // Clears the good state of the first round, so that the bad one is judged on its own.
        battle.field.status.state(StateKind::SlotFavour) = {};
        use(ally(1), {effect(EffectType::SlotFavour,
                             {{"turn", "2"}, {"slots", "[1]"}, {"value", std::to_string(value)}})});
        use(ally(1), {effect(EffectType::ChangeSlot, {{"from", "[102]"}, {"to", "[3]"}})});
        EXPECT_EQ(ally(0).status.chanceSlot, value > 0 ? Slot::Power : Slot::Speed) << value;
    }
}

TEST_F(SkillEngineTest, EnemiesHealAllButWhereTheyMeanOne) {
    for (const char* const location : {"front", "single"}) {
        for (int i = 0; i < 3; ++i) {
            // Starts every case from 500, so that 600 marks whoever was healed once.
            enemy(i).setHealth(500);
        }
        // Single goes by the target of the user, so he has to aim at himself to be healed.
        enemy(0).target = &enemy(0);
        use(enemy(0), {effect(EffectType::FixedHeal, {{"value", "100"}, {"location", location}})});
        EXPECT_EQ(battle.field.enemies.count(
                      [](const Actor& one) { return one.parameter.health == 600; }),
                  location == std::string("single") ? 1 : 3);
    }
}

TEST_F(SkillEngineTest, WhoIsHeldCanOnlyBeChosenForSomeEffects) {
    // He is held in both ways, so each of the two effects would have something to end on him.
    ally(1).abnormalState.bindTurns = 2;
    ally(1).abnormalState.skillBindTurns = 2;
    const Texts texts{{"select", "1"}, {"turn", "1"}};
    EXPECT_TRUE(mayBeChosen(battle, ally(0), effect(EffectType::EndBind, texts), ally(1)));
    // His skill is bound, yet he can't be chosen for that, because he is bound himself.
    EXPECT_FALSE(mayBeChosen(battle, ally(0), effect(EffectType::EndSkillBind, texts), ally(1)));
    ally(1).abnormalState.fainted = true;
    // After fainting he can't be chosen for the end of a bind either, although the bind is still
    // there.
    EXPECT_FALSE(mayBeChosen(battle, ally(0), effect(EffectType::EndBind, texts), ally(1)));
}

TEST_F(SkillEngineTest, FreesTheOwnSideOfAllThatIsBad) {
    const SkillEffect bind = effect(EffectType::Bind, {{"turn", "3"}, {"location", "all"}});
    // Two different hindrances at once, as the same cancel has to end both.
    use(enemy(0), {bind, effect(EffectType::SkillBind, {{"turn", "3"}, {"location", "all"}})});
    EXPECT_EQ(turnsOf(ally(1), Counter::Bind), 3);
    const SkillEffect free = effect(EffectType::CancelStates);
    // For an ally the cancel looks at what hinders his own side. Used by an enemy it takes the
    // party's good states instead, as the next test shows.
    EXPECT_TRUE(findsTarget(battle, ally(0), free));
    use(ally(0), {free});
    EXPECT_EQ(turnsOf(ally(1), Counter::Bind), 0);
    EXPECT_EQ(turnsOf(ally(1), Counter::SkillBind), 0);
    // With both gone there is nothing left to find, so a second use would be for nothing.
    EXPECT_FALSE(findsTarget(battle, ally(0), free));
}

TEST_F(SkillEngineTest, ACaptainKeepsTheGoodStatesAsOftenAsHeMay) {
    ally(0).leaderSkillEnabled = true;
    // The captain may keep the states once. Every case below that isn't his to answer must leave
    // that one time unused.
    ally(0).leaderSkill.effects = {effect(70, {{"limit", "1"}})};
    const SkillEffect cancel = effect(EffectType::CancelStates);
    const SkillEffect strength = effect(EffectType::AttackUp, {{"turn", "9"}, {"value", "5"}});
    const TeamStatus& status = battle.field.status;
    // Gives the strength anew each time, since the attempt before may have taken it, then lets the
    // enemy try.
    const auto survives = [&](const SkillEffect& effect) {
        use(ally(0), {strength});
        use(enemy(0), {effect});
        return status.isInForce(StateKind::AttackUp);
    };
    // There is nothing to be kept yet, and nobody is prepared for what somebody leaves as he falls.
    use(enemy(0), {cancel});
    enemy(0).status.actionState = ActionState::Dying;
    // The enemy is already falling here, so the captain doesn't step in and the strength is lost,
    // at no cost to his one time.
    EXPECT_FALSE(survives(cancel));
    enemy(0).status.actionState = ActionState::DyingActs;
    EXPECT_FALSE(survives(effect(EffectType::SuperCancel))) << "he keeps them from others only";
    // The one time is still there, after a cancel with nothing to take and two that he didn't
    // answer. It is used up now, so the last attempt succeeds.
    EXPECT_TRUE(survives(cancel));
    EXPECT_FALSE(survives(cancel));
}

TEST_F(SkillEngineTest, ACountDownBeginsAtOnceAndIsMissedAfterTheEnemiesTurn) {
    // The steps are lists of effects written as text inside the arguments, numbered from 1, with
    // another list for when the count down is broken off.
    Texts texts{{"turn", "3"}, {"consume_hp_rate", "0.1"}};
    texts["effects1"] = R"([{"type":8,"turn":9,"value":5}])";
    texts["obliterate_effects"] = R"([{"type":10,"turn":1,"value":5}])";
    use(ally(0), {effect(EffectType::CountDown, texts)});
    const TeamStatus& status = battle.field.status;
    EXPECT_TRUE(status.isInForce(StateKind::AttackUp));
    // The first step has acted within the use itself, so 2 of the 3 turns are left.
    EXPECT_EQ(status.state(StateKind::CountDown).left(), 2);
    // The beginning costs nothing, even though the effect asks for a share of the health.
    EXPECT_EQ(partyHp(), 2000);
    use(enemy(0), {effect(EffectType::CancelStates)});
    EXPECT_FALSE(status.isInForce(StateKind::CountDown));
    // The end of the enemies' turn has to come before the beginning of the next, in the order of a
    // real round.
    endEnemyTurn(battle, outcome);
    beginTurn(battle, outcome);
    // Healing is raised for one turn. Given at the moment of the cancel it would have ended with
    // this round, so that it is in force shows that it came afterwards.
    EXPECT_TRUE(status.isInForce(StateKind::HealingUp)) << "it would have run out by now";
}

TEST_F(SkillEngineTest, ACountDownForEverHasItsStepsAllTheSame) {
    use(ally(0),
        {effect(EffectType::CountDown,
                {{"turn", "2147483647"}, {"effects1", R"([{"type":8,"turn":9,"value":5}])"}})});
    EXPECT_TRUE(battle.field.status.isInForce(StateKind::AttackUp));
}

TEST_F(SkillEngineTest, StatesAboutSlotsCountTowardsTheLimitOfGoodOnes) {
    TeamStatus& status = battle.field.status;
    // Room for a single good state, so the slot state alone decides whether the limit is reached.
    status.state(StateKind::BuffLimit).turn = 5;
    status.state(StateKind::BuffLimit).value = 1;
    AbnormalState& rate = status.state(StateKind::SlotRateUpPower);
    rate.abnormalState = StateKind::SlotRateUpPower;
    rate.turn = 5;
    for (const Team team : {Team::Enemies, Team::Allies}) {
        rate.casterTeam = team;
        // A state that the enemies have brought doesn't count as an advantage of the party, though
        // it is of the same kind.
        EXPECT_EQ(hasAllAdvantages(battle), team == Team::Allies);
    }
}

TEST_F(SkillEngineTest, PressureWeakensWhatIsSetUnderIt) {
    const SkillEffect strength =
        effect(EffectType::AttackUp, {{"turn", "4"}, {"coefficient", "3"}, {"location", "all"}});
    AbnormalState& pressure = battle.field.status.state(StateKind::Pressure);
    // Takes 1.5 off the factor and one off the turns of any new state of the kind that it names.
    pressure.turn = 5;
    pressure.coefficient = 1.5F;
    pressure.count = 1;
    pressure.targetAbnormalTypes = {static_cast<int>(StateKind::AttackUp)};
    use(ally(0), {strength});
    const AbnormalState& state = battle.field.status.state(StateKind::AttackUp);
    // 3 - 1.5 = 1.5, and of 4 turns 3 are left.
    EXPECT_FLOAT_EQ(state.coefficient, 1.5F);
    EXPECT_EQ(state.left(), 3);
    // One in its forerunner's place keeps the turns that are left.
    SkillEffect lasting = strength;
    lasting.args.set("overwriteable", "1");
    // Makes the old state run out, so the first round below sets a new one and the other two
    // replace it.
    battle.field.status.state(StateKind::AttackUp).turn = 0;
    for (int i = 0; i < 3; ++i) {
        use(ally(0), {lasting});
        // The first gets 4 - 1 = 3 turns. The others take those 3 over and must not lose another
        // one each time, which would give 2 and then 1.
        EXPECT_EQ(state.left(), 3) << i;
        EXPECT_FLOAT_EQ(state.coefficient, 1.5F) << i;
    }

    // Of lists of factors only those for slots.
    for (const auto& [kind, factor] :
         {std::pair{StateKind::SlotFactorUp, 1.5F}, std::pair{StateKind::ChainByTiming, 3.0F}}) {
        // The states are filled in by hand and pressed directly, so no effect has a part in what
        // the factors become.
        AbnormalState& listed = battle.field.status.state(kind);
        listed.turn = 4;
        listed.coefficients = {3};
        listed.coefficient = 2;
        pressure.targetAbnormalTypes = {static_cast<int>(kind)};
        pressNewState(battle, kind, false, outcome);
        // The slots' factor of 3 loses 1.5, the one for timed chains stays at 3 although the
        // pressure names its kind.
        EXPECT_FLOAT_EQ(listed.coefficients.front(), factor);
        // Nothing is left for all other slots, and nothing is told of them.
        EXPECT_EQ(listed.coefficientsEnabled, kind != StateKind::SlotFactorUp);
    }
}

// What the party gives itself while it strikes is spared, what captains answer the enemies isn't.
TEST_F(SkillEngineTest, PressureSparesWhatComesWhileThePartyStrikes) {
    AbnormalState& pressure = putInForce(battle, StateKind::Pressure, 5);
    pressure.coefficient = 0.5F;
    pressure.targetAbnormalTypes = {static_cast<int>(StateKind::AttackUp)};
    // Marks that the party has begun to strike. That alone spares nothing; it has to be the
    // party's turn as well.
    battle.marks.firstAttackRequested = true;
    for (const auto& [turn, strength] :
         {std::pair{Team::Allies, 2.0F}, std::pair{Team::Enemies, 1.5F}}) {
        battle.turn = turn;
        // A fresh start, so that the strength of the first round isn't compared with that of the
        // second.
        battle.field.status.state(StateKind::AttackUp) = {};
        use(ally(0), {effect(EffectType::AttackUp, {{"turn", "4"}, {"coefficient", "2"}})});
        // 2 stays 2 in the party's own turn and becomes 2 - 0.5 = 1.5 in the enemies'.
        EXPECT_FLOAT_EQ(battle.field.status.state(StateKind::AttackUp).coefficient, strength);
    }
}

TEST_F(SkillEngineTest, MakesOthersWaitLongerAsItsPrice) {
    use(ally(0), {effect(EffectType::SkillTurnsDown, {{"value", "-2"}})});
    EXPECT_EQ(ally(0).skill.remainingTurns, 5);
    // A value below zero adds to the wait: 5 + 2 = 7. The user himself is left out and stays at 5.
    EXPECT_EQ(ally(1).skill.remainingTurns, 7);
}

TEST_F(SkillEngineTest, PressureHoldsAlsoAgainstWhatBeginsStronger) {
    const TeamStatus& status = battle.field.status;
    AbnormalState& raised = putInForce(battle, StateKind::BuffIncrease, 5);
    // New states of the named kind begin stronger by this much, before or after the pressure takes
    // its part.
    raised.plusCoefficient = 0.5F;
    AbnormalState& pressure = putInForce(battle, StateKind::Pressure, 5);
    pressure.coefficient = 0.3F;
    pressure.count = 1;
    raised.targetAbnormalTypes =
        pressure.targetAbnormalTypes = {static_cast<int>(StateKind::AttackUp)};
    use(ally(0),
        {effect(EffectType::AttackUp, {{"turn", "4"}, {"coefficient", "2"}, {"location", "all"}})});
    // 2 + 0.5 - 0.3 = 2.2. The pressure still takes its turn, too: 4 - 1 = 3.
    EXPECT_FLOAT_EQ(status.state(StateKind::AttackUp).coefficient, 2.2F);
    EXPECT_EQ(status.state(StateKind::AttackUp).left(), 3);
}

// Whether a skill finds anything to do, and what it does then.
TEST_F(SkillEngineTest, FindsAllThatItCouldTouch) {
    // Lets the enemies resist one type of character. A value below zero is the opposite, a gain
    // for the party.
    const auto resist = [this](const char* value) {
        use(enemy(0),
            {effect(EffectType::TypeResistance,
                    {{"target_character_types", "[2]"}, {"value", value}, {"turn", "5"}})});
    };
    const SkillEffect shorten = effect(EffectType::CancelEnemyAdvantages, {{"turn", "3"}});
    EXPECT_FALSE(findsTarget(battle, ally(0), shorten));
    resist("-20");
    EXPECT_FALSE(findsTarget(battle, ally(0), shorten)) << "that helps the party";
    resist("30");
    ASSERT_TRUE(findsTarget(battle, ally(0), shorten));
    // The two parts add up to -20 + 30 = 10. Three of the five turns go from the part that helps
    // the enemies, so it is still there with two left.
    use(ally(0), {shorten});
    const AbnormalState& resistance = battle.field.status.state(StateKind::TypeResistanceSlash);
    EXPECT_EQ(resistance.value, 10);
    use(ally(0), {shorten});
    // The second use takes the rest of its turns and leaves the -20, which was never shortened.
    EXPECT_EQ(resistance.value, -20);
    // What is left of it would otherwise be around for the questions below.
    battle.field.status.state(StateKind::TypeResistanceSlash) = {};

    const SkillEffect cancel = effect(EffectType::CancelStates);
    EXPECT_FALSE(findsTarget(battle, enemy(0), cancel));
    ally(1).uniqueAbnormalState.transformTurns = 3;
    ally(1).uniqueAbnormalState.transformType = static_cast<int>(EffectType::GenericTransform);
    // There is no good state to be taken, so the changed form alone gives the enemy something to
    // cancel.
    EXPECT_TRUE(findsTarget(battle, enemy(0), cancel)) << "a form";
    ally(1).uniqueAbnormalState.transformTurns = 0;

    const SkillEffect evasion =
        effect(EffectType::CountedEvasion, {{"count", "2"}, {"additional", "1"}});
    AbnormalState& evasions = battle.field.status.state(StateKind::CountedEvasion);
    // The count is added to the one that is there, 2 and then 2 + 2 = 4. The effect therefore
    // still finds something to do while its own state is in force.
    for (const int count : {2, 4}) {
        ASSERT_TRUE(findsTarget(battle, ally(0), evasion)) << count;
        use(ally(0), {evasion});
        EXPECT_EQ(evasions.left(), count);
    }
}

// The stronger state stands for the plain one, but not the other way round.
TEST_F(SkillEngineTest, AsksForTheStateItself) {
    for (const auto& [inForce, asked, isMet] : {std::tuple{StateKind::Burn, 180, false},
                                                {StateKind::SuperBurn, 97, true},
                                                {StateKind::DamageCut, 193, false},
                                                {StateKind::CountedDamageCut, 3, true}}) {
        // The count is set along with the turns, so that the counted kinds have something left as
        // well.
        putInForce(battle, inForce, 3).count = 3;
        // Here 97 is met by the stronger burn and 3 by the counted cut, while the effects that
        // keep or lengthen states don't accept them under those numbers.
        EXPECT_EQ(hasStates(battle, std::array{asked}, false), isMet) << asked;
        battle.field.status.state(inForce) = {};
    }
}

TEST_F(SkillEngineTest, LengthensAllThatStrengthens) {
    for (const StateKind kind : {StateKind::AttackUp, StateKind::ChainLimit}) {
        putInForce(battle, kind, 3).coefficient = 2;
    }
    // Adds 2 to the 3 turns of both kinds, also to the one that doesn't count as an advantage when
    // the party may gain none.
    use(ally(0), {effect(EffectType::ExtendGoodStates, {{"turn", "2"}})});
    for (const StateKind kind : {StateKind::AttackUp, StateKind::ChainLimit}) {
        EXPECT_EQ(battle.field.status.state(kind).left(), 5) << static_cast<int>(kind);
    }
}

TEST_F(SkillEngineTest, NotesTellWhatASkillWouldNotDo) {
    Actor& user = ally(0);
    user.skill.remainingTurns = 0;
    const SkillEffect blow = effect(EffectType::FixedDamage, {{"value", "1"}});
    // Puts a plain blow in front, so the skill as a whole has something to do and the note is
    // about the second effect alone.
    const auto noteWith = [&](const SkillEffect& effect) {
        user.skill.effects = {blow, effect};
        return noteOn(battle, user);
    };
    EXPECT_EQ(noteWith(blow), SkillNote::None);
    // Still waiting, so there is nothing to note yet. The wait is cleared again before the next
    // question.
    user.skill.interval = user.skill.remainingTurns = 5;
    EXPECT_EQ(noteWith(blow), SkillNote::None) << "while it charges";
    user.skill.remainingTurns = 0;
    // There is no ship whose turns could go down.
    EXPECT_EQ(noteWith(effect(EffectType::ShipTurnsDown)), SkillNote::NoTarget);
    EXPECT_EQ(noteWith(effect(EffectType::EndBind)), SkillNote::None) << "nobody expects one";
    battle.field.status.state(StateKind::Guts).turn = 3;
    // The same state is in force already, so the effect would change nothing worth having.
    EXPECT_EQ(noteWith(effect(EffectType::Guts, {{"turn", "3"}})), SkillNote::InForce);
    const SkillEffect poison = effect(EffectType::Poison, {{"turn", "3"}, {"value", "9"}});
    EXPECT_EQ(noteWith(poison), SkillNote::None);
    battle.field.status.state(StateKind::Immunity).turn = 3;
    // The poison was fine a moment ago. The state of the enemies' side now keeps it out, which is
    // told apart from a missing target.
    EXPECT_EQ(noteWith(poison), SkillNote::Sealed);
    SkillCondition never = condition(5);
    // One of two conditions fails, so a part of the skill still acts.
    user.skill.conditions = {SkillCondition(), never};
    EXPECT_EQ(noteWith(blow), SkillNote::SomeConditions);
    user.skill.conditions = {never, never};
    // Both fail, so nothing acts at all.
    EXPECT_EQ(noteWith(blow), SkillNote::NoCondition);
    never.type = 9;
    // Allows no uses at all, so the limit counts as used up from the start.
    never.args = Arguments(Texts{{"value", "0"}, {"effect_index", "1"}});
    user.skill.conditions = {never};
    EXPECT_EQ(noteWith(blow), SkillNote::UsesGone);
    user.skill.conditions = {condition(0, {{"effect_index", "0"}}),
                             condition(5, {{"effect_index", "1"}}), never};
    // The second effect fails for two reasons, one of which has nothing to do with uses. The note
    // must then not put it down to the limit, while the first effect still acts.
    EXPECT_EQ(noteWith(blow), SkillNote::SomeConditions) << "more uses wouldn't help";
}

// The marked enemy isn't one of those whom the effect is for.
TEST_F(SkillEngineTest, NotesOnASkillForOneGoByTheMarkedEnemy) {
    battle.taps.targetActor = &enemy(0);
    // Ready to be used; a skill that still charges gets no note.
    ally(0).skill.interval = ally(0).skill.remainingTurns = 0;
    // The effect names attribute 2, which the second enemy has and the marked first one hasn't.
    // For one target the marked enemy counts nevertheless: the note appears when he is ailing. For
    // all it goes by those who are named, so the second enemy's ailment is the one that matters.
    const struct {
        EffectType type;
        const char* location;
        int ailing;
        SkillNote note;
    } cases[]{{EffectType::DeadlyPoison, "single", 1, SkillNote::None},
              {EffectType::DeadlyPoison, "single", 0, SkillNote::InForce},
              {EffectType::ParalyseEnemy, "single", 1, SkillNote::None},
              {EffectType::ParalyseEnemy, "single", 0, SkillNote::InForce},
              {EffectType::ParalyseEnemy, "all", 1, SkillNote::InForce}};
    for (const auto& [type, location, ailing, note] : cases) {
        for (int i = 0; i < 3; ++i) {
            CharacterAbnormalState& own = enemy(i).abnormalState;
            // Exactly one enemy has both ailments in each case, the others are cleared of what the
            // case before left.
            own.deadlyPoisonTurns = own.enemyParalyzeTurns = i == ailing ? 3 : 0;
        }
        ally(0).skill.effects = {
            effect(type, {{"turn", "3"}, {"location", location}, {"trademarks", "[2]"}})};
        EXPECT_EQ(noteOn(battle, ally(0)), note) << static_cast<int>(type) << location << ailing;
    }
}

TEST_F(SkillEngineTest, AFortressTakesBlowsUntilItHasNothingLeft) {
    const SkillEffect fortress =
        effect(EffectType::Fortress, {{"remain_hp_percent", "0.5"}, {"coefficient", "0.1"}});
    EXPECT_FALSE(findsTarget(battle, ally(0), fortress)) << "with half a crew";
    // Fills the places that the fixture leaves empty, as the fortress needs every place taken.
    for (int i = 3; i < Party::PLACES; ++i) {
        const auto actor = engine::Ref<Actor>::adopt(new Actor());
        actor->team = Team::Allies;
        actor->originalSlotIndex = actor->slotIndex = i;
        battle.field.allies.set(i, actor);
    }
    use(ally(1), {fortress});
    const FortressStatus& status = battle.field.status;
    // Half of the 2000 is given up for it, and a tenth of 1000 makes a fortress of 100.
    EXPECT_EQ(partyHp(), 1000);
    EXPECT_EQ(status.fortressHealth, 100);
    EXPECT_EQ(battle.field.fortressActor(), &ally(1));
    const SkillEffect blow = effect(EffectType::FixedDamage, {{"value", "80"}});
    for (int i = 0; i < 2; ++i) {
        use(enemy(0), {blow});
        // A blow takes health from the fortress but doesn't end it; this has to follow. After the
        // first 80 there are 20 left and it stands, after the second it is gone.
        endBrokenFortress(battle, outcome);
        EXPECT_EQ(status.fortressActive, i == 0);
    }
    // The one who became the fortress gets his own form back with its end.
    EXPECT_EQ(ally(1).uniqueAbnormalState.transformTurns, 0);
    // What guards the party against lasting harm doesn't guard it against skills.
    use(ally(1),
        {fortress, effect(EffectType::DamageOverTimeCut, {{"turn", "5"}, {"coefficient", "0.5"}})});
    EXPECT_TRUE(battle.field.status.isInForce(StateKind::DamageOverTimeCut));
    // Taken from the battle, as the second fortress is built from other health than the first.
    const int64_t whole = status.fortressHealth;
    use(enemy(0), {effect(EffectType::PercentDamage, {{"coefficient", "0.5"}})});
    // Half of it goes, although the cut of 0.5 is in force; with the cut it would have been a
    // quarter.
    EXPECT_EQ(status.fortressHealth, whole - whole / 2);
    // Enemies who take the party's good states take it, too.
    EXPECT_TRUE(status.fortressActive);
    use(enemy(0), {effect(EffectType::CancelStates)});
    EXPECT_FALSE(status.fortressActive);
}

TEST_F(SkillEngineTest, WellTimedTapsWearLocksDown) {
    use(enemy(0), {effect(EffectType::FixSkillTurns,
                          {{"count", "2"}, {"timing", "4"}, {"location", "all"}})});
    ASSERT_EQ(turnsOf(ally(1), Counter::SkillTurnFixed), 2);
    // The lock wears down by one for each tap with the timing it names. Other timings, 1 and 0
    // here, leave it alone, and at 0 it stays at 0.
    for (const auto& [timing, left] : {std::pair{1, 2}, {4, 1}, {0, 1}, {4, 0}, {4, 0}}) {
        ally(1).lastTapTiming = static_cast<Timing>(timing);
        wearLocks(battle, ally(1), outcome);
        EXPECT_EQ(turnsOf(ally(1), Counter::SkillTurnFixed), left);
    }
}

TEST_F(SkillEngineTest, EachHitOnTheOwnTargetWearsLocksDown) {
    use(enemy(0), {effect(EffectType::FixSkillTurns,
                          {{"count", "5"}, {"timing", "4"}, {"location", "all"}})});
    ally(0).lastTapTiming = static_cast<Timing>(4);
    const Tap tap;
    for (int hit = 0; hit < 3; ++hit) {
        for (Actor* const struck : {&enemy(0), &enemy(1)}) {
            // Books six hits, three on each enemy, turn about. The ally's own target is the first
            // enemy.
            dealtBy(battle, {ally(0), *struck, tap, hit, 3}, outcome);
        }
    }
    // The three hits on his target count: 5 - 3 = 2. Had the others counted too, nothing would be
    // left of the lock.
    EXPECT_EQ(turnsOf(ally(0), Counter::SkillTurnFixed), 2);
}

TEST_F(SkillEngineTest, AsksAllConditions) {
    // Goes beyond the known conditions on both sides, from -1 up to 44.
    for (int type = -1; type < 45; ++type) {
        for (const Texts& texts :
             {Texts{}, Texts{{"min", "1"}, {"max", "3"}, {"slots", "[1]"}, {"positions", "[1]"}}}) {
            const SkillCondition each = condition(type, texts);
            // Without a user, too, as conditions may be asked for nobody in particular. The casts
            // give both entries one type for the list.
            for (const Actor* const user :
                 {static_cast<const Actor*>(nullptr), static_cast<const Actor*>(&ally(0))}) {
                // Numbers below 0 or above 42 must not hold. For the others any answer is
                // accepted, and what counts is that the question can be asked.
                EXPECT_FALSE(conditionHolds(battle, each, user) && (type < 0 || type > 42));
            }
        }
    }
}

TEST_F(SkillEngineTest, AddsResistancesUpUntilEachHasRunOut) {
    const auto resist = [this](const char* turns) {
        use(enemy(0), {effect(EffectType::TypeResistance, {{"target_character_types", "[2]"},
                                                           {"target_trademarks", "[1,6]"},
                                                           {"value", "30"},
                                                           {"turn", turns}})});
    };
    resist("1");
    resist("3");
    const AbnormalState& ofType = battle.field.status.state(StateKind::TypeResistanceSlash);
    // Both parts are in force, 30 + 30. They keep their own turns, although they share one state.
    EXPECT_EQ(ofType.value, 60);
    countDownStates(battle, outcome);
    // After one turn the shorter part is gone and takes its 30 with it. The turns left are those
    // of the longer one, 3 - 1 = 2.
    EXPECT_EQ(ofType.value, 30);
    EXPECT_EQ(ofType.left(), 2);
    EXPECT_TRUE(battle.field.status.isInForce(StateKind::AttributeResistancePower));
    // There are only five attributes; the next state is about something else.
    const auto behind = static_cast<int>(StateKind::AttributeResistanceIntellect) + 1;
    // The resistance names attributes 1 and 6. If 6 were simply counted on from the first, it
    // would land in this state, right behind that of the fifth attribute.
    EXPECT_FALSE(battle.field.status.isInForce(static_cast<StateKind>(behind)));
}

}  // namespace
