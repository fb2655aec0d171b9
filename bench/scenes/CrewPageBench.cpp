// Turns to a crew that wasn't seen before, in the editor: its page is built. That has to fit into a
// frame.

#include <benchmark/benchmark.h>

#include "data/character/CharacterDataFactory.h"
#include "data/deck/DeckManager.h"
#include "db/user/KorvelDatabase.h"
#include "scenes/deck/CrewPage.h"
#include "scenes/deck/QuestCrews.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/SampleResources.h"

namespace {

void buildCrewPage(benchmark::State& state) {
    const MasterDatabases master;
    addSampleRows();
    PlayerDatabase player;
    player.open<korveldb::KorvelDatabase>("user");
    const SampleResources resources;
    Deck crew;
    for (int slot = 0; slot < 5; ++slot) {
        crew.setCharacterData(slot,
                              CharacterDataFactory::createCharacterDataFromMasterData(slot + 1));
    }
    DeckManager::getInstance().setDeck(0, crew);
    CrewEditScene editor;
    const CrewKind& kind = *editor.getVisit().kind;
    for (auto _ : state) {
        const engine::Ref<CrewPage> page = kind.createPage(editor, 0);
        page->setContentSize(kind.frame.getRect().size());
        page->buildOnce();
    }
}
BENCHMARK(buildCrewPage)->Unit(benchmark::kMillisecond);

}  // namespace
