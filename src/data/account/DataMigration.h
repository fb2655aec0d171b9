#pragma once

#include <string>

#include "db/models/user/MigrationStateModel.h"

// While the player's data are fetched anew, since they come from another device or were damaged
// here. A start in between goes on with it.
namespace DataMigration {

inline bool isMigrationMode() {
    return MigrationStateModel::getState() != MigrationStateModel::MIGRATION_STATE_NORMAL;
}
// Somebody else plays here from now on, but the data of the player before still lie here.
inline bool isNoted() {
    return MigrationStateModel::getState() == MigrationStateModel::MIGRATION_STATE_MIGRATING;
}
// Whether the player of that code plays on this phone already: a move would only empty it of what
// lies nowhere else. One whose answer was lost may be repeated.
bool isAlreadyHere(const std::string& code);
// As soon as the server has moved the account, so that whatever happens, the next start goes on
// from here. False when it can't be stored.
bool note();
// Empties whatever belongs to the player; false when that failed, and then nobody may log in.
bool beginMigrationMode();
// Once everything is there.
void endMigrationMode();

}  // namespace DataMigration
