// fights [SEED [NUMBER]]: computes random fights of the arena, one for each seed from SEED on, each
// twice. Tells each that goes wrong, never ends or comes out otherwise the second time.
#include <cstdio>
#include <cstdlib>

#include "tests/kit/RandomFight.h"

int main(int count, char** arguments) {
    const unsigned long first = count > 1 ? std::strtoul(arguments[1], nullptr, 10) : 1;
    const unsigned long number = count > 2 ? std::strtoul(arguments[2], nullptr, 10) : 1000;
    int faults = 0;
    int won = 0;
    long ticks = 0;
    for (unsigned long seed = first; seed < first + number; ++seed) {
        const RandomFight fight(static_cast<uint32_t>(seed));
        const bool isSame = fight.log == RandomFight(static_cast<uint32_t>(seed)).log;
        won += fight.isWon;
        ticks += fight.ticks;
        if (!fight.fault.empty() || !isSame) {
            ++faults;
            std::printf("%lu: %s in tick %d\n", seed,
                        fight.fault.empty() ? "another log" : fight.fault.c_str(), fight.ticks);
        }
    }
    std::printf("%lu fights, %d won, %ld ticks, %d faults\n", number, won, ticks, faults);
    return faults > 0;
}
