#pragma once

#include "data/boardgame/BoardTable.h"

// What the intruder does on the board, and what becomes of him when he meets the ship.
class IntruderTurn {
public:
    // How the play goes on after him.
    struct Ways {
        BoardTable::Next beginTurn;
        BoardTable::Next doSpot;
        BoardTable::Next finishMove;
    };
    IntruderTurn(BoardTable& table, Ways ways) : m_table(table), m_ways(std::move(ways)) {}

    void come();
    void setOut();
    void meet();
    void flee();
    // The intruder has fled or is beaten.
    void end();

private:
    void goOn();

    BoardTable& m_table;
    const Ways m_ways;
};
