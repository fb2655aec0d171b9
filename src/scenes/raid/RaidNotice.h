#pragma once

#include <optional>
#include <vector>

#include "framework/json/ServerObject.h"
#include "scenes/raid/RaidCard.h"

// Something that happened while the player was away. He sees each once, in this order.
struct RaidNotice {
    enum class Kind { JoinedAlliance, SuperBossBeaten, Helped, NobodyWon, RanOut, Thanked };
    // Whether the server counts it as seen. Perhaps: no answer came.
    enum class Told { No, Perhaps, Yes };

    Kind kind = Kind::JoinedAlliance;
    int eventId = -1;
    uint64_t userBossId = 0;
    int eventQuestId = -1;
    int level = 0;
    RaidCard card = {};
    std::vector<std::string> names = {};  // who thanks, or the alliance
    Told told = Told::No;

    // The server's name for it, to report it as seen; null where it counts as seen already.
    const char* getPopupKind() const;
    bool isSameAs(const RaidNotice& other) const;
};

// Of a reply about that raid.
std::vector<RaidNotice> readRaidNotices(int eventId, const ServerObject& reply);

// Takes a reply's notices over. Those that the server counts as seen, and those of other raids,
// stay until they have closed.
void takeNotices(std::vector<RaidNotice>& waiting, int eventId, std::vector<RaidNotice> told);
