#pragma once

#include "data/boardgame/BoardGame.h"

class BoardLayer;
class RZNormalScene;

// Shows how the intruder comes, moves over the board and goes again.
class IntruderShow {
public:
    using Done = std::function<void()>;

    IntruderShow(RZNormalScene& screen, const BoardGame& game, BoardLayer& board)
        : m_screen(screen), m_game(game), m_board(board) {}

    void play(const BoardStep& step, const Done& done);

private:
    void come(int64_t to, const Done& done);
    void move(const BoardStep& step, const Done& done);
    void go(const BoardStep& step, const Done& done);
    void announce(const Done& then);
    void say(const std::string& message, const Done& then);
    const BoardBoss* intruder() const;

    RZNormalScene& m_screen;
    const BoardGame& m_game;
    BoardLayer& m_board;
};
