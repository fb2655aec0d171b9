/*
 * Remembers one moment per event id as JSON text under a key of the device's store. Nothing is
 * held in memory: each call parses the stored text, and a change writes the whole map back through
 * save. The two shared instances differ just in their key.
 */
#include "data/raid/RaidTimes.h"

#include <algorithm>
#include <cstdlib>

#include "db/models/StoredValue.h"
#include "framework/core/LTDateTime.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ValueMediator.h"

using lussetBase::util::LTDateTime;

const RaidTimes RaidTimes::earliestCalls("sent_rescue_requests_expired_at_events_key");
const RaidTimes RaidTimes::seenOpenings("played_vincla_battle_events_key");

std::map<int64_t, int64_t> RaidTimes::load() const {
    std::map<int64_t, int64_t> times;
    const JsonTree stored(StoredValue<std::string>(m_key, "", Store::Alternate)());
    for (const auto& [event, time] : objectMembers(stored)) {
        const std::string text = rizud::alt_json::ValueMediator::asString(time, "");
        // Empty texts and moments of 0 are left out, because get returns 0 for an id that isn't
        // there.
        if (const int64_t moment = text.empty() ? 0 : LTDateTime(text).timeStamp()) {
            times.emplace(std::atoll(event), moment);
        }
    }
    return times;
}

int64_t RaidTimes::get(int64_t eventId) const {
    const auto times = load();
    const auto found = times.find(eventId);
    return found == times.end() ? 0 : found->second;
}

void RaidTimes::set(int64_t eventId, int64_t time) const {
    auto times = load();
    times[eventId] = time;
    save(times);
}

void RaidTimes::remove(int64_t eventId) const {
    auto times = load();
    // The text is written again only if an entry has really gone, as in keepOnly.
    if (times.erase(eventId) > 0) {
        save(times);
    }
}

void RaidTimes::keepOnly(const std::vector<int64_t>& eventIds) const {
    auto times = load();
    if (std::erase_if(times, [&](const auto& entry) {
            return std::ranges::find(eventIds, entry.first) == eventIds.end();
        }) > 0) {
        save(times);
    }
}

void RaidTimes::save(const std::map<int64_t, int64_t>& times) const {
    // Times are written in the server's zone, whatever that of the device is.
    std::string json = "{";
    for (const auto& [event, time] : times) {
        // The opening brace alone has size 1, so the first entry gets no comma and each later one
        // does.
        json += json.size() > 1 ? "," : "";
        json += "\"" + std::to_string(event) + "\":\"" + LTDateTime(time).toString() + "\"";
    }
    StoredValue<std::string>(m_key, "", Store::Alternate).set(json + "}");
}
