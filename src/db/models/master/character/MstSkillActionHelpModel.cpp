#include "db/models/master/character/MstSkillActionHelpModel.h"

#include "db/models/master/home/HelpPages.h"

using Model = MstSkillActionHelpModel;

static MasterTable<Model, int>& pages() {
    static MasterTable<Model, int> table(&Model::serverId, Model::ServerId);
    return table;
}

std::optional<Model> Model::createSkillActionHelp(int skillId) {
    return findHelpPage<Model>(pages(), &Model::dispSkillIds, skillId);
}

std::optional<Model> Model::createSkillActionHelpFromCharacterId(int characterId) {
    const Model* const page = pages().first(characterId);
    return page ? std::optional(*page) : std::nullopt;
}
