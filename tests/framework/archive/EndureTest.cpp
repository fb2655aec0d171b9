/*
 * Puts archives of up to ten thousand entries under load: many reading threads, writers killed
 * halfway, and files that may not grow. Names and contents are computed from an entry's number and
 * a version word, so a reader can work out what to expect without keeping the data. Writers that
 * are to die run in a forked process, and the parent then checks what they left on disk. What must
 * hold is that an archive is entirely old or entirely new, and that a broken copy is never
 * returned.
 */
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "framework/archive/GlobalNtyPool.h"
#include "framework/archive/LTFileDecoder.h"
#include "framework/archive/NtyReader.h"
#include "framework/archive/NtyWriter.h"
#include "framework/core/BinaryStream.h"
#include "framework/core/LTStorage.h"
#include "tests/kit/DeviceStorage.h"
#include "tests/kit/FileSizeLimit.h"

using namespace lussetBase;
using namespace lussetBase::util;
using namespace lussetBase::util::GNP;
using Data::NtyWriter;
using Data::LT159::LussetKey;

namespace {

constexpr int kEntries = 10'000;

// Ten folders share the entries; 123 becomes "res/3/123".
std::string nameOf(int i) {
    return "res/" + std::to_string(i % 10) + "/" + std::to_string(i);
}

// Each its own, mostly small, some empty or large.
std::string contentsOf(int i, const std::string& version) {
    // Whole lines are added until the size is reached, so the result may run over it. Entry 1 with
    // "base " has the line "base 7919\n" of 10 bytes and a size of 37, which gives 4 lines or 40
    // bytes. Multiples of 1500 have size 0 and stay empty. The version has to end in a space,
    // because expectWhole cuts there.
    const std::string line = version + std::to_string(i * 7919) + "\n";
    const int size = i % 1000 == 999 ? 200'000 : i * 37 % 1500;
    std::string contents;
    while (contents.size() < static_cast<size_t>(size)) {
        contents += line;
    }
    return contents;
}

class Endure : public testing::Test {
protected:
    bool write(const std::string& path, int step, const std::string& version) {
        // The entry's number picks the cipher, so a step that is a multiple of 4 uses
        // NTY_CIPHER_MD159 alone, while steps 1 and 111 reach all four.
        constexpr NTY_CIPHER kCiphers[] = {NTY_CIPHER_MD159, NTY_CIPHER_NONE, NTY_CIPHER_MD40,
                                           NTY_CIPHER_MD144};
        NtyWriter writer(path);
        bool isWritten = true;
        for (int i = 0; i < kEntries && isWritten; i += step) {
            isWritten =
                writer.add(nameOf(i), contentsOf(i, version), i % 3 == 0, kCiphers[i % 4], &m_key);
        }
        // After a failed add, commit is not called.
        return isWritten && writer.commit();
    }

    // All entries are there and of one version.
    void expectWhole(const std::string& path, int step) {
        // The step has to divide kEntries. With 111 there would be 91 entries, but the quotient is
        // 90.
        Data::NtyReader reader;
        ASSERT_TRUE(reader.open(path));
        ASSERT_EQ(reader.segments().size(), static_cast<size_t>(kEntries / step));
        std::set<std::string> versions;
        for (uint32_t i = 0; i < reader.segments().size(); ++i) {
            // An empty entry names no version and would add an empty string to the set as a second
            // one.
            if (reader.segments()[i].contentLength() == 0) {
                continue;
            }
            IO::BinaryStream contents;
            EXPECT_EQ(LTFileDecoder::extractToStream(&m_key, reader, contents, i), LT_SUCCESS);
            versions.insert(contents.contents().substr(0, contents.contents().find(' ')));
        }
        EXPECT_EQ(versions.size(), 1u);
    }

    // Runs the writer in a process of its own.
    template <class Work>
    pid_t start(const Work& work) {
        const pid_t writer = ::fork();
        if (writer == 0) {
            // The child leaves through _exit, so it runs neither the destructors of the fixture it
            // inherited nor the exit handlers of the test program.
            work();
            ::_exit(0);
        }
        return writer;
    }

    DeviceStorage m_device;
    const LussetKey m_key{"korvel!!"};
};

}  // namespace

// Packed, split, joined and patched, then read by eight threads while others come and go.
TEST_F(Endure, TenThousandEntriesComeBackByteForByte) {
    const std::string packed = m_device.path("packed");
    const std::string patch = m_device.path("patch");
    ASSERT_TRUE(write(packed, 1, "base "));
    // Holds each twentieth entry, which is why the readers expect "patched " where i % 20 is 0.
    ASSERT_TRUE(write(patch, 20, "patched "));
    ASSERT_TRUE(write(m_device.cache("other.nty"), 100, "other "));
    m_device.putSplit("files/Cache/big.nty", readFile(packed), 300'000, 1);

    ASSERT_EQ(GlobalNtyPool::initalize(&m_key), LT_SUCCESS);
    ASSERT_EQ(GlobalNtyPool::attach("big.nty", nullptr, ATTACH_NOW), LT_SUCCESS);
    ASSERT_EQ(GlobalNtyPool::addPatchNTY("big.nty", patch, 1, ATTACH_NOW), LT_SUCCESS);

    std::atomic<int> wrong = 0;
    std::vector<std::thread> readers;
    for (int thread = 0; thread < 8; ++thread) {
        // The thread number is captured by value since the loop changes it; the rest is captured
        // by reference and outlives the threads, which are joined below. Starting points lie 1250
        // apart, so eight readers are spread evenly over the 10,000 entries, and each still visits
        // every one.
        readers.emplace_back([&, thread] {
            for (int n = 0; n < kEntries; ++n) {
                const int i = (n + thread * 1250) % kEntries;
                const std::string expected = contentsOf(i, i % 20 == 0 ? "patched " : "base ");
                std::unique_ptr<IO::Stream> stream;
                // One byte more than expected, so that an entry that is too long gives a larger
                // count instead of passing.
                std::string contents(expected.size() + 1, '\0');
                const bool isRight = GlobalNtyPool::getStream(nameOf(i), &stream) == LT_SUCCESS &&
                                     stream->read(contents.data(), contents.size()) ==
                                         static_cast<int64_t>(expected.size()) &&
                                     contents.compare(0, expected.size(), expected) == 0;
                wrong += !isRight;
                if (n % 500 == 0) {  // every reader makes and uses copies on disk too
                    LTStorage::readToBuffer(nameOf(i), STORAGE_READ, contents);
                    wrong += contents != expected;
                }
            }
        });
    }
    // The names in other.nty also occur in big.nty, which was attached first and therefore
    // answers. Contents starting with "other " would count as wrong.
    for (int i = 0; i < 10; ++i) {
        EXPECT_EQ(GlobalNtyPool::attach("other.nty", nullptr, ATTACH_NOW), LT_SUCCESS);
        EXPECT_EQ(GlobalNtyPool::detach("other.nty", DETACH_ONLY), LT_SUCCESS);
    }
    for (std::thread& reader : readers) {
        reader.join();
    }
    EXPECT_EQ(wrong, 0);
    GlobalNtyPool::terminate();
}

TEST_F(Endure, KilledWritersLeaveTheOldArchiveOrTheNew) {
    const std::string path = m_device.path("a.nty");
    ASSERT_TRUE(write(path, 1000, "old "));
    for (int round = 0; round < 10; ++round) {
        // The child replaces the archive over and over until it is killed, after 3 ms in the first
        // round and 18.3 ms in the last, so the kill falls at different points of the work. Each
        // round starts from the file that the one before it left.
        const pid_t writer = start([&] {
            while (write(path, 1000, std::to_string(round) + " ")) {
            }
        });
        ::usleep(static_cast<useconds_t>(3000 + 1700 * round));
        ::kill(writer, SIGKILL);
        ::waitpid(writer, nullptr, 0);
        expectWhole(path, 1000);
    }
}

TEST_F(Endure, AFullDiskLeavesTheOldArchive) {
    const std::string path = m_device.path("a.nty");
    ASSERT_TRUE(write(path, 100, "old "));
    const std::string old = readFile(path);
    // The new archive passes even the largest limit: two thirds of its 1000 entries are stored
    // unpacked at about 750 bytes each, roughly half a million bytes. The inner block lifts the
    // limit before the old file is compared.
    for (const rlim_t limit : {0, 16, 1000, 5000, 100'000, 400'000}) {
        {
            const FileSizeLimit full(limit);
            EXPECT_FALSE(write(path, 10, "new ")) << limit;
        }
        EXPECT_EQ(readFile(path), old);
    }
}

TEST_F(Endure, HalfWrittenCopiesAreNeverServed) {
    // Entry 999, which is 9 × 111, is the large one with at least 200,000 bytes.
    constexpr int kStep = 111;  // some of them are large
    const std::string path = m_device.cache("a.nty");
    ASSERT_TRUE(write(path, kStep, "base "));
    // Called in the child and in the parent, as each process needs a pool of its own. The parent
    // ends its pool after each round, so none is running at the next fork.
    auto attach = [&] {
        return GlobalNtyPool::initalize(&m_key) == LT_SUCCESS &&
               GlobalNtyPool::attach(path, nullptr, ATTACH_NOW) == LT_SUCCESS;
    };
    auto copyAll = [] {
        bool isCopied = true;
        std::string copy;
        for (int i = 0; i < kEntries; i += kStep) {
            // Goes on after a failure, so the remaining entries are still copied.
            isCopied &= GlobalNtyPool::createLocalCache(nameOf(i), &copy) == LT_SUCCESS;
        }
        return isCopied;
    };
    for (int round = 0; round < 6; ++round) {
        // Round 0 is not killed: its limit of 10,000 bytes is too small for the copy of entry 999,
        // so copyAll fails and the child ends by itself. Rounds 1 to 5 have no limit and are
        // killed after 5.3 to 10.5 ms.
        const bool isKilled = round > 0;
        const pid_t writer = start([&] {
            const FileSizeLimit full(isKilled ? RLIM_INFINITY : 10'000);
            attach();
            for (int i = 0; i < 1000 && copyAll(); ++i) {
                // Without the purge later passes would find finished copies and write nothing that
                // a kill could interrupt.
                GlobalNtyPool::purgeLocalCacheAll(nullptr, PURGE_COPIES | PURGE_TITLES);
            }
        });
        if (isKilled) {
            ::usleep(static_cast<useconds_t>(4000 + 1300 * round));
            ::kill(writer, SIGKILL);
        }
        ::waitpid(writer, nullptr, 0);
        // The pool starts on top of whatever the child left in the cache, and each entry must
        // still read correctly.
        ASSERT_TRUE(attach());
        for (int i = 0; i < kEntries; i += kStep) {
            std::string contents;
            EXPECT_EQ(LTStorage::readToBuffer(nameOf(i), STORAGE_READ, contents), LT_SUCCESS);
            EXPECT_EQ(contents, contentsOf(i, "base ")) << i;
        }
        GlobalNtyPool::purgeLocalCacheAll(nullptr, PURGE_COPIES | PURGE_TITLES);
        GlobalNtyPool::terminate();
    }
}
