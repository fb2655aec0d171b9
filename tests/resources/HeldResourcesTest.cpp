/*
 * Checks HeldResources, through which a screen holds containers for as long as it needs them. A
 * screen adds what it wants, then calls load, which reports to a delegate, or loadNow, which
 * returns the result; clear or the end of the object gives the holds back. Containers are shared
 * between holders, so the tests let screens overlap, leave early or retry, and then look at what
 * readResource still finds.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/TextureCache.h"
#include "framework/ui/animation/RZSSTextureCache.h"
#include "tests/kit/AnimationFile.h"
#include "tests/kit/Stage.h"
#include "tests/resources/ResourceDevice.h"

namespace {

// Counts how often its resources were loaded.
struct HoldingScreen : WeakTarget {
    // The count shows both that a load was reported and that it wasn't reported twice.
    void loaded() { ++loads; }
    void load() { resources.load({this, &HoldingScreen::loaded}); }

    int loads = 0;
    HeldResources resources;
};

struct Held : testing::Test {
    Held() {
        device.put("character/5.nty", {{"five.png", "5"}});
        device.put("character_sd/5_sd.nty", {{"five_sd.png", "5 sd"}});
        device.put("event/7.nty", {{"seven.png", "7"}});
        // 6.nty and all.nty are listed but not stored, and all.nty has no content id, so it
        // belongs to no character.
        device.putList(
            "{'type':'character','name':'5.nty','content_id':5},"
            "{'type':'character_sd','name':'5_sd.nty','content_id':5},"
            "{'type':'character','name':'6.nty','content_id':6},"
            "{'type':'event','name':'7.nty','content_id':7},"
            "{'type':'character','name':'all.nty'}");
    }

    // Needs a screen that hasn't been told of a load yet: with loads above zero the wait would end
    // at once.
    void load(HoldingScreen& screen) {
        screen.load();
        EXPECT_TRUE(device.wait([&] { return screen.loads > 0; }));
    }

    ResourceDevice device;
};

TEST_F(Held, StayUntilTheLastHolderHasGone) {
    HoldingScreen home;
    EXPECT_TRUE(home.resources.add(RESOURCE_CHARACTERS, 5));
    load(home);
    {
        HoldingScreen profile;
        // Holds the same two containers as home, but by their narrower types and one of them
        // twice. The end of this scope has to give back exactly these holds and leave those of
        // home.
        EXPECT_TRUE(profile.resources.add(RESOURCE_CHARACTER_PICTURES, 5));
        EXPECT_TRUE(profile.resources.add(RESOURCE_CHARACTER_PICTURES, 5));
        EXPECT_TRUE(profile.resources.add(RESOURCE_CHARACTER_SD, 5));
        // Everything is attached already, so the delegate is called within load itself and no
        // waiting is needed.
        profile.load();
        EXPECT_EQ(profile.loads, 1) << "nothing was missing";
    }
    EXPECT_EQ(readResource("five.png") + readResource("five_sd.png"), "55 sd");
    home.resources.clear();
    EXPECT_EQ(readResource("five.png") + readResource("five_sd.png"), "nonenone");
    EXPECT_TRUE(device.has("character/5.nty"));
}

// The first screen goes while its load is still running and the second waits for the same
// container. The load must survive the loss of the holder that began it.
TEST_F(Held, AreHandedFromOneScreenToTheNext) {
    auto last = std::make_unique<HoldingScreen>();
    last->resources.add(RESOURCE_CHARACTERS, 5);
    last->load();
    HoldingScreen next;
    next.resources.add(RESOURCE_CHARACTERS, 5);
    next.load();
    last.reset();
    EXPECT_TRUE(device.wait([&] { return next.loads > 0; }));
    EXPECT_EQ(readResource("five.png"), "5");
    // Lets late work of the first load arrive: it must neither release the container nor call the
    // second screen again.
    device.frames(5);
    EXPECT_EQ(readResource("five.png"), "5");
    EXPECT_EQ(next.loads, 1);
}

TEST_F(Held, GoWhenNobodyWantsThemAnyMore) {
    HoldingScreen screen;
    for (const int64_t character : {5, 6}) {
        screen.resources.add(RESOURCE_CHARACTERS, character);
    }
    screen.load();
    // Withdraws the load that was just started. Its containers may still arrive, but they must not
    // stay attached or call the screen.
    screen.resources.clear();
    screen.resources.add(RESOURCE_EVENT, 7);
    load(screen);
    // The wait ends with the first call, so a late one from the withdrawn load would only show
    // after some more frames.
    device.frames(5);
    EXPECT_EQ(readResource("five.png") + readResource("seven.png"), "none7");
    EXPECT_EQ(screen.loads, 1) << "the cleared load tells nobody";
}

TEST_F(Held, AreTriedAgainByTheNextWhoNeedsThem) {
    HoldingScreen early;
    // add only asks whether the list names a container, so it succeeds though 6.nty isn't stored.
    // load reports its end all the same, and isComplete tells whether everything came.
    EXPECT_TRUE(early.resources.add(RESOURCE_CHARACTERS, 6));
    load(early);
    EXPECT_FALSE(early.resources.isComplete());
    EXPECT_FALSE(early.resources.loadNow());
    device.put("character/6.nty", {{"six.png", "6"}});
    HoldingScreen late;
    late.resources.add(RESOURCE_CHARACTERS, 6);
    EXPECT_TRUE(late.resources.loadNow());
    // The early screen becomes complete without a load of its own, because both hold the same
    // container.
    EXPECT_TRUE(early.resources.isComplete());
    EXPECT_EQ(readResource("six.png"), "6");
}

// The list names the container anew while a screen shows the old one.
TEST_F(Held, AreReleasedByThePlaceWhereTheyWere) {
    HoldingScreen screen;
    screen.resources.add(RESOURCE_EVENT, 7);
    load(screen);
    device.put("event/7b.nty", {{"seven.png", "new"}});
    device.putList("{'type':'event','name':'7b.nty','content_id':7}");
    // The new list no longer has 7.nty, so a release that looked the event up there would miss the
    // container that is attached. The next add does go by the list and gets 7b.nty.
    screen.resources.clear();
    EXPECT_EQ(readResource("seven.png"), "none");
    screen.resources.add(RESOURCE_EVENT, 7);
    screen.resources.loadNow();
    EXPECT_EQ(readResource("seven.png"), "new");
}

TEST_F(Held, AreSelectedByTypeContentAndPrefix) {
    HeldResources resources;
    // Event 5 and a face container aren't in the list, so these adds select nothing and return
    // false.
    EXPECT_FALSE(resources.add(RESOURCE_EVENT, 5));
    EXPECT_FALSE(resources.add(RESOURCE_CHARACTERS, -1)) << "what belongs to no character";
    EXPECT_FALSE(resources.add(RESOURCE_CHARACTER_FACE));
    // Without a content id the whole type is taken; the character containers stay unattached.
    EXPECT_TRUE(resources.add(RESOURCE_EVENT));
    EXPECT_TRUE(resources.loadNow());
    EXPECT_EQ(readResource("five.png") + readResource("seven.png"), "none7");

    device.put("quest_map/q1_a.nty", {{"a.tmx", "a"}});
    device.put("quest_map/q2.nty", {{"b.tmx", "b"}});
    device.putList(
        "{'type':'quest_map','name':'q1_a.nty'},{'type':'quest_map','name':'q2.nty'},"
        "{'type':'ui','name':'q1_ui.nty'}");
    EXPECT_FALSE(resources.addQuestMap("q3"));
    EXPECT_FALSE(resources.addQuestMap(""));
    // Takes q1_a.nty but neither q2.nty nor q1_ui.nty, which has the prefix but is of another
    // type. The files read "a" and "none".
    EXPECT_TRUE(resources.addQuestMap("q1"));
    EXPECT_TRUE(resources.loadNow());
    EXPECT_EQ(readResource("a.tmx") + readResource("b.tmx"), "anone");
}

TEST_F(Held, MoviesAreJoinedOfTheirParts) {
    const std::string movie = device.pack({{"7.mp4", "movie"}});
    ResourceDevice::Files parts;
    // Gathers the two parts and the index in one container, so a single delivery brings the whole
    // movie.
    for (const auto& [name, files] : device.split("7_illust_movie.DAT", movie)) {
        parts.insert(files.begin(), files.end());
    }
    device.put("character_illustmovie/7.nty", parts);
    device.putList(
        "{'type':'character_illustmovie','name':'7.nty','content_id':7},"
        "{'type':'character_immersive_movie','name':'8.nty','content_id':8}");
    HoldingScreen screen;
    EXPECT_TRUE(screen.resources.addMotionIllust(7));
    load(screen);
    EXPECT_EQ(readResource("7.mp4"), "movie");
    screen.resources.clear();
    EXPECT_EQ(readResource("7.mp4"), "none");
    // The joined copy in the cache must not outlive the last holder.
    EXPECT_NE(readFile(device.storage.cache("7_illust_movie.DAT.combine")), movie);

    // A part that is too short leaves no movie behind.
    parts["7_illust_movie.DAT.01"].pop_back();
    device.put("character_illustmovie/7.nty", parts);
    // The add succeeds since the list is unchanged; the damage only shows when loadNow joins the
    // parts.
    screen.resources.addMotionIllust(7);
    EXPECT_FALSE(screen.resources.loadNow());
    EXPECT_EQ(readResource("7.mp4"), "none");
    // A movie name that leads out of its folder is refused.
    EXPECT_FALSE(screen.resources.addMovie("../device.db"));
    EXPECT_FALSE(screen.resources.addImmersiveIllust(9));
    // Being listed is enough for an add, though 8.nty isn't stored; character 9 isn't listed and
    // fails.
    EXPECT_TRUE(screen.resources.addImmersiveIllust(8));
}

TEST_F(Held, PicturesGoWithTheirContainer) {
    const Stage stage;
    // Removes the loose picture after packing it, so the texture can't be read from assets instead
    // of from the container.
    const auto deliver = [&](int width) {
        putPicture(device.storage, "flag.png", width, 8, {255, 0, 0});
        const std::string picture = device.storage.path("assets/flag.png");
        device.put("event/7.nty", {{"flag.png", readFile(picture)}});
        std::filesystem::remove(picture);
    };
    HoldingScreen screen;
    // The same name comes with another width the second time. A texture left over from the first
    // round would still be 16 wide and fail the check for 32.
    for (const int width : {16, 32}) {
        deliver(width);
        screen.resources.add(RESOURCE_EVENT, 7);
        EXPECT_TRUE(screen.resources.loadNow());
        // Two requests for the texture must not keep it in the cache once the container is
        // released.
        for (int user = 0; user < 2; ++user) {
            const engine::Texture* const flag = RZSSTextureCache::addImage("flag.png");
            ASSERT_TRUE(flag);
            EXPECT_EQ(flag->getPixelWidth(), width);
        }
        screen.resources.clear();
        EXPECT_FALSE(engine::TextureCache::instance().get("flag.png"));
    }
}

TEST(ResourceTypes, HaveTheNamesOfTheList) {
    EXPECT_EQ(typeName2Type("character"), RESOURCE_CHARACTER_PICTURES);
    EXPECT_EQ(typeName2Type("quest_map"), RESOURCE_QUEST_MAP);
    // Only whole type names match; this one is a mere piece of "event" and gets the answer for
    // unknown names.
    EXPECT_EQ(typeName2Type("ve"), RESOURCE_ALL);
    EXPECT_EQ(typeName2Type(""), RESOURCE_ALL);
    EXPECT_TRUE(type2TypeName(RESOURCE_QUEST).empty());
    EXPECT_TRUE(hasTypeName(RESOURCE_CHARACTERS, "character_sd"));
    EXPECT_FALSE(hasTypeName(RESOURCE_CHARACTER_PICTURES, "character_sd"));
}

}  // namespace
