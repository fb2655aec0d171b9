/*
 * Stores decks as one row for each occupied slot plus one row for the ship, in two tables that
 * share deck type and deck number. Deleting therefore has to go through both tables, or a ship
 * would be left without its characters.
 */
#include "db/models/user/UserDeckModel.h"

#include "litesql/DataSource.h"

using korveldb::KorvelDatabase;
using korveldb::UserDeckShip;

void UserDeckModel::insert(int deckType, int deckNo, std::span<const Slot> slots,
                           uint64_t shipUniqueId, bool needSync) {
    int seqNo = 0;
    // The number goes up for empty slots as well, so a row keeps its true place: ids {11, 0, 13}
    // give rows with seqNo 1 and 3. Nothing is deleted here, so an earlier row of a slot that is
    // now empty stays until deleteAll.
    for (const Slot& slot : slots) {
        ++seqNo;
        if (slot.uniqueId) {
            UserDeck row;
            row.deckType = deckType;
            row.deckNo = deckNo;
            row.seqNo = seqNo;
            row.uniqueId = slot.uniqueId;
            row.uniqueSupportId = slot.uniqueSupportId;
            row.selectedChildCharacterIndex = slot.childIndex;
            row.needSync = needSync;
            row.update();
        }
    }
    UserDeckShip ship;
    ship.deckType = deckType;
    ship.deckNo = deckNo;
    ship.uniqueId = shipUniqueId;
    ship.update();
}

void UserDeckModel::setChildIndex(int deckType, int deckNo, int seqNo, int childIndex) {
    // Changes an existing row only; an empty slot has none and stays empty.
    if (auto row =
            litesql::select<UserDeck>(DeckType == deckType && DeckNo == deckNo && SeqNo == seqNo)
                .first()) {
        row->selectedChildCharacterIndex = childIndex;
        row->update();
    }
}

// In SQL a NULL never equals 0, so without this a query for the Normal deck type would miss these
// rows. Running it again changes nothing. It needs an open database.
void UserDeckModel::adoptOldRows() {
    for (const char* const table : {"UserDeck_", "UserDeckShip_"}) {
        KorvelDatabase::current->execute(std::string("UPDATE ") + table +
                                         " SET deckType_ = 0 WHERE deckType_ IS NULL");
    }
}

void UserDeckModel::deleteAll(int deckType) {
    litesql::deleteFrom<UserDeck>(DeckType == deckType);
    litesql::deleteFrom<UserDeckShip>(UserDeckShip::DeckType == deckType);
}

void UserDeckModel::deleteAll() {
    litesql::deleteFrom<UserDeck>();
    litesql::deleteFrom<UserDeckShip>();
}
