#pragma once

#include <algorithm>
#include <cstdint>
#include <span>

#include "data/deck/Deck.h"

// How far the hits of a crew pass the limit of damage in a turn. Screens tell what the battle
// counts.

// By how far the levels were raised beyond the usual highest one. The captain counts most,
// supporters least; whoever is below it lowers the others of his kind.
class LevelPoints {
public:
    void addCaptain(int64_t level) { m_captain = kCaptainWeight * (level - kUsualHighest); }
    void addMember(int64_t level) { m_members += level - kUsualHighest; }
    void addSupporter(int64_t level) { m_supporters += level - kUsualHighest; }
    int64_t get() const;

private:
    static constexpr int64_t kUsualHighest = 100;
    static constexpr int64_t kCaptainWeight = 4;

    int64_t m_captain = 0;
    int64_t m_members = 0;
    int64_t m_supporters = 0;
};

// Of the limits, which are rows of MstDamageLimitBreak or copies of them. 0 without a fitting one.
template <class Limits>
double getLevelRate(int64_t points, const Limits& limits) {
    for (const auto& limit : limits) {
        if (points >= limit.levelLimitBreakDeckTotalMin &&
            points <= limit.levelLimitBreakDeckTotalMax) {
            return limit.coefficient;
        }
    }
    return 0;
}

// What a skill gives for the greatest number of members who share one of its codes, which are
// attributes or types.
struct SharedRate {
    double rate = 0;
    int code = 0;
};
template <class Count>
SharedRate getSharedRate(std::span<const int> codes, std::span<const double> rates,
                         const Count& countOf) {
    int greatest = 0;
    int shared = 0;
    for (const int code : codes) {
        const int count = code > 0 ? countOf(code) : 0;
        if (count > greatest) {
            greatest = count;
            shared = code;
        }
    }
    return greatest > 0 && greatest <= std::ssize(rates) ? SharedRate{rates[greatest - 1], shared}
                                                         : SharedRate();
}

struct Penetration {
    double levels = 0;
    SharedRate attribute;
    SharedRate type;

    double total() const { return levels + attribute.rate + type.rate; }
};
// The helper, null for none, counts as one more member.
Penetration getPenetration(const Deck& deck, const CharacterDataDetail* helper = nullptr);
