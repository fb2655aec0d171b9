/*
 * Finds an arena event by its number, or the number of the one that is on now or starts next.
 */
#pragma once

#include "db/master/MstAssaultRumbleEvent.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"

// The timed arena events in which alliances fight bosses.
class MstAssaultRumbleEventModel : public masterdb10::MstAssaultRumbleEvent {
public:
    using MstAssaultRumbleEvent::MstAssaultRumbleEvent;

    static std::optional<MstAssaultRumbleEventModel> loadAssaultRumbleEvent(int64_t eventId) {
        return findRows<MstAssaultRumbleEventModel>(ServerId == eventId).first();
    }
    // 0 for none.
    static int64_t getAssaultRumbleEventId(int64_t now) {
        // Reads just the number of the row; findCurrentId() gives the same result under another
        // name.
        return findRows<MstAssaultRumbleEvent>(isScheduled<MstAssaultRumbleEvent>(now))
            .first(&MstAssaultRumbleEvent::serverId, 0);
    }
    static int64_t findCurrentId(int64_t now) { return getAssaultRumbleEventId(now); }
    static int64_t findNextId(int64_t now) {
        // The earliest start after now wins. An event that starts exactly now is no longer a next
        // one.
        return findRows<MstAssaultRumbleEvent>(StartAt > now)
            .orderBy(StartAt)
            .first(&MstAssaultRumbleEvent::serverId, 0);
    }
};
