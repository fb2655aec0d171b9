#pragma once

#include "data/arena/GrandPartyMatch.h"
#include "net/http/ServerCall.h"

// What came of one fight of a grand party's match.
struct GrandPartyOutcome {
    GrandPartyMatch::Rival own;
    GrandPartyMatch::Rival other;
    bool isWon = false;
    bool hasMatchEnded = false;
    // The server knows the match no more.
    bool isMatchGone = false;
    // It has answered, but not with a result.
    bool isUnreadable = false;
    // The match after this fight, as it is kept.
    GrandPartyMatch match;

    using Callback = std::function<void(RZHttpAgent& agent, ASYNC_RESULT result,
                                        const GrandPartyOutcome& outcome)>;
    // Sends the report of the open fight, which has been decided. A lost line doesn't cost the
    // match: the player is asked to try again.
    static void report(const GrandPartyMatch& match, RZHttpAgent& agent, Callback done);
};
