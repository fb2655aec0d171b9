#include "db/models/user/UserCharacterDictionaryModel.h"

#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"

void UserCharacterDictionaryModel::insertFromJson(yajl_val entry) {
    const ServerObject json(entry);
    UserCharacterDictionary model;
    model.characterId = json.integer("character_id", -1);
    model.insertTimestamp = json.time("created_at");
    model.update();
}

bool UserCharacterDictionaryModel::IsExistsByCharacterId(int64_t characterId) {
    return litesql::select<UserCharacterDictionary>(CharacterId == characterId).isExist();
}
