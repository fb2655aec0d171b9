#pragma once

#include <cstdint>
#include <vector>

#include "data/news/NoticeEntries.h"
#include "db/models/AccountCache.h"

// Whom the board game's event favours.
class BoardBoosts final : private AccountCache {
public:
    static BoardBoosts& getInstance();

    // Asks the server; an event without any has none.
    void fetch(RZHttpAgent& agent, AsyncCallback done);

    const std::vector<NoticeEntry::Boost>& getBoosts() const { return m_boosts; }
    // The characters whom the event's opening presents.
    const std::vector<int64_t>& getPickedCharacters() const { return m_pickedCharacters; }

private:
    void empty() override;

    std::vector<NoticeEntry::Boost> m_boosts;
    std::vector<int64_t> m_pickedCharacters;
};
