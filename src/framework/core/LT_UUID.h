#pragma once

#include <cstdint>
#include <string>

namespace lussetBase::Data {

// An identifier of 128 random bits.
struct LT_UUID {
    uint64_t first = 0;
    uint64_t second = 0;

    // From the system's secure generator: whoever could guess a player's key could take the
    // account.
    static LT_UUID create();

    // 32 lower-case digits, in groups of 8, 4, 4, 4 and 12 joined by "-".
    std::string toGuidString() const;
    // The digits alone.
    std::string toString() const;
};

}  // namespace lussetBase::Data
