/*
 * Checks when enemies act in return, whom they aim at and how often they strike. The first test
 * sets up an enemy's behaviour by hand and calls `reactToSkill` directly. The others describe both
 * sides in JSON, start something with `use` or `strikeWith`, and let the battle come back to the
 * player's turn before they look. Most results are read from the team's health: a fighter brings
 * 1000 unless told otherwise, so 990 stands for exactly one blow of 10.
 */
#include "battle/flow/QuestEnemyAI.h"
#include "battle/run/BattleEvents.h"
#include "battle/skills/SkillEngine.h"
#include "battle/taps/Targets.h"
#include "data/deck/TeamSkills.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/FighterTexts.h"
#include "tests/battle/InForce.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/QuestFight.h"

namespace Quest {
namespace {

using EnemyAnswersTest = BattleScreen;

TEST_F(EnemyAnswersTest, ComeToSkillsOfThePlayersTurn) {
    open(battleAnswer());
    EnemyBehavior behaviour;
    behaviour.trigger.type = BehaviorTrigger::OnSkill;
    behaviour.trigger.triggerSkillTypes = {1};
    // The latest skill fits the trigger in all cases, so only the state and the kind of skill
    // decide.
    battle().memory.latestSkill.effects = {effect(1)};
    enemy(0).enemyAI.behaviors = {behaviour};
    // Counts stand beside the behaviours by index, so both lists need the same length.
    enemy(0).enemyAI.behaviorCounts = {1};
    // The one case that is answered stands last, so nothing that the answer changes can reach the
    // others.
    const struct {
        DirectorState state;
        SkillKind kind;
        bool isAnswered;
    } cases[]{{DirectorState::AutoActivate, SkillKind::Skill, false},
              {DirectorState::PlayerTurn, SkillKind::Versus, false},
              {DirectorState::PlayerTurn, SkillKind::Change, false},
              {DirectorState::PlayerTurn, SkillKind::CoopAction, false},
              {DirectorState::PlayerTurn, SkillKind::Skill, true}};
    for (const auto& [state, kind, isAnswered] : cases) {
        // The state is entered anew for each case, as the check below reads the answer from the
        // state itself.
        run().logic->enter(state);
        run().enemyAI->reactToSkill(FinishSkill{&ally(0), kind});
        EXPECT_EQ(run().logic->state() == DirectorState::SkillBreaking, isAnswered)
            << static_cast<int>(state) << " " << static_cast<int>(kind);
    }
}

// ---- as the server tells of them ----

const std::string kStronger = R"({"type":8,"coefficient":2,"turn":9})";
const std::string kHealsMore = R"({"type":10,"coefficient":2,"turn":9})";

// This has no braces of its own, because it is put inside a trigger object. The 8 is the effect
// type of `kStronger`, so whoever uses that skill sets it off.
const std::string kAnswersStrength = R"("type":5,"trigger_skill_type":[8])";

TEST(EnemiesInBattle, AnswerASkillOnceWithAllTheirActs) {
    const std::string one = answer(kAnswersStrength, blow(10));
    const std::string act = R"({"behavior_type":2,"effects":[)" + blow(10) + "]}";
    // Two enemies with one act each, or one enemy with two acts, take 2 * 10 = 20. In the last
    // case one enemy has two behaviours that the skill could set off, and only the first answers:
    // 10 are lost, not 110.
    const struct {
        const char* name;
        std::string enemies;
        int lost;
        bool isOfShip = false;
    } cases[]{
        {"two enemies", enemy(11, one) + "," + enemy(12, one), 20},
        {"two acts",
         enemy(11, R"({"trigger":{)" + kAnswersStrength + R"(},"count":-1,"acts":[)" + act + "," +
                       act + "]}"),
         20},
        {"the ship", enemy(11, one) + "," + enemy(12, one), 20, true},
        {"a skill that also brings a state",
         enemy(11, one + "," + answer(R"("type":7,"abnormal_states":[1])", blow(100))), 10},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        QuestFight fight(
            fighterText(1, skill(kStronger)), {each.enemies},
            R"(,"ship":{"ability":{"interval":5,"start_at":0,"effects":[)" + kStronger + "]}}");
        ASSERT_TRUE(fight.reachTurn());
        // The ship's skill is made ready by hand. It has the same effect as the ally's, so the
        // enemies' trigger fits both.
        fight.field().status.shipTurnsLeft = 0;
        EXPECT_TRUE(each.isOfShip ? fight.run.taps->shipSkill()
                                  : fight.run.taps->skill(fight.ally(0)));
        // The skill must have ended before the turn is waited for, or the health could be read
        // ahead of the answers.
        ASSERT_TRUE(fight.reach([&] { return !fight.run.waits->any({Wait::Skill}); }));
        ASSERT_TRUE(fight.reachTurn());
        EXPECT_EQ(fight.field().status.teamHp, 1000 - each.lost);
    }
}

TEST(EnemiesInBattle, AnswerWhatASkillHasDoneAlone) {
    const std::string barrage = R"({"type":79,"value":1000,"hit":9,"location":"random"})";
    // `answered` is the effect type that the enemy listens for. What held as the skill began is
    // what counts: a barrage is answered though its condition has ended since, while the effect
    // behind it is not, though its own condition holds by then.
    const struct {
        const char* name;
        std::string skill;
        int answered;
        bool isAnswered;
    } cases[]{
        {"a barrage that has ended its own condition",
         R"({"effects":[)" + barrage + R"(],"conditions":[{"type":5,"min":2,"max":6}]})", 79, true},
        {"a barrage behind another blow",
         R"({"effects":[{"type":2,"value":1,"location":"single"},)" + barrage + "]}", 79, true},
        {"a barrage whose condition has come to hold too late",
         R"({"effects":[)" + barrage + R"(,{"type":78,"coefficient":1,"hit":1,"location":"random"}],
             "conditions":[{"type":5,"min":1,"max":6},{"type":5,"min":1,"max":1}]})",
         78, false},
        {"a gift for a chosen one that is in force already",
         R"({"effects":[{"type":2,"value":1},{"type":8,"coefficient":2,"turn":1,"select":1}]})", 8,
         false},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        const std::string trigger =
            R"("type":5,"trigger_skill_type":[)" + std::to_string(each.answered) + "]";
        // `substr(1)` drops the opening brace of the skill, so that its fields follow the interval
        // in the same object. Its closing brace then closes the ability.
        const std::string second =
            R"("ability_id":2,"ability":{"interval":9,"start_at":0,)" + each.skill.substr(1) + ",";
        QuestFight fight(fighterText(1, skill(kStronger)) + "," + fighterText(2, second),
                         {fighterText(11) + "," + enemy(12, answer(trigger, blow(10)))});
        // The gift in the last case must find its state in force already, so the first ally brings
        // it a turn earlier.
        if (!each.isAnswered) {
            fight.use(0);
            ASSERT_TRUE(fight.reachTurn());
        }
        // Read only now, since in the last case the enemy listens for type 8 and may have struck
        // at the first ally's skill already.
        const int64_t before = fight.field().status.teamHp;
        fight.use(1);
        ASSERT_TRUE(fight.reachTurn());
        EXPECT_EQ(before - fight.field().status.teamHp, each.isAnswered ? 10 : 0);
    }
}

// The same skill has blown away whoever was drawn as it began, or not.
TEST(EnemiesInBattle, BindSomebodyElseWhereWhoeverWasDrawnHasGone) {
    // Several seeds let the draw fall differently. Whoever is drawn at first, the bind has to end
    // on the one who is still there.
    for (const int seed : {1, 2, 3, 4}) {
        QuestFight fight(
            fighterText(1, skill(kStronger)) + "," + fighterText(2),
            {enemy(11, answer(kAnswersStrength, R"({"type":73,"turn":2,"positions":[1,1]},)"
                                                R"({"type":13,"location":"random","turn":2})"))});
        // The seed must be set before the skill is used, because the enemy's draw comes with its
        // answer.
        fight.battle().random = BattleRandom(seed);
        fight.use(0);
        ASSERT_TRUE(fight.reachTurn());
        EXPECT_TRUE(fight.ally(0).isBlownAway());
        EXPECT_TRUE(fight.ally(1).isBound()) << seed;
    }
}

TEST(EnemiesInBattle, KnowTheSecondOfTwoStatesWhereItStandsForTheFirst) {
    QuestFight fight(fighterText(1, skill(kStronger)),
                     {enemy(11, answer(R"("type":7,"abnormal_states":[23])", blow(10)))});
    // The ally's skill brings only an effect of type 8, so the state that the trigger asks for is
    // put in force by hand.
    putInForce(fight.battle(), StateKind::SecondAilmentDamageUp, 5);
    fight.use(0);
    ASSERT_TRUE(fight.reachTurn());
    EXPECT_EQ(fight.field().status.teamHp, 990);
}

// They sweep away what a captain's answer has brought. One waits for that very state.
TEST(EnemiesInBattle, AnswerASkillAfterTheCaptains) {
    const std::string cut = captainWith(R"({"type":105,"effects":)"
                                        R"("[{\"type\":11,\"coefficient\":0.5,\"turn\":9}]"})");
    // In the second case the skill brings type 10 and the enemy waits for state 3. Only the
    // captain's answer can bring that, so an enemy that was asked before the captain would not
    // act.
    const struct {
        std::string skill;
        std::string trigger;
    } cases[]{{kStronger, kAnswersStrength}, {kHealsMore, R"("type":7,"abnormal_states":[3])"}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.trigger);
        QuestFight fight(fighterText(1, cut + skill(each.skill)),
                         {enemy(11, answer(each.trigger, R"({"type":45})"))});
        fight.use(0);
        ASSERT_TRUE(fight.reachTurn());
        // Both states must be gone. If the enemy came first, the captain's cut would be put in
        // force after the sweep and remain.
        EXPECT_FALSE(fight.field().status.isInForce(StateKind::AttackUp));
        EXPECT_FALSE(fight.field().status.isInForce(StateKind::DamageCut));
    }
}

TEST(EnemiesInBattle, StrikeOnceWhoStandsUpAgain) {
    QuestFight fight(fighterText(1), {enemy(11, answer(R"("type":3)", blow(10)))});
    ASSERT_TRUE(fight.reachTurn());
    // Less than the blow of 10, so the enemy's next act fells the party.
    fight.field().status.teamHp = 5;
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    ASSERT_TRUE(fight.reach(DirectorState::QuestEnd));
    fight.run.events->send(Revival{Revival::Way::Anew});
    ASSERT_TRUE(fight.reachTurn());
    // The party stands up with its full 1000 and is struck once. An act that was repeated after
    // the revival would leave 980.
    EXPECT_EQ(fight.field().status.teamHp, 990);
}

// What an act puts off an attack by, in turns.
TEST(EnemiesInBattle, StrikeInTheirRhythm) {
    // The enemy strikes for 100 in every third turn, beginning with the first. The behaviours of a
    // case are added to that rhythm.
    const auto strikes = [](const std::string& behaviours) {
        return fighterText(11, kLong +
                                   R"("attack_damage":100,"ai":{"attack_interval":3,)"
                                   R"("start_at":0,"behaviors":[)" +
                                   behaviours + "]},");
    };
    // An attack takes 100 and an act 1, so the sums tell them apart. Where the act stands for the
    // attack, two acts cost 2 in the first round, a third makes 3, and the third round adds 1 +
    // 100 to reach 104. The charm puts the attack off by one round. With a second attack, 1 + 100
    // = 101 shows that the act replaced only the first. Two plain attacks make 200, as the
    // coefficient of 3 has touched neither.
    const struct {
        const char* name;
        std::string behaviours;
        int charmed;
        // The sum lost since the beginning, as it stands after each of the three rounds, not the
        // loss of a single round.
        std::vector<int> lost;
    } cases[]{
        {"without an act", "", 0, {100, 100, 100}},
        {"an act that stands for the attack",
         answer(R"("type":3)", blow(1), R"(,"act_finish":true)"),
         0,
         {2, 3, 104}},
        {"charmed for two blows as he is about to", "", 2, {0, 100, 100}},
        {"a second attack, and an act that stands for the first",
         R"({"trigger":{"type":0},"count":-1,"acts":[{"behavior_type":3}]},)" +
             answer(R"("type":0)", blow(1), R"(,"act_finish":true)"),
         0,
         {101, 101, 101}},
        {"a second attack, for which the first one has left nothing of a charge",
         R"({"trigger":{"type":0},"count":-1,"acts":[{"behavior_type":3}]},)"
         R"({"trigger":{"type":0},"count":-1,"acts":[{"behavior_type":4,"coefficient":3}]})",
         0,
         {200, 200, 200}},
        {"a last attack",
         R"({"trigger":{"type":0},"count":1,"acts":[{"behavior_type":2,"effects":[)"
         R"({"type":33,"turn":-1}]}]})",
         0,
         {100, 100, 100}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        QuestFight fight(fighterText(1, R"("health":5000,)"), {strikes(each.behaviours)});
        ASSERT_TRUE(fight.reachTurn());
        // The charm is set once the turn has come, so it meets the attack that is due in the first
        // round.
        fight.enemy(0).abnormalState.amoramTurns = each.charmed;
        for (const int lost : each.lost) {
            fight.strikeWith({0});
            EXPECT_EQ(5000 - fight.field().status.teamHp, lost);
        }
    }
}

// He falls in the first turn with two left.
TEST(EnemiesInBattle, BeginTheirRhythmAnewOnceALastActHasSavedThem) {
    const std::string heals =
        answer(R"("type":4)", R"({"type":5,"value":9000,"location":"single"})");
    QuestFight fight(fighterText(1, R"("health":5000,)") + "," + fighterText(2),
                     {fighterText(11, R"("attack_damage":100,"ai":{"attack_interval":5,)"
                                      R"("start_at":2,"behaviors":[)" +
                                          heals + "]},")});
    fight.strikeWith({0, 1});
    ASSERT_TRUE(fight.enemy(0).isStanding());
    // He must live through five more rounds of blows, since another fall would begin his rhythm
    // anew again. The maximum is raised first, so that the new health lies within it.
    fight.enemy(0).setMaxHealth(1'000'000);
    fight.enemy(0).setHealth(1'000'000);
    // He fell in turn 1 and has an interval of 5, so he strikes at the end of turn 6. Up to then
    // the party keeps its 5000 + 1000. Had the old count gone on, he would have struck sooner.
    for (int turn = 2; turn <= 6; ++turn) {
        EXPECT_EQ(fight.field().status.teamHp, 6000) << turn;
        fight.strikeWith({0, 1});
    }
    // Exactly one attack of 100 has landed in the last of these rounds.
    EXPECT_EQ(fight.field().status.teamHp, 5900);
}

TEST(EnemiesInBattle, FindGutsInEachOfTheirPhases) {
    const std::string guts = captainWith(R"({"type":8})");
    const std::string allies =
        fighterText(1, guts + skill(kStronger)) + "," + fighterText(2, skill(kHealsMore));
    const std::string deadly = blow(9'000'000);
    // In the first case two enemies answer two different skills of the same turn, each with a
    // deadly blow. In the second, one enemy attacks twice in its own turn. The guts have to hold
    // against both strikes, so the second one meets a party with 1 health left.
    const struct {
        const char* name;
        std::string enemies;
        bool isAnswer;
    } cases[]{
        {"two answers",
         enemy(11, answer(R"("type":5,"trigger_skill_type":[8])", deadly)) + "," +
             enemy(12, answer(R"("type":5,"trigger_skill_type":[10])", deadly)),
         true},
        {"a second attack",
         enemy(11, R"({"trigger":{"type":0},"count":-1,"acts":[{"behavior_type":3}]})", 1), false},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        QuestFight fight(allies, {each.enemies});
        ASSERT_TRUE(fight.reachTurn());
        if (each.isAnswer) {
            fight.use(0);
            fight.use(1);
        } else {
            // With 2 left, the final 1 shows that the strikes did land and were stopped there.
            fight.field().status.teamHp = 2;
            fight.strikeWith({0});
        }
        EXPECT_TRUE(fight.reachTurn());
        EXPECT_EQ(fight.field().status.teamHp, 1);
    }
}

TEST(EnemiesInBattle, MeetTheCrewsGutsInTheFirstTurn) {
    QuestFight fight(fighterText(1), {enemy(11, answer(R"("type":3)", blow(9'000'000)))});
    ASSERT_TRUE(fight.reach(DirectorState::WaveBattleStart));
    // This is set after the battle has been built and before the first turn comes, since the
    // enemy's blow falls between the two.
    fight.battle().evaluators.crew[TEAM_SKILL_GUTS] = 100;
    ASSERT_TRUE(fight.reachTurn());
    EXPECT_EQ(fight.field().status.teamHp, 1);
}

// They hold for a party that has half of its health, and also where they have saved it just before.
TEST(EnemiesInBattle, MeetGutsInTheirFirstStrikeThoughTheyHaveHurtAsTheyCame) {
    const std::string guts =
        captainWith(R"({"type":8})", R"({"type":1,"greater_than_or_equal_to":0.5})");
    // The first damage leaves 400 of 1000, which is less than the half that the guts ask for. The
    // second would fell the party and is itself met by them. In both cases the strike of 9000 that
    // follows must still leave 1.
    for (const int damage : {600, 9000}) {
        QuestFight fight(
            fighterText(1, guts),
            {fighterText(11,
                         R"("initial_ability":{"effects":[)" + blow(damage) + "]}," + kLong +
                             behaves(answer(R"("type":1)", blow(9000), R"(,"act_finish":true)")))});
        ASSERT_TRUE(fight.reachTurn()) << damage;
        EXPECT_EQ(fight.field().status.teamHp, 1);
    }
}

TEST(EnemiesInBattle, CallHelpersWhoBeginOnce) {
    const auto begins = [](const std::string& effect) {
        return R"("initial_ability":{"effects":[)" + effect + "]},";
    };
    // The helper is called by the first ability of an enemy and has a first ability of its own. A
    // loss of 10 means that it ran once; twice would leave 980.
    QuestFight fight(fighterText(1),
                     {fighterText(11, begins(R"({"type":68,"help_id":[17],"positions":[2,1]})"))},
                     R"(,"help_enemies":[)" + fighterText(17, begins(blow(10))) + "]");
    ASSERT_TRUE(fight.reachTurn());
    EXPECT_EQ(fight.field().status.teamHp, 990);
}

// The first to fall has done himself good before, and still strikes one of the party.
TEST(EnemiesInBattle, AimTheirLastEffectsAnew) {
    QuestFight fight(
        fighterText(1, R"("health":5000,)"),
        {fighterText(11, R"("initial_ability":{"effects":[{"type":8,"coefficient":2,"turn":9}]},)"
                         R"("ai":{"attack_interval":99,"start_at":99,"dying_effects":)"
                         R"([{"type":2,"value":1000,"location":"single"}]},)") +
         "," + fighterText(12)});
    // Attacks are 99 turns away, so whatever the party loses comes from the dying effect.
    fight.strikeWith({0});
    ASSERT_FALSE(fight.enemy(0).isStanding());
    // The blow of 1000 went to the party. Had he kept himself as the target from his first
    // ability, 5000 would remain.
    EXPECT_EQ(fight.field().status.teamHp, 4000);
}

// He heals himself as an ally fells him, but not when poison does.
TEST(EnemiesInBattle, AnswerOnlyWhoHasFelledThemNow) {
    const std::string heals =
        answer(R"("type":4)", R"({"type":5,"value":500,"location":"single"})",
               R"(,"conditions":[{"type":0,"target":7,"attacked_from_ally":1}])");
    QuestFight fight(fighterText(1, skill(R"({"type":16,"value":600,"turn":9})")),
                     {fighterText(11, behaves(heals)) + "," + fighterText(12, kLong)});
    // The poison of 600 outweighs the 500 that he heals himself, so it can fell him while the ally
    // is busy elsewhere.
    fight.use(0);
    // In the first round the ally strikes him and he stands up again. In the second the ally
    // strikes the other enemy and the poison fells him; the earlier blow must no longer count as
    // its cause.
    for (const int struck : {0, 1}) {
        ASSERT_TRUE(fight.reachTurn());
        moveCursor(fight.battle(), &fight.enemy(struck));
        fight.strikeWith({0});
        EXPECT_EQ(fight.enemy(0).isStanding(), struck == 0);
    }
}

TEST(EnemiesInBattle, CallSomebodyToTheirOwnPlaceAsTheyFallThoughAllAreTaken) {
    const std::string calls = R"({"type":68,"help_id":[17],"positions":[1,1]})";
    // Nothing else comes of an act behind it, nor of new health.
    for (const std::string& next :
         {std::string(), R"(]},{"behavior_type":2,"effects":[)" + blow(10),
          std::string(R"(,{"type":5,"value":400,"location":"single"})")}) {
        SCOPED_TRACE(next);
        // The text in `next` goes on inside the list of effects. It either closes that act and
        // opens a second one, or adds a healing effect to the same act.
        std::string enemies = enemy(11, answer(R"("type":4)", calls + next));
        // With these five all six places are taken, so the helper can only come to the place of
        // whoever falls.
        for (int id = 12; id <= 16; ++id) {
            enemies += "," + fighterText(id);
        }
        QuestFight fight(fighterText(1, R"("attack_damage":1000000,)"), {enemies},
                         R"(,"help_enemies":[)" + fighterText(17) + "]");
        ASSERT_TRUE(fight.reachTurn());
        // He is held on to here, because `enemy(0)` is the helper once the strike is over.
        const engine::Ref<Actor> fallen(&fight.enemy(0));
        moveCursor(fight.battle(), fallen.get());
        fight.strikeWith({0});
        EXPECT_EQ(fight.enemy(0).parameter.userCharacterId, 17u);
        // Five others and the helper make six. The fallen one is not among them, even where his
        // act would have healed him.
        EXPECT_EQ(fight.field().enemies.count(&Actor::isStanding), 6);
        EXPECT_TRUE(fight.reach([&] { return fallen->isDead(); }));
    }
}

// Not himself, and nobody where he stands alone.
TEST(EnemiesInBattle, AnswerTheNeighboursOfWhoHasUsedASkill) {
    const std::string binds =
        answer(kAnswersStrength, R"({"type":65,"turn":5,"location":"all","revenge_type":4})",
               R"(,"conditions":[{"type":0,"target":11,"attacked_from_ally":1}])");
    // Fighter 2 stands beside the first one, fighter 3 does not. The bind must reach the first and
    // leave the second alone.
    for (const bool isAlone : {false, true}) {
        QuestFight fight(fighterText(1, skill(kStronger)) + "," + fighterText(isAlone ? 3 : 2),
                         {enemy(11, binds)});
        fight.use(0);
        ASSERT_TRUE(fight.reachTurn());
        const auto isBound = [&](int place) {
            return fight.ally(place).abnormalState.skillBindTurns > 0;
        };
        // The user set off the answer but is spared, as this kind of revenge goes to those beside
        // him.
        EXPECT_FALSE(isBound(0));
        EXPECT_EQ(isBound(1), !isAlone);
    }
}

TEST(EnemiesInBattle, OnlyActWhenTheyStrikeFirstThoughTheyAreCharmed) {
    QuestFight fight(fighterText(1, R"("health":5000,)"),
                     {enemy(11, answer(R"("type":1)", blow(10)))});
    ASSERT_TRUE(fight.reach(DirectorState::WaveBattleStart));
    Outcome outcome;
    const SkillEffect charm = effect(170, {{"turn", "3"}, {"location", "all"}});
    // The charm is applied directly, because the enemy strikes before the player gets a turn to
    // use a skill.
    SkillEngine(fight.battle()).apply(fight.ally(0), charm, outcome);
    // If the charm had not taken hold, the result below would prove nothing about charmed enemies.
    ASSERT_GT(fight.enemy(0).abnormalState.amoramTurns, 0);
    ASSERT_TRUE(fight.reachTurn());
    // Only the act's blow of 10 is missing. The charm has not held it back, and no attack has
    // followed it.
    EXPECT_EQ(fight.field().status.teamHp, 4990);
}

TEST(EnemiesInBattle, AnswerWhoHasUsedASkillThoughItMadeHimCaptain) {
    const std::string becomesCaptain = R"({"type":99,"turn":3,"target_self":1})";
    QuestFight fight(
        fighterText(1, R"("leader_skill_active":true,)") + "," +
            fighterText(2, skill(becomesCaptain)),
        {enemy(11, answer(R"("type":5,"trigger_skill_type":[99])",
                          R"({"type":65,"turn":5,"location":"all","revenge_type":1})",
                          R"(,"conditions":[{"type":0,"target":11,"attacked_from_ally":1}])"))});
    ASSERT_TRUE(fight.reachTurn());
    // Both are taken before the skill changes the captain, so the checks below speak of the same
    // two fighters whatever the places hold by then.
    const Actor& user = fight.ally(1);
    const Actor& captain = fight.ally(0);
    fight.use(1);
    ASSERT_TRUE(fight.reachTurn());
    EXPECT_GT(user.abnormalState.skillBindTurns, 0);
    EXPECT_EQ(captain.abnormalState.skillBindTurns, 0);
}

}  // namespace
}  // namespace Quest
