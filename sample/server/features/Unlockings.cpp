/*
 * Lists the ids a player has opened, and adds to them on request. Both handlers work on the same
 * array in the player's figures, and the adding one answers through the listing one. It checks the
 * whole request before storing, so a refusal leaves the array as it was.
 */
#include "sample/server/features/Unlockings.h"

#include <algorithm>

#include "sample/server/Rows.h"
#include "sample/server/World.h"

namespace sample {

namespace {

constexpr const char* kIds = "unlock_levels";
// What opens by other deeds than a level: adventures for two, and the arena's event.
constexpr int64_t kForErrands = 10;
constexpr int64_t kForArena = 11;

Json list(Player& player, const Request&) {
    return {{"unlock_level_ids", player.figures.at(kIds)}};
}

Json open(Player& player, const Request& request) {
    const Json& wanted = request.body.at("unlock_level_ids");
    for (const Json& id : wanted) {
        const Json& row = masterRow("MstUnlockLevel", "serverId", id);
        const int64_t category = row.value("category", 0);
        // A row that asks for level 20 refuses a player at 19, unless its category is 10 or 11.
        if (category != kForErrands && category != kForArena &&
            player.figure("level") < row.value("level", 0)) {
            throw Refusal{400, "he hasn't come so far"};
        }
    }
    Json& ids = player.figures[kIds];
    for (const Json& id : wanted) {
        // This also finds ids added earlier in this loop, so a repeated id is stored once.
        if (std::ranges::find(ids, id) == ids.end()) {
            ids.push_back(id);
        }
    }
    return list(player, request);
}

}  // namespace

Unlockings::Unlockings(World& world) {
    world.requests.add("GET /user_unlock_levels", list);
    world.requests.add("POST /user_unlock_levels/update", open);
}

}  // namespace sample
