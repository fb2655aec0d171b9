/*
 * Copies one character object of the server into the columns of a leader row. It neither sets
 * whose character it is nor saves the row, so the caller assigns the friend id and calls update()
 * afterwards.
 */
#pragma once

#include "db/models/user/OptionSkills.h"
#include "framework/json/ServerObject.h"

// Fills the row of a character that another player shows from the server's character object. Three
// tables have these columns.
template <class Leader>
void fillLeader(Leader& leader, yajl_val character) {
    const ServerObject json(character);
    leader.uniqueId = json.id("id");
    // The basic stats fall back to -1, which keeps a value that the server didn't send apart from
    // a real 0. The limit-break, potential and later columns use the default of integer() instead.
    leader.characterId = json.integer("character_id", -1);
    leader.level = json.integer("level", -1);
    leader.health = json.integer("stamina", -1);
    leader.healthPlus = json.integer("plus_stamina", -1);
    leader.attackDamage = json.integer("attack", -1);
    leader.attackDamagePlus = json.integer("plus_attack", -1);
    leader.restoration = json.integer("healing", -1);
    leader.restorationPlus = json.integer("plus_healing", -1);
    leader.abilityLevel = json.integer("skill_level", -1);
    leader.teamSkillCountLimitBreakPlus = json.integer("limit_break_plus_option_skill");
    leader.limitBreakSequence = json.integer("limit_break_sequence");
    leader.limitBreakAbilityTurnPlus = json.integer("limit_break_plus_skill_interval");
    leader.limitBreakUpdateLeaderSkillId = json.integer("limit_break_update_leader_skill_id");
    leader.limitBreakFirstUpdateMemberSkillId =
        json.integer("limit_break_update_member_skill_1_id");
    leader.limitBreakSecondUpdateMemberSkillId =
        json.integer("limit_break_update_member_skill_2_id");
    leader.firstPotentialSkillLevel = json.integer("potential_skill_1_level");
    leader.secondPotentialSkillLevel = json.integer("potential_skill_2_level");
    leader.thirdPotentialSkillLevel = json.integer("potential_skill_3_level");
    leader.effectPencilStep = json.integer("effect_pencil_step");
    leader.levelLimitBreakCompositionCount = json.integer("level_limit_break_composition_count");
    leader.luckDropCount = json.integer("luck_drop_count");
    leader.insertTimestamp = json.time("created_at");
    leader.updateTimestamp = json.time("updated_at");
    // The skills are parsed from the whole character object and packed into one text, as the row
    // has a single column for them.
    const std::string skills = packOptionSkills(parseOptionSkill(character));
    // The tables spell this column in two ways. The choice is made at compile time, and the branch
    // not taken isn't instantiated, so a Leader needs only one of the two names.
    if constexpr (requires { leader.teamSkills; }) {
        leader.teamSkills = skills;
    } else {
        leader.teamskills = skills;
    }
}
