/*
 * Holds the offers of the last reply and answers each question by searching through them. Offers
 * that have ended stay in the list until the next reply, so the questions about open ones compare
 * the end with a time. That time comes from the caller, except in getMostRecentEndTimeSeconds(),
 * which takes the server's.
 */
#include "data/user/UserUniqueGashaDataManager.h"

#include <algorithm>

#include "data/user/Login.h"
#include "framework/json/ServerObject.h"

UserUniqueGashaDataManager& UserUniqueGashaDataManager::getInstance() {
    static UserUniqueGashaDataManager manager;
    return manager;
}

void UserUniqueGashaDataManager::setData(yajl_val reply) {
    m_offers.clear();
    for (const yajl_val entry : ServerObject(reply).items("user_gacha_appearance_conditions")) {
        const ServerObject offer(entry);
        m_offers.push_back({offer.integer("gacha_id"), offer.time("end_at"), offer.text("type")});
    }
}

// The second of the end still belongs to the offer: one that ends at 100 is open at 100 and closed
// at 101. The pointer leads into m_offers, so it must not be kept beyond the next setData() or
// empty().
const UserUniqueGashaDataManager::Offer* UserUniqueGashaDataManager::findOpen(int64_t gachaId,
                                                                              int64_t now) const {
    const auto found = std::ranges::find_if(
        m_offers, [=](const Offer& offer) { return offer.gachaId == gachaId && offer.end >= now; });
    return found == m_offers.end() ? nullptr : &*found;
}

bool UserUniqueGashaDataManager::isExistDataWithinUserUniquePeriod(int64_t gachaId,
                                                                   int64_t now) const {
    return findOpen(gachaId, now);
}

std::string UserUniqueGashaDataManager::getUserUniqueGashaTypeWithinPeriod(int64_t gachaId,
                                                                           int64_t now) const {
    const Offer* const offer = findOpen(gachaId, now);
    return offer ? offer->type : "";
}

int64_t UserUniqueGashaDataManager::getCurrentComebackGashaId(int64_t now) const {
    // Searches by type instead of by gacha; with several open ones the first in the server's order
    // wins.
    const auto found = std::ranges::find_if(m_offers, [now](const Offer& offer) {
        return offer.type == GASHA_TYPE_COMEBACK && offer.end >= now;
    });
    return found == m_offers.end() ? 0 : found->gachaId;
}

int64_t UserUniqueGashaDataManager::getEndTimeSeconds(int64_t gachaId) const {
    const auto found = std::ranges::find(m_offers, gachaId, &Offer::gachaId);
    return found == m_offers.end() ? 0 : found->end;
}

int64_t UserUniqueGashaDataManager::getMostRecentEndTimeSeconds() const {
    // 0 stands for "none found yet", hence the extra test below. At time 100, ends of 50, 300 and
    // 200 give 200: 50 has passed, 300 is taken first, then 200 replaces it.
    int64_t first = 0;
    for (const Offer& offer : m_offers) {
        if (offer.end > Login::getServerTime() && (first == 0 || offer.end < first)) {
            first = offer.end;
        }
    }
    return first;
}

std::vector<MstGashaModel> UserUniqueGashaDataManager::getAvailableRareGashaModels(
    int64_t now) const {
    std::vector<MstGashaModel> available;
    // The order here is the order of the result: gachas for rare points come before those for
    // super jewels.
    for (const char* const pointName :
         {MstGashaModel::RARE_POINT_NAME, MstGashaModel::SUPER_JEWEL_POINT_NAME}) {
        for (MstGashaModel& gasha : MstGashaModel::createCurrentGashas(pointName, false, now)) {
            // A gacha without a condition is open to everyone; one with a condition needs an open
            // offer for this player.
            if (!gasha.conditionExists || findOpen(gasha.uniqueId, now)) {
                available.push_back(std::move(gasha));
            }
        }
    }
    return available;
}
