#pragma once

#include "data/event/EventStanding.h"
#include "db/models/AccountCache.h"
#include "scenes/raid/RaidEntries.h"

// What the server told last of the raid that the player looked at, and what he has still to see.
class RaidMemory final : private AccountCache {
public:
    static RaidMemory& getInstance();

    // Null unless it is the raid that the player looked at last.
    const RaidState* find(int eventId) const;
    const EventStanding& getStanding() const { return m_standing; }
    void take(RaidState state, const EventStanding& standing);
    // The raid has to be asked for anew.
    void forgetState() { m_state.reset(); }
    void takeCounts(const ServerObject& counts);

    // ---- the player's calls for help ----
    void called(uint64_t userBossId, int64_t expiredAt);
    // The player fights that boss himself, or has heard what became of his call.
    void callEnded(int eventQuestId);

    // ---- notices of that raid, in their order ----
    std::vector<RaidNotice> listNotices(int eventId) const;
    void setTold(const RaidNotice& notice, RaidNotice::Told told);
    void closed(const RaidNotice& notice);

    // ---- calls of others, and bonds; each has to be asked for after a while ----
    bool needsCalls() const;
    bool needsBonds() const;
    void takeCalls(std::vector<RaidCall> calls);
    void takeBonds(std::vector<RaidBond> bonds);
    // The boss that the call was for has fallen.
    void forgetCall(int64_t requestId);
    const std::vector<RaidCall>& getCalls() const { return m_calls; }
    const std::vector<RaidBond>& getBonds() const { return m_bonds; }

    // The gacha whose boxes the player saw last; 0 for none.
    int64_t lastGacha = 0;

private:
    void empty() override;
    void storeEarliestCall() const;
    bool isDue(int64_t askedAt) const;

    std::optional<RaidState> m_state;
    EventStanding m_standing;
    std::vector<RaidNotice> m_notices;
    int m_eventId = -1;  // of what follows
    std::vector<RaidCall> m_calls;
    std::vector<RaidBond> m_bonds;
    // 0 for never.
    int64_t m_callsAskedAt = 0;
    int64_t m_bondsAskedAt = 0;
};
