/*
 * Checks the controller's calls for quest maps and character movies, which pick containers by name
 * prefix or character and may have to join a file from parts first. Each test fills a device of
 * its own, attaches, reads the files back and detaches again.
 */
#include <gtest/gtest.h>

#include "db/master/MstCharacter.h"
#include "db/master/MstTutorialCharacterResource.h"
#include "tests/resources/ResourceDevice.h"

namespace {

struct Content : testing::Test {
    ResourceDevice device;
    ResourceController& controller = device.controller;
};

TEST_F(Content, QuestMapsAreNamedByTheirPrefix) {
    device.put("quest_map/q1_a.nty", {{"a.tmx", "a"}});
    device.put("quest_map/q1_b.nty", {{"b.tmx", "b"}});
    device.put("quest_map/q2.nty", {{"c.tmx", "c"}});
    device.putList(
        "{'type':'quest_map','name':'q1_a.nty'},{'type':'quest_map','name':'q1_b.nty'},"
        "{'type':'quest_map','name':'q2.nty'},{'type':'ui','name':'q1_ui.nty'}");
    // No quest map starts with "q3", so this fails. "q1" takes q1_a.nty and q1_b.nty but not
    // q2.nty, which gives "a", "b" and "none".
    EXPECT_FALSE(controller.addResourceQuestMap("q3", true));
    EXPECT_TRUE(controller.addResourceQuestMap("q1", true));
    EXPECT_EQ(readResource("a.tmx") + readResource("b.tmx") + readResource("c.tmx"), "abnone");
    // With false the stored containers go too, even q2.nty, which was never attached.
    controller.clearResourceQuestMap("", false);
    EXPECT_EQ(readResource("a.tmx"), "none");
    EXPECT_FALSE(device.has("quest_map/q2.nty"));
}

TEST_F(Content, MoviesAreJoinedOfTheirParts) {
    const std::string movie = device.pack({{"7.mp4", "movie"}});
    ResourceDevice::Files parts;
    // split gives a container for each part; here the parts go into a single one. The joined file
    // is itself a container, which is why 7.mp4 can be read once it is attached.
    for (const auto& [name, files] : device.split("7_illust_movie.DAT", movie)) {
        parts.insert(files.begin(), files.end());
    }
    device.put("character_illustmovie/7.nty", parts);
    device.putList(
        "{'type':'character_illustmovie','name':'7.nty','content_id':7},"
        "{'type':'character_immersive_movie','name':'8.nty','content_id':8}");
    EXPECT_TRUE(controller.attachMotionIllustCharacterResource(7));
    EXPECT_EQ(readResource("7.mp4"), "movie");
    controller.detachMotionIllustCharacterResource(7);
    EXPECT_EQ(readResource("7.mp4"), "none");
    // Detaching must also take away the joined copy in the cache, or at least its contents.
    EXPECT_NE(readFile(device.storage.cache("7_illust_movie.DAT.combine")), movie);
    EXPECT_FALSE(controller.attachMotionIllustCharacterResource(8));

    // A part that is too short leaves no movie behind.
    parts["7_illust_movie.DAT.01"].pop_back();
    device.put("character_illustmovie/7.nty", parts);
    EXPECT_FALSE(controller.attachMotionIllustCharacterResource(7));
    EXPECT_EQ(readResource("7.mp4"), "none");

    device.put("character_immersive_movie/8.nty", {{"8.png", "8"}});
    // Character 9 has no movie in the list, which makes the result false, yet character 8 is
    // attached. A caller therefore has to detach even after a failure.
    EXPECT_FALSE(controller.attachImmersiveIllustCharactersResource(8, {9}));
    EXPECT_EQ(readResource("8.png"), "8");
    controller.detachImmersiveIllustCharactersResource(8, {9});
    EXPECT_EQ(readResource("8.png"), "none");
}

}  // namespace
