#pragma once

#include <set>

#include "data/event/DisplayableEvents.h"
#include "db/models/AccountCache.h"
#include "db/models/master/raid/MstVinclaBattleEventModel.h"

// The raids that alliances fight: which there are, and whether one wants the player's attention.
class VinclaBattleEventDataManager final : private AccountCache {
public:
    static VinclaBattleEventDataManager& getInstance();

    // Of two that have begun the newer one is the current one.
    DisplayableEvents<MstVinclaBattleEventModel> displayableEvents;
    // From the player's own data.
    void takeUser(yajl_val user);

    // Whether the current one can be played now.
    bool isEventActive() const;
    // Whether any on display can. So long alliances stay as they are.
    bool isAnyEventActive() const;
    // The one on display after it, and after the last the first.
    int64_t getNextEventId(int64_t eventId) const;

    // ---- calls for help ----
    // Whether one of the player's was answered, or ran out.
    bool hasSentRequestAttentionAllEvent() const;
    // He has seen what became of them.
    void forgetSentRequests(int64_t eventId) { m_answered.erase(eventId); }
    // Whether others call whom he hasn't seen yet.
    bool hasUnseenCalls(int64_t eventId) const { return m_unseenCalls.contains(eventId); }
    void setUnseenCalls(yajl_val eventIds);
    void setCallsSeen(int64_t eventId) { m_unseenCalls.erase(eventId); }

private:
    void empty() override;

    std::set<int64_t> m_answered;
    std::set<int64_t> m_unseenCalls;
};

// Nobody may found, leave or end an alliance, or remove a member, while one of the events runs in
// which alliances take part.
bool isAllianceEventRunning();
