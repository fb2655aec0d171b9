#include "data/start/StartSync.h"

#include "data/start/DataMigration.h"
#include "data/start/SyncMembers.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/FriendModel.h"
#include "framework/core/Log.h"
#include "net/http/StorageFault.h"

namespace {

bool hasOrders(const UserModel& user) {
    return user.fullSync || user.characterSync || user.questSync || user.mapGameSync ||
           user.scenarioSync;
}

void clearOrders() {
    UserModel user = UserModel::getSelf();
    user.fullSync = 0;
    user.characterSync = 0;
    user.questSync = 0;
    user.mapGameSync = 0;
    user.scenarioSync = 0;
    user.update();
}

// Tells the server that its orders to download something again are done. If that fails they stand,
// and are done again at the next start.
void reportEnd(RZHttpAgent& agent, const AsyncCallback& done) {
    if (!hasOrders(UserModel::getSelf())) {
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    callServer(
        agent, {.path = "/users/finish_sync", .body = "", .needsReply = false},
        [](yajl_val) { clearOrders(); },
        [done](RZHttpAgent& same, ASYNC_RESULT) { done(same, ASYNC_RESULT_SUCCESS); });
}

void syncBeginnerDraws(RZHttpAgent& agent, const AsyncCallback& done) {
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    if (user.getBeginnerFreeGashaScheduleId("current_term") == -1 &&
        user.getBeginnerFreeGashaScheduleId("next_term") == -1) {
        reportEnd(agent, done);
        return;
    }
    UserDataSync::syncBeginnerFreeGachaRemain(agent,
                                              [done](RZHttpAgent& same, ASYNC_RESULT result) {
                                                  if (result == ASYNC_RESULT_SUCCESS) {
                                                      reportEnd(same, done);
                                                  } else {
                                                      done(same, ASYNC_RESULT_SUCCESS);
                                                  }
                                              });
}

}  // namespace

void StartSync::syncUserData(RZHttpAgent& agent, AsyncCallback done, bool isFull) {
    if (isFull) {
        UserModel::setFullSync(true);
    }
    FriendModel::setSyncState(FriendModel::SYNC_STATE::NotSynced);
    const UserModel user = UserModel::getSelf();
    // The tables of a player who moved here may still be those of the one before.
    const bool isMigrating = DataMigration::isMigrationMode();
    const SyncNeeds needs{user.fullSync != 0 || isMigrating, user.characterSync != 0,
                          user.questSync != 0, user.mapGameSync != 0, isMigrating};

    const AsyncCallback end = inOneBracket(agent, std::move(done));
    const int batch = agent.createBatchTag();
    try {
        for (const SyncMember& member : syncMembers()) {
            if (member.isWanted(needs)) {
                // A part that fails fails the batch.
                member.start(
                    agent, [](RZHttpAgent&, ASYNC_RESULT) {}, batch);
            }
        }
    } catch (const litesql::Except& fault) {
        logMessage(LogLevel::Error, "StartSync", "%s", fault.what());
        end(agent, resultOf(fault));
        return;
    }
    notBuilt("alliance, events and their rewards at the start");
    if (TutorialProgress::get() <= 0) {
        notBuilt("first draw of the tutorial");
    }
    agent.startMultiThreadRequest(batch, [&agent, end](ASYNC_RESULT result) {
        result == ASYNC_RESULT_SUCCESS ? syncBeginnerDraws(agent, end) : end(agent, result);
    });
}
