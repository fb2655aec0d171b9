#pragma once

#include <string>

#include "db/models/StoredValue.h"

// Small texts and times that screens keep on the device under keys they make up; a fixed key is a
// StoredValue.
namespace UtilityForKVS {

void setValueToKVS(const std::string& key, const std::string& value, Store store = Store::Main);
// False, with the value unchanged, when the store can't be read. A missing key reads as empty.
bool getValueFromKVS(const std::string& key, std::string& value, Store store = Store::Main);
bool isKeyExistInKVS(const std::string& key, Store store = Store::Main);

// ---- what is shown once a day: the time is stored when it has been shown ----
void setTimeToKVS(const std::string& key, int64_t now, Store store = Store::Main);
// Also true when nothing was stored.
bool checkIsDayChangedValueFromKVS(const std::string& key, int64_t now, Store store = Store::Main);

}  // namespace UtilityForKVS
