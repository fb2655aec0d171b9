/*
 * Finds the deck of a boss, and the count of additional behaviors by way of the same lookup.
 */
#pragma once

#include "db/master/MstAssaultRumbleEnemyDeck.h"
#include "db/models/Rows.h"

// What the bosses of the alliance arena event fight with.
class MstAssaultRumbleEnemyDeckModel : public masterdb10::MstAssaultRumbleEnemyDeck {
public:
    using MstAssaultRumbleEnemyDeck::MstAssaultRumbleEnemyDeck;

    static std::optional<MstAssaultRumbleEnemyDeckModel> loadAssaultRumbleEnemyDeck(
        int64_t deckId, int64_t bossId) {
        // Both must match: the number of a deck that belongs to another boss finds nothing.
        return findRows<MstAssaultRumbleEnemyDeckModel>(ServerId == deckId &&
                                                        AssaultRumbleBossId == bossId)
            .first();
    }
    static int loadAssaultRumbleAdditionalBehaviorCount(int64_t deckId, int64_t bossId) {
        const auto deck = loadAssaultRumbleEnemyDeck(deckId, bossId);
        // A missing deck and one without additional behaviors both give 0.
        return deck ? deck->additionalBehaviorCount.value() : 0;
    }
};
