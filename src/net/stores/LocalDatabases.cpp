/*
 * Opens, upgrades, creates and empties the SQLite files through a few templates that take the
 * database class. A database becomes `current` of its class only after its opening or creation has
 * succeeded, and litesql's exceptions are turned into a bool or an Opening. For the player's file,
 * a read failure that lasts counts as damage. The functions that change the master files run one
 * step for each of the ten and then empty MasterCache, so that it holds nothing from the earlier
 * files.
 */
#include "net/stores/LocalDatabases.h"

#include <cstdio>
#include <filesystem>
#include <mutex>
#include <optional>

#include "db/device/DeviceDatabase.h"
#include "db/master/MasterDatabase.h"
#include "db/master/MasterDatabase10.h"
#include "db/master/MasterDatabase2.h"
#include "db/master/MasterDatabase3.h"
#include "db/master/MasterDatabase4.h"
#include "db/master/MasterDatabase5.h"
#include "db/master/MasterDatabase6.h"
#include "db/master/MasterDatabase7.h"
#include "db/master/MasterDatabase8.h"
#include "db/master/MasterDatabase9.h"
#include "db/models/AccountCache.h"
#include "db/models/MasterCache.h"
#include "db/models/user/UserModel.h"
#include "db/user/KorvelDatabase.h"
#include "framework/archive/LussetKey.h"
#include "framework/core/Clock.h"
#include "framework/core/Directory.h"
#include "framework/core/File.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/LTStorage.h"
#include "framework/core/Log.h"
#include "framework/database/EncryptingFileLayer.h"
#include "litesql/Errors.h"
#include "litesql/Statement.h"
#include "litesql/Transaction.h"
#include "net/stores/ObfuscatedKVS.h"
#include "net/stores/ReplacedFile.h"

namespace LocalDatabases {

namespace {

using devicedb::DeviceDatabase;
using korveldb::KorvelDatabase;
using lussetBase::LTStorage;

// One flag for all ten files: openMasterDatabase clears it before the first, and an upgrade of any
// of them sets it.
bool g_isMasterUpgraded = false;
// When the player's file couldn't be read for the first time.
std::optional<int64_t> g_firstFailureMs;

bool exists(const std::string& path) {
    return !path.empty() && lussetBase::IO::Directory::getIMP()->exists(path);
}

void logFailure(const std::string& path, const litesql::Except& error) {
    logMessage(LogLevel::Error, "LocalDatabases", "%s: %s", path.c_str(), error.what());
}

// Serves the device and master databases. For KorvelDatabase the overload below is chosen, as it
// isn't a template.
template <class Database>
void upgrade(Database& database) {
    database.upgrade();
}

// A table that is rebuilt keeps its rows, but what is new in them has to be downloaded.
void upgrade(KorvelDatabase& database) {
    // Holds the upgrade and the marks together, so that no table is left rebuilt without its mark.
    litesql::Transaction transaction(&database);
    const auto isKnown = [&database](const char* query, const auto&... values) {
        litesql::Statement statement(database, query);
        (statement.bind(values), ...);
        return statement.step();
    };
    // Collected before upgrade(), while schema_ still describes the old tables; afterwards there
    // would be no difference to find.
    std::vector<const char*> changed;
    // Without schema_ there is nothing to compare with, and no table gets marked.
    if (isKnown("SELECT 1 FROM sqlite_master WHERE name = 'schema_'")) {
        for (const auto& item : database.getSchema()) {
            if (!isKnown("SELECT 1 FROM schema_ WHERE name_ = ? AND sql_ = ?", item.name,
                         item.sql)) {
                changed.push_back(item.name);
            }
        }
    }
    database.upgrade();
    for (const char* const table : changed) {
        // Turns a state of 0 into 1. A table in another state keeps it, and one without a row here
        // is passed over.
        litesql::Statement mark(database,
                                "UPDATE TableSyncState_ SET state_ = state_ + 1 "
                                "WHERE tableName_ = ? AND state_ = 0");
        mark.bind(table);
        mark.step();
    }
    transaction.commit();
}

template <class Database>
Opening open(const std::string& path, bool* isUpgraded = nullptr) {
    if (Database::current) {
        return Opening::Open;
    }
    // Asked before the opening, because SQLite by default makes an empty file where there is none,
    // and a missing database would look like an open one.
    if (!exists(path)) {
        return Opening::Missing;
    }
    try {
        auto database = std::make_unique<Database>("sqlite3", createDBParam(path));
        if (database->needsUpgrade()) {
            upgrade(*database);
            if (isUpgraded) {
                *isUpgraded = true;
            }
        }
        // Comes after the upgrade: if that throws, `current` stays empty and nobody meets a
        // half-upgraded database.
        Database::current = std::move(database);
        return Opening::Open;
    } catch (const litesql::Except& error) {
        logFailure(path, error);
        // Rows that don't fit the schema now never will.
        return error.fault() == litesql::Fault::Passing ? Opening::Failed : Opening::Damaged;
    }
}

template <class Database>
bool create(const std::string& path) {
    // Closes the old connection first. When the creation fails, the class is left without an open
    // database.
    Database::current.reset();
    try {
        auto database = std::make_unique<Database>("sqlite3", createDBParam(path));
        database->create();
        Database::current = std::move(database);
        return true;
    } catch (const litesql::Except& error) {
        logFailure(path, error);
        return false;
    }
}

// A full disk is read as ever. SQLite loses its locks on the file here, but nobody else opens it.
bool canBeRead(const std::string& path) {
    const auto file = lussetBase::IO::File::open(path, FILE_MODE_READ);
    // A file that can't be opened at all passes here; only a read that fails on the way counts
    // against it.
    return !file || lussetBase::IO::readPieces(*file, [](std::string_view) { return true; });
}

// Tries the gentle way first, which empties the open database in place. If it isn't open, can't be
// read or turns out to be damaged, the file is moved aside and a new one made.
template <class Database>
bool reCreate(const std::string& path) {
    try {
        if (Database::current && canBeRead(path)) {
            // Dropping and creating succeed together or not at all, so a failure between them
            // doesn't leave a file without tables.
            litesql::Transaction together(Database::current.get());
            Database::current->drop();
            Database::current->create();
            together.commit();
            return true;
        }
    } catch (const litesql::Except& error) {
        logFailure(path, error);
        // On a full disk everything stays as it is.
        if (error.fault() == litesql::Fault::Passing) {
            return false;
        }
    }
    // The connection has to be gone before its file is renamed and another takes the path.
    Database::current.reset();
    return keepReplacedFile(path) && create<Database>(path);
}

// The two key-value stores, as ObfuscatedKVS tells them apart.
constexpr bool kMainStore = false;
constexpr bool kAlternateStore = true;

bool emptyStore(bool alter) {
    leveldb::Status status = dal::kvs::ObfuscatedKVS::destroy(alter);
    if (status.ok()) {
        // Opening the store at once creates it anew, so a fault shows here and not at its next
        // use.
        dal::kvs::ObfuscatedKVS* store = nullptr;
        status = alter ? dal::kvs::ObfuscatedKVS::getAlterInstance(store)
                       : dal::kvs::ObfuscatedKVS::getInstance(store);
    }
    if (!status.ok()) {
        logMessage(LogLevel::Error, "LocalDatabases", "%s", status.ToString().c_str());
    }
    return status.ok();
}

template <class Database>
void deleteMaster(const char* name) {
    // Closed before the file is removed. The remembered path is dropped afterwards, or a later
    // lookup could still answer with the deleted file.
    Database::current.reset();
    std::string path;
    if (LTStorage::lookupFilePath(name, lussetBase::STORAGE_READ, path) == LT_SUCCESS) {
        std::remove(path.c_str());
        LTStorage::forget(name);
    }
}

template <class Database>
void openMaster(const char* name) {
    // open() leaves an open database alone, so without this a file that was replaced meanwhile
    // would not be read.
    Database::current.reset();
    // The phone may have cleared the folder of the copy that is remembered.
    LTStorage::forget(name);
    std::string path;
    LTStorage::lookupFilePath(name, lussetBase::STORAGE_READ, path);
    // Only damage deletes the file. After a passing fault it stays for the next opening.
    if (open<Database>(path, &g_isMasterUpgraded) == Opening::Damaged) {
        deleteMaster<Database>(name);
    }
}

template <class Database>
bool createMaster(const char* name) {
    LTStorage::forget(name);
    return create<Database>(lussetBase::IO::Directory::getIMP()->getCachePath() + "/" + name);
}

// Calls the function for each master database with the name of its file.
template <class Function>
void forEachMaster(Function function) {
    // The class can't be deduced from the file name, so it is named in the call to the lambda's
    // operator.
    function.template operator()<masterdb::MasterDatabase>(KorvelCommon::m_master_db_path);
    function.template operator()<masterdb2::MasterDatabase2>(KorvelCommon::m_master2_db_path);
    function.template operator()<masterdb3::MasterDatabase3>(KorvelCommon::m_master3_db_path);
    function.template operator()<masterdb4::MasterDatabase4>(KorvelCommon::m_master4_db_path);
    function.template operator()<masterdb5::MasterDatabase5>(KorvelCommon::m_master5_db_path);
    function.template operator()<masterdb6::MasterDatabase6>(KorvelCommon::m_master6_db_path);
    function.template operator()<masterdb7::MasterDatabase7>(KorvelCommon::m_master7_db_path);
    function.template operator()<masterdb8::MasterDatabase8>(KorvelCommon::m_master8_db_path);
    function.template operator()<masterdb9::MasterDatabase9>(KorvelCommon::m_master9_db_path);
    function.template operator()<masterdb10::MasterDatabase10>(KorvelCommon::m_master10_db_path);
}

// SQLite finds the layer by its name, and the layer the key of the app's files.
void prepareEncryptingLayer() {
    HK_register_vfs_hm40();
    const lussetBase::Data::LT159::LussetKey key(KorvelCommon::m_app_secret_data_key);
    HK_register_hm40_key(&key);
}

}  // namespace

std::string createDBParam(const std::string& path) {
    // Both open() and create() get their parameters here, so the layer and its key are registered
    // before litesql looks for them.
    prepareEncryptingLayer();
    return "database=" + path + ";vfs=" + ENCRYPTING_FILE_LAYER;
}

std::string getDatabasePath() {
    return lussetBase::IO::Directory::getIMP()->getDocumentsPath() + "/" +
           KorvelCommon::m_litesql_db_path;
}

std::string getDeviceDatabasePath() {
    return lussetBase::IO::Directory::getIMP()->getDocumentsPath() + "/" +
           KorvelCommon::m_device_db_path;
}

Opening openDatabase() {
    const Opening opening = open<KorvelDatabase>(getDatabasePath());
    // The second question, which reads the whole file, is asked only after a passing fault.
    return opening == Opening::Failed && isDatabaseLost() ? Opening::Damaged : opening;
}

Opening openDeviceDatabase() {
    return open<DeviceDatabase>(getDeviceDatabasePath());
}

bool isDeviceDatabaseExist() {
    return exists(getDeviceDatabasePath());
}

bool isDatabaseLost() {
    constexpr int64_t kMomentMs = 2'000;
    // A failure that lies further back says nothing about this one.
    constexpr int64_t kLongestPauseMs = 60'000;
    // One good read ends the series of failures. If reads fail at 10,000, 11,500 and 12,000 ms,
    // the first two answers are false and the third is true, as 2,000 ms have gone by. If the next
    // failure comes at 75,000 ms, the first lies 65,000 ms back, so a new series begins and the
    // answer is false again.
    if (canBeRead(getDatabasePath())) {
        g_firstFailureMs.reset();
        return false;
    }
    const int64_t now = Clock::monotonicMilliseconds();
    if (!g_firstFailureMs || now - *g_firstFailureMs > kLongestPauseMs) {
        g_firstFailureMs = now;
    }
    return now - *g_firstFailureMs >= kMomentMs;
}

bool createDatabase() {
    return create<KorvelDatabase>(getDatabasePath());
}

bool createDeviceDatabase() {
    return create<DeviceDatabase>(getDeviceDatabasePath());
}

bool reCreateDatabase() {
    // The settings go last: they lie nowhere else.
    const bool isEmptied = reCreate<KorvelDatabase>(getDatabasePath()) && emptyStore(kMainStore) &&
                           emptyStore(kAlternateStore);
    // Done even when a step above failed, since part of the data may be gone by then.
    AccountCache::emptyAll();
    UserModel::forgetKnownId();
    g_firstFailureMs.reset();
    return isEmptied;
}

bool reCreateDeviceDatabase() {
    return reCreate<DeviceDatabase>(getDeviceDatabasePath());
}

void openMasterDatabase() {
    // The process, with which the databases end, waits for a thread that still opens them.
    static auto& isAtWork = *new std::mutex;
    // At exit its destructor takes the lock and never returns it: a running opening finishes
    // first, and a later one waits for good. The mutex is made with new and never deleted, so it
    // is still there at that time.
    static const struct LastOne {
        ~LastOne() { isAtWork.lock(); }
    } last;
    const std::lock_guard lock(isAtWork);
    g_isMasterUpgraded = false;
    forEachMaster([]<class Database>(const char* name) { openMaster<Database>(name); });
    MasterCache::emptyAll();
}

bool masterDatabaseUpgraded() {
    return g_isMasterUpgraded;
}

bool isMasterDatabaseOpen() {
    bool isOpen = true;
    forEachMaster([&]<class Database>(const char*) { isOpen = isOpen && Database::current; });
    return isOpen;
}

void deleteMasterDatabase() {
    forEachMaster([]<class Database>(const char* name) { deleteMaster<Database>(name); });
    MasterCache::emptyAll();
}

bool createMasterDatabase() {
    bool isCreated = true;
    forEachMaster([&]<class Database>(const char* name) {
        // The creation stands left of &&, so it runs for every file. If the third fails, the other
        // seven are still made, and the result is false.
        isCreated = createMaster<Database>(name) && isCreated;
    });
    MasterCache::emptyAll();
    return isCreated;
}

}  // namespace LocalDatabases
