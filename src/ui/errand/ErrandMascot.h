#pragma once

#include "engine/Node.h"

class RZNormalScene;
class RZSSPlayer;

// The figure that leads to the errands. It has a mark when there are new ones, and a finger points
// at it for beginners.
class ErrandMascot : public engine::Node {
public:
    // Null while errands are switched off.
    static ErrandMascot* create(RZNormalScene& screen);
    bool init(RZNormalScene& screen);
    using Node::init;

    // The player may have seen the errands meanwhile.
    void onEnter() override;

private:
    void pressed();

    RZNormalScene* m_screen = nullptr;
    RZSSPlayer* m_newMark = nullptr;  // a child
};
