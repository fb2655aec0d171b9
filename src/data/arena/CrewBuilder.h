#pragma once

#include <array>
#include <memory>
#include <set>
#include <vector>

#include "data/character/CharacterDataLite.h"

// Somebody who can stand in a crew of the arena, in one of his forms.
struct CrewCandidate {
    std::shared_ptr<const CharacterDataLite> character;
    int form = -1;
    int cost = 0;
    int power = 0;
    // How players get the whole character, as the master data number it.
    int route = 0;
    int logbookNumber = 0;
};

// For whom a crew is made. Without attributes and types everybody fits.
struct CrewWish {
    std::vector<int> attributes;
    std::vector<int> types;
    // Characters with one of these skills help the others.
    std::set<int64_t> passiveSkills;

    bool isFor(const CharacterDataLite& character) const;
    bool isForAll() const { return attributes.empty() && types.empty(); }
};

// Makes up crews of the arena, which never cost too much and have nobody twice.
class CrewBuilder {
public:
    using Member = const CrewCandidate*;
    using Crew = std::vector<Member>;

    explicit CrewBuilder(std::vector<CrewCandidate> candidates);

    // The strongest that fit in.
    Crew plain() const;
    // First the characters who help those whom the crew is for.
    Crew powerful(const CrewWish& wish) const;
    // Those who help, ordered by how players get them; the plain crew when there are none.
    Crew recommended(const CrewWish& wish) const;
    // Only the character that the player has had for the longest time.
    Crew least() const;
    // Three crews, each with its wish. The leader stands first in the first one.
    std::array<Crew, 3> party(const CrewCandidate& leader,
                              const std::array<CrewWish, 3>& wishes) const;

private:
    // The strongest first.
    std::vector<CrewCandidate> m_candidates;
};
