#pragma once

#include <optional>

#include "data/gacha/Drawn.h"
#include "data/gacha/OfferedGasha.h"
#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// The festival's gacha, and where the player stands in it. What he draws isn't his yet: each draw
// is a stock at the server.
class FestivalGacha final : private AccountCache {
public:
    static constexpr int MOST_STOCKS = 5;

    static FestivalGacha& getInstance();
    // Whether a festival runs, which is the server's clock to tell.
    static bool isOpen();

    void sync(RZHttpAgent& agent, AsyncCallback done);
    // None before sync(), after the festival, or without its rows.
    std::optional<OfferedGasha> getOffer(int64_t now) const;
    // False when the reply of a draw tells of none.
    bool takeDraw(const JsonTree& reply, Drawn& drawn);

    int getStockCount() const { return m_stockCount; }
    void noteStocks(int count) { m_stockCount = count; }
    // The player has to choose which ones he keeps, before anything else.
    bool hasTooManyStocks() const { return m_stockCount > MOST_STOCKS; }
    int getPoints() const { return m_points; }
    int getRank() const { return m_rank; }  // below 0 without one

    // By the kind of the season's stones.
    static const char* getStoneIcon(const std::string& stoneType);

private:
    void empty() override;
    void takeCounters(yajl_val reply);

    int64_t m_gachaId = 0;
    int m_draws = 0;
    int m_drawsAsContinuous = 0;
    int m_stones = 0;
    std::string m_stoneType;
    int m_stockCount = 0;
    int m_points = 0;
    int m_rank = -1;
};
