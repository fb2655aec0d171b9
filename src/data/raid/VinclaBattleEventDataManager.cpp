/*
 * Answers which alliance raids are on and whether the player's or others' calls for help need a
 * look. The ids come from the server through takeUser and setUnseenCalls, the periods from the
 * master table, and the moments at which calls run out from RaidTimes. empty drops the ids held
 * here but leaves the RaidTimes entries stored.
 */
#include "data/raid/VinclaBattleEventDataManager.h"

#include "data/raid/RaidTimes.h"
#include "data/user/Login.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "framework/json/ServerObject.h"

namespace {

std::set<int64_t> readSet(yajl_val ids) {
    const auto list = rizud::alt_json::readIds(ids);
    return {list.begin(), list.end()};
}

}  // namespace

VinclaBattleEventDataManager& VinclaBattleEventDataManager::getInstance() {
    static VinclaBattleEventDataManager instance;
    return instance;
}

void VinclaBattleEventDataManager::takeUser(yajl_val user) {
    const ServerObject json(user);
    // Passing through a set sorts the ids and removes duplicates before they are handed on.
    const std::set<int64_t> ids = readSet(json.member("displayable_vincla_battle_event_ids"));
    displayableEvents.setIds({ids.begin(), ids.end()});
    m_answered = readSet(json.member("request_noticeable_vincla_battle_event_ids"));
}

bool VinclaBattleEventDataManager::isEventActive() const {
    const auto event = displayableEvents.current();
    return event && isOpen(Clock::wallSeconds(), *event);
}

bool VinclaBattleEventDataManager::isAnyEventActive() const {
    const int64_t now = Clock::wallSeconds();
    // An event counts only if it is listed for the player, within its display period and open
    // itself.
    return std::ranges::any_of(
        masterTable<MstVinclaBattleEventModel>().all(), [&](const auto& event) {
            const auto& ids = displayableEvents.getIds();
            return std::ranges::find(ids, event.serverId.value()) != ids.end() &&
                   isOpen(now, event.displayStartAt, event.displayEndAt) && isOpen(now, event);
        });
}

int64_t VinclaBattleEventDataManager::getNextEventId(int64_t eventId) const {
    const auto& ids = displayableEvents.getIds();
    if (ids.empty()) {
        return eventId;
    }
    // An event that isn't listed is followed by the second one, as the first is.
    const auto place = static_cast<size_t>(std::ranges::find(ids, eventId) - ids.begin());
    // With 5, 8 and 9 listed, 9 is at place 2 and leads to 3 % 3 = 0, so to 5. An unknown id gets
    // place 3 and leads to 4 % 3 = 1, so to 8. A single listed event leads to itself.
    return ids[(place + 1) % ids.size()];
}

// An answered call counts whether or not its event is on display; one that ran out counts only for
// a displayed event.
bool VinclaBattleEventDataManager::hasSentRequestAttentionAllEvent() const {
    if (!m_answered.empty()) {
        return true;
    }
    const int64_t now = Clock::wallSeconds();
    const auto& ids = displayableEvents.getIds();
    return std::ranges::any_of(RaidTimes::earliestCalls.load(), [&](const auto& call) {
        return call.second <= now && std::ranges::find(ids, call.first) != ids.end();
    });
}

void VinclaBattleEventDataManager::setUnseenCalls(yajl_val eventIds) {
    m_unseenCalls = readSet(eventIds);
}

void VinclaBattleEventDataManager::empty() {
    displayableEvents.clear();
    m_answered.clear();
    m_unseenCalls.clear();
}

bool isAllianceEventRunning() {
    return VinclaBattleEventDataManager::getInstance().isAnyEventActive() ||
           MstAssaultRumbleEventModel::getAssaultRumbleEventId(Login::getServerTime()) != 0;
}
