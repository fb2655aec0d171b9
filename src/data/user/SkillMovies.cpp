/*
 * Keeps two separate lists of skill ids in memory, each with its stored copy in
 * UserConditionModel. Questions are answered from memory alone, so a list must be loaded before it
 * is asked. Adding and clearing change the memory first and then write the whole list.
 */
#include "data/user/SkillMovies.h"

#include <algorithm>

#include "db/models/user/UserConditionModel.h"

// Searches from front to back, and an empty list contains nothing.
static bool contains(const std::vector<int>& ids, int id) {
    return std::find(ids.begin(), ids.end(), id) != ids.end();
}

void SkillMovies::loadDisableMovieSkillId() {
    m_skillIds = UserConditionModel::getDisableMovieSkillIds();
}

void SkillMovies::clearDisableMovieSkillId() {
    // Emptied first, because the next line stores the list as it then is.
    m_skillIds.clear();
    UserConditionModel::updateDisableMovieSkillIds(m_skillIds);
}

bool SkillMovies::isDisableMovieSkillId(int skillId) const {
    return contains(m_skillIds, skillId);
}

void SkillMovies::addDisableMovieSkillId(int skillId) {
    // An id that is there already causes neither a duplicate nor a write.
    if (!isDisableMovieSkillId(skillId)) {
        m_skillIds.push_back(skillId);
        UserConditionModel::updateDisableMovieSkillIds(m_skillIds);
    }
}

void SkillMovies::loadDisableMovieActionSkillSkillId() {
    m_actionSkillIds = UserConditionModel::getDisableMovieActionSkillMovieIds();
}

void SkillMovies::clearDisableMovieActionSkillSkillId() {
    m_actionSkillIds.clear();
    UserConditionModel::updateDisableMovieActionSkillMovieIds(m_actionSkillIds);
}

bool SkillMovies::isDisableMovieActionSkillSkillId(int skillId) const {
    return contains(m_actionSkillIds, skillId);
}

void SkillMovies::addDisableMovieActionSkillSkillId(int skillId) {
    if (!isDisableMovieActionSkillSkillId(skillId)) {
        m_actionSkillIds.push_back(skillId);
        UserConditionModel::updateDisableMovieActionSkillMovieIds(m_actionSkillIds);
    }
}

// Unlike the two clear methods it leaves the stored lists alone, so that loading brings them back.
void SkillMovies::forget() {
    m_skillIds.clear();
    m_actionSkillIds.clear();
}
