/*
 * Holds the last raid state in a single shared object, together with its notices, the calls of
 * others and the bonds. take brings in a new state, and m_eventId records which raid the calls and
 * bonds belong to, even after forgetState has dropped the state. The player's own calls live in
 * the bosses of the state, and each change to them is followed by storeEarliestCall, which carries
 * the earliest one over to RaidTimes.
 */
#include "scenes/raid/RaidMemory.h"

#include <algorithm>

#include "data/raid/RaidTimes.h"
#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/user/Login.h"
#include "framework/core/Clock.h"

RaidMemory& RaidMemory::getInstance() {
    static RaidMemory memory;
    return memory;
}

void RaidMemory::empty() {
    m_state.reset();
    m_standing = {};
    m_notices.clear();
    m_eventId = -1;
    m_calls.clear();
    m_bonds.clear();
    m_callsAskedAt = m_bondsAskedAt = 0;
    lastGacha = 0;
}

const RaidState* RaidMemory::find(int eventId) const {
    // The pointer leads into m_state, so it must not be kept past take, forgetState or empty.
    return m_state && m_state->getEventId() == eventId ? &*m_state : nullptr;
}

void RaidMemory::take(RaidState state, const EventStanding& standing) {
    // A newer state of the same raid keeps calls and bonds along with their age. Another raid
    // drops them, and the zeros make both due at once.
    if (state.getEventId() != m_eventId) {
        m_eventId = state.getEventId();
        m_calls.clear();
        m_bonds.clear();
        m_callsAskedAt = m_bondsAskedAt = 0;
    }
    // Notices are kept in m_notices alone. The clear below is needed because a vector that was
    // moved from may still hold something.
    takeNotices(m_notices, m_eventId, std::move(state.notices));
    state.notices.clear();
    m_state = std::move(state);
    m_standing = standing;
    // Reads m_state and m_eventId, so both must be set before.
    storeEarliestCall();
}

void RaidMemory::takeCounts(const ServerObject& counts) {
    if (m_state) {
        m_state->takeCounts(counts);
    }
}

// ---- the player's calls for help ----

void RaidMemory::storeEarliestCall() const {
    // Without a state, or with 0 as the earliest call, the stored time is removed and no old one
    // stays behind.
    if (const int64_t earliest = m_state ? m_state->getEarliestCall() : 0) {
        RaidTimes::earliestCalls.set(m_eventId, earliest);
    } else {
        RaidTimes::earliestCalls.remove(m_eventId);
    }
}

void RaidMemory::called(uint64_t userBossId, int64_t expiredAt) {
    if (!m_state) {
        return;
    }
    // The alliance's bosses come later in the list; their ids are counted apart.
    const auto boss = std::ranges::find(m_state->bosses, userBossId, &Quest::RaidBoss::userBossId);
    if (boss != m_state->bosses.end()) {
        boss->requestExpiredAt = expiredAt;
        boss->requestedAt = Clock::wallSeconds();
        storeEarliestCall();
    }
}

void RaidMemory::callEnded(int eventQuestId) {
    if (!m_state) {
        return;
    }
    for (Quest::RaidBoss& boss : m_state->bosses) {
        if (boss.eventQuestId == eventQuestId) {
            boss.requestExpiredAt = boss.requestedAt = 0;
            boss.allRequestsExpired = boss.allRequestsLost = false;
        }
    }
    storeEarliestCall();
}

// ---- notices ----

std::vector<RaidNotice> RaidMemory::listNotices(int eventId) const {
    // The caller gets copies, so he can close a notice while he still holds the list.
    std::vector<RaidNotice> own;
    std::ranges::copy_if(m_notices, std::back_inserter(own),
                         [eventId](const RaidNotice& notice) { return notice.eventId == eventId; });
    return own;
}

void RaidMemory::setTold(const RaidNotice& notice, RaidNotice::Told told) {
    // The notice passed in is usually such a copy, hence the search for the stored one with
    // isSameAs.
    const auto found = std::ranges::find_if(
        m_notices, [&notice](const RaidNotice& other) { return notice.isSameAs(other); });
    if (found != m_notices.end()) {
        found->told = told;
    }
}

void RaidMemory::closed(const RaidNotice& notice) {
    const auto found = std::ranges::find_if(
        m_notices, [&notice](const RaidNotice& other) { return notice.isSameAs(other); });
    if (found != m_notices.end()) {
        m_notices.erase(found);
    }
    // Sent requests are kept until the raid's last notice is closed: of two notices, the first
    // leaves them and the second clears them.
    if (listNotices(notice.eventId).empty()) {
        VinclaBattleEventDataManager::getInstance().forgetSentRequests(notice.eventId);
    }
}

// ---- calls and bonds ----

bool RaidMemory::isDue(int64_t askedAt) const {
    // After the raid nothing changes any more.
    return askedAt == 0 || (m_state && Login::getServerTime() - askedAt >= m_state->interval);
}

bool RaidMemory::needsCalls() const {
    // The first request is allowed at any time; later ones wait for helpsFrom and the interval.
    // With an interval of 60 and calls asked for at 1000, they are due from 1060 on.
    const bool mayHelp = !m_state || m_state->helpsFrom <= Clock::wallSeconds();
    return m_callsAskedAt == 0 || (mayHelp && isDue(m_callsAskedAt));
}

bool RaidMemory::needsBonds() const {
    return isDue(m_bondsAskedAt);
}

void RaidMemory::takeCalls(std::vector<RaidCall> calls) {
    m_calls = std::move(calls);
    // Set for an empty list too, so having no calls doesn't lead to asking again at once.
    m_callsAskedAt = Login::getServerTime();
    VinclaBattleEventDataManager::getInstance().setCallsSeen(m_eventId);
}

void RaidMemory::forgetCall(int64_t requestId) {
    std::erase_if(m_calls,
                  [requestId](const RaidCall& call) { return call.rescue.requestId == requestId; });
}

void RaidMemory::takeBonds(std::vector<RaidBond> bonds) {
    m_bonds = std::move(bonds);
    m_bondsAskedAt = Login::getServerTime();
}
