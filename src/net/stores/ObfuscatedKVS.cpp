#include "net/stores/ObfuscatedKVS.h"

#include <leveldb/db.h>
#include <leveldb/write_batch.h>

#include <algorithm>
#include <filesystem>

#include "framework/archive/LussetKey.h"
#include "framework/archive/RB159.h"
#include "framework/core/Directory.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/SafeFile.h"
#include "net/stores/ReplacedFile.h"

namespace dal::kvs {

using leveldb::Status;
using lussetBase::Data::LT159::LussetKey;
namespace RB159 = lussetBase::Data::RB159;

namespace {

// Free space for a new log, and for tables with what the old logs hold. Usually leveldb lets a log
// grow to four times as much.
constexpr size_t kRoomToOpen = 1 << 20;
constexpr size_t kLargestLog = kRoomToOpen / 4;

leveldb::ReadOptions checked() {
    leveldb::ReadOptions options;
    options.verify_checksums = true;
    return options;
}

// Goes on behind a damaged block, and tells of it at the end.
Status readAll(leveldb::DB& database, std::map<std::string, std::string>& pairs) {
    const std::unique_ptr<leveldb::Iterator> entry(database.NewIterator(checked()));
    for (entry->SeekToFirst(); entry->Valid(); entry->Next()) {
        pairs.emplace(entry->key().ToString(), entry->value().ToString());
    }
    return entry->status();
}

bool hasRoomToOpen(const std::string& path) {
    const std::string probe = path + ".room";
    if (!writeFileSafely(probe, std::string(kRoomToOpen, '\0'))) {
        return false;
    }
    lussetBase::IO::Directory::getIMP()->remove(probe);
    return true;
}

// Without its file "CURRENT" leveldb takes a store for a new one, and deletes what lies in it.
bool hasLostItsIndex(const std::string& path) {
    namespace fs = std::filesystem;
    std::error_code ignored;
    return !fs::exists(path + "/CURRENT", ignored) &&
           std::ranges::any_of(fs::directory_iterator(path, ignored), [](const auto& file) {
               const fs::path kind = file.path().extension();
               return kind == ".log" || kind == ".ldb" || kind == ".sst";
           });
}

// What is in a damaged block is lost, and all else stays. Without room leveldb would lose that,
// too, so there has to be some.
Status mend(const std::string& path) {
    leveldb::Options options;
    options.paranoid_checks = true;
    return leveldb::RepairDB(path, options);
}

}  // namespace

ObfuscatedKVS::~ObfuscatedKVS() = default;

ObfuscatedKVS& ObfuscatedKVS::instance(bool alter) {
    static ObfuscatedKVS main;
    static ObfuscatedKVS alternate;
    return alter ? alternate : main;
}

Status ObfuscatedKVS::get(bool alter, ObfuscatedKVS*& store) {
    ObfuscatedKVS& found = instance(alter);
    if (!found.m_database) {
        // A store that a full disk kept from being opened anew goes on with what it remembers.
        const Status status = found.initialize(alter);
        if (!status.ok() && !found.m_held) {
            return status;
        }
    }
    store = &found;
    return Status::OK();
}

Status ObfuscatedKVS::openOrRepair(bool alter) {
    ObfuscatedKVS* store = nullptr;
    Status status = get(alter, store);
    if (status.IsCorruption()) {
        status = repair(alter);
    }
    if (status.IsCorruption()) {
        std::string path;
        storeKVSName(path, alter);
        if (keepReplacedFile(path)) {
            status = get(alter, store);
        }
    }
    return status;
}

void ObfuscatedKVS::storeKVSName(std::string& path, bool alter) {
    const auto* const roots = lussetBase::IO::Directory::getIMP();
    path = (alter ? roots->getCachePath() : roots->getDocumentsPath()) + "/" +
           KorvelCommon::m_kvs_path;
}

Status ObfuscatedKVS::initialize(bool alter) {
    storeKVSName(m_path, alter);
    if (m_path == std::string("/") + KorvelCommon::m_kvs_path) {
        return Status::IOError("The device has no storage.");
    }
    m_cipher = std::make_unique<LussetKey>(KorvelCommon::m_app_secret_data_key);
    return open();
}

Status ObfuscatedKVS::open() {
    if (hasLostItsIndex(m_path)) {
        return Status::Corruption("The store has lost its index.");
    }
    leveldb::Options options;
    options.create_if_missing = true;
    options.paranoid_checks = true;
    options.write_buffer_size = kLargestLog;
    leveldb::DB* database = nullptr;
    const Status status = leveldb::DB::Open(options, m_path, &database);
    m_database.reset(database);
    m_needsReopening = false;
    if (status.ok()) {
        m_held.reset();
    }
    return status;
}

void ObfuscatedKVS::finalize() {
    m_database.reset();
}

// A write that failed, as on a full disk, leaves half a record in leveldb's log, where the next
// opening stops reading; and what fails on its own thread makes it refuse all later writes. A store
// that is opened anew has neither. Without room it stays open, as it can still be read; and if the
// room goes just then, what it held is remembered: who adds to a list must not find an empty one.
Status ObfuscatedKVS::apply(leveldb::WriteBatch& changes, bool sync) {
    if (!m_database) {
        return Status::IOError("The store can't be opened.");
    }
    if (m_needsReopening) {
        if (!hasRoomToOpen(m_path)) {
            return Status::IOError("No room for a new log.");
        }
        std::map<std::string, std::string> held;
        const Status status = readAll(*m_database, held);
        if (!status.ok() && !status.IsCorruption()) {
            return status;  // it can't be remembered, so it stays open
        }
        m_held = std::move(held);
        finalize();
        if (status.IsCorruption()) {
            static_cast<void>(mend(m_path));  // opening it tells whether that was enough
        }
        if (const Status opened = open(); !opened.ok()) {
            return opened;
        }
    }
    leveldb::WriteOptions options;
    options.sync = sync;
    const Status status = m_database->Write(options, &changes);
    m_needsReopening = !status.ok();
    return status;
}

Status ObfuscatedKVS::write(const std::map<std::string, std::string>& pairs, bool sync) {
    if (pairs.empty()) {
        return Status::InvalidArgument("Empty key value map.");
    }
    if (pairs.begin()->first.empty()) {
        return Status::InvalidArgument("Empty key in map.");
    }
    return change({pairs.begin(), pairs.end()}, sync);
}

Status ObfuscatedKVS::change(Changes changes, bool sync) {
    changes.insert(m_unwritten.begin(), m_unwritten.end());  // the newer ones count
    leveldb::WriteBatch batch;
    for (const auto& [key, value] : changes) {
        const auto storedKey = RB159::encode(*m_cipher, key);
        if (!storedKey) {
            return Status::InvalidArgument("Fail to encode key.", key);
        }
        if (!value) {
            batch.Delete(*storedKey);
            continue;
        }
        const auto storedValue = value->empty() ? std::string() : RB159::encode(*m_cipher, *value);
        if (!storedValue) {
            return Status::InvalidArgument("Fail to encode value.", key);
        }
        batch.Put(*storedKey, *storedValue);
    }
    const Status status = apply(batch, sync || !m_unwritten.empty());
    m_unwritten = status.ok() ? Changes() : std::move(changes);
    return status;
}

Status ObfuscatedKVS::read(std::pair<std::string, std::string>& pair) {
    auto& [key, value] = pair;
    if (key.empty()) {
        return Status::InvalidArgument("Empty key.");
    }
    if (const auto unwritten = m_unwritten.find(key); unwritten != m_unwritten.end()) {
        value = unwritten->second.value_or("");
        return unwritten->second ? Status::OK() : Status::NotFound({});
    }
    const auto storedKey = RB159::encode(*m_cipher, key);
    if (!storedKey) {
        return Status::InvalidArgument("Fail to encode key.", key);
    }
    std::string stored;
    if (const Status status = readStored(*storedKey, stored); !status.ok()) {
        return status;
    }
    value.clear();
    if (!stored.empty()) {
        const auto text = RB159::decode(*m_cipher, stored);
        if (!text) {
            return Status::InvalidArgument("Fail to decode value.", key);
        }
        value = *text;
    }
    return Status::OK();
}

Status ObfuscatedKVS::readStored(const std::string& key, std::string& value) const {
    if (m_database) {
        return m_database->Get(checked(), key, &value);
    }
    const auto held = m_held->find(key);
    if (held == m_held->end()) {
        return Status::NotFound({});
    }
    value = held->second;
    return Status::OK();
}

Status ObfuscatedKVS::read(std::map<std::string, std::string>& pairs) {
    if (pairs.empty()) {
        return Status::InvalidArgument("Empty key value map.");
    }
    if (pairs.begin()->first.empty()) {
        return Status::InvalidArgument("Empty key in map.");
    }
    for (auto& [key, value] : pairs) {
        std::pair<std::string, std::string> pair{key, {}};
        if (const Status status = read(pair); !status.ok() && !status.IsNotFound()) {
            return status;
        }
        value = std::move(pair.second);
    }
    return Status::OK();
}

Status ObfuscatedKVS::keys(std::set<std::string>& keys) {
    keys.clear();
    std::map<std::string, std::string> stored = m_held.value_or(decltype(stored)());
    const Status status = m_database ? readAll(*m_database, stored) : Status::OK();
    for (const auto& [storedKey, value] : stored) {
        const auto key = RB159::decode(*m_cipher, storedKey);
        if (!key) {
            return Status::InvalidArgument("Fail to decode value.", storedKey);
        }
        keys.insert(*key);
    }
    for (const auto& [key, value] : m_unwritten) {
        value ? void(keys.insert(key)) : void(keys.erase(key));
    }
    return status;
}

Status ObfuscatedKVS::remove(const std::set<std::string>& keys, bool sync) {
    if (keys.empty()) {
        return Status::InvalidArgument("Empty key set.");
    }
    if (keys.begin()->empty()) {
        return Status::InvalidArgument("Empty key in set.");
    }
    Changes changes;
    for (const std::string& key : keys) {
        changes.emplace(key, std::nullopt);
    }
    return change(std::move(changes), sync);
}

Status ObfuscatedKVS::destroy(bool alter) {
    instance(alter).finalize();
    instance(alter).m_unwritten.clear();
    instance(alter).m_held.reset();
    std::string path;
    storeKVSName(path, alter);
    return leveldb::DestroyDB(path, {});
}

Status ObfuscatedKVS::repair(bool alter) {
    std::string path;
    storeKVSName(path, alter);
    if (!hasRoomToOpen(path)) {
        return Status::IOError("No room to repair the store.");
    }
    instance(alter).finalize();
    if (const Status status = mend(path); !status.ok()) {
        return status;
    }
    return instance(alter).initialize(alter);
}

}  // namespace dal::kvs
