#pragma once

#include <cstdint>
#include <random>

namespace Quest {

// All that the rules of a battle leave to chance. One seed gives one battle, so what is only for
// show must not draw from it.
class BattleRandom {
public:
    explicit BattleRandom(uint32_t seed = std::random_device()()) : m_engine(seed) {}

    // From 0 to the limit, without it.
    int below(int limit) { return limit > 0 ? static_cast<int>(m_engine() % limit) : 0; }
    // Whether something with this chance, from 0 to 1, happens.
    bool happens(double chance) { return m_engine() / 4294967296.0 < chance; }

private:
    std::mt19937 m_engine;
};

}  // namespace Quest
