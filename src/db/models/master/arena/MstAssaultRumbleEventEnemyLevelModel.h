/*
 * Leads from an event, a boss and a level to a deck, and from that deck and the level to the
 * coefficients. A caller needs the deck number from the first lookup for the second.
 */
#pragma once

#include "db/master/MstAssaultRumbleEventEnemyLevel.h"
#include "db/models/Rows.h"

// How strong the bosses of the alliance arena event are at each level.
class MstAssaultRumbleEventEnemyLevelModel : public masterdb10::MstAssaultRumbleEventEnemyLevel {
public:
    using MstAssaultRumbleEventEnemyLevel::MstAssaultRumbleEventEnemyLevel;

    // The defaults of 1 leave a value unchanged when it is multiplied by them.
    struct Coefficient {
        double stamina = 1;
        double attack = 1;
        double healing = 1;
    };

    // -1 for a level that the boss doesn't have.
    static int64_t loadAssaultRumbleEventEnemyDeckId(int64_t eventId, int64_t bossId, int level) {
        return findRows<MstAssaultRumbleEventEnemyLevel>(AssaultRumbleEventId == eventId &&
                                                         AssaultRumbleBossId == bossId &&
                                                         Level == level)
            .first(&MstAssaultRumbleEventEnemyLevel::assaultRumbleEnemyDeckId, -1);
    }
    // Takes the level from the row that sorts highest, over all bosses of the event: with levels
    // up to 10 for one and 15 for another it gives 15. An event without rows gives 0.
    static int loadAssaultRumbleEventMaxLevel(int64_t eventId) {
        return findRows<MstAssaultRumbleEventEnemyLevel>(AssaultRumbleEventId == eventId)
            .orderByDescending(Level)
            .first(&MstAssaultRumbleEventEnemyLevel::level, 0);
    }
    static Coefficient loadAssaultRumbleEventCoefficient(int64_t deckId, int level) {
        const auto row = findRows<MstAssaultRumbleEventEnemyLevel>(
                             AssaultRumbleEnemyDeckId == deckId && Level == level)
                             .first();
        // A deck number of -1 from the lookup above normally matches no row and so ends in the
        // neutral coefficients.
        return row ? Coefficient{row->staminaCoefficient, row->attackCoefficient,
                                 row->healingCoefficient}
                   : Coefficient();
    }
};
