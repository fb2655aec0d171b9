/*
 * Checks that the character box follows the stored characters while changes, undone writes and
 * failed reads come in between. Both tests open the box of the crew's owner first, change it
 * through CharacterDataManager or CharacterBox::update, and then look at it through find and all.
 */
#include "data/character/CharacterBox.h"

#include "data/character/CharacterDataManager.h"
#include "litesql/Transaction.h"
#include "tests/data/deck/CrewOwner.h"
#include "tests/kit/UnreadableTable.h"

namespace {

struct CharacterBoxTest : CrewOwner {};

TEST_F(CharacterBoxTest, KeepsTheBoxUpToDate) {
    openBox();
    ASSERT_EQ(CharacterBox::all().size(), 4u);
    const auto before = CharacterBox::find(2);
    const JsonTree changed(characterText(2, 12, R"(,"quantity":5)"));
    const JsonTree added(characterText(8, 11));
    CharacterDataManager::apply({.spent = {1, 4}, .characters = {changed, added}});
    EXPECT_FALSE(CharacterBox::find(1));
    EXPECT_EQ(CharacterBox::find(2)->quantity, 5);
    EXPECT_EQ(before->quantity, 1) << "who holds the old one keeps it";
    EXPECT_EQ(CharacterBox::all().back()->userCharacterId, 8u);
    // An id counts once for each time it is listed: 5 - 3 leaves 2.
    CharacterDataManager::apply({.spent = {2, 2, 2}});
    EXPECT_EQ(CharacterBox::find(2)->quantity, 2);
    {
        // Nothing commits this transaction, so the end of the block rolls the deletion back.
        litesql::Transaction broken(korveldb::KorvelDatabase::current.get());
        CharacterDataManager::deleteHoldCharacters({3});
    }
    EXPECT_TRUE(CharacterBox::find(3)) << "the writes were undone";
    AccountCache::emptyAll();
    EXPECT_TRUE(CharacterBox::all().empty());
}

TEST_F(CharacterBoxTest, FindsWhoHasComeToTheBoxOnceHisRowCanBeRead) {
    openBox();
    storeCharacter(5, 11);
    CharacterBox::update({5});
    {
        // The failed read must not use up the update noted for 5, or find would miss him once the
        // table is readable again.
        const UnreadableTable table("UserCharacter_");
        EXPECT_THROW(CharacterBox::all(), litesql::Except);
    }
    EXPECT_TRUE(CharacterBox::find(5));
}

}  // namespace
