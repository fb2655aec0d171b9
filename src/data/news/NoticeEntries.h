#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "net/http/ServerCall.h"

class ServerObject;
class TinyResourceController;

// A piece of one of the pages on which the operators tell what is new.
struct NoticeEntry {
    struct Step {  // of a campaign
        int number = 0;
        std::string title;
        std::string description;
        std::string image;
        std::string resourceUri;
    };

    struct Boost {  // of an event, for some characters
        std::string description;
        std::string promotion;
        int cost = -1;  // in the arena
        std::vector<int64_t> characterIds;
    };
    static constexpr int CATEGORY_CAMPAIGN = 1;
    static constexpr int CATEGORY_BOARD_GAME = 2;

    int category = 0;
    std::string title;
    std::string description;
    std::string image;
    std::string resourceUri;   // where the picture comes from
    bool hasFrame = false;     // round a picture alone
    int64_t characterId = -1;  // who is introduced
    int64_t rewardCharacterId = -1;
    bool isRewardSecret = false;
    std::vector<Step> steps;
    std::vector<Boost> boosts;

    // Of a season of the arena.
    int64_t seasonId = -1;
    bool isSeasonActive = false;
    std::string period;
};

std::vector<NoticeEntry::Boost> readBoosts(const ServerObject& entry);

using NoticeEntriesCallback =
    std::function<void(RZHttpAgent&, ASYNC_RESULT, const std::vector<NoticeEntry>&)>;

// Fetches the list of that name and its pictures, which stay readable with the controller. Without
// its pictures an entry still has its text.
void requestNoticeEntries(const std::string& path, const std::string& listName,
                          TinyResourceController& pictures, RZHttpAgent& agent,
                          NoticeEntriesCallback done);
