#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "net/http/ServerCall.h"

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

    std::string title;
    std::string description;
    std::string image;
    std::string resourceUri;   // where the picture comes from
    int64_t characterId = -1;  // who is introduced
    std::vector<Step> steps;
};

using NoticeEntriesCallback =
    std::function<void(RZHttpAgent&, ASYNC_RESULT, const std::vector<NoticeEntry>&)>;

// Fetches the list of that name and its pictures, which stay readable with the controller. Without
// its pictures an entry still has its text.
void requestNoticeEntries(const std::string& path, const std::string& listName,
                          TinyResourceController& pictures, RZHttpAgent& agent,
                          NoticeEntriesCallback done);
