#pragma once

#include <optional>
#include <set>
#include <vector>

#include "db/models/AccountCache.h"
#include "db/models/master/colosseum/MstColosseumScheduleModel.h"
#include "framework/core/Clock.h"

// Which openings of the colosseum the server lets be shown.
class ColosseumScheduleManager final : AccountCache {
public:
    static ColosseumScheduleManager& getInstance();

    void setDisplayableColosseumSchedule(std::vector<int64_t> ids) {
        m_displayable = std::move(ids);
    }
    // What is open now.
    std::optional<ColosseumSchedule> createNowSchedule() const {
        return MstColosseumScheduleModel::createNowSchedule(m_displayable, Clock::wallSeconds());
    }

private:
    ColosseumScheduleManager() = default;
    void empty() override { m_displayable.clear(); }

    std::vector<int64_t> m_displayable;
};

// Takes the bonus of each boss from its quests.
void setQuestBonus(ColosseumGroup& group);
// The first one that has any; null for none.
const ColosseumBossData* findBossWithBonus(const ColosseumGroup& group);
