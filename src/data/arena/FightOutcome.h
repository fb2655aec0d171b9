#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/arena/ArenaFightRecord.h"
#include "data/errand/BonusParser.h"
#include "net/http/ServerCall.h"

// What came of a fight in the arena, as the server settled it. All that it gives is credited when
// this is there; screens only tell it.
struct FightOutcome {
    struct Member {
        int position = 0;
        int characterId = 0;
        int level = 1;
        int levelLimitBreaks = 0;
        bool hasFallen = false;
    };
    struct Side {
        std::string name;
        int power = 0;
        int rankingBefore = 0;
        int rankingAfter = 0;
        // Places 0 to 4 for those who fought, the rest for reserves. Nobody where there is no id.
        std::vector<Member> members;
    };
    // In the arena event.
    struct Score {
        int64_t damage = 0;
        int64_t health = 0;
        int64_t total = 0;
        float levelFactor = 1;
        float characterFactor = 1;
        float winFactor = 1;
        bool isRecord = false;
        int level = 0;
        int64_t eventId = 0;
    };

    Side own;
    Side other;
    bool isWon = false;
    FightType kind{};
    int pointsAdded = 0;
    int points = 0;
    int ticketsAdded = 0;
    int tickets = 0;
    int bonusForWinsInARow = 0;
    int winsInARow = 0;
    int grade = 0;
    bool isInPeriod = false;
    bool isRivalMatchUnlocked = false;
    std::vector<int64_t> challengeRewardIds;
    std::vector<int64_t> computerRewardIds;
    Score score;
    std::vector<QuestResult::Bonus> gifts;
    // The server doesn't know the fight; nothing came of it.
    bool isRefused = false;
    // The server has answered, but not with a result.
    bool isUnreadable = false;

    using Callback =
        std::function<void(RZHttpAgent& agent, ASYNC_RESULT result, const FightOutcome& outcome)>;
    // Sends the report of a decided fight. It is kept until the server has taken or refused it, or
    // settles it after maintenance.
    static void report(const ArenaFightRecord& fight, RZHttpAgent& agent, Callback done);
};
