/*
 * Reads the JSON text of a map cell's effects into a plain struct, with numbers narrowed to int
 * and potential skills reduced to whether the cell gives them.
 */
#include "data/character/LimitBreakMapCellAcquirement.h"

#include "framework/json/ServerObject.h"

LimitBreakMapCellAcquirement LimitBreakMapCellAcquirement::read(const std::string& effectsJson) {
    const JsonTree tree(effectsJson);
    const ServerObject json(tree);
    const auto number = [&json](const char* name) { return static_cast<int>(json.integer(name)); };
    // Keys that a cell doesn't mention stay without effect. For potential skills a level above 0
    // is enough: level 3 and level 1 both give true, and the level itself is dropped. The order
    // within the arrays is that of the numbers in the keys.
    return {
        .plusStamina = number("plus_stamina"),
        .plusAttack = number("plus_attack"),
        .plusHealing = number("plus_healing"),
        .plusOptionSkill = number("plus_option_skill"),
        .plusSkillInterval = number("plus_skill_interval"),
        .updateLeaderSkillId = number("update_leader_skill_id"),
        .updateMemberSkillIds = {number("update_member_skill_1_id"),
                                 number("update_member_skill_2_id")},
        .potentialSkills = {number("potential_skill_1_level") > 0,
                            number("potential_skill_2_level") > 0,
                            number("potential_skill_3_level") > 0},
        .extension = json.flag("extension"),
    };
}
