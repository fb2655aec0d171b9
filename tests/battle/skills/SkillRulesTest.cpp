/*
 * Sets up small battles, runs skills in them and compares the state left behind with fixed
 * expectations. Rules about a single effect or condition are tried on a Crew, whose fields are set
 * by hand before conditionHolds, findsTarget or the SkillEngine is called on it. Rules that depend
 * on the order of effects, on captains or on passing turns go through a QuestFight, which is built
 * from fighter texts and driven by use, strikeWith and reachTurn. No test shares state with
 * another: each builds its own battle, and the loops build a new one for every case, so nothing
 * left in force can leak into the next.
 */
#include "battle/flow/TapRequests.h"
#include "battle/skills/Answers.h"
#include "battle/skills/Conditions.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/SkillEngine.h"
#include "battle/special/Toys.h"
#include "tests/battle/FighterTexts.h"
#include "tests/battle/InForce.h"
#include "tests/battle/passives/Crew.h"
#include "tests/kit/QuestFight.h"

#include <gtest/gtest.h>

// What single effects do, and when they can't be used.
namespace Quest {
namespace {

using enum Whose;
using K = StateKind;

// Runs all effects as one use of one skill, in a single call and without conditions. That matters
// where a later effect must spare or meet what an earlier one did. The outcome is dropped, so a
// test that checks its entries has to call the engine itself.
void use(Crew& crew, Actor& user, const std::vector<SkillEffect>& effects) {
    Outcome outcome;
    SkillEngine(crew.battle).use(user, {.effects = effects}, outcome);
}

// Effect parameters are passed as text, so a kind has to be written as its number, which callers
// then wrap in brackets to make a list.
std::string number(K kind) {
    return std::to_string(static_cast<int>(kind));
}

// The added part begins with a comma because it continues the skill's own text. Without conditions
// it still writes an empty list.
std::string skillUnder(const std::string& effects, const std::string& conditions = {}) {
    return skill(effects, 0, R"(,"conditions":[)" + conditions + "]");
}

// ---- when they can be used ----

TEST(SkillRules, CountAnEnemyWithALastActAsLeft) {
    Crew crew;
    crew.enemy->status.actionState = ActionState::DyingActs;
    // At least one enemy has to count. With DyingActs the lone enemy still does; with Dying the
    // count drops to 0, below the minimum of 1.
    const SkillCondition one = condition(5, {{"min", "1"}, {"max", "6"}});
    EXPECT_TRUE(conditionHolds(crew.battle, one, crew.member.get()));
    crew.enemy->status.actionState = ActionState::Dying;
    EXPECT_FALSE(conditionHolds(crew.battle, one, crew.member.get()));
}

TEST(SkillRules, GoByTheHealthOfWhomTheyHaveJustFelled) {
    Crew crew;
    const SkillCondition weak = condition(4, {{"less_than_or_equal_to", "0.5"}});
    EXPECT_FALSE(conditionHolds(crew.battle, weak, crew.member.get()));
    // The condition asks for at most half of the health. A felled enemy has 0 left and is still
    // the one measured, so the condition begins to hold instead of losing its subject.
    crew.enemy->setHealth(0);
    EXPECT_TRUE(conditionHolds(crew.battle, weak, crew.member.get()));
}

// It stands up again with the next turn.
TEST(SkillRules, KnowABrokenBarrierAsOneThatIsThere) {
    Crew crew;
    const SkillCondition barred = condition(3, {{"badstates", "[63]"}});
    EXPECT_FALSE(conditionHolds(crew.battle, barred, crew.member.get()));
    // Three turns remain but the count is down to 0 of 5, which is what broken means here. The
    // condition must therefore not go by the count alone.
    crew.enemy->abnormalState.barrier = {.turns = 3, .count = 0, .startCount = 5};
    EXPECT_TRUE(conditionHolds(crew.battle, barred, crew.member.get()));
}

TEST(SkillRules, RefuseWhatHasNothingToDo) {
    // Each row puts one state in force, may adjust it through prepare, and then asks whether the
    // effect finds a target. A null prepare leaves the state as putInForce made it.
    const struct {
        const char* name;
        SkillEffect effect;
        K inForce;
        bool (*prepare)(Crew& crew);
        bool isRefused;
    } cases[]{
        {"felling by chance", effect(EffectType::RandomInstantDeath, {{"rate", "1"}}),
         K::NoInstantDeath, nullptr, true},
        {"factors of changed slots",
         effect(EffectType::IncreaseBuff,
                {{"target_abnormal_types", "[158]"}, {"plus_coefficient", "1"}}),
         K::SlotFactorChange,
         [](Crew& crew) {
             crew.battle.field.status.state(K::SlotFactorChange).coefficients = {2, 2, 2};
             return true;
         },
         true},
        {"keeping a bad state", effect(EffectType::KeepState, {{"selectable_states", "[158]"}}),
         K::SlotFactorChange,
         [](Crew& crew) {
             // The assignment both marks the state as a debuff and yields the true that is
             // returned. The next row differs by this mark alone, so the two together show that it
             // decides between refusal and use.
             return crew.battle.field.status.state(K::SlotFactorChange).isDebuff = true;
         },
         true},
        {"keeping a good one", effect(EffectType::KeepState, {{"selectable_states", "[158]"}}),
         K::SlotFactorChange, nullptr, false},
        {"a cure of burns that hurts",
         effect(EffectType::CurePoisonWithDamage,
                {{"abnormal_types", "[104]"}, {"coefficient", "0.1"}}),
         K::EnemyBurn, nullptr, false},
        {"a cut for attackers who aren't there",
         effect(EffectType::DamageCut,
                {{"turn", "3"}, {"coefficient", "0.5"}, {"trademarks", "[4]"}}),
         K::Poison, nullptr, false},
    };
    for (const auto& each : cases) {
        Crew crew;
        // This has to come before prepare, which writes into the very state that is put in force
        // here.
        putInForce(crew.battle, each.inForce, 3);
        if (each.prepare) {
            each.prepare(crew);
        }
        EXPECT_EQ(findsTarget(crew.battle, *crew.member, each.effect), !each.isRefused)
            << each.name;
    }
}

// One gains nothing by it, but the others get their part.
TEST(SkillRules, LetThePlayerPickSomebodyForTheSakeOfTheOthers) {
    QuestFight fight(
        fighterText(1, skillUnder(R"({"type":87,"value":2,"select":1},)"
                                  R"({"type":8,"coefficient":2,"turn":3,"unselect":1})")) +
            "," + fighterText(2, skillUnder(R"({"type":2,"value":1})")),
        {fighterText(11, kLong)});
    // Fighters are counted from 0, so this is the first one's skill. Its second effect carries the
    // unselect mark and is the one that brings the attack up, so finding that state in force shows
    // the skill was not refused for the sake of the first effect.
    fight.use(0);
    ASSERT_TRUE(fight.reachTurn());
    EXPECT_TRUE(fight.field().status.isInForce(K::AttackUp));
}

TEST(SkillRules, OpenTheChoiceOfWhomTheyNameAlone) {
    // One pass names the user and the other does not, yet findsTarget has to agree in both. The
    // difference shows in the outcome: one entry for the user's own id, none for another.
    for (const int named : {2, 3}) {
        Crew crew;
        putInForce(crew.battle, K::Poison, 3);
        const SkillEffect choice =
            effect(EffectType::ChooseCancelled,
                   {{"select_limit", "1"}, {"turn", "3"}, {"character_id", std::to_string(named)}});
        EXPECT_TRUE(findsTarget(crew.battle, *crew.member, choice));
        Outcome outcome;
        // The engine is called directly because the entries of the outcome are needed. The span
        // only views the local effect, which outlives the call.
        SkillEngine(crew.battle).use(*crew.member, {.effects = std::span(&choice, 1)}, outcome);
        EXPECT_EQ(outcome.entries.size(), named == crew.member->parameter.characterId ? 1u : 0u);
    }
}

// As captain he lengthens what the same skill brings, also when it could have struck first.
TEST(SkillRules, ExchangeCaptainsBeforeAllElse) {
    // This leader skill belongs to the second fighter, so it counts only once he has become
    // captain.
    const std::string longer =
        R"("leader_skill":{"effects":[{"type":84,"target_abnormal_types":[1],"turn":1}]},)";
    const std::string exchanges =
        R"({"type":8,"coefficient":2,"turn":2},{"type":99,"turn":5,"target_self":1})";
    const std::string strikesTwo = R"({"type":2,"value":1},)";
    const std::string manyBlows = R"({"type":79,"value":1,"hit":3,"location":"random"},)";
    // Two enemies are asked for and there is one, so the condition of the leading strike fails.
    // The two plain conditions after it keep the places of the other two effects.
    const std::string areTwo = R"({"type":5,"min":2,"max":6},{"type":0},{"type":0})";
    for (const std::string& own :
         {skillUnder(exchanges), skillUnder(strikesTwo + exchanges, areTwo),
          skillUnder(manyBlows + exchanges, areTwo)}) {
        QuestFight fight(
            fighterText(1, R"("leader_skill_active":true,)") + "," + fighterText(2, longer + own),
            {fighterText(11, kLong)});
        fight.use(1);
        ASSERT_TRUE(fight.reachTurn());
        // The skill gives 2 turns and the new captain's leader skill adds 1, which makes 3. The
        // exchange is listed after the attack up, so a result of 2 would mean that the effects had
        // simply run in their written order.
        EXPECT_EQ(fight.field().status.state(K::AttackUp).left(), 3);
    }
}

// The skill strikes first, so its state still finds the captain whom it exchanges for a turn.
TEST(SkillRules, LeaveNoAnswerToACaptainWhomTheyExchange) {
    // The answer's effects are a JSON text held inside a JSON string, hence the escaped quotes.
    const std::string answers = captainWith(
        R"({"type":104,"abnormal_types":[1],"effects":"[{\"type\":11,\"coefficient\":0.5,\"turn\":9}]"})");
    QuestFight fight(fighterText(1, answers) + "," +
                         fighterText(2, skillUnder(R"({"type":2,"value":1,"location":"single"},
                                                 {"type":8,"coefficient":2,"turn":9},
                                                 {"type":99,"turn":1,"target_self":1})")),
                     {fighterText(11, kLong)});
    fight.use(1);
    // Two rounds of strikes let the exchange, which is for 1 turn, run out, so the first fighter
    // is captain again when the states are read.
    fight.strikeWith({0, 1});
    fight.strikeWith({0, 1});
    EXPECT_TRUE(fight.ally(0).parameter.isLeader);
    EXPECT_TRUE(fight.field().status.isInForce(K::AttackUp));
    // The answer would have lasted 9 turns, just like the attack up that is still there. Its
    // absence therefore means that it was never given, not that it has expired.
    EXPECT_FALSE(fight.field().status.isInForce(K::DamageCut));
}

TEST(SkillRules, AskForEachBlowOfABarrage) {
    // Nine blows are announced, but the condition needs at least two enemies and is asked again
    // between them. Once the first enemy falls one is left, and the remaining blows are dropped.
    const std::string barrage = R"({"type":79,"value":1000,"hit":9,"location":"random"})";
    QuestFight fight(fighterText(1, skillUnder(barrage, R"({"type":5,"min":2,"max":6})")),
                     {fighterText(11) + "," + fighterText(12, kLong)});
    fight.use(0);
    ASSERT_TRUE(fight.reachTurn());
    // The blow that has felled the first one was the last.
    EXPECT_FALSE(fight.enemy(0).isAlive());
    EXPECT_LT(fight.lostBy(1), 8000);
}

TEST(SkillRules, CountABarrageAsOneUseOfSeveralSkills) {
    const std::string barrage = R"({"type":79,"value":10,"hit":3,"location":"single"})";
    // One use is allowed for the listed skill. If each of the three blows counted as a use, the
    // barrage would break its own condition midway.
    const std::string once = R"({"type":35,"skill_ids":[1],"count":1})";
    const std::string blow = R"({"type":2,"value":1,"location":"single"},)";
    for (const auto& [first, lost] : {std::pair{skillUnder(barrage, once), 30},
                                      {skillUnder(blow + barrage, R"({"type":0},)" + once), 31}}) {
        QuestFight fight(fighterText(1, first) + "," + fighterText(2, skillUnder(barrage, once)),
                         {fighterText(11, kLong)});
        fight.use(0);
        // Three blows of 10 make 30, and the single blow in front of them makes 31. The loss is
        // read before the turn goes on, so that later strikes can't add to it.
        EXPECT_EQ(fight.lostBy(0), lost);
        ASSERT_TRUE(fight.reachTurn());
        // The second fighter's skill has the same limit, which the first use has already filled,
        // so the tap itself has to be turned down.
        EXPECT_FALSE(fight.run.taps->skill(fight.ally(1)))
            << "its charge would be lost for nothing";
    }
}

// One of the two never holds, whatever is left of their uses.
TEST(SkillRules, AreNotRefusedForTheUsesOfTheCaseThatDoesNotHold) {
    // Writes two conditions with the same effect_index, one on health and one on uses, so that
    // both bind the same effect. The two calls split health at one half: from 0.5 up it is effect
    // 0, below that effect 1, and never both.
    const auto caseOf = [](int effect, const std::string& health) {
        const std::string place = R"("effect_index":)" + std::to_string(effect);
        return R"({"type":1,)" + place + "," + health + R"(},{"type":9,"value":2,)" + place + "}";
    };
    QuestFight fight(fighterText(1, skillUnder(R"({"type":8,"coefficient":2,"turn":3},
                                             {"type":10,"coefficient":2,"turn":3})",
                                               caseOf(0, R"("greater_than_or_equal_to":0.5)") +
                                                   "," + caseOf(1, R"("less_than":0.5)"))),
                     {fighterText(11, kLong)});
    fight.use(0);
    EXPECT_TRUE(fight.field().status.isInForce(K::AttackUp));
}

TEST(SkillRules, AskForTheTurnsOfParalysedEnemies) {
    Crew crew;
    const SkillCondition paralysed = condition(28, {{"badstates", "[135]"}, {"min", "2"}});
    EXPECT_FALSE(conditionHolds(crew.battle, paralysed, crew.member.get()));
    // The paralysis is given for 3 turns, which meets the minimum of 2. Before it there is nothing
    // to count, so the first check fails.
    use(crew, *crew.member, {effect(EffectType::ParalyseEnemy, {{"turn", "3"}, {"rate", "1"}})});
    EXPECT_TRUE(conditionHolds(crew.battle, paralysed, crew.member.get()));
}

// The others have conditions of their own.
TEST(SkillRules, GiveGutsForTheHealthThatTheyAskForThemselves) {
    QuestFight fight(
        fighterText(1, skillUnder(R"({"type":2,"value":1},{"type":41,"turn":3})",
                                  R"({"type":0,"effect_index":0},{"type":0,"effect_index":0},)"
                                  R"({"type":1,"effect_index":1,"greater_than_or_equal_to":0.5})")),
        {fighterText(11, kLong)});
    fight.use(0);
    ASSERT_TRUE(fight.field().status.isInForce(K::Guts));
    // The threshold comes from the condition whose effect_index is 1, that of the guts. The two
    // conditions of effect 0 stand before it in the list, so taking conditions by their place
    // there would pick the wrong one.
    EXPECT_FLOAT_EQ(fight.field().status.state(K::Guts).gutsCondition, 0.5F);
}

// ---- what they do ----

TEST(SkillRules, PassShieldsButNotArmour) {
    Crew crew;
    crew.enemy->parameter.defense = 5000;
    Barrier& barrier = crew.enemy->abnormalState.barrier;
    barrier = {.turns = 9, .count = 3, .startCount = 3, .kind = Barrier::Kind::None};
    const int64_t before = crew.enemy->parameter.health;
    use(crew, *crew.member,
        {effect(EffectType::PiercingDamage, {{"coefficient", "8"},
                                             {"unattributed", "1"},
                                             {"shield_penetration", "1"},
                                             {"location", "all"}})});
    // The defence of 5000 still lowers the damage: the 3000 fit a blow of 8000 less those 5000.
    // The barrier neither stops the blow nor loses one of its 3 counts to it.
    EXPECT_EQ(before - crew.enemy->parameter.health, 3000);
    EXPECT_EQ(barrier.count, 3);
}

TEST(SkillRules, TakeTheWorseFormAlongButNotThePlainOne) {
    // The pairs are tried both ways round because the rule is one-sided: naming Burn also takes
    // SuperBurn, while naming SuperBurn leaves Burn in force.
    const struct {
        K named;
        K inForce;
        bool isTaken;
    } cases[]{{K::Burn, K::SuperBurn, true},
              {K::SuperBurn, K::Burn, false},
              {K::DamageCut, K::CountedDamageCut, true},
              {K::CountedDamageCut, K::DamageCut, false}};
    for (const auto& each : cases) {
        Crew crew;
        putInForce(crew.battle, each.inForce, 3);
        use(crew, *crew.enemy,
            {effect(EffectType::CancelListed, {{"badstates", "[" + number(each.named) + "]"}})});
        EXPECT_EQ(crew.battle.field.status.isInForce(each.inForce), !each.isTaken)
            << number(each.named);
    }
}

TEST(SkillRules, GiveSlotsThatMayComeOnceCaptainsHaveTurnedThem) {
    const struct {
        const char* barred;
        Slot slot;
    } cases[]{{"[2]", Slot::Power}, {"[1]", Slot::Blank}};
    for (const auto& [barred, slot] : cases) {
        Crew crew;
        crew.give(Captain,
                  {effect(CaptainEffect::AutoSlotConvert, {{"from", "[2]"}, {"to", "[1]"}})});
        crew.member->parameter.attribute = Attribute::Technical;
        // Takes the digit after the opening bracket, so a row can bar just one slot with a single
        // digit. The captain turns 2 into 1 first: barring 2 then no longer matters and Power
        // comes, whereas barring 1 hits the turned slot and leaves it Blank.
        putInForce(crew.battle, K::KeptSlots, 3).slots = {barred[1] - '0'};
        use(crew, *crew.member, {effect(EffectType::OwnSlot, {})});
        EXPECT_EQ(crew.member->status.chanceSlot, slot) << barred;
    }
}

TEST(SkillRules, CureAllDeadlyPoisonButTheirOwn) {
    Crew crew;
    const auto other = fighter(Team::Enemies, 1);
    other->abnormalState.deadlyPoisonTurns = 2;
    crew.battle.field.enemies.set(1, other);
    // The poison is for a single enemy, and the target settles which of the two gets it.
    crew.member->target = crew.enemy.get();
    use(crew, *crew.member,
        {effect(EffectType::DeadlyPoison, {{"turn", "3"}, {"value", "10"}, {"location", "single"}}),
         effect(EffectType::CurePoisonWithDamage, {{"coefficient", "0.1"}})});
    // The cure runs in the same skill right after the poison, and must leave the 3 turns just
    // given. The other enemy's older poison ends, and its 9000 health fits a loss of one tenth of
    // 10000.
    EXPECT_EQ(crew.enemy->abnormalState.deadlyPoisonTurns, 3);
    EXPECT_EQ(other->abnormalState.deadlyPoisonTurns, 0);
    EXPECT_EQ(other->parameter.health, 9000);
}

TEST(SkillRules, EndACounterWithAnyTurn) {
    Crew crew;
    use(crew, *crew.enemy, {effect(EffectType::Counter, {{"turn", "5"}})});
    use(crew, *crew.member,
        {effect(EffectType::CancelListed,
                {{"badstates", "[" + number(K::Counter) + "]"}, {"turn", "1"}})});
    // The cancel is for 1 turn against a counter of 5. The counter is not shortened to 4 but ends
    // at once.
    EXPECT_EQ(crew.enemy->abnormalState.counterTurns, 0);
}

// Also what lasts until so much damage was done.
TEST(SkillRules, TakeAllThatTheEnemiesHaveGivenThemselves) {
    Crew crew;
    // The reference points into the battle's own state, so the fields set below take effect there,
    // and the last check sees what the skill has done to it.
    AbnormalState& state = putInForce(crew.battle, K::EnemyAttackUp, 1);
    state.hpCondition = 500;
    state.casterTeam = Team::Enemies;
    use(crew, *crew.member, {effect(EffectType::CancelEnemyAdvantages, {{"turn", "3"}})});
    EXPECT_FALSE(state.isInForce());
}

TEST(SkillRules, DelayAllWhoAreDelayedWhereverTheyStand) {
    Crew crew;
    const auto other = fighter(Team::Enemies, 1);
    crew.battle.field.enemies.set(1, other);
    // The delay itself lists the places 0 and 1. Extending it goes by this list, so both enemies
    // get the 2 turns although the effect says single.
    putInForce(crew.battle, K::Delay, 3).delayTargets = {0, 1};
    use(crew, *crew.member,
        {effect(EffectType::ExtendDelay, {{"turn", "2"}, {"location", "single"}})});
    EXPECT_EQ(crew.enemy->enemyAI.attackTurns, 2);
    EXPECT_EQ(other->enemyAI.attackTurns, 2);
}

TEST(SkillRules, LeaveOrEndFormsWithTheStatesOfTheParty) {
    const struct {
        const char* name;
        SkillEffect effect;
        bool endsForm;
    } cases[]{{"a doubled attack",
               effect(EffectType::DoubleBuff, {{"badstates", "[1]"}, {"coefficient", "1"}}), false},
              {"all good states given up", effect(EffectType::CancelEnemyStates, {}), true}};
    for (const auto& each : cases) {
        Crew crew;
        CharacterForm& form = crew.captain->uniqueAbnormalState;
        // The form names the attack up as the state it is linked to, and that state is marked in
        // turn. Both effects remove the attack up, so the loss of the state alone can't be what
        // ends the form; it depends on which effect took it.
        form.transformTurns = 9;
        form.transformType = static_cast<int>(EffectType::GenericTransform);
        form.transformLinkAbnormalStates = {static_cast<int>(K::AttackUp)};
        putInForce(crew.battle, K::AttackUp, 3).obliterateLinkTransform = true;
        use(crew, *crew.member, {each.effect});
        EXPECT_FALSE(crew.battle.field.status.isInForce(K::AttackUp)) << each.name;
        EXPECT_EQ(form.transformTurns == 0, each.endsForm) << each.name;
    }
}

TEST(SkillRules, MakeToysOfWhoeverDoesNotCarryTheUser) {
    Crew crew;
    const auto third = fighter(Team::Allies, 2);
    crew.battle.field.allies.set(2, third);
    // Rows count from 1 while the places of the allies count from 0, so the third ally, set at
    // place 2, is row 3.
    const auto toyOf = [](int column, int row) {
        return effect(EffectType::TransformToy, {{"turn", "3"},
                                                 {"location", "single"},
                                                 {"positions", "[" + std::to_string(column) + "," +
                                                                   std::to_string(row) + "]"}});
    };
    // The steps build a chain: the captain carries the member, who then carries the third. After
    // the first link both further choices are still open. After the second, the third may not pick
    // the captain, since that would close the chain into a ring.
    use(crew, *crew.captain, {toyOf(1, 2)});
    EXPECT_TRUE(findsTarget(crew.battle, *third, toyOf(1, 1))) << "who carries one himself";
    EXPECT_TRUE(findsTarget(crew.battle, *crew.member, toyOf(1, 3))) << "by a toy";
    use(crew, *crew.member, {toyOf(1, 3)});
    EXPECT_FALSE(findsTarget(crew.battle, *third, toyOf(1, 1))) << "who carries his carrier";
}

// ---- those of enemies ----

TEST(SkillRules, ForgetWhatTheySweepAway) {
    Crew crew;
    TeamStatus& party = crew.battle.field.status;
    party.damageSinceAfterAttack = 100;
    party.exceedTypes = {CharacterType::Fight};
    party.triggeredExceedTypes = {1, 2};
    putInForce(crew.battle, K::AttackUp, 3);
    use(crew, *crew.enemy, {effect(EffectType::SuperCancel, {{"obliterate_exceed", "1"}})});
    // Both the damage counted so far and the list of triggered types have to be cleared. What
    // becomes of exceedTypes is not checked here.
    EXPECT_EQ(party.damageSinceAfterAttack, 0);
    EXPECT_TRUE(party.triggeredExceedTypes.empty());
}

TEST(SkillRules, FellAPartyWhoseGutsHaveHeldOnce) {
    for (const int blows : {1, 2}) {
        Crew crew;
        putInForce(crew.battle, K::Guts, 3);
        // Each copy of the effect is one blow within the same use. The guts leave 1 health after
        // the first, and the second brings it to 0 even though they were given for 3 turns.
        use(crew, *crew.enemy,
            std::vector<SkillEffect>(
                blows, effect(EffectType::FixedDamage, {{"value", "20000"}, {"location", "all"}})));
        EXPECT_EQ(crew.battle.field.status.teamHp, blows == 1 ? 1 : 0);
    }
}

TEST(SkillRules, DrawANewAttributeBesideTheOwnOne) {
    Crew crew;
    crew.enemy->parameter.attribute = Attribute::Power;
    crew.enemy->parameter.changedAttribute = Attribute::Speed;
    // Two attributes are offered and the enemy's own, Power, drops out, so Speed is certain
    // despite the draw. Speed is also the changed attribute, which shows that this one does not
    // bar a choice.
    use(crew, *crew.enemy, {effect(EffectType::AttributeChange, {{"to_trademarks", "[1,3]"}})});
    EXPECT_EQ(crew.enemy->parameter.attribute, Attribute::Speed);
}

}  // namespace
}  // namespace Quest
