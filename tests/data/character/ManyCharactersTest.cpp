/*
 * Takes a player with thousands of characters through syncing, sorting, a deck save and an
 * evolution, with failures of the server in between. The map in the fixture is the truth:
 * publish() turns it into the server's pages, synchronise() fetches them, and
 * expectTheServersList() compares the box with the map. A change on the server is played by
 * changing the map and publishing again. The steps of the test build on one another, from the
 * synced box to the saved deck that must outlast the last sync.
 */
#include "data/character/CharacterDataFactory.h"
#include "data/deck/DeckManager.h"
#include "data/growth/Evolution.h"
#include "data/start/StartSync.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstEvolution.h"
#include "db/master/MstEvolutionMaterial.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserModel.h"
#include "framework/json/ServerObject.h"
#include "tests/data/deck/MadeCharacter.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"
#include "ui/character/CharacterSort.h"

namespace {

constexpr int kCharacters = 5000;
constexpr int kPages = 10;
constexpr int kKinds = 50;

// A player with a full box. The server's list is what counts in the end.
class ManyCharactersTest : public NewPlayer {
protected:
    // The tables can be filled here because m_master, a member, is built before this body runs.
    ManyCharactersTest() {
        std::string kinds;
        for (int kind = 1; kind <= kKinds; ++kind) {
            const std::string id = std::to_string(kind);
            // The attribute id and the filter bit go together: kind 7 gives 7 % 5 = 2, so id 3 and
            // bit 1 << 2 = 4. Kind 10 gives id 1 and bit 1.
            kinds += (kind > 1 ? ",(" : "(") + id + "," + id + ",'character " + id + "'," +
                     std::to_string(kind % 5 + 1) + "," + std::to_string(1 << kind % 5) + ",99)";
        }
        addRows<masterdb::MstCharacter>(
            "serverId, groupId, name, attributeId, attributesForFilter, maxLevel", kinds);
        addRows<masterdb2::MstEvolution>(
            "beforeCharacterId, afterCharacterId, seqNo, recipeId, recipeType, price",
            "(1, 2, 1, 70, 0, 0)");
        addRows<masterdb2::MstEvolutionMaterial>(
            "beforeCharacterId, seqNo, sortNo, materialCharacterId", "(1, 1, 1, 3)");
        for (int id = 1; id <= kCharacters; ++id) {
            // 100 characters of each kind. Id 1 is of kind 2 and id 50 of kind 1, which the
            // evolution below relies on.
            characters[id] = id % kKinds + 1;
        }
    }
    // The caches aren't part of the fixture, so they are emptied here, while m_master still
    // exists.
    ~ManyCharactersTest() override { AccountCache::emptyAll(); }

    // Levels run from 1 to 99. 10'007 is a prime above the highest id, so no two characters have
    // the same attack: id 1 gets 7919, id 2 gets 5831.
    static std::string object(int id, int kind) {
        return R"({"id":)" + std::to_string(id) + R"(,"character_id":)" + std::to_string(kind) +
               R"(,"quantity":1,"level":)" + std::to_string(id % 99 + 1) + R"(,"attack":)" +
               std::to_string(id * 7919 % 10'007) + "}";
    }
    // What the server tells from now on.
    void publish() {
        for (int page = 1; page <= kPages; ++page) {
            std::string list;
            int place = 0;
            for (const auto& [id, kind] : characters) {
                // Deals the characters out in turn: places 0, 10, 20 and so on go to page 1, which
                // makes 500 a page as long as there are 5000.
                if (place++ % kPages == page - 1) {
                    list += (list.empty() ? "" : ",") + object(id, kind);
                }
            }
            server.answer("/user_characters.json?page=" + std::to_string(page),
                          {.body = R"({"page_total":)" + std::to_string(kPages) +
                                   R"(,"user_characters":[)" + list + "]}"});
        }
    }
    int synchronise() {
        return runToEnd(
            [this](const AsyncCallback& done) { StartSync::syncUserData(agent, done, false); });
    }
    void expectTheServersList() {
        openBox();
        std::map<int, int> held;
        for (const auto& character : CharacterBox::all()) {
            held[static_cast<int>(character->userCharacterId)] = character->characterId;
        }
        EXPECT_EQ(held, characters);
    }

    MasterDatabases m_master;
    std::map<int, int> characters;  // their kinds
};

TEST_F(ManyCharactersTest, SurviveAWholeDay) {
    publish();
    // Replaces the good answer for one page, once. The sync breaks in the middle, and the box must
    // then be marked as not clean.
    server.answer("/user_characters.json?page=7", {.status = 500, .times = 1});
    EXPECT_NE(synchronise(), ASYNC_RESULT_SUCCESS);
    EXPECT_FALSE(UserCharacterModel::isClean());
    publish();
    EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS);
    expectTheServersList();

    LiteCharacterList list = CharacterBox::all();
    // Goes through the sort orders by number, so the two named ones have to stay the first and the
    // last. Sorting must neither lose nor double a character.
    for (int order = SORT_ORDER_FAVORITE; order <= SORT_ORDER_AR_COST; ++order) {
        sortCharacters(list, order);
        ASSERT_EQ(list.size(), size_t{kCharacters});
    }
    sortCharacters(list, SORT_ORDER_ATTACK_DAMAGE);
    EXPECT_TRUE(std::ranges::is_sorted(
        list, std::greater(), [](const auto& character) { return character->attackDamage; }));
    EXPECT_GT(list.front()->attackDamage, 10'000);
    SortFilterCondition wanted;
    wanted.attributeFilter = 1;
    wanted.sortOrder = SORT_ORDER_LEVEL;
    // Bit 1 belongs to the kinds divisible by 5, which are 10 of 50, so a fifth of the characters
    // remains.
    EXPECT_EQ(filterAndSortCharacters(list, wanted), size_t{kCharacters} / 5);

    // The crew is the best of them. The first save doesn't get through.
    DeckManager& decks = DeckManager::getInstance();
    decks.loadDecks();
    Deck deck = decks.getDeck(3);
    for (int slot = 0; slot < deck.getSlotCount(); ++slot) {
        deck.setCharacterData(slot, list[slot]->createFullCharacterData());
    }
    // getDeck() filled a local copy, so the crew has to be handed back before it can be saved.
    decks.setDeck(3, deck);
    const auto save = [&] {
        return runToEnd([&](const AsyncCallback& done) { decks.saveDecks(agent, done); });
    };
    server.answer("/decks/bulk_update", {.status = 400, .times = 1});
    EXPECT_EQ(save(), ASYNC_RESULT_FAILURE);
    server.answer("/decks/bulk_update", {.body = R"({"status":"ok"})"});
    // The second save gets no new crew: the one set before the refused save must still be there to
    // send.
    EXPECT_EQ(save(), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(list[0]->countInDecks(), 1);

    // The server evolves one, but nobody hears of it.
    const auto base = CharacterDataFactory::createHoldCharacter(kKinds);
    ASSERT_EQ(base->characterId, 1);
    const std::vector<EvolutionPattern> patterns = getEvolutionPatterns(1, 0);
    ASSERT_EQ(patterns.size(), 1u);
    const auto material = patterns[0].materials[0].character->userCharacterId;
    // The reply can't be read, so the call fails although the server has done its work. The map is
    // then changed as the server would have it: character 50 becomes kind 2 and the material is
    // gone.
    server.answer("/compositions/evolution_execute.json", {.body = "<html>"});
    EXPECT_EQ(runToEnd([&](const AsyncCallback& done) {
                  executeEvolution(*base, patterns[0], agent, withoutAnswer(done));
              }),
              ASYNC_RESULT_FAILURE);
    characters[kKinds] = 2;
    characters.erase(static_cast<int>(material));
    publish();
    // An ordinary sync is enough to catch up with the evolution whose reply was lost.
    EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS);
    expectTheServersList();
    // Read again after the sync, so that the crew is compared as it was stored.
    decks.loadDecks();
    EXPECT_EQ(decks.getDeck(3).getCharacterData(0)->userCharacterId, list[0]->userCharacterId);
}

}  // namespace
