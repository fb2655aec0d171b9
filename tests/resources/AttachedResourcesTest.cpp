/*
 * Checks how a ResourceController attaches and releases containers, either at once or in load
 * steps that report to a delegate. Attached gives each test a fresh device with a few stored
 * containers and a list; the tests add, clear and load by character, file or type and judge the
 * outcome by readResource, which gives "none" for a file that isn't attached. In these calls, true
 * at the end of an add attaches at once and false leaves it to loadResource. True at the end of a
 * clear keeps the stored container, false deletes it.
 */
#include <gtest/gtest.h>

#include "tests/resources/ResourceDevice.h"

namespace {

using Message = AttachedResources::LoadCallbackMessage;

// Notes the events of a load step: "1" begins, "3" and "4" come for each container, "2" ends it.
struct Screen : WeakTarget {
    void loaded(Message* message) { events += std::to_string(message->event); }
    AttachedResources::LoadDelegate delegate() { return {this, &Screen::loaded}; }

    std::string events;
};

struct Attached : testing::Test {
    Attached() {
        device.put("character/5.nty", {{"five.png", "5"}});
        device.put("character_sd/5_sd.nty", {{"five_sd.png", "5 sd"}});
        device.put("event/7.nty", {{"seven.png", "7"}});
        // 6.nty is listed but not stored, so tests can see a container fail and put it in place
        // later.
        device.putList(
            "{'type':'character','name':'5.nty','content_id':5},"
            "{'type':'character_sd','name':'5_sd.nty','content_id':5},"
            "{'type':'character','name':'6.nty','content_id':6},"
            "{'type':'event','name':'7.nty','content_id':7}");
    }

    // Stays here until the step has sent its "2", because the delegate points to a local screen. A
    // step that doesn't end within the minute of device.wait gives false.
    bool load() {
        Screen screen;
        controller.loadResource(screen.delegate());
        return device.wait([&] { return screen.events.ends_with('2'); });
    }

    ResourceDevice device;
    ResourceController& controller = device.controller;
};

// Each add counts as one hold and each clearResourceContent gives one back, so the first of two
// clears leaves the files readable. RESOURCE_CHARACTERS covers both the picture and the sd
// container, hence "5" and "5 sd" together.
TEST_F(Attached, CharactersStayUntilTheLastScreenHasClearedThem) {
    EXPECT_TRUE(controller.addResourceContent(RESOURCE_CHARACTERS, 5, true));
    EXPECT_TRUE(controller.addResourceContent(RESOURCE_CHARACTERS, 5, true));
    EXPECT_EQ(readResource("five.png") + readResource("five_sd.png"), "55 sd");
    controller.clearResourceContent(RESOURCE_CHARACTERS, 5, true);
    EXPECT_EQ(readResource("five.png"), "5");
    controller.clearResourceContent(RESOURCE_CHARACTERS, 5, true);
    EXPECT_EQ(readResource("five.png"), "none");
    controller.clearResourceContent(RESOURCE_CHARACTERS, 5, true);

    controller.addResourceContent(RESOURCE_CHARACTERS, 5, true);
    controller.addResourceContent(RESOURCE_CHARACTERS, 5, true);
    // Drops both holds in one call, where clearResourceContent would need two, and leaves the
    // container on the device.
    controller.clearResourceCharacter();
    EXPECT_EQ(readResource("five.png"), "none");
    EXPECT_TRUE(device.has("character/5.nty"));
    // These ids stand for no character: the add succeeds without attaching a thing.
    for (const int64_t none : {-1, 0}) {
        EXPECT_TRUE(controller.addResourceContent(RESOURCE_CHARACTERS, none, true));
        EXPECT_EQ(readResource("five.png"), "none");
    }
}

// A failed add must not mark the container as done. It still counts as needing to be attached, and
// the next add finds the file that has arrived since.
TEST_F(Attached, CharacterThatCameLaterIsAttachedForItsNextHolder) {
    EXPECT_FALSE(controller.addResourceContent(RESOURCE_CHARACTERS, 6, true));
    EXPECT_TRUE(controller.isNeedAttachContent(RESOURCE_CHARACTERS, 6));
    device.put("character/6.nty", {{"six.png", "6"}});
    EXPECT_TRUE(controller.addResourceContent(RESOURCE_CHARACTERS, 6, true));
    EXPECT_EQ(readResource("six.png"), "6");
    EXPECT_FALSE(controller.isNeedAttachContent(RESOURCE_CHARACTERS, 6));
}

TEST_F(Attached, SelectsByTypeContentAndFile) {
    // Character 5 has no event container and 8.nty isn't in the list, so neither add selects
    // anything.
    EXPECT_FALSE(controller.addResourceContent(RESOURCE_EVENT, 5, true));
    EXPECT_FALSE(controller.addResourceFile(RESOURCE_EVENT, "8.nty", true));
    EXPECT_TRUE(controller.addResourceFile(RESOURCE_EVENT, "7.nty", true));
    EXPECT_TRUE(AttachedResources::isAttachedResource("7.nty"));
    controller.clearResourceFile(RESOURCE_EVENT, "7.nty", true);
    EXPECT_EQ(readResource("seven.png"), "none");

    // True here doesn't mean that the whole list was attached, since 6.nty isn't stored.
    EXPECT_TRUE(controller.addResource(RESOURCE_ALL, true));
    EXPECT_EQ(readResource("five.png") + readResource("seven.png"), "57");
    controller.clearResource(RESOURCE_EVENT, false);
    EXPECT_EQ(readResource("five.png") + readResource("seven.png"), "5none");
    EXPECT_FALSE(device.has("event/7.nty"));
}

TEST_F(Attached, LoadStepsFollowEachOtherAndAllEnd) {
    // With nothing waiting, loadResource returns false but still sends the end event before it
    // returns, so a screen that waits for "2" doesn't hang.
    Screen idle;
    EXPECT_FALSE(controller.loadResource(idle.delegate()));
    EXPECT_EQ(idle.events, "2");

    Screen first;
    Screen second;
    controller.addResourceContent(RESOURCE_CHARACTERS, 5, false);
    controller.addResourceContent(RESOURCE_CHARACTERS, 6, false);
    EXPECT_TRUE(controller.loadResource(first.delegate()));
    // These come after the first step has begun and so belong to the second. Being added twice,
    // the container still gives a single "3".
    controller.addResourceContent(RESOURCE_EVENT, 7, false);
    controller.addResourceContent(RESOURCE_EVENT, 7, false);
    EXPECT_TRUE(controller.loadResource(second.delegate()));
    EXPECT_TRUE(device.wait([&] { return second.events.ends_with('2'); }));
    // Characters 5 and 6 have three containers: two that are stored give "3" each, and the missing
    // 6.nty accounts for the "4". Only the second screen was waited for, so this also needs the
    // steps to end in order.
    EXPECT_EQ(first.events, "13342");
    EXPECT_EQ(second.events, "132");
    EXPECT_EQ(readResource("five.png") + readResource("seven.png"), "57");
}

TEST_F(Attached, WhatWasClearedWhileItLoadedIsNotAttached) {
    Screen screen;
    controller.addResourceContent(RESOURCE_CHARACTERS, 5, false);
    controller.loadResource(screen.delegate());
    // The load of character 5 is already under way here, while event 7 is cleared before its step
    // begins. Both steps must still end, and neither may attach what nobody holds any more.
    controller.clearResourceContent(RESOURCE_CHARACTERS, 5, true);
    controller.addResourceContent(RESOURCE_EVENT, 7, false);
    controller.clearResourceContent(RESOURCE_EVENT, 7, true);
    EXPECT_TRUE(load());
    EXPECT_TRUE(device.wait([&] { return screen.events.ends_with('2'); }));
    EXPECT_EQ(readResource("five.png") + readResource("seven.png"), "nonenone");
}

TEST(ResourceTypes, HaveTheNamesOfTheList) {
    EXPECT_EQ(typeName2Type("character"), RESOURCE_CHARACTER_PICTURES);
    EXPECT_EQ(typeName2Type("quest_map"), RESOURCE_QUEST_MAP);
    // A part of a name, as "ve" is of "event", doesn't match, and RESOURCE_ALL is the answer for
    // an unknown name. Callers can't tell the two meanings apart by the result.
    EXPECT_EQ(typeName2Type("ve"), RESOURCE_ALL);
    EXPECT_EQ(typeName2Type(""), RESOURCE_ALL);
    EXPECT_TRUE(type2TypeName(RESOURCE_QUEST).empty());
    EXPECT_TRUE(hasTypeName(RESOURCE_CHARACTERS, "character_sd"));
    EXPECT_FALSE(hasTypeName(RESOURCE_CHARACTER_PICTURES, "character_sd"));
}

}  // namespace
