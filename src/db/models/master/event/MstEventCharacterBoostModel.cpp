#include "db/models/master/event/MstEventCharacterBoostModel.h"

#include "db/models/ServerObject.h"
#include "framework/json/JsonText.h"
#include "framework/json/Parser.h"

std::vector<int64_t> MstEventCharacterBoostModel::parseCharactersJson() const {
    rizud::alt_json::Parser parser;
    parser.parse(charactersJson->c_str());
    return rizud::alt_json::readIds(ServerObject(parser.root).member("character_ids"));
}
