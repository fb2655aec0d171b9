#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <string>
#include <vector>

#include "db/models/AccountCache.h"

// What the special island looks like for a while, and when its stories may play.
class SpAreaEventManager final : private AccountCache {
public:
    struct SpAreaEventBgData {
        int bgId = 0;
        int64_t startAt = 0;
        int64_t endAt = 0;
        std::string bgmFileName;
        int priority = 0;
    };

    static SpAreaEventManager& getInstance();

    // Replaces the schedule; null for none.
    void setSpAreaEventTerm(yajl_val schedule);

    // Of those that hold now the most important one; an empty one without any.
    SpAreaEventBgData getSpAreaEventBgData(int64_t now) const;
    bool isSpAreaScenarioPeriod(int scenarioId, int64_t now) const;

private:
    struct SpAreaScenarioPeriod {
        int scenarioId;
        int64_t startAt;
        int64_t endAt;
    };

    void empty() override;

    std::vector<SpAreaEventBgData> m_backgrounds;  // the most important one first
    std::vector<SpAreaScenarioPeriod> m_scenarios;
};
