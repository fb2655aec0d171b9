#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <string>

#include "db/user/Friend.h"

// The player's friends with the characters that they show and lend.
class FriendModel : public korveldb::Friend {
public:
    using Friend::Friend;

    enum class SYNC_STATE { NotSynced, Synced, AddedSince };
    static constexpr int FRIEND_USER_TYPE_DEFAULT = 1;
    static constexpr int FRIEND_USER_TYPE_DELETE = 99;  // the account was deleted

    static SYNC_STATE getSyncState();
    // The end of a complete synchronisation stamps the table with its newest friend.
    static void setSyncState(SYNC_STATE state);
    static bool isNeedSync() { return getSyncState() != SYNC_STATE::Synced; }

    // When the newest friend of the last complete synchronisation was accepted.
    static int64_t getLatestFriendTimestamp();
    static std::string getLastSyncAppVersion();
    // Marks the friends accepted since then as new, and nobody who is no friend any more.
    static void updateNewFriends();

    static void insertFromJson(yajl_val player, bool isNew = false);
    // Helpers for a position of the board game and of the alliance raid. A friend has one for each.
    static void addToMapGameLeaderCharacterFromJson(yajl_val player, int position);
    static void addToVinclaBattleLeaderCharacterFromJson(yajl_val player, int position);
    static bool isNeedSyncMapGameLeaderCharacter(int position);

    static bool isExist(int64_t friendId);
    static void deleteIfExist(int64_t friendId);
    // Empties the tables of friends and their characters for a new list. The marks of new ones
    // stay: the player hasn't seen them yet.
    static void deleteAll();

    // Deletes the characters and the mark too.
    void del() override;
};
