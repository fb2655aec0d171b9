#pragma once

#include <vector>

#include "data/boardgame/BoardGame.h"
#include "scenes/boardgame/BoardArtillery.h"

class BoardLayer;
class BoardWheel;
class RZNormalScene;

// Shows what a card does that the player has used.
class CardShow {
public:
    using Done = std::function<void()>;

    CardShow(RZNormalScene& screen, const BoardGame& game, BoardLayer& board, BoardWheel& wheel)
        : m_screen(screen), m_game(game), m_board(board), m_wheel(wheel) {}

    void play(const BoardStep& step, const Done& done);

private:
    void fire(const BoardStep& step, const Done& done);
    void openChart(bool hasWorked, const Done& done);
    std::vector<BoardArtillery::Target> targetsOf(const BoardStep& step) const;

    RZNormalScene& m_screen;
    const BoardGame& m_game;
    BoardLayer& m_board;
    BoardWheel& m_wheel;
};
