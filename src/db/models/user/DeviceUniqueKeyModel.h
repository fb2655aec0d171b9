#pragma once

#include <string>

#include "db/device/DeviceUniqueKey.h"

// The key under which the game server knows this installation.
class DeviceUniqueKeyModel : public devicedb::DeviceUniqueKey {
public:
    using DeviceUniqueKey::DeviceUniqueKey;

    static void regist(const std::string& key) {
        DeviceUniqueKeyModel model;
        model.body = key;
        model.update();
    }
};
