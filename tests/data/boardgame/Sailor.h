#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "data/boardgame/BoardGame.h"
#include "data/boardgame/BoardRecord.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

// A player with the board game before him, and somebody who plays it without a screen.
struct BoardGameFixture : NewPlayer {
    using Kind = BoardStep::Kind;

    BoardGameFixture();

    // Begins a voyage in an area, or over a board of the test's own.
    void setSail(int area = 31, const std::string& map = "");
    // The game ends and starts again.
    void restart();
    // Lets films end and notices close, until that step comes or the board waits for the player.
    void sailTo(Kind kind);
    void sail();
    // Ends one step.
    void goOn();
    void answer(BoardAnswer::Kind kind, int index = 0);
    // Waits for the server.
    void wait();

    const BoardStep& step() const { return game->step(); }
    BoardPlay& play() { return BoardRecord::getInstance().play(); }
    // What the header shows of his points, jewels and stamina.
    std::string header() const;

    MasterDatabases master;
    std::unique_ptr<BoardGame> game;
    // The kinds of all steps, for those who look at the order.
    std::vector<Kind> steps;
};
