#pragma once

#include "engine/Node.h"

class RZMenu;
class RZNormalScene;
class RZSSPlayer;

// Brings the operators' notices to the world map. It lands, takes off again when it is tapped, and
// comes back once they are read. A balloon tells of an area that the player hasn't been to.
class NewsBird : public engine::Node {
public:
    static NewsBird* create(RZNormalScene& screen);
    bool init(RZNormalScene& screen);
    using Node::init;
    void update(float dt) override;

private:
    void land();
    void landed();
    void takeOff();
    void showNotices();
    void showBalloon();
    void openBalloon();
    void removeBalloon();

    RZNormalScene* m_screen = nullptr;
    int m_noticeId = 0;  // of the one about the area
    // Children.
    RZSSPlayer* m_bird = nullptr;
    RZMenu* m_button = nullptr;
    engine::Node* m_balloon = nullptr;
};
