#include "db/models/master/character/MstLeaderActionHelpModel.h"

#include "db/models/master/home/HelpPages.h"

using Model = MstLeaderActionHelpModel;

static MasterTable<Model, int>& pages() {
    static MasterTable<Model, int> table(&Model::serverId, Model::ServerId);
    return table;
}

std::optional<Model> Model::createLeaderActionHelp(int leaderSkillId) {
    return findHelpPage<Model>(pages(), &Model::dispLeaderSkillIds, leaderSkillId);
}

std::optional<Model> Model::createLeaderActionHelpFromCharacterId(int characterId) {
    const Model* const page = pages().first(characterId);
    return page ? std::optional(*page) : std::nullopt;
}
