/*
 * These tests store settings through the user model classes and read them back, either through the
 * same classes or straight from the two key-value stores, so they pin the key names and text forms
 * as well as the behaviour. The fixture also holds a player database, from whose old tables some
 * settings are carried over. Two helpers swap a store's folder for a plain file and take that file
 * away again, so that a test can tell a store that can't be read from an empty one. Steps within a
 * test build on what earlier steps left in the stores, so their order matters.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "db/models/user/AreaMapConditionModel.h"
#include "db/models/user/ListConditionModel.h"
#include "db/models/user/QuestRecoverModel.h"
#include "db/models/user/RankingDataModel.h"
#include "db/models/user/RecoverModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "db/models/user/UserConditionModel.h"
#include "db/models/user/UserConfigModel.h"
#include "db/models/user/UserMapGameModel.h"
#include "db/models/user/UserModel.h"
#include "db/user/ListCondition.h"
#include "db/user/UserConfig.h"
#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/SafeFile.h"
#include "litesql/Errors.h"
#include "net/stores/ObfuscatedKVS.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/PlayerDatabase.h"

namespace {

using dal::kvs::ObfuscatedKVS;
using Condition = UserConditionModel;

// What the device remembers in its key-value stores.
class RememberedTest : public testing::Test {
protected:
    // Reads a raw value without going through the model classes. The map goes in with the key and
    // an empty text, and readStore fills it in place, so a key that isn't in the store comes back
    // as "" and can't be told from one stored as empty text.
    static std::string stored(const std::string& key, Store store = Store::Alternate) {
        std::map<std::string, std::string> values{{key, {}}};
        EXPECT_TRUE(readStore(store, values));
        return values[key];
    }

    // A file stands where the store's folder should be.
    static void breakStore(bool isAlternate) {
        ObfuscatedKVS::destroy(isAlternate);
        std::string path;
        ObfuscatedKVS::storeKVSName(path, isAlternate);
        // remove_all takes away a folder with its contents and also accepts a path where nothing
        // exists. The name has to be free before a plain file can take it.
        std::filesystem::remove_all(path);
        ASSERT_TRUE(writeFileSafely(path, "x"));
    }
    // Undoes breakStore by removing the plain file. It makes no new folder, so the next access to
    // the store has to create one. std::filesystem::remove fails on a folder that isn't empty, so
    // this fits only after breakStore.
    static void mendStore(bool isAlternate) {
        std::string path;
        ObfuscatedKVS::storeKVSName(path, isAlternate);
        std::filesystem::remove(path);
    }

    // googletest builds a new fixture object for each test, so the database is set up anew each
    // time. The tests count on finding nothing remembered at their start.
    PlayerDatabase m_player;
};

TEST_F(RememberedTest, keepsFlagsAndValuesWhereDevicesHaveThem) {
    EXPECT_FALSE(Condition::isShowedSkillBookTip());
    Condition::updateShowedSkillBookTipFlag();
    EXPECT_TRUE(Condition::isShowedSkillBookTip());
    // The flag is kept as the text "1" under this exact key. The odd spelling is part of the
    // stored data: correcting it in the model would make flags already stored unreadable.
    EXPECT_EQ(stored("skillbook_tip_showd_key"), "1");
    Condition::updateShowedSkillBookTipFlag(false);
    EXPECT_FALSE(Condition::isShowedSkillBookTip());

    // This flag belongs to the main store. The second check shows that it isn't written to the
    // alternate store as well.
    Condition::updateShowedRiyoukiyakuFlag(true);
    EXPECT_EQ(stored("riyoukiyaku_showed_key", Store::Main), "1");
    EXPECT_EQ(stored("riyoukiyaku_showed_key", Store::Alternate), "");

    EXPECT_EQ(Condition::getCurrentSoundEngine(), 1);
    // Text that isn't a number has to read as the default, 1, without an exception. The value
    // saved afterwards is 0 so that it can't be mistaken for that default.
    writeStore(Store::Main, {{"active_sound_engine_key", "broken"}}, Write::Later);
    EXPECT_EQ(Condition::getCurrentSoundEngine(), 1);
    Condition::saveCurrentSoundEngine(0);
    EXPECT_EQ(Condition::getCurrentSoundEngine(), 0);

    // The low 32 bits of 1 << 40 are all zero, so an id cut to 32 bits anywhere on its way would
    // turn into 0.
    Condition::updateZurovezEraroGpLostMatchId(1ll << 40);
    EXPECT_TRUE(Condition::hasZurovezEraroGpLostMatchId());
    // The level is kept for each map id: -1 means nothing was noted, and writing 3 for map 9
    // leaves map 10 at -1.
    EXPECT_EQ(Condition::getTrailMapBeforeDefeatLevel(9), -1);
    Condition::setTrailMapBeforeDefeatLevel(9, 3);
    EXPECT_EQ(Condition::getTrailMapBeforeDefeatLevel(9), 3);
    EXPECT_EQ(Condition::getTrailMapBeforeDefeatLevel(10), -1);

    // The ids are stored as a JSON array without spaces. The list of action skill movies has its
    // own place and stays empty.
    Condition::updateDisableMovieSkillIds({101, 205});
    EXPECT_EQ(stored("disable_movie_skill_ids_key"), "[101,205]");
    EXPECT_EQ(Condition::getDisableMovieSkillIds(), (std::vector{101, 205}));
    EXPECT_TRUE(Condition::getDisableMovieActionSkillMovieIds().empty());

    Condition::setFacilityIdNewMark(12, true);
    EXPECT_TRUE(Condition::isFacilityIdNewMark(12));
    Condition::setFacilityIdNewMark(12, false);
    EXPECT_FALSE(Condition::isFacilityIdNewMark(12));
}

TEST_F(RememberedTest, mergesCharactersOnceForEachVersion) {
    KorvelCommon::m_application_version = "1.0";
    Condition::updateMergeCharacterPageContext(5);
    EXPECT_FALSE(Condition::isMergeCharacterComplete());
    // Completion is tied to the application version at the time of this call. Once the version
    // changes from 1.0 to 1.1 the mark no longer counts and the merge is due again.
    Condition::updateMergeCharacterStatus();
    EXPECT_TRUE(Condition::isMergeCharacterComplete());
    KorvelCommon::m_application_version = "1.1";
    EXPECT_FALSE(Condition::isMergeCharacterComplete());
    // The page was set to 5 above but reads as 1 by now, so the merge for the new version starts
    // from the front instead of skipping pages.
    EXPECT_EQ(Condition::getMergeCharacterPageContext(), 1);
}

TEST_F(RememberedTest, tellsWhetherAListChangedSinceItWasSeen) {
    // Nothing else writes the time here, so the question itself notes it: the first 1000 becomes
    // the baseline and gives false, the second finds it unchanged, and 1001 then differs.
    EXPECT_FALSE(Condition::wasChangedFeaturedItem(1000));
    EXPECT_FALSE(Condition::wasChangedFeaturedItem(1000));
    EXPECT_TRUE(Condition::wasChangedFeaturedItem(1001));

    // Unlike the featured item, this question has no side effect that settles it: it stays true
    // until updateLastShowedGashaCoinItemTime notes the time. After that just a later time counts
    // as a change, so 500 against a noted 1000 gives false.
    EXPECT_TRUE(Condition::wasChangedGashaCoinItem(1000));
    Condition::updateLastShowedGashaCoinItemTime(1000);
    EXPECT_FALSE(Condition::wasChangedGashaCoinItem(1000));
    EXPECT_FALSE(Condition::wasChangedGashaCoinItem(500));
    EXPECT_TRUE(Condition::wasChangedGashaCoinItem(1001));

    // With nothing noted, the two kinds of errand treat -1 differently: it counts as a change for
    // the daily one but not for the special one, where 0 already does.
    EXPECT_TRUE(Condition::wasChangedDailyErrand(-1));
    EXPECT_FALSE(Condition::wasChangedSpecialErrand(-1));
    EXPECT_TRUE(Condition::wasChangedSpecialErrand(0));
    // The start time is noted for each panel, so the same 50 is known for panel 7 and new for
    // panel 8.
    Condition::updatePanelErrandStartTime(7, 50);
    EXPECT_FALSE(Condition::wasChangedPanelErrand(7, 50));
    EXPECT_TRUE(Condition::wasChangedPanelErrand(8, 50));

    EXPECT_FALSE(Condition::wasChangedGradeErrandProgress(-1));
    EXPECT_TRUE(Condition::wasChangedGradeErrandProgress(0));
    Condition::updateGradeErrandProgress(3);
    // A progress of -1 must not replace the noted 3. If it did, the next line would see 3 as a
    // change.
    Condition::updateGradeErrandProgress(-1);
    EXPECT_FALSE(Condition::wasChangedGradeErrandProgress(3));
    EXPECT_TRUE(Condition::wasChangedGradeErrandProgress(4));

    // The two kinds of event keep their popup ids apart, with -1 for none, and the comeback flag
    // below holds for one gasha id at a time.
    Condition::setAssaultRumbleOpenedPopupEventId(17);
    EXPECT_EQ(Condition::getAssaultRumbleOpenedPopupEventId(), 17);
    EXPECT_EQ(Condition::getZurovezEraroOpenedPopupEventId(), -1);
    Condition::setComebackGashaPopupNoDisplayFlag(101, true);
    EXPECT_TRUE(Condition::getComebackGashaPopupNoDisplayFlag(101));
    EXPECT_FALSE(Condition::getComebackGashaPopupNoDisplayFlag(102));
}

TEST_F(RememberedTest, showsTheNoticeOfABoardGameOnceForEachLimitDay) {
    using Model = UserMapGameModel;
    // While the content category is locked there is no notice, even though none has been shown
    // yet. The same question gives true as soon as the category is unlocked.
    EXPECT_FALSE(Model::checkDisplayEventPop(12, "3"));
    TutorialContentLockUtility::setUnlockContentCategory(
        MstUnlockLevelModel::UNLOCK_CATEGORY_MAP_GAME);
    EXPECT_TRUE(Model::checkDisplayEventPop(12, "3"));
    Model::setDisplayedEventPop(12, "3");
    EXPECT_FALSE(Model::checkDisplayEventPop(12, "3"));
    // What was noted is the event together with its limit day, so event 12 is due again when the
    // day goes from "3" to "2".
    EXPECT_TRUE(Model::checkDisplayEventPop(12, "2"));
    // This call takes no event id, so it acts on the event remembered from the calls before, 12
    // here. It silences that event for day "2" as well, while event 13 still gets its notice.
    Model::setDisableEventPop();
    EXPECT_FALSE(Model::checkDisplayEventPop(12, "2"));
    EXPECT_TRUE(Model::checkDisplayEventPop(13, "2"));

    // The boss flag is set before anything has been written, unlike the top flag. Clearing with
    // TUTORIAL_FLAG_ALL has to take away both this default and the flag set by hand.
    EXPECT_TRUE(Model::isTutorialFlag(Model::TUTORIAL_FLAG_BOSS));
    EXPECT_FALSE(Model::isTutorialFlag(Model::TUTORIAL_FLAG_TOP));
    Model::setTutorialFlag(Model::TUTORIAL_FLAG_TOP, true);
    EXPECT_TRUE(Model::isTutorialFlag(Model::TUTORIAL_FLAG_TOP));
    Model::setTutorialFlag(Model::TUTORIAL_FLAG_ALL, false);
    EXPECT_FALSE(Model::isTutorialFlag(Model::TUTORIAL_FLAG_BOSS));
    EXPECT_FALSE(Model::isTutorialFlag(Model::TUTORIAL_FLAG_TOP));

    EXPECT_TRUE(Model::isExchangeListUpdate(5000));
    Model::updateExchangeList(5000);
    EXPECT_FALSE(Model::isExchangeListUpdate(5000));
}

TEST_F(RememberedTest, restoresOnlyWholeRecords) {
    EXPECT_EQ(RecoverModel::load(RecoverModel::VINCLA_BATTLE).data, "");
    RecoverModel{RecoverModel::VINCLA_BATTLE, "state", "1.0"}.save(true);
    EXPECT_EQ(RecoverModel::load(RecoverModel::VINCLA_BATTLE).data, "state");
    EXPECT_TRUE(RecoverModel::eqVersion(RecoverModel::VINCLA_BATTLE, "1.0"));
    EXPECT_FALSE(RecoverModel::eqVersion(RecoverModel::MAP_GAME, "1.0"));
    // A record that was not saved matches no version, not even the empty one. Otherwise a missing
    // record could pass for one that may be restored.
    EXPECT_FALSE(RecoverModel::eqVersion(RecoverModel::MAP_GAME, ""));
    // An empty version makes the record incomplete, so loading gives empty data although "state"
    // was passed in. This also replaces the whole record saved above.
    RecoverModel{RecoverModel::VINCLA_BATTLE, "state", ""}.save(false);
    EXPECT_EQ(RecoverModel::load(RecoverModel::VINCLA_BATTLE).data, "");

    QuestRecoverModel{"a", "b", "1.0"}.save(true);
    // Each load makes a new object, so the count can reach 2 only if incrementReadCount writes it
    // back to the store and not just into the temporary it is called on.
    QuestRecoverModel::load().incrementReadCount();
    QuestRecoverModel::load().incrementReadCount();
    EXPECT_EQ(QuestRecoverModel::load().readCount, 2);
    // The same rule holds for the quest record: with its second part empty it loads as if there
    // were none.
    QuestRecoverModel{"a", "", "1.0"}.save(true);
    EXPECT_EQ(QuestRecoverModel::load().data, "");
}

// Whoever took it for missing would write over it.
TEST_F(RememberedTest, takesNoRecordForMissingThatCannotBeRead) {
    // Both kinds of recover record are read from the alternate store, so breaking that one is
    // enough to make both loads throw.
    breakStore(true);
    EXPECT_THROW(QuestRecoverModel::load(), litesql::Except);
    EXPECT_THROW(RecoverModel::load(RecoverModel::MAP_GAME), litesql::Except);
    mendStore(true);
    // Once the store opens again, a missing record is plain empty data and no exception. That is
    // the difference the throws above protect.
    EXPECT_EQ(QuestRecoverModel::load().data, "");
}

// Or it would fail at each start.
TEST_F(RememberedTest, losesNoMoreThanADamagedBlockOfTheStore) {
    constexpr int kRecords = 100;
    std::map<std::string, std::string> records;
    for (int i = 0; i < kRecords; ++i) {
        // A hundred values of 500 bytes make about 50,000 bytes, roughly twelve blocks at
        // LevelDB's default block size of 4 KB. Several blocks are needed so that damaging one
        // leaves others to read.
        records["record " + std::to_string(i)] = std::string(500, static_cast<char>('a' + i % 26));
    }
    ASSERT_TRUE(writeStore(Store::Alternate, records, Write::Now));
    std::string folder;
    ObfuscatedKVS::storeKVSName(folder, true);
    // getAlterInstance opens the store if it is closed, so calling this twice in a row opens and
    // closes it once more. The store must be closed while its files are changed below.
    const auto close = [] {
        ObfuscatedKVS* store = nullptr;
        ASSERT_TRUE(ObfuscatedKVS::getAlterInstance(store).ok());
        store->finalize();
    };
    close();
    close();  // opening it has made a table of the log
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        // Damage is limited to table files. The other files in the folder tell LevelDB which
        // tables exist, and harm to those could keep the whole store from opening.
        if (file.path().extension() == ".ldb") {
            std::string bytes = readFile(file.path());
            // Twenty bytes are overwritten with twenty others, so the file keeps its length and
            // the offsets in the table's index and footer stay right. Offset 100 lies near the
            // front, among the records.
            bytes.replace(100, 20, std::string(20, 'x'));
            ASSERT_TRUE(writeFileSafely(file.path(), bytes));
        }
    }
    int left = 0;
    for (const auto& [key, value] : records) {
        // Each key is read by itself, so that a damaged block costs its own records and not a
        // whole batch. A lost record shows as a value that differs, not as an exception.
        std::map<std::string, std::string> record{{key, {}}};
        ASSERT_NO_THROW(readRecord(record)) << key;
        left += record[key] == value;
    }
    // The two bounds check different things: more than 50 records must survive, and fewer than 100
    // proves that the damage really hit some of them.
    EXPECT_GT(left, kRecords / 2);
    EXPECT_LT(left, kRecords);
}

TEST_F(RememberedTest, carriesSettingsOverFromTheOldTable) {
    korveldb::UserConfig old;
    old.configKey = "bgm";
    old.configValue = "0";
    old.update();
    // The default passed in is true, so false can come only from the old row. The lookup also
    // copies "0" into the main store, which the next line checks.
    EXPECT_FALSE(UserConfigModel::loadSetting("user_config_bgm", "bgm", true));
    EXPECT_EQ(stored("user_config_bgm", Store::Main), "0");
    // After the first lookup the store has the say: the old row now holds "1", yet the setting
    // stays false.
    old.configValue = "1";
    old.update();
    EXPECT_FALSE(UserConfigModel::loadSetting("user_config_bgm", "bgm", true));
    // With neither a stored value nor an old row, the default is returned.
    EXPECT_TRUE(UserConfigModel::loadSetting("user_config_se", "se", true));
    EXPECT_EQ(UserConfigModel::loadSettingValue("user_config_voice_volume", 10), 10);
    UserConfigModel::writeSettingValue("user_config_voice_volume", 3);
    EXPECT_EQ(UserConfigModel::loadSettingValue("user_config_voice_volume", 10), 3);

    korveldb::ListCondition condition;
    condition.listType = ListConditionModel::EVENT_OPEN_SELECT;
    condition.sortType = 4;
    // Zero has no filter bit set. Loading replaces it with 0x3F, which has the six lowest bits
    // set, while the sort type 4 is kept as it is.
    condition.styleFilterType = 0;
    condition.update();
    const auto taken =
        ListConditionModel::createConditionWithListType(ListConditionModel::EVENT_OPEN_SELECT);
    EXPECT_EQ(taken.sortType, 4);
    // What an old row lacks would hide everything.
    EXPECT_EQ(taken.styleFilterType, 0x3F);
    // The row was saved without a skill filter, so the default JSON text is filled in.
    EXPECT_EQ(taken.skillFilterJson, "{\"1\":[]}");
    // Creating the condition also wrote it to the alternate store under the key of this list.
    EXPECT_EQ(stored("event_open_select_list_condition_sort_type"), "4");
}

TEST_F(RememberedTest, keepsTheConditionsOfEachList) {
    using Model = ListConditionModel;
    // The loop relies on the list types being consecutive numbers from CHARACTER to
    // PAGP_LEADER_SELECT. A type added outside this range would go untested.
    for (int type = Model::CHARACTER; type <= Model::PAGP_LEADER_SELECT; ++type) {
        Model model{Model::LIST_TYPE(type)};
        // The values differ for each list, and all lists are written before any is read. If two
        // lists shared a key, the later one would overwrite the earlier and the second loop would
        // notice.
        model.sortType = 10 + type;
        model.piratesPartyFilterType = 20 + type;
        model.skillFilterJson = "{}";
        model.update();
    }
    for (int type = Model::CHARACTER; type <= Model::PAGP_LEADER_SELECT; ++type) {
        const Model model = Model::createConditionWithListType(Model::LIST_TYPE(type));
        EXPECT_EQ(model.sortType, 10 + type);
        // Friends and the character logbook keep their sort type but no filters, so what was saved
        // for them above comes back as the defaults. The new logbook keeps the skill filter but
        // not the party filter, which returns to 0xFFFF, all sixteen bits set.
        const bool hasFilters = type != Model::FRIEND && type != Model::CHARACTER_LOGBOOK;
        EXPECT_EQ(model.skillFilterJson, hasFilters ? "{}" : "{\"1\":[]}") << type;
        EXPECT_EQ(model.piratesPartyFilterType,
                  hasFilters && type != Model::CHARACTER_LOGBOOK_NEW ? 20 + type : 0xFFFF)
            << type;
    }
    // The round trip above would still pass if a key were renamed on both sides. These checks pin
    // some of the names themselves, including one with "_new" at its end.
    for (const char* key :
         {"character_logbook_list_condition_sort_type_new", "character_sell_list_skill_filter",
          "multi_quest_captain_list_condition_ability_filter",
          "pagp_leader_select_list_condition_other_types_flag"}) {
        EXPECT_NE(stored(key), "") << key;
    }
    // Going through a set drops the second 5 and sorts the rest, so text and set agree whatever
    // the order was. A value that isn't an array gives an empty set and no exception.
    EXPECT_EQ(Model::jsonStringToSet("{\"ullArray\":[5,3,5]}"), (std::set<uint64_t>{3, 5}));
    EXPECT_EQ(Model::setToJsonString({5, 3}), "{\"ullArray\":[3,5]}");
    EXPECT_TRUE(Model::jsonStringToSet("{\"ullArray\":\"x\"}").empty());
}

// One passing fault must not replace the player's choices with defaults.
TEST_F(RememberedTest, writesNoDefaultsIntoAStoreThatCouldNotBeRead) {
    // Settings such as the music flag are in the main store and list conditions in the alternate
    // one, so both have to be broken.
    for (const bool isAlternate : {false, true}) {
        breakStore(isAlternate);
    }
    EXPECT_TRUE(UserConfigModel::loadSetting("user_config_bgm", true));
    EXPECT_EQ(
        ListConditionModel::createConditionWithListType(ListConditionModel::CHARACTER).sortType, 1);
    EXPECT_FALSE(Condition::isShowedSkillBookTip());
    // An empty store gives true here for a time not yet seen. A store that can't be read gives
    // false, so a fault doesn't look like news.
    EXPECT_FALSE(Condition::wasChangedGashaCoinItem(5));
    // Writing to a broken store must not throw either; the test goes on to mend the stores and
    // look at what they hold.
    Condition::updateShowedSkillBookTipFlag();
    for (const bool isAlternate : {false, true}) {
        mendStore(isAlternate);
    }
    // The defaults returned while the stores were broken were not saved: both keys are still
    // empty.
    EXPECT_EQ(stored("user_config_bgm", Store::Main), "");
    EXPECT_EQ(stored("character_list_condition_sort_type"), "");
}

TEST_F(RememberedTest, repeatsTheRankingNoticeAfterTwoHours) {
    constexpr int64_t kShown = 1'700'000'000;
    EXPECT_TRUE(RankingDataModel::isRankingNoticeNeed(kShown));
    RankingDataModel::updateRankingNoticeTime(kShown);
    // Two hours are 7200 seconds, and the limit itself counts: 7199 is too early, 7200 is due.
    // With -1 the clock stands before the time of the last notice, as after being set back, and
    // the notice is due at once instead of waiting for the clock to catch up.
    const std::pair<int64_t, bool> cases[] = {{0, false}, {7199, false}, {7200, true}, {-1, true}};
    for (const auto& [passed, isDue] : cases) {
        EXPECT_EQ(RankingDataModel::isRankingNoticeNeed(kShown + passed), isDue) << passed;
    }
}

TEST_F(RememberedTest, remembersTheAreaMapAndTheSignIn) {
    // A quest id of -1 stands for no remembered place.
    EXPECT_EQ(AreaMapConditionModel::getCondition().questId, -1);
    AreaMapConditionModel::setCondition(3, 1020);
    EXPECT_EQ(AreaMapConditionModel::getCondition().areaId, 3);
    EXPECT_EQ(AreaMapConditionModel::getCondition().questId, 1020);

    UserModel::setAuthenticatedSnsType(UserModel::AUTH_SNS_TYPE_APPLE);
    // The number 3 is checked instead of the enumerator, so renumbering the sign-in types would
    // fail here.
    EXPECT_EQ(UserModel::getAuthenticatedSnsType(), 3);
    UserModel::setSnsBackupToken("secret");
    EXPECT_EQ(UserModel::getSnsBackupToken(), "secret");
    // The backup and migration tokens are kept apart: setting one leaves the other empty. A
    // removed token reads as empty text.
    EXPECT_EQ(UserModel::getSnsMigrationToken(), "");
    UserModel::removeSnsBackupToken();
    EXPECT_EQ(UserModel::getSnsBackupToken(), "");
}

}  // namespace
