#pragma once

#include <cstdint>

// The friends that the player marked as favourites.
class FriendFavoriteModel {
public:
    static void createIfNotExists(int64_t friendId);
    static void deleteByFriendId(int64_t friendId);
    static void deleteAll();
    static bool isExistsByFriendId(int64_t friendId);
};
