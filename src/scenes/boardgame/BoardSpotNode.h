#pragma once

#include <functional>

#include "data/boardgame/BoardMap.h"
#include "engine/Node.h"
#include "framework/core/WeakPointer.h"

class BoardGame;
struct BoardStep;
class RZLabelAtlas;
class RZSSPlayer;

// A spot of the board with what waits there for the ship.
class BoardSpotNode : public engine::Node {
public:
    static BoardSpotNode* create(const BoardGame& game, const BoardSpot& spot);
    bool init(const BoardGame& game, const BoardSpot& spot);
    using Node::init;

    const BoardSpot& spot() const { return m_spot; }
    // Rings in the water, as the ship arrives.
    void ripple();
    // Plays what the spot does, up to where its film waits for something else to be shown.
    void act(std::function<void()> done);
    // Points always burst from a treasure. A spot that is a treasure shows one already.
    void openTreasure(std::function<void()> done);
    // What came of act() has been shown: its film plays to the end.
    void endAct();
    // Removes the figure that stands here, and its sign.
    void clear();
    void breakBlock(std::function<void()> done);
    // Shows anew what a boss here gives, which may have changed.
    void updateSign();
    // The spot grows to the step's level, and changes its look where that level has its own. The
    // ship, if it is here, is hidden meanwhile.
    void grow(const BoardStep& step, engine::Node* ship, std::function<void()> done);
    void showLevel(int level);
    // For a spot that grows: a board with its level, which the caller adds, to draw it in front.
    engine::Node* createLevelBoard();
    engine::Node* getLevelBoard() const;
    // Figures that nobody sees stand still.
    void setInView(bool isInView);

private:
    void showWaiting();
    void addFigure(const std::string& file, int loop = 0);
    void addSign();
    void playAction(SpotKind kind, std::function<void()> done);
    void showOnBoard(int level);
    void changeBoard(const char* film, int level);

    const BoardGame* m_game = nullptr;
    BoardSpot m_spot;
    int64_t m_bossId = 0;
    // Children.
    engine::Node* m_plate = nullptr;
    RZSSPlayer* m_figure = nullptr;
    engine::Node* m_board = nullptr;
    RZLabelAtlas* m_sign = nullptr;
    // A child of whoever called createLevelBoard().
    RZSSPlayer* m_levelBoard = nullptr;
    WeakPointer<RZSSPlayer> m_action;
};
