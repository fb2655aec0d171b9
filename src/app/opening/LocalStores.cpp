#include "app/opening/LocalStores.h"

#include "data/start/DataMigration.h"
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

State openPlayerData(bool isFirstStart) {
    const std::optional<std::string> key = DeviceUniqueKey::get();
    if (!key) {
        return State::Unreachable;
    }
    const bool hasAccount = !key->empty();
    switch (LocalDatabases::openDatabase()) {
    case Opening::Open:
        if (DataMigration::isHalfBegun()) {
            return created(DataMigration::beginMigrationMode());
        }
        // What lies there at a first start belongs to an account that this device has lost; the
        // second one still finds it when the first was killed.
        return isFirstStart || (!hasAccount && UserModel::getSelf().userId > 0)
                   ? created(LocalDatabases::reCreateDatabase())
                   : State::Ready;
    case Opening::Missing:
        return hasAccount ? State::PlayerDataBroken : created(LocalDatabases::createDatabase());
    case Opening::Damaged:
        return hasAccount ? State::PlayerDataBroken : created(LocalDatabases::reCreateDatabase());
    default: return State::Unreachable;
    }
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
