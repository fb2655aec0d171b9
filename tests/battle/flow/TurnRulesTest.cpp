/*
 * Runs small battles whose outcome hangs on the order of events within a turn. The larger part is
 * a table: a row names the party, the waves, who uses skills and who attacks, and a function that
 * reads the result, and one loop plays each row on a fight of its own. The tests behind it need
 * what a row can't express, such as hit frames, slots set by hand or a look at the battle between
 * two steps. The expected values build on plain fighters with 1000 health and 1000 attack, and on
 * 3000 health for whoever gets his text from captain().
 */
#include <gtest/gtest.h>

#include "battle/rules/Counters.h"
#include "battle/rules/Slots.h"
#include "tests/battle/FighterTexts.h"
#include "tests/kit/QuestFight.h"

// What a turn comes to where several things meet in it.
namespace Quest {
namespace {

// An enemy with another damage names it before this text, so attack_damage stands there twice, and
// the expected values go by the first. In the row on revenge after a blow he names 1800: the party
// falls from 3000 to 1200, which is 0.4 and within the captain's limit of 0.5, and 1800 in revenge
// and 1000 from the attack make 2800.
const std::string kStrikes = R"("attack_damage":100,)" + kStrikesEachTurn;

// A state that the enemy brings along.
std::string brings(const std::string& effect) {
    // The closing comma belongs to the text, so that more of the fighter can follow. One call may
    // carry several effects if they are joined by commas.
    return R"("initial_ability":{"effects":[)" + effect + "]},";
}

// This helper and those below give int64_t even for flags and slots, so that all of them fit the
// one function pointer in Turn and the one type of expected value.
int64_t health(QuestFight& fight) {
    // In the row on evasion, 3000 means that both strikes of 100 have missed; 2900 would mean that
    // each needs its own evasion. In the row on the rush, 4000 is the untouched health of both
    // fighters: the captain's 900000 has felled the enemy of 500000 before he could take 100.
    return fight.field().status.teamHp;
}
int64_t lost(QuestFight& fight) {
    // Place 0 belongs to the wave that stands when this is read. After a won wave that is an enemy
    // of the next one: the supporter's row expects 1000, the plain attack on the second wave, and
    // nothing of the 5000 that felled the first.
    return fight.lostBy(0);
}
int64_t isWon(QuestFight& fight) {
    // Revenge gives 10 times 100, which is 1000: the first enemy has just 500 of his 1500 left
    // after the attack, and the second has no more than 1000. Had the poison come first, its 90000
    // would have felled the party of 3000.
    return fight.run.logic->isCleared();
}
int64_t isFirstBound(QuestFight& fight) {
    // In the rows that read this the bind lasts 5 turns, so it is still there after the one that
    // is played.
    return fight.ally(0).isBound();
}
int64_t slotOfFirst(QuestFight& fight) {
    // By the time of reading, the next turn's slots are drawn. A captain still strengthened from
    // the turn before would have made a 5 of the 1 in his row. In the row with rates of 1 to 1000,
    // finding type 1 speaks for the captain's 1000000 having counted in the draw.
    return static_cast<int64_t>(fight.ally(0).status.chanceSlot);
}
// The kind is a template argument because a lambda that captured it could not become the plain
// function pointer a row stores.
template <StateKind KIND>
int64_t isInForce(QuestFight& fight) {
    return fight.field().status.isInForce(KIND);
}

// Some use their skills in the first turn; in each turn some strike, and the enemies' turn passes.
struct Turn {
    // Printed when a row fails. Some names go on from the one before, such as "so has a form that
    // ends", so those rows only read well in this order.
    const char* name;
    // One text for the whole party, joined by commas, and the health adds up. In the row on the
    // party's own bind, 3000 + 1000 + 1000 = 5000, the enemy's 2000 leave 3000, and the captain
    // returns half of them: 4000. If the bind cost him what he had put by, it would stay at 3000.
    std::string allies;
    // Each string is a wave; enemies of the same wave are joined by commas. In the row on the
    // marked enemy both stand together: 1000 from the attack and 500 from the captain fell the
    // first one with his 1200, and the second loses the captain's 500 and then the state's 1000,
    // which makes 1500.
    std::vector<std::string> waves;
    // Places in the party, counted from 0. Each uses his skill once, before the first attack; the
    // list stays empty where a skill begins by itself.
    std::vector<int> users = {};
    // Places as well. Rows that bind the first fighter let the second attack in his stead, while
    // the row on the rush leaves the second one out because somebody untapped is its point.
    std::vector<int> strikers = {0};
    // How often the strikers attack. With two, the first can win a wave and the second show what
    // was carried over: the map takes 500 behind the first wave, the captain counts it, and his 3
    // makes 3000 of the next attack's 1000.
    int turns = 1;
    // There is no default, so a row that left it out would call a null pointer. Only functions and
    // lambdas without captures fit, and a lambda whose body yields a bool or another integer type
    // has to spell out int64_t to convert.
    int64_t (*result)(QuestFight& fight);
    // Written as a sum where that shows the order: in 300 + 300 - 500 the party begins with a
    // tenth of 3000, the souls add 300 and the map takes 500. With the map first, 300 - 500 would
    // have felled the party.
    int64_t expected;
    // Added behind other parts of the quest's text, which is why the texts begin with a comma.
    std::string quest = "";
};

// Many rows set two events against each other. Burning: the enemy has 500 of 1500 left after the
// attack, and 2900 shows that he struck before the fire took him. Healing and revenge: an enemy
// with 200 of 1200 left heals to the full and then loses 500; with revenge first he would have
// fallen. Captain and count-down: 3000 - 1350 is 0.55, between the limits of 0.5 and 0.6, while
// the tenth that the count-down costs would bring it below them.
TEST(TurnRules, EachHasItsMoment) {
    // Ends within the list of effects, so whatever is added has to close the list, the turn and
    // the map with "]}}".
    const std::string map = R"(,"map_effect":{"map_type":1,"turn":{"effects":[)";
    const std::string mapHurts = map + R"({"type":1,"value":500,"location":"ally"}]}})";
    // Designated initializers have to follow the order of the fields in Turn. Nested effects are
    // often JSON inside a JSON string, so their quotes keep a backslash even in a raw literal.
    // Where a row needs the 3000 health but no ability, it says captain(""), as for the guard: 400
    // from the strike and 1000 from the poison both count in full, 3000 - 1400 = 1600.
    const Turn turns[]{
        {.name = "revenge comes before poison",
         .allies = fighterText(1, captain(R"({"type":26,"coefficient":100})")),
         .waves = {fighterText(11, R"("health":1500,"attack_damage":10,)" + kStrikes) + "," +
                   fighterText(12, brings(R"({"type":16,"turn":9,"value":90000})"))},
         .result = isWon,
         .expected = 1},
        {.name = "one evasion is enough for all who strike",
         .allies = fighterText(
             1, R"("health":3000,)" + skill(R"({"type":224,"count":1,"coefficient":1})")),
         .waves = {fighterText(11, kLong + kStrikes) + "," + fighterText(12, kLong + kStrikes)},
         .users = {0},
         .result = health,
         .expected = 3000},
        {.name = "whoever burns has struck before",
         .allies = fighterText(
             1, R"("health":3000,)" + skill(R"({"type":151,"coefficient":10,"turn":3})")),
         .waves = {fighterText(11, R"("health":1500,)" + kStrikes)},
         .users = {0},
         .result = health,
         .expected = 2900},
        {.name = "captains weigh the health before a count-down costs any",
         .allies =
             fighterText(1, captain(R"({"type":102,"check_type":[1],"greater_than_or_equal_to":0.5,
                                        "less_than":0.6,"effects":"[{\"type\":10,\"turn\":3}]"})") +
                                skill(R"({"type":217,"turn":3,"consume_hp_rate":0.1,
                                   "effects1":"[{\"type\":11,\"coefficient\":0.1,\"turn\":1}]"})")),
         .waves = {fighterText(11, kLong + R"("attack_damage":1350,)" + kStrikes)},
         .users = {0},
         .result = isInForce<StateKind::HealingUp>,
         .expected = 1},
        {.name = "a captain answers what a rush has brought, though somebody wasn't tapped",
         .allies =
             fighterText(1, R"("rush_attack":{"config":[{"tap_count":1}],"conditions":[],"effects":[
                                {"type":8,"effect_type":8,"coefficient":2,"turn":3}]},)" +
                                captain(R"({"type":104,"abnormal_types":[1],"effects":
                                    "[{\"type\":2,\"value\":900000,\"location\":\"all\"}]"})")) +
             "," + fighterText(2),
         .waves = {fighterText(11, R"("health":500000,)" + kStrikes)},
         .result = health,
         .expected = 4000},
        {.name = "a captain who has struck protects nobody",
         .allies = fighterText(1, captain(R"({"type":4,"coefficient":0.5,"no_leader_attack":1})")),
         .waves = {fighterText(11, kLong + kStrikes)},
         .result = health,
         .expected = 2900},
        {.name = "the party's own bind leaves a captain the healing that he has put by",
         .allies = fighterText(1, captain(R"({"type":58,"coefficient":0.5})")) + "," +
                   fighterText(2, skill(R"({"type":52,"turn":1,"location":"self_and_neighbor"},
                                            {"type":2,"value":1})")) +
                   "," + fighterText(3),
         .waves = {fighterText(11, brings(R"({"type":2,"value":2000,"location":"all"})")),
                   fighterText(12, kLong)},
         .users = {1},
         .strikers = {2},
         .result = health,
         .expected = 4000},
        {.name = "a guard that damage has used up eases no poison",
         .allies = fighterText(
             1, captain("") + skill(R"({"type":272,"hp_condition":100,"coefficient":0.5})")),
         .waves = {fighterText(11, kLong + R"("attack_damage":400,)" + kStrikes +
                                       brings(R"({"type":16,"turn":9,"value":1000})"))},
         .users = {0},
         .result = health,
         .expected = 1600},
        {.name = "a skill that needs a weak party sees what an enemy has taken as he came",
         .allies =
             fighterText(1, skill(R"({"type":8,"coefficient":2,"turn":9})", 0,
                                  R"(,"conditions":[{"type":1,"less_than_or_equal_to":0.5}])")),
         .waves = {fighterText(11, kLong + brings(blow(600)))},
         .users = {0},
         .result = isInForce<StateKind::AttackUp>,
         .expected = 1},
        {.name = "captains lengthen what a captain gives as a wave opens",
         .allies = fighterText(1, captain(R"({"type":84,"target_abnormal_types":[1],"turn":1},
                                      {"type":80,"wave_count":1,
                                       "effects":"[{\"type\":8,\"coefficient\":2,\"turn\":2}]"})")),
         .waves = {fighterText(11, kLong)},
         .result = [](QuestFight& fight) -> int64_t {
             // Two turns as the wave opens, one more from the captain's other ability, and one
             // gone with the turn just played: 2 + 1 - 1 = 2. Without the lengthening, 1 would be
             // left.
             return fight.field().status.state(StateKind::AttackUp).left();
         },
         .expected = 2},
        {.name = "captains count the states that the skill itself has just given",
         .allies = fighterText(1, captain(R"({"type":19,"coefficient":2})",
                                          R"({"type":31,"is_ally":1,"value_greater_than":0})") +
                                      skill(R"({"type":11,"coefficient":0.5,"turn":3},
                                               {"type":1,"coefficient":1,"location":"all"})")),
         .waves = {fighterText(11, kLong)},
         .users = {0},
         .result = lost,
         .expected = 3000},
        {.name = "captains strike by what this turn has done",
         .allies = fighterText(1, captain(R"({"type":10,"value":5000})",
                                          R"({"type":20,"stock_type":2,"min":1000,"max":9999})")),
         .waves = {fighterText(11, kLong)},
         .result = lost,
         .expected = 6000},
        {.name = "no map heals a party that its captain has felled",
         .allies = fighterText(1, captain(R"({"type":30,"coefficient":1})")),
         .waves = {fighterText(11, kLong)},
         .result = health,
         .expected = 0,
         .quest = map + R"({"type":4,"value":500,"location":"ally"}]}})"},
        {.name = "a captain who is bound doesn't heal as the wave is won",
         .allies =
             fighterText(1, captain(R"({"type":17,"coefficient":0.5},{"type":5,"value":1000})")),
         .waves = {fighterText(11, brings(R"({"type":36,"turn":1,"location":"all"})")),
                   fighterText(12)},
         .result = health,
         .expected = 1500},
        {.name = "a sealed slot is still there after an attack",
         .allies = fighterText(1),
         .waves = {fighterText(11, kLong + brings(R"({"type":122,"turn":3,"location":"all"})"))},
         .result = [](QuestFight& fight) -> int64_t { return fight.ally(0).status.hasChanceSlot; },
         .expected = 1,
         .quest = R"(,"chance_slot_rate":[{"type":4,"frequency":1}])"},
        {.name = "enemies heal themselves before revenge strikes",
         .allies = fighterText(1, captain(R"({"type":26,"coefficient":0.5})")),
         .waves = {fighterText(11, R"("health":1200,"attack_damage":1000,)" + kStrikes +
                                       brings(R"({"type":46,"turn":9,"value":1000})"))},
         .result = lost,
         .expected = 500},
        {.name = "captains answer the health that a skill has left, though it has won the wave",
         .allies =
             fighterText(1, captain(R"({"type":102,"check_type":[2],"greater_than_or_equal_to":0.8,
                                       "effects":"[{\"type\":8,\"coefficient\":2,\"turn\":9}]"})") +
                                skill(R"({"type":2,"value":5000,"location":"all"})")),
         .waves = {fighterText(11), fighterText(12, kLong)},
         .users = {0},
         .result = isInForce<StateKind::AttackUp>,
         .expected = 1},
        {.name = "captains answer a skill though it has won the wave",
         .allies = fighterText(1, captain(R"({"type":105,
                                    "effects":"[{\"type\":11,\"coefficient\":0.5,\"turn\":9}]"})") +
                                      skill(R"({"type":2,"value":5000,"location":"all"})")),
         .waves = {fighterText(11), fighterText(12, kLong)},
         .users = {0},
         .result = isInForce<StateKind::DamageCut>,
         .expected = 1},
        {.name = "so do those who answer members",
         .allies = fighterText(1, captain(R"({"type":85,
                                   "effects":"[{\"type\":11,\"coefficient\":0.5,\"turn\":9}]"})")) +
                   "," + fighterText(2, skill(R"({"type":2,"value":5000,"location":"all"})")),
         .waves = {fighterText(11), fighterText(12, kLong)},
         .users = {1},
         .strikers = {0, 1},
         .result = isInForce<StateKind::DamageCut>,
         .expected = 1},
        {.name = "and who answer states, before the next wave",
         .allies = fighterText(1, captain(R"({"type":104,"abnormal_types":[1],
                                    "effects":"[{\"type\":11,\"coefficient\":0.5,\"turn\":9}]"})") +
                                      skill(R"({"type":8,"coefficient":2,"turn":9},
                                               {"type":2,"value":5000,"location":"all"})")),
         .waves = {fighterText(11), fighterText(12, kLong)},
         .users = {0},
         .result = [](QuestFight& fight) -> int64_t {
             // Given for 9 turns and down to 7: one went with the wave that the skill won, one
             // with the attack after it. Given only in the next wave, it would have 8 left.
             return fight.field().status.state(StateKind::DamageCut).left();
         },
         .expected = 7},
        {.name = "a state strikes the next one after a captain has felled who was marked",
         .allies = fighterText(
             1, captain(R"({"type":10,"value":500})") +
                    skill(R"({"type":146,"coefficient":1,"turn":3,"location":"single"})")),
         .waves = {fighterText(11, R"("health":1200,)") + "," + fighterText(12, kLong)},
         .users = {0},
         .result = [](QuestFight& fight) { return fight.lostBy(1); },
         .expected = 1500},
        {.name = "a skill that has begun by itself counts as used in the enemies' turn, too",
         .allies = fighterText(1, captain(R"({"type":4,"coefficient":0.5},{"type":63})",
                                          R"({"type":6,"skill_ids":[1]},{"type":18})") +
                                      skill(R"({"type":10,"coefficient":2,"turn":1})")),
         .waves = {fighterText(11, kLong + kStrikes)},
         .result = health,
         .expected = 2950},
        {.name = "it does so, too, when the next wave's slots are drawn",
         .allies =
             fighterText(1, captain(R"({"type":16,"slots":"[1]","rates":"[1000000]"},{"type":63})",
                                    R"({"type":6,"skill_ids":[1]},{"type":18})") +
                                skill(R"({"type":10,"coefficient":2,"turn":1})")),
         .waves = {fighterText(11), fighterText(12, kLong)},
         .result = slotOfFirst,
         .expected = static_cast<int64_t>(slotOf(1, Attribute::None)),
         .quest = R"(,"chance_slot_rate":[{"type":1,"frequency":1},{"type":2,"frequency":1000}])"},
        {.name = "captains answer the health that a skill leaves which has begun by itself",
         .allies = fighterText(1, captain(R"({"type":63},{"type":102,"check_type":[2],
                                       "less_than_or_equal_to":0.5,
                                       "effects":"[{\"type\":8,\"coefficient\":2,\"turn\":9}]"})") +
                                      skill(R"({"type":183,"reduce_hp_percent":0.6})")),
         .waves = {fighterText(11, kLong)},
         .result = isInForce<StateKind::AttackUp>,
         .expected = 1},
        {.name = "captains answer a skill once, whatever the player chooses of it",
         .allies = fighterText(1, captain(R"({"type":105,
                                 "effects":"[{\"type\":2,\"value\":100,\"location\":\"all\"}]"})") +
                                      skill(R"({"type":260,"select_limit":1,"abnormal_effects":
                                                "[{\"type\":10,\"coefficient\":2,\"turn\":3}]"})")),
         .waves = {fighterText(11, kLong)},
         .users = {0},
         .result = lost,
         .expected = 1100},
        {.name = "captains answer a skill for what the player chooses of it",
         .allies = fighterText(1, captain(R"({"type":105,
                                      "effects":"[{\"type\":11,\"coefficient\":0.5,\"turn\":9}]"})",
                                          R"({"type":29,"badstates":[1],"min":1})") +
                                      skill(R"({"type":260,"select_limit":1,"abnormal_effects":
                                                 "[{\"type\":8,\"coefficient\":2,\"turn\":3}]"})")),
         .waves = {fighterText(11, kLong)},
         .users = {0},
         .result = isInForce<StateKind::DamageCut>,
         .expected = 1},
        {.name = "they go by who its user was before it made somebody else of him",
         .allies = fighterText(1, captain(R"({"type":105,"character_groups":[8],
                                      "effects":"[{\"type\":11,\"coefficient\":0.5,\"turn\":9}]"})",
                                          R"({"type":29,"badstates":[1],"min":1})")) +
                   "," +
                   fighterText(2, R"("character_group_id":8,"child_characters":[
                                   {"character_id":2,"character_group_id":9},
                                   {"character_id":3,"character_group_id":7,"is_default":true}],)" +
                                      skill(R"({"type":131,"turn":2},
                                              {"type":260,"select_limit":1,"abnormal_effects":
                                                 "[{\"type\":8,\"coefficient\":2,\"turn\":3}]"})")),
         .waves = {fighterText(11, kLong)},
         .users = {1},
         .result = isInForce<StateKind::DamageCut>,
         .expected = 0},
        {.name =
             "a supporter who waits for the skill that wins a wave comes and goes with that wave",
         .allies = fighterText(
             1, R"("support_character":{"unique_id":50,"character_id":50,"support_skill":{
                       "term_type":"TERM_ROUND","effects":[{"type":4,"coefficient":9}],
                       "conditions":[{"type":12,"trigger_skill_types":"[2]"}]}},)" +
                    skill(R"({"type":2,"value":5000,"location":"all"})")),
         .waves = {fighterText(11), fighterText(12, kLong)},
         .users = {0},
         .result = lost,
         .expected = 1000},
        {.name = "captains don't count who still has a last act",
         .allies = fighterText(1, captain(R"({"type":1,"coefficient":3})",
                                          R"({"type":20,"stock_type":8,"min":1,"max":99})")) +
                   "," + fighterText(2),
         .waves = {fighterText(11, behaves(answer(R"("type":4)", blow(1)))) + "," +
                   fighterText(12, kLong)},
         .strikers = {0, 1},
         .result = [](QuestFight& fight) { return fight.lostBy(1); },
         .expected = 1000},
        {.name = "an enemy who could nearly fell the party is formidable",
         .allies = fighterText(1, captain(R"({"type":1,"coefficient":3})", R"({"type":21})")),
         .waves = {fighterText(11, kLong + R"("attack_damage":2700,)")},
         .result = lost,
         .expected = 3000},
        {.name = "revenge goes by the health that the blow has left",
         .allies = fighterText(1, captain(R"({"type":26,"coefficient":1})",
                                          R"({"type":1,"less_than_or_equal_to":0.5})")),
         .waves = {fighterText(11, kLong + R"("attack_damage":1800,)" + kStrikes)},
         .result = lost,
         .expected = 2800},
        {.name = "a full party is seen to be one as the battle begins",
         .allies = fighterText(1, captain(R"({"type":18,"value":3})",
                                          R"({"type":1,"greater_than_or_equal_to":0.5})") +
                                      skill(R"({"type":2,"value":1})", 5)),
         .waves = {fighterText(11, kLong)},
         .result = [](QuestFight& fight) -> int64_t { return fight.ally(0).skill.remainingTurns; },
         .expected = 1},
        {.name = "a captain who was strengthened for one turn makes the slots of no other",
         .allies = fighterText(1, captain(R"({"type":56,"from":[1],"to":[5]})", R"({"type":8})") +
                                      skill(R"({"type":119,"turn":1},{"type":2,"value":1})")),
         .waves = {fighterText(11, kLong)},
         .users = {0},
         .result = slotOfFirst,
         .expected = static_cast<int64_t>(slotOf(1, Attribute::None)),
         .quest = R"(,"chance_slot_rate":[{"type":1,"frequency":1}])"},
        {.name = "the price of a strong form is answered in the turn that it opens",
         .allies =
             fighterText(1, captain(R"({"type":89,"max_renko_count":9,"reduce_hp_percent":0.2},
                                       {"type":74,"condition_type":4,"rate":0.5})") +
                                skill(R"({"type":5,"value":1000})")),
         .waves = {fighterText(11, kLong + R"("attack_damage":600,)" + kStrikes)},
         .result = health,
         .expected = 2200},
        {.name = "a turn's beginning still knows the skill of the last one",
         .allies = fighterText(1, captain(R"({"type":102,"check_type":[1],
                                         "effects":"[{\"type\":8,\"coefficient\":2,\"turn\":3}]"})",
                                          R"({"type":6,"skill_ids":[1]},{"type":18})") +
                                      skill(R"({"type":11,"coefficient":0.1,"turn":3})")),
         .waves = {fighterText(11, kLong)},
         .users = {0},
         .result = isInForce<StateKind::AttackUp>,
         .expected = 1},
        {.name = "what the map takes behind a wave counts in the next one",
         .allies = fighterText(1, captain(R"({"type":1,"coefficient":3})",
                                          R"({"type":20,"stock_type":1,"min":1,"max":9999})")),
         .waves = {fighterText(11), fighterText(12, kLong)},
         .turns = 2,
         .result = lost,
         .expected = 3000,
         .quest = mapHurts},
        {.name = "the souls of a won wave heal before the map hurts",
         .allies = fighterText(
             1, captain(R"({"type":17,"coefficient":0.1},{"type":60,"coefficient":1})")),
         .waves = {fighterText(11), fighterText(12, kLong)},
         .result = health,
         .expected = 300 + 300 - 500,
         .quest = mapHurts},
        {.name = "a captain counts the turn that frees him also where it wins the wave",
         .allies = fighterText(
             1, captain(R"({"type":1,"coefficient":3})", R"({"type":23,"turn_stock":1,"min":1})")),
         .waves = {fighterText(11, R"("initial_ability":{"effects":[
                       {"type":36,"turn":1,"location":"all"}]},)"),
                   fighterText(12, kLong)},
         .turns = 2,
         .result = lost,
         .expected = 3000},
        {.name = "a captain goes by the damage of the turn that has won the wave",
         .allies = fighterText(1, captain(R"({"type":5,"value":500},{"type":17,"coefficient":0.1})",
                                          R"({"type":11,"value_greater_than":0})")),
         .waves = {fighterText(11), fighterText(12, kLong)},
         .result = health,
         .expected = 300 + 500},
        {.name = "what a captain gives as a wave opens has its price",
         .allies = fighterText(1, captain(R"({"type":80,"wave_count":1,"effects":
                       "[{\"type\":52,\"turn\":5,\"location\":\"single\"}]"})")) +
                   "," + fighterText(2),
         .waves = {fighterText(11, kLong)},
         .strikers = {1},
         .result = isFirstBound,
         .expected = 1},
        {.name = "so has a form that ends",
         .allies = fighterText(1, captain("") + skill(R"({"type":124,"turn":1,"after_effects":
                       "[{\"type\":52,\"turn\":5,\"location\":\"single\"}]"})")) +
                   "," + fighterText(2),
         .waves = {fighterText(11, kLong)},
         .users = {0},
         .strikers = {1},
         .result = isFirstBound,
         .expected = 1},
        {.name = "so has each step of a count-down",
         .allies = fighterText(1, captain("") + skill(R"({"type":217,"turn":3,"effects1":
                       "[{\"type\":52,\"turn\":5,\"location\":\"single\"}]"})")) +
                   "," + fighterText(2),
         .waves = {fighterText(11, kLong)},
         .users = {0},
         .strikers = {1},
         .result = isFirstBound,
         .expected = 1},
        {.name = "a count-down that can't be paid is regretted",
         .allies = fighterText(1, captain("") + skill(R"({"type":217,"turn":3,"consume_hp_rate":1,
                  "disadvantage_effects":"[{\"type\":52,\"turn\":5,\"location\":\"single\"}]"})")) +
                   "," + fighterText(2),
         .waves = {fighterText(11, kLong)},
         .users = {0},
         .strikers = {1},
         .result = isFirstBound,
         .expected = 1},
        {.name = "nobody gets hungry by a turn in which he was a toy",
         .allies =
             fighterText(1, captain(R"({"type":55,"turn":2})")) + "," +
             fighterText(2, skill(R"({"type":167,"turn":1,"positions":"[1,1]","chain":0.3})")),
         .waves = {fighterText(11, kLong)},
         .users = {1},
         .strikers = {1},
         .turns = 2,
         .result = [](QuestFight& fight) -> int64_t { return fight.ally(0).isHungry(); },
         .expected = 0},
        {.name = "a captain takes a tenth once, also in the turn that wins the wave",
         .allies = fighterText(1, captain(R"({"type":30,"coefficient":0.1})")),
         .waves = {fighterText(11), fighterText(12)},
         .result = [](QuestFight& fight) -> int64_t {
             // The health says nothing about a won wave unless the wave was won, so -1 fails the
             // row otherwise. A tenth of 3000 taken once leaves 2700; a second one would leave
             // less.
             return fight.battle().progress.wave == 1 ? health(fight) : -1;
         },
         .expected = 2700},
    };
    // Each row gets a fresh fight, so nothing passes from one to the next, and EXPECT lets the
    // other rows run after a failure.
    for (const Turn& turn : turns) {
        SCOPED_TRACE(turn.name);
        QuestFight fight(turn.allies, turn.waves, turn.quest);
        for (const int user : turn.users) {
            // Comes before any attack, so a skill can win the first wave and the strikers then
            // meet the second. In the row where a captain answers with 100, the attack's 1000
            // makes 1100; a second answer, to the player's choice, would make 1200.
            fight.use(user);
        }
        for (int i = 0; i < turn.turns; ++i) {
            // Rows count on the next turn having opened when this returns. In the row on the
            // strong form each opening costs 600 and the enemy takes 600 between them: 3000 falls
            // to 1200, below the half, and the captain's skill brings 1000, so 2200. Before the
            // second opening it would be 1800.
            fight.strikeWith(turn.strikers);
        }
        // An expected 0 can mean that something stayed away. One captain looks for group 8, which
        // stands only in the text around the children; the skill's user begins as the default
        // child of group 7, so the captain doesn't answer and no DamageCut is in force.
        EXPECT_EQ(turn.result(fight), turn.expected);
    }
}

TEST(TurnRules, MembersChargeWithASkillOnceThePlayerHasChosenWhatItDoes) {
    QuestFight fight(fighterText(1, skill(R"({"type":22,"turn":3,"select":1})")) + "," +
                         fighterText(2, R"("member_skill_active":true,"member_skill_1":{"effects":[
                                           {"type":16,"value":2,"invoker_leader":1}]},)") +
                         "," +
                         fighterText(3, R"("ability_id":3,"ability":{"interval":9,)"
                                        R"("start_at":7,"effects":[{"type":1}]},)"),
                     {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    Outcome outcome;
    // Bound before his turns are read, so that whatever the bind does to them is already part of
    // the starting value. Nothing reads the outcome.
    hinder(fight.battle(), fight.ally(2), Counter::Bind, 3, outcome);
    const int turns = fight.ally(2).skill.remainingTurns;
    ASSERT_TRUE(fight.run.taps->skill(fight.ally(0)));
    const auto waitsFor = [&fight](Wait wait) { return fight.run.waits->any({wait}); };
    // The skill's own wait is over and the choice still open: the moment at which a charge that
    // came too early would show.
    ASSERT_TRUE(fight.reach([&] { return waitsFor(Wait::Choice) && !waitsFor(Wait::Skill); }));
    EXPECT_EQ(fight.ally(2).skill.remainingTurns, turns);
    ASSERT_TRUE(fight.reach([&] { return !waitsFor(Wait::Choice) && !waitsFor(Wait::Skill); }));
    // One more step after both waits have ended, so that the charge has come by the time it is
    // checked.
    fight.run.tick();
    // The 2 is the value in the second fighter's member skill.
    EXPECT_EQ(fight.ally(2).skill.remainingTurns, turns - 2);
}

// Two hits of 600, of which half is parried beyond 1000.
TEST(TurnRules, AFortressParriesAnAttackAsAWhole) {
    std::string allies = fighterText(
        1, R"("health":9000,)" + skill(R"({"type":134,"remain_hp_percent":0.5,"coefficient":1},
                                          {"type":55,"turn":9,"value":1000,"coefficient":0.5})"));
    for (int id = 2; id <= Party::PLACES; ++id) {
        allies += "," + fighterText(id);
    }
    QuestFight fight(allies,
                     {fighterText(11, kLong + R"("attack_damage":1200,)" + kStrikesEachTurn)});
    fight.use(0);
    const TeamStatus& party = fight.field().status;
    ASSERT_TRUE(party.fortressActive);
    // Two frames split the 1200 into two hits. They are set on the enemy of the running fight,
    // before the attack that leads to his turn.
    fight.enemy(0).attackHitFrames.frames = {5, 9};
    fight.strikeWith({0});
    // Taken as one attack, 1200 counts 1000 in full and half of the other 200, so 1100. Hit by
    // hit, neither 600 would pass 1000, nothing would be parried, and 1200 would be gone.
    EXPECT_EQ(party.fortressMaxHealth - party.fortressHealth, 1100);
}

// Three hits take it from 3000 to 300, and only the second one passes the half.
TEST(TurnRules, ACaptainNoticesWhichHitHasBroughtThePartyLow) {
    QuestFight fight(fighterText(1, captain(R"({"type":74,"condition_type":4,"rate":0.5})") +
                                        skill(R"({"type":5,"value":1000})")),
                     {fighterText(11, kLong + R"("attack_damage":2700,
                                              "ai":{"attack_interval":9,"start_at":1},)")});
    ASSERT_TRUE(fight.reachTurn());
    // Three frames share the 2700, 900 each: 3000, 2100, 1200, 300. The half is 1500, so it is
    // passed between 2100 and 1200. A look at the last hit alone would go from 1200 to 300 and
    // miss it.
    fight.enemy(0).attackHitFrames.frames = {5, 9, 13};
    fight.strikeWith({0});
    // The 300 that the hits leave and the 1000 of the captain's skill, which comes once.
    EXPECT_EQ(health(fight), 1300);
}

// Nobody has one before the first turn's are drawn.
TEST(TurnRules, CaptainsTurnOnlyBlankSlotsThatWereDrawn) {
    QuestFight fight(fighterText(1, captain(R"({"type":56,"from":[0],"to":[5]})")),
                     {fighterText(11, kLong)}, R"(,"chance_slot_rate":[{"type":1,"frequency":1}])");
    ASSERT_TRUE(fight.reachTurn());
    // The quest's rates know type 1 alone, so the draw can bring nothing else, and the captain
    // changes only type 0. Had he acted before the draw, he would have taken the empty place for a
    // blank slot.
    EXPECT_EQ(fight.ally(0).status.chanceSlot, Slot::Power);
}

// A blow of 100,000 has felled a party of 2000, and its captain has raised it.
TEST(TurnRules, RevengeIsForNoMoreThanThePartyHasLost) {
    QuestFight fight(fighterText(1, captainWith(R"({"type":94})")) + "," +
                         fighterText(2, skill(R"({"type":44,"coefficient":1,"location":"all"})")),
                     {fighterText(11, kLong + R"("attack_damage":100000,)"
                                              R"("ai":{"attack_interval":9,"start_at":1},)")});
    fight.strikeWith({0, 1});
    // Read after the attacks, so that their damage drops out of the difference and the skill's
    // stands alone.
    const int64_t before = fight.lostBy(0);
    fight.use(1);
    // Revenge with a coefficient of 1 returns the party's whole 1000 + 1000, which is all it had
    // to lose, and not the 100000 of the blow.
    EXPECT_EQ(fight.lostBy(0) - before, 2000);
}

// A last tap waits for a stronger attack, which a captain gives in answer to another's skill.
TEST(TurnRules, WhatAnAnswerMakesPossibleIsReadyAtOnce) {
    const std::string waits =
        R"("last_tap_skill_id":1,"last_tap_skill":{"conditions":[{"type":4,"abnormal_types":[1]}],
           "effects":[{"type":8,"coefficient":2,"turn":1}]},)";
    QuestFight fight(fighterText(1, waits + captain(R"({"type":85,
                                "effects":"[{\"type\":8,\"coefficient\":2,\"turn\":3}]"})")) +
                         "," + fighterText(2, skill(R"({"type":11,"coefficient":0.1,"turn":3})")),
                     {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    // Without this check the flag could have been true all along, and the last line would prove
    // nothing.
    EXPECT_FALSE(fight.ally(0).status.canDemonstrateLastTapSkill);
    fight.use(1);
    // The second fighter's own skill brings no AttackUp, so seeing it in force means that the
    // captain has answered. No attack lies between the skill and the check, so the flag can't have
    // waited for the next turn.
    ASSERT_TRUE(fight.reach([&] {
        return fight.field().status.isInForce(StateKind::AttackUp) &&
               fight.run.logic->mayPlayerAct();
    }));
    EXPECT_TRUE(fight.ally(0).status.canDemonstrateLastTapSkill);
}

// Three taps as fast as they are taken: nobody can judge the second one's attack.
TEST(TurnRules, WhoTapsQuicklyStillEats) {
    QuestFight fight(
        fighterText(4, R"("health":3000,)") + "," + fighterText(1) + "," + fighterText(2),
        {fighterText(14, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    // Far below the 5000 that the three could have, so that there is room for the meal to show.
    fight.field().status.teamHp = 1000;
    // Place 1 is the second of the three who tap, so another attack comes right before his and
    // another right after it.
    fight.ally(1).status.chanceSlot = Slot::Meat;
    fight.ally(1).status.hasChanceSlot = true;
    fight.strikeWith({0, 1, 2});
    // Any gain will do, as the test asks whether he eats and not how much.
    EXPECT_GT(fight.field().status.teamHp, 1000);
}

}  // namespace
}  // namespace Quest
