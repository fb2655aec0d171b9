#pragma once

#include <utility>

#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// Jewels can also be bought in the game's web store. Asks whether something bought there still
// waits for the player's confirmation.
class WebStorePurchaseManager final : private AccountCache {
public:
    static WebStorePurchaseManager& getInstance();

    // "done" may get that there are important news.
    void checkWebStorePurchaseUnconfirmed(RZHttpAgent& agent, AsyncCallback done);
    // As of the last answer; whoever asks tells the player.
    bool takeUnconfirmed() { return std::exchange(m_isUnconfirmedExists, false); }

private:
    void empty() override { m_isUnconfirmedExists = false; }

    bool m_isUnconfirmedExists = false;
};
