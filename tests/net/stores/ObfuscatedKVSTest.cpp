/*
 * Tests the encrypted key-value store and its alternate: what it reads back, how it reports
 * errors, and what survives damage and full disks. Most tests write, close the store with
 * finalize() and read again, so that the answer comes from the files and not from memory. A write
 * or removal that fails for want of room is still remembered and visible to readers, and it
 * reaches the disk with a later write that succeeds. Repair keeps the values that can still be
 * found.
 */
#include "net/stores/ObfuscatedKVS.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <random>

#include "framework/core/SafeFile.h"
#include "tests/kit/FileSizeLimit.h"
#include "tests/kit/PlayerDatabase.h"

namespace {

using dal::kvs::ObfuscatedKVS;
using Pairs = std::map<std::string, std::string>;

class ObfuscatedKVSTest : public testing::Test {
protected:
    // Asks for the instance at each call, so a store that finalize() has closed is opened again by
    // the next use. Don't hold on to the reference across finalize().
    static ObfuscatedKVS& store(bool isAlternate = false) {
        ObfuscatedKVS* store = nullptr;
        const auto status = isAlternate ? ObfuscatedKVS::getAlterInstance(store)
                                        : ObfuscatedKVS::getInstance(store);
        EXPECT_TRUE(status.ok()) << status.ToString();
        return *store;
    }

    // The value, or the fault.
    static std::string read(const std::string& key, bool isAlternate = false) {
        // The question mark would show up in a comparison if a read claimed success without
        // setting the value.
        std::pair<std::string, std::string> pair{key, "?"};
        const auto status = store(isAlternate).read(pair);
        return status.ok() ? pair.second : status.ToString();
    }

    const PlayerDatabase m_player;
};

TEST_F(ObfuscatedKVSTest, keepsTextsAcrossRunsAndReadableOnlyWithTheKey) {
    // The values cover an ordinary text, one of exactly 16 characters and an empty one, which must
    // come back as empty and not as missing.
    const Pairs pairs{{"name", "Straw hat"}, {"full block", "0123456789abcdef"}, {"empty", ""}};
    ASSERT_TRUE(store().write(pairs, true).ok());
    store().finalize();

    for (const auto& [key, value] : pairs) {
        EXPECT_EQ(read(key), value);
    }
    std::set<std::string> keys;
    ASSERT_TRUE(store().keys(keys).ok());
    EXPECT_EQ(keys, (std::set<std::string>{"empty", "full block", "name"}));
    std::string path;
    ObfuscatedKVS::storeKVSName(path, false);
    for (const auto& file : std::filesystem::directory_iterator(path)) {
        // Searches the raw bytes of each file for a part of the stored value. The names of the
        // keys aren't checked.
        EXPECT_EQ(readFile(file.path()).find("Straw"), std::string::npos);
    }
}

TEST_F(ObfuscatedKVSTest, reportsWhatIsMissingOrWrong) {
    EXPECT_EQ(read("absent"), "NotFound: ");
    EXPECT_EQ(read(""), "Invalid argument: Empty key.");
    EXPECT_EQ(store().write({}, false).ToString(), "Invalid argument: Empty key value map.");
    // One empty key refuses the whole map, so the valid pair beside it isn't written either, as
    // the read of "b" shows.
    EXPECT_EQ(store().write({{"", "a"}, {"b", "c"}}, false).ToString(),
              "Invalid argument: Empty key in map.");
    EXPECT_EQ(read("b"), "NotFound: ");

    ASSERT_TRUE(store().write({{"here", "1"}}, false).ok());
    // Unlike the read of a single key, the read of a map doesn't fail over an absent one. It
    // empties that value, so "old" becomes "".
    Pairs some{{"here", ""}, {"absent", "old"}};
    EXPECT_TRUE(store().read(some).ok());
    EXPECT_EQ(some, (Pairs{{"here", "1"}, {"absent", ""}}));
    EXPECT_TRUE(store().remove({"here", "absent"}, false).ok());
    EXPECT_EQ(read("here"), "NotFound: ");
}

TEST_F(ObfuscatedKVSTest, emptiesOneStoreAndLeavesTheOther) {
    ASSERT_TRUE(store(false).write({{"key", "main"}}, false).ok());
    ASSERT_TRUE(store(true).write({{"key", "alternate"}}, false).ok());
    EXPECT_TRUE(ObfuscatedKVS::destroy(true).ok());
    EXPECT_EQ(read("key", true), "NotFound: ");
    EXPECT_EQ(read("key", false), "main");
}

TEST_F(ObfuscatedKVSTest, savesWhatADamagedStoreStillHolds) {
    ASSERT_TRUE(store().write({{"key", "value"}}, true).ok());
    store().finalize();
    EXPECT_EQ(read("key"), "value");  // now it lies in a table
    store().finalize();
    std::string path;
    ObfuscatedKVS::storeKVSName(path, false);
    // CURRENT names the manifest, which in turn lists the tables. Without it the value has to be
    // found again from the table itself.
    std::filesystem::remove(path + "/CURRENT");
    EXPECT_TRUE(ObfuscatedKVS::openOrRepair(false).ok());
    EXPECT_EQ(read("key"), "value");
}

TEST_F(ObfuscatedKVSTest, staysReadableWhereAFullDiskKeepsItFromRepair) {
    ASSERT_TRUE(store().write({{"key", "value"}}, true).ok());
    {
        const FileSizeLimit full(10);
        EXPECT_FALSE(ObfuscatedKVS::repair(false).ok());
        // A repair that fails for want of room must leave the old files usable, so the value is
        // read while the limit still holds.
        EXPECT_EQ(read("key"), "value");
    }
    EXPECT_TRUE(ObfuscatedKVS::repair(false).ok());
    EXPECT_EQ(read("key"), "value");
}

TEST_F(ObfuscatedKVSTest, survivesAFullDiskAndAWriteThatWasCutOff) {
    {
        const FileSizeLimit full(10);
        // The failed first opening may leave pieces of files behind. They mustn't keep the next
        // opening, with room again, from succeeding.
        EXPECT_FALSE(ObfuscatedKVS::openOrRepair(false).ok());
    }
    EXPECT_TRUE(ObfuscatedKVS::openOrRepair(false).ok());
    ASSERT_TRUE(store().write({{"name", "Straw hat"}}, true).ok());
    ASSERT_TRUE(store().write({{"late", "lost"}}, true).ok());
    store().finalize();

    std::string path;
    ObfuscatedKVS::storeKVSName(path, false);
    for (const auto& file : std::filesystem::directory_iterator(path)) {
        if (file.path().extension() == ".log") {
            // The log grows at its end, so losing five bytes spoils just the record written last.
            // "late" is lost, "name" before it stays, and the files aren't set aside as damaged.
            std::filesystem::resize_file(file, file.file_size() - 5);
        }
    }
    EXPECT_TRUE(ObfuscatedKVS::openOrRepair(false).ok());
    EXPECT_EQ(read("name"), "Straw hat");
    EXPECT_EQ(read("late"), "NotFound: ");
    EXPECT_FALSE(std::filesystem::exists(path + ".replaced-1"));
}

TEST_F(ObfuscatedKVSTest, keepsWhatIsWrittenAfterTheDiskWasFull) {
    ASSERT_TRUE(store().write({{"name", "Straw hat"}, {"old", "1"}}, false).ok());
    {
        // A value of 300 characters can't fit into a file of 200 bytes, so each of the writes
        // fails.
        const FileSizeLimit full(200);
        for (int i = 0; i < 3; ++i) {
            EXPECT_FALSE(store().write({{"large", std::string(300, 'x')}}, false).ok());
        }
        EXPECT_FALSE(store().remove({"old"}, false).ok());
        EXPECT_EQ(read("large"), std::string(300, 'x')) << "as long as the game runs";
        EXPECT_EQ(read("old"), "NotFound: ");
    }
    // The first write with room again also has to bring along what failed before. After the
    // reopening "old" is still removed, and "large" has the newer value "2" instead of the 300
    // characters.
    ASSERT_TRUE(store().write({{"after", "kept"}, {"large", "2"}}, false).ok());
    store().finalize();
    EXPECT_EQ(read("name"), "Straw hat");
    EXPECT_EQ(read("after"), "kept");
    EXPECT_EQ(read("large"), "2");
    EXPECT_EQ(read("old"), "NotFound: ");
}

// What the store tidies up on its own thread can meet the next shortage.
TEST_F(ObfuscatedKVSTest, takesWritesAgainHoweverOftenTheDiskWasFull) {
    ASSERT_TRUE(store().write({{"name", "Straw hat"}}, true).ok());
    for (int i = 0; i < 50; ++i) {
        const std::string round = std::to_string(i);
        {
            const FileSizeLimit full(10);
            EXPECT_FALSE(store().write({{"round", round}}, true).ok());
        }
        const auto status = store().write({{"again", round}}, true);
        ASSERT_TRUE(status.ok()) << status.ToString() << " in round " << i;
    }
    store().finalize();
    // The last round is 49. Its failed write of "round" was made good by the write of "again"
    // after it, so both read as 49 and the joined text ends in 4949.
    EXPECT_EQ(read("name") + read("round") + read("again"), "Straw hat4949");
}

// Which can't be made smaller.
std::string battleOf(size_t size) {
    // The generator starts from its default seed each time, so the same size gives the same text.
    // The remainder plus one lies between 1 and 255, so no zero byte occurs.
    std::minstd_rand random;
    std::string battle(size, '\0');
    std::ranges::generate(battle, [&random] { return static_cast<char>(random() % 255 + 1); });
    return battle;
}

// After many battles it has to put more in order than there may be room for.
TEST_F(ObfuscatedKVSTest, staysOpenHoweverMuchWasWrittenBeforeTheDiskWasFull) {
    ASSERT_TRUE(store().write({{"name", "Straw hat"}}, true).ok());
    // 30 turns of 100,000 bytes write 3 MB under one key, of which only the last value still
    // counts. The limit of 1,048,576 bytes further down is less than that total, but far more than
    // the live data needs.
    for (int turn = 0; turn < 30; ++turn) {
        ASSERT_TRUE(store().write({{"battle", battleOf(100'000)}}, false).ok());
    }
    {
        const FileSizeLimit full(10);
        EXPECT_FALSE(store().write({{"battle", "over"}}, true).ok());
    }
    const FileSizeLimit scarce(1 << 20);
    EXPECT_TRUE(store().write({{"crew", "1"}}, true).ok());
    EXPECT_EQ(read("name") + "," + read("battle") + "," + read("crew"), "Straw hat,over,1");
}

// As when a download takes the room that there was a moment before.
TEST_F(ObfuscatedKVSTest, remembersWhatItIsToldWhileItCannotBeOpenedAnew) {
    // The battle takes 2,097,152 bytes, twice the limit of 1,048,576 that follows. The store can't
    // be written anew under that limit, even after the tighter one has ended.
    ASSERT_TRUE(store().write({{"name", "Straw hat"}, {"battle", battleOf(2 << 20)}}, true).ok());
    {
        const FileSizeLimit scarce(1 << 20);
        {
            const FileSizeLimit full(10);
            EXPECT_FALSE(store().write({{"ship", "1"}}, true).ok());
        }
        EXPECT_FALSE(store().write({{"crew", "1"}}, true).ok());
        EXPECT_FALSE(store().write({{"crew", "2"}}, true).ok());
        // Both writes failed, yet the later one wins, so remembered changes keep their order.
        EXPECT_EQ(read("crew"), "2");
        EXPECT_EQ(read("name"), "Straw hat");
    }
    // With the limits gone, this removal succeeds and takes the remembered ship and crew to the
    // disk with it.
    ASSERT_TRUE(store().remove({"battle"}, true).ok());
    store().finalize();
    EXPECT_EQ(read("name") + "," + read("ship") + "," + read("crew"), "Straw hat,1,2");
}

TEST_F(ObfuscatedKVSTest, replacesItsFilesOnlyWhenTheyAreDamaged) {
    ASSERT_TRUE(store().write({{"name", "Straw hat"}}, true).ok());
    store().finalize();
    std::string path;
    ObfuscatedKVS::storeKVSName(path, false);

    // A folder in the place of a file stands for a read error.
    const std::string current = path + "/CURRENT";
    const std::string manifest = readFile(current);
    std::filesystem::remove(current);
    std::filesystem::create_directory(current);
    // An unreadable file mustn't be taken for a damaged one. Once the old content is back in
    // place, the store opens with its values.
    EXPECT_FALSE(ObfuscatedKVS::openOrRepair(false).ok());
    std::filesystem::remove(current);
    ASSERT_TRUE(writeFileSafely(current, manifest));
    EXPECT_TRUE(ObfuscatedKVS::openOrRepair(false).ok());
    EXPECT_EQ(read("name"), "Straw hat");

    store().finalize();
    ASSERT_TRUE(writeFileSafely(current, "nonsense"));
    EXPECT_TRUE(ObfuscatedKVS::openOrRepair(false).ok());
    EXPECT_EQ(read("name"), "Straw hat");
}

}  // namespace
