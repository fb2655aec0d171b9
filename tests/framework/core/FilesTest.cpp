#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "framework/core/AndroidContext.h"
#include "framework/core/Directory.h"
#include "framework/core/File.h"
#include "framework/core/LTStorage.h"
#include "framework/core/Path.h"
#include "framework/core/SafeFile.h"
#include "kits/AssetManager.h"
#include "tests/kit/DeviceFolder.h"

using namespace lussetBase;
using namespace lussetBase::IO;

namespace {

// A device with storage roots and a folder of packaged files.
class FilesTest : public testing::Test {
protected:
    FilesTest() {
        std::filesystem::create_directories(m_assets.folder + "/img");
        LT_android_get_context()->filesDir = m_folder.path("files");
        LT_android_get_context()->assetManager = &m_assets;
        EXPECT_TRUE(Directory::getIMP()->initialize());
        LTStorage::forgetAll();
    }
    ~FilesTest() override { *LT_android_get_context() = {}; }

    void put(const std::string& path, std::string_view contents = "x") {
        ASSERT_TRUE(writeFileSafely(m_folder.path(path), contents));
    }

    DeviceFolder m_folder;
    AAssetManager m_assets{m_folder.path("assets")};
};

TEST_F(FilesTest, opensPackagedFilesToReadOnly) {
    put("assets/img/a.png", std::string(1000, 'x') + "end");
    EXPECT_EQ(File::open("img/a.png", FILE_MODE_WRITE_NEW), nullptr);
    const std::unique_ptr<File> file = File::open("img/a.png", FILE_MODE_READ);
    ASSERT_TRUE(file);
    char bytes[100];
    EXPECT_EQ(file->read(bytes, sizeof(bytes)), 100);
    EXPECT_EQ(file->getPosition(), 100);
    EXPECT_EQ(file->getLength(), 1003);
    EXPECT_EQ(file->write("x", 1), -1);
    EXPECT_EQ(file->seek(-3, SEEK_FROM_END), 1000);
    EXPECT_EQ(file->read(bytes, sizeof(bytes)), 3);
    EXPECT_EQ(file->read(bytes, sizeof(bytes)), 0);
    EXPECT_EQ(File::open("img/../../files", FILE_MODE_READ), nullptr);
    EXPECT_EQ(File::open("img", FILE_MODE_READ), nullptr);
}

}  // namespace
