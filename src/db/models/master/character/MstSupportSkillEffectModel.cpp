/*
 * Finds a support skill's description by going through the rows of the skill for the level; an
 * unknown skill or level gives an empty text.
 */
#include "db/models/master/character/MstSupportSkillEffectModel.h"

#include "db/models/MasterTable.h"

std::string MstSupportSkillEffectModel::getDescription(int skillId, int level) {
    static MasterTable<MstSupportSkillEffect, &MstSupportSkillEffect::supportSkillId> table;
    for (const MstSupportSkillEffect& row : table.of(skillId)) {
        if (row.level == level) {
            return row.description;
        }
    }
    return "";
}
