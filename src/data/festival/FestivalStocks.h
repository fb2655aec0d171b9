#pragma once

#include <cstdint>
#include <vector>

#include "data/gacha/Drawn.h"
#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// What the player drew at a festival. While it is open he may keep five draws; after it he takes
// their characters.
class FestivalStocks final : private AccountCache {
public:
    struct Stock {
        uint64_t id = 0;
        int points = 0;
        bool isReceived = false;
        std::vector<int> characterIds;
    };

    static FestivalStocks& getInstance();

    // At the start it fails without a word: then there is nothing to tell.
    void sync(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);
    const std::vector<Stock>& getAll() const { return m_stocks; }
    int countWaiting() const;

    void discard(uint64_t id, RZHttpAgent& agent, AsyncCallback done);
    // Stores its characters and adds them to the drawn ones.
    void receive(uint64_t id, RZHttpAgent& agent, std::shared_ptr<Drawn> received,
                 AsyncCallback done);

    // Each is told once after each start.
    bool mustChoose(int64_t now) const;
    bool mustReceive(int64_t now) const;
    void noteToldToChoose() { m_wasToldToChoose = true; }
    void noteToldToReceive() { m_wasToldToReceive = true; }

private:
    void empty() override;

    std::vector<Stock> m_stocks;
    bool m_wasToldToChoose = false;
    bool m_wasToldToReceive = false;
};
