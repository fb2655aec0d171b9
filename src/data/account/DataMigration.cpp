/*
 * Leads the stored migration state through a move of the player's data. note() sets MIGRATING,
 * beginMigrationMode() empties the device and sets EMPTIED, and endMigrationMode() sets NORMAL
 * once the data are back. Database faults in the first two are logged and returned as false.
 */
#include "data/account/DataMigration.h"

#include "data/notification/UtilityForLocalPush.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/Login.h"
#include "db/models/user/PlayerOptions.h"
#include "framework/core/Log.h"
#include "net/stores/LocalDatabases.h"

namespace {

void logFault(const litesql::Except& fault) {
    logMessage(LogLevel::Error, "DataMigration", "%s", fault.what());
}

// How much is downloaded is the device's setting. In the tutorial nobody has chosen it yet.
bool keepsAllData() try {
    return PlayerOptions::keepsAllData() ||
           !UserDataObject::create(UserModel::getSelf()).isTutorialCleared();
} catch (const litesql::Except&) {
    return true;
}

}  // namespace

bool DataMigration::isAlreadyHere(const std::string& code) {
    // During a migration the local code is not consulted, so a move can be repeated.
    return !isMigrationMode() &&
           code == UserDataManager::getInstance().createUserData().getFriendCode();
}

bool DataMigration::note() try {
    MigrationStateModel::setState(MigrationStateModel::MIGRATION_STATE_MIGRATING);
    return true;
} catch (const litesql::Except& fault) {
    logFault(fault);
    return false;
}

bool DataMigration::beginMigrationMode() try {
    // Read before the database is made anew and written back afterwards, so that the choice
    // outlasts the emptying.
    const bool keepsAll = keepsAllData();
    // Comes before anything is removed: if the emptying breaks off, the state already says that a
    // migration is under way.
    if (!note()) {
        return false;
    }
    UtilityForLocalPush::cancelAllLocalPush();
    Login::logout();
    if (!LocalDatabases::reCreateDatabase()) {
        return false;
    }
    TutorialProgress::set(0);
    PlayerOptions::keepsAllData.set(keepsAll);
    // Set last, so it isn't reached when the database couldn't be made anew or a step threw.
    MigrationStateModel::setState(MigrationStateModel::MIGRATION_STATE_EMPTIED);
    return true;
} catch (const litesql::Except& fault) {
    logFault(fault);
    return false;
}

void DataMigration::endMigrationMode() {
    MigrationStateModel::setState(MigrationStateModel::MIGRATION_STATE_NORMAL);
}
