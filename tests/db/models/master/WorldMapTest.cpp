/*
 * Checks the lookups behind the world map: areas and their points, the scenes shown along the way,
 * objects on the map, the logbook, campaigns and what a level unlocks. Most tests join fixed
 * master rows with the progress of a player, which they add as UserQuest rows or by calling
 * UserScenarioModel::readScenario. Reading a scene changes what later lookups return, so the order
 * of reads and expectations is part of each test. Times are given relative to kNow, except where
 * the model asks the clock itself.
 */
#include "db/master/MstArea.h"
#include "db/master/MstAreaMapScenario.h"
#include "db/master/MstMapType.h"
#include "db/master/MstQuest.h"
#include "db/master/MstScenario.h"
#include "db/master/MstVoyageQuestMissionLevel.h"
#include "db/master/MstWorldMapObject.h"
#include "db/master/MstWorldMapPath.h"
#include "db/models/master/home/MstSnsCampaignPostPositionModel.h"
#include "db/models/master/home/MstUnlockSpeechModel.h"
#include "db/models/master/world/MstAreaMapScenarioModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/master/world/MstMapTypeModel.h"
#include "db/models/master/world/MstScenarioLogbookModel.h"
#include "db/models/master/world/MstWorldMapPathScenarioModel.h"
#include "db/models/master/world/MstWorldMapPositionModel.h"
#include "db/models/master/world/MstWorldMapScenarioModel.h"
#include "db/models/user/UserScenarioModel.h"
#include "db/user/UserQuest.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/MasterTest.h"

namespace {

using korveldb::UserQuest;

// Puts four named scenes into the database before each test, so results can be compared by name.
// Other scene ids used below, such as 77 and 99, stand for scenes that don't exist.
class WorldMapTest : public MasterTest {
protected:
    WorldMapTest() {
        addRows<masterdb9::MstScenario>("scenarioId, scenarioName",
                                        "(1, 'one'), (2, 'two'), (3, 'three'), (4, 'four')");
    }

    // Keeps the order of the scenes, since the tests compare the order as well.
    static std::vector<std::string> names(const std::vector<MstScenarioModel>& scenes) {
        std::vector<std::string> names;
        for (const MstScenarioModel& scene : scenes) {
            names.push_back(scene.scenarioName);
        }
        return names;
    }
};
using Names = std::vector<std::string>;
using PlaceIds = std::vector<int>;

TEST_F(WorldMapTest, listsTheOpenAreasOfAMap) {
    // Carries the closing bracket of a row, so the text after it begins with the comma before the
    // next row.
    const std::string always = ", " + kAlways + ")";
    // Of map 3 only areas 1 and 2 may be found: 3 is disabled, 4 is a voyage, 5 lies on map 4 and
    // 6 opens one after kNow.
    addRows<MstAreaModel>("areaId, mapTypeId, areaType, sortNo, enable, startAt, endAt",
                          "(1, 3, 'Area::Story', 2, 1" + always + ",(2, 3, 'Area::Story', 1, 1" +
                              always + ",(3, 3, 'Area::Story', 3, 0" + always +
                              ",(4, 3, 'Area::Voyage', 4, 1" + always +
                              ",(5, 4, 'Area::Story', 0, 1" + always +
                              ",(6, 3, 'Area::Story', 5, 1," + period(1, 2) + ")");
    const auto areas = MstAreaModel::getAreaModels(3, WorldMap::STORY, kNow);
    // Stops the test here if the size is wrong, because the next line reads an element.
    ASSERT_EQ(areas.size(), 2);
    EXPECT_EQ(areas[0].areaId, 2);
    // The order by sortNo runs across the maps: 0, 1, 2 gives 5, 2, 1, although map 3 is named
    // first.
    EXPECT_EQ(MstAreaModel::getAreaIds({3, 4}, WorldMap::STORY, kNow), (PlaceIds{5, 2, 1}));
    // No maps means no areas, not the areas of every map.
    EXPECT_EQ(MstAreaModel::getAreaIds({}, WorldMap::STORY, kNow), PlaceIds());
    EXPECT_TRUE(MstAreaModel::isEnableArea(6, kNow + 1));
    EXPECT_FALSE(MstAreaModel::isEnableArea(6, kNow));
    EXPECT_FALSE(MstAreaModel::isEnableArea(3, kNow));
    EXPECT_FALSE(MstAreaModel::isEnableArea(99, kNow));
}

TEST_F(WorldMapTest, tellsAreasApartByTheirIds) {
    // Takes the first and last id of each range: story 0 to 999, tutorial 1000 to 1999, voyage
    // 2000 to 4999, colosseum 6000 to 6002. Ids such as -1, 5000 and 6003 belong to none of these.
    const struct {
        int64_t id;
        bool isStory, isTutorial, isVoyage, isColosseum;
    } cases[] = {
        {-1, false, false, false, false},   {0, true, false, false, false},
        {999, true, false, false, false},   {1000, false, true, false, false},
        {1999, false, true, false, false},  {2000, false, false, true, false},
        {4999, false, false, true, false},  {5000, false, false, false, false},
        {5999, false, false, false, false}, {6000, false, false, false, true},
        {6002, false, false, false, true},  {6003, false, false, false, false},
    };
    for (const auto& area : cases) {
        // Adds the id to the message of a failed check, which would otherwise not tell the rows
        // apart.
        SCOPED_TRACE(area.id);
        EXPECT_EQ(MstAreaModel::isStoryArea(area.id), area.isStory);
        EXPECT_EQ(MstAreaModel::isVoyageArea(area.id), area.isVoyage);
        EXPECT_EQ(MstAreaModel::isColosseumArea(area.id), area.isColosseum);
        EXPECT_EQ(MstAreaModel::isTutorialArea(area.id), area.isTutorial);
    }
    EXPECT_FALSE(MstAreaModel::isSpecialTrainingQuest(9500));
    EXPECT_TRUE(MstAreaModel::isSpecialTrainingQuest(9599));
}

TEST_F(WorldMapTest, readsWhatAnAreaTellsOfItsQuests) {
    MstAreaModel area;
    // An area without JSON gives -1.
    EXPECT_EQ(area.getDifficultInfo().difficultMin, -1);
    area.difficultJson = R"({"difficult_min": 2, "challenge_difficult": "x"})";
    EXPECT_EQ(area.getDifficultInfo().difficultMin, 2);
    // A value of the wrong type counts as not given, and the valid value beside it is still read.
    EXPECT_EQ(area.getDifficultInfo().challengeDifficult, -1);
    area.recommendCharacterIdsJson = R"([3, "x", 5])";
    // The text in the list is skipped without losing the numbers around it.
    EXPECT_EQ(area.getRecommendCharacterIds(), (std::vector<int64_t>{3, 5}));
}

TEST_F(WorldMapTest, addsUpVoyagePoints) {
    // Quest 3 is disabled, so its mission level must not count towards the maximum.
    addRows<masterdb3::MstQuest>("areaId, questId, enable",
                                 "(2001, 1, 1), (2001, 2, 1), (2001, 3, 0), (2002, 4, 1)");
    addRows<masterdb9::MstVoyageQuestMissionLevel>(
        "questId, level", "(1, 1), (1, 2), (1, 3), (2, 1), (3, 1), (4, 1)");
    // Quest 4 has one mission level but claims 9 cleared, to show that the points are capped.
    addRows<UserQuest>("areaId, questId, clearedVoyageQuestMissionLevel",
                       "(2001, 1, 2), (2001, 2, 0), (2002, 4, 9)");
    // Quest 1 has three levels and quest 2 has one, which makes 4; of these the player has cleared
    // 2 + 0.
    EXPECT_EQ(MstAreaModel::calculateAreaMaxTotalVoyagePoint(2001), 4);
    EXPECT_EQ(MstAreaModel::calculateAreaCurrentTotalVoyagePoint(2001), 2);
    // Area 2003 has no quests and adds nothing. The maximum is 4 + 1 = 5, and the current points
    // are 2 + 1 = 3, with the 9 of quest 4 cut to its single level.
    const auto all = MstAreaModel::calculateTotalVoyagePoint({2001, 2002, 2003});
    EXPECT_EQ(all.max, 5);
    EXPECT_EQ(all.current, 3);
}

// Nobody can reach the points of islands that aren't open.
TEST_F(WorldMapTest, countsVoyagesThatAreOpen) {
    // getVoyageAreaIds takes no time, so the rows have to be laid around the real clock and not
    // around kNow.
    const int64_t now = Clock::wallSeconds();
    // The offsets are in hours, so that the few moments the test runs can't carry it past a start
    // or an end.
    const auto around = [now](int from, int to) {
        return formatText("%lld, %lld", now + from * 3600, now + to * 3600);
    };
    addRows<masterdb9::MstMapType>(
        "mapTypeId, name, enable, startAt, endAt",
        "(501, 'far', 1, " + around(-1, 1) + "), (502, 'late', 1, " + around(1, 2) + ")");
    // Only 2001 passes: 2002 is disabled, 2003 isn't open yet, and 2004 is open itself but lies on
    // map 502, which isn't.
    addRows<masterdb9::MstArea>("areaId, areaType, mapTypeId, enable, startAt, endAt",
                                "(2001, 'Area::Voyage', 501, 1, " + around(-1, 1) +
                                    "), (2002, 'Area::Voyage', 501, 0, " + around(-1, 1) +
                                    "), (2003, 'Area::Voyage', 501, 1, " + around(1, 2) +
                                    "), (2004, 'Area::Voyage', 502, 1, " + around(-1, 1) + ")");
    EXPECT_EQ(MstAreaModel::getVoyageAreaIds(), PlaceIds{2001});
}

TEST_F(WorldMapTest, listsWorldMaps) {
    // Map 500 ends exactly at kNow and still counts, 502 hasn't started, and 2 is disabled.
    addRows<masterdb9::MstMapType>("mapTypeId, name, enable, startAt, endAt",
                                   "(500, 'east', 1, " + period(-1, 0) + "), (501, 'far', 1, " +
                                       kAlways + "), (502, 'late', 1, " + period(1, 2) +
                                       "), (2, 'off', 0, " + kAlways + ")");
    EXPECT_EQ(MstMapTypeModel::getAllMapTypeIds(WorldMap::STORY, kNow), PlaceIds{500});
    EXPECT_EQ(MstMapTypeModel::getAllMapTypeIds(WorldMap::VOYAGE, kNow), PlaceIds{501});
    EXPECT_EQ(MstMapTypeModel::getAllMapTypeIds(WorldMap::TUTORIAL, kNow), PlaceIds());
    EXPECT_EQ(MstMapTypeModel::getMapTypeName(500), "east");
    // A disabled map has no name for the lookup, although its row has one.
    EXPECT_EQ(MstMapTypeModel::getMapTypeName(2), "");
}

TEST_F(WorldMapTest, findsTheScenesOfAMomentInAnArea) {
    // At timing 20 area 7 has scenes 2 and 1 and the scene 99 that doesn't exist; at timing 10 it
    // has scene 3. Scene 4 belongs to the area with the negative id -5.
    addRows<MstAreaMapScenarioModel>("areaId, timing, questId, seqNo, scenarioId",
                                     "(7, 20, 70, 2, 2), (7, 20, 71, 1, 1), (7, 20, 70, 3, 99),"
                                     "(7, 10, 0, 1, 3), (-5, 10, 0, 1, 4)");
    // Quest 0 asks for the scenes of every quest in the area.
    const auto find = [](int questId, bool isInTutorial = false) {
        Names names;
        for (const auto& scene : MstAreaMapScenarioModel::searchAreaMapScenario(
                 SCENARIO_TIMING_START_QUEST, 7, questId, isInTutorial)) {
            names.push_back(scene.scenarioName);
        }
        return names;
    };
    // The order follows seqNo and not the rows, and the entry for scene 99 is dropped.
    EXPECT_EQ(find(0), (Names{"one", "two"}));
    EXPECT_EQ(find(70), Names{"two"});
    // Scene 3 of area 7 hasn't been read yet. Area 8 has no such scene, so it counts as finished.
    EXPECT_FALSE(MstAreaMapScenarioModel::isAreaFinishedEnterScenario(7));
    EXPECT_TRUE(MstAreaMapScenarioModel::isAreaFinishedEnterScenario(8));
    UserScenarioModel::readScenario(1);
    UserScenarioModel::readScenario(3);
    // Scenes already read are left out, but in the tutorial they are shown again.
    EXPECT_EQ(find(0), Names{"two"});
    EXPECT_EQ(find(0, true), (Names{"one", "two"}));
    EXPECT_TRUE(MstAreaMapScenarioModel::isAreaFinishedEnterScenario(7));
    EXPECT_EQ(MstAreaMapScenarioModel::getAreaIdByScenarioId(2), 7);
    // Scene 4 is only used by area -5, and the answer is 0, the same as for scene 5, which no area
    // uses.
    EXPECT_EQ(MstAreaMapScenarioModel::getAreaIdByScenarioId(4), 0);
    EXPECT_EQ(MstAreaMapScenarioModel::getAreaIdByScenarioId(5), 0);
}

TEST_F(WorldMapTest, findsTheScenesOfSeaRoutes) {
    // Map 1 has two points on the way from 1 to 2 and one on the way from 0 to 2. The way from 1
    // to 3 lies on map 2.
    addRows<masterdb9::MstWorldMapPath>("mapTypeId, prevAreaId, nextAreaId, seqNo",
                                        "(1, 1, 2, 1), (1, 1, 2, 2), (1, 0, 2, 1), (2, 1, 3, 1)");
    addRows<MstWorldMapPathScenarioModel>(
        "prevAreaId, nextAreaId, pathSeqNo, scenarioSeqNo, scenarioId",
        "(1, 2, 1, 2, 2), (1, 2, 1, 1, 1), (1, 2, 2, 1, 3), (0, 2, 1, 3, 4), (1, 3, 1, 1, 1)");
    // Scene 3 is the only one at the second point from 1 to 2, so reading it leaves that point
    // empty.
    UserScenarioModel::readScenario(3);
    using Model = MstWorldMapPathScenarioModel;
    const auto buoys = Model::getBuoyScenario(1);
    ASSERT_EQ(buoys.size(), 2) << "a point without unread scenes has no buoy";
    EXPECT_EQ(buoys[0].prevAreaId, 0);
    // The scenes of a point are sorted by scenarioSeqNo; the rows were added the other way round.
    EXPECT_EQ(names(buoys[1].scenarios), (Names{"one", "two"}));
    EXPECT_TRUE(Model::getBuoyScenario(9).empty());

    ASSERT_EQ(Model::getBuoyScenarioBetween(1, 2).size(), 1);
    EXPECT_EQ(Model::getBuoyScenarioBetween(1, 2)[0].pathSeqNo, 1);
    ASSERT_EQ(Model::getBuoyScenarioTo(2).size(), 1);
    // All points leading to area 2 are joined into one entry. Its scenes are sorted together by
    // scenarioSeqNo, 1, 2, 3, so 'four' from the way 0 to 2 comes last.
    EXPECT_EQ(names(Model::getBuoyScenarioTo(2)[0].scenarios), (Names{"one", "two", "four"}));
    EXPECT_EQ(names(Model::getBuoyScenarioAt(1, 2, 1)), (Names{"one", "two"}));
    EXPECT_TRUE(Model::getBuoyScenarioAt(1, 2, 2).empty());
}

TEST_F(WorldMapTest, findsTheScenesOfAChangeOfMaps) {
    addRows<MstWorldMapScenarioModel>("prevMapTypeId, nextMapTypeId, seqNo, scenarioId",
                                      "(1, 2, 2, 1), (1, 2, 1, 2), (3, 2, 3, 3)");
    // Only the change from 1 to 2 counts here, sorted by seqNo.
    EXPECT_EQ(names(MstWorldMapScenarioModel::getShiftMapScenario(1, 2)), (Names{"two", "one"}));
    UserScenarioModel::readScenario(2);
    // Takes changes to map 2 from whatever map, which brings in 'three', and leaves out the scene
    // read just above.
    EXPECT_EQ(names(MstWorldMapScenarioModel::getNextMapScenario(2)), (Names{"one", "three"}));
    EXPECT_TRUE(MstWorldMapScenarioModel::getNextMapScenario(1).empty());
}

TEST_F(WorldMapTest, showsObjectsBetweenTwoClears) {
    // Object 2 is disabled, and object 9, used by a position below, doesn't exist.
    addRows<masterdb9::MstWorldMapObject>("worldMapObjectId, filename, enable",
                                          "(1, 'whale.png', 1), (2, 'wreck.ssd', 0)");
    // An object shows from the clear of its start quest until the clear of its finish quest, and
    // -1 sets no bound. Quest 10 is cleared and 11 isn't: position 5 is always shown, 4 has
    // started and not finished, 3 hasn't started, and 1 is already over.
    addRows<MstWorldMapPositionModel>(
        "uniqueId, worldMapObjectId, mapTypeId, coordX, displayStartAreaId, displayStartQuestId,"
        "displayFinishAreaId, displayFinishQuestId",
        "(5, 1, 3, 50, -1, -1, -1, -1), (4, 1, 3, 40, 1, 10, 1, 11), (3, 1, 3, 30, 1, 11, -1, -1),"
        "(2, 2, 3, 20, -1, -1, -1, -1), (1, 1, 3, 10, -1, -1, 1, 10), (6, 9, 3, 60, -1, 0, -1, 0)");
    addRows<UserQuest>("areaId, questId, clearCount", "(1, 10, 1), (1, 11, 0)");
    // Map 503 finds the rows of mapTypeId 3, as 503 - 500 = 3; the plain 3 below finds them too.
    const auto objects = MstWorldMapPositionModel::getWorldMapObjects(503);
    ASSERT_EQ(objects.size(), 2);
    // The rows were added with 5 first, but position 4 comes first in the result.
    EXPECT_EQ(objects[0].id, 4);
    EXPECT_EQ(objects[1].x, 50);
    EXPECT_EQ(objects[1].getFileExtension(), ".png");
    EXPECT_EQ(MstWorldMapPositionModel::getWorldMapObjects(3).size(), 2);
    EXPECT_TRUE(MstWorldMapPositionModel::getWorldMapObjects(499).empty());
}

TEST_F(WorldMapTest, opensTheLogbookLevelByLevel) {
    // Entry 15 refers to scene 77, which doesn't exist, so a message about it is expected. The
    // object has to live as long as the lookups that cause it.
    const ExpectedErrors errors("has no scene");
    // A parent of -1 is the top level, and a scene of -1 marks a folder. Folder 11 holds folder
    // 13, which holds 11 again through the last row, so a walk through the children must not
    // follow this loop forever.
    addRows<MstScenarioLogbookModel>(
        "scenarioLogbookId, parentId, priority, scenarioId, text",
        "(10, -1, 3, 1, 'leaf'), (11, -1, 1, -1, 'folder'), (12, -1, 2, 2, 'other'),"
        "(13, 11, 1, -1, 'inner'), (14, 13, 1, 3, 'deep'), (15, 13, 2, 77, 'lost'),"
        "(11, 13, 3, -1, 'back')");
    using Model = MstScenarioLogbookModel;
    UserScenarioModel::readScenario(1);
    // Sorted by priority the top level is folder 11, 12, 10. The folder is hidden, as scene 3 deep
    // inside is unread, while the unread entry 12 is listed but closed.
    auto items = Model::getScenarioLogbookItem(-1, false);
    ASSERT_EQ(items.size(), 2) << "a folder without read scenes is hidden";
    EXPECT_EQ(items[0].text, "other");
    EXPECT_FALSE(items[0].isOpen);
    EXPECT_EQ(items[1].scenarioName, "one");
    EXPECT_TRUE(items[1].isOpen);
    // With true the folder is listed too, although nothing in it has been read.
    EXPECT_EQ(Model::getScenarioLogbookItem(-1, true).size(), 3);

    UserScenarioModel::readScenario(3);
    // Scene 3 lies two levels down, in 11, 13, 14, and reading it is enough to show the folder at
    // the top.
    EXPECT_EQ(Model::getScenarioLogbookItem(-1, false).size(), 3);
    EXPECT_TRUE(Model::hasOpenChildScenario(11));
    // Folder 13 has three entries: 14 and the folder 11 are returned, 15 isn't.
    items = Model::getScenarioLogbookItem(13, false);
    EXPECT_EQ(items.size(), 2) << "an entry without its scene is left out";
    // The ids are collected through all levels, each one once despite the loop. Scene 77 is in the
    // list even though its entry isn't shown.
    EXPECT_EQ(Model::getChildScenarioIdList(11), (PlaceIds{3, 77}));
    // An entry that isn't a folder gives its own scene.
    EXPECT_EQ(Model::getChildScenarioIdList(10), PlaceIds{1});
    EXPECT_EQ(Model::getChildScenarioIdList(99), PlaceIds());
    EXPECT_EQ(Model::getParentScenarioLogbookId(14), 13);
    // An unknown entry gives -1, the same as an entry at the top level.
    EXPECT_EQ(Model::getParentScenarioLogbookId(99), -1);
}

TEST_F(WorldMapTest, drawsWhoSeesACampaign) {
    // The name is joined with the 56789 passed to isActive, which makes the text "123456789".
    // 0x2189 is 8585, and its last two digits are the draw.
    addRows<MstAreaModel>("areaId, name", "(3, '1234')");
    addRows<MstSnsCampaignPostModel>("uniqueId, startAt, endAt",
                                     "(1, " + period(0, 0) + "), (2, " + period(1, 2) + ")");
    // The checksum of "123456789" is 0x2189, so the draw is 85.
    addRows<MstSnsCampaignPostPositionModel>(
        "uniqueId, snsCampaignPostId, targetCategory, areaId, sampleRate",
        "(10, 1, 1, 3, 85), (11, 1, 1, 3, 84), (12, 2, 1, 3, 99), (13, 1, 1, 3, 0),"
        "(14, 9, 1, 3, 99), (15, 1, 0, 3, 99)");
    const auto active = [](const std::vector<int64_t>& finished, float bonus) {
        PlaceIds ids;
        for (const auto& position : MstSnsCampaignPostPositionModel::getPositionsAtAreaMap(3)) {
            if (position.isActive(56789, finished, bonus, kNow)) {
                ids.push_back(position.uniqueId);
            }
        }
        return ids;
    };
    // A rate equal to the draw is enough, so 85 passes and 84 doesn't.
    EXPECT_EQ(active({}, 0), PlaceIds{10});
    // The bonus is added to the rate: 84 + 1 reaches 85.
    EXPECT_EQ(active({}, 1), (PlaceIds{11, 10}));
    EXPECT_EQ(active({10}, 0), PlaceIds());
    // A finished position is left out without a bonus, but takes part again once there is one.
    EXPECT_EQ(active({10}, 1), (PlaceIds{11, 10}));

    const auto bonus = MstSnsCampaignPostPositionModel::getBonusSampleRate;
    EXPECT_EQ(bonus({}), 0);
    addRows<UserQuest>("areaId, questId, clearCount", "(3, 1, 1)");
    // With a cleared quest in area 3 the bonus shrinks as the list grows: one id gives 40, six
    // give 10.
    EXPECT_EQ(bonus({1}), 40);
    EXPECT_EQ(bonus({1, 2, 3, 4, 5, 6}), 10);
    addRows<UserQuest>("areaId, questId, clearCount", "(8, 1, 1)");
    // An empty list gives 0 even after quests have been cleared.
    EXPECT_EQ(bonus({}), 0);
}

TEST_F(WorldMapTest, opensPartsOfTheGameByLevel) {
    using Level = MstUnlockLevelModel;
    // Category 8 is the one for voyages, as the lookup of id 70 below confirms. Co-op gets no row.
    addRows<Level>("serverId, level, category", "(70, 20, 8)");
    // The second speech is no valid JSON, and reading it must give an empty list.
    addRows<MstUnlockSpeechModel>("unlockLevelId, speechType, speechJson",
                                  R"((70, 1, '["a", "b"]'), (70, 2, 'x'))");
    EXPECT_FALSE(Level::isUnlockLevelOver(Level::UNLOCK_CATEGORY_VOYAGE, 19));
    // The level itself is enough: 20 opens what needs 20.
    EXPECT_TRUE(Level::isUnlockLevelOver(Level::UNLOCK_CATEGORY_VOYAGE, 20));
    // A category without a row isn't locked at all, and its id is -1.
    EXPECT_TRUE(Level::isUnlockLevelOver(Level::UNLOCK_CATEGORY_COOP, 1));
    EXPECT_EQ(Level::getServerIdFromCategory(Level::UNLOCK_CATEGORY_COOP), -1);
    EXPECT_EQ(Level::getUnlockCategoryFromId(70), Level::UNLOCK_CATEGORY_VOYAGE);
    EXPECT_EQ(Level::getUnlockCategoryFromId(71), Level::UNLOCK_CATEGORY_NONE);
    using Speech = MstUnlockSpeechModel;
    // The category leads to the unlock level 70, and that id together with the speech type finds
    // the row.
    EXPECT_EQ(Speech::getUnlockSpeech(Level::UNLOCK_CATEGORY_VOYAGE, Speech::MESSAGE_TYPE_UNLOCK),
              (Names{"a", "b"}));
    EXPECT_EQ(Speech::getUnlockSpeech(Level::UNLOCK_CATEGORY_VOYAGE, Speech::MESSAGE_TYPE_LOCKED),
              Names());
    EXPECT_EQ(Speech::getUnlockSpeech(Level::UNLOCK_CATEGORY_COOP, Speech::MESSAGE_TYPE_UNLOCK),
              Names());
}

}  // namespace
