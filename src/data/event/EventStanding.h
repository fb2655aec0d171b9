#pragma once

#include "data/event/AllianceRank.h"
#include "data/event/Standing.h"
#include "net/http/ServerCall.h"

// How the player and his alliance stand in the ranking of a raid or of the alliances' arena event.
struct EventStanding {
    AllianceRank::Event event = AllianceRank::Event::Raid;
    int64_t eventId = 0;
    Standing own;
    Standing alliance;
    int64_t allianceRankId = 0;
    bool isMember = false;

    using Callback = std::function<void(RZHttpAgent&, ASYNC_RESULT, const EventStanding&)>;
    static void fetch(AllianceRank::Event event, int64_t eventId, RZHttpAgent& agent,
                      Callback done);
};
