#pragma once

#include <cstdint>
#include <random>
#include <string>

namespace Quest {

class Dice {
public:
    explicit Dice(uint32_t seed) : m_engine(seed) {}

    int roll(int least, int most) {
        return least + static_cast<int>(m_engine() % static_cast<uint32_t>(most - least + 1));
    }
    bool happens(int percent) { return roll(1, 100) <= percent; }

private:
    std::mt19937 m_engine;
};

// Characters of the made-up resources, six of each.
constexpr int kFirstAlly = 1;
constexpr int kFirstEnemy = 101;

// A quest's answer with made-up parties, whose skills may do anything.
std::string randomQuest(Dice& dice);
// What one of a party can do; members of his record that begin with a comma.
std::string randomPowers(Dice& dice, bool isCaptain);

}  // namespace Quest
