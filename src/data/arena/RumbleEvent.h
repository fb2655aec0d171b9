#pragma once

#include <optional>

#include "db/models/AccountCache.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "net/http/ServerCall.h"

// How the player stands in the arena's event, in which alliances fight a boss for a score.
class RumbleEvent final : AccountCache {
public:
    static constexpr int CHALLENGES = 3;

    struct Standing {
        int64_t eventId = 0;  // 0 while there is none
        int64_t bestScore = -1;
        int rank = -1;
        int challengesToday = 0;
        int level = 0;  // of the enemies whom he meets
        int64_t bossId = 0;
        int bossLevel = 0;
        int64_t bossScore = -1;
    };
    enum class State { None, Open, Counting, Ranking };

    static RumbleEvent& getInstance();

    // Without an event it succeeds, too.
    void fetch(RZHttpAgent& agent, AsyncCallback done);
    // All of today's challenges anew, for a jewel.
    static void buyChallenges(RZHttpAgent& agent, AsyncCallback done);

    const Standing& get() const { return m_standing; }
    std::optional<MstAssaultRumbleEventModel> getEvent() const;
    State getState() const;
    // No stronger enemies come.
    bool isAtHighestLevel() const;
    // The game's next day gives back what this one has taken.
    int getChallengesLeft() const;

private:
    void empty() override { m_standing = {}; }

    Standing m_standing;
    int64_t m_challengesCountedAt = 0;
};
