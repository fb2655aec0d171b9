#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <vector>

#include "data/quest/AreaProgress.h"
#include "data/quest/QuestBonuses.h"
#include "data/quest/QuestGates.h"
#include "data/quest/QuestInfo.h"
#include "data/quest/RunningEvents.h"

// The quests of an area that the player sees now: those that he may play, whose events run or were
// opened for him. Everything that decides is read once for the whole list.
class QuestLister {
public:
    // On a floor of the colosseum only the quests of one boss. "limits" is shared by those who list
    // several areas.
    QuestLister(int areaId, EventLimits& limits, int64_t colosseumBossId = -1);

    std::vector<QuestInfo> list();
    // Whether one of them was never tried; makes no records.
    bool hasNewQuest();

    // All quests of an area, whether he sees them or not. For areas without events.
    static std::vector<QuestInfo> listAll(int areaId);
    // One quest, whether he sees it or not. The id is 0 when there is no such quest.
    static QuestInfo find(int areaId, int questId);

private:
    using Quest = masterdb3::MstQuest;
    using Schedule = MstEventScheduleModel;

    // What makes a quest visible: an event or a release. One that needs neither is always there.
    struct Event {
        int eventId = -1;
        const Schedule* schedule = nullptr;
        const QuestRelease* jewelRelease = nullptr;
        const QuestRelease* openRelease = nullptr;
    };

    QuestLister(int areaId, std::vector<Quest> quests, EventLimits& limits);

    void forEachVisible(const std::function<bool(const Quest& quest, const Event& event)>& visit);
    // Nothing while none of its events is there for the player.
    std::optional<Event> findEvent(const Quest& quest);
    Event findRelease(int questId) const;
    // "describedBy" is the event whose sort and limits it shows.
    QuestInfo create(const Quest& quest, const Event& event, int describedBy) const;

    const int m_areaId;
    EventLimits& m_limits;
    const std::vector<Quest> m_quests;
    const QuestGates m_gates;
    const AreaProgress m_progress;
    const QuestBonuses m_bonuses;
    std::map<int, std::set<int>> m_eventIds;  // of each quest that belongs to any
    std::vector<Schedule> m_schedules;
    QuestReleases m_jewelReleases;
    QuestReleases m_openReleases;
};
