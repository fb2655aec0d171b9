/*
 * Ties a battle to the kept record of the voyage it belongs to. The start sends the voyage's id
 * and marks the record, a fresh result is worked into it, and a loss ends it once the server has
 * agreed or refused. The functions share a single BoardRecord and save it after changing it.
 */
#include "scenes/quest/BoardQuest.h"

#include "data/boardgame/BoardRecord.h"
#include "data/boardgame/BoardReplies.h"
#include "data/user/UserDataManager.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/WaysOut.h"

using rizud::alt_json::JsonMember;

namespace {

BoardRecord& record() {
    return BoardRecord::getInstance();
}

}  // namespace

void Quest::Board::addVoyage(const QuestChoice&, std::vector<JsonMember>& body) {
    body.emplace_back("user_map_game_id", record().play().userMapGameId);
}

void Quest::Board::begins(const QuestChoice&) {
    // Set before saving, so that the kept state has the mark too.
    record().play().isOnBoard = true;
    record().saveUnsure();
}

void Quest::Board::takeResult(yajl_val result, const FinishedQuest&, ::QuestResult::FinishReply&,
                              bool isFresh) {
    // A result that isn't fresh must not be worked into the record a second time.
    if (!isFresh) {
        return;
    }
    // takeBattle is given trees, so the bare value is written out as text and read again.
    const JsonTree kept(rizud::alt_json::jsonText(result));
    BoardReplies::takeBattle(kept, kept, record().isAtIntruder(), record().play());
    // Cleared before the save, or the kept record would still ask for a sync.
    record().play().needsSync = false;
    record().save();
}

void Quest::Board::tellLoss(const LostBattle&, RZHttpAgent& agent, AsyncCallback done) {
    // With no voyage there is nothing to give up, and the caller goes on at once without a
    // request.
    if (!record().exists()) {
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    // A voyage that the server refuses to end is over there already.
    const auto isRefused = std::make_shared<bool>(false);
    callServer(
        agent,
        {.path = "/map_games/give_up",
         .body = rizud::alt_json::jsonObject({{"user_map_game_id", record().play().userMapGameId}}),
         .judge =
             [isRefused](const RZHttpError& error) {
                 *isRefused = error.isRefusal();
                 // Failure is returned for a refusal and for other errors alike; the shared flag
                 // tells them apart later.
                 return ASYNC_RESULT_FAILURE;
             }},
        [](const JsonTree& reply) {
            UserDataManager::getInstance().saveUserJSON(ServerObject(reply).member("current_user"));
        },
        [isRefused, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            // A refusal ends the record and is passed on as success. After a lost connection the
            // record stays and the caller gets the failure.
            const bool isOver = result == ASYNC_RESULT_SUCCESS || *isRefused;
            if (isOver) {
                record().end();
            }
            done(same, isOver ? ASYNC_RESULT_SUCCESS : result);
        });
}

RZSceneBase* Quest::Board::createBoard(const QuestEnd& end) {
    if (!end.hasBegun() && record().exists()) {
        // For the server the voyage may be over.
        record().saveUnsure();
    }
    RZSceneBase* const board = WaysOut::entry(WayOut::BoardGame).create();
    // When the way out yields no scene, the home screen takes its place.
    return board ? board : ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN);
}
