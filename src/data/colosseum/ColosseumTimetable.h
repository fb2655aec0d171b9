#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "net/http/ServerCall.h"

// When the colosseum opens and whom it shows then, as the server announces it.
namespace ColosseumTimetable {

struct Period {
    std::string term;
    bool hasEnded = false;
};
struct Champion {
    int64_t characterId = -1;
    bool isNew = false;
    bool isChaosOnly = false;
    // Nobody is to know yet who it is.
    bool isHidden = false;
};
struct Group {
    int64_t id = -1;  // names its pictures
    std::string description;
    std::vector<Champion> champions;
};
struct Event {
    bool hasStarted = false;
    std::vector<Period> periods;
    std::vector<Group> groups;
};

using Callback = std::function<void(RZHttpAgent&, ASYNC_RESULT, std::vector<Event>)>;
void request(RZHttpAgent& agent, Callback done);

}  // namespace ColosseumTimetable
