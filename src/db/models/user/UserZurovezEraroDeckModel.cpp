/*
 * Stores the arena's decks as one row for each occupied position and marks those the server still
 * lacks. insert() only adds rows, so replacing a deck takes a remove() of its number first.
 */
#include "db/models/user/UserZurovezEraroDeckModel.h"

#include "litesql/DataSource.h"

static constexpr int kFrontPositions = 5;

void UserZurovezEraroDeckModel::insert(int deckNo, std::span<const Slot> slots,
                                       int gpLeaderPosition, bool needSync) {
    int position = -1;
    for (const Slot& slot : slots) {
        // Counts empty slots too, so the characters behind a gap keep their positions.
        ++position;
        if (slot.characterId) {
            UserZurovezEraroDeck row;
            row.deckNo = deckNo;
            // Slots 0 to 4 are of type 1 and later ones of type 2. The stored position counts from
            // 1: slot 5 becomes type 2 at position 6, while the leader is compared by the slot's
            // index.
            row.charaType = position < kFrontPositions ? 1 : 2;
            row.charaPos = position + 1;
            row.charaID = slot.characterId;
            row.selectedChildCharacterIndex = slot.childIndex;
            row.isGpLeader = position == gpLeaderPosition;
            row.needSync = needSync;
            row.update();
        }
    }
}

void UserZurovezEraroDeckModel::setChildIndex(int deckNo, int position, int childIndex) {
    if (auto row = litesql::select<UserZurovezEraroDeck>(DeckNo == deckNo && CharaPos == position)
                       .first()) {
        row->selectedChildCharacterIndex = childIndex;
        row->update();
    }
}

void UserZurovezEraroDeckModel::remove(int deckNo) {
    litesql::deleteFrom<UserZurovezEraroDeck>(DeckNo == deckNo);
}

void UserZurovezEraroDeckModel::deleteAll() {
    litesql::deleteFrom<UserZurovezEraroDeck>();
}

// A deck has several rows, and the set reduces them to its number.
std::set<int> UserZurovezEraroDeckModel::getUnsynced() {
    std::set<int> numbers;
    for (const auto& row : litesql::select<UserZurovezEraroDeck>(NeedSync == true).all()) {
        numbers.insert(row.deckNo);
    }
    return numbers;
}
