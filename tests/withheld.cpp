// withheld [FIRST [NUMBER]]: plays one battle again and again, each time without another of the
// files that it shows. Tells each that the battle can't do without.
#include <cstdio>
#include <cstdlib>
#include <iterator>

#include "tests/kit/ShownBattle.h"

int main(int count, char** arguments) {
    const std::set<std::string> files = filesOfBattle();
    const size_t first = count > 1 ? std::strtoul(arguments[1], nullptr, 10) : 0;
    const size_t number = count > 2 ? std::strtoul(arguments[2], nullptr, 10) : files.size();
    int faults = 0;
    size_t place = 0;
    for (const std::string& file : files) {
        if (place >= first && place < first + number) {
            const std::string fault = fightWithout(file);
            if (!fault.empty()) {
                ++faults;
                std::printf("%zu: without %s the battle %s\n", place, file.c_str(), fault.c_str());
            }
        }
        ++place;
    }
    std::printf("%zu files, %d faults\n", files.size(), faults);
    return faults > 0;
}
