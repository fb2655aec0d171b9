/*
 * Loads and saves option settings in the key-value store. A switch that is not there yet is looked
 * up in the older database table and then copied over, so that later loads find it in the store.
 */
#include "db/models/user/UserConfigModel.h"

#include "db/models/StoredValue.h"
#include "db/user/UserConfig.h"
#include "litesql/DataSource.h"

using korveldb::UserConfig;

bool UserConfigModel::loadSetting(const char* key, const char* oldKey, bool fallback) {
    // The empty text stands for "not found"; it is still there after the read when the store has
    // nothing for the key.
    std::map<std::string, std::string> values{{key, {}}};
    const bool isRead = readStore(Store::Main, values);
    if (!values[key].empty()) {
        return fromStored<bool>(values[key]);
    }
    // Without an old key the database is not asked at all, and the fallback counts.
    const auto old = oldKey ? litesql::select<UserConfig>(UserConfig::ConfigKey == oldKey).first()
                            : std::nullopt;
    const bool value = old ? fromStored<bool>(old->configValue, fallback) : fallback;
    // A store that can't be read may still hold what the player chose.
    if (isRead) {
        // The fallback is written too. With no stored value, no old row and a fallback of true,
        // true is kept from now on, even if a later caller passes false.
        writeSetting(key, value);
    }
    return value;
}

void UserConfigModel::writeSetting(const char* key, bool value) {
    writeStore(Store::Main, {{key, toStored(value)}}, Write::Later);
}

int UserConfigModel::loadSettingValue(const char* key, int fallback) {
    return StoredValue<int>(key, fallback)();
}

void UserConfigModel::writeSettingValue(const char* key, int value) {
    writeStore(Store::Alternate, {{key, toStored(value)}}, Write::Later);
}
