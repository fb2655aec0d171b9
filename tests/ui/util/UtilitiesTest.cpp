/*
 * Checks helpers that write numbers and times as text and that place nodes. They are mostly called
 * with plain values, but the later time checks set the time zone and hold the clock, both of which
 * are shared by the whole program.
 */
#include <gtest/gtest.h>

#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/UtilityForDateTime.h"
#include "tests/kit/Stage.h"
#include "ui/util/NumberText.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"

namespace {

using namespace UtilityForKorvel;
using engine::Node;
using engine::Point;
using engine::Size;

TEST(Utilities, WriteNumbers) {
    EXPECT_EQ(delimit("1234567"), "1,234,567");
    EXPECT_EQ(delimit("100", '/'), "100");
    EXPECT_EQ(delimit("", '/'), "");
    // Ten characters are the limit, so a number of ten digits becomes nine nines and a plus.
    EXPECT_EQ(bigintToString10Digits(1'000'000'000), "999999999+");
    EXPECT_EQ(bigintToString10Digits(-5), "-5");
    // Units go by 1024. The last size would be about 19073 MB and is capped.
    const std::pair<int64_t, const char*> kSizes[] = {
        {0, "0.0 KB"}, {10'240, "10.0 KB"}, {1'048'576, "1.0 MB"}, {20'000'000'000, "9999.9 MB"}};
    for (const auto& [bytes, text] : kSizes) {
        EXPECT_EQ(convertFileSizeStringWithUnit(bytes), text);
    }
    // 1.15 * 100 is slightly below 115 in binary, so a plain floor would give 1.14.
    EXPECT_DOUBLE_EQ(floorWithDecimalCountLf(1.15, 2), 1.15);
    EXPECT_EQ(getDecimalCount(1.15), 2);
    EXPECT_EQ(getDecimalCount(1.5), 1);
}

TEST(Utilities, WriteTheTimeLeft) {
    // A larger unit starts only beyond its border: 3600 seconds are still 60 minutes, and 86400
    // still 24 hours. At 3659 the detail drops the 59 seconds; at 3660 it adds the minute. A time
    // already past counts as zero.
    const struct {
        int64_t left;
        const char* about;
        const char* detail;
    } kCases[] = {{-5, "0分", "0分"},           {3'600, "60分", "60分"},
                  {3'659, "1時間", "1時間"},    {3'660, "1時間", "1時間1分"},
                  {86'400, "24時間", "24時間"}, {90'000, "1日", "1日1時間"}};
    for (const auto& given : kCases) {
        EXPECT_EQ(UtilityForDateTime::aboutLeftTimeStr(100, 100 + given.left), given.about);
        EXPECT_EQ(UtilityForDateTime::aboutLeftTimeStrDetail(100, 100 + given.left), given.detail);
    }
    EXPECT_EQ(UtilityForDateTime::startingTimeStr(100, 100 + 90'000), "１日");
    EXPECT_EQ(UtilityForDateTime::startingTimeStr(100, 100), "");
    // The arguments are now, start and end: before the start the text is empty, after the end it
    // is zero minutes.
    EXPECT_EQ(UtilityForDateTime::limitTimeStr(100, 101, 999), "");
    EXPECT_EQ(UtilityForDateTime::limitTimeStr(100, 100, 100 + 86'400), "２４時間");
    EXPECT_EQ(UtilityForDateTime::limitTimeStr(100, 0, 99), "０分");

    lussetBase::util::LTDateTime::setTimeDiff("+0900");
    const int64_t time = UtilityForDateTime::timeStrToSecond("2024/01/05 13:07:00");
    EXPECT_EQ(UtilityForDateTime::secondToTimeStr(time, "%m/%d %H:%M"), "01/05 13:07");
    EXPECT_EQ(UtilityForDateTime::secondToTimeStrForForeign(time, "%s %s %s"), "Jan. 5 13:07");
    // Ten hours before 13:07 is 03:07, and the 53 minutes expected below lead to a change of day
    // at 04:00. The clock is held in microseconds.
    Clock::hold((time - 10 * 3600) * 1'000'000);
    EXPECT_EQ(UtilityForDateTime::getTimeLabelNextDayChange(Clock::wallSeconds()), "00:53:00");
    // A clock still held would stand still for later tests too.
    Clock::release();
}

Node* box(float width, float height) {
    Node* node = Node::create();
    node->setContentSize({width, height});
    return node;
}

TEST(Utilities, PutNodesIntoPlaces) {
    const Stage stage;
    Node* moved = box(100, 60);
    moved->setPosition({10, 20});
    // Half of 100 by 60 is added to the position, so the box stays where it was.
    UtilityForLayout::keepPositionAndChangeAnchorPoint(moved, {0.5f, 0.5f});
    EXPECT_EQ(moved->getPosition(), (Point{60, 50}));

    Node* row = Node::create();
    row->addChild(box(20, 10));
    row->addChild(box(30, 40));
    // The width is 20 + 5 + 30 and the height that of the taller child; the anchors lie on the
    // middle line.
    UtilityForLayout::alignChildren(row, {1, 0}, {0, 0.5f}, 5);
    EXPECT_EQ(row->getContentSize(), (Size{55, 40}));
    EXPECT_EQ(row->getChildren()[0]->getPosition(), (Point{0, 20}));
    EXPECT_EQ(row->getChildren()[1]->getPosition(), (Point{25, 20}));

    // Half of each margin goes from each side: 3 + 3 off the width, 5 + 5 off the height, and the
    // content moves by -3 and -5.
    Node* trimmed = UtilityForLayout::removeMargin(box(50, 50), 10, 10, 6, 6, true);
    EXPECT_EQ(trimmed->getContentSize(), (Size{44, 40}));
    EXPECT_EQ(trimmed->getChildren()[0]->getPosition(), (Point{-3, -5}));

    // A missing picture leaves an empty sprite.
    EXPECT_EQ(UtilityForLayout::safeCreateForCCSprite("missing.png")->getContentSize(), Size());
}

}  // namespace
