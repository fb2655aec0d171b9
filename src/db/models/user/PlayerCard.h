#pragma once

#include "framework/json/ServerObject.h"

// Fills what the rows of friends and adventurers have in common from the server's object of a
// player.
template <class Player>
void fillPlayer(Player& player, yajl_val object) {
    const ServerObject json(object);
    player.friendId = json.integer("user_id", -1);
    player.friendCode = json.text("user_code", "(unknown)");
    player.name = json.text("nickname");
    player.title = json.text("achievement");
    player.attributeId = -1;
    player.rank = json.integer("level", -1);
    player.bounty = json.text("bounty", "-1");
    player.lastPlay = json.time("accessed_at");
    // Null means that the player took no part in the last board game.
    const int unknown = json.isNull("map_game_result") ? 0 : -1;
    const ServerObject result = json.object("map_game_result");
    player.mapGameResultLeague = result.integer("league_number", unknown);
    player.mapGameResultRank = result.integer("rank", unknown);
    const ServerObject alliance = json.object("alliance");
    player.allianceName = alliance.text("name");
    player.allianceRank = alliance.integer("vincla_alliance_rank_id");
    player.insertTimestamp = json.time("fellow_accepted_at");
}
