/*
 * Fetches the player's data from the server, spreads them over the database, the features and its
 * own fields, and answers questions about them. syncUserData() sends the request, its reader has
 * takeMydata() store everything, and the caller gets a UserDataObject made from the same reply.
 * What is saved lies in the row of UserModel, which several methods read, change and write back,
 * so their order matters. Things known only since the login, such as scenario ids and gacha
 * counts, stay in memory until empty() drops them.
 */
#include "data/user/UserDataManager.h"

#include "data/errand/ErrandBook.h"
#include "data/notification/UtilityForLocalPush.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/LoginReply.h"
#include "data/user/UserCurrencies.h"
#include "data/user/UserDataSync.h"
#include "db/models/PhoneNote.h"
#include "db/models/RZAppConfig.h"
#include "db/models/user/FriendModel.h"
#include "db/models/user/FriendNewModel.h"
#include "db/models/user/TutorialModel.h"
#include "db/models/user/UserConditionModel.h"
#include "db/models/user/UserScenarioModel.h"
#include "db/user/UserDataConvert.h"
#include "framework/core/Clock.h"
#include "framework/core/Log.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "framework/platform/Attribution.h"
#include "framework/platform/FirebaseAnalytics.h"
#include "litesql/DataSource.h"
#include "net/http/RZHttpConnector.h"
#include "text/common.h"

using korveldb::UserDataConvert;
using rizud::alt_json::jsonArray;
using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace {

// Compared for equality, so a row with any other version, even a higher one, asks for the
// conversion.
constexpr int kCharacterDataVersion = 1120;
constexpr int kRankThatNeedsNoGuide = 10;

}  // namespace

UserDataManager& UserDataManager::getInstance() {
    static UserDataManager manager;
    return manager;
}

UserDataObject UserDataManager::createUserData() const {
    // Made anew from the stored row with each call, so an object taken earlier doesn't follow
    // later changes.
    return UserDataObject::create(UserModel::getSelf());
}

int64_t UserDataManager::getUserId() {
    return UserModel::getKnownId();
}

// Clears memory only: the forget() methods leave the stored lists of skills alone. With the end of
// the campaign at 0, isValidSkillLevelUpFixed() is false until the next login tells a new one.
void UserDataManager::empty() {
    SkillMovies::forget();
    UserItems::forget();
    clearJsonRootChangeNameResponse();
    m_mypageScenarioIds.clear();
    m_gachaCounts.clear();
    m_bountyRanking = {};
    m_skillLevelUpEnd = 0;
    m_createdAt = 0;
}

// ---- the player's row ----

void UserDataManager::saveUserJSON(yajl_val user) {
    if (!YAJL_IS_OBJECT(user)) {
        return;
    }
    UserModel row = UserModel::getSelf();
    const int64_t id = ServerObject(user).integer("id");
    // Refuses only if both ids are known and differ: a row of 5 refuses data of 7, while a row
    // still without an id takes them. Data without an id pass as well.
    if (row.userId > 0 && id > 0 && row.userId != id) {
        // Only a login changes who plays here, once the device is empty.
        logMessage(LogLevel::Warning, "UserDataManager", "somebody else's data came");
        return;
    }
    row.setData(user);
    row.update();
    // Planned from the row just written, so that the notification fits the new stamina.
    UtilityForLocalPush::setMapGameStaminaRecover(UserDataObject::create(row));
}

void UserDataManager::saveUserName(const std::string& name) {
    keepNote([&name] { UserModel::change(&UserModel::nickname, name); });
}

void UserDataManager::saveTutorialProgress() {
    keepNote([] { UserModel::change(&UserModel::tutee, 0); });
}

void UserDataManager::saveUserMypageCharacters(yajl_val reply) {
    const ServerObject characters(reply);
    // Only a list says who stands there.
    if (!YAJL_IS_ARRAY(characters.member("user_characters"))) {
        return;
    }
    // The list is built anew with just the two members needed, and entries that are no objects are
    // skipped. An empty list is saved too and so clears the places.
    std::vector<std::string> places;
    for (const yajl_val entry : characters.items("user_characters")) {
        if (const ServerObject place(entry); YAJL_IS_OBJECT(entry)) {
            places.push_back(jsonObject({{"position", place.integer("position")},
                                         {"user_character_id", place.id("user_character_id")}}));
        }
    }
    UserModel::change(&UserModel::userCharactersJson,
                      jsonObject({JsonMember::json("user_characters", jsonArray(places))}));
}

bool UserDataManager::isBeginner() const {
    const int border = static_cast<int>(RZAppConfig::getInstance().rookieUserRankBorder);
    // Both must hold: a rank up to and including the border, and rookie errands not yet complete.
    // A player of low rank who has reached 100 is no beginner any more.
    return createUserData().getRank() <= border &&
           ErrandBook::getInstance().getRate(ERRAND_GRADE_ROOKIE) < 100;
}

bool UserDataManager::isAvailableSupportCharacter() const {
    return createUserData().getRank() >= RZAppConfig::getInstance().supportCharacterUserRankBorder;
}

bool UserDataManager::isNeedUserCharaConvert1120() const {
    const auto row = litesql::select<UserDataConvert>().first();
    // A missing row counts as not converted.
    return !row || row->characterDataVersion != kCharacterDataVersion;
}

// If the database fails, the error is only logged. The version then stays as it was, and
// isNeedUserCharaConvert1120() goes on asking for the conversion.
void UserDataManager::doneUserCharaConvert1120() try {
    auto row = litesql::select<UserDataConvert>().firstOrNew();
    row.characterDataVersion = kCharacterDataVersion;
    row.update();
} catch (const litesql::Except& fault) {
    logMessage(LogLevel::Error, "UserDataManager", "%s", fault.what());
}

// ---- the campaign in which skills level up for sure ----

bool UserDataManager::isValidSkillLevelUpFixed() const {
    // The second in which the campaign ends still counts, although the rest time is 0 by then.
    return !TutorialProgress::isInTutorial() && m_skillLevelUpEnd >= Clock::wallSeconds();
}

int64_t UserDataManager::getSkillLevelUpFixedRestTime() const {
    // Never negative, even when the campaign is long over or none was told.
    return std::max<int64_t>(m_skillLevelUpEnd - Clock::wallSeconds(), 0);
}

std::string UserDataManager::getSkillLevelUpFixedRestTimeString() const {
    // Seconds are dropped, not rounded: 7384 seconds are 123 minutes, shown as 2:03, and the last
    // 59 seconds show as 0:00.
    const int64_t minutes = getSkillLevelUpFixedRestTime() / 60;
    return formatText("%d:%02d", minutes / 60, minutes % 60);
}

std::string UserDataManager::getSkillLevelUpFixedRestTextString() const {
    return formatText(rzresource::common::SKILL_LEVEL_UP_FIXED_REST_TEXT.get(),
                      getSkillLevelUpFixedRestTimeString());
}

// ---- from the login on ----

std::vector<int64_t> UserDataManager::getMypageScenarioIds() const {
    // Works on a copy and asks for the read scenarios at each call. One that was read since the
    // login drops out without a new sync, and the list of the login stays whole.
    std::vector<int64_t> ids = m_mypageScenarioIds;
    std::erase_if(ids, UserScenarioModel::isReadScenario);
    return ids;
}

int UserDataManager::getUserLimitedCountGachaCount(int64_t gachaId) const {
    // Searched with find(), since the method is const and a question must not create an entry. A
    // gacha that was never told counts as 0.
    const auto found = m_gachaCounts.find(gachaId);
    return found == m_gachaCounts.end() ? 0 : found->second;
}

void UserDataManager::setUserLimitedCountGachaData(int64_t gachaId, int count) {
    // Replaces the count instead of adding to it.
    m_gachaCounts[gachaId] = count;
}

void UserDataManager::setHomeBountyRanking(yajl_val announcements) {
    const ServerObject news(announcements);
    const auto take = [&news](const char* name, Announcement& announcement) {
        // A name that the reply doesn't have leaves its former announcement in place.
        if (!news.has(name)) {
            return false;
        }
        const ServerObject own = news.object(name);
        announcement = {own.text("text"), static_cast<int>(own.integer("type"))};
        return true;
    };
    // The single | is needed: all three calls must run, as each one stores its announcement. With
    // || the first hit would skip the others.
    const bool hasNews = take("user", m_bountyRanking.user) |
                         take("alliance", m_bountyRanking.alliance) |
                         take("common", m_bountyRanking.common);
    // The flag is only raised here. A reply without announcements doesn't take it back.
    if (hasNews) {
        UserConditionModel::updateShowBountyRankingAttentionFlag(true);
    }
}

// ---- the player's own data ----

void UserDataManager::syncUserData(RZHttpAgent& agent, UserCallback done, bool isAfterLogin) {
    // Shared by the two closures below, which run after this function has returned: the reader
    // fills the object and the end hands it out.
    const auto user = std::make_shared<UserDataObject>();
    // Taken before the request is sent, so that updates made while it is under way can be told
    // from the earlier ones.
    const int lostUpdates = UserModel::getOpenUpdates();
    const auto read = [this, user, lostUpdates, isAfterLogin](yajl_val reply) {
        const ServerObject root(reply);
        // Checked before anything is stored: a reply without the player changes neither the row
        // nor the fields.
        if (!YAJL_IS_OBJECT(root.member("current_user"))) {
            return ASYNC_RESULT_FAILURE;
        }
        *user = UserDataObject::create(root.member("current_user"));
        takeMydata(root, *user, isAfterLogin);
        // The schedules lie at the root of the reply, not in current_user, so create() above can't
        // have seen them. takeMydata() writes the same texts to the row.
        user->setFreeGachaSchedules(root.text("limited_free_gachas"));
        user->setDiscountGashaSchedules(root.text("limited_discount_gachas"));
        user->setBeginnerFreeGachaSchedules(root.text("beginner_free_gacha_schedules"));
        // Only the updates that were open when the request went out are taken off: with 3 then and
        // 5 now, 2 stay open. If the number has fallen in the meantime, the result is held at 0.
        UserModel::setLastSyncTimestamp(Clock::wallSeconds(),
                                        std::max(UserModel::getOpenUpdates() - lostUpdates, 0));
        return ASYNC_RESULT_SUCCESS;
    };
    // The object belongs to this closure, so a caller who needs the data longer has to copy them.
    // On a plain failure he gets a null pointer instead.
    const auto end = [user, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        // The popup about data that can't be stored names the player.
        done(same, result, result == ASYNC_RESULT_FAILURE ? nullptr : user.get());
    };
    // Tells the server how recent the newest friend data on this device are.
    const std::string body =
        jsonObject({{"fellows_last_update_time", FriendModel::getLatestFriendTimestamp()}});
    callServer(agent, {.path = "/users/mydata.json", .body = body, .isLogin = isAfterLogin}, read,
               end);
}

void UserDataManager::renewUserData(RZHttpAgent& agent, AsyncCallback done) {
    // The same sync, for callers who need only the result. It passes false, so the steps reserved
    // for a login are left out.
    getInstance().syncUserData(
        agent,
        [done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result, const UserDataObject*) {
            done(same, result);
        },
        false);
}

// The order of the steps matters here, as the row of the player is written several times. The
// object passed in was made from the same reply and is used where the new data are needed before
// the row has them.
void UserDataManager::takeMydata(const ServerObject& root, const UserDataObject& user,
                                 bool isAfterLogin) {
    RZHttpConnector::setMydataSegment(static_cast<int>(root.integer("segment")));
    FirebaseAnalytics::SetUserId(user.getFriendCode().c_str());
    Attribution::addSessionParameter("app_user_id", user.getFriendCode());

    m_createdAt = root.integer("user_created_at");
    m_skillLevelUpEnd = root.integer("skill_level_up_fixed_expire_at");
    m_mypageScenarioIds = rizud::alt_json::readIds(root.text("current_scenario_ids"));
    // Counts are set one by one, so a gacha that this reply doesn't name keeps its former count
    // until empty().
    for (const yajl_val entry : root.items("user_limited_count_gachas")) {
        const ServerObject gacha(entry);
        setUserLimitedCountGachaData(gacha.integer("gacha_id"),
                                     static_cast<int>(gacha.integer("count")));
    }
    setHomeBountyRanking(root.member("bounty_ranking_announcements"));

    takeLoginReply(root, isAfterLogin);
    saveUserJSON(root.member("current_user"));
    // Read again because saveUserJSON() has just written the row; an older copy would undo that
    // with its update(). For the same reason this copy is written back before the calls below,
    // which read the row themselves.
    UserModel row = UserModel::getSelf();
    row.limitedFreeGachaRemain = root.text("limited_free_gachas");
    row.limitedDiscountGachaRemain = root.text("limited_discount_gachas");
    row.beginnerFreeGachaSchedules = root.text("beginner_free_gacha_schedules");
    const ServerObject boardGame = root.object("map_game_result");
    // Two cases are kept apart: where isNull() holds, league and rank become 0, and otherwise a
    // figure that is missing becomes -1. A result with league 3 and no rank is stored as 3 and -1.
    const int unknown = root.isNull("map_game_result") ? 0 : -1;
    row.mapGameResultLeague = boardGame.integer("league_number", unknown);
    row.mapGameResultRank = boardGame.integer("rank", unknown);
    row.update();
    // This and the next two calls each write the row on their own, so the local copy is out of
    // date from here on.
    UserCurrencies::saveMaxPlusValue(root.member("max_plus_value"));
    UserCurrencies::saveStockPlusValue(root.member("stock_plus_values"));
    saveUserMypageCharacters(root.member("user_mypage_characters"));
    FriendNewModel::setNewFriendNumOnServer(static_cast<int>(root.integer("fellows_new_count")));
    // Asks the object made from the reply, not the stored row.
    if (!user.getUnlockApplicable()) {
        UserDataSync::unlockExistingCategory();
    }
    if (isAfterLogin && user.isTutorialCleared()) {
        // Of the row itself: what can't be read must not count as the end of all lessons.
        const bool needsNoGuide = user.getRank() >= kRankThatNeedsNoGuide ||
                                  TutorialModel::getRow().progress > TutorialProgress::kWorldMap;
        // Rank 10 is enough for all lessons to count as done, whatever the stored progress says.
        // Below that the progress must lie beyond the world map, or the player is set to that
        // lesson.
        TutorialProgress::set(needsNoGuide ? TutorialProgress::kAllDone
                                           : TutorialProgress::kWorldMap);
    }
}
