/*
 * Takes the ids under "character_ids" out of the row's JSON text, which is parsed again on each
 * call.
 */
#include "db/models/master/event/MstEventCharacterBoostModel.h"

#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

std::vector<int64_t> MstEventCharacterBoostModel::parseCharactersJson() const {
    const JsonTree tree(charactersJson);
    return rizud::alt_json::readIds(ServerObject(tree).member("character_ids"));
}
