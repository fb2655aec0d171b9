#pragma once

#include "engine/Node.h"

namespace engine {
class Sprite;
}
class RZLabelAtlas;
class RZLabelTTF;

// The player's league and rank in the board-game event, in the header of its screens.
class HeaderLeague : public engine::Node {
public:
    static HeaderLeague* create();

    bool init() override;
    // As the event's last reply told them.
    void show();

private:
    void showEmblem();
    void showRank();

    // Children.
    engine::Sprite* m_emblem = nullptr;
    engine::Sprite* m_rises = nullptr;
    engine::Sprite* m_falls = nullptr;
    RZLabelAtlas* m_rank = nullptr;
    RZLabelTTF* m_unit = nullptr;
};
