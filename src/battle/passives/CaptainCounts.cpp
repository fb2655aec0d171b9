/*
 * Keeps the numbers that captains' conditions ask for, and the filling of super change gauges.
 * Stocks lie in each ally's leaderSkill and change through changeStock, which also notes when a
 * condition begins or ceases to hold. Gauges go another way: fillByDamage and fillByKill only
 * collect increments, settleGauges adds them to the gauge, and forgetGauges clears them together
 * with the marks that stop a second filling.
 */
#include "battle/passives/CaptainCounts.h"

#include <algorithm>
#include <utility>

#include "battle/passives/PassiveWalk.h"
#include "battle/rules/States.h"

namespace Quest {
namespace {

// The cap for stocks and damage totals, and also the upper bound of a condition that names no max.
constexpr int64_t kMostStock = 999'999'999'999'999;

// Each captain whose skill could act at all.
template <class Visit>
void eachHeardCaptain(Battle& battle, const Visit& visit) {
    battle.field.allies.each([&](Actor& ally) {
        if (ally.hasCaptainMark() && !ally.isBlownAway() && !isSilenced(ally)) {
            visit(ally.leaderSkill);
        }
    });
}

// The stock's number is the index itself, so a new Stock of 10 or more needs a larger kCount.
// Resizing adds zeros the first time and changes nothing later.
int64_t& stockOf(PassiveSkillState& skill, Stock stock) {
    constexpr size_t kCount = 10;
    skill.stockValues.resize(kCount);
    return skill.stockValues[static_cast<size_t>(stock)];
}

using Marks = std::vector<int> PassiveSkillState::*;
using Increment = int PassiveSkillState::*;

// Marks belong to the skill's owner, one for each ally's original place, while the increment
// belongs to the ally. Thus two captains can both fill the same ally, but each only once until
// forgetGauges. With onlyOf set, skills of other owners are passed over.
void fill(Battle& battle, CaptainEffect type, const Actor* onlyOf, Marks marks,
          Increment increment) {
    eachSkill(battle, type, [&](const PassiveSkill& skill) {
        if (!skill.owner || (onlyOf && skill.owner.get() != onlyOf)) {
            return;
        }
        std::vector<int>& done = skill.owner->leaderSkill.*marks;
        done.resize(Party::PLACES);
        battle.field.allies.each([&](Actor& ally) {
            int& mark = done[ally.originalSlotIndex];
            if (!ally.hasSuperChangeSkill || mark > 0) {
                return;
            }
            // The mark was tested before this loop, so all fitting effects of one skill add up:
            // counts of 10 and 5 give 15 now and nothing at the next call.
            for (const PassiveEffect& effect : skill.effects) {
                if (effect.type == static_cast<int>(type) && effect.count &&
                    isActing(battle, skill, effect, type) && reaches(battle, skill, effect, ally)) {
                    ally.superChangeSkill.*increment += *effect.count;
                    mark = 1;
                }
            }
        });
    });
}

// Both bounds are included, and a missing one is open: with only a min of 5, 4 fails and 5 holds.
// With neither bound it never holds.
bool isWithin(const Arguments& bounds, int64_t value) {
    return (bounds.has("min") || bounds.has("max")) && value >= bounds.integer("min", 0) &&
           value <= bounds.integer("max", kMostStock);
}

// Calls the player's attention to a captain whose condition holds from now on.
void noteChange(PassiveSkillState& skill, Stock stock, int64_t before) {
    const int64_t now = stockOf(skill, stock);
    bool hasChanged = false;
    bool isMet = false;
    for (const SkillCondition& condition : skill.conditions) {
        const Arguments& args = condition.args;
        if (condition.is(PassiveConditionType::Stock) &&
            args.integer("stock_type") == static_cast<int64_t>(stock) &&
            isWithin(args, before) != isWithin(args, now)) {
            hasChanged = true;
            isMet |= isWithin(args, now);
        }
    }
    // The flag moves only when a condition changes sides. With a min of 10, going from 8 to 12
    // sets it, 12 to 15 leaves it alone, and 15 to 0 clears it. If several change at once, one
    // that now holds is enough.
    skill.stockValueConditionSatisfied = hasChanged ? isMet : skill.stockValueConditionSatisfied;
}

// Setting empties the stock of every ally first, but only captains who can act then receive the
// amount. A silenced one therefore ends at 0 when a stock is set, and keeps his old value when it
// is added to.
void changeStock(Battle& battle, Stock stock, int64_t amount, bool isAdded) {
    std::vector<int64_t> before;
    battle.field.allies.each([&](Actor& ally) {
        int64_t& value = stockOf(ally.leaderSkill, stock);
        before.push_back(value);
        value = isAdded ? value : 0;
    });
    eachHeardCaptain(battle, [=](PassiveSkillState& skill) {
        int64_t& value = stockOf(skill, stock);
        // Only the room that is left is added, so the sum can't pass the cap.
        value += std::min(amount, kMostStock - value);
    });
    // Compares with the values from before the emptying, so a stock set from 12 to 15 doesn't seem
    // to have passed through 0. The old values are matched by the order of the allies, which must
    // be the same in both walks.
    auto old = before.begin();
    battle.field.allies.each([&](Actor& ally) { noteChange(ally.leaderSkill, stock, *old++); });
}

}  // namespace

void addToStock(Battle& battle, Stock stock, int64_t amount) {
    changeStock(battle, stock, amount, true);
}

void setStock(Battle& battle, Stock stock, int64_t amount) {
    changeStock(battle, stock, amount, false);
}

// Writes the zeros directly, so noteChange isn't called and the flag for met conditions stays as
// it was.
void clearStocks(Battle& battle) {
    battle.field.allies.each([](Actor& ally) {
        std::ranges::fill(ally.leaderSkill.stockValues, 0);
        ally.leaderSkill.resumeStockValue = 0;
    });
}

void keepCounts(Battle& battle) {
    battle.field.allies.each([](Actor& ally) {
        PassiveSkillState& skill = ally.leaderSkill;
        skill.hpBorderCountsBackup = skill.hpBorderCounts;
        // Has to be saved before the stock is set to 0 below: 500 damage taken becomes a
        // resumeStockValue of 500 and a stock of 0.
        skill.resumeStockValue = stockOf(skill, Stock::DamageTaken);
    });
    setStock(battle, Stock::DamageTaken, 0);
}

void forgetDamageTaken(Battle& battle) {
    setStock(battle, Stock::DamageTaken, 0);
    // The number that keepCounts has put aside must go too, or it would outlast the stock.
    battle.field.allies.each([](Actor& ally) { ally.leaderSkill.resumeStockValue = 0; });
}

// Only the first condition that has this step counts. The count stays within 0 and 999: 998 and a
// step of 5 give 999.
void countTowardsKills(Battle& battle, const char* step) {
    constexpr int64_t kMost = 999;
    eachHeardCaptain(battle, [step, kMost](PassiveSkillState& skill) {
        const auto found =
            std::ranges::find_if(skill.conditions, [step](const SkillCondition& condition) {
                return condition.is(PassiveConditionType::KillsAndTurns) &&
                       condition.args.has(step);
            });
        if (found != skill.conditions.end()) {
            int& count = skill.turnElapsedAndEnemyKilledCount;
            count =
                static_cast<int>(std::clamp<int64_t>(count + found->args.integer(step), 0, kMost));
        }
    });
}

void countKill(Battle& battle) {
    addToStock(battle, Stock::Kills, 1);
    countTowardsKills(battle, "killed_stock");
}

void noteTurnDamage(Battle& battle) {
    const TapTurn& taps = battle.taps;
    TeamStatus& party = battle.field.status;
    // The flag is set by the first call, and further calls do nothing while it stands; otherwise
    // AllDamageDealt and the allies' totals would take the same turn twice.
    if (std::exchange(party.lastTurnDamageRecorded, true)) {
        return;
    }
    party.lastTurnDamage = std::min(taps.damage.total, kMostStock);
    party.lastTurnOverkill = std::min(taps.overkill, kMostStock);
    setStock(battle, Stock::DamageDealt, party.lastTurnDamage);
    setStock(battle, Stock::Overkill, party.lastTurnOverkill);
    addToStock(battle, Stock::AllDamageDealt, party.lastTurnDamage);
    battle.field.allies.each([&party](Actor& ally) {
        int64_t& total = ally.status.totalNormalDamage;
        // Each ally who isn't blown away is credited with the whole party's damage, captain or
        // not, up to the cap.
        total += ally.isBlownAway() ? 0 : std::min(party.lastTurnDamage, kMostStock - total);
    });
}

void fillByDamage(Battle& battle) {
    fill(battle, CaptainEffect::SuperChangeByDamage, nullptr,
         &PassiveSkillState::superChangeAfterDamageValues,
         &PassiveSkillState::superChangeAfterDamageValue);
}

void fillByKill(Battle& battle, const Actor& killer) {
    fill(battle, CaptainEffect::SuperChangeByKill, &killer,
         &PassiveSkillState::superChangeAfterKillValues,
         &PassiveSkillState::superChangeAfterKillValue);
}

// Adds both increments and then caps the sum: a gauge of 90 with 15 and 10 to come stops at a max
// of 100. A max of 0 means no cap.
void settleGauges(Battle& battle) {
    battle.field.allies.each([](Actor& ally) {
        PassiveSkillState& skill = ally.superChangeSkill;
        if (!ally.hasSuperChangeSkill || ally.isBlownAway()) {
            return;
        }
        skill.superChangeGauge +=
            skill.superChangeAfterDamageValue + skill.superChangeAfterKillValue;
        if (skill.superChangeGaugeMax > 0) {
            skill.superChangeGauge = std::min(skill.superChangeGauge, skill.superChangeGaugeMax);
        }
    });
    // Clears all allies, so what was collected for one who is blown away is lost. Without this the
    // next settling would add the same increments again, and the old marks would block new ones.
    forgetGauges(battle);
}

void forgetGauges(Battle& battle) {
    battle.field.allies.each([](Actor& ally) {
        ally.superChangeSkill.superChangeAfterDamageValue = 0;
        ally.superChangeSkill.superChangeAfterKillValue = 0;
        std::ranges::fill(ally.leaderSkill.superChangeAfterDamageValues, 0);
        std::ranges::fill(ally.leaderSkill.superChangeAfterKillValues, 0);
    });
}

}  // namespace Quest
