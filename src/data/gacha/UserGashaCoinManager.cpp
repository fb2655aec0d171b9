/*
 * Keeps coin counts by type and the server time of the last sync. Counts from a reply and from
 * single changes go through setGashaCoin, which limits them. The two methods about the exchange
 * list work with the stored time, so they need a sync first.
 */
#include "data/gacha/UserGashaCoinManager.h"

#include <algorithm>

#include "db/models/master/shop/MstPrizeExchangeModel.h"
#include "db/models/user/UserConditionModel.h"
#include "framework/json/ServerObject.h"

using Exchange = MstPrizeExchangeModel;

namespace {

int64_t lastNews(int64_t now) {
    return Exchange::getLastStart(
        now, {Exchange::STORE_TYPE_GASHA_COIN_RED, Exchange::STORE_TYPE_GASHA_COIN_SILVER});
}

}  // namespace

UserGashaCoinManager& UserGashaCoinManager::getInstance() {
    static UserGashaCoinManager instance;
    return instance;
}

void UserGashaCoinManager::empty() {
    m_coins.clear();
    m_serverTime = 0;
}

void UserGashaCoinManager::syncUserGashaCoinData(RZHttpAgent& agent, AsyncCallback done) {
    // This also sets the time back to 0, which holds until a reply is read.
    empty();
    const auto read = [this](yajl_val reply) {
        updateGashaCoins(reply);
        m_serverTime = ServerObject(reply).time("server_time");
    };
    callServer(agent, {.path = "/prize_exchange/current_gacha_coin"}, read, std::move(done));
}

void UserGashaCoinManager::updateGashaCoins(yajl_val reply) {
    const ServerObject coins(reply);
    setGashaCoin(Exchange::GASHA_COIN_TYPE_RED, coins.integer("current_gacha_coin_red"));
    setGashaCoin(Exchange::GASHA_COIN_TYPE_SILVER, coins.integer("current_gacha_coin_silver"));
}

int UserGashaCoinManager::getGashaCoinQuantity(int type) const {
    const auto found = m_coins.find(type);
    return found == m_coins.end() ? 0 : found->second;
}

void UserGashaCoinManager::setGashaCoin(int type, int64_t quantity) {
    constexpr int64_t kMost = 99'999;
    if (type >= Exchange::GASHA_COIN_TYPE_RED) {
        // Clamped while still 64 bits wide, so the cast can't cut anything off: 120,000 becomes
        // 99,999 and -5 becomes 0.
        m_coins[type] = static_cast<int>(std::clamp<int64_t>(quantity, 0, kMost));
    }
}

void UserGashaCoinManager::addGashaCoin(int type, int amount) {
    // Added in 64 bits, so the sum can't overflow before it is clamped. A negative amount takes
    // coins away, but not below none: 30 and -50 give 0.
    setGashaCoin(type, int64_t{getGashaCoinQuantity(type)} + amount);
}

bool UserGashaCoinManager::isExchangeListUpdate() const {
    return UserConditionModel::wasChangedGashaCoinItem(lastNews(m_serverTime));
}

void UserGashaCoinManager::updateLastExchangeListOpenTime() const {
    // Goes through lastNews just as isExchangeListUpdate does, so what is marked as seen is
    // measured like what is checked.
    UserConditionModel::updateLastShowedGashaCoinItemTime(lastNews(m_serverTime));
}
