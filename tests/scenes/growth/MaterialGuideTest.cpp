/*
 * Checks how JSON lists of places, quests and events turn into guides, and which state, target and
 * picture a guide shows. The fixture fills the quest and area tables; the tests on events and
 * jewels add their own rows before they parse anything. guideOf turns a fragment of JSON into one
 * guide, so the tables of cases name only the keys that matter.
 */
#include "db/master/MstQuest.h"
#include "db/master/MstQuestOpen.h"
#include "db/models/master/event/MstEventGroupModel.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/event/MstEventQuestRelationModel.h"
#include "db/models/master/event/MstEventScheduleModel.h"
#include "db/models/master/home/MstUnlockLevelModel.h"
#include "db/models/master/shop/MstJewelEventModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "db/models/user/UserJewelEventModel.h"
#include "db/user/UserQuest.h"
#include "scenes/growth/MaterialGuideData.h"
#include "tests/kit/MasterTest.h"

namespace {

class MaterialGuideTest : public MasterTest {
protected:
    // Area 5000 has the quests 10 (clear), 11 (never tried) and 12, which waits for another one.
    MaterialGuideTest() {
        // The third column returns in the expected pictures: colour 3 of quest 10 gives
        // areamap_info_box_003.png. Quest 14 is switched off by enable 0, and quest 13 lies in
        // area 1, where another picture is expected.
        addRows<masterdb3::MstQuest>(
            "areaId, questId, iconColorId, stamina, clientVersionLimit, enable",
            "(5000, 10, 3, 20, '', 1), (5000, 11, 4, 30, '', 1), (5000, 12, 5, 40, '', 1),"
            "(5000, 14, 3, 20, '', 0), (1, 13, 6, 50, '', 1)");
        // No row says that quest 99 of area 1 was cleared, so quest 12 stays locked.
        addRows<masterdb3::MstQuestOpen>("areaId, questId, requiredAreaId, requiredQuestId",
                                         "(5000, 12, 1, 99)");
        addRows<korveldb::UserQuest>("areaId, questId, clearCount", "(5000, 10, 1)");
        addRows<MstAreaModel>("areaId", "(1), (5000)");
    }

    // Wraps the fragment into a list of one object, so "quest_id":10 is parsed as
    // [{"quest_id":10}]. If no guide comes out, at(0) throws and the test fails there.
    static MaterialGuideData guideOf(const std::string& quest) {
        return MaterialGuideData::createGuideDatas("", "[{" + quest + "}]").at(0);
    }
};

TEST_F(MaterialGuideTest, leadsToPlaces) {
    // Nine entries give five guides. The two quests of the second list come first, then three
    // places of the first; the bare numbers, the 1 in place of true and the id 0 give none.
    const auto guides = MaterialGuideData::createGuideDatas(
        R"([{"map_game":true},{"prize_exchange":true,"zurovez_eraro":true},{"map_game":1},
            {"friendship_gacha_id":0},{"friendship_gacha_id":3,"display_name":"Friends"}, 5])",
        R"([{"quest_id":10}, 5, {"display_name":"Bay","quest_id":11}])");
    std::vector<int> types;
    for (const MaterialGuideData& guide : guides) {
        types.push_back(guide.transitionType);
    }
    EXPECT_EQ(types, (std::vector<int>{8, 8, 3, 1, 2}));
    EXPECT_EQ(guides[1].questGuideData->displayName, "Bay");
    EXPECT_EQ(guides[4].friendGashaGuideData->displayName, "Friends");
    EXPECT_TRUE(MaterialGuideData::createGuideDatas("", "{").empty());
}

TEST_F(MaterialGuideTest, showsQuests) {
    // In [12,-1,11] quest 12 is locked and -1 names nothing, so 11 becomes the target. The text
    // "10" is not taken as an id: the target is -1, yet the state is open. Quest 77 has no row and
    // 14 a disabled one; both are UNKNOWN, but 14 keeps its stamina and picture. Quest 13 shows
    // stamina 0 although its row says 50.
    const struct {
        const char* json;
        CHALLENGE_STATE state;
        int id, stamina;
        bool isCleared, isUntried;
        const char* picture;
    } cases[] = {
        {R"("quest_id":10)", CHALLENGE_STATE_OPEN, 10, 20, true, false, "areamap_info_box_003.png"},
        {R"("quest_id":[12,-1,11])", CHALLENGE_STATE_OPEN, 11, 30, false, true,
         "areamap_info_box_004.png"},
        {R"("quest_id":12)", CHALLENGE_STATE_LOCKED, 12, 40, false, true,
         "areamap_info_box_005.png"},
        {R"("quest_id":"10")", CHALLENGE_STATE_OPEN, -1, 0, false, true, ""},
        {R"("quest_id":77)", CHALLENGE_STATE_UNKNOWN, 77, 0, false, true, ""},
        {R"("quest_id":14)", CHALLENGE_STATE_UNKNOWN, 14, 20, false, true,
         "areamap_info_box_003.png"},
        {R"("area_id":1,"quest_id":13)", CHALLENGE_STATE_OPEN, 13, 0, false, true,
         "UI_CharacterCommon_areamap_info_worldmap.png"},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.json);
        const QuestGuideData quest = *guideOf(row.json).questGuideData;
        EXPECT_EQ(quest.challengeState, row.state);
        EXPECT_EQ(quest.targetId, row.id);
        EXPECT_EQ(quest.stamina, row.stamina);
        EXPECT_EQ(quest.cleared, row.isCleared);
        EXPECT_EQ(quest.untried, row.isUntried);
        EXPECT_EQ(quest.tipImageFileName, row.picture);
        EXPECT_EQ(quest.isChallengeableForButtonSelected(), row.state == CHALLENGE_STATE_OPEN);
    }
}

TEST_F(MaterialGuideTest, showsEvents) {
    addRows<MstEventModel>("eventId, eventGroupId, category, clearLimit",
                           "(1, 7, 'Clash', 0), (2, 7, 'Clash', 0), (3, 0, 'Clash', 1),"
                           "(4, 0, 'Challenge', 0), (5, 0, 'Clash', 0), (6, 0, 'Clash', 0),"
                           "(8, 0, 'Clash', 0), (9, 0, 'Clash', 0)");
    addRows<MstEventGroupModel>("eventGroupId, iconColorId", "(7, 2)");
    // Today is the 15th, a Wednesday.
    addRows<MstEventScheduleModel>(
        "eventId, startDate, finishDate, dayOfWeek, eventGroup, enable",
        "(1, 20231101, 20231130, -1, -1, 1), (2, 20231101, 20231114, -1, -1, 1),"
        "(3, 20231101, 20231130, 3, -1, 1), (4, 20231101, 20231130, -1, -1, 1),"
        "(5, 20231101, 20231130, 4, -1, 1), (6, 20231101, 20231130, -1, -1, 1),"
        "(8, 20231101, 20231130, -1, 5, 1), (9, 20231101, 20231130, -1, -1, 0)");
    // Event 1 has an untried and a cleared quest, so it does not count as untried, and it shows
    // the picture of quest 10 though 11 comes first. The events 4, 5, 8 and 9 have no quests here
    // and show no picture.
    addRows<MstEventQuestRelationModel>("eventId, areaId, questId, enable",
                                        "(1, 5000, 11, 1), (1, 5000, 10, 1), (2, 5000, 10, 1),"
                                        "(3, 5000, 10, 1), (6, 5000, 12, 1), (6, 5000, 11, 1)");
    // Category 3 asks for level 999 and loses its unlock record, which leaves event 4 locked.
    addRows<MstUnlockLevelModel>("serverId, category, level", "(1, 3, 999)");
    TutorialContentLockUtility::removeUnlockedRecordContentCategory(
        MstUnlockLevelModel::UNLOCK_CATEGORY(3));
    // On the 15th event 2 is a day over, 5 runs on weekday 4 only, and 3, which runs on weekday 3,
    // has used its one clear through quest 10. For [2,6] the closed event 2 is passed over and the
    // target is a quest of event 6. The folder id 7 goes before the event id beside it, and the
    // folder is open although event 2 is over.
    const struct {
        const char* json;
        CHALLENGE_STATE state;
        QuestGuideData::KIND kind;
        int id;
        const char* picture;
    } cases[] = {
        {R"("event_id":1)", CHALLENGE_STATE_OPEN, QuestGuideData::KIND_EVENT, 1,
         "areamap_info_box_003.png"},
        {R"("event_id":2)", CHALLENGE_STATE_CLOSED, QuestGuideData::KIND_EVENT, 2,
         "areamap_info_box_003.png"},
        {R"("event_id":3)", CHALLENGE_STATE_CLEAR_LIMIT, QuestGuideData::KIND_EVENT, 3,
         "areamap_info_box_003.png"},
        {R"("event_id":4)", CHALLENGE_STATE_LOCKED, QuestGuideData::KIND_EVENT, 4, ""},
        {R"("event_id":5)", CHALLENGE_STATE_CLOSED, QuestGuideData::KIND_EVENT, 5, ""},
        // The only quest of it that is open.
        {R"("event_id":[2,6])", CHALLENGE_STATE_OPEN, QuestGuideData::KIND_QUEST, 11,
         "areamap_info_box_004.png"},
        // For other players, and switched off.
        {R"("event_id":8)", CHALLENGE_STATE_CLOSED, QuestGuideData::KIND_EVENT, 8, ""},
        {R"("event_id":9)", CHALLENGE_STATE_CLOSED, QuestGuideData::KIND_EVENT, 9, ""},
        {R"("event_id":99)", CHALLENGE_STATE_UNKNOWN, QuestGuideData::KIND_EVENT, 99, ""},
        {R"("event_folder_id":7,"event_id":2)", CHALLENGE_STATE_OPEN,
         QuestGuideData::KIND_EVENT_GROUP, 7, "eventfolder_info_box_002.png"},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.json);
        const QuestGuideData event = *guideOf(row.json).questGuideData;
        EXPECT_EQ(event.challengeState, row.state);
        EXPECT_EQ(event.kind, row.kind);
        EXPECT_EQ(event.targetId, row.id);
        EXPECT_EQ(event.tipImageFileName, row.picture);
        EXPECT_EQ(event.isChallengeableForButtonSelected(), row.state == CHALLENGE_STATE_OPEN);
    }
    EXPECT_FALSE(guideOf(R"("event_id":1)").questGuideData->untried);
    EXPECT_TRUE(guideOf(R"("event_id":2)").questGuideData->cleared);
}

TEST_F(MaterialGuideTest, countsReleasesWithJewels) {
    // Only group 4 gets a schedule, so event 71 of group 5 is closed.
    addRows<MstJewelEventScheduleModel>("uniqueId, groupId, interval, startAt, endAt",
                                        "(3, 4, 0, " + period(-9, 9) + ")");
    addRows<MstJewelEventModel>("uniqueId, eventId, groupId, releaseLimit, releaseSecond",
                                "(1, 70, 4, 2, 600), (2, 71, 5, 2, 600)");
    EXPECT_EQ(guideOf(R"("event_id":71)").questGuideData->challengeState, CHALLENGE_STATE_CLOSED);
    // Two releases are allowed, and one lasts 600 seconds. The second is still running after 599
    // seconds, so the event is open, and at 600 nothing is left. A start that lies up to 300
    // seconds in the future still counts as running; at 301 it does not.
    const struct {
        int releases, startedAgo;
        CHALLENGE_STATE state;
    } cases[] = {
        {0, 0, CHALLENGE_STATE_OPEN},  // no record
        {1, 9999, CHALLENGE_STATE_OPEN},
        {2, 599, CHALLENGE_STATE_OPEN},
        {2, 600, CHALLENGE_STATE_RELEASES_USED},
        {2, -300, CHALLENGE_STATE_OPEN},
        {2, -301, CHALLENGE_STATE_RELEASES_USED},
    };
    for (const auto& [releases, startedAgo, state] : cases) {
        // Removes the record of the case before, so that zero releases really means no row.
        litesql::deleteFrom<UserJewelEventModel>();
        if (releases) {
            addRows<UserJewelEventModel>(
                "uniqueId, jewelEventId, jewelEventScheduleId, releaseCount, startAt",
                "(1, 1, 3, " + std::to_string(releases) + ", " + std::to_string(kNow - startedAgo) +
                    ")");
        }
        EXPECT_EQ(guideOf(R"("event_id":70)").questGuideData->challengeState, state)
            << releases << " " << startedAgo;
    }
}

}  // namespace
