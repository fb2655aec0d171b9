/*
 * Keeps a mark for each new friend and, beside the marks, a count in memory that starts from the
 * server's number. Creating and deleting marks moves the count along while the friend list still
 * needs a synchronisation. getNewFriendNum() then chooses between the two sources by the sync
 * state.
 */
#include "db/models/user/FriendNewModel.h"

#include <algorithm>

#include "db/models/user/FriendModel.h"

namespace {

struct ServerCount final : AccountCache {
    void change(int by) {
        if (FriendModel::isNeedSync()) {
            // The count can't fall below zero: removing a mark at 0 leaves it at 0.
            value = std::max(0, value + by);
        }
    }
    void empty() override { value = 0; }

    int value = 0;
};

ServerCount g_onServer;

// Those who were friends already when the friends were last synchronised.
int countKnown() {
    using Friend = korveldb::Friend;
    std::vector<int64_t> marked;
    for (const korveldb::FriendNew& mark : litesql::select<korveldb::FriendNew>().all()) {
        marked.push_back(mark.friendId);
    }
    return litesql::select<Friend>(Friend::FriendId.in(marked) &&
                                   Friend::InsertTimestamp <=
                                       FriendModel::getLatestFriendTimestamp())
        .count();
}

}  // namespace

void FriendNewModel::createIfNotExists(int64_t friendId) {
    // Only a mark that was really added raises the count, so repeated calls for one friend count
    // once.
    if (insertIfNotExist(friendId)) {
        g_onServer.change(1);
    }
}

void FriendNewModel::deleteIfExist(int64_t friendId) {
    if (isNewFriend(friendId)) {
        Marks::deleteIfExist(friendId);
        g_onServer.change(-1);
    }
}

void FriendNewModel::deleteAll() {
    Marks::deleteAll();
    g_onServer.change(-g_onServer.value);
}

void FriendNewModel::setNewFriendNumOnServer(int count) {
    // The server leaves out marked friends from before the last synchronisation, so they are
    // added: 2 from the server and 3 such marks give 5.
    g_onServer.value = count + countKnown();
}

int FriendNewModel::getNewFriendNum() {
    return FriendModel::getSyncState() == FriendModel::SYNC_STATE::NotSynced ? g_onServer.value
                                                                             : getCount();
}
