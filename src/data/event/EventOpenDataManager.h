#pragma once

#include <yajl/yajl_tree.h>

#include <map>
#include <vector>

#include "data/SlicedWork.h"
#include "data/character/CharacterFilter.h"
#include "data/errand/BonusParser.h"
#include "data/event/EventOpenInfo.h"
#include "data/quest/QuestInfo.h"
#include "data/quest/RunningEvents.h"
#include "db/models/AccountCache.h"
#include "db/models/master/colosseum/ColosseumSchedule.h"
#include "net/http/ServerCall.h"

class ServerObject;

// For points the player opens old events and colosseum bosses again for a time.
class EventOpenDataManager final : AccountCache {
public:
    static EventOpenDataManager& getInstance();

    // ---- what he has opened ----
    // From "current_user_event_opens" of a reply or of the player's record.
    void setOpenDatas(const ServerObject& reply);
    bool isOpenEvent(int64_t eventId) const { return running(m_openEvents).contains(eventId); }
    bool isOpenColosseum(int64_t bossId) const { return running(m_openBosses).contains(bossId); }
    bool isOpen(const EventOpenInfo& event) const {
        return event.isColosseumType() ? isOpenColosseum(event.targetId)
                                       : isOpenEvent(event.targetId);
    }
    size_t getOpenEventSize() const { return running(m_openEvents).size(); }
    size_t getOpenColosseumSize() const { return running(m_openBosses).size(); }
    // No more than five at a time.
    bool isOpenLimit() const { return getOpenEventSize() + getOpenColosseumSize() > 4; }
    QuestReleases getReleasedQuests() const;
    // With the bosses that are still open.
    std::vector<ColosseumGroup> getOpenColosseumGroups() const;

    // ---- what he can open ----
    // Whether the event runs by itself.
    static bool isEventBeingHeld(int eventId);
    static bool runsAnyway(const EventOpenInfo& event) {
        return !event.isColosseumType() && isEventBeingHeld(static_cast<int>(event.targetId));
    }
    // All whose character the master data know. Reading the list takes several frames.
    void waitEventOpenListLoaded(FastDelegate0 done) { m_loading.wait(std::move(done)); }
    void clearEventOpenList();
    const std::vector<EventOpenInfo>& getEventOpenList() const { return m_candidates; }
    // Those first that meet the condition and may be opened now, sorted; their number.
    static size_t filterAndSort(std::vector<EventOpenInfo>& candidates,
                                const SortFilterCondition& condition);
    static std::vector<QuestInfo> loadQuests(const EventOpenInfo& candidate);

    // ---- points ----
    int getPoint() const { return m_point; }
    int getMaxPoint() const { return m_maxPoint; }
    int getRecoverItemCount() const { return m_recoverItems; }
    static int getOpenReprintPoint(EVENT_OPEN_TYPE type);
    void syncReprintPointInfo(RZHttpAgent& agent, AsyncCallback done);
    void reprintPointRecovery(RZHttpAgent& agent, AsyncCallback done);
    void reprintEventOpen(const EventOpenInfo& candidate, RZHttpAgent& agent, AsyncCallback done);
    // Gifts that came with it, until a screen has shown them.
    std::vector<QuestResult::Bonus>& getBonuses() { return m_bonuses; }

private:
    using FinishTimes = std::map<int64_t, int64_t>;

    EventOpenDataManager();
    void empty() override;
    static FinishTimes running(const FinishTimes& opened);
    bool loadMore();
    void setPoints(yajl_val reply);
    void setItems(yajl_val reply);

    FinishTimes m_openEvents;
    FinishTimes m_openBosses;
    std::vector<EventOpenInfo> m_candidates;
    int64_t m_lastEventRow = 0;
    int64_t m_lastBossRow = 0;
    SlicedWork m_loading;
    int m_point = 0;
    int m_maxPoint = 0;
    int m_recoverItems = 0;
    std::vector<QuestResult::Bonus> m_bonuses;
};
