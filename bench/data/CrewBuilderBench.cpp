// A crew of the arena makes itself up while the player waits: out of 5,000 characters that has to
// take less than 0.2 s.

#include <benchmark/benchmark.h>

#include "data/arena/CrewBuilder.h"

namespace {

// Both benchmarks choose from the same 5,000 made-up candidates by the same wish, prepared before
// the loop. Each round makes a new CrewBuilder, so what it sets up for itself is measured along
// with the choice. One asks for the most powerful crew, the other for a party around the first
// candidate with three equal wishes.
std::vector<CrewCandidate> manyCandidates() {
    std::vector<CrewCandidate> candidates;
    for (int i = 0; i < 5000; ++i) {
        auto character = std::make_shared<CharacterDataLite>();
        character->userCharacterId = static_cast<uint64_t>(i + 1);
        // Numbers repeat on purpose: i = 0, 1800 and 3600 are the same character, and characters 1
        // and 901 share group 1.
        character->characterId = i % 1800 + 1;
        character->groupId = i % 900 + 1;
        character->attribute = i % 5 + 1;
        character->characterType = i % 8 + 1;
        character->piratesPassiveSkillId = i % 300 + 1;
        // The powers come in no order yet none appears twice, as 7919 and 10007 are primes: i = 1
        // gives 7919, i = 2 gives 5831.
        candidates.push_back({.character = character,
                              .cost = i % 3 ? 20 : 55,
                              .power = i * 7919 % 10007,
                              .route = i % 30,
                              .logbookNumber = i % 1800 + 1});
    }
    return candidates;
}

CrewWish manyWishes() {
    CrewWish wish{.attributes = {1}};
    // Skills 1 to 60 of the 300 given out, so about one candidate in five has a wished one.
    for (int64_t skill = 1; skill <= 60; ++skill) {
        wish.passiveSkills.insert(skill);
    }
    return wish;
}

void powerfulCrew(benchmark::State& state) {
    const std::vector<CrewCandidate> candidates = manyCandidates();
    const CrewWish wish = manyWishes();
    for (auto _ : state) {
        benchmark::DoNotOptimize(CrewBuilder(candidates).powerful(wish));
    }
}
BENCHMARK(powerfulCrew)->Unit(benchmark::kMillisecond);

void party(benchmark::State& state) {
    const std::vector<CrewCandidate> candidates = manyCandidates();
    const CrewWish wish = manyWishes();
    for (auto _ : state) {
        benchmark::DoNotOptimize(
            CrewBuilder(candidates).party(candidates.front(), {wish, wish, wish}));
    }
}
BENCHMARK(party)->Unit(benchmark::kMillisecond);

}  // namespace
