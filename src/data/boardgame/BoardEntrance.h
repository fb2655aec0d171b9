#pragma once

#include "data/SessionCheck.h"
#include "data/boardgame/BoardTable.h"

// The way onto the board: with a new play, the kept one, or as the server says that it stands.
class BoardEntrance {
public:
    // "entered" goes on with the play, once the board has been shown.
    BoardEntrance(BoardTable& table, BoardTable::Next entered)
        : m_table(table), m_entered(std::move(entered)) {}

    void open();
    void renew();

    // Whether the server still has this play. It is asked by another path at the game's start.
    static void check(const BoardPlay& play, RZHttpAgent& agent, SessionCallback done,
                      const std::string& path = "/map_games/exist");

private:
    void start();
    void execute();
    void begun(bool isFresh);
    void renewRoll();
    void synchronise();
    void enter();
    void gone();

    BoardTable& m_table;
    const BoardTable::Next m_entered;
};
