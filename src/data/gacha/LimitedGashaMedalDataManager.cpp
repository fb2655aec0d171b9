/*
 * Holds the player's medal batches as the server reports them, the valid and the expired ones in
 * separate lists. Syncing the valid ones and running the expiration both end in takeAvailable,
 * which replaces that list, passes on the expiry times for local notices and saves the total in
 * UserCurrencies. The same total stays in m_total, so a later difference between the two shows
 * that the medals have changed since.
 */
#include "data/gacha/LimitedGashaMedalDataManager.h"

#include <algorithm>
#include <limits>

#include "data/notification/UtilityForLocalPush.h"
#include "data/user/Login.h"
#include "data/user/UserCurrencies.h"
#include "framework/json/ServerObject.h"

using Medals = std::vector<LimitedGashaMedalDataManager::LimitedGachaMedal>;

namespace {

// The two kinds of reply name their time differently, so the caller passes the field's name;
// either way the value lands in expireAt. Batches without medals are dropped.
Medals readMedals(yajl_val reply, const char* timeName) {
    constexpr int64_t kMost = std::numeric_limits<int>::max();
    Medals medals;
    for (const yajl_val entry : ServerObject(reply).items("limited_gacha_medals")) {
        const ServerObject medal(entry);
        if (const int64_t quantity = medal.integer("quantity"); quantity > 0) {
            // The quantity is capped while it still has 64 bits, since a larger one wouldn't fit
            // the int.
            medals.push_back(
                {medal.integer(timeName, -1), static_cast<int>(std::min(quantity, kMost))});
        }
    }
    return medals;
}

}  // namespace

LimitedGashaMedalDataManager& LimitedGashaMedalDataManager::getInstance() {
    static LimitedGashaMedalDataManager instance;
    return instance;
}

void LimitedGashaMedalDataManager::empty() {
    m_available.clear();
    m_expired.clear();
    // If this stayed set, the next sync of expired medals would report success with the list just
    // emptied.
    m_isExpiredSynced = false;
    m_total = 0;
}

void LimitedGashaMedalDataManager::takeAvailable(const Medals& medals) {
    m_available = medals;
    std::vector<int64_t> expiries;
    // Several batches that each fit an int can exceed it together, so the sum has 64 bits and is
    // capped only when stored.
    int64_t total = 0;
    for (const LimitedGachaMedal& medal : medals) {
        expiries.push_back(medal.expireAt);
        total += medal.quantity;
    }
    m_total = static_cast<int>(std::min<int64_t>(total, std::numeric_limits<int>::max()));
    UtilityForLocalPush::reserveLimitedGashaMedalExpirationNotice(expiries);
    UserCurrencies::saveLimitedGashaMedalQuantity(m_total);
}

void LimitedGashaMedalDataManager::syncUserLimitedGashaMedalAvailable(RZHttpAgent& agent,
                                                                      AsyncCallback done) {
    callServer(
        agent,
        {.path = "/limited_gacha_medals/available", .errorHandling = HTTPERROR_HANDLING_CALLBACK},
        [this](yajl_val reply) { takeAvailable(readMedals(reply, "expire_at")); }, std::move(done));
}

void LimitedGashaMedalDataManager::execLimitedGashaMedalExpirationProcess(RZHttpAgent& agent,
                                                                          AsyncCallback done) {
    // Reset before the call, so that the expired list is asked for again whatever becomes of this
    // request.
    m_isExpiredSynced = false;
    callServer(
        agent, {.path = "/limited_gacha_medals/expire", .body = ""},
        [this](yajl_val reply) { takeAvailable(readMedals(reply, "expire_at")); }, std::move(done));
}

void LimitedGashaMedalDataManager::syncUserLimitedGashaMedalExpired(RZHttpAgent& agent,
                                                                    AsyncCallback done) {
    // With the list already loaded, done runs right here, before this method returns.
    if (m_isExpiredSynced) {
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    const auto read = [this](yajl_val reply) {
        m_expired = readMedals(reply, "expired_at");
        // Set only once a reply has been read, so until then each further call asks the server
        // again.
        m_isExpiredSynced = true;
    };
    callServer(
        agent,
        {.path = "/limited_gacha_medals/expired", .errorHandling = HTTPERROR_HANDLING_CALLBACK},
        read, std::move(done));
}

bool LimitedGashaMedalDataManager::hasNearingExpirationLimitedGashaMedal() const {
    constexpr int64_t kDay = 24 * 60 * 60;
    const int64_t now = Login::getServerTime();
    // A batch with 86399 seconds left counts, one with 86400 doesn't. One already past its time
    // counts too, as its difference is negative.
    return std::ranges::any_of(
        m_available, [now](const LimitedGachaMedal& medal) { return medal.expireAt - now < kDay; });
}

bool LimitedGashaMedalDataManager::hasUserMedalNumChangedFromLastSync() const {
    return m_total != UserCurrencies::getLimitedGashaMedalQuantity();
}

LimitedGashaMedalDataManager::Price LimitedGashaMedalDataManager::calcToBeConsumedJewelAndMedalNum(
    int64_t price) {
    // A price of 300 with 120 medals gives 120 medals and 180 jewels; with 500 medals it gives 300
    // and 0. The lower bound keeps a negative count from raising the jewels. The price must not be
    // negative, as std::clamp needs its bounds in order.
    const int64_t medals =
        std::clamp<int64_t>(UserCurrencies::getLimitedGashaMedalQuantity(), 0, price);
    return {price - medals, medals};
}
