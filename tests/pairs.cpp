// pairs [SEED [NUMBER]]: plays random battles for two, one for each seed from SEED on. Tells each
// that the two players don't see alike.
#include <cstdio>
#include <cstdlib>

#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/RandomPair.h"

int main(int count, char** arguments) {
    const unsigned long first = count > 1 ? std::strtoul(arguments[1], nullptr, 10) : 1;
    const unsigned long number = count > 2 ? std::strtoul(arguments[2], nullptr, 10) : 100;
    const PlayerDatabase player;
    int faults = 0;
    int won = 0;
    int returnsToOwn = 0;
    int returnsToPartners = 0;
    long turns = 0;
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    for (unsigned long seed = first; seed < first + number; ++seed) {
        const RandomPair battle(static_cast<uint32_t>(seed));
        won += battle.isWon;
        turns += battle.turns;
        returnsToOwn += battle.returnsToOwn;
        returnsToPartners += battle.returnsToPartners;
        if (!battle.fault.empty()) {
            ++faults;
            std::printf("%lu: %s\n", seed, battle.fault.c_str());
        }
    }
    std::printf(
        "%lu battles, %d won, %ld turns, %d returns to an own turn, %d to the partner's, "
        "%d faults\n",
        number, won, turns, returnsToOwn, returnsToPartners, faults);
    return faults > 0;
}
