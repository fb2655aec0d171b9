/*
 * Exercises the global pool that finds entries by name across attached archives, their patches and
 * copies on disk. A fixture starts the pool for each test and ends it afterwards; the tests write
 * small archives, attach them and read entries back by two routes that must agree. They cover
 * which archive answers, when copies are made and dropped, how patches survive a new start, and
 * what happens to damaged, replaced, split or queued archives. As the pool is shared by the whole
 * process, a test must not leave it running.
 */
#include <gtest/gtest.h>

#include <condition_variable>
#include <filesystem>
#include <thread>

#include "framework/archive/GlobalNtyPool.h"
#include "framework/archive/NtyPoolCommon.h"
#include "framework/archive/NtyReader.h"
#include "framework/archive/NtyWriter.h"
#include "framework/core/LTStorage.h"
#include "framework/core/Stream.h"
#include "tests/kit/DeviceStorage.h"

using namespace lussetBase;
using namespace lussetBase::util;
using namespace lussetBase::util::GNP;
using Data::LT159::LussetKey;

namespace {

using Entries = std::map<std::string, std::string>;

class Pool : public testing::Test {
protected:
    // The device folder and the key are members, so they exist before the pool starts and are
    // destroyed after the destructor has ended it.
    Pool() { EXPECT_EQ(GlobalNtyPool::initalize(&m_key), LT_SUCCESS); }
    ~Pool() override { GlobalNtyPool::terminate(); }

    // Half of the entries compressed, all enciphered.
    std::string write(const std::string& path, const Entries& entries,
                      const LussetKey* key = nullptr) {
        Data::NtyWriter writer(path);
        for (const auto& [name, contents] : entries) {
            EXPECT_TRUE(
                writer.add(name, contents, name.size() % 2, NTY_CIPHER_MD159, key ? key : &m_key));
        }
        EXPECT_TRUE(writer.commit());
        return path;
    }
    // Writing to a name that is already attached replaces the file and attaches it again, which
    // several tests rely on.
    std::string attach(const std::string& name, const Entries& entries) {
        const std::string path = write(m_device.cache(name), entries);
        EXPECT_EQ(GlobalNtyPool::attach(path, nullptr, ATTACH_NOW), LT_SUCCESS);
        return path;
    }

    // Through a stream of the pool, and through the storage.
    std::string read(const std::string& name) {
        // Returns "none" when the pool has no sound entry, so tests can compare plain text. For an
        // entry that is found, both routes must give the same bytes.
        std::unique_ptr<IO::Stream> stream;
        if (GlobalNtyPool::getStream(name, &stream) < 0) {
            return "none";
        }
        std::string contents(static_cast<size_t>(stream->getLength()), '\0');
        EXPECT_EQ(stream->read(contents.data(), contents.size()), stream->getLength());
        std::string stored;
        EXPECT_EQ(LTStorage::readToBuffer(name, STORAGE_READ, stored), LT_SUCCESS);
        EXPECT_EQ(stored, contents);
        return contents;
    }

    DeviceStorage m_device;
    const LussetKey m_key{"korvel!!"};
};

// Waits for the end of a run.
class Listener : public GNPAsyncOperationEventListener {
public:
    void globalNtyPoolAsyncEvent(GNP_ASYNC_OPERATION_EVENT event,
                                 const GNPAsyncResult* result) override {
        std::lock_guard lock(m_mutex);
        // Each event adds its number, the path if there is a result, and a space, so a whole run
        // can be compared as one string.
        m_events += std::to_string(event) + (result ? result->path + " " : " ");
        m_isDone = event == GNP_EVENT_ENDED;
        // Notifies while the lock is held, so the waiting test cannot leave events() and destroy
        // the listener before this call is done.
        m_changed.notify_all();
    }
    std::string events() {
        std::unique_lock lock(m_mutex);
        // The condition also covers a run that ended before the wait began. Since m_isDone stays
        // true, a second run needs a new Listener.
        m_changed.wait(lock, [&] { return m_isDone; });
        return m_events;
    }

private:
    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::string m_events;
    bool m_isDone = false;
};

const std::string kLong(20'000, 'l');

}  // namespace

TEST_F(Pool, FindsEntriesInTheOrderOfAttaching) {
    attach("a.nty", {{"img/x.png", "a"}, {"only_a", kLong}});
    // This miss must not be remembered: once ab.nty is attached, the same name has to be found.
    EXPECT_EQ(read("only_ab"), "none");
    attach("ab.nty", {{"img/x.png", "ab"}, {"only_ab", kLong + "!"}});
    EXPECT_EQ(read("img/x.png"), "a");
    // With a prefix the named archive answers, with or without its extension. Later reads by the
    // bare name still go to the archive attached first.
    EXPECT_EQ(read("NTY://ab/img/x.png"), "ab");
    EXPECT_EQ(read("NTY://ab.nty/img/x.png"), "ab");
    EXPECT_EQ(read("img/x.png"), "a");
    EXPECT_EQ(read("only_ab"), kLong + "!");
    for (const char* none : {"x.png", "img/x", "NTY://a/only_ab", "NTY://", "NTY://a", "NTY:///x",
                             "NTY://b/img/x.png", ""}) {
        EXPECT_EQ(read(none), "none") << none;
    }
    std::string path;
    EXPECT_EQ(GlobalNtyPool::lookupReadablePath("only_ab", &path), LT_SUCCESS);
    EXPECT_EQ(path, "NTY://ab.nty/only_ab");

    // Unlike the prefix, detach wants the name with its extension. Once a.nty is gone, ab.nty
    // answers for the shared name, and the detached file stays on disk.
    EXPECT_EQ(GlobalNtyPool::detach("a", DETACH_ONLY), GNP_NO_VOLUME);
    EXPECT_EQ(GlobalNtyPool::detach("", DETACH_ONLY), GNP_NO_VOLUME);
    EXPECT_EQ(GlobalNtyPool::detach("a.nty", DETACH_ONLY), LT_SUCCESS);
    EXPECT_EQ(read("img/x.png"), "ab");
    EXPECT_EQ(read("only_a"), "none");
    EXPECT_TRUE(std::filesystem::exists(m_device.cache("a.nty")));
}

TEST_F(Pool, ArchivesMayHaveKeysOfTheirOwn) {
    // Differs from the pool's key, so reading succeeds only if the key given to attach is used for
    // this archive.
    const LussetKey own("another key 16 b");
    const std::string path = write(m_device.cache("own.nty"), {{"x", "secret"}}, &own);
    ASSERT_EQ(GlobalNtyPool::attach(path, &own, ATTACH_NOW), LT_SUCCESS);
    EXPECT_EQ(read("x"), "secret");
}

TEST_F(Pool, CopiesOnDiskAreSoundAndFollowTheArchive) {
    // Both entries end in the same file name, so their copies would overwrite each other if the
    // folder did not count.
    const std::string file =
        attach("a.nty", {{"img/12/movie.mp4", "old"}, {"img/13/movie.mp4", kLong}});
    std::string path;
    std::string other;
    ASSERT_EQ(GlobalNtyPool::createLocalCache("img/12/movie.mp4", &path), LT_SUCCESS);
    ASSERT_EQ(GlobalNtyPool::createLocalCache("img/13/movie.mp4", &other), LT_SUCCESS);
    EXPECT_EQ(readFile(path), "old");
    EXPECT_EQ(readFile(other), kLong);
    EXPECT_TRUE(path.ends_with("movie.mp4"));
    // The pool has already made this copy; it must notice that the file is gone and write it
    // again.
    std::filesystem::remove(path);
    EXPECT_EQ(GlobalNtyPool::createLocalCache("img/12/movie.mp4", &path), LT_SUCCESS);
    EXPECT_EQ(readFile(path), "old");

    // Another run finds a copy that was damaged meanwhile.
    GlobalNtyPool::terminate();
    // One byte shorter than the real contents. The pool was ended first, so the new one meets the
    // file without having made it itself.
    ASSERT_TRUE(writeFileSafely(other, kLong.substr(1)));
    GlobalNtyPool::initalize(&m_key);
    GlobalNtyPool::attach(file, nullptr, ATTACH_NOW);
    EXPECT_EQ(GlobalNtyPool::createLocalCacheFromList({"img/12/movie.mp4", "img/13/movie.mp4"}),
              LT_SUCCESS);
    EXPECT_EQ(readFile(other), kLong);

    // Detaching deletes the copies. Otherwise the next a.nty, with the same entry name, could be
    // answered with the old contents.
    GlobalNtyPool::detach("a.nty", DETACH_ONLY);
    EXPECT_FALSE(std::filesystem::exists(path));
    attach("a.nty", {{"img/12/movie.mp4", "new"}});
    EXPECT_EQ(read("img/12/movie.mp4"), "new");
    EXPECT_EQ(GlobalNtyPool::purgeLocalCacheAll(nullptr, PURGE_COPIES | PURGE_TITLES), LT_SUCCESS);
    // After the purge folders may remain but no files, and the entry can still be read from the
    // archive.
    for (const auto& item :
         std::filesystem::recursive_directory_iterator(m_device.cache("GNPCACHE"))) {
        EXPECT_TRUE(item.is_directory()) << item.path();
    }
    EXPECT_EQ(read("img/12/movie.mp4"), "new");
}

// They would take as much room once more as the archives.
TEST_F(Pool, ReadsWithoutCopiesOnDisk) {
    attach("a.nty", {{"img/x.png", kLong}});
    // Reads through the stream and through the storage; neither may leave a file in the cache
    // folder.
    EXPECT_EQ(read("img/x.png"), kLong);
    for (const auto& item :
         std::filesystem::recursive_directory_iterator(m_device.cache("GNPCACHE"))) {
        EXPECT_TRUE(item.is_directory()) << item.path();
    }
}

TEST_F(Pool, NeverHandsOutADamagedEntry) {
    for (const char* name : {"odd", "even"}) {  // one of them is compressed
        const std::string file = write(m_device.cache("a.nty"), {{name, kLong}});
        std::string archive = readFile(file);
        Data::NtyReader reader;
        ASSERT_TRUE(reader.open(file));
        // Flips a single bit inside the entry's data. The archive's structure is untouched, so
        // attaching still succeeds and the damage has to be found on reading, for packed and
        // unpacked entries alike.
        archive[reader.segments()[0].dataOffset + 30] ^= 1;
        ASSERT_TRUE(writeFileSafely(file, archive));
        ASSERT_EQ(GlobalNtyPool::attach(file, nullptr, ATTACH_NOW), LT_SUCCESS);
        EXPECT_EQ(read(name), "none");
        std::string contents;
        EXPECT_EQ(LTStorage::readToBuffer(name, STORAGE_READ, contents), LT_FAILURE);
    }
}

TEST_F(Pool, ReadsWholeEntriesWhileTheirArchiveIsReplaced) {
    // "x" is the second entry in one archive and the first in the other, and its length differs
    // too. Using the position from one file with the data of the other would therefore show up.
    const Entries entries[] = {{{"first", "1"}, {"x", kLong}}, {{"x", kLong + kLong}}};
    attach("a.nty", entries[0]);
    std::atomic<bool> isDone = false;
    std::thread reader([&] {
        while (!isDone) {
            std::string contents;
            // A read may fail while the archive is being exchanged, but one that succeeds must
            // give one of the two contents in full, not a mixture.
            if (LTStorage::readToBuffer("x", STORAGE_READ, contents) == LT_SUCCESS) {
                EXPECT_TRUE(contents == kLong || contents == kLong + kLong);
            }
        }
    });
    for (int i = 1; i <= 100; ++i) {
        attach("a.nty", entries[i % 2]);
    }
    isDone = true;
    reader.join();
}

TEST_F(Pool, FollowsAnArchiveWithoutIdentity) {
    const std::string path = m_device.cache("a.nty");
    for (const char* contents : {"old", "new"}) {
        std::string archive = readFile(write(path, {{"xx", contents}}));
        // Searches for a two-byte tag and overwrites its second byte, so the archive no longer
        // carries it. Both contents have three letters and are stored unpacked, so a stale entry
        // could not be noticed by its length.
        const size_t tag = archive.find("\xC6\x2F");
        ASSERT_NE(tag, archive.npos);
        archive[tag + 1] = 0;
        ASSERT_TRUE(writeFileSafely(path, archive));
        ASSERT_EQ(GlobalNtyPool::attach(path, nullptr, ATTACH_NOW), LT_SUCCESS);
        EXPECT_EQ(read("xx"), contents);
    }
}

TEST_F(Pool, NewestPatchHasTheAnswer) {
    const std::string file = attach("a.nty", {{"x", "base"}, {"y", "base"}, {"z", "base"}});
    EXPECT_EQ(read("x") + read("y") + read("z"), "basebasebase");
    // One patch lies in the cache folder and the other outside it. Adding them removes the file
    // from the cache folder but leaves the other in place.
    const std::string first = write(m_device.cache("p1"), {{"x", "one"}, {"y", "one"}});
    const std::string second = write(m_device.path("p2"), {{"x", "two"}, {"new", "two"}});
    // No b.nty is attached, so the patch is refused, and its file has to survive for the next
    // call.
    EXPECT_EQ(GlobalNtyPool::addPatchNTY("b.nty", first, 1, ATTACH_NOW), GNP_NO_VOLUME);
    ASSERT_EQ(GlobalNtyPool::addPatchNTY("a.nty", first, 1, ATTACH_NOW), LT_SUCCESS);
    ASSERT_EQ(GlobalNtyPool::addPatchNTY("a.nty", second, 2, ATTACH_NOW), LT_SUCCESS);
    EXPECT_FALSE(std::filesystem::exists(first));
    EXPECT_TRUE(std::filesystem::exists(second));
    EXPECT_EQ(GlobalNtyPool::addPatchNTY("a.nty", "missing", 3, ATTACH_NOW), GNP_NO_FILE);
    // Adding a patch again under the same id succeeds and changes nothing in the answers below.
    EXPECT_EQ(GlobalNtyPool::addPatchNTY("a.nty", second, 2, ATTACH_NOW), LT_SUCCESS);

    auto all = [&] { return read("x") + read("y") + read("z") + read("NTY://a/new"); };
    // "x" comes from patch 2, "y" from patch 1 and "z" from the archive. "new" exists only in
    // patch 2 but is reached under the archive's name.
    EXPECT_EQ(all(), "twoonebasetwo");
    uint64_t id = 0;
    EXPECT_EQ(GlobalNtyPool::getLastPatchId("a.nty", &id), LT_SUCCESS);
    // The failed attempt with id 3 must not count.
    EXPECT_EQ(id, 2u);

    // They are there again the next time, but for one that was damaged.
    GlobalNtyPool::detach("a.nty", DETACH_ONLY);
    GlobalNtyPool::attach(file, nullptr, ATTACH_NOW);
    EXPECT_EQ(all(), "twoonebasetwo");
    GlobalNtyPool::detach("a.nty", DETACH_ONLY);
    // The file of a patch is named after its id with the bytes reversed: 2 becomes
    // 144115188075855872.
    ASSERT_TRUE(writeFileSafely(
        file + ".Gemfile/" + std::to_string(__builtin_bswap64(2)) + ".assets", "bad"));
    // Without patch 2, "x" falls back to patch 1 and "new" is gone. The second pass checks that
    // the first attach left things in a state that gives the same answers.
    for (int i = 0; i < 2; ++i) {
        GlobalNtyPool::attach(file, nullptr, ATTACH_NOW);
        EXPECT_EQ(all(), "oneonebasenone");
        GlobalNtyPool::detach("a.nty", DETACH_ONLY);
    }
}

TEST_F(Pool, RemovesAllFilesOfAnArchive) {
    const std::string file = attach("a.nty", {{"x", "base"}, {"y", "base"}});
    GlobalNtyPool::addPatchNTY("a.nty", write(m_device.cache("p1"), {{"x", "1"}}), 1, ATTACH_NOW);
    // Written but never attached, as remove must work on such files too. Removing it a second time
    // gives a negative result.
    const std::string other = write(m_device.cache("b.nty"), {{"x", "base"}});
    EXPECT_EQ(GlobalNtyPool::remove(file), LT_SUCCESS);
    EXPECT_EQ(GlobalNtyPool::remove(other), LT_SUCCESS);
    EXPECT_LT(GlobalNtyPool::remove(other), 0);
    EXPECT_EQ(read("x"), "none");
    // Apart from the pool's own folder nothing may be left, which includes the patch files kept
    // for a.nty.
    for (const auto& item : std::filesystem::directory_iterator(m_device.cache(""))) {
        EXPECT_EQ(item.path().filename(), "GNPCACHE");
    }
    m_device.put("assets/packed.nty", readFile(write(m_device.path("c"), {{"x", "asset"}})));
    ASSERT_EQ(GlobalNtyPool::attach("packed.nty", nullptr, ATTACH_NOW), LT_SUCCESS);
    EXPECT_EQ(read("x"), "asset");
    // An archive from the assets can be attached, but remove must not delete its file.
    GlobalNtyPool::remove("packed.nty");
    EXPECT_TRUE(std::filesystem::exists(m_device.path("assets/packed.nty")));
}

TEST_F(Pool, JoinsArchivesThatCameInParts) {
    // Written outside the cache, so that the pool finds only the parts there and has to join them.
    const std::string archive = readFile(write(m_device.path("a"), {{"x", kLong}, {"y", "1"}}));
    m_device.putSplit("files/Cache/big.nty", archive, 100, 1);
    ASSERT_EQ(GlobalNtyPool::attach("big.nty", nullptr, ATTACH_NOW), LT_SUCCESS);
    EXPECT_EQ(read("x"), kLong);
    GlobalNtyPool::detach("big.nty", DETACH_ONLY);

    const std::string newer = readFile(write(m_device.path("a"), {{"x", "new"}}));
    // The last argument goes from 1 to 2 for the newer parts. The earlier contents must not be
    // served again, so the parts have to be joined anew.
    m_device.putSplit("files/Cache/big.nty", newer, 100, 2);
    ASSERT_EQ(GlobalNtyPool::attach("big.nty", nullptr, ATTACH_NOW), LT_SUCCESS);
    EXPECT_EQ(read("x"), "new");
}

TEST_F(Pool, QueuedArchivesReportHowTheyWent) {
    const std::string a = write(m_device.cache("a.nty"), {{"x", "base"}});
    const std::string patch = write(m_device.cache("p1"), {{"x", "patched"}});
    GlobalNtyPool::attach(a, nullptr, ATTACH_QUEUED);
    GlobalNtyPool::attach("missing", nullptr, ATTACH_QUEUED);
    GlobalNtyPool::addPatchNTY("a.nty", patch, 1, ATTACH_QUEUED);
    // Queued archives are counted, including the missing one, but nothing is attached before
    // attachAll.
    EXPECT_EQ(GlobalNtyPool::getAttachQueueCount(), 3u);
    EXPECT_FALSE(GlobalNtyPool::isAttached("a.nty"));
    Listener listener;
    ASSERT_EQ(GlobalNtyPool::attachAll(&listener), LT_SUCCESS);
    // 1 opens the run and 2 closes it; 3 reports an archive or patch that was attached and 4 one
    // that failed. The missing file does not stop the queue, and the patch finds a.nty because the
    // order is kept.
    EXPECT_EQ(listener.events(), "1 3" + a + " 4missing 3" + patch + " 2 ");
    EXPECT_EQ(read("x"), "patched");

    Listener idle;
    ASSERT_EQ(GlobalNtyPool::attachAll(&idle), LT_SUCCESS);
    // An empty queue still reports a start and an end; otherwise events() would wait for ever.
    EXPECT_EQ(idle.events(), "1 2 ");
}

TEST_F(Pool, HoldsAnArchiveOnceWhoeverAttachesIt) {
    const std::string path = write(m_device.cache("a.nty"), {{"x", "a"}});
    // Two threads attach the same path 200 times each. A single detach must then remove it, so
    // repeated attaching may neither add it twice nor count uses.
    const auto attachOften = [&] {
        for (int i = 0; i < 200; ++i) {
            EXPECT_EQ(GlobalNtyPool::attach(path, nullptr, ATTACH_NOW), LT_SUCCESS);
        }
    };
    std::thread other(attachOften);
    attachOften();
    other.join();
    EXPECT_EQ(GlobalNtyPool::detach("a.nty", DETACH_ONLY), LT_SUCCESS);
    EXPECT_FALSE(GlobalNtyPool::isAttached("a.nty"));
}

// A plain TEST without the Pool fixture, so no pool is running, and each call that returns a code
// must give GNP_NO_POOL rather than an error about the archive.
TEST(NoPool, EveryCallSaysSo) {
    std::string path;
    std::unique_ptr<IO::Stream> stream;
    EXPECT_EQ(GlobalNtyPool::attach("a", nullptr, ATTACH_NOW), GNP_NO_POOL);
    EXPECT_EQ(GlobalNtyPool::attachAll(nullptr), GNP_NO_POOL);
    EXPECT_EQ(GlobalNtyPool::detach("a", DETACH_ONLY), GNP_NO_POOL);
    EXPECT_EQ(GlobalNtyPool::remove("a"), GNP_NO_POOL);
    EXPECT_EQ(GlobalNtyPool::getStream("a", &stream), GNP_NO_POOL);
    EXPECT_EQ(GlobalNtyPool::createLocalCache("a", &path), GNP_NO_POOL);
    EXPECT_EQ(GlobalNtyPool::purgeLocalCacheAll(nullptr, 3), GNP_NO_POOL);
    EXPECT_FALSE(GlobalNtyPool::isAttached("a"));
}
