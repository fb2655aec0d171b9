/*
 * Sends what the player does about friendships to the server and brings the local tables in line
 * with the answer. Friends and inbox entries are changed only once a reply or a "gone" status has
 * come, not when the call is made. accept and refuse share answerRequest, which takes the request
 * out of the inbox. Players in replies go through readPlayer, which fills gaps with defaults, or
 * through findPlayer, which first checks that there is a player at all.
 */
#include "data/social/FriendRequests.h"

#include <memory>

#include "data/character/CharacterDataFactory.h"
#include "data/deck/DeckManager.h"
#include "data/social/FriendData.h"
#include "db/models/user/FriendFavoriteModel.h"
#include "db/models/user/FriendModel.h"
#include "db/models/user/MessageModel.h"
#include "framework/core/UrlEncode.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"
#include "net/http/TellServer.h"

void FriendRequests::fellowRequest(int64_t userId, FELLOW_REQUEST_TYPE type, RZHttpAgent& agent,
                                   AsyncCallback done) {
    // The player reads of a helper who has given up his account, and goes on from the result.
    const HTTPERROR_HANDLING_TYPE gone = type == FELLOW_REQUEST_AFTER_QUEST
                                             ? HTTPERROR_HANDLING_NOTICE
                                             : HTTPERROR_HANDLING_TERMINATE;
    tellServer(agent,
               {.path = "/users/" + std::to_string(userId) + "/fellow_request",
                .body = rizud::alt_json::jsonObject({{"sent_from", int{type}}}),
                .statusHandling = {{HTTP_STATUS_GONE, gone}}},
               std::move(done));
}

void FriendRequests::search(const std::string& code, RZHttpAgent& agent, PlayerCallback done) {
    // Shared because one closure reads the player and the other hands him over; it stays empty
    // unless the reader finds somebody.
    const auto found = std::make_shared<std::optional<FriendData>>();
    callServer(
        agent, {.path = "/fellows/search?code=" + urlEncode(code)},
        [found](yajl_val reply) { *found = findPlayer(ServerObject(reply).member("user")); },
        [found, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            done(same, result, *found);
        });
}

void FriendRequests::endFriendship(int64_t userId, RZHttpAgent& agent, AsyncCallback done) {
    // Both the reply and the "gone" status end here, so the row goes whichever side ended the
    // friendship.
    const auto forget = [userId] { FriendModel::deleteIfExist(userId); };
    const auto judge = [forget](const RZHttpError& error) {
        // The other has ended it already.
        if (error.getStatusCode() == HTTP_STATUS_GONE) {
            forget();
        }
        // The caller hears of a failure even where the row was just deleted, so he must not
        // conclude from it that the friend is still stored.
        return ASYNC_RESULT_FAILURE;
    };
    callServer(
        agent,
        {.path = "/fellows/" + std::to_string(userId),
         .isDeletion = true,
         .needsReply = false,
         .judge = judge},
        [forget](yajl_val) { forget(); }, std::move(done));
}

// Both answers differ only in the end of the path and in what "read" does with the reply. "read"
// runs before the request is deleted, so the request would stay in the inbox if it threw.
static void answerRequest(int64_t requestId, const char* answer, RZHttpAgent& agent,
                          std::function<void(const JsonTree&)> read, AsyncCallback done) {
    const auto judge = [requestId](const RZHttpError& error) -> std::optional<ASYNC_RESULT> {
        // With any other status the request stays in the inbox and can be answered again.
        if (error.getStatusCode() != HTTP_STATUS_GONE) {
            return ASYNC_RESULT_FAILURE;
        }
        // Perhaps an earlier try was heard: only a login tells who is a friend now.
        MessageModel::deleteFriendRequest(requestId);
        return std::nullopt;
    };
    callServer(
        agent,
        {.path = "/fellow_requests/" + std::to_string(requestId) + answer,
         .body = "",
         .needsReply = false,
         .judge = judge},
        [requestId, read = std::move(read)](const JsonTree& reply) {
            read(reply);
            MessageModel::deleteFriendRequest(requestId);
        },
        std::move(done));
}

void FriendRequests::accept(int64_t requestId, RZHttpAgent& agent, AsyncCallback done) {
    using State = FriendModel::SYNC_STATE;
    const auto read = [](const JsonTree& reply) {
        const yajl_val user = ServerObject(reply).member("user");
        const int64_t id = ServerObject(user).integer("user_id");
        // Without a usable user there is nothing to store. The whole list then counts as not
        // synced, so that the missing friend isn't overlooked.
        if (!YAJL_IS_OBJECT(user) || id <= 0) {
            FriendModel::setSyncState(State::NotSynced);
        } else if (!FriendModel::isExist(id)) {
            // Reached only for somebody who isn't stored yet, so an answer that is repeated adds
            // no second row.
            FriendModel::insertFromJson(user, true);
            // Only a complete list becomes AddedSince. If the state is NotSynced it has to stay
            // so, or a list that was never loaded would pass for one that lacks just the newest
            // friend.
            if (FriendModel::getSyncState() == State::Synced) {
                FriendModel::setSyncState(State::AddedSince);
            }
        }
    };
    answerRequest(requestId, "/accept", agent, read, std::move(done));
}

void FriendRequests::refuse(int64_t requestId, RZHttpAgent& agent, AsyncCallback done) {
    answerRequest(
        requestId, "/refuse", agent, [](const JsonTree&) {}, std::move(done));
}

std::optional<FriendData> FriendRequests::findPlayer(yajl_val player) {
    const int64_t id = ServerObject(player).integer("user_id");
    // Checked before readPlayer, which would turn an empty reply into a player with the id 1 and
    // the name "none". Whether he is a friend comes from the local table, not from the reply.
    return YAJL_IS_OBJECT(player) && id > 0
               ? std::optional(readPlayer(player, FriendModel::isExist(id), 0))
               : std::nullopt;
}

FriendData FriendRequests::readPlayer(yajl_val player, bool isFriend, int firstTakeAlong) {
    const ServerObject json(player);
    const auto number = [](const ServerObject& object, const char* name, int fallback) {
        return static_cast<int>(object.integer(name, fallback));
    };
    // Decides the defaults below: where isNull holds, league and rank become 0; where a result is
    // there but lacks the numbers, they become -1.
    const bool hasNoMapGame = json.isNull("map_game_result");
    const ServerObject mapGame = json.object("map_game_result");
    const ServerObject alliance = json.object("alliance");
    FriendData data;
    data.kind = isFriend ? FriendData::Kind::Friend : FriendData::Kind::Adventurer;
    data.userId = json.integer("user_id", 1);
    data.userCode = json.text("user_code", "none");
    data.nickname = json.text("nickname", "none");
    data.title = json.text("achievement", "none");
    data.bounty = json.text("bounty", "-1");
    data.level = number(json, "level", 1);
    data.lastPlay = json.time("accessed_at");
    data.registeredAt = json.time("fellow_accepted_at");
    data.allianceName = alliance.text("name");
    data.allianceRankId = number(alliance, "vincla_alliance_rank_id", 0);
    data.mapGameLeague = number(mapGame, "league_number", hasNoMapGame ? 0 : -1);
    data.mapGameRank = number(mapGame, "rank", hasNoMapGame ? 0 : -1);
    data.greatFeastStoneQuantity = number(json, "great_feast_stone_quantity", 0);
    data.childIndex = number(json, "default_multiple_child_character_index", -1);
    // Looks up by data.userId, so it has to come after that is set.
    data.isFavorite = FriendFavoriteModel::isExistsByFriendId(data.userId);
    data.isFirstTakeAlong = firstTakeAlong > 0;
    if (const yajl_val leader = json.member("user_character"); YAJL_IS_OBJECT(leader)) {
        data.leader = CharacterDataFactory::createCharacterDataFromJson(leader);
        // The leader is tested first because the factory may have returned none; then the flag is
        // false.
        data.isSameAsOwnLeader =
            data.leader &&
            data.leader->characterId == DeckManager::getInstance().getActiveDeckLeaderCharacterId();
    }
    return data;
}
