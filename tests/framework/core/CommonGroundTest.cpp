#include <gtest/gtest.h>

#include <filesystem>

#include "framework/core/Clock.h"
#include "framework/core/FastDelegate.h"
#include "framework/core/FileName.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Log.h"
#include "framework/core/RZSecret.h"
#include "framework/core/SafeFile.h"
#include "framework/core/TextFormat.h"
#include "framework/core/Utf8.h"
#include "framework/core/WeakPointer.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/FileSizeLimit.h"

namespace {

struct Screen : WeakTarget {
    int sum = 0;
    virtual void add(int value) { sum += value; }
    void subtract(int value) { sum -= value; }
    virtual ~Screen() = default;
};

struct LargeScreen : Screen {
    void add(int value) override { sum += 10 * value; }
};

std::vector<std::string> g_hooked;

void* recordHook(uint32_t level, const char* tag, const char* text) {
    g_hooked.push_back(std::to_string(level) + tag + text);
    return nullptr;
}

TEST(FastDelegateTest, callsTheObjectAndComparesEqual) {
    LargeScreen screen;
    const FastDelegate1<int> add(&screen, &Screen::add);
    add(2);
    EXPECT_EQ(screen.sum, 20);
    EXPECT_TRUE(add == FastDelegate1<int>(&screen, &Screen::add));
    EXPECT_FALSE(add == FastDelegate1<int>(&screen, &Screen::subtract));
    FastDelegate1<int>()(1);
}

TEST(FastDelegateTest, doesNothingOnceItsTargetIsGone) {
    auto screen = std::make_unique<Screen>();
    const FastDelegate1<int> add(screen.get(), &Screen::add);
    EXPECT_TRUE(add);
    screen.reset();
    EXPECT_FALSE(add);
    add(1);
}

TEST(WhileAliveTest, callsOnlyForATargetThatIsThere) {
    auto screen = std::make_unique<Screen>();
    int calls = 0;
    const std::function<void()> weak = whileAlive(screen.get(), [&calls] { ++calls; });
    weak();
    screen.reset();
    weak();
    EXPECT_EQ(calls, 1);

    struct Download : std::enable_shared_from_this<Download> {
        int sum = 0;
    };
    auto download = std::make_shared<Download>();
    int sum = 0;
    const std::function<void(int)> shared =
        whileAlive(download.get(), [&, self = download.get()](int value) {
            // It lives until the call returns.
            download.reset();
            sum = self->sum += value;
        });
    shared(3);
    shared(4);
    EXPECT_EQ(sum, 3);
}

TEST(LogTest, dropsWhatIsBelowTheLevel) {
    g_hooked.clear();
    LT_independence_set_hook(recordHook);
    logMessage(LogLevel::Debug, "t", "%d", 1);
    logMessage(LogLevel::Info, "t", "%d", 2);
    LT_independence_set_log_level(8);
    logMessage(LogLevel::Fatal, "t", "%d", 3);
    LT_independence_set_log_level(4);
    LT_independence_set_hook(nullptr);
    EXPECT_EQ(g_hooked, std::vector<std::string>{"4t2"});
    EXPECT_EQ(LT_independence_call_hook(4, "t", "text"), nullptr);
}

TEST(ClockTest, standsWhileHeld) {
    Clock::hold(5'000'000);
    const int64_t start = Clock::monotonicMicroseconds();
    Clock::advance(1'500'000);
    EXPECT_EQ(Clock::wallSeconds(), 6);
    EXPECT_EQ(Clock::monotonicMicroseconds() - start, 1'500'000);
    Clock::release();
    EXPECT_GT(Clock::wallSeconds(), 1'700'000'000);
    EXPECT_GE(Clock::monotonicMicroseconds() - start, 1'500'000);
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

TEST(Utf8Test, leavesOutWhatIsNoText) {
    const std::pair<std::string, std::string> cases[] = {
        {"aé海😀", "aé海😀"}, {"a\x80z", "az"},       {"\xC0\xAF/", "/"},
        {"\xE6\xB5z", "z"}, {"\xED\xA0\x80z", "z"}, {"\xF4\x90\x80\x80z", "z"},
        {"\xE6", ""},       {"\xF0\x9F\x98", ""},   {"\xF8\x88\x80\x80\x80z", "z"},
    };
    for (const auto& [text, clean] : cases) {
        EXPECT_EQ(utf8Clean(text), clean);
        EXPECT_EQ(utf16ToUtf8(utf8ToUtf16(text)), clean);
    }
    EXPECT_EQ(utf8Length("aé海😀"), 4u);
    EXPECT_EQ(utf8Prefix("海賊王", 2), "海賊");
    EXPECT_EQ(utf8Truncate("海賊王", 5), "海");
    EXPECT_EQ(utf16ToUtf8(u"a\xD800z"), "az");
}

TEST(TextFormatTest, fillsConversionsByTheirArgumentsType) {
    const std::pair<std::string, std::string> cases[] = {
        {formatText("%d/%02d %s%%", 7, 3, "x"), "7/03 x%"},
        {formatText("%.1f|%5d|%-3d|", 1.25, 42, 1), "1.2|   42|1  |"},
        {formatText("%2$s%1$s", "a", std::string("b")), "ba"},
        {formatText("%s", 12), "12"},  // a misfit is shown plainly
        {formatText("%d", "text"), "text"},
        {formatText("%d and %s", 1), "1 and "},
        {formatText("%n%q 100%"), "%n%q 100%"},
        {formatText("%999999999d", 1).substr(0, 2), "  "},
        {formatText("%llu", int64_t{1} << 40), "1099511627776"},
    };
    for (const auto& [shown, expected] : cases) {
        EXPECT_EQ(shown, expected);
    }
    EXPECT_TRUE(hasFormat("%s は %d 個", "sd"));
    EXPECT_FALSE(hasFormat("%s", "d"));
    EXPECT_FALSE(hasFormat("%d%d", "d"));
    EXPECT_FALSE(hasFormat("100%", ""));
}

TEST(TextFormatTest, putsNamedValuesIn) {
    const std::map<std::string, std::string> values = {{"A", "[B]"}, {"B", "b"}};
    EXPECT_EQ(formatNamedValues("[A]/x?[B]=[C][[B]][", values), "[B]/x?b=[C][b][");
    EXPECT_EQ(formatNamedValues("", values), "");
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

TEST(RZSecretTest, takesSettingsOnlyWithAllKeys) {
    const ExpectedErrors errors("RZSecret");
    const std::string settings = readFile("sample/assets/settings.json");
    ASSERT_TRUE(RZSecret::load(settings));
    KorvelCommon::takeDeploymentSettings();
    EXPECT_EQ(KorvelCommon::m_app_secret_data_key.size(), 24u);
    EXPECT_EQ(KorvelCommon::m_host_app, "http://127.0.0.1:8080");
    EXPECT_FALSE(RZSecret::load("{\"m_res_enc_key\":\"short\"}"));
    EXPECT_FALSE(RZSecret::load(settings.substr(0, 100)));
    EXPECT_EQ(RZSecret::m_res_enc_key.size(), 8u);
}

}  // namespace
