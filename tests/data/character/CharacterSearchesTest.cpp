/*
 * Checks the searches that join characters with their cooperations, their evolutions and the
 * leaders a friend lends. A test writes a few rows with addRows, calls the search and compares
 * ids, names or flags with what those rows must give. Nothing is mocked: the answers depend on the
 * rows alone, so a new row can change the expected counts and lists below it.
 */
#include <gmock/gmock.h>

#include "data/character/CharacterLogbook.h"
#include "data/character/CooperationSearch.h"
#include "data/character/LeaderCharacters.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstCooperation.h"
#include "db/master/MstCooperationMember.h"
#include "db/master/MstEvolution.h"
#include "db/master/MstEvolutionMaterial.h"
#include "db/user/FriendLeader.h"
#include "db/user/UserCharacterDictionary.h"
#include "tests/kit/MasterTest.h"

namespace {

using masterdb::MstCharacter;
using testing::ElementsAre;
using testing::IsEmpty;

using CharacterSearchesTest = MasterTest;

TEST_F(CharacterSearchesTest, FindWhoFightsBetterTogether) {
    // Character 9, a member of cooperation 5, gets no row here, which makes him the unknown member
    // further down.
    addRows<MstCharacter>("serverId, cost", "(1, 10), (2, 20)");
    addRows<masterdb9::MstCooperation>("uniqueId, typeId, name", "(5, 1, 'Bay'), (6, 0, 'Reef')");
    addRows<masterdb9::MstCooperationMember>("uniqueId, mstCooperationUniqueId, seqNo, characterId",
                                             "(1, 5, 1, 1), (2, 5, 2, 2), (3, 5, 3, 9),"
                                             "(4, 6, 1, 3)");
    addRows<korveldb::UserCharacterDictionary>("characterId", "(2)");
    const auto patterns = searchCooperationPatterns({1, 2});
    ASSERT_EQ(patterns.size(), 1) << "once, though both belong to it";
    EXPECT_EQ(patterns[0].name, "Bay");
    // 10 + 20 for characters 1 and 2; the unknown third member adds nothing.
    EXPECT_EQ(patterns[0].getTotalCost(), 30);
    ASSERT_EQ(patterns[0].characters.size(), 3);
    EXPECT_TRUE(patterns[0].characters[0].isInDeck);
    // The dictionary row sets this flag for character 2, but being known there doesn't count as
    // being held.
    EXPECT_TRUE(patterns[0].characters[1].isRegistCharacterDictionary);
    EXPECT_FALSE(patterns[0].characters[1].isHold);
    EXPECT_EQ(patterns[0].characters[2].characterId, -1) << "nobody knows it";
    EXPECT_THAT(searchCooperationPatterns({}), IsEmpty());
    EXPECT_EQ(getAllCooperationPatterns().size(), 2);
    // One member is enough: 3 belongs to cooperation 6, while 4 belongs to none.
    EXPECT_TRUE(hasCooperationPattern({3, 4}));
    EXPECT_FALSE(hasCooperationPattern({4}));
}

TEST_F(CharacterSearchesTest, ListAllThatThereAre) {
    // Row 1 passes both searches, and the others differ from it in one point: 2 is disabled, 3 has
    // logbook id -1, 4 is published at 101, 5 has a second category, 6 is a rarity plus and 7 has
    // another category. Row 8 differs by the evolution added below.
    addRows<MstCharacter>(
        "serverId, enable, logbookId, publishTimestamp, isRarityPlus, "
        "characterCategoryIdsJson",
        "(1, 1, 1, 100, 0, '[1]'), (2, 0, 2, 100, 0, '[1]'),"
        "(3, 1, -1, 100, 0, '[1]'), (4, 1, 4, 101, 0, '[1]'),"
        "(5, 1, 5, 100, 0, '[1,999]'), (6, 1, 6, 100, 1, '[1]'),"
        "(7, 1, 7, 100, 0, '[2]'), (8, 1, 8, 100, 0, '[1]')");
    addRows<masterdb2::MstEvolution>("beforeCharacterId, seqNo, afterCharacterId, recipeType",
                                     "(8, 1, 1, 0)");
    addRows<masterdb2::MstEvolutionMaterial>(
        "beforeCharacterId, seqNo, sortNo, materialCharacterId", "(8, 1, 1, 3)");
    const auto ids = [](const LiteCharacterList& characters) {
        std::vector<int> found;
        for (const auto& character : characters) {
            found.push_back(character->characterId);
        }
        return found;
    };
    EXPECT_THAT(ids(getCharacterLogbook()), ElementsAre(1, 4, 5, 6, 7, 8));
    // The collection drops 5 to 8 as well, which the logbook keeps. Its argument is an inclusive
    // time: 4, published at 101, is missing at 100 and present at 101.
    EXPECT_THAT(ids(getCharacterCollection(100)), ElementsAre(1));
    EXPECT_THAT(ids(getCharacterCollection(101)), ElementsAre(1, 4));
}

TEST_F(CharacterSearchesTest, FindWhomAFriendLends) {
    addRows<MstCharacter>("serverId, name", "(1, 'main'), (2, 'board'), (3, 'raid')");
    addRows<korveldb::FriendLeader>(
        "friendId, uniqueId, mainDeck, mapGameDeck, vinclaBattleDeck, deckPosition, characterId, "
        "level",
        "(9, 90, 1, 0, 0, 0, 1, 50), (9, 91, 0, 1, 0, 1, 2, 60), (9, 92, 0, 0, 1, 0, 3, 70),"
        "(8, 80, 1, 0, 0, 0, 99, 5)");
    // An empty name means that no leader is expected. The board game falls back on the main deck's
    // leader when nobody stands at the position asked for; the Vincla deck doesn't, so its
    // position 1 gives nothing.
    const struct {
        DECK_TYPE type;
        int friendId;
        int position;
        const char* name;
    } cases[] = {
        {DECK_TYPE_NORMAL, 9, 0, "main"},   {DECK_TYPE_MAP_GAME, 9, 1, "board"},
        {DECK_TYPE_MAP_GAME, 9, 2, "main"},  // none for that place
        {DECK_TYPE_VINCLA, 9, 0, "raid"},   {DECK_TYPE_VINCLA, 9, 1, ""},
        {DECK_TYPE_NORMAL, 8, 0, ""},  // of newer master data
        {DECK_TYPE_NORMAL, 7, 0, ""},
    };
    for (const auto& c : cases) {
        const auto leader = LeaderCharacters::createFriendCharacter(c.type, c.friendId, c.position);
        EXPECT_EQ(leader ? leader->name : "", c.name) << c.type << " " << c.position;
        EXPECT_FALSE(leader && leader->isHoldCharacter);
    }
}

}  // namespace
