// fights [SEED [NUMBER]]: computes random fights of the arena, one for each seed from SEED on, each
// twice. Tells each that goes wrong, never ends or comes out otherwise the second time.
#include <cstdio>
#include <cstdlib>

#include "tests/kit/RandomFight.h"
#include "tests/kit/Seeds.h"

int main(int count, char** arguments) {
    Seeds seeds(count, arguments, 1000);
    int won = 0;
    long ticks = 0;
    for (const uint32_t seed : seeds.all()) {
        const RandomFight fight(seed);
        const bool isSame = fight.log == RandomFight(seed).log;
        won += fight.isWon;
        ticks += fight.ticks;
        if (!fight.fault.empty() || !isSame) {
            seeds.tell(seed, (fight.fault.empty() ? "another log" : fight.fault) + " in tick " +
                                 std::to_string(fight.ticks));
        }
    }
    std::printf("%u fights, %d won, %ld ticks, %d faults\n", seeds.number, won, ticks,
                seeds.faults);
    return seeds.faults > 0;
}
