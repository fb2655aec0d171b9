#include "data/social/FriendRequests.h"

#include <cstdlib>

#include "data/character/CharacterDataFactory.h"
#include "data/deck/DeckManager.h"
#include "data/social/FriendData.h"
#include "db/models/user/FriendFavoriteModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"

void FriendRequests::fellowRequest(int64_t userId, FELLOW_REQUEST_TYPE type, RZHttpAgent& agent,
                                   AsyncCallback done) {
    callServer(
        agent,
        {.path = "/users/" + std::to_string(userId) + "/fellow_request",
         .body = rizud::alt_json::jsonObject({{"sent_from", int{type}}}),
         .statusHandling = {{HTTP_STATUS_GONE, HTTPERROR_HANDLING_TERMINATE}},
         .needsReply = false},
        [](yajl_val) {}, std::move(done));
}

FriendData FriendRequests::readPlayer(yajl_val player, bool isFriend, int firstTakeAlong) {
    const ServerObject json(player);
    const auto number = [](const ServerObject& object, const char* name, int fallback) {
        return static_cast<int>(object.integer(name, fallback));
    };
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
    data.rank = number(json, "level", 1);
    data.lastPlay = json.time("accessed_at");
    data.registeredAt = json.time("fellow_accepted_at");
    data.allianceName = alliance.text("name");
    data.allianceRankId = number(alliance, "vincla_alliance_rank_id", 0);
    data.mapGameLeague = number(mapGame, "league_number", hasNoMapGame ? 0 : -1);
    data.mapGameRank = number(mapGame, "rank", hasNoMapGame ? 0 : -1);
    data.greatFeastStoneQuantity = number(json, "great_feast_stone_quantity", 0);
    data.childIndex = number(json, "default_multiple_child_character_index", -1);
    data.isFavorite = FriendFavoriteModel::isExistsByFriendId(data.userId);
    data.isFirstTakeAlong = firstTakeAlong > 0;
    if (const yajl_val leader = json.member("user_character"); YAJL_IS_OBJECT(leader)) {
        data.leader = CharacterDataFactory::createCharacterDataFromJson(leader);
        data.isSameAsOwnLeader =
            data.leader &&
            data.leader->characterId == DeckManager::getInstance().getActiveDeckLeaderCharacterId();
    }
    return data;
}
