/*
 * Fetches separate parts of the player's data and puts each reply into its table, its column of
 * the player's row or its manager. The requests go through callServer() or downloadTable(), which
 * get the code that takes the reply and the caller's "done". Where a reply may bring gifts, the
 * tables concerned are marked before the request and released once it is known that nothing was
 * lost. The merge of characters is a chain of requests, one per page, that remembers its page
 * between starts.
 */
#include "data/user/UserDataSync.h"

#include <algorithm>

#include "data/errand/UserErrandDataManager.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserUniqueGashaDataManager.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "db/models/user/UserAchievementsModel.h"
#include "db/models/user/UserCharacterDictionaryModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserConditionModel.h"
#include "db/models/user/UserErrandModel.h"
#include "db/models/user/UserJewelEventModel.h"
#include "db/models/user/UserMissionModel.h"
#include "db/models/user/UserShipModel.h"
#include "db/models/user/UserTimeLimitEventModel.h"
#include "framework/core/Log.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/LostTries.h"
#include "net/http/PagedCall.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;
using rizud::alt_json::writeIds;

namespace {

void takeRemainingDraws(RZHttpAgent& agent, const char* path, const char* member, auto column,
                        AsyncCallback done) {
    // The reply comes after this function has returned, so the captures are copies. Of "member"
    // that copies just the pointer, which is why it has to be a literal or live as long. The text
    // is stored whole; UserDataObject takes it apart when somebody asks for the draws.
    const auto read = [=](yajl_val reply) {
        UserModel::change(column, ServerObject(reply).text(member));
    };
    callServer(agent, {.path = path}, read, std::move(done));
}

// Of those among "wanted", or of all when that is null.
void unlockCategories(yajl_val reply, const std::vector<int64_t>* wanted) {
    const yajl_val ids = ServerObject(reply).member("unlock_level_ids");
    for (const int64_t id : rizud::alt_json::readIds(ids)) {
        // With 3 and 7 in the reply and 7 and 9 wanted, 7 alone is unlocked. Nothing is locked
        // again here, so an id that the reply leaves out changes nothing.
        const bool isMeant =
            !wanted || std::find(wanted->begin(), wanted->end(), id) != wanted->end();
        const auto category = MstUnlockLevelModel::getUnlockCategoryFromId(id);
        if (isMeant && category != MstUnlockLevelModel::UNLOCK_CATEGORY_NONE) {
            TutorialContentLockUtility::setUnlockContentCategory(category);
        }
    }
}

// The list of errands also brings their gifts. If it is lost, these tables lack something.
template <class Result>
void markGivenThings(Result (SyncState::*mark)() const) {
    // Beginning and ending share this list so that both reach the same tables.
    for (const litesql::Table* const table :
         {&UserCharacterModel::table__, &UserCharacterDictionaryModel::table__,
          &UserShipModel::table__}) {
        (SyncState(*table).*mark)();
    }
}

}  // namespace

void UserDataSync::syncUserErrands(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    // Read before the request, so the answer is handled by what was true when it was sent.
    const bool checksChallenge = batchTag > 0 && !UserErrandDataManager::isChallengeDone();
    // The answer to a second try may not tell again what the first has given.
    const auto endMarks = [lost = LostTries()] {
        // "lost" is made before the request and asked after the answer. If a try went missing in
        // between, the marks stay, since its gifts may be in no answer that arrived.
        if (!lost.hasMore()) {
            markGivenThings(&SyncState::endUpdate);
        }
    };
    const auto end = [checksChallenge, endMarks](const std::vector<JsonTree>& pages) {
        UserErrandDataManager::getInstance().setErrandList(pages.front(), checksChallenge);
        endMarks();
    };
    const auto judge = [endMarks](const RZHttpError& error) {
        // A refusal is an answer too: the server gave nothing, so the tables lack nothing. After
        // other errors gifts may have been given and lost on the way, and the marks stay.
        if (error.isRefusal()) {
            endMarks();
        }
        return ASYNC_RESULT_FAILURE;
    };
    // This has to come before the request. Otherwise a game that ends while waiting would leave no
    // trace of the gifts it missed.
    markGivenThings(&SyncState::beginUpdate);
    downloadTable<UserErrandModel>(
        agent,
        {.path = "/user_errands", .listName = "user_errands", .batchTag = batchTag, .judge = judge},
        std::move(done), end);
}

void UserDataSync::noteGiftsOfLogin() {
    using namespace QuestResult;
    // The kinds of characters are taken as a range with both ends included, so this depends on the
    // order of the enum's values.
    const auto isInList = [](const Bonus& gift) {
        return gift.kind == REWARD_SHIP ||
               (gift.kind >= REWARD_CHARACTER && gift.kind <= REWARD_CHARACTERS_SET);
    };
    // The marks are begun here without an end, so the tables count as incomplete after this
    // returns.
    if (std::ranges::any_of(UserErrandDataManager::getInstance().getBonuses(), isInList)) {
        markGivenThings(&SyncState::beginUpdate);
    }
}

void UserDataSync::syncUserTimeLimitEvent(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [](yajl_val reply) {
        // Events are saved one by one, and rows that the reply doesn't mention aren't removed
        // here.
        for (const yajl_val event : ServerObject(reply).items("time_limit_events")) {
            UserTimeLimitEventModel::saveFromJSON(event);
        }
    };
    callServer(agent, {.path = "/user_time_limit_events", .batchTag = batchTag}, read,
               std::move(done));
}

void UserDataSync::syncUserJewelEvent(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [](yajl_val reply) {
        // The reply is the whole list, so events missing from it must go. Deleting here and not
        // before the request keeps the old rows while waiting.
        litesql::deleteFrom<UserJewelEventModel>();
        for (const yajl_val event : ServerObject(reply).items("user_jewel_events")) {
            UserJewelEventModel::insertFromJson(event);
        }
    };
    callServer(agent, {.path = "/user_jewel_events", .batchTag = batchTag}, read, std::move(done));
}

void UserDataSync::syncUserUniqueGachaData(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    callServer(
        agent, {.path = "/user_gacha_appearance_conditions", .batchTag = batchTag},
        [](yajl_val reply) { UserUniqueGashaDataManager::getInstance().setData(reply); },
        std::move(done));
}

// ---- achievements and missions ----

void UserDataSync::syncUserAchievements(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    downloadTable<UserAchievementsModel>(
        agent, {"/user_achievements", "user_achievements", batchTag}, std::move(done));
}

void UserDataSync::reserveSyncUserAchievement() {
    // This sends nothing; it makes isNeedSyncUserAchievement() true, and whoever asks that starts
    // the download.
    UserAchievementsModel::setDirty();
}

bool UserDataSync::isNeedSyncUserAchievement() {
    return !UserAchievementsModel::isClean();
}

void UserDataSync::syncUserMissions(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    downloadTable<UserMissionModel>(agent, {"/user_missions", "user_missions", batchTag},
                                    std::move(done));
}

void UserDataSync::reserveSyncUserMissions() {
    UserMissionModel::setDirty();
}

bool UserDataSync::isNeedSyncUserMissions() {
    return !UserMissionModel::isClean();
}

// ---- draws ----

void UserDataSync::syncFreeGachaRemain(RZHttpAgent& agent, AsyncCallback done) {
    takeRemainingDraws(agent, "/limited_free_gachas/remain_count", "limited_free_gachas",
                       &UserModel::limitedFreeGachaRemain, std::move(done));
}

void UserDataSync::syncDiscountGashaRemain(RZHttpAgent& agent, AsyncCallback done) {
    takeRemainingDraws(agent, "/limited_discount_gachas/remain_count", "limited_discount_gachas",
                       &UserModel::limitedDiscountGachaRemain, std::move(done));
}

void UserDataSync::syncBeginnerFreeGachaRemain(RZHttpAgent& agent, AsyncCallback done) {
    // This reply holds one schedule for each term instead of a list, so UserDataObject reads it by
    // term.
    takeRemainingDraws(agent, "/emulation_beginner_free_gachas/remain_count",
                       "beginner_free_gacha_schedules", &UserModel::beginnerFreeGachaSchedules,
                       std::move(done));
}

// ---- open parts of the game ----

void UserDataSync::syncUserUnlockLevels(RZHttpAgent& agent, AsyncCallback done) {
    callServer(
        agent, {.path = "/user_unlock_levels", .errorHandling = HTTPERROR_HANDLING_RETRY},
        [](yajl_val reply) { unlockCategories(reply, nullptr); }, std::move(done));
}

void UserDataSync::updateUserUnlockLevels(const std::vector<int64_t>& ids, RZHttpAgent& agent,
                                          AsyncCallback done) {
    // The ids are needed again when the reply comes, and the caller's vector may be gone by then,
    // so the reader keeps a copy.
    callServer(
        agent,
        {.path = "/user_unlock_levels/update",
         .body = jsonObject({JsonMember::json("unlock_level_ids", writeIds(ids))}),
         .errorHandling = HTTPERROR_HANDLING_SELECT,
         .communicationHandling = HTTPERROR_HANDLING_SELECT},
        [ids](yajl_val reply) { unlockCategories(reply, &ids); }, std::move(done));
}

void UserDataSync::unlockExistingCategory() {
    // No server is asked. Categories outside this list, such as 4, keep the state they have.
    for (const int category : {1, 2, 3, 5, 6, 10}) {
        TutorialContentLockUtility::setUnlockContentCategory(
            TutorialContentLockUtility::Category(category));
    }
}

// ---- the merge of characters ----

// The stored page is for the next start; a full disk doesn't keep it.
static void mergeFrom(int page, RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    // The reader finds out whether pages are left and the step after it acts on that, so both
    // share this value.
    const auto hasMore = std::make_shared<bool>(false);
    const auto read = [page, hasMore](yajl_val reply) {
        const ServerObject answer(reply);
        // An "ok" means that nothing is left to merge, so "hasMore" stays false and the chain
        // ends. Otherwise page 2 of 3 goes on, because 2 < 3, and page 3 is the last.
        if (answer.text("status") != "ok") {
            UserDataManager::getInstance().saveUserJSON(answer.member("current_user"));
            *hasMore = page < answer.integer("page_total");
            // Where the list of characters isn't fetched behind the merge anyway, this has it
            // fetched once more.
            UserCharacterModel::beginUpdate();
        }
    };
    const auto goOn = [page, hasMore, batchTag, done = std::move(done)](RZHttpAgent& same,
                                                                        ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS && *hasMore) {
            // The next page is stored before it is requested. If page 3 then fails, the next start
            // begins at 3 and not at the first page again. "done" is handed on instead of called,
            // so the caller hears once, at the end of the chain.
            UserConditionModel::updateMergeCharacterPageContext(page + 1);
            mergeFrom(page + 1, same, done, batchTag);
            return;
        }
        // After a failure the status stays as it was, and the merge can be taken up again.
        if (result == ASYNC_RESULT_SUCCESS) {
            UserConditionModel::updateMergeCharacterStatus();
        }
        if (done) {
            done(same, result);
        }
    };
    callServer(agent,
               {.path = "/user_characters/merge",
                .body = jsonObject({{"page", page}}),
                .batchTag = batchTag},
               read, goOn);
}

void UserDataSync::syncMergeCharacter(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    // This starts at the stored page, which is a later one when an earlier run was cut off.
    mergeFrom(UserConditionModel::getMergeCharacterPageContext(), agent, std::move(done), batchTag);
}
