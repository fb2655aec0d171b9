/*
 * Looks up the texts of a potential skill at a level; the three getters differ just in the column
 * they hand to textOf.
 */
#include "db/models/master/character/MstPotentialSkillEffectModel.h"

#include "db/models/MasterTable.h"

using Model = MstPotentialSkillEffectModel;

// The parameter text is a pointer to a member, which row.*text reads. A skill without a row for
// the level falls through to the empty text.
static std::string textOf(int skillId, int level, auto text) {
    static MasterTable<Model, &Model::skillId> table;
    for (const Model& row : table.of(skillId)) {
        if (row.level == level) {
            return row.*text;
        }
    }
    return "";
}

std::string Model::getDescription(int skillId, int level) {
    return textOf(skillId, level, &Model::description);
}

std::string Model::getLastTapSkillEffectDescription(int skillId, int level) {
    return textOf(skillId, level, &Model::effectDescription);
}

std::string Model::getLastTapSkillConditionDescription(int skillId, int level) {
    return textOf(skillId, level, &Model::conditionDescription);
}
