/*
 * Directs the global Android context to a temporary folder and sets it back at the end, so that
 * code which asks the context for its paths works in there. Each change of the context is followed
 * by a new start of the directories and by forgetting the storages, in this order. Files are then
 * put in whole, or as numbered parts with an index.
 */
#include "tests/kit/DeviceStorage.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "framework/archive/Checksums.h"
#include "framework/core/ByteOrder.h"
#include "framework/core/Directory.h"
#include "framework/core/LTStorage.h"
#include "framework/core/SafeFile.h"
#include "framework/core/TextFormat.h"

// The copy is taken before the body changes the context.
DeviceStorage::DeviceStorage() : m_before(*LT_android_get_context()) {
    std::filesystem::create_directories(m_assets.folder);
    LT_android_get_context()->filesDir = path("files");
    LT_android_get_context()->assetManager = &m_assets;
    EXPECT_TRUE(lussetBase::IO::Directory::getIMP()->initialize());
    lussetBase::LTStorage::forgetAll();
}

// The context is set back before the members go, so it never points to a destroyed m_assets.
DeviceStorage::~DeviceStorage() {
    *LT_android_get_context() = m_before;
    // Without an asset manager there was no device before, and so nothing to start again.
    if (m_before.assetManager) {
        EXPECT_TRUE(lussetBase::IO::Directory::getIMP()->initialize());
        lussetBase::LTStorage::forgetAll();
    }
}

void DeviceStorage::put(const std::string& name, std::string_view contents) const {
    std::filesystem::create_directories(std::filesystem::path(path(name)).parent_path());
    ASSERT_TRUE(writeFileSafely(path(name), contents));
}

void DeviceStorage::putSplit(const std::string& name, std::string_view contents, size_t partSize,
                             uint64_t serial) const {
    for (const auto& [ending, part] : splitFile(contents, partSize, serial)) {
        put(name + ending, part);
    }
}

// Five bytes with a part size of 2 give ".00", ".01" and ".02" with 2, 2 and 1 bytes. Empty
// contents give only the index. The part size has to be above zero.
std::map<std::string, std::string> splitFile(std::string_view contents, size_t partSize,
                                             uint64_t serial) {
    std::map<std::string, std::string> files;
    std::string parts;
    for (size_t start = 0; start < contents.size(); start += partSize) {
        const std::string_view part = contents.substr(start, partSize);
        files[formatText(".%02d", start / partSize)] = part;
        appendBigEndian(parts, static_cast<uint32_t>(part.size()));
        // The checksum covers everything from the beginning to the end of this part, not the part
        // alone.
        appendBigEndian(parts, LT_adler32(0, contents.data(), start + part.size()));
    }
    std::string index = "LTSP";
    appendBigEndian(index, serial);
    // Each part adds a size and a checksum of four bytes each, so the length divided by 8 is their
    // number.
    appendBigEndian(index, static_cast<uint32_t>(parts.size() / 8));
    appendBigEndian(index, static_cast<uint32_t>(contents.size()));
    appendBigEndian(index, LT_adler32(0, contents.data(), contents.size()));
    files[".idx"] = index + parts;
    return files;
}
