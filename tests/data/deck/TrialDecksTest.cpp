/*
 * Checks that the crews lent for a quest are built from the master tables only when their rows are
 * complete.
 */
#include "data/deck/TrialDecks.h"

#include "db/master/MstCharacter.h"
#include "db/master/MstTrialCharacter.h"
#include "db/master/MstTrialDeck.h"
#include "tests/kit/MasterTest.h"

namespace {

class TrialDecksTest : public MasterTest {};

TEST_F(TrialDecksTest, aLentCrewIsWholeOrNotThere) {
    addRows<masterdb8::MstTrialDeck>("serverId, questId, position, shipId", "(5, 8, 1, 2)");
    const char* const columns = "trialDeckId, position, characterId, attackDamagePlus";
    // Nobody knows character 2, and one place comes later than the others.
    addRows<masterdb8::MstTrialCharacter>(
        columns, "(5, 1, 1, 3), (5, 2, 2, 3), (5, 3, 1, 3), (5, 4, 1, 3), (5, 5, 1, 3)");
    // Places 1 to 5 have rows but 6 has none, so the whole crew is held back instead of coming
    // with a gap.
    EXPECT_TRUE(createTrialDecks(8, false).empty());
    addRows<masterdb8::MstTrialCharacter>(columns, "(5, 6, 1, 3)");
    addRows<masterdb::MstCharacter>("serverId, name, maxLevel, attributeId", "(1, 'Ann', 9, 2)");
    const auto decks = createTrialDecks(8, false);
    ASSERT_EQ(decks.size(), 1U);
    EXPECT_EQ(decks[0].deck.lentShipId, 2);
    const DeckCharacter captain = decks[0].deck.getCharacterData(Deck::CAPTAIN);
    ASSERT_TRUE(captain);
    // The level is the character's maxLevel, while the 3 below comes from the lent row.
    EXPECT_EQ(captain->level, 9);
    EXPECT_EQ(captain->attackDamagePlus, 3);
    // Places count from 1 in the table and from 0 in the deck, so this is the row with character
    // 2.
    EXPECT_FALSE(decks[0].deck.getCharacterData(1)) << "an unknown one leaves his place empty";
    EXPECT_TRUE(decks[0].friendCharacter);
}

}  // namespace
