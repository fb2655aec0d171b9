#pragma once

#include <leveldb/status.h>

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>

namespace leveldb {
class DB;
class WriteBatch;
}  // namespace leveldb
namespace lussetBase::Data::LT159 {
class LussetKey;
}

namespace dal::kvs {

// The store of small texts: settings, what was already shown, recovery records. Keys and values are
// enciphered. There are two: the main one among the documents, the alternate one in the cache
// folder. Only the main thread uses them.
//
// What a full disk doesn't take is remembered: it reads as written, and goes along with the next
// change that succeeds. Whoever needs it after the application has ended asks for the status.
class ObfuscatedKVS {
public:
    // Open the store when it is closed; without OK the pointer stays as it is.
    static leveldb::Status getInstance(ObfuscatedKVS*& store) { return get(false, store); }
    static leveldb::Status getAlterInstance(ObfuscatedKVS*& store) { return get(true, store); }

    // Opens the store at start. A damaged one is repaired or, when that fails, kept under another
    // name and begun anew. Any other fault (a full disk, a read error) leaves its files alone.
    static leveldb::Status openOrRepair(bool alter);

    // All pairs at once. "sync" waits until they are on the disk.
    [[nodiscard]] leveldb::Status write(const std::map<std::string, std::string>& pairs, bool sync);
    // A missing key is an error, "not found".
    leveldb::Status read(std::pair<std::string, std::string>& pair);
    // A missing key gets an empty value.
    leveldb::Status read(std::map<std::string, std::string>& pairs);
    leveldb::Status keys(std::set<std::string>& keys);
    [[nodiscard]] leveldb::Status remove(const std::set<std::string>& keys, bool sync);

    // Close the store and delete its files; it is empty at its next use.
    static leveldb::Status destroy(bool alter);
    // Close the store, save what its files still hold, and open it again. Without room for that
    // they stay as they are.
    static leveldb::Status repair(bool alter);
    void finalize();

    static void storeKVSName(std::string& path, bool alter);

    ~ObfuscatedKVS();

private:
    ObfuscatedKVS() = default;

    static ObfuscatedKVS& instance(bool alter);
    static leveldb::Status get(bool alter, ObfuscatedKVS*& store);
    leveldb::Status initialize(bool alter);
    leveldb::Status open();
    using Changes = std::map<std::string, std::optional<std::string>>;  // nothing: removed
    leveldb::Status change(Changes changes, bool sync);
    leveldb::Status apply(leveldb::WriteBatch& changes, bool sync);
    leveldb::Status readStored(const std::string& key, std::string& value) const;

    std::string m_path;
    std::unique_ptr<leveldb::DB> m_database;
    bool m_needsReopening = false;
    Changes m_unwritten;
    // While a full disk keeps it closed: what it held, as it was stored.
    std::optional<std::map<std::string, std::string>> m_held;
    // Making one takes longer than reading a value.
    std::unique_ptr<const lussetBase::Data::LT159::LussetKey> m_cipher;
};

}  // namespace dal::kvs
