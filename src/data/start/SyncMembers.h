#pragma once

#include <functional>
#include <span>

#include "net/http/ServerCall.h"

// What asks for more than the usual at this start.
struct SyncNeeds {
    bool isFull = false;  // everything anew
    bool hasNewCharacters = false;
    bool hasNewQuests = false;  // or stories
    bool hasNewMapGames = false;
    bool isMigrating = false;  // the account comes from another device
};

// A part of the synchronisation at the start.
struct SyncMember {
    bool (*isWanted)(const SyncNeeds& needs);
    std::function<void(RZHttpAgent& agent, AsyncCallback done, int batchTag)> start;
    // Whether a reply was lost that may have changed it.
    bool (*isMarked)() = nullptr;
};

// All of them, in the order in which they are sent. A data manager that wants to be up to date when
// the home screen opens has a line here.
std::span<const SyncMember> syncMembers();
