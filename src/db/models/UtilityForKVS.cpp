/*
 * Keeps texts by key through readStore() and writeStore(), and times as decimal texts on top of
 * them.
 */
#include "db/models/UtilityForKVS.h"

#include "framework/core/TextTools.h"
#include "framework/core/UtilityForDateTime.h"

namespace UtilityForKVS {

namespace {

int64_t getTime(const std::string& key, Store store) {
    std::string text;
    // The -1 stands for a store that can't be read; a missing key reaches the conversion as an
    // empty text.
    return getValueFromKVS(key, text, store) ? UtilityForKorvel::stringToBigint(text) : -1;
}

}  // namespace

void setValueToKVS(const std::string& key, const std::string& value, Store store) {
    // Later means that a value set just before the device stops can be lost.
    writeStore(store, {{key, value}}, Write::Later);
}

bool getValueFromKVS(const std::string& key, std::string& value, Store store) {
    std::map<std::string, std::string> values{{key, {}}};
    if (!readStore(store, values)) {
        return false;
    }
    value = values[key];
    return true;
}

bool isKeyExistInKVS(const std::string& key, Store store) {
    std::string value;
    // A key stored with an empty text counts as missing, since both read alike.
    return getValueFromKVS(key, value, store) && !value.empty();
}

void setTimeToKVS(const std::string& key, int64_t now, Store store) {
    setValueToKVS(key, std::to_string(now), store);
}

bool checkIsDayChangedValueFromKVS(const std::string& key, int64_t now, Store store) {
    return UtilityForDateTime::isDayChanged(getTime(key, store), now);
}

}  // namespace UtilityForKVS
