// What growing takes with 5,000 characters: the groups of the automatic power-up are to be there in
// less than 0.1 s, and a tap on a material is to take less than 2 ms.

#include <benchmark/benchmark.h>

#include "data/growth/AutoReinforceRules.h"
#include "data/growth/ReinforceSelectedCharacterData.h"
#include "db/master/MstEvolution.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/PlayerDatabase.h"

namespace {

// Spreads the 5,000 characters over 900 ids, so ids 1 to 500 have six copies and the others five:
// i = 0 and i = 900 both give character 1. As 900 is a multiple of 4, the copies of a character
// also share their ability level, which runs from 1 to 4 and so stays below the maximum of 5.
LiteCharacterList manyCharacters() {
    LiteCharacterList characters;
    for (int i = 0; i < 5000; ++i) {
        auto character = std::make_shared<CharacterDataLite>();
        character->userCharacterId = static_cast<uint64_t>(i + 1);
        character->characterId = character->groupId = i % 900 + 1;
        character->abilityId = i % 900 + 1;
        character->abilityLevel = i % 4 + 1;
        character->abilityMaxLevel = 5;
        character->maxLevel = 99;
        characters.push_back(character);
    }
    return characters;
}

void findGroups(benchmark::State& state) {
    const PlayerDatabase player;
    const MasterDatabases masters;
    // The master rows and the characters are made before the loop, so that only the search is
    // timed.
    addRows<masterdb2::MstEvolution>("beforeCharacterId, afterCharacterId", "(1, 2), (3, 4)");
    const LiteCharacterList characters = manyCharacters();
    for (auto _ : state) {
        benchmark::DoNotOptimize(findAutoReinforceGroups(CATEGORY_ALL, characters));
    }
}
BENCHMARK(findGroups)->Unit(benchmark::kMillisecond);

void chooseMaterial(benchmark::State& state) {
    const PlayerDatabase player;
    const MasterDatabases masters;
    ReinforceSelectedCharacterData selection;
    auto base = std::make_shared<CharacterDataDetail>();
    base->userCharacterId = 1;
    selection.addBaseCharacter(base);
    auto material = std::make_shared<CharacterDataDetail>();
    material->userCharacterId = 2;
    for (auto _ : state) {
        selection.addCharacter(material, 1);
        benchmark::DoNotOptimize(selection.getNeedCrellin());
        benchmark::DoNotOptimize(selection.getOverExp());
        // Takes out what addCharacter() put in, so that each pass starts from the base alone and
        // materials do not pile up. The getters stand in between, while the material is still
        // selected.
        selection.unSelectCharacter(*material);
    }
}
BENCHMARK(chooseMaterial)->Unit(benchmark::kMicrosecond);

}  // namespace
