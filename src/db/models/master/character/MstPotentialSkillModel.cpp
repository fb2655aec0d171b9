/*
 * Reads potential skills from one static table keyed by uniqueId. Single values come through a
 * pointer that is null for an unknown skill, hence the fallback of -1.
 */
#include "db/models/master/character/MstPotentialSkillModel.h"

#include "db/models/MasterTable.h"
#include "framework/core/TextFormat.h"

using Model = MstPotentialSkillModel;

static auto& table() {
    static MasterTable<Model, &Model::uniqueId> table;
    return table;
}

int Model::getPotentialSkillGroupId(int skillId) {
    const Model* const skill = table().first(skillId);
    return skill ? skill->groupId.value() : -1;
}

int Model::getPotentialSkillMaxLevel(int skillId) {
    const Model* const skill = table().first(skillId);
    return skill ? skill->maxLevel.value() : -1;
}

std::string Model::getPotentialSkillIconFileName(int skillId) {
    // The group picks the icon, padded to three digits: group 25 gives
    // potentialskill_icon_s_025.png.
    return formatText("potentialskill_icon_s_%03d.png", getPotentialSkillGroupId(skillId));
}

std::vector<Model> Model::getAllModels() {
    const std::span<const Model> all = table().all();
    return {all.begin(), all.end()};
}
