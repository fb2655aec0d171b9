#include "data/character/HomeCharacters.h"

#include "db/models/user/UserModel.h"
#include "framework/json/ServerObject.h"

std::set<uint64_t> getHomeCharacterIds() {
    const JsonTree tree(UserModel::getSelf().userCharactersJson);
    std::set<uint64_t> ids;
    for (const yajl_val place : ServerObject(tree).items("user_characters")) {
        ids.insert(ServerObject(place).id("user_character_id"));
    }
    ids.erase(0);
    return ids;
}
