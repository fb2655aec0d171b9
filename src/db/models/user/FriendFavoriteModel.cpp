/*
 * Keeps the favourite friends as marks on their ids. All functions go through one shared set,
 * which is bound to the friend id column, so adding, removing and asking agree on the key.
 */
#include "db/models/user/FriendFavoriteModel.h"

#include "db/models/MarkSet.h"
#include "db/user/FriendFavorite.h"

using korveldb::FriendFavorite;

static MarkSet<FriendFavorite, int64_t> g_marks(&FriendFavorite::friendId,
                                                FriendFavorite::FriendId);

void FriendFavoriteModel::createIfNotExists(int64_t friendId) {
    g_marks.add(friendId);
}

void FriendFavoriteModel::deleteByFriendId(int64_t friendId) {
    g_marks.remove(friendId);
}

void FriendFavoriteModel::deleteAll() {
    g_marks.removeAll();
}

bool FriendFavoriteModel::isExistsByFriendId(int64_t friendId) {
    return g_marks.has(friendId);
}
