/*
 * Finds a help page either by a leader skill, searching the id lists of the pages, or by the
 * page's own id. Skill ids of 0 or less find none.
 */
#include "db/models/master/character/MstLeaderActionHelpModel.h"

#include "db/models/master/character/HelpPages.h"

using Model = MstLeaderActionHelpModel;

std::optional<Model> Model::createLeaderActionHelp(int leaderSkillId) {
    return findHelpPage<Model>(&Model::dispLeaderSkillIds, leaderSkillId);
}

std::optional<Model> Model::createLeaderActionHelpFromCharacterId(int helpId) {
    const Model* const page = masterRow<Model>(helpId);
    return page ? std::optional(*page) : std::nullopt;
}
