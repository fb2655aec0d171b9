#pragma once

#include <yajl/yajl_tree.h>

#include "db/models/SyncState.h"
#include "db/user/UserMapGameLibrary.h"

// How often the player played and cleared each board of the board-game event.
class UserMapGameLibraryModel : public korveldb::UserMapGameLibrary,
                                public Synchronised<korveldb::UserMapGameLibrary> {
public:
    using UserMapGameLibrary::UserMapGameLibrary;

    static void insertFromJson(yajl_val entry);

    static int getPlayCountMapGame(int eventId, int mapGameId);
    static int getClearCountMapGame(int eventId, int mapGameId);
    static bool isNewMapGame(int eventId, int mapGameId) {
        return getPlayCountMapGame(eventId, mapGameId) < 1;
    }
    static bool isClearMapGame(int eventId, int mapGameId) {
        return getClearCountMapGame(eventId, mapGameId) > 0;
    }
    // Whether all boards are cleared that this one asks for.
    static bool isOpenMapGame(int eventId, int mapGameId);
    // Whether the player cleared any board of this event or a later one.
    static bool hasUserMapGameClearHistory(int eventId);
};
