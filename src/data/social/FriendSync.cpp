#include "data/social/FriendSync.h"

#include "data/start/DataMigration.h"
#include "db/models/user/AdventurerModel.h"
#include "db/models/user/FriendModel.h"
#include "framework/json/ServerObject.h"
#include "net/http/PagedCall.h"

void FriendSync::syncFriends(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto end = [](const std::vector<JsonTree>&) {
        if (!DataMigration::isMigrationMode()) {
            FriendModel::updateNewFriends();
        }
        FriendModel::setSyncState(FriendModel::SYNC_STATE::Synced);
    };
    downloadTable<FriendModel>(agent, {"/fellows.json", "fellows", batchTag}, std::move(done), end);
}

void FriendSync::syncAdventurers(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [](yajl_val reply) {
        AdventurerModel::deleteAll();
        for (const yajl_val adventurer : ServerObject(reply).items("adventurers")) {
            AdventurerModel::insertFromJson(adventurer);
        }
    };
    callServer(agent, {.path = "/adventurers.json", .batchTag = batchTag}, read, std::move(done));
}

void FriendSync::bringUpToDate(RZHttpAgent& agent, AsyncCallback done) {
    if (!FriendModel::isNeedSync()) {
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    const AsyncCallback end = inOneBracket(agent, std::move(done));
    syncAdventurers(agent, [end](RZHttpAgent& same, ASYNC_RESULT result) {
        result == ASYNC_RESULT_SUCCESS ? syncFriends(same, end) : end(same, result);
    });
}
