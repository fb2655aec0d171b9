// troubles [SEED [NUMBER]]: starts the game for the first time and does all that costs or gives
// something, while the disk is full at a random moment and the line cut at another. Each must come
// to an end, with phone and server in agreement. Tells each that doesn't.
#include <cstdio>
#include <cstdlib>

#include "tests/kit/Seeds.h"
#include "tests/road/DealtLife.h"

int main(int count, char** arguments) {
    Seeds seeds(count, arguments, 20);
    for (const uint32_t seed : seeds.all()) {
        const std::string fault = liveThroughTroubles(seed);
        seeds.faults += !fault.empty();
        std::printf("%u: %s\n", seed, fault.empty() ? "well" : fault.c_str());
    }
    std::printf("%u lives, %d faults\n", seeds.number, seeds.faults);
    return seeds.faults > 0;
}
