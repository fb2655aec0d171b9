#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// One container that the server offers.
struct ResEntry {
    std::string url;  // of the folder it is in
    std::string name;
    std::string type;
    std::string subType;
    uint32_t crc32 = 0;
    int64_t contentId = -1;  // the character, event and the like that it belongs to
    int64_t size = 0;

    // Where it lies on the device.
    std::string localPath() const;
    // Needed from the start; never left out of a download and never cleared to save space.
    bool isFirstTime() const { return subType == "first_time"; }
};

// All containers that the server offers. Whoever works through a list keeps it, also when a newer
// one has taken its place.
class ResList {
public:
    // Null when it is no list, or one without a single usable entry.
    static std::shared_ptr<const ResList> parse(const std::string& json);
    // Out of the list's own container.
    static std::shared_ptr<const ResList> read(const std::string& container);
    // Lets a downloaded container take the place of the stored one, if it has a list. From any
    // thread.
    static std::shared_ptr<const ResList> store(const std::string& container);

    // The newest one, empty until one was read. Main thread only.
    static std::shared_ptr<const ResList> current;

    // By name.
    const std::vector<ResEntry>& entries() const { return m_entries; }
    bool includeResList(std::string_view name) const;

private:
    std::vector<ResEntry> m_entries;
};
