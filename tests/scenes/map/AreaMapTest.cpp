/*
 * Opens the map of an island on rows that each test lays out and follows where it leads: to the
 * choice of a helper, into a battle, to the colosseum or back to sea. Rows are added before the
 * map that needs them is opened. ColosseumTest and JewelEventTest build on AreaMapTest with rows
 * of their own. A return from battle is played in a fixed order: a KeptQuestResult is saved,
 * restored into the shared QuestResultParameter, and then a map is shown with TRANSITION_CLEARED.
 * Where opening hours matter, the tests move the clock instead of waiting.
 */
#include <gmock/gmock.h>

#include "battle/actors/Battle.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "data/colosseum/ColosseumScheduleManager.h"
#include "data/tutorial/TutorialProgress.h"
#include "db/master/MstArea.h"
#include "db/master/MstAreaMapScenario.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstColosseumGroup.h"
#include "db/master/MstColosseumGroupBoss.h"
#include "db/master/MstColosseumSchedule.h"
#include "db/master/MstColosseumScheduleBoss.h"
#include "db/master/MstEvent.h"
#include "db/master/MstEventGroup.h"
#include "db/master/MstJewelEvent.h"
#include "db/master/MstJewelEventSchedule.h"
#include "db/master/MstQuestInformation.h"
#include "db/master/MstScenario.h"
#include "db/master/MstTrialCharacter.h"
#include "db/master/MstTrialDeck.h"
#include "db/models/AccountCache.h"
#include "db/models/user/AreaMapConditionModel.h"
#include "db/models/user/UserConditionModel.h"
#include "db/models/user/UserQuestModel.h"
#include "framework/core/LTDateTime.h"
#include "phone/Screen.h"
#include "scenes/deck/CrewSelectionScene.h"
#include "scenes/map/ExtraQuestScene.h"
#include "scenes/map/MapArrival.h"
#include "scenes/map/MapIcon.h"
#include "scenes/map/SelectHelperScene.h"
#include "scenes/quest/QuestKind.h"
#include "scenes/quest/QuestScene.h"
#include "scenes/questresult/QuestResultBackup.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "tests/kit/ShownPictures.h"
#include "tests/scenes/map/MapTest.h"
#include "tests/scenes/questresult/FinishText.h"
#include "text/areamap.h"
#include "text/common.h"
#include "ui/scene/ScreenEntries.h"

namespace {

using masterdb3::MstQuest;

// An island with so many quests, from number 1 on.
class AreaMapTest : public MapTest {
protected:
    // Takes the place of the world map, so that arriving there can be told by the type of the
    // current scene without building the real one.
    struct Sea : Screen {};

    AreaMapTest() { ScreenEntries::worldMap.leadTo<Sea>(); }

    // Adds area 1 with its quests and opens the map; a questId of -1 names no quest to start from.
    // For a second map in the same test use openMap or show, since calling this again would add
    // the same rows twice.
    AreaMapScene* enter(int quests, int questId = -1) {
        addRows<masterdb9::MstArea>("areaId, areaType, mapTypeId, name, enable, endAt",
                                    "(1, 'Area::Story', 1, 'Bay', 1, 253402214400)");
        std::string rows;
        for (int id = 1; id <= quests; ++id) {
            const std::string number = std::to_string(id);
            // Only the first row goes without a leading comma. For two quests this gives "(1, 1,
            // 1, 1, 1, 'Quest 1', ...), (1, 2, 2, 1, 2, 'Quest 2', ...)", so questId, sortNo and
            // episodeNumber are all the same number. Each quest costs 5 stamina.
            rows += (id == 1 ? "(1, " : ", (1, ") + number + ", " + number + ", 1, " + number +
                    ", 'Quest " + number + "', 1, 5, 1, 100, 200, 0, 1, -1, -1, '', 4)";
        }
        addRows<MstQuest>(
            "areaId, questId, sortNo, episodeType, episodeNumber, questName, battle, "
            "stamina, iconColorId, x, y, repeatable, enable, colosseumGroupBossId, "
            "jewelGroupId, clientVersionLimit, difficulty",
            rows);
        return openMap({.questId = questId});
    }
    bool comesToSea() {
        return phone.runUntil(
            [] { return dynamic_cast<Sea*>(RZScene<RZNormalScene>::current()) != nullptr; }, 20);
    }
    // What the server is told of the quest that begins.
    std::string startRequest() {
        std::vector<std::string> bodies;
        // Taking the bodies removes them from the server, so what was found is kept outside the
        // lambda. If no quest begins in time, the text returned is empty.
        const auto hasBegun = [&] {
            bodies = server.takeBodies("/quests/start.json");
            return !bodies.empty();
        };
        return phone.runUntil(hasBegun, 20) ? bodies[0] : "";
    }
};

TEST_F(AreaMapTest, aTapOnTheFrameChoosesWhatLiesInIt) {
    const AreaMapScene* map = enter(200);
    EXPECT_EQ(map->getMenu()->getCurrent(), 0u);
    look("map-first");
    drag({280, 100}, {60, 100});
    phone.run(2);
    const size_t reached = map->getMenu()->getCurrent();
    EXPECT_GT(reached, 3u);
    look("map-swiped");
    tap(211, 105);  // the next one, which only comes into the frame
    EXPECT_EQ(map->getMenu()->getCurrent(), reached + 1);
    tap(300, 105, 2);  // five at once
    // One step from the tap at 211 and five from the tap at 300 make six.
    EXPECT_EQ(map->getMenu()->getCurrent(), reached + 6);
    phone.tap(160, 105);
    EXPECT_TRUE(phone.runUntil([] { return RZScene<SelectHelperScene>::current(); }, 5));
    // The menu counts from 0 and the quests from 1. If the swipe reached index 10, the menu now
    // stands at 16, and that is quest 17.
    const int chosen = static_cast<int>(reached) + 7;
    EXPECT_EQ(RZScene<SelectHelperScene>::current()->getChoice().questId, chosen);
    EXPECT_EQ(AreaMapConditionModel::getCondition().questId, chosen);
}

TEST_F(AreaMapTest, comesBackToTheQuestThatWasLeft) {
    enter(9, 5);
    const auto* const map = openMap({.type = MapGoal::TRANSITION_CANCELED, .questId = 5});
    // Quest 5 lies at index 4.
    EXPECT_EQ(map->getMenu()->getCurrent(), 4u);
}

// Quests are free until they are cleared.
TEST_F(AreaMapTest, asksForTheStaminaThatIsMissing) {
    // Less than the 5 that a quest of enter costs, so a quest that isn't free can't be begun.
    saveUser({{"stamina", 2}});
    enter(2);
    UserQuestModel::addClear({1, 1});
    // Opened anew, so that the map is built with the clear that was just added.
    show(new AreaMapScene({.type = MapGoal::TRANSITION_CANCELED, .questId = 1}));
    phone.run(1.5);
    tap(160, 105);
    look("map-stamina");
    EXPECT_FALSE(RZScene<SelectHelperScene>::current());
    goBack();
    tap(211, 105);
    phone.tap(160, 105);
    EXPECT_TRUE(phone.runUntil([] { return RZScene<SelectHelperScene>::current(); }, 5))
        << "the other one was never cleared";
}

TEST_F(AreaMapTest, anIslandWithoutQuestsIsLeft) {
    const auto* map = show(new AreaMapScene({.areaId = 1}));
    // No rows were added, so the map has nothing to list. It is busy with its message until the
    // back key closes that, and only then does it leave.
    EXPECT_TRUE(phone.runUntil([&] { return map->isBusy(); }, 5));
    phone.run(1);
    look("map-empty");
    phone.backKey();
    EXPECT_TRUE(comesToSea());
}

// One event of each kind; the second has two quests and lies in a group.
TEST_F(AreaMapTest, theSpecialIslandHasTabsAndFolders) {
    unlockTabs();
    addEventQuest(1, "Ore", 10);
    addEventQuest(2, "Storm", 11);
    addEventQuest(3, "Calm", 11);
    // Event 10 belongs to no group, while event 11 points to group 4. That puts one more level
    // above the folder of event 11.
    addRows<masterdb3::MstEvent>(
        "eventId, eventType, category, clearLimit, description, eventGroupId",
        "(10, '', 'Material', 0, 'Mine', -1), "
        "(11, '', 'Event', 0, 'Winds', 4)");
    addRows<masterdb9::MstEventGroup>("eventGroupId, iconColorId, recommendInfo, name",
                                      "(4, 1, 'Soon over', 'Spring')");
    holdEvent(10);
    holdEvent(11);
    const auto* const map = openMap({.areaId = MstAreaModel::SPECIAL_AREA_ID});
    look("map-special");
    EXPECT_EQ(map->getMenu()->getCount(), 1u);
    // The other tab holds just the group, and the group just the folder, so the count stays at 1
    // for two levels. Only the open folder shows the two quests of event 11, Storm and Calm.
    tap(200, 230);
    EXPECT_EQ(map->getMenu()->getCount(), 1u);
    look("map-group");
    tap(160, 90);
    look("map-folder");
    EXPECT_EQ(map->getMenu()->getCount(), 1u);
    tap(160, 90);
    look("map-folder-open");
    EXPECT_EQ(map->getMenu()->getCount(), 2u);
    // The way back passes the same levels in reverse. The open folder bears the description of its
    // event, the level above it the name of the group, and each step back ends at a single entry.
    for (const char* title : {"Winds", "Spring"}) {
        EXPECT_TRUE(comesToShow(title));
        goBack();
        EXPECT_EQ(map->getMenu()->getCount(), 1u);
    }
}

TEST_F(AreaMapTest, onlyTheFolderSaysThatThePlayerHasOpenedItsEvent) {
    QuestInfo quest;
    quest.eventId = 11;
    quest.eventOpenReleased = true;
    const MapEntry folder{.kind = MapEntry::Kind::Folder, .quests = {quest, quest}};
    const auto countMarks = [](const MapEntry& entry) {
        return countPictures("eventopen_icon_open.png", createMapIcon(entry));
    };
    EXPECT_EQ(countMarks(folder), 1);
    // The folder already bears the mark, so the entries that open() returns go without it. The
    // same quest standing alone has no folder to speak for it and shows the mark itself.
    EXPECT_EQ(countMarks(folder.open().front()), 0);
    EXPECT_EQ(countMarks(MapEntry::of(quest)), 1);
}

// Two champions; the first one has two fights.
class ColosseumTest : public AreaMapTest {
protected:
    ColosseumTest() {
        unlockTabs();
        // From midnight until one in the afternoon.
        addRows<masterdb8::MstColosseumSchedule>(
            "uniqueId, startDate, finishDate, openTime, wdaySunLimitTimestamp, "
            "wdayMonLimitTimestamp, wdayTueLimitTimestamp, wdayWedLimitTimestamp, "
            "wdayThuLimitTimestamp, wdayFriLimitTimestamp, wdaySatLimitTimestamp",
            "(5, 20200101, 20991231, 0, 46800, 46800, 46800, 46800, 46800, 46800, 46800)");
        // The rows hang together by their ids: schedule 5 lists the champions 1 and 2, both belong
        // to group 70, and the group lies in area 6000, where the quests are.
        addRows<masterdb8::MstColosseumGroup>("uniqueId, areaId, eventId, title, sequence",
                                              "(70, 6000, -1, 'Arena', 1)");
        addRows<masterdb8::MstColosseumGroupBoss>("uniqueId, colosseumGroupId, title, characterId",
                                                  "(1, 70, 'Cup', 1), (2, 70, 'Shield', 2)");
        addRows<masterdb8::MstColosseumScheduleBoss>(
            "colosseumScheduleId, colosseumGroupBossId, sequence, x, y, scale",
            "(5, 1, 1, -1, -1, -1), (5, 2, 2, -1, -1, -1)");
        // colosseumGroupBossId decides whose fight it is: First and Second belong to champion 1,
        // Other to champion 2.
        addRows<MstQuest>(
            "areaId, questId, sortNo, episodeType, questName, battle, stamina, iconColorId, "
            "enable, colosseumGroupBossId, jewelGroupId, clientVersionLimit",
            "(6000, 1, 1, 1, 'First', 1, 5, 1, 1, 1, -1, ''), "
            "(6000, 2, 2, 1, 'Second', 1, 5, 1, 1, 1, -1, ''), "
            "(6000, 3, 3, 1, 'Other', 1, 5, 1, 1, 2, -1, '')");
        ColosseumScheduleManager::getInstance().setDisplayableColosseumSchedule({5});
    }
};

// It says so, also among the fights of a champion.
TEST_F(ColosseumTest, closesInTime) {
    const auto* hall = show(new AreaMapScene({.areaId = MstAreaModel::COLOSSEUM_EXHIBITION_ID}));
    // The hall has no menu until it has loaded, so a tap before that would hit nothing.
    ASSERT_TRUE(phone.runUntil([&] { return hall->getMenu() != nullptr; }, 30));
    phone.run(1);
    tap(160, 105, 1.5);
    look("map-hall-fights");
    // The tests start less than an hour before closing time, 46800 seconds or 13 hours after
    // midnight, so one hour more is past it. The product is 3'600'000'000, too much for a 32-bit
    // int, hence the int64_t.
    Clock::advance(int64_t{3'600} * 1'000'000);
    EXPECT_TRUE(comesToShow("対象の冒険には今は挑戦できません。", 1));
    look("map-hall-closed");
}

TEST_F(ColosseumTest, isNoReasonToStayOnTheIslandOnceItHasEnded) {
    // Listed while the colosseum is open and handed in again after it has closed. The tab has to
    // look at the time itself and drop the entry, although the caller still names it.
    const std::vector<MapEntry> known = listColosseums();
    const size_t others = listTab({}, {}, MapTab::Challenge).size();
    EXPECT_EQ(listTab({}, known, MapTab::Challenge).size(), others + 1);
    Clock::advance(int64_t{3'600} * 1'000'000);
    EXPECT_EQ(listTab({}, known, MapTab::Challenge).size(), others);
}

TEST_F(ColosseumTest, theFightsOpenInOrder) {
    show(new AreaMapScene({.areaId = MstAreaModel::SPECIAL_AREA_ID}));
    // Waits until the top scene is a map of that area and has its menu. The scene changes on the
    // way, so it is looked up anew on each pass and may be null in between.
    const auto arrivesAt = [this](int area) {
        const bool isThere = phone.runUntil(
            [area] {
                const auto* map = RZScene<AreaMapScene>::current();
                return map && map->getAreaId() == area && map->getMenu();
            },
            30);
        phone.run(1);
        return isThere;
    };
    ASSERT_TRUE(arrivesAt(MstAreaModel::SPECIAL_AREA_ID));
    look("map-colosseum");
    tap(160, 105, 0.6);
    look("map-gate");
    // Kept in a variable so that the picture is taken even if the hall is never reached; the
    // assertion comes after it.
    const bool isInHall = arrivesAt(MstAreaModel::COLOSSEUM_EXHIBITION_ID);
    look("map-champions");
    ASSERT_TRUE(isInHall);
    const auto* hall = RZScene<AreaMapScene>::current();
    EXPECT_EQ(hall->getMenu()->getCount(), 2u);
    tap(160, 105, 1.5);
    // The same number as before, but of other things: these are the two fights of the first
    // champion, no longer the two champions.
    EXPECT_EQ(hall->getMenu()->getCount(), 2u);
    look("map-fights");
    tap(211, 105);
    tap(160, 105);
    look("map-fight-locked");
    // The tap on the second fight brings a message instead of a helper, and the map stays busy
    // until that is closed.
    EXPECT_TRUE(hall->isBusy()) << "the first one isn't won yet";
    goBack();
    // The neighbours lie 51 to either side of the middle: 211 chose the second fight, and 109 goes
    // back to the first.
    tap(109, 105);
    phone.tap(160, 105);
    EXPECT_TRUE(phone.runUntil([] { return RZScene<SelectHelperScene>::current(); }, 5));
    EXPECT_EQ(RZScene<SelectHelperScene>::current()->getChoice().questId, 1);
}

// Also when the game has started anew since he went there.
TEST_F(ColosseumTest, aWonFightLeadsToTheNextOne) {
    UserConditionModel::updateEnterColosseumTime();
    UserQuestModel::save({6000, 1}, Json("{'counter':1,'clear_counter':1}"));
    // Saved and read back as after a new start. The map below takes the won fight from the
    // restored result, so this has to come before it is opened.
    KeptQuestResult{finishText(R"("quest_initial_clear":true,)"),
                    finishedQuest(MstAreaModel::COLOSSEUM_EXHIBITION_ID, 1)}
        .save();
    ASSERT_TRUE(QuestResultParameter::getInstance().restoreBackup());
    openMap({.type = MapGoal::TRANSITION_CLEARED,
             .areaId = MstAreaModel::COLOSSEUM_EXHIBITION_ID,
             .questId = 1,
             .isQuestFolderOpen = true});
    look("map-fights-next");
    // Fight 1 counts as cleared by the row saved above, so the map moves on to fight 2.
    EXPECT_TRUE(isShown("Second"));
}

TEST_F(AreaMapTest, aClosedColosseumLeadsBackToTheIsland) {
    // This fixture adds no schedule, so no colosseum is open and the hall can only send him away.
    const auto* hall = show(new AreaMapScene({.areaId = MstAreaModel::COLOSSEUM_EXHIBITION_ID}));
    EXPECT_TRUE(phone.runUntil([&] { return hall->isBusy(); }, 10));
    phone.run(1);
    look("map-closed");
    phone.backKey();
    EXPECT_TRUE(phone.runUntil(
        [] {
            const auto* map = RZScene<AreaMapScene>::current();
            return map && map->getAreaId() == MstAreaModel::SPECIAL_AREA_ID;
        },
        10));
}

// An event for three jewels, which doesn't run by itself.
class JewelEventTest : public AreaMapTest {
protected:
    JewelEventTest() {
        unlockTabs();
        addSpecialQuest(1, "Ore");
        addEventQuest(2, "Vault", 11);
        // Event 11 is sold through jewel event 7, which costs 3 jewels, lasts 1800 seconds and is
        // tied by group 6 to schedule 5. The answer to the purchase further down has to name the
        // same ids.
        addRows<masterdb3::MstEvent>(
            "eventId, eventType, category, clearLimit, description, eventGroupId",
            "(11, '', 'Event', 0, 'Riches', -1)");
        addRows<masterdb8::MstJewelEventSchedule>(
            "uniqueId, groupId, interval, sequence, startAt, endAt", "(5, 6, 0, 1, 0, 4102444800)");
        addRows<masterdb8::MstJewelEvent>(
            "uniqueId, eventId, groupId, requireJewel, releaseLimit, releaseSecond, alertMessage",
            "(7, 11, 6, 3, 1, 1800, '')");
    }

    // The price of the first one in the list.
    static constexpr engine::Point kPrice{163, 218};
};

TEST_F(JewelEventTest, aRunningEventIsNotSold) {
    holdEvent(11);
    openMap({.areaId = MstAreaModel::SPECIAL_AREA_ID});
    tap(215, 410);
    look("map-offer-runs");
    // One jewel too few. If the event were still for sale, this tap would bring up the offer of
    // more jewels with its button to cancel, as it does in jewelsOpenAnEvent.
    saveUser({{"dpoint", 2}});
    tap(kPrice);
    EXPECT_FALSE(isShown(rzresource::areamap::JEWEL_EVENT_CANCEL));
}

// By a notice, an errand or a material.
TEST_F(JewelEventTest, whoLooksForItSeesThePrice) {
    show(new AreaMapScene({.type = MapGoal::TRANSITION_GUIDE,
                           .areaId = MstAreaModel::SPECIAL_AREA_ID,
                           .questId = 2}));
    // Quest 2 belongs to the event that isn't running, so the map can't go to it and shows the
    // offer with the description of the event instead.
    EXPECT_TRUE(comesToShow("Riches"));
}

TEST_F(JewelEventTest, jewelsOpenAnEvent) {
    openMap({.areaId = MstAreaModel::SPECIAL_AREA_ID});
    look("map-special-buttons");
    tap(282, 410);
    look("map-help");
    tap(rzresource::areamap::EVENT_HELP_MESSAGE_2);
    look("map-help-topic");
    // Back from the topic leads to the list of topics, and back once more to the map.
    goBack();
    EXPECT_TRUE(comesToShow(rzresource::areamap::EVENT_HELP_MESSAGE_2));
    goBack();
    tap(215, 410);
    look("map-offers");
    // With 2 jewels the price of 3 can't be paid, so the tap leads to the shop. With 3 the same
    // tap asks whether to buy.
    saveUser({{"dpoint", 2}});
    tap(kPrice);
    look("map-offer-shop");
    tap(rzresource::areamap::JEWEL_EVENT_CANCEL);
    saveUser({{"dpoint", 3}});
    tap(kPrice);
    look("map-offer");
    // The start is taken from the test's own clock. The event lasts 1800 seconds from there, so a
    // fixed time would leave it already over when the map looks.
    server.answer(
        "/jewel_events/7/execute",
        {200, R"({"user_jewel_event":{"id":9,"jewel_event_id":7,"released_count":1,
                            "jewel_event_schedule_id":5,"started_at":")" +
                  lussetBase::util::LTDateTime(Clock::wallSeconds()).toString() + R"("}})"});
    EXPECT_TRUE(tapText(phone, rzresource::common::YES_STR));
    EXPECT_TRUE(comesToShow(rzresource::areamap::JEWEL_EVENT_RELEASED, 1));
    goBack();
    look("map-offer-open");
    phone.tap(160, 105);
    EXPECT_TRUE(phone.runUntil([] { return RZScene<SelectHelperScene>::current(); }, 10));
    EXPECT_EQ(RZScene<SelectHelperScene>::current()->getChoice().questId, 2);
}

// It would lead to the world map once it has played, each time anew.
TEST_F(AreaMapTest, aFirstStoryThatCannotBeHadKeepsNobodyOut) {
    addRows<masterdb9::MstScenario>("scenarioId, scenarioName", "(555, '')");
    addRows<masterdb8::MstAreaMapScenario>("areaId, timing, scenarioId, isReturnToWorldMap",
                                           "(1, 10, 555, 1)");
    // A menu is there only if the map was built and has stayed.
    EXPECT_TRUE(enter(1)->getMenu());
}

// What a challenge has brought is told on the world map.
TEST_F(AreaMapTest, aWonChallengeLeadsToItsGifts) {
    // Quest 50 is added besides quest 1 of enter, which gives the island something to list.
    addRows<MstQuest>(
        "areaId, questId, episodeType, questName, enable, colosseumGroupBossId, jewelGroupId, "
        "clientVersionLimit",
        "(1, 50, 3, 'Dare', 1, -1, -1, '')");
    enter(1);
    KeptQuestResult{
        finishText("", {{"quest_clear_bonuses", R"([{"dpoint/present":{"quantity":3}}])"}}),
        finishedQuest(1, 50)}
        .save();
    EXPECT_TRUE(QuestResultParameter::getInstance().restoreBackup());
    EXPECT_EQ(QuestResultParameter::getInstance().result().challengeClearBonuses.size(), 1u);
    // From there nothing would lead back into the lessons.
    const MapGoal won{.type = MapGoal::TRANSITION_CLEARED, .questId = 50};
    // The arrival is tried with both values, and the last one stays set. The map shown below needs
    // the lessons to be over, or it wouldn't go on to the sea, so kAllDone has to come second.
    for (const int progress : {86, TutorialProgress::kAllDone}) {
        TutorialProgress::set(progress);
        EXPECT_EQ(MapArrival(won, false).goesOnToWorldMap, !TutorialProgress::isInTutorial());
    }
    show(new AreaMapScene({.type = MapGoal::TRANSITION_CLEARED, .questId = 50}));
    EXPECT_TRUE(comesToSea());
}

// After the first quest an enemy lies in wait.
TEST_F(AreaMapTest, whoIsAmbushedFightsOrGoesBackToTheMap) {
    addRows<masterdb::MstCharacter>("serverId, name, subName, maxLevel, attributeId",
                                    "(1, 'Ann', 'The Owl', 9, 2)");
    addRows<MstQuest>("areaId, questId, questName, battle, stamina, enable, bossCharacterId",
                      "(7000, 90, 'Ambush', 1, 5, 1, 1)");
    enter(2);
    // Counted up before each use, so the wins get 6, 7, 8 and so on. With a new number each time,
    // the start request can be checked to name the latest win and not an earlier one.
    uint64_t lastQuest = 5;
    // Both arguments are pieces of JSON, not C++ values. "90" and "false" become
    // "area_initial_clear":false,"extra_quest_id":90, and the comma at the end lets finishText put
    // its own fields after them.
    const auto win = [&](const std::string& extraQuest, const char* isAreaCleared) {
        FinishedQuest quest = finishedQuest(1, 1);
        quest.userQuestId = ++lastQuest;
        KeptQuestResult{finishText(R"("area_initial_clear":)" + std::string(isAreaCleared) +
                                   ",\"extra_quest_id\":" + extraQuest + ","),
                        quest}
            .save();
        EXPECT_TRUE(QuestResultParameter::getInstance().restoreBackup());
        show(new AreaMapScene({.type = MapGoal::TRANSITION_CLEARED, .questId = 1}));
    };
    // Wins the first quest with an ambush to follow and stops at the question, which is still
    // unanswered when this returns. The caller then taps one of the two answers.
    const auto comeBack = [&](const char* isAreaCleared) {
        win("90", isAreaCleared);
        EXPECT_TRUE(phone.runUntil([] { return RZScene<ExtraQuestScene>::current(); }, 10));
        EXPECT_TRUE(comesToShow(rzresource::areamap::EXTRA_QUEST_POPUP_CHARENGE));
        // Who taps on in haste has answered nothing.
        tap(rzresource::areamap::EXTRA_QUEST_POPUP_NOT_CHARENGE, 1.5);
        EXPECT_TRUE(RZScene<ExtraQuestScene>::current());
    };
    // One that can't be made counts as declined.
    win("91", "false");
    // No row exists for quest 91. The kept result goes once the matter is settled, so waiting for
    // that makes the check for a missing question mean something.
    EXPECT_TRUE(phone.runUntil([] { return !KeptQuestResult::exists(); }, 10));
    EXPECT_FALSE(RZScene<ExtraQuestScene>::current());

    comeBack("false");
    look("map-ambush");
    EXPECT_TRUE(tapText(phone, rzresource::areamap::EXTRA_QUEST_POPUP_NOT_CHARENGE));
    EXPECT_TRUE(comesToMap());
    // Declined, and no cleared area to tell of, so nothing needs to be kept for a later start.
    EXPECT_FALSE(KeptQuestResult::exists());

    // A cleared area is told of at sea.
    comeBack("true");
    EXPECT_TRUE(tapText(phone, rzresource::areamap::EXTRA_QUEST_POPUP_NOT_CHARENGE));
    EXPECT_TRUE(comesToSea());
    EXPECT_TRUE(QuestResultParameter::getInstance().result().isAreaInitialClear);
    // Whoever closes the game now still hears of it, but isn't ambushed once more.
    ASSERT_TRUE(KeptQuestResult::exists());
    ASSERT_TRUE(QuestResultParameter::getInstance().restoreBackup());
    EXPECT_TRUE(QuestResultParameter::getInstance().result().isAreaInitialClear);
    // The kept result was saved again without the ambush when he declined.
    EXPECT_EQ(QuestResultParameter::getInstance().result().extraQuestId, -1);

    // Also a story that leads there waits for the answer.
    addRows<masterdb9::MstScenario>("scenarioId, scenarioName", "(555, '')");
    // This story on quest 1 returns to the world map by itself. If it played before the question
    // was answered, comeBack wouldn't find the ExtraQuestScene.
    addRows<masterdb8::MstAreaMapScenario>(
        "areaId, questId, timing, scenarioId, isReturnToWorldMap", "(1, 1, 110, 555, 1)");
    // The same way is gone twice, first with a lost ambush and then with a won one. Either must
    // end at sea with the news of area 1 intact.
    for (const auto way : {Quest::BattleEnd::Fallen, Quest::BattleEnd::Won}) {
        SCOPED_TRACE(static_cast<int>(way));
        comeBack("true");
        EXPECT_TRUE(tapText(phone, rzresource::areamap::EXTRA_QUEST_POPUP_CHARENGE));
        EXPECT_TRUE(phone.runUntil([] { return RZScene<Quest::QuestScene>::current(); }, 10));
        EXPECT_THAT(startRequest(),
                    testing::HasSubstr("\"prev_user_quest_id\":" + std::to_string(lastQuest)));
        // The next start has his battle.
        EXPECT_TRUE(phone.runUntil([] { return !KeptQuestResult::exists(); }, 60));
        // However that ends, he is told of the area next, also if the game has started anew since.
        const Quest::Battle& battle = *RZScene<Quest::QuestScene>::current()->run().battle;
        QuestResultParameter& result = QuestResultParameter::getInstance();
        // Drops what is held in memory, as a new start would, so that what is read afterwards
        // comes from what was saved.
        AccountCache::emptyAll();
        // A won ambush writes its own result into the shared parameter and clears it again. The
        // earlier result of area 1 has to outlast that; a defeat writes nothing.
        if (way == Quest::BattleEnd::Won) {
            result.setParameter(FinishedQuest(battle, false));
            result.clearQuestResultParameter();
        }
        const Quest::QuestEnd end{.quest = battle.quest, .way = way};
        // The area of the ambush, 7000, decides which kind of quest chooses the next scene.
        show(Quest::kindOf(end.quest.areaId).createNext(end));
        EXPECT_TRUE(comesToSea());
        // Brings the earlier result back: the quest is then the one in area 1 and no longer the
        // ambush in area 7000. It stays kept as well, because he hasn't been told of the area yet.
        result.comeToSea();
        EXPECT_EQ(result.quest().areaId, 1);
        EXPECT_TRUE(result.result().isAreaInitialClear);
        EXPECT_TRUE(KeptQuestResult::exists());
    }
}

// It is explained the first time.
TEST_F(AreaMapTest, aLentCrewGoesIntoBattle) {
    addRows<masterdb::MstCharacter>("serverId, groupId, name, subName, maxLevel, attributeId",
                                    "(1, 1, 'Ann', '', 9, 2), (2, 2, 'Ben', '', 9, 2), "
                                    "(3, 3, 'Cid', '', 9, 2), (4, 4, 'Dan', '', 9, 2), "
                                    "(5, 5, 'Eve', '', 9, 2), (6, 6, 'Fay', '', 9, 2)");
    // Deck 5 is lent for quest 1, and the six rows below fill its positions through trialDeckId 5.
    // The sixth is Fay, whose details are opened further down.
    addRows<masterdb8::MstTrialDeck>("serverId, questId, position, shipId", "(5, 1, 1, 2)");
    addRows<masterdb8::MstTrialCharacter>(
        "trialDeckId, position, characterId",
        "(5, 1, 1), (5, 2, 2), (5, 3, 3), (5, 4, 4), (5, 5, 5), (5, 6, 6)");
    enter(1);
    tap(160, 105);
    look("map-lent-crew");
    tap(rzresource::common::OK_STR, 2);
    look("map-lent-crew-shown");
    // Who comes along is lent as well, and tells about himself.
    phone.touchBegan(0, 285, 185);
    // A long press opens the details, so the finger has to stay down for a while before it is
    // lifted.
    phone.run(1);
    phone.touchEnded(0, 285, 185);
    phone.run(1.5);
    EXPECT_TRUE(isShown("Fay"));
    tap(rzresource::common::OK_STR);
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([] { return RZScene<CrewSelectionScene>::current(); }, 10));
    phone.run(1.5);
    phone.tap(160, 68);
    // The scene is there before its battle is ready for input, so the state of the battle is
    // waited for and not just the scene.
    EXPECT_TRUE(phone.runUntil(
        [] {
            auto* battle = RZScene<Quest::QuestScene>::current();
            return battle && battle->run().logic->state() == Quest::DirectorState::PlayerTurn;
        },
        60));
    look("map-lent-crew-battle");
    // He fights with the lent crew, so the request must not name a deck of his own.
    EXPECT_THAT(startRequest(), testing::Not(testing::HasSubstr("deck_position")));
}

TEST_F(AreaMapTest, tellsWhatAwaitsThePlayer) {
    addRows<masterdb::MstCharacter>("serverId, name, maxLevel, attributeId",
                                    "(1, 'Ann', 9, 2), (2, 'Ben', 9, 3)");
    // Quest 1 lists two characters and a drop. Quest 2 has an item where the characters would be
    // and no drops at all, and its window has to open just the same.
    addRows<masterdb3::MstQuestInformation>(
        "questId, questInformationBosses, questInformationDrops, questInformationGimmickText",
        "(1, '[{\"content_id\":1,\"display_type\":0},{\"content_id\":2,\"display_type\":0}]', "
        "'[{\"content_id\":2,\"display_type\":3}]', 'Beware of the fog'), "
        "(2, '[{\"content_type\":\"Item::CoopMedal\",\"content_id\":1}]', '', 'Only a chest')");
    enter(2);
    tap(294, 160);
    look("map-information");
    EXPECT_TRUE(comesToShow("Beware of the fog"));
    goBack();
    EXPECT_FALSE(isShown("Beware of the fog"));
    // Going back closes the window alone; the map beneath it stays.
    EXPECT_TRUE(RZScene<AreaMapScene>::current());
    // The button tells of the quest in the middle, so the second one is moved there first.
    tap(211, 105);
    tap(294, 160);
    look("map-information-chest");
    EXPECT_TRUE(comesToShow("Only a chest"));
}

}  // namespace
