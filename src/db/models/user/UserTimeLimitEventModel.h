#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>

#include "db/user/UserTimeLimitEvent.h"

// When the player started an event whose time runs for each player alone.
class UserTimeLimitEventModel : public korveldb::UserTimeLimitEvent {
public:
    using UserTimeLimitEvent::UserTimeLimitEvent;

    static void saveFromJSON(yajl_val entry);
    static void insertFromJson(yajl_val entry) { saveFromJSON(entry); }
    // 0 when the player has not.
    static int64_t getStartedTime(int scheduleId);
    static bool isAlreadyStarted(int scheduleId) { return getStartedTime(scheduleId) != 0; }
};
