#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "tests/kit/DeviceFolder.h"
#include "tests/road/InterruptedStart.h"

namespace {

namespace fs = std::filesystem;

// The game is ended in the middle of its first start: while it talks to the server for the
// so-many-th time, and a little later.
TEST(Starts, LeadHomeAfterTheGameWasKilled) {
    const Interruption moments[] = {{2, 0}, {9, 20'000}, {25, 500}};
    for (const Interruption& moment : moments) {
        SCOPED_TRACE(moment.request);
        const DeviceFolder device;
        EXPECT_TRUE(killFirstStart(device.path(), moment));
        EXPECT_EQ(startAgain(device.path()), "");
    }
}

void fill(const std::string& path, char byte) {
    const auto size = fs::file_size(path);
    std::ofstream(path, std::ios::binary) << std::string(size, byte);
}

TEST(Starts, LeadHomeWithWhatIsLeftOfTheDevicesFiles) {
    const DeviceFolder whole;
    ASSERT_EQ(startAgain(whole.path()), "");
    const struct {
        const char* name;
        std::function<void(const std::string& device)> damage;
    } cases[] = {
        {"the player's data",
         [](const std::string& device) { fill(device + "/Documents/korvel.db", 'x'); }},
        {"settings and flags",
         [](const std::string& device) {
             fill(device + "/Documents/kvs/MANIFEST-000002", 'x');
             fs::remove(device + "/Cache/kvs/CURRENT");
         }},
        {"downloaded files",
         [](const std::string& device) {
             const std::string containers = device + "/Cache/container/";
             fs::resize_file(containers + "ui/ui.nty", 4000);
             fill(containers + "sqlite_database/master.nty", 'x');
             fs::remove_all(containers + "se_criware");
             fill(device + "/Cache/res_list.nty", 'x');
         }},
        {"unpacked files",
         [](const std::string& device) {
             for (const auto& file : fs::recursive_directory_iterator(device + "/Cache/GNPCACHE")) {
                 if (file.path().extension() == ".db") {
                     fill(file.path(), 'x');
                 }
             }
         }},
        {"the phone has cleared the cache",
         [](const std::string& device) { fs::remove_all(device + "/Cache"); }},
    };
    for (const auto& row : cases) {
        const DeviceFolder device;
        fs::copy(whole.path(), device.path(),
                 fs::copy_options::recursive | fs::copy_options::overwrite_existing);
        row.damage(device.path());
        EXPECT_EQ(startAgain(device.path()), "") << row.name;
    }
}

}  // namespace
