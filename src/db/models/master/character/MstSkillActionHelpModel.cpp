/*
 * Finds a help page either for a skill, by the page's dispSkillIds, or by the page's own id, where
 * an unknown id gives nothing.
 */
#include "db/models/master/character/MstSkillActionHelpModel.h"

#include "db/models/master/character/HelpPages.h"

using Model = MstSkillActionHelpModel;

std::optional<Model> Model::createSkillActionHelp(int skillId) {
    return findHelpPage<Model>(&Model::dispSkillIds, skillId);
}

std::optional<Model> Model::createSkillActionHelpFromCharacterId(int helpId) {
    const Model* const page = masterRow<Model>(helpId);
    return page ? std::optional(*page) : std::nullopt;
}
