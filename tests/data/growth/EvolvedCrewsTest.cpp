/*
 * Checks how many of the player's crews would exceed the highest deck cost once a character in
 * them evolves into a costlier form.
 */
#include "data/deck/DeckManager.h"
#include "data/growth/EvolutionPreview.h"
#include "data/user/UserDataManager.h"
#include "db/models/AccountCache.h"
#include "tests/data/deck/MadeCharacter.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

struct EvolvedCrewsTest : NewPlayer {
    // The crews are kept by a manager that outlives the test, so the account's caches are emptied
    // for the next one.
    ~EvolvedCrewsTest() override { AccountCache::emptyAll(); }
    const MasterDatabases masters;
};

// A crew pays for who fights and for who only supports him.
TEST_F(EvolvedCrewsTest, tellsWhichBecomeTooDear) {
    UserDataManager::getInstance().saveUserJSON(JsonTree(R"({"id":1,"max_deck_cost":20})"));
    DeckManager& crews = DeckManager::getInstance();
    crews.loadDecks();
    // Member and supporter cost 10 + 8 = 18 of 20. With 2 to spare, the member may rise to 12 and
    // the supporter to 10; one more is too dear.
    Deck crew;
    crew.setCharacterData(0, makeCharacter(1, 10));
    crew.setSupportCharacterData(0, makeCharacter(2, 8));
    crews.setDeck(0, crew);
    constexpr int kQuestCrews = 1;
    const struct {
        const char* name;
        int id;
        int cost;
        int costAfter;
        int tooDear;
    } cases[] = {
        {"a member, just so", 1, 10, 12, 0},   {"a member", 1, 10, 13, kQuestCrews},
        {"a supporter, just so", 2, 8, 10, 0}, {"a supporter", 2, 8, 11, kQuestCrews},
        {"somebody else", 3, 8, 30, 0},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(getEvolvedCrews(*makeCharacter(each.id, each.cost),
                                  *makeCharacter(each.id, each.costAfter))
                      .tooDear,
                  each.tooDear)
            << each.name;
    }
}

}  // namespace
