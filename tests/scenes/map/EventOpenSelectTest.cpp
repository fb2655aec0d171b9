/*
 * Plays the opening of old events for points: the player comes to the library from the map, picks
 * the event, sees the price and pays, or first refills his points. The server's replies are set
 * before the tap that asks for them, and the tests then check what the screens and
 * EventOpenDataManager make of them. That manager is a singleton which outlives a test, so the
 * fixture clears its list before and after.
 */
#include "scenes/map/EventOpenSelectScene.h"

#include "data/event/EventOpenDataManager.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstEvent.h"
#include "db/master/MstEventOpen.h"
#include "db/models/user/UserConditionModel.h"
#include "framework/core/LTDateTime.h"
#include "phone/Screen.h"
#include "scenes/map/EventLibraryList.h"
#include "tests/scenes/map/MapTest.h"
#include "text/common.h"
#include "text/event_open.h"
#include "text/initialize.h"

namespace {

namespace text = rzresource::event_open;

// One old event, which costs three points.
class EventOpenSelectTest : public MapTest {
protected:
    EventOpenSelectTest() {
        EventOpenDataManager::getInstance().clearEventOpenList();
        // Marked as seen, or the help would lie over the library; the search test takes this back
        // to look at it.
        UserConditionModel::updateShowedEventOpenHelpFlag(true);
        unlockTabs();
        addRows<masterdb::MstCharacter>("serverId, name, maxLevel, attributeId",
                                        "(1, 'Ann', 9, 2)");
        addEventQuest(2, "Vault", 11);
        addRows<masterdb3::MstEvent>(
            "eventId, eventType, category, clearLimit, description, "
            "eventGroupId, eventOpenEnabled, eventOpenStartTimestamp, "
            "eventOpenCharacterId",
            "(11, '', 'Event', 0, 'Riches', -1, 1, 0, 1)");
        // Paying names this row's 12 in the request path, while the reply speaks of event 11. An
        // opened event lasts 3600 seconds, as the replies below have it.
        addRows<masterdb9::MstEventOpen>("serverId, category, requiredPoint, releaseSecond",
                                         "(12, 'Adventure', 3, 3600)");
    }
    ~EventOpenSelectTest() override { EventOpenDataManager::getInstance().clearEventOpenList(); }

    // The braces are left to the caller, so that a reply can add fields of its own after the
    // points.
    static std::string points(int points) {
        return R"("current_event_open_point":)" + std::to_string(points) +
               R"(,"max_event_open_point":9,"user_event_open_recover_item_num":1)";
    }
    // By the menu of the special island.
    void enter(int havingPoints) {
        server.answer("/event_opens/user_info", {200, "{" + points(havingPoints) + "}"});
        openMap({.areaId = MstAreaModel::SPECIAL_AREA_ID});
        tap(280, 225);
        phone.tap(160, 105);
        // A failed ASSERT leaves only this helper, which is why the tests call it inside
        // ASSERT_NO_FATAL_FAILURE. The scene may be current before its list exists, so both are
        // waited for.
        ASSERT_TRUE(phone.runUntil(
            [] {
                const auto* library = RZScene<EventOpenSelectScene>::current();
                return library && library->getList();
            },
            30));
        phone.run(1);
    }
};

TEST_F(EventOpenSelectTest, pointsOpenAnOldEvent) {
    ASSERT_NO_FATAL_FAILURE(enter(5));
    look("library");
    tap(36, 287);
    look("library-event");
    tap(text::OPEN);
    const std::string end = lussetBase::util::LTDateTime(Clock::wallSeconds() + 3600).toString();
    // Set before the second tap, which pays: of 5 points the price of 3 leaves 2.
    server.answer(
        "/event_opens/12/execute",
        {200, "{" + points(2) + R"(,"current_user_event_opens":[{"event_id":11,"end_at":")" + end +
                  R"("}]})"});
    look("library-price");
    tap(text::OPEN);
    EXPECT_TRUE(comesToMap());
    look("library-opened");
    EXPECT_TRUE(comesToShow("Vault"));
}

// Nobody pays for what runs anyway.
TEST_F(EventOpenSelectTest, aRunningEventCantBeOpened) {
    holdEvent(11);
    ASSERT_TRUE(EventOpenDataManager::isEventBeingHeld(11));
    ASSERT_NO_FATAL_FAILURE(enter(5));
    tap(36, 287);
    look("library-running");
    EXPECT_TRUE(isShown("Vault"));
    EXPECT_FALSE(isShown(text::OPEN));
}

// Its points are gone; a second try would cost them again.
TEST_F(EventOpenSelectTest, anEventIsOpenAlsoWhenTheReplyIsDamaged) {
    ASSERT_NO_FATAL_FAILURE(enter(5));
    tap(36, 287);
    tap(text::OPEN);
    const std::string end = lussetBase::util::LTDateTime(Clock::wallSeconds() + 3600).toString();
    // The status says success but the body is no JSON, so the opened event can be learned only
    // from the player's data, answered next.
    server.answer("/event_opens/12/execute", {200, "<html>"});
    server.answer("/users/mydata.json",
                  {200, R"({"current_user":{"id":1},"current_user_event_opens":[{"event_id":11,)"
                        R"("end_at":")" +
                            end + R"("}]})"});
    ASSERT_TRUE(tapText(phone, text::OPEN));
    EXPECT_TRUE(comesToMap());
    EXPECT_TRUE(comesToShow("Vault"));
}

// What is chosen stays so; names are asked for anew each time.
TEST_F(EventOpenSelectTest, isSearchedByNameAndAttribute) {
    UserConditionModel::updateShowedEventOpenHelpFlag(false);
    ASSERT_NO_FATAL_FAILURE(enter(5));
    look("library-help");
    goBack();
    auto* library = RZScene<EventOpenSelectScene>::current();
    const auto shown = [&] { return library->getList()->getShownEvents().size(); };
    EXPECT_EQ(shown(), 1u);
    // The dialog goes on with what is there.
    const auto search = [&](const char* more) {
        phone.tap(60, 362);
        phone.enterText(more);
        phone.run(0.5);
        return shown();
    };
    // Ann has "an" in her name if case is ignored; "ew" is added to it and makes "anew", which
    // matches nothing.
    EXPECT_EQ(search("an"), 1u);
    EXPECT_EQ(search("ew"), 0u);
    look("library-none");
    tap(282, 407);
    look("library-filter");
    goBack();
    EXPECT_FALSE(library->isBusy());
}

TEST_F(EventOpenSelectTest, missingPointsCanBeRecovered) {
    ASSERT_NO_FATAL_FAILURE(enter(2));
    // 2 points are less than the price of 3, so the same button leads to the recovery instead of
    // the opening.
    tap(36, 287);
    tap(text::OPEN);
    server.answer("/event_opens/point_recover_execute", {200, "{" + points(11) + "}"});
    look("library-recovery");
    tap(text::RECOVERY);
    EXPECT_TRUE(comesToShow(text::RECOVERED_POINT, 1));
    look("library-recovered");
    tap(rzresource::common::OK_STR);
    EXPECT_TRUE(comesToShow(text::OPEN)) << "goes on where he was";
    goBack();
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([] { return RZScene<AreaMapScene>::current(); }, 30));
}

// The item may be spent: only the server knows, and a second try would spend another one.
TEST_F(EventOpenSelectTest, aLostReplyToARecoveryIsFollowedByALookAtThePoints) {
    ASSERT_NO_FATAL_FAILURE(enter(2));
    tap(36, 287);
    tap(text::OPEN);
    // Drops the paths so far, so that the count at the end covers the recovery alone.
    server.takePaths();
    const std::string path = "/event_opens/point_recover_execute";
    server.answer(path, {.connection = GameServer::Answer::Connection::BreaksAtOnce});
    // Replaces the answer with 2 points that enter() gave; since the recovery's own reply is lost,
    // 11 can come only from this one.
    server.answer("/event_opens/user_info", {200, "{" + points(11) + "}"});
    ASSERT_TRUE(tapText(phone, text::RECOVERY));
    ASSERT_TRUE(press(rzresource::initialize::OK));
    EXPECT_TRUE(
        phone.runUntil([] { return EventOpenDataManager::getInstance().getPoint() == 11; }, 60));
    EXPECT_EQ(std::ranges::count(server.takePaths(), "POST " + path), 1);
}

}  // namespace
