/*
 * Fills the local tables of friends, of adventurers and of the helpers for event crews from the
 * server. bringUpToDate loads adventurers and then friends, and only the friends' download sets
 * the state to Synced. bringHelpersUpToDate goes through it first and then asks for the helpers of
 * one position, which FriendModel takes in. Each chain hands its wrapped callback from step to
 * step, so every path has to end by calling it once.
 */
#include "data/social/FriendSync.h"

#include <algorithm>

#include "data/account/DataMigration.h"
#include "db/models/user/AdventurerModel.h"
#include "db/models/user/FriendModel.h"
#include "framework/json/ServerObject.h"
#include "net/http/PagedCall.h"

namespace {

// Helpers for the crews of an event, one at each position.
struct EventHelpers {
    DECK_TYPE crews;
    const char* path;
    bool (*isNeeded)(int position);
    void (*add)(yajl_val player, int position);
};

const EventHelpers kEventHelpers[] = {
    {DECK_TYPE_MAP_GAME, "/fellows/map_game_helper.json",
     FriendModel::isNeedSyncMapGameLeaderCharacter,
     FriendModel::addToMapGameLeaderCharacterFromJson},
    // They change with each of the raid's quests.
    {DECK_TYPE_VINCLA, "/fellows/vincla_helper.json", [](int) { return true; },
     FriendModel::addToVinclaBattleLeaderCharacterFromJson},
};

// The player may ask again; within a batch that is up to whoever sends the whole.
HTTPERROR_HANDLING_TYPE handlingOf(int batchTag) {
    return batchTag == 0 ? HTTPERROR_HANDLING_SELECT : HTTPERROR_HANDLING_NOTICE;
}

}  // namespace

void FriendSync::syncFriends(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto end = [](const std::vector<JsonTree>&) {
        if (!DataMigration::isMigrationMode()) {
            FriendModel::updateNewFriends();
        }
        // Set at the end and not with the request, so that the state doesn't claim a list that
        // hasn't been stored.
        FriendModel::setSyncState(FriendModel::SYNC_STATE::Synced);
    };
    downloadTable<FriendModel>(agent,
                               {.path = "/fellows.json",
                                .listName = "fellows",
                                .batchTag = batchTag,
                                .errorHandling = handlingOf(batchTag)},
                               std::move(done), end);
}

void FriendSync::syncAdventurers(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [](yajl_val reply) {
        // Old offers go once a reply is there to be read, so an empty list in it leaves no
        // adventurers.
        AdventurerModel::deleteAll();
        for (const yajl_val adventurer : ServerObject(reply).items("adventurers")) {
            AdventurerModel::insertFromJson(adventurer);
        }
    };
    callServer(
        agent,
        {.path = "/adventurers.json", .batchTag = batchTag, .errorHandling = handlingOf(batchTag)},
        read, std::move(done));
}

void FriendSync::bringUpToDate(RZHttpAgent& agent, AsyncCallback done) {
    if (!FriendModel::isNeedSync()) {
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    const AsyncCallback end = inOneBracket(agent, std::move(done));
    syncAdventurers(agent, [end](RZHttpAgent& same, ASYNC_RESULT result) {
        // A failure with the adventurers ends the chain before syncFriends could set Synced, so
        // the lists don't pass for loaded.
        result == ASYNC_RESULT_SUCCESS ? syncFriends(same, end) : end(same, result);
    });
}

void FriendSync::bringHelpersUpToDate(RZHttpAgent& agent, DECK_TYPE crews, int position,
                                      AsyncCallback done) {
    // Points into a static table, so the closures below may keep it until the replies come.
    const auto* const event = std::ranges::find(kEventHelpers, crews, &EventHelpers::crews);
    if (event == std::end(kEventHelpers)) {
        bringUpToDate(agent, std::move(done));
        return;
    }
    const AsyncCallback end = inOneBracket(agent, std::move(done));
    bringUpToDate(agent, [event, position, end](RZHttpAgent& same, ASYNC_RESULT result) {
        // Positions count on from the offset of their crews: were it 100, then 101 would be the
        // first to be asked for, and 100 would not.
        const bool isKnown = position > getDeckOffset(event->crews);
        // Passes on the result of the lists, which is a success when there is merely nothing to
        // ask. isNeeded comes last and so sees only known positions, after the friends have been
        // loaded.
        if (result != ASYNC_RESULT_SUCCESS || !isKnown || !event->isNeeded(position)) {
            end(same, result);
            return;
        }
        const auto read = [event, position](yajl_val reply) {
            for (const yajl_val helper : ServerObject(reply).items("fellows")) {
                event->add(helper, position);
            }
        };
        // The parentheses matter: without them two plain character pointers would be added, which
        // doesn't compile.
        callServer(same,
                   {.path = event->path + ("?position=" + std::to_string(position)),
                    .errorHandling = HTTPERROR_HANDLING_SELECT},
                   read, end);
    });
}
