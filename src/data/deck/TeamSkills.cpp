/*
 * Adds up the points of a crew's members by skill type and finds the level and effect that each
 * sum reaches. add() feeds m_plus through setSkillPlus(), and getLevel() picks the level for a sum
 * from the master rows. Levels, effects and the turns left of a bind are worked out again on each
 * call, so nothing needs refreshing after a change of points.
 */
#include "data/deck/TeamSkills.h"

#include "db/master/MstTeamSkill.h"
#include "db/models/MasterTable.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"

using TeamSkillRow = masterdb9::MstTeamSkill;

static double readEffect(const TeamSkillRow& row) {
    // This rests on the order of the enum: types 2 to 6 read "value", all others "coefficient".
    const bool isWhole = row.optionSkillId >= TEAM_SKILL_SHORTER_TURNS &&
                         row.optionSkillId <= TEAM_SKILL_MORE_HEALING;
    const JsonTree tree(row.effectsJson);
    const yajl_val value = ServerObject(tree).member(isWhole ? "value" : "coefficient");
    return YAJL_IS_NUMBER(value) ? YAJL_GET_DOUBLE(value) : 0;
}

static int afterResist(int turns, double resistance) {
    // The fraction is dropped, so a resistance of 2.9 turns 5 turns into 3. A negative resistance
    // counts as 0, and the result stops at 0.
    return std::max(turns - std::max(static_cast<int>(resistance), 0), 0);
}

std::vector<TeamSkills::Level> TeamSkills::getLevels(int type) {
    static MasterTable<TeamSkillRow, &TeamSkillRow::optionSkillId> table;
    std::vector<Level> levels;
    for (const TeamSkillRow& row : table.of(type)) {
        levels.push_back({row.level, row.requiredPlus, row.description, readEffect(row)});
    }
    std::ranges::stable_sort(levels, {}, &Level::requiredPlus);
    return levels;
}

std::optional<TeamSkills::Level> TeamSkills::getLevel(int type, int plus) {
    std::optional<Level> reached;
    for (Level& level : getLevels(type)) {
        // A level that requires 0 points is never reached, so neither 0 points nor the -1 of an
        // unknown type gives one.
        if (level.requiredPlus > 0 && level.requiredPlus <= plus &&
            (!reached || level.requiredPlus > reached->requiredPlus)) {
            reached = std::move(level);
        }
    }
    return reached;
}

void TeamSkills::add(const CharacterDataLite& member) {
    for (const TeamSkill& skill : member.getActiveOptionSkills()) {
        if (isType(skill.id)) {
            // The check above has to come first, because m_plus is indexed here before
            // setSkillPlus() does its own check.
            setSkillPlus(skill.id, m_plus[skill.id] + skill.plus);
        }
    }
}

void TeamSkills::setSkillPlus(int type, int plus) {
    if (isType(type)) {
        m_plus[type] = std::max(plus, 0);
    }
}

int TeamSkills::getSkillPlus(int type) const {
    return isType(type) ? m_plus[type] : -1;
}

int TeamSkills::getSkillLevel(int type) const {
    const auto level = getLevel(type, getSkillPlus(type));
    return level ? level->level : 0;
}

double TeamSkills::getEffect(int type) const {
    const auto level = getLevel(type, getSkillPlus(type));
    return level ? level->effect : 0;
}

int TeamSkills::getBindTurnAfterResist(int turns) const {
    return afterResist(turns, getEffect(TEAM_SKILL_RESIST_BIND));
}

int TeamSkills::getLSBindTurnAfterResist(int turns) const {
    return afterResist(turns, getEffect(TEAM_SKILL_RESIST_CAPTAIN_BIND));
}
