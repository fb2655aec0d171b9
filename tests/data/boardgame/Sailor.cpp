/*
 * Plays the board game for tests without a screen. The constructor fills the sample rows and the
 * server's player, and restart then builds the user data, the events and a new game from them.
 * setSail opens a voyage; after it, goOn and answer end one step, note its kind in steps and let
 * wait run the phone until the board no longer asks the server. sail and sailTo repeat goOn until
 * a step needs the player.
 */
#include "tests/data/boardgame/Sailor.h"

#include <stdexcept>

#include "data/boardgame/MapGameEventDataManager.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "sample/server/Player.h"

namespace {

// Asks isn't among these kinds, because wait gets past it before sail or sailTo looks at the step.
bool waits(BoardStep::Kind kind) {
    using Kind = BoardStep::Kind;
    return kind == Kind::WheelFree || kind == Kind::Branch || kind == Kind::Discard ||
           kind == Kind::IntruderAsks || kind == Kind::BossAsks || kind == Kind::Leaves;
}

}  // namespace

BoardGameFixture::BoardGameFixture() {
    addSampleRows();
    TutorialProgress::set(TutorialProgress::kAllDone);
    {
        const auto player = server.player();
        player->figures["displayable_map_game_event_ids"] = {903};
        player->figures["map_game_stamina"] = 10;
        player->notes["board event"] = {{"points", 0},
                                        {"league", 7},
                                        {"laps", nlohmann::json::object()},
                                        {"expedition", nullptr}};
        player->figures["dpoint"] = 5;
    }
    restart();
}

void BoardGameFixture::restart() {
    // The old game goes before the caches are emptied, and the new one is made after the fetch, so
    // it starts from what the server holds now.
    game.reset();
    AccountCache::emptyAll();
    UserDataManager::getInstance().saveUserJSON(JsonTree(server.player()->figures.dump()));
    MapGameEventDataManager::getInstance().displayableEvents.setIds(JsonTree("[903]"));
    run([this](const AsyncCallback& done) {
        MapGameEventDataManager::getInstance().fetch(agent, done);
    });
    game = std::make_unique<BoardGame>(
        [this](const BoardTable::Request& request, const std::function<void(ASYNC_RESULT)>& done) {
            request(agent, [done](RZHttpAgent&, ASYNC_RESULT result) { done(result); });
        });
}

void BoardGameFixture::setSail(int area, const std::string& map) {
    server.player()->notes["board map"] =
        map.empty() ? nlohmann::json() : nlohmann::json::parse(map);
    // Assigning a whole value also puts the fields not named here back to their defaults.
    play() = {.pointFactor = 0.5, .mapGameId = area};
    game->open();
    wait();
}

void BoardGameFixture::wait() {
    int popups = 0;
    const auto hasAnswer = [&] {
        // Three notices at most are closed in one wait; a fourth stays open.
        if (overlay.popup && ++popups < 4) {
            overlay.press(POPUP_BUTTON_OK);
        }
        return step().kind != Kind::Asks;
    };
    if (!phone.runUntil(hasAnswer, 10)) {
        throw std::runtime_error("The board waits forever after " +
                                 testing::PrintToString(server.takePaths()));
    }
}

void BoardGameFixture::goOn() {
    steps.push_back(step().kind);
    game->shown(step().id);
    wait();
}

void BoardGameFixture::sailTo(Kind kind) {
    // Stops at a waiting step of another kind too, and the check below then fails instead of
    // looping on.
    while (step().kind != kind && !waits(step().kind)) {
        goOn();
    }
    EXPECT_EQ(step().kind, kind);
}

void BoardGameFixture::sail() {
    while (!waits(step().kind)) {
        goOn();
    }
}

void BoardGameFixture::answer(BoardAnswer::Kind kind, int index) {
    steps.push_back(step().kind);
    game->answer({.kind = kind, .index = index});
    wait();
}

std::string BoardGameFixture::header() const {
    const auto user = UserDataManager::getInstance().createUserData();
    return std::to_string(MapGameEventDataManager::getInstance().getCurrentTreasurePoint() -
                          HeldBack::all().points) +
           " points, " + std::to_string(user.getMagicStone()) + " jewels, " +
           std::to_string(user.getCurrentMapStamina()) + " stamina";
}
