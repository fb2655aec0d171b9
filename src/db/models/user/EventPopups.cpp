/*
 * Stores for each comeback gacha when its popup was last shown and whether it was turned off. Each
 * gacha has its own two keys, a fixed prefix followed by its id.
 */
#include "db/models/user/EventPopups.h"

static std::string timeKey(int64_t gashaId) {
    return "comeback_gasha_popup_time_key_" + std::to_string(gashaId);
}

static std::string turnedOffKey(int64_t gashaId) {
    return "comeback_gasha_popup_no_display_key_" + std::to_string(gashaId);
}

int64_t EventPopups::getComebackGashaPopupTime(int64_t gashaId) {
    // The temporary key text lives until the whole expression ends, long enough for this read.
    return StoredValue<int64_t>(timeKey(gashaId).c_str(), -1)();
}

void EventPopups::setComebackGashaPopupTime(int64_t gashaId, int64_t time) {
    writeStore(Store::Alternate, {{timeKey(gashaId), toStored(time)}}, Write::Later);
}

bool EventPopups::getComebackGashaPopupNoDisplayFlag(int64_t gashaId) {
    return StoredValue<bool>(turnedOffKey(gashaId).c_str())();
}

void EventPopups::setComebackGashaPopupNoDisplayFlag(int64_t gashaId, bool isTurnedOff) {
    writeStore(Store::Alternate, {{turnedOffKey(gashaId), toStored(isTurnedOff)}}, Write::Later);
}
