/*
 * Keeps the installation's key in a table of the device database. A litesql error is logged and
 * becomes nothing or false, so callers can tell a failed read from a table without a row, which
 * gives an empty text.
 */
#include "net/session/DeviceUniqueKey.h"

#include "db/device/DeviceDatabase.h"
#include "db/models/user/DeviceUniqueKeyModel.h"
#include "framework/core/LT_UUID.h"
#include "framework/core/Log.h"
#include "litesql/DataSource.h"

std::optional<std::string> DeviceUniqueKey::get() try {
    litesql::openDatabase(devicedb::DeviceDatabase::current.get());
    const auto row = litesql::select<DeviceUniqueKeyModel>().first();
    return row ? std::string(row->body) : std::string();
} catch (const litesql::Except& fault) {
    logMessage(LogLevel::Error, "DeviceUniqueKey", "%s", fault.what());
    return std::nullopt;
}

std::string DeviceUniqueKey::generate() {
    return lussetBase::Data::LT_UUID::create().toGuidString();
}

bool DeviceUniqueKey::store(const std::string& key) try {
    DeviceUniqueKeyModel::regist(key);
    return true;
} catch (const litesql::Except& fault) {
    logMessage(LogLevel::Error, "DeviceUniqueKey", "%s", fault.what());
    return false;
}
