#pragma once

#include <cstdint>

#include "db/models/AccountCache.h"

// How much the player has of something that only an event gives, as the server told last.
class HeldTickets final : private AccountCache {
public:
    // Spent in the exchanges and on the mining island.
    static HeldTickets& arenaTickets();
    // Spent in the exchange of the raids, and what raises the level of their enemies.
    static HeldTickets& raidProofs();
    static HeldTickets& raidLevelUps();
    static HeldTickets& trailTickets();

    int64_t count() const { return m_count; }
    int64_t getRoom() const { return m_most - m_count; }
    void set(int64_t count);
    void add(int64_t amount) { set(m_count + amount); }

private:
    explicit HeldTickets(int64_t most) : m_most(most) {}
    void empty() override { m_count = 0; }

    const int64_t m_most;
    int64_t m_count = 0;
};
