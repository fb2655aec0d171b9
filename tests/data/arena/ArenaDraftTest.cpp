/*
 * Checks the rules by which a crew is put together and what is stored of it. A draft takes a copy
 * of the decks to work on: put changes the draft, findFault tells whether a character may stand in
 * a place, and keep writes the changes to the shared ArenaDecks. In a grand party the places count
 * through all its crews, 8 for each, so place 8 opens the second crew and 16 the third.
 */
#include "data/arena/ArenaDraft.h"

#include <gmock/gmock.h>

#include "data/deck/DeckCharacters.h"
#include "db/master/MstCharacter.h"
#include "db/models/Rows.h"
#include "db/models/user/UserZurovezEraroDeckModel.h"
#include "tests/data/deck/MadeCharacter.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

using enum ArenaKind;

// A player with characters 1 to 6. The second one counts as one with the first, the fourth has two
// forms, the fifth costs a lot, the sixth is another of the first one's kind.
class ArenaDraftTest : public NewPlayer {
protected:
    ArenaDraftTest() {
        // The numbers matter: groupId 7 makes kinds 11 and 12 count as one, and the two forms of
        // kind 14 cost 50 and 280.
        addRows<masterdb::MstCharacter>(
            "serverId, groupId, versusChildCharacterIds, versusSkillId, piratesDeckCost",
            "(11, 7, '', 0, 50), (12, 7, '', 0, 50), (13, 8, '', 0, 50), (14, 9, '[21,22]', 0, 50),"
            "(15, 10, '', 0, 290), (21, 0, '', 9, 50), (22, 0, '', 9, 280)");
        for (const auto& [id, kind] :
             {std::pair(1, 11), {2, 12}, {3, 13}, {4, 14}, {5, 15}, {6, 11}}) {
            storeCharacter(id, kind);
        }
        UserCharacterModel::setLastSyncTimestamp(1);
        ArenaDecks::getInstance().load();
    }
    // The decks and other cached data outlive a test, so they are emptied for the next one.
    ~ArenaDraftTest() override { AccountCache::emptyAll(); }

    static DeckCharacter get(int id, int form = -1) {
        return DeckCharacters().get(static_cast<uint64_t>(id), form);
    }

    MasterDatabases m_master;
};

}  // namespace

// The first crew costs 50 + 50 = 100. With the fifth character it would cost 390, with the fourth
// one's dear form in place 1 it would cost 50 + 280 = 330, and both are too much. In an empty crew
// 290 is still allowed. Whoever is replaced no longer counts, for the cost or as a double.
TEST_F(ArenaDraftTest, TellsWhySomebodyCantStandInAPlace) {
    ArenaDraft draft(GrandParty, 0);
    draft.put(0, get(1));
    draft.put(1, get(4, 0));
    const struct {
        const char* what;
        DeckCharacter character;
        int place;
        PlaceFault fault;
    } cases[] = {
        {"who stands there already", get(1), 2, PlaceFault::InThisCrew},
        {"in the very place", get(1), 0, PlaceFault::InThisCrew},
        {"counts as one with a member", get(2), 2, PlaceFault::SameCharacter},
        {"takes the place of whom he counts as one with", get(2), 0, PlaceFault::None},
        {"in another crew of the party", get(1), 8, PlaceFault::InOtherCrew},
        {"another of his kind there", get(6), 16, PlaceFault::SameCharacter},
        {"counts as one only within a crew", get(2), 8, PlaceFault::None},
        {"his other form in the very place is too dear", get(4), 1, PlaceFault::TooDear},
        {"his other form elsewhere", get(4), 8, PlaceFault::None},
        {"that form elsewhere", get(4, 0), 8, PlaceFault::InOtherCrew},
        {"costs more than is left", get(5), 2, PlaceFault::TooDear},
        {"for an empty crew he doesn't", get(5), 8, PlaceFault::None},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(draft.findFault(*each.character, each.place), each.fault) << each.what;
    }
}

TEST_F(ArenaDraftTest, KeepsOnlyWhatHasChanged) {
    ArenaDecks& decks = ArenaDecks::getInstance();
    ArenaDraft draft(GrandParty, 1);
    EXPECT_TRUE(draft.canStand());
    // Party 1 starts at deck 3, so place 9 is place 1 of deck 4 and place 15 is its place 7.
    draft.put(9, get(3));
    draft.put(15, get(1));
    EXPECT_TRUE(draft.canStand());

    // Somebody else changes the party meanwhile.
    ArenaDeck other;
    other.put(4, get(2));
    decks.set(GrandParty, 4, other);
    // The draft was made before deck 4 changed. Were it written as a whole, the character in place
    // 4 would be lost.
    draft.keep();
    const ArenaDeck& kept = decks.get(GrandParty, 4);
    EXPECT_EQ(kept.at(1)->userCharacterId, 3u);
    EXPECT_EQ(kept.at(4)->userCharacterId, 2u);
    EXPECT_EQ(kept.at(7)->userCharacterId, 1u);
    EXPECT_EQ(decks.getLeader(1)->userCharacterId, 3u) << "nobody was chosen";

    // Who takes his place leads.
    ArenaDraft next(GrandParty, 1);
    next.put(9, get(6));
    next.keep();
    EXPECT_EQ(decks.getLeader(1)->userCharacterId, 6u);

    ArenaDraft reserves(Attack, 0);
    // Place 5 is among the reserves, and these alone make no crew that can fight.
    reserves.put(5, get(1));
    EXPECT_FALSE(reserves.canStand()) << "somebody has to fight";
}
