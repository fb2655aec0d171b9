/*
 * Answers which arena passive skills work for an attribute or a character type. The conditions are
 * JSON text in a skill's row, and a skill matches when the id is in the list under the member for
 * that condition. The two searches share one pass over the table and differ in the test that they
 * hand to it.
 */
#include "db/models/master/arena/MstPiratesPassiveSkillModel.h"

#include "db/models/MasterTable.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

using Model = MstPiratesPassiveSkillModel;

static std::vector<int64_t> skillsFor(int id, bool (Model::*isTarget)(int) const) {
    std::vector<int64_t> ids;
    for (const Model& skill : masterTable<Model>().all()) {
        // An id that is already in the list is not added again, so the result has no duplicates
        // and keeps the table's order.
        if ((skill.*isTarget)(id) && !std::ranges::count(ids, skill.serverId.value())) {
            ids.push_back(skill.serverId);
        }
    }
    return ids;
}

std::optional<Model> Model::getModel(int64_t skillId) {
    const Model* const skill = masterRow<Model>(skillId);
    return skill ? std::optional(*skill) : std::nullopt;
}

std::vector<int64_t> Model::getSelectAttribute(int attributeId) {
    return skillsFor(attributeId, &Model::isTargetToAttribute);
}

std::vector<int64_t> Model::getSelectCharacterType(int characterType) {
    return skillsFor(characterType, &Model::isTargetToCharacterType);
}

bool Model::isTargetToAttribute(int attributeId) const {
    return isTarget("trademark", attributeId);
}

bool Model::isTargetToCharacterType(int characterType) const {
    return isTarget("character_type", characterType);
}

bool Model::isTarget(const char* condition, int id) const {
    // The text is parsed anew at each call, so a search parses it once for each row of the table.
    const JsonTree tree(deckCharacterConditionsJson);
    return std::ranges::count(rizud::alt_json::readIds(ServerObject(tree).member(condition)), id);
}
