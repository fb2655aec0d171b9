/*
 * Moves texts between the two key-value stores and maps, and turns numbers and flags into such
 * texts and back. Both ways of reading share one path, which repairs a corrupted store and tries
 * once more; readStore() reduces its outcome to a bool, readRecord() throws it. Writes and
 * removals open the store in the same way but repair nothing.
 */
#include "db/models/StoredValue.h"

#include <cstdlib>

#include "framework/core/Log.h"
#include "litesql/Errors.h"
#include "net/stores/ObfuscatedKVS.h"

using dal::kvs::ObfuscatedKVS;

static bool isWell(const leveldb::Status& status) {
    if (!status.ok()) {
        logMessage(LogLevel::Error, "StoredValue", "%s", status.ToString().c_str());
    }
    return status.ok();
}

static leveldb::Status open(Store store, ObfuscatedKVS*& opened) {
    return store == Store::Main ? ObfuscatedKVS::getInstance(opened)
                                : ObfuscatedKVS::getAlterInstance(opened);
}

static leveldb::Status read(Store store, std::map<std::string, std::string>& values) {
    ObfuscatedKVS* opened = nullptr;
    leveldb::Status status = open(store, opened);
    status = status.ok() ? opened->read(values) : status;
    // Opening and reading can both report the corruption. After the repair the store is opened
    // anew, and what fails then goes to the caller without another attempt.
    if (status.IsCorruption()) {
        status = ObfuscatedKVS::repair(store == Store::Alternate);
        status = status.ok() ? open(store, opened) : status;
        status = status.ok() ? opened->read(values) : status;
    }
    return status;
}

bool readStore(Store store, std::map<std::string, std::string>& values) {
    return read(store, values).ok();
}

void readRecord(std::map<std::string, std::string>& values) {
    // An I/O error is thrown as Passing, every other failure as Damaged, also a corruption that
    // the repair didn't cure.
    if (const leveldb::Status status = read(Store::Alternate, values); !status.ok()) {
        throw litesql::Except("StoredValue: " + status.ToString(), status.IsIOError()
                                                                       ? litesql::Fault::Passing
                                                                       : litesql::Fault::Damaged);
    }
}

bool writeStore(Store store, const std::map<std::string, std::string>& values, Write write) {
    ObfuscatedKVS* opened = nullptr;
    return open(store, opened).ok() && isWell(opened->write(values, write == Write::Now));
}

void removeFromStore(Store store, const std::set<std::string>& keys) {
    if (ObfuscatedKVS* opened = nullptr; open(store, opened).ok()) {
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
    // strtoll leaves the end at the start when it finds no digits: "" and "abc" give the fallback,
    // while "12abc" gives 12.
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
    // Any number but 0 is true, so "2" is too. The fallback passes through as 0 or 1.
    return fromStored<int64_t>(text, fallback) != 0;
}

template <>
std::string fromStored(const std::string& text, const std::string& fallback) {
    return text.empty() ? fallback : text;
}
