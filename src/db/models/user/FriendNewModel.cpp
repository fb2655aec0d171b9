#include "db/models/user/FriendNewModel.h"

#include "db/models/MarkSet.h"
#include "db/models/user/FriendModel.h"
#include "db/user/FriendNew.h"

using korveldb::FriendNew;

static MarkSet<FriendNew, int64_t> g_marks(&FriendNew::friendId, FriendNew::FriendId);

namespace {

class ServerCount final : public AccountCache {
public:
    // Follows the marks only as long as the marks are incomplete.
    void change(int by) {
        if (FriendModel::isNeedSync()) {
            count = std::max(0, count + by);
        }
    }
    void empty() override { count = 0; }

    int count = 0;
};

ServerCount g_onServer;

}  // namespace

void FriendNewModel::createIfNotExists(int64_t friendId) {
    if (g_marks.add(friendId)) {
        g_onServer.change(1);
    }
}

bool FriendNewModel::isNewFriend(int64_t friendId) {
    return g_marks.has(friendId);
}

void FriendNewModel::deleteIfExist(int64_t friendId) {
    if (g_marks.has(friendId)) {
        g_marks.remove(friendId);
        g_onServer.change(-1);
    }
}

void FriendNewModel::deleteAll() {
    g_marks.removeAll();
    g_onServer.change(-g_onServer.count);
}

void FriendNewModel::deleteMarks() {
    g_marks.removeAll();
}

void FriendNewModel::setNewFriendNumOnServer(int count) {
    g_onServer.count = count;
}

int FriendNewModel::getNewFriendNum() {
    return FriendModel::getSyncState() == FriendModel::SYNC_STATE::NotSynced ? g_onServer.count
                                                                             : g_marks.count();
}
