#include <gtest/gtest.h>

#include "battle/actors/BattleSave.h"
#include "battle/rules/Slots.h"
#include "battle/special/CaptainActions.h"
#include "tests/battle/FighterTexts.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/QuestFight.h"

// What counts from one turn or wave to the next, and in what order it passes.
namespace Quest {
namespace {

const std::string kMapHurts = R"(,"map_effect":{"map_type":1,"turn":{"effects":[
    {"type":1,"value":500,"location":"ally"}]}})";
const std::string kOneSlot = R"(,"chance_slot_rate":[{"type":1,"frequency":1}])";

std::string strikes(int damage) {
    return R"("attack_damage":)" + std::to_string(damage) +
           R"(,"ai":{"attack_interval":1,"start_at":1},)";
}

int64_t healthLeft(QuestFight& fight) {
    return fight.field().status.teamHp;
}
int64_t lostByFirst(QuestFight& fight) {
    return fight.lostBy(0);
}

// One may use his skill in the first turn; in each turn one strikes.
struct Passing {
    const char* name;
    std::string allies;
    std::vector<std::string> waves;
    int user;
    int striker;
    int turns;
    int64_t (*result)(QuestFight& fight);
    int64_t expected;
    std::string quest = "";
};

constexpr int kNobody = -1;

TEST(PassingTurns, EachThingHasItsPlace) {
    const Passing cases[]{
        {"revenge goes by the health that the blow has left",
         fighterText(1, captain(R"({"type":26,"coefficient":1})",
                                R"({"type":1,"less_than_or_equal_to":0.5})")),
         {fighterText(11, kLong + strikes(1800))},
         kNobody,
         0,
         1,
         lostByFirst,
         2800},
        {"a full party is seen to be one as the battle begins",
         fighterText(1, captain(R"({"type":18,"value":3})",
                                R"({"type":1,"greater_than_or_equal_to":0.5})") +
                            skill(R"({"type":2,"value":1})", 5)),
         {fighterText(11, kLong)},
         kNobody,
         0,
         1,
         [](QuestFight& fight) -> int64_t { return fight.ally(0).skill.remainingTurns; },
         1},
        {"a captain who was strengthened for one turn makes the slots of no other",
         fighterText(1, captain(R"({"type":56,"from":[1],"to":[5]})", R"({"type":8})") +
                            skill(R"({"type":119,"turn":1},{"type":2,"value":1})")),
         {fighterText(11, kLong)},
         0,
         0,
         1,
         [](QuestFight& fight) { return static_cast<int64_t>(fight.ally(0).status.chanceSlot); },
         static_cast<int64_t>(slotOf(1, Attribute::None)),
         kOneSlot},
        {"the price of a strong form is answered in the turn that it opens",
         fighterText(1, captain(R"({"type":89,"max_renko_count":9,"reduce_hp_percent":0.2},
                                   {"type":74,"condition_type":4,"rate":0.5})") +
                            skill(R"({"type":5,"value":1000})")),
         {fighterText(11, kLong + strikes(600))},
         kNobody,
         0,
         1,
         healthLeft,
         2200},
        {"a turn's beginning still knows the skill of the last one",
         fighterText(1, captain(R"({"type":102,"check_type":[1],
                                    "effects":"[{\"type\":8,\"coefficient\":2,\"turn\":3}]"})",
                                R"({"type":6,"skill_ids":[1]},{"type":18})") +
                            skill(R"({"type":11,"coefficient":0.1,"turn":3})")),
         {fighterText(11, kLong)},
         0,
         0,
         1,
         [](QuestFight& fight) -> int64_t {
             return fight.field().status.isInForce(StateKind::AttackUp);
         },
         1},
        {"what the map takes behind a wave counts in the next one",
         fighterText(1, captain(R"({"type":1,"coefficient":3})",
                                R"({"type":20,"stock_type":1,"min":1,"max":9999})")),
         {fighterText(11), fighterText(12, kLong)},
         kNobody,
         0,
         2,
         lostByFirst,
         3000,
         kMapHurts},
        {"the souls of a won wave heal before the map hurts",
         fighterText(1, captain(R"({"type":17,"coefficient":0.1},{"type":60,"coefficient":1})")),
         {fighterText(11), fighterText(12, kLong)},
         kNobody,
         0,
         1,
         healthLeft,
         300 + 300 - 500,
         kMapHurts},
        {"a captain counts the turn that frees him also where it wins the wave",
         fighterText(
             1, captain(R"({"type":1,"coefficient":3})", R"({"type":23,"turn_stock":1,"min":1})")),
         {fighterText(11, R"("initial_ability":{"effects":[
              {"type":36,"turn":1,"location":"all"}]},)"),
          fighterText(12, kLong)},
         kNobody,
         0,
         2,
         lostByFirst,
         3000},
        {"a captain goes by the damage of the turn that has won the wave",
         fighterText(1, captain(R"({"type":5,"value":500},{"type":17,"coefficient":0.1})",
                                R"({"type":11,"value_greater_than":0})")),
         {fighterText(11), fighterText(12, kLong)},
         kNobody,
         0,
         1,
         healthLeft,
         300 + 500},
        {"what a captain gives as a wave opens has its price",
         fighterText(1, captain(R"({"type":80,"wave_count":1,"effects":
             "[{\"type\":52,\"turn\":5,\"location\":\"single\"}]"})")) +
             "," + fighterText(2),
         {fighterText(11, kLong)},
         kNobody,
         1,
         1,
         [](QuestFight& fight) -> int64_t { return fight.ally(0).isBound(); },
         1},
        {"so has a form that ends",
         fighterText(1, captain("") + skill(R"({"type":124,"turn":1,"after_effects":
             "[{\"type\":52,\"turn\":5,\"location\":\"single\"}]"})")) +
             "," + fighterText(2),
         {fighterText(11, kLong)},
         0,
         1,
         1,
         [](QuestFight& fight) -> int64_t { return fight.ally(0).isBound(); },
         1},
        {"so has each step of a count-down",
         fighterText(1, captain("") + skill(R"({"type":217,"turn":3,"effects1":
             "[{\"type\":52,\"turn\":5,\"location\":\"single\"}]"})")) +
             "," + fighterText(2),
         {fighterText(11, kLong)},
         0,
         1,
         1,
         [](QuestFight& fight) -> int64_t { return fight.ally(0).isBound(); },
         1},
        {"a count-down that can't be paid is regretted",
         fighterText(1, captain("") + skill(R"({"type":217,"turn":3,"consume_hp_rate":1,
             "disadvantage_effects":"[{\"type\":52,\"turn\":5,\"location\":\"single\"}]"})")) +
             "," + fighterText(2),
         {fighterText(11, kLong)},
         0,
         1,
         1,
         [](QuestFight& fight) -> int64_t { return fight.ally(0).isBound(); },
         1},
        {"nobody gets hungry by a turn in which he was a toy",
         fighterText(1, captain(R"({"type":55,"turn":2})")) + "," +
             fighterText(2, skill(R"({"type":167,"turn":1,"positions":"[1,1]","chain":0.3})")),
         {fighterText(11, kLong)},
         1,
         1,
         2,
         [](QuestFight& fight) -> int64_t { return fight.ally(0).isHungry(); },
         0},
    };
    for (const Passing& each : cases) {
        SCOPED_TRACE(each.name);
        QuestFight fight(each.allies, each.waves, each.quest);
        if (each.user != kNobody) {
            fight.use(each.user);
        }
        for (int turn = 0; turn < each.turns; ++turn) {
            fight.strikeWith({each.striker});
        }
        EXPECT_EQ(each.result(fight), each.expected);
    }
}

TEST(PassingTurns, TheSoulsOfAWonWaveHealOnceTheyHaveArrived) {
    const PlayerDatabase player;
    QuestFight fight(
        fighterText(1, captain(R"({"type":17,"coefficient":0.1},{"type":60,"coefficient":1})")),
        {fighterText(11), fighterText(12, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    fight.run.isKept = true;
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    ASSERT_TRUE(fight.reach([&] { return fight.run.waits->any({Wait::TurnDamage}); }));
    const std::optional<BattleSave> kept = loadKeptBattle();
    ASSERT_TRUE(kept);
    EXPECT_EQ(kept->enemies.front().status.actionState, ActionState::Dead) << "the wave stays won";
    ASSERT_TRUE(fight.reach([&] { return fight.field().status.teamHp > 300; }));
    EXPECT_FALSE(fight.run.waits->any({Wait::TurnDamage}));
}

// It has to hold as a turn begins, and still when he jumps.
TEST(PassingTurns, ACaptainMayJumpFromTheTurnOnThatFindsHisConditionMet) {
    QuestFight fight(
        fighterText(1, captain(R"({"type":48})", R"({"type":29,"badstates":[2],"min":1})") +
                           skill(R"({"type":10,"coefficient":2,"turn":2})")) +
            "," + fighterText(2),
        {fighterText(11, kLong)});
    fight.use(0);
    ASSERT_TRUE(fight.reachTurn());
    for (const CaptainEffect offered :
         {CaptainEffect::None, CaptainEffect::Jump, CaptainEffect::None}) {
        EXPECT_EQ(captainActionOf(fight.battle(), fight.ally(0)), offered);
        fight.strikeWith({1});
    }
}

// The sound of new targets is due then.
TEST(PassingTurns, HelpThatComesAsATurnBeginsIsHeardInThatTurn) {
    const std::string calls = R"({"type":68,"help_id":[12],"positions":[1,2]})";
    QuestFight fight(fighterText(1), {enemy(11, answer(R"("type":3)", calls))},
                     R"(,"help_enemies":[)" + fighterText(12, kLong) + "]");
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.field().enemies.at(1));
    EXPECT_FALSE(fight.battle().memory.hasHelpCome);
}

}  // namespace
}  // namespace Quest
