#pragma once

#include <cstddef>
#include <cstdint>

// What the battle counts for captains, whose skills depend on it.
namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// By the number under which a condition asks for it.
enum class Stock : std::size_t {
    // Since the party has attacked last.
    DamageTaken = 1,
    // Of the last turn.
    DamageDealt = 2,
    Overkill = 3,
    // Of the whole battle, with all that follow.
    // What the party had no room for.
    Healing = 4,
    AllDamageTaken = 5,
    Charges = 6,
    AllDamageDealt = 7,
    Kills = 8,
};

void addToStock(Battle& battle, Stock stock, int64_t amount);
void setStock(Battle& battle, Stock stock, int64_t amount);
void clearStocks(Battle& battle);
// The party begins to attack: what conditions have counted until now holds for all attacks.
void keepCounts(Battle& battle);
// What it has lost in a won wave counts no longer.
void forgetDamageTaken(Battle& battle);
// A condition may count turns and fallen enemies together; the step stands under that word.
void countTowardsKills(Battle& battle, const char* step);

// An enemy has fallen, or has had its last act, and may stand again by that.
void countKill(Battle& battle);

// The damage that the party has dealt in its turn is known.
void noteTurnDamage(Battle& battle);

// Gauges of super changes fill by damage and by kills, but only as the next turn begins, and for
// each character once in between.
void fillByDamage(Battle& battle);
void fillByKill(Battle& battle, const Actor& killer);
void settleGauges(Battle& battle);
void forgetGauges(Battle& battle);

}  // namespace Quest
