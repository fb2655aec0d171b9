/*
 * Turns an effect's arguments and what the battle remembers into one raw amount, before the
 * target's defences have a say. damageBase picks the formula by effect type through ofType and
 * then clamps the result, so a formula may come out negative or too large. Health, stocks and
 * slots are read as they stand at the call, so a cost has to be paid after the amount is worked
 * out, not before. Asking is not free of effects for some types: a counter is used up, and a
 * random amount moves the battle's generator on.
 */
#include "battle/skills/DamageBase.h"

#include <algorithm>

#include "battle/rules/Numbers.h"
#include "battle/rules/States.h"
#include "battle/rules/Strength.h"
#include "battle/skills/EffectRun.h"

namespace Quest {
namespace {

// Who raises it is seen to act, for a barrage once.
int64_t attack(const EffectRun& run) {
    return attackWithoutStates(run.battle, run.user, run.isRepeated ? nullptr : &run.outcome);
}

int64_t ofAttack(const EffectRun& run) {
    const double coefficient = run.arguments.number("coefficient");
    return coefficient > 0 ? scaled(attack(run), coefficient) : run.arguments.integer("value");
}

// Somewhere between the two ends of the "range".
double between(const EffectRun& run, double share) {
    // A share of 1 gives the first number and 0 the second: for 10 and 2, a share of 0.25 gives 8
    // * 0.25 + 2 = 4. A list of another length gives 0.
    const std::vector<double> range = run.arguments.numbers("range");
    return range.size() == 2 ? (range[0] - range[1]) * share + range[1] : 0;
}

double shareOfHealth(const EffectRun& run) {
    const TeamStatus& party = run.status;
    // At least 2, so that the division below is never by zero. With 1 health left the share is 0,
    // with full health 1; 251 of 1001 gives 250 / 1000 = 0.25.
    const int64_t most = std::max<int64_t>(party.totalMaxHp, 2);
    return static_cast<double>(std::min(party.teamHp, party.totalMaxHp) - 1) /
           static_cast<double>(most - 1);
}

double shareOfWait(const EffectRun& run) {
    const double most = run.arguments.number("max_turn");
    // Nothing stocked gives 1, max_turn or more gives 0, so waiting moves the amount from the
    // first number of the range to the second. With a max_turn of 4 and 1 stocked it is 0.75.
    return most < 1 ? 0 : 1 - std::min<double>(run.user.abnormalState.stockedCount, most) / most;
}

int64_t ofStock(const EffectRun& run, int64_t stock) {
    return scaled(std::min(stock, run.arguments.integer("max_value")),
                  std::max(0.0, run.arguments.number("coefficient")));
}

// From a trillion on it counts in bands: a tenth of the first ten, a twentieth of the next twenty.
int64_t inBands(int64_t damage) {
    constexpr int64_t kTrillion = 1'000'000'000'000;
    if (damage < kTrillion) {
        return damage;
    }
    int64_t counted = 0;
    int64_t divisor = 10;
    // For 25 trillion, the first 10 count as 1; the 15 left don't fill the next band of 20 and are
    // divided by 20, which makes 1.75 trillion in all.
    while (damage > divisor * kTrillion) {
        damage -= divisor * kTrillion;
        counted += kTrillion;
        divisor += 10;
    }
    return counted + std::max<int64_t>(1, damage / divisor);
}

int64_t ofCounter(EffectRun& run) {
    CharacterAbnormalState& own = run.user.abnormalState;
    const int64_t damage = scaled(own.counterDamage, run.arguments.number("coefficient"));
    // Cleared as soon as it is read, so that one counter pays out once: hasStock refuses the next
    // use until counterTurns is set again.
    own.counterTurns = 0;
    own.counterDamage = 0;
    return damage;
}

int64_t ofSlots(const EffectRun& run) {
    const std::vector<int> from = run.arguments.integers("from");
    // The slots as they were before the same skill used them up.
    const std::vector<Slot>& slots = run.battle.memory.latestSkill.slots;
    size_t count = 0;
    for (size_t i = 0; i < slots.size(); ++i) {
        const Actor* const ally = run.field.allies.at(static_cast<int>(i));
        // Slots and allies are matched by index. An empty "from" accepts any slot.
        count += ally && !ally->isBlownAway() && ally->abnormalState.slotDisabledTurns < 1 &&
                 (from.empty() || namesSlot(run.field, from, slots[i], *ally));
    }
    const std::vector<double> rates = run.arguments.numbers("rates");
    // Two counted slots take the second rate. With none, or more than there are rates, the amount
    // stays as it is.
    return scaled(ofAttack(run), count > 0 && count <= rates.size() ? rates[count - 1] : 1);
}

int64_t healthKept(const EffectRun& run) {
    // A fixed amount other than zero wins; otherwise it is a share of the health that the party
    // has now.
    const int64_t value = run.arguments.integer("remain_hp_value");
    return value != 0 ? value
                      : scaled(run.status.teamHp, run.arguments.number("remain_hp_percent"));
}

int64_t ofSpentHealth(const EffectRun& run) {
    return std::max<int64_t>(
        0, scaled(run.status.teamHp - healthKept(run), run.arguments.number("coefficient")));
}

int64_t ofAbsorbing(const EffectRun& run) {
    // A given value wins here, while in ofAttack a coefficient above zero does.
    return run.arguments.has("value") ? run.arguments.integer("value")
                                      : scaled(attack(run), run.arguments.number("coefficient"));
}

int64_t ofType(EffectRun& run) {
    const TeamStatus& party = run.status;
    switch (run.type()) {
    case EffectType::Damage:
    case EffectType::DamageForHp:
    case EffectType::Barrage:
    case EffectType::PiercingDamage: return ofAttack(run);
    case EffectType::FixedDamage:
    case EffectType::FixedDamageForHp:
    case EffectType::FixedBarrage:
    case EffectType::FixedPiercingDamage:
    case EffectType::UnhinderedDamage: return run.arguments.integer("value");
    case EffectType::RandomDamage:
    case EffectType::RandomBarrage: return drawAmount(run);
    case EffectType::DamageByHp: return scaled(attack(run), between(run, shareOfHealth(run)));
    // The range holds amounts here, not multiples of the attack, so it is only made a whole
    // number.
    case EffectType::FixedDamageByHp: return scaled(1, between(run, shareOfHealth(run)));
    case EffectType::DamageByWait: return scaled(attack(run), between(run, shareOfWait(run)));
    case EffectType::FixedDamageByWait: return scaled(1, between(run, shareOfWait(run)));
    case EffectType::RevengeDamage:
        return scaled(party.damageSinceAttack, run.arguments.number("coefficient"));
    case EffectType::ConsumedHpDamage: return ofSpentHealth(run);
    case EffectType::LastTurnDamage: return ofStock(run, party.lastTurnDamage);
    case EffectType::OverkillDamage: return inBands(ofStock(run, party.lastTurnOverkill));
    case EffectType::OverHealDamage: return ofStock(run, run.user.status.totalOverHealed);
    case EffectType::StockedDamage: return ofStock(run, run.user.status.totalStockDamage);
    case EffectType::CounterDamage: return ofCounter(run);
    case EffectType::SlotCountDamage: return ofSlots(run);
    case EffectType::EnemyDamage: return ofAbsorbing(run);
    default: return 0;
    }
}

}  // namespace

int64_t damageBase(EffectRun& run) {
    return std::clamp<int64_t>(ofType(run), 0, kMostAmount);
}

int64_t healthToKeep(const EffectRun& run) {
    // Paying down to this amount can't bring the party to zero, even where the effect names
    // nothing to keep.
    return std::max<int64_t>(1, healthKept(run));
}

int64_t drawAmount(EffectRun& run) {
    const std::vector<double> range = run.arguments.numbers("range");
    if (range.size() != 2) {
        return 0;
    }
    const auto least = static_cast<int64_t>(range[0]);
    // A range of 100 to 200 has a width of 100 and draws from 100 to 199. A reversed range counts
    // as width 0.
    const int64_t width = static_cast<int64_t>(range[1]) - least;
    return least +
           run.battle.random.below(static_cast<int>(std::clamp<int64_t>(width, 0, INT32_MAX)));
}

}  // namespace Quest
