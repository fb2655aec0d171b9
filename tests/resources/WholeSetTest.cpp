/*
 * Takes a device through its life with the full set of the test server: filling it, finding it
 * complete, repairing it and refusing bad lists. start() makes two updates in a row and returns
 * the digits of both, so "22" means that neither had anything to do. files() reads the containers
 * back for comparison with the first full state.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "tests/kit/TestServer.h"
#include "tests/resources/ResourceDevice.h"

namespace {

// A device beside the stand-in server with all its made-up resources.
struct WholeSet : testing::Test, WeakTarget {
    void checked(ResourceUpdate::UpdateCheckCallbackMessage* message) {
        isComplete = !message->needUpdate;
    }
    void updated(UpdateCallbackMessage* message) { events += std::to_string(message->status); }

    // What every start does: the databases first, then the rest. Answers what it heard.
    std::string start() {
        // The first round fetches the list and the second uses it, so a failure in the first ends
        // the whole start.
        events.clear();
        controller.initialize();
        for (const RESOURCE_TYPE type : {RESOURCE_DATABASE, RESOURCE_ALL}) {
            controller.setUpdateResourceParams({.type = type}, {this, &WholeSet::updated});
            controller.startUpdateResource(type == RESOURCE_DATABASE);
            controller.setValidate(true);
            controller.setMultiThreadDownload(true);
            // A failed update would wait for an answer without end, so a '3' also ends the loop
            // and the update is abandoned.
            EXPECT_TRUE(TestServer::wait(
                [&] { return !controller.updateResource() || events.ends_with('3'); }));
            if (events.ends_with('3')) {
                controller.abandonUpdate();
                break;
            }
        }
        return events;
    }
    // Validates the contents too, and so must run to its end before isComplete is read.
    bool check() {
        controller.startUpdateCheck({this, &WholeSet::checked}, true);
        EXPECT_TRUE(TestServer::wait([&] { return !controller.continueUpdateCheck(); }));
        return isComplete;
    }
    // The key is the name without its folder, so two containers of the same name would count as
    // one and the comparison with the number of entries would fail.
    std::map<std::string, std::string> files() const {
        std::map<std::string, std::string> files;
        for (const auto& file :
             std::filesystem::recursive_directory_iterator(device.storage.cache("container"))) {
            if (file.is_regular_file()) {
                files[file.path().filename()] = readFile(file.path());
            }
        }
        return files;
    }

    ResourceDevice device;
    ResourceController& controller = device.controller;
    TestServer server;
    std::string events;
    bool isComplete = false;
};

TEST_F(WholeSet, FillsRepairsAndKeepsADevice) {
    start();
    const auto whole = files();
    EXPECT_EQ(whole.size(), ResList::current->entries().size());
    EXPECT_GT(whole.size(), 5u);
    EXPECT_TRUE(check());
    EXPECT_EQ(start(), "22");

    const std::string folder = device.storage.cache("container/");
    std::filesystem::remove(folder + "ui/ui.nty");
    std::filesystem::resize_file(folder + "voice/voice.nty", 1000);
    EXPECT_FALSE(check());
    // The '2' belongs to the databases, which were untouched; "01" begins the repair of the
    // removed and the shortened file.
    EXPECT_TRUE(start().starts_with("201"));
    EXPECT_EQ(files(), whole);

    // A list without entries, and none at all.
    for (const std::string& list : {device.pack({{"resources.json", R"({"resources":[]})"}}),
                                    std::string("<html>"), std::string()}) {
        // Borrows an address the server already has for the bad list and points the reply about
        // the list there.
        server.answer("/top_banners", {.body = list});
        server.answer("/resources/resource_list_path.json",
                      {.body = R"({"resource_list_uri":")" + server.address() + "/top_banners\"}"});
        // Fails in the first round, so the second is never tried and no container is touched.
        EXPECT_EQ(start(), "3");
        EXPECT_EQ(files(), whole);
    }
}

}  // namespace
