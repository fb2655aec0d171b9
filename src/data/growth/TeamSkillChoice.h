#pragma once

#include <span>
#include <vector>

#include "data/character/CharacterDataLite.h"

// After a power-up the player chooses which team skills a character keeps: his own, and those on
// offer, whose levels add up.
class TeamSkillChoice {
public:
    static constexpr int HIGHEST = 5;

    TeamSkillChoice(const CharacterDataLite& base, const CharacterDataLite* finalForm,
                    std::span<const TeamSkill> offered);

    // The skills to choose from, with their new levels, sorted by their ids.
    const std::vector<TeamSkill>& getAll() const { return m_all; }
    // In the order of the slots.
    const std::vector<TeamSkill>& getChosen() const { return m_chosen; }
    size_t getSlotCount() const { return m_slots; }
    bool isChosen(int skillId) const;
    // The skills that would be lost though a slot is still free.
    std::vector<int> getLost() const;

    // Takes a skill out, or adds it as the last one while there is room. False when nothing
    // changes.
    bool tap(int skillId);

private:
    size_t m_slots = 0;
    std::vector<TeamSkill> m_all;
    std::vector<TeamSkill> m_chosen;
};
