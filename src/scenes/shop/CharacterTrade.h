#pragma once

#include <set>

#include "data/character/CharacterSelection.h"

// Who is to be traded in for points, and what they bring. Certain characters earn more at times.
struct CharacterTrade {
    CharacterTrade();

    bool isRaised(const CharacterDataLite& character) const;
    bool hasRaised() const;
    // As the server counts: the fraction is dropped for each character.
    int64_t getPoints() const;
    int64_t getPointsOfOne(const CharacterDataLite& character) const;
    bool isBonusOver() const;

    CharacterSelection selection{10};
    std::set<int64_t> raised;
    float rate = 1;
    int64_t bonusEnd = -1;
};
