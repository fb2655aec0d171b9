#pragma once

#include <cstdint>
#include <map>
#include <vector>

// The lineages that the player keeps out of the automatic power-up, with the time of that in
// milliseconds. The device remembers them by their characters.
class AutoReinforceExclusions {
public:
    // As they are stored. What can't be read stays in the store and reads as none.
    static AutoReinforceExclusions load();

    bool contains(int lineage) const { return m_times.contains(lineage); }
    int64_t getTime(int lineage) const;

    // Both store the change; false when that was impossible, and nothing has changed then.
    bool add(int lineage);
    bool remove(int lineage);

private:
    bool save(const std::map<int, int64_t>& times);

    std::map<int, int64_t> m_times;
    bool m_isReadable = true;
};
