#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/SessionCheck.h"
#include "data/arena/ArenaFightRecord.h"
#include "data/arena/GrandPartyMatch.h"
#include "data/arena/Settlement.h"
#include "net/http/ServerCall.h"

// How the fights of the arena differ.
struct FightKind {
    // Requests begin so, and end in "start", "execute" or "finish".
    const char* address;
    // The path that asks whether the server still knows a fight; the fight's number follows.
    const char* existence;
    // Statuses by which the server says that the fight is gone; after others a second try may go
    // well.
    std::vector<int> goneStatuses;
    // Where a fight that was broken off is settled.
    std::optional<ArenaHome> home;

    static const FightKind& of(FightType type);
};

// What opens a fight. A grand party's belongs to its match.
std::string getStartBody(const ArenaFightRecord& fight);
std::string getStartBody(const GrandPartyMatch& match);

// "start", "execute" or "finish": a request that can't do harm a second time. After a lost line the
// player may try again, or leave; what is kept of the fight then waits for him.
ServerCall repeatedForFight(FightType type, const std::string& step, const std::string& body);
// Whether the server refuses the fight for good. After other errors the same may go well later.
bool isFightRefused(FightType type, const RZHttpError& error);

// For a grand party it asks for the match, and "number" is the match's.
void fightStillExists(FightType type, int64_t number, RZHttpAgent& agent, SessionCallback done);
