/*
 * Provides a board of any length as JSON and a game that is already under way on it. The map's
 * text goes into the shared record before the game is made and opened.
 */
#include "tests/kit/LargeBoard.h"

#include "data/boardgame/BoardGame.h"
#include "framework/core/TextFormat.h"

// The spots form one chain, so there is one edge fewer than spots. At least one is needed, as the
// map starts at spot 1.
std::string createBoardMap(int spots) {
    constexpr int kRow = 20;
    constexpr int kDistance = 100;
    constexpr int kKinds[] = {12, 2, 3, 4, 5, 7, 8, 9, 10, 11, 14, 15, 16, 17, 19};
    std::string nodes;
    std::string edges;
    for (int id = 1; id <= spots; ++id) {
        const int row = (id - 1) / kRow;
        const int place = (id - 1) % kRow;
        // Every second row runs backwards, which keeps neighbours in the chain 100 apart: spot 20
        // is at 1950, 50 and spot 21 right below at 1950, 150.
        const int column = row % 2 == 0 ? place : kRow - 1 - place;
        nodes += formatText(R"(%s{"id": %d, "x": %d, "y": %d, "resource_type": %d,)"
                            R"( "quest_id": 8001, "effects_json": "{\"status_id\": 1}"})",
                            id == 1 ? "" : ", ", id, kDistance / 2 + column * kDistance,
                            kDistance / 2 + row * kDistance,
                            kKinds[static_cast<size_t>(id) % std::size(kKinds)]);
        // The first spot has none before it, so the edges begin with 1 to 2.
        if (id > 1) {
            edges += formatText(R"(%s{"from_node_id": %d, "to_node_id": %d})", id == 2 ? "" : ", ",
                                id - 1, id);
        }
    }
    return R"({"user_map_game_id": 7, "map_game_island_id": 1, "start_node_id": 1, "nodes": [)" +
           nodes + R"(], "edges": [)" + edges +
           R"(], "background": {"far": "board_far_1.ssd", "near": "board_near.ssd"}})";
}

std::unique_ptr<BoardGame> beginVoyage(const std::string& map) {
    BoardRecord::getInstance().play() = {.userMapGameId = 7,
                                         .isStarted = true,
                                         .spot = 1,
                                         .mapGameId = 31,
                                         .map = map,
                                         .phase = BoardPhase::Turn};
    auto game = std::make_unique<BoardGame>(
        [](const BoardTable::Request&, const std::function<void(ASYNC_RESULT)>& done) {
            // Answers within the request itself and with success, so nothing waits for a server.
            done(ASYNC_RESULT_SUCCESS);
        });
    game->open();
    return game;
}
