#pragma once

#include "db/models/Marks.h"
#include "db/user/UserCharacterFavorite.h"

// The owned characters that the player marked as favourites, which protects them from being sold.
class UserCharacterFavoriteModel
    : public Marks<&korveldb::UserCharacterFavorite::userCharacterUniqueId> {
public:
    static bool isFavoriteCharacter(uint64_t serverId) { return isMarked(serverId); }
};
