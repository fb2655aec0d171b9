// starts [SEED [NUMBER]]: ends the game at random moments of its first start, some times more than
// once, and sees that the next start leads home with nothing lost; then that other starts do while
// the disk is full for some seconds. Tells each that doesn't.
#include <cstdio>
#include <cstdlib>
#include <random>

#include "tests/kit/DeviceFolder.h"
#include "tests/kit/Seeds.h"
#include "tests/road/DealtLife.h"
#include "tests/road/InterruptedStart.h"

int main(int count, char** arguments) {
    Seeds seeds(count, arguments, 20);
    for (const uint32_t seed : seeds.all()) {
        std::mt19937 random(seed);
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
            fault = startOnFullDisk(seed);
        }
        seeds.faults += !fault.empty();
        std::printf("%u:%s %s\n", seed, moments.c_str(), fault.empty() ? "home" : fault.c_str());
    }
    std::printf("%u starts, %d faults\n", seeds.number, seeds.faults);
    return seeds.faults > 0;
}
