/*
 * Drives the models of a player's characters against a real database: JSON goes in through the
 * import calls, and rows or static questions are read back. The full import replaces the row of an
 * id, while the update from a short object merges into it. A clean state tells whether the local
 * rows still suffice, and tests set a sync timestamp before they check it.
 */
#include <gtest/gtest.h>

#include "db/models/user/UserCharacterDictionaryModel.h"
#include "db/models/user/UserCharacterFavoriteModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserCharacterNewModel.h"
#include "db/models/user/UserCharacterSelectIllustModel.h"
#include "framework/core/UtilityForDateTime.h"
#include "litesql/DataSource.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/Json.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/UnreadableTable.h"

namespace {

using litesql::select;

class CharactersTest : public testing::Test {
protected:
    static void receive(const std::string& json) {
        UserCharacterModel::updateOrInsertFromJson(Json(json));
    }
    static UserCharacterModel only() { return select<UserCharacterModel>().one(); }

    PlayerDatabase m_player;
};

TEST_F(CharactersTest, importsOverTheRowOfTheSameCharacter) {
    receive("{'level':5}");
    EXPECT_EQ(select<UserCharacterModel>().count(), 0);
    receive(
        "{'id':7,'level':5,'quantity':3,'locked_support_skill':true,"
        "'child_characters':[{'character_id':1, 'attack':2.5}]}");
    EXPECT_EQ(only().childCharacterParams, "[{\"character_id\":1,\"attack\":2.5}]");
    EXPECT_TRUE(only().lockedSupportSkill);
    // A second full import doesn't merge. The quantity of 3 and the child list go back to their
    // defaults, and a level given as text isn't taken for a number, so it becomes 1 and not 6.
    receive("{'id':7,'character_id':40,'level':'6'}");
    const auto stored = only();
    EXPECT_EQ(stored.characterId, 40);
    EXPECT_EQ(stored.level, 1);
    EXPECT_EQ(stored.quantity, 1);
    EXPECT_EQ(stored.childCharacterParams, "");
    EXPECT_EQ(stored.teamSkills, "kA==");
    EXPECT_EQ(stored.lastGotTimestamp->timeStamp(), UtilityForDateTime::getUnsetTime());
}

TEST_F(CharactersTest, keepsWhatAShortObjectDoesNotSay) {
    receive("{'id':7,'level':5}");
    UserCharacterModel::setLastSyncTimestamp(1);
    UserCharacterModel::updateCharacterFromJson(Json("{'id':7,'quantity':9}"));
    EXPECT_EQ(only().level, 5);
    EXPECT_EQ(only().quantity, 9);
    EXPECT_TRUE(UserCharacterModel::isClean());

    // Of an unknown character it says too little.
    UserCharacterModel::updateCharacterFromJson(Json("{'id':8}"));
    EXPECT_TRUE(UserCharacterModel::isExistCharacter(8));
    EXPECT_FALSE(UserCharacterModel::isClean());
}

TEST_F(CharactersTest, usesThemUp) {
    receive("{'id':1,'character_id':40,'quantity':3}");
    receive("{'id':2,'character_id':40}");
    EXPECT_EQ(UserCharacterModel::getSameHoldCharacterCount(40), 4);
    // The result tells whether the character is gone: 3 less 1 leaves 2 and gives false, 2 less 2
    // removes the row. Asking again for a missing one gives true as well.
    EXPECT_FALSE(UserCharacterModel::updateOrDeleteCharacterWithUseNum(1, 1));
    EXPECT_EQ(UserCharacterModel::getCharacterQuantity(1), 2);
    EXPECT_TRUE(UserCharacterModel::updateOrDeleteCharacterWithUseNum(1, 2));
    EXPECT_TRUE(UserCharacterModel::updateOrDeleteCharacterWithUseNum(1, 0));
    EXPECT_EQ(UserCharacterModel::getCharacterQuantity(1), 0);
    UserCharacterModel::updateCharacterMultiBattleStatusRelease(2);
    EXPECT_EQ(only().coopSkillLevel, 1);
    UserCharacterModel::deleteCharacterIfExist({1, 2});
    EXPECT_EQ(select<UserCharacterModel>().count(), 0);
}

TEST_F(CharactersTest, waitsForADownloadWhenAChangeFails) {
    const ExpectedErrors errors("UserCharacterModel");
    receive("{'id':1}");
    UserCharacterModel::setLastSyncTimestamp(1);
    // The trigger makes SQLite refuse the delete. The call below doesn't throw, but the row is
    // still there, so the local data no longer count as clean.
    korveldb::KorvelDatabase::current->execute(
        "CREATE TRIGGER refuse BEFORE DELETE ON UserCharacter_ BEGIN SELECT RAISE(ABORT, ''); END");
    UserCharacterModel::deleteCharacterIfExist(1);
    EXPECT_FALSE(UserCharacterModel::isClean());
}

TEST_F(CharactersTest, readsOnlyRealIllustrationIds) {
    // This text goes to the model directly and not through the Json helper, so single quotes make
    // all of it invalid and even 3 and 5 are lost.
    EXPECT_EQ(UserCharacterModel::getImmersiveIllustCharacterIds("[3,0,-2,5,1.5,'x',null]"),
              std::vector<int64_t>());
    EXPECT_EQ(UserCharacterModel::getImmersiveIllustCharacterIds("[3,0,-2,5,1.5,\"x\",null]"),
              (std::vector<int64_t>{3, 5}));
    EXPECT_TRUE(UserCharacterModel::getImmersiveIllustCharacterIds("{}").empty());
}

TEST_F(CharactersTest, goesThroughTheIllustrations) {
    using Model = UserCharacterSelectIllustModel;
    const struct {
        int64_t stored;
        std::vector<int64_t> ids;
        int index;
        int64_t chosen;
    } cases[] = {{11, {11, 12, 13}, 1, 12},
                 {13, {11, 12, 13}, 0, 11},
                 {99, {11, 12}, 0, 11},
                 {5, {5, 5, 7}, 1, 5},
                 {5, {}, 0, -1}};
    EXPECT_EQ(Model::getUserCharacterSelectIllust(1), -1);
    Model::firstSaveSelectCharacterIllust(1, {4, 5});
    // A choice is already stored, so it stays at 4.
    Model::firstSaveSelectCharacterIllust(1, {6});
    EXPECT_EQ(Model::getUserCharacterSelectIllust(1), 4);
    // Each case stores its id anew. 13 is the last and wraps to index 0, 99 isn't in the list and
    // starts at 0, and the doubled 5 is found at its first place, so the next is 5 again at index
    // 1.
    for (const auto& expected : cases) {
        Model::setUserCharacterSelectIllust(1, expected.stored);
        const auto result = Model::autoSelectNextCharacterIllust(1, expected.ids);
        EXPECT_EQ(result.index, expected.index) << expected.stored;
        EXPECT_EQ(result.count, std::ssize(expected.ids)) << expected.stored;
        EXPECT_EQ(result.illustId, expected.chosen) << expected.stored;
    }
}

TEST_F(CharactersTest, marksAndUnmarks) {
    // The largest unsigned id doesn't fit SQLite's signed 64-bit integers, so the way there and
    // back is checked too.
    const uint64_t large = ~0ull;
    EXPECT_FALSE(UserCharacterFavoriteModel::isFavoriteCharacter(large));
    UserCharacterFavoriteModel::insertIfNotExist(large);
    // A second row for the same id would survive the single delete below.
    UserCharacterFavoriteModel::insertIfNotExist(large);
    EXPECT_TRUE(UserCharacterFavoriteModel::isFavoriteCharacter(large));
    EXPECT_FALSE(UserCharacterNewModel::isNewCharacter(large));
    UserCharacterFavoriteModel::deleteIfExist(large);
    EXPECT_FALSE(UserCharacterFavoriteModel::isFavoriteCharacter(large));

    // A table that can't be read must not pass as one without favourites.
    {
        const UnreadableTable table("UserCharacterFavorite_");
        // Makes the next question go to the table and not to marks read earlier. The failure isn't
        // kept either: once the table is back, the answer is a plain false.
        UserCharacterFavoriteModel::updateCache();
        EXPECT_THROW(UserCharacterFavoriteModel::isFavoriteCharacter(1), litesql::Except);
    }
    EXPECT_FALSE(UserCharacterFavoriteModel::isFavoriteCharacter(1));
}

}  // namespace
