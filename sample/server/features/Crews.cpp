#include "sample/server/features/Crews.h"

#include "sample/server/World.h"

namespace sample {

namespace {

// Crews of the board game, the raid and the co-op event follow the usual ones.
constexpr std::array kFirstPositions{1, 20, 40, 60};

Json keep(Player& player, const Request& request) {
    const auto type = static_cast<size_t>(request.number("deck_type") - 1);
    if (type >= kFirstPositions.size()) {
        throw Refusal{400, "no such kind of crew"};
    }
    int64_t position = kFirstPositions[type];
    for (const Json& crew : request.body.at("decks")) {
        if (crew.is_object()) {
            player.crews[std::to_string(position)] = crew;
        }
        ++position;
    }
    return {{"status", "ok"}};
}

}  // namespace

Crews::Crews(World& world) {
    world.requests.add("POST /decks/bulk_update", keep);
}

}  // namespace sample
