#pragma once

#include "db/user/FriendLeader.h"

// The characters that a friend shows or lends: the leader of its main deck, further members,
// helpers for the board game and for the alliance raid.
class FriendLeaderModel : public korveldb::FriendLeader {
public:
    using FriendLeader::FriendLeader;

    // The helper at a position when mapGameDeck is set, otherwise the main-deck leader or the first
    // further member; NotFound without one.
    static FriendLeaderModel getFriendLeaderModel(int64_t friendId, bool mainDeck, bool mapGameDeck,
                                                  int position);
    static bool hasFriendLeaderModel(int64_t friendId, bool mainDeck, bool mapGameDeck,
                                     int position);
    // The helper for the alliance raid; NotFound without one.
    static FriendLeaderModel getFriendVinclaLeaderModel(int64_t friendId, int position);
};
