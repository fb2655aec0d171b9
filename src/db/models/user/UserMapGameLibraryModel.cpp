/*
 * Records how often each board was played and cleared, and answers from those rows whether a board
 * is new, cleared or open. A board is identified by event and board id together. Whether it is
 * open depends on master data that lists the boards to be cleared first, each of which is checked
 * against the player's own row.
 */
#include "db/models/user/UserMapGameLibraryModel.h"

#include <algorithm>

#include "db/master/MstMapGameOpen.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"

using masterdb5::MstMapGameOpen;

static std::optional<korveldb::UserMapGameLibrary> boardOf(int eventId, int mapGameId) {
    using Library = korveldb::UserMapGameLibrary;
    return litesql::select<Library>(Library::MapGameEventId == eventId &&
                                    Library::MapGameId == mapGameId)
        .first();
}

void UserMapGameLibraryModel::insertFromJson(yajl_val entry) {
    const ServerObject json(entry);
    UserMapGameLibrary model;
    model.mapGameEventId = json.integer("map_game_event_id", -1);
    model.mapGameId = json.integer("map_game_id", -1);
    model.clearCounter = json.integer("clear_counter");
    model.counter = json.integer("counter");
    model.insertTimestamp = json.time("created_at");
    model.updateTimestamp = json.time("updated_at");
    model.update();
}

int UserMapGameLibraryModel::getPlayCountMapGame(int eventId, int mapGameId) {
    const auto board = boardOf(eventId, mapGameId);
    // A board without a row was not played yet, which counts as 0; isNewMapGame relies on that.
    return board ? board->counter.value() : 0;
}

int UserMapGameLibraryModel::getClearCountMapGame(int eventId, int mapGameId) {
    const auto board = boardOf(eventId, mapGameId);
    return board ? board->clearCounter.value() : 0;
}

bool UserMapGameLibraryModel::isOpenMapGame(int eventId, int mapGameId) {
    const auto open = litesql::select<MstMapGameOpen>(MstMapGameOpen::MapGameEventId == eventId &&
                                                      MstMapGameOpen::MapGameId == mapGameId)
                          .first();
    // A board without a master row is open, and so is one with an empty list. If it asks for
    // boards 1 and 2, with clear counts 3 and 0, board 2 keeps it closed. Required boards are
    // looked up in the same event.
    return !open || std::ranges::all_of(
                        rizud::alt_json::readIds(open->requiredMapGameIdsJson),
                        [&](int64_t id) { return isClearMapGame(eventId, static_cast<int>(id)); });
}

bool UserMapGameLibraryModel::hasUserMapGameClearHistory(int eventId) {
    // With eventId 5, a cleared board of event 7 counts, but one of event 4 does not.
    return litesql::select<UserMapGameLibrary>(ClearCounter > 0 && MapGameEventId >= eventId)
        .isExist();
}
