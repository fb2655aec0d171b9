#include "data/growth/AutoReinforceExclusions.h"

#include <algorithm>

#include "data/character/EvolutionaryLineageTable.h"
#include "db/models/StoredValue.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using namespace rizud::alt_json;

namespace {

constexpr const char* kKey = "auto_reinforce_excluded_character_key";
constexpr const char* kList = "auto_reinforce_excluded_character";

// Some characters are listed under another lineage, too: it is the one with just these members.
int lineageOf(const std::vector<int64_t>& ids) {
    auto& table = EvolutionaryLineageTable::getInstance();
    const std::set<int> members(ids.begin(), ids.end());
    for (const int64_t id : ids) {
        const int lineage = table.getEvolutionaryLineage(static_cast<int>(id));
        if (table.getMembers(lineage) == members) {
            return lineage;
        }
    }
    return table.getEvolutionaryLineage(static_cast<int>(ids.front()));
}

bool write(const std::map<int, int64_t>& times) {
    std::vector<std::string> groups;
    for (const auto& [lineage, time] : times) {
        groups.push_back(jsonObject(
            {{"excluded_at", time},
             JsonMember::json(
                 "character_ids",
                 writeIds(EvolutionaryLineageTable::getInstance().getMembers(lineage)))}));
    }
    return writeStore(Store::Main,
                      {{kKey, jsonObject({JsonMember::json(kList, jsonArray(groups))})}},
                      Write::Now);
}

}  // namespace

AutoReinforceExclusions AutoReinforceExclusions::load() {
    AutoReinforceExclusions exclusions;
    std::map<std::string, std::string> stored{{kKey, {}}};
    exclusions.m_isReadable = readStore(Store::Main, stored);
    const JsonTree tree(stored[kKey]);
    for (const yajl_val entry : ServerObject(tree).items(kList)) {
        const ServerObject group(entry);
        const std::vector<int64_t> ids = readIds(group.member("character_ids"));
        if (!ids.empty()) {
            exclusions.m_times.emplace(lineageOf(ids), group.integer("excluded_at", -1));
        }
    }
    return exclusions;
}

int64_t AutoReinforceExclusions::getTime(int lineage) const {
    const auto found = m_times.find(lineage);
    return found == m_times.end() ? 0 : found->second;
}

bool AutoReinforceExclusions::add(int lineage) {
    auto times = m_times;
    return times.emplace(lineage, Clock::wallMicroseconds() / 1'000).second && save(times);
}

bool AutoReinforceExclusions::remove(int lineage) {
    auto times = m_times;
    return times.erase(lineage) && save(times);
}

bool AutoReinforceExclusions::save(const std::map<int, int64_t>& times) {
    // A list that could not be read is not replaced by a shorter one.
    if (!m_isReadable) {
        return false;
    }
    if (!write(times)) {
        // A full disk's change is remembered until the application ends. Whoever is proposed again
        // after that may be spent, so it doesn't count at all.
        write(m_times);
        return false;
    }
    m_times = times;
    return true;
}
