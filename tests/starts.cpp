// starts [SEED [NUMBER]]: ends the game at random moments of its first start, some times more than
// once, and sees that the next start leads home with nothing lost; then that other starts do while
// the disk is full for some seconds. Tells each that doesn't.
#include <cstdio>
#include <cstdlib>
#include <random>

#include "tests/kit/DeviceFolder.h"
#include "tests/road/DealtLife.h"
#include "tests/road/InterruptedStart.h"

int main(int count, char** arguments) {
    const unsigned long first = count > 1 ? std::strtoul(arguments[1], nullptr, 10) : 1;
    const unsigned long number = count > 2 ? std::strtoul(arguments[2], nullptr, 10) : 20;
    int faults = 0;
    for (unsigned long seed = first; seed < first + number; ++seed) {
        std::mt19937 random(static_cast<uint32_t>(seed));
        const DeviceFolder device;
        std::string moments;
        do {
            const Interruption moment{std::uniform_int_distribution(1, 60)(random),
                                      std::uniform_int_distribution(0, 50'000)(random)};
            moments += " " + std::to_string(moment.request) + "+" +
                       std::to_string(moment.microseconds) + "us";
            if (!killFirstStart(device.path(), moment)) {
                moments += " (too late)";
            }
        } while (random() % 3 == 0);
        std::string fault = startAgain(device.path());
        if (fault.empty()) {
            fault = startOnFullDisk(static_cast<unsigned>(seed));
        }
        faults += !fault.empty();
        std::printf("%lu:%s %s\n", seed, moments.c_str(), fault.empty() ? "home" : fault.c_str());
        std::fflush(stdout);
    }
    std::printf("%lu starts, %d faults\n", number, faults);
    return faults > 0;
}
