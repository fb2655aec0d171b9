#pragma once

#include <functional>
#include <optional>
#include <string>

#include "data/arena/GrandPartyMatch.h"

class RZHttpAgent;

// A fight under way, with the grand party's match that it belongs to. Both are kept in one write.
struct FightUnderWay {
    ArenaFightRecord fight;
    std::optional<GrandPartyMatch> match = std::nullopt;

    // The open fight of a match, or its next one when none is open.
    static FightUnderWay of(const GrandPartyMatch& match);
    void keep() const;
    // Clears the whole match, if the fight belongs to one.
    void clear() const;
};

enum class FightOpening {
    Open,         // described and kept
    Refused,      // there is none; nothing is kept any more
    Unreadable,   // the game can't fight it
    Unreachable,  // it may be open; what is kept can go on later
    NewsFirst,    // once the player has read them, the same goes on
};

// Opens a fight, or goes on with one from where its record stands: killed or offline at any moment,
// it is opened once. "isReadable" tries the description before it is kept.
void openFight(
    const FightUnderWay& underWay, std::function<bool(const std::string&)> isReadable,
    RZHttpAgent& agent,
    std::function<void(RZHttpAgent& agent, FightOpening result, const FightUnderWay& underWay)>
        done);
