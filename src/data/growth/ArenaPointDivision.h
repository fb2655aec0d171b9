#pragma once

#include <array>
#include <vector>

class CharacterDataDetail;

// How the points that a power-up brings for the arena are divided among a character's three skills
// there.
class ArenaPointDivision {
public:
    enum { ACTIVE, PASSIVE, GRAND_PARTY, SKILLS };

    struct Skill {
        std::vector<int> levels;  // the points from which each holds; none: no such skill
        int points = 0;           // that it has
    };

    ArenaPointDivision(std::array<Skill, SKILLS> skills, int points);
    static ArenaPointDivision of(const CharacterDataDetail& character, int points);

    // Up to the next level, or all that is left.
    void add(int skill);
    // Back to the start of the level; from there one whole level.
    void take(int skill);
    // Evenly between the first two; the third gets what they can't take.
    void divide();
    void reset() { m_given = {}; }

    // Nothing is left, or no skill can take more.
    bool canDecide() const;
    const std::array<int, SKILLS>& getDivided() const { return m_given; }
    int getLeft() const;

    const Skill& getSkill(int skill) const { return m_skills[skill]; }
    int getPoints(int skill) const { return m_skills[skill].points + m_given[skill]; }
    // From 1 on; 0 below the first one.
    int getLevel(int skill, int points) const;
    int getLevel(int skill) const { return getLevel(skill, getPoints(skill)); }
    // How many it can still take.
    int getRoom(int skill) const;

private:
    const std::array<Skill, SKILLS> m_skills;
    const int m_points;
    std::array<int, SKILLS> m_given{};
};
