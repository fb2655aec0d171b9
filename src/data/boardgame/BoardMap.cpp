/*
 * Reads the server's JSON text of a board into a BoardMap: the spots and the ways between them,
 * placed things, background, music, the hand of cards and the growth levels. Nodes are read before
 * edges, since an edge is kept only if both its ends are already in m_places, the index from a
 * spot's id to its position in the list. Later lookups by id use the same index. The small tests
 * on SpotKind gather the server's numbers into groups that the readers of replies treat alike.
 */
#include "data/boardgame/BoardMap.h"

#include <algorithm>
#include <cstdlib>

#include "data/boardgame/BoardReplies.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"

using rizud::alt_json::readIds;
using rizud::alt_json::ValueMediator;

bool isTreasure(SpotKind kind) {
    return kind == SpotKind::Treasure || kind == SpotKind::Treasure2 ||
           kind == SpotKind::Treasure3 || kind == SpotKind::Growing;
}

bool isGift(SpotKind kind) {
    return kind == SpotKind::Gift || kind == SpotKind::PremiumGift || kind == SpotKind::SuperGift;
}

bool isCard(SpotKind kind) {
    return kind == SpotKind::Card1 || kind == SpotKind::Card2 || kind == SpotKind::Card3;
}

static BoardSpot readSpot(const ServerObject& node) {
    BoardSpot spot{.id = node.integer("id"),
                   .x = static_cast<float>(node.integer("x")),
                   .y = static_cast<float>(node.integer("y")),
                   .kind = static_cast<SpotKind>(node.integer("resource_type", 1)),
                   .questId = static_cast<int>(node.integer("quest_id")),
                   .enemyCharacterId = static_cast<int>(node.integer("enemy_character_id")),
                   .enemyScale = static_cast<float>(
                       ValueMediator::asDouble(node.member("enemy_character_scale"), 0)),
                   .growthGroup = node.integer("map_game_square_growth_group_id")};
    // The effect comes as JSON inside a string, so it needs a tree of its own. A spot without that
    // text keeps zeros and an empty list of character types.
    if (const std::string text = node.text("effects_json"); !text.empty()) {
        const JsonTree tree(text);
        const ServerObject effect(tree);
        spot.status = static_cast<int>(effect.integer("status_id"));
        spot.value = static_cast<int>(effect.integer("value"));
        spot.coefficient =
            static_cast<float>(ValueMediator::asDouble(effect.member("coefficient"), 0));
        for (const int64_t type : readIds(effect.member("character_types"))) {
            spot.characterTypes.push_back(static_cast<int>(type));
        }
    }
    return spot;
}

std::optional<BoardMap> BoardMap::read(const std::string& text) {
    const JsonTree tree(text);
    const ServerObject root(tree);
    // A board without nodes counts as no map, so takeSync refuses such a reply and leaves the play
    // as it was.
    if (!YAJL_IS_OBJECT(static_cast<yajl_val>(tree)) || root.items("nodes").empty()) {
        return std::nullopt;
    }
    BoardMap map;
    map.userMapGameId = root.id("user_map_game_id");
    map.startId = root.integer("start_node_id");
    map.lastBossId = root.integer("boss_node_id");
    map.islandId = static_cast<int>(root.integer("map_game_island_id"));
    map.lapLevel = static_cast<int>(root.integer("lap_level"));
    for (const yajl_val node : root.items("nodes")) {
        BoardSpot spot = readSpot(ServerObject(node));
        // The size before appending is the position that the spot will get: 0 for the first, 1 for
        // the next. A node whose id is already there is dropped as a whole, which keeps index and
        // list in step.
        if (map.m_places.emplace(spot.id, map.spots.size()).second) {
            // The first group other than 0 holds for the whole board.
            map.growthGroup = map.growthGroup ? map.growthGroup : spot.growthGroup;
            map.spots.push_back(std::move(spot));
        }
    }
    for (const yajl_val item : root.items("edges")) {
        const ServerObject edge(item);
        const auto from = map.m_places.find(edge.integer("from_node_id"));
        const int64_t to = edge.integer("to_node_id");
        // With edges to unknown spots left out, find() has a spot for each id in a list of ways.
        if (from != map.m_places.end() && map.m_places.contains(to)) {
            map.spots[from->second].ways.push_back(to);
        }
    }
    for (const yajl_val item : root.items("objects")) {
        const ServerObject thing(item);
        map.things.push_back({static_cast<float>(thing.integer("x")),
                              static_cast<float>(thing.integer("y")),
                              static_cast<float>(ValueMediator::asDouble(thing.member("scale"), 0)),
                              thing.text("object_file_name")});
    }
    const ServerObject background = root.object("background");
    map.far = background.text("far");
    map.near = background.text("near");
    map.music = root.text("sound");
    map.hand = BoardReplies::readHand(root.member("treasure_card_deck"));
    map.growthLevels = BoardReplies::readGrowthLevels(root.member("square_growth_levels"));
    return map;
}

const BoardSpot* BoardMap::find(int64_t id) const {
    const auto place = m_places.find(id);
    // The pointer leads into the list of spots and is good only as long as that list stays
    // unchanged.
    return place == m_places.end() ? nullptr : &spots[place->second];
}

int BoardMap::readGrowth(const std::map<int64_t, int>& levels) const {
    if (growthGroup == 0) {
        return 0;
    }
    const auto level = levels.find(growthGroup);
    // A group that the levels don't name stands at level 1, because 0 already means that nothing
    // grows.
    return level == levels.end() ? 1 : level->second;
}
