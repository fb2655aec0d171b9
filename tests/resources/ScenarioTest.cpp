/*
 * Fetches the files of a scenario from a scripted server and looks at the outcome, the requests
 * and the cache. The server first names the folder. The text of the scenario then names further
 * files, and an animation among them names its pictures. fetch() starts a download and waits for
 * its one callback, '+' or '-'. The last test leaves out the server and gives lines of text
 * straight to the function that finds the names.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "framework/archive/GlobalNtyPool.h"
#include "framework/core/KorvelCommon.h"
#include "resources/UtilityForScript.h"
#include "tests/kit/AnimationFile.h"
#include "tests/resources/ResourceServer.h"

namespace {

struct Player : WeakTarget {
    // Appends, so a callback that comes twice shows as two signs.
    void fetched(DownloadScenarioResourcesCallbackMessage* message) {
        events += message->success ? '+' : '-';
    }
    std::string events;
};

struct Scenario : testing::Test {
    Scenario() { answerFolder("{'scenario_resource_uri':'URL','scenario_resource_path':'s'}"); }

    // Lets the tests write JSON with single quotes. "URL" becomes the address of the server, which
    // is known only at run time; a text without it, such as "{}", is sent as it is.
    void answerFolder(std::string json) {
        std::ranges::replace(json, '\'', '"');
        const size_t url = json.find("URL");
        server.answer(KorvelCommon::m_scenario_dir_path,
                      {url == json.npos ? json : json.replace(url, 3, server.url())});
    }
    // Packs one file under its own name and serves it with ".nty" added: "story.sc" is found at
    // "/s/story.sc.nty".
    void offer(const std::string& name, const std::string& contents) {
        server.answer("/s/" + name + ".nty", {device.pack({{name, contents}})});
    }
    // The 12 is the area, which returns as a folder in the cache. Should no callback come, the
    // result is empty and the caller's comparison fails.
    std::string fetch(const std::string& name) {
        player.events.clear();
        controller.startDownloadScenarioResources(name, 12, {&player, &Player::fetched});
        device.wait([&] { return !player.events.empty(); });
        return player.events;
    }
    bool has(const std::string& path) const {
        return std::filesystem::exists(device.storage.cache("scenario_cache/" + path));
    }

    ResourceDevice device;
    ResourceServer server{device};
    ResourceController& controller = device.controller;
    Player player;
};

TEST_F(Scenario, FetchesWhatItsTextAndItsAnimationsName) {
    offer("story.txt", "DISP,bg,forest.png\nSSPLAY,hero.ssd\nSPLITMOVIEPLAY,op,2\n");
    offer("story.sc", "script");
    offer("scenario_ui_frame.png", "frame");
    offer("forest.png", "forest");
    offer("hero.ssd", makeAnimation("frames 1\npart a hero.png"));
    offer("hero.png", "hero");
    // Each part of the movie is served as a container of its own. Reading "op.mp4" below has to
    // give the joined movie again.
    for (const auto& [name, files] : device.split("op", device.pack({{"op.mp4", "movie"}}))) {
        server.answer("/s/" + name + ".nty", {device.pack(files)});
    }
    EXPECT_EQ(fetch("story"), "+");
    EXPECT_EQ(readResource("forest.png") + readResource("hero.png") + readResource("op.mp4"),
              "forestheromovie");
    int counted = 0;
    int total = 0;
    controller.getScenarioUpdateProgress(&counted, &total);
    EXPECT_EQ(counted, 7);
    EXPECT_EQ(total, 7);
    // The folder reply names no version, so the files lie under "0". Clearing removes that folder,
    // and the resources in it can no longer be read.
    EXPECT_TRUE(has("0/forest.png.nty"));

    controller.clearScenarioMiscResouces();
    EXPECT_FALSE(has("0"));
    EXPECT_EQ(readResource("op.mp4") + readResource("forest.png"), "nonenone");
}

TEST_F(Scenario, KeepsTheFilesOfTheNewestArea) {
    // There is no path in this reply, which leaves its place between two slashes empty:
    // "/s//story.txt.nty".
    answerFolder("{'scenario_resource_uri':'URL/s','scenario_resource_version':3}");
    server.answer("/s//story.txt.nty", {device.pack({{"story.txt", "DISP,bg,forest.png\n"}})});
    for (const char* file : {"story.sc", "scenario_ui_frame.png", "forest.png"}) {
        server.answer(std::string("/s//") + file + ".nty", {device.pack({{file, file}})});
    }
    EXPECT_EQ(fetch("story"), "+");
    // The folders are the area and the version, 12 and 3.
    EXPECT_TRUE(has("12/3/forest.png.nty"));
    // The second round drops the pool and initializes again, as after a restart. In both rounds
    // only the folder and the text are asked for; the rest comes from the cache.
    for (const bool isRestarted : {false, true}) {
        if (isRestarted) {
            lussetBase::util::GlobalNtyPool::terminate();
            controller.initialize();
        }
        server.takeRequests();
        EXPECT_EQ(fetch("story"), "+");
        EXPECT_EQ(server.takeRequests(),
                  "/resources/scenario_resource_path.json /s//story.txt.nty ");
        EXPECT_EQ(readResource("forest.png"), "forest.png");
    }

    // A newer version of the same area replaces the older folder, which must not stay behind.
    answerFolder("{'scenario_resource_uri':'URL/s','scenario_resource_version':4}");
    EXPECT_EQ(fetch("story"), "+");
    EXPECT_FALSE(has("12/3"));
    EXPECT_TRUE(has("12/4/forest.png.nty"));
}

TEST_F(Scenario, GoesOnWithThePicturesOfAnAnimation) {
    answerFolder(
        "{'scenario_resource_uri':'URL','scenario_resource_path':'s',"
        "'scenario_resource_version':3}");
    offer("story.txt", "SSPLAY,hero.ssd\n");
    offer("story.sc", "script");
    offer("scenario_ui_frame.png", "frame");
    offer("hero.ssd", makeAnimation("frames 1\npart a hero.png"));
    // The animation can be had but its picture cannot, so the download fails. The next one has to
    // look into the animation again to find the picture that is still missing.
    EXPECT_EQ(fetch("story"), "-");
    offer("hero.png", "hero");
    EXPECT_EQ(fetch("story"), "+");
    EXPECT_EQ(readResource("hero.png"), "hero");
}

TEST_F(Scenario, EndsWhenSomethingIsMissing) {
    EXPECT_EQ(fetch("story"), "-");
    // The first name leads out of the cache, and no file is served for the second.
    offer("story.txt", "DISP,bg,../../Documents/device.db\nDISP,bg,none.png\n");
    EXPECT_EQ(fetch("story"), "-");
    server.answer("/s/story.txt.nty", {"no container"});
    EXPECT_EQ(fetch("story"), "-");
    // Without an address the download ends after the request for the folder and asks for no
    // scenario file.
    answerFolder("{}");
    server.takeRequests();
    EXPECT_EQ(fetch("story"), "-");
    EXPECT_EQ(server.takeRequests(), "/resources/scenario_resource_path.json ");
    EXPECT_EQ(fetch("../story"), "-");

    // A new start takes the place of the old one.
    controller.startDownloadScenarioResources("first", 1, {&player, &Player::fetched});
    EXPECT_EQ(fetch("second"), "-");
    // Both starts tell the same player, so a late answer to the first one would add a second sign.
    device.frames(50);
    EXPECT_EQ(player.events, "-");
}

TEST(ScenarioText, NamesTheFilesOfItsCommands) {
    // A split movie stands for its numbered parts and an index: a count of 3 gives op.00 to op.02
    // and op.idx, a count of 0 the index alone. Spaces and comments are dropped, and a last line
    // without a line break is not read.
    const std::pair<const char*, std::set<std::string>> cases[] = {
        {"SE,voice_001.ogg // greeting\n", {"voice_001.ogg"}},
        {"// DISP,bg,forest.png\n", {}},
        {"DISP , bg , forest.png\r\n", {"forest.png"}},
        {"SSCNG,a.png,b.png\n", {"a.png", "b.png"}},
        {"SPLITMOVIEPLAY,op,3\n", {"op.00", "op.01", "op.02", "op.idx"}},
        {"SPLITMOVIEPLAY,op,0\n", {"op.idx"}},
        {"SPLITMOVIEPLAY,op\n", {}},
        {"BGM\n\n,\n", {}},
        {"SE,a.ogg\nSE,last.ogg", {"a.ogg"}},
    };
    for (const auto& [text, expected] : cases) {
        // The function adds to the set it is given, so each case needs a new one.
        std::set<std::string> files;
        UtilityForScript::samplingFilenameFromScenarioText(files, text);
        EXPECT_EQ(files, expected) << text;
    }
}

}  // namespace
