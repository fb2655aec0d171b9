#include "db/models/user/UserZurovezEraroDeckModel.h"

#include "litesql/DataSource.h"

static constexpr int kDecksPerKind = 8;
static constexpr int kFirstAssaultRumbleDeck = 41;
static constexpr int kFrontPositions = 5;

void UserZurovezEraroDeckModel::insert(int arenaKind, int deckIndex, std::span<const Slot> slots,
                                       int gpLeaderPosition) {
    const int firstDeck =
        arenaKind == AssaultRumble ? kFirstAssaultRumbleDeck : arenaKind * kDecksPerKind + 1;
    int position = -1;
    for (const Slot& slot : slots) {
        ++position;
        if (slot.characterId) {
            UserZurovezEraroDeck row;
            row.deckNo = firstDeck + deckIndex;
            row.charaType = position < kFrontPositions ? 1 : 2;
            row.charaPos = position + 1;
            row.charaID = slot.characterId;
            row.selectedChildCharacterIndex = slot.childIndex;
            row.isGpLeader = position == gpLeaderPosition;
            row.update();
        }
    }
}

void UserZurovezEraroDeckModel::deleteAll() {
    litesql::deleteFrom<UserZurovezEraroDeck>();
}
