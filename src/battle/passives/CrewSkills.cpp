/*
 * Adds up the option skills of an ally deck's members by type and turns each sum into one effect
 * for the whole battle. setUpCrewSkills() writes these effects to battle.evaluators.crew, and the
 * questions and the damage cut read only that table, so it has to run before them.
 */
#include "battle/passives/CrewSkills.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/Numbers.h"

namespace Quest {

TeamSkills crewSkillsOf(const Deck& deck) {
    TeamSkills skills;
    for (const CharacterRecord& member : deck.members) {
        const auto& ids = member.alliesSkill.optionSkillIds;
        const auto& values = member.alliesSkill.optionSkillPlusValues;
        // Ids and values are paired by index; what one list has beyond the other is ignored.
        for (size_t i = 0; i < std::min(ids.size(), values.size()); ++i) {
            // A sum below 0 counts as 0 first: if a type stood at -1, a value of 3 would make 3,
            // not 2.
            skills.setSkillPlus(ids[i], std::max(0, skills.getSkillPlus(ids[i])) + values[i]);
        }
    }
    return skills;
}

double crewSkill(const Battle& battle, TEAM_SKILL_TYPE type) {
    return battle.evaluators.crew[type];
}

double useCrewSkill(const Battle& battle, TEAM_SKILL_TYPE type, Outcome& outcome) {
    noteCrewActed(battle, type, outcome);
    return crewSkill(battle, type);
}

int64_t afterCrew(const Battle& battle, TEAM_SKILL_TYPE type, int64_t damage, Outcome& outcome) {
    const double percent = useCrewSkill(battle, type, outcome);
    const auto whole = static_cast<double>(damage);
    // At 15 percent, 1000 damage becomes 850. Without the skill the damage skips the way through
    // double and stays exact.
    return percent == 0 ? damage : scaled(1, whole - whole * percent / 100);
}

void noteCrewActed(const Battle& battle, TEAM_SKILL_TYPE type, Outcome& outcome) {
    if (crewSkill(battle, type) != 0) {
        noteActed(&outcome, nullptr, SkillKind::Member);
    }
}

void drawCrewGuts(Battle& battle) {
    const double percent = crewSkill(battle, TEAM_SKILL_GUTS);
    // A crew without this skill uses up no random number.
    battle.field.status.crewGutsHold = percent > 0 && battle.random.below(100) < percent;
}

void setUpCrewSkills(Battle& battle) {
    const TeamSkills skills = crewSkillsOf(battle.quest.allyDeck);
    for (int type = 0; type < TeamSkills::TYPES; ++type) {
        // Few crews have any of these skills, and each asks the master data.
        const auto skill = static_cast<TEAM_SKILL_TYPE>(type);
        battle.evaluators.crew[type] =
            skills.getSkillPlus(skill) <= 0 ? 0 : skills.getEffect(skill);
    }
}

}  // namespace Quest
