/*
 * Keeps the island's backgrounds and story periods and answers, for a moment that the caller
 * passes in, which background shows and whether a story may play. setSpAreaEventTerm clears both
 * lists before it reads the new schedule, so no old entry survives. Both queries scan those lists.
 */
#include "data/quest/SpAreaEventManager.h"

#include <algorithm>

#include "db/models/Period.h"
#include "framework/core/TextTools.h"
#include "framework/json/ServerObject.h"

SpAreaEventManager& SpAreaEventManager::getInstance() {
    static SpAreaEventManager manager;
    return manager;
}

void SpAreaEventManager::empty() {
    m_backgrounds.clear();
    m_scenarios.clear();
}

void SpAreaEventManager::setSpAreaEventTerm(yajl_val schedule) {
    empty();
    const ServerObject json(schedule);
    for (const yajl_val entry : json.items("sub_bgs")) {
        const ServerObject background(entry);
        m_backgrounds.push_back(
            {static_cast<int>(background.integer("bg_id")), background.time("start_at"),
             background.time("end_at"),
             UtilityForKorvel::convertFilenameOgg2Awb(background.text("bgm_file_name")),
             static_cast<int>(background.integer("priority"))});
    }
    // getSpAreaEventBgData takes the first open entry, so the highest priority has to come first.
    // Being stable, the sort leaves equal priorities in the schedule's order.
    std::ranges::stable_sort(m_backgrounds, std::greater(), &SpAreaEventBgData::priority);
    for (const yajl_val entry : json.items("scenarios")) {
        const ServerObject scenario(entry);
        m_scenarios.push_back({static_cast<int>(scenario.integer("scenario_id")),
                               scenario.time("start_at"), scenario.time("end_at")});
    }
}

SpAreaEventManager::SpAreaEventBgData SpAreaEventManager::getSpAreaEventBgData(int64_t now) const {
    const auto current = std::ranges::find_if(m_backgrounds, [now](const SpAreaEventBgData& one) {
        return isOpen(now, one.startAt, one.endAt);
    });
    return current == m_backgrounds.end() ? SpAreaEventBgData() : *current;
}

// A story without any period is free at all times, while a listed one has to be inside one of its
// periods. Both ends are excluded: from 100 to 200 it plays at 101 and 199, not at 100 or 200.
bool SpAreaEventManager::isSpAreaScenarioPeriod(int scenarioId, int64_t now) const {
    bool isLimited = false;
    for (const SpAreaScenarioPeriod& period : m_scenarios) {
        if (period.scenarioId == scenarioId) {
            isLimited = true;
            if (period.startAt < now && now < period.endAt) {
                return true;
            }
        }
    }
    return !isLimited;
}
