// battles [--animated] [SEED [NUMBER [ANSWER]]]: plays random battles, one for each seed from SEED
// on, against made-up enemies or those of a quest answer's file. Tells each that goes wrong, or
// otherwise when the player leaves it in each turn and comes back. With animations all that is seen
// takes time.
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <optional>
#include <sstream>
#include <string_view>

#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/RandomBattle.h"
#include "tests/kit/Seeds.h"
#include "tests/kit/TurnRecorder.h"

int main(int count, char** arguments) {
    const bool isAnimated = count > 1 && std::string_view(arguments[1]) == "--animated";
    count -= isAnimated;
    arguments += isAnimated;
    Seeds seeds(count, arguments, 100);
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
    int won = 0;
    int interrupted = 0;
    long turns = 0;
    for (const uint32_t seed : seeds.all()) {
        constexpr int kInterruptions = 100;
        TurnRecorder whole;
        TurnRecorder cut;
        const RandomBattle undisturbed(seed, answer.str(), 0, &whole);
        const RandomBattle battle(seed, answer.str(), kInterruptions, &cut);
        const std::string difference = whole.differenceTo(cut);
        won += battle.isWon;
        interrupted += battle.interruptedTurn > 0;
        turns += battle.turns;
        constexpr uint32_t kTellEvery = 100;
        if ((seed - seeds.first + 1) % kTellEvery == 0) {
            std::fprintf(stderr, "%u battles\n", seed - seeds.first + 1);
        }
        const RandomBattle& faulty = undisturbed.fault.empty() ? battle : undisturbed;
        if (!faulty.fault.empty()) {
            seeds.tell(seed, faulty.fault + ", in turn " + std::to_string(faulty.turns));
        } else {
            seeds.tell(seed, difference);
        }
    }
    std::printf("%u battles, %d won, %d interrupted, %ld turns, %d faults\n", seeds.number, won,
                interrupted, turns, seeds.faults);
    return seeds.faults > 0;
}
