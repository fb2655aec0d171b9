#include <gtest/gtest.h>

#include <filesystem>

#include "framework/archive/LTFileSplitter.h"
#include "framework/core/SafeFile.h"
#include "tests/kit/DeviceStorage.h"

using lussetBase::util::LTFileSplitter;
using namespace lussetBase::util;

namespace {

class SplitFile : public testing::Test {
protected:
    int32_t combine(bool isVerified = true) {
        return LTFileSplitter::combine(m_base, m_joined, isVerified);
    }

    DeviceStorage m_device;
    const std::string m_base = m_device.path("movie");
    const std::string m_joined = m_device.cache("movie");
    std::string m_contents = std::string(70'000, 'a') + "the end";
};

}  // namespace

TEST_F(SplitFile, JoinsPartsAndKnowsTheirVersion) {
    for (size_t partSize : {500, 40'000, 100'000}) {
        m_device.putSplit("movie", m_contents, partSize, partSize);
        ASSERT_EQ(combine(), LT_SUCCESS);
        EXPECT_EQ(readFile(m_joined), m_contents);
        uint64_t serial = 0;
        EXPECT_EQ(LTFileSplitter::getStoredSerial(m_joined, &serial), LT_SUCCESS);
        EXPECT_EQ(serial, partSize);
    }
    EXPECT_EQ(LTFileSplitter::compareSerial(m_joined), LT_SUCCESS);  // there is no index to compare
    m_device.putSplit("files/Cache/movie", "new", 10, 1);
    EXPECT_EQ(LTFileSplitter::compareSerial(m_joined), SPLIT_OTHER_SERIAL);
    m_device.putSplit("assets/movie", "new", 10, 100'000);
    EXPECT_EQ(LTFileSplitter::compareSerial(m_joined), LT_SUCCESS);
    m_device.put("files/Cache/movie.idx.erb", "cut");
    EXPECT_EQ(LTFileSplitter::compareSerial(m_joined), SPLIT_SERIAL_CUT);
    EXPECT_EQ(LTFileSplitter::compareSerial("/other"), SPLIT_NO_SERIAL);
}

TEST_F(SplitFile, KeepsTheOldFileWhenAPartIsWrong) {
    m_device.put("files/Cache/movie", "old");
    EXPECT_EQ(combine(), SPLIT_NO_INDEX);

    m_device.putSplit("movie", m_contents, 30'000, 1);
    const std::string part = m_device.path("movie.01");
    const std::string whole = readFile(part);
    std::filesystem::resize_file(part, 29'999);
    EXPECT_EQ(combine(), SPLIT_BAD_PART);
    ASSERT_TRUE(writeFileSafely(part, whole + "x"));
    EXPECT_EQ(combine(), SPLIT_BAD_PART);
    ASSERT_TRUE(writeFileSafely(part, "x" + whole.substr(1)));
    EXPECT_EQ(combine(), SPLIT_BAD_PART);
    EXPECT_EQ(readFile(m_joined), "old");
    EXPECT_EQ(combine(false), LT_SUCCESS);  // its length is right

    std::string index = readFile(m_base + ".idx");
    ++index[19];
    ASSERT_TRUE(writeFileSafely(m_base + ".idx", index));
    EXPECT_EQ(combine(false), SPLIT_BAD_TOTAL);
    std::filesystem::remove(part);
    EXPECT_EQ(combine(), SPLIT_BAD_PART);
}

TEST_F(SplitFile, RefusesIndexesThatPromiseTooMuch) {
    m_device.putSplit("movie", "abc", 1, 1);
    const std::string index = readFile(m_base + ".idx");
    LTFileSplitter::header_t header;
    for (size_t size : {0u, 23u, 24u, 47u}) {
        ASSERT_TRUE(writeFileSafely(m_base + ".idx", index.substr(0, size)));
        EXPECT_EQ(LTFileSplitter::loadIndex(m_base + ".idx", &header, true), SPLIT_INDEX_CUT);
    }
    std::string hostile = index;
    hostile.replace(12, 4, "\xff\xff\xff\xff");
    ASSERT_TRUE(writeFileSafely(m_base + ".idx", hostile));
    EXPECT_EQ(LTFileSplitter::loadIndex(m_base + ".idx", &header, true), SPLIT_INDEX_CUT);
    EXPECT_EQ(LTFileSplitter::loadIndex(m_base + ".idx", &header, false), LT_SUCCESS);
}
