#pragma once

#include "db/models/Marks.h"
#include "db/user/FriendNew.h"

// The friends that are new to the player. While the friend list is not synchronised, the server's
// count of them is shown, which follows the marks.
class FriendNewModel : Marks<&korveldb::FriendNew::friendId> {
public:
    static void createIfNotExists(int64_t friendId);
    static bool isNewFriend(int64_t friendId) { return isMarked(friendId); }
    static void deleteIfExist(int64_t friendId);
    static void deleteAll();

    // It counts who was accepted since the last synchronisation.
    static void setNewFriendNumOnServer(int count);
    static int getNewFriendNum();
};
