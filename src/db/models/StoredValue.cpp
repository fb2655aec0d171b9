#include "db/models/StoredValue.h"

#include <cstdlib>

#include "framework/core/Log.h"
#include "net/stores/ObfuscatedKVS.h"

using dal::kvs::ObfuscatedKVS;

static bool isWell(const leveldb::Status& status) {
    if (!status.ok()) {
        logMessage(LogLevel::Error, "StoredValue", "%s", status.ToString().c_str());
    }
    return status.ok();
}

static ObfuscatedKVS* open(Store store) {
    ObfuscatedKVS* opened = nullptr;
    const auto status = store == Store::Main ? ObfuscatedKVS::getInstance(opened)
                                             : ObfuscatedKVS::getAlterInstance(opened);
    return status.ok() ? opened : nullptr;
}

bool readStore(Store store, std::map<std::string, std::string>& values) {
    ObfuscatedKVS* const opened = open(store);
    return opened && opened->read(values).ok();
}

bool writeStore(Store store, const std::map<std::string, std::string>& values, Write write) {
    ObfuscatedKVS* const opened = open(store);
    return opened && isWell(opened->write(values, write == Write::Now));
}

void removeFromStore(Store store, const std::set<std::string>& keys) {
    if (ObfuscatedKVS* const opened = open(store)) {
        isWell(opened->remove(keys, false));
    }
}

std::string toStored(bool value) {
    return value ? "1" : "0";
}

std::string toStored(int64_t value) {
    return std::to_string(value);
}

template <>
int64_t fromStored(const std::string& text, const int64_t& fallback) {
    char* end = nullptr;
    const int64_t number = std::strtoll(text.c_str(), &end, 10);
    return end == text.c_str() ? fallback : number;
}

template <>
int fromStored(const std::string& text, const int& fallback) {
    return static_cast<int>(fromStored<int64_t>(text, fallback));
}

template <>
bool fromStored(const std::string& text, const bool& fallback) {
    return fromStored<int64_t>(text, fallback) != 0;
}

template <>
std::string fromStored(const std::string& text, const std::string& fallback) {
    return text.empty() ? fallback : text;
}
