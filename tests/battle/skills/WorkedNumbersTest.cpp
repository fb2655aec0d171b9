/*
 * Plays short battles between fighters described in JSON text and compares the exact damage and
 * remaining health with figures worked out beforehand. Most tests walk a table: for each row a new
 * QuestFight is built, brought to the party's turn, given the row's skill or blows and then read
 * through lostBy and teamHp, so no row can disturb another. Unless a text says otherwise, the
 * figures rest on an attack of 1000 and a health of 1000 for each fighter. The last tests play
 * single courses of turns and a chain of taps.
 */
#include <gtest/gtest.h>

#include "battle/taps/Timing.h"
#include "tests/battle/FighterTexts.h"
#include "tests/kit/QuestFight.h"

namespace Quest {
namespace {

// The condition goes into whatever skill is built here, so rows with and without guts are made in
// the same way. Its text begins with a comma because it continues a JSON object.
std::string conditionalSkill(const std::string& effects) {
    // Guts are only given under such a condition.
    return skill(effects, 0, R"(,"conditions":[{"type":1,"greater_than_or_equal_to":0.01}])");
}

// What a skill does to an enemy with a million of health, and how the party stands then.
struct Worked {
    const char* name;
    // A piece of JSON set directly before the skill, so it has to end with a comma unless it is
    // empty.
    std::string own;
    // Effects work in the order they are written. With a barrier of 500, halving first leaves 250
    // of it, and the 800 that follow then do 550.
    std::string effects;
    // Runs when the party's turn is reached and before the use that is measured. Damage dealt in
    // it counts towards the loss too: a strike of 1000 and then twice the last turn's damage make
    // 3000.
    void (*prepare)(QuestFight& fight);
    // Limits and rests show here. Of 500 suffered only 300 may count, and doubled they give 600,
    // so the limit comes before the coefficient. Two halves of a million take 500000 and then
    // 250000, as the second is reckoned from what the first has left.
    int64_t lost;
    // A price in health is taken only if something remains: a fifth of 12000 is 2400, which leaves
    // 9600, but a party with exactly 2400 keeps them and the blow of 7 still lands. A jammed
    // healing of 250 at 0.5 lifts 100 to 225.
    int64_t health;
    // More JSON for the enemy, again ending with a comma, or empty when he has nothing special.
    std::string enemys;
};

// Fills the rows that need no preparation, because the loop calls the pointer without testing it.
void nothing(QuestFight&) {}

TEST(WorkedNumbers, OfSkills) {
    // Some rows traced: with 8000 health and a quarter to remain, 6000 are paid and 1.5 times that
    // is 9000. A health of 501 out of 1001 lies halfway in the range from 2.0 to 0.5, which gives
    // 1.25 and so 1250. Two turns waited out of four lie halfway between 1.0 and 3.0, which gives
    // 2000. The skill by slots does 1000 * 2 * 1.5 = 3000, so the captain's threefold attack does
    // not enter into it.
    const Worked cases[]{
        {"of the own attack", R"("attack_damage":1234,)",
         R"({"type":1,"coefficient":2.5,"location":"single"})", nothing, 3085, 1000},
        {"all health but a quarter", R"("health":8000,)",
         R"({"type":51,"coefficient":1.5,"remain_hp_percent":0.25,"location":"single"})", nothing,
         9000, 2000},
        {"the healthier the stronger", R"("health":1001,)",
         R"({"type":32,"range":[2.0,0.5],"location":"single"})",
         [](QuestFight& f) { f.field().status.teamHp = 501; }, 1250, 501},
        {"the longer it has waited the stronger", "",
         R"({"type":97,"range":[1.0,3.0],"max_turn":4,"location":"single"})",
         [](QuestFight& f) { f.ally(0).abnormalState.stockedCount = 2; }, 2000, 1000},
        {"of what was suffered", "",
         R"({"type":139,"coefficient":2,"max_value":300,"location":"single"})",
         [](QuestFight& f) { f.ally(0).status.totalStockDamage = 500; }, 600, 1000},
        {"of what was healed too much", "",
         R"({"type":129,"coefficient":0.5,"max_value":1000,"location":"single"})",
         [](QuestFight& f) { f.ally(0).status.totalOverHealed = 500; }, 250, 1000},
        {"two halves", "",
         R"({"type":21,"coefficient":0.5,"location":"single"},{"type":21,"coefficient":0.5,"location":"all"})",
         nothing, 750000, 1000},
        {"for half the health", "",
         R"({"type":27,"coefficient":2,"remain_hp_percent":0.5,"location":"single"})", nothing,
         2000, 500},
        {"for half the health, and half of the rest", "",
         R"({"type":27,"coefficient":2,"remain_hp_percent":0.5,"location":"single"},{"type":105,"remain_hp_percent":0.5})",
         nothing, 2000, 250},
        {"for a fifth of the most health", R"("health":12000,)",
         R"({"type":183,"reduce_hp_percent":0.2},{"type":2,"value":7,"location":"single"})",
         nothing, 7, 9600},
        {"for more than there is", R"("health":12000,)",
         R"({"type":183,"reduce_hp_percent":0.2},{"type":2,"value":7,"location":"single"})",
         [](QuestFight& f) { f.field().status.teamHp = 2400; }, 7, 2400},
        {"of the last turn's damage", "",
         R"({"type":57,"coefficient":2,"max_value":10000,"location":"single"})",
         [](QuestFight& f) { f.strikeWith({0}); }, 3000, 1000},
        {"healing, whole", "", R"({"type":7})",
         [](QuestFight& f) { f.field().status.teamHp = 100; }, 0, 1000},
        {"healing, a share", "", R"({"type":23,"coefficient":0.3})",
         [](QuestFight& f) { f.field().status.teamHp = 100; }, 0, 400},
        {"healing, jammed", "", R"({"type":5,"value":250})",
         [](QuestFight& f) { f.field().status.teamHp = 100; }, 0, 225,
         R"("initial_ability":{"effects":[{"type":138,"turn":9,"coefficient":0.5}]},)"},
        {"through a barrier", "", R"({"type":2,"value":800,"location":"single"})", nothing, 300,
         1000,
         R"("initial_ability":{"effects":[{"type":81,"turn":9,"count":500,"barrier_type":3}]},)"},
        {"through a barrier, in two blows", "",
         R"({"type":2,"value":300,"location":"single"},{"type":2,"value":800,"location":"single"})",
         nothing, 600, 1000,
         R"("initial_ability":{"effects":[{"type":81,"turn":9,"count":500,"barrier_type":3}]},)"},
        {"after a barrier was struck", "", R"({"type":2,"value":1,"location":"single"})",
         [](QuestFight& f) { f.strikeWith({0}); }, 501, 1000,
         R"("initial_ability":{"effects":[{"type":81,"turn":1,"count":500,"barrier_type":3}]},)"},
        {"against a barrier that only taps break", "",
         R"({"type":2,"value":800,"location":"single"})", nothing, 0, 1000,
         R"("initial_ability":{"effects":[{"type":81,"turn":9,"count":5,"barrier_type":1,"tap_timing":7}]},)"},
        {"half of a barrier", "",
         R"({"type":21,"coefficient":0.5,"location":"single"},{"type":2,"value":800,"location":"single"})",
         nothing, 550, 1000,
         R"("initial_ability":{"effects":[{"type":81,"turn":9,"count":500,"barrier_type":3}]},)"},
        {"a strike that guts endure", R"("attack_damage":5000000,)",
         R"({"type":2,"value":7,"location":"single"})", [](QuestFight& f) { f.strikeWith({0}); },
         1000000, 1000, R"("initial_ability":{"effects":[{"type":41,"turn":9}]},)"},
        {"by slots, under a captain who raises attack",
         captainWith(R"({"type":1,"coefficient":3})"),
         R"({"type":75,"coefficient":2,"from":[],"rates":[1.5],"location":"single"})", nothing,
         3000, 1000},
        {"strikes with raised attack", "", R"({"type":8,"coefficient":2,"turn":3})",
         [](QuestFight& f) {
             // The state holds for three turns, so three strikes of 2000 make the 6000. The use
             // after the preparation adds no damage of its own.
             f.use(0);
             f.strikeWith({0});
             f.strikeWith({0});
             f.strikeWith({0});
             // Makes the skill ready again, because the loop uses it once more after this
             // preparation.
             f.ally(0).skill.remainingTurns = 0;
         },
         6000, 1000},
        {"strong attribute", "", R"({"type":1,"coefficient":1,"location":"single"})", nothing, 2000,
         1000, R"("attribute":2,)"},
        {"weak attribute", "", R"({"type":1,"coefficient":1,"location":"single"})", nothing, 500,
         1000, R"("attribute":3,)"},
        {"poison for two turns", "", R"({"type":16,"value":70,"turn":2})",
         [](QuestFight& f) {
             // Three strikes give 3000, but the poison of 70 works in two of the turns only, hence
             // 3140.
             f.use(0);
             f.strikeWith({0});
             f.strikeWith({0});
             f.strikeWith({0});
             // Ready again for the loop's own use, whose new poison has no turn left to work
             // before the loss is read.
             f.ally(0).skill.remainingTurns = 0;
         },
         3140, 1000},
    };
    for (const Worked& each : cases) {
        // Puts the row's name into the message of a failed check, which would otherwise show only
        // the shared line.
        SCOPED_TRACE(each.name);
        QuestFight fight(fighterText(1, each.own + conditionalSkill(each.effects)),
                         {fighterText(11, kLong + each.enemys)});
        // A fight that does not get this far ends the whole test, so the rows after it are not
        // played either.
        ASSERT_TRUE(fight.reachTurn());
        each.prepare(fight);
        fight.use(0);
        EXPECT_EQ(fight.lostBy(0), each.lost);
        EXPECT_EQ(fight.field().status.teamHp, each.health);
    }
}

// What one blow of 1000 in the enemies' turn leaves of 10000.
TEST(WorkedNumbers, OfAnEnemysBlow) {
    // Cuts work on 1000 in a fixed order: the coefficient 0.3 leaves 700, and the value takes 100
    // more, so 9400 remain. A parry lets 400 through whole and halves the other 600, which makes
    // 700. A blow cut away entirely still costs 1, while an evaded one costs nothing. Poison adds
    // its 70 to the blow, which leaves 8930.
    const struct {
        const char* name;
        std::string own;
        // Empty for rows without a skill; the fighter then gets none, and the use is skipped.
        std::string effects;
        // The party's health when the second turn begins or the quest has ended. The healing of
        // 300 does not show yet by then, so that row expects the plain 9000.
        int64_t health;
        std::string enemys;
    } cases[]{
        {"plain", "", "", 9000, ""},
        {"cut", "", R"({"type":11,"coefficient":0.3,"value":100,"turn":3})", 9400, ""},
        {"cut whole", "", R"({"type":11,"coefficient":1.0,"turn":3})", 9999, ""},
        {"evaded", "", R"({"type":14,"coefficient":1.0,"turn":3})", 10000, ""},
        {"parried", "", R"({"type":55,"value":400,"coefficient":0.5,"turn":3})", 9300, ""},
        {"weakened", "", R"({"type":62,"coefficient":0.5,"turn":3})", 9500, ""},
        {"healed after", "", R"({"type":46,"value":300,"turn":3})", 9000, ""},
        {"poison", "", "", 8930,
         R"("initial_ability":{"effects":[{"type":16,"value":70,"turn":5}]},)"},
        {"deadly", "", "", 0, R"("attack_damage":10000,)"},
        {"guts", "", R"({"type":41,"turn":3})", 1, R"("attack_damage":10000,)"},
        {"a captain's guts", captainWith(R"({"type":8})"), "", 1, R"("attack_damage":10000,)"},
        {"the whole of its strength taken", "", R"({"type":158,"coefficient":1.0,"turn":3})", 9999,
         ""},
        {"raised enemy", "", "", 8000,
         R"("initial_ability":{"effects":[{"type":8,"coefficient":2,"turn":5}]},)"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        QuestFight fight(
            fighterText(1, each.own + R"("health":10000,)" +
                               (each.effects.empty() ? "" : conditionalSkill(each.effects))),
            {fighterText(11, kLong + kStrikesEachTurn + each.enemys)});
        // The skill is used ahead of the attack, so its state is already in force when the enemy
        // strikes back.
        if (!each.effects.empty()) {
            fight.use(0);
        }
        ASSERT_TRUE(fight.reachTurn());
        // He is the only fighter, so his attack is what hands the turn to the enemy.
        EXPECT_TRUE(fight.run.taps->attack(fight.ally(0)));
        // A deadly blow ends the quest and there is no second turn, so waiting for the turn alone
        // would not cover the rows that expect 0.
        EXPECT_TRUE(fight.reach([&] {
            return fight.run.logic->state() == DirectorState::QuestEnd ||
                   fight.battle().progress.battleTurns == 2;
        }));
        EXPECT_EQ(fight.field().status.teamHp, each.health);
    }
}

// The first has the skill, the second waits for his, the third strikes for some turns.
TEST(WorkedNumbers, OfStates) {
    // Poison that grows by 1.5 takes 100, 150 and 225, on top of three strikes of 1000. The share
    // of 0.05 is 50000 in both turns, so it is taken from the full million and not from what is
    // left. Armour of 400 turns 1000 into 600, and halved armour turns it into 800. Three blows of
    // 2000 stop at the limit of 5000.
    const struct {
        const char* name;
        // Empty when only the enemy brings a state; the first fighter then has no skill and none
        // is used.
        std::string effects;
        std::string enemys;
        // Turns played after the skill. In each the third fighter strikes alone, so a row that
        // reads the enemy's loss has to count his 1000, raised by any state in force. With 1.5
        // taken up, the skill and one strike give 1500 each.
        int turns;
        // What the row measures. Rows that subtract from 3000 read the loss of the party, whose
        // three fighters have 1000 each: poison of 70 strikes all three and costs 210.
        int64_t (*of)(QuestFight&);
        // Charm holds the enemy back for two turns. The third strike ends it, so after four turns
        // two blows of 1000 have landed. Regeneration shows once in two turns, as 500 + 500 - 300
        // = 700.
        int64_t expected;
    } cases[]{
        {"growing poison",
         R"({"type":101,"value":100,"turn_coefficient":1.5,"max_damage":1000,"turn":9})", "", 3,
         [](QuestFight& f) { return f.lostBy(0); }, 3000 + 100 + 150 + 225},
        {"share poison", R"({"type":199,"coefficient":0.05,"turn":9})", "", 2,
         [](QuestFight& f) { return f.lostBy(0); }, 2000 + 100000},
        {"armour", R"({"type":1,"coefficient":1,"location":"single"})", R"("defense":400,)", 0,
         [](QuestFight& f) { return f.lostBy(0); }, 600},
        {"armour down",
         R"({"type":12,"coefficient":0.5,"turn":3},{"type":1,"coefficient":1,"location":"single"})",
         R"("defense":400,)", 0, [](QuestFight& f) { return f.lostBy(0); }, 800},
        {"armour passed",
         R"({"type":112,"coefficient":1,"armor_penetration":1,"location":"single"})",
         R"("defense":400,)", 0, [](QuestFight& f) { return f.lostBy(0); }, 1000},
        {"fixed", R"({"type":2,"value":1000,"location":"single"})", R"("defense":400,)", 0,
         [](QuestFight& f) { return f.lostBy(0); }, 1000},
        {"taken up",
         R"({"type":155,"coefficient":1.5,"turn":3},{"type":1,"coefficient":1,"location":"single"})",
         "", 1, [](QuestFight& f) { return f.lostBy(0); }, 1500 + 1500},
        {"limit",
         R"({"type":2,"value":2000,"location":"single"},{"type":2,"value":2000,"location":"single"},{"type":2,"value":2000,"location":"single"})",
         R"("initial_ability":{"effects":[{"type":188,"value":5000,"turn":9}]},)", 0,
         [](QuestFight& f) { return f.lostBy(0); }, 5000},
        {"poison of three", "",
         R"("initial_ability":{"effects":[{"type":16,"value":70,"turn":9}]},)", 1,
         [](QuestFight& f) { return 3000 - f.field().status.teamHp; }, 210},
        {"skills sooner", R"({"type":87,"value":3,"location":"all"})", "", 0,
         [](QuestFight& f) -> int64_t {
             // Packs two counters into one number, the second fighter's as the tens. His 5 turns
             // less 3 are 2, and the user's own skill stays at 9, which gives 29.
             return f.ally(1).skill.remainingTurns * 10 + f.ally(0).skill.remainingTurns;
         },
         29},
        {"also his", R"({"type":141,"value":3,"location":"all"})", "", 0,
         [](QuestFight& f) -> int64_t {
             // The same packing, but this effect reaches the user too: 5 - 3 = 2 and 9 - 3 = 6
             // give 26.
             return f.ally(1).skill.remainingTurns * 10 + f.ally(0).skill.remainingTurns;
         },
         26},
        {"skills later", "",
         R"("initial_ability":{"effects":[{"type":88,"value":2,"location":"all"}]},)", 0,
         [](QuestFight& f) -> int64_t { return f.ally(1).skill.remainingTurns; }, 7},
        {"bound skills", "",
         R"("initial_ability":{"effects":[{"type":65,"turn":5,"location":"all"}]},)", 2,
         [](QuestFight& f) -> int64_t { return f.ally(1).abnormalState.skillBindTurns; }, 3},
        {"delay", R"({"type":13,"turn":2,"location":"single"})",
         R"("ai":{"attack_interval":4,"start_at":3},)", 0,
         [](QuestFight& f) -> int64_t { return f.enemy(0).enemyAI.attackTurns; }, 5},
        {"delay passes", R"({"type":13,"turn":2,"location":"single"})",
         R"("ai":{"attack_interval":4,"start_at":3},)", 2,
         [](QuestFight& f) -> int64_t { return f.enemy(0).enemyAI.attackTurns; }, 3},
        {"charm", R"({"type":170,"turn":3,"location":"single"})", kStrikesEachTurn, 2,
         [](QuestFight& f) { return 3000 - f.field().status.teamHp; }, 0},
        {"charm that three blows have ended", R"({"type":170,"turn":3,"location":"single"})",
         kStrikesEachTurn, 4, [](QuestFight& f) { return 3000 - f.field().status.teamHp; }, 2000},
        {"locked charm",
         R"({"type":170,"turn":1,"location":"single"},{"type":223,"turn":2,"location":"single"})",
         kStrikesEachTurn, 2, [](QuestFight& f) { return 3000 - f.field().status.teamHp; }, 0},
        {"more health", R"({"type":195,"value":500},{"type":7})", "", 0,
         [](QuestFight& f) { return f.field().status.teamHp; }, 3500},
        {"the only good state", R"({"type":8,"coefficient":2,"turn":3})",
         R"("initial_ability":{"effects":[{"type":270,"value":1,"turn":9}]},)", 1,
         [](QuestFight& f) { return f.lostBy(0); }, 2000},
        {"nothing but 1", R"({"type":1,"coefficient":5,"location":"single"})",
         R"("initial_ability":{"effects":[{"type":137,"turn":9}]},)", 0,
         [](QuestFight& f) { return f.lostBy(0); }, 1},
        {"strikes after the attacks", R"({"type":95,"value":400,"turn":2})", "", 3,
         [](QuestFight& f) { return f.lostBy(0); }, 3000 + 800},
        {"regeneration", R"({"type":46,"value":300,"turn":9})",
         R"("attack_damage":500,)" + kStrikesEachTurn, 2,
         [](QuestFight& f) { return 3000 - f.field().status.teamHp; }, 700},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        // The second fighter's ability starts at 5 turns, and no row uses it, so a change to his
        // counter comes from the effect under test or from turns that pass. Two turns more make it
        // 7.
        const std::string waits =
            R"("ability_id":2,"ability":{"interval":9,"start_at":5,"effects":[{"type":2,"value":1}]},)";
        QuestFight fight(
            fighterText(1, each.effects.empty() ? "" : conditionalSkill(each.effects)) + "," +
                fighterText(2, waits) + "," + fighterText(3),
            {fighterText(11, each.enemys + kLong)});
        // The turn is reached before the skill is used, so what the enemy brings at the start is
        // there for the skill to meet.
        ASSERT_TRUE(fight.reachTurn());
        if (!each.effects.empty()) {
            fight.use(0);
        }
        for (int i = 0; i < each.turns; ++i) {
            // The third strikes because he has neither skill nor waiting ability, which keeps the
            // counters of the other two out of the blow.
            fight.strikeWith({2});
        }
        EXPECT_EQ(each.of(fight), each.expected);
    }
}

// After some turns in which the captain strikes and an enemy strikes back, each with a thousand.
TEST(WorkedNumbers, OfCaptains) {
    // These two capture nothing and so convert to the plain function pointers that the table
    // keeps.
    const auto lostByEnemy = [](QuestFight& f) { return f.lostBy(0); };
    const auto health = [](QuestFight& f) { return f.field().status.teamHp; };
    // Two cuts multiply: 0.5 and then 0.2 leave 1000 * 0.5 * 0.8 = 400, hence 9600. A cut that
    // would go below zero still costs 1. The share of 0.1 is taken after the strike, from 999000,
    // and gives 99900 + 1000 = 100900.
    const struct {
        const char* name;
        std::string captain;
        // Zero for effects that already show when the first turn is reached, such as doubled
        // health or an altered start.
        int turns;
        int64_t (*of)(QuestFight&);
        // Of two turns only one healing shows, so 10000 - 2000 + 300 = 8300. A given value goes
        // before the share. Without a value, half of his recovery restores 150.
        int64_t expected;
    } cases[]{
        {"attack", R"({"type":1,"coefficient":3})", 1, lostByEnemy, 3000},
        {"revenge", R"({"type":26,"coefficient":2})", 1, lostByEnemy, 3000},
        {"a strike after the attacks", R"({"type":9,"coefficient":2})", 1, lostByEnemy, 3000},
        {"a fixed strike after the attacks", R"({"type":10,"value":500})", 1, lostByEnemy, 1500},
        {"a share after the attacks", R"({"type":46,"coefficient":0.1})", 1, lostByEnemy, 100900},
        {"less damage", R"({"type":4,"coefficient":0.5},{"type":4,"coefficient":0.2})", 1, health,
         9600},
        {"almost no damage", R"({"type":4,"coefficient":0.5,"value":600})", 1, health, 9999},
        {"healing after the attacks", R"({"type":5,"value":300})", 2, health, 8300},
        {"healing by a number, though there is a share",
         R"({"type":5,"coefficient":0.5,"value":300})", 2, health, 8300},
        {"healing by the own recovery", R"({"type":5,"coefficient":0.5})", 2, health, 8150},
        {"more health", R"({"type":3,"coefficient":2})", 0, health, 20000},
        {"less at the start", R"({"type":17,"coefficient":0.5})", 0, health, 5000},
        {"more at the start", R"({"type":17,"coefficient":1.2})", 0, health, 12000},
        {"skills sooner", R"({"type":18,"value":2})", 0,
         [](QuestFight& f) -> int64_t { return f.ally(0).skill.remainingTurns; }, 3},
        {"guts, in each turn anew", R"({"type":8})", 12, health, 1},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        // Health of 10000 lets him outlast the blows that most rows need. The ability that starts
        // at 5 is there for the row that shortens it by 2 and expects 3.
        const std::string captain =
            R"("leader_skill_active":true,"leader_skill":{"effects":[)" + each.captain +
            R"(]},"health":10000,"ability_id":2,"ability":{"interval":9,"start_at":5,"effects":[{"type":2,"value":1}]},)";
        QuestFight fight(fighterText(1, captain), {fighterText(11, kLong + kStrikesEachTurn)});
        ASSERT_TRUE(fight.reachTurn());
        // For the guts row, ten blows of 1000 use up the 10000. The tenth leaves 1, and the
        // eleventh and twelfth must be endured again.
        for (int i = 0; i < each.turns; ++i) {
            fight.strikeWith({0});
        }
        EXPECT_EQ(each.of(fight), each.expected);
    }
}

// Guts hold against one enemy in a turn.
TEST(WorkedNumbers, OfGutsAgainstTwo) {
    // A blow of 5000 is more than the party's 3000, so whichever enemy strikes first already calls
    // on the guts.
    const std::string strong = kLong + R"("attack_damage":5000,)" + kStrikesEachTurn;
    for (const bool areTwo : {false, true}) {
        QuestFight fight(fighterText(1, captainWith(R"({"type":8})") + R"("health":3000,)"),
                         {fighterText(11, strong) + (areTwo ? "," + fighterText(12, strong) : "")});
        ASSERT_TRUE(fight.reachTurn());
        EXPECT_TRUE(fight.run.taps->attack(fight.ally(0)));
        // With two enemies the second blow ends the quest, so the wait accepts that end as well as
        // the next turn.
        EXPECT_TRUE(fight.reach([&] {
            return fight.run.logic->state() == DirectorState::QuestEnd ||
                   fight.battle().progress.battleTurns == 2;
        }));
        EXPECT_EQ(fight.field().status.teamHp, areTwo ? 0 : 1);
    }
}

// The effects to come are a JSON text inside a JSON text, which is why their quotes are escaped.
TEST(WorkedNumbers, OfAStateThatComesLater) {
    QuestFight fight(
        fighterText(
            1,
            conditionalSkill(
                R"({"type":163,"specified_turn":2,"effects":"[{\"type\":8,\"coefficient\":2,\"turn\":1}]"})")),
        {fighterText(11, kLong)});
    fight.use(0);
    int64_t before = 0;
    std::string dealt;
    for (int turn = 0; turn < 5; ++turn) {
        fight.strikeWith({0});
        // One digit for each turn, in thousands: the total is compared with the one before, so a
        // strike of 2000 adds a 2.
        dealt += std::to_string((fight.lostBy(0) - before) / 1000);
        before = fight.lostBy(0);
    }
    // Put off by two turns and lasting one, the doubling falls on the third strike alone.
    EXPECT_EQ(dealt, "11211");
}

TEST(WorkedNumbers, OfAChain) {
    QuestFight fight(fighterText(1) + "," + fighterText(2) + "," + fighterText(3),
                     {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    for (int i = 0; i < 3; ++i) {
        if (i > 0) {
            // The next fighter is sent at the moment the one before him is judged perfect. The
            // first has nobody to wait for.
            ASSERT_TRUE(fight.reach([&] { return judge(fight.ally(i - 1)) == Timing::Perfect; }));
        }
        EXPECT_TRUE(fight.run.taps->attack(fight.ally(i)));
        // Whoever has been sent cannot be sent again in the same turn.
        EXPECT_FALSE(fight.run.taps->attack(fight.ally(i)));
    }
    ASSERT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
    // Nobody follows the third, but he was sent in time.
    EXPECT_EQ(fight.lostBy(0), 1900 + 2469 + 3039);
    // The turn's record holds the sum of the three blows, 1900 + 2469 + 3039.
    EXPECT_EQ(fight.field().status.lastTurnDamage, 7408);
}

}  // namespace
}  // namespace Quest
