#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <map>

#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// The coins that draws give, by their kind (MstPrizeExchangeModel::GASHA_COIN_TYPE), and what the
// exchange for them offers.
class UserGashaCoinManager final : private AccountCache {
public:
    static UserGashaCoinManager& getInstance();

    // Without a reply the player seems to have none.
    void syncUserGashaCoinData(RZHttpAgent& agent, AsyncCallback done);
    void updateGashaCoins(yajl_val reply);

    int getGashaCoinQuantity(int type) const;
    void setGashaCoin(int type, int64_t quantity);
    void addGashaCoin(int type, int amount);

    // Whether there is something new since the player last looked.
    bool isExchangeListUpdate() const;
    void updateLastExchangeListOpenTime() const;

private:
    void empty() override;

    std::map<int, int> m_coins;
    int64_t m_serverTime = 0;
};
