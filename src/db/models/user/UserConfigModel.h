#pragma once

// The player's option settings, each under its key ("user_config_bgm").
class UserConfigModel {
public:
    static bool loadSetting(const char* key, bool fallback) {
        return loadSetting(key, nullptr, fallback);
    }
    // The old key is the one under which earlier versions kept the setting in the database.
    static bool loadSetting(const char* key, const char* oldKey, bool fallback);
    static void writeSetting(const char* key, bool value);

    // Volumes, in steps of a tenth.
    static int loadSettingValue(const char* key, int fallback);
    static void writeSettingValue(const char* key, int value);
};
