/*
 * Records which scenarios the player has read, a row for each reading that is stored. Entries from
 * the server are added unchecked, while readScenario() looks first and adds only what isn't there.
 */
#include "db/models/user/UserScenarioModel.h"

#include <set>

#include "db/models/PhoneNote.h"
#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"

void UserScenarioModel::insertFromJson(yajl_val entry) {
    const ServerObject json(entry);
    UserScenario model;
    model.mstScenarioUniqueId = json.integer("scenario_id", -1);
    model.insertdatetime = json.time("created_at");
    model.update();
}

void UserScenarioModel::readScenario(int64_t scenarioId) {
    if (!isReadScenario(scenarioId)) {
        UserScenario model;
        model.mstScenarioUniqueId = scenarioId;
        keepNote([&model] { model.update(); });
    }
}

bool UserScenarioModel::isReadScenario(int64_t scenarioId) {
    return litesql::select<UserScenario>(MstScenarioUniqueId == scenarioId).isExist();
}

// Rows may name a scenario twice, so the set filters repeats while the vector keeps the order in
// which the query gave the rows.
std::vector<int64_t> UserScenarioModel::getAllReadScenarioId() {
    std::set<int64_t> known;
    std::vector<int64_t> ids;
    for (const UserScenario& read : litesql::select<UserScenario>().all()) {
        if (known.insert(read.mstScenarioUniqueId).second) {
            ids.push_back(read.mstScenarioUniqueId);
        }
    }
    return ids;
}
