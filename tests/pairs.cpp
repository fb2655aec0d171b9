// pairs [SEED [NUMBER]]: plays random battles for two, one for each seed from SEED on. Tells each
// that the two players don't see alike.
#include <cstdio>
#include <cstdlib>

#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/RandomPair.h"
#include "tests/kit/Seeds.h"

int main(int count, char** arguments) {
    Seeds seeds(count, arguments, 100);
    const PlayerDatabase player;
    int won = 0;
    int returnsToOwn = 0;
    int returnsToPartners = 0;
    long turns = 0;
    for (const uint32_t seed : seeds.all()) {
        const RandomPair battle(seed);
        won += battle.isWon;
        turns += battle.turns;
        returnsToOwn += battle.returnsToOwn;
        returnsToPartners += battle.returnsToPartners;
        seeds.tell(seed, battle.fault);
    }
    std::printf(
        "%u battles, %d won, %ld turns, %d returns to an own turn, %d to the partner's, "
        "%d faults\n",
        seeds.number, won, turns, returnsToOwn, returnsToPartners, seeds.faults);
    return seeds.faults > 0;
}
