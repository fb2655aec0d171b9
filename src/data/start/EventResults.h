#pragma once

#include <vector>

#include "data/event/Standing.h"
#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// How an event has ended for the player. All gifts are in his inbox already.
struct EventResult {
    // In the order in which the player sees them.
    enum class Of { BoardGame, Festival, ArenaEvent, ArenaEventGifts, RunGame };

    Of of = Of::BoardGame;
    int64_t eventId = 0;
    int league = 0;     // of the board game
    int64_t stage = 0;  // of the run
    Standing own;
    Standing alliance;
    int64_t rankId = 0;  // the class that the alliance or the run has reached
    std::vector<int64_t> rewardIds;
    std::vector<int64_t> rateRewardIds;
};

// The server tells each result once; here they wait until the player has seen them.
class EventResults final : AccountCache {
public:
    static EventResults& getInstance();

    void add(EventResult result) { m_results.push_back(std::move(result)); }
    bool isEmpty() const { return m_results.empty(); }
    EventResult takeNext();

    // Parts of the batch after a login. That an event can't tell its result keeps nobody out.
    static void syncBoardGame(RZHttpAgent& agent, AsyncCallback done, int batchTag);
    static void syncFestival(RZHttpAgent& agent, AsyncCallback done, int batchTag);
    static void syncArenaEvent(RZHttpAgent& agent, AsyncCallback done, int batchTag);
    static void syncRunGame(RZHttpAgent& agent, AsyncCallback done, int batchTag);
    // Raids have no result to show here; they only give their rewards.
    static void receiveRaidRewards(RZHttpAgent& agent, AsyncCallback done, int batchTag);

private:
    void empty() override { m_results.clear(); }

    std::vector<EventResult> m_results;
};
