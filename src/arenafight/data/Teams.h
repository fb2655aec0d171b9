#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

namespace arenafight {

// The player's team stands on the left.
enum class Team : uint8_t { Own, Other };

constexpr Team opponentOf(Team team) {
    return team == Team::Own ? Team::Other : Team::Own;
}
constexpr Team kTeams[]{Team::Own, Team::Other};

template <class T>
struct PerTeam {
    T own{};
    T other{};

    T& operator[](Team team) { return team == Team::Own ? own : other; }
    const T& operator[](Team team) const { return team == Team::Own ? own : other; }
    bool operator==(const PerTeam&) const = default;
};

// Fighters are named by numbers, so that a fight can be copied: 1 to 8 the player's, 9 to 16 the
// others, then both captains.
using FighterId = int;
constexpr FighterId NOBODY = 0;
constexpr int TEAM_SIZE = 8;
constexpr PerTeam<FighterId> CAPTAINS{17, 18};
constexpr int FIGHTER_IDS = 19;

// Some fighters, each once, in an order that counts.
class FighterList {
public:
    void push_back(FighterId id) {
        if (m_size < m_ids.size()) {
            m_ids[m_size++] = static_cast<uint8_t>(id);
        }
    }
    void push_front(FighterId id) {
        push_back(id);
        std::rotate(m_ids.begin(), m_ids.begin() + m_size - 1, m_ids.begin() + m_size);
    }
    // The last one takes the free place.
    void removeAt(size_t index) { m_ids[index] = m_ids[--m_size]; }
    // All others keep their order.
    void erase(FighterId id) {
        m_size = static_cast<uint8_t>(std::remove(m_ids.begin(), m_ids.begin() + m_size, id) -
                                      m_ids.begin());
    }
    template <class Test>
    void keep(Test&& test) {
        uint8_t kept = 0;
        for (uint8_t i = 0; i < m_size; ++i) {
            if (test(FighterId{m_ids[i]})) {
                m_ids[kept++] = m_ids[i];
            }
        }
        m_size = kept;
    }
    void clear() { m_size = 0; }

    bool contains(FighterId id) const { return std::find(begin(), end(), id) != end(); }
    size_t size() const { return m_size; }
    bool empty() const { return m_size == 0; }
    FighterId operator[](size_t index) const { return m_ids[index]; }
    const uint8_t* begin() const { return m_ids.data(); }
    const uint8_t* end() const { return m_ids.data() + m_size; }
    bool operator==(const FighterList& other) const {
        return std::equal(begin(), end(), other.begin(), other.end());
    }

private:
    std::array<uint8_t, FIGHTER_IDS> m_ids{};
    uint8_t m_size = 0;
};

}  // namespace arenafight
