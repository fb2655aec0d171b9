#include "app/opening/LocalStores.h"

#include "data/account/DataMigration.h"
#include "db/models/user/QuestRecoverModel.h"
#include "db/models/user/RecoverModel.h"
#include "db/models/user/UserModel.h"
#include "framework/core/Log.h"
#include "net/session/DeviceUniqueKey.h"
#include "net/stores/LocalDatabases.h"
#include "net/stores/ObfuscatedKVS.h"

namespace LocalStores {

namespace {

using LocalDatabases::Opening;

bool openSettings() {
    for (const bool isAlternate : {false, true}) {
        const leveldb::Status status = dal::kvs::ObfuscatedKVS::openOrRepair(isAlternate);
        if (!status.ok()) {
            logMessage(LogLevel::Error, "LocalStores", "%s", status.ToString().c_str());
            return false;
        }
    }
    QuestRecoverModel::removeFromOldKVS();
    RecoverModel::removeFromOldKVS();
    return true;
}

State created(bool isCreated) {
    return isCreated ? State::Ready : State::Unreachable;
}

State openDeviceData() {
    switch (LocalDatabases::openDeviceDatabase()) {
    case Opening::Open: return State::Ready;
    case Opening::Missing: return created(LocalDatabases::createDeviceDatabase());
    case Opening::Damaged: return State::DeviceDataBroken;
    default: return State::Unreachable;
    }
}

State openPlayerData(bool isFirstStart) try {
    const std::optional<std::string> key = DeviceUniqueKey::get();
    if (!key) {
        return State::Unreachable;
    }
    const bool hasAccount = !key->empty();
    const Opening opening = LocalDatabases::openDatabase();
    if (opening != Opening::Failed && DataMigration::isNoted()) {
        return created(DataMigration::beginMigrationMode());
    }
    // Without an account, or when one moves here, nothing is lost. The settings may be another's.
    const bool mayBeEmptied = !hasAccount || DataMigration::isMigrationMode();
    switch (opening) {
    case Opening::Open:
        // What lies there at a first start belongs to an account that this device has lost; if that
        // start was killed, the next one still finds it.
        return isFirstStart || (!hasAccount && UserModel::getSelf().userId > 0)
                   ? created(LocalDatabases::reCreateDatabase())
                   : State::Ready;
    case Opening::Missing:
    case Opening::Damaged:
        return mayBeEmptied ? created(LocalDatabases::reCreateDatabase()) : State::PlayerDataBroken;
    default: return State::Unreachable;
    }
} catch (const litesql::Except& fault) {
    logMessage(LogLevel::Error, "LocalStores", "%s", fault.what());
    // Only a device without an account reads the database here, and it has nothing to lose.
    return fault.fault() == litesql::Fault::Passing && !LocalDatabases::isDatabaseLost()
               ? State::Unreachable
               : created(LocalDatabases::reCreateDatabase());
}

}  // namespace

State open() {
    if (!openSettings()) {
        return State::Unreachable;
    }
    const bool isFirstStart = !LocalDatabases::isDeviceDatabaseExist();
    const State state = openDeviceData();
    return state == State::Ready ? openPlayerData(isFirstStart) : state;
}

}  // namespace LocalStores
