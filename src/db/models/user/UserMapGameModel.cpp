/*
 * Keeps three lists of ids inside text columns of the board state, each as a JSON object with the
 * list under one fixed key. Getters parse the text, setters replace it, and adding reads the list,
 * appends and writes it back. Changes stay in the object until the caller saves it.
 */
#include "db/models/user/UserMapGameModel.h"

#include <algorithm>

#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"

namespace {

using Ids = UserMapGameModel::Ids;

// Stored lists are wrapped into an object.
constexpr const char* kKey = "dummy_key";

Ids readList(const std::string& text) {
    const JsonTree tree(text);
    return rizud::alt_json::readIds(ServerObject(tree).member(kKey));
}

// Ids 3 and 5 become {"dummy_key":[3,5]}. readList looks under the same key, so changing the key
// would make lists already stored unreadable.
void writeList(auto& column, const Ids& ids) {
    column = std::string("{\"") + kKey + "\":" + rizud::alt_json::writeIds(ids) + "}";
}

void addToList(auto& column, const Ids& added) {
    Ids ids = readList(column);
    for (const int64_t id : added) {
        // Checked against the growing list, so repeats within the added ids are dropped too: 3, 5
        // plus 5, 7, 7 gives 3, 5, 7. The order of first arrival is kept.
        if (!std::ranges::count(ids, id)) {
            ids.push_back(id);
        }
    }
    writeList(column, ids);
}

}  // namespace

UserMapGameModel UserMapGameModel::getSelf() {
    // No filter is needed, as the table is used for a single state.
    return litesql::select<UserMapGameModel>().firstOrNew();
}

Ids UserMapGameModel::getUsedCharacterIds() const {
    return readList(usedCharacterIdsJson);
}

Ids UserMapGameModel::getKnockoutBossIds() const {
    return readList(knockoutBossIdsJson);
}

Ids UserMapGameModel::getKnockoutBossOnTheWayIds() const {
    return readList(knockoutBossOnTheWayIdsJson);
}

void UserMapGameModel::addUsedCharacterIds(const Ids& ids) {
    addToList(usedCharacterIdsJson, ids);
}

void UserMapGameModel::addKnockoutBossId(int64_t id) {
    addToList(knockoutBossIdsJson, {id});
}

void UserMapGameModel::addKnockoutBossOnTheWayId(int64_t id) {
    addToList(knockoutBossOnTheWayIdsJson, {id});
}

// Unlike adding, setting writes the ids just as they are given, repeats included.
void UserMapGameModel::setUsedCharacterIds(const Ids& ids) {
    writeList(usedCharacterIdsJson, ids);
}

void UserMapGameModel::setKnockoutBossIds(const Ids& ids) {
    writeList(knockoutBossIdsJson, ids);
}

void UserMapGameModel::setKnockoutBossOnTheWayIds(const Ids& ids) {
    writeList(knockoutBossOnTheWayIdsJson, ids);
}
