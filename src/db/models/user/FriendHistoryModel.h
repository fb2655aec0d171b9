#pragma once

#include "db/user/FriendHistory.h"

// When other players' characters were taken along into quests.
class FriendHistoryModel : public korveldb::FriendHistory {
public:
    using FriendHistory::FriendHistory;

    static void save(int64_t friendId, bool mainDeck);
    // In seconds; -1 when that character never came along.
    static int64_t getLastTakeAlongTime(int64_t friendId, bool mainDeck);
    static bool isExistsFriendHistory(int64_t friendId);
    static void deleteAll();
};
