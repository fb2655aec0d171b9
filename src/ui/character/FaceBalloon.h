#pragma once

#include "engine/Node.h"

class RZSSPlayer;

// A speech balloon with the face of whoever speaks; the words go over it.
class FaceBalloon : public engine::Node {
public:
    // In which order its parts lie.
    enum Depth { BALLOON = 1, WORDS, FACE };
    enum class Side { Left, Right };

    static FaceBalloon* create(int64_t characterId, Side side);
    bool init(int64_t characterId, Side side);
    using Node::init;

    RZSSPlayer& getPlayer() const { return *m_player; }

private:
    RZSSPlayer* m_player = nullptr;  // a child
};
