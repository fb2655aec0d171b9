#pragma once

#include <cstdint>
#include <map>
#include <vector>

// A moment for each raid that the device remembers.
class RaidTimes {
public:
    // When the first of the player's open calls for help runs out.
    static const RaidTimes earliestCalls;
    // When the raid began whose opening he has seen.
    static const RaidTimes seenOpenings;

    std::map<int64_t, int64_t> load() const;
    // 0 for none.
    int64_t get(int64_t eventId) const;
    void set(int64_t eventId, int64_t time) const;
    void remove(int64_t eventId) const;
    void keepOnly(const std::vector<int64_t>& eventIds) const;

private:
    constexpr explicit RaidTimes(const char* key) : m_key(key) {}
    void save(const std::map<int64_t, int64_t>& times) const;

    const char* m_key;
};
