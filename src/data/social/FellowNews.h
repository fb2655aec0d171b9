#pragma once

#include <functional>
#include <optional>
#include <random>
#include <string>

#include "data/social/FriendData.h"
#include "db/models/user/FellowRank.h"
#include "net/http/ServerCall.h"

// Something new in a ranking among friends, which the login brings.
struct FellowNews {
    enum Kind { TOP, HISCORE, TOP_KEEP, TOP10, TOP20, OVERTAKE, BONUS };

    // Both rankings are those of the player's friends.
    struct Tables {
        const FellowRankList& now;
        const FellowRankList& before;
        int64_t userId = 0;  // the player's own
        std::function<bool(int64_t userId)> isFriend;
        // Nobody is news without his captain, whom the popup shows.
        std::function<std::optional<FriendData>(int64_t userId)> findPlayer;
    };
    // By chance, but of another kind than the last time if there is any. Nothing when all is as it
    // was.
    static std::optional<FellowNews> choose(const Tables& tables, std::mt19937& chance);

    // Asks for one of the rankings that the player takes part in. Whatever fails only means that
    // there is no news.
    static void sync(RZHttpAgent& agent, AsyncCallback done, int batchTag);
    // What the last login has brought, until it was told.
    static std::optional<FellowNews>& current();

    Kind kind = TOP;
    FriendData player;
    int64_t score = 0;
    std::string ranking;
    bool isHighScore = false;  // what the ranking counts; else it is a sum
};
