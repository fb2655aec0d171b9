#pragma once

#include <cstdint>
#include <string>

// An alliance, as the server describes it.
struct AllianceData {
    int64_t id = -1;
    std::string name;
    int level = 0;
    // A decimal number of any length.
    std::string totalBounty = "0";
    // In the raids.
    int rankId = 0;
};
