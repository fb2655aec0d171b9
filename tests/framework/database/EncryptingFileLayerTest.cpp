/*
 * Tests an SQLite file layer that enciphers databases, using real files and real SQLite
 * connections. The fixture registers the layer and a key, which connections opened afterwards use.
 * Some tests look at the stored bytes, others damage files, kill writers or limit the file size
 * and then check that only whole transactions remain. Writers that are to die run in forked
 * processes, so the test itself can open the same file afterwards. The last tests change the key
 * and create a file from several threads at once.
 */
#include "framework/database/EncryptingFileLayer.h"

#include <gtest/gtest.h>
#include <sqlite3.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <thread>

#include "framework/archive/LussetKey.h"
#include "framework/core/SafeFile.h"
#include "tests/kit/DeviceStorage.h"
#include "tests/kit/FileSizeLimit.h"

using lussetBase::Data::LT159::LussetKey;

namespace {

// Owns one connection. Used as a temporary it closes at the end of the statement, so the next one
// opens the file afresh.
class Database {
public:
    explicit Database(const std::string& path, const char* layer = ENCRYPTING_FILE_LAYER,
                      int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE) {
        m_opened = sqlite3_open_v2(path.c_str(), &m_handle, flags, layer);
    }
    // SQLite usually hands out a handle even when opening failed, so it is closed in that case
    // too; null is harmless.
    ~Database() { sqlite3_close(m_handle); }

    int opened() const { return m_opened; }
    int run(const char* sql) { return sqlite3_exec(m_handle, sql, nullptr, nullptr, nullptr); }

    // The first column of the first row, or the fault's name.
    std::string ask(const char* sql) {
        std::string answer;
        // Captures nothing, so that it converts to the C function pointer SQLite wants; the answer
        // travels through the void pointer.
        auto take = [](void* out, int, char** values, char**) {
            *static_cast<std::string*>(out) = values[0] ? values[0] : "null";
            return 0;
        };
        const int result = sqlite3_exec(m_handle, sql, take, &answer, nullptr);
        return result == SQLITE_OK ? answer : sqlite3_errstr(result);
    }

private:
    sqlite3* m_handle = nullptr;
    int m_opened = SQLITE_ERROR;
};

class EncryptingFileLayer : public testing::Test {
protected:
    // Runs for each test, so a test that leaves another key or none behind doesn't disturb the
    // next.
    EncryptingFileLayer() {
        HK_register_vfs_hm40();
        HK_register_hm40_key(&m_key);
    }

    const LussetKey m_key{"0123456789abcdef01234567"};
    // Must stand before m_path, which is made from it.
    DeviceFolder m_folder;
    const std::string m_path = m_folder.path("player.db");
};

// Adds 50 rows of 400 hex digits under the next batch number, about 20 KB. The update also
// rewrites rows of earlier batches, so an interrupted transaction leaves old pages changed that
// must be rolled back.
constexpr const char* kBatch =
    "BEGIN; INSERT INTO item SELECT (SELECT coalesce(max(batch), 0) + 1 FROM item), "
    "hex(randomblob(200)) FROM (WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n "
    "WHERE i < 50) SELECT i FROM n); UPDATE item SET text = text || '.' WHERE batch % 3 = 0; "
    "COMMIT;";

// Whole: sound pages and no half batch.
void expectWhole(const std::string& path, int committed) {
    // Opening and reading rolls back what a dead writer left. The batch number may exceed the
    // count, since a writer can commit once more before its end is noticed, but it must not be
    // lower.
    Database database(path);
    EXPECT_EQ(database.ask("PRAGMA integrity_check"), "ok");
    EXPECT_EQ(database.ask("SELECT count(*) FROM (SELECT 1 FROM item GROUP BY batch "
                           "HAVING count(*) <> 50)"),
              "0");
    EXPECT_GE(std::stoi(database.ask("SELECT coalesce(max(batch), 0) FROM item")), committed);
}

}  // namespace

TEST_F(EncryptingFileLayer, KeepsDataUnreadableWithoutTheKey) {
    {
        Database database(m_path);
        ASSERT_EQ(database.run("CREATE TABLE item(text); INSERT INTO item VALUES('Straw hat')"), 0);
    }
    EXPECT_EQ(HK_detect_hm40_header(m_path.c_str()), 1);
    // A head of 528 bytes stands before the pages of 4096.
    EXPECT_EQ(std::filesystem::file_size(m_path) % 4096, 528u);
    const std::string stored = readFile(m_path);
    EXPECT_EQ(stored.substr(0, 4), "IKMN");
    EXPECT_EQ(stored.find("Straw hat"), std::string::npos);
    EXPECT_EQ(stored.find("SQLite format"), std::string::npos);
    EXPECT_EQ(Database(m_path).ask("SELECT text FROM item"), "Straw hat");

    const LussetKey other("another key of 24 bytes!");
    // A wrong key still lets the file open, but what it deciphers is no database. Without a key,
    // opening itself fails.
    HK_register_hm40_key(&other);
    EXPECT_EQ(Database(m_path).ask("SELECT text FROM item"), sqlite3_errstr(SQLITE_NOTADB));
    HK_register_hm40_key(nullptr);
    EXPECT_LT(HK_is_usable_hm40(), 0);
    EXPECT_EQ(Database(m_path).opened(), SQLITE_IOERR);
}

TEST_F(EncryptingFileLayer, DrawsNewTablesForEachFile) {
    std::set<std::string> heads;
    for (const char* name : {"a", "b", "c"}) {
        Database(m_folder.path(name)).run("CREATE TABLE item(text)");
        // Bytes 16 to 527 of the head must differ between files, even under the same key and with
        // the same content.
        heads.insert(readFile(m_folder.path(name)).substr(16, 512));
    }
    EXPECT_EQ(heads.size(), 3u);
}

TEST_F(EncryptingFileLayer, OpensOnlyWhatIsItsOwn) {
    const std::string plain = m_folder.path("plain.db");
    // Written through SQLite's ordinary layer, so it has no head of ours. The enciphering layer
    // refuses it at opening, while HKSTD reads it.
    Database(plain, "unix").run("CREATE TABLE item(text); INSERT INTO item VALUES('kept')");
    EXPECT_EQ(HK_detect_hm40_header(plain.c_str()), 0);
    EXPECT_EQ(Database(plain).opened(), SQLITE_NOTADB);
    EXPECT_EQ(Database(plain, "HKSTD").ask("SELECT text FROM item"), "kept");
    EXPECT_EQ(HK_detect_hm40_header(m_folder.path("missing").c_str()), 0);

    // The head itself was cut off: nothing can be in such a file.
    std::filesystem::resize_file(plain, 100);
    EXPECT_EQ(Database(plain).run("CREATE TABLE item(text)"), 0);
}

TEST_F(EncryptingFileLayer, BeginsAFileAnewWhoseHeadWasLostWithThePower) {
    Database(m_path).run("CREATE TABLE item(text)");
    const std::string head = readFile(m_path).substr(0, 528);
    const std::string nothing(528, '\0');
    // Either nothing of the head was written, or its first 512 bytes were and the last 16 are
    // still zero.
    for (const std::string& left : {nothing, head.substr(0, 512) + nothing.substr(512)}) {
        ASSERT_TRUE(writeFileSafely(m_path, left));
        EXPECT_EQ(Database(m_path).run("CREATE TABLE item(text)"), SQLITE_OK);
        // A second connection must be able to read the head that the first one drew anew.
        EXPECT_EQ(Database(m_path).ask("SELECT count(*) FROM item"), "0");
    }
    // With something behind it, the head isn't drawn again.
    ASSERT_TRUE(writeFileSafely(m_path, nothing + "page"));
    EXPECT_EQ(Database(m_path).opened(), SQLITE_NOTADB);
}

TEST_F(EncryptingFileLayer, RollsBackWhatAKilledProcessLeft) {
    ASSERT_EQ(Database(m_path).run("CREATE TABLE item(batch, text)"), 0);
    // Kept over all rounds, because they go on with the same file.
    int committed = 0;
    for (int round = 0; round < 8; ++round) {
        int pipe[2];
        ASSERT_EQ(::pipe(pipe), 0);
        const pid_t writer = ::fork();
        if (writer == 0) {
            // Opened after the fork, since an SQLite connection must not be carried into a child
            // process.
            Database database(m_path);
            // A small cache makes pages reach the file before the commit.
            database.run("PRAGMA cache_size = 5");
            while (database.run(kBatch) == SQLITE_OK && ::write(pipe[1], "+", 1) == 1) {
            }
            ::_exit(0);
        }
        char done[4];
        // Each byte in the pipe stands for one finished commit. The kill comes after four of them,
        // with a delay that grows by 700 microseconds a round, so it hits different points of a
        // batch.
        for (int i = 0; i < 4; ++i) {
            committed += static_cast<int>(::read(pipe[0], done, 1));
        }
        ::usleep(static_cast<useconds_t>(700 * round));
        ::kill(writer, SIGKILL);
        ::waitpid(writer, nullptr, 0);
        ::close(pipe[0]);
        ::close(pipe[1]);
        expectWhole(m_path, committed);
    }
}

TEST_F(EncryptingFileLayer, KeepsTheOldStateWhenTheDiskIsFull) {
    ASSERT_EQ(Database(m_path).run("CREATE TABLE item(batch, text)"), 0);
    // Tries 17 limits from 1000 to 113016 bytes. The step is no multiple of the page size, so
    // writes are cut off at different places within a page.
    for (rlim_t limit = 1000; limit < 120'000; limit += 7001) {
        const pid_t writer = ::fork();
        if (writer == 0) {
            // Set in the child only; the parent has to read and roll back without the limit.
            const FileSizeLimit full(limit);
            Database database(m_path);
            database.run("PRAGMA cache_size = 5");
            // Goes back as the exit status, which holds no more than 255; batches of about 20 KB
            // under a limit of 120 KB stay far below that.
            int written = 0;
            while (database.run(kBatch) == SQLITE_OK) {
                ++written;
            }
            ::_exit(written);
        }
        int status = 0;
        ::waitpid(writer, &status, 0);
        // A write beyond the limit has to come back as an error; a writer ended by a signal fails
        // here.
        ASSERT_TRUE(WIFEXITED(status));
        expectWhole(m_path, WEXITSTATUS(status));
    }
}

// A journal of which only the length reached the disk before the power went.
TEST_F(EncryptingFileLayer, IgnoresAJournalWithoutAHead) {
    Database(m_path).run("CREATE TABLE item(text); INSERT INTO item VALUES('kept')");
    std::filesystem::path journal = m_path + "-journal";
    std::FILE* file = std::fopen(journal.c_str(), "wb");
    std::fclose(file);
    std::filesystem::resize_file(journal, 5000);
    // The journal is all zeros, so nothing may be played back from it, and it must not keep the
    // database from opening.
    EXPECT_EQ(Database(m_path).ask("SELECT text FROM item"), "kept");
    EXPECT_FALSE(std::filesystem::exists(journal));
}

TEST_F(EncryptingFileLayer, ReadsPackagedDatabasesAndKeepsTemporaryFilesInTheCacheFolder) {
    Database(m_path).run("CREATE TABLE item(text); INSERT INTO item VALUES('packed')");
    const DeviceStorage device;
    // A bare name is found among the packaged assets. Such a database stays read-only, although
    // the connection asks for writing.
    device.put("assets/master.db", readFile(m_path));
    Database database("master.db");
    EXPECT_EQ(database.ask("SELECT text FROM item"), "packed");
    EXPECT_EQ(database.run("DELETE FROM item"), SQLITE_READONLY);

    // About 1 MB of rows with a cache of one page forces the temporary table into a file.
    EXPECT_EQ(
        database.run("PRAGMA temp_store = FILE; PRAGMA temp.cache_size = 1;"
                     "CREATE TEMP TABLE big AS WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL "
                     "SELECT i + 1 FROM n WHERE i < 2000) SELECT randomblob(500) AS b FROM n"),
        0);
    std::set<std::string> open;
    // The links of the open descriptors still name the folder of a file that was already removed.
    // So the file is in use there, yet the folder is empty and nothing is left behind after a
    // crash.
    for (const auto& file : std::filesystem::directory_iterator("/proc/self/fd")) {
        std::error_code ignored;
        open.insert(std::filesystem::read_symlink(file, ignored).parent_path());
    }
    EXPECT_TRUE(open.contains(device.path("files/Cache")));
    EXPECT_TRUE(std::filesystem::is_empty(device.path("files/Cache")));
}

TEST_F(EncryptingFileLayer, KeyMayBeReplacedWhileDatabasesAreWritten) {
    std::atomic<bool> isDone = false;
    std::thread registrar([&] {
        // Registers the same key again and again while others write; no write may meet a
        // half-replaced key.
        while (!isDone) {
            HK_register_vfs_hm40();
            HK_register_hm40_key(&m_key);
        }
    });
    std::vector<std::thread> writers;
    for (int i = 0; i < 4; ++i) {
        writers.emplace_back([&, path = m_folder.path(std::to_string(i))] {
            Database database(path);
            EXPECT_EQ(database.run("CREATE TABLE item(text)"), 0);
            for (int row = 0; row < 30; ++row) {
                EXPECT_EQ(database.run("INSERT INTO item VALUES('x')"), 0);
            }
        });
    }
    // The writers end first, so the key keeps being replaced during all of their work.
    for (std::thread& writer : writers) {
        writer.join();
    }
    isDone = true;
    registrar.join();
}

// If two connections each drew a head, one would make the other's pages unreadable.
TEST_F(EncryptingFileLayer, ConnectionsThatCreateAFileTogetherShareItsHead) {
    std::vector<std::thread> openers;
    std::atomic<int> written = 0;
    for (int i = 0; i < 6; ++i) {
        openers.emplace_back([&] {
            Database database(m_path);
            // Waits up to 20 seconds for the lock instead of failing at once as busy.
            database.run("PRAGMA busy_timeout = 20000");
            // Adds 1 for each success, so the rows can be compared with what the connections were
            // told.
            written += database.run(
                           "CREATE TABLE IF NOT EXISTS item(text);"
                           "INSERT INTO item VALUES('x')") == SQLITE_OK;
        });
    }
    for (std::thread& opener : openers) {
        opener.join();
    }
    EXPECT_EQ(Database(m_path).ask("SELECT count(*) FROM item"), std::to_string(written));
    EXPECT_EQ(written, 6);
}
