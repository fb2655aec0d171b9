/*
 * Divides a fixed number of points among three skills. A skill's levels are the ascending point
 * totals at which they begin, and its points are those it had plus those given here. Level, room
 * and the points left are computed from m_given on demand, so add, take and divide change nothing
 * else.
 */
#include "data/growth/ArenaPointDivision.h"

#include <algorithm>
#include <numeric>
#include <set>

#include "data/character/CharacterDataDetail.h"
#include "db/models/master/arena/MstPiratesActiveSkillEffectModel.h"
#include "db/models/master/arena/MstPiratesActiveSkillModel.h"
#include "db/models/master/arena/MstPiratesGpAbilityEffectModel.h"
#include "db/models/master/arena/MstPiratesGpAbilityModel.h"
#include "db/models/master/arena/MstPiratesPassiveSkillEffectModel.h"
#include "db/models/master/arena/MstPiratesPassiveSkillModel.h"
#include "db/models/master/arena/MstPiratesSkillLevelModel.h"

namespace {

// Only levels that the skill has an effect for count.
template <class Skill, class Effect>
std::vector<int> levelsOf(int64_t id) {
    std::vector<int> levels;
    const auto skill = id > 0 ? Skill::getModel(id) : std::nullopt;
    if (!skill) {
        return levels;
    }
    std::set<int> known;
    for (const Effect& effect : Effect::getModels(id)) {
        known.insert(effect.level);
    }
    for (const auto& row : MstPiratesSkillLevelModel::getModels(skill->piratesSkillLevelPattern)) {
        if (known.contains(row.level)) {
            levels.push_back(row.minRequiredZurovezEraroPoint);
        }
    }
    // The order matters: getRoom takes the last entry for the highest, and add and take use a
    // level as an index.
    std::ranges::sort(levels);
    return levels;
}

}  // namespace

ArenaPointDivision::ArenaPointDivision(std::array<Skill, SKILLS> skills, int points)
    : m_skills(std::move(skills)), m_points(points) {}

ArenaPointDivision ArenaPointDivision::of(const CharacterDataDetail& character, int points) {
    return {{Skill{levelsOf<MstPiratesActiveSkillModel, MstPiratesActiveSkillEffectModel>(
                       character.piratesActiveSkillId),
                   character.zurovezEraroPointForActiveSkill},
             Skill{levelsOf<MstPiratesPassiveSkillModel, MstPiratesPassiveSkillEffectModel>(
                       character.piratesPassiveSkillId),
                   character.zurovezEraroPointForPassiveSkill},
             Skill{levelsOf<MstPiratesGpAbilityModel, MstPiratesGpAbilityEffectModel>(
                       character.piratesGpAbilityId),
                   character.zurovezEraroPointForGpAbility}},
            points};
}

int ArenaPointDivision::getLeft() const {
    return m_points - std::accumulate(m_given.begin(), m_given.end(), 0);
}

int ArenaPointDivision::getLevel(int skill, int points) const {
    // Counts the starts that are reached: with levels at 0, 100 and 300, 150 points make level 2.
    return static_cast<int>(std::ranges::count_if(m_skills[skill].levels,
                                                  [points](int start) { return start <= points; }));
}

int ArenaPointDivision::getRoom(int skill) const {
    const auto& levels = m_skills[skill].levels;
    return levels.empty() ? 0 : std::max(levels.back() - getPoints(skill), 0);
}

void ArenaPointDivision::add(int skill) {
    if (getRoom(skill) > 0) {
        // Levels count from 1, so the current level is the index of the next one's start. Room
        // above 0 means that there is a next one. At 150 points with starts 0, 100 and 300, 150
        // are missing; if just 60 are left, 60 are given.
        const int missing = m_skills[skill].levels[getLevel(skill)] - getPoints(skill);
        m_given[skill] += std::clamp(missing, 0, std::max(getLeft(), 0));
    }
}

void ArenaPointDivision::take(int skill) {
    const auto startOf = [&](int level) {
        return level > 0 ? m_skills[skill].levels[level - 1] : 0;
    };
    if (m_given[skill] > 0) {
        const int level = getLevel(skill);
        const int points = getPoints(skill);
        // Inside a level this goes back to its start, and on the start itself to that of the level
        // before. With starts 0, 100 and 300, 150 points go to 100, and 100 go to 0.
        const int start = startOf(level) < points ? startOf(level) : startOf(level - 1);
        // Only points given here come back: if 30 were given and the step is 50, 30 are taken and
        // the skill keeps what it had before.
        m_given[skill] = std::max(m_given[skill] - (points - start), 0);
    }
}

void ArenaPointDivision::divide() {
    const auto give = [this](int skill, int most) {
        m_given[skill] += std::min(most, getRoom(skill));
    };
    // Fixed before anything is given, so that both skills are offered the same.
    const int half = getLeft() / 2;
    give(ACTIVE, half);
    give(PASSIVE, half);
    // Hands out the odd point and what found no room. Of 101 points, both get 50 and the active
    // skill the last one. If that has room for just 20, the passive skill is offered the remaining
    // 31 before the third.
    for (const int skill : {ACTIVE, PASSIVE, GRAND_PARTY}) {
        give(skill, getLeft());
    }
}

bool ArenaPointDivision::canDecide() const {
    return getLeft() < 1 ||
           (getRoom(ACTIVE) == 0 && getRoom(PASSIVE) == 0 && getRoom(GRAND_PARTY) == 0);
}
