#pragma once

#include <cstdint>

// The friends that are new to the player, and how many the server counts while the friend list is
// not synchronised.
class FriendNewModel {
public:
    static void createIfNotExists(int64_t friendId);
    static bool isNewFriend(int64_t friendId);
    static void deleteIfExist(int64_t friendId);
    static void deleteAll();
    // For a new synchronisation; the server's count stays.
    static void deleteMarks();

    static void setNewFriendNumOnServer(int count);
    static int getNewFriendNum();
};
