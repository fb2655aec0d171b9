#include "db/models/user/UserCharacterDictionaryModel.h"

#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"

void UserCharacterDictionaryModel::insertFromJson(yajl_val entry) {
    const ServerObject json(entry);
    const int64_t id = json.integer("character_id", -1);
    // While a list is downloaded an entry may move on to the next page.
    auto model = litesql::select<UserCharacterDictionary>(CharacterId == id).firstOrNew();
    model.characterId = id;
    model.insertTimestamp = json.time("created_at");
    model.update();
}

bool UserCharacterDictionaryModel::IsExistsByCharacterId(int64_t characterId) {
    return litesql::select<UserCharacterDictionary>(CharacterId == characterId).isExist();
}
