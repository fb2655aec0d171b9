/*
 * Merges a character's own skills with those on offer into one list of levels, and keeps a second,
 * ordered list of what is picked. The constructor fills both; afterwards tap() changes just the
 * picked list, and getLost() compares the two. Skills without a positive id and plus stay out of
 * both.
 */
#include "data/growth/TeamSkillChoice.h"

#include <map>

TeamSkillChoice::TeamSkillChoice(const CharacterDataLite& base, const CharacterDataLite* finalForm,
                                 std::span<const TeamSkill> offered) {
    const int slots = std::max(base.getMaxOptionSkillCount(),
                               finalForm ? finalForm->getMaxOptionSkillCount() : 0);
    m_slots = static_cast<size_t>(std::max(slots, 0));
    std::map<int, int> levels;
    const auto count = [&levels](const TeamSkill& skill) {
        if (skill.id > 0 && skill.plus > 0) {
            int& level = levels[skill.id];
            // Levels of the same skill add up to HIGHEST at most: 2 and 4 give 5. Capping the
            // addend first keeps the sum from overflowing.
            level = std::min(level + std::min(skill.plus, HIGHEST), HIGHEST);
        }
    };
    std::ranges::for_each(base.optionSkills, count);
    std::ranges::for_each(offered, count);
    for (const auto& [id, level] : levels) {
        m_all.push_back({id, level});
    }
    // His own skills start out chosen, in their order and with the summed levels; a repeated id
    // takes one slot.
    for (const TeamSkill& skill : base.optionSkills) {
        if (levels.contains(skill.id) && !isChosen(skill.id)) {
            m_chosen.push_back({skill.id, levels[skill.id]});
        }
    }
}

bool TeamSkillChoice::isChosen(int skillId) const {
    return std::ranges::count(m_chosen, skillId, &TeamSkill::id) > 0;
}

std::vector<int> TeamSkillChoice::getLost() const {
    std::vector<int> lost;
    for (const TeamSkill& skill : m_all) {
        if (m_chosen.size() < m_slots && !isChosen(skill.id)) {
            lost.push_back(skill.id);
        }
    }
    return lost;
}

bool TeamSkillChoice::tap(int skillId) {
    // The later ones move up, so tapping the first of 3, 8 twice leaves 8, 3.
    if (std::erase_if(m_chosen,
                      [skillId](const TeamSkill& skill) { return skill.id == skillId; })) {
        return true;
    }
    const auto skill = std::ranges::find(m_all, skillId, &TeamSkill::id);
    if (skill == m_all.end() || m_chosen.size() >= m_slots) {
        return false;
    }
    m_chosen.push_back(*skill);
    return true;
}
