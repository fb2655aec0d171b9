/*
 * Exercises the list of named crews together with the saved record behind it. The fixture gives
 * the player three characters and an empty record, and tests then change the list through the
 * singleton or write the record directly. Reads have to come from the record and not from memory,
 * so the account cache is emptied after a direct write and where a restart is acted out.
 */
#include "data/deck/StoredCrews.h"

#include "data/Packing.h"
#include "data/deck/DeckCharacters.h"
#include "db/master/MstCharacter.h"
#include "db/models/AccountCache.h"
#include "db/models/user/RecoverModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/json/JsonText.h"
#include "litesql/DataSource.h"
#include "tests/data/deck/MadeCharacter.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

// As earlier versions wrote it: fewer fields, with the ids in the first ones.
struct OldCrew {
    std::vector<int64_t> members{1, 0, 2, 0, 0};
    std::vector<int> places{0, -1, 7, -1, -1};
    int64_t ship = 0;
    std::string name = "古い一味";
    std::vector<int64_t> supporters{3, 0, 0, 0, 0};
    std::vector<int> forms{-1, -1, -1, -1, -1};

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.members, self.places, self.ship, self.name, self.supporters,
                   self.forms);
    }
};
struct OldList {
    // The 1 is a count, as an int can't become an OldCrew: one crew with the defaults above.
    std::vector<OldCrew> crews{1};

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.crews);
    }
};

struct StoredCrewsTest : NewPlayer {
    StoredCrewsTest() {
        addRows<masterdb::MstCharacter>("serverId, groupId, versusChildCharacterIds, versusSkillId",
                                        "(11, 11, '', 0), (12, 12, '', 0), (13, 13, '', 0)");
        // Owned characters 1, 2 and 3 are of the master characters 11, 12 and 13, so a mix-up of
        // the two kinds of id shows in the checks.
        for (const int id : {1, 2, 3}) {
            storeCharacter(id, 10 + id);
        }
        store("");
    }
    ~StoredCrewsTest() override { store(""); }

    static void store(const std::string& data) {
        RecoverModel record{RecoverModel::DECK_LOGS};
        record.data = data;
        record.version = data.empty() ? "" : "1.0";
        record.save(true);
        // Without this a crew list read earlier could still be served from memory.
        AccountCache::emptyAll();
    }
    // 1 with supporter 3, and 2 two places further.
    static Deck crew() {
        DeckCharacters characters;
        Deck deck;
        deck.setCharacterData(0, characters.get(1, -1));
        deck.setSupportCharacterData(0, characters.get(3, -1));
        deck.setCharacterData(2, characters.get(2, -1));
        return deck;
    }
    // An empty place gives 0, so checks can name it without following a null pointer.
    static uint64_t idOf(const DeckCharacter& character) {
        return character ? character->userCharacterId : 0;
    }

    // Members are made before the constructor's body runs, so the master tables are there when it
    // adds rows.
    const MasterDatabases masters;
    StoredCrews& crews = StoredCrews::getInstance();
};

TEST_F(StoredCrewsTest, bringsACrewBackAsItWas) {
    ASSERT_TRUE(crews.add(crew()));
    ASSERT_TRUE(crews.rename(0, "夜の当番"));
    AccountCache::emptyAll();  // the game is started again
    ASSERT_EQ(crews.all().size(), 1u);
    EXPECT_EQ(crews.all()[0].name, "夜の当番");
    const auto back = crews.all()[0].createDeck();
    ASSERT_TRUE(back);
    EXPECT_EQ(idOf(back->getCharacterData(0)), 1u);
    EXPECT_EQ(idOf(back->getSupportCharacterData(0)), 3u);
    EXPECT_EQ(idOf(back->getCharacterData(1)), 0u);
    EXPECT_EQ(idOf(back->getCharacterData(2)), 2u);
    // 3 is only a supporter, which is enough; nobody in the crew is 9.
    EXPECT_TRUE(crews.holdAnyOf({9, 3}));
    // 0 stands for an empty place. The crew has several, and they must not count as a match.
    EXPECT_FALSE(crews.holdAnyOf({9, 0}));
}

TEST_F(StoredCrewsTest, keepsNoMoreThanThirty) {
    // The same crew is added each time: equal crews are not merged, so each takes a place of its
    // own.
    for (size_t i = 0; i < StoredCrews::MOST; ++i) {
        EXPECT_TRUE(crews.add(crew()));
    }
    EXPECT_FALSE(crews.add(crew()));
    EXPECT_EQ(crews.all().size(), StoredCrews::MOST);
}

TEST_F(StoredCrewsTest, losesACrewOnlyWhenAMemberIsKnownToBeGone) {
    Deck other;
    other.setCharacterData(0, DeckCharacters().get(2, -1));
    ASSERT_TRUE(crews.add(crew()));
    ASSERT_TRUE(crews.add(other));
    litesql::select<UserCharacterModel>(UserCharacterModel::ServerId == 1).first()->del();
    UserCharacterModel::setLastSyncTimestamp(1);
    // Between beginUpdate and endUpdate a missing row proves nothing, so removeIncomplete has to
    // keep both crews.
    UserCharacterModel::beginUpdate();
    crews.removeIncomplete();
    EXPECT_EQ(crews.all().size(), 2u) << "the server may know of more";
    UserCharacterModel::endUpdate();
    crews.removeIncomplete();
    ASSERT_EQ(crews.all().size(), 1u);
    // The crew led by 1 is gone, although 2 and 3 are still owned; the one with 2 alone stays.
    EXPECT_EQ(crews.all()[0].members[0], 2u);
}

TEST_F(StoredCrewsTest, readsOldAndDamagedRecords) {
    store(pack(OldList()));
    ASSERT_EQ(crews.all().size(), 1u);
    const auto deck = crews.all()[0].createDeck();
    ASSERT_TRUE(deck);
    EXPECT_EQ(idOf(deck->getCharacterData(0)), 1u);
    EXPECT_EQ(idOf(deck->getSupportCharacterData(0)), 3u);

    // A record that can't be unpacked reads as an empty list and doesn't stop new crews from being
    // added.
    store("no record at all");
    EXPECT_TRUE(crews.all().empty());
    EXPECT_TRUE(crews.add(crew()));
}

}  // namespace
