/*
 * Logs a warning for a pair of text and number the first time it comes, and stays silent after
 * that; the set of known pairs is shared by all callers under a lock.
 */
#include "arenafight/rules/Unknown.h"

#include <mutex>
#include <set>
#include <string>
#include <utility>

#include "framework/core/Log.h"

namespace arenafight {

void noteUnknown(const char* what, int number) {
    static std::mutex mutex;
    static std::set<std::pair<std::string, int>> known;
    const std::lock_guard lock(mutex);
    if (known.emplace(what, number).second) {
        logMessage(LogLevel::Warning, "Fight", "unknown %s %d", what, number);
    }
}

}  // namespace arenafight
