/*
 * Fetches the player's data at the start, in two ways. syncUserData() starts all members that the
 * orders in the user's row ask for as one batch, then fetches the beginner draws, and at last
 * reports the orders as done. fetchMarked() fetches only the members marked as out of date, by way
 * of LostThings, and then renews the crews that are held in memory. Both go on from callback to
 * callback and tell the caller the result at the end.
 */
#include "data/start/StartSync.h"

#include "data/account/DataMigration.h"
#include "data/character/CharacterBox.h"
#include "data/deck/ArenaDecks.h"
#include "data/deck/DeckManager.h"
#include "data/start/SyncMembers.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserDataSync.h"
#include "db/models/SyncState.h"
#include "db/models/user/FriendModel.h"
#include "framework/core/Log.h"
#include "net/http/StorageFault.h"

namespace {

bool hasOrders(const UserModel& user) {
    return user.fullSync || user.characterSync || user.questSync || user.mapGameSync ||
           user.scenarioSync;
}

SyncNeeds readNeeds() {
    const UserModel user = UserModel::getSelf();
    // The tables of a player who moved here may still be those of the one before.
    const bool isMigrating = DataMigration::isMigrationMode();
    // A migration counts as a full sync even without an order for one. Quests and scenarios share
    // one need, so either order brings both. The values are given by position and must follow the
    // fields of SyncNeeds.
    return {user.fullSync != 0 || isMigrating, user.characterSync != 0,
            user.questSync != 0 || user.scenarioSync != 0, user.mapGameSync != 0, isMigrating};
}

void clearOrders() {
    // Read anew rather than handed in, so that the update writes back the other columns as they
    // are now.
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
    // Usual case: no order stands, so the server needn't be told.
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
    // -1 in both terms means there is no free draw to ask about, neither now nor next.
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
                                                      // The start goes on without the draws, but
                                                      // reportEnd() is left out on purpose of the orders:
                                                      // they stay and are done again next time.
                                                      done(same, ASYNC_RESULT_SUCCESS);
                                                  }
                                              });
}

// The members that are fetched anew, then whoever shows them from memory.
class LostThings : public std::enable_shared_from_this<LostThings>, public WeakTarget {
public:
    LostThings() {
        SyncState::takeOverUnnoted();
        for (const SyncMember& member : syncMembers()) {
            // Not every member has a mark to ask for. The pointers are kept after the constructor,
            // so syncMembers() must give a list that lasts.
            if (member.isMarked && member.isMarked()) {
                m_members.push_back(&member);
            }
        }
    }

    bool isEmpty() const { return m_members.empty(); }

    void fetch(RZHttpAgent& agent, AsyncCallback done) {
        m_done = std::move(done);
        // The user comes first, and the members follow only if that worked. The callbacks hold a
        // shared pointer, which keeps this object alive between the requests.
        UserDataManager::getInstance().syncUserData(
            agent,
            [self = shared_from_this()](RZHttpAgent&, ASYNC_RESULT result, const UserDataObject*) {
                result == ASYNC_RESULT_SUCCESS ? self->fetchMembers() : self->end(result);
            },
            false);
    }

private:
    void fetchMembers() {
        RZHttpAgent& agent = RZHttpAgent::getInstance();
        const int batch = agent.createBatchTag();
        for (const SyncMember* const member : m_members) {
            member->start(
                agent, [](RZHttpAgent&, ASYNC_RESULT) {}, batch);
        }
        agent.startMultiThreadRequest(batch, [self = shared_from_this()](ASYNC_RESULT result) {
            result == ASYNC_RESULT_SUCCESS ? self->waitForBox() : self->end(result);
        });
    }

    void waitForBox() {
        // The target given to the box is a bare this that keeps nothing alive, so the object owns
        // itself during the wait. This is set before the call, so it holds however soon the box
        // answers.
        m_self = shared_from_this();
        CharacterBox::waitUntilLoaded({this, &LostThings::renewCrews});
    }

    // Characters that the player no longer has leave the crews.
    void renewCrews() {
        // Ends the ownership of itself, or the object would never be freed. The local copy keeps
        // it until this method is through, also while end() runs.
        const auto self = std::exchange(m_self, {});
        try {
            for (DeckManager* const crews : DeckManager::all()) {
                crews->renewMembers();
            }
            // Those of the arena are read anew, also what the player has just changed.
            ArenaDecks::getInstance().keepUnsaved();
            ArenaDecks::getInstance().load();
        } catch (const litesql::Except& fault) {
            logMessage(LogLevel::Error, "StartSync", "%s", fault.what());
            // The fault becomes the result for the caller. The return keeps end() from being
            // called a second time with success.
            end(resultOf(fault));
            return;
        }
        end(ASYNC_RESULT_SUCCESS);
    }

    void end(ASYNC_RESULT result) { m_done(RZHttpAgent::getInstance(), result); }

    AsyncCallback m_done;
    std::vector<const SyncMember*> m_members;
    std::shared_ptr<LostThings> m_self;  // while nobody else keeps it
};

}  // namespace

void StartSync::fetchMarked(RZHttpAgent& agent, AsyncCallback done) {
    const AsyncCallback end = [done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        // Success goes straight to the caller. After a failure goInitializeScene() is tried first,
        // and the caller hears of the failure only if that returns false.
        if (result == ASYNC_RESULT_SUCCESS || !same.goInitializeScene()) {
            done(same, result);
        }
    };
    // In one piece: between its requests the back key would lead away.
    const auto lost = std::make_shared<LostThings>();
    lost->isEmpty() ? end(agent, ASYNC_RESULT_SUCCESS)
                    : lost->fetch(agent, inOneBracket(agent, end));
}

void StartSync::syncUserData(RZHttpAgent& agent, AsyncCallback done, bool isFull) {
    SyncState::takeOverUnnoted();
    if (isFull) {
        // Written to the user's row before readNeeds() reads it. As an order it also stands until
        // clearOrders(), so a sync that breaks off is full again at the next start.
        UserModel::setFullSync(true);
    }
    FriendModel::setSyncState(FriendModel::SYNC_STATE::NotSynced);
    const AsyncCallback end = inOneBracket(agent, std::move(done));
    const int batch = agent.createBatchTag();
    // Reading the needs and starting the members may meet a database fault. Then the batch is
    // never started, and end is called here instead of in its callback.
    try {
        const SyncNeeds needs = readNeeds();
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
    agent.startMultiThreadRequest(batch, [&agent, end](ASYNC_RESULT result) {
        if (result != ASYNC_RESULT_SUCCESS) {
            end(agent, result);
            return;
        }
        UserDataSync::noteGiftsOfLogin();
        // Only raises the progress of a player who has none: 0 becomes 1, while 5 stays 5.
        if (TutorialProgress::get() <= 0) {
            constexpr int kHasCharacters = 1;
            TutorialProgress::set(kHasCharacters);
        }
        // From here on end is passed along, and whichever step comes last calls it.
        syncBeginnerDraws(agent, end);
    });
}
