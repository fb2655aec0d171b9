/*
 * Records which character was taken along and whether it came from the main deck, and finds the
 * latest time. That time is asked for each kind of deck, while the check for existence ignores the
 * deck.
 */
#include "db/models/user/FriendHistoryModel.h"

#include "db/models/PhoneNote.h"
#include "litesql/DataSource.h"

void FriendHistoryModel::save(int64_t friendId, bool mainDeck) {
    FriendHistory entry;
    entry.friendId = friendId;
    entry.mainDeck = mainDeck;
    keepNote([&entry] { entry.update(); });
}

int64_t FriendHistoryModel::getLastTakeAlongTime(int64_t friendId, bool mainDeck) {
    // Several rows may match, so the newest decides: of 100 and 250, the answer is 250.
    const auto last = litesql::select<FriendHistory>(FriendId == friendId && MainDeck == mainDeck)
                          .orderByDescending(InsertTimestamp)
                          .first();
    return last ? last->insertTimestamp->timeStamp() : -1;
}

bool FriendHistoryModel::isExistsFriendHistory(int64_t friendId) {
    return litesql::select<FriendHistory>(FriendId == friendId).isExist();
}

void FriendHistoryModel::deleteAll() {
    litesql::deleteFrom<FriendHistory>();
}
