/*
 * Finds the text for a condition's "stock_type" in one table with a column for skills and one for
 * captains. Both public functions go through textOf and differ only in the column they pass; what
 * the table can't answer falls back to row 0.
 */
#include "battle/signs/StockTexts.h"

#include <array>

#include "battle/data/Arguments.h"
#include "text/quest.h"

namespace Quest {
namespace {

using namespace rzresource::quest;
using Text = const rzresource::StringResource*;

struct StockRow {
    Text skill;
    // Null for a stock that captains don't have.
    Text captain;
};
// The index is the stock_type, so the order of the rows matters, and row 0 needs both texts
// because it is the fallback.
constexpr StockRow kStocks[]{
    {&SKILL_ATTACK_REVENGE_DAMAGE_WITH_COLOR_TAG, &SKILL_ATTACK_REVENGE_DAMAGE_WITH_COLOR_TAG},
    {&SKILL_ATTACK_REVENGE_DAMAGE_WITH_COLOR_TAG, &SKILL_ATTACK_REVENGE_DAMAGE_WITH_COLOR_TAG},
    {&SKILL_ATTACK_LAST_TURN_DAMAGE_WITH_COLOR_TAG, &SKILL_ATTACK_LAST_TURN_DAMAGE_WITH_COLOR_TAG},
    {&SKILL_ATTACK_LAST_TURN_OVER_KILL_DAMAGE_WITH_COLOR_TAG,
     &SKILL_ATTACK_LAST_TURN_OVER_KILL_DAMAGE_WITH_COLOR_TAG},
    {&SKILL_ATTACK_COEFFICIENT_OVER_HEAL_WITH_COLOR_TAG,
     &SKILL_ATTACK_COEFFICIENT_OVER_HEAL_WITH_COLOR_TAG},
    {&SKILL_ATTACK_STOCK_DAMAGE_WITH_COLOR_TAG, &LEADERSKILL_STOCK_CONDITION_STOCK_DAMAGE},
    {&SKILL_ATTACK_TURN_COUNTS_WITH_COLOR_TAG, &LEADERSKILL_STOCK_CONDITION_TURN_COUNTS},
    {&SKILL_ATTACK_TOTAL_DAMAGE_GIVE, &LEADERSKILL_STOCK_CONDITION_TOTAL_DAMAGE_GIVE},
    {&SKILL_ATTACK_REVENGE_DAMAGE_WITH_COLOR_TAG, &LEADERSKILL_STOCK_CONDITION_ENEMY_KILL_COUNT},
    {&SKILL_ATTACK_USED_ALLIES_SKILL_COUNT, nullptr},
};

StockText textOf(const Arguments& condition, Text StockRow::*column) {
    const int64_t asked = condition.integer("stock_type");
    // The bounds are tested before the row is read. A 9 is known for skills, but its captain text
    // is null, so captains get type 0 with the first text; 10 or -1 gives that for both.
    const bool isKnown = asked > 0 && asked < std::ssize(kStocks) && kStocks[asked].*column;
    const std::size_t type = isKnown ? static_cast<std::size_t>(asked) : 0;
    return {type, (kStocks[type].*column)->get()};
}

}  // namespace

StockText stockTextOfSkill(const Arguments& condition) {
    return textOf(condition, &StockRow::skill);
}

StockText stockTextOfCaptain(const Arguments& condition) {
    return textOf(condition, &StockRow::captain);
}

}  // namespace Quest
