#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "framework/core/BinaryStream.h"
#include "framework/core/BufferedReader.h"
#include "framework/core/Directory.h"
#include "framework/core/File.h"
#include "framework/core/FileName.h"
#include "framework/core/LTFontLoader.h"
#include "framework/core/LTStorage.h"
#include "framework/core/Path.h"
#include "framework/core/SafeFile.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/DeviceStorage.h"
#include "tests/kit/FileSizeLimit.h"

using namespace lussetBase;
using namespace lussetBase::IO;

namespace {

class FilesTest : public testing::Test {
protected:
    void put(const std::string& path, std::string_view contents = "x") {
        m_device.put(path, contents);
    }

    DeviceStorage m_device;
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
    EXPECT_EQ(file->seek(3, SEEK_FROM_END), 1000);
    EXPECT_EQ(file->read(bytes, sizeof(bytes)), 3);
    EXPECT_EQ(file->read(bytes, sizeof(bytes)), 0);
    EXPECT_EQ(File::open("img/../../files", FILE_MODE_READ), nullptr);
    EXPECT_EQ(File::open("img", FILE_MODE_READ), nullptr);
}

TEST_F(FilesTest, readsAndWritesFiles) {
    const std::string path = m_device.path("data");
    ASSERT_TRUE(File::open(path, FILE_MODE_WRITE_NEW)->write("hello", 5) == 5);
    ASSERT_TRUE(File::open(path, FILE_MODE_WRITE | FILE_MODE_APPEND)->write("!", 1) == 1);
    const std::unique_ptr<File> file = File::open(path, FILE_MODE_READ | FILE_MODE_DESCRIPTOR);
    ASSERT_TRUE(file && file->descriptor());
    EXPECT_EQ(file->descriptor()->length, 6);
    EXPECT_EQ(file->write("x", 1), -1);
    char bytes[8];
    EXPECT_EQ(file->seek(4, SEEK_FROM_START), 4);
    EXPECT_EQ(file->read(bytes, sizeof(bytes)), 2);
    EXPECT_EQ(file->seek(-1, SEEK_FROM_START), -1);
    EXPECT_EQ(File::open(m_device.path("missing"), FILE_MODE_READ), nullptr);
}

TEST_F(FilesTest, managesFolders) {
    const Directory& directory = *Directory::getIMP();
    EXPECT_EQ(directory.getDocumentsPath(), m_device.path("files/Documents"));
    EXPECT_EQ(directory.getCachePath(), m_device.path("files/Cache"));
    put("assets/img/a.png");
    EXPECT_TRUE(directory.exists("img/a.png"));
    EXPECT_EQ(directory.getType("img/a.png"), FILE_KIND_REGULAR);

    const std::string folder = m_device.path("files/Cache/x");
    EXPECT_TRUE(directory.createDirectory(folder));
    EXPECT_FALSE(directory.createDirectory(folder));
    EXPECT_TRUE(directory.list(folder).empty());
    put("files/Cache/x/a");
    std::filesystem::create_directory_symlink(folder, folder + "/link");
    for (const DirectoryItem& item : directory.list(folder)) {
        EXPECT_EQ(item.fullPath, folder + "/" + item.name);
        EXPECT_EQ(item.kind, item.name == "a" ? FILE_KIND_REGULAR : FILE_KIND_LINK);
        EXPECT_FALSE(directory.remove(folder));
        EXPECT_TRUE(directory.remove(item.fullPath));
    }
    EXPECT_TRUE(directory.remove(folder));
    EXPECT_FALSE(directory.remove(folder));
    EXPECT_EQ(directory.getType(folder), 0u);
}

TEST(PathTest, takesPathsApartAndJoinsThem) {
    struct Case {
        const char* path;
        const char* fileName;
        const char* pathName;
    };
    for (const Case& c :
         {Case{"a/b/c.png", "c.png", "a/b"}, Case{"c.png", "c.png", "c.png"},
          Case{"/c.png", "c.png", "/"}, Case{"a/b/", "", "a/b/"}, Case{"", "", ""}}) {
        EXPECT_EQ(Path::getFileName(c.path), c.fileName);
        EXPECT_EQ(Path::getPathName(c.path), c.pathName);
    }
    EXPECT_EQ(Path::combinePathName("dir", "/file"), "dir/file");
    EXPECT_EQ(Path::combinePathName("dir/", "file"), "dir/file");
    EXPECT_EQ(Path::combinePathName("", "file"), "file");
    EXPECT_EQ(Path::lookupPathNameForGN("img/a.png"), "file:///android_asset/img/a.png");
    EXPECT_EQ(Path::lookupPathNameForGN("/sdcard/a.png"), "file:///sdcard/a.png");
}

TEST(FileNameTest, takesOnlySinglePathComponents) {
    for (const char* name : {"a.nty", "..a", "海賊.png", "a b"}) {
        EXPECT_TRUE(isSafeFileName(name)) << name;
    }
    for (std::string_view name : {"", ".", "..", "a/b", "/a", "a\\b", "a\nb", "\x7f"}) {
        EXPECT_FALSE(isSafeFileName(name)) << name;
    }
    EXPECT_FALSE(isSafeFileName(std::string_view("a\0b", 3)));
}

TEST(SafeFileTest, keepsTheOldFileUntilTheNewOneIsWhole) {
    const DeviceFolder folder;
    const std::string path = folder.path("save");
    ASSERT_TRUE(writeFileSafely(path, "old"));
    {
        SafeFile file(path);
        EXPECT_TRUE(file.write("new"));
        EXPECT_EQ(file.size(), 3u);
        EXPECT_EQ(file.crc32(), 0x6BE34445u);
    }
    EXPECT_EQ(readFile(path), "old");
    EXPECT_FALSE(writeFileSafely(folder.path("missing/save"), "x"));
    EXPECT_TRUE(writeFileSafely(path, "new"));
    EXPECT_EQ(readFile(path), "new");
}

TEST(SafeFileTest, leavesNothingBehindWhenTheDiskIsFull) {
    const DeviceFolder folder;
    ASSERT_TRUE(writeFileSafely(folder.path("save"), "old"));
    const bool isWritten = [&] {
        const FileSizeLimit full(4096);
        return writeFileSafely(folder.path("save"), std::string(8192, 'x'));
    }();
    EXPECT_FALSE(isWritten);
    EXPECT_EQ(readFile(folder.path("save")), "old");
    const std::filesystem::directory_iterator files(folder.path());
    EXPECT_EQ(std::distance(begin(files), end(files)), 1);
}

TEST(BufferedReaderTest, cutsLinesAtTheLimit) {
    const std::string text = "abcdefg\n\n" + std::string(10'000, 'x') + "\nend";
    BinaryStream stream(text);
    BufferedReader reader(stream);
    std::string line;
    const std::pair<size_t, std::string> lines[] = {
        {5, "abcde"}, {5, "fg\n"}, {5, "\n"}, {20'000, std::string(10'000, 'x') + "\n"}};
    for (const auto& [limit, expected] : lines) {
        EXPECT_TRUE(reader.readLine(line, limit));
        EXPECT_EQ(line, expected);
    }
    char bytes[8];
    EXPECT_EQ(reader.read(bytes, 2), 2);
    EXPECT_TRUE(reader.readLine(line, 5));
    EXPECT_EQ(line, "d");
    EXPECT_FALSE(reader.readLine(line, 5));
    EXPECT_EQ(reader.read(bytes, 2), 0);
}

// The pool of archives as the storage sees it.
struct FakeArchives : ArchiveLookup {
    explicit FakeArchives(std::string copy) : copy(std::move(copy)) {}
    int32_t createLocalCache(const std::string& name, std::string& path) override {
        ++asked;
        if (name != "packed") {
            return LT_FAILURE;
        }
        path = copy;
        return LT_SUCCESS;
    }
    int32_t openEntry(const std::string& name, std::unique_ptr<Stream>& stream) override {
        if (name != "NTY://v/e" && name != "entry") {
            return LT_FAILURE;
        }
        stream = std::make_unique<BinaryStream>("from " + name);
        return LT_SUCCESS;
    }
    bool contains(const std::string& name) override { return name == "packed" || name == "entry"; }
    std::string copy;
    std::atomic<int> asked = 0;
};

class StorageTest : public FilesTest {
protected:
    StorageTest() : m_archives(m_device.path("copy")) { LTStorage::setArchiveLookup(&m_archives); }
    ~StorageTest() override { LTStorage::setArchiveLookup(nullptr); }

    std::string find(const std::string& name, uint32_t flags) {
        std::string path = "old";
        const int32_t result = LTStorage::lookupFilePath(name, flags, path);
        EXPECT_EQ(result, path.empty() ? LT_FAILURE : LT_SUCCESS);
        return path;
    }

    FakeArchives m_archives;
};

TEST_F(StorageTest, looksInTheOrderOfThePlaces) {
    const std::string all = "all";
    constexpr uint32_t kAll = STORAGE_TEST | STORAGE_DOCUMENTS;
    put("assets/all");
    put("files/Cache/all");
    put("files/Documents/all");
    EXPECT_EQ(find("packed", kAll), m_device.path("copy"));
    EXPECT_EQ(find(all, kAll), all);
    EXPECT_EQ(find(all, STORAGE_CACHE | STORAGE_DOCUMENTS), m_device.path("files/Cache/all"));
    EXPECT_EQ(find(all, STORAGE_DOCUMENTS), m_device.path("files/Documents/all"));
    EXPECT_EQ(find("", kAll), "");
    EXPECT_EQ(find("missing", kAll), "");

    const std::string absolute = m_device.path("assets/all");
    EXPECT_EQ(find(absolute, 0), absolute);
    EXPECT_EQ(find("/gone/all", STORAGE_CACHE), m_device.path("files/Cache/all"));
    EXPECT_EQ(find("/gone/missing", kAll), "");
    EXPECT_EQ(find("/gone/", kAll), "");
    EXPECT_EQ(find("/gone", kAll | STORAGE_ACCEPT_ABSOLUTE), "/gone");
}

TEST_F(StorageTest, remembersWholeNamesUntilTheyAreForgotten) {
    put("files/Cache/x.ssd");
    const std::string path = find("x.ssd", STORAGE_READ);
    std::filesystem::remove(path);
    const int asked = m_archives.asked;
    EXPECT_EQ(find("x.ssd", STORAGE_READ), path);
    EXPECT_EQ(m_archives.asked, asked);
    EXPECT_EQ(find("x.ssd.png", STORAGE_READ), "");
    EXPECT_EQ(find("x.ss", STORAGE_READ), "");
    LTStorage::forget("x.ssd");
    EXPECT_EQ(find("x.ssd", STORAGE_READ), "");
}

TEST_F(StorageTest, looksAgainWhenWhatItRemembersIsGone) {
    put("files/Cache/x.ssd", "cached");
    const std::string path = find("x.ssd", STORAGE_READ);
    std::filesystem::remove(path);
    put("assets/x.ssd", "packaged");
    std::string contents;
    EXPECT_EQ(LTStorage::readToBuffer("x.ssd", STORAGE_READ, contents), LT_SUCCESS);
    EXPECT_EQ(contents, "packaged");
}

TEST_F(StorageTest, asksWhetherAFileExistsWithoutExtractingIt) {
    put("files/Cache/cached");
    for (const char* name : {"packed", "/gone/packed", "entry", "cached"}) {
        EXPECT_EQ(LTStorage::exists(name, STORAGE_TEST), LT_SUCCESS) << name;
    }
    EXPECT_EQ(LTStorage::exists("packed", STORAGE_CACHE), LT_FAILURE);
    EXPECT_EQ(LTStorage::exists("missing", STORAGE_TEST), LT_FAILURE);
    EXPECT_EQ(m_archives.asked, 0);
}

TEST_F(StorageTest, readsFromFilesAssetsAndArchives) {
    put("assets/settings", "asset");
    put("files/Cache/large", std::string(100'000, 'x'));
    put("files/Cache/empty", "");
    std::filesystem::create_directory(m_device.path("files/Cache/folder"));
    const std::pair<std::string, std::string> cases[] = {
        {"settings", "asset"},   {"large", std::string(100'000, 'x')},
        {"empty", ""},           {"NTY://v/e", "from NTY://v/e"},
        {"entry", "from entry"},
    };
    for (const auto& [name, expected] : cases) {
        std::string contents = "old";
        EXPECT_EQ(LTStorage::readToBuffer(name, STORAGE_READ, contents), LT_SUCCESS) << name;
        EXPECT_EQ(contents, expected);
    }
    for (const char* name : {"missing", "NTY://v/missing", "folder", ""}) {
        std::string contents = "old";
        EXPECT_EQ(LTStorage::readToBuffer(name, STORAGE_READ, contents), LT_FAILURE) << name;
        EXPECT_EQ(contents, "");
    }
    std::string contents;
    EXPECT_EQ(LTStorage::readToBuffer("entry", STORAGE_CACHE, contents), LT_FAILURE);
}

TEST_F(StorageTest, servesEightThreadsAtOnce) {
    constexpr int kThreads = 8;
    std::vector<std::jthread> threads;
    for (int t = 0; t < kThreads; ++t) {
        threads.emplace_back([this, t] {
            for (int i = 0; i < 200; ++i) {
                const std::string own = "own" + std::to_string(t);
                const std::string text = own + std::string(static_cast<size_t>(i) * 50, 'x');
                const std::string path = Directory::getIMP()->getCachePath() + '/' + own;
                const auto file = File::open(path, FILE_MODE_WRITE_NEW);
                ASSERT_EQ(file->write(text.data(), text.size()), std::ssize(text));
                std::string contents;
                ASSERT_EQ(LTStorage::readToBuffer(own, STORAGE_READ, contents), LT_SUCCESS);
                ASSERT_EQ(contents, text);
                LTStorage::exists("own" + std::to_string(i % kThreads), STORAGE_READ);
                i % 10 ? LTStorage::forget(own) : LTStorage::forgetAll();
            }
        });
    }
}

TEST_F(StorageTest, findsFontsWholeOrInParts) {
    put("assets/a.ttf");
    put("files/Cache/b.ttf");
    LTFontLoader& fonts = *LTFontLoader::getImp();
    EXPECT_EQ(fonts.load("a.ttf", "Bold"), LT_SUCCESS);
    EXPECT_EQ(fonts.load("b.ttf", "Bold"), LT_SUCCESS);
    EXPECT_EQ(fonts.load("b.ttf", "Light"), LT_SUCCESS);
    m_device.putSplit("assets/parts.ttf", "glyphs", 4, 1);
    EXPECT_EQ(fonts.load("parts.ttf", "Joined"), LT_SUCCESS);
    EXPECT_EQ(fonts.load("missing.ttf", "Missing"), LT_FAILURE);
    EXPECT_EQ(fonts.getTypeface("Bold"), "a.ttf");
    EXPECT_EQ(fonts.getTypeface("Light"), m_device.path("files/Cache/b.ttf"));
    EXPECT_EQ(readFile(fonts.getTypeface("Joined")), "glyphs");
    EXPECT_EQ(fonts.getTypeface("Missing"), "");
}

}  // namespace
