/*
 * Starts the game under bad conditions and checks that it still reaches the home screen. The tests
 * kill it, break its requests, take away the room on the disk or damage its files, and then mostly
 * start it again on the same folder. The game runs in processes of their own, so what one start
 * leaves to the next is what lies in the device's folder. An empty text from startAgain() is what
 * the tests expect.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "app/boot/InitializeScene.h"
#include "data/deck/DeckManager.h"
#include "phone/Screen.h"
#include "sample/server/DatedResources.h"
#include "sample/server/Player.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/FileSizeLimit.h"
#include "tests/road/InterruptedStart.h"
#include "tests/road/Player.h"
#include "tests/road/UsedDevice.h"
#include "text/initialize.h"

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

TEST(Starts, LeadHomeWhenEveryRequestFailsOnce) {
    const DeviceFolder notes;
    // The first process writes down which paths a whole start asks for. They come back by a file,
    // since the memory of another process can't be read here.
    const std::string list = notes.path() + "/paths";
    inOwnProcess([&] {
        const DeviceFolder device;
        Player player(device.path());
        EXPECT_TRUE(player.comesHome());
        std::ofstream file(list);
        for (const GameServer::Request& request : player.server.takeRequests()) {
            // Without the query, so that requests that differ only in their parameters are one
            // path. A path without a question mark stays whole, as find() then gives npos.
            file << request.path.substr(0, request.path.find('?')) << '\n';
        }
    });
    std::set<std::string> paths;
    std::ifstream file(list);
    for (std::string path; std::getline(file, path);) {
        paths.insert(path);
    }
    // With a list that is empty or short, the starts below would pass without much having failed.
    ASSERT_GT(paths.size(), 20);
    paths.insert("/users/sessions");  // of the second start
    // Both starts use this one device, so the second finds what the first has stored. The failures
    // are set up anew for each, as each process has a player and a server of its own.
    const DeviceFolder device;
    for (const char* start : {"first", "second"}) {
        SCOPED_TRACE(start);
        inOwnProcess([&] {
            Player player(device.path());
            for (const std::string& path : paths) {
                player.server.answer(
                    path, {.connection = GameServer::Answer::Connection::BreaksAtOnce, .times = 1});
            }
            EXPECT_TRUE(player.comesHome());
            player.look(std::string("home-offline-") + start);
        });
    }
    EXPECT_EQ(startAgain(device.path()), "");
}

// As when maintenance begins while somebody starts the game.
TEST(Starts, LeadHomeWhenTheSessionEndsBeforeTheDownload) {
    const DeviceFolder device;
    inOwnProcess([&] {
        Player player(device.path());
        player.server.answer("/resources/resource_list_path.json", {.status = 503, .times = 3});
        ASSERT_TRUE(player.goesOnUntil([] { return isShown(rzresource::initialize::RETRY); }));
        // Changed only once the retry button is shown, so the game has got as far as the resource
        // list with the earlier session and goes on from there.
        player.server.player()->session = "over";
        EXPECT_TRUE(player.comesHome());
    });
}

// The line is bad, and he tries again until the game begins anew.
TEST(Starts, GoOnWithARepairThatFails) {
    const DeviceFolder device;
    const std::string voices = device.path() + "/Cache/container/voice/voice.nty";
    inOwnProcess([&] {
        Player player(device.path());
        ASSERT_TRUE(player.comesHome());
    });
    const std::string whole = readFile(voices);
    // As many bytes as before, so the size of the file doesn't tell that it is damaged.
    std::ofstream(voices) << std::string(whole.size(), 'x');
    inOwnProcess([&] {
        Player player(device.path());
        player.waitForTitle();
        // Set after the title is reached, so that the five failures meet the repair and not the
        // start before it.
        player.server.answer("/resources/resource_list_path.json", {.status = 500, .times = 5});
        InitializeScene::current()->topScene(BootEntry::create(BootEntry::LAUNCH_AFTER_REPAIR));
        EXPECT_TRUE(player.comesHome());
    });
    // Compared outside the macro, so that a failure doesn't print two whole files.
    EXPECT_TRUE(readFile(voices) == whole);
}

TEST(Starts, GoOnOnceTheDeviceHasRoomAgain) {
    const DeviceFolder device;
    inOwnProcess([&] {
        Player player(device.path());
        ASSERT_TRUE(player.goesOnUntil(Player::isLoggedIn));
        {
            // The limit holds to the end of this block. The login is over by then, so it strikes
            // what is stored afterwards, and coming home below happens with room again.
            const FileSizeLimit full(20'000);
            ASSERT_TRUE(player.goesOnUntil([] { return isShown(rzresource::initialize::RETRY); }));
            player.phone.run(0.5);
        }
        player.look("device-full");
        EXPECT_TRUE(player.comesHome());
    });
    EXPECT_EQ(startAgain(device.path()), "");
}

// All that hangs on it would read as gone, and be stored so.
TEST(Starts, BeginNoGameWithoutTheMasterData) {
    const ExpectedErrors errors("the list can't be attached");
    const UsedDevice device;
    inOwnProcess([&] {
        // There is no room to unpack it.
        const std::string unpacked = device.path() + "/Cache/GNPCACHE";
        // A plain file takes the place of the folder, so nothing can be unpacked into it. The
        // folder has to go first, since a file can't be opened for writing under its name.
        fs::remove_all(unpacked);
        std::ofstream(unpacked) << "x";
        Player player(device.path());
        ASSERT_TRUE(player.goesOnUntil([] { return isShown(rzresource::initialize::RETRY); }));
        fs::remove(unpacked);
        EXPECT_TRUE(player.comesHome());
        // Had the game gone on without the master data, the deck might have been read as empty and
        // stored so.
        EXPECT_TRUE(DeckManager::getInstance().getDeck(0).isCaptainExist());
    });
    EXPECT_EQ(startAgain(device.path()), "");
}

void fill(const std::string& path, char byte) {
    // The size is taken first, because opening the file for writing empties it.
    const auto size = fs::file_size(path);
    std::ofstream(path, std::ios::binary) << std::string(size, byte);
}

// Whatever table it belongs to.
TEST(Starts, LeadHomeWithADamagedPageInThePlayersData) {
    constexpr size_t kPage = 4096;
    const ExpectedErrors errors("malformed");
    // The damaged page lies at so many tenths of the file. With 57 pages, part 2 gives 114 / 10 =
    // 11 and so the offset 45056; dividing before multiplying by the page size keeps it at the
    // start of a page.
    for (const size_t part : {2, 4, 6, 8}) {
        const UsedDevice device;
        const std::string data = device.path() + "/Documents/korvel.db";
        const auto pages = fs::file_size(data) / kPage;
        // Opened for reading as well, since opening for writing alone would empty the file.
        std::fstream file(data, std::ios::binary | std::ios::in | std::ios::out);
        file.seekp(static_cast<std::streamoff>(pages * part / 10 * kPage));
        file << std::string(kPage, 'x');
        // Closed here so that the bytes are in the file before the game opens it.
        file.close();
        EXPECT_EQ(startAgain(device.path()), "") << part;
    }
}

TEST(Starts, LeadHomeWithWhatIsLeftOfTheDevicesFiles) {
    const ExpectedErrors errors("file is not a database");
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
             // Four kinds of damage at once: a file cut short, one overwritten at its full size, a
             // folder that is gone, and a list that can't be read.
             const std::string containers = device + "/Cache/container/";
             fs::resize_file(containers + "ui/ui.nty", 4000);
             fill(containers + "sqlite_database/" + sample::DATED_MASTER_DATA, 'x');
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
        // A new device for each case, so that the damage doesn't add up and a failure belongs to
        // the case it names.
        const UsedDevice device;
        row.damage(device.path());
        EXPECT_EQ(startAgain(device.path()), "") << row.name;
    }
}

}  // namespace
