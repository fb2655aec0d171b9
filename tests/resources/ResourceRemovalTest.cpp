/*
 * Checks the two ways to free space: removing everything, and removing only what a player doesn't
 * need. Both can go in small steps that a caller repeats while it shows progress. The tests fill a
 * device, run the steps and compare counts, events and the files that are left.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "tests/resources/ResourceDevice.h"

namespace {

// Writes "." for a message in the middle and "!" for the one that says it is finished, so the
// string shows number and order.
struct Popup : WeakTarget {
    void cleared(ResourceRemoval::ClearResourcesCallbackMessage* message) {
        events += message->finished ? '!' : '.';
    }
    std::string events;
};

TEST(Removal, DeletesEverythingFileByFile) {
    ResourceDevice device;
    EXPECT_FALSE(ResourceRemoval::isDownloaded());
    device.put("sqlite_database/db.nty", {{"x.db", "x"}});
    device.putList("{'type':'sqlite_database','name':'db.nty'}");
    device.storage.put("files/Cache/scenario_cache/12/3/x.nty", device.pack({{"x.sc", "x"}}));
    // This file isn't in the list: removal has to go by what is stored, not by what is listed.
    device.storage.put("files/Cache/container/ui/damaged.nty");
    EXPECT_TRUE(ResourceRemoval::isMasterDownloaded());
    // Attaches the database container first, so the test also shows that removal takes attached
    // files out of use.
    HeldResources held;
    held.add(RESOURCE_ALL);
    held.loadNow();

    device.controller.initRemoveAll();
    // The four files are db.nty, the list itself, x.nty of the scenario cache and damaged.nty.
    EXPECT_EQ(device.controller.getRemoveResourceCount(), 4);
    int count = 0;
    // Returns true once for each file and false when none is left.
    while (device.controller.removeResource()) {
        ++count;
    }
    EXPECT_EQ(count, 4);
    EXPECT_FALSE(ResourceRemoval::isDownloaded());
    EXPECT_FALSE(ResourceRemoval::isMasterDownloaded());
    EXPECT_EQ(readResource("x.db"), "none");
}

TEST(Removal, SavesSpaceButKeepsWhatIsNeeded) {
    ResourceDevice device;
    ResourceController& controller = device.controller;
    // The first three are needed by character 1 or prefix q1. character/2.nty stays because of its
    // type although character 2 isn't needed, and first.nty because of its sub type.
    const std::string kept[] = {"character_sd/1.nty", "character_skill/1s.nty", "quest_map/q1.nty",
                                "character/2.nty", "character_sd/first.nty"};
    const std::string needless[] = {"character_sd/2.nty", "character_skill/2s.nty",
                                    "quest_map/q2.nty"};
    for (const std::string& path : kept) {
        device.put(path, {{"x.png", "x"}});
    }
    device.putList(
        "{'type':'character_sd','name':'1.nty','content_id':1},"
        "{'type':'character_sd','name':'2.nty','content_id':2},"
        "{'type':'character_sd','name':'first.nty','content_id':3,'sub_type':'first_time'},"
        "{'type':'character_sd','name':'not_there.nty','content_id':4},"
        "{'type':'character_skill','name':'1s.nty','content_id':1},"
        "{'type':'character_skill','name':'2s.nty','content_id':2},"
        "{'type':'character','name':'2.nty','content_id':2},"
        "{'type':'quest_map','name':'q1.nty'},{'type':'quest_map','name':'q2.nty'}");
    const NeededResources needed{.characterIds = {1}, .questMapPrefixes = {"q1"}};
    Popup popup;
    // The first round clears in one call, the second in steps. The needless containers are stored
    // anew for each, as the round before deleted them.
    for (const bool isStepwise : {false, true}) {
        for (const std::string& path : needless) {
            device.put(path, {{"y.png", "y"}});
        }
        if (isStepwise) {
            controller.clearNeedlessResourceBySmallCapacityMode(needed, {&popup, &Popup::cleared});
            // A step of zero deletes nothing and sends no event. Its false doesn't mean the end,
            // for three containers are still waiting.
            EXPECT_FALSE(controller.clearResources(0));
            EXPECT_EQ(popup.events, "");
            EXPECT_TRUE(controller.clearResources(2));
            int cleared = 0;
            int total = 0;
            controller.getClearProgress(&cleared, &total);
            EXPECT_EQ(cleared, 2);
            // not_there.nty is needless too but isn't stored, so it doesn't count.
            EXPECT_EQ(total, 3);
            EXPECT_FALSE(controller.clearResources(2));
            // The last container brings "!" instead of ".", so three containers give three events.
            EXPECT_EQ(popup.events, "..!");
        } else {
            ResourceRemoval::clearNeedlessResourceBySmallCapacityMode(needed);
        }
        for (const std::string& path : kept) {
            EXPECT_TRUE(device.has(path)) << path;
        }
        for (const std::string& path : needless) {
            EXPECT_FALSE(device.has(path)) << path;
        }
    }
}

}  // namespace
