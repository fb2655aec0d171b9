/*
 * Declares one stored switch, off by default, and an updater made from it so that both share one
 * key.
 */
#pragma once

#include "db/models/StoredValue.h"

// Whether screens are read aloud.
class UserTextToSpeechSettingModel {
public:
    static constexpr StoredValue<bool> loadSetting{"v1420_global_cvaa_setting", false, Store::Main,
                                                   Write::Later};
    static constexpr StoredUpdate<bool> writeSetting{loadSetting};
};
