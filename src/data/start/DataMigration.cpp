/*
 * Empties the player's database for a migration and notes each stage, so that a later start can
 * tell how far it came.
 */
#include "data/start/DataMigration.h"

#include "data/start/Login.h"
#include "data/tutorial/TutorialProgress.h"
#include "framework/core/Log.h"
#include "net/stores/LocalDatabases.h"

bool DataMigration::beginMigrationMode() try {
    // Set before anything is deleted. Whatever fails from here on leaves this state, which
    // isHalfBegun() reports.
    MigrationStateModel::setState(MigrationStateModel::MIGRATION_STATE_MIGRATING);
    Login::logout();
    if (!LocalDatabases::reCreateDatabase()) {
        return false;
    }
    TutorialProgress::set(0);
    MigrationStateModel::setState(MigrationStateModel::MIGRATION_STATE_EMPTIED);
    return true;
} catch (const litesql::Except& fault) {
    logMessage(LogLevel::Error, "DataMigration", "%s", fault.what());
    return false;
}

void DataMigration::endMigrationMode() {
    MigrationStateModel::setState(MigrationStateModel::MIGRATION_STATE_NORMAL);
}
