#pragma once

#include "db/models/Marks.h"
#include "db/user/FriendFavorite.h"

// The friends that the player marked as favourites.
class FriendFavoriteModel : public Marks<&korveldb::FriendFavorite::friendId> {
public:
    static bool isExistsByFriendId(int64_t friendId) { return isMarked(friendId); }
};
