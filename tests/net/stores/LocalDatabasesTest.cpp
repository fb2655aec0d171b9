/*
 * Puts the local databases through first starts, full disks, kills, damage and older schemas, and
 * checks what each opening reports and what is left afterwards. A test creates or opens a
 * database, which then serves queries through its static current pointer, spoils the file or its
 * surroundings, and opens it again. The outcome tells a missing file from a failed or damaged one.
 * Opening leaves damaged device data as it is until a separate call recreates it, whereas damaged
 * master data is deleted at once.
 */
#include "net/stores/LocalDatabases.h"

#include <gtest/gtest.h>
#include <sqlite3.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <thread>

#include "db/device/DeviceDatabase.h"
#include "db/device/DeviceUniqueKey.h"
#include "db/master/MasterDatabase3.h"
#include "db/master/MstQuest.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserShipModel.h"
#include "db/user/KorvelDatabase.h"
#include "db/user/UserShip.h"
#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/RZSecret.h"
#include "framework/core/SafeFile.h"
#include "litesql/DataSource.h"
#include "litesql/Transaction.h"
#include "net/stores/ObfuscatedKVS.h"
#include "tests/kit/DeviceStorage.h"
#include "tests/kit/EndOfProcess.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/FaultOf.h"
#include "tests/kit/FileSizeLimit.h"
#include "tests/kit/LostPage.h"

namespace {

using namespace LocalDatabases;
using devicedb::DeviceDatabase;
using devicedb::DeviceUniqueKey;

// Writes through DeviceDatabase::current, so a device database has to be open.
void storeKey(const std::string& body) {
    DeviceUniqueKey key;
    key.body = body;
    key.update();
}

std::vector<std::string> storedKeys() {
    std::vector<std::string> keys;
    for (const auto& key : litesql::select<DeviceUniqueKey>().all()) {
        keys.push_back(key.body);
    }
    return keys;
}

// The device member is built before the constructor's body and destroyed after the destructor's,
// so the storage is there while the settings load and while close() lets go of the files.
struct LocalDatabasesTest : testing::Test {
    LocalDatabasesTest() {
        RZSecret::load(readFile("sample/assets/settings.json"));
        KorvelCommon::takeDeploymentSettings();
    }
    ~LocalDatabasesTest() override { close(); }

    // The databases are only released and keep their files, but destroy() empties both key-value
    // stores. What a test has written to those doesn't outlive this call.
    static void close() {
        dal::kvs::ObfuscatedKVS::destroy(false);
        dal::kvs::ObfuscatedKVS::destroy(true);
        DeviceDatabase::current.reset();
        korveldb::KorvelDatabase::current.reset();
        masterdb3::MasterDatabase3::current.reset();
    }
    // Opens the device database alone. The user and master databases stay closed until a test
    // opens them itself.
    static void reopen(Opening expected = Opening::Open) {
        close();
        EXPECT_EQ(openDeviceDatabase(), expected);
    }

    DeviceStorage device;
};

TEST_F(LocalDatabasesTest, downloadWhatHasChangedItsForm) {
    ASSERT_TRUE(createDatabase());
    UserCharacterModel::setLastSyncTimestamp(1);
    UserShipModel::setLastSyncTimestamp(1);
    // The recorded text of one table no longer matches the form that the code expects. After the
    // next opening that table has to count as not clean, while the ship table beside it keeps its
    // state.
    korveldb::KorvelDatabase::current->execute(
        "UPDATE schema_ SET sql_ = 'a column less' WHERE name_ = 'UserCharacter_'");
    korveldb::KorvelDatabase::current.reset();
    ASSERT_EQ(openDatabase(), Opening::Open);
    EXPECT_FALSE(UserCharacterModel::isClean());
    EXPECT_TRUE(UserShipModel::isClean());
}

TEST_F(LocalDatabasesTest, keepWhatWasStored) {
    EXPECT_EQ(openDeviceDatabase(), Opening::Missing);
    ASSERT_TRUE(createDeviceDatabase());
    ASSERT_TRUE(createDatabase());
    storeKey("key");
    reopen();
    EXPECT_EQ(storedKeys(), std::vector<std::string>{"key"});
    // The same pointer after a second opening proves that an open database is left in place, so
    // pointers to it stay valid.
    DeviceDatabase* const open = DeviceDatabase::current.get();
    EXPECT_EQ(openDeviceDatabase(), Opening::Open);
    EXPECT_EQ(DeviceDatabase::current.get(), open);
    EXPECT_TRUE(reCreateDeviceDatabase());
    EXPECT_TRUE(storedKeys().empty());

    dal::kvs::ObfuscatedKVS* store = nullptr;
    ASSERT_TRUE(dal::kvs::ObfuscatedKVS::getInstance(store).ok());
    ASSERT_TRUE(store->write({{"setting", "1"}}, true).ok());
    EXPECT_TRUE(reCreateDatabase());
    std::set<std::string> settings;
    // Recreating the user database empties the key-value store as well, so the store is asked for
    // anew instead of going on with the pointer from before.
    ASSERT_TRUE(dal::kvs::ObfuscatedKVS::getInstance(store).ok());
    EXPECT_TRUE(store->keys(settings).ok());
    EXPECT_TRUE(settings.empty());
    EXPECT_TRUE(korveldb::KorvelDatabase::current);
}

TEST_F(LocalDatabasesTest, surviveAFullDiskAtTheFirstStart) {
    const ExpectedErrors errors("LocalDatabases");
    {
        const FileSizeLimit full(8192);
        EXPECT_FALSE(createDeviceDatabase());
    }
    EXPECT_EQ(openDeviceDatabase(), Opening::Open);  // an empty file, which the opening fills
    storeKey("key");
    reopen();
    EXPECT_EQ(storedKeys(), std::vector<std::string>{"key"});
}

TEST_F(LocalDatabasesTest, keepEverythingWhenAFullDiskStopsTheirEmptying) {
    const ExpectedErrors errors("LocalDatabases");
    ASSERT_TRUE(createDatabase());
    korveldb::UserShip ship;
    ship.update();
    dal::kvs::ObfuscatedKVS* store = nullptr;
    ASSERT_TRUE(dal::kvs::ObfuscatedKVS::getInstance(store).ok());
    ASSERT_TRUE(store->write({{"setting", "1"}}, true).ok());
    {
        // The limit stops the emptying part of the way. Neither the ship nor the setting may be
        // gone then, since a player with only one of the two emptied would have data that doesn't
        // belong together.
        const FileSizeLimit full(20'000);
        EXPECT_FALSE(reCreateDatabase());
    }
    EXPECT_EQ(litesql::select<korveldb::UserShip>().count(), 1);
    std::set<std::string> settings;
    ASSERT_TRUE(dal::kvs::ObfuscatedKVS::getInstance(store).ok());
    EXPECT_TRUE(store->keys(settings).ok());
    EXPECT_EQ(settings.size(), 1u);
}

TEST_F(LocalDatabasesTest, surviveAKillInTheMiddleOfAWrite) {
    ASSERT_TRUE(createDeviceDatabase());
    storeKey("key");
    // An SQLite connection must not be carried across a fork, so the parent closes its own and the
    // child opens another.
    close();
    const pid_t child = fork();
    if (child == 0) {
        openDeviceDatabase();
        litesql::Transaction transaction(DeviceDatabase::current.get());
        // 5000 bodies of 500 bytes make 2.5 MB in one transaction, more than SQLite's usual page
        // cache of about 2 MB, so unfinished pages can reach the file.
        for (int i = 0; i < 5000; ++i) {
            storeKey(std::string(500, 'x'));
        }
        // Ends the child without running destructors, so the transaction is neither committed nor
        // rolled back by its owner. The next opening has to undo whatever reached the file.
        _exit(0);
    }
    ASSERT_GT(child, 0);
    // The parent must not open the file while the child is still writing to it.
    waitpid(child, nullptr, 0);
    reopen();
    EXPECT_EQ(storedKeys(), std::vector<std::string>{"key"});
}

TEST_F(LocalDatabasesTest, replaceOnlyWhatIsDamaged) {
    const ExpectedErrors errors("LocalDatabases");
    ASSERT_TRUE(createDeviceDatabase());
    storeKey("key");
    close();
    // Read after close(), so that the bytes are those of a file at rest. They serve for comparison
    // here and as the source of the cut file below.
    const std::string whole = readFile(getDeviceDatabasePath());

    // Another key than that of the file: nothing is lost once the right one is back.
    const std::string dataKey =
        std::exchange(KorvelCommon::m_app_secret_data_key, "another-key-of-24-chars.");
    // Which outcome a wrong key gives is left open. What counts is that the attempt doesn't change
    // a byte of the file.
    EXPECT_NE(openDeviceDatabase(), Opening::Open);
    KorvelCommon::m_app_secret_data_key = dataKey;
    EXPECT_EQ(readFile(getDeviceDatabasePath()), whole);
    reopen();

    // A folder in its place stands for a read error.
    close();
    std::filesystem::rename(getDeviceDatabasePath(), device.path("kept"));
    std::filesystem::create_directory(getDeviceDatabasePath());
    EXPECT_EQ(openDeviceDatabase(), Opening::Failed);
    std::filesystem::remove(getDeviceDatabasePath());

    // SQLite's page sizes are powers of two from 512 up, so 5000 bytes end within a page, as with
    // 4096 + 904.
    const std::string cut = whole.substr(0, 5000);
    ASSERT_TRUE(writeFileSafely(getDeviceDatabasePath(), cut));
    EXPECT_EQ(openDeviceDatabase(), Opening::Damaged);
    // Opening only reports the damage. The file is moved aside by the recreation below, which
    // keeps it under the name ending in .replaced-1.
    EXPECT_EQ(readFile(getDeviceDatabasePath()), cut);
    EXPECT_TRUE(reCreateDeviceDatabase());
    EXPECT_EQ(readFile(getDeviceDatabasePath() + ".replaced-1"), cut);
    storeKey("new");
    reopen();
    EXPECT_EQ(storedKeys(), std::vector<std::string>{"new"});
}

TEST_F(LocalDatabasesTest, bringAnOlderSchemaUpToDate) {
    ASSERT_TRUE(createDeviceDatabase());
    storeKey("key");
    // The table and its row in schema_ have to go together to look like an older file. A table
    // without its row would stand in the way of the upgrade, as the master database test shows.
    DeviceDatabase::current->execute("DROP TABLE MigrationState_");
    DeviceDatabase::current->execute("DELETE FROM schema_ WHERE name_ = 'MigrationState_'");
    reopen();
    EXPECT_FALSE(DeviceDatabase::current->needsUpgrade());
    EXPECT_EQ(storedKeys(), std::vector<std::string>{"key"});
}

TEST_F(LocalDatabasesTest, fetchADamagedMasterDatabaseAgain) {
    const ExpectedErrors errors("LocalDatabases");
    ASSERT_TRUE(createMasterDatabase());
    masterdb3::MstQuest quest;
    quest.update();
    openMasterDatabase();
    EXPECT_FALSE(masterDatabaseUpgraded());
    EXPECT_TRUE(litesql::select<masterdb3::MstQuest>().isExist());

    // With both the row and the table gone, the opening can create the table again, and it reports
    // that as an upgrade.
    masterdb3::MasterDatabase3::current->execute("DELETE FROM schema_ WHERE name_ = 'MstQuest_'");
    masterdb3::MasterDatabase3::current->execute("DROP TABLE MstQuest_");
    openMasterDatabase();
    EXPECT_TRUE(masterDatabaseUpgraded());

    // A table that the file has without knowing of it is in the way of the upgrade.
    const std::string path = device.cache(KorvelCommon::m_master3_db_path);
    masterdb3::MasterDatabase3::current->execute("DELETE FROM schema_ WHERE name_ = 'MstQuest_'");
    openMasterDatabase();
    EXPECT_FALSE(std::filesystem::exists(path));

    ASSERT_TRUE(writeFileSafely(path, std::string(4096, 'x')));
    openMasterDatabase();
    EXPECT_FALSE(std::filesystem::exists(path));
    // The query still runs although the file at path is gone, so an opening that drops a damaged
    // file leaves a usable database behind, only without quests.
    EXPECT_FALSE(litesql::select<masterdb3::MstQuest>().isExist());
    EXPECT_TRUE(std::filesystem::exists(device.cache(KorvelCommon::m_master_db_path)));

    deleteMasterDatabase();
    EXPECT_FALSE(std::filesystem::exists(device.cache(KorvelCommon::m_master_db_path)));
}

// Or the player would be told to empty his phone.
TEST_F(LocalDatabasesTest, areNotDamagedWhenTheyCannotBeReadForAMoment) {
    ASSERT_TRUE(createDeviceDatabase());
    storeKey("his own");
    sqlite3_vfs* const system = sqlite3_vfs_find("unix");
    // The plus sign turns the lambda into a plain function pointer, which the cast below needs.
    const auto fail = +[](int, void*, size_t, int64_t) -> ssize_t {
        errno = EIO;
        return -1;
    };
    // Which of the three calls SQLite reads with depends on how it was built, so all of them are
    // made to fail.
    for (const char* name : {"read", "pread", "pread64"}) {
        system->xSetSystemCall(system, name, reinterpret_cast<sqlite3_syscall_ptr>(fail));
    }
    const auto fault = faultOf([&] { storedKeys(); });
    // A null name puts all system calls back. This comes before the checks, because the last one
    // has to read the file again and the replacement holds for the whole process.
    system->xSetSystemCall(system, nullptr, nullptr);
    EXPECT_EQ(fault, litesql::Fault::Passing);
    EXPECT_EQ(storedKeys(), std::vector<std::string>{"his own"});
}

// Then the player is offered to have his data fetched anew, since no start would get further.
TEST_F(LocalDatabasesTest, areDamagedOnceTheyCannotBeReadForSomeTime) {
    const ExpectedErrors errors("LocalDatabases");
    ASSERT_TRUE(createDatabase());
    const LostPage lost("User_");
    close();
    // With the clock held, the time that the openings themselves take doesn't count. The first
    // failure is at T and the second at T + 3,000,000 microseconds, three seconds later, which is
    // enough to turn Failed into Damaged.
    Clock::hold(Clock::wallMicroseconds());
    EXPECT_EQ(openDatabase(), Opening::Failed);
    Clock::advance(3'000'000);
    EXPECT_EQ(openDatabase(), Opening::Damaged);
    // The clock is shared by the whole process, so a held one would reach into the tests that
    // follow.
    Clock::release();
    EXPECT_TRUE(reCreateDatabase());
    EXPECT_FALSE(isDatabaseLost());
}

TEST_F(LocalDatabasesTest, openTheMasterDataOnAThreadWhileTheProcessEnds) {
    const auto open = [] {
        ASSERT_TRUE(createMasterDatabase());
        openMasterDatabase();
        std::thread([] {
            while (true) {
                openMasterDatabase();
            }
        }).detach();
        // Gives the thread time to get into its loop, so that the end of the process can fall into
        // the middle of an opening. Where exactly it falls is chance, hence the several rounds.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    };
    for (int i = 0; i < 4; ++i) {
        expectSoundEndAfter(open);
    }
}

}  // namespace
