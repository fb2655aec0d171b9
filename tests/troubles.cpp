// troubles [SEED [NUMBER]]: starts the game for the first time and does all that costs or gives
// something, while the disk is full at a random moment and the line cut at another. Each must come
// to an end, with phone and server in agreement. Tells each that doesn't.
#include <cstdio>
#include <cstdlib>

#include "tests/road/DealtLife.h"

int main(int count, char** arguments) {
    const unsigned long first = count > 1 ? std::strtoul(arguments[1], nullptr, 10) : 1;
    const unsigned long number = count > 2 ? std::strtoul(arguments[2], nullptr, 10) : 20;
    int faults = 0;
    for (unsigned long seed = first; seed < first + number; ++seed) {
        const std::string fault = liveThroughTroubles(static_cast<unsigned>(seed));
        faults += !fault.empty();
        std::printf("%lu: %s\n", seed, fault.empty() ? "well" : fault.c_str());
        std::fflush(stdout);
    }
    std::printf("%lu lives, %d faults\n", number, faults);
    return faults > 0;
}
