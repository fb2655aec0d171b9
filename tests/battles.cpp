// battles [--animated] [SEED [NUMBER [ANSWER]]]: plays random battles, one for each seed from SEED
// on, against made-up enemies or those of a quest answer's file. Tells each that goes wrong, or
// otherwise when the player leaves it and comes back. With animations all that is seen takes time.
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <optional>
#include <sstream>
#include <string_view>

#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/RandomBattle.h"
#include "tests/kit/TurnRecorder.h"

int main(int count, char** arguments) {
    const bool isAnimated = count > 1 && std::string_view(arguments[1]) == "--animated";
    count -= isAnimated;
    arguments += isAnimated;
    const unsigned long first = count > 1 ? std::strtoul(arguments[1], nullptr, 10) : 1;
    const unsigned long number = count > 2 ? std::strtoul(arguments[2], nullptr, 10) : 100;
    std::ostringstream answer;
    if (count > 3) {
        const std::ifstream file(arguments[3]);
        if (!file) {
            std::fprintf(stderr, "no file %s\n", arguments[3]);
            return 2;
        }
        answer << file.rdbuf();
    }
    std::optional<BattleAnimations> animations;
    if (isAnimated) {
        animations.emplace();
    }
    const PlayerDatabase player;
    int faults = 0;
    int won = 0;
    int interrupted = 0;
    long turns = 0;
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    for (unsigned long seed = first; seed < first + number; ++seed) {
        constexpr int kInterruptions = 50;
        TurnRecorder whole;
        TurnRecorder cut;
        const RandomBattle undisturbed(static_cast<uint32_t>(seed), answer.str(), 0, &whole);
        const RandomBattle battle(static_cast<uint32_t>(seed), answer.str(), kInterruptions, &cut);
        const std::string difference = whole.differenceTo(cut);
        won += battle.isWon;
        interrupted += battle.interruptedTurn > 0;
        turns += battle.turns;
        constexpr unsigned long kTellEvery = 100;
        if ((seed - first + 1) % kTellEvery == 0) {
            std::fprintf(stderr, "%lu battles\n", seed - first + 1);
        }
        const RandomBattle& faulty = undisturbed.fault.empty() ? battle : undisturbed;
        if (!faulty.fault.empty()) {
            ++faults;
            std::printf("%lu: %s, in turn %d\n", seed, faulty.fault.c_str(), faulty.turns);
        } else if (!difference.empty()) {
            ++faults;
            std::printf("%lu: %s\n", seed, difference.c_str());
        }
    }
    std::printf("%lu battles, %d won, %d interrupted, %ld turns, %d faults\n", number, won,
                interrupted, turns, faults);
    return faults > 0;
}
