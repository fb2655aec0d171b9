#pragma once

#include "db/models/user/MigrationStateModel.h"

// While the player's data are fetched anew, since they come from another device or were damaged
// here. A start in between goes on with it.
namespace DataMigration {

inline bool isMigrationMode() {
    return MigrationStateModel::getState() != MigrationStateModel::MIGRATION_STATE_NORMAL;
}
// The last start ended before it was through with the emptying.
inline bool isHalfBegun() {
    return MigrationStateModel::getState() == MigrationStateModel::MIGRATION_STATE_MIGRATING;
}
// Empties the player's database; false when that failed.
bool beginMigrationMode();
// Once everything is there.
void endMigrationMode();

}  // namespace DataMigration
