/*
 * Keeps a start time for each gacha whose probabilities change, as read from the server's reply.
 * Each reply replaces the whole map, and lookups only read it, so they know nothing until one has
 * been taken in.
 */
#include "data/gacha/GashaProbabilityUpdateManager.h"

#include "framework/json/ServerObject.h"

GashaProbabilityUpdateManager& GashaProbabilityUpdateManager::getInstance() {
    static GashaProbabilityUpdateManager instance;
    return instance;
}

void GashaProbabilityUpdateManager::syncGashaProbability(RZHttpAgent& agent, AsyncCallback done) {
    const auto read = [this](yajl_val reply) {
        setGashaProbabilityStartTimeData(
            ServerObject(reply).member("gacha_probability_change_times"));
    };
    callServer(agent, {.path = "/payment_gachas/probability_change_times"}, read, std::move(done));
}

void GashaProbabilityUpdateManager::setGashaProbabilityStartTimeData(yajl_val changes) {
    // Gachas that the new reply no longer lists must not keep their old time.
    m_startTimes.clear();
    for (const yajl_val entry : arrayItems(changes)) {
        const ServerObject change(entry);
        // If an id comes twice, emplace keeps the first time.
        m_startTimes.emplace(change.integer("gacha_id"), change.integer("probability_start_at"));
    }
}

int64_t GashaProbabilityUpdateManager::getStartTimeOfGashaProbability(int64_t gashaId) const {
    const auto found = m_startTimes.find(gashaId);
    return found == m_startTimes.end() ? -1 : found->second;
}
